/*
 * Keeps a list of nodes whose sizes changed and, when settled, arranges the outermost group above
 * each of them. Wishes travel up: a line or grid works out its own wish from its children, asking
 * them recursively. Rectangles travel down: a group first gets its own size, then divides it among
 * its children. A pass finishes the widths of a tree before it starts on heights, because a height
 * may depend on the width. Resizes caused by the pass come back through Resized, which ignores
 * those of the tree at work and queues the others.
 */
#include "engine/layout.h"

#include "engine/engine.h"
#include "engine/from_right.h"
#include "engine/image.h"

namespace cr {
namespace {

/// The node's enabled components of a kind.
template <class T>
std::vector<T*> Parts(const Node* n) {
    std::vector<T*> all;
    for (auto& c : n->GetComponents())
        if (c->IsEnabled())
            if (T* t = dynamic_cast<T*>(c.get())) all.push_back(t);
    return all;
}

bool HasController(const Node* n) {
    return !Parts<ILayoutController>(n).empty();
}

/// The greatest wish of a node's components, less than 0 when none has any. A LayoutElement has the last word.
float GetWish(const Node* n, int axis, float (ILayoutElement::*what)(int) const) {
    // A negative wish never replaces the -1, so a LayoutElement that says nothing for this axis
    // leaves the choice to the other components, of which the largest wins.
    float wish = -1;
    for (auto* e : Parts<ILayoutElement>(n)) {
        const float w = (e->*what)(axis);
        if (w >= 0 && dynamic_cast<LayoutElement*>(e)) return w;
        wish = std::max(wish, w);
    }
    return wish;
}

float GetPreferredWish(const Node* n, int axis) {
    const float wish = GetWish(n, axis, &ILayoutElement::GetPreferredSize);
    if (wish >= 0) return wish;
    // The sprite counts only when no component has a wish, so a LayoutElement with a preferred
    // size of 0 still hides it.
    auto* image = n->Get<Image>();
    return image && image->GetSprite() ? image->GetSprite()->size[axis] : -1;
}

bool HasWish(const Node* n, int axis) {
    // GetMinSize turns a missing wish into 0, hence the > 0 here, while a preferred size of 0 is a
    // wish. A flexible size alone is none.
    return GetPreferredWish(n, axis) >= 0 || GetMinSize(n, axis) > 0;
}

/// What a group arranges: a child without scale keeps its place, an inactive one does not.
std::vector<Node*> GetArranged(const Node* n) {
    std::vector<Node*> all;
    for (Node* c : n->GetChildren()) {
        if (!c->IsSelfActive() || !c->HasRect()) continue;
        auto* e = c->Get<LayoutElement>();
        // A disabled LayoutElement can't take its node out of the group.
        if (!e || !e->ignored || !e->IsEnabled()) all.push_back(c);
    }
    return all;
}

float GetPadding(Vec4 p, int axis) {
    return axis ? p.y + p.w : p.x + p.z;
}

/// 0: left or top, 1: right or bottom.
float GetSide(eAlign align, int axis) {
    // The enum runs row by row through a 3 x 3 field: eRight is 5, so 5 % 3 = 2 gives 1 across and
    // 5 / 3 = 1 gives 0.5 down.
    const int i = static_cast<int>(align);
    return static_cast<float>(axis ? i / 3 : i % 3) / 2;
}

/// Puts a child so many pixels from the parent's upper edge, or from the one where its lines begin.
void Place(Node* child, int axis, float from, float size) {
    const Vec2 corner(0, 1);
    // Mirrors the distance: in a group 400 wide, a child of 50 at 5 goes to 400 - 5 - 50 = 345.
    if (const Node* group = child->GetParent(); axis == 0 && group->Get<FromRight>())
        from = group->GetSize().x - from - size;
    // Read before the anchors change and written back after, so the other axis keeps the size it
    // had.
    Vec2 all = child->GetSize();
    if (child->GetAnchorMin() != corner || child->GetAnchorMax() != corner) child->SetAnchors(corner, corner);
    all[axis] = size;
    child->SetSize(all);
    Vec2 at = child->GetAnchoredPosition();
    // The position is that of the pivot, and y grows upwards: 6 from the top with size 40 and
    // pivot y 0 gives -6 - 40 = -46.
    at[axis] = axis ? -from - size * (1 - child->GetPivot().y) : from + size * child->GetPivot().x;
    child->SetAnchoredPosition(at);
}

}  // namespace

// --- The pass

struct Layout::State {
    std::vector<Ref<Node>> waiting;
    std::vector<Ref<Node>> order;  ///< of the tree that is being arranged, from its top
    // Set only while a tree is being arranged. Settle returns at once then, and Resized compares
    // against it.
    Node* arranging = nullptr;

    /// The outermost of the groups that stand directly above each other here.
    static Node* GetTop(Node* n) {
        // The climb ends at the first parent without an enabled controller, so groups with a plain
        // node between them are separate trees. Null when neither the node nor its parent has a
        // controller.
        Node* top = HasController(n) ? n : nullptr;
        for (Node* p = n->GetParent(); p && HasController(p); p = p->GetParent()) top = p;
        return top;
    }
    void List(Node* n) {
        // Parents come before their children, which lets Arrange go inwards by reading the list
        // forwards and outwards by reading it backwards.
        order.push_back(n);
        for (Node* c : n->GetChildren())
            if (c->IsSelfActive() && HasController(c)) List(c);
    }
    static void Arrange(const Ref<Node>& n, int axis, bool itself) {
        if (!n) return;
        // The reference is tested again before each component, since an earlier Arrange may have
        // left it null.
        for (auto* c : Parts<ILayoutController>(n.Get()))
            if (n && c->SetsItself() == itself) c->Arrange(axis);
    }
    void Arrange(Node* top) {
        arranging = top;
        order.clear();
        List(top);
        for (int axis : {0, 1}) {
            // Inner nodes fit themselves first, as an outer fitter adds up their sizes. Only then
            // do groups set their children, from the top, so that each divides a size that is
            // already settled for this axis.
            for (size_t i = order.size(); i-- > 0;) Arrange(order[i], axis, true);
            for (size_t i = 0; i < order.size(); ++i) Arrange(order[i], axis, false);
        }
        arranging = nullptr;
    }
};

Layout::Layout() : mState(std::make_unique<State>()) {}
Layout::~Layout() = default;

void Layout::Invalidate(Node* node) {
    // The same node may be queued repeatedly; Settle merges entries that lead to the same top.
    if (node && node->IsActive()) mState->waiting.push_back(node);
}

void Layout::Resized(Node* node) {
    if (!mState->arranging || State::GetTop(node) != mState->arranging) Invalidate(node);
}

void Layout::Settle(Node* node) {
    State& s = *mState;
    if (s.arranging || s.waiting.empty()) return;
    // Taken out as a whole, so that whatever is queued from here on can be told from what this
    // call was asked to do.
    const std::vector<Ref<Node>> waiting = std::exchange(s.waiting, {});
    // The outer trees first: they resize the inner ones, which then need only one pass.
    std::vector<std::pair<int, Ref<Node>>> tops;
    auto add = [&](Node* n) {
        Node* top = n->IsActive() ? State::GetTop(n) : nullptr;
        if (!top) return;
        int depth = 0;
        for (Node* p = top->GetParent(); p; p = p->GetParent()) ++depth;
        for (auto& t : tops)
            if (t.second.Get() == top) return;
        tops.emplace_back(depth, top);
    };
    for (auto& n : waiting) {
        if (!n) continue;
        if (!node || n->IsChildOf(node))
            add(n.Get());
        else
            s.waiting.push_back(n);
    }
    std::vector<Ref<Node>> done;
    while (!tops.empty()) {
        auto next = std::min_element(tops.begin(), tops.end(), [](auto& a, auto& b) { return a.first < b.first; });
        // Copied before the erase, which ends the iterator. The tree may have been switched off by
        // one arranged earlier, hence the test below.
        const Ref<Node> top = next->second;
        tops.erase(next);
        if (!top || !top->IsActive()) continue;
        done.push_back(top);
        // Entries before this index wait for another call; those behind it were queued by the
        // Arrange that follows.
        const size_t from = s.waiting.size();
        s.Arrange(top.Get());
        // What that resized further down still belongs to this pass.
        std::vector<Ref<Node>> later(s.waiting.begin() + static_cast<ptrdiff_t>(from), s.waiting.end());
        s.waiting.resize(from);
        for (auto& n : later) {
            if (!n) continue;
            // A tree already done stays queued for the next Settle, and a new one joins this pass.
            // So no tree is arranged twice here and the loop must end.
            Node* t = State::GetTop(n.Get());
            if (t && std::find(done.begin(), done.end(), Ref<Node>(t)) != done.end())
                s.waiting.push_back(n);
            else
                add(n.Get());
        }
    }
}

// --- Wishes

float GetMinSize(const Node* n, int axis) {
    return std::max(0.f, GetWish(n, axis, &ILayoutElement::GetMinSize));
}
float GetPreferredSize(const Node* n, int axis) {
    // A preferred size is never below the least size, so the span between them, by which a line
    // shrinks its children, can't be negative.
    return std::max(GetMinSize(n, axis), GetPreferredWish(n, axis));
}
float GetFlexibleSize(const Node* n, int axis) {
    return std::max(0.f, GetWish(n, axis, &ILayoutElement::GetFlexibleSize));
}

static void Invalidate(Node* n) {
    if (n) Engine::Get().GetLayout().Invalidate(n);
}

void LayoutElement::Changed() {
    Invalidate(GetNode());
}

// --- Lines

namespace {

struct Share {
    float min, preferred, flexible;
    bool isSet;  ///< by the group; otherwise the child keeps its size
};

Share GetShare(const LineLayout& l, const Node* child, int axis) {
    // Expanding implies control and gives a child at least one part of the spare room: flexible
    // sizes 0 and 3 count as 1 and 3.
    const bool expand = axis ? l.expandHeight : l.expandWidth,
               control = expand || (axis ? l.controlHeight : l.controlWidth);
    if (control && (expand || HasWish(child, axis)))
        return {GetMinSize(child, axis), GetPreferredSize(child, axis),
                std::max(GetFlexibleSize(child, axis), expand ? 1.f : 0.f), true};
    // Least and preferred size are both the present one and nothing is flexible, so this child
    // neither shrinks nor grows.
    const float size = child->GetSize()[axis];
    return {size, size, 0, false};
}

float Sum(const LineLayout& l, int axis, float Share::*what) {
    float all = 0, most = 0;
    const auto children = GetArranged(l.GetNode());
    for (Node* c : children) {
        const float v = GetShare(l, c, axis).*what;
        all += v;
        most = std::max(most, v);
    }
    // The bool compares as 0 or 1 with the axis: along the line sizes add up, across it the
    // largest counts. Flexible parts are no pixels and get neither spacing nor padding.
    if (what == &Share::flexible) return axis == l.vertical ? all : most;
    // Widths 50 and 30 with spacing 10 make 90. The max keeps an empty group from taking 1 from an
    // unsigned 0.
    if (axis == l.vertical) most = all + l.spacing * static_cast<float>(std::max<size_t>(children.size(), 1) - 1);
    return most + GetPadding(l.padding, axis);
}

}  // namespace

void LineLayout::Changed() {
    Invalidate(GetNode());
}
void LineLayout::OnResize() {
    Engine::Get().GetLayout().Resized(GetNode());
}
float LineLayout::GetMinSize(int axis) const {
    return Sum(*this, axis, &Share::min);
}
float LineLayout::GetPreferredSize(int axis) const {
    return Sum(*this, axis, &Share::preferred);
}
float LineLayout::GetFlexibleSize(int axis) const {
    return Sum(*this, axis, &Share::flexible);
}

void LineLayout::Arrange(int axis) {
    auto children = GetArranged(GetNode());
    if (reversed) std::reverse(children.begin(), children.end());
    const float room = GetNode()->GetSize()[axis] - GetPadding(padding, axis), side = GetSide(align, axis);
    const float start = axis ? padding.y : padding.x;
    std::vector<Share> shares;
    for (Node* c : children) shares.push_back(GetShare(*this, c, axis));

    if (axis != vertical) {
        for (size_t i = 0; i < children.size(); ++i) {
            const Share& s = shares[i];
            const float size =
                s.isSet ? std::max(s.min, s.flexible > 0 ? room : std::min(s.preferred, room)) : s.preferred;
            Place(children[i], axis, start + (room - size) * side, size);
        }
        return;
    }

    Share all{};
    for (const Share& s : shares) {
        all.min += s.min;
        all.preferred += s.preferred;
        all.flexible += s.flexible;
    }
    const float rest = room - spacing * static_cast<float>(std::max<size_t>(children.size(), 1) - 1) - all.preferred;
    // Too much: everyone gives way towards its least size alike.
    const float give = rest < 0 && all.preferred > all.min ? std::min(1.f, -rest / (all.preferred - all.min)) : 0;
    const float grow = rest > 0 && all.flexible > 0 ? rest / all.flexible : 0;
    float at = start;
    // Alignment matters only when no child gave way or grew. A negative rest then shifts the
    // overflow to the side opposite the alignment.
    if (!grow && !give) at += rest * side;
    for (size_t i = 0; i < children.size(); ++i) {
        const Share& s = shares[i];
        const float size = s.preferred - (s.preferred - s.min) * give + s.flexible * grow;
        Place(children[i], axis, at, size);
        at += size + spacing;
    }
}

// --- Grids

namespace {

int GetColumns(const GridLayout& g, int count) {
    // Rounds up: 5 children in 2 rows need 3 columns. Each way out yields at least 1, because
    // callers divide by the result.
    if (g.rows > 0) return std::max(1, (count + g.rows - 1) / g.rows);
    if (g.columns > 0) return g.columns;
    // One spacing is added since the last column needs none: (430 + 10) / (100 + 10) = 4. The .01
    // absorbs rounding in the division.
    const float room = g.GetNode()->GetSize().x - GetPadding(g.padding, 0) + g.spacing.x, step = g.cell.x + g.spacing.x;
    return step > 0 ? std::max(1, static_cast<int>((room + .01f) / step)) : 1;
}

float GetGridSize(const GridLayout& g, int axis, int cells) {
    return static_cast<float>(cells) * (g.cell[axis] + g.spacing[axis]) - (cells ? g.spacing[axis] : 0);
}

}  // namespace

void GridLayout::Changed() {
    Invalidate(GetNode());
}
void GridLayout::OnResize() {
    Engine::Get().GetLayout().Resized(GetNode());
}
float GridLayout::GetMinSize(int axis) const {
    // With a free number of columns the width can shrink to a single one; otherwise the grid can't
    // give way.
    return axis || columns > 0 || rows > 0 ? GetPreferredSize(axis) : cell.x + GetPadding(padding, 0);
}
float GridLayout::GetPreferredSize(int axis) const {
    // Even the height depends on the node's present width when columns are free, so it holds only
    // once widths are set.
    const int count = static_cast<int>(GetArranged(GetNode()).size()), across = GetColumns(*this, count);
    const int cells = axis ? (count + across - 1) / across : std::min(across, count);
    return GetGridSize(*this, axis, cells) + GetPadding(padding, axis);
}

void GridLayout::Arrange(int axis) {
    const auto children = GetArranged(GetNode());
    const int count = static_cast<int>(children.size()), across = GetColumns(*this, count);
    // Only columns in use count, so 3 children in a grid of 5 columns are aligned as a block of 3.
    const float size = GetGridSize(*this, axis, axis ? (count + across - 1) / across : std::min(across, count));
    const float room = GetNode()->GetSize()[axis] - GetPadding(padding, axis);
    const float start = (axis ? padding.y : padding.x) + (room - size) * GetSide(align, axis);
    for (int i = 0; i < count; ++i) {
        const int at = axis ? i / across : i % across;
        Place(children[i], axis, start + static_cast<float>(at) * (cell[axis] + spacing[axis]), cell[axis]);
    }
}

// --- Fitting

void ContentFitter::Changed() {
    Invalidate(GetNode());
}

void ContentFitter::Arrange(int axis) {
    // Without any wish the node keeps its size instead of collapsing to 0.
    if (!(axis ? height : width) || !HasWish(GetNode(), axis)) return;
    Vec2 size = GetNode()->GetSize();
    size[axis] = cr::GetPreferredSize(GetNode(), axis);
    GetNode()->SetSize(size);
}

}  // namespace cr
