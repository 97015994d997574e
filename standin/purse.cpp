#include "standin/purse.h"

#include <algorithm>

namespace cr::standin {

// --- What a seat has

void Purse::Bring(Seat& seat, int64_t buyIn) {
    const int64_t money = GetMoney(seat.player, mGame.money);
    Set(seat, mGame.buyIn ? 0 : money);
    if (!mGame.buyIn) return;
    seat.player.mutable_headinfo()->set_gold(static_cast<int32_t>(money));
    BuyIn(seat, buyIn);
}

bool Purse::BuyIn(Seat& seat, int64_t upTo) {
    LookAtAccount(seat);
    const int64_t money = std::min<int64_t>(upTo, seat.player.headinfo().gold());
    if (!HasOwnMoney(seat) || money <= seat.player.gold()) return false;
    Set(seat, money);
    Hold(seat, money);
    return true;
}

void Purse::Hold(const Seat& seat, int64_t money) {
    if (!seat.isSimple && !seat.IsFree()) mAccounts.Hold(seat.Role(), money);
}

void Purse::LookAtAccount(Seat& seat) {
    const auto player = seat.isSimple || seat.IsFree() ? std::nullopt : mAccounts.Find(seat.Role());
    if (!player) return;
    if (!HasOwnMoney(seat)) return Set(seat, GetMoney(*player, mGame.money));
    seat.player.mutable_headinfo()->set_gold(player->gold());
}

bool Purse::FollowAccount(Seat& seat) {
    if (mIsPaying) return false;
    const int64_t before = GetAll(seat);
    LookAtAccount(seat);
    return GetAll(seat) != before;
}

/// What the player owns, as clients show it beside what lies on the table.
int64_t Purse::GetAll(const Seat& seat) const {
    return mGame.buyIn ? seat.player.headinfo().gold() : seat.player.gold();
}

void Purse::Set(Seat& seat, int64_t money) {
    const auto sum = static_cast<int32_t>(money);
    seat.player.set_gold(sum);
    if (mGame.money == eGems) seat.player.set_gem(sum);
    if (mGame.money == eChips) seat.player.set_prixscore(sum);
}

// --- The pot

int64_t Purse::Take(Seat& seat, int64_t money) {
    LookAtAccount(seat);
    money = std::min<int64_t>(money, seat.player.gold());
    return money > 0 && Pay(seat.Role(), -money) ? money : 0;
}

bool Purse::PayOut(const std::string& role, int64_t money) {
    return money > 0 && Pay(role, std::min(money, mPot));
}

int64_t Purse::KeepShare(int percent) {
    const int64_t share = mPot * percent / 100;
    mPot -= share;
    mKept += share;
    return share;
}

void Purse::AddFromHouse(int64_t money) {
    mPot += money;
    mKept -= money;
}

/// In one step: else a power cut could pay one twice, and another not at all.
void Purse::PayWinners(const Shares& shares) {
    mAccounts.Together([&] {
        auto pay = [&](auto& share) { return share.second <= 0 || PayOut(share.first, share.second); };
        return std::ranges::all_of(shares, pay) && mAccounts.EndStakes(mTable);
    });
    KeepShare(100);
}

void Purse::Leave(const Seat& seat) {
    Hold(seat, 0);
    // Where all bet at once, the bets of who leaves stay, and may win.
    if (!seat.isSimple && !seat.IsFree() && mGame.newcomers != Game::ePlays) mAccounts.EndStakes(mTable, seat.Role());
}

void Purse::GiveBack() {
    for (auto& stake : mAccounts.GetStakes(mTable)) Pay(stake.role, stake.money);
}

/// The one place where money moves: out of the pot, or into it when it is below 0. False: nothing has happened.
bool Purse::Pay(const std::string& role, int64_t money) {
    const auto found = std::ranges::find(mSeats, role, &Seat::Role);
    Seat* seat = found == mSeats.end() ? nullptr : &*found;
    if (seat && HasOwnMoney(*seat)) {
        const int64_t has = seat->player.gold() + money;
        if (has < 0) return false;
        if (!seat->isSimple) {  // what lies here is still part of the account
            mAccounts.Hold(role, 0);
            if (!PayAccount(role, money)) return false;
            mAccounts.Hold(role, has);
        }
        Set(*seat, has);
        auto& head = *seat->player.mutable_headinfo();
        if (mGame.buyIn) head.set_gold(static_cast<int32_t>(head.gold() + money));
    } else if (!PayAccount(role, money)) {
        return false;
    }
    if (seat) LookAtAccount(*seat);
    mMoved += money;
    mPot -= money;
    return true;
}

bool Purse::PayAccount(const std::string& role, int64_t money) {
    mIsPaying = true;
    const bool isPaid = mAccounts.PayFromPot(mTable, role, mGame.money, money);
    mIsPaying = false;
    return isPaid;
}

}  // namespace cr::standin
