/*
 * Keeps the tree of nodes with their places, sizes and activity, and leads components through
 * their life from creation to destruction. A change is first written to the nodes, then the
 * components it concerns are gathered in the scene's shared call list, and after that their hooks
 * run, because a hook may change the tree again. Matrices are worked out late: a move marks a node
 * and all below it as stale, and the next reading rebuilds them. Sizes are passed down at once.
 * What is destroyed goes to the scene's dead lists, so pointers still in use up the call stack
 * stay valid.
 */
#include "engine/node.h"

#include <algorithm>

#include "engine/log.h"
#include "engine/renderer.h"
#include "engine/scene.h"

namespace cr {

// --- Component

bool Component::IsActive() const {
    return IsAlive() && mEnabled && mNode && mNode->IsActive();
}

void Component::SetEnabled(bool on) {
    mEnabled = on;
    if (mNode) Refresh();
}

// The two flags enclose OnCreate. mCreated comes first, so a Refresh from inside it won't create
// again; mReady comes last, so OnEnable and the other hooks that test it wait until OnCreate has
// returned.
void Component::Create() {
    mCreated = true;
    OnCreate();
    mReady = true;
}

void Component::Refresh() {
    // Depends on the present state alone: a hook that changed it again meanwhile has already been answered.
    bool active = mNode->mActiveInTree;
    // Routines depend on the node's activity, not on mEnabled: disabling a component leaves them
    // running. This stands before the early return because a disabled component may still have
    // some to stop.
    if (!active && mRoutines) StopAllRoutines();
    bool run = active && mEnabled && mReady && IsAlive();
    if (run == mRunning) return;
    // Set before the hooks run, so that a nested Refresh compares with the new state and doesn't
    // call the same hook twice.
    mRunning = run;
    Engine::Scene& scene = *Engine::Get().mScene;
    if (run) {
        // The place in the list is remembered, so that leaving it later needs no search.
        auto enlist = [this](std::vector<Component*>& list) {
            list.push_back(this);
            return static_cast<int>(list.size()) - 1;
        };
        if (mType->hasStart && !mStarted) scene.starts.push_back(this);
        if (mType->hasUpdate) mUpdateAt = enlist(scene.updates);
        if (mType->hasLateUpdate) mLateUpdateAt = enlist(scene.lateUpdates);
        OnEnable();
    } else {
        // Emptied, not erased: erasing would shift the others and make their remembered places
        // wrong. hasGaps records that there are empty entries.
        if (mType->hasUpdate) scene.updates[mUpdateAt] = nullptr;
        if (mType->hasLateUpdate) scene.lateUpdates[mLateUpdateAt] = nullptr;
        scene.hasGaps |= mType->hasUpdate || mType->hasLateUpdate;
        OnDisable();
    }
}

void Component::Destroy() {
    if (!IsAlive() || !mNode) return;
    mEnabled = false;
    // Runs OnDisable while the component still counts as alive.
    Refresh();
    if (!IsAlive()) return;  // OnDisable did it
    EndLife();
    StopAllRoutines();
    // A component that was never created, such as one on a prototype, gets no OnDestroy.
    if (mCreated) OnDestroy();
    auto& all = mNode->mComponents;
    // Searched for only now, as OnDestroy may have added or removed components and shifted the
    // list.
    auto i = std::find_if(all.begin(), all.end(), [this](auto& c) { return c.get() == this; });
    Engine::Get().mScene->deadComponents.push_back(std::move(*i));
    all.erase(i);
}

// --- Node: life

Node::Node(std::string_view name) : mName(name) {}

Node::~Node() = default;

Node* Node::Create(std::string_view name, Node* parent) {
    Node* n = new Node(name);
    n->Join(parent);
    return n;
}

Node* Node::CreateRect(std::string_view name, Node* parent, Vec2 size) {
    Node* n = new Node(name);
    // Set before Join, which works out the size from these values.
    n->mHasRect = true;
    n->mSizeDelta = size;
    n->Join(parent);
    return n;
}

// Ends the life of this node alone. The nodes below it become inactive through Refresh, since
// Spread takes a dead parent as inactive, and IsInScene recognises them by walking up to the dead
// one.
void Node::Destroy() {
    if (!IsAlive()) return;
    Engine::Scene& scene = *Engine::Get().mScene;
    EndLife();
    // It keeps its parent for itself: what is moved out from below it must still know where it stood.
    LeaveSiblings();
    scene.deadNodes.push_back(this);
    Refresh();
    size_t from = scene.calls.size();
    // Goes through a copy of the list, because each Destroy takes its component out of
    // mComponents.
    for (auto& c : mComponents) scene.calls.push_back(c.get());
    scene.Call(from, [](Component* c) { c->Destroy(); });
    if (mParent) mParent->TellChildrenChanged();
}

bool Node::IsInScene() const {
    for (const Node* n = this; n; n = n->mParent)
        if (!n->IsAlive()) return false;
    return !mPrototype;
}

// Copies the data and runs none of the life hooks. The map leads from each original to its copy,
// so that OnCloned can turn references within the copied tree to the new objects. The top copy
// gets no parent here; Clone joins it later.
Node* Node::Copy(CloneMap& map) const {
    Node* n = new Node(mName);
    map.mNodes.emplace(this, n);
    n->mActive = mActive;
    n->mHasRect = mHasRect;
    n->mLayer = mLayer;
    n->mPosition = mPosition;
    n->mScale = mScale;
    n->mEuler = mEuler;
    n->mRotation = mRotation;
    n->mAnchorMin = mAnchorMin;
    n->mAnchorMax = mAnchorMax;
    n->mPivot = mPivot;
    n->mAnchored = mAnchored;
    n->mSizeDelta = mSizeDelta;
    // With the size copied as well, the Measure in Join reports a resize only where the new parent
    // really changes it.
    n->mSize = mSize;
    n->mComponents.reserve(mComponents.size());
    for (auto& c : mComponents) {
        auto copy = c->mType->copy(*c);
        // A type whose copy function gives null is left out of the clone.
        if (!copy) continue;
        copy->mNode = n;
        copy->mType = c->mType;
        copy->mEnabled = c->mEnabled;
        map.mComponents.emplace(c.get(), copy.get());
        n->mComponents.push_back(std::move(copy));
    }
    n->mChildren.reserve(mChildren.size());
    for (const Node* child : mChildren) {
        Node* copy = child->Copy(map);
        copy->mParent = n;
        n->mChildren.push_back(copy);
    }
    return n;
}

Node* Node::Clone(Node* parent) const {
    CloneMap map;
    Node* n = Copy(map);
    n->mName += "(Clone)";
    Engine::Scene& scene = *Engine::Get().mScene;
    size_t from = scene.calls.size();
    n->CollectInChildren(scene.calls, true);
    scene.Call(from, [&](Component* c) { c->OnCloned(map); });
    // OnCloned may have destroyed the clone or already put it somewhere. It is therefore tested
    // first and taken out of any list, so that it can't stand in two. The node returned may be
    // dead.
    if (n->IsAlive()) {
        n->LeaveSiblings();
        n->Join(parent);
    }
    return n;
}

void Node::Attach(std::unique_ptr<Component> component, const ComponentType* type) {
    Component* c = component.get();
    c->mNode = this;
    c->mType = type;
    mComponents.push_back(std::move(component));
    // On a dead node the component goes straight to the dead list, without OnCreate or OnDestroy.
    if (!IsAlive()) return c->Destroy();
    // Components of a prototype stay uncreated; they serve as the source for copies.
    if (mPrototype) return;
    c->Create();
    c->Refresh();
}

// --- Node: tree

std::vector<Node*>& Node::Siblings() const {
    return mParent ? mParent->mChildren : Engine::Get().mScene->roots;
}

void Node::LeaveSiblings() {
    auto& s = Siblings();
    // From the end: what came last usually goes first.
    auto i = std::find(s.rbegin(), s.rend(), this);
    // The base of a reverse iterator lies one past its element, hence the step. In a, b, c with b
    // found, i.base() is at c and std::next(i).base() at b.
    if (i != s.rend()) s.erase(std::next(i).base());
}

// The order counts: the size is settled before Refresh, so OnCreate and OnEnable already see it,
// and the parent is told when the child is complete. The node must not be in a list of siblings
// yet.
void Node::Join(Node* parent) {
    mParent = parent;
    Siblings().push_back(this);
    Resized();
    Refresh();
    if (mParent) mParent->TellChildrenChanged();
}

void Node::SetParent(Node* parent, bool keepWorld) {
    if (!IsAlive() || parent == mParent) return;
    if (parent && parent->IsChildOf(this)) {
        LogError("\"{}\" can't be moved below itself", mName);
        return;
    }
    Vec3 position, scale;
    Quat rotation;
    // Read while the old parent is still in place.
    if (keepWorld) {
        position = GetPosition();
        rotation = GetRotation();
        scale = GetWorldScale();
    }
    Node* former = mParent;
    LeaveSiblings();
    mParent = parent;
    Siblings().push_back(this);
    Moved();
    if (keepWorld) {
        // Chooses the delta that keeps the present size: 150 wide below a stretched-over parent of
        // 200 gives -50. Resized then finds no change and calls no OnResize for it.
        if (mHasRect) mSizeDelta = mSize - (mParent ? mParent->mSize : Vec2(0)) * (mAnchorMax - mAnchorMin);
        SetRotation(rotation);
        Vec3 own = mScale;
        // With an own scale of 1, GetWorldScale shows what the new parents contribute along this
        // node's axes, so the rotation has to be set before. A world scale of 2 below parents of 4
        // then gives an own scale of .5.
        SetLocalScale(1);
        Vec3 above = GetWorldScale();
        // Below a scale of 0 no value keeps the place: the own one stays.
        for (int i = 0; i < 3; ++i)
            if (std::abs(above[i]) > 1e-9f) own[i] = scale[i] / above[i];
        SetLocalScale(own);
        SetPosition(position);
    }
    Resized();
    Refresh();
    Engine& engine = Engine::Get();
    if (engine.mRenderer) engine.mRenderer->TreeChanged(this);
    if (former) former->TellChildrenChanged();
    if (mParent) mParent->TellChildrenChanged();
}

Node* Node::GetChild(int index) const {
    return index >= 0 && index < GetChildCount() ? mChildren[index] : nullptr;
}

// Also 0 for a node that has left its siblings, as a destroyed one has.
int Node::GetSiblingIndex() const {
    auto& s = Siblings();
    auto i = std::find(s.begin(), s.end(), this);
    return i == s.end() ? 0 : static_cast<int>(i - s.begin());
}

void Node::SetSiblingIndex(int index) {
    auto& s = Siblings();
    auto from = std::find(s.begin(), s.end(), this);
    if (from == s.end()) return;
    auto to = s.begin() + std::clamp(index, 0, static_cast<int>(s.size()) - 1);
    if (from == to) return;
    // Rotating keeps the order of the others: in a, b, c, d, moving a to 2 gives b, c, a, d.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    if (auto& r = Engine::Get().mRenderer) r->TreeChanged(this);
    if (mParent) mParent->TellChildrenChanged();
}

void Node::SetAsLast() {
    SetSiblingIndex(static_cast<int>(Siblings().size()) - 1);
}

// A node counts as its own child.
bool Node::IsChildOf(const Node* ancestor) const {
    for (const Node* n = this; n; n = n->mParent)
        if (n == ancestor) return true;
    return false;
}

void Node::DestroyChildren() {
    // A copy, since Destroy shortens mChildren. A hook may move a later child elsewhere meanwhile,
    // and the parent test spares it.
    auto children = mChildren;
    for (Node* c : children)
        if (c->mParent == this) c->Destroy();
}

static Node* FindIn(const std::vector<Node*>& nodes, std::string_view path) {
    size_t end = path.find('/');
    std::string_view name = path.substr(0, end);
    for (Node* n : nodes) {
        if (n->GetName() != name) continue;
        if (end == path.npos) return n;
        // If the rest of the path isn't found below this node, the next one of the same name is
        // tried. A path ending in a slash gives the node before it, because Find returns itself
        // for an empty path.
        if (Node* found = n->Find(path.substr(end + 1))) return found;
    }
    return nullptr;
}

Node* Node::Find(std::string_view path) const {
    return path.empty() ? const_cast<Node*>(this) : FindIn(mChildren, path);
}

Node* Node::FindInScene(std::string_view path) {
    if (path.starts_with('/')) path.remove_prefix(1);
    return FindIn(Engine::Get().mScene->roots, path);
}

// --- Node: activity

void Node::SetActive(bool on) {
    if (mActive == on) return;
    mActive = on;
    Refresh();
    if (mParent) mParent->TellChildrenChanged();
}

// Updates the flags from the parent down and only gathers components, so the lists it walks can't
// change under it. Where both flags stay the same it stops: nothing below can have changed either.
void Node::Spread(std::vector<Component*>& changed) {
    const Engine::Scene& scene = *Engine::Get().mScene;
    bool prototype = mParent ? mParent->mPrototype : scene.ending || this == scene.prototypes;
    bool active = mActive && !prototype && IsAlive() && (!mParent || mParent->mActiveInTree);
    if (prototype == mPrototype && active == mActiveInTree) return;
    mPrototype = prototype;
    mActiveInTree = active;
    for (auto& c : mComponents) changed.push_back(c.get());
    for (Node* child : mChildren) child->Spread(changed);
}

void Node::Refresh() {
    Engine::Scene& scene = *Engine::Get().mScene;
    size_t from = scene.calls.size();
    Spread(scene.calls);
    // All are created before the first is enabled, so an OnEnable finds its neighbours ready.
    // OnCreate can lengthen the shared list and move its memory, hence the index and the end fixed
    // beforehand.
    for (size_t i = from, end = scene.calls.size(); i < end; ++i) {
        Component* c = scene.calls[i];
        if (!c->mCreated && c->IsAlive() && !c->mNode->mPrototype) c->Create();
    }
    scene.Call(from, [](Component* c) { c->Refresh(); });
}

void Node::TellChildrenChanged() {
    if (!IsAlive()) return;
    Engine::Scene& scene = *Engine::Get().mScene;
    size_t from = scene.calls.size();
    for (auto& c : mComponents) scene.calls.push_back(c.get());
    scene.Call(from, [](Component* c) {
        // Tested at the moment of the call, as a hook before it may have destroyed this component.
        if (c->mReady && c->IsAlive()) c->OnChildrenChanged();
    });
}

void Node::SetLayer(int layer, bool withChildren) {
    mLayer = layer;
    if (withChildren)
        for (Node* c : mChildren) c->SetLayer(layer, true);
    if (auto& r = Engine::Get().mRenderer) r->TreeChanged(this);
}

// --- Node: place

void Node::Moved() {
    // A stale node has only stale ones below it.
    if (mMatrixStale) return;
    mMatrixStale = true;
    ++mPlaceVersion;
    for (Node* c : mChildren) c->Moved();
}

uint32_t Node::GetPlaceVersion() const {
    GetMatrix();  // a stale matrix would not count the next change
    return mPlaceVersion;
}

// Where the anchored position counts from, relative to the parent's pivot. In a parent of 200 x
// 100 with its pivot in the middle, anchors 0 to 1 and an own pivot of 0 give (-100, -50).
Vec2 Node::GetAnchorPoint() const {
    if (!mParent) return Vec2(0);
    return mParent->mSize * (glm::mix(mAnchorMin, mAnchorMax, mPivot) - mParent->mPivot);
}

Vec3 Node::GetLocalPosition() const {
    return mHasRect ? Vec3(GetAnchorPoint() + mAnchored, mPosition.z) : mPosition;
}

void Node::SetLocalPosition(Vec3 p) {
    if (p == GetLocalPosition()) return;
    if (mHasRect) {
        // Counted from the anchor, a place may come back a little rounded: setting it again is still no move.
        const Vec2 anchored = Vec2(p) - GetAnchorPoint();
        if (anchored == mAnchored && p.z == mPosition.z) return;
        mAnchored = anchored;
    }
    mPosition = p;
    Moved();
}

void Node::SetLocalRotation(const Quat& q) {
    const Quat rotation = glm::normalize(q);
    if (q == mRotation || rotation == mRotation) return;  // keeps the Euler angles as they were set
    mRotation = rotation;
    // These can differ from angles set earlier though they mean the same turn: with x at 90
    // degrees, ToEuler puts the turn about z into y.
    mEuler = ToEuler(mRotation);
    Moved();
}

// Stores the angles as given, so 370 degrees stays 370 and differs from 10.
void Node::SetLocalEuler(Vec3 degrees) {
    if (degrees == mEuler) return;
    mEuler = degrees;
    mRotation = FromEuler(degrees);
    Moved();
}

void Node::SetLocalScale(Vec3 s) {
    if (s == mScale) return;
    mScale = s;
    Moved();
}

const Mat4& Node::GetMatrix() const {
    if (!mMatrixStale) return mMatrix;
    Vec3 p = GetLocalPosition();
    glm::mat3 axes(1);
    if (mRotation != Quat(1, 0, 0, 0)) axes = glm::mat3_cast(mRotation);
    for (int i = 0; i < 3; ++i) axes[i] *= mScale[i];
    if (mParent) {
        // Brings the parents up to date first. A fresh node below a stale one would break Moved,
        // which stops at the first stale node.
        const Mat4& m = mParent->GetMatrix();
        for (int i = 0; i < 3; ++i) mMatrix[i] = m[0] * axes[i].x + m[1] * axes[i].y + m[2] * axes[i].z;
        mMatrix[3] = m[0] * p.x + m[1] * p.y + m[2] * p.z + m[3];
    } else {
        for (int i = 0; i < 3; ++i) mMatrix[i] = Vec4(axes[i], 0);
        mMatrix[3] = Vec4(p, 1);
    }
    mMatrixStale = false;
    return mMatrix;
}

Vec3 Node::ToWorld(Vec3 local) const {
    return GetMatrix() * Vec4(local, 1);
}

// Inverts the matrix by cross products, without the translation, which d has already taken out.
// With an x axis of length 2, the others 1 and d = (4, 0, 0), the volume is 2 and local x is 4 / 2
// = 2.
Vec3 Node::ToLocal(Vec3 world) const {
    const Mat4& m = GetMatrix();
    Vec3 x(m[0]), y(m[1]), z(m[2]), d = world - Vec3(m[3]);
    Vec3 normal = glm::cross(x, y);
    // Relative to the lengths: an interface in the world is tiny.
    float area = glm::length(normal), flat = 1e-5f * glm::length(x) * glm::length(y);
    if (area > flat) {
        float volume = glm::dot(normal, z);
        if (std::abs(volume) > 1e-5f * area * glm::length(z))
            return Vec3(glm::dot(glm::cross(y, z), d), glm::dot(glm::cross(z, x), d), glm::dot(normal, d)) / volume;
        // The z axis is squashed or lies in the plane of x and y: the point is projected onto that
        // plane and local z is 0.
        return Vec3(glm::dot(glm::cross(y, normal), d), glm::dot(glm::cross(normal, x), d), 0) / (area * area);
    }
    // Seen edge on, or scaled to a line or a point: each axis that is left for itself.
    auto along = [&](Vec3 axis) {
        float square = glm::dot(axis, axis);
        return square > 0 ? glm::dot(axis, d) / square : 0;
    };
    return {along(x), along(y), along(z)};
}

Vec3 Node::GetPosition() const {
    return GetMatrix()[3];
}

void Node::SetPosition(Vec3 world) {
    SetLocalPosition(mParent ? mParent->ToLocal(world) : world);
}

// Multiplies the rotations up the chain, outer ones on the left. Scales have no part in it, so a
// mirrored parent doesn't show here.
Quat Node::GetRotation() const {
    Quat q = mRotation;
    for (const Node* n = mParent; n; n = n->mParent) q = n->mRotation * q;
    return q;
}

void Node::SetRotation(const Quat& world) {
    SetLocalRotation(mParent ? glm::conjugate(mParent->GetRotation()) * world : world);
}

// Projects the matrix columns onto the unscaled axes, so a negative scale keeps its sign. Skew
// from unevenly scaled parents is dropped.
Vec3 Node::GetWorldScale() const {
    const Mat4& m = GetMatrix();
    glm::mat3 axes = glm::mat3_cast(GetRotation());
    return {glm::dot(axes[0], Vec3(m[0])), glm::dot(axes[1], Vec3(m[1])), glm::dot(axes[2], Vec3(m[2]))};
}

// --- Node: rectangle

void Node::Measure(std::vector<Component*>& changed) {
    Vec2 size(0);
    if (mHasRect) size = (mParent ? mParent->mSize : Vec2(0)) * (mAnchorMax - mAnchorMin) + mSizeDelta;
    if (size == mSize) return;
    // Set before the children are measured, since they read it as their parent's size. A parent
    // 300 wide, anchors 0 to 1 and a delta of -20 give 280.
    mSize = size;
    for (auto& c : mComponents)
        if (c->mReady && c->mType->hasResize) changed.push_back(c.get());
    for (Node* c : mChildren)
        if (c->mHasRect && c->mAnchorMin != c->mAnchorMax) c->Measure(changed);
}

void Node::Resized() {
    // Needed even if the size stays: changed anchors move the node, and a changed size moves the
    // anchor points of its children.
    Moved();
    Engine::Scene& scene = *Engine::Get().mScene;
    size_t from = scene.calls.size();
    Measure(scene.calls);
    scene.Call(from, [](Component* c) {
        if (c->IsAlive()) c->OnResize();
    });
}

void Node::MakeRect() {
    if (mHasRect) return;
    Vec3 p = mPosition;
    mHasRect = true;
    // Counted from the anchor point from now on, so the node stays where it was; z remains in
    // mPosition.
    mAnchored = Vec2(p) - GetAnchorPoint();
    Resized();
}

Rect Node::GetRect() const {
    Vec2 corner = -mPivot * mSize;
    return {corner.x, corner.y, mSize.x, mSize.y};
}

void Node::SetAnchors(Vec2 min, Vec2 max) {
    if (min == mAnchorMin && max == mAnchorMax) return;
    mAnchorMin = min;
    mAnchorMax = max;
    Resized();
}

void Node::SetPivot(Vec2 pivot) {
    if (pivot == mPivot) return;
    mPivot = pivot;
    // The pivot has no influence on any size, so marking the places is enough, those of the
    // children included.
    Moved();
}

void Node::SetAnchoredPosition(Vec2 p) {
    if (p == mAnchored) return;
    mAnchored = p;
    Moved();
}

void Node::SetSizeDelta(Vec2 s) {
    if (s == mSizeDelta) return;
    mSizeDelta = s;
    Resized();
}

void Node::SetSize(Vec2 size) {
    SetSizeDelta(size - (mParent ? mParent->mSize : Vec2(0)) * (mAnchorMax - mAnchorMin));
}

void Node::Stretch(float left, float top, float right, float bottom) {
    mAnchorMin = Vec2(0);
    mAnchorMax = Vec2(1);
    Vec2 margins(left + right, top + bottom);
    mSizeDelta = -margins;
    // The pivot lies between the margins in proportion. In a parent 200 wide with left 10, right
    // 30 and a pivot of .5, the width is 160 and x is 10 - 20 = -10: the middle is at 90, the left
    // edge at 10.
    mAnchored = Vec2(left, bottom) - mPivot * margins;
    Resized();
}

}  // namespace cr
