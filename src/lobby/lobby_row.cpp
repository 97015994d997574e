#include "lobby/lobby_row.h"

#include <algorithm>

#include "core/small_widgets.h"
#include "engine/engine.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"

namespace cr {

static constexpr float kGap = 8, kMargin = 16;

/// Who comes back from a table finds its game where it was.
void LobbyRow::OnCreate() {
    if (auto* scroll = GetNode()->GetInParents<ScrollView>())
        scroll->onScroll.Add([this](Vec2 place) {
            // A new language turns the row round before OnUpdate hears of it.
            if (!mIsPlaced || mFromRight != Mirrored::IsRightToLeft()) return;
            GameLobby::Instance()->mGamesPlace = mFromRight ? 1 - place.x : place.x;
        });
}

/// Where the screen is higher, the tiles are larger. Above them runs the strip of news.
float LobbyRow::GetScale() const {
    constexpr float kFree = 136;
    const Node* first = GetNode()->GetChild(0);
    return first ? std::max(1.f, (GetNode()->GetSize().y - kFree) / first->GetSize().y) : 1;
}

float LobbyRow::GetStep() const {
    const Node* first = GetNode()->GetChild(0);
    return first ? first->GetSize().x * GetScale() + kGap : 0;
}

float LobbyRow::GetPreferredSize(int axis) const {
    if (axis) return 0;
    return std::max(static_cast<float>(GetNode()->GetChildCount()) * GetStep() + 2 * kMargin,
                    GetNode()->GetParent()->GetSize().x);
}

void LobbyRow::Arrange(int axis) {
    if (axis == 0) return;  // both at once, when both are known
    const Vec2 middle = GetNode()->GetRect().Center();
    const int count = GetNode()->GetChildCount();
    for (int i = 0; i < count; ++i) {
        const float at = (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * GetStep();
        GetNode()->GetChild(i)->SetLocalScale(GetScale());
        GetNode()->GetChild(i)->SetLocalPosition({middle.x + (mFromRight ? -at : at), middle.y, 0});
    }
}

void LobbyRow::Changed() {
    Engine::Get().GetLayout().Invalidate(GetNode());
}

/// The pictures in sight come alive one after the other: the eye follows, and a weak machine has less to draw.
void LobbyRow::MoveNext() {
    if (mMoving && mMoving->IsPlaying()) return;
    const Node* window = GetNode()->GetParent();
    for (int i = 0, count = GetNode()->GetChildCount(); i < count; ++i) {
        Node* tile = GetNode()->GetChild(mTurn = (mTurn + 1) % count);
        const Vec3 at = window->ToLocal(tile->GetPosition());
        mMoving = tile->GetInChildren<Effect>();
        if (mMoving && window->GetRect().Contains(Vec2(at)) && mMoving->Play("idle")) return;
    }
}

void LobbyRow::OnUpdate() {
    MoveNext();
    const bool fromRight = Mirrored::IsRightToLeft();
    if (std::exchange(mFromRight, fromRight) == fromRight && mIsPlaced) return;
    Changed();
    const float place = GameLobby::Instance()->mGamesPlace;
    if (auto* scroll = GetNode()->GetInParents<ScrollView>()) scroll->SetPlace({fromRight ? 1 - place : place, 1});
    mIsPlaced = true;
}

}  // namespace cr
