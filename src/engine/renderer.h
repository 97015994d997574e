#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas.h"
#include "engine/graphic.h"

namespace cr {

/// An image in memory: rows from the top, bytes r, g, b, a (not premultiplied).
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
};

/// Draws every camera's canvases. Without a target it only measures.
class Renderer {
public:
    virtual ~Renderer() = default;
    /// For EngineConfig::eNone, eOffscreen and eWindow.
    static std::unique_ptr<Renderer> Make(struct EngineConfig& config, class Window* window);

    virtual void Frame() = 0;
    /// In place of Frame: all is drawn with the next one. False, and no, when it has already waited. GlRenderer says
    /// why else a frame isn't drawn.
    bool Wait() { return !std::exchange(mWaits, true); }
    /// For who only looks at captures: nothing is drawn but for them.
    bool SetLazy(bool on) { return std::exchange(mLazy, on); }  ///< returns the former
    virtual void Resize(int width, int height) = 0;

    virtual TexturePtr MakeTexture(const Picture& p, bool smooth = true) = 0;
    /// A texture that sleeps, without memory, while nobody shows it. Its pixels are read whenever it wakes.
    using Reader = std::function<bool(Picture&)>;
    virtual TexturePtr MakePage(int width, int height, Reader) { return MakeTexture({width, height, {}}); }
    /// Before it is needed. True when it slept.
    virtual bool Wake(const TexturePtr&) { return false; }
    /// Fills a part of a texture that nobody shows yet (a growing page of glyphs).
    virtual void Update(const TexturePtr& t, int x, int y, const Picture& part) = 0;

    virtual void SetMultisampling(int samples) = 0;  ///< 0, 2 or 4
    virtual Picture Capture() = 0;                   ///< the last frame
    virtual TexturePtr CaptureTexture() = 0;         ///< the same, without waiting for it
    /// A small, blurred copy of the last frame, for backdrops.
    virtual TexturePtr CaptureBlurred() = 0;

    /// Darkens everything that is not exempt.
    Color GetDimming() const { return mDimming; }
    void SetDimming(Color c) { mDimming = c; }

    /// What is drawn below this node, or how it is ordered.
    void TreeChanged(Node*) { mTreeChanged = true; }

    struct Counts {
        int batches = 0, rebuilt = 0, vertices = 0;
    };
    virtual Counts GetCounts() const { return {}; }

protected:
    friend class Camera;
    std::vector<Camera*> mCameras;
    bool mTreeChanged = true, mLazy = false, mWaits = false;
    Color mDimming;
};

/// A cloud of sprites with short lives, drawn at its node's place in the canvas.
class Particles : public Graphic {
public:
    SpritePtr sprite;
    int rate = 20, most = 100;
    float life = 1, speed = 100, spread = 360, gravity = 0, size = 16, spin = 0;
    Color from, to = Color::Clear();
    void Burst(int count);
    void Play();
    void Stop();  ///< those in flight finish

    Particles();
    Particles(const Particles&);
    ~Particles() override;
    void OnUpdate() override;
    void Build(Mesh& mesh) override;
    TexturePtr GetTexture() const override { return sprite ? sprite->texture : nullptr; }

private:
    struct State;
    std::unique_ptr<State> mState;
};

}  // namespace cr
