#pragma once
// What the tests of this room share.
#include <utility>

#include "engine/graphic.h"

namespace cr {

/// What happened, in its order.
using Log = std::vector<std::string>;
inline Log gLog;
inline Log Take() {
    return std::exchange(gLog, {});
}

/// Takes touches in its rectangle, and draws nothing.
struct Plate : Graphic {
    void Build(Mesh&) override {}
    TexturePtr GetTexture() const override { return nullptr; }
};

}  // namespace cr
