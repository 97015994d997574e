#pragma once
#include <memory>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "core/singleton.h"
#include "engine/delegate.h"
#include "engine/list_pool.h"
#include "engine/log.h"
#include "engine/tween.h"

namespace cr {

/// Reusable objects of one type. The pool owns all that it ever made.
template <class T>
class ObjectPool {
public:
    using Hook = void (*)(T&);
    explicit ObjectPool(Hook onGet = nullptr, Hook onRelease = nullptr) : mOnGet(onGet), mOnRelease(onRelease) {}

    T* Get() {
        T* t;
        if (mIdle.empty()) {
            auto made = std::make_unique<T>();
            t = made.get();
            mAll[t] = {std::move(made), false};
        } else {
            t = mIdle.back();
            mIdle.pop_back();
            mAll[t].idle = false;
        }
        if (mOnGet) mOnGet(*t);
        return t;
    }
    /// Released twice, an object stays idle once: it must never have two holders.
    void Release(T* t) {
        auto i = mAll.find(t);
        if (i == mAll.end() || i->second.idle) {
            LogError("Internal error. Trying to destroy object that is already released to pool.");
            return;
        }
        if (mOnRelease) mOnRelease(*t);
        i->second.idle = true;
        mIdle.push_back(t);
    }

    int CountAll() const { return static_cast<int>(mAll.size()); }
    int CountInactive() const { return static_cast<int>(mIdle.size()); }
    int CountActive() const { return CountAll() - CountInactive(); }

private:
    struct Entry {
        std::unique_ptr<T> object;
        bool idle = false;
    };
    Hook mOnGet, mOnRelease;
    std::unordered_map<T*, Entry> mAll;
    std::vector<T*> mIdle;
};

/// A class that comes from a pool of its own: CacheDispose gives it back with NewTypePool<T>::OnRelease(this).
struct ICustomCache {
    virtual ~ICustomCache() = default;
    virtual void CacheInit() = 0;
    virtual void CacheDispose() = 0;
};

template <class T>
class NewTypePool {
public:
    static T* Get() { return Pool().Get(); }
    static void OnRelease(T* t) {
        if (t) Pool().Release(t);
    }

private:
    static ObjectPool<T>& Pool() {
        static ObjectPool<T> pool([](T& t) { t.CacheInit(); });
        return pool;
    }
};

/// What a pool does with a scene object: notes how it looks when it is made, and later ends whatever moves it and gives
/// it that look again: place within, turn, scale, colours, opacity; with all below it.
void RememberLook(Node* n);
void RestoreLook(Node* n);

/// Scene objects; Tag only names the pool. They come as they were made, but for what was written or drawn on them.
template <class Tag>
class GameObjectPool {
public:
    using Factory = Delegate<Node*()>;
    using OnRelease = Delegate<void(Node*)>;

    static void SetPool(Factory get, OnRelease release) {
        sGet = std::move(get);
        sRelease = std::move(release);
    }
    static Node* Get() {
        while (!sIdle.empty()) {
            Node* n = sIdle.back().Get();
            sIdle.pop_back();
            if (n) return n;
        }
        Node* made = sGet();
        if (made)
            RememberLook(made);
        else
            LogWarning("gameobjectPool<{}>.get == null, mObContainer.count == 0", TypeName(typeid(Tag)));
        return made;
    }
    /// Comes back for use a moment later, when the animation that gave it back is over.
    static void Release(Node* n) {
        if (!n || !sRelease) return;
        Ref<Node> ref(n);
        if (Holds(sIdle, ref) || Holds(sPending, ref)) return;
        sRelease(n);
        sPending.push_back(ref);
        After(0.01f, [ref] {
            std::erase(sPending, ref);
            if (!ref) return;
            RestoreLook(ref.Get());
            sIdle.push_back(ref);
        });
    }
    static void Init(int count) {
        std::vector<Node*> made;
        for (int i = 0; i < count; ++i)
            if (Node* n = Get()) made.push_back(n);
        for (Node* n : made) Release(n);
    }
    static int CountIdle() { return static_cast<int>(sIdle.size()); }

private:
    static bool Holds(const std::vector<Ref<Node>>& v, const Ref<Node>& r) {
        return std::find(v.begin(), v.end(), r) != v.end();
    }
    static inline Factory sGet;
    static inline OnRelease sRelease;
    static inline std::vector<Ref<Node>> sIdle, sPending;
};

}  // namespace cr
