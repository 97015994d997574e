/*
 * Builds a card table out of engine nodes, animates it by a frame counter and measures the
 * processor time of drawing it. Table makes the whole scene in its constructor, keeps the nodes
 * that move in clocks and flying, and runs itself warm. BusyTable then throws away the costs
 * gathered so far, calls Frame once per iteration and reads the costs again, so one allocation in
 * the measured frames fails the run. Since time comes from the counter and not from a clock, runs
 * with and without smooth edges draw the same sequence.
 */
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/engine.h"
#include "engine/image.h"
#include "engine/picture.h"
#include "engine/renderer.h"
#include "engine/text.h"

// The busiest moment of a card table, drawn by the processor: six heads with running turn clocks, a hand of 13 cards,
// 20 chips and cards flying over a table in perspective. A frame may take 25 ms of processor time, all threads
// together, and no memory.

namespace cr {
namespace {

constexpr float kFrame = 1 / 30.f;

/// A rounded square with soft edges.
Picture Rounded(int width, int height, float radius, uint32_t inner, uint32_t outer) {
    Picture p{width, height, {}};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const Vec2 half = Vec2(width, height) / 2.f, at = glm::abs(Vec2(x, y) + .5f - half) - half + radius;
            // How far the pixel's centre lies inside the border, negative outside. With 128 by 128
            // and radius 12, pixel (0, 64) has at = (11.5, -51.5), so edge is .5 and alpha 127;
            // the corner (0, 0) gets 12 - 16.3 = -4.3 and is clear. The last term counts only
            // where both parts of at are negative, deep inside.
            const float edge = radius - glm::length(glm::max(at, Vec2(0))) - std::min(std::max(at.x, at.y), 0.f);
            // The outer colour makes a rim 6 pixels wide.
            const uint32_t color = edge < 6 ? outer : inner;
            for (uint32_t part : {color >> 16, color >> 8, color}) p.pixels.push_back(static_cast<uint8_t>(part));
            p.pixels.push_back(static_cast<uint8_t>(std::clamp(edge, 0.f, 1.f) * 255));
        }
    return p;
}

// The engine is declared first, so it is made before the sprites and nodes that need it and
// destroyed after the sprite pointers.
struct Table {
    Engine engine;
    std::vector<Image*> clocks;
    std::vector<Text*> seconds;
    std::vector<Node*> flying;
    SpritePtr face, back, chip, head, ring, button;
    int frame = 0;

    static EngineConfig Config() {
        EngineConfig c;
        c.drawing = EngineConfig::eOffscreen;
        return c;
    }
    SpritePtr MakeSprite(const Picture& p) {
        auto s = std::make_shared<Sprite>();
        s->texture = engine.GetRenderer().MakeTexture(p);
        s->size = {p.width, p.height};
        return s;
    }
    /// A piece of the one page that all small pictures share.
    SpritePtr Piece(const SpritePtr& page, int index, Vec2 size) {
        // The copy shares the page's texture, so pieces differ only in uv and size. Index 2 gets u
        // from .5 to .75 and v from 0 to .25.
        auto s = std::make_shared<Sprite>(*page);
        s->uv = {static_cast<float>(index % 4) / 4, static_cast<float>(index / 4) / 4, .25f, .25f};
        s->size = size;
        return s;
    }
    static Image* AddImage(Node* parent, Vec2 at, Vec2 size, const SpritePtr& s, uint32_t color = 0xFFFFFF) {
        Node* n = Node::CreateRect("image", parent, size);
        n->SetAnchoredPosition(at);
        auto* i = n->Add<Image>();
        i->SetSprite(s);
        i->SetColor(Color::Hex(color));
        return i;
    }
    static Text* AddText(Node* parent, Vec2 at, float size, std::string_view text, uint32_t color = 0xFFFFFF) {
        Node* n = Node::CreateRect("text", parent, {120, size * 1.4f});
        n->SetAnchoredPosition(at);
        auto* t = n->Add<Text>();
        t->SetStyle({"ui", size});
        t->SetColor(Color::Hex(color));
        t->SetText(text);
        return t;
    }
    // The number runs from 2 to 10 and starts again at the tenth card. The marks are children of
    // the card and thus move and turn with it; being front only, they must not show through its
    // back.
    Node* AddCard(Node* parent, Vec2 at, int i) {
        Image* card = AddImage(parent, at, {96, 132}, face);
        card->SetBack(back);
        Node* n = card->GetNode();
        for (Graphic* mark : std::initializer_list<Graphic*>{
                 AddText(n, {-30, 44}, 26, std::to_string(2 + i % 9), 0xA01010),
                 AddImage(n, {-30, 16}, {20, 20}, chip, 0xD02020), AddImage(n, {10, -20}, {52, 52}, chip, 0xD02020)})
            mark->SetFrontOnly(true);
        return n;
    }

    explicit Table(int samples) : engine(Config()) {
        engine.GetRenderer().SetMultisampling(samples);
        Node* eye = Node::Create("camera");
        eye->Add<Camera>();
        Picture page{512, 512, std::vector<uint8_t>(512 * 512 * 4, 0)};
        // Copies a picture of 128 by 128 into one of 16 cells, row by row. Rows of cells are
        // counted from the end of the page, to match the v that Piece computes: index 0 fills
        // pixel rows 384 to 511 and is read at v 0 to .25.
        auto put = [&page](int index, const Picture& p) {
            for (int y = 0; y < p.height; ++y)
                std::copy_n(p.pixels.data() + y * p.width * 4, p.width * 4,
                            page.pixels.data() + ((3 - index / 4) * 128 + y) * 512 * 4 + index % 4 * 128 * 4);
        };
        put(0, Rounded(128, 128, 12, 0xFFFFFF, 0xC0C0C0));
        put(1, Rounded(128, 128, 12, 0x204080, 0xFFFFFF));
        put(2, Rounded(128, 128, 64, 0xFFFFFF, 0xE0E0E0));
        put(3, Rounded(128, 128, 24, 0x308040, 0x80C090));
        const SpritePtr all = MakeSprite(page);
        face = Piece(all, 0, {96, 132});
        back = Piece(all, 1, {96, 132});
        chip = Piece(all, 2, {40, 40});
        button = Piece(all, 3, {120, 48});

        Node* room = Node::CreateRect("room", nullptr);
        room->Add<Canvas>()->SetPlaneDistance(20);
        Picture wall = Rounded(1280, 720, 1, 0x402818, 0x402818);
        // Changes only the red byte, which grows from 0 to 92 down the wall.
        for (size_t i = 0; i < wall.pixels.size(); i += 4) wall.pixels[i] = static_cast<uint8_t>(i / 40000);
        AddImage(room, {0, 0}, {1280, 720}, MakeSprite(wall));

        Node* table = Node::CreateRect("table", nullptr, {1500, 900});
        auto* canvas = table->Add<Canvas>();
        canvas->SetSpace(Canvas::eWorld);
        canvas->SetOrder(1);
        // Lets sizes on this world canvas be given in pixels, as on the others.
        table->SetLocalScale(Vec3(1 / kPixelsPerUnit));
        table->SetLocalEuler({50, 0, 0});
        table->SetPosition({0, 0, 3.4f});
        AddImage(table, {0, 0}, {1500, 900}, MakeSprite(Rounded(1024, 512, 250, 0x106030, 0x704020)));
        for (int i = 0; i < 6; ++i) AddImage(table, {i * 160 - 400, 60}, {70, 70}, chip, 0xC0A020);
        // Odd ones are cards, even ones chips, ten of both. Frame relies on this order when it
        // turns them.
        for (int i = 0; i < 20; ++i)
            flying.push_back(i % 2 ? AddCard(table, {0, 0}, i)
                                   : AddImage(table, {0, 0}, {60, 60}, chip, 0x3050C0)->GetNode());

        Node* top = Node::CreateRect("top", nullptr);
        top->Add<Canvas>()->SetOrder(2);
        for (int i = 0; i < 6; ++i) {
            const Vec2 at(i % 3 * 480 - 480, i / 3 ? -60 : 270);
            Image* plate = AddImage(top, at, {150, 170}, button, 0x606060);
            clocks.push_back(AddImage(plate->GetNode(), {0, 20}, {112, 112}, chip, 0x40FF60));
            clocks.back()->SetType(Image::eFilled);
            clocks.back()->SetFillMethod(Image::eRadial);
            Node* round = Node::CreateRect("round", plate->GetNode(), {96, 96});
            round->SetAnchoredPosition({0, 20});
            round->Add<Mask>()->SetShape(Mask::eCircle);
            // A texture for each head, unlike the pieces of the shared page, so the heads can't
            // all be drawn from one texture.
            Picture portrait = Rounded(128, 128, 1, 0x8090A0, 0x8090A0);
            for (size_t b = 0; b < portrait.pixels.size(); b += 4) portrait.pixels[b] = static_cast<uint8_t>(b / 256);
            AddImage(round, {0, 0}, {96, 96}, MakeSprite(portrait));
            AddText(plate->GetNode(), {0, -48}, 18, "Player " + std::to_string(i));
            AddText(plate->GetNode(), {0, -68}, 18, "12,500", 0xFFD040);
        }
        for (int i = 0; i < 13; ++i) AddCard(top, {i * 62 - 372, -270}, i);
        for (int i = 0; i < 4; ++i) {
            Image* b = AddImage(top, {i * 140 - 210, -160}, {120, 48}, button);
            AddText(b->GetNode(), {0, 0}, 22, "Button");
        }
        // At 30 frames a second this is 6.7 seconds, more than three rounds of the clocks and
        // eight flights.
        for (int i = 0; i < 200; ++i) Frame();  // the driver has met every state
    }

    void Frame() {
        const float t = static_cast<float>(++frame) * kFrame;
        for (size_t i = 0; i < clocks.size(); ++i) {
            // A turn lasts two seconds, and the clocks are a sixth of a turn apart. At t = 1,
            // clock 0 is half full and clock 1 a third.
            const float left = std::fmod(t / 2 + static_cast<float>(i) / 6, 1.f);
            clocks[i]->SetFill(1 - left);
        }
        for (size_t i = 0; i < flying.size(); ++i) {
            // A flight takes .8 seconds, and the starts are spread evenly over it, so the pieces
            // are always at different stages. The angle side gives the direction.
            const float way = std::fmod(t / .8f + static_cast<float>(i) / 20, 1.f), side = static_cast<float>(i) * .7f;
            // The z offset is zero at both ends of the flight and -15 halfway.
            flying[i]->SetLocalPosition(
                {std::sin(side) * 600 * way, std::cos(side) * 320 * way, -60 * way * (1 - way)});
            // Cards also turn over on the way and show their backs in the second half; chips only
            // spin.
            flying[i]->SetLocalEuler({0, i % 2 ? way * 180 : 0, way * 90});
        }
        engine.Frame(kFrame);
        glFinish();  // else the next ones are left out
    }
};

void BusyTable(benchmark::State& state) {
    Table table(static_cast<int>(state.range(0)));
    // Drops the costs of building the scene and of the warm-up, which do take memory.
    table.engine.TakeCosts();
    for (auto _ : state) {
        table.Frame();
    }
    const FrameCosts costs = table.engine.TakeCosts();
    if (costs.allocations) state.SkipWithError("a steady frame took memory");
    state.SetLabel(costs.Describe());
    state.counters["batches"] = table.engine.GetRenderer().GetCounts().batches;
    state.counters["rewritten"] = table.engine.GetRenderer().GetCounts().rebuilt;
    // Comes after the loop, so the capture is not in the measured time.
    if (const char* file = std::getenv("SHOT"))  // to see what is measured
        SavePng(table.engine.GetRenderer().Capture(), file);
}
/// Once with smooth edges, as players have it at first.
BENCHMARK(BusyTable)->Arg(0)->Arg(4)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond)->Iterations(200);

}  // namespace
}  // namespace cr
