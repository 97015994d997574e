/*
 * Puts a view's node under the shared UI parent with a canvas of its own, and shows, hides and
 * destroys it. Creation and hiding are reported to UIManager by the node's name, so the name must
 * be set before OnCreate. OnShow asks the manager again for the sort order of the view's type.
 */
#include "core/ui_base.h"

#include "core/main_scene.h"
#include "core/ui_manager.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/input.h"

namespace cr {

void UIBase::OnCreate() {
    auto* ui = UIManager::Instance();
    Node* n = GetNode();
    isInit = true;
    n->SetParent(ui->UiParent(), false);
    auto* canvas = n->GetOrAdd<Canvas>();  // which also sets place and scale
    canvas->SetCamera(ui->UiCamera());
    canvas->SetPlaneDistance(ui->GetPlaneDistance());
    n->SetLayer(SystemConstData::UILayer);
    ui->ExcuteStackUIAction(eStackUIEvent::eCreate, n->GetName());
}

void UIBase::OnShow(const Args&) {
    SetSortOrder();
    GetNode()->SetActive(true);
    isHide = false;
    Engine::Get().GetInput().Arrives(GetNode());
}

void UIBase::OnHide() {
    GetNode()->SetActive(false);
    UIManager::Instance()->ExcuteStackUIAction(eStackUIEvent::eHide, GetNode()->GetName());
    isHide = true;
}

void UIBase::OnRelease() {
    isInit = false;
    GetNode()->Destroy();
}

void UIBase::SetSortOrder() {
    int order = UIManager::Instance()->GetSortOrder(GetViewType());
    GetNode()->GetOrAdd<Canvas>()->SetOrder(order);
    SetChildSortingOrder(order);
}

int UIBase::GetSortingOrder() const {
    // Only reads: unlike SetSortOrder it adds no canvas, so a view without one answers 0.
    auto* canvas = Get<Canvas>();
    return canvas ? canvas->GetOrder() : 0;
}

void UIBase::ShowOnly() {
    GetNode()->SetActive(true);
}

void UIBase::HideOnly() {
    GetNode()->SetActive(false);
}

}  // namespace cr
