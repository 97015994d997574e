#pragma once
#include "engine/layout.h"
#include "engine/routine.h"

namespace cr {

/// A group that lays itself out when something below it asks for it.
struct ICustomLayoutGroup {
    virtual void LayoutHori() = 0;
    virtual void LayoutVerti() = 0;

protected:
    ~ICustomLayoutGroup() = default;
};

struct CustomLayout {
    static void MsParentLayout(const Node* rect);  ///< the nearest such group above
};

/// Sizes its node to what the contents want, within limits.
class CustomSizeFilter : public Component, public ILayoutController {
public:
    enum FitMode { Unconstrained, PreferredSize };
    Vec2 mHorClamp{30, 100}, mVertiClamp{30, 100};  ///< least and most

    FitMode horizontalFit() const { return m_HorizontalFit; }
    FitMode verticalFit() const { return m_VerticalFit; }
    void horizontalFit(FitMode m) { SetFit(m_HorizontalFit, m); }
    void verticalFit(FitMode m) { SetFit(m_VerticalFit, m); }

    void Arrange(int axis) override;
    bool SetsItself() const override { return true; }
    void OnEnable() override { SetDirty(); }
    void OnResize() override { CustomLayout::MsParentLayout(GetNode()); }
    void OnDisable() override { CustomLayout::MsParentLayout(GetNode()); }

private:
    void SetFit(FitMode& fit, FitMode to);
    void SetDirty();
    FitMode m_HorizontalFit = Unconstrained, m_VerticalFit = Unconstrained;
};

/// A background as wide as the text on it, with margins.
class TextBackLayout : public Component, public ICustomLayoutGroup {
public:
    Vec4 mPading{0};  ///< left, right, top, bottom
    void LayoutHori() override;
    void LayoutVerti() override {}
    void OnEnable() override { LayoutHori(); }
};

/// Stacks the children that a scroll list's content has when this is added.
class AutoLayoutScroller : public Component {
public:
    float _rangeOffset = 20;   ///< above the first and below the last
    float _itemInterval = 10;  ///< between two

    static AutoLayoutScroller* Get(Node* ob);
    void InitData();
    /// At the end of the frame, when their sizes have settled.
    void Work(Node* root);
    float GetItemBeginY(int index) const;
    float GetAllHeight() const;
    void OnCloned(const CloneMap& map) override;

private:
    Routine Layout(Ref<Node> root);
    std::vector<Ref<Node>> _childTrans;
    float _allHight = 0;
};

}  // namespace cr
