#pragma once
#include <vector>

#include "engine/gl/programs.h"
#include "engine/gl/scene.h"
#include "engine/gl/targets.h"

namespace cr::gl {

/// Draws parts of a scene into the target that is bound.
class Painter {
public:
    /// isSoftware: each pixel that need not ask a mask, or a second texture, is worth a call.
    explicit Painter(bool isSoftware) : mIsSoftware(isSoftware), mPrograms(isSoftware) {}

    /// Brings what changed to the graphics card.
    static void Send(DrawTree::List& list);
    /// What lies between the two places in the order of drawing.
    void Draw(const Scene& scene, Vec2 size, const Scene::Level& from, const Scene::Level& to, const Area& part);
    /// The target gets this picture, of its own size.
    void Fill(const GlTexture& from);

    const Programs& GetPrograms() const { return mPrograms; }

private:
    struct Frame {
        const Scene& scene;
        Vec2 size;
    };
    void DrawBatch(const Frame& f, DrawTree::List& list, const DrawTree::Batch& b, size_t first, size_t end,
                   const Area& part);
    void DrawItems(const Frame& f, DrawTree::List& list, const DrawTree::Batch& b, size_t first, size_t end,
                   const Area& part, bool masked);
    void Prepare(const Frame& f, const DrawTree::List& list, const DrawTree::Batch& b, bool masked);

    const bool mIsSoftware;
    const Programs mPrograms;
};

}  // namespace cr::gl
