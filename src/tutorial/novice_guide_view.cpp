/*
 * Runs the layer that guides a player through a lesson: it shows the words of a step, points at
 * nodes on the table and asks before leaving. ShowTips and HideTips take the same step data, whose
 * isShowGuide chooses between the speech bubble and the panel. The pointing methods share one
 * finger and one arrow, so Tap, Drag and the arrow variants clear the previous pointer through
 * CheckAndCloseAllTween before they start. Clicks go back to the tutorial manager, which triggers
 * the tutorial and passes on the choice to stay or leave.
 */
#include "tutorial/novice_guide_view.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/small_widgets.h"
#include "core/sounds.h"
#include "core/ui_manager.h"
#include "core/ui_render_util.h"
#include "core/view_nodes.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "tutorial/step_data.h"
#include "tutorial/tutorial_manager.h"

namespace cr {
namespace {

using Nodes = noviceGuide_view::Nodes;
const ViewNodes<Nodes> kNodes("noviceGuide_view",
                              {
                                  {"guideEvent_tr", &Nodes::guideEvent_tr},
                                  {"TipsNode_tr", &Nodes::TipsNode_tr},
                                  {"TipsNode_tr/tipsBg/tipsSureBtn_tr", &Nodes::tipsSureBtn_tr},
                                  {"TipsNode_tr/tipsBg/tipsSureBtn_tr/tipsBtnLabel_txt", &Nodes::tipsBtnLabel_txt},
                                  {"TipsNode_tr/tipsBg/content_txt", &Nodes::content_txt},
                                  {"GuideTipsNode_tr", &Nodes::GuideTipsNode_tr},
                                  {"GuideTipsNode_tr/guideTips_tr", &Nodes::guideTips_tr},
                                  {"GuideTipsNode_tr/guideTips_tr/guider_tr", &Nodes::guider_tr},
                                  {"GuideTipsNode_tr/guideTips_tr/guideTips_txt", &Nodes::guideTips_txt},
                                  {"ContentNode/finger_tr", &Nodes::finger_tr},
                                  {"ContentNode/arrow_tr", &Nodes::arrow_tr},
                                  {"BtnNode/btnLeave_tr", &Nodes::btnLeave_tr},
                                  {"noviceGuideLeaveView_tr", &Nodes::noviceGuideLeaveView_tr},
                                  {"noviceGuideLeaveView_tr/ViewNode_tr/btnPopContinue_tr", &Nodes::btnPopContinue_tr},
                                  {"noviceGuideLeaveView_tr/ViewNode_tr/btnPopClose_tr", &Nodes::btnPopClose_tr},
                              });

constexpr float tipsOrgPosY = 175, tipsTargetY = 0;  // out of sight; in place
constexpr Vec2 guideLeftPos{-249, 8}, dialogLabelRightPos{88, -1.6f};
constexpr Vec2 guideRightPos{214, 8}, dialogLabelLeftPos{-84.5f, -1.6f};
// kBounce is how far an arrow travels in units, and kBeat the seconds of one beat of finger or
// arrow.
constexpr float kBounce = 50, kBeat = .5f, kType = 26;
// The values are passed on as they are: 0 when the dialog is asked for, then 1 for leaving or 2
// for staying. Their order must not change.
enum { eLeaves, eHasLeft, eStays };  // as the server counts these clicks

std::string GetWords(const GuideLocalData& step) {
    // With showPlayerName set, the text of content_str serves as a pattern that takes the name;
    // otherwise it is shown as it stands.
    if (!step.showPlayerName) return Localization::GetStr(step.content_str);
    const std::string& name = GameLobby::Instance()->GetPlayer().headinfo().name();
    return Localization::Format(step.content_str, GameLobby::ShowpPlayerName(name, false));
}

void Fade(Node* n, float to, float seconds) {
    auto* group = n->GetOrAdd<OpacityGroup>();
    // Starts from full opacity whatever an earlier fade left behind. The node ends inactive with
    // its alpha at the target value, so whoever shows it again has to restore the alpha, as
    // SetTipsData does.
    group->SetAlpha(1);
    SingleAnimation::Get(n)->ShowAni(
        Sequence().Append(FadeTo(group, to, seconds)).Call([n = Ref(n)] { n->SetActive(false); }));
}

}  // namespace

// --- A life

void noviceGuide_view::OnCreate() {
    UIBase::OnCreate();
    kNodes.Find(GetNode(), mNodes);
    UIRenderUtil::HighLightAll(GetNode(), true);
    // Sent after the nodes are found, so that a listener who calls into the view at once meets a
    // filled mNodes.
    Tell(eMsg::eGetTutorialViwIns, this);
    AudioMgr::Instance()->Play(eSound::eLessonMusic, true);
}

void noviceGuide_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    auto& n = mNodes;
    // Each show begins with an empty layer; SetTipsData and the pointing methods switch on what a
    // step needs.
    for (auto* part :
         {&n.noviceGuideLeaveView_tr, &n.GuideTipsNode_tr, &n.finger_tr, &n.arrow_tr, &n.guideEvent_tr, &n.TipsNode_tr})
        ShowNode(*part, false);
    // A button that the template lacks is left unbound.
    auto bind = [](const Ref<Node>& button, PointerCall click) {
        if (button) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
    };
    bind(n.btnLeave_tr, {this, &noviceGuide_view::AskToLeave});
    bind(n.tipsSureBtn_tr, [] { Manager().TriggerTutorial(); });
    bind(n.btnPopContinue_tr, {this, &noviceGuide_view::Stay});
    if (n.btnPopClose_tr) EventListener::get(n.btnPopClose_tr.Get())->onClick = {this, &noviceGuide_view::Leave};
    bind(n.guideEvent_tr, [this] {
        // Hidden before the trigger. The other way round, a next step shown from within
        // TriggerTutorial would have its own button hidden again.
        ShowNode(mNodes.guideEvent_tr, false);
        Manager().TriggerTutorial();
    });
    MsgMgr::Instance()->Regist(eMsg::eRefreshTutorialArrowWhenGroupCards, this);
    BackKey::Set(GetNode(), {this, &noviceGuide_view::AskToLeave});
    // While the dialog is open the back key means staying; on the view itself it opens the dialog.
    BackKey::Set(n.noviceGuideLeaveView_tr.Get(), {this, &noviceGuide_view::Stay});
}

void noviceGuide_view::OnHide() {
    MsgMgr::Instance()->UnRegist(eMsg::eRefreshTutorialArrowWhenGroupCards, this);
    // The pointing animations loop without end and use this view, so they are stopped before it is
    // hidden.
    CheckAndCloseAllTween();
    UIBase::OnHide();
}

void noviceGuide_view::OnRelease() {
    PlaySound(eSound::eLessonEnd);
    UIBase::OnRelease();
}

bool noviceGuide_view::HandleMsg(int, eMsg, const Extra& extra) {
    // The id is not looked at, because OnShow registers for a single message. Registering for
    // another would need a branch here, as the extra is read as the card of this one.
    RefreshTutorialArrowWhenGroupCard(Read<eMsg::eRefreshTutorialArrowWhenGroupCards>(extra));
    return true;
}

EventListener::Objects noviceGuide_view::GetOwnButtons() const {
    return {mNodes.btnLeave_tr, mNodes.tipsSureBtn_tr, mNodes.btnPopContinue_tr, mNodes.btnPopClose_tr,
            mNodes.guideEvent_tr};
}

// --- The way out

void noviceGuide_view::AskToLeave() {
    // Reported before the dialog is looked up, so the request counts even where the template has
    // no dialog.
    Manager().SendBeginnerOver(eLeaves);
    Node* dialog = mNodes.noviceGuideLeaveView_tr.Get();
    if (!dialog) return;
    dialog->SetActive(true);
    PopUIAnimation::Instance()->OpenAnimation(dialog);
}

void noviceGuide_view::Stay() {
    Manager().SendBeginnerOver(eStays);
    // The dialog is switched off when its closing animation is over. The callback holds its own
    // Ref to the node and does not need the view.
    PopUIAnimation::Instance()->CloseAnimation(mNodes.noviceGuideLeaveView_tr.Get(),
                                               [dialog = mNodes.noviceGuideLeaveView_tr] { ShowNode(dialog, false); });
}

void noviceGuide_view::Leave() {
    PlaySound(kCloseSound);
    Manager().SendBeginnerOver(eHasLeft);
    // The lesson is released from the callback, once the dialog has closed; the callback uses no
    // member of this view.
    PopUIAnimation::Instance()->CloseAnimation(mNodes.noviceGuideLeaveView_tr.Get(),
                                               [] { Manager().ReleaseInsData(); });
}

// --- What is said

void noviceGuide_view::SetTipsData(const GuideLocalData& step) {
    auto& n = mNodes;
    // Bubble and panel exclude each other, so switching one on switches the other off.
    ShowNode(n.GuideTipsNode_tr, step.isShowGuide);
    ShowNode(n.TipsNode_tr, !step.isShowGuide);
    const std::string words = GetWords(step);
    if (!step.isShowGuide) {
        if (n.content_txt) SetFitting(n.content_txt.Get(), words, kType);
        ShowNode(n.tipsSureBtn_tr, step.showBtn);
        if (step.showBtn && n.tipsBtnLabel_txt) n.tipsBtnLabel_txt->SetText(Localization::GetStr(step.btn_str));
        return;
    }
    if (!n.GuideTipsNode_tr || !n.guideTips_tr || !n.guider_tr || !n.guideTips_txt || !n.guideEvent_tr) return;
    // A fade begun by HideTips may still be running here. Left alone, it would dim the new words
    // and switch the bubble off at its end.
    SingleAnimation::Get(n.GuideTipsNode_tr.Get())->ClearAni();
    n.GuideTipsNode_tr->GetOrAdd<OpacityGroup>()->SetAlpha(1);
    // A right-to-left language swaps the sides. With isPosGuideLeft set, the guide stands at x
    // -249 and the words at 88; mirrored, true != true gives false, and they move to 214 and
    // -84.5.
    const bool isLeft = step.isPosGuideLeft != Mirrored::IsRightToLeft();  // beside where the words begin
    n.guider_tr->SetAnchoredPosition(isLeft ? guideLeftPos : guideRightPos);
    n.guideTips_txt->GetNode()->SetAnchoredPosition(isLeft ? dialogLabelRightPos : dialogLabelLeftPos);
    SetFitting(n.guideTips_txt.Get(), words, kType);
    // What it stands beside spreads with the height of the screen.
    const float tall = GetNode()->GetSize().y / kDesignSize.y;
    // Only the height is scaled: in a view 1.2 times as tall as the design, an offset of 100
    // becomes 120, while x stays as given.
    const auto y = static_cast<float>(step.guideOffset_y) * tall;
    const Vec2 place = step.isGuideOffest ? Vec2(step.guideOffset_x, y) : Vec2(0);
    n.guideTips_tr->SetAnchoredPosition(place);
    const Vec2 size = n.guideTips_tr->GetSize();
    // The button goes to the lower corner away from the guide, 36 units in from the side and 24
    // below the edge. For a bubble of 600 by 200 with the guide on the left, that is 264 to the
    // right of its place and 124 below it.
    n.guideEvent_tr->SetAnchoredPosition(place + Vec2(isLeft ? size.x / 2 - 36 : 36 - size.x / 2, -size.y / 2 - 24));
    ShowNode(n.guideEvent_tr, step.showBtn);
}

void noviceGuide_view::ShowTips(const GuideLocalData& step, float seconds) {
    // Comes first, since it activates the bubble or the panel that is animated below.
    SetTipsData(step);
    if (step.isShowGuide) {
        Node *bubble = mNodes.guideTips_tr.Get(), *next = mNodes.guideEvent_tr.Get();
        if (!bubble || !next) return;
        bubble->SetLocalScale(0);
        SingleAnimation::Get(bubble)->ShowAni(ScaleTo(bubble, Vec3(1), seconds).SetEase(eEase::eOutBack));
        // Last, so that a quick second tap skips no words.
        next->SetLocalScale(0);
        // With seconds at .4, the button waits .4 while the bubble grows and then takes .2 itself,
        // so it is in full size after .6.
        SingleAnimation::Get(next)->ShowAni(
            Sequence().Interval(seconds).Append(ScaleTo(next, Vec3(1), seconds / 2).SetEase(eEase::eOutBack)));
    } else if (Node* panel = mNodes.TipsNode_tr.Get()) {
        // Each show starts above the edge, wherever the last animation left the panel; x is kept.
        panel->SetAnchoredPosition({panel->GetAnchoredPosition().x, tipsOrgPosY});
        SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, {0, tipsTargetY}, seconds, eAxis::eY));
    }
}

void noviceGuide_view::HideTips(const GuideLocalData& step, float seconds) {
    // Goes at once, so that it cannot be tapped while the words are still on their way out.
    ShowNode(mNodes.guideEvent_tr, false);
    if (step.isShowGuide) {
        if (mNodes.GuideTipsNode_tr) Fade(mNodes.GuideTipsNode_tr.Get(), 0, seconds);
    } else if (Node* panel = mNodes.TipsNode_tr.Get()) {
        // The panel stays active until it has slid back to 175; switching it off earlier would cut
        // the movement short.
        SingleAnimation::Get(panel)->ShowAni(
            Sequence().Append(MoveAnchoredTo(panel, {0, tipsOrgPosY}, seconds, eAxis::eY)).Call([n = Ref(panel)] {
                n->SetActive(false);
            }));
    }
}

// --- What is pointed at

/// Tables stand in the world, and are seen through a camera of their own.
Vec3 noviceGuide_view::GetPoint(const Node* target, ePoint point) const {
    const Rect r = target->GetRect();
    // Takes a point from the target's space to the world, to the screen and then into the space of
    // the finger's parent. The arrow has the same parent, and its clones are put there too, so the
    // result fits them as a local position.
    auto at = [&](float x, float y) {
        Vec2 local{0};
        ScreenToLocal(mNodes.finger_tr->GetParent(), WorldToScreen(target, target->ToWorld({x, y, 0})), local);
        return local;
    };
    const Vec2 bottomLeft = at(r.x, r.y), topLeft = at(r.x, r.y + r.h), bottomRight = at(r.x + r.w, r.y);
    switch (point) {
        case eTopLeft:
            return {topLeft, 0};
        case eTop:
            // Half the length of the lower edge is added to its left end. For a level target whose
            // lower corners lie at x 100 and 180, that gives 140, at the height of the upper left
            // corner.
            return {bottomLeft.x + glm::distance(bottomLeft, bottomRight) / 2, topLeft.y, 0};
        case eBottom:
            return {(bottomLeft + bottomRight) / 2.f, 0};
        default:
            return {at(r.Center().x, r.Center().y), 0};
    }
}

void noviceGuide_view::SetFinger(bool isPressed) {
    if (auto* image = mNodes.finger_tr->Get<Image>())
        image->SetSprite(isPressed ? "ui_atlas/tutorial/hand2" : "ui_atlas/tutorial/hand1");
}

void noviceGuide_view::Tap(Node* target, Vec2 offset, ePoint point) {
    CheckAndCloseAllTween();
    Node* finger = mNodes.finger_tr.Get();
    if (!finger) return;
    // Each beat measures the target anew, so the finger follows a node that moves, and it flips
    // the hand. Once the target is gone, a beat does nothing.
    auto beat = [this, offset, point, target = Ref(target), isPressed = true]() mutable {
        if (!target) return;
        mNodes.finger_tr->SetLocalPosition(GetPoint(target.Get(), point) + Vec3(offset, 0));
        mNodes.finger_tr->SetActive(true);
        SetFinger(isPressed = !isPressed);
    };
    // A Drag stopped during its fade leaves the finger partly transparent.
    finger->GetOrAdd<OpacityGroup>()->SetAlpha(1);
    // Shows the finger at once with the raised hand, as isPressed goes from true to false. The
    // sequence below copies the lambda after this call, so its first beat presses; with half a
    // second per beat, a full tap takes one second.
    beat();
    mPointing = Sequence().Call(beat).Interval(kBeat).SetLoops(-1).SetOwner(finger);
}

/// At the lower edge: the stock's number stands in its middle.
void noviceGuide_view::PickCardAnimationBegin(Node* target) {
    Tap(target, {0, 34}, eBottom);
}

void noviceGuide_view::NormalClickAnimationBegin(Node* target, bool isFinger, Vec2 offset) {
    // The offset counts for the finger alone; the arrow stands over the middle of the target's
    // upper edge.
    if (isFinger) return Tap(target, offset);
    CheckAndCloseAllTween();
    if (mNodes.arrow_tr) Bounce(mNodes.arrow_tr.Get(), target, eTop);
}

void noviceGuide_view::Bounce(Node* arrow, Node* target, ePoint point) {
    arrow->SetActive(true);
    // Called for each value of the tween, so the arrow keeps to a target that moves. The Refs make
    // it do nothing once either node is gone.
    auto follow = [this, point, arrow = Ref(arrow), target = Ref(target)](float up) {
        if (arrow && target) arrow->SetLocalPosition(GetPoint(target.Get(), point) + Vec3(0, up, 0));
    };
    follow(0);
    // Goes from 0 up to 50 in half a second and back in another. The tween belongs to the arrow's
    // SingleAnimation and not to mPointing, which is why CheckAndCloseAllTween clears the two
    // separately.
    SingleAnimation::Get(arrow)->ShowAni(ValueTo(0, kBounce, kBeat, follow).SetLoops(-1, eLoop::eYoyo).SetOwner(arrow));
}

void noviceGuide_view::VodiCardAnimationBegin(Node* card) {
    // Where no pile is found under the UI root, nothing happens and the previous pointer stays.
    if (Node* pile = UIManager::Instance()->UiParent()->Find(kPile)) Drag(card, pile, eCenter, 1.5f);
}

void noviceGuide_view::MoveCardAnimationBegin(Node* card, Node* to) {
    Drag(card, to, eTopLeft, 1);
}

/// Shows the way, over and over.
void noviceGuide_view::Drag(Node* card, Node* to, ePoint end, float seconds) {
    CheckAndCloseAllTween();
    Node* finger = mNodes.finger_tr.Get();
    if (!finger) return;
    auto* group = finger->GetOrAdd<OpacityGroup>();
    // A part of 0 is the card's upper left corner and 1 the end point. Both are measured at each
    // call, so either node may move during the drag.
    auto move = [this, end, card = Ref(card), to = Ref(to)](float part) {
        if (card && to)
            mNodes.finger_tr->SetLocalPosition(glm::mix(GetPoint(card.Get(), eTopLeft), GetPoint(to.Get(), end), part));
    };
    // Opens every round: it undoes the fade that ended the last one and puts the pressed finger
    // back on the card.
    auto begin = [this, move, group] {
        move(0);
        group->SetAlpha(1);
        SetFinger(true);
        mNodes.finger_tr->SetActive(true);
    };
    begin();
    // One round is the pause, the way and the fade: .5 + 1.5 + .5 = 2.5 seconds for a discard, 2
    // for a move between cards.
    mPointing = Sequence()
                    .Call(begin)
                    .Interval(kBeat)
                    .Append(ValueTo(0, 1, seconds, move))
                    .Append(FadeTo(group, 0, kBeat))
                    .SetLoops(-1)
                    .SetOwner(finger);
}

void noviceGuide_view::GroupCardAnimationBegin(const std::vector<Ref<Node>>& cards) {
    CheckAndCloseAllTween();
    Node* original = mNodes.arrow_tr.Get();
    if (!original) return;
    for (auto& card : cards) {
        if (!card) continue;
        // The original stays hidden and serves as the pattern, with one clone for each card that
        // still exists.
        Node* arrow = original->Clone(original->GetParent());
        arrow->SetLocalScale(.8f);
        arrow->SetPivot({.1f, 0});  // its tip over the rank, which is what one sees of the card
        // Kept by card, so that RefreshTutorialArrowWhenGroupCard can find the arrow and
        // CheckAndCloseAllTween can destroy it.
        _groupCardArrowDic[card] = arrow;
        Bounce(arrow, card.Get(), eTopLeft);
    }
}

void noviceGuide_view::RefreshTutorialArrowWhenGroupCard(Node* card) {
    const auto arrow = _groupCardArrowDic.find(Ref(card));
    if (arrow == _groupCardArrowDic.end() || !arrow->second) return LogError("设置组牌数据出错");
    auto* group = arrow->second->GetOrAdd<OpacityGroup>();
    // Turns the arrow invisible on one call and visible on the next. It stays active and goes on
    // bouncing, so it is in the right place when it returns.
    group->SetAlpha(group->GetAlpha() == 0 ? 1 : 0);
}

void noviceGuide_view::CheckAndCloseAllTween() {
    std::exchange(mPointing, {}).Kill();
    // The map is emptied before the clones are destroyed, so no entry is left that names a
    // destroyed arrow.
    for (auto& [card, arrow] : std::exchange(_groupCardArrowDic, {}))
        if (arrow) arrow->Destroy();
    if (mNodes.arrow_tr) SingleAnimation::Get(mNodes.arrow_tr.Get())->ClearAni();
    ShowNode(mNodes.finger_tr, false);
    ShowNode(mNodes.arrow_tr, false);
}

}  // namespace cr
