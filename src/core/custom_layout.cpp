/*
 * Fits nodes to their contents in three independent ways: a filter that clamps a node to its
 * preferred size, a background that follows its text's width, and a scroller that stacks children.
 * A change in a filter marks its node for layout and then tells the nearest custom group above it.
 */
#include "core/custom_layout.h"

#include "engine/engine.h"
#include "engine/text.h"

namespace cr {

void CustomLayout::MsParentLayout(const Node* rect) {
    // Starts at the parent, so a group that changes does not find itself.
    auto* group = rect && rect->GetParent() ? rect->GetParent()->GetInParents<ICustomLayoutGroup>() : nullptr;
    if (!group) return;
    group->LayoutHori();
    group->LayoutVerti();
}

// --- CustomSizeFilter

void CustomSizeFilter::SetFit(FitMode& fit, FitMode to) {
    if (std::exchange(fit, to) != to) SetDirty();
}

void CustomSizeFilter::SetDirty() {
    if (!IsActive()) return;
    Engine::Get().GetLayout().Invalidate(GetNode());
    CustomLayout::MsParentLayout(GetNode());
}

void CustomSizeFilter::Arrange(int axis) {
    if ((axis ? m_VerticalFit : m_HorizontalFit) == Unconstrained) return;
    const Vec2 limits = axis ? mVertiClamp : mHorClamp;
    Vec2 size = GetNode()->GetSize();
    // With limits 30 and 100, a wish of 250 gives 100 and one of 10 gives 30. If the limits cross,
    // the lower one wins.
    size[axis] = std::max(limits.x, std::min(GetPreferredSize(GetNode(), axis), limits.y));
    GetNode()->SetSize(size);
}

// --- TextBackLayout

void TextBackLayout::LayoutHori() {
    auto* text = GetNode()->GetInChildren<Text>(true);
    if (!text || !GetNode()->HasRect()) return;
    GetNode()->SetSize({text->GetNode()->GetSizeDelta().x + mPading.x + mPading.y, GetNode()->GetSize().y});
}

// --- AutoLayoutScroller

AutoLayoutScroller* AutoLayoutScroller::Get(Node* ob) {
    if (auto* old = ob->Get<AutoLayoutScroller>()) return old;
    auto* made = ob->Add<AutoLayoutScroller>();
    made->InitData();
    return made;
}

void AutoLayoutScroller::InitData() {
    for (Node* child : GetNode()->GetChildren()) _childTrans.push_back(child);
}

void AutoLayoutScroller::Work(Node* root) {
    StartRoutine(Layout(root));
}

float AutoLayoutScroller::GetItemBeginY(int index) const {
    // Children that are gone take no room. With two of height 50 the places are 20 and 80, and the
    // whole is 20 + 50 + 10 + 50 + 20 = 150.
    float y = _rangeOffset;
    for (int i = 0; i < index; ++i)
        if (Node* child = _childTrans[static_cast<size_t>(i)].Get()) y += _itemInterval + child->GetSize().y;
    return y;
}

float AutoLayoutScroller::GetAllHeight() const {
    return GetItemBeginY(static_cast<int>(_childTrans.size())) + _rangeOffset -
           (_childTrans.empty() ? 0 : _itemInterval);
}

Routine AutoLayoutScroller::Layout(Ref<Node> root) {
    co_await EndOfFrame();
    // The node may have been destroyed during the wait.
    if (!root) co_return;
    // With the pivot at the top, the content grows downwards and y = 0 shows its beginning.
    root->SetPivot({.5f, 1});
    _allHight = GetAllHeight() - (root->GetParent() ? root->GetParent()->GetSize().y : 0);
    root->SetSizeDelta({root->GetSizeDelta().x, _allHight});
    root->SetAnchoredPosition({root->GetAnchoredPosition().x, 0});
    for (size_t i = 0; i < _childTrans.size(); ++i)
        if (Node* child = _childTrans[i].Get()) child->SetAnchoredPosition({0, -GetItemBeginY(static_cast<int>(i))});
}

void AutoLayoutScroller::OnCloned(const CloneMap& map) {
    // Turns references to the original's children into those of the copy.
    for (auto& child : _childTrans) child = map(child);
}

}  // namespace cr
