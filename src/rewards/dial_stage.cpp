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
#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/dial_view.h"
#include "rewards/wheel.h"

namespace cr {
namespace {

const std::string kSpin = "spinNode_tr/", kWheel = kSpin + "dialContentNode/dialNode_tr",
                  kFoot = kSpin + "dialContentNode/dialBottomNode0_tr", kLeft = kSpin + "outCircleTaskParentNode_tr",
                  kRight = kSpin + "inCircleTaskParentNode_tr", kResults = kSpin + "OpenRewardNode_tr/",
                  kLock = kSpin + "dialContentNode/unlock_img";
const std::string kHints[] = {kLeft + "/outCircleDes_tr", kRight + "/inCircleDes_tr"};
constexpr const char *kTitle = "constNode/titlePanel_tr",
                     *kCurtains[] = {"constNode/curtainLeft_tr", "constNode/curtainRight_tr"};

const ViewPaths kPaths("prefab/ui/dial_view", {kTitle,
                                               kCurtains[0],
                                               kCurtains[1],
                                               kWheel + "/lightEffectNode/lightListNode_tr",
                                               kFoot + "/surplusTimeNode_tr/bg/surplusTimeLabel_txt",
                                               kFoot + "/unlockLabel_txt",
                                               kFoot + "/bottomBg0_tr",
                                               kFoot + "/bottomBg2_tr",
                                               kLeft + "/outCircleBg/outCircleTaskNode_tr",
                                               kRight + "/inCircleBg/inCircleTaskNode_tr",
                                               kHints[0],
                                               kHints[1],
                                               kLock,
                                               kSpin + "dialWorkMask_tr",
                                               kSpin + "bottomBg1_tr",
                                               kResults + "tutorialHandle_tr",
                                               kResults + "btnCollect_tr",
                                               kSpin + "btnListNode_tr/btnBack_tr",
                                               kSpin + "btnListNode_tr/btnRules_tr",
                                               "SettlementNode_tr/uimask/headImage",
                                               "SettlementNode_tr/rewardCoinsItem_tr/bar_brown4/coinsLabel_txt",
                                               "SettlementNode_tr/effectNode/starsEffect_tr",
                                               "SettlementNode_tr/effectNode/lightEffect_tr",
                                               "rulesNode_tr/rulesEvent_tr",
                                               "rulesNode_tr/btnRulesClose_tr",
                                               "rulesNode_tr/rulesItem_0/itemContent/label"});

constexpr float kStep = .5f, kDragOffest = 100;

// Where the parts stand while the page is open, and where they go.
constexpr float kCurtainOut = 300, kTitleOut = -500, kTitleIn = -227, kFootOut = -330, kWheelOut = 700, kLeftOut = 388,
                kLeftIn = 30, kRightOut = -25, kRightIn = 392;

void Place(Node* n, eAxis axis, float value) {
    Vec3 at = n->GetLocalPosition();
    (axis == eAxis::eX ? at.x : at.y) = value;
    n->SetLocalPosition(at);
}

Tween Slide(Node* n, eAxis axis, float to) {
    return MoveLocalTo(n, Vec3(to), kStep, axis);
}

Tween SlideCurtain(Node* n, float to) {
    return MoveAnchoredTo(n, Vec2(to), kStep, eAxis::eX);
}

}  // namespace

void dial_view::OnCreate() {
    UIBase::OnCreate();
    Node* n = GetNode();
    const auto* curves = n->Get<AnimationCurveRepositor>();
    mWheel = Part(kWheel)->Add<Wheel>();
    mWheel->Init(curves && !curves->mCurves.empty() ? curves->mCurves[0] : nullptr);
    auto* drag = EventListener::get(mWheel->GetHandle());
    drag->onDragBegin = [this](PointerEvent& e, Node*) { _beginPosY = e.pressPosition.y; };
    drag->onDragEnd = [this](PointerEvent& e, Node*) {
        if (_beginPosY - e.position.y >= kDragOffest) AskForSpin();
    };
    BackKey::Set(n, {this, &dial_view::OnClickClosePage}, {"spinNode_tr/btnListNode_tr/btnBack_tr"});
    ButtonWarp::Get(Part(kResults + "btnCollect_tr"), kClick)->SetClickFunc({this, &dial_view::OnClickCollectReward});
    ButtonWarp::Get(Part(kSpin + "btnListNode_tr/btnPlayNow_tr"), kClick)
        ->SetClickFunc({this, &dial_view::OnClickPlayNow});
    BindRules();
}

void dial_view::OnRelease() {
    mPatience.Kill();
    UIBase::OnRelease();
}

/// All parts at their places: in sight, or away.
void dial_view::SetStage(bool isOpen) {
    Node* n = GetNode();
    for (int side : {0, 1}) {
        Node* curtain = Part(kCurtains[side]);
        const float out = side ? kCurtainOut : -kCurtainOut;
        curtain->SetAnchoredPosition({isOpen ? 0 : out, curtain->GetAnchoredPosition().y});
    }
    Place(Part(kTitle), eAxis::eY, isOpen ? kTitleIn : kTitleOut);
    const bool hasResult = isOpen && !_lastRewardList.empty();
    const bool isToCollect = hasResult && !Rewards::Get().spinFinish;  // that button takes the foot's place
    Place(Part(kFoot), eAxis::eY, isOpen && !isToCollect ? 0 : kFootOut);
    Place(Part(kWheel), eAxis::eY, isOpen ? 0 : kWheelOut);
    Place(Part(kLeft), eAxis::eX, isOpen ? kLeftIn : kLeftOut);
    Place(Part(kRight), eAxis::eX, isOpen ? kRightIn : kRightOut);
    for (auto& [part, on] :
         std::initializer_list<std::pair<std::string, bool>>{{kSpin.substr(0, kSpin.size() - 1), true},
                                                             {kLeft, isOpen && !hasResult},
                                                             {kRight, isOpen && !hasResult},
                                                             {kHints[0], isOpen},
                                                             {kHints[1], isOpen},
                                                             {kSpin + "btnListNode_tr", isOpen},
                                                             {kSpin + "dialWorkMask_tr", hasResult},
                                                             {kSpin + "bottomBg1_tr", isOpen},
                                                             {kFoot + "/bottomBg0_tr", isOpen},
                                                             {kFoot + "/bottomBg2_tr", !isOpen},
                                                             {kLock, isOpen && !isUnlock},
                                                             {kResults + "btnCollect_tr", false},
                                                             {"SettlementNode_tr", false},
                                                             {"rulesNode_tr", false}})
        ShowPart(n, part, on);
}

/// One thing after the other: curtains, title, pedestal, wheel, tasks.
void dial_view::BeginAnimation() {
    mState = eOpening;
    SetStage(false);
    Node* n = GetNode();
    Sequence s;
    s.Insert(0, SlideCurtain(Part(kCurtains[0]), 0));
    s.Insert(0, SlideCurtain(Part(kCurtains[1]), 0));
    s.Insert(kStep, Slide(Part(kTitle), eAxis::eY, kTitleIn));
    s.Insert(2 * kStep, Slide(Part(kFoot), eAxis::eY, 0));
    s.CallAt(3 * kStep, [this, n] {
        ShowPart(n, kFoot + "/bottomBg2_tr", false);
        ShowPart(n, kFoot + "/bottomBg0_tr", true);
        ShowPart(n, kSpin + "bottomBg1_tr", true);
    });
    s.Insert(3 * kStep, Slide(Part(kWheel), eAxis::eY, 0));
    s.CallAt(4 * kStep, [this, n] {
        ShowPart(n, kLeft, true);
        ShowPart(n, kRight, true);
    });
    s.Insert(4 * kStep, Slide(Part(kLeft), eAxis::eX, kLeftIn));
    s.Insert(4 * kStep, Slide(Part(kRight), eAxis::eX, kRightIn));
    s.CallAt(5 * kStep, [this, n] {
        ShowPart(n, kLock, !isUnlock);
        for (const std::string& part : {kLock, kHints[0], kHints[1]}) {
            auto* group = Part(part)->GetOrAdd<OpacityGroup>();
            group->SetAlpha(0);
            FadeTo(group, 1, kStep);
        }
        for (const std::string& hint : kHints) ShowPart(n, hint, true);
    });
    s.CallAt(6 * kStep, [this, n] {
        ShowPart(n, kSpin + "btnListNode_tr", true);
        mWheel->GetLamps().SetWork(Lamps::eNormal);
        mState = eReady;
        if (!Rewards::Get().spinFinish && isUnlock && IsAllTaskFinish()) PlayHeadTutorial({204, 100}, {});
    });
    s.SetOwner(n);
}

void dial_view::EndAnimation(bool isShort) {
    mState = eLeaving;
    Node* n = GetNode();
    ShowPart(n, kSpin + "btnListNode_tr", false);
    ShowPart(n, kResults + "btnCollect_tr", false);
    Sequence s;
    float at = 0;
    if (!isShort) {
        if (!IsAllTaskFinish() && Part(kLeft)->IsActive()) {
            for (const std::string& part : {kLock, kHints[0], kHints[1]})
                s.Insert(0, FadeTo(Part(part)->GetOrAdd<OpacityGroup>(), 0, kStep));
            at += kStep;
        }
        for (auto& item : dialResultDic)
            if (item) s.Insert(0, ScaleTo(item->GetNode(), Vec3(0), kStep));
        s.Insert(at, Slide(Part(kLeft), eAxis::eX, kLeftOut));
        s.Insert(at, Slide(Part(kRight), eAxis::eX, kRightOut));
        at += kStep;
        s.CallAt(at, [this, n] {
            ShowPart(n, kLeft, false);
            ShowPart(n, kRight, false);
        });
        s.Insert(at, Slide(Part(kWheel), eAxis::eY, kWheelOut));
        at += kStep;
        s.CallAt(at, [this, n] {
            ShowPart(n, kFoot + "/bottomBg2_tr", true);
            ShowPart(n, kFoot + "/bottomBg0_tr", false);
            ShowPart(n, kSpin + "bottomBg1_tr", false);
        });
        s.Insert(at, Slide(Part(kFoot), eAxis::eY, kFootOut));
        at += kStep;
    }
    s.Insert(at, Slide(Part(kTitle), eAxis::eY, kTitleOut));
    at += kStep;
    s.Insert(at, SlideCurtain(Part(kCurtains[0]), -kCurtainOut));
    s.Insert(at, SlideCurtain(Part(kCurtains[1]), kCurtainOut));
    s.CallAt(at + kStep, [] { UIManager::Instance()->CloseView("dial_view"); });
    s.SetOwner(n);
}

/// Nothing but the wheel counts now.
void dial_view::DialWorkMaskAnimation() {
    Node* n = GetNode();
    ShowPart(n, kSpin + "dialWorkMask_tr", true);
    ShowPart(n, kResults + "tutorialHandle_tr", false);
    KillTweens(Part(kResults + "tutorialHandle_tr"));
    Slide(Part(kFoot), eAxis::eY, kFootOut);
    for (auto& [side, out] : {std::pair(kLeft, kLeftOut), std::pair(kRight, kRightOut)})
        Slide(Part(side), eAxis::eX, out).OnComplete([side = Ref(Part(side))] {
            if (side) side->SetActive(false);
        });
}

/// The hand shows how the wheel is set going.
void dial_view::PlayHeadTutorial(Vec2 from, Action then) {
    Node* hand = Part(kResults + "tutorialHandle_tr");
    ShowPart(GetNode(), kSpin + "dialWorkMask_tr", false);
    KillTweens(hand);
    hand->SetLocalPosition({from, 0});
    hand->SetActive(true);
    Sequence s;
    s.Append(MoveLocalTo(hand, {204, 100, 0}, .5f));
    for (int i = 0; i < 2; ++i)
        s.Call([hand] { hand->SetLocalPosition({204, 100, 0}); }).Append(MoveLocalTo(hand, Vec3(-170), 1, eAxis::eY));
    s.Call([hand] { hand->SetActive(false); });
    s.SetOwner(hand);
    After(.5f, then).SetOwner(GetNode());  // who knows how need not wait for the hand
}

/// What the player has now, and how it got there.
void dial_view::InitSettlementNode() {
    ShowPart(GetNode(), "spinNode_tr", false);
    Node* page = Part("SettlementNode_tr");
    page->SetActive(true);
    page->SetLocalScale(Vec3(0));
    Node* light = page->Find("effectNode/lightEffect_tr");
    SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, 360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
    auto* stars = page->Find("effectNode/starsEffect_tr")->GetOrAdd<OpacityGroup>();
    stars->SetAlpha(0);
    FadeTo(stars, 1, 1).SetLoops(-1);
    const auto& player = GameLobby::Instance()->GetPlayer();
    AvatorSetUtil::Instance()->SetImage(page->Find<Image>("uimask/headImage"), player.headinfo().icon(),
                                        player.headinfo().avator(), false);
    auto* gold = NumberShowAni::Get(page->Find("rewardCoinsItem_tr/bar_brown4/coinsLabel_txt"));
    gold->InitFromNum(mGoldBefore);
    Sequence s;
    s.Append(ScaleTo(page, Vec3(1), 1));
    s.CallAt(1, [gold = Ref(gold)] {
        if (!gold) return;
        gold->SetToNum(GameLobby::Instance()->GetPlayer().gold());
        gold->ShowAni();
    });
    s.CallAt(3, [this] { EndAnimation(true); });
    s.SetOwner(GetNode());
}

void dial_view::OnClickClosePage() {
    if (mWheel->IsTurning() || mState == eLeaving || mState == eOpening) return;
    PlaySound(kCloseSound);
    EndAnimation(false);
}

// --- The rules

void dial_view::BindRules() {
    auto bind = [this](const std::string& path, Action click) {
        ButtonWarp::Get(Part(path), kClick)->SetClickFunc([click] { click(); });
    };
    bind(kSpin + "btnListNode_tr/btnRules_tr", [this] { ShowRules(true); });
    bind("rulesNode_tr/btnRulesClose_tr", [this] { ShowRules(false); });
    BackKey::Set(Part("rulesNode_tr"), [this] { ShowRules(false); });
    bind("rulesNode_tr/rulesEvent_tr", [this] { OnClickRulesItem(-1); });
    for (int i = 0; i < 4; ++i)
        bind(fmt::format("rulesNode_tr/rulesItem_{0}/rulesItem{0}_tr", i), [this, i] { OnClickRulesItem(i); });
}

void dial_view::ShowRules(bool on) {
    ShowPart(GetNode(), "rulesNode_tr", on);
    ShowPart(GetNode(), kTitle, !on);
    ShowPart(GetNode(), "spinNode_tr", !on);
}

/// -1: none is open.
void dial_view::OnClickRulesItem(int item) {
    if (item == mCurRulesIndex) return;
    auto content = [](int i) { return fmt::format("rulesNode_tr/rulesItem_{}/itemContent", i); };
    if (item >= 0) {
        ShowPart(GetNode(), content(item), true);
        ShowText(GetNode(), content(item) + "/label", Localization::GetStr(fmt::format("LUCKY_SPIN_{}", 18 + item)));
    }
    if (mCurRulesIndex >= 0) ShowPart(GetNode(), content(mCurRulesIndex), false);
    mCurRulesIndex = item;
}

}  // namespace cr
