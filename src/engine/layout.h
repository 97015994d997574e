#pragma once
#include <memory>

#include "engine/node.h"

namespace cr {

/// What a node would like to be, per axis (0 width, 1 height).
struct ILayoutElement {
    virtual float GetMinSize(int axis) const { return 0; }
    virtual float GetPreferredSize(int axis) const = 0;
    virtual float GetFlexibleSize(int axis) const { return 0; }

protected:
    ~ILayoutElement() = default;
};

/// Sets the rectangles of its children, or its own; called at most once a pass.
struct ILayoutController {
    virtual void Arrange(int axis) = 0;  ///< widths of the whole tree come before heights
    /// Sets its own node: comes before those that set children, the innermost first.
    virtual bool SetsItself() const { return false; }

protected:
    ~ILayoutController() = default;
};

class Layout {
public:
    Layout();
    ~Layout();
    /// The sizes below changed: the outermost group above is arranged before the next drawing, once a frame.
    void Invalidate(Node* node);
    /// The same for a group whose own rectangle changed: nothing to do when that was the layout's work.
    void Resized(Node* node);
    /// Now, for what waits below this node (none: all). What is invalidated by that itself waits for the next time, so
    /// that no quarrel between two components can hang a frame.
    void Settle(Node* node = nullptr);
    void Frame() { Settle(); }

private:
    struct State;
    std::unique_ptr<State> mState;
};

float GetMinSize(const Node* n, int axis);
float GetPreferredSize(const Node* n, int axis);
float GetFlexibleSize(const Node* n, int axis);

/// A fixed wish: overrides what the node's other components say. Negative values say nothing.
class LayoutElement : public Component, public ILayoutElement {
public:
    Vec2 min{-1}, preferred{-1}, flexible{-1};
    bool ignored = false;
    float GetMinSize(int axis) const override { return min[axis]; }
    float GetPreferredSize(int axis) const override { return preferred[axis]; }
    float GetFlexibleSize(int axis) const override { return flexible[axis]; }
    void Changed();
};

enum class eAlign { eUpperLeft, eUpper, eUpperRight, eLeft, eCenter, eRight, eLowerLeft, eLower, eLowerRight };

/// Children side by side or below each other.
class LineLayout : public Component, public ILayoutElement, public ILayoutController {
public:
    bool vertical = false, reversed = false;
    float spacing = 0;
    Vec4 padding{0};  ///< left, top, right, bottom
    eAlign align = eAlign::eUpperLeft;
    bool controlWidth = false, controlHeight = false;  ///< sets the children's size to their wish, if they have one
    bool expandWidth = false, expandHeight = false;    ///< and shares out what is left
    void Changed();
    void Arrange(int axis) override;
    float GetMinSize(int axis) const override;
    float GetPreferredSize(int axis) const override;
    float GetFlexibleSize(int axis) const override;
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
    void OnResize() override;
    void OnChildrenChanged() override { Changed(); }
};

class GridLayout : public Component, public ILayoutElement, public ILayoutController {
public:
    Vec2 cell{100}, spacing{0};
    Vec4 padding{0};
    int columns = 0;  ///< 0: as many as fit
    int rows = 0;     ///< fixed number of rows instead
    eAlign align = eAlign::eUpperLeft;
    void Changed();
    void Arrange(int axis) override;
    float GetMinSize(int axis) const override;
    float GetPreferredSize(int axis) const override;
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
    void OnResize() override;
    void OnChildrenChanged() override { Changed(); }
};

/// Gives its own node the size that its contents want.
class ContentFitter : public Component, public ILayoutController {
public:
    bool width = false, height = false;
    void Changed();
    void Arrange(int axis) override;
    bool SetsItself() const override { return true; }
    void OnEnable() override { Changed(); }
    void OnChildrenChanged() override { Changed(); }
};

}  // namespace cr
