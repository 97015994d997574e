/*
 * Makes the framebuffers that are drawn into, and turns boxes of clip space into pixels. Both
 * kinds of Make do nothing while their measures stay the same, so they can be called each frame.
 * When they return true, the old content is gone and the new framebuffer is bound.
 */
#include "engine/gl/targets.h"

namespace cr::gl {

// From -1..1 to pixels, rounded outwards, then one more: at a width of 800, 0 to 0.5 is 400 to 600
// and becomes 399 to 601.
Area Area::Around(const DrawTree::Box& box, Vec2 screen) {
    return {glm::ivec2(glm::floor((box.min + 1.f) / 2.f * screen) - 1.f),
            glm::ivec2(glm::ceil((box.max + 1.f) / 2.f * screen) + 1.f)};
}

bool Target::Make(int w, int h, int samplesWanted) {
    if (frame && w == width && h == height && samplesWanted == samples) return false;
    Drop();
    width = w;
    height = h;
    samples = samplesWanted;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glGenRenderbuffers(1, &color);
    glBindRenderbuffer(GL_RENDERBUFFER, color);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
    return true;
}

// There is no destructor, so whoever lets go of a target must call this. All goes back to zero,
// and the next Make starts afresh.
void Target::Drop() {
    if (!frame) return;
    glDeleteFramebuffers(1, &frame);
    glDeleteRenderbuffers(1, &color);
    *this = {};
}

bool Layer::Make(int w, int h, const Context& context) {
    if (texture && texture->width == w && texture->height == h) return false;
    texture = std::make_unique<GlTexture>(w, h, false, context);
    // The framebuffer is kept and only gets the new texture, so its name stays valid.
    if (!frame) glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->id, 0);
    return true;
}

void Begin(GLuint frame, Vec2 size) {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, static_cast<int>(size.x), static_cast<int>(size.y));
}

void SetScissor(const Area& a) {
    glScissor(a.min.x, a.min.y, a.max.x - a.min.x, a.max.y - a.min.y);
}

void Copy(GLuint from, Vec2 fromSize, GLuint to, Vec2 toSize, glm::ivec2 at) {
    // The scissor test cuts blits too, so it has to be off here.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, static_cast<int>(fromSize.x), static_cast<int>(fromSize.y), at.x, at.y,
                      at.x + static_cast<int>(toSize.x), at.y + static_cast<int>(toSize.y), GL_COLOR_BUFFER_BIT,
                      fromSize == toSize ? GL_NEAREST : GL_LINEAR);
}

}  // namespace cr::gl
