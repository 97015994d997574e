#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace cr {

/// Base of everything that may end while others still know it. Game thread only.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}  // a copy is another life
    Tracked& operator=(const Tracked&) { return *this; }

    /// False from the moment of destruction, although the memory may last until the frame ends.
    bool IsAlive() const { return !mEnded; }

protected:
    virtual ~Tracked() {
        EndLife();
        if (mLife) mLife->Drop();
    }

    /// Every Ref reads as none from here on. Derived classes that die later than they disappear call it early.
    void EndLife() {
        mEnded = true;
        if (mLife) mLife->alive = false;
    }

private:
    template <class T>
    friend class Ref;

    struct Life {
        uint32_t refs = 1;
        bool alive = true;
        void Drop() {
            if (--refs == 0) delete this;
        }
    };

    Life* GetLife() const {
        if (!mLife) {
            mLife = new Life;
            mLife->alive = !mEnded;
        }
        return mLife;
    }

    mutable Life* mLife = nullptr;
    bool mEnded = false;
};

/// Names the type in the log and stops the program.
[[noreturn]] void StopAtDeadRef(const std::type_info& type, bool wasSet);

/// A checked handle: reads as none once its target is destroyed. Two handles are the same (also as map keys)
/// when they were made for the same target, dead or alive.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : mTarget(target), mLife(target ? static_cast<const Tracked*>(target)->GetLife() : nullptr) {
        if (mLife) ++mLife->refs;
    }
    /// For a part of something tracked: reads as none once that has ended.
    Ref(T* part, const Tracked* whole) : mTarget(part), mLife(whole->GetLife()) { ++mLife->refs; }
    Ref(const Ref& o) : mTarget(o.mTarget), mLife(o.mLife) {
        if (mLife) ++mLife->refs;
    }
    Ref(Ref&& o) noexcept : mTarget(std::exchange(o.mTarget, nullptr)), mLife(std::exchange(o.mLife, nullptr)) {}
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& o)
        : mTarget(o.mTarget), mLife(o.mLife) {
        if (mLife) ++mLife->refs;
    }
    Ref& operator=(Ref o) noexcept {
        std::swap(mTarget, o.mTarget);
        std::swap(mLife, o.mLife);
        return *this;
    }
    ~Ref() {
        if (mLife) mLife->Drop();
    }

    T* Get() const { return mLife && mLife->alive ? mTarget : nullptr; }
    T* operator->() const {
        T* t = Get();
#ifndef NDEBUG
        if (!t) StopAtDeadRef(typeid(T), mLife);
#endif
        return t;
    }
    T& operator*() const {
        return *operator->();
    }
    explicit operator bool() const {
        return Get() != nullptr;
    }

    friend bool operator==(const Ref& a, const Ref& b) {
        return a.mLife == b.mLife;
    }
    friend bool operator<(const Ref& a, const Ref& b) {
        return std::less<>()(a.mLife, b.mLife);
    }
    friend bool operator==(const Ref& a, std::nullptr_t) {
        return !a.Get();
    }
    size_t Hash() const {
        return std::hash<const void*>()(mLife);
    }

private:
    template <class U>
    friend class Ref;

    T* mTarget = nullptr;
    Tracked::Life* mLife = nullptr;
};

}  // namespace cr

template <class T>
struct std::hash<cr::Ref<T>> {
    size_t operator()(const cr::Ref<T>& r) const { return r.Hash(); }
};
