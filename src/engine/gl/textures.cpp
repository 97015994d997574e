/*
 * Holds textures that can give up their storage and get it back, and fills them from pictures.
 * With a reader, a texture starts without a GL name; Open makes one and Close drops it, while size
 * and reader stay. Fill needs an open texture, since it binds the name as it is.
 */
#include "engine/gl/textures.h"

#include <cstring>

#include "engine/log.h"

namespace cr::gl {
namespace {

constexpr int kUploadPixels = 1 << 16;

/// A colour times its own alpha.
uint32_t Premultiply(uint32_t p) {
    const uint32_t a = p >> 24;
    if (a == 255) return p;
    // Scales two bytes at once, each with sixteen bits of room, and divides by 255 with rounding.
    // For 255 at alpha 128: 32640 + 128 = 32768, plus its own 256th is 32896, and that over 256 is
    // 128.
    auto part = [a](uint32_t two) {
        two = two * a + 0x800080;
        return (two + (two >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    return part(p & 0xFF00FF) | (part(p >> 8 & 0xFF) << 8) | a << 24;
}

}  // namespace

GlTexture::GlTexture(int w, int h, bool smooth, std::weak_ptr<void> context, Renderer::Reader reader)
    : read(std::move(reader)), mFilter(smooth ? GL_LINEAR : GL_NEAREST), mContext(std::move(context)) {
    width = w;
    height = h;
    if (!read) Open();
}

GlTexture::~GlTexture() {
    if (!mContext.expired()) glDeleteTextures(1, &id);  // else it went with the context
}

void GlTexture::Open() {
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    for (GLenum p : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, p, mFilter);
    for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, p, GL_CLAMP_TO_EDGE);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
}

void GlTexture::Close() {
    const GLuint old = std::exchange(id, 0);
    glDeleteTextures(1, &old);
}

void Filler::Fill(Texture& t, int x, int y, const Picture& part) {
    if (part.width <= 0 || part.height <= 0 || x < 0 || y < 0 || x + part.width > t.width ||
        y + part.height > t.height || part.pixels.size() < size_t(part.width) * part.height * 4) {
        LogError("A picture of {} x {} does not fit its texture", part.width, part.height);
        return;
    }
    glBindTexture(GL_TEXTURE_2D, static_cast<GlTexture&>(t).id);
    // The lowest row comes first, and colours are premultiplied: so the edges of transparent parts stay clean.
    // A few rows at a time stay in the processor's cache.
    const int most = std::clamp(kUploadPixels / part.width, 1, part.height);
    // At a width of 1024 that makes 64 rows at a time; a row longer than the limit still goes
    // alone.
    mPixels.resize(size_t(part.width) * most * 4);
    for (int bottom = part.height; bottom > 0; bottom -= most) {
        const int rows = std::min(most, bottom);
        uint8_t* out = mPixels.data();
        for (int row = bottom; row-- > bottom - rows;) {
            const uint8_t* in = part.pixels.data() + size_t(row) * part.width * 4;
            for (int i = 0; i < part.width; ++i, in += 4, out += 4) {
                uint32_t pixel;
                std::memcpy(&pixel, in, 4);
                pixel = Premultiply(pixel);
                std::memcpy(out, &pixel, 4);
            }
        }
        // GL counts rows from below: 30 rows at y 10 of a texture 100 high start at 100 - 10 - 30
        // = 60.
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, t.height - y - bottom, part.width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                        mPixels.data());
    }
}

}  // namespace cr::gl
