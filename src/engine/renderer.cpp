/*
 * Picks the renderer by whether a window was given, so offscreen drawing needs one too: GlRenderer
 * with a window, NoRenderer without. NoRenderer draws nothing and returns empty captures.
 */
#include "engine/renderer.h"

#include "engine/engine.h"
#include "engine/gl_renderer.h"

namespace cr {
namespace {

/// Where nothing is drawn.
class NoRenderer : public Renderer {
public:
    void Frame() override {}
    void Resize(int, int) override {}
    // Keeps the size for whoever measures by it and drops the pixels.
    TexturePtr MakeTexture(const Picture& p, bool) override {
        auto t = std::make_shared<Texture>();
        t->width = p.width;
        t->height = p.height;
        return t;
    }
    void Update(const TexturePtr&, int, int, const Picture&) override {}
    void SetMultisampling(int) override {}
    Picture Capture() override { return {}; }
    TexturePtr CaptureTexture() override { return nullptr; }
    TexturePtr CaptureBlurred() override { return nullptr; }
};

}  // namespace

std::unique_ptr<Renderer> Renderer::Make(EngineConfig& config, Window* window) {
    if (window) return gl::GlRenderer::Make(*window, config.drawing == EngineConfig::eWindow);
    return std::make_unique<NoRenderer>();
}

}  // namespace cr
