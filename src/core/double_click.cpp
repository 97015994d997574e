#include "core/double_click.h"

#include <algorithm>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/tween.h"

namespace cr {

static struct {
    Ref<Camera> screen;
    Ref<Node> target;
    Vec2 at{0};
    double time = 0;
    bool isActing = false;
    bool hasTurnedPage = false;
    double unfolded = 0;  ///< when what it has opened is there
} sLastClick;

constexpr double kUnfold = .3;

void NotePage() {
    if (!sLastClick.isActing) return;
    sLastClick.time = Engine::Get().GetTime() + kUnfold;
    sLastClick.hasTurnedPage = true;
}

void NoteClosing() {
    const Node* hit = sLastClick.target.Get();
    const bool isGround = !hit || !hit->HasRect() || hit->GetAnchorMin() != hit->GetAnchorMax();
    if (!isGround) NotePage();
}

void NoteUnfolding() {
    if (sLastClick.isActing) sLastClick.unfolded = Engine::Get().GetTime() + kUnfold;
}

void EndClick() {
    sLastClick.isActing = false;
}

bool IsSameSpot(Vec2 a, Vec2 b) {
    constexpr float kNear = 24;  // design pixels
    return glm::distance(a, b) < kNear * Engine::Get().GetScreenSize().y / kDesignSize.y;
}

bool IsSecondOfTwo(const PointerEvent& e) {
    const Engine& engine = Engine::Get();
    // The frame that made the page may have been long, and the click has waited for its end.
    const double now = engine.GetTime() - engine.GetDeltaTime();
    const bool isSecond = IsSameSpot(e.position, sLastClick.at) && now - sLastClick.time < kDoubleClick;
    const bool isUnfolding = now < sLastClick.unfolded;  // nobody has aimed at what lies there
    return sLastClick.screen && (isSecond || isUnfolding) && e.target != sLastClick.target;
}

bool IsStrayClick(const PointerEvent& e) {
    if (!e.target) return false;
    const double now = Engine::Get().GetTime();
    if (IsSecondOfTwo(e)) {
        if (sLastClick.hasTurnedPage) sLastClick.time = std::max(sLastClick.time, now);
        return true;
    }
    sLastClick = {Camera::Of(e.target.Get()), e.target, e.position, now, true, false, 0};
    return false;
}

void ComeUp(Node* part, float seconds) {
    const Ref<OpacityGroup> group = part->GetOrAdd<OpacityGroup>();
    KillTweens(part);
    group->SetTakesTouches(false);
    group->SetAlpha(1 - std::min(seconds, 1.f));
    FadeTo(group.Get(), 1, seconds).SetEase(eEase::eInQuad).SetOwner(part).OnComplete([group] {
        if (group) group->SetTakesTouches(true);
    });
}

}  // namespace cr
