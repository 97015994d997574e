/*
 * Plays named time lines by posing nodes found by path. Play() sets the first pose, then each
 * OnUpdate() advances the time and has Apply() write every track's value. These values are
 * relative to a rest pose, stored when a track first reaches a node and kept across plays until
 * Reset() restores it. So repeated frames do not add up, and a second line starts from the same
 * base as the first.
 */
#include "engine/effect.h"

#include "engine/engine.h"
#include "engine/image.h"

namespace cr {
namespace {

// Has to pick the same source as SetAlpha(): a group first, then the graphic of a node without
// children. Otherwise the answer is 1, which is what a node without a group counts as.
float GetAlpha(const Node* n) {
    if (auto* group = n->Get<OpacityGroup>()) return group->GetAlpha();
    auto* g = n->Get<Graphic>();
    return g && !n->GetChildCount() ? g->GetColor().a : 1;
}

void SetAlpha(Node* n, float alpha) {
    auto* g = n->Get<Graphic>();
    if (g && !n->GetChildCount() && !n->Get<OpacityGroup>())
        g->SetAlpha(alpha);
    else
        n->GetOrAdd<OpacityGroup>()->SetAlpha(alpha);  // what stands on it fades with it
}

}  // namespace

const Effect::Line* Effect::Find(const std::string& name) const {
    if (!lines) return nullptr;
    auto i = lines->find(name);
    return i == lines->end() ? nullptr : &i->second;
}

// Replaces a line that is still running, whose `then` is dropped without a call. Nodes that line
// moved stay where they are unless the new one moves them.
bool Effect::Play(const std::string& name, bool loop, Action then) {
    if (!Find(name)) return false;
    mName = name;
    mLoop = loop;
    mThen = std::move(then);
    mTime = 0;
    Apply(0);
    return true;
}

void Effect::Reset() {
    mName.clear();
    mThen = nullptr;
    for (const Pose& p : std::exchange(mPoses, {})) {
        if (!p.node) continue;
        p.node->SetLocalPosition(p.position);
        p.node->SetLocalScale(p.scale);
        p.node->SetLocalEuler(p.euler);
        // The comparison spares nodes that never faded, as SetAlpha() could add an OpacityGroup to
        // them.
        if (GetAlpha(p.node.Get()) != p.alpha) SetAlpha(p.node.Get(), p.alpha);
        if (auto* image = p.node->Get<Image>()) image->SetSprite(p.sprite);
        p.node->SetActive(p.active);
    }
}

void Effect::OnUpdate() {
    const Line* line = Find(mName);
    if (!line) return;
    mTime += Engine::Get().GetDeltaTime() * speed;
    if (mTime >= line->length) {
        if (!mLoop) {
            // A frame seldom lands on the end, so the final pose is applied exactly. Name and
            // callback are cleared before the call, which lets `then` start another line.
            Apply(line->length);
            mName.clear();
            const Action then = std::exchange(mThen, nullptr);
            return then();
        }
        // Keeps the surplus, so loops do not drift: with length 1.2, a time of 1.3 goes on at .1.
        mTime = line->length > 0 ? std::fmod(mTime, line->length) : 0;  // else a pose that is held
    }
    Apply(mTime);
}

// Must be called before anything is written to the node, or the changed state would become its
// rest pose. The reference holds only until the next pose is added.
const Effect::Pose& Effect::GetPose(Node* n) {
    for (const Pose& p : mPoses)
        if (p.node.Get() == n) return p;
    auto* image = n->Get<Image>();
    mPoses.push_back({n, n->GetLocalPosition(), n->GetLocalScale(), n->GetLocalEuler(), GetAlpha(n), n->IsSelfActive(),
                      image ? image->GetSprite() : nullptr});
    return mPoses.back();
}

void Effect::Apply(float time) {
    const auto keep = lines;  // hooks may change them
    const Line* line = Find(mName);
    if (!line) return;
    for (const Track& t : line->tracks) {
        Node* n = GetNode()->Find(t.node);
        if (!n) continue;
        const Pose& rest = GetPose(n);
        const float v = t.curve.At(time);
        // Read afresh for each track, so that an x track keeps what a y track has just written.
        // With a rest x of 100, a value of 20 gives 120 in every frame.
        Vec3 at = n->GetLocalPosition(), scale = n->GetLocalScale();
        switch (t.what) {
            case Track::eX:
                at.x = rest.position.x + v;
                n->SetLocalPosition(at);
                break;
            case Track::eY:
                at.y = rest.position.y + v;
                n->SetLocalPosition(at);
                break;
            case Track::eScaleX:
                scale.x = rest.scale.x * v;
                n->SetLocalScale(scale);
                break;
            case Track::eScaleY:
                scale.y = rest.scale.y * v;
                n->SetLocalScale(scale);
                break;
            case Track::eScale:
                n->SetLocalScale(rest.scale * v);
                break;
            case Track::eTurn:
                n->SetLocalEuler(rest.euler + Vec3(0, 0, v));
                break;
            case Track::eAlpha:
                SetAlpha(n, rest.alpha * v);
                break;
            case Track::eVisible:
                n->SetActive(v >= .5f);
                break;
            case Track::eSprite:
                // Searched from the back, so the times must ascend: with 0, .2 and .4, time .3
                // takes the sprite of .2. Before the first time the node keeps the sprite it has.
                if (auto* image = n->Get<Image>())
                    for (auto i = t.sprites.rbegin(); i != t.sprites.rend(); ++i)
                        if (i->first <= time) {
                            image->SetSprite(i->second);
                            break;
                        }
        }
    }
}

void Effect::OnCloned(const CloneMap& map) {
    // Makes Reset() on the copy restore the copy's own nodes.
    for (Pose& p : mPoses) p.node = map(p.node);
    mThen = nullptr;  // it belongs to who played the original
}

}  // namespace cr
