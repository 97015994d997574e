/*
 * Copies a layer into a texture of a quarter of its width and height, then blurs it there in six
 * passes, by turns across and down.
 */
#include "engine/gl/blur.h"

namespace cr::gl {

TexturePtr Blur(const Layer& from, const Programs& programs, const Context& context) {
    constexpr int kShrink = 4;
    const Vec2 size(from.texture->width, from.texture->height);
    // A side under 4 pixels would come out as 0.
    const int w = std::max(1, static_cast<int>(size.x) / kShrink);
    const int h = std::max(1, static_cast<int>(size.y) / kShrink);
    auto result = std::make_shared<GlTexture>(w, h, true, context);
    GlTexture other(w, h, true, context);
    GLuint frame = 0;
    glGenFramebuffers(1, &frame);
    auto drawInto = [frame](const GlTexture& t) {
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, t.id, 0);
    };
    drawInto(*result);
    Copy(from.frame, size, frame, Vec2(w, h));
    glViewport(0, 0, w, h);
    glUseProgram(programs.blur.id);
    glBindVertexArray(programs.noVertices);
    glDisable(GL_BLEND);
    // A texture must not be read while it is drawn into, so two take turns. The number of passes
    // has to be even, or the last one would end in other.
    for (int i = 0; i < 6; ++i) {
        const bool across = i % 2 == 0;
        drawInto(across ? other : *result);
        glBindTexture(GL_TEXTURE_2D, across ? result->id : other.id);
        glUniform2f(programs.blur.step, across ? 1.f / static_cast<float>(w) : 0,
                    across ? 0 : 1.f / static_cast<float>(h));
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
    glEnable(GL_BLEND);
    // This leaves the default frame bound and the small viewport set; the caller has to set its
    // own.
    glDeleteFramebuffers(1, &frame);
    return result;
}

}  // namespace cr::gl
