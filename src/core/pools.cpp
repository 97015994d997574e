/*
 * Notes how a pooled scene object and all nodes below it look, and puts that look back later.
 * GameObjectPool calls RememberLook once for an object its factory has just made, and RestoreLook
 * shortly after each release, before the object counts as idle. The notes live in a component on
 * the object itself, so they go where it goes.
 */
#include "core/pools.h"

#include "core/animation_holder.h"
#include "core/ui_render_util.h"
#include "engine/graphic.h"

namespace cr {
namespace {

/// How an object of a pool looked when it was made, with all below it.
class FirstLook : public Component {
public:
    // Has to be declared, since the deleted copy constructor suppresses the implicit default one.
    FirstLook() = default;
    FirstLook(const FirstLook&) = delete;  // a copy is not the pool's

    // Animations end before the values are written, or a running one could overwrite them. Nodes
    // destroyed since then are skipped.
    void Restore() const {
        for (auto& l : mLooks) {
            Node* n = l.node.Get();
            if (!n) continue;
            EndAnimations(n);
            UIRenderUtil::ChangeAll(n, UIRenderUtil::eGray | UIRenderUtil::eNoControl | UIRenderUtil::eMulColor, false);
            n->SetLocalEuler(l.euler);
            n->SetLocalScale(l.scale);
            if (n == GetNode()) {
                // Where the object itself lies idle is its pool's matter.
            } else if (n->HasRect()) {
                n->SetAnchoredPosition(l.anchored);
            } else {
                n->SetLocalPosition(l.position);
            }
            if (auto* g = n->Get<Graphic>()) {
                g->SetColor(l.color);
                g->SetTint(l.tint);
                g->SetGrey(l.grey);
            }
            if (auto* o = n->Get<OpacityGroup>()) o->SetAlpha(l.alpha);
        }
    }

    void Keep(Node* n) {
        // The values follow the order of the fields in Look, so the two must change together.
        Look l{n, n->GetLocalEuler(), n->GetLocalScale(), n->GetLocalPosition(), n->GetAnchoredPosition()};
        if (auto* g = n->Get<Graphic>()) {
            l.color = g->GetColor();
            l.tint = g->GetTint();
            l.grey = g->IsGrey();
        }
        if (auto* o = n->Get<OpacityGroup>()) l.alpha = o->GetAlpha();
        mLooks.push_back(std::move(l));
        for (Node* child : n->GetChildren()) Keep(child);
    }

private:
    struct Look {
        Ref<Node> node;
        Vec3 euler, scale, position;
        Vec2 anchored;
        Color color, tint;
        bool grey = false;
        float alpha = 1;
    };

    std::vector<Look> mLooks;
};

}  // namespace

void RememberLook(Node* n) {
    n->Add<FirstLook>()->Keep(n);
}

void RestoreLook(Node* n) {
    // An object that was never remembered only has its animations ended.
    if (auto* first = n->Get<FirstLook>())
        first->Restore();
    else
        EndAnimations(n);
}

}  // namespace cr
