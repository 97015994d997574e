#include "engine/gl_renderer.h"

#include <GLES3/gl3.h>
#include <dlfcn.h>
#include <link.h>
#include <malloc.h>
#include <sys/mman.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstddef>
#include <cstdlib>
#include <cstring>
#include <thread>

#include "engine/draw_tree.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/window.h"

namespace cr {
namespace {

constexpr int kMostMasks = 8;  ///< one inside the other
/// An unchanged frame isn't shown again, save now and then: a window can lose its picture to another.
constexpr int kIdleFrames = 15;
constexpr float kCalmScreens = 1.5f;
constexpr int kBlurShrink = 4;
constexpr int kUploadPixels = 1 << 16;
/// Frames: how often pages that nobody shows are looked for, and how long they wait for somebody.
constexpr uint32_t kPageRound = 32, kPagePatience = 120;
/// With more bytes of pages than this, those of the last screen make room for the next one's at once.
constexpr size_t kPageRoom = 48 << 20;
constexpr size_t kWakePerFrame = 4 << 20;
constexpr auto kLongPart = std::chrono::milliseconds(8);  ///< of a frame

// Most batches are pictures from one texture: what only the others need is left out there.
constexpr const char* kQuadVertices = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColor;
layout(location = 3) in uint aLook;
uniform mat4 uToClip;
uniform vec3 uDimming;
out vec2 vUv;
out vec4 vColor;
#ifdef LOOKS
flat out uint vLook;
#endif
#ifdef MASKED
uniform mat3 uMasks[8];
out vec3 vMask;
#endif
void main() {
    gl_Position = uToClip * vec4(aPosition, 1.0);
    vUv = aUv;
    vColor = aColor;
#ifdef LOOKS
    vLook = aLook;
#endif
    if ((aLook & 16u) == 0u) vColor.rgb *= uDimming;
#ifdef MASKED
    vMask = uMasks[0] * gl_Position.xyw;
#endif
}
)";
constexpr const char* kQuadPixels = R"(
uniform sampler2D uTexture0, uTexture1, uTexture2, uTexture3;
in vec2 vUv;
in vec4 vColor;
out vec4 oColor;

#ifdef MASKED
uniform mat3 uMasks[8];
uniform bool uCircles[8];
uniform int uMaskCount;
uniform vec2 uPixel;
in vec3 vMask;

float Cover(vec3 p, bool circle) {
    if (p.z <= 0.0) return 0.0;
    vec2 at = abs(p.xy / p.z);
    if (circle) at = vec2(length(at), 0.0);
    vec2 inside = clamp((1.0 - at) / max(fwidth(at), 1e-6) + 0.5, 0.0, 1.0);
    return min(inside.x, inside.y);
}
#endif

#ifdef LOOKS
flat in uint vLook;
#endif

void main() {
#ifdef LOOKS
    vec4 color = vColor;
    if ((vLook & 8u) == 0u) {
#ifdef ONE_TEXTURE
        color *= texture(uTexture0, vUv);
#else
        uint slot = vLook & 3u;  // no sampler can be chosen at run time
        if (slot == 0u) color *= texture(uTexture0, vUv);
        else if (slot == 1u) color *= texture(uTexture1, vUv);
        else if (slot == 2u) color *= texture(uTexture2, vUv);
        else color *= texture(uTexture3, vUv);
#endif
    }
    if ((vLook & 4u) != 0u) color.rgb = vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114)));
#else
    vec4 color = vColor * texture(uTexture0, vUv);
#endif
#ifdef MASKED
    color *= Cover(vMask, uCircles[0]);
    for (int i = 1; i < uMaskCount; ++i)
        color *= Cover(uMasks[i] * vec3(gl_FragCoord.xy * uPixel - 1.0, 1.0), uCircles[i]);
#endif
    oColor = color;
}
)";

constexpr const char* kSolidVertices = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec2 aUv;
uniform mat4 uToClip, uToWorld;
out vec3 vNormal;
out vec2 vUv;
void main() {
    gl_Position = uToClip * (uToWorld * vec4(aPosition, 1.0));
    vNormal = mat3(uToWorld) * aNormal;
    vUv = aUv;
}
)";
constexpr const char* kSolidPixels = R"(
uniform sampler2D uTexture0;
uniform vec4 uColor;
uniform bool uTextured, uLit;
in vec3 vNormal;
in vec2 vUv;
out vec4 oColor;
void main() {
    vec4 color = uTextured ? uColor * texture(uTexture0, vUv) : uColor;
    float size = length(vNormal);
    if (uLit && size > 0.0) color.rgb *= 0.65 + 0.35 * dot(vNormal / size, normalize(vec3(-0.4, 0.8, -0.5)));
    if (color.a <= 0.0) discard;
    oColor = color;
}
)";

constexpr const char* kScreenVertices = R"(
out vec2 vUv;
void main() {
    vUv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(vUv * 2.0 - 1.0, 0.0, 1.0);
}
)";
constexpr const char* kCopyPixels = R"(
uniform sampler2D uTexture0;
out vec4 oColor;
void main() {
    oColor = texelFetch(uTexture0, ivec2(gl_FragCoord.xy), 0);
}
)";
constexpr const char* kBlurPixels = R"(
uniform sampler2D uTexture0;
uniform vec2 uStep;
in vec2 vUv;
out vec4 oColor;
void main() {
    // Between two pixels, one look reads both.
    oColor = texture(uTexture0, vUv) * 0.227027;
    oColor += (texture(uTexture0, vUv + uStep * 1.384615) + texture(uTexture0, vUv - uStep * 1.384615)) * 0.316216;
    oColor += (texture(uTexture0, vUv + uStep * 3.230769) + texture(uTexture0, vUv - uStep * 3.230769)) * 0.070270;
}
)";

/// Mesa's software driver: the processor draws.
bool IsSoftware() {
    auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name && std::strstr(name, "llvmpipe");
}

/// Where the processor draws, pictures lie in common memory. The first touch of it costs more than filling it, in a
/// virtual machine ten times as much: a thread of its own does that before it is needed.
class Reserve {
public:
    ~Reserve() {
        mWork = eEnd;
        mWork.notify_one();
    }
    void Open() {
#if defined(__GLIBC__) && !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
        if (!IsSoftware()) return;
        // The driver takes and returns some megabytes each frame. When the C library hands them back to the system
        // every time, a frame takes three times as long.
        mallopt(M_TRIM_THRESHOLD, 128 * kMegabyte);
        mallopt(M_MMAP_THRESHOLD, 32 * kMegabyte);
        mallopt(M_TOP_PAD, 4 * kMegabyte);
        mThread = std::jthread([this] { Run(); });
        mUsed = kMost;
        Fill();
#endif
    }
    void Use(size_t bytes) {
        mUsed += bytes;
    }
    /// What was given back goes to the system, too.
    void Trim() {
        if (mThread.joinable() && mWork == eNone) {
            mUsed = kMost;  // the next screen needs some at once
            mWork = eTrim;
            mWork.notify_one();
        }
    }
    /// Once some of it is used. Taken here and given back there, the parts belong to the one heap.
    void Fill() {
        if (mUsed < kMost || !mThread.joinable() || mWork != eNone) return;
        mUsed = 0;
        for (void*& p : mParts) p = std::malloc(kPart);
        mWork = eFill;
        mWork.notify_one();
    }

private:
    void Run() {
        for (;;) {
            mWork.wait(eNone);
            if (mWork == eEnd) return;
            if (mWork == eTrim) malloc_trim(0);
            for (void*& p : mParts) {
                if (!p) continue;
                const auto from = (reinterpret_cast<uintptr_t>(p) + 4095) & ~uintptr_t{4095};
                madvise(reinterpret_cast<void*>(from), kPart - 4096, MADV_HUGEPAGE);
                for (size_t i = 0; i < kPart - 4096; i += 4096) reinterpret_cast<volatile char*>(from)[i] = 0;
                std::free(std::exchange(p, nullptr));
            }
            for (int done : {eFill, eTrim}) mWork.compare_exchange_strong(done, eNone);
        }
    }

    enum eWork { eNone, eFill, eTrim, eEnd };
    static constexpr size_t kMegabyte = 1 << 20, kPart = 5 * kMegabyte, kMost = 4 * kMegabyte;
    size_t mUsed = 0;  ///< since the last time
    std::array<void*, 2> mParts{};
    std::atomic<int> mWork = eNone;
    std::jthread mThread;
};

/// A colour times its own alpha.
uint32_t Premultiply(uint32_t p) {
    const uint32_t a = p >> 24;
    if (a == 255) return p;
    auto part = [a](uint32_t two) {
        two = two * a + 0x800080;
        return (two + (two >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    return part(p & 0xFF00FF) | (part(p >> 8 & 0xFF) << 8) | a << 24;
}

/// Mesa's driver is a library that goes and comes with every context, which takes longer than all else about one, and
/// loses some memory each time.
void KeepDriver() {
#ifdef __GLIBC__
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
            if (std::strstr(library->dlpi_name, "_dri.so"))
                dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
#endif
}

GLuint Compile(GLenum kind, const std::string& defines, const char* source) {
    const char* parts[] = {"#version 300 es\nprecision highp float;\n", defines.c_str(), source};
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    char text[512] = "";
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) LogError("A shader does not compile: {}", text);
    return shader;
}

struct Program {
    GLuint id = 0;
    GLint toClip, toWorld, dimming, masks, circles, maskCount, pixel, color, textured, lit, step;

    void Make(const char* vertices, const char* pixels, const std::string& defines = "") {
        id = glCreateProgram();
        for (GLuint shader :
             {Compile(GL_VERTEX_SHADER, defines, vertices), Compile(GL_FRAGMENT_SHADER, defines, pixels)}) {
            glAttachShader(id, shader);
            glDeleteShader(shader);
        }
        glLinkProgram(id);
        auto find = [this](const char* name) { return glGetUniformLocation(id, name); };
        toClip = find("uToClip");
        toWorld = find("uToWorld");
        dimming = find("uDimming");
        masks = find("uMasks");
        circles = find("uCircles");
        maskCount = find("uMaskCount");
        pixel = find("uPixel");
        color = find("uColor");
        textured = find("uTextured");
        lit = find("uLit");
        step = find("uStep");
        glUseProgram(id);
        for (int i = 0; i < static_cast<int>(DrawTree::kSlots); ++i)
            glUniform1i(find(fmt::format("uTexture{}", i).c_str()), i);
    }
};

class GlTexture : public Texture {
public:
    GlTexture(int w, int h, bool smooth, std::weak_ptr<void> context, Renderer::Reader reader = {})
        : read(std::move(reader)), mFilter(smooth ? GL_LINEAR : GL_NEAREST), mContext(std::move(context)) {
        width = w;
        height = h;
        if (!read) Open();
    }
    ~GlTexture() override {
        if (!mContext.expired()) glDeleteTextures(1, &id);  // else it went with the context
    }
    void Open() {
        glGenTextures(1, &id);
        glBindTexture(GL_TEXTURE_2D, id);
        for (GLenum p : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, p, mFilter);
        for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, p, GL_CLAMP_TO_EDGE);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
    }
    void Close() {
        const GLuint old = std::exchange(id, 0);
        glDeleteTextures(1, &old);
    }

    GLuint id = 0;  ///< 0: it sleeps
    Renderer::Reader read;
    uint32_t seen = 0;       ///< the frame
    bool isAwaited = false;  ///< woken for a screen that is still to come
    size_t GetBytes() const { return size_t{4} * width * height; }

private:
    const GLint mFilter;
    std::weak_ptr<void> mContext;
};

/// Something to draw into, other than the window.
struct Target {
    GLuint frame = 0, color = 0, depth = 0;
    int width = 0, height = 0, samples = 0;

    /// True when it is new.
    bool Make(int w, int h, int samplesWanted) {
        if (frame && w == width && h == height && samplesWanted == samples) return false;
        Drop();
        width = w;
        height = h;
        samples = samplesWanted;
        glGenFramebuffers(1, &frame);
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        Attach(color, GL_RGBA8, GL_COLOR_ATTACHMENT0);
        return true;
    }
    /// Only solid things need it.
    void AddDepth() {
        if (!depth) Attach(depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    }
    void Drop() {
        if (!frame) return;
        glDeleteFramebuffers(1, &frame);
        glDeleteRenderbuffers(1, &color);
        glDeleteRenderbuffers(1, &depth);
        *this = {};
    }

private:
    void Attach(GLuint& buffer, GLenum format, GLenum place) {
        glGenRenderbuffers(1, &buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    }
};

/// A picture that is drawn into, and drawn from later.
struct Layer {
    std::unique_ptr<GlTexture> texture;
    GLuint frame = 0;

    /// True when it is new.
    bool Make(int w, int h, const std::shared_ptr<void>& context) {
        if (texture && texture->width == w && texture->height == h) return false;
        texture = std::make_unique<GlTexture>(w, h, false, context);
        if (!frame) glGenFramebuffers(1, &frame);
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->id, 0);
        return true;
    }
};

class GlRenderer : public Renderer {
public:
    GlRenderer(Window& window, bool shown) : mWindow(window), mShown(shown) {
        mReserve.Open();
        KeepDriver();
        mSize = window.GetSize();
        for (int i = 0; i < 4; ++i)
            mQuads[i].Make(kQuadVertices, kQuadPixels,
                           std::string(i & 1 ? "#define LOOKS\n" : "") + (i & 2 ? "#define MASKED\n" : "") +
                               (mSoftware ? "#define ONE_TEXTURE\n" : ""));
        mSolid.Make(kSolidVertices, kSolidPixels);
        mBlur.Make(kScreenVertices, kBlurPixels);
        mCopying.Make(kScreenVertices, kCopyPixels);
        glGenVertexArrays(1, &mNoVertices);
        glEnable(GL_BLEND);
    }

    void Resize(int width, int height) override {
        mSize = Vec2(width, height);
        mStale = true;
    }

    TexturePtr MakeTexture(const Picture& p, bool smooth) override {
        auto t = std::make_shared<GlTexture>(std::max(p.width, 1), std::max(p.height, 1), smooth, mContext);
        mReserve.Use(size_t{4} * p.width * p.height);
        Fill(*t, 0, 0, p);
        return t;
    }

    TexturePtr MakePage(int width, int height, Reader read) override {
        auto page = std::make_shared<GlTexture>(width, height, true, mContext, std::move(read));
        mPages.push_back(page);
        return page;
    }

    bool Wake(const TexturePtr& t) override {
        auto& page = static_cast<GlTexture&>(*t);
        page.isAwaited = true;
        return Wake(page);
    }

    void Update(const TexturePtr& t, int x, int y, const Picture& part) override {
        // The software driver would first draw all that reads from it.
        if (mSoftware)
            mUpdates.push_back({t, x, y, part});
        else
            Fill(*t, x, y, part);
    }

    void Fill(Texture& t, int x, int y, const Picture& part) {
        if (part.width <= 0 || part.height <= 0 || x < 0 || y < 0 || x + part.width > t.width ||
            y + part.height > t.height || part.pixels.size() < size_t(part.width) * part.height * 4) {
            LogError("A picture of {} x {} does not fit its texture", part.width, part.height);
            return;
        }
        glBindTexture(GL_TEXTURE_2D, static_cast<GlTexture&>(t).id);
        // The lowest row comes first, and colours are premultiplied: so the edges of transparent parts stay clean.
        // A few rows at a time stay in the processor's cache.
        const int most = std::clamp(kUploadPixels / part.width, 1, part.height);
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
            glTexSubImage2D(GL_TEXTURE_2D, 0, x, t.height - y - bottom, part.width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                            mPixels.data());
        }
    }

    void SetMultisampling(int samples) override {
        GLint most = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        mSamples = std::clamp(samples, 0, static_cast<int>(most));
        mTree.SetSmooth(mSamples > 0);
        mStale = true;
    }

    void Frame() override {
        mWaits = false;
        const auto begin = std::chrono::steady_clock::now();
        mReserve.Fill();
        if (++mFrames % kPageRound == 0) LetPagesSleep();
        if (mWindow.TakeExposed()) {
            mUnshown.Add({Vec2(-1), Vec2(1)});
            mIdle = kIdleFrames;
        }
        if (mIsDirect && IsDone(mUnderWay[mTurn])) Show();
        mTree.Update(std::exchange(mTreeChanged, false));
        Plan();
        for (const DrawTree::Box& b : mTree.GetChanged()) mChanged.Add(b);
        mLowest = std::min(mLowest, GetLowestChange());
        if (MakeTargets() || mStale) {
            mChanged.Add({Vec2(-1), Vec2(1)});
            mLowest = {};
        }
        mStale = false;
        // While the whole model moves, nobody sees the steps at its edges, and smoothing them would cost half the
        // frame.
        const bool moves = mLowest < mModelEnd && mChanged.IsAll() && mNow.solids.empty();
        if (std::exchange(mMoves, moves) && moves) {
            mIsRough = true;
            mModelEnd = {};
        } else {
            Smooth();
        }
        if (mLowest < mKept) mKept = {};
        if (mChanged.IsEmpty() && !mIsHalf) {
            if (++mIdle < kIdleFrames) return;
            mUnshown.Add({Vec2(-1), Vec2(1)});
        }
        // What changed is drawn with the next frame. A new screen may have many pages to wake: some a frame.
        if (mLazy) return;
        // Writing its texts, waking its pages and drawing it are a frame's work each. No picture waits twice for this.
        const bool isNewScreen = mChanged.IsAll() && (mTree.GetRebuilt() || GetSleeper());
        auto isLate = [&] {
            return isNewScreen && std::chrono::steady_clock::now() - begin > kLongPart && !std::exchange(mIsLate, true);
        };
        if (isLate() || !WakePages(kWakePerFrame) || isLate() || IsBusy()) return;
        mIsLate = false;
        // The first one has read fonts; compiling the first program would make it twice as long.
        if (std::exchange(mIsFirst, false) && !mUpdates.empty()) return;
        mIdle = 0;
        Prepare();
        // Smoothing a whole model would wait until it is drawn: the rest comes with the next frame.
        if (mSoftware && !mIsHalf && mLowest < mModelEnd && mChanged.IsAll() && mNow.solids.empty()) {
            SendAll();
            DrawModel();
            mIsHalf = true;
            mCalm = {};
            mChanged.Clear();
            mLowest = kEnd;
            return Flush();
        }
        Draw();
        if (mShown && !mIsDirect) {
            const Window::Part shown = mWindow.GetShownPart();
            constexpr GLfloat kBars[] = {0, 0, 0, 1};
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
            glClearBufferfv(GL_COLOR, 0, kBars);
            Copy(mScreen.frame, mSize, 0, {shown.width, shown.height}, {shown.x, shown.y});
            mWindow.Present();
        }
        Flush();
    }

    Picture Capture() override {
        if (mWaits) Frame();
        if (!mScreen.frame) return {};
        Smooth();
        Draw();
        const int w = mScreen.texture->width, h = mScreen.texture->height;
        Picture p{w, h, {}};
        glBindFramebuffer(GL_FRAMEBUFFER, mScreen.frame);
        p.pixels.resize(size_t(w) * h * 4);
        glReadPixels(0, 0, w, h, GL_RGBA, GL_UNSIGNED_BYTE, p.pixels.data());
        for (int row = 0; row < h / 2; ++row)
            std::swap_ranges(p.pixels.begin() + size_t(row) * w * 4, p.pixels.begin() + size_t(row + 1) * w * 4,
                             p.pixels.begin() + size_t(h - 1 - row) * w * 4);
        return p;
    }

    TexturePtr CaptureTexture() override {
        if (mWaits) Frame();
        if (!mScreen.frame) return nullptr;
        Smooth();
        Draw();
        Layer copy;
        copy.Make(mScreen.texture->width, mScreen.texture->height, mContext);
        Begin(copy.frame);
        Fill(mScreen);
        glDeleteFramebuffers(1, &copy.frame);
        return std::move(copy.texture);
    }

    TexturePtr CaptureBlurred() override {
        if (mWaits) Frame();
        if (!mScreen.frame) return nullptr;
        Draw();
        const Vec2 size(mScreen.texture->width, mScreen.texture->height);
        const int w = std::max(1, static_cast<int>(size.x) / kBlurShrink);
        const int h = std::max(1, static_cast<int>(size.y) / kBlurShrink);
        auto result = std::make_shared<GlTexture>(w, h, true, mContext);
        GlTexture other(w, h, true, mContext);
        GLuint frame = 0;
        glGenFramebuffers(1, &frame);
        auto drawInto = [frame](const GlTexture& t) {
            glBindFramebuffer(GL_FRAMEBUFFER, frame);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, t.id, 0);
        };
        drawInto(*result);
        Copy(mScreen.frame, size, frame, Vec2(w, h));
        glViewport(0, 0, w, h);
        glUseProgram(mBlur.id);
        glBindVertexArray(mNoVertices);
        glDisable(GL_BLEND);
        for (int i = 0; i < 6; ++i) {
            const bool across = i % 2 == 0;
            drawInto(across ? other : *result);
            glBindTexture(GL_TEXTURE_2D, across ? result->id : other.id);
            glUniform2f(mBlur.step, across ? 1.f / static_cast<float>(w) : 0, across ? 0 : 1.f / static_cast<float>(h));
            glDrawArrays(GL_TRIANGLES, 0, 3);
        }
        glEnable(GL_BLEND);
        glDeleteFramebuffers(1, &frame);
        return result;
    }

    Counts GetCounts() const override {
        Counts c;
        c.rebuilt = mTree.GetRebuilt();
        for (const DrawTree::List* l : mTree.GetLists()) {
            c.batches += static_cast<int>(l->batches.size());
            c.vertices += static_cast<int>(l->vertices.size());
        }
        return c;
    }

private:
    /// A place in the order of drawing: before this item of this list.
    struct Cut {
        size_t list = 0, item = 0;
        auto operator<=>(const Cut&) const = default;
    };
    static constexpr Cut kEnd{DrawTree::kNone, 0};
    /// Pixels of the screen.
    struct Area {
        glm::ivec2 min{0}, max{0};
        bool IsEmpty() const { return min.x >= max.x || min.y >= max.y; }
        Area Cut(const Area& a) const { return {glm::max(min, a.min), glm::min(max, a.max)}; }
    };

    struct NewPart {
        std::weak_ptr<Texture> texture;
        int x, y;
        Picture picture;
    };

    struct Solid {
        std::shared_ptr<const std::vector<MeshView::Point>> points;
        TexturePtr texture;
        Mat4 toWorld;
        Color color;
        bool lit;
        bool operator==(const Solid&) const = default;
    };
    struct SolidBuffer {
        std::weak_ptr<const void> points;
        GLuint array, buffer;
    };
    /// What one camera draws.
    struct Pass {
        Mat4 toClip;
        bool clears;
        Color background;
        size_t solids, lists;  ///< where its own end
        bool operator==(const Pass&) const = default;
    };
    struct Scene {
        std::vector<Pass> passes;
        std::vector<Solid> solids;
        std::vector<DrawTree::List*> lists;
        Color dimming;
        bool operator==(const Scene&) const = default;
    };

    void Plan() {
        mCamerasByDepth = mCameras;
        for (size_t i = 1; i < mCamerasByDepth.size(); ++i)
            for (size_t j = i; j > 0 && mCamerasByDepth[j]->depth < mCamerasByDepth[j - 1]->depth; --j)
                std::swap(mCamerasByDepth[j], mCamerasByDepth[j - 1]);
        Scene& s = mNext;
        s.passes.clear();
        s.solids.clear();
        s.lists.clear();
        s.dimming = mDimming;
        for (const Camera* camera : mCamerasByDepth) {
            for (bool solid : {true, false})  // what shines through comes last
                for (const MeshView* m : mMeshes)
                    if (m->points && !m->points->empty() && (m->color.a >= 1) == solid &&
                        (camera->layers >> m->GetNode()->GetLayer() & 1))
                        s.solids.push_back({m->points, m->texture, m->GetNode()->GetMatrix(), m->color, m->lit});
            for (DrawTree::List* l : mTree.GetLists())
                if (l->camera == camera) s.lists.push_back(l);
            s.passes.push_back(
                {camera->GetViewProjection(), camera->clears, camera->background, s.solids.size(), s.lists.size()});
        }
        if (mNow == mNext) return;
        std::swap(mNow, mNext);
        mStale = true;
    }

    bool Wake(GlTexture& page) {
        page.seen = mFrames;
        if (page.id) return false;
        MakeRoom(page.GetBytes());
        Picture p{page.width, page.height, std::move(mPagePixels)};
        if (!page.read(p)) {
            LogError("A page of pictures cannot be read");
            p = {page.width = 1, page.height = 1, std::vector<uint8_t>(4)};
        }
        page.Open();
        mReserve.Use(page.GetBytes());
        Fill(page, 0, 0, p);
        mPagePixels = std::move(p.pixels);
        return true;
    }

    /// A page that is shown, or will be with this frame, and sleeps.
    GlTexture* GetSleeper() const {
        for (const DrawTree::List* list : mNow.lists)
            for (const DrawTree::Batch& b : list->batches)
                for (uint32_t i = 0; i < b.textureCount; ++i)
                    if (auto* t = static_cast<GlTexture*>(const_cast<Texture*>(b.textures[i])); !t->id) return t;
        return nullptr;
    }

    /// False: there are more than these bytes.
    bool WakePages(size_t most) {
        size_t bytes = 0;
        while (GlTexture* page = GetSleeper()) {
            if (bytes && bytes + page->GetBytes() > most) return false;
            Wake(*page);
            bytes += page->GetBytes();
        }
        return true;
    }

    void MarkSeen() {
        for (auto& list : mTree.GetAllLists())
            for (DrawTree::Item& item : list->items)
                if (auto* t = static_cast<GlTexture*>(item.texture.get())) {
                    t->seen = mFrames;
                    t->isAwaited = false;
                }
    }

    void MakeRoom(size_t bytes) {
        MarkSeen();
        std::vector<std::shared_ptr<GlTexture>> unseen;
        for (const auto& weak : mPages)
            if (const auto page = weak.lock(); page && page->id) {
                bytes += page->GetBytes();
                if (page->seen != mFrames && !page->isAwaited) unseen.push_back(page);
            }
        std::ranges::sort(unseen, {}, [](auto& page) { return page->seen; });
        for (const auto& page : unseen) {
            if (bytes <= kPageRoom) return;
            page->Close();
            bytes -= page->GetBytes();
        }
    }

    void LetPagesSleep() {
        MarkSeen();
        bool some = false;
        std::erase_if(mPages, [&](const std::weak_ptr<GlTexture>& weak) {
            const auto page = weak.lock();
            if (page && page->id && mFrames - page->seen > kPagePatience) {
                page->Close();
                some = true;
            }
            return !page;
        });
        if (some) mReserve.Trim();
    }

    /// Brings what changed to the graphics card.
    void Send(DrawTree::List& list) {
        if (list.newVertices.IsEmpty() && list.newIndices.IsEmpty()) return;
        if (!list.buffers[0]) {
            glGenVertexArrays(1, &list.buffers[0]);
            glGenBuffers(2, &list.buffers[1]);
            glBindVertexArray(list.buffers[0]);
            glBindBuffer(GL_ARRAY_BUFFER, list.buffers[1]);
            glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, list.buffers[2]);
            using V = DrawTree::Vertex;
            auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
            glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(V), at(offsetof(V, position)));
            glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(V), at(offsetof(V, uv)));
            glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(V), at(offsetof(V, color)));
            glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(V), at(offsetof(V, look)));
            for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
        }
        glBindVertexArray(list.buffers[0]);
        glBindBuffer(GL_ARRAY_BUFFER, list.buffers[1]);
        auto send = [](GLenum kind, auto& data, DrawTree::Span& span, size_t& size) {
            span.to = std::min(span.to, static_cast<uint32_t>(data.size()));  // it may have shrunk since
            if (span.IsEmpty()) {
                span = {};
                return;
            }
            constexpr size_t kOne = sizeof(data[0]);
            // Replaced as a whole, the old buffer may still be read from.
            if (data.size() > size || (span.to - span.from) * 2 > data.size()) {
                glBufferData(kind, static_cast<GLsizeiptr>(data.size() * kOne), data.data(), GL_DYNAMIC_DRAW);
                size = data.size();
            } else {
                glBufferSubData(kind, static_cast<GLintptr>(span.from * kOne),
                                static_cast<GLsizeiptr>((span.to - span.from) * kOne), data.data() + span.from);
            }
            span = {};
        };
        send(GL_ARRAY_BUFFER, list.vertices, list.newVertices, list.sizes[0]);
        send(GL_ELEMENT_ARRAY_BUFFER, list.indices, list.newIndices, list.sizes[1]);
    }

    static void Copy(GLuint from, Vec2 fromSize, GLuint to, Vec2 toSize, glm::ivec2 at = {0, 0}) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
        glBlitFramebuffer(0, 0, static_cast<int>(fromSize.x), static_cast<int>(fromSize.y), at.x, at.y,
                          at.x + static_cast<int>(toSize.x), at.y + static_cast<int>(toSize.y), GL_COLOR_BUFFER_BIT,
                          fromSize == toSize ? GL_NEAREST : GL_LINEAR);
    }

    Cut GetLowestChange() const {
        for (size_t i = 0; i < mNow.lists.size(); ++i)
            if (mNow.lists[i]->firstChanged != DrawTree::kNone) return {i, mNow.lists[i]->firstChanged};
        return kEnd;
    }

    /// True when there is nothing to build on.
    bool MakeTargets() {
        const int w = static_cast<int>(mSize.x), h = static_cast<int>(mSize.y);
        bool fresh = mScreen.Make(w, h, mContext);
        const auto [end, last] = FindModel();
        mModelEnd = end;
        fresh |= std::exchange(mModelLast, last) != last;
        if (!last) return fresh;
        return MakeModelTargets() || fresh;
    }

    bool MakeModelTargets() {
        const int w = static_cast<int>(mSize.x), h = static_cast<int>(mSize.y);
        const bool fresh = mModel.Make(w, h, mContext);
        return mSampled.Make(w, h, mSamples) || fresh;
    }

    /// The driver compiles a program when it first meets a kind of target and texture: one a frame, before a screen
    /// needs them all at once.
    void Prepare() {
        constexpr int kKinds = 4 * 2 * 2;
        if (!mSoftware || mPrepared > kKinds || mChanged.IsAll()) return;
        for (auto& list : mTree.GetAllLists()) {
            if (!list->buffers[0] || list->indices.size() < 3) continue;
            MakeModelTargets();
            const int kind = mPrepared++;
            if (kind == kKinds) {
                glBindFramebuffer(GL_READ_FRAMEBUFFER, mSampled.frame);
                glBindFramebuffer(GL_DRAW_FRAMEBUFFER, mModel.frame);
                return glBlitFramebuffer(0, 0, 1, 1, 0, 0, 1, 1, GL_COLOR_BUFFER_BIT, GL_NEAREST);
            }
            // Sides that are no power of two count as another kind.
            const int side = kind & 4 ? 4 : 3;
            const GlTexture texture(side, side, true, mContext);
            Begin(kind & 8 ? mScreen.frame : mSampled.frame);
            glEnable(GL_SCISSOR_TEST);
            glScissor(0, 0, 0, 0);
            glUseProgram(mQuads[kind % 4].id);
            glBindVertexArray(list->buffers[0]);
            glDrawElements(GL_TRIANGLES, 3, GL_UNSIGNED_INT, nullptr);
            return glDisable(GL_SCISSOR_TEST);
        }
    }

    /// Where that ends which is more than flat pictures: the model of a table. `last` tells it from another.
    std::pair<Cut, const void*> FindModel() const {
        std::pair<Cut, const void*> end;
        size_t solid = 0, list = 0;
        for (const Pass& pass : mNow.passes) {
            if (std::exchange(solid, pass.solids) < pass.solids) end = {{list, 1}, mNow.solids[solid - 1].points.get()};
            for (; list < pass.lists; ++list)
                if (const size_t n = mNow.lists[list]->modelEnd)
                    end = {{list, n}, mNow.lists[list]->items[n - 1].graphic};
        }
        return end;
    }

    /// What lies below all that moved for some time is kept as a picture, when that will soon have paid.
    void Keep() {
        const Cut calm = std::exchange(mCalm, kEnd), from = std::max(mKept, mModelEnd);
        mCalmPixels = 0;
        if (calm <= from) return;
        const Area all{{0, 0}, mSize};
        mKeptPicture.Make(all.max.x, all.max.y, mContext);
        Begin(mKeptPicture.frame);
        SetScissor(all);
        if (mKept <= mModelEnd) Restore();
        Draw(from, calm, all);
        mKept = calm;
    }

    /// Into the target, what lies below all that is drawn from now on.
    void Restore() {
        const Layer* from = mKept > mModelEnd ? &mKeptPicture : mModelEnd > Cut{} ? &mModel : nullptr;
        if (!from) {
            glClearColor(0, 0, 0, 1);
            return glClear(GL_COLOR_BUFFER_BIT);
        }
        Fill(*from);
    }

    /// The target that is drawn into, with this one's picture.
    void Fill(const Layer& from) {
        glUseProgram(mCopying.id);
        glBindTexture(GL_TEXTURE_2D, from.texture->id);
        glBindVertexArray(mNoVertices);
        glDisable(GL_BLEND);
        glDrawArrays(GL_TRIANGLES, 0, 3);
        glEnable(GL_BLEND);
    }

    /// After a frame in which the model moved.
    void Smooth() {
        if (!std::exchange(mIsRough, false)) return;
        mModelEnd = FindModel().first;
        mChanged.Add({Vec2(-1), Vec2(1)});
        mLowest = mKept = {};
    }

    static bool IsDone(GLsync& s) {
        if (!s) return true;
        if (glClientWaitSync(s, 0, 0) == GL_TIMEOUT_EXPIRED) return false;
        glDeleteSync(std::exchange(s, nullptr));
        return true;
    }

    /// The software driver takes a few targets and then blocks until they are drawn. Two frames are enough; one where
    /// the next changes what is not yet shown or read, or has more targets than one.
    bool IsBusy() {
        const bool alone = mIsDirect || mIsHalf || !mUpdates.empty() || mLowest < mModelEnd;
        return !IsDone(mUnderWay[!mTurn]) || (alone && !IsDone(mUnderWay[mTurn]));
    }

    /// The parts of the last frame that changed, into the window's own pixels.
    void Show() {
        const Window::Pixels to = mWindow.GetPixels();
        if (!to.first) return;
        if (std::exchange(mShownPixels, to.first) != to.first) mUnshown.Add({Vec2(-1), Vec2(1)});
        const GlTexture* last = mScreen.texture.get();
        if (mUnshown.IsEmpty() || !last || Vec2(last->width, last->height) != mSize) return;
        const Vec2 size(to.width, to.height);
        const bool isStretched = size != mSize;
        if (isStretched) {
            mUnshown.Add({Vec2(-1), Vec2(1)});
            mStretched.Make(to.width, to.height, mContext);
            Copy(mScreen.frame, mSize, mStretched.frame, size);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, isStretched ? mStretched.frame : mScreen.frame);
        mShownParts.clear();
        for (const DrawTree::Box& b : mUnshown) {
            const Area a = isStretched ? Area{{0, 0}, size} : GetPart(b);
            const int w = a.max.x - a.min.x, h = a.max.y - a.min.y;
            if (a.IsEmpty()) continue;
            mPixels.resize(std::max(mPixels.size(), size_t{4} * w * h));
            glReadPixels(a.min.x, a.min.y, w, h, GL_RGBA, GL_UNSIGNED_BYTE, mPixels.data());
            const int top = to.height - a.max.y;
            for (int row = 0; row < h; ++row) {
                const uint8_t* in = mPixels.data() + size_t{4} * (h - 1 - row) * w;
                uint32_t* out = to.first + (top + row) * to.row + a.min.x;
                for (int i = 0; i < w; ++i, in += 4) out[i] = in[0] << 16 | in[1] << 8 | in[2];
            }
            mShownParts.push_back({a.min.x, top, w, h});
        }
        mUnshown.Clear();
        mWindow.Show(mShownParts);
    }

    void Flush() {
        if (mSoftware) mUnderWay[mTurn = !mTurn] = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        glFlush();
    }

    void SendAll() {
        for (const NewPart& n : mUpdates)
            if (const TexturePtr t = n.texture.lock()) Fill(*t, n.x, n.y, n.picture);
        mUpdates.clear();
        for (auto& list : mTree.GetAllLists()) Send(*list);
    }

    /// All that changed since the last time. The rest is still right.
    void Draw() {
        if (mChanged.IsEmpty() && !mIsHalf) return;
        WakePages(SIZE_MAX);
        SendAll();
        const bool half = std::exchange(mIsHalf, false);
        DrawTree::Boxes all;
        all.Add({Vec2(-1), Vec2(1)});
        if (half && mModelEnd > Cut{}) SmoothModel(all);
        if (mLowest < mModelEnd) {
            DrawModel();
            SmoothModel(mChanged);
        }
        if (half) mChanged = all;
        glEnable(GL_SCISSOR_TEST);
        Begin(mScreen.frame);
        for (const DrawTree::Box& b : mChanged) {
            const Area part = GetPart(b);
            if (part.IsEmpty()) continue;
            SetScissor(part);
            Restore();
            Draw(std::max(mKept, mModelEnd), kEnd, part);
            mCalmPixels += (part.max.x - part.min.x) * (part.max.y - part.min.y);
        }
        mCalm = std::min(mCalm, mLowest);
        if (mSoftware && mCalmPixels > kCalmScreens * mSize.x * mSize.y) Keep();
        glDisable(GL_SCISSOR_TEST);
        for (const DrawTree::Box& b : mChanged) mUnshown.Add(b);
        mChanged.Clear();
        mLowest = kEnd;
    }

    /// With several samples a pixel: it has edges in its midst.
    void DrawModel() {
        glEnable(GL_SCISSOR_TEST);
        Begin(mSampled.frame);
        for (const DrawTree::Box& b : mChanged) {
            const Area part = GetPart(b);
            if (part.IsEmpty()) continue;
            SetScissor(part);
            glClearColor(0, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
            Draw({}, mModelEnd, part);
        }
        glDisable(GL_SCISSOR_TEST);
    }

    /// One pixel of its samples.
    void SmoothModel(const DrawTree::Boxes& parts) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, mSampled.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, mModel.frame);
        for (const DrawTree::Box& b : parts) {
            const Area a = GetPart(b);
            if (!a.IsEmpty())
                glBlitFramebuffer(a.min.x, a.min.y, a.max.x, a.max.y, a.min.x, a.min.y, a.max.x, a.max.y,
                                  GL_COLOR_BUFFER_BIT, GL_NEAREST);
        }
    }

    void Begin(GLuint frame) {
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glViewport(0, 0, static_cast<int>(mSize.x), static_cast<int>(mSize.y));
    }

    /// With a pixel more on each side, for edges that are smoothed.
    Area GetPart(const DrawTree::Box& b) const { return GetArea(b, 1).Cut({{0, 0}, mSize}); }
    Area GetArea(const DrawTree::Box& b, float more) const {
        return {glm::ivec2(glm::floor((b.min + 1.f) / 2.f * mSize) - more),
                glm::ivec2(glm::ceil((b.max + 1.f) / 2.f * mSize) + more)};
    }
    static void SetScissor(const Area& a) { glScissor(a.min.x, a.min.y, a.max.x - a.min.x, a.max.y - a.min.y); }

    void Draw(const Cut& from, const Cut& to, const Area& part) {
        size_t solid = 0, list = 0;
        for (const Pass& pass : mNow.passes) {
            const Cut start{list, 0};
            if (from <= start && start < to) {
                SetScissor(part);
                if (pass.clears) {
                    const Color& c = pass.background;
                    glClearColor(c.r, c.g, c.b, 1);
                    glClear(GL_COLOR_BUFFER_BIT);
                }
                if (solid < pass.solids) DrawSolids(pass, solid);
            }
            solid = pass.solids;
            for (; list < pass.lists; ++list) {
                if (list < from.list || list > to.list) continue;
                const size_t first = list == from.list ? from.item : 0;
                const size_t end = list == to.list ? to.item : DrawTree::kNone;
                for (const DrawTree::Batch& b : mNow.lists[list]->batches)
                    DrawBatch(*mNow.lists[list], b, std::max(first, b.firstItem), std::min(end, b.endItem), part);
                glEnable(GL_BLEND);
            }
        }
    }

    void DrawBatch(DrawTree::List& list, const DrawTree::Batch& b, size_t first, size_t end, const Area& part) {
        if (first >= end) return;
        if (b.mask < 0) return DrawItems(list, b, first, end, part, false);
        Area inner = part, outer = part;
        for (int i = b.mask; i >= 0; i = list.masks[static_cast<size_t>(i)].parent)
            Fit(list.masks[static_cast<size_t>(i)], inner, outer);
        if (outer.IsEmpty()) return;
        if (inner.IsEmpty() || !mSoftware) return DrawItems(list, b, first, end, outer, true);
        // Only at its edges does a mask need to be asked at every pixel.
        DrawItems(list, b, first, end, inner, false);
        DrawItems(list, b, first, end, {outer.min, {outer.max.x, inner.min.y}}, true);
        DrawItems(list, b, first, end, {{outer.min.x, inner.max.y}, outer.max}, true);
        DrawItems(list, b, first, end, {{outer.min.x, inner.min.y}, {inner.min.x, inner.max.y}}, true);
        DrawItems(list, b, first, end, {{inner.max.x, inner.min.y}, {outer.max.x, inner.max.y}}, true);
    }

    /// Cuts `inner` to what a mask lets through whole, and `outer` to what it lets through at all.
    void Fit(const DrawTree::Clip& c, Area& inner, Area& outer) const {
        const glm::mat3& m = c.toShape;
        const Vec2 scale(m[0][0], m[1][1]);
        // Straight, within some hundredths of a pixel over the whole screen?
        const float slack = .01f / std::max(mSize.x, mSize.y);
        const float least = std::min(std::abs(scale.x), std::abs(scale.y));
        if (!(m[2][2] > 0) || !(std::max({std::abs(m[0][1]), std::abs(m[1][0]), std::abs(m[0][2]),
                                          std::abs(m[1][2])}) <= slack * least)) {
            outer = outer.Cut(GetArea(c.bounds, 1));
            inner = {};
            return;
        }
        const Vec2 middle = (-Vec2(m[2]) / scale + 1.f) / 2.f * mSize, half = glm::abs(m[2][2] / scale) / 2.f * mSize;
        constexpr float kNear = .02f;
        outer =
            outer.Cut({glm::ivec2(glm::floor(middle - half + kNear)), glm::ivec2(glm::ceil(middle + half - kNear))});
        const Vec2 whole = c.circle ? half * .7071f - 1.f : half;
        inner =
            inner.Cut({glm::ivec2(glm::ceil(middle - whole - kNear)), glm::ivec2(glm::floor(middle + whole + kNear))});
    }

    void DrawItems(DrawTree::List& list, const DrawTree::Batch& b, size_t first, size_t end, const Area& part,
                   bool masked) {
        if (part.IsEmpty()) return;
        const DrawTree::Box cut{Vec2(part.min) / mSize * 2.f - 1.f, Vec2(part.max) / mSize * 2.f - 1.f};
        bool ready = false;
        auto draw = [&](uint32_t from, uint32_t to) {
            if (!std::exchange(ready, true)) {
                SetScissor(part);
                Prepare(list, b, masked);
            }
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(to - from), GL_UNSIGNED_INT,
                           reinterpret_cast<const void*>(from * sizeof(uint32_t)));
        };
        uint32_t from = 0, to = 0;
        for (size_t i = first; i < end; ++i) {
            DrawTree::Item& item = list.items[i];
            if (!item.indexRoom || !DrawTree::GetBox(list, item).Meets(cut)) continue;
            if (item.index != to) {
                if (from < to) draw(from, to);
                from = item.index;
            }
            to = item.index + item.indexRoom;
        }
        if (from < to) draw(from, to);
    }

    void Prepare(const DrawTree::List& list, const DrawTree::Batch& b, bool masked) {
        const Program& p = mQuads[b.hasLooks + masked * 2];
        glUseProgram(p.id);
        glUniformMatrix4fv(p.toClip, 1, false, &list.toClip[0][0]);
        glUniform3f(p.dimming, mNow.dimming.r, mNow.dimming.g, mNow.dimming.b);
        if (masked) {
            glm::mat3 masks[kMostMasks];
            GLint circles[kMostMasks];
            int count = 0;
            for (int i = b.mask; i >= 0 && count < kMostMasks; i = list.masks[static_cast<size_t>(i)].parent) {
                masks[count] = list.masks[static_cast<size_t>(i)].toShape;
                circles[count++] = list.masks[static_cast<size_t>(i)].circle;
            }
            glUniformMatrix3fv(p.masks, count, false, &masks[0][0][0]);
            glUniform1iv(p.circles, count, circles);
            glUniform1i(p.maskCount, count);
            glUniform2f(p.pixel, 2 / mSize.x, 2 / mSize.y);
        }
        for (GLuint i = 0; i < b.textureCount; ++i) {
            glActiveTexture(GL_TEXTURE0 + i);
            glBindTexture(GL_TEXTURE_2D, static_cast<const GlTexture*>(b.textures[i])->id);
        }
        glActiveTexture(GL_TEXTURE0);
        b.solid && !masked ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
        glBlendFunc(b.multiplies ? GL_DST_COLOR : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glBindVertexArray(list.buffers[0]);
    }

    void DrawSolids(const Pass& pass, size_t from) {
        mSampled.AddDepth();
        glClear(GL_DEPTH_BUFFER_BIT);
        glEnable(GL_DEPTH_TEST);
        glUseProgram(mSolid.id);
        glUniformMatrix4fv(mSolid.toClip, 1, false, &pass.toClip[0][0]);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        for (size_t i = from; i < pass.solids; ++i) {
            const Solid& s = mNow.solids[i];
            const Color c = s.color * mNow.dimming;
            glDepthMask(s.color.a >= 1);
            glUniformMatrix4fv(mSolid.toWorld, 1, false, &s.toWorld[0][0]);
            glUniform4f(mSolid.color, c.r * s.color.a, c.g * s.color.a, c.b * s.color.a, s.color.a);
            glUniform1i(mSolid.lit, s.lit);
            glUniform1i(mSolid.textured, s.texture != nullptr);
            if (s.texture) glBindTexture(GL_TEXTURE_2D, static_cast<GlTexture&>(*s.texture).id);
            glBindVertexArray(GetArray(s));
            glDrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(s.points->size()));
        }
        glDepthMask(true);
        glDisable(GL_DEPTH_TEST);
    }

    GLuint GetArray(const Solid& s) {
        for (const SolidBuffer& b : mSolidBuffers)
            if (!b.points.owner_before(s.points) && !s.points.owner_before(b.points)) return b.array;
        std::erase_if(mSolidBuffers, [](const SolidBuffer& b) {
            if (!b.points.expired()) return false;
            glDeleteVertexArrays(1, &b.array);
            glDeleteBuffers(1, &b.buffer);
            return true;
        });
        SolidBuffer b{s.points, 0, 0};
        glGenVertexArrays(1, &b.array);
        glGenBuffers(1, &b.buffer);
        glBindVertexArray(b.array);
        glBindBuffer(GL_ARRAY_BUFFER, b.buffer);
        using P = MeshView::Point;
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(s.points->size() * sizeof(P)), s.points->data(),
                     GL_STATIC_DRAW);
        auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
        glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(P), at(offsetof(P, position)));
        glVertexAttribPointer(1, 3, GL_FLOAT, false, sizeof(P), at(offsetof(P, normal)));
        glVertexAttribPointer(2, 2, GL_FLOAT, false, sizeof(P), at(offsetof(P, uv)));
        for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
        mSolidBuffers.push_back(b);
        return b.array;
    }

    Window& mWindow;
    const bool mShown;
    Reserve mReserve;
    std::shared_ptr<void> mContext = std::make_shared<int>();  ///< textures may outlive it
    Vec2 mSize;
    /// There every texture of a batch is read at every pixel.
    const bool mSoftware = IsSoftware();
    const bool mIsDirect = mSoftware && mShown && mWindow.GetPixels().first;
    DrawTree mTree{mSoftware ? 1 : DrawTree::kSlots, mSoftware ? .25f : 0};
    Scene mNow, mNext;
    std::vector<Camera*> mCamerasByDepth;
    std::vector<SolidBuffer> mSolidBuffers;
    std::vector<uint8_t> mPixels;
    std::vector<NewPart> mUpdates;                 ///< of textures, for the next frame that is drawn
    std::vector<std::weak_ptr<GlTexture>> mPages;  ///< that may sleep
    std::vector<uint8_t> mPagePixels;              ///< kept: fresh memory costs as much as the rest of a page
    uint32_t mFrames = 0;
    Program mQuads[4], mSolid, mBlur, mCopying;
    GLuint mNoVertices = 0;
    /// What is on the screen stays here too, so that only what changes need be drawn.
    Layer mScreen;
    /// Not yet in the window, where its own pixels are written.
    DrawTree::Boxes mUnshown;
    std::vector<Window::Part> mShownParts;
    const void* mShownPixels = nullptr;
    Layer mStretched;
    /// All below mModelEnd, smoothed, and what it is drawn in.
    Layer mModel;
    Target mSampled;
    Cut mModelEnd;
    const void* mModelLast = nullptr;
    bool mMoves = false;    ///< the model, in the last frame
    bool mIsRough = false;  ///< it was drawn without its own picture
    bool mIsHalf = false;   ///< it is drawn, but not yet smoothed and seen
    int mSamples = 0, mIdle = 0, mPrepared = 0;
    /// All below mKept. On a graphics card, drawing it again costs no more.
    Layer mKeptPicture;
    Cut mKept, mCalm = kEnd;  ///< the latter: the lowest change since the last look
    float mCalmPixels = 0;    ///< drawn since then
    DrawTree::Boxes mChanged;
    Cut mLowest = kEnd;  ///< of what changed
    GLsync mUnderWay[2] = {};
    bool mTurn = false;
    bool mStale = true;  ///< there is something new to draw
    bool mIsFirst = true, mIsLate = false;
};

}  // namespace

std::unique_ptr<Renderer> MakeGlRenderer(Window& window, bool shown) {
    window.MakeCurrent();
    return std::make_unique<GlRenderer>(window, shown);
}

}  // namespace cr
