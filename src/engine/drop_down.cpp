/*
 * Shows one of several texts and lets a press choose another from a list. Opening hangs the list
 * below a catcher node stretched over the canvas and fills it with a clone of the row template for
 * each text; closing undoes both. A set mCatcher is what marks the list as open. Choosing a row
 * closes the list before the value changes.
 */
#include "engine/canvas.h"
#include "engine/widgets.h"

namespace cr {
namespace {

/// Nothing to see; takes every touch beside the open list and closes it.
struct Catcher : Graphic, IPointerDown {
    Ref<DropDown> owner;
    void Build(Mesh&) override {}
    TexturePtr GetTexture() const override { return nullptr; }
    void OnPointerDown(PointerEvent&) override {
        if (owner) owner->Close();
    }
};

}  // namespace

void DropDown::SetOptions(std::vector<std::string> texts) {
    Close();
    mOptions = std::move(texts);
    // With fewer texts the value is clamped, say from 4 to 2 when three remain. SetValue() returns
    // early if the index stays the same, so the label is written once more below.
    SetValue(mValue, false);
    if (mLabel) mLabel->SetText(mOptions.empty() ? "" : mOptions[mValue]);
}

void DropDown::SetValue(int index, bool notify) {
    index = std::clamp(index, 0, std::max(0, static_cast<int>(mOptions.size()) - 1));
    if (index == mValue) return;
    mValue = index;
    if (mLabel) mLabel->SetText(mOptions.empty() ? "" : mOptions[index]);
    if (notify) onChange(index);
}

void DropDown::SetParts(Text* label, Node* list, Node* rowTemplate) {
    // Must come before the fields change, since it sends the old list back to its old parent.
    Close();
    mLabel = label;
    mList = list;
    mRow = rowTemplate;
    if (list) list->SetActive(false);
    if (rowTemplate) rowTemplate->SetActive(false);
    if (label && !mOptions.empty()) label->SetText(mOptions[mValue]);
}

void DropDown::Open() {
    if (mCatcher || !mList || !mRow || !IsActive()) return;
    Canvas* canvas = CanvasOf(GetNode());
    Node* catcher = Node::CreateRect("drop_down_catcher", canvas ? canvas->GetNode() : GetNode());
    catcher->Stretch();
    catcher->SetLayer(GetNode()->GetLayer());
    catcher->Add<Catcher>()->owner = this;
    mCatcher = catcher;
    mHome = mList->GetParent();
    mList->SetParent(catcher);
    for (int i = 0; i < static_cast<int>(mOptions.size()); ++i) {
        Node* row = mRow->Clone(mRow->GetParent());
        mRows.push_back(row);
        row->SetActive(true);
        if (auto* text = row->GetInChildren<Text>(true)) text->SetText(mOptions[i]);
        if (auto* toggle = row->Get<Toggle>()) toggle->SetOn(i == mValue, false);
        row->GetOrAdd<Button>()->onClick.Set([self = Ref<DropDown>(this), i] {
            if (self) self->Choose(i);
        });
    }
    mList->SetActive(true);
}

void DropDown::Choose(int index) {
    Close();
    SetValue(index);
}

void DropDown::Close() {
    // Emptied first, so that a nested call returns at once.
    const Ref<Node> catcher = std::exchange(mCatcher, nullptr);
    if (!catcher) return;
    for (auto& row : std::exchange(mRows, {}))
        if (row) row->Destroy();
    if (mList) {
        // The list hangs below the catcher and has to leave it before the catcher is destroyed.
        mList->SetActive(false);
        if (mHome) mList->SetParent(mHome.Get());
    }
    catcher->Destroy();
}

void DropDown::OnPointerClick(PointerEvent&) {
    if (IsInteractive()) Open();
}

// With a canvas, the open list hangs below that and not below this node, so it would not vanish
// along with it.
void DropDown::OnDisable() {
    Pressable::OnDisable();
    Close();
}

void DropDown::OnCloned(const CloneMap& map) {
    Pressable::OnCloned(map);
    mLabel = map(mLabel);
    mList = map(mList);
    mRow = map(mRow);
    // A copy starts closed, so its Close() leaves the catcher and rows of its source alone.
    mCatcher = mHome = nullptr;
    mRows.clear();
}

}  // namespace cr
