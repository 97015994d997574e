/*
 * Ties one close action to a page, for its buttons and the back key alike. A page on its way out
 * is marked by an OpacityGroup that takes no touches; HandleMsg looks for that mark from its own
 * node up through the parents before it runs the action.
 */
#include "core/back_key.h"

#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/input.h"

namespace cr {

void BackKey::Set(Node* page, Action close, std::initializer_list<Ref<Node>> buttons) {
    if (!page) return;
    for (const Ref<Node>& button : buttons)
        if (button) ButtonWarp::Get(button.Get(), -1)->SetClickFunc(close);
    // Moved only here, since each button above took its own copy of close.
    page->GetOrAdd<BackKey>()->mClose = std::move(close);
}

void BackKey::Hides(Node* panel, std::initializer_list<Ref<Node>> buttons) {
    const auto hide = [panel] {
        PlaySound(kCloseSound);
        panel->SetActive(false);
    };
    Set(panel, hide, buttons);
}

static bool IsClosing(const Node* page) {
    const auto* group = page->Get<OpacityGroup>();
    // Without the group the page counts as open.
    return group && !group->TakesTouches();
}

bool BackKey::BeginClosing(Node* page) {
    if (IsClosing(page)) return false;
    page->GetOrAdd<OpacityGroup>()->SetTakesTouches(false);
    return true;
}

void BackKey::EndClosing(Node* page) {
    if (auto* group = page ? page->Get<OpacityGroup>() : nullptr) group->SetTakesTouches(true);
}

void BackKey::OnEnable() {
    AndroidBackInvoke::Regist(this);
    Input& input = Engine::Get().GetInput();
    input.CancelPress();
    input.Arrives(GetNode());
}

/// Whatever lies in a closing page goes with it.
bool BackKey::HandleMsg(int, eMsg, const Extra&) {
    for (const Node* n = GetNode(); n; n = n->GetParent())
        if (IsClosing(n)) return true;
    mClose();
    return true;
}

}  // namespace cr
