#pragma once
#include <random>

#include "rummy/cards/meld_rules.h"

namespace cr {

/// Where a card is picked from, as the server numbers it.
struct pickCardType {
    enum : int { mNoUse = -1, mPile = 0, mDiscardPile = 1 };
};

/// The own hand at a 13- or 10-card table. It is held twice: in the server's order and in the player's. Picks and
/// discards show at once, so the player sees the server's hand with the pick and without the discard that are on their
/// way; whatever the server answers, and however late, every card is there once.
class HandState {
public:
    /// What an answer to a pick changes on the table.
    struct PickResult {
        CardValue takenBack = -1;  ///< shown as picked, but not the player's; -1 for none
        int takenBackTo = pickCardType::mNoUse;
        bool isShown = false;  ///< the picked card (`mCachePickCard`) is new in the hand
    };

    /// The size of a hand between turns.
    explicit HandState(int size) : mSize(size) {}

    // The server's messages. Those that return a bool tell whether the hand had to be corrected.

    /// Empties the hand between rounds.
    void Clear();
    /// Some of the cards change places, so that the hand doesn't come sorted. All cards of the round are judged by its
    /// wild rank.
    void Deal(std::vector<CardValue> cards, std::mt19937_64& random, int wildRank = -1);
    bool Turn(bool isMine);
    PickResult PickAnswered(CardValue card);
    /// The player can pick again.
    PickResult PickRefused();
    /// True when the card still lay in the hand: the server discarded it without the player.
    bool DiscardAnswered(CardValue card);
    bool DiscardRefused();
    void ForceDiscard(CardValue card);
    /// The player's show was accepted. True when its card still lay in the hand.
    bool Shown(CardValue card);

    // The player's actions. Each is refused when it makes no sense now.

    bool SetCachePickCard(int pickType, CardValue card);
    bool DiscardCard(CardValue card);
    bool ChangeCard(int from, int to);
    /// Puts the hand into the order of this list, also when that was saved before the last pick or discard.
    bool SetCards(CardSpan order);

    /// The hand in groups, as the game's rules found them last.
    void SetServerGroups(std::span<const CardGroup> groups) { mServerGroups.assign(groups.begin(), groups.end()); }
    /// The groups to send: every card of the hand once, but for the one that is given up (-1 for none).
    std::vector<CardGroup> GetServerGroups(CardValue without = -1) const;

    const CardList& GetCards() const { return mCards_; }
    const std::vector<CardValue>& OriCards() const { return mOriCards_; }
    int GetCardIdxFromClientCards(CardValue card) const;
    bool IsMyTurn() const { return mIsMyTurn; }
    bool IsTurnPickCard() const { return isTurnPickCard; }
    bool isCanGetCard() const { return mIsMyTurn && std::ssize(mOriCards_) == mSize; }
    bool isCanDiscardCard() const { return mIsMyTurn && isTurnPickCard; }
    CardValue GetCachePickCard() const { return mCachePickCard; }
    /// The card that went to the pile last.
    CardValue GetDiscardCard() const { return mDiscardCard; }
    /// Picks of this round.
    int GetPickCardCound() const { return mPickCardCound; }

    int mRemainCard = 0;  ///< in the stock; the server's messages set it

private:
    bool RebuildClientCards();
    void ResetPick();
    PickResult TakeBack();

    const int mSize;
    int mWildRank = -1;
    CardList mCards_;
    std::vector<CardValue> mOriCards_;
    std::vector<CardGroup> mServerGroups;
    bool mIsMyTurn = false;
    bool isTurnPickCard = false;
    int mCachePickType = pickCardType::mNoUse;
    CardValue mCachePickCard = -1;
    bool mIsPickOnItsWay = false;
    CardValue mDiscardOnItsWay = -1;
    CardValue mDiscardCard = -1;
    int mPickCardCound = 0;
};

}  // namespace cr
