#pragma once
#include "engine/node.h"

namespace cr {

/// On a round's result, which covers "I'm back": whoever touches anything there is back. Else the next round begins
/// without him.
class Presence : public Component {
public:
    static void Tell();  ///< the server need not play for him any more
    void OnUpdate() override;

private:
    bool mIsTold = false;
};

}  // namespace cr
