#include "table/watcher_tip.h"

#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "lobby/game_choice.h"
#include "table/table_messages.h"

namespace cr {

static const ViewPaths kWatcherPaths("prefab/ui/observer_tip",
                                     {"btn_wait", "btn_switch", "back/wait_txt", "back/time_txt"});

ObserverTips::ObserverTips(Node* ob)
    : mOb_(ob),
      mBtnWait(ob->Find("btn_wait")),
      mBtnSwitch(ob->Find("btn_switch")),
      mDesBack(ob->Find("back")),
      mShowText(ob->Find<Text>("back/wait_txt")),
      mTimeText(ob->Find<Text>("back/time_txt")) {}

void ObserverTips::AskToSwitch(Action switchTable) {
    if (!mOb_) return;
    if (GameChoice::Get().ePrivateGameState != ePrivateGameState::NoPrivate) switchTable = {};
    mShowText->SetText(Localization::GetStr(switchTable ? "SHARED_34" : "WATCH_WAIT"));
    mBtnSwitch->SetActive(static_cast<bool>(switchTable));
    if (!switchTable) mBtnWait->SetAnchoredPosition({0, mBtnWait->GetAnchoredPosition().y});
    mTimeText->GetNode()->SetActive(false);
    ButtonWarp::Get(mBtnWait.Get(), kClick)->SetClickFunc([tips = *this]() mutable { tips.Hide(); });
    BackKey::Hides(mOb_.Get());
    ButtonWarp::Get(mBtnSwitch.Get(), kClick)->SetClickFunc([tips = *this, switchTable]() mutable {
        switchTable();
        tips.Hide();
    });
}

void ObserverTips::ShowWaiting(int seconds) {
    if (!mOb_) return;
    mShowText->SetText(Localization::GetStr("SHARED_33"));
    mBtnWait->SetActive(false);
    mBtnSwitch->SetActive(false);
    Text* time = mTimeText.Get();
    time->GetNode()->SetActive(true);
    time->SetText("");
    SingleAnimation::Get(mOb_.Get())->ShowAni(After(1, {}).SetLoops(seconds).OnStep([time, left = seconds]() mutable {
        time->SetText(std::to_string(--left));
    }));
}

void ObserverTips::Hide() {
    if (!mOb_) return;
    mOb_->SetActive(false);
    SingleAnimation::Get(mOb_.Get())->ClearAni();
}

void ObserverTips::Destroy() {
    if (mOb_) mOb_->Destroy();
}

// --- The system

static constexpr eMsg kMessages[] = {eMsg::eObserver, eMsg::eFreshPlayer, eMsg::eGameViewClose};

std::span<const eMsg> WatcherSystem::Hears() const {
    return kMessages;
}

bool WatcherSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    const auto* table = TableMessages::GetTable();
    if (mTip && (id == eMsg::eGameViewClose || !table || !table->isWatcher())) {
        mTip->Destroy();
        mTip.reset();
    }
    Node* layer = id == eMsg::eObserver && !mTip ? mLayer() : nullptr;
    Node* tip = layer ? Engine::Get().GetAssets().Make("prefab/ui/observer_tip", layer) : nullptr;
    if (!tip) return false;
    if (mHeight) {
        tip->SetAnchors({.5f, 0}, {.5f, 0});
        tip->SetAnchoredPosition({0, *mHeight});
    }
    mTip.emplace(tip).AskToSwitch(
        [] { TableMessages::Say(eMsgId::CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage()); });
    return false;
}

}  // namespace cr
