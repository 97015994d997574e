#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphic.h"
#include "engine/layout.h"

namespace cr {

enum class eTextAlign { eStart, eCenter, eEnd };  ///< start is right for right-to-left texts
enum class eOverflow {
    eWrap,
    eOverflow,
    eShorten,
    eShrink
};  ///< shorten: cut to the width with "…"; shrink: smaller type

struct TextStyle {
    std::string font = "ui";  ///< "ui", "title", "digits": families by use; languages fall back by themselves
    float size = 28;
    bool bold = false, italic = false;
    float spacing = 0;  ///< between lines, in design pixels
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

/// A text in its node's rectangle, in any of the seven languages. Invalid UTF-8 shows replacement marks and one log
/// line. Unchanged, it costs nothing.
class Text : public Graphic, public ILayoutElement {
public:
    Text();
    Text(const Text& o);
    ~Text() override;

    const std::string& GetText() const { return mText; }
    virtual void SetText(std::string_view t);
    const TextStyle& GetStyle() const { return mStyle; }
    void SetStyle(const TextStyle& s);
    void SetSize(float size);
    void SetAlign(eTextAlign horizontal, eTextAlign vertical = eTextAlign::eCenter);
    void SetOverflow(eOverflow o);
    /// <color=red>, <color=#RRGGBB[AA]>, <size=n>, <b>, <i>, <img=sprite path [height or width x height]>. Off unless
    /// asked for: names and chat come from other players. An unknown or unclosed tag stands as it is.
    void SetMarkup(bool on);
    void SetOutline(Color c, float width);  ///< 0: none
    void SetShadow(Color c, Vec2 offset);

    /// Untouched by the node's own size; with a width, wrapped to it.
    Vec2 GetPreferred(float width = 0) const;
    float GetOwnShrink() const;  ///< how much smaller it needs to be for its rectangle, where it shrinks
    int GetLineCount() const;
    /// Where the character at a byte stands, in local space, and back (text fields, links).
    Rect GetCaret(int byte) const;
    int GetByteAt(Vec2 local) const;
    bool IsRightToLeft(int byte) const;

    /// The bytes between which a text may be cut and a caret may stand, from 0 to its end: between what a reader takes
    /// for letters.
    static std::vector<int> GetCuts(std::string_view t);
    /// The first so many letters.
    static std::string Begin(std::string_view t, size_t letters);
    /// The longest beginning that fits, cut between letters, with the ending added when cut.
    static std::string Shorten(std::string_view t, const TextStyle& s, float width, std::string_view ending = "…");
    static Vec2 Measure(std::string_view t, const TextStyle& s, float width = 0, bool markup = false);

    void Build(Mesh& mesh) override;
    TexturePtr GetTexture() const override;
    float GetPreferredSize(int axis) const override;
    void OnResize() override;
    void OnCloned(const CloneMap& map) override;

    /// Its glyphs' page ends: they are drawn again when the text is next seen.
    void DropGlyphs();

private:
    struct State;
    void Changed();
    void PlacePictures();

    std::string mText;
    TextStyle mStyle;
    std::unique_ptr<State> mState;
};

}  // namespace cr
