#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <random>
#include <string>

#include "engine/delegate.h"
#include "engine/frame_costs.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/routine.h"

namespace cr {

class Assets;
class Glyphs;
class Http;
class Input;
class Layout;
class Renderer;
class Sound;
class Store;
class Tweens;
class Window;

/// Where time and chance come from. Tests turn them by hand.
struct Clocks {
    std::function<double()> real;        ///< seconds since the start, steady
    std::function<int64_t()> utcMillis;  ///< since 1970
    uint64_t seed = 0;                   ///< 0: from the system
    static Clocks System();
};

struct EngineConfig {
    int width = 1280, height = 720;  ///< of the window or target, in pixels
    enum eDrawing { eNone, eOffscreen, eWindow } drawing = eNone;
    bool sound = false;
    std::string assetFolder;  ///< the source tree's assets/; found beside the program when empty
    std::string dataFolder;   ///< settings, caches, logs; none: nothing is stored
    std::string title = "Card Room";
    Clocks clocks = Clocks::System();
};

/// Runs everything. There is one at a time; what it owns ends with it.
class Engine {
public:
    explicit Engine(EngineConfig config = {});
    ~Engine();
    Engine(const Engine&) = delete;

    static Engine& Get();
    static bool Exists();

    /// One frame: input, per-frame hooks, routines in start order, tweens, late hooks, layout, drawing,
    /// end-of-frame routines, freeing. The window loop, tests and benchmarks all call this.
    void Frame(double seconds);
    /// Frames at the target rate, in real time, until Quit.
    void Run();
    void Quit();
    bool IsQuitting() const { return mQuitting; }

    /// What frames took since this was last asked.
    FrameCosts TakeCosts();

    int64_t GetFrameCount() const { return mFrameCount; }
    float GetDeltaTime() const { return mDelta; }  ///< of this frame, scaled
    double GetTime() const { return mTime; }       ///< game time, the sum of the deltas
    double GetRealTime() const { return mConfig.clocks.real(); }
    int64_t GetUtcMillis() const { return mConfig.clocks.utcMillis(); }
    void SetTimeScale(float s) { mTimeScale = s; }
    /// From now on, real time is the sum of the frames, too.
    void HoldRealTime() {
        mConfig.clocks.real = [this, before = GetRealTime() - mTime] { return before + mTime; };
    }
    std::mt19937_64& GetRandom() { return mRandom; }
    int Random(int from, int below);  ///< from <= result < below

    /// The application went to the background, or lost the focus; every active component hears of it.
    void SetPaused(bool paused);
    void SetFocused(bool focused);

    const EngineConfig& GetConfig() const { return mConfig; }
    /// False when one was asked for and there is none: the log says why.
    bool HasScreen() const { return mWindow != nullptr; }
    Vec2 GetScreenSize() const { return mScreen; }  ///< pixels
    void SetScreenSize(int width, int height);
    /// A finer screen is drawn with this many rows of pixels, and stretched. 0: as it is.
    void SetMostRows(int rows);
    Event<>& OnScreenSize() { return mOnScreenSize; }

    const std::vector<Node*>& GetRoots() const;
    /// Ends every top node that is not kept across scenes.
    void ClearScene();
    /// Objects that are no nodes end inside their own methods too: their memory lasts until the frame ends.
    void KeepUntilFrameEnd(std::shared_ptr<const void> object);
    /// A hidden place for templates: below it no hook runs, not even OnCreate, and nothing draws or is found.
    Node* GetPrototypes();

    // The engine's parts; their headers say what they do.
    Assets& GetAssets() { return *mAssets; }
    Glyphs& GetGlyphs() { return *mGlyphs; }
    Http& GetHttp() { return *mHttp; }
    Input& GetInput() { return *mInput; }
    Layout& GetLayout() { return *mLayout; }
    Renderer& GetRenderer() { return *mRenderer; }
    Sound& GetSound() { return *mSound; }
    Store& GetStore() { return *mStore; }
    Tweens& GetTweens() { return *mTweens; }

private:
    friend class Node;
    friend class Component;
    friend class RoutineRef;
    struct Scene;  ///< nodes, hook lists, routines, what waits to be freed

    EngineConfig mConfig;
    Vec2 mScreen;
    double mTime = 0;
    float mDelta = 0, mTimeScale = 1;
    int64_t mFrameCount = 0;
    FrameCosts mCosts;
    double mProcessorTime = 0;  ///< when mCosts began
    bool mQuitting = false, mPaused = false, mFocused = true;
    std::mt19937_64 mRandom;
    Event<> mOnScreenSize;

    std::unique_ptr<Scene> mScene;
    std::unique_ptr<Window> mWindow;
    std::unique_ptr<Store> mStore;
    std::unique_ptr<Assets> mAssets;
    std::unique_ptr<Http> mHttp;
    std::unique_ptr<Sound> mSound;
    std::unique_ptr<Renderer> mRenderer;
    std::unique_ptr<Glyphs> mGlyphs;
    std::unique_ptr<Layout> mLayout;
    std::unique_ptr<Tweens> mTweens;
    std::unique_ptr<Input> mInput;
};

}  // namespace cr
