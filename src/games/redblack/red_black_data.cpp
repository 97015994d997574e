/*
 * Turns the server's messages about one round into the gold, bets and throwable chips that the
 * seats show. A show fills seats and chip values, each bet report replaces all counts, and the
 * settlement adds what was paid back. Shown gold is derived from base, stake and win, so every
 * step updates one of these instead of the sum. The show outlives the round: gold written back
 * into it is what the next round's seats start from.
 */
#include "games/redblack/red_black_data.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/game_redblack.pb.h"
#include "core/fit_text.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"

namespace cr {
namespace {

constexpr const char* kSavedChip = "mSelectChipIdx";
// With 3, a bet missing from two reports still waits, and the third one without it gives it up.
constexpr int kReportsUntilRefused = 3;  // a report may have left before the bet came
constexpr int kMostOfAKind = 1'000'000;  // no sum of them overflows
constexpr size_t kLongestList = 200;

// A list that is too short reads as zeros, and a negative count becomes 0.
template <class Counts>
int At(const Counts& counts, int i) {
    return i < counts.size() ? std::clamp(counts.Get(i), 0, kMostOfAKind) : 0;
}

// Gold is kept in 64 bits here but written to messages in 32: 3,000,000,000 becomes 2,147,483,647
// instead of wrapping to a negative number.
int32_t ToGold(int64_t gold) {
    return static_cast<int32_t>(std::min<int64_t>(gold, std::numeric_limits<int32_t>::max()));
}

/// Without a flag, the colour stays the one that is known.
int GetSide(const gin::game::PerPlayerRaiseInfo& record, int known) {
    return record.has_betflag() || known == eRBNone ? record.betflag() : known;
}

// The list has five counts for the player's colour, then five for luck. With red, entry 2 goes to
// cell 1 * 5 + 2 = 7, and entry 6 to luck's cell 11. Without a side the colour counts are dropped.
RBChipCounts Read(const gin::game::PerPlayerRaiseInfo& record, int side) {
    RBChipCounts chips{};
    for (int c = 0; c < 5; ++c) {
        if (side == eRBBlue || side == eRBRed) chips[static_cast<size_t>(side * 5 + c)] = At(record.goldlist(), c);
        chips[static_cast<size_t>(eRBLuck * 5 + c)] = At(record.goldlist(), 5 + c);
    }
    return chips;
}

}  // namespace

RedBlackFightData::RedBlackFightData()
    : mCurrentSelChip(
          static_cast<int>(std::clamp<int64_t>(Engine::Get().GetStore().GetInt(kSavedChip), 0, kRBChips - 1))) {}

// Defined here because the header only declares PerPlayerInfo, and destroying the list of them
// needs the full type.
RedBlackFightData::~RedBlackFightData() = default;

std::shared_ptr<RedBlackFightData> RedBlackFightData::Get() {
    return GlobalData::Instance()->GetData<RedBlackFightData>(eRedBlackFight);
}

// --- Players

const RBHeadData* RedBlackFightData::GetHeadData(const std::string& role) const {
    // The pointer leads into the map and is good only until the next TakeShow(), which clears it.
    const auto i = mId2HeadData.find(role);
    return role.empty() || i == mId2HeadData.end() ? nullptr : &i->second;
}

int RedBlackFightData::FindSeat(const std::string& role) const {
    // Empty seats hold an empty id, so without the check an empty role would be found on one of
    // them.
    for (int seat = kSelf; seat >= 0 && !role.empty(); --seat)
        if (mHeadIds[static_cast<size_t>(seat)] == role) return seat;
    return -1;
}

bool RedBlackFightData::IsRepeated(size_t seat) const {
    if (seat >= kSelf) return false;
    const auto begin = mHeadIds.begin();
    // A player on seats 1 and 4 is repeated on 4 only; one who also has the own seat is repeated
    // on both.
    return mHeadIds[seat] == mHeadIds[kSelf] || std::find(begin, begin + seat, mHeadIds[seat]) != begin + seat;
}

void RedBlackFightData::SetHead(size_t seat, const std::string& role, const gin::common::PlayerHeadInfo& head,
                                int64_t gold) {
    mHeadIds[seat] = role;
    if (role.empty()) return;
    RBHeadData& data = mId2HeadData[role];
    // This also sets stake and win back to 0, so whoever fills the seats has to count the stakes
    // again afterwards.
    data = {role, PlayerName(head.name(), kRBLongestName), head.avator(), head.icon(), gold};
}

void RedBlackFightData::TakeShow() {
    const auto& show = *mShowData;
    for (size_t i = 0; i < kRBChips; ++i)
        mChipNums[i] =
            std::max(0, static_cast<int>(i) < show.jettonpos_size() ? show.jettonpos(static_cast<int>(i)) : 0);
    mBetTime = std::clamp(show.waitbettime(), 0, 3600);
    mBlueWinRate = std::clamp(show.bluewinrate(), 0, 100);

    mId2HeadData.clear();
    const auto& self = GameLobby::Instance()->GetPlayer();
    const std::string own = RoleInfo::Instance()->mSelfId();
    // The own gold comes from the lobby unless the show ranks the player: then its number is
    // taken, so that both seats agree. The own seat is filled last and overwrites the shared
    // record.
    int64_t gold = self.gold();
    for (int seat = 0; seat < static_cast<int>(kSelf); ++seat) {
        const auto& list = seat < 3 ? show.richmanlist() : show.winmanlist();
        static const gin::game::playerInfo nobody;
        const auto& player = seat % 3 < list.size() ? list.Get(seat % 3) : nobody;
        if (player.roleid() == own) gold = player.headinfo().gold();
        SetHead(static_cast<size_t>(seat), player.roleid(), player.headinfo(), player.headinfo().gold());
    }
    SetHead(kSelf, own, self.headinfo(), gold);
    mHeadIds[kOthers] = kOtherPlayers;
    CountStakes();
}

/// Until the result, stakes are still on the account. While the server may be settling, nobody can tell.
bool RedBlackFightData::TakeAccount() {
    auto* lobby = GameLobby::Instance();
    const auto self = mId2HeadData.find(mHeadIds[kSelf]);
    if (self == mId2HeadData.end()) return false;
    // The server's time is in seconds, the end of the bets in milliseconds.
    const bool isBefore = !mSettle && (!mBetEndTime || lobby->ServerTime() * 1000 < mBetEndTime);
    RBHeadData& head = self->second;
    // Who comes back after the clock has run down gets the stake back on the account: the first news, and it is higher.
    const bool isBack =
        !isBefore && !mSettle && !mHasNews && head.mStaked && lobby->GetPlayer().gold() == head.mBase + head.mStaked;
    // For example, base 4400 and stake 600 meet an account of 5000: the base becomes 5000, and
    // 4400 is shown instead of 3800.
    if (isBack) return std::exchange(head.mBase, lobby->GetPlayer().gold()) != lobby->GetPlayer().gold();
    mHasNews = !isBefore && !mIsWinShown;
    // News that may or may not include the result is put off until TakeWin().
    if (mHasNews && (head.mStaked || !mPending.empty())) return false;
    // Once the result is on the account, the base is worked out backwards: 5400 with a stake of
    // 600 and a win of 1000 gives 5400 + 600 - 1000 = 5000, so nothing changes on screen.
    const int64_t base = lobby->GetPlayer().gold() + (isBefore ? 0 : head.mStaked - head.mWinNum);
    if (std::exchange(head.mBase, base) == base) return false;
    if (mSettle) KeepGold();
    return true;
}

bool RedBlackFightData::TakeWin() {
    mIsWinShown = true;
    // The mark must be set first, or TakeAccount() would put the news off again. Without news the
    // account may still lack the result, and reading it would undo the win on screen.
    return mHasNews && TakeAccount();
}

// --- Bets

int64_t RedBlackFightData::GetGold(const RBChipCounts& chips, size_t area) const {
    int64_t gold = 0;
    for (size_t c = 0; c < kRBChips; ++c) gold += int64_t{chips[area * kRBChips + c]} * mChipNums[c];
    return gold;
}

int64_t RedBlackFightData::GetGold(const RBChipCounts& chips) const {
    return GetGold(chips, eRBBlue) + GetGold(chips, eRBRed) + GetGold(chips, eRBLuck);
}

int RedBlackFightData::GetLimit() const {
    // Without a show the limit is 0, so Bet() answers eAtLimit.
    return mShowData ? mShowData->maxbetlimit() : 0;
}

void RedBlackFightData::SetCurrentSelectChip(int chip, bool save) {
    // Must be -1 or an index below kRBChips, since Bet() looks up the chip's value with it.
    mCurrentSelChip = chip;
    if (save) Engine::Get().GetStore().SetInt(kSavedChip, chip);
}

int64_t RedBlackFightData::GetPending() const {
    int64_t gold = 0;
    for (auto& bet : mPending) gold += mChipNums[bet.cell % kRBChips];
    return gold;
}

RedBlackFightData::eAnswer RedBlackFightData::Bet(int area) {
    if (!mIsBetting || mCurrentSelChip < 0) return eClosed;
    const int chip = mChipNums[static_cast<size_t>(mCurrentSelChip)];
    const RBHeadData* self = GetHeadData(kSelf);
    // Only what already lies there is compared: with 900 down and a limit of 1000, a chip of 500
    // still goes through.
    if (mSelfTotalBetCoin() + GetPending() >= GetLimit()) return eAtLimit;
    if (!self || !chip || self->mGold() - GetPending() < chip) return eTooPoor;
    // The colour is bound only after the checks above, so a bet that fails them leaves both
    // colours open.
    if (area != eRBLuck && mRaiseType_ == eRBNone) mRaiseType_ = area;
    if (area != eRBLuck && mRaiseType_ != area) return eOtherColor;
    // This only notes the bet; sending it is up to the caller. Until a report shows it,
    // GetPending() holds its gold back.
    mPending.push_back({static_cast<size_t>(area) * kRBChips + static_cast<size_t>(mCurrentSelChip)});
    return eTaken;
}

void RedBlackFightData::CountStakes() {
    for (auto& [role, head] : mId2HeadData) {
        // Stakes are found by player, not by seat, because a report may rank the players
        // differently from the show. Whoever is missing from the report gets 0.
        const auto i = std::ranges::find(mBetters, role);
        head.mStaked = i == mBetters.end() ? 0 : GetGold(mBets[static_cast<size_t>(i - mBetters.begin())]);
    }
}

void RedBlackFightData::TakeBets(const gin::game::TotalInfoPerSecond& report) {
    const std::string self = RoleInfo::Instance()->mSelfId();
    const auto before = std::exchange(mBets, {});
    for (int c = 0; c < static_cast<int>(kRBChips); ++c) {
        mTotal[static_cast<size_t>(c)] = At(report.blackareadgoldlist(), c);
        mTotal[static_cast<size_t>(5 + c)] = At(report.redareadgoldlist(), c);
        mTotal[static_cast<size_t>(10 + c)] = At(report.luckyareadgoldlist(), c);
    }
    mBetters = {};
    mBets[kOthers] = mTotal;
    for (size_t seat = 0; seat < kOthers; ++seat) {
        if (static_cast<int>(seat) >= report.richmanlist_size()) continue;
        const auto& record = report.richmanlist(static_cast<int>(seat));
        if (seat == kSelf && record.roleid() != self) continue;
        const int side = GetSide(record, seat == kSelf ? mRaiseType_ : eRBNone);
        mBets[seat] = Read(record, side);
        // Must be asked before the id is stored below, or each player would find themselves. If
        // someone on seats 0 and 3 has 4 of 10 chips, the others keep 6, not 2.
        const bool isNew = !record.roleid().empty() && !std::ranges::count(mBetters, record.roleid());
        mBetters[seat] = record.roleid();
        for (size_t c = 0; c < mTotal.size() && isNew; ++c) mBets[kOthers][c] -= mBets[seat][c];
        if (seat == kSelf && (side == eRBBlue || side == eRBRed)) mRaiseType_ = side;
    }
    for (int& count : mBets[kOthers]) count = std::max(0, count);

    for (size_t seat = 0; seat < kSeats; ++seat)
        for (size_t c = 0; c < mTotal.size(); ++c)
            mNewChips[seat][c] = IsRepeated(seat) ? 0 : std::max(0, mBets[seat][c] - before[seat][c]);

    // The own chips flew when they were bet. What is new beyond them was bet before the link was lost.
    mRefused = {};
    std::erase_if(mPending, [&](Pending& bet) {
        // Each new chip settles one waiting bet and is taken off what the seat throws. With two
        // bets waiting on a cell and one new chip there, one bet is done and the other has missed
        // a report.
        if (mNewChips[kSelf][bet.cell] > 0) return --mNewChips[kSelf][bet.cell], true;
        if (++bet.reports < kReportsUntilRefused) return false;
        ++mRefused[bet.cell];
        return true;
    });
    CountStakes();
    // Cells 0 to 9 are the colours, 10 to 14 luck. A colour stays bound while a chip on it is
    // reported or still waiting.
    const bool hasColor = GetOwn(eRBBlue) || GetOwn(eRBRed) ||
                          std::ranges::any_of(mPending, [](auto& bet) { return bet.cell < eRBLuck * kRBChips; });
    if (!hasColor) mRaiseType_ = eRBNone;  // the one bet on it was refused
}

void RedBlackFightData::TakeSettle(std::shared_ptr<const gin::game::BlackRedSettle> settle) {
    mSettle = std::move(settle);
    mIsBetting = false;
    mPending.clear();
    // The own seat's number counts, then the first of each.
    for (int seat = kSelf; seat >= 0; --seat) {
        const auto head = mId2HeadData.find(mHeadIds[static_cast<size_t>(seat)]);
        // A list that ends before a seat leaves that player's win as it was.
        if (head != mId2HeadData.end() && !IsRepeated(static_cast<size_t>(seat)) && seat < mSettle->goldchange_size())
            head->second.mWinNum = mSettle->goldchange(seat);
    }
    // While the lobby's link is lost, nobody else tells what the next round begins with.
    auto* lobby = GameLobby::Instance();
    const RBHeadData* self = GetHeadData(kSelf);
    // Read after the wins are entered, so the account gets the gold with the result in it.
    if (self && !lobby->HasLink()) lobby->GetPlayer().set_gold(ToGold(self->mGold()));
    KeepGold();
}

void RedBlackFightData::KeepGold() {
    if (!mShowData) return;
    for (auto* list : {mShowData->mutable_richmanlist(), mShowData->mutable_winmanlist()})
        for (auto& player : *list)
            if (const RBHeadData* head = GetHeadData(player.roleid()))
                player.mutable_headinfo()->set_gold(ToGold(head->mGold()));
}

void RedBlackFightData::TakeList(const gin::game::BlackRedOtherPlayerList& list) {
    mPlayerList = {list.topwinplayer(), list.toprichplayer()};
    mPlayerList.insert(mPlayerList.end(), list.playerbetlist().begin(), list.playerbetlist().end());
    // The first two places are fixed and stay out of the sorting. Sorting comes before the cut, so
    // those who bet least are the ones dropped.
    std::stable_sort(mPlayerList.begin() + 2, mPlayerList.end(),
                     [](auto& a, auto& b) { return a.recentbetgoldnum() > b.recentbetgoldnum(); });
    if (mPlayerList.size() > kLongestList) mPlayerList.resize(kLongestList);
}

}  // namespace cr
