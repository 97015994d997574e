#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/delegate.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace cr {

/// Whether no opacity group from here upwards forbids it. What responds to touches asks this first.
bool IsInteractive(const Node* node);

/// What can be pressed. Shows its state on its graphic by a tint and a slight shrink.
class Pressable : public Component, public IThumbTarget, public IPointerDown, public IPointerUp, public IPointerExit {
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
    Ref<Graphic> mTarget;  ///< none: the node's own
    bool mInteractive = true, mPressed = false, mShrinks = true;

private:
    void SetPressed(bool on);
    Color mOwnTint, mShownTint;  ///< what others set, and what it became here
    Vec3 mOwnScale{1}, mShownScale{0};
};

class Button : public Pressable, public IPointerClick {
public:
    Event<> onClick;
    void Click();  ///< as if pressed
    void OnPointerClick(PointerEvent& e) override;
};

class Toggle;

/// Of its toggles, at most one is on. The last one can't be switched off unless that is allowed.
class ToggleGroup : public Component {
public:
    ToggleGroup() = default;
    ToggleGroup(const ToggleGroup& o)
        : Component(o), allowNone(o.allowNone) {}  // the copied toggles come by themselves
    bool allowNone = false;
    Toggle* GetOn() const;

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> mToggles;
};

class Toggle : public Pressable, public IPointerClick {
public:
    Event<bool> onChange;
    bool IsOn() const { return mOn; }
    void SetOn(bool on, bool notify = true);
    void SetGroup(ToggleGroup* g);
    void SetMark(Graphic* g);  ///< its node is active while on
    void OnPointerClick(PointerEvent& e) override;
    void OnEnable() override;
    void OnCloned(const CloneMap& map) override;

private:
    bool mOn = false;
    Ref<ToggleGroup> mGroup;
    Ref<Graphic> mMark;
};

class Slider : public Component,
               public IThumbTarget,
               public IPointerDown,
               public IDragBegin,
               public IDrag,
               public IDragEnd {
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
    void Show();
    float GetPartAt(const PointerEvent& e) const;
    float GetPart() const { return mMost > mLeast ? (mValue - mLeast) / (mMost - mLeast) : 0; }
    float mValue = 0, mLeast = 0, mMost = 1, mGrip = 0;
    bool mWhole = false;
    Ref<Node> mFill, mHandle;
};

class ScrollBar;

/// Moves its content with the finger: inertia, elastic ends, wheel. A drag across its direction goes to the scroll
/// view above it.
class ScrollView : public Component, public IDragBegin, public IDrag, public IDragEnd, public IPointerScroll {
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
    void StopMoving();
    bool IsMoving() const { return mSpeed != Vec2(0); }
    void OnDragBegin(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnDragEnd(PointerEvent& e) override;
    void OnPointerScroll(PointerEvent& e) override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnCloned(const CloneMap& map) override;

private:
    bool Scrolls(int axis) const { return axis ? vertical : horizontal; }
    /// Both in the plane of the content's parent.
    Rect GetSeen() const;
    Rect GetContentRect() const;
    /// How far the content must move to lie right again.
    Vec2 GetBack() const;
    void Move(Vec2 by);
    void Tell(bool notify);
    void SoftenEdges();
    void OnBar(int axis, float value);
    void OnHorizontalBar(float v) { OnBar(0, v); }
    void OnVerticalBar(float v) { OnBar(1, v); }
    Ref<Node> mContent, mViewport;
    Ref<ScrollBar> mBars[2];
    Vec2 mSpeed{0}, mStart{0}, mPress{0}, mLast{0}, mTold{-1};
    bool mDragging = false;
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
    void Show();
    float mValue = 1, mPart = 1, mGrip = 0;
    Ref<Node> mHandle;
};

/// Thousands of rows from a few copies of one row. Put it beside a ScrollView.
class RecyclingList : public Component {
public:
    /// Called when a row comes into view: fill it for this index.
    using Fill = std::function<void(Node* row, int index)>;
    /// What stands in a row. It keeps its row when the list changes, and no other one gets that at once: a finger that
    /// is on its way hits what it was meant for, or nothing.
    using Key = std::function<std::string(int index)>;
    /// The template is hidden and copied; all rows have its size. No key: any row shows anything.
    void Setup(Node* rowTemplate, Fill fill, Key key = {});
    float spacing = 0;
    int perLine = 1;  ///< more than 1: a grid
    void SetCount(int count, bool keepPlace = true);
    int GetCount() const { return mCount; }
    void Refresh();                 ///< fills the visible rows again
    Node* GetRow(int index) const;  ///< none when it is not in view
    void OnLateUpdate() override;
    void OnCloned(const CloneMap& map) override;  ///< a copy needs its own Setup

private:
    int GetAxis() const;
    float GetStep() const;  ///< from line to line
    void Place(Node* row, int index);
    struct Row {
        int index;  ///< -1: not in use
        Ref<Node> node;
        std::string key;
    };
    Row& TakeRow(int index);
    Ref<Node> mTemplate;
    Fill mFill;
    Key mKey;
    int mCount = 0;
    std::vector<Row> mRows;
    bool mFilling = false, mStale = false;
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
    void Choose(int index);
    std::vector<std::string> mOptions;
    int mValue = 0;
    Ref<Text> mLabel;
    Ref<Node> mList, mRow, mHome, mCatcher;  ///< while open, the list stands in the catcher, in front of everything
    std::vector<Ref<Node>> mRows;
};

/// One line or several, with composition, selection by keys, clipboard. Enter ends a one-line field. What stands in
/// it is always valid UTF-8 without control characters, and within the limits.
class TextField : public Component, public IThumbTarget, public ITextInput, public IPointerClick {
public:
    /// Names: no space before or beside a space. Numbers and codes: digits of all scripts become 0 to 9.
    enum eContent { eAny, eInteger, eDecimal, ePassword, eName, eCode };
    Event<const std::string&> onChange, onEnd;
    Event<const std::string&> onEnter;  ///< after the end, when it was Enter that ended it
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

/// Registers the engine's own widgets with the templates; the first engine does it. engine_widgets.cpp lists them.
void RegisterEngineWidgets();
/// A curve written in a template: keys = { {time, value}, … }, with straight lines between them unless smooth.
Curve ReadCurve(const class Props& p);

}  // namespace cr
