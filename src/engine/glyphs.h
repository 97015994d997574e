#pragma once
#include <memory>

#include "engine/graphic.h"

typedef struct _PangoFont PangoFont;

namespace cr {

class Engine;

/// Glyphs drawn at the screen's own scale, each once for all texts, on pages of one texture. A text keeps to one
/// page, so that it is one mesh. A full page is followed by a new one; when there are too many, all texts start again
/// on a fresh one and the old ones end.
class Glyphs : public Tracked {
public:
    explicit Glyphs(Engine& engine);
    ~Glyphs() override;

    struct Glyph {
        Rect uv;
        Vec2 offset{0}, size{0};  ///< its lower left corner from the pen, in screen pixels; no size: nothing to draw
        bool colored = false;     ///< has colours of its own
    };

    /// Screen pixels in a design pixel.
    float GetScale() const { return mScale; }
    /// A font file with its slant and weight, as a number for Find; none (-1) when it cannot be read.
    int GetFace(PangoFont* font);
    /// Draws it when it is new on this page. None: the page is full. Sizes and the pen's place are in screen pixels;
    /// the pen moves to the whole pixel that the glyph was drawn for.
    const Glyph* Find(int face, uint32_t glyph, float size, float outline, Vec2& pen);
    const TexturePtr& GetPage();
    void NextPage();
    void Frame();

private:
    void OnScreenSize();
    void RestartTexts();

    struct State;
    std::unique_ptr<State> mState;
    Engine& mEngine;
    float mScale = 1;
};

}  // namespace cr
