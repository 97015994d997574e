#include "games/rummy500/stages.h"

#include "core/ui_manager.h"
#include "games/rummy500/rummy500_data.h"
#include "games/rummy500/rummy500_view.h"
#include "table/table_view.h"
#include "table/tutorial.h"

namespace cr {
namespace {

void Fresh() {
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshUI);
}

template <eRY500Stage Stage>
class R500Stage : public IGameStage {
public:
    explicit R500Stage(Rummy500Data& data) : mData(data) {}
    ~R500Stage() override { mTween.Kill(); }
    int stageName() const override { return Stage; }
    void end() override { mTween.Kill(); }

protected:
    rummy500_view* View() const { return mData.mView.Get(); }
    Rummy500Data& mData;
    Tween mTween;
};

struct EnterStage : R500Stage<eEnterGame> {
    using R500Stage::R500Stage;
    void begin() override {
        ShowTable("rummy500_view");
        if (Tutorial::IsInTutorial() && View()) MsgMgr::Instance()->SendMsg(0, eMsg::eGetGameViewIns, View());
    }
};

/// The cards come one after another; a turn that begins earlier ends the deal.
struct DealingStage : R500Stage<eDealingCard> {
    using R500Stage::R500Stage;
    void begin() override {
        if (View()) View()->HideBanner();
        constexpr float kCard = .2f, kLanded = .4f;
        const float seconds = kCard * static_cast<float>(mData.GetBoard().hand.size()) + kLanded;
        if (!mData.IsRebuild()) mTween = After(seconds, [this] { Finish(); });
    }
    void end() override {
        mTween.Kill();
        Finish();
    }

private:
    void Finish() { MsgMgr::Instance()->SendMsg(0, eMsg::eRummy500DealingCardsFinish); }
};

struct TurnsStage : R500Stage<ePlay> {
    using R500Stage::R500Stage;
    void begin() override { mData.mIsPlayStage = true; }
};

/// The last cards are seen first, then the result.
struct SettlementStage : R500Stage<eSettlement> {
    using R500Stage::R500Stage;
    void begin() override {
        constexpr float kResult = 3;
        mTween = After(kResult, [] { UIManager::Instance()->OpenView("ry500jiesuan_view"); });
    }
};

struct NextRoundStage : R500Stage<eNextRoundReady> {
    using R500Stage::R500Stage;
    void begin() override {
        UIManager::Instance()->CloseView("ry500jiesuan_view");
        mData.RstData();
        if (View()) View()->ShowWaiting();
        Fresh();
        if (mData.mBigSettleData) UIManager::Instance()->OpenView("RummyTowJiesuanResult_view");
    }
};

}  // namespace

void Rummy500Stages::InitStage() {
    mStages.push_back(std::make_unique<EnterStage>(mData));
    mStages.push_back(std::make_unique<DealingStage>(mData));
    mStages.push_back(std::make_unique<TurnsStage>(mData));
    mStages.push_back(std::make_unique<SettlementStage>(mData));
    mStages.push_back(std::make_unique<NextRoundStage>(mData));
}

}  // namespace cr
