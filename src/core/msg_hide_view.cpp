/*
 * Keeps a map of waiting requests and makes a full-screen cover follow it. SetShow touches only
 * the map, under the mutex; OnLateUpdate drops what is too old and switches the view when the map
 * has become empty or filled. Show activates the view at once, still transparent, and leaves the
 * darkening to ShowAll after a delay, while HideAll puts everything back for the next wait.
 */
#include "core/msg_hide_view.h"

#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace cr {

namespace {

struct HideNodes {
    Image* ground;
    Node* ring;
    Text* tip;
};
const ViewNodes<HideNodes> kHide("msg_hide_view", {{"back", &HideNodes::ground},
                                                   {"back/topHide", &HideNodes::ring},
                                                   {"back/tips", &HideNodes::tip}});
constexpr double mTimeOut_ = 15;

}  // namespace

void MsgHideView::Create() {
    // The host stays active, to look after the view that is hidden most of the time.
    if (!mInstance && UIManager::Instance()->UiParent())
        mInstance = Node::Create("MsgHideView", UIManager::Instance()->UiParent())->Add<MsgHideView>();
}

void MsgHideView::SetShow(std::string_view id, std::string_view, bool Needshow) {
    const double now = Engine::Get().GetRealTime();
    std::lock_guard hold(multiOb);
    // Requests are not counted: the same id twice restarts its time, and a single call with false
    // ends it.
    if (Needshow)
        mHideControl.insert_or_assign(std::string(id), now);
    else if (auto i = mHideControl.find(id); i != mHideControl.end())
        mHideControl.erase(i);
}

bool MsgHideView::IsShowing() {
    return mInstance && mInstance->mView && mInstance->mView->IsActive();
}

void MsgHideView::OnCreate() {
    mView = Engine::Get().GetAssets().Make("prefab/ui/msg_hide_view", GetNode());
    if (!mView) return;
    auto* canvas = mView->GetOrAdd<Canvas>();
    canvas->SetCamera(UIManager::Instance()->UiCamera());
    canvas->SetPlaneDistance(UIManager::Instance()->GetPlaneDistance());
    canvas->SetOrder(25000);
    const HideNodes n = kHide.Find(mView.Get());
    mBack = n.ground;
    mTopImg = n.ring;
    mTips = n.tip;
    HideAll();
    mView->SetActive(false);
}

void MsgHideView::OnDestroy() {
    std::lock_guard hold(multiOb);
    mHideControl.clear();
}

void MsgHideView::OnLateUpdate() {
    if (!mView) return;
    bool on;
    {
        const double now = Engine::Get().GetRealTime();
        // The lock ends with this block, so SetShow never waits for the work on the nodes in Show.
        std::lock_guard hold(multiOb);
        // A request noted at second 100 is dropped by the first update at 115 or later.
        std::erase_if(mHideControl, [now](auto& r) { return now - r.second >= mTimeOut_; });
        on = !mHideControl.empty();
    }
    if (on != mView->IsSelfActive()) Show(on);
}

void MsgHideView::Show(bool on) {
    mView->SetActive(on);
    // The owner is the node that HideAll gives to KillTweens, so a wait that ends earlier never
    // darkens the screen.
    if (on)
        After(.5f, {this, &MsgHideView::ShowAll}).SetOwner(mView.Get());
    else
        HideAll();
}

void MsgHideView::ShowAll() {
    mBack->SetColor({0, 0, 0, 160 / 255.f});
    for (Node* n : mBack->GetNode()->GetChildren()) n->SetLocalScale(1);
    mTips->SetText(Localization::GetStr(fmt::format("TIPS_LIST_{}", Engine::Get().Random(1, 13))));
    mTopImg->SetLocalEuler({0, 0, 0});
    // Linear turns of 1.5 seconds join without a halt, and go on until HideAll kills them.
    RotateTo(mTopImg.Get(), {0, 0, -360}, 1.5f).SetEase(eEase::eLinear).SetLoops(-1);
}

void MsgHideView::HideAll() {
    KillTweens(mView.Get());
    KillTweens(mTopImg.Get());
    mBack->SetColor({0, 0, 0, 0});
    for (Node* n : mBack->GetNode()->GetChildren()) n->SetLocalScale(0);
}

}  // namespace cr
