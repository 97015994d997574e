/*
 * Builds the quads of meshes and notes what has changed in an element, in three grades. A new
 * colour, blending or front-only setting makes it dirty; grey, tint and dimming only mark it as
 * recoloured; switching a graphic, group or mask on or off tells the renderer that the tree
 * changed.
 */
#include "engine/graphic.h"

#include "engine/engine.h"
#include "engine/renderer.h"

namespace cr {
namespace {

void TreeChanged(Component* c) {
    Engine::Get().GetRenderer().TreeChanged(c->GetNode());
}

}  // namespace

void Mesh::AddQuad(Rect place, Rect uv, Color color) {
    AddQuad({{place.x, place.y, 0},
             {place.x, place.y + place.h, 0},
             {place.x + place.w, place.y + place.h, 0},
             {place.x + place.w, place.y, 0}},
            uv, color);
}

void Mesh::AddQuad(const Vec3 (&corners)[4], Rect uv, Color color) {
    const uint32_t packed = color.Pack();
    const auto first = static_cast<uint16_t>(vertices.size());
    vertices.push_back({corners[0], {uv.x, uv.y}, packed});
    vertices.push_back({corners[1], {uv.x, uv.y + uv.h}, packed});
    vertices.push_back({corners[2], {uv.x + uv.w, uv.y + uv.h}, packed});
    vertices.push_back({corners[3], {uv.x + uv.w, uv.y}, packed});
    // The corners go round the edge, so 0-1-2 and 0-2-3 cover the quad; a second one uses 4 to 7.
    // Sixteen bits reach 65536 vertices, or 16384 quads in a mesh.
    for (int i : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<uint16_t>(first + i));
}

// The mesh and the marks of change are not copied: a copy begins dirty and builds its own
// triangles.
Graphic::Graphic(const Graphic& o)
    : Component(o),
      mColor(o.mColor),
      mTint(o.mTint),
      mTakesTouches(o.mTakesTouches),
      mGrey(o.mGrey),
      mUndimmed(o.mUndimmed),
      mFrontOnly(o.mFrontOnly),
      mBlend(o.mBlend),
      mTwoSided(o.mTwoSided),
      mSolid(o.mSolid),
      mModel(o.mModel),
      mSharp(o.mSharp) {}

void Graphic::SetColor(Color c) {
    if (c == mColor) return;
    mColor = c;
    SetDirty();
}

void Graphic::SetBlend(eBlend b) {
    if (b == mBlend) return;
    mBlend = b;
    SetDirty();
}

void Graphic::SetGrey(bool on) {
    // Added to the mark, so that setting the same value again does not wipe out a change noted
    // before.
    mRecolored |= on != mGrey;
    mGrey = on;
}

void Graphic::SetTint(Color c) {
    mRecolored |= !(c == mTint);
    mTint = c;
}

void Graphic::SetUndimmed(bool on) {
    mRecolored |= on != mUndimmed;
    mUndimmed = on;
}

void Graphic::SetFrontOnly(bool on) {
    if (on == mFrontOnly) return;
    mFrontOnly = on;
    SetDirty();
}

bool Graphic::Hits(Vec2 local) const {
    return GetNode()->GetRect().Contains(local);
}

void Graphic::OnEnable() {
    TreeChanged(this);
}
void Graphic::OnDisable() {
    TreeChanged(this);
}
void OpacityGroup::OnEnable() {
    TreeChanged(this);
}
void OpacityGroup::OnDisable() {
    TreeChanged(this);
}
void Mask::OnEnable() {
    TreeChanged(this);
}
void Mask::OnDisable() {
    TreeChanged(this);
}

}  // namespace cr
