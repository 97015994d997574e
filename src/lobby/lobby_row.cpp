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

Vec2 LobbyRow::GetTile() const {
    const Node* first = GetNode()->GetChild(0);
    return first ? first->GetSize() + Vec2(kGap, 0) : Vec2(1);
}

int LobbyRow::GetRows() const {
    return std::clamp(static_cast<int>(GetNode()->GetSize().y / GetTile().y), 1, 2);
}

int LobbyRow::GetColumns() const {
    return (GetNode()->GetChildCount() + GetRows() - 1) / GetRows();
}

float LobbyRow::GetPreferredSize(int axis) const {
    if (axis) return 0;
    return std::max(static_cast<float>(GetColumns()) * GetTile().x + 2 * kMargin, GetNode()->GetParent()->GetSize().x);
}

void LobbyRow::Arrange(int axis) {
    if (axis == 0) return;  // both at once, when both are known
    const int rows = GetRows(), columns = GetColumns(), count = GetNode()->GetChildCount();
    const Vec2 tile = GetTile();
    const Rect room = GetNode()->GetRect();
    Vec2 middle = room.Center();
    if (rows > 1) middle.y = room.y + tile.y;  // what is left over is for the strip of news above
    for (int i = 0; i < count; ++i) {
        const int row = i / columns, inRow = std::min(columns, count - row * columns);
        Vec2 at(static_cast<float>(i % columns) - static_cast<float>(inRow - 1) / 2,
                static_cast<float>(rows - 1) / 2 - static_cast<float>(row));
        if (mFromRight) at.x = -at.x;
        GetNode()->GetChild(i)->SetLocalPosition(Vec3(middle + at * tile, 0));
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
