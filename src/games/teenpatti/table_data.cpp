/*
 * The record of one round and the answers worked out from it. Hardly anything is stored twice:
 * stake, money, turn and the right to show are computed on each call from the seats, TurnRoleId,
 * mBasicBets and mBetRate, so they follow a change at once. The lists build on each other, from
 * the seated players to those still in and then to the last of these. Most questions about the own
 * player allow for there being none.
 */
#include "games/teenpatti/table_data.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/xlua_mgr.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "table/table_web.h"

namespace cr {

// --- Players

void TeenPattiPlayerData::SetCards(std::vector<CardValue> cards, int type) {
    constexpr int kTypes = static_cast<int>(eCardsGroupType::Null);
    mCards = std::move(cards);
    if (!IsGinHand(mCards)) mCards.clear();
    // Types 0 to 5 are taken as they are; -1 or 6 becomes Null. The type is kept even when the
    // cards were refused and cleared.
    mGrpEnum = static_cast<eCardsGroupType>(type >= 0 && type < kTypes ? type : kTypes);
}

void TeenPattiUi::Forget(std::string_view roleId) {
    std::erase_if(mAddBetsInfos, [&](auto& bet) { return bet.mRoleId == roleId; });
    std::erase(mHandCardsStateData, roleId);
    // The map compares plain strings, so the view has to be made into one to be found.
    mHandCardsAniData.erase(std::string(roleId));
}

// --- The table

/// Somebody may be told to have come before it is told who has left.
TeenPattiData::TeenPattiData(bool isGemTable) : Seats(kSeats, 2 * kSeats), mIsGemTable(isGemTable) {}
TeenPattiData::~TeenPattiData() = default;

std::shared_ptr<TeenPattiData> TeenPattiData::Get() {
    return GlobalData::Instance()->GetData<TeenPattiData>(eTeenPartty);
}

void TeenPattiData::RstData() {
    // Waiting events are thrown away with the rest and don't run.
    mUiData = {};
    mPlayers.clear();
    TurnRoleId.clear();
    const auto seat = GinEntryUtil::mMatchInfo();
    mBasicBets = seat ? seat->game_detail().point2glod() : 0;  // until a round tells its own
}

std::vector<const TeenPattiPlayerData*> TeenPattiData::GetTabelPosList() const {
    std::vector<const TeenPattiPlayerData*> players;
    // Seats are visited in rising order, and GetLastPosPlayer relies on that when it takes the
    // back of the list.
    for (int pos = 0; pos < kSeats; ++pos)
        if (auto* p = FindAt(pos); p && !p->IsWatcher()) players.push_back(p);
    return players;
}

std::vector<const TeenPattiPlayerData*> TeenPattiData::GetSurvivePlayers() const {
    auto players = GetTabelPosList();
    std::erase_if(players, [](auto* p) { return p->mIsPack; });
    return players;
}

const TeenPattiPlayerData* TeenPattiData::GetLastPosPlayer() const {
    const auto players = GetSurvivePlayers();
    return players.empty() ? nullptr : players.back();
}

bool TeenPattiData::IsWatcher() const {
    const auto* self = GetSelf();
    return self && self->IsWatcher();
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
    // Brings the payment back to what a blind player would pay: 200 from one who has seen gives
    // 100, and so does 100 from a blind one. The rate returns to 1 for the next bet.
    mBasicBets = hasSeen ? paid / 2 : paid;
    mTableBets = pot;
    mBetRate = 1;
}

// --- The own player's choice

bool TeenPattiData::IsSee() const {
    const auto* self = GetSelf();
    return self && self->mType == PlayerGameType::Know;
}

bool TeenPattiData::IsPack() const {
    const auto* self = GetSelf();
    return self && self->mIsPack;
}

int64_t TeenPattiData::GetStake() const {
    const auto* self = GetSelf();
    // Without an own player the blind stake is given. With a unit of 100 and rate 2, blind pays
    // 200 and seen pays 400.
    const bool isBlind = !self || self->mType == PlayerGameType::Dark;
    return mBasicBets * (isBlind ? 1 : 2) * mBetRate;
}

int64_t TeenPattiData::GetOwnMoney() const {
    const auto* self = GetSelf();
    // Who has no seat here is judged by the money known in the lobby.
    return GetMoney(self ? self->Info() : GameLobby::Instance()->GetPlayer());
}

bool TeenPattiData::IsMaxChaal() const {
    // The limit is halved because mBasicBets is the blind unit. The division comes first and drops
    // a remainder: a setting of 9 with a boot of 10 gives 40, not 45.
    return mGameBeginData && mBasicBets >= singleValue::GetInt("MAX_CHAAL") / 2 * GetBoot();
}

int64_t TeenPattiData::GetResidualPourNum() const {
    const int64_t unit = mBasicBets * (IsSee() ? 2 : 1);
    // A unit below 1 is caught before the division. The rate is left out: 1000 with a unit of 100
    // covers 10 blind stakes, or 5 once seen.
    return unit < 1 || !GetSelf() ? -1 : GetOwnMoney() / unit;
}

bool TeenPattiData::CanShow() const {
    const auto* last = GetLastPosPlayer();
    // The last survivor may be missing, so it is checked before its type is read. With exactly two
    // left this condition no longer matters, but CanBet still does.
    const bool haveSeen = IsSee() && last && last->mType == PlayerGameType::Know;
    return CanBet() && (haveSeen || GetSurvivePlayers().size() == 2);
}

void TeenPattiData::SetBetRate(int op) {
    // From 2, another step up stays at 2; from 1, a step down stays at 1.
    mBetRate = std::clamp(mBetRate + op, 1, kMaxRate);
}

}  // namespace cr
