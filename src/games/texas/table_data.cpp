/*
 * Keeps the record of one hold'em hand: who sits where, who left, what players have paid and what
 * lies in the pot. Bets run through Bet until CollectBets sweeps them into the pot and opens the
 * next round. Leavers move to a second list, and the lookups for bets and results search both.
 * Systems react to the moments given to Fire, on the record that Get returns.
 */
#include "games/texas/table_data.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "table/table_web.h"

namespace cr {

// Starts afresh: whoever does not watch counts as playing, whatever fold or all-in stood before.
// TakeNow keeps a fold.
void TexasPlayerData::Take(const gin::game::GamePlayer& player) {
    SeatedPlayer::Take(player);
    mPlayerGameState = IsWatcher() ? eGameObserver : eGamePlay;
    mCoins = Info().gold();
    mIsRobot = Info().trusteeship();
}

/// Chips first: what a player can still do hangs on them.
void TexasPlayerData::TakeNow(const gin::game::GamePlayer& player) {
    SeatedPlayer::Take(player);
    // Everyone else keeps the sum that Bet has counted down.
    if (mIsLate || IsWatcher()) mCoins = Info().gold();
    mIsRobot = Info().trusteeship();
    // A folded player is not in, so the fold survives.
    if (IsIn()) mPlayerGameState = mCoins ? eGamePlay : eGameAllIn;
    if (!IsWatcher()) return;
    mPlayerGameState = eGameObserver;
    mTurnCards.clear();
}

// --- Players

void TexasData::RstData() {
    mPlayers.clear();
    mLeft.clear();
}

std::vector<gin::game::GamePlayer> TexasData::GetHere() const {
    std::vector<gin::game::GamePlayer> here;
    for (auto& p : mPlayers) here.push_back(*p.mPlayer);
    return here;
}

void TexasData::SitLate(const gin::game::GamePlayer& player) {
    constexpr int64_t kEnough = int64_t{1} << 40;
    if (Find(player.info().roleid())) return;
    Sit(std::array{player});
    auto* late = Find(player.info().roleid());
    if (!late || !IsRebuild()) return;
    late->mIsLate = true;  // the bets are paid already: what is left is set at the end
    // Bet cuts a bet to the stack and reads an empty stack as all-in, so 2^40 chips let the retold
    // bets pass whole until TakeNow puts the real sum.
    late->mCoins = kEnough;
}

void TexasData::RemovePlayer(std::string_view role) {
    // Copied before the seat is cleared, so the chips of this round still reach CollectBets.
    if (const auto* gone = Seats::Find(role)) mLeft.push_back(*gone);
    Seats::RemovePlayer(role);
}

TexasPlayerData* TexasData::Find(std::string_view role) {
    if (auto* player = Seats::Find(role)) return player;
    const auto gone = std::ranges::find_if(mLeft, [&](auto& p) { return p.RoleId() == role; });
    return gone == mLeft.end() ? nullptr : &*gone;
}

int TexasData::GetSeat(std::string_view role) const {
    const auto* player = Seats::Find(role);
    // Two records may name one seat while a leaver is yet to be told; only the one that FindAt
    // gives counts.
    return player && FindAt(player->mPos) == player ? player->mPos : -1;
}

TexasPlayerData* TexasData::GetBetAt(int seat) {
    auto* player = FindAt(seat);
    if (player && player->mTurnState != eTexasBet::eNone) return player;
    for (auto& gone : mLeft)
        if (gone.mPos == seat && gone.mTurnBet) return &gone;
    return player;
}

/// Somebody who watches may by now sit where a player of this hand did.
TexasPlayerData* TexasData::GetNextValid(std::string_view role) {
    const auto* from = Find(role);
    // From seat 3 the steps visit 4, 0, 1, 2 and at last 3 itself; an unknown role starts at seat
    // 0.
    for (int step = 1; step <= kSeats; ++step)
        for (auto& p : mPlayers)
            if (p.mPlayerGameState == TexasPlayerData::eGamePlay &&
                p.mPos == ((from ? from->mPos : kSeats - 1) + step) % kSeats)
                return &p;
    return nullptr;
}

// The pointers go stale once somebody sits down or leaves.
std::vector<TexasPlayerData*> TexasData::GetAll() {
    std::vector<TexasPlayerData*> all;
    for (auto* list : {&mPlayers, &mLeft})
        for (auto& p : *list) all.push_back(&p);
    return all;
}

// --- The table

/// Somebody may be told to have come before it is told who has left.
TexasData::TexasData() : Seats(kSeats, 2 * kSeats), mSelfId(SeatedPlayer::OwnRole()) {}
TexasData::~TexasData() = default;

std::shared_ptr<TexasData> TexasData::Get() {
    return GlobalData::Instance()->GetData<TexasData>(eTexas);
}

/// The record outlives what its end brings about.
void TexasData::Fire(eTexasMoment moment) {
    if (const auto table = Get()) table->mCalls.DoAc(moment);
}

bool TexasData::IsWatcher() const {
    const auto* self = GetSelf();
    return self && self->mPlayerGameState == TexasPlayerData::eGameObserver;
}

bool TexasData::IsSelfPlaying() const {
    const auto* self = GetSelf();
    return self && self->mPlayerGameState == TexasPlayerData::eGamePlay;
}

bool TexasData::IsTurnOpen() {
    const auto* player = Find(mTurnId);
    return player && !mHasActed && player->mPlayerGameState == TexasPlayerData::eGamePlay;
}

int64_t TexasData::GetRest() const {
    const auto* self = GetSelf();
    return self ? std::max<int64_t>(0, int64_t{self->Info().headinfo().gold()} - self->Info().gold()) : 0;
}

bool TexasData::HasRival() {
    const auto* rival = GetNextValid(mSelfId);
    return rival && rival != GetSelf();
}

bool TexasData::IsRebuild() {
    return TableWeb::IsRebuild();
}

void TexasData::Bet(TexasPlayerData& player, int64_t chips, eTexasBet blind) {
    using enum eTexasBet;
    chips = std::clamp<int64_t>(chips, 0, player.mCoins);
    player.mTurnBet += chips;
    player.mPaid += chips;
    player.mCoins -= chips;
    const int64_t last = mTurnMaxBet;
    if (player.mCoins == 0 && player.mTurnBet > 0) {
        // Comes before the blind: a blind that takes the last chip shows as all-in.
        player.mTurnState = eAllIn;
        player.mPlayerGameState = TexasPlayerData::eGameAllIn;
    } else if (blind != eNone) {
        player.mTurnState = blind;
    } else if (player.mTurnBet == 0 || (chips == 0 && player.mTurnBet == last)) {
        // The second half of the test is for a player whose blind nobody has raised.
        player.mTurnState = eCheck;
    } else if (player.mTurnBet >= last) {
        player.mTurnState = player.mTurnBet == last ? eCall : eAdd;
    }
    // With the highest bet at 100, going to 300 makes the least raise 200; a later all-in at 350
    // adds only 50 and leaves it there. Blinds are left out, so that mOneBet, set by BeginBets,
    // stands.
    if (blind == eNone) mTurnMinAddBet = std::max(mTurnMinAddBet, player.mTurnBet - last);
    mTurnMaxBet = std::max(last, player.mTurnBet);
}

void TexasData::BeginBets() {
    mTurnMaxBet = 0;
    mTurnMinAddBet = mOneBet;
}

int64_t TexasData::CollectBets() {
    int64_t sum = 0;
    for (auto* p : GetAll()) {
        sum += std::exchange(p->mTurnBet, 0);
        p->mTurnState = eTexasBet::eNone;
    }
    mTotalBet += sum;
    BeginBets();
    return sum;
}

}  // namespace cr
