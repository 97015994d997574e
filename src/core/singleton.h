#pragma once
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/engine.h"
#include "engine/node.h"

namespace cr {

/// "Part" of the readable class name: without namespace.
std::string TypeName(const std::type_info& type);

/// Services made on first use. Log-out releases them all; one whose ReleaseIns does nothing keeps its state.
class SingleBase : public Tracked {
public:
    ~SingleBase() override = default;
    virtual void Init() {}
    virtual bool IsRelease() const { return false; }
    virtual void ReleaseIns() {}
    virtual std::string Name() const { return "SingleBase"; }

    static void ReleaseAll();

protected:
    static std::vector<std::shared_ptr<SingleBase>>& Singles();
    /// A released service may still be running: its memory lasts until the frame ends.
    static void Drop(SingleBase* s);
};

/// class Purse : public Singleton<Purse> { friend Singleton; Purse() {} … };
template <class T>
class Singleton : public SingleBase {
public:
    static T* Instance() {
        static_assert(!std::is_default_constructible_v<T>, "only Instance may make one: keep the constructor private");
        if (!sInstance) {
            std::shared_ptr<T> made(new T);
            sInstance = made.get();
            made->Init();
            if (sInstance == made.get()) Singles().push_back(std::move(made));
        }
        return sInstance;
    }
    static bool Exists() { return sInstance != nullptr; }
    static void StaticRelease() {
        T* old = sInstance;
        if (!old) return;
        old->ReleaseIns();
        sInstance = nullptr;
        Drop(old);
    }

    /// Also of one whose successor was made while all were going.
    bool IsRelease() const override { return sInstance != this; }
    void ReleaseIns() override { sInstance = nullptr; }
    std::string Name() const override { return TypeName(typeid(T)); }

private:
    static inline T* sInstance = nullptr;
};

/// The same for services that are components, each on a scene object of its own that outlives scenes.
class MonoSingletonBase : public Component {
public:
    virtual void ReleaseIns() {}
    virtual std::string Name() const { return "MonoSingletonBase"; }
    virtual bool isRelease() const { return false; }

    static void ReleaseAll();

protected:
    static std::vector<Ref<MonoSingletonBase>>& Singles();
};

template <class T>
class MonoSingleton : public MonoSingletonBase {
public:
    static T* Instance() {
        if (T* t = sInstance.Get()) return t;
        // Plug-ins of the phone address some of these objects by name.
        Node* n = Node::Create("vodi." + TypeName(typeid(T)));
        n->KeepAcrossScenes();
        T* t = n->Add<T>();
        sInstance = t;
        Singles().push_back(Ref<MonoSingletonBase>(t));
        return t;
    }
    static bool isRelaseIns() { return !sInstance; }

    bool isRelease() const override { return !sInstance; }
    void ReleaseIns() override {
        sInstance = nullptr;
        std::erase(Singles(), Ref<MonoSingletonBase>(this));
        GetNode()->Destroy();
    }
    std::string Name() const override { return TypeName(typeid(T)); }

private:
    static inline Ref<T> sInstance;
};

}  // namespace cr
