/*
 * Shows a long list in a scroll view with just enough row nodes to cover what is in view, and
 * reuses them as it scrolls. Setup comes first with the template and the callbacks, then SetCount
 * sizes the content; OnLateUpdate frees rows that left the view and fills those that entered it. A
 * row with index -1 is free. fill may call back into the list: mFilling keeps a second pass from
 * starting, and mStale ends the running one.
 */
#include <algorithm>

#include "engine/widgets.h"

namespace cr {

int RecyclingList::GetAxis() const {
    auto* view = GetNode()->Get<ScrollView>();
    return !view || view->vertical;
}

float RecyclingList::GetStep() const {
    // At least 1, since OnLateUpdate divides by it.
    return std::max(1.f, mTemplate->GetSize()[GetAxis()] + spacing);
}

void RecyclingList::Setup(Node* rowTemplate, Fill fill, Key key) {
    for (auto& row : mRows)
        if (row.node) row.node->Destroy();
    mRows.clear();
    mStale = true;
    mCount = 0;
    mTemplate = rowTemplate;
    mFill = std::move(fill);
    mKey = std::move(key);
    auto* view = GetNode()->Get<ScrollView>();
    if (!view || !view->GetContent() || !rowTemplate) return;
    rowTemplate->SetActive(false);
    // Held at its beginning, so that what is in view stays put while the end grows.
    Node* content = view->GetContent();
    const int axis = GetAxis();
    Vec2 min = content->GetAnchorMin(), max = content->GetAnchorMax(), pivot = content->GetPivot(),
         at = content->GetAnchoredPosition();
    // A vertical list is held at 1, its top, a horizontal one at 0, its left.
    min[axis] = max[axis] = pivot[axis] = static_cast<float>(axis);
    at[axis] = 0;
    content->SetAnchors(min, max);
    content->SetPivot(pivot);
    content->SetAnchoredPosition(at);
}

void RecyclingList::SetCount(int count, bool keepPlace) {
    auto* view = GetNode()->Get<ScrollView>();
    // A fill that repeats the present count must change nothing: Refresh would free the rows
    // again, and the pass would never get beyond its first one.
    if (!view || !view->GetContent() || !mTemplate || (mFilling && count == mCount)) return;
    const bool fewer = count < mCount;
    mCount = std::max(count, 0);
    // Rounded up: 10 entries at 3 a line need (10 + 2) / 3 = 4 lines. With step 90 and spacing 10
    // the content is 4 * 90 - 10 = 350 long.
    const int lines = (mCount + std::max(perLine, 1) - 1) / std::max(perLine, 1);
    Vec2 size = view->GetContent()->GetSize();
    size[GetAxis()] = lines ? static_cast<float>(lines) * GetStep() - spacing : 0;
    view->GetContent()->SetSize(size);
    if (!keepPlace)
        view->SetPlace({0, 1});
    else if (fewer)
        view->SetPlace(view->GetPlace());  // the old end may lie beyond the new one
    Refresh();
}

void RecyclingList::Refresh() {
    for (auto& row : mRows) row.index = -1;
    mStale = true;
    OnLateUpdate();
}

void RecyclingList::Place(Node* row, int index) {
    const int axis = GetAxis(), across = std::max(perLine, 1);
    const Vec2 size = mTemplate->GetSize();
    const float side = static_cast<float>(axis);
    Vec2 min = row->GetAnchorMin(), max = row->GetAnchorMax(), at = row->GetAnchoredPosition();
    min[axis] = max[axis] = side;
    const float from = static_cast<float>(index / across) * GetStep();
    // Upward is positive, so a vertical list counts down: entry 2 with step 90, height 80 and a
    // middle pivot lies at -180 - 40 = -220.
    at[axis] = axis ? -from - size.y * (1 - row->GetPivot().y) : from + size.x * row->GetPivot().x;
    if (across > 1) {
        const int other = 1 - axis;
        const float step = size[other] + spacing,
                    middle = static_cast<float>(index % across) - static_cast<float>(across - 1) / 2;
        min[other] = max[other] = .5f;
        // Three across lie -1, 0 and 1 steps from the centre; y is negated so that a horizontal
        // list fills from the top.
        at[other] = (other ? -middle : middle) * step + size[other] * (row->GetPivot()[other] - .5f);
    }
    row->SetAnchors(min, max);
    row->SetSize(size);
    row->SetAnchoredPosition(at);
}

RecyclingList::Row& RecyclingList::TakeRow(int index) {
    const std::string key = mKey ? mKey(index) : "";
    const auto isFree = [](const Row& row) { return row.index < 0 && row.node; };
    auto row = std::ranges::find_if(mRows, [&](auto& row) { return isFree(row) && row.key == key; });
    // A free row that is still active keeps its key for a later entry of this pass; one hidden by
    // an earlier pass may take another key.
    if (row == mRows.end())
        row = std::ranges::find_if(mRows, [&](auto& row) { return isFree(row) && !row.node->IsSelfActive(); });
    if (row == mRows.end())
        row = mRows.insert(mRows.end(), {-1, mTemplate->Clone(GetNode()->Get<ScrollView>()->GetContent()), ""});
    row->index = index;
    row->key = key;
    return *row;
}

void RecyclingList::OnLateUpdate() {
    auto* view = GetNode()->Get<ScrollView>();
    Node* content = view ? view->GetContent() : nullptr;
    if (!content || !mTemplate || !mFill || mFilling) return;
    const int axis = GetAxis(), across = std::max(perLine, 1);
    const Rect r = view->GetViewport()->GetRect();
    // Where the view begins and ends, counted from the content's beginning.
    Node* frame = view->GetViewport();
    const Vec2 a(content->ToLocal(frame->ToWorld(Vec3(r.Min(), 0)))),
        b(content->ToLocal(frame->ToWorld(Vec3(r.Max(), 0))));
    const float from = axis ? -b.y : a.x, to = axis ? -a.y : b.x;
    const int first = std::max(0, static_cast<int>(std::floor((from + spacing) / GetStep()))) * across;
    const int end = std::min(mCount, std::max(0, static_cast<int>(std::ceil(to / GetStep()))) * across);

    std::erase_if(mRows, [](auto& row) { return !row.node; });
    for (auto& row : mRows)
        if (row.index < first || row.index >= end) row.index = -1;
    // fill may destroy this list or replace mFill through Setup, so the pass keeps a handle and
    // its own copy.
    const Ref<RecyclingList> self(this);
    const Fill fill = mFill;
    mStale = false;
    for (int i = first; i < end; ++i) {
        if (GetRow(i)) continue;
        Node* row = TakeRow(i).node.Get();
        Place(row, i);
        row->SetActive(true);
        mFilling = true;
        fill(row, i);
        if (!self) return;
        mFilling = false;
        if (mStale || !mTemplate) return;  // it changed the list: the next frame goes on
    }
    for (size_t i = 0; i < mRows.size(); ++i)
        if (mRows[i].index < 0 && mRows[i].node) mRows[i].node->SetActive(false);
}

Node* RecyclingList::GetRow(int index) const {
    for (auto& row : mRows)
        if (row.index == index && index >= 0) return row.node.Get();
    return nullptr;
}

void RecyclingList::OnCloned(const CloneMap& map) {
    mTemplate = map(mTemplate);
    // A copy stays idle until Setup gives it a fill, which also destroys the rows mapped here.
    mFill = nullptr;
    mCount = 0;
    mKey = nullptr;
    for (auto& row : mRows) row.node = map(row.node);
}

}  // namespace cr
