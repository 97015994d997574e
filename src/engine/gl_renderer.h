#pragma once
#include <chrono>

#include "engine/gl/model.h"
#include "engine/gl/pages.h"
#include "engine/window.h"

namespace cr::gl {

/// Draws with OpenGL ES 3 in the window's context: with a graphics card; SoftwareRenderer does the same without one.
/// Its parts are in `gl`: what a frame draws (scene), how (painter, programs), and what is kept of it (model, pages,
/// targets). What is on the screen stays here too, so that only what changes need be drawn.
///
/// Not every frame is drawn. What changed then comes with a later one. The reasons, in the order in which they are
/// asked:
/// - The game's own work took long: the engine calls Wait in place of Frame, never twice in a row.
/// - Nobody looks: the window is minimised, or only captures are wanted (SetLazy).
/// - Nothing changed. The last picture is shown again now and then, since a window can lose it to another.
/// - It is a new screen. Writing its texts, waking its pages and drawing it are a frame's work each; no picture waits
///   twice for the first.
/// - The processor draws, and still has the last frames to do. Its very first one waits once for the texts, too:
///   compiling the first program on top of reading fonts would make it twice as long.
/// - The processor draws, and a table's model moved as a whole: it is drawn with this frame, and shown with the next.
class GlRenderer : public Renderer {
public:
    /// Not shown, the picture is there for captures only.
    static std::unique_ptr<Renderer> Make(Window& window, bool shown);

    void Frame() override;
    void Resize(int width, int height) override;
    void SetMultisampling(int samples) override;

    TexturePtr MakeTexture(const Picture& p, bool smooth) override;
    TexturePtr MakePage(int width, int height, Reader read) override;
    bool Wake(const TexturePtr& t) override { return mPages.WakeEarly(static_cast<GlTexture&>(*t)); }
    void Update(const TexturePtr& t, int x, int y, const Picture& part) override { mFiller.Fill(*t, x, y, part); }

    Picture Capture() override;
    TexturePtr CaptureTexture() override;
    TexturePtr CaptureBlurred() override;
    Counts GetCounts() const override;

protected:
    using Level = Scene::Level;

    /// memory: none where a graphics card has its own.
    GlRenderer(Window& window, bool shown, WarmMemory* memory);

    virtual void BeginFrame() {}
    virtual void ShowAllAgain();
    virtual bool IsBusy() { return false; }  ///< with the last frames
    virtual void DrawFrame();

    /// All that changed since the last time. The rest is still right.
    void Draw();
    virtual void Send();  ///< what is to be drawn
    /// What there is a picture of, as far up as it reaches. Returns from where on the rest is to be drawn.
    virtual Level DrawGround();
    virtual void AfterDrawing() {}  ///< what changed is still known
    void ForgetChanges();
    void Present();

    /// As a whole.
    bool DoesModelChange() const { return mLowest < mModel.GetEnd() && mChanged.IsAll(); }

    Window& mWindow;
    const bool mShown;
    const Context mContext = std::make_shared<int>();
    DrawTree mTree;
    Painter mPainter;
    Filler mFiller;
    Pages mPages;
    Scene mNow;
    Vec2 mSize;
    Layer mScreen;
    Model mModel;
    int mSamples = 0;
    DrawTree::Boxes mChanged;  ///< since the last frame that was drawn
    Level mLowest = Scene::kEnd;
    bool mIsLate = false;  ///< a new screen has waited

private:
    void FindChanges();
    void DrawAllAnew();
    bool HasNews();
    bool IsReady(std::chrono::steady_clock::time_point begin);
    bool HasDrawn();

    std::vector<Camera*> mCamerasByDepth;
    Scene mNext;
    bool mIsStale = true;  ///< all has changed
    int mIdle = 0;         ///< frames without news
};

}  // namespace cr::gl
