#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/math.h"
#include "engine/ref.h"

namespace cr {

class Node;
class Component;
class Routine;
class RoutineRef;

/// What a copied subtree maps to what: a component re-points its inner references with it in OnCloned.
class CloneMap {
public:
    /// The copy of a node or component of the original subtree; anything outside stays what it was.
    Node* Find(Node* original) const {
        auto i = mNodes.find(original);
        return i == mNodes.end() ? original : i->second;
    }
    template <class T>
    Ref<T> operator()(const Ref<T>& original) const;

private:
    friend class Node;
    std::unordered_map<const Node*, Node*> mNodes;
    std::unordered_map<const Component*, Component*> mComponents;
};

/// A part of a node: what it draws, how it behaves. Hooks that a class does not override cost nothing.
/// Hooks may destroy, move or change anything, the component itself included.
class Component : public Tracked {
public:
    Component() = default;
    Component(const Component& o) : Tracked(o), mDrawPart(o.mDrawPart), mEnabled(o.mEnabled) {}

    Node* GetNode() const { return mNode; }
    /// The first component of this type, base or interface on the same node.
    template <class T>
    T* Get() const;

    bool IsEnabled() const { return mEnabled; }
    void SetEnabled(bool on);
    /// Enabled, and its node and all parents are active.
    bool IsActive() const;

    void Destroy();

    /// Runs the first leg at once. Does nothing on an inactive node. The routine ends with the component, and when
    /// its node becomes inactive.
    RoutineRef StartRoutine(Routine r);
    void StopAllRoutines();

    // Hooks, in the order of a life.
    virtual void OnCreate() {}  ///< inside the call that adds it (for a copy: after the whole subtree is copied)
    virtual void OnEnable() {}
    virtual void OnStart() {}   ///< once, before its first frame, when enabled
    virtual void OnUpdate() {}  ///< every frame while active
    virtual void OnLateUpdate() {}
    virtual void OnResize() {}  ///< the node's rectangle changed its size
    virtual void OnChildrenChanged() {}
    virtual void OnPause(bool paused) {}
    virtual void OnFocus(bool focused) {}
    virtual void OnQuit() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnCloned(const CloneMap&) {}

protected:
    /// What it is to the renderer, which walks the whole tree for it.
    enum eDrawPart : uint8_t { eNothing, eGraphic, eOpacity, eMask, eCanvas };
    eDrawPart mDrawPart = eNothing;

private:
    friend class Node;
    friend class DrawTree;
    friend class Engine;
    friend class RoutineRef;

    void Create();
    void Refresh();  ///< runs OnEnable or OnDisable when its state asks for it

    Node* mNode = nullptr;
    const struct ComponentType* mType = nullptr;
    int mUpdateAt = 0, mLateUpdateAt = 0;  ///< its places in the engine's lists
    int mRoutines = 0;
    bool mEnabled = true;
    bool mCreated = false;  ///< OnCreate began
    bool mReady = false;    ///< OnCreate ended
    bool mStarted = false;
    bool mRunning = false;  ///< OnEnable ran and OnDisable did not yet
};

/// What the engine knows of a component class; made once a class by Add<T>.
struct ComponentType {
    std::type_index type;
    std::unique_ptr<Component> (*copy)(const Component&);
    bool hasStart, hasUpdate, hasLateUpdate, hasResize;
};

/// An object of the scene: a place in the tree, a place in space, and components.
///
/// Destroy() takes effect at once: the node leaves its parent, its handles read as none, its destroy hooks run. What
/// lies below it is switched off and can still be moved elsewhere until the frame ends; what is not, ends then.
/// Memory is freed at the end of the frame, so code running on the object finishes safely.
class Node final : public Tracked {
public:
    /// A node in the running engine's scene; without a parent it stands at the top.
    static Node* Create(std::string_view name, Node* parent = nullptr);
    /// The same with a rectangle (interface nodes).
    static Node* CreateRect(std::string_view name, Node* parent, Vec2 size = {100, 100});
    void Destroy();
    /// False also for what lies below a destroyed node.
    bool IsInScene() const;

    /// A copy of the subtree under a parent, named "X(Clone)"; the names below stay. Active like the original.
    Node* Clone(Node* parent = nullptr) const;

    // --- Names, tree
    const std::string& GetName() const { return mName; }
    void SetName(std::string_view name) { mName = name; }
    Node* GetParent() const { return mParent; }
    /// keepWorld: the node stays where it is on screen; otherwise its local values stay. The new place is last.
    void SetParent(Node* parent, bool keepWorld = true);
    int GetChildCount() const { return static_cast<int>(mChildren.size()); }
    Node* GetChild(int index) const;  ///< none when out of range
    const std::vector<Node*>& GetChildren() const { return mChildren; }
    int GetSiblingIndex() const;
    void SetSiblingIndex(int index);  ///< later siblings are drawn over earlier ones
    void SetAsFirst() { SetSiblingIndex(0); }
    void SetAsLast();
    bool IsChildOf(const Node* ancestor) const;  ///< a node is a child of itself
    void DestroyChildren();

    /// By path "a/b/c" from here, inactive nodes included; none when missing.
    Node* Find(std::string_view path) const;
    /// By path from the top of the scene.
    static Node* FindInScene(std::string_view path);
    /// The component at a path below; none when the node or the component is missing.
    template <class T>
    T* Find(std::string_view path) const {
        Node* n = Find(path);
        return n ? n->Get<T>() : nullptr;
    }

    // --- Activity
    void SetActive(bool on);
    bool IsSelfActive() const { return mActive; }
    bool IsActive() const { return mActiveInTree; }

    int GetLayer() const { return mLayer; }
    void SetLayer(int layer, bool withChildren = false);

    /// Kept when scenes are changed.
    void KeepAcrossScenes() { mKeep = true; }
    bool IsKeptAcrossScenes() const { return mKeep; }

    // --- Components
    template <class T, class... A>
    T* Add(A&&... a);
    template <class T>
    T* Get() const {
        if constexpr (std::is_same_v<T, Component>) return mComponents.empty() ? nullptr : mComponents.front().get();
        for (auto& c : mComponents)
            if (c && c->IsAlive())
                if (T* t = dynamic_cast<T*>(c.get())) return t;
        return nullptr;
    }
    /// All of them, in order; adding and removing changes the list.
    const std::vector<std::unique_ptr<Component>>& GetComponents() const { return mComponents; }
    template <class T>
    T* GetOrAdd() {
        T* t = Get<T>();
        return t ? t : Add<T>();
    }
    /// Here or on the nearest ancestor.
    template <class T>
    T* GetInParents() const {
        for (const Node* n = this; n; n = n->mParent)
            if (T* t = n->Get<T>()) return t;
        return nullptr;
    }
    /// Here or below, depth first.
    template <class T>
    T* GetInChildren(bool withInactive = false) const {
        if (!withInactive && !mActiveInTree) return nullptr;
        if (T* t = Get<T>()) return t;
        for (Node* c : mChildren)
            if (T* t = c->GetInChildren<T>(withInactive)) return t;
        return nullptr;
    }
    template <class T>
    void CollectInChildren(std::vector<T*>& out, bool withInactive = false) const {
        if (!withInactive && !mActiveInTree) return;
        for (auto& c : mComponents)
            if (c && c->IsAlive())
                if (T* t = dynamic_cast<T*>(c.get())) out.push_back(t);
        for (Node* c : mChildren) c->CollectInChildren(out, withInactive);
    }

    // --- Place. Local values are relative to the parent; scale 0 is legal everywhere.
    Vec3 GetLocalPosition() const;
    void SetLocalPosition(Vec3 p);
    Quat GetLocalRotation() const { return mRotation; }
    void SetLocalRotation(const Quat& q);
    Vec3 GetLocalEuler() const { return mEuler; }  ///< as it was set, beyond 360 too
    void SetLocalEuler(Vec3 degrees);
    Vec3 GetLocalScale() const { return mScale; }
    void SetLocalScale(Vec3 s);
    void SetLocalScale(float s) { SetLocalScale(Vec3(s)); }

    Vec3 GetPosition() const;
    void SetPosition(Vec3 world);
    Quat GetRotation() const;
    void SetRotation(const Quat& world);
    Vec3 GetWorldScale() const;

    const Mat4& GetMatrix() const;  ///< local to world
    Vec3 ToWorld(Vec3 local) const;
    /// Where the matrix is flat, inverted in the node's own plane; never NaN.
    Vec3 ToLocal(Vec3 world) const;
    /// Grows whenever the world matrix or rectangle may have changed: what is derived from them compares it.
    uint32_t GetPlaceVersion() const;

    // --- Rectangle (interface nodes only; others have an empty one)
    bool HasRect() const { return mHasRect; }
    void MakeRect();
    Rect GetRect() const;  ///< in local space, relative to the pivot
    Vec2 GetAnchorMin() const { return mAnchorMin; }
    Vec2 GetAnchorMax() const { return mAnchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);  ///< anchored position and size delta stay
    Vec2 GetPivot() const { return mPivot; }
    void SetPivot(Vec2 pivot);
    Vec2 GetAnchoredPosition() const { return mAnchored; }
    void SetAnchoredPosition(Vec2 p);
    Vec2 GetSizeDelta() const { return mSizeDelta; }
    void SetSizeDelta(Vec2 s);
    Vec2 GetSize() const { return GetRect().Size(); }
    void SetSize(Vec2 size);  ///< whatever the anchors
    /// Anchored to all sides of the parent with these margins.
    void Stretch(float left = 0, float top = 0, float right = 0, float bottom = 0);

    ~Node() override;

private:
    friend class Engine;
    friend class Component;

    explicit Node(std::string_view name);
    void Attach(std::unique_ptr<Component> c, const ComponentType* type);
    Node* Copy(CloneMap& map) const;
    void Join(Node* parent);  ///< a new node enters the tree
    std::vector<Node*>& Siblings() const;
    void LeaveSiblings();

    /// Brings the state of the subtree, and then its hooks, in line with the tree above.
    void Refresh();
    void Spread(std::vector<Component*>& changed);
    void TellChildrenChanged();

    void Moved();    ///< the world matrix is no longer right, here and below
    void Resized();  ///< the same for the size, and tells the components
    void Measure(std::vector<Component*>& changed);
    Vec2 GetAnchorPoint() const;  ///< what the anchored position counts from, in the parent's space

    std::string mName;
    Node* mParent = nullptr;
    std::vector<Node*> mChildren;
    std::vector<std::unique_ptr<Component>> mComponents;
    bool mActive = true, mActiveInTree = false, mKeep = false, mHasRect = false;
    bool mPrototype = true;  ///< below the prototypes, or not in the tree yet: no hook runs
    int mLayer = 0;

    Vec3 mPosition{0}, mScale{1}, mEuler{0};  ///< of a rectangle, only z of the position counts
    Quat mRotation{1, 0, 0, 0};
    Vec2 mAnchorMin{.5f}, mAnchorMax{.5f}, mPivot{.5f}, mAnchored{0}, mSizeDelta{0};
    Vec2 mSize{0};

    mutable Mat4 mMatrix{1};
    mutable bool mMatrixStale = true;
    mutable uint32_t mPlaceVersion = 0;
};

// ---------------------------------------------------------------------------

template <class T>
const ComponentType* TypeOf() {
    static const ComponentType type{
        typeid(T),
        +[](const Component& c) -> std::unique_ptr<Component> {
            if constexpr (std::is_copy_constructible_v<T>)
                return std::make_unique<T>(static_cast<const T&>(c));
            else
                return nullptr;  // such a component is not copied
        },
        !std::is_same_v<decltype(&T::OnStart), void (Component::*)()>,
        !std::is_same_v<decltype(&T::OnUpdate), void (Component::*)()>,
        !std::is_same_v<decltype(&T::OnLateUpdate), void (Component::*)()>,
        !std::is_same_v<decltype(&T::OnResize), void (Component::*)()>,
    };
    return &type;
}

template <class T, class... A>
T* Node::Add(A&&... a) {
    auto c = std::make_unique<T>(std::forward<A>(a)...);
    T* raw = c.get();
    Attach(std::move(c), TypeOf<T>());
    return raw;
}

template <class T>
T* Component::Get() const {
    return mNode->Get<T>();
}

template <class T>
Ref<T> CloneMap::operator()(const Ref<T>& original) const {
    T* o = original.Get();
    if (!o) return {};
    if constexpr (std::is_same_v<T, Node>) {
        return Find(o);
    } else {
        auto i = mComponents.find(dynamic_cast<const Component*>(o));
        return i == mComponents.end() ? original : Ref<T>(dynamic_cast<T*>(i->second));
    }
}

}  // namespace cr
