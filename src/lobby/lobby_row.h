#pragma once
#include "engine/effect.h"
#include "engine/layout.h"

namespace cr {

/// Places the lobby's games side by side; from the right in languages that are written so. Its width is that of its
/// content, but at least the window's, so that few games stand in the middle.
class LobbyRow : public Component, public ILayoutElement, public ILayoutController {
public:
    void OnCreate() override;
    void Arrange(int axis) override;
    float GetPreferredSize(int axis) const override;
    void OnUpdate() override;
    void OnResize() override { Changed(); }
    void OnChildrenChanged() override { Changed(); }

private:
    void Changed();
    void MoveNext();
    float GetScale() const;
    float GetStep() const;  ///< from tile to tile
    bool mFromRight = false, mIsPlaced = false;
    int mTurn = -1;
    Ref<Effect> mMoving;
};

}  // namespace cr
