#include "games/rummy500/stages.h"

#include "core/ui_manager.h"
#include "games/rummy500/rummy500_data.h"
#include "games/rummy500/rummy500_view.h"
#include "table/stage_system.h"
#include "table/table_view.h"
#include "table/tutorial.h"

namespace cr {
namespace {

void Fresh() {
    Tell(eMsg::eFreshUI);
}

template <eRY500Stage Name>
struct R500Stage : TableStage<Name, Rummy500Data> {
    using TableStage<Name, Rummy500Data>::TableStage;
    rummy500_view* View() const { return this->mTable.mView.Get(); }
};

struct EnterStage : R500Stage<eEnterGame> {
    using R500Stage::R500Stage;
    void begin() override {
        ShowTable("rummy500_view");
        if (Tutorial::IsInTutorial() && View()) Tell<UIBase*>(eMsg::eGetGameViewIns, View());
    }
};

/// The cards come one after another; a turn that begins earlier ends the deal.
struct DealingStage : R500Stage<eDealingCard> {
    using R500Stage::R500Stage;
    void begin() override {
        if (View()) View()->mBanner.Hide();
        constexpr float kCard = .2f, kLanded = .4f;
        const float seconds = kCard * static_cast<float>(mTable.GetBoard().hand.size()) + kLanded;
        if (!mTable.IsRebuild()) mTween = After(seconds, [this] { Finish(); });
    }
    void end() override {
        mTween.Kill();
        Finish();
    }

private:
    void Finish() { Tell(eMsg::eRummy500DealingCardsFinish); }
};

struct TurnsStage : R500Stage<ePlay> {
    using R500Stage::R500Stage;
    void begin() override { mTable.mIsPlayStage = true; }
};

/// The last cards are seen first, then the result.
struct SettlementStage : R500Stage<eSettlement> {
    using R500Stage::R500Stage;
    void begin() override {
        constexpr float kWords = 1, kResult = 3;
        CloseOverTable(View(), {});  // leaving is free from now on: no key that was meant for the round does it
        Sequence s;
        s.CallAt(kWords, [this] {
            if (View() && !mTable.mIsMatch) View()->mBanner.Show("TIPS_PJ_015");
        });
        s.CallAt(kResult, [this] {
            if (!mTable.mSettleData) return;  // told again to who has closed it meanwhile
            if (View()) View()->CloseMenu();  // with the wheel's tasks
            CloseOverTable(View(), {"innerStore_view", "roleinfo_view_v2"});
            UIManager::Instance()->OpenView("ry500jiesuan_view");
        });
        mTween = s;
    }
};

struct NextRoundStage : R500Stage<eNextRoundReady> {
    using R500Stage::R500Stage;
    bool CanRepeat() const override { return true; }  // who waits may go to another table
    void begin() override {
        CloseOverTable(View(), {"ry500jiesuan_view"});
        const bool leadsOn = mTable.mSettleData && mTable.mBigSettleData;
        mTable.RstData();
        if (View()) View()->ShowWaiting();
        Fresh();
        if (leadsOn) UIManager::Instance()->OpenView("RummyTowJiesuanResult_view");
    }
};

}  // namespace

std::shared_ptr<SystemBase> MakeRummy500Stages(Rummy500Data& data) {
    return MakeStages<EnterStage, DealingStage, TurnsStage, SettlementStage, NextRoundStage>(data);
}

}  // namespace cr
