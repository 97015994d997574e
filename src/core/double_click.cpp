#include "core/double_click.h"

#include <algorithm>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/tween.h"

namespace cr {

static struct {
    Ref<Node> world;  ///< stands as long as this engine: the next one begins its time anew
    Ref<Node> target;
    Vec2 at{0};
    double time = 0;
    bool isActing = false;
    bool hasTurnedPage = false;
    double unfolded = 0;  ///< when what it has opened is there
} sLastClick;

constexpr double kUnfold = .3;

/// Both are pixels of the screen, reach of the design.
static bool IsNear(Vec2 a, Vec2 b, float reach) {
    return glm::distance(a, b) < reach * Engine::Get().GetScreenSize().y / kDesignSize.y;
}

static Ref<Node> GetWorld() {
    const auto& roots = Engine::Get().GetRoots();
    return roots.empty() ? nullptr : roots.front();
}

void NotePage() {
    if (!sLastClick.isActing) return;
    sLastClick.time = Engine::Get().GetTime() + kUnfold;
    sLastClick.hasTurnedPage = true;
}

void NoteArrival() {
    const double now = Engine::Get().GetTime();
    const Input& input = Engine::Get().GetInput();
    if (sLastClick.isActing || !input.TapsOnSince(now)) return;
    const double unfolded = sLastClick.world ? sLastClick.unfolded : 0;
    sLastClick = {GetWorld(), {}, input.GetPosition(), now, false, true, unfolded};
}

void NoteUnfolding() {
    if (sLastClick.isActing) sLastClick.unfolded = Engine::Get().GetTime() + kUnfold;
}

void EndClick() {
    sLastClick.isActing = false;
}

bool IsSecondOfTwo(const PointerEvent& e) {
    Engine& engine = Engine::Get();
    const auto& last = sLastClick;
    // The frame that made the page may have been long, and the click has waited for its end.
    const double now = engine.GetTime() - engine.GetDeltaTime();
    constexpr float kSpot = 24, kWobble = 40;  // half a finger; one that taps on wobbles
    constexpr double kLongest = 3;             // whoever still taps on after that means what is there now
    const bool tapsOn = last.hasTurnedPage && now - last.time < kLongest && engine.GetInput().TapsOnSince(last.time);
    const bool isSecond =
        IsNear(e.position, last.at, last.hasTurnedPage ? kWobble : kSpot) && (tapsOn || now - last.time < kDoubleClick);
    const bool isUnfolding = now < last.unfolded;  // nobody has aimed at what lies there
    return last.world && (isSecond || isUnfolding) && e.target != last.target;
}

bool IsStrayClick(const PointerEvent& e) {
    if (!e.target) return false;
    if (IsSecondOfTwo(e)) return true;
    sLastClick = {GetWorld(), e.target, e.position, Engine::Get().GetTime(), true, false, 0};
    return false;
}

void ComeUp(Node* part, float seconds) {
    NoteArrival();
    const Ref<OpacityGroup> group = part->GetOrAdd<OpacityGroup>();
    KillTweens(part);
    group->SetTakesTouches(false);
    group->SetAlpha(1 - std::min(seconds, 1.f));
    FadeTo(group.Get(), 1, seconds).SetEase(eEase::eInQuad).SetOwner(part).OnComplete([group] {
        if (group) group->SetTakesTouches(true);
    });
}

}  // namespace cr
