#pragma once
#include "engine/delegate.h"
#include "engine/node.h"

namespace cr {

/// Five spinning coins that fly one after another, and are gone once the last has landed.
class goldFlyEffect : public Component {
public:
    static goldFlyEffect* OpenGoldFlyEffect();  ///< none without its template

    /// Places in the parent's units; seconds of a coin's flight.
    void InitData(Vec2 begin, Vec2 end, Node* parent, float seconds, Action then = {});
};

}  // namespace cr
