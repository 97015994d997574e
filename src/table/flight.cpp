#include "table/flight.h"

namespace cr {

Tween FlyTo(Node* n, const Scene3dPosWarpItem& to, float seconds, bool local) {
    Ref<Node> node = n;
    std::optional<Scene3dPosWarpItem> from;
    return ValueTo(0, 1, seconds,
                   [=](float t) mutable {
                       if (!node) return;
                       if (!from)
                           from = local ? Scene3dPosWarpItem{node->GetLocalPosition(), node->GetLocalRotation()}
                                        : PlaceOf(node.Get());
                       const Vec3 place = glm::mix(from->pos, to.pos, t);
                       const Quat turn = glm::slerp(from->rot, to.rot, t);
                       if (local) {
                           node->SetLocalPosition(place);
                           node->SetLocalRotation(turn);
                       } else {
                           node->SetPosition(place);
                           node->SetRotation(turn);
                       }
                   })
        .SetOwner(n);
}

}  // namespace cr
