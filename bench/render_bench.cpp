#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <benchmark/benchmark.h>

#include "engine/count_new.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/renderer.h"
#include "engine/text.h"

// 2,000 sprites from one atlas and 100 texts among them, beside SDL's own renderer, which gets the same triangles in
// the same order, ready made, through its geometry call.
//
// The target is tiny, so that filling pixels doesn't count. Without a graphics card the processor also plays its part:
// most of the time of both goes there, and all of what they share when everything moves. With GALLIUM_NOOP=1, Mesa
// leaves that out.

namespace cr {
namespace {

constexpr int kWidth = 16, kHeight = 9, kSprites = 2000, kTexts = 100;

/// Waking threads for a handful of pixels would be most of what is measured.
const int kOneThread = setenv("LP_NUM_THREADS", "0", 0);

enum eMoves { eNone, eRedrawn, eOne, eAll };
enum eTexts { eBetween, eLast };  ///< each on its sprite, or all in front: two calls are enough for SDL then

Picture MakePage() {
    return {256, 256, std::vector<uint8_t>(256 * 256 * 4, 200)};
}

struct Scene {
    Engine engine;
    std::vector<Node*> sprites;
    std::vector<Graphic*> graphics;  ///< in the order of drawing
    TexturePtr atlas;

    static EngineConfig Config() {
        EngineConfig c;
        c.drawing = EngineConfig::eOffscreen;
        c.width = kWidth;
        c.height = kHeight;
        return c;
    }
    explicit Scene(eTexts texts) : engine(Config()) {
        Node::Create("camera")->Add<Camera>()->orthographic = true;
        Node* root = Node::CreateRect("canvas", nullptr);
        root->Add<Canvas>();
        atlas = engine.GetRenderer().MakeTexture(MakePage());
        for (int i = 0; i < kSprites; ++i) {
            Node* n = Node::CreateRect("sprite", root, {40, 30});
            n->SetAnchoredPosition(Place(i));
            auto s = std::make_shared<Sprite>();
            s->texture = atlas;
            s->uv = {static_cast<float>(i % 8) / 8, static_cast<float>(i / 8 % 8) / 8, .12f, .12f};
            Image* image = n->Add<Image>();
            image->SetSprite(s);
            sprites.push_back(n);
            graphics.push_back(image);
            if (texts == eBetween && i % (kSprites / kTexts) == 0) AddText(n);
        }
        if (texts == eLast)
            for (int i = 0; i < kTexts; ++i) AddText(root)->SetAnchoredPosition(Place(i * kSprites / kTexts));
        for (int i = 0; i < 3; ++i) engine.Frame(.03);
    }
    Node* AddText(Node* parent) {
        Node* n = Node::CreateRect("text", parent);
        Text* t = n->Add<Text>();
        t->SetStyle({"ui", 10});
        t->SetText("Table " + std::to_string(graphics.size()));
        graphics.push_back(t);
        return n;
    }
    static Vec2 Place(int i) { return {static_cast<float>(i % 50) * 24 - 590, static_cast<float>(i / 50) * 16 - 315}; }
    void Move(eMoves moves, int frame) {
        if (moves == eRedrawn) engine.GetRenderer().SetMultisampling(0);  // the whole screen is drawn anew
        const int count = moves == eAll ? kSprites : moves == eOne;
        for (int i = 0; i < count; ++i) sprites[i]->SetAnchoredPosition(Place(i) + Vec2(static_cast<float>(frame % 7)));
    }
};

void Ours(benchmark::State& state, eTexts texts, eMoves moves) {
    Scene scene(texts);
    int frame = 0, allocations = 0;
    auto draw = [&] {
        scene.Move(moves, ++frame);
        return CountNew([&] { scene.engine.GetRenderer().Frame(); });
    };
    // The driver translates its shaders at their first use, and some ways of drawing begin only after a while.
    for (int calm = 0; calm < 300 && frame < 3000; glFinish()) calm = draw() ? 0 : calm + 1;
    for (auto _ : state) allocations += draw();
    glFinish();
    if (allocations) state.SkipWithError("a steady frame took memory");
    state.counters["batches"] = scene.engine.GetRenderer().GetCounts().batches;
    state.counters["rewritten"] = scene.engine.GetRenderer().GetCounts().rebuilt;
}

struct Run {
    const Texture* texture;  ///< only to tell them apart
    bool isText;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
};

/// Everything as SDL wants it: pixels from above.
std::vector<Run> MakeRuns(eTexts texts) {
    Scene scene(texts);
    std::vector<Run> runs;
    Mesh mesh;
    for (Graphic* g : scene.graphics) {
        mesh.Clear();
        g->Build(mesh);
        const Texture* texture = g->GetTexture().get();
        if (runs.empty() || runs.back().texture != texture)
            runs.push_back({texture, texture != scene.atlas.get(), {}, {}});
        Run& r = runs.back();
        for (uint16_t i : mesh.indices) r.indices.push_back(static_cast<int>(r.vertices.size()) + i);
        for (const Vertex& v : mesh.vertices) {
            Vec2 p = WorldToScreen(g->GetNode(), g->GetNode()->ToWorld(v.position));
            r.vertices.push_back({{p.x, kHeight - p.y}, {255, 255, 255, 255}, {v.uv.x, 1 - v.uv.y}});
        }
    }
    return runs;
}

void Sdl(benchmark::State& state, eTexts texts, eMoves moves) {
    std::vector<Run> runs = MakeRuns(texts);
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, kWidth, kHeight, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, 0);
    if (!renderer) return state.SkipWithError(SDL_GetError());
    SDL_Texture* textures[2];
    for (SDL_Texture*& t : textures) {
        t = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, 256, 256);
        SDL_UpdateTexture(t, nullptr, MakePage().pixels.data(), 256 * 4);
        SDL_SetTextureBlendMode(t, SDL_BLENDMODE_BLEND);
    }
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    int frame = 0;
    for (auto _ : state) {
        const float step = ++frame % 7 == 0 ? -6 : 1;
        if (moves == eOne)
            for (int i = 0; i < 4; ++i) runs[0].vertices[i].position.x += step / 80;
        if (moves == eAll)
            for (Run& r : runs)
                for (SDL_Vertex& v : r.vertices) {
                    v.position.x += step / 80;
                    v.position.y += step / 80;
                }
        SDL_RenderClear(renderer);
        for (Run& r : runs)
            SDL_RenderGeometry(renderer, textures[r.isText], r.vertices.data(), static_cast<int>(r.vertices.size()),
                               r.indices.data(), static_cast<int>(r.indices.size()));
        SDL_RenderPresent(renderer);
        glFlush();  // without a screen, presenting does not finish the frame
    }
    glFinish();
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

#define COMPARE(name, ...)                                                                              \
    BENCHMARK_CAPTURE(Ours, name, __VA_ARGS__)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond); \
    BENCHMARK_CAPTURE(Sdl, name, __VA_ARGS__)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond)

COMPARE(Unchanged, eLast, eNone);
COMPARE(Redrawn, eLast, eRedrawn);
COMPARE(OneMoves, eLast, eOne);
COMPARE(AllMove, eLast, eAll);

/// Mesa's empty driver does not stand batches of several textures.
const bool kHasBetween = !std::getenv("GALLIUM_NOOP") && [] {
    COMPARE(OneMovesTextsBetween, eBetween, eOne);
    COMPARE(AllMoveTextsBetween, eBetween, eAll);
    return true;
}();

}  // namespace
}  // namespace cr
