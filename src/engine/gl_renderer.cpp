/*
 * Turns the draw tree into frames, and draws only where something changed. Frame updates the tree,
 * gathers the changed boxes and the lowest changed level, and goes on to DrawFrame if there is
 * news and nothing holds it up. Draw repaints these boxes in mScreen, each from the ground up, and
 * Present copies that to the window. A frame that is put off loses nothing, since both marks are
 * kept until ForgetChanges. Captures call Draw themselves, so they have what was not shown yet.
 */
#include "engine/gl_renderer.h"

#include <cstring>

#include "engine/gl/blur.h"
#include "engine/gl/driver.h"
#include "engine/gl/software_renderer.h"

namespace cr::gl {
namespace {

/// An unchanged frame isn't shown again, save now and then.
constexpr int kIdleFrames = 15;
constexpr size_t kWakePerFrame = 4 << 20;
constexpr auto kLongPart = std::chrono::milliseconds(8);  ///< of a frame

}  // namespace

std::unique_ptr<Renderer> GlRenderer::Make(Window& window, bool shown) {
    window.MakeCurrent();
    KeepDriver();
    auto* driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    if (driver && std::strstr(driver, "llvmpipe"))
        return std::make_unique<SoftwareRenderer>(window, shown, std::make_unique<WarmMemory>());
    return std::unique_ptr<Renderer>(new GlRenderer(window, shown, nullptr));
}

// The processor reads every texture of a batch at every pixel, and lets pictures on their way wait for a quarter of
// one.
GlRenderer::GlRenderer(Window& window, bool shown, WarmMemory* memory)
    : mWindow(window),
      mShown(shown),
      mTree(memory ? 1 : DrawTree::kSlots, memory ? .25f : 0),
      mPainter(memory != nullptr),
      mPages(mTree, mFiller, memory),
      mSize(window.GetSize()) {
    glEnable(GL_BLEND);
}

void GlRenderer::Resize(int width, int height) {
    mSize = Vec2(width, height);
    // Only a mark: FindChanges makes the targets anew in the next frame, so many resizes between
    // two frames cost one.
    mIsStale = true;
}

void GlRenderer::SetMultisampling(int samples) {
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    mSamples = std::clamp(samples, 0, static_cast<int>(most));
    mTree.SetSmooth(mSamples > 0);
    mIsStale = true;
}

TexturePtr GlRenderer::MakeTexture(const Picture& p, bool smooth) {
    auto t = std::make_shared<GlTexture>(std::max(p.width, 1), std::max(p.height, 1), smooth, mContext);
    mFiller.Fill(*t, 0, 0, p);
    return t;
}

TexturePtr GlRenderer::MakePage(int width, int height, Reader read) {
    return mPages.Make(width, height, mContext, std::move(read));
}

// --- The frame

void GlRenderer::Frame() {
    mWaits = false;
    const auto begin = std::chrono::steady_clock::now();
    mPages.NextFrame();
    if (mWindow.TakeExposed()) ShowAllAgain();
    BeginFrame();
    mTree.Update(std::exchange(mTreeChanged, false));
    FindChanges();
    if (mModel.Follow(mNow, DoesModelChange())) DrawAllAnew();
    // The order matters: HasNews counts quiet frames, so a minimised window must not get there,
    // and IsReady may do costly work, so it comes last.
    if (mLazy || mWindow.IsMinimised() || !HasNews() || !IsReady(begin)) return;
    mIdle = 0;
    DrawFrame();
}

void GlRenderer::FindChanges() {
    mCamerasByDepth = mCameras;
    // Swaps only where the depth is truly less, so cameras of the same depth keep the order of
    // mCameras.
    for (size_t i = 1; i < mCamerasByDepth.size(); ++i)
        for (size_t j = i; j > 0 && mCamerasByDepth[j]->depth < mCamerasByDepth[j - 1]->depth; --j)
            std::swap(mCamerasByDepth[j], mCamerasByDepth[j - 1]);
    mNext.Collect(mCamerasByDepth, mTree, mDimming);
    if (mNow != mNext) {
        std::swap(mNow, mNext);
        mIsStale = true;
    }
    for (const DrawTree::Box& b : mTree.GetChanged()) mChanged.Add(b);
    mLowest = std::min(mLowest, mNow.GetLowestChange());
    // Unlike ||, this calls Make even when the mark is already set. A new target has no content,
    // so all has to be drawn.
    mIsStale |= mScreen.Make(static_cast<int>(mSize.x), static_cast<int>(mSize.y), mContext);
    mIsStale |= mModel.Find(mNow, mSize, mSamples, mContext);
    if (std::exchange(mIsStale, false)) DrawAllAnew();
}

void GlRenderer::DrawAllAnew() {
    mChanged.Add(kWholeScreen);
    // The very first level lies below the end of the model too, so Draw renews the model if there
    // is one.
    mLowest = {};
}

bool GlRenderer::HasNews() {
    if (!mChanged.IsEmpty() || mModel.IsHalf()) return true;
    // Fourteen quiet frames pass and the fifteenth is shown. The count goes back to zero only when
    // a frame is drawn, so one that is put off stays due.
    if (++mIdle < kIdleFrames) return false;
    ShowAllAgain();
    return true;
}

void GlRenderer::ShowAllAgain() {
    mIdle = kIdleFrames;
}

bool GlRenderer::IsReady(std::chrono::steady_clock::time_point begin) {
    const bool isNewScreen = mChanged.IsAll() && (mTree.GetRebuilt() || Pages::HasSleeper(mNow.lists));
    // A new screen that has already taken more than 8 ms is put off, but only once: mIsLate stays
    // set until the frame is ready. With 10 ms spent, this frame gives up and the next isn't held
    // back for its time.
    auto isLate = [&] {
        if (!isNewScreen || mIsLate || std::chrono::steady_clock::now() - begin <= kLongPart) return false;
        return mIsLate = true;
    };
    if (isLate() || !mPages.Wake(mNow.lists, kWakePerFrame) || isLate() || IsBusy()) return false;
    mIsLate = false;
    return true;
}

// --- Drawing

void GlRenderer::DrawFrame() {
    Draw();
    Present();
    glFlush();
}

void GlRenderer::Draw() {
    if (mChanged.IsEmpty() && !mModel.IsHalf()) return;
    mPages.Wake(mNow.lists, SIZE_MAX);
    Send();
    const bool isWhole = mModel.Finish(mSize);
    if (mLowest < mModel.GetEnd()) mModel.Draw(mPainter, mNow, mSize, mChanged);
    // Only after the model was drawn: that needs just the changed boxes, while the screen needs
    // all.
    if (isWhole) mChanged.Add(kWholeScreen);
    glEnable(GL_SCISSOR_TEST);
    Begin(mScreen.frame, mSize);
    for (const DrawTree::Box& b : mChanged) {
        const Area part = Area::Of(b, mSize);
        if (part.IsEmpty()) continue;
        SetScissor(part);
        const Level from = DrawGround();
        mPainter.Draw(mNow, mSize, from, Scene::kEnd, part);
    }
    // Must come before ForgetChanges, since SoftwareRenderer reads the boxes and the lowest change
    // here.
    AfterDrawing();
    glDisable(GL_SCISSOR_TEST);
    ForgetChanges();
}

void GlRenderer::Send() {
    for (auto& list : mTree.GetAllLists()) Painter::Send(*list);
}

GlRenderer::Level GlRenderer::DrawGround() {
    // An end at the very first level means that there is no model to lay down. The clear obeys the
    // scissor and stays within the box.
    if (mModel.GetEnd() > Level{}) {
        mPainter.Fill(*mModel.GetPicture().texture);
    } else {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    return mModel.GetEnd();
}

void GlRenderer::ForgetChanges() {
    mChanged.Clear();
    mLowest = Scene::kEnd;
}

void GlRenderer::Present() {
    if (!mShown) return;
    const Window::Part shown = mWindow.GetShownPart();
    constexpr GLfloat kBars[] = {0, 0, 0, 1};
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glClearBufferfv(GL_COLOR, 0, kBars);
    Copy(mScreen.frame, mSize, 0, {shown.width, shown.height}, {shown.x, shown.y});
    mWindow.Present();
}

// --- Captures

/// With a frame that was put off.
bool GlRenderer::HasDrawn() {
    // Frame may still put the drawing off, but FindChanges has made the screen by then, and the
    // caller's Draw does the rest.
    if (mWaits) Frame();
    return mScreen.frame;
}

Picture GlRenderer::Capture() {
    if (!HasDrawn()) return {};
    if (mModel.Rest(mNow)) DrawAllAnew();
    Draw();
    const int w = mScreen.texture->width, h = mScreen.texture->height;
    Picture p{w, h, {}};
    glBindFramebuffer(GL_FRAMEBUFFER, mScreen.frame);
    p.pixels.resize(size_t(w) * h * 4);
    glReadPixels(0, 0, w, h, GL_RGBA, GL_UNSIGNED_BYTE, p.pixels.data());
    // GL gives the lowest row first. Of five rows, 0 and 4 trade places, then 1 and 3, and 2
    // stays.
    for (int row = 0; row < h / 2; ++row)
        std::swap_ranges(p.pixels.begin() + size_t(row) * w * 4, p.pixels.begin() + size_t(row + 1) * w * 4,
                         p.pixels.begin() + size_t(h - 1 - row) * w * 4);
    return p;
}

TexturePtr GlRenderer::CaptureTexture() {
    if (!HasDrawn()) return nullptr;
    if (mModel.Rest(mNow)) DrawAllAnew();
    Draw();
    Layer copy;
    copy.Make(mScreen.texture->width, mScreen.texture->height, mContext);
    Begin(copy.frame, mSize);
    mPainter.Fill(*mScreen.texture);
    // A Layer doesn't delete its framebuffer, and only the texture leaves here.
    glDeleteFramebuffers(1, &copy.frame);
    return std::move(copy.texture);
}

TexturePtr GlRenderer::CaptureBlurred() {
    if (!HasDrawn()) return nullptr;
    Draw();
    return Blur(mScreen, mPainter.GetPrograms(), mContext);
}

Renderer::Counts GlRenderer::GetCounts() const {
    Counts c;
    c.rebuilt = mTree.GetRebuilt();
    for (const DrawTree::List* l : mTree.GetLists()) {
        c.batches += static_cast<int>(l->batches.size());
        c.vertices += static_cast<int>(l->vertices.size());
    }
    return c;
}

}  // namespace cr::gl
