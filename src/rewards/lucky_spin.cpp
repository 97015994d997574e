#include "rewards/lucky_spin.h"

#include "contracts/common.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/event_listener.h"
#include "core/localization.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/wheel.h"

namespace cr {
namespace {

using enum eMsgId;

const std::string kSpin = "ViewNode_tr/spinNode_tr/";
const ViewPaths kPaths("prefab/ui/luckSpin_view",
                       {kSpin + "btnClose_tr", kSpin + "dialContentNode/dialNode_tr/lightEffectNode/lightListNode_tr",
                        kSpin + "dialContentNode/dialNode_tr/outCircleNode/dialOutCircle_tr/dialOutCircleNode_tr",
                        kSpin + "dialContentNode/dialNode_tr/inCircleNode/dialInCircle_tr/dialInCircleNode_tr",
                        kSpin + "dialContentNode/tutorialHandle_tr", kSpin + "dialContentNode/swipe_tr"});

constexpr float mDragOffest = 100;  // pixels
constexpr int kFirstGemDisk = 51;

}  // namespace

void luckSpin_view::OnCreate() {
    PopPage::OnCreate();
    Node* n = GetNode();
    BackKey::Set(n, {this, &luckSpin_view::OnClickClosePage}, {"ViewNode_tr/spinNode_tr/btnClose_tr"});
    const auto* curves = n->Get<AnimationCurveRepositor>();
    mWheel = n->Find(kSpin + "dialContentNode/dialNode_tr")->Add<Wheel>();
    mWheel->Init(curves && !curves->mCurves.empty() ? curves->mCurves[0] : nullptr);
    auto* drag = EventListener::get(mWheel->GetHandle());
    drag->onDragBegin = [this](PointerEvent& e, Node*) { _beginPosY = e.pressPosition.y; };
    drag->onDragEnd = [this](PointerEvent& e, Node*) {
        _beginPosY - e.position.y >= mDragOffest ? SetDialWorkData() : PlayHeadTutorial();
    };
    drag->onClick = {this, &luckSpin_view::PlayHeadTutorial};
}

void luckSpin_view::OnShow(const Args& args) {
    if (const auto& data = Rewards::Get()._curLuckSpinData) {
        const auto& spin = data->spindata();
        Rewards::Get().mIsSpinBegun = true;
        _outResultIndex = spin.outerdiskhitpos();
        _inResultIndex = spin.innerdiskhitpos();
        InitShow(spin.outerdiskid(), spin.innerdiskid());
    }
    PlayHeadTutorial();
    PopPage::OnShow(args);
}

void luckSpin_view::InitShow(int outerDisk, int innerDisk) {
    const auto& rows = XLuaMgr::Instance()->spin_reward;
    auto get = [&](int disk, int i) { return rows.GetInt(disk, fmt::format("reward{}", i + 1)); };
    Node* outer = mWheel->GetNode()->Find("outCircleNode/dialOutCircle_tr/dialOutCircleNode_tr");
    for (int i = 0; i < outer->GetChildCount(); ++i) {
        Node* sector = outer->GetChild(i);
        sector->Find<Image>("icon")->SetSprite(outerDisk < kFirstGemDisk ? "ui_atlas/common/icon_coin2"
                                                                         : "ui_atlas/common/icon_diamond");
        ShowText(sector, "rewardLabel", Amount(get(outerDisk, i)));
    }
    Node* inner = mWheel->GetNode()->Find("inCircleNode/dialInCircle_tr/dialInCircleNode_tr");
    for (int i = 0; i < inner->GetChildCount(); ++i)
        ShowText(inner->GetChild(i), "normalLabel", fmt::format("x{}", get(innerDisk, i)));
}

/// Twice, then again after a while: a reward may have lain over it. At once when the player tries something else.
void luckSpin_view::PlayHeadTutorial() {
    constexpr float kWhile = 3;
    if (mIsSpun) return;
    Node* hand = GetNode()->Find(kSpin + "dialContentNode/tutorialHandle_tr");
    auto begin = [hand] {
        hand->SetLocalPosition({204, 100, 0});
        hand->SetActive(true);
    };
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
    if (mIsSpun || !mWheel->Spin(_outResultIndex, _inResultIndex, {this, &luckSpin_view::SendNetMsg})) return;
    mIsSpun = true;
    _tutorialTween.Kill();
    for (const char* hint : {"dialContentNode/tutorialHandle_tr", "dialContentNode/swipe_tr"})
        ShowPart(GetNode(), kSpin + hint, false);
}

/// The lamps flash before the reward covers them. If the server doesn't hear of it, the next lobby offers it anew.
void luckSpin_view::SendNetMsg() {
    constexpr float kJoy = 1.4f;
    After(kJoy, [this] {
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
            if (self) self->SetDialWorkData();
        },
        Localization::GetStr("LUCKY_SPIN_STAY"),
        [self = Ref(this)] {
            if (!self) return;
            Rewards::Get().mIsSpinBegun = false;
            self->Close();
        },
        Localization::GetStr("LOBBY_STATS_6"), [] {});
}

}  // namespace cr
