/*
 * Darkens a page except for a round hole that closes in on a chosen node. InitData sets the target
 * and opens the hole as far as the farthest corner; OnUpdate then follows the target and draws
 * _curRadius towards _radius. Changes that matter call SetDirty, and Build makes the mesh from the
 * current centre and radius. MakeLessonsPage puts this on a page whose buttons choose a target or
 * reset the mask.
 */
#include "tutorial/spotlight.h"

#include <algorithm>
#include <cmath>

#include "core/button_warp.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"

namespace cr {
namespace {

struct PageNodes {
    Node* dark;
    std::array<Node*, 3> targets;
    Node* off;
};
const ViewNodes<PageNodes> kPage("prefab/gallery/lessons",
                                 {{"middle_tr/light_tr/dark_tr", &PageNodes::dark},
                                  {"middle_tr/light_tr/{}_btn", &PageNodes::targets, {"a", "b", "c"}},
                                  {"middle_tr/light_tr/off_btn", &PageNodes::off}});

}  // namespace

tutorialMaskController::tutorialMaskController() {
    mColor = Color::Black().WithAlpha(.7f);
    mTakesTouches = false;
}

void tutorialMaskController::InitData(Node* target) {
    mTarget = target;
    _shrinkSpeed = 0;
    // The centre has to be updated first, because GetFarthest measures from it. Without a target
    // the radius stays as it is.
    if (UpdateCenterPos()) _curRadius = GetFarthest();
    SetDirty();
}

void tutorialMaskController::Reset() {
    mTarget = nullptr;
    _curRadius = _orgRadius;
    _center = {0, 0};
    SetDirty();
}

bool tutorialMaskController::UpdateCenterPos() {
    if (!mTarget) return false;
    const Rect r = mTarget->GetRect();
    auto at = [this](float x, float y) {
        Vec2 local{0};
        ScreenToLocal(GetNode(), WorldToScreen(mTarget.Get(), mTarget->ToWorld({x, y, 0})), local);
        return local;
    };
    const Vec2 from = at(r.x, r.y), to = at(r.x + r.w, r.y + r.h);
    // Half the diagonal, so the circle passes through the corners: a target of 60 by 80 gets a
    // radius of 50.
    _radius = glm::distance(from, to) / 2;
    if (const Vec2 center = (from + to) / 2.f; center != std::exchange(_center, center)) SetDirty();
    return true;
}

float tutorialMaskController::GetFarthest() const {
    const Rect r = GetNode()->GetRect();
    // Takes the longer way on each axis. In a rect from -640 to 640 and -360 to 360 with the
    // centre at (100, 0), that is 740 and 360, so about 823.
    const Vec2 way = glm::max(glm::abs(_center - Vec2(r.x, r.y)), glm::abs(_center - Vec2(r.x + r.w, r.y + r.h)));
    return glm::length(way);
}

/// Ever slower as it closes in, and never past its end.
void tutorialMaskController::OnUpdate() {
    constexpr float _shrinkTime = .2f, kNear = .1f;
    if (!UpdateCenterPos()) return;
    // The exact step of a critically damped spring, so the pace does not hang on the frame rate.
    // With 100 left to go, no speed and a frame of .02, pull is 10, kept about .819 and step 20;
    // the rest becomes 120 * .819, about 98.2.
    const float seconds = Engine::Get().GetDeltaTime(), pull = 2 / _shrinkTime, kept = std::exp(-pull * seconds);
    const float way = _curRadius - _radius, step = (_shrinkSpeed + pull * way) * seconds;
    _shrinkSpeed = (_shrinkSpeed - pull * step) * kept;
    const float next = _radius + (way + step) * kept;
    // Changes slower than .1 units a second are dropped, so a hole at rest does not have its mesh
    // rebuilt each frame.
    if (std::abs(next - _curRadius) < kNear * seconds) return;
    _curRadius = next;
    SetDirty();
}

/// A soft edge, then darkness as far as the farthest corner.
void tutorialMaskController::Build(Mesh& mesh) {
    constexpr int kSides = 72;
    constexpr float kEdge = 5;
    // The added tenth makes up for the polygon's flat sides, which run slightly inside the circle.
    const float beyond = (GetFarthest() + _curRadius + kEdge) * 1.1f;
    const struct {
        float radius;
        Color color;
    } rings[] = {{_curRadius, mColor.WithAlpha(0)}, {_curRadius + kEdge, mColor}, {beyond, mColor}};
    // The 73rd spoke repeats the first, so that the last side can use the next spoke like the
    // others.
    for (int i = 0; i <= kSides; ++i) {
        const float angle = 2 * glm::pi<float>() * static_cast<float>(i) / kSides;
        const Vec2 way{std::cos(angle), std::sin(angle)};
        for (auto& ring : rings)
            mesh.vertices.push_back({Vec3(_center + way * ring.radius, 0), {0, 0}, ring.color.Pack()});
        if (i == kSides) break;
        // Corners 0 and 1 lie on this spoke, 3 and 4 on the next, as each has three vertices.
        // Nothing is drawn within the first ring, which leaves the hole. The indices count from 0,
        // so the mesh must come in empty.
        for (int ring : {0, 1})
            for (int corner : {0, 1, 4, 0, 4, 3}) mesh.indices.push_back(static_cast<uint16_t>(3 * i + ring + corner));
    }
}

void MakeLessonsPage(Node* page) {
    Node* n = Engine::Get().GetAssets().Make("prefab/gallery/lessons", page);
    if (!n) return;
    const PageNodes nodes = kPage.Find(n);
    const Ref light = nodes.dark->Add<tutorialMaskController>();
    // Both nodes are held as Refs: a click does nothing once the mask is gone.
    for (Node* button : nodes.targets)
        ButtonWarp::Get(button, kClick)->SetClickFunc([light, target = Ref(button)] {
            if (light) light->InitData(target.Get());
        });
    ButtonWarp::Get(nodes.off, kClick)->SetClickFunc([light] {
        if (light) light->Reset();
    });
}

}  // namespace cr
