#include "core/double_click.h"

#include <algorithm>
#include <optional>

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
    std::optional<Rect> button;  ///< which has turned a page: where it stood on the screen
    double unfolded = 0;         ///< when what it has opened is there
} sLastClick;

constexpr double kUnfold = .3;

/// Nothing for the ground of a page.
static std::optional<Rect> FindButton() {
    const Node* hit = sLastClick.target.Get();
    if (!hit || !hit->HasRect() || hit->GetSize().y >= kDesignSize.y) return {};
    const Rect rect = hit->GetRect();
    const Vec2 a = WorldToScreen(hit, hit->ToWorld(Vec3(rect.Min(), 0)));
    const Vec2 b = WorldToScreen(hit, hit->ToWorld(Vec3(rect.Max(), 0)));
    const Vec2 from = glm::min(a, b), size = glm::abs(b - a);
    return Rect{from.x, from.y, size.x, size.y};
}

void NotePage() {
    if (!sLastClick.isActing) return;
    sLastClick.time = Engine::Get().GetTime() + kUnfold;
    sLastClick.button = FindButton();
}

void NoteClosing() {
    if (FindButton()) NotePage();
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
    const bool isThere = sLastClick.button && sLastClick.button->Contains(e.position);
    const bool isSecond = (isThere || IsSameSpot(e.position, sLastClick.at)) && now - sLastClick.time < kDoubleClick;
    const bool isUnfolding = now < sLastClick.unfolded;  // nobody has aimed at what lies there
    return sLastClick.screen && (isSecond || isUnfolding) && e.target != sLastClick.target;
}

bool IsStrayClick(const PointerEvent& e) {
    if (!e.target) return false;
    const double now = Engine::Get().GetTime();
    if (IsSecondOfTwo(e)) {
        if (sLastClick.button) sLastClick.time = std::max(sLastClick.time, now);
        return true;
    }
    sLastClick = {Camera::Of(e.target.Get()), e.target, e.position, now, true, {}, 0};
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
