#include "core/pop_page.h"

#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/event_listener.h"
#include "core/pop_ui_animation.h"
#include "core/ui_manager.h"

namespace cr {

void PopPage::OnCreate() {
    UIBase::OnCreate();
    BackKey::Set(GetNode(), {this, &PopPage::Close});
}

void PopPage::CloseBy(std::initializer_list<const char*> paths) {
    for (const char* path : paths)
        if (Node* n = GetNode()->Find(path)) EventListener::get(n)->onClick = {this, &PopPage::Close};
}

void PopPage::OnShow(const Args& args) {
    UIBase::OnShow(args);
    mIsClosing = false;
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

/// However it went: the next one in the queue need not wait for it.
void PopPage::OnRelease() {
    UIBase::OnRelease();
    if (!StackUIManager::isRelaseIns()) StackUIManager::Instance()->RemoveUi(GetNode()->GetName());
}

void PopPage::Close() {
    if (std::exchange(mIsClosing, true)) return;
    PlaySound(kCloseSound);
    PopUIAnimation::Instance()->CloseAnimation(GetNode(), [self = Ref(this)] {
        if (!self) return;
        const std::string name = self->GetNode()->GetName();
        const Action then = self->mThen;
        UIManager::Instance()->CloseView(name, self.Get());
        then();
    });
}

}  // namespace cr
