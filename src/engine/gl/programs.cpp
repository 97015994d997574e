/*
 * Holds the shader texts and builds the programs from them. One pair of texts serves all quads:
 * defines cut out what a variant does not need, which gives four programs. Blur and copying share
 * a vertex shader that covers the target without any vertex data. A failure to compile is logged
 * and the building goes on.
 */
#include "engine/gl/programs.h"

#include "engine/draw_tree.h"
#include "engine/log.h"

namespace cr::gl {
namespace {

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
// In the look, the lowest two bits choose the texture, 4 makes grey and 8 leaves the texture out;
// 16 is used by the vertex shader, against dimming. Cover divides the distance to the edge by its
// change per pixel: on the edge it gives .5, half a pixel further in 1. Since colours carry their
// alpha already, all four parts are multiplied by it.
constexpr const char* kQuadPixels = R"(
uniform sampler2D uTexture0, uTexture1, uTexture2, uTexture3;
in vec2 vUv;
in vec4 vColor;
out vec4 oColor;

#ifdef MASKED
uniform mat3 uMasks[8];
uniform bool uCircles[8];
uniform vec2 uFades[8];
uniform int uMaskCount;
uniform vec2 uPixel;
in vec3 vMask;

float Cover(vec3 p, bool circle, vec2 fade) {
    if (p.z <= 0.0) return 0.0;
    float y = p.y / p.z;
    vec2 at = abs(p.xy / p.z);
    if (circle) at = vec2(length(at), 0.0);
    vec2 inside = clamp((1.0 - at) / max(fwidth(at), 1e-6) + 0.5, 0.0, 1.0);
    float cover = min(inside.x, inside.y);
    if (fade.x > 0.0) cover *= smoothstep(0.0, fade.x, 1.0 + y);
    if (fade.y > 0.0) cover *= smoothstep(0.0, fade.y, 1.0 - y);
    return cover;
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
    color *= Cover(vMask, uCircles[0], uFades[0]);
    for (int i = 1; i < uMaskCount; ++i)
        color *= Cover(uMasks[i] * vec3(gl_FragCoord.xy * uPixel - 1.0, 1.0), uCircles[i], uFades[i]);
#endif
    oColor = color;
}
)";

// The vertex numbers 0, 1 and 2 give the corners (-1, -1), (3, -1) and (-1, 3): one triangle that
// covers the whole target, with vUv from 0 to 1 on the visible part.
constexpr const char* kScreenVertices = R"(
out vec2 vUv;
void main() {
    vUv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(vUv * 2.0 - 1.0, 0.0, 1.0);
}
)";
// Reads the pixel at the same place, so the picture must be as large as the target.
constexpr const char* kCopyPixels = R"(
uniform sampler2D uTexture0;
out vec4 oColor;
void main() {
    oColor = texelFetch(uTexture0, ivec2(gl_FragCoord.xy), 0);
}
)";
// Five looks stand for nine pixels, which needs a texture with linear filtering. The weights,
// .227027 + 2 * .316216 + 2 * .070270, add up to 1, so brightness is kept over repeated passes.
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

GLuint Compile(GLenum kind, const std::string& defines, const char* source) {
    // The version has to be the very first line of a shader, so the defines come after it.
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

}  // namespace

void Program::Make(const char* vertices, const char* pixels, const std::string& defines) {
    id = glCreateProgram();
    for (GLuint shader : {Compile(GL_VERTEX_SHADER, defines, vertices), Compile(GL_FRAGMENT_SHADER, defines, pixels)}) {
        glAttachShader(id, shader);
        // Attached shaders are merely marked here; they go together with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(id);
    // A name that the variant lacks gives -1, and setting a uniform at -1 does nothing. So one set
    // of fields serves all programs.
    auto find = [this](const char* name) { return glGetUniformLocation(id, name); };
    toClip = find("uToClip");
    dimming = find("uDimming");
    masks = find("uMasks");
    circles = find("uCircles");
    fades = find("uFades");
    maskCount = find("uMaskCount");
    pixel = find("uPixel");
    step = find("uStep");
    // The texture slots below are set in the program in use. They never change, so once is enough:
    // uTexture2 reads from slot 2.
    glUseProgram(id);
    for (int i = 0; i < static_cast<int>(DrawTree::kSlots); ++i)
        glUniform1i(find(fmt::format("uTexture{}", i).c_str()), i);
}

Programs::Programs(bool oneTexture) {
    // Bit 0 of the index stands for looks, bit 1 for masks: number 3 has both.
    for (int i = 0; i < 4; ++i)
        mQuads[i].Make(kQuadVertices, kQuadPixels,
                       std::string(i & 1 ? "#define LOOKS\n" : "") + (i & 2 ? "#define MASKED\n" : "") +
                           (oneTexture ? "#define ONE_TEXTURE\n" : ""));
    blur.Make(kScreenVertices, kBlurPixels);
    copying.Make(kScreenVertices, kCopyPixels);
    // A vertex array with no attributes, so that drawing the screen triangle reads from no list's
    // buffers.
    glGenVertexArrays(1, &noVertices);
}

}  // namespace cr::gl
