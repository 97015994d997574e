#include "engine/image.h"

#include "engine/assets.h"
#include "engine/engine.h"

namespace cr {
namespace {

constexpr int kMostTiles = 4096;

/// The part of a quad between two corners given from 0 to 1.
Rect Part(Rect r, Vec2 from, Vec2 to) {
    return {r.x + r.w * from.x, r.y + r.h * from.y, r.w * (to.x - from.x), r.h * (to.y - from.y)};
}

void AddSliced(Mesh& mesh, Rect place, const Sprite& sprite, Rect uv, Color color) {
    // Too small for its borders, it keeps their proportions.
    const Vec4 border = sprite.border;  // left, top, right, bottom
    const float wide = border.x + border.z, high = border.y + border.w;
    const float shrink = std::min({1.f, wide > 0 ? place.w / wide : 1.f, high > 0 ? place.h / high : 1.f});
    const Vec4 edge = border * shrink;
    const Vec2 size = glm::max(sprite.size, Vec2(1e-3f));
    // Neighbours share the very same corners, else the ground shows between them as a hair. Some software renderers
    // also leave a hair where such an edge runs exactly through the points at which they look.
    constexpr float kOff = .013f;
    const float right = place.x + place.w, top = place.y + place.h;
    const float x[] = {place.x, place.x + edge.x + kOff, right - edge.z + kOff, right};
    const float y[] = {place.y, place.y + edge.w + kOff, top - edge.y + kOff, top};
    const float u[] = {0, border.x / size.x, 1 - border.z / size.x, 1};
    const float v[] = {0, border.w / size.y, 1 - border.y / size.y, 1};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const float x0 = x[column], x1 = x[column + 1], y0 = y[row], y1 = y[row + 1];
            if (x0 < x1 && y0 < y1)
                mesh.AddQuad({{x0, y0, 0}, {x0, y1, 0}, {x1, y1, 0}, {x1, y0, 0}},
                             Part(uv, {u[column], v[row]}, {u[column + 1], v[row + 1]}), color);
        }
}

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
        if (reversed) p.x = -p.x;
        p = p / 2.f + .5f;
        mesh.vertices.push_back(
            {{place.x + place.w * p.x, place.y + place.h * p.y, 0}, {uv.x + uv.w * p.x, uv.y + uv.h * p.y}, packed});
    };
    const float end = amount * 8;  // in eighths of the way round: corners are at 1, 3, 5, 7
    add({0, 0});
    add({0, 1});
    const Vec2 corners[] = {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
    for (int i = 0; i < 4 && end > 2 * i + 1; ++i) add(corners[i]);
    const float angle = amount * 2 * glm::pi<float>();
    const Vec2 direction(std::sin(angle), std::cos(angle));
    add(direction / std::max(std::abs(direction.x), std::abs(direction.y)));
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
        Vec2 size = sprite->size * std::min(place.w / sprite->size.x, place.h / sprite->size.y);
        Vec2 corner = place.Center() - size / 2.f;
        place = {corner.x, corner.y, size.x, size.y};
    }
    switch (mType) {
        case eSimple:
            return mesh.AddQuad(place, uv, mColor);
        case eSliced:
            if (!sprite || sprite->border == Vec4(0)) return mesh.AddQuad(place, uv, mColor);
            return AddSliced(mesh, place, *sprite, uv, mColor);
        case eTiled:
            return AddTiled(mesh, place, sprite ? sprite->size : Vec2(0), uv, mColor);
        case eFilled: {
            if (mFillAmount <= 0) return;
            if (mFillAmount >= 1) return mesh.AddQuad(place, uv, mColor);
            if (mFillMethod == eRadial) return AddRadial(mesh, place, uv, mColor, mFillAmount, mFillReversed);
            Vec2 from(0), to(1);
            const int axis = mFillMethod == eVertical;
            if (mFillReversed)
                from[axis] = 1 - mFillAmount;
            else
                to[axis] = mFillAmount;
            return mesh.AddQuad(Part(place, from, to), Part(uv, from, to), mColor);
        }
    }
}

void RawImage::SetTexture(TexturePtr t) {
    if (t == mTexture) return;
    mTexture = std::move(t);
    SetDirty();
}

void RawImage::SetUv(Rect uv) {
    if (uv == mUv) return;
    mUv = uv;
    SetDirty();
}

void RawImage::Build(Mesh& mesh) {
    mesh.AddQuad(GetNode()->GetRect(), mUv, mColor);
}

}  // namespace cr
