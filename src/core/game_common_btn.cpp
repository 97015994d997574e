/*
 * Wires the buttons of a table's bar, found by their paths under the root. Buttons with a panel
 * are registered with the layer in mWarp_, which opens and closes the panels; the other buttons
 * run their action and then have the layer close what is open. The reward button's text and
 * visibility are read from RoomHooks when the bar is made and whenever its panel opens or closes.
 * The static helpers hold back clicks that come too soon and open views.
 */
#include "core/game_common_btn.h"

#include <algorithm>

#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/system_setting.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace cr {
namespace {

constexpr int kEmojiClicks = 15, kSoundClicks = 17, kVibrationClicks = 18;  // in the players' statistics
constexpr float kSwitchSeconds = 10;
constexpr const char* kReward = "btnsParent/rightTopNode/btnOnlineReward/btnOnlineReward_tr";

}  // namespace

// The root must exist. Without a topGetter the layer is looked up below it.
GameCommonBtn::GameCommonBtn(Node* root, Delegate<Node*()> topGetter, Action help)
    : mRoot(root),
      mWarp_(WarpTransePress::GetTranse(topGetter ? topGetter() : root->Find("btnsParent/TopEv_tr"))),
      mHelpAc_(std::move(help)) {
    // Without a layer no button is bound. The object can still be asked: GetOpenPanel answers -1
    // and OpenPanel does nothing.
    if (!mWarp_) {
        LogError("The button bar \"{}\" has no layer", root->GetName());
        return;
    }
    // The order of the BindPanel calls gives the panels their numbers: menu 0, rewards 1. Bars
    // that hand an open panel on to each other must keep the same order.
    BindPanel("btnsParent/rightTopNode/btnMenu_tr", "Down_tr", {});
    RoomHooks::Get().onlineRewards.add(root);
    RefreshReward();
    BindPanel(kReward, "Ol_rewards_win_tr", {this, &GameCommonBtn::ShowReward});
    BindClick("btnsParent/btnHelp_tr", mHelpAc_);
    BindClick("Down_tr/BtnStore_tr", [] { RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::ePlayedFor); });
    BindClick("btnsParent/btnEmoji_tr", [] {
        RoomHooks::Get().lobby.countClick(kEmojiClicks);
        UIManager::Instance()->OpenView("gamechat_view_v1");
    });
    BindClick("btnsParent/btnChat_tr", [] {
        // The opening of the view is handed over as an action and not run here.
        RoomHooks::Get().people.OpenChat([] {
            UIManager::Instance()->OpenView("globalChat_view", {false});
            LogInfo("world chat");
        });
    });
    BindSwitch(
        "Down_tr/switch/switchSound_tr", [] { return SystemSetting::Instance()->Sound(); },
        [](bool on) { SystemSetting::Instance()->SetSound(on); }, kSoundClicks, -1);
    BindSwitch(
        "Down_tr/switch/switchVib_tr", [] { return SystemSetting::Instance()->Vibration(); },
        [](bool on) { SystemSetting::Instance()->SetVibration(on); }, kVibrationClicks, kClick);
}

// Ties a button to its panel: a click toggles it through the layer, and the layer's answer shows
// or hides the panel and then calls then. A button that isn't found is logged and takes no number,
// so later panels move up by one.
void GameCommonBtn::BindPanel(const char* button, const char* panel, Delegate<void(bool)> then) {
    Node* entry = mRoot->Find(button);
    if (!entry) return LogError("The button bar \"{}\" has no \"{}\"", mRoot->GetName(), button);
    mEntries.emplace_back(entry);
    BackKey::Set(mRoot->Find(panel), {mWarp_.Get(), &WarpTransePress::HideAll});
    // The panel is held by a Ref and tested at each call, because it may be gone by then; then is
    // called all the same.
    mWarp_->RegistHideShow(entry, [then, panel = Ref<Node>(mRoot->Find(panel))](bool show) {
        if (panel) panel->SetActive(show);
        then(show);
    });
    ButtonWarp::Get(entry, kClick)->SetClickFunc([entry = Ref<Node>(entry), warp = mWarp_] {
        if (warp && entry) warp->Toggle(entry.Get());
    });
}

// The number is the place in mEntries, which is also what OpenPanel takes.
int GameCommonBtn::GetOpenPanel() const {
    const auto open =
        std::ranges::find_if(mEntries, [&](auto& entry) { return mWarp_ && mWarp_->IsOpen(entry.Get()); });
    return open == mEntries.end() ? -1 : static_cast<int>(open - mEntries.begin());
}

void GameCommonBtn::HidePanels() {
    // An open panel implies that the layer exists, so mWarp_ needs no test of its own.
    if (GetOpenPanel() >= 0) mWarp_->HideAll();
}

void GameCommonBtn::OpenPanel(int panel) {
    // Numbers out of range are ignored, so the answer of another bar's GetOpenPanel can be passed
    // on as it is, even -1.
    if (panel < 0 || panel >= std::ssize(mEntries) || !mWarp_) return;
    if (Node* entry = mEntries[static_cast<size_t>(panel)].Get()) mWarp_->SetShow(entry, true);
}

/// Has no panel of its own, and so closes the one that is open.
void GameCommonBtn::BindClick(const char* button, Action ac) {
    Node* entry = mRoot->Find(button);
    if (!entry) return LogError("The button bar \"{}\" has no \"{}\"", mRoot->GetName(), button);
    // Captures copies and not the bar itself. The layer is tested after the action, which may have
    // removed it.
    ButtonWarp::Get(entry, kClick)->SetClickFunc([ac, warp = mWarp_] {
        ac();
        if (warp && warp->IsAnyOpen()) warp->HideAll();
    });
}

void GameCommonBtn::BindSwitch(const char* path, bool (*get)(), void (*set)(bool), int type, int touchSound) {
    if (Node* n = mRoot->Find(path)) n->GetOrAdd<SwitchBtn>()->Init(get, set, type, touchSound);
}

void GameCommonBtn::ShowReward(bool show) {
    RefreshReward();
    RoomHooks::Get().onlineRewards.show(mRoot.Get(), show);
}

// Does nothing when the root or the button is gone. The text is set even if the button is then
// hidden.
void GameCommonBtn::RefreshReward() {
    Node* button = mRoot ? mRoot->Find(kReward) : nullptr;
    if (!button) return;
    if (auto* text = button->Find<Text>("Ol_rewards_schedule_txt")) {
        text->SetMarkup(true);
        text->SetText(RoomHooks::Get().onlineRewards.getSchedule());
    }
    button->SetActive(RoomHooks::Get().onlineRewards.IsOpen());
}

Action GameCommonBtn::WarpClickFrequency(Action ac, float seconds, std::string warning) {
    // Lives on the heap because the getter and the setter below, and any copies of the action,
    // must see the same time.
    auto last = std::make_shared<double>(0);
    return WarpClickFrequency(
        std::move(ac), [last] { return *last; }, [last](double t) { *last = t; }, seconds, std::move(warning));
}

Action GameCommonBtn::WarpClickFrequency(Action ac, std::function<double()> getTime,
                                         std::function<void(double)> setTime, float seconds, std::string warning) {
    // Everything is captured by value, since the action outlives this call.
    return [=] {
        const double now = Engine::Get().GetRealTime();
        // Strictly more: with 10 seconds, a click exactly 10 after the last is refused. A refused
        // click does not set the time, so impatient clicking doesn't prolong the wait.
        if (now - getTime() > seconds) {
            // Set before the action runs, so that a click arising within it already counts as too
            // soon.
            setTime(now);
            ac();
        } else if (!warning.empty()) {
            TipsMessage::Open(warning, 5);
        }
    };
}

Action GameCommonBtn::SwitchBtnClick(Text* text, Action ac, std::function<double()> getTime,
                                     std::function<void(double)> setTime) {
    Node* label = text->GetNode();
    // The countdown and the lock below use the same getTime and the same seconds, so the text
    // agrees with what a click will do. The text must exist.
    label->GetOrAdd<BtnShowCountDown>()->Init(getTime, label->GetParent(), kSwitchSeconds,
                                              Localization::GetStr("GV_47"), Localization::GetStr("GV_12"));
    return WarpClickFrequency(std::move(ac), getTime, std::move(setTime), kSwitchSeconds,
                              Localization::GetStr("TIPS_PJ_020"));
}

void GameCommonBtn::InviteFriends() {
    UIManager::Instance()->OpenView("privat_friends_view");
}

void GameCommonBtn::ShowRoleInfo(const RoleDisplayInfo& player) {
    // Chosen first, so that the player is in place when the view opens.
    RoomHooks::Get().lobby.choosePlayer(player);
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

}  // namespace cr
