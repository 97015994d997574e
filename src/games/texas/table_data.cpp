#include "games/texas/table_data.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_texas.pb.h"
#include "core/audio_mgr.h"
#include "core/system_base.h"
#include "games/texas/entries.h"
#include "games/texas/view.h"
#include "lobby/role_info.h"

namespace cr {

// --- Players

TexasPlayerData::TexasPlayerData(const gin::game::GamePlayer& player)
    : mServerData(std::make_shared<gin::game::GamePlayer>(player)),
      mId(player.info().roleid()),
      mPos(player.pos()),
      mPlayerGameState(player.info().iswatcher() ? eGameObserver : eGamePlay),
      mCoins(player.info().gold()),
      mIsRobot(player.info().trusteeship()) {}

std::string TexasPlayerData::GetName() const {
    return mServerData->info().headinfo().name();
}

void TexasPlayer::SetPlayer(const gin::game::GamePlayer& player) {
    if (player.info().roleid().empty() || player.pos() < 0 || player.pos() >= kSeats)
        return LogError("a player can't sit at {}", player.pos());
    auto made = std::make_unique<TexasPlayerData>(player);
    if (made->mId == mSelf) mSelfPos = made->mPos;
    const auto known = std::ranges::find(mPlayers, made->mId, &TexasPlayerData::mId);
    if (known == mPlayers.end())
        mPlayers.push_back(std::move(made));
    else
        *known = std::move(made);
}

void TexasPlayer::RemovePlayer(std::string_view id) {
    const auto gone = std::ranges::find(mPlayers, id, &TexasPlayerData::mId);
    if (gone == mPlayers.end()) return;
    mLeft.push_back(std::move(*gone));
    mPlayers.erase(gone);
}

TexasPlayerData* TexasPlayer::GetPlayerDataById(std::string_view id) const {
    for (auto* list : {&mPlayers, &mLeft})
        if (const auto i = std::ranges::find(*list, id, &TexasPlayerData::mId); i != list->end()) return i->get();
    return nullptr;
}

int TexasPlayer::ToSeat(const TexasPlayerData& player) const {
    return (player.mPos - mSelfPos + kSeats) % kSeats;
}

/// Of two at one place, the own player sits there, else the last to come.
TexasPlayerData* TexasPlayer::GetByPos(int seat) const {
    TexasPlayerData* found = nullptr;
    for (auto& p : mPlayers)
        if (ToSeat(*p) == seat && !(found && found->mId == mSelf)) found = p.get();
    return found;
}

int TexasPlayer::GetUiPosById(std::string_view id) const {
    for (int seat = 0; seat < kSeats; ++seat)
        if (const auto* p = GetByPos(seat); p && p->mId == id) return seat;
    return -1;
}

TexasPlayerData* TexasPlayer::GetBetAt(int seat) const {
    auto* player = GetByPos(seat);
    if (player && player->mTurnState != eTexasBet::eNone) return player;
    for (auto& gone : mLeft)
        if (ToSeat(*gone) == seat && gone->mTurnBet) return gone.get();
    return player;
}

/// By the server's seats: somebody who watches may by now sit where a player of this hand did.
TexasPlayerData* TexasPlayer::GetNextValid(std::string_view id) const {
    const auto* from = GetPlayerDataById(id);
    for (int step = 1; step <= kSeats; ++step)
        for (auto& p : mPlayers)
            if (p->mPlayerGameState == TexasPlayerData::eGamePlay &&
                p->mPos == ((from ? from->mPos : kSeats - 1) + step) % kSeats)
                return p.get();
    return nullptr;
}

std::vector<TexasPlayerData*> TexasPlayer::GetAll() const {
    std::vector<TexasPlayerData*> all;
    for (auto* list : {&mPlayers, &mLeft})
        for (auto& p : *list) all.push_back(p.get());
    return all;
}

// --- The table

TexasData::TexasData() : mSelfId(RoleInfo::Instance()->mSelfId()), mPlayer(mSelfId) {}
TexasData::~TexasData() = default;

std::shared_ptr<TexasData> TexasData::Get() {
    return GlobalData::Instance()->GetData<TexasData>(eTexas);
}

/// The record outlives what its end brings about.
void TexasData::Fire(eTexasMoment moment) {
    if (const auto table = Get()) table->mCalls.DoAc(moment);
}

bool TexasData::IsSelfPlaying() const {
    const auto* self = GetSelf();
    return self && self->mPlayerGameState == TexasPlayerData::eGamePlay;
}

bool TexasData::IsTurnOpen() const {
    const auto* player = mPlayer.GetPlayerDataById(mTurnId);
    return player && !mHasActed && player->mPlayerGameState == TexasPlayerData::eGamePlay;
}

bool TexasData::HasRival() const {
    const auto* rival = mPlayer.GetNextValid(mSelfId);
    return rival && rival->mId != mSelfId;
}

bool TexasData::IsRebuild() {
    return TableWeb::IsRebuild();
}

void TexasData::Bet(TexasPlayerData& player, int64_t chips, eTexasBet blind) {
    using enum eTexasBet;
    chips = std::clamp<int64_t>(chips, 0, player.mCoins);
    player.mTurnBet += chips;
    player.mCoins -= chips;
    const int64_t last = mTurnMaxBet;
    if (player.mCoins == 0 && player.mTurnBet > 0) {
        player.mTurnState = eAllIn;
        player.mPlayerGameState = TexasPlayerData::eGameAllIn;
    } else if (blind != eNone) {
        player.mTurnState = blind;
    } else if (player.mTurnBet == 0 || (chips == 0 && player.mTurnBet == last)) {
        player.mTurnState = eCheck;
    } else if (player.mTurnBet >= last) {
        player.mTurnState = player.mTurnBet == last ? eCall : eAdd;
    }
    if (blind == eNone) mTurnMinAddBet = std::max(mTurnMinAddBet, player.mTurnBet - last);
    mTurnMaxBet = std::max(last, player.mTurnBet);
}

void TexasData::BeginBets() {
    mTurnMaxBet = 0;
    mTurnMinAddBet = mOneBet;
}

int64_t TexasData::CollectBets() {
    int64_t sum = 0;
    for (auto* p : mPlayer.GetAll()) {
        sum += std::exchange(p->mTurnBet, 0);
        p->mTurnState = eTexasBet::eNone;
    }
    mTotalBet += sum;
    BeginBets();
    return sum;
}

}  // namespace cr
