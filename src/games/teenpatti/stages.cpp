#include "games/teenpatti/stages.h"

#include "contracts/game_teenpatti.pb.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/view.h"
#include "table/stage_system.h"
#include "table/table_view.h"

namespace cr {
namespace {

using enum eTeenPattiStage;

void Fresh(eTeenPattiUI part) {
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshUI, part);
}

template <eTeenPattiStage Stage>
struct TeenPattiStage : IGameStage {
    int stageName() const override { return static_cast<int>(Stage); }
    void end() override {}
    explicit TeenPattiStage(TeenPattiData& table) : mTable(&table) {}
    TeenPattiData* const mTable;
};

struct TeenPattiEnterGame : TeenPattiStage<eEnterGame> {
    using TeenPattiStage::TeenPattiStage;
    void begin() override { ShowTable("teenPatti_view"); }
};

/// The boots fly to the pot, and the cards are dealt.
struct TeenPattiRoundBegin : TeenPattiStage<eRoundBegin> {
    using TeenPattiStage::TeenPattiStage;
    void begin() override {
        if (mTable->mView) mTable->mView->HideBeginBanner();
        auto& bets = mTable->mUiData.mAddBetsInfos;
        for (auto* p : mTable->GetTabelPosList()) bets.push_back({p->RoleId(), mTable->GetBoot(), {}});
        if (!bets.empty())
            bets.back().mEvent = [view = mTable->mView] {
                if (view) view->ShowPot();
                Fresh(eDeskBets);
            };
        Fresh(eDealingCards);
    }
    void end() override { MsgMgr::Instance()->SendMsg(0, eMsg::eForceFreshUI, eDealingCards); }
};

struct TeenPattiStagePlay : TeenPattiStage<ePlay> {
    using TeenPattiStage::TeenPattiStage;
    void begin() override { mTable->mIsPlayStage = true; }
    void end() override { mTable->mIsPlayStage = false; }
};

/// The hands are shown, then the pot goes to the winner.
struct TeenPattiSettlement : TeenPattiStage<eSettlement> {
    using TeenPattiStage::TeenPattiStage;
    ~TeenPattiSettlement() override { mTween.Kill(); }
    void begin() override {
        mTable->mIsSettleStage = true;
        if (!mTable->mIsForceSettle) return ShowResult();
        mTable->mUiData.mSettleEvent = [this] {
            if (mTable->mIsSettleStage) ShowResult();
        };
        Fresh(eForceResult);
    }
    void end() override {
        mTween.Kill();
        mTable->mIsSettleStage = false;
        MsgMgr::Instance()->SendMsg(0, eMsg::eForceFreshUI, eHandCardsAni);
    }

private:
    void ShowResult() {
        Fresh(eHandCards);
        Fresh(eHandCardsAni);
        if (mTable->IsRebuild()) return ShowWinner();
        mTween = After(1, [this] { ShowWinner(); });
    }
    void ShowWinner() {
        MsgMgr::Instance()->SendMsg(0, eMsg::eFreshHeadResult, ResuitFreshType::LastWin);
        Fresh(eCardsType);
        Fresh(eSettlementFre);
    }
    Tween mTween;
};

class TeenPattiStages : public StageSystem {
public:
    explicit TeenPattiStages(TeenPattiData& table) : mTable(table) {}
    void InitStage() override {
        mStages.push_back(std::make_unique<TeenPattiEnterGame>(mTable));
        mStages.push_back(std::make_unique<TeenPattiRoundBegin>(mTable));
        mStages.push_back(std::make_unique<TeenPattiStagePlay>(mTable));
        mStages.push_back(std::make_unique<TeenPattiSettlement>(mTable));
    }

private:
    TeenPattiData& mTable;
};

}  // namespace

std::shared_ptr<SystemBase> MakeStages(TeenPattiData& table) {
    return MakeStageSystem<TeenPattiStages>(table);
}

}  // namespace cr
