#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "core/global_data.h"
#include "core/system_base.h"
#include "games/malay/rules/malay_hints.h"
#include "table/seats.h"

namespace gin::game {
class S2CGameSettle;
}  // namespace gin::game

namespace cr {

class malayRy_view;

/// A player as the others see them.
struct MalayRyPlayerData : SeatedPlayer {
    enum eHeadState { eNormal, eFold, eOut };  ///< out: folded without a meld

    eHeadState mState = eNormal;
    bool mIsAuto = false;  ///< the server plays for them
    int mCardsNum = 0;
};

/// Cards that somebody has laid since the first player's last turn. Shown on the table.
struct MalayMark {
    int index;
    int pos;
    MalayCards cards;  ///< without what jokers stand for
};

/// A Malay rummy table: all that its systems and its view share, for as long as the player stays.
///
/// What the player lays is shown at once, and only its answer changes what the table knows: when the server refuses, or
/// says nothing, everything lies where it lay before. Until then the player can lay nothing else.
class MalayRyData : public IGlobalData, public Seats<MalayRyPlayerData> {
public:
    explicit MalayRyData(bool isFourTable);
    ~MalayRyData() override;
    int getGlobalDataKey() const override { return eMalayRy; }
    static std::shared_ptr<MalayRyData> Get();  ///< none before the first table

    const bool mIsFourTable;  ///< else for three
    int GetSeats() const { return mIsFourTable ? 4 : 3; }
    Ref<malayRy_view> mView;
    std::vector<std::shared_ptr<SystemBase>> mSystems;  ///< they hear the bus in this order
    bool IsRebuild() const;

    bool IsWatcher() const;  ///< the own player

    // --- The round

    void RstData();  ///< for the next one; the players come anew
    void Begin(const MalayCards& cards, int turnTime);
    void EndRound();
    void ClearTable();          ///< the players stay
    bool mIsGameBegin = false;  ///< from the deal to the settlement
    bool mIsPlayStage = false;  ///< from the first turn
    int mTurnTime = 0;          ///< 0: without a clock
    int mBoomNums = 1;          ///< what all points are worth
    bool isMyFirstTurn = true;  ///< the player has laid nothing yet, and must begin with a sequence
    std::shared_ptr<const gin::game::S2CGameSettle> mSettlement;

    std::string mTurnRoleId;
    int mTurnNumber = -1;
    bool mHasLaid = false;  ///< in the own turn, which is over with it
    void SetTurn(std::string_view role, int number = -1);
    bool IsMyTurn() const;

    const MalayCards& GetHand() const { return mHand; }    ///< as the server knows it, as the player ordered it
    const MalayTable& GetTable() const { return mTable; }  ///< likewise
    MalayCards GetShownHand() const;                       ///< with what the player has just done
    MalayTable GetShownTable() const;
    /// What lies at that place now. False: nothing new; melds only grow.
    bool TakeMeld(int index, const MalayCards& cards, std::string_view role);
    std::vector<MalayMark> mMarks;

    // --- What the player may do, and does

    /// What was asked of the server and not yet answered.
    bool IsAsking() const;
    void AskToLay(const MalayRyTableItem& meld);
    void AskToFold();
    void EndAsk();
    /// Nothing can be laid, or the server has said so: this round goes on without the player.
    bool HasFolded() const;
    /// For who is out in a running round. It goes by the whole hand: who stays may pay less, when nobody gets rid of
    /// all cards. Nobody pays more than they have.
    int64_t GetLeavingPrice() const;
    bool CanPlay() const;

    void FreshHints();
    const MalayRyHints& GetHints() const { return mHints; }
    void ShowNextHint();   ///< its cards are selected; after the last one, none
    MalayCards mSelected;  ///< cards of the hand, as they were touched
    void Select(const MalayCards& cards);
    /// What the points on the hand's cards say: the selection, where it can go, else what could be laid.
    MalayCards GetMarked() const;
    /// Where the selection can go, by the places on the table.
    std::map<int, std::vector<MalayRyTableItem>> GetTargets() const;

    void Sort();  ///< by suits and by ranks in turn, each deal too; nothing stays selected
    bool mIsSortedBySuit = false;

private:
    MalayCards mHand;
    MalayTable mTable;
    MalayRyHints mHints;
    size_t mShownHints = 0;  ///< up to the one on show; 0: none is
    std::optional<MalayRyTableItem> mAsked;
    bool mIsAskingFold = false;
    double mAskedUntil = 0;  ///< an answer that does not come is not waited for
};

}  // namespace cr
