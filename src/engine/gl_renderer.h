#pragma once
#include <memory>

#include "engine/renderer.h"

namespace cr {

/// Draws with OpenGL ES 3 in the window's context. Not shown, the picture is there for captures only. Its parts are in
/// `gl`: what a frame draws (scene), how (painter, programs), and what is kept of it (model, pages, targets).
std::unique_ptr<Renderer> MakeGlRenderer(Window& window, bool shown);

}  // namespace cr
