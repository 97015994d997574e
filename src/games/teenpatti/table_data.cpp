#include "games/teenpatti/table_data.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "core/system_base.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "games/teenpatti/entries.h"
#include "games/teenpatti/view.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"

namespace cr {

// --- Players

const gin::common::PlayerInfo& TeenPattiPlayerData::Info() const {
    return mPlayer->info();
}

const std::string& TeenPattiPlayerData::RoleId() const {
    return mPlayer->info().roleid();
}

bool TeenPattiPlayerData::IsWatcher() const {
    return mPlayer->info().iswatcher();
}

void TeenPattiPlayerData::SetCards(const int32_t* cards, int count, int type) {
    constexpr int kCards = 3, kTypes = static_cast<int>(eCardsGroupType::Null);
    mCards.assign(cards, cards + std::min(count, kCards));
    if (!IsGinHand(mCards)) mCards.clear();
    mGrpEnum = static_cast<eCardsGroupType>(type >= 0 && type < kTypes ? type : kTypes);
}

TeenPattiPlayerData* TeenPattiPlayer::GetPlayerById(std::string_view roleId) const {
    const auto i = std::ranges::find_if(mPlayers, [&](auto& p) { return p->RoleId() == roleId; });
    return i == mPlayers.end() ? nullptr : i->get();
}

TeenPattiPlayerData* TeenPattiPlayer::GetPlayerByPos(int pos) const {
    // Of two at one place, the last to come sits there.
    const auto i = std::find_if(mPlayers.rbegin(), mPlayers.rend(), [&](auto& p) { return p->mPos == pos; });
    return pos < 0 || i == mPlayers.rend() ? nullptr : i->get();
}

TeenPattiPlayerData* TeenPattiPlayer::GetSelf() const {
    return GetPlayerById(RoleInfo::Instance()->mSelfId());
}

void TeenPattiPlayer::AddOrFreshPlayer(const gin::game::GamePlayer& player) {
    const auto* self = GetSelf();
    const std::string& role = player.info().roleid();
    if (role.empty() || (self && self->RoleId() != role && self->mPlayer->pos() == player.pos())) return;
    auto* known = GetPlayerById(role);
    if (!known) known = mPlayers.emplace_back(std::make_unique<TeenPattiPlayerData>()).get();
    known->mPlayer = std::make_shared<gin::game::GamePlayer>(player);
}

void TeenPattiPlayer::FreshAllPlayerPos() {
    const auto* self = GetSelf();
    if (!self) return;
    for (auto& p : mPlayers) {
        const int pos = p->mPlayer->pos();
        p->mPos = pos < 0 || pos >= kSeats ? -1 : (pos - self->mPlayer->pos() % kSeats + kSeats) % kSeats;
    }
}

void TeenPattiPlayer::RemovePlayer(std::string_view roleId) {
    std::erase_if(mPlayers, [&](auto& p) { return p->RoleId() == roleId; });
}

std::vector<TeenPattiPlayerData*> TeenPattiPlayer::GetTabelPosList() const {
    std::vector<TeenPattiPlayerData*> players;
    for (int pos = 0; pos < kSeats; ++pos)
        if (auto* p = GetPlayerByPos(pos); p && !p->IsWatcher()) players.push_back(p);
    return players;
}

std::vector<TeenPattiPlayerData*> TeenPattiPlayer::GetSurvivePlayers() const {
    auto players = GetTabelPosList();
    std::erase_if(players, [](auto* p) { return p->mIsPack; });
    return players;
}

TeenPattiPlayerData* TeenPattiPlayer::GetLastPosPlayer() const {
    const auto players = GetSurvivePlayers();
    return players.empty() ? nullptr : players.back();
}

bool TeenPattiPlayer::GetIsWatcher() const {
    const auto* self = GetSelf();
    return self && self->IsWatcher();
}

void TeenPattiUi::Forget(std::string_view roleId) {
    std::erase_if(mAddBetsInfos, [&](auto& bet) { return bet.mRoleId == roleId; });
    std::erase(mHandCardsStateData, roleId);
    mHandCardsAniData.erase(std::string(roleId));
}

// --- The table

TeenPattiData::TeenPattiData(bool isGemTable) : mIsGemTable(isGemTable) {}
TeenPattiData::~TeenPattiData() = default;

std::shared_ptr<TeenPattiData> TeenPattiData::Get() {
    return GlobalData::Instance()->GetData<TeenPattiData>(eTeenPartty);
}

bool TeenPattiData::IsMyTurn() const {
    return !TurnRoleId.empty() && RoleInfo::Instance()->isSelfId(TurnRoleId);
}

bool TeenPattiData::IsRebuild() const {
    return TableWeb::IsRebuild();
}

int64_t TeenPattiData::GetBoot() const {
    return mGameBeginData ? mGameBeginData->basic() : 0;
}

int64_t TeenPattiData::GetMoney(const gin::common::PlayerInfo& player) const {
    return mIsGemTable ? player.gem() : player.gold();
}

void TeenPattiData::SetPaid(int64_t paid, bool hasSeen, int64_t pot) {
    mBasicBets = hasSeen ? paid / 2 : paid;
    mTableBets = pot;
    mBetRate = 1;
}

// --- The own player's choice

bool TeenPattiData::IsSee() const {
    const auto* self = mPlayers.GetSelf();
    return self && self->mType == PlayerGameType::Know;
}

bool TeenPattiData::IsPack() const {
    const auto* self = mPlayers.GetSelf();
    return self && self->mIsPack;
}

int64_t TeenPattiData::GetStake() const {
    const auto* self = mPlayers.GetSelf();
    const bool isBlind = !self || self->mType == PlayerGameType::Dark;
    return mBasicBets * (isBlind ? 1 : 2) * mBetRate;
}

int64_t TeenPattiData::GetOwnMoney() const {
    const auto* self = mPlayers.GetSelf();
    return GetMoney(self ? self->Info() : GameLobby::Instance()->GetPlayer());
}

bool TeenPattiData::IsMaxChaal() const {
    return mGameBeginData && mBasicBets >= singleValue::GetInt("MAX_CHAAL") / 2 * GetBoot();
}

int64_t TeenPattiData::GetResidualPourNum() const {
    const int64_t unit = mBasicBets * (IsSee() ? 2 : 1);
    return unit < 1 || !mPlayers.GetSelf() ? -1 : GetOwnMoney() / unit;
}

bool TeenPattiData::CanShow() const {
    const auto* last = mPlayers.GetLastPosPlayer();
    const bool haveSeen = IsSee() && last && last->mType == PlayerGameType::Know;
    return CanBet() && (haveSeen || mPlayers.GetSurvivePlayers().size() == 2);
}

void TeenPattiData::SetBetRate(int op) {
    mBetRate = std::clamp(mBetRate + op, 1, kMaxRate);
}

}  // namespace cr
