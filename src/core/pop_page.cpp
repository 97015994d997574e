#include "core/pop_page.h"

#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/pop_ui_animation.h"
#include "core/ui_manager.h"

namespace cr {

void PageView::OnCreate() {
    UIBase::OnCreate();
    BackKey::Set(GetNode(), {this, &PageView::Close});
}

void PageView::CloseBy(std::initializer_list<Ref<Node>> nodes) {
    BackKey::Set(GetNode(), {this, &PageView::Close}, nodes);
}

void PageView::CloseBy(std::initializer_list<const char*> paths) {
    BackKey::Set(GetNode(), {this, &PageView::Close}, paths);
}

void PageView::OnShow(const Args& args) {
    UIBase::OnShow(args);
    mIsClosing = false;
    BackKey::EndClosing(GetNode());
}

/// However it went: the next one in the queue need not wait for it.
void PageView::OnRelease() {
    UIBase::OnRelease();
    if (!StackUIManager::isRelaseIns()) StackUIManager::Instance()->RemoveUi(GetNode()->GetName());
}

void PageView::Close() {
    if (!mIsClosing) PlaySound(kCloseSound);
    Dismiss();
}

void PageView::Dismiss() {
    if (!IsAlive() || std::exchange(mIsClosing, true)) return;
    BackKey::BeginClosing(GetNode());
    Fold([self = Ref(this)] {
        if (!self) return;
        const std::string name = self->GetNode()->GetName();
        const Action then = std::exchange(self->mThen, {});
        UIManager::Instance()->HideOrCloseView(name, !self->IsKept(), self.Get());
        then();
    });
}

void PopPage::OnShow(const Args& args) {
    PageView::OnShow(args);
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

void PopPage::Fold(Action gone) {
    PopUIAnimation::Instance()->CloseAnimation(GetNode(), std::move(gone));
}

}  // namespace cr
