/*
 * Shapes text with Pango, fits it into its node's rectangle and turns it into quads on a page of
 * glyphs. A Block is one shaped text: State makes it on first demand and keeps it until Changed
 * drops it, along with the sizes found from it. Fit must run before ForEachLine, since it makes
 * the block and sets its width. Build, the caret, the search for a touched byte and the inline
 * pictures go that way, so they agree on where a letter stands. Offsets in the source and in the
 * layout can differ, and the block's RichText translates between them.
 */
#include "engine/text.h"

#include <pango/pangoft2.h>

#include "engine/alike_texts.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/from_right.h"
#include "engine/glyphs.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/rich_text.h"

namespace cr {
namespace {

// One family a script, so that fontconfig has nothing to search for.
#define CR_SCRIPTS                                                                                            \
    "Noto Sans,Noto Sans Devanagari,Noto Sans Bengali,Noto Sans Gujarati,Noto Naskh Arabic,Noto Sans CJK SC," \
    "Noto Sans Symbols,Noto Sans Symbols2"
// The first family gives the look; the others step in for letters that it lacks.
constexpr const char* kUi = "Lato," CR_SCRIPTS;
constexpr const char* kTitle = "Averia Serif GWF," CR_SCRIPTS;
#undef CR_SCRIPTS

/// Every font has its own idea of a line's height, from 1 to 2 times its size. Ours keeps a view's layout the same in
/// every language. Naskh letters are small in their em, and reach further above and below.
constexpr float kLine = 1.25f, kArabicLine = 1.45f, kArabicScale = 1.2f;
/// A large text is drawn from glyphs of this size (screen pixels), not to fill the page.
constexpr float kLargestGlyph = 256;
// A quad has four vertices, so 16000 of them make 64000, below the 65536 that such an index can
// tell apart.
constexpr size_t kMostQuads = 16000;  ///< of a mesh, whose indices have 16 bits
// A text that would have to be smaller still stands out of its rectangle instead.
constexpr float kLeastShrink = 0.3f;
constexpr int kLongWord = 256;         ///< bytes
constexpr int kMostEvenLines = 4;      ///< more are a page to read, whose last line may be short
constexpr size_t kLongestLetter = 64;  ///< a family of faces has 30 bytes

constexpr float ToPixels(int pango) {
    return static_cast<float>(pango) / PANGO_SCALE;
}

struct Unref {
    void operator()(void* object) const { g_object_unref(object); }
};
using LayoutPtr = std::unique_ptr<PangoLayout, Unref>;

// The context and its font map stay for the whole process, and the blocks share them.
PangoContext* GetContext() {
    // Reading the fonts takes some 20 ms: once a process.
    static PangoContext* context = [] {
        PangoFontMap* map = pango_ft2_font_map_new();
        pango_ft2_font_map_set_resolution(PANGO_FT2_FONT_MAP(map), 72, 72);
        PangoContext* c = pango_font_map_create_context(map);
        // Advances keep their fractions: the layout is in local units and is multiplied later by
        // the shrink factor and the screen scale, which would magnify a rounding.
        pango_context_set_round_glyph_positions(c, false);
        // Only Arabic letters are shared with languages that write them otherwise; other scripts keep their own.
        pango_context_set_language(c, pango_language_from_string("ur"));
        return c;
    }();
    return context;
}

// Covers the Arabic blocks and the presentation forms, and stops short of U+FEFF, which is the
// byte order mark and no letter.
bool IsArabic(gunichar c) {
    return (c >= 0x600 && c < 0x780) || (c >= 0xFB50 && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF);
}

/// A shaped text.
struct Block {
    LayoutPtr layout;
    RichText rich;
    // SetAttributes fills this, and a shape attribute carries an index into it, so entries must
    // keep their order. A picture that was not found has a null entry.
    std::vector<SpritePtr> pictures;

    Block(std::string_view source, const TextStyle& style, bool markup) : rich(RichText::Read(source, markup)) {
        layout.reset(pango_layout_new(GetContext()));
        PangoFontDescription* font = pango_font_description_new();
        const bool title = style.font == "title";
        pango_font_description_set_family_static(font, title ? kTitle : kUi);
        pango_font_description_set_absolute_size(font, std::clamp(style.size, 1.f, 1000.f) * PANGO_SCALE);
        if (style.bold || title) pango_font_description_set_weight(font, PANGO_WEIGHT_BOLD);
        if (style.italic) pango_font_description_set_style(font, PANGO_STYLE_ITALIC);
        pango_layout_set_font_description(layout.get(), font);
        pango_font_description_free(font);
        pango_layout_set_spacing(layout.get(), static_cast<int>(style.spacing * PANGO_SCALE));
        pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
        // The attributes are made from byte offsets in rich.text, so this has to happen before
        // that string is given up below.
        SetAttributes(style);
        pango_layout_set_text(layout.get(), rich.text.data(), static_cast<int>(rich.text.size()));
        std::string().swap(rich.text);  // the layout has its own
    }

    /// 0: as wide as it gets.
    void SetWidth(float width, PangoEllipsizeMode cut = PANGO_ELLIPSIZE_NONE) {
        // A rectangle made to fit the text must not wrap it for a rounding error.
        pango_layout_set_width(layout.get(), width > 0 ? static_cast<int>((width + 0.05f) * PANGO_SCALE) : -1);
        pango_layout_set_ellipsize(layout.get(), cut);
    }

    Vec2 GetSize() const {
        int w = 0, h = 0;
        pango_layout_get_size(layout.get(), &w, &h);
        return {ToPixels(w), ToPixels(h)};
    }

    int CountLines() const { return pango_layout_get_line_count(layout.get()); }

    /// The narrowest width that needs no more lines than this one: they become alike, and none is left with one word.
    float GetEvenWidth(float width) {
        SetWidth(width);
        const int lines = CountLines();
        // One line has nothing to even out, and a width of 0 sets no limit to search below.
        if (width <= 0 || lines < 2 || lines > kMostEvenLines) return width;
        pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD);  // no word is cut for it
        // Halves the gap between a width that is too narrow and one that is enough, until 4 pixels
        // are left. From 300 it tries 150, then 75 if that kept the number of lines, or 225 if
        // not. The size is checked as well because a long word, which may not be cut here, stands
        // out of a narrow layout without adding a line.
        float tooNarrow = 0, enough = width;
        while (enough - tooNarrow > 4) {
            const float middle = (tooNarrow + enough) / 2;
            SetWidth(middle);
            (CountLines() == lines && GetSize().x <= middle + 1 ? enough : tooNarrow) = middle;
        }
        // The layout still has the width that was tried last, so the caller has to set the
        // returned one, as Fit does.
        pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
        return enough;
    }

private:
    void SetAttributes(const TextStyle& style) {
        PangoAttrList* list = pango_attr_list_new();
        // Start and end are bytes of rich.text, and the list owns the attribute from here on.
        auto add = [&](PangoAttribute* a, int start, int end) {
            a->start_index = start;
            a->end_index = end;
            pango_attr_list_insert(list, a);
        };
        auto line = [](float height) { return pango_attr_line_height_new_absolute(int(height * PANGO_SCALE)); };
        // An attribute whose range is left alone covers the whole text; the spans below add theirs
        // for a part of it.
        pango_attr_list_insert(list, line(style.size * kLine));
        // Tabular figures are equally wide, so a number that counts up does not shift its
        // neighbours.
        if (style.font == "digits") pango_attr_list_insert(list, pango_attr_font_features_new("tnum=1"));
        for (auto& s : rich.spans) {
            if (s.color) {
                auto part = [](float f) { return static_cast<guint16>(std::lround(f * 65535)); };
                add(pango_attr_foreground_new(part(s.color->r), part(s.color->g), part(s.color->b)), s.start, s.end);
                // Pango takes an alpha from 1 upwards, so a clear color becomes 1 of 65535, which
                // nobody can see.
                add(pango_attr_foreground_alpha_new(std::max<guint16>(part(s.color->a), 1)), s.start, s.end);
            }
            if (s.size > 0) {
                add(pango_attr_size_new_absolute(static_cast<int>(s.size * PANGO_SCALE)), s.start, s.end);
                add(line(s.size * kLine), s.start, s.end);
            }
            if (s.bold) add(pango_attr_weight_new(PANGO_WEIGHT_BOLD), s.start, s.end);
            if (s.italic) add(pango_attr_style_new(PANGO_STYLE_ITALIC), s.start, s.end);
        }
        for (auto& p : rich.pictures) {
            // Without an engine, or without the sprite, the text is still laid out, with the width
            // that the markup gave.
            SpritePtr sprite = Engine::Exists() ? Engine::Get().GetAssets().GetSprite(p.path) : nullptr;
            float height = p.size > 0 ? p.size : style.size;
            float width = p.width;
            // The sprite's proportions fill in a missing width: one of 64 by 32 at a height of 20
            // becomes 40 wide.
            if (width <= 0 && sprite && sprite->size.y > 0) width = height * sprite->size.x / sprite->size.y;
            // Centred on the capital letters beside it.
            int top = static_cast<int>(-(height / 2 + style.size * 0.36f) * PANGO_SCALE);
            // Pango's y runs down from the base line. With a picture and a text both of size 20,
            // top is -17.2, so the box reaches from 17.2 above the line to 2.8 below it, and its
            // middle is 7.2 above.
            PangoRectangle box{0, top, static_cast<int>(width * PANGO_SCALE), static_cast<int>(height * PANGO_SCALE)};
            // The three bytes at p.at get this box in place of a glyph. The index is the size
            // before the push below, so it is the one that the sprite is about to have.
            add(pango_attr_shape_new_with_data(&box, &box, GINT_TO_POINTER(pictures.size()), nullptr, nullptr), p.at,
                p.at + 3);
            pictures.push_back(std::move(sprite));
        }
        const char* text = rich.text.data();
        const char* end = text + rich.text.size();
        // Collects stretches of Arabic letters, which a space or a Latin letter ends. The loop has
        // one more turn at the end of the text, so that a stretch reaching that far is closed too,
        // and leaves before it would step beyond.
        for (const char *p = text, *from = nullptr; p <= end; p = g_utf8_next_char(p)) {
            bool arabic = p < end && IsArabic(g_utf8_get_char(p));
            if (arabic && !from) from = p;
            if (!arabic && from) {
                add(pango_attr_scale_new(kArabicScale), int(from - text), int(p - text));
                add(line(style.size * kArabicLine), int(from - text), int(p - text));
                from = nullptr;
            }
            if (p == end) break;
        }
        // Each line that a word goes on over has its whole rest shaped again, for seconds when there are thousands of
        // letters. What has an attribute of its own is shaped apart.
        if (rich.text.size() > kLongWord) {
            // A piece starts after a blank or at the last cut made here. Font fallback is on
            // anyway, so the attribute changes nothing but where Pango divides the text; giving it
            // to every other piece is enough for a border between neighbours. A Latin word of 800
            // letters gets it for bytes 0 to 256 and 512 to 768, and goes without in between and
            // after. Using the cuts of GetCuts keeps a letter and its marks in one piece.
            int start = 0;
            bool apart = false;
            for (int cut : Text::GetCuts(rich.text)) {
                if (cut && std::strchr(" \n", text[cut - 1])) start = cut;
                if (cut - start < kLongWord) continue;
                if (apart = !apart; apart) add(pango_attr_fallback_new(true), start, cut);
                start = cut;
            }
        }
        pango_layout_set_attributes(layout.get(), list);
        pango_attr_list_unref(list);
    }
};

struct Line {
    // Belongs to the layout, and must not be kept beyond a change of its width or text.
    PangoLayoutLine* line;
    Vec2 pen;           ///< left end of the base line, in local space
    float top, bottom;  ///< in local space
};

/// What a run looks like beyond its font.
struct RunLook {
    std::optional<Color> color;
    const PangoAttrShape* picture = nullptr;
};

// Reads back from a run what SetAttributes put on its bytes. Color and alpha come as two
// attributes in either order, so each branch keeps what the other has set. A run without them has
// no color, and Build takes the text's own.
RunLook GetLook(const PangoItem* item) {
    RunLook r;
    for (GSList* l = item->analysis.extra_attrs; l; l = l->next) {
        auto* a = static_cast<PangoAttribute*>(l->data);
        if (a->klass->type == PANGO_ATTR_FOREGROUND) {
            PangoColor c = reinterpret_cast<PangoAttrColor*>(a)->color;
            float alpha = r.color ? r.color->a : 1;
            r.color = Color{c.red / 65535.f, c.green / 65535.f, c.blue / 65535.f, alpha};
        } else if (a->klass->type == PANGO_ATTR_FOREGROUND_ALPHA) {
            if (!r.color) r.color = Color();
            r.color->a = static_cast<float>(reinterpret_cast<PangoAttrInt*>(a)->value) / 65535.f;
        } else if (a->klass->type == PANGO_ATTR_SHAPE) {
            r.picture = reinterpret_cast<PangoAttrShape*>(a);
        }
    }
    return r;
}

/// fn(run, pen) from left to right; the pen in pixels from the line's left end, y up.
template <class F>
void ForEachRun(const PangoLayoutLine* line, F fn) {
    int x = 0;
    for (GSList* l = line->runs; l; l = l->next) {
        auto* run = static_cast<PangoLayoutRun*>(l->data);
        fn(run, Vec2(ToPixels(x + run->start_x_offset), ToPixels(run->y_offset)));
        // Both offsets take up room in the line, so the runs after this one have to move by them
        // as well as by the glyphs' widths.
        x += run->start_x_offset + run->end_x_offset;
        for (int i = 0; i < run->glyphs->num_glyphs; ++i) x += run->glyphs->glyphs[i].geometry.width;
    }
}

}  // namespace

// Holds the settings, and below them what is worked out from these, the text and the rectangle
// when it is asked for.
struct Text::State {
    eTextAlign horizontal = eTextAlign::eCenter, vertical = eTextAlign::eCenter;
    eOverflow overflow = eOverflow::eWrap;
    bool markup = false, complained = false;
    Color outline = Color::Clear(), shadow = Color::Clear();
    float outlineWidth = 0;
    Vec2 shadowOffset{0};

    std::unique_ptr<Block> block;  ///< none until something asks
    std::optional<Vec2> natural;   ///< its size without a limit
    Vec2 even{0};                  ///< a width to fill, and the one at which its lines are alike
    TexturePtr page;
    std::vector<Ref<Node>> pictures;       ///< children that show the inline pictures
    // No value means that nobody has looked yet, a null Ref that there is no such list above, so
    // the search is not repeated.
    std::optional<Ref<AlikeTexts>> alike;  ///< the list that it shrinks with, once it has been looked for

    State() = default;
    // A copy takes the settings and the picture nodes, which OnCloned then exchanges for the
    // copy's own. The block, the sizes, the page and the list are left out, and the copy finds
    // them for itself.
    State(const State& o)
        : horizontal(o.horizontal),
          vertical(o.vertical),
          overflow(o.overflow),
          markup(o.markup),
          outline(o.outline),
          shadow(o.shadow),
          outlineWidth(o.outlineWidth),
          shadowOffset(o.shadowOffset),
          pictures(o.pictures) {}

    Block& GetBlock(const Text& t) {
        if (!block) {
            block = std::make_unique<Block>(t.mText, t.mStyle, markup);
            // A change of style or size makes a new block from the same damaged text; the flag
            // holds back a second warning until SetText brings another text.
            if (block->rich.damaged && !complained) {
                complained = true;
                const Node* n = t.GetNode();
                const Node* parent = n ? n->GetParent() : nullptr;
                LogWarning("Text is not valid UTF-8: {}/{}", parent ? parent->GetName() : "", n ? n->GetName() : "");
            }
        }
        return *block;
    }

    Vec2 GetNatural(const Text& t) {
        if (!natural) {
            Block& b = GetBlock(t);
            b.SetWidth(0);
            natural = b.GetSize();
        }
        return *natural;
    }

    /// Lays the text out for a rectangle. Returns how much smaller it is to be drawn: positions and glyphs scale
    /// evenly, so shrinking needs no second layout.
    float Fit(const Text& t, const Rect& rect) {
        Block& b = GetBlock(t);
        switch (overflow) {
            case eOverflow::eWrap:
                // Evening out lays the text out several times, so the result is kept with the
                // width it was found for, until that differs or Changed clears it. Text at either
                // side goes without and uses the full width.
                if (horizontal == eTextAlign::eCenter && even.x != rect.w) even = {rect.w, b.GetEvenWidth(rect.w)};
                b.SetWidth(horizontal == eTextAlign::eCenter ? even.y : rect.w);
                break;
            case eOverflow::eShorten:
                // With no height set, Pango gives each paragraph one line and ends it with an
                // ellipsis where it is too long.
                b.SetWidth(rect.w, PANGO_ELLIPSIZE_END);
                break;
            case eOverflow::eOverflow:
                b.SetWidth(0);
                break;
            case eOverflow::eShrink: {
                const float own = GetShrink(t, rect);
                if (!alike) alike = Ref(t.GetNode()->GetInParents<AlikeTexts>());
                // A list above has the last word: its answer replaces the factor that this text
                // would need alone.
                return *alike ? (*alike)->GetShrink(t.mStyle.size, own) : own;
            }
        }
        return 1;
    }

    /// For its own sake.
    float GetShrink(const Text& t, const Rect& rect) {
        const Vec2 size = GetNatural(t);
        Block& b = GetBlock(t);
        // The natural size may be a remembered one while the layout has another width by now, so
        // the limit is lifted here before the lines are counted and later drawn.
        b.SetWidth(0);
        if (rect.w <= 0) return 1;
        // A text 200 wide in a rectangle of 100 gets 0.5; one 400 wide would need 0.25 and gets
        // 0.3. The lower bound of 1 keeps an empty text from a division by zero.
        float f = std::min(1.f, rect.w / std::max(size.x, 1.f));
        // A single line may stand out of a low rectangle: its letters hardly do.
        if (b.CountLines() > 1) f = std::min(f, rect.h / size.y);
        return std::max(f, kLeastShrink);
    }

    void TellList() {
        if (alike && *alike) (*alike)->Changed();
    }

    /// fn(const Line&) for each line, from the top. Stops when fn answers false.
    template <class F>
    void ForEachLine(const Text& t, const Rect& rect, float factor, F fn) {
        auto place = [](eTextAlign a, float room) {
            return a == eTextAlign::eStart ? 0 : a == eTextAlign::eCenter ? room / 2 : room;
        };
        const bool fromRight = t.Get<FromRight>();
        // The y axis points up, so the start is the upper edge. A text 40 high, centred in a
        // rectangle from 0 to 100, has 60 to spare and its top at 70. When it is too high the room
        // is negative, and it stands out evenly above and below.
        const float top = rect.y + rect.h - place(vertical, rect.h - block->GetSize().y * factor);
        PangoLayoutIter* i = pango_layout_get_iter(block->layout.get());
        do {
            PangoRectangle box;
            pango_layout_iter_get_line_extents(i, nullptr, &box);
            Line l;
            l.line = pango_layout_iter_get_line_readonly(i);
            eTextAlign a = horizontal;
            // Start means where reading begins. That is the right side for a line that runs from
            // right to left, decided line by line, and for each line when the node has a
            // FromRight.
            if ((fromRight || l.line->resolved_dir == PANGO_DIRECTION_RTL) && a != eTextAlign::eCenter)
                a = a == eTextAlign::eStart ? eTextAlign::eEnd : eTextAlign::eStart;
            l.pen.x = rect.x + place(a, rect.w - ToPixels(box.width) * factor);
            // Pango measures down from the top of the text, hence the minus signs, and knows
            // nothing of the shrinking, hence the factor.
            l.pen.y = top - ToPixels(pango_layout_iter_get_baseline(i)) * factor;
            l.top = top - ToPixels(box.y) * factor;
            l.bottom = l.top - ToPixels(box.height) * factor;
            if (!fn(l)) break;
        } while (pango_layout_iter_next_line(i));
        pango_layout_iter_free(i);
    }
};

Text::Text() : mState(std::make_unique<State>()) {
    mSharp = true;
    mTakesTouches = false;  // its rectangle often reaches far beyond its words
}
Text::Text(const Text& o) : Graphic(o), mText(o.mText), mStyle(o.mStyle), mState(std::make_unique<State>(*o.mState)) {}
Text::~Text() = default;

void Text::SetText(std::string_view t) {
    if (mText == t) return;
    mText = t;
    mState->complained = false;
    Changed();
}

void Text::SetStyle(const TextStyle& s) {
    if (mStyle == s) return;
    mStyle = s;
    Changed();
}

void Text::SetSize(float size) {
    if (mStyle.size == size) return;
    mStyle.size = size;
    Changed();
}

void Text::SetAlign(eTextAlign horizontal, eTextAlign vertical) {
    if (mState->horizontal == horizontal && mState->vertical == vertical) return;
    mState->horizontal = horizontal;
    mState->vertical = vertical;
    // Aligning moves lines but shapes no letter anew, so the block is kept. Fit sees to the width,
    // which is another for centred text.
    OnResize();
}

void Text::SetOverflow(eOverflow o) {
    if (mState->overflow == o) return;
    mState->overflow = o;
    Changed();
}

void Text::SetMarkup(bool on) {
    if (mState->markup == on) return;
    mState->markup = on;
    Changed();
}

void Text::SetOutline(Color c, float width) {
    if (mState->outline == c && mState->outlineWidth == width) return;
    mState->outline = c;
    mState->outlineWidth = width;
    // An outline moves no letter, so the layout stays and marking the mesh is enough. The same
    // goes for the shadow.
    SetDirty();
}

void Text::SetShadow(Color c, Vec2 offset) {
    if (mState->shadow == c && mState->shadowOffset == offset) return;
    mState->shadow = c;
    mState->shadowOffset = offset;
    SetDirty();
}

void Text::Changed() {
    // The block has to go first, since PlacePictures asks for one at the end and must get it from
    // the new settings. A text without a node stops halfway: it has no layout to tell and no place
    // for pictures.
    mState->block.reset();
    mState->natural.reset();
    mState->even = Vec2(0);
    SetDirty();
    mState->TellList();
    if (!GetNode()) return;
    Engine::Get().GetLayout().Invalidate(GetNode());
    PlacePictures();
}

void Text::OnResize() {
    SetDirty();
    mState->TellList();
    PlacePictures();
}

void Text::OnCloned(const CloneMap& map) {
    // Without this the copy would go on moving and destroying the pictures of its original.
    for (auto& p : mState->pictures) p = map(p);
}

void Text::DropGlyphs() {
    // Without a page there are no texture coordinates that could go stale. With one, the mesh has
    // to be made again, since its quads point into the page that is given up.
    if (!mState->page) return;
    mState->page = nullptr;
    SetDirty();
}

Vec2 Text::GetPreferred(float width) const {
    // A width of 0 sets no limit. A text that fits anyway needs no second layout. The size is
    // rounded up, 120.3 to 121, so that a rectangle made from it does not wrap the text. The
    // layout may keep this width, which is why those who need positions call Fit first.
    Vec2 size = mState->GetNatural(*this);
    if (width > 0 && size.x > width) {
        Block& b = mState->GetBlock(*this);
        b.SetWidth(width);
        size = b.GetSize();
    }
    return glm::ceil(size);
}

float Text::GetPreferredSize(int axis) const {
    // The height of a wrapping text follows from its width, so the node must have its width before
    // it is asked for a height.
    bool wraps = axis == 1 && mState->overflow == eOverflow::eWrap;
    return GetPreferred(wraps ? GetNode()->GetRect().w : 0)[axis];
}

float Text::GetOwnShrink() const {
    // This leaves out the list's answer, which Fit would mix in.
    return mState->overflow == eOverflow::eShrink ? mState->GetShrink(*this, GetNode()->GetRect()) : 1;
}

int Text::GetLineCount() const {
    mState->Fit(*this, GetNode()->GetRect());
    return mState->block->CountLines();
}

Rect Text::GetCaret(int byte) const {
    Rect rect = GetNode()->GetRect(), caret;
    float factor = mState->Fit(*this, rect);
    Block& b = *mState->block;
    const char* text = pango_layout_get_text(b.layout.get());
    const int length = static_cast<int>(strlen(text));
    // The byte counts in the source, so it is brought into range there, translated, and brought
    // into range again for the layout's text.
    int index = std::clamp(b.rich.FromSource(std::clamp(byte, 0, int(mText.size()))), 0, length), number = 0, x = 0;
    pango_layout_index_to_line_x(b.layout.get(), index, false, &number, &x);
    // The end of a paragraph is at its right whichever way it runs, for that function.
    const auto* line = pango_layout_get_line_readonly(b.layout.get(), number);
    if (line->resolved_dir == PANGO_DIRECTION_RTL && (!text[index] || text[index] == '\n')) x = 0;
    mState->ForEachLine(*this, rect, factor, [&](const Line& l) {
        // This is set at each line on the way and stays as the walk leaves it: number counts down
        // from the caret's line, the first being 0, and stops there.
        caret = {l.pen.x + ToPixels(x) * factor, l.bottom, 0, l.top - l.bottom};
        return number-- > 0;
    });
    return caret;
}

int Text::GetByteAt(Vec2 local) const {
    Rect rect = GetNode()->GetRect();
    float factor = mState->Fit(*this, rect);
    Block& b = *mState->block;
    int index = 0;
    mState->ForEachLine(*this, rect, factor, [&](const Line& l) {
        int trailing = 0;
        // The division undoes the shrinking, as the layout has its full size. A point on the far
        // half of a letter belongs behind it, and trailing then says how many characters to step
        // over.
        pango_layout_line_x_to_index(l.line, static_cast<int>((local.x - l.pen.x) / factor * PANGO_SCALE), &index,
                                     &trailing);
        const char* text = pango_layout_get_text(b.layout.get());
        index = static_cast<int>(g_utf8_offset_to_pointer(text + index, trailing) - text);
        // The walk goes on while the point lies below the line. A point above the text thus finds
        // the first line, and one beneath it the last.
        return local.y < l.bottom;
    });
    return b.rich.ToSource(index);
}

bool Text::IsRightToLeft(int byte) const {
    Block& b = mState->GetBlock(*this);
    const char* text = pango_layout_get_text(b.layout.get());
    int index = std::clamp(b.rich.FromSource(byte), 0, static_cast<int>(strlen(text)));
    // At the end there is no letter to ask, so the one before it answers. An empty text is asked
    // at 0.
    if (index && !text[index]) index = static_cast<int>(g_utf8_prev_char(text + index) - text);
    return pango_layout_get_direction(b.layout.get(), index) == PANGO_DIRECTION_RTL;
}

std::vector<int> Text::GetCuts(std::string_view t) {
    const std::string text = RichText::Read(t, false).text;
    // There is one entry for each place before, between and after the characters, so one more than
    // there are characters.
    std::vector<PangoLogAttr> breaks(g_utf8_strlen(text.data(), text.size()) + 1);
    pango_get_log_attrs(text.data(), text.size(), -1, pango_language_get_default(), breaks.data(), breaks.size());
    std::vector<int> cuts;
    const char* p = text.c_str();
    gunichar former = 0;
    for (auto& b : breaks) {
        // Letters that a virama joins are one letter to the reader.
        bool joined = (former == 0x94D || former == 0x9CD || former == 0xACD) && g_unichar_isalpha(g_utf8_get_char(p));
        // Offsets are in bytes, and "ab" gives 0, 1 and 2. Begin and Shorten rely on both ends
        // being among them: n letters have n + 1 cuts.
        if (b.is_cursor_position && !joined) cuts.push_back(p - text.c_str());
        former = g_utf8_get_char(p);
        // The last entry stands at the terminating null, where p must stay.
        if (former) p = g_utf8_next_char(p);
    }
    return cuts;
}

std::string Text::Begin(std::string_view t, size_t letters) {
    // Marks on a letter may go on without end.
    const size_t bytes = letters * kLongestLetter;
    std::string text = RichText::Read(t.substr(0, bytes), false).text;
    const std::vector<int> cuts = GetCuts(text);
    // Three letters of "abcdef", which has seven cuts, end at the cut with index 3, and "abc" is
    // left. In the next line, max keeps a count of 0 from wrapping round when 1 is taken off.
    size_t kept = std::min(letters, cuts.size() - 1);
    if (kept == cuts.size() - 1 && t.size() > bytes) kept = std::max<size_t>(kept, 1) - 1;  // the last is in pieces
    text.resize(static_cast<size_t>(cuts[kept]));
    return text;
}

std::string Text::Shorten(std::string_view t, const TextStyle& s, float width, std::string_view ending) {
    auto fits = [&](std::string_view part) { return Block(part, s, false).GetSize().x <= width; };
    if (fits(t)) return std::string(t);

    const std::string text = RichText::Read(t, false).text;
    const std::vector<int> cuts = GetCuts(text);
    auto cut = [&](size_t i) { return text.substr(0, cuts[i]).append(ending); };
    // The whole text did not fit, so with the ending it counts as too long. Between that and 0 the
    // number of letters is found by halving, since each try shapes a text: a hundred letters take
    // seven tries.
    size_t most = 0, tooMany = cuts.size() - 1;  // when nothing fits, the ending stands alone
    while (tooMany - most > 1) {
        size_t middle = (most + tooMany) / 2;
        (fits(cut(middle)) ? most : tooMany) = middle;
    }
    return cut(most);
}

Vec2 Text::Measure(std::string_view t, const TextStyle& s, float width, bool markup) {
    // This needs no node, and shapes the text for this one answer. A width of 0 sets no limit.
    Block b(t, s, markup);
    b.SetWidth(width);
    return glm::ceil(b.GetSize());
}

void Text::Build(Mesh& mesh) {
    // The glyphs are gathered once in this form and then laid down in up to three layers, and
    // again from the start if the page is full.
    struct Drawn {
        int face;
        uint32_t glyph;
        float size;
        Vec2 pen;  ///< screen pixels
        Color color;
    };
    // Texts share this list, so two of them must not be built at the same time on different
    // threads.
    static std::vector<Drawn> drawn;  // kept for its memory
    drawn.clear();

    const Rect rect = GetNode()->GetRect();
    const float factor = mState->Fit(*this, rect);
    Glyphs& glyphs = Engine::Get().GetGlyphs();
    const float scale = glyphs.GetScale();
    mState->ForEachLine(*this, rect, factor, [&](const Line& line) {
        // Lines start on whole pixels: sharp, and their glyphs are found again.
        const Vec2 start = glm::round(line.pen * scale);
        ForEachRun(line.line, [&](PangoLayoutRun* run, Vec2 from) {
            RunLook look = GetLook(run->item);
            int face = look.picture ? -1 : glyphs.GetFace(run->item->analysis.font);
            if (face < 0) return;
            double size = mStyle.size;
            FcPattern* font = pango_fc_font_get_pattern(PANGO_FC_FONT(run->item->analysis.font));
            // The run's own size counts, as a span or the scale for Arabic may have changed it.
            // The style's size stays when the pattern names none.
            FcPatternGetDouble(font, FC_PIXEL_SIZE, 0, &size);
            FcMatrix* matrix = nullptr;  // a font of pictures has one size, and is scaled from there
            if (FcPatternGetMatrix(font, FC_MATRIX, 0, &matrix) == FcResultMatch) size *= matrix->yy;
            // A colored span keeps its own alpha and takes on the text's as well, so it fades
            // along with the rest.
            Color color = look.color ? *look.color * Color{1, 1, 1, mColor.a} : mColor;
            int x = 0;
            for (int i = 0; i < run->glyphs->num_glyphs; ++i) {
                const PangoGlyphInfo& g = run->glyphs->glyphs[i];
                Vec2 pen = from + Vec2(ToPixels(x + g.geometry.x_offset), -ToPixels(g.geometry.y_offset));
                // The pen moves on before an empty glyph is skipped, because that may still take
                // up room.
                x += g.geometry.width;
                if (g.glyph == PANGO_GLYPH_EMPTY) continue;
                uint32_t glyph = g.glyph & PANGO_GLYPH_UNKNOWN_FLAG ? 0 : g.glyph;  // 0 is the font's empty box
                drawn.push_back({face, glyph, float(size) * factor * scale, start + pen * (factor * scale), color});
            }
        });
        return true;
    });

    /// False when the page is full.
    auto add = [&](float outline, Vec2 offset, std::optional<Color> color) {
        for (auto& d : drawn) {
            // A glyph of 512 pixels is asked for at half its size, and its quad is made twice as
            // large again below.
            float shrink = std::min(1.f, kLargestGlyph / d.size);
            Vec2 pen = d.pen;
            const Glyphs::Glyph* g = glyphs.Find(d.face, d.glyph, d.size * shrink, outline * shrink, pen);
            if (!g) return false;
            // A glyph without a picture needs no quad. When the mesh is full the rest is left out
            // without answering false, as a new page would give it no more room.
            if (g->size.x == 0 || mesh.vertices.size() >= kMostQuads * 4) continue;
            // Offset and size come in pixels of the glyph as it lies on the page. Dividing by
            // shrink gives screen pixels, and dividing by scale local units: 200 pixels at a
            // shrink of 0.5 and a scale of 2 are 200 units.
            Vec2 at = (pen + offset + g->offset / shrink) / scale, size = g->size / (shrink * scale);
            // A glyph with colors of its own is tinted white, so that they show unchanged, and
            // takes just the alpha.
            const Color own = g->colored ? Color::White().WithAlpha(d.color.a) : d.color;
            mesh.AddQuad({at.x, at.y, size.x, size.y}, g->uv, color ? *color * Color{1, 1, 1, d.color.a} : own);
        }
        return true;
    };
    auto addAll = [&] {
        float outline = mState->outline.a > 0 ? mState->outlineWidth * factor * scale : 0;
        Vec2 shadow = glm::round(mState->shadowOffset * scale);
        // The layers go from back to front: shadow, outline, letters. The shadow has the outline's
        // width too, so it is that of the outlined letter.
        if (mState->shadow.a > 0 && !add(outline, shadow, mState->shadow)) return false;
        if (outline > 0 && !add(outline, {0, 0}, mState->outline)) return false;
        return add(0, {0, 0}, std::nullopt);
    };
    // A mesh has one texture, so a text that does not fit on what is left of a page cannot go on
    // upon the next. It is begun again there, and if that fails too, the quads made so far are
    // kept.
    if (!addAll()) {
        glyphs.NextPage();
        mesh.Clear();
        if (!addAll()) LogWarning("Text has more letters than fit in a texture: {}", GetNode()->GetName());
    }
    // The quads above point into this page, and GetTexture hands it out to go with them.
    mState->page = glyphs.GetPage();
}

TexturePtr Text::GetTexture() const {
    return mState->page;
}

void Text::PlacePictures() {
    auto& nodes = mState->pictures;
    // Looking for the tag spares a text without pictures the layout at this point.
    const bool wanted = mState->markup && mText.find("<img=") != mText.npos;
    size_t used = 0;
    if (wanted) {
        const Rect rect = GetNode()->GetRect();
        const float factor = mState->Fit(*this, rect);
        mState->ForEachLine(*this, rect, factor, [&](const Line& line) {
            ForEachRun(line.line, [&](PangoLayoutRun* run, Vec2 from) {
                const PangoAttrShape* shape = GetLook(run->item).picture;
                if (!shape) return;
                const SpritePtr& sprite = mState->block->pictures[GPOINTER_TO_INT(shape->data)];
                // Nothing is shown for a sprite that was not found, though its box keeps its room
                // in the line.
                if (!sprite) return;
                const PangoRectangle& box = shape->logical_rect;
                Vec2 size = Vec2(ToPixels(box.width), ToPixels(box.height)) * factor;
                // The box's y is negative above the base line. With -17.2 and a height of 20 the
                // middle comes out at 7.2 above it.
                Vec2 center = line.pen + from * factor + Vec2(size.x / 2, -ToPixels(box.y) * factor - size.y / 2);
                // Nodes of an earlier layout are used again in order. A new entry is null, and
                // gets its node just below.
                if (used == nodes.size()) nodes.emplace_back();
                Ref<Node>& node = nodes[used++];
                if (!node) {
                    node = Node::CreateRect("picture", GetNode());
                    node->Add<Image>()->SetTakesTouches(false);
                }
                auto* image = node->GetOrAdd<Image>();
                image->SetSprite(sprite);
                image->SetGrey(IsGrey());
                image->SetUndimmed(IsUndimmed());
                node->SetSize(size);
                node->SetAnchoredPosition(center - rect.Center());
            });
            return true;
        });
    }
    // Fewer pictures than before leave nodes over, which go here; without pictures used is 0, and
    // they all do.
    for (size_t i = used; i < nodes.size(); ++i)
        if (nodes[i]) nodes[i]->Destroy();
    nodes.resize(used);
}

}  // namespace cr
