// How the wheel's page looks: curtains, pedestal, the way to the next state.
#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/number_show_ani.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/graphic.h"
#include "engine/image.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/dial_view.h"
#include "rewards/wheel.h"

namespace cr {
namespace {

// Seconds for each step of the stage, and how far a pointer must go down to set the wheel going.
constexpr float kStep = .5f, kDragOffest = 100;

// Where the parts stand while the page is open, and where they go.
constexpr float kCurtainOut = 300, kTitleOut = -500, kTitleIn = -227, kFootOut = -330, kWheelOut = 700, kLeftOut = 388,
                kLeftIn = 30, kRightOut = -25, kRightIn = 392;

// Changes one coordinate and keeps the others as the layout set them.
void Place(const Ref<Node>& n, eAxis axis, float value) {
    Vec3 at = n->GetLocalPosition();
    (axis == eAxis::eX ? at.x : at.y) = value;
    n->SetLocalPosition(at);
}

// Vec3(to) fills all three coordinates, but only the one on the given axis is moved.
Tween Slide(const Ref<Node>& n, eAxis axis, float to) {
    return MoveLocalTo(n.Get(), Vec3(to), kStep, axis);
}

// Curtains go by their anchored position, as in SetStage; the local one would send them elsewhere
// wherever the two differ.
Tween SlideCurtain(const Ref<Node>& n, float to) {
    return MoveAnchoredTo(n.Get(), Vec2(to), kStep, eAxis::eX);
}

}  // namespace

// {0} twice in a path puts the same number in both places.
const ViewNodes<dial_view::Nodes> dial_view::kNodes(
    "dial_view",
    {{"constNode/titlePanel_tr", &Nodes::title},
     {"constNode/{}", &Nodes::curtains, {"curtainLeft_tr", "curtainRight_tr"}},
     {"spinNode_tr", &Nodes::spin},
     {"spinNode_tr/outCircleTaskParentNode_tr", &Nodes::tasksLeft},
     {"spinNode_tr/outCircleTaskParentNode_tr/outCircleBg/outCircleTaskNode_tr", &Nodes::outerTasks},
     {"spinNode_tr/inCircleTaskParentNode_tr", &Nodes::tasksRight},
     {"spinNode_tr/inCircleTaskParentNode_tr/inCircleBg/inCircleTaskNode_tr", &Nodes::innerTasks},
     {"spinNode_tr/dialContentNode/dialNode_tr", &Nodes::wheel},
     {"spinNode_tr/dialContentNode/unlock_img", &Nodes::lock},
     {"spinNode_tr/dialContentNode/dialBottomNode0_tr", &Nodes::foot},
     {"spinNode_tr/dialContentNode/dialBottomNode0_tr/hint_txt", &Nodes::hint},
     {"spinNode_tr/dialContentNode/dialBottomNode0_tr/bottomBg0_tr", &Nodes::footOpen},
     {"spinNode_tr/dialContentNode/dialBottomNode0_tr/bottomBg2_tr", &Nodes::footClosed},
     {"spinNode_tr/dialContentNode/dialBottomNode0_tr/unlockLabel_txt", &Nodes::needs},
     {"spinNode_tr/dialContentNode/dialBottomNode0_tr/surplusTimeNode_tr", &Nodes::timeLeft},
     {"spinNode_tr/dialContentNode/dialBottomNode0_tr/surplusTimeNode_tr/bg/surplusTimeLabel_txt", &Nodes::time},
     {"spinNode_tr/bottomBg1_tr", &Nodes::ground},
     {"spinNode_tr/dialWorkMask_tr", &Nodes::workMask},
     {"spinNode_tr/btnListNode_tr", &Nodes::buttons},
     {"spinNode_tr/btnListNode_tr/btnBack_tr", &Nodes::back},
     {"spinNode_tr/btnListNode_tr/btnPlayNow_tr", &Nodes::playNow},
     {"spinNode_tr/btnListNode_tr/btnRules_tr", &Nodes::showRules},
     {"spinNode_tr/OpenRewardNode_tr", &Nodes::results},
     {"spinNode_tr/OpenRewardNode_tr/btnCollect_tr", &Nodes::collect},
     {"spinNode_tr/OpenRewardNode_tr/tutorialHandle_tr", &Nodes::hand},
     {"SettlementNode_tr", &Nodes::settlement},
     {"SettlementNode_tr/effectNode/lightEffect_tr", &Nodes::light},
     {"SettlementNode_tr/effectNode/starsEffect_tr", &Nodes::stars},
     {"SettlementNode_tr/uimask/headImage", &Nodes::head},
     {"SettlementNode_tr/rewardCoinsItem_tr/bar_brown4/coinsLabel_txt", &Nodes::gold},
     {"rulesNode_tr", &Nodes::rules},
     {"rulesNode_tr/rulesEvent_tr", &Nodes::rulesGround},
     {"rulesNode_tr/btnRulesClose_tr", &Nodes::closeRules},
     {"rulesNode_tr/rulesItem_{0}/rulesItem{0}_tr", &Nodes::ruleButtons},
     {"rulesNode_tr/rulesItem_{}/itemContent", &Nodes::ruleContents},
     {"rulesNode_tr/rulesItem_{}/itemContent/label", &Nodes::ruleTexts}});

void dial_view::OnCreate() {
    UIBase::OnCreate();
    Node* n = GetNode();
    const auto* curves = n->Get<AnimationCurveRepositor>();
    mNodes = kNodes.Find(n);
    mWheel = mNodes.wheel->Add<Wheel>();
    // The wheel gets the first curve on the node, or null if there is none.
    mWheel->Init(curves && !curves->mCurves.empty() ? curves->mCurves[0] : nullptr);
    auto* drag = EventListener::get(mWheel->GetHandle());
    drag->onDragBegin = [this](PointerEvent& e, Node*) { _beginPosY = e.pressPosition.y; };
    drag->onDragEnd = [this](PointerEvent& e, Node*) {
        // y grows upwards, so a downward drag gives a positive difference: from 460 to 360 is 100
        // and asks, to 361 is 99 and does not.
        if (e.dragging && _beginPosY - e.position.y >= kDragOffest) AskForSpin();
    };
    BackKey::Set(n, {this, &dial_view::OnClickClosePage}, {mNodes.back});
    ButtonWarp::Get(mNodes.collect.Get(), kClick)->SetClickFunc({this, &dial_view::OnClickCollectReward});
    ButtonWarp::Get(mNodes.playNow.Get(), kClick)->SetClickFunc({this, &dial_view::OnClickPlayNow});
    BindRules();
}

void dial_view::OnRelease() {
    mPatience.Kill();
    UIBase::OnRelease();
}

/// All parts at their places: in sight, or away.
void dial_view::SetStage(bool isOpen) {
    // Side 0 is the left curtain and goes to -300, side 1 the right one and goes to 300; y is
    // kept.
    for (int side : {0, 1}) {
        Node* curtain = mNodes.curtains[side].Get();
        const float out = side ? kCurtainOut : -kCurtainOut;
        curtain->SetAnchoredPosition({isOpen ? 0 : out, curtain->GetAnchoredPosition().y});
    }
    Place(mNodes.title, eAxis::eY, isOpen ? kTitleIn : kTitleOut);
    // A result from before replaces the tasks and the hint. While it is still to be collected the
    // foot stays at -330; once spinFinish is set it stands at 0 again.
    const bool hasResult = isOpen && !_lastRewardList.empty();
    const bool isToCollect = hasResult && !Rewards::Get().spinFinish;  // that button takes the foot's place
    Place(mNodes.foot, eAxis::eY, isOpen && !isToCollect ? 0 : kFootOut);
    Place(mNodes.wheel, eAxis::eY, isOpen ? 0 : kWheelOut);
    Place(mNodes.tasksLeft, eAxis::eX, isOpen ? kLeftIn : kLeftOut);
    Place(mNodes.tasksRight, eAxis::eX, isOpen ? kRightIn : kRightOut);
    // Each of these is switched on or off whatever state it was in. The collect button, the
    // settlement and the rules begin hidden, so whoever needs one has to show it after this call.
    const std::pair<Ref<Node>, bool> kShown[] = {{mNodes.spin, true},
                                                 {mNodes.tasksLeft, isOpen && !hasResult},
                                                 {mNodes.tasksRight, isOpen && !hasResult},
                                                 {mNodes.hint, isOpen && !hasResult},
                                                 {mNodes.buttons, isOpen},
                                                 {mNodes.workMask, hasResult},
                                                 {mNodes.ground, isOpen},
                                                 {mNodes.footOpen, isOpen},
                                                 {mNodes.footClosed, !isOpen},
                                                 {mNodes.lock, isOpen && !isUnlock},
                                                 {mNodes.collect, false},
                                                 {mNodes.settlement, false},
                                                 {mNodes.rules, false}};
    for (auto& [part, on] : kShown) ShowNode(part, on);
}

/// One thing after the other: curtains, title, pedestal, wheel, tasks.
void dial_view::BeginAnimation() {
    mState = eOpening;
    // The slides start from wherever the parts stand, so these have to be put away first.
    SetStage(false);
    Node* n = GetNode();
    Sequence s;
    s.Insert(0, SlideCurtain(mNodes.curtains[0], 0));
    s.Insert(0, SlideCurtain(mNodes.curtains[1], 0));
    s.Insert(kStep, Slide(mNodes.title, eAxis::eY, kTitleIn));
    s.Insert(2 * kStep, Slide(mNodes.foot, eAxis::eY, 0));
    // At 1.5 s the foot has arrived, and the closed base gives way to the open one as the wheel
    // starts down.
    s.CallAt(3 * kStep, [this] {
        ShowNode(mNodes.footClosed, false);
        ShowNode(mNodes.footOpen, true);
        ShowNode(mNodes.ground, true);
    });
    s.Insert(3 * kStep, Slide(mNodes.wheel, eAxis::eY, 0));
    // The panels stay hidden until 2 s, when the wheel has landed, and then slide outwards from
    // the middle.
    s.CallAt(4 * kStep, [this] {
        ShowNode(mNodes.tasksLeft, true);
        ShowNode(mNodes.tasksRight, true);
    });
    s.Insert(4 * kStep, Slide(mNodes.tasksLeft, eAxis::eX, kLeftIn));
    s.Insert(4 * kStep, Slide(mNodes.tasksRight, eAxis::eX, kRightIn));
    // Lock and hint fade in from nothing at 2.5 s, the lock only while isUnlock is false.
    s.CallAt(5 * kStep, [this] {
        ShowNode(mNodes.lock, !isUnlock);
        for (const auto& part : {mNodes.lock, mNodes.hint}) {
            auto* group = part->GetOrAdd<OpacityGroup>();
            group->SetAlpha(0);
            FadeTo(group, 1, kStep);
        }
        ShowNode(mNodes.hint, true);
    });
    // The page is ready after 3 s; until then OnClickClosePage does nothing but play its sound.
    // The hand appears only if a spin is possible: unlocked, all tasks done and spinFinish not
    // set.
    s.CallAt(6 * kStep, [this] {
        ShowNode(mNodes.buttons, true);
        mWheel->GetLamps().SetWork(Lamps::eNormal);
        mState = eReady;
        if (!Rewards::Get().spinFinish && isUnlock && IsAllTaskFinish()) PlayHeadTutorial({204, 100}, {});
    });
    s.SetOwner(n);
}

// The opening in reverse. With lock and hint to fade it takes 3 s, without them 2.5; the short way
// moves only the title and the curtains and takes 1 s.
void dial_view::EndAnimation(bool isShort) {
    // Makes OnClickClosePage ignore further presses.
    mState = eLeaving;
    Node* n = GetNode();
    ShowNode(mNodes.buttons, false);
    ShowNode(mNodes.collect, false);
    Sequence s;
    float at = 0;
    if (!isShort) {
        // Only with unfinished tasks and their panels in sight do the lock and the hint get a step
        // of their own.
        if (!IsAllTaskFinish() && mNodes.tasksLeft->IsActive()) {
            for (const auto& part : {mNodes.lock, mNodes.hint})
                s.Insert(0, FadeTo(part->GetOrAdd<OpacityGroup>(), 0, kStep));
            at += kStep;
        }
        // Cards on show shrink during the first step, beside whatever else it moves.
        for (auto& item : dialResultDic)
            if (item) s.Insert(0, ScaleTo(item->GetNode(), Vec3(0), kStep));
        // Both panels leave towards the middle: the left one from 30 to 388, the right one from
        // 392 to -25.
        s.Insert(at, Slide(mNodes.tasksLeft, eAxis::eX, kLeftOut));
        s.Insert(at, Slide(mNodes.tasksRight, eAxis::eX, kRightOut));
        at += kStep;
        s.CallAt(at, [this] {
            ShowNode(mNodes.tasksLeft, false);
            ShowNode(mNodes.tasksRight, false);
        });
        s.Insert(at, Slide(mNodes.wheel, eAxis::eY, kWheelOut));
        at += kStep;
        s.CallAt(at, [this] {
            ShowNode(mNodes.footClosed, true);
            ShowNode(mNodes.footOpen, false);
            ShowNode(mNodes.ground, false);
        });
        s.Insert(at, Slide(mNodes.foot, eAxis::eY, kFootOut));
        at += kStep;
    }
    s.Insert(at, Slide(mNodes.title, eAxis::eY, kTitleOut));
    at += kStep;
    s.Insert(at, SlideCurtain(mNodes.curtains[0], -kCurtainOut));
    s.Insert(at, SlideCurtain(mNodes.curtains[1], kCurtainOut));
    // The view is closed only when the curtains are back at their sides.
    s.CallAt(at + kStep, [] { UIManager::Instance()->CloseView("dial_view"); });
    s.SetOwner(n);
}

/// Nothing but the wheel counts now.
void dial_view::DialWorkMaskAnimation() {
    ShowNode(mNodes.workMask, true);
    ShowNode(mNodes.hand, false);
    // The tutorial's sequence is owned by the hand, so this stops it; otherwise its later steps
    // would go on moving a hidden node.
    KillTweens(mNodes.hand.Get());
    Slide(mNodes.foot, eAxis::eY, kFootOut);
    // The callback keeps its own Ref, since the pair is gone when the slide ends. Each panel is
    // hidden only after it has left.
    for (auto& [side, out] : {std::pair(mNodes.tasksLeft, kLeftOut), std::pair(mNodes.tasksRight, kRightOut)})
        Slide(side, eAxis::eX, out).OnComplete([side = side] { ShowNode(side, false); });
}

/// The hand shows how the wheel is set going, and the words stay until somebody does.
void dial_view::PlayHeadTutorial(Vec2 from, Action then) {
    if (isRotateAgain) mNodes.hint->Get<Text>()->SetText(Localization::GetStr("LUCKY_SPIN_SWIPE"));
    // DialWorkMaskAnimation may have sent the foot away; the hint hangs on it and has to come back
    // with it.
    Slide(mNodes.foot, eAxis::eY, 0);
    Node* hand = mNodes.hand.Get();
    ShowNode(mNodes.workMask, false);
    KillTweens(hand);
    hand->SetLocalPosition({from, 0});
    hand->SetActive(true);
    Sequence s;
    // Half a second to the upper end of the swipe, then twice down to y -170 in a second each: 2.5
    // s in all. BeginAnimation passes that upper end as the start, so there the hand just rests at
    // first.
    s.Append(MoveLocalTo(hand, {204, 100, 0}, .5f));
    for (int i = 0; i < 2; ++i)
        s.Call([hand] { hand->SetLocalPosition({204, 100, 0}); }).Append(MoveLocalTo(hand, Vec3(-170), 1, eAxis::eY));
    s.Call([hand] { hand->SetActive(false); });
    s.SetOwner(hand);
    // Owned by the page rather than by the hand, so that stopping the hand does not cancel it.
    After(.5f, then).SetOwner(GetNode());  // who knows how need not wait for the hand
}

/// What the player has now, and how it got there.
void dial_view::InitSettlementNode() {
    ShowNode(mNodes.spin, false);
    Node* page = mNodes.settlement.Get();
    page->SetActive(true);
    page->SetLocalScale(Vec3(0));
    Node* light = mNodes.light.Get();
    SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, 360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
    auto* stars = mNodes.stars->GetOrAdd<OpacityGroup>();
    stars->SetAlpha(0);
    FadeTo(stars, 1, 1).SetLoops(-1);
    const auto& player = GameLobby::Instance()->GetPlayer();
    AvatorSetUtil::Instance()->SetImage(mNodes.head.Get(), player.headinfo().icon(), player.headinfo().avator(), false);
    auto* gold = NumberShowAni::Get(mNodes.gold.Get());
    gold->mPositiveCol_ = Color::Hex(0x9dff8a);
    gold->InitFromNum(mGoldBefore);
    Sequence s;
    s.Append(ScaleTo(page, Vec3(1), 1));
    s.CallAt(1, [gold = Ref(gold)] {
        if (!gold) return;
        // Read only now, a second later, so that news of the player in the meantime is in the
        // number.
        gold->SetToNum(GameLobby::Instance()->GetPlayer().gold());
        gold->ShowAni();
    });
    // Leaves two seconds to read after the page has grown. The short way out will do, as the spin
    // part is already hidden.
    s.CallAt(3, [this] { EndAnimation(true); });
    s.SetOwner(GetNode());
}

void dial_view::OnClickClosePage() {
    PlaySound(kCloseSound);
    // Not while the wheel turns or the stage moves: two sequences would pull at the same parts.
    if (mWheel->IsTurning() || mState == eLeaving || mState == eOpening) return;
    EndAnimation(false);
}

// --- The rules

void dial_view::BindRules() {
    auto bind = [](const Ref<Node>& button, Action click) {
        ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
    };
    bind(mNodes.showRules, [this] { ShowRules(true); });
    bind(mNodes.closeRules, [this] { ShowRules(false); });
    // The rules have a back handler of their own, which hides only them and leaves the page open.
    BackKey::Set(mNodes.rules.Get(), [this] { ShowRules(false); });
    bind(mNodes.rulesGround, [this] { OnClickRulesItem(-1); });
    for (int i = 0; i < std::ssize(mNodes.ruleButtons); ++i)
        bind(mNodes.ruleButtons[i], [this, i] { OnClickRulesItem(i); });
}

void dial_view::ShowRules(bool on) {
    // The curtains stay. Which item is open is kept too, so the rules come back as they were left.
    ShowNode(mNodes.rules, on);
    ShowNode(mNodes.title, !on);
    ShowNode(mNodes.spin, !on);
}

/// -1: none is open.
void dial_view::OnClickRulesItem(int item) {
    // A click on the open item does not fold it; a click on the ground passes -1 and does.
    if (item == mCurRulesIndex) return;
    if (item >= 0) {
        ShowNode(mNodes.ruleContents[item], true);
        // Item 0 shows LUCKY_SPIN_18, item 1 LUCKY_SPIN_19, looked up at each opening.
        ShowText(mNodes.ruleTexts[item], Localization::GetStr(fmt::format("LUCKY_SPIN_{}", 18 + item)));
    }
    // With -1 in mCurRulesIndex nothing was open, and there is nothing to hide.
    if (mCurRulesIndex >= 0) ShowNode(mNodes.ruleContents[mCurRulesIndex], false);
    mCurRulesIndex = item;
}

}  // namespace cr
