/*
 * Steps the coroutines that components start. Each job is a stack of handles in the scene's shared
 * list: StartRoutine adds one and takes its first step at once, RunRoutines goes on with those
 * whose wait is over, and Step resumes the top of the stack. A job stopped during its own step is
 * marked as ended first and taken apart only when that step returns.
 */
#include "engine/routine.h"

#include <algorithm>

#include "engine/log.h"
#include "engine/scene.h"

namespace cr {

// Returning normally brings the coroutine to its final suspension, so Step finds it done and goes
// on with the routine that waited for it.
void Routine::promise_type::unhandled_exception() {
    try {
        throw;
    } catch (const std::exception& e) {
        WriteLog(eLogLevel::eException, fmt::format("A routine ended: {}", e.what()));
    } catch (...) {
        WriteLog(eLogLevel::eException, "A routine ended by an unknown exception");
    }
}

void RoutineRef::Running::Step() {
    stepping = true;
    while (IsAlive()) {
        Routine::Handle top = stack.back();
        top.resume();
        if (!IsAlive()) break;
        if (top.done()) {
            stack.pop_back();
            top.destroy();
            if (stack.empty()) Stop();
            continue;
        }
        Wait& wait = top.promise().wait;
        if (wait.kind == Wait::eRoutine) {
            // The handle moves to the stack, which now owns it; if it also stayed in the wait,
            // Drop would destroy it twice.
            if (wait.inner) stack.push_back(std::exchange(wait.inner, {}));
            continue;
        }
        since = Engine::Get().GetFrameCount();
        due = Engine::Get().GetTime() + wait.seconds;
        break;
    }
    stepping = false;
    if (!IsAlive()) Drop();
}

void RoutineRef::Running::Stop() {
    if (!IsAlive()) return;
    EndLife();
    --owner->mRoutines;
    if (!stepping) Drop();
}

void RoutineRef::Running::Drop() {
    while (!stack.empty()) {
        Routine::Handle top = stack.back();
        stack.pop_back();
        if (auto inner = top.promise().wait.inner) inner.destroy();  // asked for in its last step
        top.destroy();
    }
}

bool RoutineRef::IsRunning() const {
    return mRunning.Get();
}

void RoutineRef::Stop() {
    if (auto* r = mRunning.Get()) r->Stop();
}

RoutineRef Component::StartRoutine(Routine r) {
    RoutineRef ref;
    if (!IsAlive() || !mNode || !mNode->IsActive()) return ref;
    auto running = std::make_unique<RoutineRef::Running>();
    auto* raw = running.get();
    raw->owner = this;
    raw->stack.push_back(r.Release());
    ++mRoutines;
    ref.mRunning = raw;
    Engine::Get().mScene->routines.push_back(std::move(running));
    raw->Step();
    return ref;
}

void Component::StopAllRoutines() {
    auto& all = Engine::Get().mScene->routines;
    // Dropping a routine may start another one: that one stays.
    for (size_t i = 0, n = all.size(); i < n && mRoutines; ++i)
        if (all[i]->owner == this) all[i]->Stop();
}

void Engine::Scene::RunRoutines(bool endOfFrame) {
    Engine& engine = Engine::Get();
    for (size_t i = 0, n = routines.size(); i < n; ++i) {
        RoutineRef::Running& r = *routines[i];
        if (!r.IsAlive() || r.stepping) continue;
        const Wait& wait = r.stack.back().promise().wait;
        if ((wait.kind == Wait::eEndOfFrame) != endOfFrame) continue;
        // Apart from EndOfFrame, a wait cannot end in the frame it began in, so even Seconds(0)
        // takes one frame.
        if (!endOfFrame && r.since == engine.GetFrameCount()) continue;
        // A tenth of a second is three frames, whatever the sum of the deltas rounds to.
        if (wait.kind == Wait::eSeconds && r.due > engine.GetTime() + 1e-4) continue;
        if (wait.kind == Wait::eUntil) {
            // Calls a copy, because the condition may stop this very routine, which destroys the
            // promise that holds the original.
            auto condition = wait.condition;
            if (!condition() || !r.IsAlive()) continue;
        }
        r.Step();
    }
}

}  // namespace cr
