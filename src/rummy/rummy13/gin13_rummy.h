#pragma once
#include <algorithm>
#include <map>
#include <memory>
#include <string>

#include "core/singleton.h"
#include "rummy/cards/hand_groups.h"
#include "rummy/table/rummy_game.h"
#include "table/way_out.h"

namespace gin::game {
class AllDropCard;
class AllPoolPoint;
class DropCurRoundRsp;
class Over;
class PoolUpdate;
}  // namespace gin::game

namespace cr {

/// The points of each player over the rounds of a pool.
struct PoolPointData : IGlobalData {
    void SetPoint(const gin::game::Over& over);
    void SetPoint(const gin::game::AllPoolPoint& points);
    int GetPoint(const std::string& roleId) const;
    void ResetData() { mCurrentPoint_.clear(); }
    int getGlobalDataKey() const override { return ePoolPoint; }
    static std::shared_ptr<PoolPointData> Get() {
        return GlobalData::Instance()->GetSingleData<PoolPointData>(ePoolPoint);
    }

private:
    std::map<std::string, int> mCurrentPoint_;
};

/// What the views of a round's result are opened with.
struct JieSuanData {
    bool mShowTitle = false, mNeedAni = false;
    bool mCloseDestory = false;  ///< a look back: closing it leaves the table alone
    std::shared_ptr<const gin::game::Over> mOverData;
};

/// A 13-card table: points, pool, tournament and private ones. It follows the server, holds the round, carries out what
/// the player does, and tells the bus; the view reads it back. Leaving the table ends it, also from inside its own
/// calls, so keep no pointer to it: ask Instance() each time. One that is asked for without a table is empty and sends
/// nothing.
class Gin13Rummy : public Singleton<Gin13Rummy>, public RummyGame, public IGameRecovery {
public:
    static bool mIsInGame();  ///< a 13-card table runs
    void EnterGame() { ConnectTable(); }
    void QuitGame() override;
    void ClearGameData() override;
    void Recovery() override;
    bool HasNewGame() const { return mEnterNewGameAction; }
    void DropNewGame() { mEnterNewGameAction = false; }

    // --- The round

    Record<const gin::game::DropCurRoundRsp> mDropData() const { return mDropData_; }  ///< the own drop
    Record<const gin::game::AllDropCard> mAllDropCard() const { return mAllDropCard_; }
    Record<const gin::game::Over> mGameOverData() const { return mGameOverData_; }
    Record<const gin::game::PoolUpdate> mCurPoolCoreResultData;  ///< until its view has shown it

    int mCurrentJoker() const { return mCurrentJoker_; }  ///< the wild rank
    int GetWildRank() const override { return mCurrentJoker_; }
    int mDeclareTime() const { return mDeclareTime_; }
    int GetRound() const;  ///< of a pool; 0 before the first
    int64_t GetGoldFromPoint(int64_t points) const {
        return std::clamp<int64_t>(points, 0, 1'000'000) * GetPoint2Gold();  // no product or sum overflows
    }

    // --- The own hand

    const GinVodiGroups& mGroups() const { return mGroups_; }  ///< as CalcStrategy found them
    GinVodiRuleBase& mRules() { return mRules_; }
    void CalcStrategy() override;
    int mCanDiscardCardsNums() const override { return 14; }

    bool isDroped() const;
    int GetDropLostPoint() const;  ///< what dropping costs now
    int GetExitLostPoint() const;  ///< what leaving costs now, in points
    LeavingPrice GetLeavingPrice() const;

    std::string GetWebUniqueName() override { return "GameWeb_____"; }
    void ReleaseIns() override;

private:
    friend Singleton;
    Gin13Rummy();

    struct Messages;  ///< the handlers: gin13_messages.cpp
    void RegistMsgEvents() override;
    bool HasEnded() const override { return IsRelease(); }
    void End() override { StaticRelease(); }
    PlayMethodType GetLobbyPage() const override;

    GinVodiGroups mGroups_{true, 0};
    GinJokerInfinite mRules_;

    Record<gin::game::DropCurRoundRsp> mDropData_;
    Record<gin::game::AllDropCard> mAllDropCard_;
    Record<gin::game::Over> mGameOverData_;
    int mCurrentJoker_ = 0, mDeclareTime_ = 0;
};

}  // namespace cr
