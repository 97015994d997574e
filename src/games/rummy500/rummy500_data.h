#pragma once
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "core/global_data.h"
#include "core/system_base.h"
#include "games/rummy500/rules/r500_hints.h"
#include "table/seats.h"

namespace gin::game {
class Begin;
class PersianRummyEnd;
class Rummy500BigSettle;
class Rummy500ScoreList;
}  // namespace gin::game

namespace cr {

class rummy500_view;

/// A player as the others see them.
struct RY500PlayerData : SeatedPlayer {
    int mHandCardsNum = 0;
    int mScore = 0;  ///< laid down in this round
    int mTotal = 0;  ///< of the rounds before
};

/// The cards that the own player can see. Each is in one place only.
struct R500Board {
    R500Cards hand, pile;  ///< as the player ordered it; oldest first
    R500Melds melds;
    void Take(CardValue card);  ///< from wherever it is
};

/// A Rummy 500 table: all that its systems and its view share, for as long as the player stays.
///
/// What the player does is shown at once, and only its answer changes what the table knows: when the server refuses, or
/// says nothing, everything lies where it lay before. Until then the player can do nothing else.
class Rummy500Data : public IGlobalData, public Seats<RY500PlayerData> {
public:
    static constexpr int kSeats = 4;
    static constexpr size_t kMostMelds = 18, kMostHints = 5;

    explicit Rummy500Data(bool isMatch);
    ~Rummy500Data() override;
    int getGlobalDataKey() const override { return eRummy500; }
    static std::shared_ptr<Rummy500Data> Get();  ///< none before the first table

    const bool mIsMatch;  ///< for two, over several rounds
    Ref<rummy500_view> mView;
    std::vector<std::shared_ptr<SystemBase>> mSystems;  ///< they hear the bus in this order
    bool IsRebuild() const;

    // --- Players

    bool IsWatcher();  ///< also who has no seat
    int CountPlaying() const;

    // --- The round

    void RstData();  ///< for the next one; the players come anew
    void Begin(std::shared_ptr<const gin::game::Begin> begin);
    bool mIsAnnounced = false;                                           ///< the next one begins soon
    std::shared_ptr<const gin::game::Begin> mGameBeginData;              ///< none between rounds
    std::shared_ptr<const gin::game::PersianRummyEnd> mSettleData;       ///< until it has been seen
    std::shared_ptr<const gin::game::Rummy500BigSettle> mBigSettleData;  ///< the match is over
    bool mPlaysOn = false;      ///< the player has chosen another one, which has yet to begin
    static bool IsFirstGame();  ///< on this device
    void EndFirstGame();
    bool mHasScores = false;  ///< a round has been played here
    int mTableRemainCardsNum = 0;
    bool mIsPlayStage = false;
    std::string mTurnRoleId;
    bool mIsPickCard = false;    ///< in the own turn
    bool mIsDiscard = false;     ///< which is over with it
    std::set<CardValue> mWorth;  ///< cards of the pile that the player could lay down
    CardValue mSelectCard = 0;   ///< taken from the pile: must be laid down before anything else
    int mRound = -1;             ///< the turn's number
    void SetTurn(std::string_view role, int round = -1);
    bool IsMyTurn() const;
    int GetTurnTime() const;  ///< 0: without a clock

    const R500Board& GetBoard() const { return mBoard; }  ///< as the server knows it
    R500Board GetShown() const;                           ///< with what the player has just done
    void TakeHand(std::string_view role, const R500Cards& cards, bool isWhole = false);
    void TakePile(const R500Cards& cards, bool isWhole = false);
    void TakeMeld(int slot, R500Cards cards);  ///< no cards: it is not there
    void Remove(const R500Cards& cards);
    void ClearTable();           ///< the players and the result stay
    std::set<CardValue> mFresh;  ///< laid since the player's last turn; for who watches, in this one

    // --- What the player may do, and does

    /// What was asked of the server and not yet answered.
    struct Ask {
        enum eKind { eNothing, eStock, ePile, eLay, eDiscard } kind = eNothing;
        R500Cards cards;
        int slot = -1;
        double until = 0;  ///< an answer that does not come is not waited for
    };
    static constexpr float kAnswerTime = 4;  ///< seconds for an answer
    bool IsAsking() const;
    void SetAsk(Ask::eKind kind, R500Cards cards = {}, int slot = -1);
    void EndAsk() { mAsk = {}; }

    bool CanPick() const;  ///< from the stock or the pile
    bool CanPlay() const;  ///< lay down, discard

    R500Cards mSelected;  ///< cards of the hand, as they were touched
    void Select(CardValue card, bool on);
    /// Grey until the card from the pile is chosen, and not to be moved meanwhile.
    bool IsWaiting(CardValue card) const;
    /// The melds that the selection goes to; R500Lay::kNew for a new one.
    std::vector<int> GetTargets() const;
    R500Fit GetFit(int slot) const;
    bool CanDiscard() const;  ///< the one selected card

    std::vector<R500Cards> GetHints() const;  ///< what can be laid now
    void MoveCard(CardValue card, size_t to);
    void Sort();  ///< by suits and by ranks in turn
    bool mIsSortedBySuit = false;

private:
    R500Board mBoard;
    Ask mAsk;
};

}  // namespace cr
