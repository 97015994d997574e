#pragma once
#include "engine/node.h"

namespace cr {

struct SystemConstData {
    static constexpr int UILayer = 0;     ///< everything, unless it says otherwise
    static constexpr int SceneLayer = 1;  ///< behind the interface: the table and its room
};

/// The rig of cameras and views: "UGUI" with "Root", "UICamera" and "Main Camera". The one that stands, if there is
/// one.
Node* MakeMainScene();

}  // namespace cr
