#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "cards/card_value.h"
#include "core/action_calls.h"
#include "core/global_data.h"
#include "engine/node.h"
#include "table/seats.h"

namespace gin::game {
class S2CTexasAutoBuyGold;
class TexasOver;
}  // namespace gin::game

namespace cr {

class SystemBase;
class poker_view;

/// What happens in a hand. The systems of the table react to it in the order in which they were made.
enum eTexasMoment {
    eNotifyBegin,        ///< a hand is about to begin
    eHandBegin,          ///< the cards are dealt, the blinds are paid
    eTurnBegin,          ///< somebody's
    eServerTurnBetDown,  ///< somebody has bet or folded
    eChoiceRefused,      ///< the own player's, by the server
    eBigTurnEnd,         ///< a betting round is over: its bets belong to the pot
    eGameSettle,         ///< the hand is decided
    eSettleDown,         ///< and all pots have been shown
    eAutoBuyIn,          ///< how the player buys in
    eMoments
};

/// What a player did last in the betting round; the names stand in the texts in this order.
enum class eTexasBet { eNone, eLBlind, eMBlind, eCheck, eAdd, eCall, eFold, eAllIn };

struct TexasPlayerData : SeatedPlayer {
    enum eState { eGamePlay, eGameFold, eGameObserver, eGameAllIn };

    eState mPlayerGameState = eGamePlay;
    int64_t mCoins = 0;    ///< chips in front of the player
    int64_t mTurnBet = 0;  ///< and paid in this betting round
    int64_t mPaid = 0;     ///< in the whole hand
    eTexasBet mTurnState = eTexasBet::eNone;
    std::vector<CardValue> mTurnCards;  ///< two, once they are known
    bool mIsRobot = false;              ///< the server plays for them
    bool mIsLate = false;               ///< what they had at the deal is unknown: a hand told again, without them

    void Take(const gin::game::GamePlayer& player);
    void TakeNow(const gin::game::GamePlayer& player);
    bool IsIn() const { return mPlayerGameState == eGamePlay || mPlayerGameState == eGameAllIn; }
};

/// A hold'em table for one hand: all that its systems share. The next hand has a record of its own.
class TexasData : public IGlobalData, public Seats<TexasPlayerData> {
public:
    static constexpr int kSeats = 5;

    TexasData();
    ~TexasData() override;
    int getGlobalDataKey() const override { return eTexas; }
    static std::shared_ptr<TexasData> Get();  ///< none before the first table

    // --- Players. Whoever left in this hand is still known: there are bets of theirs on the table, and results to come

    void RstData();  ///< nobody sits here yet
    template <class List>
    void Replace(const List& players) {
        RstData();
        Sit(players);
    }
    std::vector<gin::game::GamePlayer> GetHere() const;
    /// Unless they are known: who sat down when the list of players had been made.
    void SitLate(const gin::game::GamePlayer& player);
    void RemovePlayer(std::string_view role);
    TexasPlayerData* Find(std::string_view role);
    int GetSeat(std::string_view role) const;  ///< of the screen; -1: sits not here
    TexasPlayerData* GetBetAt(int seat);       ///< whose bet lies there
    /// The next who can still bet, from a player's left on, and at last that player.
    TexasPlayerData* GetNextValid(std::string_view role);
    std::vector<TexasPlayerData*> GetAll();

    // --- The hand

    const std::string mSelfId;
    ActionCalls mCalls{eMoments};
    std::vector<std::shared_ptr<SystemBase>> mSystems;
    Ref<poker_view> mView;

    int64_t mOneBet = 0;  ///< the big blind
    int mTurnTime = 0;    ///< seconds
    int mCountdown = 0;   ///< seconds until the hand that was announced
    std::string mTurnId, mDealerId;
    bool mHasActed = false;         ///< whose turn it is has bet already: the next turn is yet to be told
    std::vector<CardValue> mCards;  ///< the board
    int64_t mTotalBet = 0;          ///< the pot, without the bets that still lie before the players
    int64_t mTurnMaxBet = 0;        ///< the most that somebody has paid in this betting round
    int64_t mTurnMinAddBet = 0;     ///< the least raise
    std::shared_ptr<const gin::game::TexasOver> mServerOverData;       ///< none before the hand is decided
    std::shared_ptr<const gin::game::S2CTexasAutoBuyGold> mAutoBuyIn;  ///< none until the server tells

    void On(eTexasMoment moment, Action reaction) { mCalls.AddAc(std::move(reaction), moment); }
    static void Fire(eTexasMoment moment);

    bool IsMyTurn() const { return !mTurnId.empty() && mTurnId == mSelfId; }
    bool IsWatcher() const;
    /// The own player may still bet in this hand.
    bool IsSelfPlaying() const;
    /// Whose turn it is has yet to act, whatever others have done meanwhile.
    bool IsTurnOpen();
    /// Somebody else can still answer a raise of the own player.
    bool HasRival();
    int64_t GetRest() const;  ///< gold that the player has not brought to this table
    /// A lost hand is told again: everything takes its last place at once.
    static bool IsRebuild();

    /// Chips go from a player's stack before them. A blind says what it is; anything else shows from the sums.
    void Bet(TexasPlayerData& player, int64_t chips, eTexasBet blind = eTexasBet::eNone);
    void BeginBets();
    /// All bets go into the pot; returns how much that is.
    int64_t CollectBets();

    static inline double mSwitchTableClickTime = -100;  ///< when another table was asked for last

private:
    std::vector<TexasPlayerData> mLeft;
};

/// The one where the player sits.
inline TexasData& HoldemTable() {
    return *TexasData::Get();
}

}  // namespace cr
