#pragma once
#include "engine/node.h"

namespace cr {

/// On the result of a round that the server played for the player. It covers "I'm back": whoever touches anything there
/// is back. Else the next round begins without him.
class Presence : public Component {
public:
    static void Tell();  ///< the server need not play for him any more
    void OnUpdate() override;

private:
    bool mIsTold = false;
};

}  // namespace cr
