/*
 * Queues short texts and slides them in one after another. Open adds to the queue and makes the
 * view if there is none; the view's OnUpdate then takes the front item through coming, waiting,
 * going and done, and removes it. While the view is busy the front item belongs to it, so the
 * queue methods must leave that item in place or drop the view along with it.
 */
#include "core/tips_message.h"

#include <algorithm>

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/top_view.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"

namespace cr {

namespace {

struct TipsNodes {
    Node *box, *ground, *close;
    Text* words;
};
const ViewNodes<TipsNodes> kTips("tipsMessage", {{"transNode", &TipsNodes::box},
                                                 {"transNode/bg_img", &TipsNodes::ground},
                                                 {"transNode/btnClose_tr", &TipsNodes::close},
                                                 {"transNode/content_txt", &TipsNodes::words}});
// More than anyone would read: the oldest that still waits gives way.
constexpr size_t kMost = 10;

}  // namespace

void TipsMessage::Open(std::string_view content, float time) {
    if (content.empty()) return;
    auto* t = Instance();
    auto& queue = t->contentItemQueue;
    if (!IsHas(content)) {
        // The front may be on screen, so the second gives way: with ten held, nine remain and the
        // new one is the tenth.
        if (queue.size() >= kMost) queue.erase(queue.begin() + 1);
        queue.push_back({std::string(content), time});
    }
    // Tried at each call, even for a text already queued: without a top view nothing is made, and
    // the texts wait for a later Open.
    if (!t->tipsMsg) t->CreateTipsMessage();
}

void TipsMessage::Answer(std::string_view content, float time) {
    // With the queue empty, IsHas finds nothing, so even the same text is queued and slides in
    // anew.
    ClearTips();
    Open(content, time);
}

void TipsMessage::Withdraw(std::string_view content) {
    auto* t = Instance();
    auto& queue = t->contentItemQueue;
    const auto item = std::ranges::find(queue, content, &MsgTipsItem::_content);
    if (item == queue.end()) return;
    // A text on screen is slid out and then removed by OnUpdate; erased here, that later removal
    // would hit the text after it.
    if (item == queue.begin() && t->tipsMsg && t->tipsMsg->IsBusy())
        t->tipsMsg->OnClickClose();
    else
        queue.erase(item);
}

bool TipsMessage::IsHas(std::string_view content) {
    auto& queue = Instance()->contentItemQueue;
    return std::any_of(queue.begin(), queue.end(), [&](auto& i) { return i._content == content; });
}

void TipsMessage::ClearTips() {
    auto* t = Instance();
    t->contentItemQueue.clear();
    // Forgotten at once: its memory lasts until the frame ends.
    if (auto old = std::exchange(t->tipsMsg, {})) old->GetNode()->GetParent()->Destroy();
}

void TipsMessage::CreateTipsMessage() {
    top_view* top = UIManager::Instance()->GetTopView();
    if (!top) return;
    Node* root = top->GetNewChildRoot("tips_msg");
    if (Node* n = Engine::Get().GetAssets().Make("prefab/ui/tipsMessage", root)) tipsMsg = n->Add<tips_msg>();
}

void tips_msg::OnCreate() {
    GetNode()->Stretch();
    const TipsNodes n = kTips.Find(GetNode());
    viewNode = n.box;
    content_txt = n.words;
    groundNode = n.ground;
    closeNode = n.close;
    // The hidden place lies one strip height above the shown one.
    if (n.ground) transHeight = n.ground->GetSize().y;
    ButtonWarp::Get(n.close, kClick)->SetClickFunc({this, &tips_msg::OnClickClose});
    if (viewNode) viewNode->SetActive(false);
}

void tips_msg::OnUpdate() {
    auto& queue = TipsMessage::Instance()->contentItemQueue;
    // The time runs only while waiting: with a time of 5 the strip is seen for .4 + 5 + .2, about
    // 5.6 seconds.
    if (mState == eWaiting && (waitTime -= Engine::Get().GetDeltaTime()) <= 0) End();
    if (mState == eDone) {
        queue.pop_front();
        mState = eNone;
    } else if (mState == eNone && !queue.empty()) {
        Begin();
    }
}

void tips_msg::Begin() {
    auto& item = TipsMessage::Instance()->contentItemQueue.front();
    mState = eComing;
    waitTime = item._time;
    Say(item._content);
    PlaySound(eSound::eToast);
    viewNode->SetLocalPosition({0, transHeight, 0});
    viewNode->SetActive(true);
    SingleAnimation::Get(viewNode.Get())
        ->ShowAni(MoveLocalTo(viewNode.Get(), {0, 0, 0}, .4f, eAxis::eY).OnComplete([this] { mState = eWaiting; }));
}

/// The strip is as wide as its words: what lies beside them may be needed.
void tips_msg::Say(std::string_view words) {
    constexpr float kMost = 466, kEnds = 72, kSpare = 10;
    Node *place = content_txt->GetNode(), *close = closeNode.Get();
    // Back to the greatest width first, so that the fitting does not depend on the width left by
    // the words before.
    place->SetSize({kMost, place->GetSize().y});
    SetFitting(content_txt.Get(), words, 25);
    // Words 190 wide give a width of 200, a ground of 344 and a close button 128.8 from its
    // anchor, on the side where it already was. Words 500 wide are held to 466.
    const float width = std::min(kMost, content_txt->GetPreferred(kMost).x + kSpare);
    place->SetSize({width, place->GetSize().y});
    groundNode->SetSize({width + 2 * kEnds, groundNode->GetSize().y});
    const Vec2 at = close->GetAnchoredPosition();
    close->SetAnchoredPosition({std::copysign(width / 2 + .4f * kEnds, at.x), at.y});
}

void tips_msg::End() {
    // Set before the slide, so that neither a second tap nor the clock starts it again.
    mState = eGoing;
    SingleAnimation::Get(viewNode.Get())
        ->ShowAni(MoveLocalTo(viewNode.Get(), {0, transHeight, 0}, .2f, eAxis::eY).OnComplete([this] {
            viewNode->SetActive(false);
            mState = eDone;
        }));
}

void tips_msg::OnClickClose() {
    if (mState == eComing || mState == eWaiting) End();
}

}  // namespace cr
