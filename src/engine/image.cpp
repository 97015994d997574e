/*
 * Turns a sprite or a texture in a node's rectangle into the vertices and indices of a mesh.
 * Image::Build works out which rectangle and which part of the texture to use and hands both to a
 * helper for plain, sliced, tiled or radial drawing. Sliced pictures, and plain ones with soft
 * edges or a hole, share one grid builder, which takes its columns and rows as lists of cuts.
 * Build and GetTexture must agree on the side shown, so both choose the back sprite by the same
 * test.
 */
#include "engine/image.h"

#include "engine/assets.h"
#include "engine/engine.h"

namespace cr {
namespace {

constexpr int kMostTiles = 4096;

/// The part of a quad between two corners given from 0 to 1.
Rect Part(Rect r, Vec2 from, Vec2 to) {
    // Also works for a mirrored part with a negative width: {1, 0, -1, 1} from x .25 to 1 gives x
    // .75 and width -.75.
    return {r.x + r.w * from.x, r.y + r.h * from.y, r.w * (to.x - from.x), r.h * (to.y - from.y)};
}

/// One direction of a grid: places, what the texture has there, and how much is seen.
struct Cuts {
    // Two ends and two inner cuts make 4, and Soften adds one more at each end. Add does not
    // check, so a further cut needs a higher number here.
    static constexpr int kMost = 6;
    int count = 0;
    float at[kMost], uv[kMost], seen[kMost];

    void Add(float place, float part, float alpha = 1) {
        at[count] = place;
        uv[count] = part;
        seen[count++] = alpha;
    }
    /// Fades within a pixel around both ends, as much as these cover of it. What is thinner than a pixel is fainter.
    void Soften(float pixel) {
        if (pixel <= 0) return;
        // The copy is needed because the new cuts overwrite the old ones. With a pixel of 1, a
        // range from 10 to 20 becomes 9.5 (unseen), 10.5, 19.5 (both fully seen) and 20.5
        // (unseen).
        const Cuts old = *this;
        const int last = old.count - 1;
        const float size = old.at[last] - old.at[0], half = pixel / 2, thin = std::min(1.f, size / pixel);
        auto edge = [&](int end, int next, float sign) {
            // How much the texture changes per unit of place, going inwards. The outer cut
            // continues it past the edge, so the picture keeps its scale. The floor avoids a
            // division by zero where two cuts coincide.
            const float more = (old.uv[next] - old.uv[end]) / std::max(std::abs(old.at[next] - old.at[end]), 1e-6f);
            const float in = std::min(half, size / 2);
            auto out = [&] { Add(old.at[end] - sign * half, old.uv[end] - more * half, 0); };
            // The unseen cut comes first at the low end and last at the high end, which keeps the
            // places in rising order.
            if (sign > 0) out();
            Add(old.at[end] + sign * in, old.uv[end] + more * in, thin);
            if (sign < 0) out();
        };
        count = 0;
        edge(0, 1, 1);
        for (int i = 1; i < last; ++i)
            if (old.at[i] > old.at[0] + half && old.at[i] < old.at[last] - half) Add(old.at[i], old.uv[i]);
        edge(last, last - 1, -1);
    }
};

/// Neighbours share their corners, else the ground shows between them as a hair.
void AddGrid(Mesh& mesh, Cuts x, Cuts y, Rect uv, Color color, Vec2 soft, const Rect& hole = {0, 0, 0, 0}) {
    x.Soften(soft.x);
    y.Soften(soft.y);
    // The mesh may already hold vertices, so the indices of this grid count from here.
    const size_t first = mesh.vertices.size();
    for (int row = 0; row < y.count; ++row)
        for (int column = 0; column < x.count; ++column)
            mesh.vertices.push_back({{x.at[column], y.at[row], 0},
                                     {uv.x + uv.w * x.uv[column], uv.y + uv.h * y.uv[row]},
                                     color.WithAlpha(color.a * x.seen[column] * y.seen[row]).Pack()});
    for (int row = 0; row + 1 < y.count; ++row)
        for (int column = 0; column + 1 < x.count; ++column) {
            // Drops the cells that lie wholly in the hole; one that just overlaps it is drawn. The
            // comparison is exact, which works for AddPlain because it cuts at the same sum, low +
            // size.
            if (x.uv[column] >= hole.x && x.uv[column + 1] <= hole.x + hole.w && y.uv[row] >= hole.y &&
                y.uv[row + 1] <= hole.y + hole.h)
                continue;
            const int corner = static_cast<int>(first) + row * x.count + column, above = corner + x.count;
            for (int i : {corner, above, above + 1, corner, above + 1, corner + 1})
                mesh.indices.push_back(static_cast<uint16_t>(i));
        }
}

void AddPlain(Mesh& mesh, Rect place, Rect uv, Color color, Vec2 soft, const Rect& hole = {0, 0, 0, 0}) {
    if (soft == Vec2(0) && hole.w <= 0) return mesh.AddQuad(place, uv, color);
    auto cut = [](float from, float length, float low, float size) {
        Cuts l;
        l.Add(from, 0);
        if (size > 0)
            for (float part : {low, low + size}) l.Add(from + length * part, part);
        l.Add(from + length, 1);
        return l;
    };
    AddGrid(mesh, cut(place.x, place.w, hole.x, hole.w), cut(place.y, place.h, hole.y, hole.h), uv, color, soft, hole);
}

void AddSliced(Mesh& mesh, Rect place, const Sprite& sprite, Rect uv, Color color, Vec2 soft) {
    // Too small for its borders, it keeps their proportions. With borders at the sides only, as a ribbon, it is drawn
    // to its height, and just its middle is stretched.
    const Vec4 border = sprite.border;  // left, top, right, bottom
    // The floor keeps a sprite without a size from causing a division by zero.
    const Vec2 size = glm::max(sprite.size, Vec2(1e-3f));
    const float wide = border.x + border.z, high = border.y + border.w;
    // Borders above or below are never enlarged. Without them the height sets the scale, so a
    // ribbon 40 high drawn at 80 gets side borders twice as wide, as far as the width has room for
    // them.
    const float byHeight = high > 0 ? std::min(1.f, place.h / high) : place.h / size.y;
    const Vec4 edge = border * std::min(byHeight, wide > 0 ? place.w / wide : 1.f);
    // Some software renderers leave a hair where an edge runs exactly through the points at which they look.
    constexpr float kOff = .013f;
    auto cut = [](float from, float length, float low, float high, float lowPart, float highPart) {
        Cuts l;
        l.Add(from, 0);
        if (low > 0) l.Add(from + low + kOff, lowPart);
        if (high > 0) l.Add(from + length - high + kOff, 1 - highPart);
        l.Add(from + length, 1);
        return l;
    };
    // Texture parts come from the unscaled borders: 30 of 120 stays .25 however wide the corner is
    // drawn. The low end of y is the bottom, so that border goes first there.
    AddGrid(mesh, cut(place.x, place.w, edge.x, edge.z, border.x / size.x, border.z / size.x),
            cut(place.y, place.h, edge.w, edge.y, border.w / size.y, border.y / size.y), uv, color, soft, sprite.hole);
}

// The last column and row are cut to what is left: at a width of 250, tiles of 100 give a third
// one 50 wide that shows half the texture. While the area holds more than kMostTiles tiles, the
// tile is doubled both ways, which quarters the number.
void AddTiled(Mesh& mesh, Rect place, Vec2 tile, Rect uv, Color color) {
    if (tile.x <= 0 || tile.y <= 0) return mesh.AddQuad(place, uv, color);
    while (place.w / tile.x * (place.h / tile.y) > kMostTiles) tile *= 2.f;
    for (float y = 0; y < place.h; y += tile.y)
        for (float x = 0; x < place.w; x += tile.x) {
            Vec2 size = glm::min(tile, place.Size() - Vec2(x, y));
            mesh.AddQuad({place.x + x, place.y + y, size.x, size.y}, Part(uv, {0, 0}, size / tile), color);
        }
}

/// A pie, from the top.
void AddRadial(Mesh& mesh, Rect place, Rect uv, Color color, float amount, bool reversed) {
    const uint32_t packed = color.Pack();
    auto add = [&](Vec2 p) {  // from the centre, -1 to 1
        // Place and texture both follow the mirrored point, so the pie turns the other way but the
        // picture does not.
        if (reversed) p.x = -p.x;
        p = p / 2.f + .5f;
        mesh.vertices.push_back(
            {{place.x + place.w * p.x, place.y + place.h * p.y, 0}, {uv.x + uv.w * p.x, uv.y + uv.h * p.y}, packed});
    };
    // An amount of .25 gives 2: the corner at 1 is passed and the one at 3 is not, so the rim runs
    // from the top over (1, 1) to (1, 0).
    const float end = amount * 8;  // in eighths of the way round: corners are at 1, 3, 5, 7
    add({0, 0});
    add({0, 1});
    const Vec2 corners[] = {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
    for (int i = 0; i < 4 && end > 2 * i + 1; ++i) add(corners[i]);
    const float angle = amount * 2 * glm::pi<float>();
    const Vec2 direction(std::sin(angle), std::cos(angle));
    // Dividing by the larger part moves the point from the circle out to the edge of the square.
    add(direction / std::max(std::abs(direction.x), std::abs(direction.y)));
    // Needs a mesh that was empty before, since the centre is taken to be vertex 0 and the rim to
    // start at 1. The plus makes i an int like the others in the list.
    for (uint16_t i = 2; i < mesh.vertices.size(); ++i)
        for (int corner : {0, i - 1, +i}) mesh.indices.push_back(static_cast<uint16_t>(corner));
}

}  // namespace

void Image::SetSprite(SpritePtr s) {
    if (s == mSprite) return;
    mSprite = std::move(s);
    SetDirty();
}

void Image::SetSprite(std::string_view path) {
    SetSprite(Engine::Get().GetAssets().GetSprite(path));
}

void Image::SetNativeSize() {
    if (mSprite) GetNode()->SetSize(mSprite->size);
}

void Image::SetType(eType t) {
    if (t == mType) return;
    mType = t;
    SetDirty();
}

void Image::SetKeepAspect(bool on) {
    mKeepAspect = on;
    SetDirty();
}

void Image::SetFillMethod(eFill method, bool reversed) {
    mFillMethod = method;
    mFillReversed = reversed;
    SetDirty();
}

void Image::SetFill(float amount) {
    amount = amount > 0 ? std::min(amount, 1.f) : 0;  // what is no number is empty
    if (amount == mFillAmount) return;
    mFillAmount = amount;
    SetDirty();
}

void Image::SetBack(SpritePtr s) {
    mBack = std::move(s);
    mTwoSided = mBack != nullptr;
    SetDirty();
}

TexturePtr Image::GetTexture() const {
    // The same choice as in Build; otherwise the coordinates of one sprite would be used with the
    // texture of the other.
    const SpritePtr& s = mTurned && mBack ? mBack : mSprite;
    return s ? s->texture : nullptr;
}

void Image::Build(Mesh& mesh) {
    const bool back = mTurned && mBack;
    const Sprite* sprite = (back ? mBack : mSprite).get();
    Rect place = GetNode()->GetRect(), uv = sprite ? sprite->uv : Rect{0, 0, 1, 1};
    if (place.w <= 0 || place.h <= 0) return;
    if (back) uv = {uv.x + uv.w, uv.y, -uv.w, uv.h};  // seen from behind, it reads the right way round
    if (mKeepAspect && sprite && sprite->size.x > 0 && sprite->size.y > 0) {
        // The smaller scale fits both sides: a sprite of 200 by 100 in a place of 100 by 100 is
        // scaled by .5 and leaves 25 free above and below.
        Vec2 size = sprite->size * std::min(place.w / sprite->size.x, place.h / sprite->size.y);
        Vec2 corner = place.Center() - size / 2.f;
        place = {corner.x, corner.y, size.x, size.y};
    }
    const Rect hole = sprite && !back ? sprite->hole : Rect{0, 0, 0, 0};
    switch (mType) {
        case eSimple:
            return AddPlain(mesh, place, uv, mColor, mSoft, hole);
        case eSliced:
            if (!sprite || sprite->border == Vec4(0)) return AddPlain(mesh, place, uv, mColor, mSoft, hole);
            return AddSliced(mesh, place, *sprite, uv, mColor, mSoft);
        case eTiled:
            return AddTiled(mesh, place, sprite ? sprite->size : Vec2(0), uv, mColor);
        case eFilled: {
            if (mFillAmount <= 0) return;
            if (mFillAmount >= 1) return AddPlain(mesh, place, uv, mColor, mSoft);
            if (mFillMethod == eRadial) return AddRadial(mesh, place, uv, mColor, mFillAmount, mFillReversed);
            Vec2 from(0), to(1);
            // Used as an index into the vectors: 0 is x, 1 is y.
            const int axis = mFillMethod == eVertical;
            if (mFillReversed)
                from[axis] = 1 - mFillAmount;
            else
                to[axis] = mFillAmount;
            // Place and texture are cut alike, so the picture is uncovered and not squeezed. At .3
            // it shows the part from 0 to .3, or from .7 to 1 when reversed.
            return AddPlain(mesh, Part(place, from, to), Part(uv, from, to), mColor, mSoft);
        }
    }
}

void RawImage::SetTexture(TexturePtr t) {
    if (t == mTexture) return;
    mTexture = std::move(t);
    SetDirty();
}

void RawImage::Build(Mesh& mesh) {
    AddPlain(mesh, GetNode()->GetRect(), {0, 0, 1, 1}, mColor, mSoft);
}

}  // namespace cr
