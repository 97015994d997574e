#pragma once
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/ref.h"

namespace cr {

template <class Signature>
class Delegate;

/// A callback that can be compared, and so taken back. Made from an object and its method, two delegates are equal
/// when both are the same; made from any other callable, only its copies are equal. A method is no longer called once
/// its object has ended. Copying never allocates.
template <class R, class... A>
class Delegate<R(A...)> {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template <class F>
    requires(!std::is_same_v<std::decay_t<F>, Delegate> && std::is_invocable_r_v<R, F&, A...>) Delegate(F f)
        : mCall(std::make_shared<Function<F>>(std::move(f))) {}

    template <class T, class C>
    requires std::is_base_of_v<C, T> Delegate(T* object, R (C::*method)(A...))
        : mCall(std::make_shared<Method<T, C>>(object, method)) {}

    explicit operator bool() const { return mCall != nullptr; }

    /// An empty delegate, or one whose object is gone, does nothing.
    R operator()(A... a) const {
        if (auto call = mCall) return call->Run(std::forward<A>(a)...);  // the copy outlives its own replacement
        if constexpr (!std::is_void_v<R>) return R();
    }

    friend bool operator==(const Delegate& a, const Delegate& b) {
        return a.mCall == b.mCall || (a.mCall && b.mCall && a.mCall->IsSame(*b.mCall));
    }

private:
    struct Call {
        virtual ~Call() = default;
        virtual R Run(A... a) = 0;
        virtual bool IsSame(const Call&) const { return false; }
    };

    template <class F>
    struct Function final : Call {
        explicit Function(F f) : f(std::move(f)) {}
        R Run(A... a) override { return f(std::forward<A>(a)...); }
        F f;
    };

    template <class T, class C>
    struct Method final : Call {
        static_assert(std::is_base_of_v<Tracked, T>, "whose methods are called later must be Tracked");
        Method(T* object, R (C::*method)(A...)) : object(object), method(method) {}
        R Run(A... a) override {
            if (T* p = object.Get()) return (p->*method)(std::forward<A>(a)...);
            if constexpr (!std::is_void_v<R>) return R();
        }
        bool IsSame(const Call& o) const override {
            auto* m = dynamic_cast<const Method*>(&o);
            return m && m->object == object && m->method == method;
        }
        Ref<T> object;
        R (C::*method)(A...);
    };

    std::shared_ptr<Call> mCall;
};

using Action = Delegate<void()>;

/// Listeners of one event. They may add and remove each other while it is raised: those registered at the start are
/// called, less those removed meanwhile. A copy of the owner starts without listeners.
template <class... A>
class Event {
public:
    using Listener = Delegate<void(A...)>;

    Event() = default;
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    void Add(Listener l) { mListeners.push_back(std::move(l)); }
    void Remove(const Listener& l) {
        for (auto& e : mListeners)
            if (e == l) {
                e = nullptr;
                break;
            }
        if (!mDepth) Sweep();
    }
    void Clear() {
        for (auto& e : mListeners) e = nullptr;
        if (!mDepth) Sweep();
    }
    /// Replaces every listener by this one.
    void Set(Listener l) {
        Clear();
        Add(std::move(l));
    }
    bool IsEmpty() const {
        for (auto& e : mListeners)
            if (e) return false;
        return true;
    }

    void operator()(A... a) {
        ++mDepth;
        for (size_t i = 0, n = mListeners.size(); i < n; ++i) {
            Listener l = mListeners[i];
            l(a...);
        }
        if (--mDepth == 0) Sweep();
    }

private:
    void Sweep() {
        std::erase_if(mListeners, [](const Listener& l) { return !l; });
    }

    std::vector<Listener> mListeners;
    int mDepth = 0;
};

}  // namespace cr
