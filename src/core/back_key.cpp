#include "core/back_key.h"

#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "engine/image.h"
#include "engine/widgets.h"

namespace cr {

static constexpr const char* kClosingCover = "closing";

void BackKey::Set(Node* page, Action close, std::initializer_list<Ref<Node>> buttons) {
    if (!page) return;
    for (const Ref<Node>& button : buttons)
        if (button) ButtonWarp::Get(button.Get(), -1)->SetClickFunc(close);
    page->GetOrAdd<BackKey>()->mClose = std::move(close);
}

void BackKey::Hides(Node* panel, std::initializer_list<Ref<Node>> buttons) {
    const auto hide = [panel] {
        PlaySound(kCloseSound);
        panel->SetActive(false);
    };
    Set(panel, hide, buttons);
}

Node* BackKey::Cover(Node* page, const char* name) {
    Node* cover = Node::CreateRect(name, page);
    cover->Stretch();
    cover->Add<Image>()->SetColor(Color::Clear());
    cover->Add<Button>();
    return cover;
}

bool BackKey::BeginClosing(Node* page) {
    if (page->Find(kClosingCover)) return false;
    Cover(page, kClosingCover);
    return true;
}

void BackKey::EndClosing(Node* page) {
    if (Node* cover = page->Find(kClosingCover)) cover->Destroy();
}

/// Whatever lies in a closing page goes with it.
bool BackKey::HandleMsg(int, eMsg, const Extra&) {
    for (const Node* n = GetNode(); n; n = n->GetParent())
        if (n->Find(kClosingCover)) return true;
    mClose();
    return true;
}

}  // namespace cr
