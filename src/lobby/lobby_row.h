#pragma once
#include "engine/effect.h"
#include "engine/layout.h"

namespace cr {

/// Places the lobby's games side by side, in two rows where the screen is high enough; from the right in languages
/// that are written so. Its width is that of its content, but at least the window's, so that few games stand in the
/// middle.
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
    int GetRows() const;
    int GetColumns() const;
    Vec2 GetTile() const;  ///< with its share of the gaps
    bool mFromRight = false, mIsPlaced = false;
    int mTurn = -1;
    Ref<Effect> mMoving;
};

}  // namespace cr
