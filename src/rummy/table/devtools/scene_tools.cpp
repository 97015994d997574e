/*
 * Keeps a node where an object of the scene is, and swaps the room and table for a captured
 * picture. The picture is rendered at the first request and kept, so later calls reuse it.
 */
#include "rummy/table/devtools/scene_tools.h"

#include "engine/engine.h"
#include "engine/renderer.h"
#include "table/scene.h"

namespace cr {

void UI2Scene::OnUpdate() {
    if (!m3DGame) return;
    if (mType == eToWorld)
        return GameViewUtil::SetWorldPos({m3DGame->GetPosition(), m3DGame->GetRotation()}, GetNode());
    if (!mCanvas || !mUICamera) return;
    const Vec2 screen(mUICamera->ToScreen(m3DGame->GetPosition()));
    // Keeps the object's x and y on the screen but takes the canvas's plane distance as depth,
    // which puts the node on the canvas plane.
    GetNode()->SetPosition(mUICamera->ToWorld(Vec3(screen, mCanvas->GetPlaneDistance())));
}

static void ShowInPlaceOfScene(RawImage* image, bool on) {
    image->GetNode()->SetActive(on);
    for (const char* part : {"sceen", "Table_Proxy"})
        if (Node* n = Node::FindInScene(part)) n->SetActive(!on);
}

TexturePtr GamePreRenderStaticScene::mTex() {
    if (mTex_) return mTex_;
    Camera* ui = SceneUIInfoMgr::Instance()->mUiCamera();
    // Nothing is stored here, so the next call tries again.
    if (!ui) return nullptr;
    Renderer& renderer = Engine::Get().GetRenderer();
    const bool wasLazy = renderer.SetLazy(true);  // this frame is not for the window
    ui->SetEnabled(false);
    renderer.Frame();
    mTex_ = renderer.CaptureTexture();
    ui->SetEnabled(true);
    renderer.SetLazy(wasLazy);
    return mTex_;
}

void GamePreRenderStaticScene::SetTexture(RawImage* image) {
    image->SetTexture(mTex());
    ShowInPlaceOfScene(image, true);
}

void GamePreRenderStaticScene::DisableTexture(RawImage* image) {
    ShowInPlaceOfScene(image, false);
}

}  // namespace cr
