/*
 * The four stages of a round at the table. They draw nothing themselves: a stage sets flags and
 * waiting data in the shared TeenPattiData and sends messages, and the systems that hear them do
 * the showing. What a stage starts in begin is brought to its end in end, so that leaving early
 * doesn't leave a deal or a result half done.
 */
#include "games/teenpatti/stages.h"

#include "contracts/game_teenpatti.pb.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/teenpatti_view.h"
#include "table/rank_rise.h"
#include "table/stage_system.h"
#include "table/table_view.h"

namespace cr {
namespace {

using enum eTeenPattiStage;

template <eTeenPattiStage Stage>
using TeenPattiStage = TableStage<Stage, TeenPattiData>;

struct TeenPattiEnterGame : TeenPattiStage<eEnterGame> {
    using TableStage::TableStage;
    void begin() override { ShowTable("teenPatti_view"); }
};

/// The boots fly to the pot, and the cards are dealt.
struct TeenPattiRoundBegin : TeenPattiStage<eRoundBegin> {
    using TableStage::TableStage;
    void begin() override {
        if (mTable.mView) mTable.mView->mBanner.Hide();
        auto& bets = mTable.mUiData.mAddBetsInfos;
        // Watchers pay no boot, as GetTabelPosList leaves them out.
        for (auto* p : mTable.GetTabelPosList()) bets.push_back({p->RoleId(), mTable.GetBoot(), {}});
        if (!bets.empty())
            bets.back().mEvent = [view = mTable.mView] {
                if (view) view->ShowPot();
                Tell(eMsg::eFreshUI, eDeskBets);
            };
        Tell(eMsg::eFreshUI, eDealingCards);
    }
    // Forces the deal to its end if the stage is left while cards are still on their way.
    void end() override { Tell(eMsg::eForceFreshUI, eDealingCards); }
};

struct TeenPattiStagePlay : TeenPattiStage<ePlay> {
    using TableStage::TableStage;
    void begin() override { mTable.mIsPlayStage = true; }
    void end() override { mTable.mIsPlayStage = false; }
};

/// The hands are shown, then the pot goes to the winner.
struct TeenPattiSettlement : TeenPattiStage<eSettlement> {
    using TableStage::TableStage;
    void begin() override {
        mTable.mIsSettleStage = true;
        if (!mTable.mIsForceSettle) return ShowResult();
        // A forced result is announced first, and the hands wait for this event. It may come after
        // the stage has ended, hence the second look at mIsSettleStage.
        mTable.mUiData.mSettleEvent = [this] {
            if (mTable.mIsSettleStage) ShowResult();
        };
        Tell(eMsg::eFreshUI, eForceResult);
    }
    void end() override {
        // Without this the winner could still be shown one second into whatever follows.
        mTween.Kill();
        mTable.mIsSettleStage = false;
        Tell(eMsg::eForceFreshUI, eHandCardsAni);
    }

private:
    void ShowResult() {
        Tell(eMsg::eFreshUI, eHandCards);
        Tell(eMsg::eFreshUI, eHandCardsAni);
        // A rebuilt round skips the pause, and ShowWinner leaves out the rank rise for it.
        if (mTable.IsRebuild()) return ShowWinner();
        mTween = After(1, [this] { ShowWinner(); });
    }
    void ShowWinner() {
        Tell(eMsg::eFreshHeadResult, ResuitFreshType::LastWin);
        Tell(eMsg::eFreshUI, eCardsType);
        Tell(eMsg::eFreshUI, eSettlementFre);
        if (!mTable.IsRebuild()) ShowRankRise();
    }
};

}  // namespace

std::shared_ptr<SystemBase> MakeStages(TeenPattiData& table) {
    return MakeStages<TeenPattiEnterGame, TeenPattiRoundBegin, TeenPattiStagePlay, TeenPattiSettlement>(table);
}

}  // namespace cr
