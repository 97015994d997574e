/*
 * Runs one table from opening to closing: its seats, rounds, clocks, money and talk. The phase
 * goes from open to announced, playing, resting and back to open; Gather and BeginSoon lead into a
 * round, EndRound and NextRound out of it, and eOver is for a game that has finished. What is
 * special to a game is reached through hooks such as BeginRound, OnFrame and OnTimeUp. Timers go
 * through After, which drops them once the table is closed, and money goes through mPurse.
 * Messages go through Post, which also keeps a round's news in mReplay, so that TellRound can
 * repeat it to someone who comes back.
 */
#include "standin/table.h"

#include <algorithm>
#include <ranges>

#include "contracts/game_table.pb.h"
#include "standin/rivals.h"
#include "standin/tables.h"

namespace cr::standin {
namespace {

using enum eMsgId;

constexpr double kReserved = 30;  // seconds for a matched player to come
constexpr double kLonely = 60;    // seconds until a player whom nobody joins is sent home
constexpr double kAbsentThinks = 1.5;
constexpr int kMissedTurns = 3;  // in a row, and the table plays for them
constexpr int kDeserted = 20;    // in a row, while all are absent: it ends, for nobody would ever declare

// Where players buy in, player.gold() is what they have on the table and headinfo().gold() their
// account, so both are told. Elsewhere there is one sum.
gin::game::GoldCoinChange MakeMoney(const gin::common::PlayerInfo& player, bool isBoughtIn) {
    gin::game::GoldCoinChange change;
    change.set_role(player.roleid());
    change.set_gold(isBoughtIn ? player.headinfo().gold() : player.gold());
    if (isBoughtIn) change.set_carrygold(player.gold());
    return change;
}

}  // namespace

// --- who sits here

int Table::Count(bool onlySimple) const {
    // Reserved seats don't count until their player has entered, nor do those who are done.
    return static_cast<int>(std::ranges::count_if(
        mSeats, [&](auto& s) { return s.hasEntered && !s.isDone && (s.isSimple || !onlySimple); }));
}

bool Table::HasPeople() const {
    // Unlike Count, this includes reserved seats: a table does not close while a matched player is
    // still on the way.
    return std::ranges::any_of(mSeats, [](auto& s) { return !s.IsFree() && !s.isSimple && !s.isDone; });
}

bool Table::IsPlaying(int seat) const {
    const Seat& s = mSeats[seat];
    return mPhase == ePlaying && s.hasEntered && !s.player.iswatcher();
}

void Table::Open(Tables& tables, const Game& game, const Game::Stake& stake, int64_t id, gin::common::GameDetail detail,
                 std::seed_seq& seed) {
    mTables = &tables;
    mGame = &game;
    mStake = &stake;
    mId = id;
    mDetail = std::move(detail);
    // The seats must have their final number before the purse and ChooseWanted get to work with
    // them.
    mSeats.resize(game.seats);
    mPurse.emplace(tables.mPlayers, game, id, mSeats);
    mRandom.seed(seed);
    ChooseWanted();
    if (!IsPrivate()) {
        After(kLonely, [this] {
            // mRound is above 0 once a round has been announced; BeginSoon takes it back if that
            // round fails for lack of players.
            if (mRound || Count() >= mGame->least) return;
            SendAll(CMD_S2C_GAME_MATCH_TIMEOUT, gin::common::EmptyMessage());
            Close();
        });
    }
    for (int i = 0; IsOpenToBets() && i < tables.mCrowd * game.crowd; ++i) AddSimplePlayer();  // it has long begun
}

int Table::FindFreeSeat() const {
    const auto seat = std::ranges::find_if(mSeats, &Seat::IsFree);
    // Gives -1 if the table is closed, over, not to be joined now, or full.
    const bool isOpen = !mIsClosed && mPhase != eOver && IsJoinable() && seat != mSeats.end();
    return isOpen ? static_cast<int>(seat - mSeats.begin()) : -1;
}

void Table::Reserve(int seat, const gin::common::PlayerInfo& player) {
    // Sit comes first, as it resets the whole seat and would forget the timer. Free cancels the
    // timer, so it can't hit a later player of this seat.
    Sit(seat, player);
    mSeats[seat].reserved = After(kReserved, [this, seat] {
        if (!mSeats[seat].hasEntered) Leave(seat);
    });
}

void Table::Sit(int i, const gin::common::PlayerInfo& player) {
    Seat& seat = mSeats[i];
    // Clears what the last player left but keeps isSimple, which AddSimplePlayer sets just before
    // it calls this.
    seat = {.isSimple = seat.isSimple};
    seat.player = player;
    seat.player.set_trusteeship(false);
    // The product is made in 64 bits, as a high stake times the buy-in may not fit an int.
    mPurse->Bring(seat, int64_t{mGame->buyIn} * mStake->bet);
    mReplay.Seat(i);
}

void Table::AddSimplePlayer(gin::common::PlayerInfo player) {
    const auto free = std::ranges::find_if(mSeats, &Seat::IsFree);
    if (free == mSeats.end()) return;
    const int seat = static_cast<int>(free - mSeats.begin());
    const auto host = std::ranges::find_if(mSeats, [](auto& s) { return !s.IsFree() && !s.isSimple; });
    // Without a given player, mChooseRival may name one to suit the first person here. If it names
    // nobody either, one is made up, with a role such as 12.3.1 for table 12, round 3, seat 1.
    if (player.roleid().empty() && mTables->mChooseRival && host != mSeats.end())
        player = mTables->mChooseRival(host->Role(), mDetail.game_type());
    if (player.roleid().empty()) {
        player = MakeRival(mSeats, *mStake, mTables->mHost.GetDate(), mRandom);
        player.set_roleid(fmt::format("{}.{}.{}", mId, mRound, seat));  // like nobody's who has an account
    }
    mSeats[seat].isSimple = true;
    Sit(seat, player);
    Welcome(seat, nullptr);
    Arrive(seat, false);
}

/// Whether the player has been here before. The answer comes next, and Arrive.
bool Table::Welcome(int i, const LinkPtr& link) {
    Seat& seat = mSeats[i];
    if (seat.link && seat.link != link) {
        // Told so, the other client does not come back, and the two do not take turns.
        seat.link->Send(CMD_S2C_GAME_ENTER, gin::game::EnterGameRsp(), 0, eLoggedInElsewhere);
        // Taken off before closing, so that the old link no longer points to a chair that now
        // belongs to the new one.
        seat.link->mUser.reset();
        seat.link->Close();
    }
    seat.link = link;
    if (link) link->mUser = std::make_shared<Tables::Chair>(Tables::Chair{mId, i});
    if (seat.hasEntered) return true;
    seat.hasEntered = true;
    // Who enters during a round watches it; BeginSoon makes them a player of the next. Where bets
    // are open they take part at once.
    seat.player.set_iswatcher(mPhase == ePlaying && !IsOpenToBets());
    return false;
}

void Table::Arrive(int i, bool isBack) {
    if (!isBack) TellNewcomer(i);
    // A newcomer in the open phase has no round to hear of, but one who is back gets the replay in
    // any phase.
    if (isBack || mPhase == ePlaying || mPhase == eAnnounced) TellRound(i);
    OnArrive(i);
    Gather();
}

void Table::Greet(int seat, const Frame& ask, bool isBack) {
    gin::game::EnterGameRsp answer;
    AddPlayers(answer);
    answer.set_reconnect(isBack);
    // Needs a link, so it is for people and comes after Welcome has set it.
    mSeats[seat].link->Answer(ask, CMD_S2C_GAME_ENTER, answer);
}

void Table::TellNewcomer(int seat) {
    gin::game::RivalEnter newcomer;
    *newcomer.mutable_player()->mutable_info() = mSeats[seat].player;
    newcomer.mutable_player()->set_pos(GetPosition(seat));
    SendAll(CMD_S2C_GAME_RIVAL_ENTER, newcomer, seat);
}

void Table::TellLeft(const gin::game::LeaveTable& left) {
    SendAll(CMD_S2C_GAME_RIVAL_LEAVE, left);
}

void Table::TellRound(int seat) {
    if (!mSeats[seat].link) return;
    mSeats[seat].link->Send(CMD_S2C_GAME_PLAY, mReplay.Tell(seat, mSeats[seat].Role(), mId));
    // The round told again has the money of then.
    if (TellsAccount()) SendOnce(seat, CMD_S2C_GAME_GOLD_COIN_CHANGE, MakeMoney(mSeats[seat].player, mGame->buyIn));
}

void Table::Free(int seat) {
    Stop(seat);
    Cancel(mSeats[seat].reserved);
    if (mPhase == eAnnounced && IsJoinable())
        Hold(seat, 0);  // what is paid before the deal comes back, if there is none
    else
        mPurse->Leave(mSeats[seat]);
    if (mSeats[seat].link) mSeats[seat].link->mUser.reset();
    // Last, since the steps above still need the link, the timer and the money of this seat.
    mSeats[seat] = {};
}

void Table::Leave(int seat) {
    if (mIsClosed || mSeats[seat].IsFree()) return;
    // These facts are read before OnLeave and Free, which change or empty the seat.
    const bool wasHere = mSeats[seat].hasEntered;
    // In a game that can't be joined now, a player counts as playing even between rounds until
    // they are done.
    const bool wasPlaying = IsPlaying(seat) || (wasHere && !IsJoinable() && !mSeats[seat].isDone);
    const bool isHost = IsPrivate() && mSeats[seat].Role() == mDetail.host();
    // Whose time for private tables is used up can't play the next round. Clients may be a second ahead.
    const auto host = isHost ? mTables->mPlayers.Find(mDetail.host()) : std::nullopt;
    // With room_time 100 the time counts as used up from 99 on.
    const bool isTimeUp = host && host->room_time() <= mTables->mHost.GetDate() + 1;
    gin::game::LeaveTable left;
    left.set_id(mSeats[seat].Role());
    // Leaving costs something during play, and also once a round is announced if the game sets a
    // price, except for a host whose time is up.
    const bool givesUp = wasPlaying || (wasHere && IsAnnounced() && !isTimeUp && GetLeavingPrice(seat));
    left.set_lost_point(givesUp ? OnLeave(seat) : 0);
    Free(seat);
    // OnLeave may have closed the table already.
    if (isHost && !mIsClosed) {
        const auto seats = std::views::iota(0, static_cast<int>(mSeats.size()));
        const bool isUnderWay =
            IsAnnounced() || !IsJoinable() || std::ranges::any_of(seats, [&](int i) { return IsPlaying(i); });
        // With nothing under way the private table ends at once. Otherwise mIsHostGone is noted,
        // and NextRound or the timer in BeginSoon ends it later.
        if (!isUnderWay && mPhase != eResting && mPhase != eOver) return EndWithHost();
        mIsHostGone = true;  // first this round or game is won and paid, and its result seen
    }
    if (!HasPeople() && mPhase != eOver && !IsRunning() && !IsAnnounced()) return Close();
    // Nobody is told of a matched player who never came, but the round may be able to begin now.
    if (!wasHere) return Gather();  // others may have waited for them
    TellLeft(left);
    if (wasPlaying) OnLeft();
}

void Table::EndWithHost() {
    gin::game::PrivateGameHostLeave end;
    end.set_game_id(mId);
    SendAll(CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE, end);
    Close();
}

void Table::Close() {
    // Works once. OnClose and Free below may lead back here, and timers see the mark and do
    // nothing.
    if (std::exchange(mIsClosed, true)) return;
    OnClose();
    mPurse->GiveBack();
    for (size_t i = 0; i < mSeats.size(); ++i) Free(static_cast<int>(i));
    // The table is erased later, not here, because callers are still inside its methods and would
    // go on in a destroyed object. The weak pointer covers a table that is gone by then.
    mTables->mHost.Post([self = std::weak_ptr(mSelf)] {
        if (auto table = self.lock()) (*table)->mTables->mTables.erase((*table)->mId);
    });
}

/// The seat is kept. But nobody else can begin a private table.
void Table::LoseLink(int i) {
    mSeats[i].link.reset();
    mSeats[i].lost = mTables->mHost.Now();
    if (!IsPrivate() || mSeats[i].Role() != mDetail.host()) return;
    After(kReserved, [this, i, since = mSeats[i].lost] {
        const Seat& host = mSeats[i];
        // Comparing lost makes sure that it is the same absence: a host who came back and dropped
        // out again gets the full 30 seconds anew. The role is compared as the seat may have
        // changed hands.
        if (mPhase == eOpen && !host.link && host.lost == since && host.Role() == mDetail.host()) Leave(i);
    });
}

void Table::Kick(const std::string& role) {
    const auto seat = std::ranges::find(mSeats, role, &Seat::Role);
    // Works in the open phase alone, and not on the host.
    if (role.empty() || seat == mSeats.end() || mPhase != eOpen || role == mDetail.host()) return;
    gin::game::LeaveTable gone;
    gone.set_id(role);
    // Told before Free, which takes the link away, so the one who is kicked hears it too.
    SendAll(CMD_S2C_GAME_RIVAL_KICK, gone);
    Free(static_cast<int>(seat - mSeats.begin()));
}

// --- rounds

/// Players that make the table lively.
void Table::ChooseWanted() {
    // At least one player more than needed, as far as there are seats: with least 2 and 6 seats,
    // more is 3 and mWanted is 3 + Below(4).
    const int seats = static_cast<int>(mSeats.size()), more = std::min(mGame->least + 1, seats);
    mWanted = more + Below(seats - more + 1);
}

/// Lets simple players come until the table is lively, and begins then.
void Table::Gather() {
    // May be called after any change; it returns if there is nothing to do now.
    if (mIsClosed || !HasPeople() || (mPhase != eOpen && !IsOpenToBets())) return;
    const bool hasRoom = std::ranges::any_of(mSeats, &Seat::IsFree);
    // One simple player is on the way at a time, which mIsGathering marks. They stop coming at
    // mWanted players or when the crowd's limit of simple ones is reached.
    if (!mIsGathering && !IsPrivate() && hasRoom && IsJoinable() && Count() < mWanted &&
        Count(true) < mTables->mCrowd * mGame->crowd) {
        mIsGathering = true;
        const bool isLast = Count() + 1 >= mWanted;  // nobody likes to wait, but an arrival is nice to see
        const double thinks = 0.4 + Below(10) * 0.1;
        After(Pace(isLast ? thinks : 0.15), [this] {
            mIsGathering = false;
            if (mPhase == eOpen || IsOpenToBets()) AddSimplePlayer();
            // Again, for the next to come or for the round to begin.
            Gather();
        });
    }
    // While someone is on the way the round waits, so that they can still take part, except where
    // bets are open.
    if (mPhase != eOpen || (mIsGathering && !IsOpenToBets())) return;
    if (Count() >= mGame->least && (!IsPrivate() || mIsStarted)) BeginSoon();
}

void Table::BeginSoon() {
    // Set before the announcement goes out, because Post keeps nothing for the replay while the
    // phase is open. Clearing the replay next makes the announcement the first thing in it.
    mPhase = eAnnounced;
    mReplay.Clear();
    for (Seat& seat : mSeats) {
        seat.player.set_iswatcher(false);
        mPurse->LookAtAccount(seat);  // they may have been in the shop
    }
    // Raised before AnnounceRound, which sends the number.
    ++mRound;
    mNext = After(Pace(AnnounceRound()), [this] {
        // Players may have left during the countdown. If too few remain, payments are given back
        // and the number is taken back, so that the next try has the same one.
        mPhase = Count() >= mGame->least ? ePlaying : eOpen;
        if (mPhase == ePlaying) return BeginRound();
        if (mIsHostGone) return EndWithHost();
        mPurse->GiveBack();
        --mRound;
        Gather();
    });
}

double Table::AnnounceRound() {
    constexpr int kCountdown = 2;
    gin::game::NotifyBegin notice;
    notice.set_gameid(mId);
    notice.set_countdown(kCountdown);
    notice.set_point2gold(mDetail.point2glod());
    notice.set_round(mRound);
    AddPlayers(notice);
    SendAll(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
    return kCountdown;
}

void Table::EndRound(double seconds) {
    // Another call in the same round does nothing, since the phase is no longer ePlaying.
    if (mPhase == ePlaying) Rest(seconds);
}

void Table::Rest(double seconds) {
    mPhase = eResting;
    for (size_t i = 0; i < mSeats.size(); ++i) Stop(static_cast<int>(i));
    // Drops the timer that mNext still holds, so that a single one leads on from here.
    Cancel(mNext);
    mNext = After(Pace(seconds), [this] {
        if (mPhase == eResting) NextRound();
    });
}

bool Table::CanStay(int seat) const {
    // Where there is a buy-in, money for one bet is enough to stay; elsewhere it takes the least
    // of the stake.
    return GetMoney(seat) >= (mGame->buyIn ? mStake->bet : mStake->least);
}

void Table::SendHome(int seat, eReason reason) {
    // Tells the client why; the seat itself is given up by Leave, which NextRound calls next.
    Send(seat, reason == ePoor ? CMD_S2C_GAME_NO_ENOUGH_MONEY : CMD_S2C_GAME_TRUSTEESHIP_QUIT,
         gin::common::EmptyMessage());
}

void Table::NextRound() {
    if (mIsHostGone) return EndWithHost();
    OnRest();
    mPhase = eOpen;  // a host who is sent home now ends the table
    // Leave can close the table in the middle of this loop, hence the check in its condition.
    for (int i = 0; i < static_cast<int>(mSeats.size()) && !mIsClosed; ++i) {
        Seat& seat = mSeats[i];
        // Reserved seats are left to their own timer.
        if (!seat.hasEntered) continue;
        const bool isPoor = !CanStay(i);
        // Where nobody is asked, nobody misses a turn.
        const bool isGone = IsOpenToBets() && !seat.link && mTables->mHost.Now() - seat.lost > kReserved;
        if (seat.isDone) {
            Leave(i);
        } else if (!IsJoinable()) {
            continue;
        } else if (seat.isSimple) {
            if (isPoor || (!IsPrivate() && mSeats.size() > 2 && !Below(12))) Leave(i);  // an only rival stays
        } else if (seat.player.trusteeship() || isPoor || isGone) {
            SendHome(i, isPoor ? ePoor : eAbsent);
            Leave(i);
        }
    }
    if (mIsClosed) return;
    if (!HasPeople()) return Close();
    AnnounceNextRound();
    ChooseWanted();
    mReplay.Clear();
    Gather();
}

void Table::AnnounceNextRound() {
    gin::game::PrepareNextRound next;
    AddPlayers(next);
    SendAll(CMD_S2C_GAME_PREPARE_NEXT_ROUND, next);
}

void Table::SetDone(int seat) {
    Hold(seat, 0);
    mSeats[seat].isDone = true;
}

void Table::Finish() {
    mPhase = eOver;
    for (int i = 0; i < static_cast<int>(mSeats.size()); ++i) {
        Stop(i);
        SetDone(i);
    }
    // Until then the seats stay taken and the replay is kept.
    After(kReserved, [this] { Close(); });  // who comes back until then still sees how it ended
}

// --- clocks

void Table::Ask(int i, double seconds, bool isTurn) {
    Stop(i);
    Seat& seat = mSeats[i];
    // Remembered so that SetAbsent can put the same question again.
    seat.time = seconds;
    const bool isAbsent = seat.player.trusteeship();
    // Simple players take 0.8 seconds or more at random, but at most 80 % of the time given: of 2
    // seconds, no more than 1.6. Their time and that of absent players goes through Pace, a
    // present person's does not.
    const double thinks = std::min(seconds * 0.8, 0.8 + Below(22) * 0.1);
    seat.clock = After(isAbsent        ? Pace(kAbsentThinks)
                       : seat.isSimple ? Pace(thinks)
                                       : seconds,
                       [this, i, isTurn] {
                           // Cleared first: the clock has run out, and what follows may start a
                           // new one for this seat.
                           mSeats[i].clock = 0;
                           mSeats[i].isSimple ? OnThought(i) : TimeUp(i, isTurn);
                       });
}

void Table::Stop(int seat) {
    if (const uint64_t clock = std::exchange(mSeats[seat].clock, 0)) Cancel(clock);
}

void Table::TimeUp(int seat, bool isTurn) {
    // The third miss in a row makes a player absent. Their clock is 0 here, so SetAbsent does not
    // ask again, and OnTimeUp below settles this turn.
    if (isTurn && ++mSeats[seat].missed >= kMissedTurns) SetAbsent(seat, true);
    auto isGone = [](const Seat& s) { return s.IsFree() || s.player.trusteeship(); };
    // The count goes on while a player is absent. At 20 the table closes if the other seats are
    // free or absent too; a present simple player keeps it going.
    if (mSeats[seat].missed >= kDeserted && std::ranges::all_of(mSeats, isGone)) {
        SendAll(CMD_S2C_GAME_TRUSTEESHIP_QUIT, gin::common::EmptyMessage());
        return Close();
    }
    OnTimeUp(seat);
}

void Table::TellLate(int seat) {
    if (mSeats[seat].player.trusteeship()) return;  // the client says so all the time
    gin::game::RoundTimeOutRsp late;
    late.set_count(mSeats[seat].missed);
    SendOnce(seat, CMD_S2C_GAME_TIMEOUT, late);
}

void Table::SetAbsent(int i, bool isAbsent) {
    Seat& seat = mSeats[i];
    if (seat.player.trusteeship() == isAbsent) return;
    seat.player.set_trusteeship(isAbsent);
    if (!isAbsent) seat.missed = 0;
    gin::game::S2CChangeTrusteeShip change;
    change.set_roleid(seat.Role());
    change.set_state(isAbsent);
    SendAll(CMD_S2C_GAME_CHANGE_TRUSTEESHIP, change);
    // An open question starts anew under the other clock: about 1.5 seconds for someone now
    // absent, the full time for someone who is back.
    if (seat.clock) Ask(i, seat.time);
}

uint64_t Table::After(double seconds, std::function<void()> f) {
    // The weak pointer keeps a timer from holding the table alive; once locked, the table lasts
    // until f is done. mSelf must be set before the first call, or nothing would run.
    return mTables->mHost.After(seconds, [self = std::weak_ptr(mSelf), f = std::move(f)] {
        if (auto table = self.lock(); table && !(*table)->mIsClosed) f();
    });
}

void Table::Cancel(uint64_t timer) {
    mTables->mHost.Cancel(timer);
}

double Table::Pace(double seconds) const {
    // A pace of 10 turns 2 seconds into 0.2.
    return seconds / mTables->mPace;
}

int64_t Table::GetTime() const {
    return mTables->mHost.GetTime();
}

// --- money

/// Bought, collected or spent beside the game.
void Table::FollowAccount(int seat) {
    if (mPurse->FollowAccount(mSeats[seat]) && mSeats[seat].hasEntered && TellsAccount()) TellMoney(seat);
}

void Table::BuyIn(int seat, int64_t upTo) {
    if (mPurse->BuyIn(mSeats[seat], upTo) && mSeats[seat].hasEntered) OnMoney(seat);
}

void Table::TellMoney(int seat) {
    SendAll(CMD_S2C_GAME_GOLD_COIN_CHANGE, MakeMoney(mSeats[seat].player, mGame->buyIn));
}

void Table::TakeEntries(int64_t money) {
    for (int i = 0; i < std::ssize(mSeats); ++i)
        if (IsPlaying(i) && mPurse->Take(mSeats[i], money)) TellMoney(i);
}

int64_t Table::PayIn(int seat, int64_t money) {
    // Answers with what the purse took, which callers should go by instead of what they asked for.
    const int64_t paid = mPurse->Take(mSeats[seat], money);
    if (paid) OnMoney(seat);
    return paid;
}

void Table::PayOut(const std::string& role, int64_t money) {
    // Goes by role and not by seat, so the purse is asked even for someone who has left; the table
    // hears of it only if they still sit here.
    const bool isPaid = mPurse->PayOut(role, money);
    const auto seat = std::ranges::find(mSeats, role, &Seat::Role);
    if (isPaid && seat != mSeats.end()) OnMoney(static_cast<int>(seat - mSeats.begin()));
}

void Table::PayWinners(const Shares& shares) {
    mPurse->PayWinners(shares);
    for (int i = 0; i < std::ssize(mSeats); ++i)
        if (const auto won = shares.find(mSeats[i].Role()); won != shares.end() && won->second > 0) OnMoney(i);
}

void Table::PayFromHouse(int64_t money) {
    mPurse->AddFromHouse(money);
}

int64_t Table::KeepShare(int percent) {
    return mPurse->KeepShare(percent);
}

void Table::CountGame(const std::string& role, bool hasWon, int64_t money) {
    auto player = mTables->mPlayers.Find(role);
    if (!player) return;  // a simple player
    hasWon ? player->set_win(player->win() + 1) : player->set_lost(player->lost() + 1);
    // Compared in 64 bits, as the money may be more than the stored 32-bit field.
    if (hasWon) player->set_winmax(static_cast<int32_t>(std::max<int64_t>(player->winmax(), money)));
    player->set_exp(player->exp() + (hasWon ? 20 : 10));
    // Saved before mOnPlayed is called, so that whoever looks the player up there finds the new
    // counts.
    mTables->mPlayers.Save(*player);
    if (mTables->mOnPlayed) mTables->mOnPlayed(role, {mDetail.game_type(), hasWon, money});
}

int Table::TakePromise(int seat) {
    if (mSeats[seat].isSimple) return 0;
    auto& luck = mTables->mLuck;
    auto promise = luck.find(mSeats[seat].Role());
    if (promise == luck.end()) promise = luck.find("");
    if (promise == luck.end()) return 0;
    const int sign = promise->second < 0 ? -1 : 1;
    // The number is used up towards 0 and the entry goes when it gets there: 2 gives 1 twice, -1
    // gives -1 once.
    if (!(promise->second -= sign)) luck.erase(promise);
    return sign;
}

bool Table::IsLuckToKnock() const {
    return mTables->mIsLuckToKnock;
}

Table::Truth Table::GetTruth() const {
    Truth truth;
    truth.table = mId;
    truth.game = mDetail.game_type();
    truth.round = mRound;
    truth.isPlaying = mPhase == ePlaying;
    truth.pot = mPurse->GetPot();
    truth.kept = mPurse->GetKept();
    truth.moved = mPurse->GetMoved();
    truth.more["phase"] = mPhase;
    for (const Seat& seat : mSeats) {
        // Reserved seats are left out until their player enters.
        if (!seat.hasEntered) continue;
        truth.money[seat.Role()] = seat.player.gold();
        truth.names[seat.Role()] = seat.player.headinfo().name();
        truth.Add(seat.Role(), {{"linked", seat.link != nullptr},
                                {"asked", seat.clock != 0},
                                {"absent", seat.player.trusteeship()},
                                {"watch", seat.player.iswatcher()},
                                {"done", seat.isDone}});
    }
    Tell(truth);
    return truth;
}

// --- talk

void Table::Post(const Replay::Hearers& hearers, eMsgId id, const google::protobuf::Message& message, bool isKept) {
    const std::string body = Encode(message).value_or("");
    // Skipping a seat without a link does not lose the message: it is still kept below for its
    // hearers, and TellRound brings it when they return.
    for (size_t i = 0; i < mSeats.size(); ++i)
        if (hearers[i] && mSeats[i].link && mSeats[i].hasEntered) mSeats[i].link->Send(Frame{id, 0, 0, body});
    // Counts kept news for more than one hearer. Handle compares the count to see whether a frame
    // was a move.
    if (isKept && hearers.count() > 1) ++mNews;
    if (isKept && mPhase != eOpen) mReplay.Keep(id, body, hearers);
}

void Table::Send(int seat, eMsgId id, const google::protobuf::Message& message) {
    Post(Replay::Only(seat), id, message);
}

void Table::SendAll(eMsgId id, const google::protobuf::Message& message, int except) {
    Post(except < 0 ? Replay::All() : Replay::All().reset(except), id, message);
}

void Table::SendWatchers(eMsgId id, const google::protobuf::Message& message) {
    // Starts from everyone and takes out those who play.
    Replay::Hearers hearers = Replay::All();
    for (size_t i = 0; i < mSeats.size(); ++i)
        if (IsPlaying(static_cast<int>(i))) hearers.reset(i);
    Post(hearers, id, message);
}

void Table::SendOnce(int seat, eMsgId id, const google::protobuf::Message& message) {
    Post(Replay::Only(seat), id, message, false);
}

void Table::SendAllOnce(eMsgId id, const google::protobuf::Message& message) {
    Post(Replay::All(), id, message, false);
}

void Table::Remind(int seat, eMsgId id, const google::protobuf::Message& message) {
    // Sends nothing now; the message is there for when the round is told again.
    mReplay.Keep(id, Encode(message).value_or(""), Replay::Only(seat));
}

void Table::Answer(int i, const Frame& ask, eMsgId id, const google::protobuf::Message& message, eServerError error) {
    if (mSeats[i].link) mSeats[i].link->Answer(ask, id, message, error);
    // Refusals are not kept, as they changed nothing that a returning client must know.
    if (!error && mPhase != eOpen) mReplay.Keep(id, Encode(message).value_or(""), Replay::Only(i));
}

bool Table::MaySpeak(int seat) {
    return mSeats[seat].patience.Allows(mTables->mHost.Now());
}

/// Every other word finds an answer. Whose it is must not change the cards: no random numbers here.
void Table::Reply() {
    // The first word gets no reply, the second does, and so on.
    if (++mWords % 2) return;
    After(Pace(2), [this] {
        for (int n = 0; n < std::ssize(mSeats); ++n) {
            // mWords is read when the timer fires and picks the seat to start from. At 4 with 6
            // seats that is seat 4, and, as 4 % 4 is 0, an emoji goes out with item 1 + 4 % 12 =
            // 5.
            const Seat& seat = mSeats[(mWords + n) % mSeats.size()];
            if (seat.IsFree() || !seat.isSimple || !seat.hasEntered) continue;
            gin::game::RoomChat chat;
            gin::game::DynamicChat emoji;
            chat.set_id(seat.Role());
            chat.set_enummessage(1 + mWords % 11);
            emoji.set_id(seat.Role());
            emoji.set_item(1 + mWords % 12);
            emoji.set_isanimation(false);
            return mWords % 4 ? SendAllOnce(CMD_S2C_GAME_CHAT, chat) : SendAllOnce(CMD_S2C_GAME_DYNAMIC_CHAT, emoji);
        }
    });
}

void Table::Handle(int i, const Frame& frame) {
    // Each entry holds how many more frames of this kind to turn down; at 0 they pass again.
    if (auto denied = mTables->mDenied.find(frame.id); denied != mTables->mDenied.end() && denied->second) {
        --denied->second;
        const auto answer = static_cast<eMsgId>(static_cast<int>(frame.id) + 1);  // as all of them are numbered
        gin::game::QuitRsp stay;
        stay.set_result(1);
        if (frame.id == CMD_C2S_GAME_QUIT) return mSeats[i].link->Answer(frame, answer, stay);
        return mSeats[i].link->Answer(frame, answer, gin::common::EmptyMessage(), eNotAllowed);
    }
    switch (frame.id) {
        case CMD_C2S_GAME_QUIT: {
            // Answered before Leave, after which the seat has no link.
            mSeats[i].link->Answer(frame, CMD_S2C_GAME_QUIT, gin::game::QuitRsp());
            return Leave(i);
        }
        case CMD_C2S_GAME_CHAT: {
            gin::game::RoomChat chat;
            // MaySpeak comes last, so a line that is unfit anyway does not use up the player's
            // patience.
            if (!frame.Read(chat) || !IsFit(chat.messagecontext(), kLongestLine) || !MaySpeak(i)) return;
            // The sender is set from the seat, whatever the client wrote.
            chat.set_id(mSeats[i].Role());
            SendAllOnce(CMD_S2C_GAME_CHAT, chat);
            return Reply();
        }
        case CMD_C2S_GAME_DYNAMIC_CHAT: {
            gin::game::DynamicChat emoji;
            if (!frame.Read(emoji) || !MaySpeak(i)) return;
            emoji.set_id(mSeats[i].Role());
            if (emoji.isanimation()) {
                const int price = GetMovingFacePrice(emoji.item());
                // Paid before it is shown. No price or a failed payment drops it without a word.
                if (!price || !mTables->mPlayers.Pay(emoji.id(), -price)) return;
            }
            SendAllOnce(CMD_S2C_GAME_DYNAMIC_CHAT, emoji);
            return Reply();
        }
        case CMD_C2S_GAME_SWITCH_TABLE:
            return mTables->mMatching.Switch(*this, i, frame);
        case CMD_C2S_GAME_CHANGE_TRUSTEESHIP: {
            gin::game::C2SChangeTrusteeShip change;
            if (frame.Read(change)) SetAbsent(i, change.state());
            return;
        }
        case CMD_C2S_GAME_PRIVATE_GAME_BEGIN:
            if (mSeats[i].Role() != mDetail.host() || Count() < mGame->least) return;
            // Stays set, so later rounds begin without the host asking again.
            mIsStarted = true;
            return Gather();
        case CMD_C2S_GAME_PRIVATE_GAME_KICK: {
            gin::game::PrivateGameKick kick;
            if (mSeats[i].Role() == mDetail.host() && frame.Read(kick)) Kick(kick.role_id());
            return;
        }
        default: {
            const int before = mNews;
            OnFrame(i, frame);
            // A frame that brought no news for several hearers leaves the count of missed turns as
            // it is.
            if (mNews != before) mSeats[i].missed = 0;  // a move, as all were told
        }
    }
}

}  // namespace cr::standin
