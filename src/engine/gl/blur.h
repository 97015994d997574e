#pragma once
#include "engine/gl/programs.h"
#include "engine/gl/targets.h"

namespace cr::gl {

/// A smaller, blurred copy of a picture.
TexturePtr Blur(const Layer& from, const Programs& programs, const Context& context);

}  // namespace cr::gl
