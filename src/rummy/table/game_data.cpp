/*
 * Implements the seat's wrapper around its protobuf message and the lookup of the running game's
 * data.
 */
#include "rummy/table/game_data.h"

#include "contracts/game_table.pb.h"

namespace cr {

WarpPlayer::WarpPlayer() = default;
WarpPlayer::WarpPlayer(const gin::game::GamePlayer& player)
    : mGamePlayer(std::make_unique<gin::game::GamePlayer>(player)) {}
// Defined here because the header just declares GamePlayer, and deleting it through unique_ptr
// needs the full type.
WarpPlayer::~WarpPlayer() = default;

void WarpPlayer::mActionState(ePlayerActionState state) {
    // Indexed by the state's value, so the names have to keep the order of ePlayerActionState.
    static constexpr std::array kNames{"eNormal", "eDroped", "eWillDrop", "eLeaveTable", "eDeclaring", "eDeclared"};
    mstate_ = state;
    if (mGamePlayer) LogInfo("{}:{}", GetRoleId(), kNames[static_cast<size_t>(state)]);
}

std::string WarpPlayer::GetRoleId() const {
    return mGamePlayer ? mGamePlayer->info().roleid() : std::string();
}

int WarpPlayer::GetPos() const {
    return mGamePlayer ? mGamePlayer->pos() : 0;
}

IGameData* IGameData::Get() {
    auto record = GlobalData::Instance()->GetData<GameDataRecord>(eGameData);
    return record ? record->mGame : nullptr;
}

GinVodiData IGameData::MakeCard(CardValue value) {
    const IGameData* game = Get();
    // Without a running game the wild rank is -1, the same as for a round that doesn't tell one.
    return GinVodiData(value, game ? game->GetWildRank() : -1);
}

}  // namespace cr
