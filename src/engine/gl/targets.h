#pragma once
#include <GLES3/gl3.h>

#include <memory>

#include "engine/draw_tree.h"
#include "engine/gl/textures.h"

namespace cr::gl {

inline const DrawTree::Box kWholeScreen{Vec2(-1), Vec2(1)};

/// Pixels of the screen.
struct Area {
    /// With a pixel more on each side, for edges that are smoothed.
    static Area Around(const DrawTree::Box& box, Vec2 screen);
    /// The same, without what lies outside the screen.
    static Area Of(const DrawTree::Box& box, Vec2 screen) { return Around(box, screen).Cut({{0, 0}, screen}); }

    bool IsEmpty() const { return min.x >= max.x || min.y >= max.y; }
    Area Cut(const Area& a) const { return {glm::max(min, a.min), glm::min(max, a.max)}; }

    glm::ivec2 min{0}, max{0};
};

/// Something to draw into, other than the window.
struct Target {
    GLuint frame = 0, color = 0;
    int width = 0, height = 0, samples = 0;

    /// True when it is new.
    bool Make(int w, int h, int samplesWanted);
    void Drop();
};

/// A picture that is drawn into, and drawn from later.
struct Layer {
    std::unique_ptr<GlTexture> texture;
    GLuint frame = 0;

    /// True when it is new.
    bool Make(int w, int h, const Context& context);
};

/// What is drawn from now on goes there.
void Begin(GLuint frame, Vec2 size);
void SetScissor(const Area& a);
void Copy(GLuint from, Vec2 fromSize, GLuint to, Vec2 toSize, glm::ivec2 at = {0, 0});

}  // namespace cr::gl
