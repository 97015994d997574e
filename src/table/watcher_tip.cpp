/*
 * Gives a watcher the choice to wait or to switch tables, and takes the tip away when the game
 * ends or the watching does. WatcherSystem makes the prefab on a message and keeps an
 * ObserverTips, which fills in the words and wires the buttons. The same tip can show a countdown
 * without buttons instead.
 */
#include "table/watcher_tip.h"

#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "lobby/game_choice.h"
#include "table/table_messages.h"

namespace cr {

const ViewNodes<ObserverTips::Nodes> ObserverTips::kNodes("observer_tip", {{"btn_wait", &Nodes::wait},
                                                                           {"btn_switch", &Nodes::switches},
                                                                           {"back/wait_txt", &Nodes::words},
                                                                           {"back/time_txt", &Nodes::seconds}});

ObserverTips::ObserverTips(Node* ob) : mOb_(ob), mNodes(kNodes.Find(ob)) {}

void ObserverTips::AskToSwitch(Action switchTable) {
    if (!mOb_) return;
    // Emptying the action here makes the lines below treat a private table like one without a way
    // to switch.
    if (GameChoice::Get().ePrivateGameState != ePrivateGameState::NoPrivate) switchTable = {};
    mNodes.words->SetText(Localization::GetStr(switchTable ? "SHARED_34" : "WATCH_WAIT"));
    mNodes.switches->SetActive(static_cast<bool>(switchTable));
    // Alone, the wait button moves to x = 0 and keeps its height.
    if (!switchTable) mNodes.wait->SetAnchoredPosition({0, mNodes.wait->GetAnchoredPosition().y});
    mNodes.seconds->GetNode()->SetActive(false);
    // Both click handlers hold a copy of this object, so they don't depend on how long the
    // original lives.
    ButtonWarp::Get(mNodes.wait.Get(), kClick)->SetClickFunc([tips = *this]() mutable { tips.Hide(); });
    BackKey::Hides(mOb_.Get());
    ButtonWarp::Get(mNodes.switches.Get(), kClick)->SetClickFunc([tips = *this, switchTable]() mutable {
        switchTable();
        tips.Hide();
    });
}

void ObserverTips::ShowWaiting(int seconds) {
    if (!mOb_) return;
    mNodes.words->SetText(Localization::GetStr("SHARED_33"));
    mNodes.wait->SetActive(false);
    mNodes.switches->SetActive(false);
    Text* time = mNodes.seconds.Get();
    time->GetNode()->SetActive(true);
    time->SetText("");
    // The count is lowered before it is written: for 3 seconds the steps show 2, 1 and 0, and
    // until the first the text is empty.
    SingleAnimation::Get(mOb_.Get())->ShowAni(After(1, {}).SetLoops(seconds).OnStep([time, left = seconds]() mutable {
        time->SetText(std::to_string(--left));
    }));
}

void ObserverTips::Hide() {
    if (!mOb_) return;
    mOb_->SetActive(false);
    // Ends a countdown that ShowWaiting may have started.
    SingleAnimation::Get(mOb_.Get())->ClearAni();
}

void ObserverTips::Destroy() {
    if (mOb_) mOb_->Destroy();
}

// --- The system

static constexpr eMsg kMessages[] = {eMsg::eObserver, eMsg::eFreshPlayer, eMsg::eGameViewClose, eMsg::eNextNewGame};

std::span<const eMsg> WatcherSystem::Hears() const {
    return kMessages;
}

bool WatcherSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    const auto* table = TableMessages::GetTable();
    const bool hasEnded = id == eMsg::eGameViewClose || id == eMsg::eNextNewGame;
    // eFreshPlayer has no branch of its own: it only brings this check about. No table counts as
    // not watching.
    if (mTip && (hasEnded || !table || !table->isWatcher())) {
        mTip->Destroy();
        mTip.reset();
    }
    // A tip that was merely hidden still fills mTip, so a further eObserver makes no second one
    // while the player watches.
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
