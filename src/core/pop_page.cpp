/*
 * Closes pages once, however often that is asked for, and keeps only the uppermost large page
 * visible. Close adds the sound to Dismiss, which marks the page, lets it fold and then has
 * UIManager hide or close it. Showing, dismissing and releasing a page each work out anew which
 * one is uppermost. The closing flag links the two parts: it stops a second Dismiss and takes the
 * page out of that choice.
 */
#include "core/pop_page.h"

#include <algorithm>

#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/pop_ui_animation.h"
#include "core/ui_manager.h"
#include "engine/canvas.h"
#include "engine/graphic.h"

namespace cr {

void PageView::OnCreate() {
    UIBase::OnCreate();
    BackKey::Set(GetNode(), {this, &PageView::Close});
}

void PageView::CloseBy(std::initializer_list<Ref<Node>> nodes) {
    BackKey::Set(GetNode(), {this, &PageView::Close}, nodes);
}

void PageView::OnShow(const Args& args) {
    UIBase::OnShow(args);
    // A kept page comes back with the flag still set from its last closing, and could not be
    // dismissed again.
    mIsClosing = false;
    BackKey::EndClosing(GetNode());
    ShowUppermost();
}

/// However it went: the next one in the queue need not wait for it.
void PageView::OnRelease() {
    UIBase::OnRelease();
    // Set before the choice below, so that this page no longer covers another.
    mIsClosing = true;
    ShowUppermost();
    if (!StackUIManager::isRelaseIns()) StackUIManager::Instance()->RemoveUi(GetNode()->GetName());
}

void PageView::Close() {
    if (!mIsClosing) PlaySound(kCloseSound);
    Dismiss();
}

void PageView::Dismiss() {
    if (!IsAlive() || std::exchange(mIsClosing, true)) return;
    BackKey::BeginClosing(GetNode());
    // The page underneath returns as this one starts to fold, not when it has gone.
    ShowUppermost();
    Fold([self = Ref(this)] {
        if (!self) return;
        // Name and follow-up are taken out first, because the page may not outlive the next call.
        // The follow-up runs once.
        const std::string name = self->GetNode()->GetName();
        const Action then = std::exchange(self->mThen, {});
        UIManager::Instance()->HideOrCloseView(name, !self->IsKept(), self.Get());
        then();
    });
}

std::vector<PageView*> PageView::FindLarge() {
    std::vector<PageView*> pages;
    if (Node* root = UIManager::Instance()->UiParent())
        for (Node* view : root->GetChildren())
            if (auto* page = view->Get<PageView>(); page && view->IsActive() && !page->mIsClosing && page->IsLarge())
                pages.push_back(page);
    return pages;
}

void PageView::ShowUppermost() {
    const std::vector<PageView*> pages = FindLarge();
    // Without pages this is the end iterator, but then the loop never reads it.
    const auto upper = std::ranges::max_element(pages, {}, &UIBase::GetSortingOrder);
    for (PageView* page : pages) page->SetCovered(page != *upper);
}

/// Its panel fills most of the screen.
bool PageView::IsLarge() const {
    constexpr float kMost = .5f * kDesignSize.x * kDesignSize.y;
    return std::ranges::any_of(GetNode()->GetChildren(), [](const Node* part) {
        // A stretched part, such as a ground over the whole screen, says nothing about the size of
        // the panel.
        const bool isStretched = part->HasRect() && part->GetAnchorMin() != part->GetAnchorMax();
        return part->HasRect() && !isStretched && part->GetSize().x * part->GetSize().y > kMost;
    });
}

void PageView::SetCovered(bool on) {
    constexpr float kFade = .2f;
    if (std::exchange(mIsCovered, on) == on) return;
    // A fade still running would go on lowering the opacity after the page is uncovered.
    mCovering.Kill();
    auto* group = GetNode()->GetOrAdd<OpacityGroup>();
    if (on)
        mCovering = FadeTo(group, 0, kFade).SetOwner(GetNode());
    else
        group->SetAlpha(1);
}

void PopPage::OnShow(const Args& args) {
    PageView::OnShow(args);
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

void PopPage::Fold(Action gone) {
    // CloseAnimation only knows nodes that OpenAnimation has entered, so OnShow must have run
    // first, or gone is not called.
    PopUIAnimation::Instance()->CloseAnimation(GetNode(), std::move(gone));
}

}  // namespace cr
