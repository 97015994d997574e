/*
 * Turns the node tree into lists of triangles, one for each canvas opened, and records which parts
 * of the screen must be drawn again. When the tree or a camera changed, Collect walks the nodes
 * into outlines, and Replace brings a differing outline into its list. Each list then settles
 * alphas, camera and masks before its items, which depend on them. Changed items are written into
 * their room; if one has outgrown it, Arrange lays the list out anew. MakeBatches joins neighbours
 * that can be drawn together, and Touch gathers the boxes of old and new places.
 */
#include "engine/draw_tree.h"

#include <algorithm>

#include "engine/engine.h"

namespace cr {
namespace {

// Counted in indices: 1500 of them are 500 triangles.
constexpr uint32_t kLargeBatch = 6 * 250;
/// When more than these change, the whole screen is drawn.
constexpr int kFewChanges = 200;
constexpr DrawTree::Box kAll{Vec2(-1), Vec2(1)};
constexpr float kBoxCost = .02f;  ///< of a screen of 2 x 2

/// Where a mask's shape lies on the screen.
DrawTree::Box GetBounds(const glm::mat3& toShape) {
    // UpdateMasks leaves a zero matrix where a mask has no surface; it has no inverse, and the
    // empty box lets nothing through.
    if (toShape == glm::mat3(0)) return {};
    const glm::mat3 back = glm::inverse(toShape);
    DrawTree::Box b;
    for (Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, -1), Vec2(1, 1)}) {
        const Vec3 p = back * Vec3(corner, 1);
        // A corner behind the camera has no place on the screen, so the whole screen is taken
        // instead.
        if (!(p.z > 1e-6f)) return kAll;
        b.Add(Vec2(p) / p.z);
    }
    return b;
}

/// A packed colour times another, premultiplied.
uint32_t Mix(uint32_t packed, Color by, bool adds) {
    auto part = [packed](int shift) { return static_cast<float>(packed >> shift & 255) / 255; };
    const float a = part(24) * by.a;
    // White at half alpha becomes .5 in all four parts. An added colour gets alpha 0, which in
    // premultiplied blending brings its light and takes nothing from what is behind.
    return Color{part(0) * by.r * a, part(8) * by.g * a, part(16) * by.b * a, adds ? 0 : a}.Pack();
}

bool IsTurnedAway(const Node* node, const Camera& camera) {
    const Mat4& m = node->GetMatrix();
    const Mat4& eye = camera.GetNode()->GetMatrix();
    // In perspective the line of sight differs from node to node, so it runs from the camera to
    // the node's origin; an orthographic camera has one for all.
    Vec3 sight = camera.orthographic ? Vec3(eye[2]) : Vec3(m[3] - eye[3]);
    return glm::dot(glm::cross(Vec3(m[0]), Vec3(m[1])), sight) < 0;
}

/// From a place in the world to the nearest that is a whole pixel, along a node's axes x and y. None where these are
/// not the screen's own.
Vec3 ToWholePixel(const Camera& camera, Vec3 origin, Vec3 x, Vec3 y) {
    const Vec2 fit = Engine::Get().GetScreenSize() / kDesignSize;
    // The same factor by which Canvas::Fit scales design pixels to the screen.
    const float pixels = std::min(fit.x, fit.y);
    const Vec2 at(camera.ToScreen(origin));
    const Vec2 right = Vec2(camera.ToScreen(origin + x)) - at, up = Vec2(camera.ToScreen(origin + y)) - at;
    // What lies between two pixels goes to the same one each time, whatever the rounding.
    const Vec2 way = (glm::round(at - 0.02f) - at) / pixels;
    // Over one unit, both axes together may be off by less than 1/100 pixel from upright and
    // unscaled; a turned, tilted or scaled node is left where it is.
    const float off = glm::distance(right, {pixels, 0}) + glm::distance(up, {0, pixels});
    return off < 0.01f ? x * way.x + y * way.y : Vec3(0);
}

/// For Graphic::mSoft. `toClip`: from the node.
Vec2 GetSoft(const Mat4& toClip, const Rect& r, Vec2 before) {
    // Gives the size of a screen pixel in the node's own units, along x and y. An upright node at
    // 1.5 pixels a unit has an area of 2.25, so each side gets 1.5 / 2.25 = .667. The value from
    // before stays when the centre is behind the camera or the node is seen edge on.
    const Vec2 half = Engine::Get().GetScreenSize() / 2.f;
    const Vec4 middle = toClip * Vec4(r.Center(), 0, 1);
    if (middle.w <= 1e-4f) return before;
    const Vec2 at = Vec2(middle) / middle.w;
    // How far one unit of the node goes in pixels at the rectangle's centre, with the perspective
    // division taken into account.
    const Vec2 x = (Vec2(toClip[0]) - at * toClip[0].w) / middle.w * half;
    const Vec2 y = (Vec2(toClip[1]) - at * toClip[1].w) / middle.w * half;
    const float area = std::abs(x.x * y.y - x.y * y.x);
    if (!(area > 1e-6f)) return before;
    // True when the two edges across this axis run along the pixel grid and both lie on whole
    // pixels, within .04 of a pixel; such edges need no softening.
    auto isBetween = [&](int axis, Vec2 along, Vec2 across) {
        constexpr float kOff = .04f;
        const float size = axis ? r.h : r.w, length = axis ? r.w : r.h;
        if (std::abs(along[axis]) * length > kOff) return false;
        const float from = (at[axis] + 1) * half[axis] - across[axis] * size / 2, to = from + across[axis] * size;
        return std::abs(from - std::round(from)) < kOff && std::abs(to - std::round(to)) < kOff;
    };
    // Once soft, it stays so: things that move come past whole pixels.
    auto get = [](float now, float was, bool isSharp) {
        // A change of less than a tenth keeps the old value, as a new one makes Update build the
        // mesh again: from .667 to .7 nothing happens.
        return isSharp && was <= 0 ? 0 : std::abs(now - was) < now * .1f ? was : now;
    };
    return {get(glm::length(y) / area, before.x, isBetween(0, y, x)),
            get(glm::length(x) / area, before.y, isBetween(1, x, y))};
}

}  // namespace

void DrawTree::Boxes::Add(Box b) {
    b = b.Cut(kAll);
    if (b.IsEmpty()) return;
    // Starting anew for another box costs as much as some pixels.
    for (size_t i = 0; i < mCount;) {
        Box both = mBoxes[i];
        both.Add(b);
        // Joined unless the common box costs more than both apart. Two boxes of .1 x .1 with a gap
        // of .1 between them make .03 together, less than .02 + .02, so they become one.
        if (both.GetArea() > mBoxes[i].GetArea() + b.GetArea() - mBoxes[i].Cut(b).GetArea() + kBoxCost) {
            ++i;
            continue;
        }
        b = both;
        mBoxes[i] = mBoxes[--mCount];
        // The grown box may now be worth joining with boxes it passed before.
        i = 0;
    }
    // For a moment there may be one more than kMost, so the array needs room for it. The pair that
    // wastes least is then joined.
    mBoxes[mCount++] = b;
    if (mCount <= kMost) return;
    size_t first = 0, second = 1;
    float least = 1e9f;
    for (size_t i = 0; i < mCount; ++i)
        for (size_t j = i + 1; j < mCount; ++j) {
            Box both = mBoxes[i];
            both.Add(mBoxes[j]);
            const float waste = both.GetArea() - mBoxes[i].GetArea() - mBoxes[j].GetArea();
            if (waste >= least) continue;
            least = waste;
            first = i;
            second = j;
        }
    Box both = mBoxes[first];
    both.Add(mBoxes[second]);
    // The higher index goes first. The other way round, it could be the last box, already moved to
    // the place of the first, and would stay in the list.
    mBoxes[second] = mBoxes[--mCount];
    mBoxes[first] = mBoxes[--mCount];
    // Two fewer are left by now, so this call ends at kMost at the latest.
    Add(both);
}

// --- What is drawn, and in which order

DrawTree::Above DrawTree::Open(Canvas* canvas, const Above& above) {
    Camera* camera = canvas->GetCamera();
    // Without a camera nothing below is collected, until a canvas further down opens an outline of
    // its own.
    if (!camera) return {};
    // Outlines are reused from walk to walk and keep their memory. Growing may move them, so they
    // are known by index, and no reference may be held across this.
    if (mOutlineCount == static_cast<int>(mOutlines.size())) mOutlines.emplace_back();
    Outline& o = mOutlines[mOutlineCount];
    o.canvas = canvas;
    o.camera = camera;
    o.layers = camera->layers;
    o.items.clear();
    o.groups.clear();
    o.masks.clear();
    // It fades with what it stands in, but leaves its masks: that is how a drop-down opens out of a list.
    if (above.outline >= 0)
        for (int g = above.group; g >= 0; g = mOutlines[above.outline].groups[g].parent)
            o.groups.push_back({mOutlines[above.outline].groups[g].group, -1});
    // They were gathered from the inside out. Parents must stand before their children, since
    // Update multiplies alphas in one pass: B in A comes as B, A and ends as A with parent -1 and
    // B with parent 0.
    std::reverse(o.groups.begin(), o.groups.end());
    const int last = static_cast<int>(o.groups.size()) - 1;
    for (int i = 0; i <= last; ++i) o.groups[i].parent = i - 1;
    return {mOutlineCount++, last, -1};
}

// `above` is a copy, so what a node adds holds for itself and its children but not for its
// siblings.
void DrawTree::Walk(Node* node, Above above) {
    if (!node->IsActive()) return;
    for (auto& c : node->GetComponents())
        if (c->mDrawPart == Component::eCanvas && c->IsEnabled()) {
            auto* canvas = static_cast<Canvas*>(c.get());
            if (above.outline < 0 || canvas->HasOwnOrder()) above = Open(canvas, above);
        }
    if (above.outline >= 0) {
        Outline& o = mOutlines[above.outline];
        for (auto& c : node->GetComponents())
            if (c->mDrawPart == Component::eOpacity && c->IsEnabled()) {
                o.groups.push_back({static_cast<OpacityGroup*>(c.get()), above.group});
                above.group = static_cast<int>(o.groups.size()) - 1;
            }
        // The layer only decides about this node's own graphics; its children are walked all the
        // same.
        if (o.layers >> node->GetLayer() & 1)
            for (auto& c : node->GetComponents())
                if (c->mDrawPart == Component::eGraphic && c->IsEnabled())
                    o.items.push_back({static_cast<Graphic*>(c.get()), above.group, above.mask});
        // Masks come after the graphics, so a mask clips the children but not the graphics on its
        // own node. Opacity came before them and fades both.
        for (auto& c : node->GetComponents())
            if (c->mDrawPart == Component::eMask && c->IsEnabled()) {
                o.masks.push_back({static_cast<Mask*>(c.get()), above.mask});
                above.mask = static_cast<int>(o.masks.size()) - 1;
            }
    }
    // Children follow their parent in the list and so are drawn over it.
    for (Node* child : node->GetChildren()) Walk(child, above);
}

void DrawTree::Collect() {
    mOutlineCount = 0;
    for (Node* n : Engine::Get().GetRoots()) Walk(n, {});

    auto found = [this](const Canvas* c) {
        return std::any_of(mOutlines.begin(), mOutlines.begin() + mOutlineCount,
                           [c](auto& o) { return o.canvas == c; });
    };
    for (auto& list : mLists)
        if (list->canvas && !found(list->canvas)) {
            // There may be no usable box for what has gone with the canvas, so the whole screen is
            // drawn.
            mChanged.Add(kAll);
            list->canvas = nullptr;
            list->items.clear();  // lets go of their textures
            list->batches.clear();
        }
    mOrdered.clear();
    for (int i = 0; i < mOutlineCount; ++i) {
        Outline& o = mOutlines[i];
        auto of = [this](const Canvas* c) {
            return std::find_if(mLists.begin(), mLists.end(), [c](auto& l) { return l->canvas == c; });
        };
        auto at = of(o.canvas);
        // A list whose canvas has gone is taken over before a new one is made. Lists are held by
        // pointer, so mOrdered stays valid while mLists grows.
        if (at == mLists.end()) at = of(nullptr);
        if (at == mLists.end()) at = mLists.insert(at, std::make_unique<List>());
        List& list = **at;
        if (list.canvas != o.canvas || list.items != o.items || list.groups != o.groups || list.masks != o.masks) {
            Replace(list, o);
        } else {
            // The same content keeps its triangles; only the camera is noted, or Update would see
            // a difference each time and collect again.
            list.camera = o.camera;
            list.layers = o.layers;
        }
        mOrdered.push_back(&list);
    }
    // Insertion keeps the tree's order among equals, and unlike stable_sort allocates nothing.
    for (size_t i = 1; i < mOrdered.size(); ++i)
        for (size_t j = i; j > 0 && mOrdered[j]->canvas->GetOrder() < mOrdered[j - 1]->canvas->GetOrder(); --j)
            std::swap(mOrdered[j], mOrdered[j - 1]);
}

/// Whether two items' groups or masks are the same ones, up to the root. The new ones take over what is known.
template <class T>
bool Inherit(const std::vector<T>& before, int from, std::vector<T>& now, int to) {
    // Climbs both chains together. Each pair that matches hands over its known state, but the
    // parent index stays the new one, since positions in the two vectors may differ.
    while (from >= 0 && to >= 0) {
        T& n = now[static_cast<size_t>(to)];
        const int parent = n.parent;
        const T& b = before[static_cast<size_t>(from)];
        if (!b.IsOf(n)) return false;
        n = b;
        n.parent = to = parent;
        from = b.parent;
    }
    // Equal only if both chains ended at the root together; otherwise one is nested deeper.
    return from == to;
}

/// Most of a list stays when something comes or goes: the beginning and the end keep what is known about them.
void DrawTree::Replace(List& list, Outline& by) {
    auto &before = list.items, &now = by.items;
    const size_t most = std::min(before.size(), now.size());
    auto take = [&](Item& from, Item& to) {
        if (from.graphic != to.graphic || !Inherit(list.groups, from.group, by.groups, to.group) ||
            !Inherit(list.masks, from.mask, by.masks, to.mask))
            return false;
        // The item's state comes from the old list, but its group and mask must point into the new
        // vectors.
        const int group = to.group, mask = to.mask;
        to = from;
        to.group = group;
        to.mask = mask;
        return true;
    };
    // With A B C D before and A X C D now, first becomes 1 and last 2: only B is touched, and X
    // starts fresh. The end counts no further than most - first, so that no item is taken twice.
    size_t first = 0, last = 0;
    while (first < most && take(before[first], now[first])) ++first;
    while (last < most - first && take(before[before.size() - 1 - last], now[now.size() - 1 - last])) ++last;
    // Must come before the swap: Touch reads the old masks, and the vertices still hold the old
    // places.
    for (size_t i = first; i < before.size() - last; ++i) Touch(list, before[i]);
    // Swaps only the Outline part; vertices, indices and batches stay with the list until Update
    // arranges it.
    std::swap(static_cast<Outline&>(list), by);
    list.modelEnd = list.items.size();
    while (list.modelEnd && !list.items[list.modelEnd - 1].graphic->mModel) --list.modelEnd;
    by.items.clear();  // lets go of their textures
    list.stale = true;
    list.firstChanged = std::min(list.firstChanged, first);
}

// --- Triangles

void DrawTree::SetSmooth(bool on) {
    if (std::exchange(mSmooth, on) == on) return;
    // No camera yields this matrix, so the next Update takes the camera for moved and asks GetSoft
    // for each graphic with edges.
    for (auto& list : mLists) list->toClip = Mat4(0);  // every edge is looked at again
}

void DrawTree::Update(bool treeChanged) {
    mRebuilt = mTouched = 0;
    mChanged.Clear();
    for (auto& l : mLists) l->firstChanged = kNone;
    // treeChanged is asked first: after a change, a canvas in mOrdered may be gone and must not be
    // read.
    for (List* l : mOrdered)
        treeChanged = treeChanged || l->canvas->GetCamera() != l->camera || l->camera->layers != l->layers;
    if (treeChanged) Collect();
    for (List* l : mOrdered) Update(*l);
}

const DrawTree::Box& DrawTree::GetBox(const List& list, Item& item) {
    // Reckoned only when asked for, from the vertices last written. Write and a moved camera make
    // it unknown again.
    if (std::exchange(item.boxKnown, true)) return item.box;
    item.box = {};
    const Vertex* v = list.vertices.data() + item.vertex;
    for (size_t i = 0, end = item.vertexCount; i < end; ++i) {
        const Vec4 p = list.toClip * Vec4(v[i].position, 1);
        if (p.w <= 1e-4f) return item.box = kAll;  // partly behind the camera
        item.box.Add(Vec2(p) / p.w);
    }
    return item.box;
}

/// Whether what was last written is still good enough for a picture on its way.
bool DrawTree::IsNear(const List& list, const Item& item) const {
    const Graphic& g = *item.graphic;
    const auto& now = g.mMesh.vertices;
    // What needs its mesh or its pixel place worked out anew cannot wait, and large meshes would
    // cost too much to compare.
    if (item.fresh || g.mDirty || g.mSharp || g.mTwoSided || g.mFrontOnly || now.size() != item.vertexCount ||
        now.size() > 16)
        return false;
    if (g.GetNode()->GetRect().Min() != g.mCorner) return false;
    const Mat4 toClip = list.toClip * g.GetNode()->GetMatrix();
    const Vec2 half = Engine::Get().GetScreenSize() / 2.f;
    const Vertex* before = list.vertices.data() + item.vertex;
    for (const cr::Vertex& v : now) {
        // The written vertices are already in the world, so they need only the list's matrix,
        // while the mesh's own go through the node's as well.
        const Vec4 a = toClip * Vec4(v.position, 1), b = list.toClip * Vec4(before++->position, 1);
        if (a.w <= 1e-4f || b.w <= 1e-4f) return false;
        const Vec2 way = (Vec2(a) / a.w - Vec2(b) / b.w) * half;
        // Both sides are squared to spare a root; a NaN fails the test and the item is written.
        if (!(glm::dot(way, way) < mPatience * mPatience)) return false;
    }
    return true;
}

/// Where it is, or was, must be drawn again.
void DrawTree::Touch(const List& list, Item& item) {
    // Past kFewChanges the boxes are no longer worked out, as the whole screen is taken anyway.
    const Box& box = ++mTouched <= kFewChanges ? GetBox(list, item) : kAll;
    mChanged.Add(item.mask < 0 ? box : box.Cut(list.masks[static_cast<size_t>(item.mask)].bounds));
}

void DrawTree::UpdateMasks(List& list) {
    // Masks stand after the ones they are in, so whatever is inside a changed mask has an index at
    // or above this one. Items of other masks that come later are touched too, which costs only
    // pixels.
    int lowest = -1;  // of those that changed; those inside it come later
    auto touch = [&] {
        for (size_t i = 0; i < list.items.size(); ++i)
            if (list.items[i].mask >= lowest) {
                list.firstChanged = std::min(list.firstChanged, i);
                Touch(list, list.items[i]);
            }
    };
    for (Clip& c : list.masks) {
        const Node* node = c.mask->GetNode();
        glm::mat3 shape(0);  // nothing is inside of one that has no surface on the screen
        const Rect r = node->GetRect();
        Vec2 half = r.Size() / 2.f;
        const bool circle = c.mask->GetShape() == Mask::eCircle;
        if (circle) half = Vec2(std::min(half.x, half.y));
        if (half.x > 0 && half.y > 0 && GetScreenPlane(list.toClip * node->GetMatrix(), shape)) {
            const Vec2 center = r.Center();
            // Makes the rectangle run from -1 to 1: with a centre at x 300 and a half width of
            // 100, x 400 becomes 4 - 3 = 1.
            shape = glm::mat3(1 / half.x, 0, 0, 0, 1 / half.y, 0, -center.x / half.x, -center.y / half.y, 1) * shape;
        }
        const Vec2 fade = half.y > 0 ? c.mask->GetFade() / half.y : Vec2(0);
        if (c.toShape != shape || c.circle != circle || c.fade != fade) {
            if (lowest < 0) {
                lowest = static_cast<int>(&c - list.masks.data());
                // Must come before the bounds change; the call after the loop adds where the items
                // are now.
                touch();  // where they were
            }
            c.toShape = shape;
            c.circle = circle;
            c.fade = fade;
        }
        if (lowest < 0) continue;
        // From the first change on, bounds are worked out even for masks that stayed, as the one
        // around them may have moved. Its bounds are ready, since it comes earlier.
        c.bounds = GetBounds(shape);
        if (c.parent >= 0) c.bounds = c.bounds.Cut(list.masks[static_cast<size_t>(c.parent)].bounds);
    }
    if (lowest >= 0) touch();
}

void DrawTree::Update(List& list) {
    for (Group& g : list.groups) {
        // The parent's alpha is already final here: .5 inside of .5 gives .25, and a change
        // further up shows as a change in each group below.
        const float alpha = g.group->GetAlpha() * (g.parent < 0 ? 1 : list.groups[g.parent].alpha);
        g.changed = alpha != g.alpha;
        g.alpha = alpha;
    }
    const Mat4 toClip = list.camera->GetViewProjection();
    const bool cameraMoved = std::exchange(list.toClip, toClip) != toClip;
    if (cameraMoved) {
        // Every place on the screen shifts with the camera, and the known boxes were made with the
        // old matrix.
        mChanged.Add(kAll);
        list.firstChanged = 0;
        for (Item& item : list.items) item.boxKnown = false;
    }
    UpdateMasks(list);
    bool arrange = list.stale, regroup = false;
    for (Item& item : list.items) {
        Graphic& g = *item.graphic;
        const Node* node = g.GetNode();
        const uint32_t place = node->GetPlaceVersion();
        bool moved = place != item.place;
        // A small move may wait as long as the node goes on moving. When the same place version
        // comes a second time, the node has come to rest and is written exactly. item.place stays
        // old meanwhile, so the move is not forgotten.
        if (moved && mPatience > 0 && !cameraMoved && std::exchange(item.waiting, place) != place && IsNear(list, item))
            moved = false;
        if (moved) {
            item.place = place;
            // The size announces itself; a new pivot does not, and may have come while it was hidden.
            g.mDirty |= node->GetRect().Min() != g.mCorner;
        }
        if ((g.mTwoSided || g.mFrontOnly) && (moved || cameraMoved || g.mDirty)) {
            // Turning over changes what Build makes, so it counts as dirty, but only at the moment
            // the side changes.
            const bool turned = IsTurnedAway(node, *list.camera);
            g.mDirty |= turned != g.mTurned;
            g.mTurned = turned;
        }
        if ((moved || cameraMoved || g.mDirty) && g.HasEdges()) {
            const Vec2 soft = mSmooth ? GetSoft(toClip * node->GetMatrix(), node->GetRect(), g.mSoft) : Vec2(0);
            g.mDirty |= soft != g.mSoft;
            g.mSoft = soft;
        }
        const bool faded = item.group >= 0 && list.groups[item.group].changed;
        item.changed = moved || faded || g.mDirty || g.mRecolored || item.fresh;
        if (!item.changed) continue;

        // Taken back before Build, so that a mark set while building is kept for the next update.
        const bool built = std::exchange(g.mDirty, false);
        g.mRecolored = false;
        regroup |= std::exchange(item.grey, g.mGrey) != g.mGrey;
        if (built) {
            g.mCorner = node->GetRect().Min();
            g.mMesh.Clear();
            g.Build(g.mMesh);
        }
        if (built || item.fresh) {
            TexturePtr texture = g.GetTexture();
            const bool multiplies = g.mBlend == eBlend::eMultiply;
            // Texture and blending decide which batch an item can join, so a new one calls for new
            // batches.
            regroup |= texture != item.texture || multiplies != item.multiplies;
            item.texture = std::move(texture);
            item.multiplies = multiplies;
            // More than its room would run into the next item's, so then the whole list is laid
            // out anew.
            arrange |= g.mMesh.vertices.size() > item.vertexRoom || g.mMesh.indices.size() > item.indexRoom;
        }
        ++mRebuilt;
        list.firstChanged = std::min(list.firstChanged, static_cast<size_t>(&item - list.items.data()));
        // The old place is touched while its vertices are still there; a fresh item has none yet.
        if (!std::exchange(item.fresh, false)) Touch(list, item);
        // From here on the changed items are only marked, and Arrange writes them together with
        // those written earlier in this loop.
        if (arrange) continue;
        Write(list, item);
        Touch(list, item);
        // Indices depend on the mesh and the item's room only, so a move or a fade leaves them
        // alone.
        if (built) WriteIndices(list, item);
    }
    list.stale = false;
    if (arrange) Arrange(list);
    // Comes after Arrange, as the batches are cut from the items' final index ranges.
    if (arrange || regroup) MakeBatches(list);
}

void DrawTree::Arrange(List& list) {
    uint32_t vertices = 0, indices = 0;
    for (Item& item : list.items) {
        const Mesh& mesh = item.graphic->mMesh;
        // What outgrew its room will do so again: texts that count. Room for whole triangles, or all behind it breaks.
        auto grow = [](uint32_t& room, size_t needed) {
            // The first room fits exactly; later ones get about half as much again: 30 needed in a
            // room of 24 makes 30 + 30 / 6 * 3 = 45.
            if (needed > room) room = static_cast<uint32_t>(room ? needed + needed / 6 * 3 : needed);
        };
        grow(item.vertexRoom, mesh.vertices.size());
        grow(item.indexRoom, mesh.indices.size());
        const uint32_t vertex = std::exchange(vertices, vertices + item.vertexRoom);
        const uint32_t index = std::exchange(indices, indices + item.indexRoom);
        // Both positions count: indices hold absolute vertex numbers, so an item whose vertices
        // moved needs its indices written again.
        item.shifted = item.vertex != vertex || item.index != index;
        item.vertex = vertex;
        item.index = index;
    }
    list.vertices.resize(vertices);
    // Added places are 0 and must be reported here: WriteIndices reports only differences, and a
    // wanted index of 0 would look unchanged.
    if (indices > list.indices.size())
        list.newIndices.Add(static_cast<uint32_t>(list.indices.size()),
                            indices - static_cast<uint32_t>(list.indices.size()));
    list.indices.resize(indices);
    for (Item& item : list.items) {
        if (!item.changed && !item.shifted) continue;
        Write(list, item);
        // An item that only moved within the buffers looks the same on the screen and needs no
        // touch.
        if (item.changed) Touch(list, item);
        WriteIndices(list, item);
    }
}

void DrawTree::MakeBatches(List& list) {
    list.batches.clear();
    for (Item& item : list.items) {
        if (!item.indexRoom) continue;
        const Texture* texture = item.texture.get();
        // What stands in a group may be faded, so it does not count as solid.
        const bool solid = item.graphic->mSolid && item.group < 0;
        Batch* b = list.batches.empty() ? nullptr : &list.batches.back();
        // Finds the texture's place in the current batch; textureCount means it is not there yet.
        // Without a texture it is 0, and no slot is used up.
        auto slot = [&]() -> uint32_t {
            auto end = b->textures.begin() + b->textureCount;
            return texture ? static_cast<uint32_t>(std::find(b->textures.begin(), end, texture) - b->textures.begin())
                           : 0;
        };
        // A large batch stays with its one texture: reading from several has its price too.
        if (!b || (b->textureCount == 1 && slot() == 1 && b->indexCount > kLargeBatch) || b->mask != item.mask ||
            b->multiplies != item.multiplies || b->solid != solid || slot() == mSlots) {
            b = &list.batches.emplace_back();
            b->mask = item.mask;
            b->multiplies = item.multiplies;
            b->solid = solid;
            b->firstIndex = item.index;
            b->firstItem = static_cast<size_t>(&item - list.items.data());
        }
        // Asked again, because the batch may be a new one, where the first texture gets slot 0.
        const uint32_t s = slot();
        if (texture && s == b->textureCount) b->textures[b->textureCount++] = texture;
        // Set as soon as one item needs something other than a plain read of the single texture.
        b->hasLooks |= b->textureCount > 1 || !texture || item.grey;
        b->endItem = static_cast<size_t>(&item - list.items.data()) + 1;
        // Reaches to the end of the item's room, spare indices included, so that the ranges of
        // neighbours join without a gap.
        b->indexCount = item.index + item.indexRoom - b->firstIndex;
        // The slot is part of each vertex, so an item that went from slot 0 to 1 must be written
        // again, even if nothing else changed.
        if (std::exchange(item.slot, s) != s) Write(list, item);
    }
}

void DrawTree::Write(List& list, Item& item) {
    const Graphic& g = *item.graphic;
    const Mesh& mesh = g.mMesh;
    Vertex* out = list.vertices.data() + item.vertex;
    item.vertexCount = static_cast<uint32_t>(mesh.vertices.size());
    item.boxKnown = false;
    list.newVertices.Add(item.vertex, item.vertexCount);

    Color by = g.mTint;
    if (item.group >= 0) by.a *= list.groups[item.group].alpha;
    // The texture's slot and the flags share one number, the same for all vertices of the item.
    uint32_t look = item.slot;
    if (g.mGrey) look |= eGrey;
    if (g.mUndimmed) look |= eUndimmed;
    if (!item.texture) look |= ePlain;
    const Mat4& m = g.GetNode()->GetMatrix();
    const Vec3 x(m[0]), y(m[1]), z(m[2]);
    Vec3 origin(m[3]);
    if (g.mSharp) origin += ToWholePixel(*list.camera, origin, x, y);
    // Starting both at 0 holds: a packed 0 has alpha 0, so it mixes to 0 as well.
    uint32_t last = 0, color = 0, seen = 0;  // most meshes have one colour
    for (const cr::Vertex& v : mesh.vertices) {
        if (v.color != last) color = Mix(last = v.color, by, g.mBlend == eBlend::eAdd);
        // The axes are applied by hand, as a flat mesh can leave out z altogether.
        out->position = origin + x * v.position.x + y * v.position.y;
        if (v.position.z != 0) out->position += z * v.position.z;
        out->uv = v.uv;
        out->color = color;
        // Gathers whole colours and not just alpha, since an added colour has alpha 0 and can
        // still be seen.
        seen |= color;
        out->look = look;
        ++out;
    }
    if (!seen || g.IsHidden())  // drawn as a point, an invisible picture fills no pixels
        for (Vertex* v = list.vertices.data() + item.vertex; v != out; ++v) v->position = origin;
}

void DrawTree::WriteIndices(List& list, const Item& item) {
    const auto& indices = item.graphic->mMesh.indices;
    bool changed = false;
    for (uint32_t i = 0; i < item.indexRoom; ++i) {
        // Turns the mesh's own numbers into the list's: index 2 of an item whose vertices start at
        // 40 becomes 42. Spare places all name the first vertex, so a shrunken mesh leaves no old
        // triangles behind.
        const uint32_t index = item.vertex + (i < indices.size() ? indices[i] : 0);  // the rest are points
        uint32_t& out = list.indices[item.index + i];
        changed |= out != index;
        out = index;
    }
    // One difference reports the whole room, and a rebuilt mesh with the same indices reports
    // nothing.
    if (changed) list.newIndices.Add(item.index, item.indexRoom);
}

}  // namespace cr
