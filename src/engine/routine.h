#pragma once
#include <coroutine>
#include <exception>
#include <memory>

#include "engine/delegate.h"
#include "engine/ref.h"

namespace cr {

/// A step-by-step job of a component, run with Component::StartRoutine:
///     Routine Deal() { for (auto& c : mCards) { Fly(c); co_await Seconds(0.1f); } }
/// It waits with co_await for NextFrame(), Seconds(n), EndOfFrame(), Until(condition) or another Routine. Parameters
/// must be values: references outlive their call.
class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle h) : mHandle(h) {}
    Routine(Routine&& o) noexcept : mHandle(std::exchange(o.mHandle, {})) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (mHandle) mHandle.destroy();
    }
    Handle Release() { return std::exchange(mHandle, {}); }

private:
    Handle mHandle;
};

/// What a suspended routine waits for; read by the engine after every step.
struct Wait {
    enum eKind { eNextFrame, eSeconds, eEndOfFrame, eUntil, eRoutine } kind = eNextFrame;
    float seconds = 0;
    Delegate<bool()> condition;
    Routine::Handle inner;
};

struct Routine::promise_type {
    Wait wait;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();  ///< logged; the routine ends

    struct Pause {
        promise_type* p;
        bool await_ready() const noexcept { return false; }
        void await_suspend(Handle) const noexcept {}
        void await_resume() const noexcept {}
    };
    Pause await_transform(Wait w) {
        wait = std::move(w);
        return {this};
    }
    /// Runs the other routine to its end first.
    Pause await_transform(Routine&& r) {
        wait = {Wait::eRoutine, 0, {}, r.Release()};
        return {this};
    }
};

inline Wait NextFrame() {
    return {};
}
inline Wait Seconds(float s) {
    return {Wait::eSeconds, s, {}, {}};
}  ///< game time; at least one frame
inline Wait EndOfFrame() {
    return {Wait::eEndOfFrame, 0, {}, {}};
}
/// Give a name to a condition that owns something, before co_await: GCC 12 destroys such a temporary twice.
inline Wait Until(Delegate<bool()> condition) {
    return {Wait::eUntil, 0, std::move(condition), {}};
}

/// A running routine. Harmless once it has ended.
class RoutineRef {
public:
    RoutineRef() = default;
    bool IsRunning() const;
    /// Called from inside the routine, its current step still finishes.
    void Stop();

private:
    friend class Engine;
    friend class Component;
    struct Running;
    Ref<Running> mRunning;
};

}  // namespace cr
