#pragma once
#include "engine/graphic.h"

namespace cr {

/// Darkness all around one thing: the light closes in on it from the whole screen, and stays with it. Touches go
/// through.
///
///     Node::CreateRect("light", view, size)->Add<tutorialMaskController>()->InitData(button);
class tutorialMaskController : public Graphic {
public:
    tutorialMaskController();
    void InitData(Node* target);
    void Reset();                                   ///< light everywhere
    float GetRadius() const { return _curRadius; }  ///< of the light, in the node's space

    void OnUpdate() override;
    void Build(Mesh& mesh) override;
    TexturePtr GetTexture() const override { return nullptr; }

private:
    bool UpdateCenterPos();
    float GetFarthest() const;  ///< of the corners, from the light

    static constexpr float _orgRadius = 1500;
    Ref<Node> mTarget;
    Vec2 _center{0};
    float _radius = 0, _curRadius = _orgRadius, _shrinkSpeed = 0;
};

/// For the gallery: no lesson needs it.
void MakeLessonsPage(Node* page);

}  // namespace cr
