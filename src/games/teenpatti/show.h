#pragma once
#include <vector>

#include "engine/tween.h"

namespace cr {

/// Two hands are compared: the request flies from one to the other, the light falls on both, and the winner is told.
class PattiShow {
public:
    ~PattiShow();

    void ShowRequest();
    void ShowCompared();
    void SetSpotlight(const std::vector<int>& seats);  ///< on these hands; none: off

private:
    Tween mRequest, mMarks;
};

}  // namespace cr
