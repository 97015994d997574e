/*
 * Keeps an editable text: the string itself is mText, the selection lies between the byte offsets
 * mAnchor and mCursor, and letters still being composed wait in mComposition. Changes to mText go
 * through Insert, which filters what comes in and puts it in place of the selection; deleting is
 * inserting nothing. The input handlers then call Show, which writes the visible string to the
 * label, scrolls it and renews caret and marks, and onChange is told last. The visible string has
 * other offsets for passwords, so ToShown and FromShown translate between the two.
 */
#include <glib.h>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/platform.h"
#include "engine/rich_text.h"
#include "engine/widgets.h"

namespace cr {
namespace {

// Three bytes in UTF-8. ToShown and FromShown count on each hidden letter taking exactly this
// many.
constexpr std::string_view kDot = "\u2022";
constexpr double kBlink = 0.5;
constexpr float kCaretWidth = 2;

/// Plain rectangles over the field's text.
class FieldMarks : public Graphic {
public:
    struct Mark {
        Rect place;
        Color color;
        friend bool operator==(const Mark&, const Mark&) = default;
    };
    void Set(std::vector<Mark> marks) {
        // Equal marks leave the mesh alone, so a refresh that changes nothing costs no redraw.
        if (marks == mMarks) return;
        mMarks = std::move(marks);
        SetDirty();
    }
    void Build(Mesh& mesh) override {
        for (auto& m : mMarks) mesh.AddQuad(m.place, {0, 0, 1, 1}, m.color);
    }
    TexturePtr GetTexture() const override { return nullptr; }

private:
    std::vector<Mark> mMarks;
};

// The nearest cut below the byte, or 0. With cuts 0, 1, 13, 14 it goes from 13 to 1, and from 5,
// inside a letter, to 1 as well.
int CutBefore(const std::vector<int>& cuts, int byte) {
    auto i = std::lower_bound(cuts.begin(), cuts.end(), byte);
    return i == cuts.begin() ? 0 : *--i;
}

// The nearest cut above the byte; at the end it stays there. With cuts 0, 1, 13, 14 it goes from 1
// to 13.
int CutAfter(const std::vector<int>& cuts, int byte) {
    auto i = std::upper_bound(cuts.begin(), cuts.end(), byte);
    return i == cuts.end() ? cuts.back() : *i;
}

/// Vowel signs and viramas are taken back one by one, as they were typed.
bool IsTypedByPart(gunichar c) {
    return c >= 0x900 && c < 0xE00;
}

}  // namespace

void TextField::SetParts(Text* text, Text* hint) {
    mShown = text;
    mHint = hint;
    Show();
}

// Selects the whole old text and inserts over it, so a text set by code passes the same filter and
// limit as a typed one.
void TextField::SetText(std::string_view t, bool notify) {
    std::string before = mText;
    mComposition.clear();
    mAnchor = 0;
    mCursor = static_cast<int>(mText.size());
    Insert(t);
    Show();
    // Handlers get a copy: one that calls SetText would otherwise change the argument it is still
    // reading.
    if (notify && mText != before) onChange(std::string(mText));
}

// Replaces the selection by what the content type allows of t, and leaves the cursor behind it.
// The selection goes even if nothing of t is allowed. Returns whether the text differs from
// before, so typing "a" over a selected "a" is no change.
bool TextField::Insert(std::string_view t) {
    const int from = std::min(mCursor, mAnchor), to = std::max(mCursor, mAnchor);
    std::string before = mText.substr(0, from), after = mText.substr(to);
    const std::string clean = RichText::Read(t, false).text;
    std::string add;
    for (const char* p = clean.c_str(); *p; p = g_utf8_next_char(p)) {
        gunichar c = g_utf8_get_char(p);
        const bool first = before.empty() && add.empty();
        if (c == '\t' || (c == '\n' && !multiline)) c = ' ';
        if (g_unichar_iscntrl(c) && c != '\n') continue;
        // Hindi, Bengali and other keyboards have digits of their own.
        if (content == eInteger || content == eDecimal || content == eCode)
            if (const int digit = g_unichar_digit_value(c); digit >= 0) c = static_cast<gunichar>('0' + digit);
        bool allowed = true;
        switch (content) {
            case eDecimal:
            case eInteger: {
                auto has = [&](char x) { return (add + after).find(x) != add.npos; };
                // A digit may not go in front of a minus that is already there. Typed into an
                // empty integer field, "-1-2.3a" leaves "-123": the second minus is not first, and
                // neither the point nor the letter is allowed.
                allowed = (c >= '0' && c <= '9' && after.find('-') == after.npos) || (c == '-' && first && !has('-')) ||
                          (content == eDecimal && c == '.' && before.find('.') == before.npos && !has('.'));
                break;
            }
            case eName: {
                // An empty beginning counts as a space, so a name can neither start with one nor
                // get two in a row.
                char last = !add.empty() ? add.back() : !before.empty() ? before.back() : ' ';
                allowed = c != ' ' || (last != ' ' && !after.starts_with(' '));
                break;
            }
            default:
                break;
        }
        char letter[6];
        if (allowed) add.append(letter, static_cast<size_t>(g_unichar_to_utf8(c, letter)));
    }
    if (mostCharacters > 0) {
        // So many letters have one cut more. With a limit of 3, "abcd" has cuts 0 to 4, the first
        // four are kept, and the new part ends at byte 3.
        std::vector<int> cuts = Text::GetCuts(add);
        cuts.resize(std::min(cuts.size(), mostCharacters + size_t(1)));
        add.resize(cuts.back());
        // Counted again as a whole, because letters can join with their neighbours. Only the new
        // part gives way, letter by letter from its end; the text around it stays even if it is
        // too long by itself.
        while (!add.empty() && Text::GetCuts(before + add + after).size() > mostCharacters + size_t(1)) {
            cuts.pop_back();
            add.resize(cuts.back());
        }
    }
    std::string text = before + add + after;
    mCursor = mAnchor = static_cast<int>(before.size() + add.size());
    return std::exchange(mText, text) != text;
}

std::string TextField::GetSelection() const {
    int from = std::min(mCursor, mAnchor);
    return mText.substr(from, std::max(mCursor, mAnchor) - from);
}

void TextField::Focus() {
    if (!interactive || IsFocused() || !IsActive()) return;
    mCursor = mAnchor = static_cast<int>(mText.size());
    // Focus comes before Show, which makes the caret only for a focused field.
    Engine::Get().GetInput().SetFocus(this);
    Show();
}

bool TextField::IsFocused() const {
    return Engine::Get().GetInput().GetFocus() == this;
}

void TextField::OnTextInput(const std::string& utf8) {
    mComposition.clear();
    bool changed = Insert(utf8);
    Show();
    if (changed) onChange(std::string(mText));
}

void TextField::OnComposition(const std::string& utf8, int cursor) {
    // A selection is removed as soon as composing starts. The composed letters are not part of
    // mText until they arrive through OnTextInput.
    bool changed = !utf8.empty() && mCursor != mAnchor && Insert("");
    mComposition = RichText::Read(utf8, false).text;
    mCompositionCursor = cursor;
    Show();
    if (changed) onChange(std::string(mText));
}

void TextField::OnTextKey(int key, bool shift, bool control) {
    if (!mComposition.empty()) return;  // these keys are the input method's
    const std::vector<int> cuts = Text::GetCuts(mText);
    bool changed = false;
    int to = mCursor;
    // Without a selection, one is made from the cursor to the given byte and then deleted; with
    // one, the byte is ignored. At either end of the text the range is empty and nothing changes.
    auto remove = [&](int until) {
        if (mCursor == mAnchor) mAnchor = until;
        changed = mCursor != mAnchor && Insert("");
        to = mCursor;
    };
    switch (key) {
        case eKeyEnter:
            if (!multiline) {
                Engine::Get().GetInput().SetFocus(nullptr);
                onEnter(std::string(mText));
                return;
            }
            changed = Insert("\n");
            to = mCursor;
            break;
        case eKeyBackspace: {
            const char* text = mText.c_str();
            const char* last = mCursor ? g_utf8_prev_char(text + mCursor) : text;
            remove(IsTypedByPart(g_utf8_get_char(last)) ? int(last - text) : CutBefore(cuts, mCursor));
            break;
        }
        case eKeyDelete:
            remove(CutAfter(cuts, mCursor));
            break;
        case eKeyLeft:
        case eKeyRight: {
            // The arrows go by what is seen: left is onwards in a right-to-left text.
            bool rightToLeft = mShown && mShown->IsRightToLeft(ToShown(mCursor));
            // Right in a right-to-left text gives true != true, so the cursor goes back towards
            // byte 0.
            bool onwards = (key == eKeyRight) != rightToLeft;
            if (mCursor != mAnchor && !shift)
                to = onwards ? std::max(mCursor, mAnchor) : std::min(mCursor, mAnchor);
            else
                to = onwards ? CutAfter(cuts, mCursor) : CutBefore(cuts, mCursor);
            break;
        }
        case eKeyHome:
            to = 0;
            break;
        case eKeyEnd:
            to = static_cast<int>(mText.size());
            break;
        case eKeyA:
            // Leaves early, because the common ending below would drop the selection just made.
            if (!control) return;
            mAnchor = 0;
            mCursor = static_cast<int>(mText.size());
            Show();
            return;
        case eKeyC:
        case eKeyX:
            if (!control || mCursor == mAnchor || content == ePassword) return;
            Platform::Get().device->SetClipboard(GetSelection());
            if (key == eKeyC) return;
            remove(mAnchor);
            break;
        case eKeyV:
            if (!control) return;
            changed = Insert(Platform::Get().device->GetClipboard());
            to = mCursor;
            break;
        default:
            return;
    }
    mCursor = to;
    // With shift the anchor stays and the selection grows or shrinks; after an edit there is
    // nothing left to select.
    if (!shift || changed) mAnchor = mCursor;
    Show();
    if (changed) onChange(std::string(mText));
}

void TextField::OnFocusLost() {
    mComposition.clear();
    mAnchor = mCursor;
    if (mMarks) mMarks->Destroy();
    if (!GetNode()->IsInScene()) return;  // a closing view ends silently
    Show();
    onEnd(std::string(mText));
}

void TextField::OnPointerClick(PointerEvent& e) {
    if (!interactive) return;
    Focus();
    Vec2 local;
    // Focus may have been refused, and it puts the cursor at the end; that place stays if the
    // click cannot be mapped to the text.
    if (!IsFocused() || !mShown || !ScreenToLocal(mShown->GetNode(), e.position, local)) return;
    mCursor = mAnchor = FromShown(mShown->GetByteAt(local));
    Show();
}

bool TextField::IsCaretTime() const {
    // Lit for the first half of each second: 1.2 seconds after the start leaves 0.2, lit; 1.7
    // leaves 0.7, dark.
    return std::fmod(Engine::Get().GetRealTime() - mBlinkStart, 2 * kBlink) < kBlink;
}

void TextField::OnUpdate() {
    if (mMarks && mCaretSeen != IsCaretTime()) ShowMarks();
}

void TextField::OnDisable() {
    if (IsFocused()) Engine::Get().GetInput().SetFocus(nullptr);
}

void TextField::OnCloned(const CloneMap& map) {
    mShown = map(mShown);
    mHint = map(mHint);
    // Marks cloned along with a focused field belong to nobody, so they go. If the map gives back
    // the source's own node, it must stay, as the source still uses it.
    if (Ref<Node> marks = map(mMarks); marks && !(marks == mMarks)) marks->Destroy();
    mMarks = nullptr;
}

int TextField::ToShown(int byte) const {
    if (content == ePassword) {
        auto cuts = Text::GetCuts(mText);
        // The number of letters before the byte, times three: behind "éa", byte 3, stand two
        // letters, which gives 6.
        byte = static_cast<int>((std::lower_bound(cuts.begin(), cuts.end(), byte) - cuts.begin()) * kDot.size());
    }
    return byte;
}

int TextField::FromShown(int byte) const {
    // The shown text can be longer than mText while letters are being composed, hence the limit.
    if (content != ePassword) return std::min(byte, static_cast<int>(mText.size()));
    auto cuts = Text::GetCuts(mText);
    return cuts[std::min(byte / kDot.size(), cuts.size() - 1)];
}

void TextField::Show() {
    if (!mShown) return;
    std::string shown;
    if (content == ePassword)
        for (int i = ToShown(static_cast<int>(mText.size())); i > 0; i -= static_cast<int>(kDot.size())) shown += kDot;
    else
        shown = mText;
    shown.insert(ToShown(mCursor), mComposition);
    // Typed tags must appear as typed, so markup is off whatever the label was set to.
    mShown->SetMarkup(false);
    mShown->SetOverflow(multiline ? eOverflow::eWrap : eOverflow::eOverflow);
    mShown->SetText(shown);
    if (mHint) mHint->GetNode()->SetActive(shown.empty());

    // A line too long for its place moves so that the caret is seen; at rest it shows its beginning.
    Node* node = mShown->GetNode();
    const Rect room = node->GetRect();
    float scroll = 0;
    if (!multiline && mShown->GetPreferred().x > room.w) {
        GetNode()->GetOrAdd<Mask>();
        if (IsFocused()) {
            auto place = [&](int byte) { return mShown->GetCaret(byte).x; };
            float ends[] = {place(0), place(static_cast<int>(shown.size()))};
            float left = std::min(ends[0], ends[1]), right = std::max(ends[0], ends[1]);
            float caret = place(ToShown(mCursor) + static_cast<int>(mComposition.size()));
            // The caret is seen at its place plus the scroll. The old scroll is kept as long as
            // that lies inside the room; otherwise it moves just far enough, leaving the caret's
            // own width at the right.
            scroll = std::clamp(mScroll, room.x - caret, room.x + room.w - kCaretWidth - caret);
            // Neither end of the line is drawn further in than the room's edge, so no gap opens
            // after letters are deleted.
            scroll = std::clamp(scroll, room.x + room.w - kCaretWidth - right, room.x - left);
        }
    }
    // Only the difference is added, so the position the node was given otherwise is preserved.
    node->SetAnchoredPosition(node->GetAnchoredPosition() + Vec2(scroll - mScroll, 0));
    mScroll = scroll;

    if (!IsFocused()) return;
    if (!mMarks) {
        mMarks = Node::CreateRect("marks", node);
        mMarks->Stretch();
        mMarks->SetPivot(node->GetPivot());  // one local space with the text
        mMarks->Add<FieldMarks>()->SetTakesTouches(false);
    }
    // The blinking starts anew, so the caret is lit right after each key or click.
    mBlinkStart = Engine::Get().GetRealTime();
    ShowMarks();
}

void TextField::ShowMarks() {
    if (!mShown || !mMarks) return;
    std::vector<FieldMarks::Mark> marks;
    auto between = [&](int a, int b, Color color, bool below) {
        if (a == b) return;
        // Letter by letter: what is together in the text may stand apart where two directions meet.
        Rect last = mShown->GetCaret(a);
        for (int cut : Text::GetCuts(mShown->GetText())) {
            if (cut <= a || cut > b) continue;
            Rect next = mShown->GetCaret(cut);
            // Where the line changes, no rectangle is drawn, as it would reach from one line's end
            // to the next one's start.
            if (next.y == last.y)
                marks.push_back(
                    {{std::min(last.x, next.x), last.y, std::abs(next.x - last.x), below ? kCaretWidth : last.h},
                     color});
            last = next;
        }
    };
    const Color ink = mShown->GetColor();
    // No anchor lies beyond the composed letters, since composing removes the selection first. So
    // the anchor needs no shift by their length.
    const int cursor = ToShown(mCursor), composed = static_cast<int>(mComposition.size());
    between(std::min(cursor, ToShown(mAnchor)), std::max(cursor, ToShown(mAnchor)), ink.WithAlpha(0.3f), false);
    between(cursor, cursor + composed, ink, true);
    mCaretSeen = IsCaretTime();
    if (mCaretSeen) {
        const char* text = mComposition.c_str();
        // The input method counts in characters, the caret in bytes: 1 in "你" becomes 3. A count
        // outside the composed text is brought to its nearest end.
        int characters = std::clamp(mCompositionCursor, 0, static_cast<int>(g_utf8_strlen(text, -1)));
        // An empty field begins where its hint does.
        const Text* words = mHint && mShown->GetText().empty() ? mHint.Get() : mShown.Get();
        Rect caret = words->GetCaret(cursor + static_cast<int>(g_utf8_offset_to_pointer(text, characters) - text));
        caret.w = kCaretWidth;
        marks.push_back({caret, ink});
    }
    mMarks->GetOrAdd<FieldMarks>()->Set(std::move(marks));
}

}  // namespace cr
