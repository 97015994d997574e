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
    /// Where it stood on the screen, with its edge. None: the ground of a page, beside its panel.
    std::optional<Rect> button;
    bool isActing = false;
    bool hasTurnedPage = false;
    double unfolded = 0;  ///< when what it has opened is there
} sLastClick;

constexpr double kUnfold = .3;

/// Pixels of the screen, about half a finger.
static float GetReach() {
    constexpr float kReach = 24;
    return kReach * Engine::Get().GetScreenSize().y / kDesignSize.y;
}

/// A finger wobbles.
static Rect WithEdge(Vec2 a, Vec2 b) {
    const Vec2 from = glm::min(a, b) - GetReach(), size = glm::abs(b - a) + 2 * GetReach();
    return {from.x, from.y, size.x, size.y};
}

static std::optional<Rect> FindButton(const Node* hit) {
    if (!hit->HasRect() || hit->GetSize().y >= kDesignSize.y) return {};
    const Rect rect = hit->GetRect();
    return WithEdge(WorldToScreen(hit, hit->ToWorld(Vec3(rect.Min(), 0))),
                    WorldToScreen(hit, hit->ToWorld(Vec3(rect.Max(), 0))));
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
    auto& last = sLastClick;
    last.at = input.GetPosition();
    if (!last.button || !last.button->Contains(last.at)) last.button = WithEdge(last.at, last.at);
    last.target = nullptr;
    last.time = now;
    last.hasTurnedPage = true;
}

void NoteClosing() {
    if (sLastClick.button) NotePage();
}

void NoteUnfolding() {
    if (sLastClick.isActing) sLastClick.unfolded = Engine::Get().GetTime() + kUnfold;
}

void EndClick() {
    sLastClick.isActing = false;
}

bool IsSameSpot(Vec2 a, Vec2 b) {
    return glm::distance(a, b) < GetReach();
}

bool IsSecondOfTwo(const PointerEvent& e) {
    Engine& engine = Engine::Get();
    const auto& last = sLastClick;
    // The frame that made the page may have been long, and the click has waited for its end.
    const double now = engine.GetTime() - engine.GetDeltaTime();
    // Who taps on at the ground of a page means what is seen through it.
    const bool hasTurnedPage = last.hasTurnedPage && last.button;
    const bool isOnButton = hasTurnedPage && last.button->Contains(e.position);
    constexpr double kLongest = 3;  // whoever still taps on after that means what is there now
    const bool tapsOn = hasTurnedPage && now - last.time < kLongest && engine.GetInput().TapsOnSince(last.time);
    const bool isSecond = (isOnButton || IsSameSpot(e.position, last.at)) && (tapsOn || now - last.time < kDoubleClick);
    const bool isUnfolding = now < last.unfolded;  // nobody has aimed at what lies there
    return last.screen && (isSecond || isUnfolding) && e.target != last.target;
}

bool IsStrayClick(const PointerEvent& e) {
    if (!e.target) return false;
    if (IsSecondOfTwo(e)) {
        if (!sLastClick.button) sLastClick.time = Engine::Get().GetTime();  // a third one, beside a page that is gone
        return true;
    }
    const Node* hit = e.target.Get();
    sLastClick = {Camera::Of(hit), e.target, e.position, Engine::Get().GetTime(), FindButton(hit), true, false, 0};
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
