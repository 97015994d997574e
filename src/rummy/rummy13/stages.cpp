/*
 * Runs a 13-card round from play to result. InitStage lists the stages in the order of their
 * names; the three managers share the first six and differ in the show at the end and in the view
 * that opens for the result. An end stage clears the table, plays its show or waits, and passes on
 * to eJieSuan, which opens the result and closes game_view. Telling a message can end the table,
 * so the stages look at game_view::mIns again before they go on with it.
 */
#include "rummy/rummy13/stages.h"

#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "lobby/role_info.h"
#include "rummy/rummy13/coins.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/rummy13/results/jiesuan_view.h"
#include "rummy/table/game_view.h"
#include "rummy/table/round_stages.h"
#include "table/own_tween.h"
#include "table/tutorial.h"

namespace cr {
namespace {

class Gin13PlayCardStage : public PlayCardStage {
    void OnBegin(game_view& view) override {
        view.SetCardJokerShow();
        view.EnableHistoryCardBtn();
    }
};

class Gin13ThrowCardStage : public ThrowCardStage {
    // Keeps what the base made and replaces one field, for the own player only, with the value
    // stored in DeclareInfo.
    ThrowCardAni::Show GetShow() const override {
        auto show = ThrowCardStage::GetShow();
        if (RoleInfo::Instance()->isSelfId(show.mThrowRoleId))  // what others show with comes from their seat
            show.mThrowCardIsInHand =
                GlobalData::Instance()->GetSingleData<DeclareInfo>(eDeclareInfo)->mThrowCardInHand;
        return show;
    }
};

/// The others arrange their hands for the last time.
class Gin13DeclareStage : public ListeningStage {
public:
    int stageName() const override { return Gin13GameStageMgr::eDeclare; }
    // The winner has no cards left to arrange, so the hand is hidden and the wait text comes at
    // once. The others get the text only with eGameDeclarCallBack.
    void begin() override {
        if (!GameStageUtil::CheckGameView()) return;
        ShowTimers();
        if (RoleInfo::Instance()->isSelfId(Gin13Rummy::Instance()->mWiner())) {
            game_view::mIns->HideHandCard(Gin13Rummy::Instance()->isRebuild());  // the words come there
            ShowWaitText();
        }
        Listen({eMsg::eGameDeclarCallBack, eMsg::eRivalDeclared, eMsg::ePlayerLevelGame});
        FreshHeads();
    }
    // The text goes even when the view is already gone. If the view took it along, the Ref is
    // empty and there is nothing to destroy.
    void end() override {
        StopListening();
        if (mWait_) mWait_->Destroy();
        if (!game_view::mIns) return;
        auto& nodes = game_view::mIns->mNodes;
        for (auto* thing : {&nodes.MaskImge_tr, &nodes.selfDeclare_tr})
            if (*thing) (*thing)->SetActive(false);
    }
    // Any of the three messages can be the one after which nobody is awaited, for instance when
    // the last player still arranging leaves. So the text is checked each time, not only when a
    // rival has declared.
    void OnMsg(eMsg id, const Extra&) override {
        if (id == eMsg::eGameDeclarCallBack) ShowWaitText();
        if (mWait_ && !IsAwaited()) mWait_->Destroy();
        FreshHeads();
    }

private:
    static constexpr float mDeclareTime = 10;

    static void FreshHeads() {
        if (!game_view::mIns) return;
        if (auto* heads = game_view::mIns->GetFunctionModel<IHeadStateFresh>()) heads->FreshHeadState();
    }
    // Called only from begin, so all who are still declaring get the same full time. A player
    // without a head is logged and the rest still get their timers.
    static void ShowTimers() {
        auto* heads = game_view::mIns->mGameHead();
        if (!heads) return;
        for (auto& player : Gin13Rummy::Instance()->mWarpPlayers()) {
            if (player->mActionState() != ePlayerActionState::eDeclaring) continue;
            auto* head = heads->GetHeadInfoById(player->GetRoleId());
            if (!head)
                LogError("当前牌局没有此头像:{}", player->GetRoleId());
            else if (!player->mGamePlayer->info().iswatcher())
                head->ShowTurn(mDeclareTime);
        }
    }
    /// Somebody still arranges cards.
    static bool IsAwaited() {
        // Watchers do not count, just as they get no timer; otherwise one in this state would keep
        // the text up with nobody to wait for.
        return std::ranges::any_of(Gin13Rummy::Instance()->mWarpPlayers(), [](auto& player) {
            return player->mActionState() == ePlayerActionState::eDeclaring && !player->mGamePlayer->info().iswatcher();
        });
    }
    // Can be called again without harm, as the winner does by way of begin and then the callback:
    // a text that is there stays the only one. Without a clock there is no parent to put it under,
    // and nothing is shown.
    void ShowWaitText() {
        Node* clock = game_view::mIns ? game_view::mIns->mNodes.Clock_tr.Get() : nullptr;
        if (mWait_ || !clock || !IsAwaited()) return;
        mWait_ = Engine::Get().GetAssets().Make("prefab/ui/waitrivaltxt", clock->GetParent());
        if (!mWait_) return;
        // Places it right behind the clock among the siblings; a new child would otherwise not be
        // next to it.
        mWait_->SetSiblingIndex(clock->GetSiblingIndex() + 1);
        mWait_->SetAnchoredPosition({0, 198});
        const Ref text(mWait_->GetInChildren<Text>());
        // The counter lives in the closure, so the lambda has to be mutable. It gives no dots,
        // then one, two, three and none again, a step every half second.
        auto show = [text, i = 0]() mutable {
            text->SetText(Localization::GetStr("TIPS_PJ_009") + std::string(i, '.'));
            i = (i + 1) % 4;
        };
        SingleAnimation::Get(text->GetNode())->ShowAni(Sequence().Call(show).Interval(.5f).SetLoops(-1));
    }
    Ref<Node> mWait_;
};

/// What all games do when a round ends. The tutorial speaks before the result comes.
class EndStage : public ListeningStage {
public:
    int stageName() const override { return Gin13GameStageMgr::eEndEffect; }
    // When a table is rebuilt, the show is left out and the result waits for eRebuildGameEnd.
    // Otherwise Show runs and must end in Down, or the round would stop here.
    void begin() override {
        if (!GameStageUtil::CheckGameView() || !ClearTable()) return;
        // Who comes back has not much time left for the result, and gets it at once.
        Gin13Rummy::Instance()->isRebuild() ? Listen({eMsg::eRebuildGameEnd}) : Show();
    }
    // Serves both waits, the end of the rebuild and the tutorial's answer. One run of the stage
    // listens for just one of them, so the message need not be told apart.
    void OnMsg(eMsg, const Extra&) override { GameStageUtil::Play(Gin13GameStageMgr::eJieSuan); }

protected:
    virtual void Show() = 0;  ///< then Down
    void Down() {
        if (!Tutorial::IsInTutorial()) return GameStageUtil::Play(Gin13GameStageMgr::eJieSuan);
        // Listens before it tells, so that an answer given at once, from inside Tell, is not
        // missed.
        Listen({eMsg::eTutorialTriggerToLocal});
        Tell(eMsg::eTutorialTriggerFromLocal);
    }

private:
    /// False: whoever heard of it ended the table.
    static bool ClearTable() {
        // This reference is good only up to the Tell below. After that only mIns may be asked,
        // which is what the return value does.
        game_view& view = *game_view::mIns;
        view.HideHandCard(false);
        if (auto* heads = view.mGameHead()) heads->DisableAllHeadTimerAndOverTimeAudio();
        view.DisableAllTableThing();
        view.DisableTopUIs();
        Tell(eMsg::eFreshPlayer);
        return static_cast<bool>(game_view::mIns);
    }
};

/// The chips go to the winner.
class Gin13EndEffectStage : public EndStage {
public:
    void end() override {
        StopListening();
        if (game_view::mIns) game_view::mIns->HideHandCard(true);
        // Destroyed here even if the effect has not played to its end, because its callback holds
        // this stage.
        mEffect_.Destroy();
    }

private:
    void Show() override {
        game_view::mIns->ShowGameCenter(false);
        mEffect_.Make(stageName())->Play([this] { Down(); });
    }
    StageAnimation<GameEndEffect> mEffect_;
};

// Has no effect of its own: two seconds pass and then Down follows. The wait holds this stage, so
// end kills it. There too each player's mLostPoint goes back to 0, whether or not the wait ran
// out.
class Gin13PoolEndEffectStage : public EndStage {
public:
    void end() override {
        StopListening();
        for (auto& player : Gin13Rummy::Instance()->mWarpPlayers()) player->mLostPoint = 0;
        mEffect.Kill();
    }

private:
    void Show() override {
        mEffect = After(2, [this] { Down(); });
    }
    OwnTween mEffect;
};

// The function given to the constructor is all that differs between the kinds of game, so one
// class serves both result views.
class Gin13JieSuanStage : public IGameStage {
public:
    explicit Gin13JieSuanStage(void (*openView)(const JieSuanData&)) : mOpenView(openView) {}
    int stageName() const override { return Gin13GameStageMgr::eJieSuan; }
    void begin() override {
        Tell(eMsg::eJiesuanViewOpen);
        if (game_view::mIns) game_view::mIns->DisableTopUIs();  // what was opened since the show
        mOpenView({true, true, false, Gin13Rummy::Instance()->mGameOverData()});
        // Closed last, when the result has already been opened with the data of the round.
        UIManager::Instance()->CloseView("game_view");
    }
    void end() override {}

private:
    void (*const mOpenView)(const JieSuanData&);
};

}  // namespace

// The position in the list is the stage's number, so a new stage needs its name at the same place
// as in the enum. Numbers outside 0 to 7 give null.
const char* Gin13GameStageMgr::StageName(int stage) const {
    static constexpr const char* kNames[] = {"eEnterGame", "eWaitRival", "eDealingCard", "ePlayCard",
                                             "eThrowCard", "eDeclare",   "eEndEffect",   "eJieSuan"};
    return stage >= 0 && stage < static_cast<int>(std::size(kNames)) ? kNames[stage] : nullptr;
}

void Gin13CountDownStage::begin() {
    const Ref<Text> text = GameStageUtil::CheckGameView() ? game_view::mIns->mNodes.NotifyBegin_txt : nullptr;
    if (!text) return;
    text->GetNode()->SetLocalScale(1);
    Tell(eMsg::eFreshPlayer);
    const auto notice = Gin13Rummy::Instance()->mNotifyBeginData();
    // The text is tested a second time because eFreshPlayer may have ended the table. A count of 0
    // or less would leave nothing to loop over.
    if (!text || !notice || notice->countdown() <= 0) return;
    // Shows the number and then lowers it: a countdown of 3 gives 3, 2 and 1, a second each, in
    // three loops. The last number stays until end hides it.
    auto show = [text, left = notice->countdown()]() mutable { text->SetText(std::to_string(left--)); };
    SingleAnimation::Get(text->GetNode())->ShowAni(Sequence().Call(show).Interval(1).SetLoops(notice->countdown()));
}

// Hides the text by its scale, the counterpart of the 1 set in begin; the node itself stays
// active.
void Gin13CountDownStage::end() {
    if (!game_view::mIns) return;
    if (Text* text = game_view::mIns->mNodes.NotifyBegin_txt.Get()) text->GetNode()->SetLocalScale(0);
}

// Takes over both stages. The list is emptied first, so a second call starts anew instead of
// adding to it, and the order must stay that of the stage numbers.
void Gin13GameStageMgr::InitStage(std::unique_ptr<IGameStage> endEffect, std::unique_ptr<IGameStage> result) {
    mStages.clear();
    mStages.push_back(std::make_unique<EnterGameStage>(std::vector{0, 1, 2, 3, 4, 5}));
    mStages.push_back(std::make_unique<GinWaitRivalStage>());
    mStages.push_back(std::make_unique<DealingCardStage>());
    mStages.push_back(std::make_unique<Gin13PlayCardStage>());
    mStages.push_back(std::make_unique<Gin13ThrowCardStage>());
    mStages.push_back(std::make_unique<Gin13DeclareStage>());
    mStages.push_back(std::move(endEffect));
    mStages.push_back(std::move(result));
}

void Gin13GameStageMgr::InitStage() {
    InitStage(std::make_unique<Gin13EndEffectStage>(), std::make_unique<Gin13JieSuanStage>(jiesuan_view::OpenView));
}

void Gin13PoolGameStageMgr::InitStage() {
    // The class name is needed: the InitStage declared in this class hides the base's overload
    // with two parameters.
    Gin13GameStageMgr::InitStage(std::make_unique<Gin13PoolEndEffectStage>(),
                                 std::make_unique<Gin13JieSuanStage>(jiesuan_view::OpenView));
}

// Shares the show with the round of points and differs only in the view for the result.
void Gin13PRIXGameStageMgr::InitStage() {
    Gin13GameStageMgr::InitStage(std::make_unique<Gin13EndEffectStage>(),
                                 std::make_unique<Gin13JieSuanStage>(jiesuan_prix_view::OpenView));
}

}  // namespace cr
