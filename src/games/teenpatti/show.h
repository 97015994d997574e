#pragma once
#include "engine/node.h"
#include "engine/tween.h"

namespace cr {

/// Two hands are compared: the request flies from one to the other, the light falls on both, and the winner is told.
class PattiShow {
public:
    ~PattiShow();

    void ShowRequest();
    void ShowCompared();
    void FreshSpotlight();  ///< on the hands that are compared

private:
    Tween mRequest, mMarks;
    Ref<Node> mTip;  ///< the request on its way
};

}  // namespace cr
