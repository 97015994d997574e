#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/delegate.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/text.h"

namespace cr {

/// What can be pressed. Shows its state on its graphic by a tint and a slight shrink.
class Pressable : public Component, public IPointerDown, public IPointerUp, public IPointerExit {
public:
    bool IsInteractive() const;  ///< its own switch, and the opacity groups above
    void SetInteractive(bool on);
    void SetTarget(Graphic* g) { mTarget = g; }
    void SetShrinks(bool on) { mShrinks = on; }
    void OnPointerDown(PointerEvent& e) override;
    void OnPointerUp(PointerEvent& e) override;
    void OnPointerExit(PointerEvent& e) override;
    void OnDisable() override;
    void OnCloned(const CloneMap& map) override;

protected:
    virtual void ShowState();
    Ref<Graphic> mTarget;
    bool mInteractive = true, mPressed = false, mShrinks = true;
};

class Button : public Pressable, public IPointerClick {
public:
    Event<> onClick;
    void Click();  ///< as if pressed
    void OnPointerClick(PointerEvent& e) override;
};

class ToggleGroup : public Component {
public:
    bool allowNone = false;
};

class Toggle : public Pressable, public IPointerClick {
public:
    Event<bool> onChange;
    bool IsOn() const { return mOn; }
    void SetOn(bool on, bool notify = true);
    void SetGroup(ToggleGroup* g);
    void SetMark(Graphic* g);  ///< seen while on
    void OnPointerClick(PointerEvent& e) override;
    void OnEnable() override;
    void OnCloned(const CloneMap& map) override;

private:
    bool mOn = false;
    Ref<ToggleGroup> mGroup;
    Ref<Graphic> mMark;
};

class Slider : public Component, public IPointerDown, public IDragBegin, public IDrag, public IDragEnd {
public:
    Event<float> onChange;
    float GetValue() const { return mValue; }
    void SetValue(float v, bool notify = true);
    void SetRange(float least, float most, bool whole = false);
    void SetParts(Node* fill, Node* handle);
    bool vertical = false, interactive = true;
    void OnPointerDown(PointerEvent& e) override;
    void OnDragBegin(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnDragEnd(PointerEvent& e) override;
    void OnCloned(const CloneMap& map) override;
    void OnResize() override;

private:
    float mValue = 0, mLeast = 0, mMost = 1;
    bool mWhole = false;
    Ref<Node> mFill, mHandle;
};

class ScrollBar;

/// Moves its content with the finger: inertia, elastic ends, wheel. A drag across its direction goes to the scroll
/// view above it.
class ScrollView : public Component,
                   public IDragBegin,
                   public IDrag,
                   public IDragEnd,
                   public IPointerDown,
                   public IPointerScroll {
public:
    Event<Vec2> onScroll;
    bool horizontal = false, vertical = true, elastic = true, inertia = true, interactive = true;
    void SetParts(Node* content, Node* viewport = nullptr);
    Node* GetContent() const { return mContent.Get(); }
    Node* GetViewport() const;
    void SetBars(ScrollBar* horizontalBar, ScrollBar* verticalBar);
    /// 1 is the top, and the right; nothing to scroll reads 1.
    Vec2 GetPlace() const;
    void SetPlace(Vec2 p, bool notify = true);
    void ScrollTo(const Node* child, float seconds = 0.3f);
    void StopMoving();
    void OnPointerDown(PointerEvent& e) override;
    void OnDragBegin(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnDragEnd(PointerEvent& e) override;
    void OnPointerScroll(PointerEvent& e) override;
    void OnLateUpdate() override;
    void OnCloned(const CloneMap& map) override;

private:
    Ref<Node> mContent, mViewport;
    Ref<ScrollBar> mBars[2];
    Vec2 mSpeed{0}, mStart{0}, mPress{0};
    bool mDragging = false, mPassed = false;
};

class ScrollBar : public Component, public IDragBegin, public IDrag {
public:
    Event<float> onChange;
    bool vertical = true;
    float GetValue() const { return mValue; }
    void Set(float value, float shownPart, bool notify = false);
    void SetHandle(Node* handle);
    void OnDragBegin(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnCloned(const CloneMap& map) override;

private:
    float mValue = 1, mPart = 1;
    Ref<Node> mHandle;
};

/// Thousands of rows from a few copies of one row. Put it beside a ScrollView.
class RecyclingList : public Component {
public:
    /// Called when a row comes into view: fill it for this index.
    using Fill = std::function<void(Node* row, int index)>;
    void Setup(Node* rowTemplate, Fill fill);  ///< the template is hidden and copied
    float spacing = 0;
    int perLine = 1;  ///< more than 1: a grid
    void SetCount(int count, bool keepPlace = true);
    int GetCount() const { return mCount; }
    void Refresh();  ///< fills the visible rows again
    void ShowIndex(int index);
    Node* GetRow(int index) const;  ///< none when it is not in view
    void OnLateUpdate() override;

private:
    Ref<Node> mTemplate;
    Fill mFill;
    int mCount = 0, mFirst = 0;
    std::vector<std::pair<int, Ref<Node>>> mRows;
    bool mStale = false;
};

class DropDown : public Pressable, public IPointerClick {
public:
    Event<int> onChange;
    void SetOptions(std::vector<std::string> texts);
    int GetValue() const { return mValue; }
    void SetValue(int index, bool notify = true);
    void SetParts(Text* label, Node* list, Node* rowTemplate);
    void Open();
    void Close();
    void OnPointerClick(PointerEvent& e) override;
    void OnDisable() override;
    void OnCloned(const CloneMap& map) override;

private:
    std::vector<std::string> mOptions;
    int mValue = 0;
    Ref<Text> mLabel;
    Ref<Node> mList, mRow, mCatcher;
};

/// One line or several, with composition, selection by keys, clipboard. Enter ends a one-line field. What stands in
/// it is always valid UTF-8 without control characters, and within the limits.
class TextField : public Component, public ITextInput, public IPointerClick {
public:
    enum eContent { eAny, eInteger, eDecimal, ePassword, eName };  ///< names: no space before or beside a space
    Event<const std::string&> onChange, onEnd;
    const std::string& GetText() const { return mText; }
    void SetText(std::string_view t, bool notify = true);
    void SetParts(Text* text, Text* hint);
    int mostCharacters = 0;  ///< letters as a reader counts them; 0: no limit
    eContent content = eAny;
    bool multiline = false, interactive = true;
    void Focus();
    bool IsFocused() const;
    void OnTextInput(const std::string& utf8) override;
    void OnComposition(const std::string& utf8, int cursor) override;
    void OnTextKey(int key, bool shift, bool control) override;
    void OnFocusLost() override;
    void OnPointerClick(PointerEvent& e) override;
    void OnUpdate() override;
    void OnResize() override { Show(); }
    void OnDisable() override;
    void OnCloned(const CloneMap& map) override;

private:
    /// Replaces the selection by what of this is allowed. False when nothing changed.
    bool Insert(std::string_view t);
    std::string GetSelection() const;
    int ToShown(int byte) const;
    int FromShown(int byte) const;
    void Show();
    void ShowMarks();
    bool IsCaretTime() const;

    std::string mText, mComposition;
    int mCursor = 0, mAnchor = 0;  ///< the selection lies between them
    int mCompositionCursor = 0;    ///< in characters
    float mScroll = 0;             ///< how far a long line is moved to show the caret
    double mBlinkStart = 0;
    bool mCaretSeen = false;
    Ref<Text> mShown, mHint;
    Ref<Node> mMarks;  ///< caret, selection, line below the composition
};

/// Registers the readers of every widget here with the templates.
void RegisterEngineWidgets();

}  // namespace cr
