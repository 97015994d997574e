#include "engine/gl_renderer.h"

#include <dlfcn.h>
#include <link.h>

#include <chrono>
#include <cstring>

#include "engine/engine.h"
#include "engine/gl/blur.h"
#include "engine/gl/model.h"
#include "engine/gl/pages.h"
#include "engine/gl/software.h"
#include "engine/window.h"

namespace cr {
namespace {

using namespace gl;
using Clock = std::chrono::steady_clock;

/// An unchanged frame isn't shown again, save now and then: a window can lose its picture to another.
constexpr int kIdleFrames = 15;
constexpr float kCalmScreens = 1.5f;
constexpr size_t kWakePerFrame = 4 << 20;
constexpr auto kLongPart = std::chrono::milliseconds(8);  ///< of a frame

/// Mesa's driver is a library that goes and comes with every context, which takes longer than all else about one, and
/// loses some memory each time.
void KeepDriver() {
#ifdef __GLIBC__
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
            if (std::strstr(library->dlpi_name, "_dri.so"))
                dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
#endif
}

/// What is on the screen stays here too, so that only what changes need be drawn.
class GlRenderer : public Renderer {
public:
    GlRenderer(Window& window, bool shown) : mWindow(window), mShown(shown), mSize(window.GetSize()) {
        KeepDriver();
        if (mSoftware && shown) mSoftware->window = WindowCopy::Find(window);
        glEnable(GL_BLEND);
    }

    void Resize(int width, int height) override {
        mSize = Vec2(width, height);
        mIsStale = true;
    }

    void SetMultisampling(int samples) override {
        GLint most = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        mSamples = std::clamp(samples, 0, static_cast<int>(most));
        mTree.SetSmooth(mSamples > 0);
        mIsStale = true;
    }

    // --- Textures

    TexturePtr MakeTexture(const Picture& p, bool smooth) override {
        auto t = std::make_shared<GlTexture>(std::max(p.width, 1), std::max(p.height, 1), smooth, mContext);
        if (mSoftware) mSoftware->memory.Use(size_t{4} * p.width * p.height);
        mFiller.Fill(*t, 0, 0, p);
        return t;
    }

    TexturePtr MakePage(int width, int height, Reader read) override {
        return mPages.Make(width, height, mContext, std::move(read));
    }

    bool Wake(const TexturePtr& t) override { return mPages.WakeEarly(static_cast<GlTexture&>(*t)); }

    void Update(const TexturePtr& t, int x, int y, const Picture& part) override {
        mSoftware ? mSoftware->Fill(t, x, y, part) : mFiller.Fill(*t, x, y, part);
    }

    // --- The frame

    void Frame() override {
        mWaits = false;
        const auto begin = Clock::now();
        if (mSoftware) mSoftware->memory.Fill();
        mPages.NextFrame();
        if (mWindow.TakeExposed()) ShowAllAgain();
        ShowLast();
        mTree.Update(std::exchange(mTreeChanged, false));
        FindChanges();
        FollowModel();
        if (!HasNews()) return;
        // What changed is drawn with the next frame.
        if (mLazy || mWindow.IsMinimised() || !IsReady(begin)) return;
        mIdle = 0;
        Rehearse();
        if (!DrawHalf()) {
            Draw();
            Present();
        }
        Flush();
    }

    Picture Capture() override {
        if (!HasDrawn()) return {};
        SmoothModel();
        Draw();
        const int w = mScreen.texture->width, h = mScreen.texture->height;
        Picture p{w, h, {}};
        glBindFramebuffer(GL_FRAMEBUFFER, mScreen.frame);
        p.pixels.resize(size_t(w) * h * 4);
        glReadPixels(0, 0, w, h, GL_RGBA, GL_UNSIGNED_BYTE, p.pixels.data());
        for (int row = 0; row < h / 2; ++row)
            std::swap_ranges(p.pixels.begin() + size_t(row) * w * 4, p.pixels.begin() + size_t(row + 1) * w * 4,
                             p.pixels.begin() + size_t(h - 1 - row) * w * 4);
        return p;
    }

    TexturePtr CaptureTexture() override {
        if (!HasDrawn()) return nullptr;
        SmoothModel();
        Draw();
        Layer copy;
        copy.Make(mScreen.texture->width, mScreen.texture->height, mContext);
        Begin(copy.frame, mSize);
        mPainter.Fill(*mScreen.texture);
        glDeleteFramebuffers(1, &copy.frame);
        return std::move(copy.texture);
    }

    TexturePtr CaptureBlurred() override {
        if (!HasDrawn()) return nullptr;
        Draw();
        return Blur(mScreen, mPainter.GetPrograms(), mContext);
    }

    Counts GetCounts() const override {
        Counts c;
        c.rebuilt = mTree.GetRebuilt();
        for (const DrawTree::List* l : mTree.GetLists()) {
            c.batches += static_cast<int>(l->batches.size());
            c.vertices += static_cast<int>(l->vertices.size());
        }
        return c;
    }

private:
    using Cut = Scene::Cut;

    /// What a frame that is to be drawn waits for. The first one has read fonts: compiling the first program would make
    /// it twice as long. Writing a new screen's texts, waking its pages and drawing it are a frame's work each; no
    /// picture waits twice for this.
    enum ePace { eFirst, eOnTime, eLate };

    // --- What is to be drawn

    void DrawAllAnew() {
        mChanged.Add(kWholeScreen);
        mLowest = {};
    }

    void FindChanges() {
        mCamerasByDepth = mCameras;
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
        mIsStale |= mScreen.Make(static_cast<int>(mSize.x), static_cast<int>(mSize.y), mContext);
        mIsStale |= mModel.Find(mNow, mSize, mSamples, mContext);
        if (std::exchange(mIsStale, false)) DrawAllAnew();
    }

    /// Whether the model moves on, or rests after that.
    void FollowModel() {
        const bool moves = DoesModelChange();
        if (std::exchange(mModel.moved, moves) && moves) {
            mModel.state = Model::eRough;
            mModel.end = {};
        } else {
            SmoothModel();
        }
        if (mSoftware && mLowest < mSoftware->calm.end) mSoftware->calm.end = {};
    }

    /// As a whole.
    bool DoesModelChange() const { return mLowest < mModel.end && mChanged.IsAll(); }

    void SmoothModel() {
        if (mModel.state != Model::eRough) return;
        mModel.state = Model::eStill;
        mModel.end = mNow.FindModel().first;
        DrawAllAnew();
        if (mSoftware) mSoftware->calm.end = {};
    }

    bool HasNews() {
        if (!mChanged.IsEmpty() || mModel.state == Model::eHalf) return true;
        if (++mIdle < kIdleFrames) return false;
        ShowAllAgain();
        return true;
    }

    /// Else a later frame draws what changed: this one has done enough, or the last ones are still being drawn.
    bool IsReady(Clock::time_point begin) {
        const bool isNewScreen = mChanged.IsAll() && (mTree.GetRebuilt() || Pages::HasSleeper(mNow.lists));
        auto isLate = [&] {
            if (!isNewScreen || mPace == eLate || Clock::now() - begin <= kLongPart) return false;
            mPace = eLate;
            return true;
        };
        if (isLate() || !mPages.Wake(mNow.lists, kWakePerFrame) || isLate()) return false;
        if (mSoftware && mSoftware->IsBusy(mSoftware->window || mModel.state == Model::eHalf || mSoftware->HasParts() ||
                                           mLowest < mModel.end))
            return false;
        const bool isFirst = std::exchange(mPace, eOnTime) == eFirst;
        return !isFirst || !mSoftware || !mSoftware->HasParts();
    }

    // --- Drawing

    /// All that changed since the last time. The rest is still right.
    void Draw() {
        const bool isHalf = mModel.state == Model::eHalf;
        if (mChanged.IsEmpty() && !isHalf) return;
        mPages.Wake(mNow.lists, SIZE_MAX);
        Send();
        DrawTree::Boxes all;
        all.Add(kWholeScreen);
        if (isHalf) mModel.state = Model::eStill;
        if (isHalf && mModel.end > Cut{}) mModel.Smooth(mSize, all);
        if (mLowest < mModel.end) {
            mModel.Draw(mPainter, mNow, mSize, mChanged);
            mModel.Smooth(mSize, mChanged);
        }
        if (isHalf) mChanged = all;
        glEnable(GL_SCISSOR_TEST);
        Begin(mScreen.frame, mSize);
        for (const DrawTree::Box& b : mChanged) {
            const Area part = Area::Of(b, mSize);
            if (part.IsEmpty()) continue;
            SetScissor(part);
            const Cut from = DrawGround();
            mPainter.Draw(mNow, mSize, from, Scene::kEnd, part);
            if (mSoftware) mSoftware->calm.pixels += (part.max.x - part.min.x) * (part.max.y - part.min.y);
        }
        if (mSoftware) KeepCalm();
        glDisable(GL_SCISSOR_TEST);
        if (mSoftware && mSoftware->window)
            for (const DrawTree::Box& b : mChanged) mSoftware->window->Add(b);
        mChanged.Clear();
        mLowest = Scene::kEnd;
    }

    void Send() {
        if (mSoftware) mSoftware->FillNow(mFiller);
        for (auto& list : mTree.GetAllLists()) Painter::Send(*list);
    }

    /// What there is a picture of, as far up as it reaches. Returns from where on the rest is to be drawn.
    Cut DrawGround() {
        if (mSoftware && mSoftware->calm.end > mModel.end) {
            mPainter.Fill(*mSoftware->calm.picture.texture);
            return mSoftware->calm.end;
        }
        if (mModel.end > Cut{}) {
            mPainter.Fill(*mModel.picture.texture);
        } else {
            glClearColor(0, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        return mModel.end;
    }

    /// Makes a picture of what lies below all that moved for some time, when that will soon have paid.
    void KeepCalm() {
        Software::Calm& calm = mSoftware->calm;
        calm.lowestChange = std::min(calm.lowestChange, mLowest);
        if (calm.pixels <= kCalmScreens * mSize.x * mSize.y) return;
        const Cut end = std::exchange(calm.lowestChange, Scene::kEnd), from = std::max(calm.end, mModel.end);
        calm.pixels = 0;
        if (end <= from) return;
        const Area all{{0, 0}, mSize};
        calm.picture.Make(all.max.x, all.max.y, mContext);
        Begin(calm.picture.frame, mSize);
        SetScissor(all);
        if (calm.end <= mModel.end) DrawGround();
        mPainter.Draw(mNow, mSize, from, end, all);
        calm.end = end;
    }

    // --- What only a processor does

    void Rehearse() {
        if (!mSoftware || mChanged.IsAll()) return;
        const DrawTree::List* list = mSoftware->GetRehearsal(mTree);
        if (!list) return;
        mModel.MakeTargets(mSize, mSamples, mContext);
        mSoftware->Rehearse(*list, mPainter.GetPrograms(), mScreen, mModel.picture, mModel.samples, mContext);
    }

    /// Smoothing a whole model would wait until it is drawn: the rest comes with the next frame.
    bool DrawHalf() {
        if (!mSoftware || mModel.state == Model::eHalf || !DoesModelChange()) return false;
        Send();
        mModel.Draw(mPainter, mNow, mSize, mChanged);
        mModel.state = Model::eHalf;
        mSoftware->calm.lowestChange = {};
        mChanged.Clear();
        mLowest = Scene::kEnd;
        return true;
    }

    // --- Into the window

    void ShowAllAgain() {
        mIdle = kIdleFrames;
        if (mSoftware && mSoftware->window) mSoftware->window->Add(kWholeScreen);
    }

    void ShowLast() {
        if (mSoftware && mSoftware->window && mSoftware->IsLastDone())
            mSoftware->window->Show(mScreen, mSize, mContext);
    }

    void Present() {
        if (!mShown || (mSoftware && mSoftware->window)) return;
        const Window::Part shown = mWindow.GetShownPart();
        constexpr GLfloat kBars[] = {0, 0, 0, 1};
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glClearBufferfv(GL_COLOR, 0, kBars);
        Copy(mScreen.frame, mSize, 0, {shown.width, shown.height}, {shown.x, shown.y});
        mWindow.Present();
    }

    void Flush() {
        if (mSoftware) mSoftware->FrameIsOnItsWay();
        glFlush();
    }

    /// With a frame that was put off.
    bool HasDrawn() {
        if (mWaits) Frame();
        return mScreen.frame;
    }

    Window& mWindow;
    const bool mShown;
    const Context mContext = std::make_shared<int>();
    const std::unique_ptr<Software> mSoftware = Software::Find();  ///< none: a graphics card draws
    /// The processor reads every texture of a batch at every pixel.
    DrawTree mTree{mSoftware ? 1 : DrawTree::kSlots, mSoftware ? .25f : 0};
    Painter mPainter{mSoftware != nullptr};
    Filler mFiller;
    Pages mPages{mTree, mFiller, mSoftware ? &mSoftware->memory : nullptr};
    std::vector<Camera*> mCamerasByDepth;
    Scene mNow, mNext;
    Vec2 mSize;
    Layer mScreen;
    Model mModel;
    int mSamples = 0;
    DrawTree::Boxes mChanged;  ///< since the last frame that was drawn
    Cut mLowest = Scene::kEnd;
    bool mIsStale = true;  ///< all has changed
    ePace mPace = eFirst;
    int mIdle = 0;  ///< frames without news
};

}  // namespace

std::unique_ptr<Renderer> MakeGlRenderer(Window& window, bool shown) {
    window.MakeCurrent();
    return std::make_unique<GlRenderer>(window, shown);
}

}  // namespace cr
