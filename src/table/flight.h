#pragma once
#include "engine/tween.h"
#include "table/scene.h"

namespace cr {

/// Where a node is in the world.
inline Scene3dPosWarpItem PlaceOf(const Node* n) {
    return {n->GetPosition(), n->GetRotation()};
}

/// Straight to another place in the world (or, local, in its parent), from where the node is when it sets off.
Tween FlyTo(Node* n, const Scene3dPosWarpItem& to, float seconds, bool local = false);

/// While a card flies over the felt, its shadow runs along there.
void CastShadow(Node* card, float seconds);

}  // namespace cr
