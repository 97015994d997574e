/*
 * Builds the node tree that holds the cameras and the root of the views, or hands back the one
 * already in the scene.
 */
#include "core/main_scene.h"

#include "engine/canvas.h"
#include "engine/image.h"

namespace cr {

static Camera* MakeCamera(const char* name, Node* parent, int depth, uint32_t layers) {
    auto* c = Node::Create(name, parent)->Add<Camera>();
    c->fieldOfView = 30;
    c->depth = depth;
    c->layers = layers;
    return c;
}

Node* MakeMainScene() {
    // Found by name, so a second call adds no second pair of cameras.
    if (Node* old = Node::FindInScene("UGUI")) return old;
    constexpr uint32_t kScene = 1u << SystemConstData::SceneLayer;
    Node* rig = Node::Create("UGUI");
    MakeCamera("Main Camera", rig, 0, kScene)->clears = true;
    // SceneLayer is 1, so kScene is 2 and this mask is 0xFFFFFFFD: no layer is drawn by both
    // cameras.
    Camera* camera = MakeCamera("UICamera", rig, 1, ~kScene);
    Node* root = Node::Create("Root", rig);

    // Darkens the room behind all views.
    auto* back = Node::CreateRect("backImag", root)->Add<Canvas>();
    back->SetCamera(camera);
    back->SetOrder(1);
    Node* plane = Node::CreateRect("firstPlan", back->GetNode());
    plane->Stretch();
    // Inactive and with zero alpha, it darkens nothing until both are changed.
    plane->SetActive(false);
    auto* image = plane->Add<Image>();
    image->SetColor({0, 0, 0, 0});
    image->SetTakesTouches(false);
    return rig;
}

}  // namespace cr
