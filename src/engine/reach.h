/*
 * Finds listeners that a finger cannot reach although the player sees them. Walk goes down from
 * the roots; for a listener that can be touched at all, FindShape names the picture a player would
 * aim at, and Press tries a grid of points on it with the engine's own hit test. Where something
 * else answers, IsCovered decides whether that is rightly so or a fault. The first fault of a
 * listener ends its test, so it has one line at most.
 */
#pragma once
// For tests: whether a finger gets what it sees.
#include <array>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/text.h"

namespace cr {

/// Presses everything that listens in its middle and near its corners and edges, and notes where something else answers
/// that does not show there. What a picture covers is covered.
class Reach {
public:
    /// A line for each: what is out of reach, where, and what is in the way.
    static std::string FindFaults() {
        Reach r;
        for (Node* n : Engine::Get().GetRoots()) r.Walk(n);
        return r.mFaults;
    }

private:
    // Some components listen only at times and are asked; the others count whenever they are
    // active.
    static bool Listens(const Node* n) {
        return std::ranges::any_of(n->GetComponents(), [](auto& component) {
            const Component* c = component.get();
            const auto* some = dynamic_cast<const IListensAtTimes*>(c);
            return c->IsActive() &&
                   ((dynamic_cast<const IPointerClick*>(c) && (!some || some->ListensTo(ePointer::eClick))) ||
                    (dynamic_cast<const IPointerDown*>(c) && (!some || some->ListensTo(ePointer::eDown))));
        });
    }
    static bool IsSeen(const Node* n) {
        const auto* g = n->Get<Graphic>();
        if (!g || !g->IsActive() || g->IsHidden()) return false;
        if (const auto* t = dynamic_cast<const Text*>(g); t && t->GetText().empty()) return false;
        float alpha = g->GetColor().a;
        // Groups multiply all the way up: .2 within .2 leaves .04, which counts as unseen.
        for (const Node* p = n; p; p = p->GetParent())
            if (const auto* group = p->Get<OpacityGroup>()) alpha *= group->GetAlpha();
        return alpha > .05f;
    }
    static bool IsGlow(const Image& image) {
        const std::string name = image.GetSprite() ? image.GetSprite()->name : "";
        return name.ends_with("glow") || name.ends_with("rays") || name.ends_with("shadow");
    }
    /// The picture that a player aims at: its own, or the largest on it.
    static Node* FindShape(Node* n, const Node* listener) {
        // Pictures below another listener are that one's to aim at.
        if (!n->IsActive() || (n != listener && Listens(n))) return nullptr;
        const auto* image = n->Get<Image>();
        Node* best = image && IsSeen(n) && !IsGlow(*image) ? n : nullptr;
        // Its own picture wins whatever its size; the largest is sought only without one.
        if (best == listener) return best;
        auto area = [](const Node* of) { return of ? of->GetSize().x * of->GetSize().y : 0; };
        for (Node* child : n->GetChildren())
            if (Node* other = FindShape(child, listener); area(other) > area(best)) best = other;
        return best;
    }
    static bool IsInSight(const Node* n, Vec2 screen) {
        const Vec2 size = Engine::Get().GetScreenSize();
        if (!Rect(0, 0, size.x, size.y).Contains(screen)) return false;
        // Each mask on the way up cuts off what lies outside it.
        for (; n; n = n->GetParent())
            if (n->Get<Mask>() && !IsOver(n, screen)) return false;
        return true;
    }
    static std::vector<Ref<Node>> GetHits(Vec2 screen) { return Engine::Get().GetInput().HitTest(screen); }
    static bool TakesTouches(const Node* n) {
        const auto* g = n->Get<Graphic>();
        return n->IsActive() && ((g && g->TakesTouches()) || std::ranges::any_of(n->GetChildren(), TakesTouches));
    }
    static std::string GetPath(const Node* n) {
        std::string path;
        // The root has no parent and is left out of the path.
        for (; n && n->GetParent(); n = n->GetParent()) path = "/" + n->GetName() + path;
        return path;
    }

    void Walk(Node* n) {
        const Vec3 scale = n->GetLocalScale();
        if (!n->IsActive() || scale.x * scale.y == 0) return;
        if (Listens(n) && TakesTouches(n))
            if (Node* shape = FindShape(n, n)) Press(n, shape);
        for (Node* child : n->GetChildren()) Walk(child);
    }

    void Press(Node* listener, Node* shape) {
        constexpr float kStep = 20;  // a finger sees no smaller gap
        // At least 3 and at most 9 a side: 200 by 50 gives 10 by 2, made 9 by 3, so 27 points.
        const glm::ivec2 steps = glm::clamp(glm::ivec2(shape->GetSize() / kStep), 3, 9);
        for (int i = 0; i < steps.x * steps.y; ++i) {
            // The middles of the cells: with 3 steps about .17, .5 and .83, so no point lies on
            // the very border.
            const Vec2 part = (Vec2(i % steps.x, i / steps.x) + .5f) / Vec2(steps);
            const Vec2 at = GetPoint(shape, part);
            if (!shape->Get<Image>()->Hits(shape->GetRect().Min() + part * shape->GetSize())) continue;
            if (!IsInSight(shape, at)) continue;
            const auto hits = GetHits(at);
            const Node* front = hits.empty() ? nullptr : hits.front().Get();
            // Also right is a part within the listener that answers beyond its own bounds.
            if (front && (front->IsChildOf(listener) || (!IsOver(front, at) && Holds(listener, front)))) continue;
            if (IsCovered(listener, shape, at)) continue;
            mFaults += fmt::format("{} at {:.0f} {:.0f}: {}\n", GetPath(listener), at.x, at.y,
                                   front ? GetPath(front) + " is in the way" : "takes no touch");
            return;
        }
    }

    static bool IsCovered(const Node* listener, Node* shape, Vec2 at) {
        auto* picture = shape->Get<Image>();
        // Touchable for one test, the picture turns up among the hits at its own depth and ends
        // the loop below before anything behind it counts as cover. The old value is back before
        // any return.
        const bool takes = picture->TakesTouches();
        picture->SetTakesTouches(true);
        const auto hits = GetHits(at);
        picture->SetTakesTouches(takes);
        for (auto& hit : hits) {
            if (hit->IsChildOf(listener)) return false;
            if (IsOver(hit.Get(), at) && (IsSeen(hit.Get()) || IsMeant(hit.Get(), listener, shape))) return true;
        }
        return false;
    }
    /// Unseen, it takes touches itself: a curtain, the wide edge of a small thing, or a part of a ground.
    static bool IsMeant(const Node* unseen, const Node* listener, const Node* shape) {
        return Listens(unseen) && (Holds(unseen, shape) || Holds(listener, unseen));
    }
    /// As far as the screen goes.
    static bool Holds(const Node* outer, const Node* inner) {
        // Corners are taken a hundredth inward, so that bounds that just meet still hold: 1 and 99
        // on a side of 100. Corners off the screen count as held.
        constexpr float kEdge = .01f;
        const Vec2 size = Engine::Get().GetScreenSize();
        return std::ranges::all_of(std::array<Vec2, 4>{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}}, [&](Vec2 corner) {
            const Vec2 at = GetPoint(inner, glm::mix(Vec2(kEdge), Vec2(1 - kEdge), corner));
            return !Rect(0, 0, size.x, size.y).Contains(at) || IsOver(outer, at);
        });
    }
    // On each axis part runs from 0 to 1 over the node's bounds.
    static Vec2 GetPoint(const Node* n, Vec2 part) {
        return WorldToScreen(n, n->ToWorld(Vec3(n->GetRect().Min() + part * n->GetSize(), 0)));
    }

    std::string mFaults;
};

}  // namespace cr
