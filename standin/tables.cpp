#include "standin/tables.h"

#include <algorithm>
#include <ctime>
#include <ranges>

#include "contracts/game_table.pb.h"

namespace cr::standin {
namespace {

using enum eMsgId;

constexpr double kReserved = 30;  // seconds for a matched player to come
constexpr double kLonely = 60;    // seconds until a player whom nobody joins is sent home
constexpr double kAbsentThinks = 1.5;
constexpr int kMissedTurns = 3;  // in a row, and the table plays for them
constexpr int kDeserted = 20;    // in a row, while all are absent: it ends, for nobody would ever declare

// Men and women in turn, as are the pictures of heads.
constexpr const char* kRivals[] = {"Aarav",  "Priya", "Imran",  "Meera", "Kabir", "Zoya",  "Rohan",  "Ananya",
                                   "Omar",   "Leela", "Dev",    "Sana",  "Arjun", "Tara",  "Farhan", "Maya",
                                   "Nikhil", "Hina",  "Vikram", "Isha",  "Rahul", "Nadia", "Sameer", "Kavya"};

int64_t MoneyOf(const gin::common::PlayerInfo& player, eMoney money) {
    return money == eGold ? player.gold() : money == eGems ? player.gem() : player.prixscore();
}

gin::game::GoldCoinChange MakeMoney(const gin::common::PlayerInfo& player, bool isBoughtIn) {
    gin::game::GoldCoinChange change;
    change.set_role(player.roleid());
    change.set_gold(isBoughtIn ? player.headinfo().gold() : player.gold());
    if (isBoughtIn) change.set_carrygold(player.gold());
    return change;
}

std::map<int, Game>& KnownGames() {
    static std::map<int, Game> games;
    return games;
}

}  // namespace

AddGame::AddGame(int gameType, Game game) {
    KnownGames()[gameType] = std::move(game);
}

std::vector<Game::Stake> MakeStakes(int leastBets) {
    std::vector<Game::Stake> stakes;
    constexpr int kMostBets = 10'000;
    for (int bet : {10, 50, 200, 1000, 5000, 20000}) stakes.push_back({bet * leastBets, bet * kMostBets, bet});
    stakes.back().most = std::numeric_limits<int32_t>::max();
    return stakes;
}

// --- Table: who sits here

int Table::Count(bool onlySimple) const {
    return static_cast<int>(std::ranges::count_if(
        mSeats, [&](auto& s) { return s.hasEntered && !s.isDone && (s.isSimple || !onlySimple); }));
}

bool Table::HasPeople() const {
    return std::ranges::any_of(mSeats, [](auto& s) { return !s.IsFree() && !s.isSimple && !s.isDone; });
}

bool Table::IsPlaying(int seat) const {
    const Seat& s = mSeats[seat];
    return mPhase == ePlaying && s.hasEntered && !s.player.iswatcher();
}

void Table::Sit(int i, const gin::common::PlayerInfo& player) {
    Seat& seat = mSeats[i];
    seat = {.isSimple = seat.isSimple};
    seat.player = player;
    seat.player.set_trusteeship(false);
    const int64_t money = MoneyOf(player, mGame->money);
    SetMoney(seat, mGame->buyIn ? 0 : money);
    if (mGame->buyIn) {
        seat.player.mutable_headinfo()->set_gold(static_cast<int32_t>(money));
        BuyIn(i, int64_t{mGame->buyIn} * mStake->bet);
    }
    // What the one before was told is no business of the new one.
    for (Packet& packet : mPackets) packet.seats[i] = packet.seats[kLater];
}

void Table::AddSimplePlayer(gin::common::PlayerInfo player) {
    const auto free = std::ranges::find_if(mSeats, &Seat::IsFree);
    if (free == mSeats.end()) return;
    const int seat = static_cast<int>(free - mSeats.begin());
    const auto host = std::ranges::find_if(mSeats, [](auto& s) { return !s.IsFree() && !s.isSimple; });
    if (player.roleid().empty() && mTables->mChooseRival && host != mSeats.end())
        player = mTables->mChooseRival(host->Role(), mDetail.game_type());
    if (player.roleid().empty()) {
        int name, icon, tries = 0;
        auto isTaken = [&](const Seat& s) {
            return s.player.headinfo().name() == kRivals[name] || (!s.IsFree() && s.player.headinfo().icon() == icon);
        };
        do {  // in a crowd, some look alike
            name = Below(std::size(kRivals));
            icon = name % 2 ? 2 * Below(6) : 1 + 2 * Below(5);
        } while (++tries < 100 && std::ranges::any_of(mSeats, isTaken));
        player.set_roleid(fmt::format("{}.{}.{}", mId, mRound, seat));  // like nobody's who has an account
        auto& head = *player.mutable_headinfo();
        head.set_name(kRivals[name]);
        head.set_icon(icon);
        head.set_avator("");
        player.set_area(name % 2 << 6);  // women speak with a woman's voice
        player.set_room_time(static_cast<int32_t>(mTables->GetTime() / 1000 + name * 86'400));
        player.set_exp(Below(20000));
        player.set_win(Below(300));
        player.set_lost(Below(400));
        const int64_t money = std::min<int64_t>(mStake->most, int64_t{mStake->least} * (3 + Below(20)));
        player.set_gold(static_cast<int32_t>(money));
        player.set_gem(player.gold());
        player.set_prixscore(player.gold());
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
        seat.link->mUser.reset();
        seat.link->Close();
    }
    seat.link = link;
    if (link) link->mUser = std::make_shared<Tables::Chair>(Tables::Chair{mId, i});
    if (seat.hasEntered) return true;
    seat.hasEntered = true;
    seat.player.set_iswatcher(mPhase == ePlaying && !IsOpenToBets());
    return false;
}

void Table::Arrive(int i, bool isBack) {
    if (!isBack) TellNewcomer(i);
    if (isBack || mPhase == ePlaying || mPhase == eAnnounced) TellRound(i);
    OnArrive(i);
    Gather();
}

void Table::Greet(int seat, const Frame& ask, bool isBack) {
    gin::game::EnterGameRsp answer;
    AddPlayers(answer);
    answer.set_reconnect(isBack);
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
    if (!mSeats[seat].link || mPackets.empty()) return;
    gin::game::GamePlay play;
    play.set_game_id(mId);
    play.set_role_id(mSeats[seat].Role());
    for (const Packet& packet : mPackets) {
        if (!packet.seats[seat]) continue;
        auto& item = *play.add_list();
        item.set_inout("out");
        item.set_role_id(packet.seats.all() ? "-1" : play.role_id());
        item.mutable_pack()->set_cmd(static_cast<int>(packet.id));
        item.mutable_pack()->set_code(0);
        item.mutable_pack()->set_msg(packet.body);
    }
    mSeats[seat].link->Send(CMD_S2C_GAME_PLAY, play);
    // The round told again has the money of then.
    if (TellsAccount()) SendOnce(seat, CMD_S2C_GAME_GOLD_COIN_CHANGE, MakeMoney(mSeats[seat].player, mGame->buyIn));
}

void Table::Free(int seat) {
    Stop(seat);
    Cancel(mSeats[seat].reserved);
    Hold(seat, 0);
    mPaidIn.erase(mSeats[seat].Role());
    if (mSeats[seat].link) mSeats[seat].link->mUser.reset();
    mSeats[seat] = {};
}

void Table::Leave(int seat) {
    if (mIsClosed || mSeats[seat].IsFree()) return;
    const bool wasHere = mSeats[seat].hasEntered;
    const bool wasPlaying = IsPlaying(seat) || (wasHere && !IsJoinable() && !mSeats[seat].isDone);
    const bool isHost = IsPrivate() && mSeats[seat].Role() == mDetail.host();
    gin::game::LeaveTable left;
    left.set_id(mSeats[seat].Role());
    left.set_lost_point(wasPlaying ? OnLeave(seat) : 0);
    Free(seat);
    if (isHost && !mIsClosed) {
        const auto seats = std::views::iota(0, static_cast<int>(mSeats.size()));
        const bool isUnderWay = !IsJoinable() || std::ranges::any_of(seats, [&](int i) { return IsPlaying(i); });
        if (!isUnderWay && mPhase != eResting && mPhase != eOver) return EndWithHost();
        mIsHostGone = true;  // first this round or game is won and paid, and its result seen
    }
    if (!HasPeople() && mPhase != eOver && !IsRunning()) return Close();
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
    if (std::exchange(mIsClosed, true)) return;
    OnClose();
    for (auto& [role, money] : std::exchange(mPaidIn, {})) Pay(role, std::min(money, mPot));
    for (size_t i = 0; i < mSeats.size(); ++i) Free(static_cast<int>(i));
    mTables->mHost.Post([self = std::weak_ptr(mSelf)] {
        if (auto table = self.lock()) (*table)->mTables->mTables.erase((*table)->mId);
    });
}

void Table::Kick(const std::string& role) {
    const auto seat = std::ranges::find(mSeats, role, &Seat::Role);
    if (role.empty() || seat == mSeats.end() || mPhase != eOpen || role == mDetail.host()) return;
    gin::game::LeaveTable gone;
    gone.set_id(role);
    SendAll(CMD_S2C_GAME_RIVAL_KICK, gone);
    Free(static_cast<int>(seat - mSeats.begin()));
}

// --- Table: rounds

/// Players that make the table lively.
void Table::ChooseWanted() {
    const int seats = static_cast<int>(mSeats.size()), more = std::min(mGame->least + 1, seats);
    mWanted = more + Below(seats - more + 1);
}

/// Lets simple players come until the table is lively, and begins then.
void Table::Gather() {
    if (mIsClosed || !HasPeople() || (mPhase != eOpen && !IsOpenToBets())) return;
    const bool hasRoom = std::ranges::any_of(mSeats, &Seat::IsFree);
    if (!mIsGathering && !IsPrivate() && hasRoom && IsJoinable() && Count() < mWanted &&
        Count(true) < mTables->mCrowd * mGame->crowd) {
        mIsGathering = true;
        const bool isLast = Count() + 1 >= mWanted;  // nobody likes to wait, but an arrival is nice to see
        const double thinks = 0.4 + Below(10) * 0.1;
        After(Pace(isLast ? thinks : 0.15), [this] {
            mIsGathering = false;
            if (mPhase == eOpen || IsOpenToBets()) AddSimplePlayer();
            Gather();
        });
    }
    if (mPhase != eOpen || (mIsGathering && !IsOpenToBets())) return;
    if (Count() >= mGame->least && (!IsPrivate() || mIsStarted)) BeginSoon();
}

void Table::BeginSoon() {
    mPhase = eAnnounced;
    mPackets.clear();
    for (Seat& seat : mSeats) {
        seat.player.set_iswatcher(false);
        LookAtAccount(seat);  // they may have been in the shop
    }
    ++mRound;
    After(Pace(AnnounceRound()), [this] {
        mPhase = Count() >= mGame->least ? ePlaying : eOpen;
        if (mPhase == ePlaying) return BeginRound();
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
    if (mPhase != ePlaying) return;
    mPhase = eResting;
    for (size_t i = 0; i < mSeats.size(); ++i) Stop(static_cast<int>(i));
    After(Pace(seconds), [this] {
        if (mPhase == eResting) NextRound();
    });
}

bool Table::CanStay(int seat) const {
    return GetMoney(seat) >= (mGame->buyIn ? mStake->bet : mStake->least);
}

void Table::SendHome(int seat, eReason reason) {
    Send(seat, reason == ePoor ? CMD_S2C_GAME_NO_ENOUGH_MONEY : CMD_S2C_GAME_TRUSTEESHIP_QUIT,
         gin::common::EmptyMessage());
}

void Table::NextRound() {
    if (mIsHostGone) return EndWithHost();
    OnRest();
    for (int i = 0; i < static_cast<int>(mSeats.size()) && !mIsClosed; ++i) {
        Seat& seat = mSeats[i];
        if (!seat.hasEntered) continue;
        const bool isPoor = !CanStay(i);
        // Where nobody is asked, nobody misses a turn.
        const bool isGone = IsOpenToBets() && !seat.link && mTables->mHost.Now() - seat.lost > kReserved;
        if (seat.isDone) {
            Leave(i);
        } else if (!IsJoinable()) {
            continue;
        } else if (seat.isSimple) {
            if (isPoor || (!IsPrivate() && !Below(12))) Leave(i);
        } else if (seat.player.trusteeship() || isPoor || isGone) {
            SendHome(i, isPoor ? ePoor : eAbsent);
            Leave(i);
        }
    }
    if (mIsClosed) return;
    if (!HasPeople()) return Close();
    mPhase = eOpen;
    AnnounceNextRound();
    ChooseWanted();
    mPackets.clear();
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
    After(kReserved, [this] { Close(); });  // who comes back until then still sees how it ended
}

// --- Table: clocks

void Table::Ask(int i, double seconds) {
    Stop(i);
    Seat& seat = mSeats[i];
    seat.time = seconds;
    const bool isAbsent = seat.player.trusteeship();
    const double thinks = std::min(seconds * 0.8, 0.8 + Below(22) * 0.1);
    seat.clock = After(isAbsent        ? Pace(kAbsentThinks)
                       : seat.isSimple ? Pace(thinks)
                                       : seconds,
                       [this, i] {
                           mSeats[i].clock = 0;
                           mSeats[i].isSimple ? OnThought(i) : TimeUp(i);
                       });
}

void Table::Stop(int seat) {
    if (const uint64_t clock = std::exchange(mSeats[seat].clock, 0)) Cancel(clock);
}

void Table::TimeUp(int seat) {
    if (++mSeats[seat].missed >= kMissedTurns) SetAbsent(seat, true);
    auto isGone = [](const Seat& s) { return s.IsFree() || s.player.trusteeship(); };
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
    if (seat.clock) Ask(i, seat.time);
}

uint64_t Table::After(double seconds, std::function<void()> f) {
    return mTables->mHost.After(seconds, [self = std::weak_ptr(mSelf), f = std::move(f)] {
        if (auto table = self.lock(); table && !(*table)->mIsClosed) f();
    });
}

void Table::Cancel(uint64_t timer) {
    mTables->mHost.Cancel(timer);
}

double Table::Pace(double seconds) const {
    return seconds / mTables->mPace;
}

int64_t Table::GetTime() const {
    return mTables->GetTime();
}

// --- Table: money

void Table::SetMoney(Seat& seat, int64_t money) {
    const auto sum = static_cast<int32_t>(money);
    seat.player.set_gold(sum);
    if (mGame->money == eGems) seat.player.set_gem(sum);
    if (mGame->money == eChips) seat.player.set_prixscore(sum);
}

void Table::LookAtAccount(Seat& seat) {
    const auto player = seat.isSimple || seat.IsFree() ? std::nullopt : mTables->mPlayers.Find(seat.Role());
    if (!player) return;
    if (!HasOwnPurse(seat)) return SetMoney(seat, MoneyOf(*player, mGame->money));
    seat.player.mutable_headinfo()->set_gold(player->gold());
}

/// Bought, collected or spent beside the game.
void Table::FollowAccount(int i) {
    if (mIsPaying) return;
    auto getAll = [&] { return MakeMoney(mSeats[i].player, mGame->buyIn).gold(); };
    const int before = getAll();
    LookAtAccount(mSeats[i]);
    if (getAll() != before && mSeats[i].hasEntered && TellsAccount()) TellMoney(i);
}

bool Table::PayAccount(const std::string& role, int64_t money) {
    auto part = [&](eMoney kind) { return mGame->money == kind ? money : 0; };
    mIsPaying = true;
    const bool isPaid = mTables->mPlayers.Pay(role, part(eGold), part(eGems), part(eChips));
    mIsPaying = false;
    return isPaid;
}

bool Table::Pay(const std::string& role, int64_t money) {
    const auto found = std::ranges::find(mSeats, role, &Seat::Role);
    Seat* seat = found == mSeats.end() ? nullptr : &*found;
    if (seat && HasOwnPurse(*seat)) {
        const int64_t has = seat->player.gold() + money;
        if (has < 0) return false;
        if (!seat->isSimple) {  // what lies here is still part of the account
            mTables->mPlayers.Hold(role, 0);
            if (!PayAccount(role, money)) return false;
            mTables->mPlayers.Hold(role, has);
        }
        SetMoney(*seat, has);
        auto& head = *seat->player.mutable_headinfo();
        if (mGame->buyIn) head.set_gold(static_cast<int32_t>(head.gold() + money));
        LookAtAccount(*seat);
    } else {
        if (!PayAccount(role, money)) return false;
        if (seat) LookAtAccount(*seat);
    }
    mMoved += money;
    mPot -= money;
    return true;
}

void Table::BuyIn(int i, int64_t upTo) {
    Seat& seat = mSeats[i];
    LookAtAccount(seat);
    const int64_t has = seat.player.gold(), more = std::min<int64_t>(upTo, seat.player.headinfo().gold()) - has;
    if (!HasOwnPurse(seat) || more <= 0) return;
    SetMoney(seat, has + more);
    Hold(i, has + more);
    if (seat.hasEntered) OnMoney(i);
}

void Table::Hold(int i, int64_t money) {
    if (!mSeats[i].isSimple && !mSeats[i].IsFree()) mTables->mPlayers.Hold(mSeats[i].Role(), money);
}

void Table::TellMoney(int i) {
    SendAll(CMD_S2C_GAME_GOLD_COIN_CHANGE, MakeMoney(mSeats[i].player, mGame->buyIn));
}

void Table::TakeEntries(int64_t money) {
    for (int i = 0; i < static_cast<int>(mSeats.size()); ++i)
        if (IsPlaying(i) && Take(i, money)) TellMoney(i);
}

int64_t Table::Take(int i, int64_t money) {
    LookAtAccount(mSeats[i]);
    money = std::min(money, GetMoney(i));
    if (money <= 0 || !Pay(mSeats[i].Role(), -money)) return 0;
    mPaidIn[mSeats[i].Role()] += money;
    return money;
}

int64_t Table::PayIn(int i, int64_t money) {
    const int64_t paid = Take(i, money);
    if (paid) OnMoney(i);
    return paid;
}

void Table::PayOut(const std::string& role, int64_t money) {
    if (money > 0 && Pay(role, std::min(money, mPot))) {
        const auto seat = std::ranges::find(mSeats, role, &Seat::Role);
        if (seat != mSeats.end()) OnMoney(static_cast<int>(seat - mSeats.begin()));
    }
    if (!mPot) mPaidIn.clear();
}

void Table::PayFromHouse(int64_t money) {
    mPot += money;
    mKept -= money;
}

int64_t Table::KeepShare(int percent) {
    const int64_t share = mPot * percent / 100;
    mPot -= share;
    mKept += share;
    if (!mPot) mPaidIn.clear();
    return share;
}

void Table::CountGame(const std::string& role, bool hasWon, int64_t money) {
    auto player = mTables->mPlayers.Find(role);
    if (!player) return;  // a simple player
    hasWon ? player->set_win(player->win() + 1) : player->set_lost(player->lost() + 1);
    if (hasWon) player->set_winmax(static_cast<int32_t>(std::max<int64_t>(player->winmax(), money)));
    player->set_exp(player->exp() + (hasWon ? 20 : 10));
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
    truth.pot = mPot;
    truth.kept = mKept;
    truth.moved = mMoved;
    for (const Seat& seat : mSeats) {
        if (!seat.hasEntered) continue;
        truth.money[seat.Role()] = seat.player.gold();
        truth.names[seat.Role()] = seat.player.headinfo().name();
    }
    Tell(truth);
    return truth;
}

// --- Table: talk

void Table::Post(const SeatSet& seats, eMsgId id, const google::protobuf::Message& message, bool isKept) {
    const std::string body = Encode(message).value_or("");
    for (size_t i = 0; i < mSeats.size(); ++i)
        if (seats[i] && mSeats[i].link && mSeats[i].hasEntered) mSeats[i].link->Send(Frame{id, 0, 0, body});
    if (isKept && mPhase != eOpen) mPackets.push_back({id, body, seats});
}

void Table::Send(int seat, eMsgId id, const google::protobuf::Message& message) {
    Post(Only(seat), id, message);
}

void Table::SendAll(eMsgId id, const google::protobuf::Message& message, int except) {
    Post(except < 0 ? All() : All().reset(except), id, message);
}

void Table::SendWatchers(eMsgId id, const google::protobuf::Message& message) {
    SeatSet seats = All();
    for (size_t i = 0; i < mSeats.size(); ++i)
        if (IsPlaying(static_cast<int>(i))) seats.reset(i);
    Post(seats, id, message);
}

void Table::SendOnce(int seat, eMsgId id, const google::protobuf::Message& message) {
    Post(Only(seat), id, message, false);
}

void Table::SendAllOnce(eMsgId id, const google::protobuf::Message& message) {
    Post(All(), id, message, false);
}

void Table::Answer(int i, const Frame& ask, eMsgId id, const google::protobuf::Message& message, eServerError error) {
    if (mSeats[i].link) mSeats[i].link->Answer(ask, id, message, error);
    if (!error && mPhase != eOpen) mPackets.push_back({id, Encode(message).value_or(""), Only(i)});
}

bool Table::MaySpeak(int seat) {
    return mSeats[seat].patience.Allows(mTables->mHost.Now());
}

/// Every other word finds an answer. Whose it is must not change the cards: no random numbers here.
void Table::Reply() {
    if (++mWords % 2) return;
    After(Pace(2), [this] {
        for (int n = 0; n < std::ssize(mSeats); ++n) {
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
    if (auto denied = mTables->mDenied.find(frame.id); denied != mTables->mDenied.end() && denied->second) {
        --denied->second;
        const auto answer = static_cast<eMsgId>(static_cast<int>(frame.id) + 1);  // as all of them are numbered
        return mSeats[i].link->Answer(frame, answer, gin::common::EmptyMessage(), eNotAllowed);
    }
    switch (frame.id) {
        case CMD_C2S_GAME_QUIT: {
            mSeats[i].link->Answer(frame, CMD_S2C_GAME_QUIT, gin::game::QuitRsp());
            return Leave(i);
        }
        case CMD_C2S_GAME_CHAT: {
            gin::game::RoomChat chat;
            if (!frame.Read(chat) || !IsFit(chat.messagecontext(), kLongestLine) || !MaySpeak(i)) return;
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
                if (!price || !mTables->mPlayers.Pay(emoji.id(), -price)) return;
            }
            SendAllOnce(CMD_S2C_GAME_DYNAMIC_CHAT, emoji);
            return Reply();
        }
        case CMD_C2S_GAME_SWITCH_TABLE:
            return mTables->Switch(*this, i, frame);
        case CMD_C2S_GAME_CHANGE_TRUSTEESHIP: {
            gin::game::C2SChangeTrusteeShip change;
            if (frame.Read(change)) SetAbsent(i, change.state());
            return;
        }
        case CMD_C2S_GAME_PRIVATE_GAME_BEGIN:
            if (mSeats[i].Role() != mDetail.host() || Count() < mGame->least) return;
            mIsStarted = true;
            return Gather();
        case CMD_C2S_GAME_PRIVATE_GAME_KICK: {
            gin::game::PrivateGameKick kick;
            if (mSeats[i].Role() == mDetail.host() && frame.Read(kick)) Kick(kick.role_id());
            return;
        }
        default: {
            const uint64_t clock = mSeats[i].clock;
            OnFrame(i, frame);
            if (clock && mSeats[i].clock != clock) mSeats[i].missed = 0;
        }
    }
}

// --- Tables

Tables::Tables(Host& host, Players& players, uint64_t seed)
    : mHost(host),
      mPlayers(players),
      mSeed(seed),
      mStart(static_cast<double>(std::time(nullptr)) - host.Now()),
      mGames(KnownGames()) {}

Tables::~Tables() {
    for (auto& [id, table] : mTables) table->Close();
}

int64_t Tables::GetTime() const {
    return static_cast<int64_t>((mStart + mHost.Now()) * 1000);
}

const Game* Tables::Find(int gameType) const {
    auto i = mGames.find(gameType);
    return i == mGames.end() ? nullptr : &i->second;
}

Table* Tables::FindTable(int64_t id) const {
    auto i = mTables.find(id);
    return i == mTables.end() || i->second->mIsClosed ? nullptr : i->second.get();
}

Table* Tables::FindTable(const LinkPtr& link, int& seat) const {
    auto* chair = static_cast<const Chair*>(link->mUser.get());
    if (!chair) return nullptr;
    seat = chair->seat;
    return FindTable(chair->table);
}

std::optional<Tables::Place> Tables::FindPlace(const std::string& role) const {
    for (auto& [id, table] : mTables)
        for (auto& seat : table->mSeats)
            if (seat.Role() == role && !seat.isDone) return Place{id, table->mDetail};
    return {};
}

void Tables::CancelMatch(const std::string& role) {
    for (auto& [id, table] : mTables)
        for (int i = 0; i < std::ssize(table->mSeats); ++i)
            if (table->mSeats[i].Role() == role && !table->mSeats[i].hasEntered) table->Leave(i);
}

eServerError Tables::Match(const std::string& role, const Wish& wish, Place& found) {
    if (auto place = FindPlace(role)) {
        found = std::move(*place);
        return eDone;
    }
    const auto player = mPlayers.Find(role);
    if (!player) return eNotAllowed;
    Choice choice;
    if (const eServerError error = FindSeat(*player, wish, nullptr, choice)) return error;
    auto [table, seat] = choice;
    table->Sit(seat, *player);
    table->mSeats[seat].reserved = table->After(kReserved, [table = table, seat = seat] {
        if (!table->mSeats[seat].hasEntered) table->Leave(seat);
    });
    found = {table->mId, table->mDetail};
    return eDone;
}

/// Whoever knows a private table's number may come: it can't be guessed, nor reckoned from others. Public tables keep
/// to small numbers.
static int64_t MakeSecretNumber() {
    std::random_device dice;
    return int64_t{1} << 52 | int64_t{dice() & 0xFFFFF} << 32 | dice();
}

/// A free seat that fits, at a new table when need be.
eServerError Tables::FindSeat(const Players::Info& player, const Wish& wish, const Table* except, Choice& choice) {
    const Game* game = Find(wish.detail.game_type());
    if (!game) return eNoSuchGame;
    const bool isJoining = wish.isPrivate && wish.privateId > 1;
    Table* table = isJoining ? FindTable(wish.privateId) : nullptr;
    if (isJoining && (!table || table->mGame != game)) return eTableClosed;
    if (!isJoining && (wish.stake < 0 || wish.stake >= static_cast<int>(game->stakes.size()))) return eNoSuchGame;
    const Game::Stake& stake = table ? *table->mStake : game->stakes[wish.stake];
    const int64_t money = MoneyOf(player, game->money);
    if (money < stake.least) return eTooPoor;
    // Friends play with friends, and who has grown rich at a table may go on at its like.
    if (money > stake.most && !wish.isPrivate && !except) return eNoSuchGame;

    auto findFree = [&](const Table& t) {
        const auto seat = std::ranges::find_if(t.mSeats, &Table::Seat::IsFree);
        const bool isOpen = !t.mIsClosed && t.mPhase != Table::eOver && t.IsJoinable() && seat != t.mSeats.end();
        return isOpen ? static_cast<int>(seat - t.mSeats.begin()) : -1;
    };
    if (isJoining) {
        choice = {table, findFree(*table)};
        return choice.seat < 0 ? eTableFull : eDone;
    }
    if (!wish.isPrivate) {
        for (auto& [id, t] : mTables) {  // nobody likes to come in the middle of a round
            const auto &has = t->mDetail, &wants = wish.detail;
            const bool fits = has.knock_gin() == wants.knock_gin() && has.score() == wants.score();
            if (t.get() == except || t->mStake != &stake || !fits || t->IsPrivate()) continue;
            if (t->IsRunning() && game->newcomers == Game::eWaits) continue;
            choice = {t.get(), findFree(*t)};
            if (choice.seat >= 0) return eDone;
        }
    }
    auto made = game->make();
    table = made.get();
    table->mTables = this;
    table->mGame = game;
    table->mStake = &stake;
    ++mLastId;
    table->mId = wish.isPrivate ? MakeSecretNumber() : ++mLastNumber;
    table->mDetail = wish.detail;
    table->mDetail.set_point2glod(stake.bet);
    if (wish.isPrivate) table->mDetail.set_host(player.roleid());
    table->mSeats.resize(game->seats);
    std::seed_seq seed{mSeed, static_cast<uint64_t>(mLastId)};
    table->mRandom.seed(seed);
    table->ChooseWanted();
    mTables[table->mId] = std::move(made);
    if (!wish.isPrivate) {
        table->After(kLonely, [table] {
            if (table->mRound || table->Count() >= table->mGame->least) return;
            table->SendAll(CMD_S2C_GAME_MATCH_TIMEOUT, gin::common::EmptyMessage());
            table->Close();
        });
    }
    for (int i = 0; game->newcomers == Game::ePlays && i < mCrowd * game->crowd; ++i)
        table->AddSimplePlayer();  // it has long begun
    choice = {table, findFree(*table)};
    return choice.seat < 0 ? eTableFull : eDone;
}

void Tables::Switch(Table& from, int seat, const Frame& ask) {
    const LinkPtr link = from.mSeats[seat].link;
    const std::string role = from.mSeats[seat].Role();
    const auto* game = from.mGame;
    Wish wish;
    wish.detail = from.mDetail;
    wish.stake = static_cast<int>(from.mStake - game->stakes.data());
    auto refuse = [&](eServerError error) {
        link->Answer(ask, CMD_S2C_GAME_SWITCH_TABLE, gin::game::SwitchTableRsp(), error);
    };
    if (from.IsPrivate()) return refuse(eNotUnderstood);
    if (!from.IsJoinable()) return refuse(eHasBegun);
    const auto& player = from.mSeats[seat].player;
    if ((game->buyIn ? player.headinfo().gold() : from.GetMoney(seat)) < from.mStake->least) {
        gin::game::SwitchTableMoneystat poor;
        poor.set_moneystat(0);
        return link->Answer(ask, CMD_S2C_GAME_SWITCH_TABLE_NO_MONEY, poor);
    }
    from.Leave(seat);
    const auto account = mPlayers.Find(role);
    Choice choice;
    if (!account || FindSeat(*account, wish, &from, choice))  // leaving has cost too much
        return link->Send(CMD_S2C_GAME_NO_ENOUGH_MONEY, gin::common::EmptyMessage());
    Table& to = *choice.table;
    to.Sit(choice.seat, *account);
    to.Welcome(choice.seat, link);
    gin::game::SwitchTableRsp answer;
    answer.set_gameid(to.mId);
    to.AddPlayers(*answer.mutable_game_data());
    link->Answer(ask, CMD_S2C_GAME_SWITCH_TABLE, answer);
    to.Arrive(choice.seat, false);
}

void Tables::Invite(int64_t id, const Players::Info& guest) {
    Table* table = FindTable(id);
    if (!table) return;
    table->After(table->Pace(2 + table->Below(4)), [table, guest] {
        const bool isHere = std::ranges::count(table->mSeats, guest.roleid(), &Table::Seat::Role);
        // The last seat is for people, who take longer to come.
        const bool hasRoom = table->Count() == 1 || std::ranges::count_if(table->mSeats, &Table::Seat::IsFree) > 1;
        if (isHere || !hasRoom || table->mPhase != Table::eOpen) return;
        table->AddSimplePlayer(guest);
    });
}

void Tables::LookAtAccount(const std::string& role) {
    for (auto& [id, table] : mTables)
        for (int i = 0; i < std::ssize(table->mSeats); ++i)
            if (table->mSeats[i].Role() == role) table->FollowAccount(i);
}

void Tables::CloseForMaintenance(const std::string& text) {
    gin::game::MaintenanceInfo info;
    info.set_maintenancemsg(text);
    for (auto& [id, table] : mTables) {
        for (auto& seat : table->mSeats)
            if (seat.link) seat.link->Send(CMD_S2C_GAME_MAINTENANCE, info, 0, eMaintenance);
        table->Close();
    }
}

std::vector<Table::Truth> Tables::GetTruth() const {
    std::vector<Table::Truth> all;
    for (auto& [id, table] : mTables)
        if (!table->mIsClosed) all.push_back(table->GetTruth());
    return all;
}

void Tables::Handle(const LinkPtr& link, const Frame& frame) {
    if (frame.id == CMD_C2S_GAME_ENTER) return Enter(link, frame);
    int seat = 0;
    Table* table = FindTable(link, seat);
    if (frame.id == CMD_C2S_GAME_KEEPALIVE) {
        gin::common::KeepAlive beat;
        gin::common::KeepAliveRsp answer;
        if (frame.Read(beat)) answer.set_client_utc_time(beat.client_utc_time());
        link->Answer(frame, CMD_S2C_GAME_KEEPALIVE, answer);
    } else if (table) {
        table->Handle(seat, frame);
    } else if (frame.id == CMD_C2S_GAME_QUIT) {  // their table has ended, and some clients wait for the answer
        link->Answer(frame, CMD_S2C_GAME_QUIT, gin::game::QuitRsp());
    }
}

void Tables::Enter(const LinkPtr& link, const Frame& ask) {
    gin::game::EnterGame enter;
    gin::game::EnterGameRsp answer;
    auto refuse = [&](eServerError error) { link->Answer(ask, CMD_S2C_GAME_ENTER, answer, error); };
    if (!ask.Read(enter)) return refuse(eNotUnderstood);
    const std::string role = mPlayers.FindToken(enter.token(), std::time(nullptr));
    if (role.empty()) return refuse(eNotAllowed);
    Table* table = FindTable(enter.gameid());
    if (!table) return refuse(eTableClosed);
    const auto found = std::ranges::find(table->mSeats, role, &Table::Seat::Role);
    if (found == table->mSeats.end()) return refuse(eNoSeat);

    const int seat = static_cast<int>(found - table->mSeats.begin());
    if (!found->hasEntered && !table->IsJoinable()) {  // those who are here have paid for the whole game
        table->Leave(seat);
        return refuse(eHasBegun);
    }
    LinkClosed(link);  // to where it led before
    const bool isBack = table->Welcome(seat, link);
    table->Greet(seat, ask, isBack);
    table->Arrive(seat, isBack);
}

void Tables::LinkClosed(const LinkPtr& link) {
    int seat = 0;
    if (Table* table = FindTable(link, seat)) {
        table->mSeats[seat].link.reset();
        table->mSeats[seat].lost = mHost.Now();
    }
}

}  // namespace cr::standin
