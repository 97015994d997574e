#pragma once
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cards/card_value.h"
#include "core/global_data.h"
#include "engine/delegate.h"
#include "table/seats.h"

namespace gin::game {
class GemeBegin;
}

namespace cr {

class SystemBase;
class teenPatti_view;

inline constexpr int kPattiCards = 3;  ///< of a hand

/// Blind, seen, out of the round, or with the cards on the table.
enum class PlayerGameType { Dark, Know, Pack, End };
enum class eCardsGroupType { HighCard, Pair, Color, Sequence, PureSequence, Set, Null };

/// What a head shows: a lost show or a refusal, the round's winner or an agreement.
enum class ResuitFreshType { ThanCardDefeated, LastWin };

/// One player at the table, in one round.
struct TeenPattiPlayerData : SeatedPlayer {
    PlayerGameType mType = PlayerGameType::Dark;
    bool mIsPack = false;  ///< also who has lost a show
    int64_t mPaid = 0;     ///< in this round, with the boot
    std::vector<CardValue> mCards;
    eCardsGroupType mGrpEnum = eCardsGroupType::Null;

    void SetCards(std::vector<CardValue> cards, int type);  ///< as the server says
};

/// What waits for the view to show it. It goes when it is shown, or with its player.
struct TeenPattiUi {
    struct AddBetsData {
        std::string mRoleId;
        int64_t mBets;
        Action mEvent;  ///< when the chips have landed
    };
    std::vector<AddBetsData> mAddBetsInfos;
    std::map<std::string, bool> mHandCardsAniData;  ///< whose cards turn up; true: and down again
    std::vector<std::string> mHandCardsStateData;
    std::vector<std::string> mWillFreshData;  ///< whose cards go
    std::vector<std::string> ThanCardObjDate;
    std::vector<std::string> mInLight;                                      ///< whose hands are being compared
    std::optional<std::pair<std::string, std::string>> mThanCardBrandData;  ///< who asks whom
    Action mSettleEvent;

    void Forget(std::string_view roleId);
};

/// The parts of the view that are drawn anew by eFreshUI.
enum eTeenPattiUI {
    eDeskBets,
    eHandCards,
    eHandCardsAni,
    eAddBets,
    ThanCardFollow = 5,
    eDealingCards,
    eCardsType,
    eForceResult,
    eSettlementFre,
    eFreshSingleCardsGrp,
    eThanCardBrand,
};

/// A Teen Patti table for one round: all that its systems share. The next round has a record of its own.
class TeenPattiData : public IGlobalData, public Seats<TeenPattiPlayerData> {
public:
    static constexpr int kSeats = 5;

    explicit TeenPattiData(bool isGemTable);
    ~TeenPattiData() override;
    int getGlobalDataKey() const override { return eTeenPartty; }
    static std::shared_ptr<TeenPattiData> Get();  ///< none before the first table

    const bool mIsGemTable;
    std::vector<std::shared_ptr<SystemBase>> mSystemList;

    // --- Players

    void RstData();                                                     ///< nobody sits here yet
    std::vector<const TeenPattiPlayerData*> GetTabelPosList() const;    ///< who plays, by seat
    std::vector<const TeenPattiPlayerData*> GetSurvivePlayers() const;  ///< of these, who is still in the round
    const TeenPattiPlayerData* GetLastPosPlayer() const;                ///< the last of them: whom a side show asks
    bool IsWatcher() const;                                             ///< the own player only watches

    // --- The round

    std::shared_ptr<const gin::game::GemeBegin> mGameBeginData;  ///< none before the deal
    std::string TurnRoleId;                                      ///< empty: nobody's
    bool mIsPlayStage = false, mIsSettleStage = false;
    bool mIsPaid = false;    ///< the pot has reached the winner
    int64_t mTableBets = 0;  ///< the pot
    int64_t mBasicBets = 0;  ///< what a blind player pays; who has seen pays double
    std::string mWinnerId, mLoseId;
    int64_t mWon = 0;  ///< by the winner: the pot without the house's share
    bool mIsEndShowCard = false, mIsForceSettle = false;
    std::string ResuitFreshId, DecisionsFreshId, ThinkFreshId;  ///< whose heads show a result, an answer, a thought

    TeenPattiUi mUiData;
    Ref<teenPatti_view> mView;

    bool IsMyTurn() const;
    bool IsRebuild() const;  ///< a lost round is told again: everything takes its last place at once
    int64_t GetBoot() const;
    int64_t GetMoney(const gin::common::PlayerInfo& player) const;  ///< that this table plays for
    /// After a payment: the unit follows it.
    void SetPaid(int64_t paid, bool hasSeen, int64_t pot);

    // --- The own player's choice

    static constexpr int kMaxRate = 2;
    int mBetRate = 1;
    bool mIsMarchGame = false;    ///< plays in this round
    bool mIsGameEnd = false;      ///< it is over
    bool mIsInThanCard = false;   ///< has bet, packed or asked for a show, and waits
    bool mIsSelThanCard = false;  ///< is asked for a side show
    std::string mAskerId;         ///< by whom
    bool IsSee() const;
    bool IsPack() const;
    int64_t GetStake() const;  ///< of the next bet
    int64_t GetOwnMoney() const;
    bool IsGoldLack() const { return GetOwnMoney() < GetStake(); }
    bool IsMaxChaal() const;
    int64_t GetResidualPourNum() const;  ///< stakes that the own money still covers; -1: unknown
    bool CanBet() const { return IsMyTurn() && mIsMarchGame && !mIsInThanCard && !IsPack(); }
    /// With two players left anybody may ask; with more, both must have seen.
    bool CanShow() const;
    void SetBetRate(int op);  ///< up or down by one

    static inline double mSwitchBtnNowTime = -100;  ///< when another table was asked for last
};

/// The one where the player sits.
inline TeenPattiData& PattiTable() {
    return *TeenPattiData::Get();
}

}  // namespace cr
