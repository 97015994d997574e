#pragma once
#include "core/singleton.h"
#include "engine/canvas.h"
#include "engine/image.h"

namespace cr {

/// Keeps its node with a thing of the scene: where that is, or on a canvas in front of it.
class UI2Scene : public Component {
public:
    enum eUpdateType { eToWorld, eToScreen };
    eUpdateType mType = eToWorld;
    Ref<Node> m3DGame;
    Ref<Camera> mUICamera;
    Ref<Canvas> mCanvas;
    void OnUpdate() override;
};

/// Shows a picture of the room and the table in their place, for as long as the camera stands still.
class GamePreRenderStaticScene : public Singleton<GamePreRenderStaticScene> {
public:
    TexturePtr mTex();  ///< taken once, without the interface
    void SetTexture(RawImage* image);
    void DisableTexture(RawImage* image);
    void ReleaseIns() override {}

private:
    friend Singleton;
    GamePreRenderStaticScene() = default;
    TexturePtr mTex_;
};

}  // namespace cr
