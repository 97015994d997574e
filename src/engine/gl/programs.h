#pragma once
#include <GLES3/gl3.h>

#include <string>

namespace cr::gl {

/// Shaders for one kind of drawing, and where their values go.
struct Program {
    GLuint id = 0;
    GLint toClip, dimming, masks, circles, fades, maskCount, pixel, step;

    void Make(const char* vertices, const char* pixels, const std::string& defines = "");
};

struct Programs {
    /// oneTexture: no batch has more.
    explicit Programs(bool oneTexture);

    /// Most batches need neither looks nor masks.
    const Program& GetQuads(bool hasLooks, bool isMasked) const { return mQuads[hasLooks + isMasked * 2]; }
    Program blur, copying;
    GLuint noVertices = 0;  ///< for the last two, which fill their target

private:
    Program mQuads[4];
};

}  // namespace cr::gl
