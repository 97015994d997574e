/*
 * Builds the table, its chairs, its chips and the room from flat pictures and from meshes whose
 * light is worked out once and kept in the vertex colours. Up is negative z throughout. Edge and
 * Outwards describe the table's outline, and felt and mouldings sample it at the same angles,
 * which makes them fit together. Rows of points go through AddRow, which joins each to the one
 * before. Later parts are meant to cover earlier ones, so the order of the calls matters.
 */
#include "core/table_model.h"

#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/image.h"

namespace cr {
namespace {

// Each ring has 97 points: the last lies on the first, yet carries its own place in the picture.
constexpr int kSides = 96;
constexpr float kRoundness = TableModel::kRoundness;
const Vec3 kLight = glm::normalize(Vec3(-.35f, .3f, -1));
// The direction halfway between the light and the viewer, as in Blinn-Phong shading.
const Vec3 kShine = glm::normalize(kLight + glm::normalize(Vec3(0, -.7f, -.7f)));  ///< seen from the player's side

/// Triangles that never change.
class Shape : public Graphic {
public:
    Shape() {
        mTakesTouches = false;
        mModel = mSolid = true;
    }
    void Build(Mesh& mesh) override { mesh = *triangles; }
    TexturePtr GetTexture() const override { return sprite ? sprite->texture : nullptr; }

    /// A row of points as wide as the row before it is joined to that.
    void AddRow(const std::vector<Vertex>& row, bool joined) {
        // Indices have 16 bits, so one shape can hold no more than 65536 points.
        const auto first = static_cast<uint16_t>(triangles->vertices.size());
        const auto width = static_cast<uint16_t>(row.size());
        triangles->vertices.insert(triangles->vertices.end(), row.begin(), row.end());
        for (uint16_t i = 0; joined && i + 1 < width; ++i) {
            // Here a is a point of the new row and b the one before it in the old row. With rows
            // of 97 the second row starts with the triangles 97, 0, 1 and 97, 1, 98.
            const int a = first + i, b = a - width;
            for (int corner : {a, b, b + 1, a, b + 1, a + 1})
                triangles->indices.push_back(static_cast<uint16_t>(corner));
        }
    }
    /// A place in the sprite, each next copy mirrored, so that no seam shows.
    Vec2 At(float u, float v) const {
        // Folds any number into 0 to 1: .25 stays, 1.25 gives .75 and 2 gives 0 again.
        auto mirror = [](float t) { return 1 - std::abs(std::fmod(std::abs(t), 2.f) - 1); };
        if (!sprite) return Vec2(0);
        return {sprite->uv.x + sprite->uv.w * mirror(u), sprite->uv.y + sprite->uv.h * mirror(v)};
    }

    SpritePtr sprite;
    std::shared_ptr<Mesh> triangles = std::make_shared<Mesh>();
};

Shape* MakeShape(const char* name, Node* parent, const char* sprite = nullptr) {
    auto* s = Node::CreateRect(name, parent)->Add<Shape>();
    if (sprite) s->sprite = Engine::Get().GetAssets().GetSprite(sprite);
    return s;
}

// Turned away from the light a surface keeps .42 of its colour; facing it, it would get 1.1, which
// is cut off at 1. The high power keeps the spark small. Green and blue lose a little more in the
// dark, so shadows turn warmer: at .42, blue is multiplied by a further .942.
Color Lit(Color c, Vec3 normal, float shine) {
    const float light = .42f + .68f * std::max(0.f, glm::dot(normal, kLight));
    const float spark = shine * std::pow(std::max(0.f, glm::dot(normal, kShine)), 24.f);
    auto mix = [&](float v) { return std::min(1.f, v * light + spark); };
    return {mix(c.r), mix(c.g * (.96f + .04f * light)), mix(c.b * (.9f + .1f * light)), c.a};
}

// 0 up to from, 1 beyond to, with a soft start and end; halfway it gives .5. The two limits must
// differ, since their distance is divided by.
float Smooth(float from, float to, float x) {
    x = std::clamp((x - from) / (to - from), 0.f, 1.f);
    return x * x * (3 - 2 * x);
}

// A superellipse: an exponent of 2 would give an ellipse, a higher one fuller corners. The angle
// is the curve's parameter and not the true bearing, except on the axes. The sign is put back
// after the power, because a negative base with a broken exponent gives NaN.
Vec2 Edge(Vec2 half, float angle) {
    const float c = std::cos(angle), s = std::sin(angle);
    return {half.x * std::copysign(std::pow(std::abs(c), 2 / kRoundness), c),
            half.y * std::copysign(std::pow(std::abs(s), 2 / kRoundness), s)};
}

// The normal of that outline, from the gradient of its equation. Steps along it keep a moulding
// equally wide all round, which scaling the outline would not do.
Vec2 Outwards(Vec2 half, float angle) {
    const Vec2 p = Edge(half, angle) / half;
    return glm::normalize(Vec2(std::copysign(std::pow(std::abs(p.x), kRoundness - 1), p.x) / half.x,
                               std::copysign(std::pow(std::abs(p.y), kRoundness - 1), p.y) / half.y));
}

void MakeFelt(Node* parent, Vec2 felt) {
    Shape* s = MakeShape("felt", parent, "ui_atlas/table/felt");
    // Closer together towards the edge, where the shadow changes fastest. The last ring lies
    // slightly outside, under the brass, so no gap opens.
    constexpr float kRings[] = {0, .2f, .4f, .55f, .7f, .8f, .86f, .91f, .95f, .98f, 1.01f};
    for (float ring : kRings) {
        std::vector<Vertex> row;
        for (int i = 0; i <= kSides; ++i) {
            const float angle = glm::two_pi<float>() * static_cast<float>(i) / kSides;
            const Vec2 p = Edge(felt, angle) * ring;
            // The rim's shadow is longest where the light comes from.
            const float far = .5f + .5f * glm::dot(glm::normalize(Vec2(-.35f, .6f)), Outwards(felt, angle));
            // On the light's side far is 1: the shadow begins at ring .8 and leaves .25 of the
            // light at the edge. Opposite it begins at .9 and leaves .65.
            const float light = 1 - (.35f + .4f * far) * Smooth(.9f - .1f * far, 1, ring);
            row.push_back({Vec3(p, 0), s->At(.5f + p.x / felt.x * .4f, .5f + p.y / felt.y * .4f),
                           Color{light, light, light}.Pack()});
        }
        // The first ring is a single point repeated and has nothing before it to join.
        s->AddRow(row, ring > 0);
    }
}

struct Step {
    float out, up;  ///< from the felt's edge
};

/// A moulding along the felt's edge.
void MakeRim(const char* name, Node* parent, Vec2 felt, const std::vector<Step>& steps, Color color, float shine,
             const char* sprite = nullptr) {
    Shape* s = MakeShape(name, parent, sprite);
    for (size_t k = 0; k < steps.size(); ++k) {
        // The slope at a step is taken between its neighbours, and at both ends towards the only
        // one. It needs two steps or more, and neighbours that differ, or a zero vector would be
        // normalised.
        const Step &a = steps[k ? k - 1 : 0], &b = steps[std::min(k + 1, steps.size() - 1)];
        const Vec2 slope = glm::normalize(Vec2(b.out - a.out, b.up - a.up));
        std::vector<Vertex> row;
        float along = 0;
        for (int i = 0; i <= kSides; ++i) {
            const float angle = glm::two_pi<float>() * static_cast<float>(i) / kSides;
            const Vec2 out = Outwards(felt, angle), p = Edge(felt, angle) + out * steps[k].out;
            // Measured along this very row, so the picture is not stretched where the points lie
            // further apart.
            if (i) along += glm::distance(p, Vec2(row.back().position));
            // The slope turned by a right angle: a level step outwards faces straight up, and one
            // that falls leans outwards.
            const Vec3 normal(out * -slope.y, -slope.x);
            // One board of the picture, away from the joints.
            row.push_back({Vec3(p, -steps[k].up),
                           s->At(along / 700, .28f + .2f * static_cast<float>(k) / static_cast<float>(steps.size())),
                           Lit(color, normal, shine).Pack()});
        }
        s->AddRow(row, k > 0);
    }
}

Image* Put(Node* parent, const char* name, std::string_view sprite, Vec2 place, Vec2 size, float up = 0) {
    auto* i = Node::CreateRect(name, parent, size)->Add<Image>();
    i->SetSprite(sprite);
    i->SetTakesTouches(false);
    i->GetNode()->SetLocalPosition(Vec3(place, -up));
    return i;
}

}  // namespace

// 0 degrees is the right end and 90 the far side. The distance counts along the normal, so equal
// values give a line parallel to the felt's edge.
Vec2 TableModel::GetEdge(float degrees, float outwards) const {
    const float angle = glm::radians(degrees);
    return Edge(felt, angle) + Outwards(felt, angle) * outwards;
}

void TableModel::MakeFloor(Node* parent) const {
    // Dark boards, lighter around the table and its shadow.
    Shape* s = MakeShape("floor", parent, "ui_atlas/table/wood");
    constexpr float kBoards = 520, kDepth = 700;
    for (int y = -8; y <= 12; ++y) {  // also seen from above
        std::vector<Vertex> row;
        for (int x = -12; x <= 12; ++x) {
            const Vec2 p(static_cast<float>(x) * kBoards / 2, static_cast<float>(y) * 130);
            // 1 lies on an ellipse that reaches 120 beyond the felt.
            const float away = glm::length(p / (felt + 120.f));
            // Two curves multiplied: one fades with distance, the other darkens what is near the
            // table. The result is .28 at .8, about .53 at 2 and .25 at 3.2, so the lightest
            // boards form a ring.
            const float light = (.8f - .55f * Smooth(.8f, 3.2f, away)) * (.35f + .65f * Smooth(.9f, 2, away));
            // Each point moves on by half a picture in both directions (260 of 520, 130 of 260).
            // The mirrored copies therefore turn at points and not between them, where
            // interpolation would lose the turn.
            row.push_back(
                {Vec3(p, kDepth), s->At(p.x / kBoards, p.y / 260), Color{light, light * .86f, light * .74f}.Pack()});
        }
        s->AddRow(row, y > -8);
    }
}

void TableModel::MakeTable(Node* parent) const {
    Node* table = Node::CreateRect("table", parent, felt * 2.f);
    // Back to front at both ends: what the near side shows of the rim, the far side hides behind later parts.
    const Color wood = Color::Hex(0xffe6d0), brass = Color::Hex(0xe0a83c);
    const char* board = "ui_atlas/table/wood";
    MakeRim("side", table, felt,
            {{kRim - 16, -150},
             {kRim - 10, -60},
             {kRim - 4, -18},
             {kRim, 6},
             {kRim - 1, 16},
             {kRim - 6, 24},
             {kRim - 14, 28}},
            wood, .04f, board);
    MakeFelt(table, felt);
    // Starts one unit inside the felt and ends at 8, under the rim, which starts at 7. The rim in
    // turn ends exactly where the side does, at kRim - 14 and 28 up.
    MakeRim("brass", table, felt, {{-1, 0}, {2, 4}, {6, 4}, {8, 2}}, brass, .9f);
    MakeRim("rim", table, felt, {{7, 2}, {11, 14}, {18, 24}, {30, 30}, {46, 32}, {kRim - 14, 28}}, wood, .3f, board);
}

Node* TableModel::MakeChair(Node* parent, float degrees) const {
    const Vec2 at = GetEdge(degrees, kRim + 40);
    Image* back = Put(parent, "chair", "ui_atlas/table/chair", at, {230, 390}, -12);
    back->SetColor(Color::Hex(0xc9b4ac));
    // Turned to the table, though not so far that only its edge is seen.
    const float turn = glm::degrees(std::atan2(at.x, at.y));
    // The right factor applies first: the picture is tilted up from the table's plane, then turned
    // about the vertical.
    back->GetNode()->SetLocalRotation(FromEuler({0, 0, -turn * .4f}) * FromEuler({-76, 0, 0}));
    return back->GetNode();
}

// Added to what is already drawn, so it has to come after the things it brightens.
static Image* PutLight(Node* parent, Vec2 size, Vec3 place, float alpha) {
    Image* light = Put(parent, "light", "ui_atlas/table/lamp_light", {0, 0}, size);
    light->SetBlend(eBlend::eAdd);
    light->SetAlpha(alpha);
    light->GetNode()->SetLocalPosition(place);
    return light;
}

// Stands at 1150, behind the floor's depth of 700.
void MakeWall(Node* parent) {
    constexpr float kAway = 1150, kMiddle = 150;
    Image* wall = Put(parent, "wall", "ui_atlas/table/lobby", {0, 0}, {4200, 1700});
    wall->SetSolid(true);
    wall->GetNode()->SetLocalPosition({0, kMiddle, kAway});
    PutLight(parent, {1500, 1000}, {0, 60, kAway}, .6f);
}

void MakeLamp(Node* parent, Vec3 place, float pitch) {
    Node* lamp = Put(parent, "lamp", "ui_atlas/table/lamp", {0, 0}, {300, 330})->GetNode();
    lamp->SetLocalPosition(place);
    lamp->SetLocalEuler({pitch * .5f, 0, 0});
    lamp->SetLocalScale(.74f);
    // On tall screens, more of its cord is seen.
    auto* cord = Node::CreateRect("cord", lamp, {7, 900})->Add<Image>();
    cord->SetColor(Color::Hex(0x1b0f08));
    cord->SetTakesTouches(false);
    // The cord's middle, so that its lower end meets the lamp's upper edge: 165 + 450 = 615.
    cord->GetNode()->SetLocalPosition({0, 330 / 2 + 450, 0});
    PutLight(lamp, {820, 520}, {0, -150, 0}, .45f);
}

Node* MakeChips(Node* parent, Vec2 place, std::string_view color, int count) {
    static const std::map<std::string_view, uint32_t> kColors = {
        {"red", 0xc22f38}, {"blue", 0x2563a8}, {"green", 0x2b8a52}, {"black", 0x30343f}, {"purple", 0x6c3f9e}};
    constexpr float kRadius = 25, kHeight = 7.5f;
    constexpr int kParts = 36, kStripe = 6;
    Node* pile = Node::CreateRect("chips", parent, Vec2(kRadius * 2));
    pile->SetLocalPosition(Vec3(place, 0));
    const float high = kHeight * static_cast<float>(count);
    // The shadow grows and moves away with the height: four chips are 30 high, which gives a place
    // of 11.6, -9 and a size of 104 by 95.
    Put(pile, "shadow", "ui_atlas/common/shadow_round", {8 + high * .12f, -6 - high * .1f},
        Vec2(92 + high * .4f, 86 + high * .3f));
    auto* s = Node::CreateRect("side", pile)->Add<Shape>();
    const auto found = kColors.find(color);
    // An unknown colour gets a red side.
    const Color body = Color::Hex(found == kColors.end() ? 0xc22f38 : found->second);
    for (int chip = 0; chip < count; ++chip) {
        const float low = kHeight * static_cast<float>(chip);
        // Comes to chip % 6, so each chip is turned one part, or 5 degrees, further than the one
        // below.
        const int turn = chip * 7 % kStripe;  // no pile is stacked in line
        for (int i = 0; i < kParts; ++i) {    // the side that the player sees
            // From pi to two pi, the half with negative y.
            auto at = [&](int k) { return glm::pi<float>() * (1.f + static_cast<float>(k) / kParts); };
            const float a = at(i), b = at(i + 1);
            const Vec2 p = Vec2(std::cos(a), std::sin(a)) * kRadius, q = Vec2(std::cos(b), std::sin(b)) * kRadius;
            const Color c = (i + turn) % kStripe < 2 ? Color::Hex(0xfff3dc) : body;
            const uint32_t lit = Lit(c, Vec3(p / kRadius, 0), 0).Pack();
            Color dark = Lit(c * Color{.45f, .45f, .45f}, Vec3(p / kRadius, 0), 0);
            // A dark strip of 1.4 at the foot of each chip parts it from the one below.
            s->triangles->AddQuad({{p, -low}, {p, -low - 1.4f}, {q, -low - 1.4f}, {q, -low}}, {}, dark);
            const size_t first = s->triangles->vertices.size();
            s->triangles->AddQuad({{p, -low - 1.4f}, {p, -low - kHeight}, {q, -low - kHeight}, {q, -low - 1.4f}}, {},
                                  c);
            // AddQuad was given the plain colour; its four new points now get the lit one.
            for (size_t v = first; v < first + 4; ++v) s->triangles->vertices[v].color = lit;
        }
    }
    // Slightly wider than the pile, 52 against 50, so it covers the upper edge of the side.
    Put(pile, "top", fmt::format("ui_atlas/common/chip_{}", color), {0, 0}, Vec2(kRadius * 2.08f), high);
    return pile;
}

}  // namespace cr
