#pragma once
#include <memory>

#include "engine/renderer.h"

namespace cr {

/// Draws with OpenGL ES 3 in the window's context. None when that fails.
std::unique_ptr<Renderer> MakeGlRenderer(Window& window);

}  // namespace cr
