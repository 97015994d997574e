#pragma once
#include <GLES3/gl3.h>

#include <memory>
#include <utility>
#include <vector>

#include "engine/renderer.h"

namespace cr::gl {

/// As long as it is there, so are its textures. They may outlive it.
using Context = std::shared_ptr<void>;

class GlTexture : public Texture {
public:
    /// reader: it sleeps, until it is filled with that.
    GlTexture(int w, int h, bool smooth, std::weak_ptr<void> context, Renderer::Reader reader = {});
    ~GlTexture() override;
    void Open();
    void Close();
    size_t GetBytes() const { return size_t{4} * width * height; }

    GLuint id = 0;  ///< 0: it sleeps
    Renderer::Reader read;
    uint32_t seen = 0;       ///< the frame
    bool isAwaited = false;  ///< woken for a screen that is still to come

private:
    const GLint mFilter;
    std::weak_ptr<void> mContext;
};

/// Fills textures with pictures.
class Filler {
public:
    void Fill(Texture& t, int x, int y, const Picture& part);

private:
    std::vector<uint8_t> mPixels;
};

}  // namespace cr::gl
