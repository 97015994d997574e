/*
 * Builds the engine's parts, runs them frame by frame and takes them down again. Hooks may make
 * and end nodes during a frame, because new components wait in a start list and dead ones in lists
 * of their own, which Scene::Start and Scene::Free empty at fixed points of Frame. Run repeats
 * Frame at the wanted pace until Quit sets its flag, and a Meter on Frame's stack adds up costs
 * until TakeCosts hands them over. The constructor sets the global pointer behind Get and the
 * destructor clears it last, so only one engine may live at a time.
 */
#include "engine/engine.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <thread>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/count_new.h"
#include "engine/glyphs.h"
#include "engine/http.h"
#include "engine/input.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/pace.h"
#include "engine/platform.h"
#include "engine/renderer.h"
#include "engine/scene.h"
#include "engine/sound.h"
#include "engine/store.h"
#include "engine/this_machine.h"
#include "engine/tween.h"
#include "engine/widgets.h"
#include "engine/window.h"

namespace cr {
namespace {

Engine* gEngine = nullptr;

/// The source tree's assets, somewhere above the program.
std::string FindAssets() {
    namespace fs = std::filesystem;
    char* base = SDL_GetBasePath();
    fs::path start = base ? base : ".";
    SDL_free(base);
    std::error_code none;
    // From /a/build/bin this tries /a/build/bin/assets, /a/build/assets, /a/assets and /assets,
    // and takes the first that is a folder.
    for (fs::path p = fs::absolute(start, none); !p.empty(); p = p.parent_path()) {
        if (fs::is_directory(p / "assets", none)) return (p / "assets").string();
        // The root is its own parent, so without this the loop would never end.
        if (p == p.root_path()) break;
    }
    return {};
}

// Seconds of this thread's processor time. A frame that has used .010 before drawing draws at
// once; at .020 the renderer's Wait() is asked first, and drawing is left out if it says true.
constexpr double kLongWork = .015;

/// Adds up a frame, phase after phase.
class Meter {
public:
    explicit Meter(FrameCosts& costs) : mCosts(costs) {}
    // Charges the phase with the time since the previous End, or since the start. Ends at 2 ms and
    // 5 ms give 2 and 3. A phase may end more than once in a frame; its times add up.
    void End(FrameCosts::ePhase phase) {
        const double now = GetSeconds(CLOCK_MONOTONIC);
        mCosts.seconds[phase] += now - std::exchange(mLast, now);
    }
    double GetWork() const { return GetSeconds(CLOCK_THREAD_CPUTIME_ID) - mWorked; }
    ~Meter() {
        ++mCosts.frames;
        // Clock time up to the last End, sleeping and waiting included, whereas mostWork counts
        // only processor time of this thread.
        mCosts.longest = std::max(mCosts.longest, mLast - mStart);
        mCosts.mostWork = std::max(mCosts.mostWork, GetWork());
        const long news = GetNewCount() - mNews;
        mCosts.allocations += news;
        mCosts.mostAllocations = std::max(mCosts.mostAllocations, news);
    }

private:
    FrameCosts& mCosts;
    const double mStart = GetSeconds(CLOCK_MONOTONIC);
    double mLast = mStart;
    const double mWorked = GetSeconds(CLOCK_THREAD_CPUTIME_ID);
    const long mNews = GetNewCount();
};

}  // namespace

Clocks Clocks::System() {
    using namespace std::chrono;
    Clocks c;
    c.real = [start = steady_clock::now()] { return duration<double>(steady_clock::now() - start).count(); };
    c.utcMillis = [] { return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count(); };
    return c;
}

// --- Scene

void Engine::Scene::Start() {
    // The size is read anew each round, so what an OnStart adds to the list is started in the same
    // pass. An index survives the list growing; an iterator would not.
    for (size_t i = 0; i < starts.size(); ++i) {
        Component* c = starts[i];
        if (!c->mRunning || c->mStarted) continue;
        c->mStarted = true;
        c->OnStart();
    }
    starts.clear();
}

// The length is fixed at the start: components added by a hook wait for the next walk. Null
// entries are gaps, which Free closes later.
void Engine::Scene::Walk(std::vector<Component*>& list, void (Component::*hook)()) {
    for (size_t i = 0, n = list.size(); i < n; ++i)
        if (Component* c = list[i]) (c->*hook)();
}

void Engine::Scene::Free() {
    while (!deadNodes.empty() || !deadComponents.empty()) {
        for (bool more = true; more;) {  // their hooks may put more below a node that was already looked at
            more = false;
            for (size_t i = 0; i < deadNodes.size(); ++i)
                while (deadNodes[i]->GetChildCount()) {
                    deadNodes[i]->GetChild(0)->Destroy();
                    more = true;
                }
        }
        // These lists are cleared of dead components while IsAlive can still be asked, before the
        // memory goes.
        std::erase_if(starts, [](Component* c) { return !c->IsAlive(); });
        // A routine that is stepping has its own code on the stack, so it stays for a later pass.
        std::erase_if(routines, [](auto& r) { return !r->IsAlive() && !r->stepping; });
        // Destructors may destroy more.
        freedNodes.swap(deadNodes);
        // Swapped out first, so that destructors add to the dead lists and not to the ones being
        // emptied; the outer loop then takes another round.
        freedComponents.swap(deadComponents);
        freedComponents.clear();
        for (Node* n : freedNodes) delete n;
        freedNodes.clear();
    }
    // The same swap for kept objects: letting one go may keep another, which the next round
    // releases.
    for (std::vector<std::shared_ptr<const void>> gone; !kept.empty(); gone.clear()) gone.swap(kept);
    std::erase_if(routines, [](auto& r) { return !r->IsAlive() && !r->stepping; });
    if (!std::exchange(hasGaps, false)) return;
    // Closing gaps moves later entries, so each component's stored index is written again. In [a,
    // null, b], b goes from 2 to 1.
    auto close = [](std::vector<Component*>& list, int Component::*at) {
        std::erase(list, nullptr);
        for (size_t i = 0; i < list.size(); ++i) list[i]->*at = static_cast<int>(i);
    };
    close(updates, &Component::mUpdateAt);
    close(lateUpdates, &Component::mLateUpdateAt);
}

template <class F>
void Engine::Scene::Tell(F f) {
    // The buffer is shared, so a Tell from inside a hook appends behind the entries of the outer
    // one and handles only its own.
    size_t from = calls.size();
    for (Node* n : roots) n->CollectInChildren(calls);
    // Whether a component runs is asked just before its call, since an earlier hook may have
    // stopped it.
    Call(from, [&](Component* c) {
        if (c->mRunning) f(c);
    });
}

// --- Engine

Engine::Engine(EngineConfig config)
    : mConfig(std::move(config)),
      mScreen(mConfig.width, mConfig.height),
      mRandom(mConfig.clocks.seed ? mConfig.clocks.seed : std::random_device()()),
      mScene(std::make_unique<Scene>()) {
    gEngine = this;
    RegisterEngineWidgets();
    mScene->prototypes = new Node("Prototypes");
    if (mConfig.assetFolder.empty()) mConfig.assetFolder = FindAssets();
    mStore = std::make_unique<Store>(mConfig.dataFolder.empty() ? "" : mConfig.dataFolder + "/settings");
    if (mConfig.drawing != EngineConfig::eNone) {
        mWindow = Window::Open(mConfig, *mStore);
        // The size the window really got replaces the configured one, which stands when there is
        // no window.
        if (mWindow) mScreen = mWindow->GetSize();
    }
    mAssets = std::make_unique<Assets>(mConfig.assetFolder);
    mHttp = std::make_unique<Http>();
    mSound = std::make_unique<Sound>(mConfig.sound);
    mRenderer = Renderer::Make(mConfig, mWindow.get());
    mGlyphs = std::make_unique<Glyphs>(*this);
    mLayout = std::make_unique<Layout>();
    mTweens = std::make_unique<Tweens>();
    mInput = std::make_unique<Input>();
}

Engine::~Engine() {
    Quit();
    // Hooks and destructors still find the whole engine.
    mScene->ending = true;
    // Hooks may add roots while others end, so the list is looked at afresh each time.
    while (!mScene->roots.empty()) {
        mScene->roots.back()->Destroy();
        mScene->Free();
    }
    mScene->prototypes->Destroy();
    mScene->Free();
    // Written out because the members' own reverse order would end the renderer before the assets.
    mInput.reset();
    mTweens.reset();
    mLayout.reset();
    mGlyphs.reset();
    mSound.reset();
    mHttp.reset();
    mAssets.reset();  // its pages go before what drew them
    mRenderer.reset();
    mStore.reset();
    mWindow.reset();
    mScene.reset();
    DropPosted();
    gEngine = nullptr;
}

// An engine must exist; ask Exists() where that is uncertain.
Engine& Engine::Get() {
    return *gEngine;
}

bool Engine::Exists() {
    return gEngine;
}

void Engine::Frame(double seconds) {
    if (mScene->inFrame) {
        LogError("A frame was asked for from inside a frame");
        return;
    }
    mScene->inFrame = true;
    Meter meter(mCosts);
    // Written this way round so that NaN becomes 0 too, along with negative times.
    if (!(seconds > 0)) seconds = 0;
    ++mFrameCount;
    mDelta = static_cast<float>(seconds * mTimeScale);
    mTime += seconds * mTimeScale;

    if (mWindow) mWindow->Poll();
    RunPosted();
    mHttp->Frame();
    mAssets->Frame();
    mInput->Frame();
    meter.End(FrameCosts::eInput);
    // Before the updates, so that OnStart comes before a component's first OnUpdate.
    mScene->Start();
    mScene->Walk(mScene->updates, &Component::OnUpdate);
    mScene->RunRoutines(false);
    meter.End(FrameCosts::eGame);
    // Tweens get scaled and unscaled time: at scale .5, a frame of .02 s gives .01 and .02.
    mTweens->Frame(mDelta, static_cast<float>(seconds));
    meter.End(FrameCosts::eTweens);
    mScene->Start();  // what was made in this frame is drawn in it
    mScene->Walk(mScene->lateUpdates, &Component::OnLateUpdate);
    meter.End(FrameCosts::eGame);
    mLayout->Frame();
    meter.End(FrameCosts::eLayout);
    mGlyphs->Frame();
    // Making a new screen and writing all its texts are two frames' work.
    if (meter.GetWork() < kLongWork || !mRenderer->Wait()) mRenderer->Frame();
    meter.End(FrameCosts::eDrawing);
    mScene->RunRoutines(true);
    mSound->Frame();
    // Nodes ended during the frame keep their memory until here, so pointers held by running hooks
    // stay valid.
    mScene->Free();
    mStore->Frame();
    meter.End(FrameCosts::eRest);
    mScene->inFrame = false;
}

FrameCosts Engine::TakeCosts() {
    const double now = GetSeconds(CLOCK_PROCESS_CPUTIME_ID);
    // Processor time of all threads in the process since the last call; the first call counts from
    // the program's start.
    mCosts.processor = now - std::exchange(mProcessorTime, now);
    return std::exchange(mCosts, {});
}

void Engine::Run() {
    using namespace std::chrono;
    auto last = steady_clock::now(), next = last;
    while (!mQuitting) {
        auto now = steady_clock::now();
        Frame(duration<double>(now - last).count());
        last = now;
        const auto step = duration_cast<steady_clock::duration>(duration<double>(GetPace(*this)));
        // With a step of 10 ms, a frame due at 100 that ends at 150 gives max(110, 140) = 140,
        // already past, so the next starts at once. The lag is never more than one step.
        next = std::max(next + step, steady_clock::now() - step);  // after a long frame there is nothing to catch up
        std::this_thread::sleep_until(next);
    }
}

void Engine::Quit() {
    // The flag is set before anyone is told, so an OnQuit that calls Quit again returns here.
    if (std::exchange(mQuitting, true)) return;
    mScene->Tell([](Component* c) { c->OnQuit(); });
}

int Engine::Random(int from, int below) {
    // The distribution includes both ends, hence below - 1: Random(1, 7) gives 1 to 6. An empty
    // range gives from.
    return below > from ? std::uniform_int_distribution<int>(from, below - 1)(mRandom) : from;
}

void Engine::SetPaused(bool paused) {
    if (std::exchange(mPaused, paused) == paused) return;
    if (paused) mInput->CancelPress();  // its release will not be heard
    mScene->Tell([paused](Component* c) { c->OnPause(paused); });
    // Comes after the hooks, so that what they store in OnPause is saved too.
    if (paused) mStore->Save();  // the system may end the program without a word
}

void Engine::SetFocused(bool focused) {
    if (std::exchange(mFocused, focused) == focused) return;
    if (!focused) mInput->CancelPress();  // its release goes to another window
    mScene->Tell([focused](Component* c) { c->OnFocus(focused); });
}

void Engine::SetScreenSize(int width, int height) {
    // At least one pixel each way: 0 x 600 becomes 1 x 600.
    Vec2 size(std::max(width, 1), std::max(height, 1));
    if (size == mScreen) return;
    mScreen = size;
    mRenderer->Resize(static_cast<int>(size.x), static_cast<int>(size.y));
    std::vector<Canvas*> canvases;
    for (Node* n : mScene->roots) n->CollectInChildren(canvases, true);
    // Canvases fit the new size first, then the layout settles, so listeners of the event find
    // finished positions.
    for (Canvas* c : canvases) c->Fit();
    mLayout->Settle();
    mOnScreenSize();
}

void Engine::SetMostRows(int rows) {
    if (mWindow) mWindow->SetMostRows(rows);
    const Vec2 size = mWindow ? mWindow->GetSize() : Window::Reduce(mScreen, rows);
    SetScreenSize(static_cast<int>(size.x), static_cast<int>(size.y));
}

const std::vector<Node*>& Engine::GetRoots() const {
    return mScene->roots;
}

void Engine::ClearScene() {
    // A copy, since Destroy may change the list. Its pointers hold because nodes are freed only in
    // Scene::Free; the parent is checked again in case a hook has moved a node.
    auto roots = mScene->roots;
    for (Node* n : roots)
        if (!n->IsKeptAcrossScenes() && !n->GetParent()) n->Destroy();
}

void Engine::KeepUntilFrameEnd(std::shared_ptr<const void> object) {
    mScene->kept.push_back(std::move(object));
}

Node* Engine::GetPrototypes() {
    return mScene->prototypes;
}

}  // namespace cr
