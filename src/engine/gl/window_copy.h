#pragma once
#include <memory>
#include <vector>

#include "engine/gl/targets.h"
#include "engine/window.h"

namespace cr::gl {

/// Writes what changed into the window's own pixels, once it is drawn. Presenting a frame would wait for it and copy
/// all.
class WindowCopy {
public:
    /// None where windows have no such pixels.
    static std::unique_ptr<WindowCopy> Find(Window& window);

    void Add(const DrawTree::Box& b) { mUnshown.Add(b); }
    void Show(const Layer& frame, Vec2 size, const Context& context);

private:
    explicit WindowCopy(Window& window) : mWindow(window) {}

    Window& mWindow;
    DrawTree::Boxes mUnshown;
    std::vector<Window::Part> mParts;
    std::vector<uint8_t> mPixels;
    const void* mLast = nullptr;  ///< the pixels of the last time
    Layer mStretched;
};

}  // namespace cr::gl
