/*
 * Add gathers boxes while frames are drawn; Show reads them back, writes them into the window and
 * then forgets them. Reading waits for the driver, so Show should come when the frame's fence has
 * passed. Whenever Show returns early, the boxes stay for the next time.
 */
#include "engine/gl/window_copy.h"

namespace cr::gl {

std::unique_ptr<WindowCopy> WindowCopy::Find(Window& window) {
    return std::unique_ptr<WindowCopy>(window.GetPixels().first ? new WindowCopy(window) : nullptr);
}

void WindowCopy::Show(const Layer& frame, Vec2 size, const Context& context) {
    const Window::Pixels to = mWindow.GetPixels();
    if (!to.first) return;
    // Another address means another buffer, where what was written earlier can't be relied on.
    if (std::exchange(mLast, to.first) != to.first) mUnshown.Add(kWholeScreen);
    const GlTexture* last = frame.texture.get();
    if (mUnshown.IsEmpty() || !last || Vec2(last->width, last->height) != size) return;
    const Vec2 whole(to.width, to.height);
    const bool isStretched = whole != size;
    if (isStretched) {
        mUnshown.Add(kWholeScreen);
        mStretched.Make(to.width, to.height, context);
        Copy(frame.frame, size, mStretched.frame, whole);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, isStretched ? mStretched.frame : frame.frame);
    mParts.clear();
    for (const DrawTree::Box& b : mUnshown) {
        const Area a = isStretched ? Area{{0, 0}, whole} : Area::Of(b, size);
        const int w = a.max.x - a.min.x, h = a.max.y - a.min.y;
        if (a.IsEmpty()) continue;
        mPixels.resize(std::max(mPixels.size(), size_t{4} * w * h));
        glReadPixels(a.min.x, a.min.y, w, h, GL_RGBA, GL_UNSIGNED_BYTE, mPixels.data());
        // GL's rows go up and the window's go down: at a height of 600, rows 100 to 150 land at
        // 450, the highest first.
        const int top = to.height - a.max.y;
        for (int row = 0; row < h; ++row) {
            const uint8_t* in = mPixels.data() + size_t{4} * (h - 1 - row) * w;
            uint32_t* out = to.first + (top + row) * to.row + a.min.x;
            for (int i = 0; i < w; ++i, in += 4) out[i] = in[0] << 16 | in[1] << 8 | in[2];
        }
        mParts.push_back({a.min.x, top, w, h});
    }
    mUnshown.Clear();
    mWindow.Show(mParts);
}

}  // namespace cr::gl
