#include "games/malay/stages.h"

#include "contracts/game_malay.pb.h"
#include "core/ui_manager.h"
#include "games/malay/malay_data.h"
#include "games/malay/malay_view.h"
#include "games/malay/results.h"
#include "table/stage_system.h"
#include "table/table_view.h"
#include "table/tutorial.h"
#include "table/way_out.h"

namespace cr {
namespace {

template <eMalayRyStage Name>
struct MalayStage : TableStage<Name, MalayRyData> {
    using TableStage<Name, MalayRyData>::TableStage;
    malayRy_view* View() const { return this->mTable.mView.Get(); }
};

struct EnterStage : MalayStage<eEnterGame> {
    using MalayStage::MalayStage;
    void begin() override {
        ShowTable("malayRy_view");
        if (Tutorial::IsInTutorial() && View()) Tell<UIBase*>(eMsg::eGetGameViewIns, View());
    }
};

/// The cards come one after another; a turn that begins earlier ends the deal.
struct BeginStage : MalayStage<eGameBegin> {
    using MalayStage::MalayStage;
    void begin() override {
        WayOut::Close();  // from now on nobody may go
        if (View()) View()->mBanner.Hide();
        constexpr float kCard = .05f, kFlight = .5f, kTurned = 1;
        const float seconds = kCard * static_cast<float>(mTable.GetHand().size()) + kFlight + kTurned;
        Tell(eMsg::eDealingBegin);
        if (mTable.IsRebuild()) return Finish();
        mTween = After(seconds, [this] { Finish(); });
    }
    void end() override {
        mTween.Kill();
        Finish();
    }

private:
    void Finish() { Tell(eMsg::eDealingEnd); }
};

struct TurnsStage : MalayStage<eGamePlay> {
    using MalayStage::MalayStage;
    void begin() override { mTable.mIsPlayStage = true; }
};

/// The last cards are seen first, then who has won, then what it brought.
struct SettlementStage : MalayStage<eSettlement> {
    using MalayStage::MalayStage;
    void begin() override {
        constexpr float kBanner = .8f, kDraw = 3, kWinner = 1.5f, kResult = 5;
        CloseOverTable(View(), {});  // leaving is free from now on: no key that was meant for the round does it
        const auto showResult = [this] {
            if (View()) View()->mBanner.Hide();
            if (View()) View()->CloseMenu();  // with the wheel's tasks
            CloseOverTable(View(), {"innerStore_view", "roleinfo_view_v2"});
            UIManager::Instance()->OpenView("malayRyJiesuan_view");
        };
        if (mTable.IsRebuild()) {  // who comes back has not much time left for it
            mTween = After(0, showResult);
            return;
        }
        const bool hasWinner = mTable.mSettlement && !MalayWinner(*mTable.mSettlement).empty();
        Sequence s;
        if (hasWinner)
            s.CallAt(kWinner, [] {
                Tell(eMsg::eMalayRyCloseDownPage);  // that the player is out
                UIManager::Instance()->OpenView("malayRyJiesuanResult_view");
            });
        else
            s.CallAt(kBanner, [this] {
                if (View()) View()->mBanner.Show("TIPS_PJ_015");
            });
        mTween = s.CallAt(hasWinner ? kWinner + kResult : kDraw, showResult);
    }
};

struct NextRoundStage : MalayStage<eGameReBegin> {
    using MalayStage::MalayStage;
    bool CanRepeat() const override { return true; }  // who waits may go to another table
    void begin() override {
        Tell(eMsg::eMalayRyCloseDownPage);
        CloseAllOverTable(View());
        mTable.RstData();
        if (View()) {
            View()->CloseMenu();
            View()->mBanner.Show("TIPS_PJ_017");
        }
        Tell(eMsg::eFreshUI);
    }
};

}  // namespace

std::shared_ptr<SystemBase> MakeMalayRyStages(MalayRyData& data) {
    return MakeStages<EnterStage, BeginStage, TurnsStage, SettlementStage, NextRoundStage>(data);
}

}  // namespace cr
