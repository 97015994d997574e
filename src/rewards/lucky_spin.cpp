/*
 * Shows a wheel whose result the server has already fixed, and lets the player start it with a
 * downward swipe. OnShow takes the disks and both hit positions from the shared Rewards data,
 * fills in the prizes and starts the hand that demonstrates the swipe. A long enough drag passes
 * the positions to the wheel, whose callback tells the server and closes the view. mIsSpun divides
 * the two phases: once it is set, the hint, a second spin and closing by the player are refused.
 */
#include "rewards/lucky_spin.h"

#include "contracts/common.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/event_listener.h"
#include "core/localization.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/wheel.h"

namespace cr {
namespace {

using enum eMsgId;

// Pressed at y 400 and let go at 290 makes 110, which spins; let go at 320 makes 80, which only
// replays the hand.
constexpr float mDragOffest = 100;  // pixels
constexpr int kFirstGemDisk = 51;

}  // namespace

const ViewNodes<luckSpin_view::Nodes> luckSpin_view::kNodes(
    "luckSpin_view", {{"ViewNode_tr/spinNode_tr/btnClose_tr", &Nodes::close},
                      {"ViewNode_tr/spinNode_tr/dialContentNode/dialNode_tr", &Nodes::wheel},
                      {"ViewNode_tr/spinNode_tr/dialContentNode/tutorialHandle_tr", &Nodes::hand},
                      {"ViewNode_tr/spinNode_tr/dialContentNode/swipe_tr", &Nodes::hint}});

void luckSpin_view::OnCreate() {
    PopPage::OnCreate();
    Node* n = GetNode();
    mNodes = kNodes.Find(n);
    BackKey::Set(n, {this, &luckSpin_view::OnClickClosePage}, {mNodes.close});
    const auto* curves = n->Get<AnimationCurveRepositor>();
    mWheel = mNodes.wheel->Add<Wheel>();
    mWheel->Init(curves && !curves->mCurves.empty() ? curves->mCurves[0] : nullptr);
    auto* drag = EventListener::get(mWheel->GetHandle());
    drag->onDragBegin = [this](PointerEvent& e, Node*) { _beginPosY = e.pressPosition.y; };
    drag->onDragEnd = [this](PointerEvent& e, Node*) {
        // The distance is signed, so an upward swipe does not spin, however long it is.
        e.dragging&& _beginPosY - e.position.y >= mDragOffest ? SetDialWorkData() : PlayHeadTutorial();
    };
    drag->onClick = {this, &luckSpin_view::PlayHeadTutorial};
}

void luckSpin_view::OnShow(const Args& args) {
    // Without data both positions stay -1 and the prefab's prizes are left as they are.
    if (const auto& data = Rewards::Get()._curLuckSpinData) {
        const auto& spin = data->spindata();
        _outResultIndex = spin.outerdiskhitpos();
        _inResultIndex = spin.innerdiskhitpos();
        InitShow(spin.outerdiskid(), spin.innerdiskid());
    }
    PlayHeadTutorial();
    PopPage::OnShow(args);
}

void luckSpin_view::InitShow(int outerDisk, int innerDisk) {
    const auto& rows = XLuaMgr::Instance()->spin_reward;
    // The columns count from 1: i = 0 reads "reward1" in the row of that disk.
    auto get = [&](int disk, int i) { return rows.GetInt(disk, fmt::format("reward{}", i + 1)); };
    const Wheel::Nodes& wheel = mWheel->GetNodes();
    for (int i = 0; i < Wheel::kOuter; ++i) {
        wheel.coins[i]->SetSprite(outerDisk < kFirstGemDisk ? "ui_atlas/common/icon_coin2"
                                                            : "ui_atlas/common/icon_diamond");
        ShowText(wheel.rewards[i], Amount(get(outerDisk, i)));
    }
    for (int i = 0; i < Wheel::kInner; ++i) ShowText(wheel.factors[i], fmt::format("x{}", get(innerDisk, i)));
}

/// Twice, then again after a while: a reward may have lain over it. At once when the player tries something else.
void luckSpin_view::PlayHeadTutorial() {
    constexpr float kWhile = 3;
    if (mIsSpun) return;
    Node* hand = mNodes.hand.Get();
    auto begin = [hand] {
        hand->SetLocalPosition({204, 100, 0});
        hand->SetActive(true);
    };
    // Killed first, or two sequences would move the same hand. begin also runs directly, so the
    // hand is at its start without depending on the sequence's first step. Inside, it resets each
    // round: two moves of 1 second, then 3 seconds hidden.
    _tutorialTween.Kill();
    begin();
    _tutorialTween = Sequence()
                         .Call(begin)
                         .Append(MoveLocalTo(hand, {0, -170, 0}, 1, eAxis::eY).SetLoops(2))
                         .Call([hand] { hand->SetActive(false); })
                         .Interval(kWhile)
                         .SetLoops(-1)
                         .SetOwner(GetNode());
}

void luckSpin_view::SetDialWorkData() {
    // The flag is set only if the wheel accepts, so after a refusal the player can swipe again.
    if (mIsSpun || !mWheel->Spin(_outResultIndex, _inResultIndex, {this, &luckSpin_view::SendNetMsg})) return;
    mIsSpun = true;
    _tutorialTween.Kill();
    ShowNode(mNodes.hand, false);
    ShowNode(mNodes.hint, false);
}

/// The lamps flash before the reward covers them. If the server doesn't hear of it, the next lobby offers it anew.
void luckSpin_view::SendNetMsg() {
    constexpr float kJoy = 1.4f;
    After(kJoy, [this] {
        // The message carries no result, since that was settled before the spin. The view closes
        // without waiting for an answer.
        GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_REWARD_LUCKY_SPIN, gin::common::EmptyMessage());
        Close();
    }).SetOwner(GetNode());
}

void luckSpin_view::OnClickClosePage() {
    PlaySound(kCloseSound);
    if (mIsSpun) return;
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("SHARED_22"),
        Localization::GetStr("TIPS_LOBBY_8") + "\n" + Localization::GetStr("LUCKY_SPIN_LATER"),
        [self = Ref(this)] {
            // The view may be gone by the time the player answers the box.
            if (self) self->Dismiss();
        },
        Localization::GetStr("SHARED_18"), [] {});
}

}  // namespace cr
