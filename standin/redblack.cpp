/*
 * Runs a table where everybody bets on black, red or luck at the same time. AnnounceRound clears
 * the last round's bets, and BeginRound sets mEnd and starts Second, which repeats about once a
 * second, lets the crowd bet and sends the totals, until it calls Result to deal, pay and settle.
 * Bets are kept by role, not by seat, so they outlast a player's leaving. A seated player's stake
 * is only held; OnLeave moves it into the pot and Greet takes it back out. Both do so only while
 * mEnd is set, and Bet needs it too.
 */
#include <algorithm>
#include <cmath>
#include <deque>
#include <numeric>
#include <set>

#include "cards/pack.h"
#include "contracts/game_redblack.pb.h"
#include "contracts/game_table.pb.h"
#include "standin/tables.h"

namespace cr::standin {
namespace {

using enum eMsgId;
using gin::game::Statenotify;

constexpr int kChipValues[] = {50, 100, 500, 1000, 5000};
constexpr int kMostBets = 50'000;   // of one player in a round: who has less may still put one more chip
constexpr int kWait = 12;           // seconds to bet
constexpr double kOpening = 2.5;    // clients show the hands being dealt first
constexpr double kLate = 2.5;       // clients count whole seconds: what they send until then was in time
constexpr double kBetsResult = 14;  // what clients need to show it
constexpr double kTurned = 6.5;     // until then, they turn the cards
constexpr size_t kRemembered = 20, kListed = 50;

// Black, red and luck are also block numbers in Person::chips, and 1 - side turns black into red
// and back; eNoSide must not be used as a block.
enum eArea { eBlack, eRed, eLuck, eNoSide };

/// Three cards, the stronger the higher: the kind, then its cards.
struct Hand {
    // The order is the ranking, the index into kPays and the card type sent to clients, so a kind
    // cannot be moved alone.
    enum eKind { eHigh, ePair, eColor, eSequence, ePureSequence, eSet };
    std::vector<CardValue> cards;
    std::array<int, 4> worth{};

    explicit Hand(std::vector<CardValue> c) : cards(std::move(c)) {
        std::array<int, 3> r{};
        for (size_t i = 0; i < 3; ++i) {
            const int rank = GinVodiUtil::GetRank(cards[i]);
            r[i] = rank == 1 ? 14 : rank;
        }
        std::ranges::sort(r, std::greater());
        const bool isColor = std::ranges::all_of(
            cards, [&](int c) { return GinVodiUtil::GetSuit(c) == GinVodiUtil::GetSuit(cards[0]); });
        // Ace, three, two is not a run of neighbours once the ace is 14. Its second figure is 3,
        // so it ranks below ace-king-queen (14, 13) and above king-queen-jack (13, 12).
        const bool isLow = r == std::array{14, 3, 2};
        const bool isSequence = isLow || (r[0] == r[1] + 1 && r[1] == r[2] + 1);
        // The ranks are sorted, so equal ends mean three alike. Sequences come before colours, or
        // a pure sequence would be taken for a mere colour. In a pair the middle card always
        // belongs to it: king, nine, nine gives {ePair, 9, 13}.
        if (r[0] == r[2])
            worth = {eSet, r[0]};
        else if (isSequence)
            worth = {isColor ? ePureSequence : eSequence, r[0], isLow ? 3 : r[1]};
        else if (isColor)
            worth = {eColor, r[0], r[1], r[2]};
        else if (r[0] == r[1] || r[1] == r[2])
            worth = {ePair, r[1], r[0] == r[1] ? r[2] : r[0]};
        else
            worth = {eHigh, r[0], r[1], r[2]};
    }
    int GetKind() const { return worth[0]; }
    /// What a chip on luck brings when this hand wins, itself included.
    int GetLuck() const {
        constexpr int kPays[] = {0, 2, 3, 4, 6, 11};
        // A pair of eights brings nothing, a pair of nines or better 2 chips for 1.
        return worth[0] == ePair && worth[1] < 9 ? 0 : kPays[worth[0]];
    }
};

/// Everybody bets at once on which of two hands wins. Stakes stay on the accounts until the result is there: what
/// clients count down from then is the same for all, whenever they came.
class RedBlack : public Table {
private:
    void BeginRound() override;
    void OnFrame(int seat, const Frame& frame) override;
    void OnThought(int) override {}
    void OnTimeUp(int) override {}
    int OnLeave(int seat) override;
    void OnArrive(int seat) override;
    void Greet(int seat, const Frame&, bool) override;
    void TellNewcomer(int seat) override;
    void TellLeft(const gin::game::LeaveTable&) override {}
    double AnnounceRound() override;
    void AnnounceNextRound() override;
    void OnMoney(int) override {}
    void Tell(Truth& truth) const override;

    struct Person {
        // Counts of chips, not money, in cell area * 5 + chip: two chips of 500 on red are a 2 in
        // cell 7.
        std::array<int, 15> chips{};  // of this round, by area and value
        int side = eNoSide;
        // Both are totals over all areas, and won includes the stake that comes back.
        int64_t staked = 0, won = 0;
        bool hasPaid = false;                          // has left: the stake is in the pot
        std::deque<std::pair<int64_t, int64_t>> past;  // staked and won in the last rounds
        int64_t Sum(int64_t std::pair<int64_t, int64_t>::*what) const {
            return std::accumulate(past.begin(), past.end(), int64_t{0},
                                   [&](auto sum, auto& p) { return sum + p.*what; });
        }
        // A round counts only if it brought more than all that was staked in it: 150 staked and
        // 100 back is no win.
        int CountWins() const {
            return static_cast<int>(std::ranges::count_if(past, [](auto& p) { return p.second > p.first; }));
        }
    };

    bool Bet(int seat, int area, int chip);
    void Second();
    void CrowdBets();
    void SendBets(int seat);
    void Result();
    std::pair<Hand, Hand> Deal();
    void Remember();
    void Rank();
    void SendShow(int seat);
    void SendTurn(Statenotify::GameStatus status);
    void SendList(int seat);
    std::array<std::string, 8> GetSlots(int seat) const;
    std::vector<int> GetPlayers() const;
    // Null for a role with no entry, such as the empty role of an unfilled rank. The pointer holds
    // until AnnounceRound erases the entry.
    const Person* Find(const std::string& role) const {
        const auto i = mPeople.find(role);
        return i == mPeople.end() ? nullptr : &i->second;
    }

    std::map<std::string, Person> mPeople;  // by role, also those who left a running round
    std::array<gin::common::PlayerInfo, 6> mRanked;
    std::deque<std::pair<bool, int>> mPast;  // whether black won, and with what
    int64_t mEnd = 0;                        // of the bets, as clients count; 0: they are not open
    double mMood = 0;                        // the crowd bets in waves
};

std::vector<int> RedBlack::GetPlayers() const {
    std::vector<int> players;
    for (int i = 0; i < std::ssize(GetSeats()); ++i)
        if (GetSeats()[i].hasEntered) players.push_back(i);
    return players;
}

// --- A round

/// The table has long been open when the first client comes.
void RedBlack::Remember() {
    while (mPast.size() < kRemembered) {
        const auto [black, red] = Deal();
        // std::max returns a reference to one of the two hands, which is why comparing addresses
        // tells whether black won.
        const Hand& winner = std::max(black, red, [](auto& a, auto& b) { return a.worth < b.worth; });
        mPast.emplace_back(&winner == &black, winner.GetKind());
    }
    for (int i : GetPlayers()) {
        if (!GetSeats()[i].isSimple) continue;
        Person& p = mPeople[GetSeats()[i].Role()];
        for (int n = Below(kRemembered); n > 0; --n) {
            // One to six chips of at most 1000, and the round either lost or paid double: 3 chips
            // of 500 give 1500 staked and 0 or 3000 won.
            const int64_t stake = kChipValues[Below(4)] * (1 + Below(6));
            p.past.emplace_back(stake, Below(2) * 2 * stake);
        }
    }
    Rank();
}

/// The three richest, and the three who won most of late. Of simple players who look alike, one is enough.
void RedBlack::Rank() {
    std::vector<int> players = GetPlayers();
    std::set<int> faces;
    std::set<std::string> names;
    // Fills three places of mRanked. The sets of faces and names live outside, so the second call
    // also avoids looks that the first has taken.
    auto take = [&](size_t to, auto worth) {
        std::ranges::stable_sort(players, std::greater(), worth);
        std::vector<int> others = players;
        for (size_t i = 0; i < 3; ++i) {
            auto next = std::ranges::find_if(others, [&](int seat) {
                const Seat& s = GetSeats()[seat];
                const auto& head = s.player.headinfo();
                return !s.isSimple || (!faces.contains(head.icon()) && !names.contains(head.name()));
            });
            // If only lookalikes are left, the best of them is taken after all; if nobody is left,
            // the place gets a blank player with an empty role.
            if (next == others.end()) next = others.begin();
            mRanked[to + i] = next == others.end() ? gin::common::PlayerInfo() : GetSeats()[*next].player;
            if (next == others.end()) continue;
            faces.insert(mRanked[to + i].headinfo().icon());
            names.insert(mRanked[to + i].headinfo().name());
            others.erase(next);
        }
        // With fewer than six the same person may stand in both groups, which Result has to allow
        // for when it works out the rest.
        if (players.size() >= 6) players = others;  // other people on the other side
    };
    take(0, [&](int i) { return GetMoney(i); });
    take(3, [&](int i) {
        const Person* p = Find(GetSeats()[i].Role());
        return p ? p->Sum(&std::pair<int64_t, int64_t>::second) - p->Sum(&std::pair<int64_t, int64_t>::first) : 0;
    });
}

void RedBlack::SendShow(int seat) {
    gin::game::BeginGameShow show;
    for (size_t i = 0; i < mRanked.size(); ++i) {
        auto& player = i < 3 ? *show.add_richmanlist() : *show.add_winmanlist();
        *player.mutable_headinfo() = mRanked[i].headinfo();
        player.mutable_headinfo()->set_name(mRanked[i].headinfo().name());
        player.mutable_headinfo()->set_icon(mRanked[i].headinfo().icon());
        player.mutable_headinfo()->set_avator(mRanked[i].headinfo().avator());
        player.mutable_headinfo()->set_gold(mRanked[i].gold());
        player.set_roleid(mRanked[i].roleid());
        player.set_gem(mRanked[i].gem());
    }
    const auto black = std::ranges::count(mPast, true, &std::pair<bool, int>::first);
    // The message calls black blue. 13 black wins of 20 give 65, and with no past the two sides
    // are shown as even.
    show.set_bluewinrate(mPast.empty() ? 50 : static_cast<int>(black * 100 / std::ssize(mPast)));
    for (int chip : kChipValues) show.add_jettonpos(chip);
    show.set_waitbettime(kWait);
    show.set_maxbetlimit(kMostBets);
    SendOnce(seat, CMD_S2C_GAME_BLACKRED_SHOW, show);
}

void RedBlack::SendTurn(Statenotify::GameStatus status) {
    Statenotify turn;
    turn.set_status(status);
    if (status == Statenotify::GamePlayerBet) turn.set_betendtime(mEnd);
    turn.set_gameid(GetId());
    turn.set_gameround(GetRound());
    SendAll(CMD_S2C_GAME_BLACKRED_TURN, turn);
}

double RedBlack::AnnounceRound() {
    // Who is still seated keeps only the past; who has left was kept for the payout and goes now.
    for (auto i = mPeople.begin(); i != mPeople.end();) {
        const bool isHere = std::ranges::count(GetSeats(), i->first, &Seat::Role);
        i->second = {.past = std::move(i->second.past)};
        i = isHere ? std::next(i) : mPeople.erase(i);
    }
    Rank();
    for (int i : GetPlayers()) SendShow(i);
    return 0.5;
}

void RedBlack::BeginRound() {
    // In milliseconds, 14,500 from now. It must be set before SendTurn, which sends it.
    mEnd = GetTime() + static_cast<int64_t>((kWait + kOpening) * 1000);
    mMood = Below(100) * 0.06;
    SendTurn(Statenotify::GamePlayerBet);
    After(1, [this] { Second(); });
}

// With the start at 0, bets end at 14,500 and last is 17,000. The crowd bets after 2,500 and
// before 14,500, other players may until 17,000, and then Result takes over without another After.
void RedBlack::Second() {
    const int64_t now = GetTime(), last = mEnd + static_cast<int64_t>(kLate * 1000);
    if (now < mEnd && now > mEnd - kWait * 1000) CrowdBets();
    for (int i : GetPlayers()) SendBets(i);
    if (now >= last) return Result();
    After(std::min(1., static_cast<double>(last - now) / 1000), [this] { Second(); });
}

void RedBlack::CrowdBets() {
    mMood += 0.9;
    // Between 12 and 57; in the half of the wave where the sine is negative it stays at 12.
    const int eager = 12 + static_cast<int>(45 * std::max(0., std::sin(mMood)));  // per cent who bet in this second
    for (int i : GetPlayers()) {
        if (!GetSeats()[i].isSimple || Below(100) >= eager) continue;
        Person& p = mPeople[GetSeats()[i].Role()];
        const int favourite =
            mPast.empty() || Below(3) ? Below(2) : !mPast.back().first;  // some follow the last winner
        // One time in six it is luck. Otherwise they stay on the side already chosen, since Bet
        // would refuse the other.
        const int area = Below(6) == 0 ? static_cast<int>(eLuck) : p.side != eNoSide ? p.side : favourite;
        // The chip is lowered until eight of it are covered: with 30,000, a 5000 is too big and a
        // 1000 will do. The smallest is not checked here, as Bet refuses what the account cannot
        // cover.
        int chip = Below(5);
        while (chip && int64_t{kChipValues[chip]} * 8 > GetMoney(i)) --chip;
        for (int n = 1 + Below(3); n > 0; --n) Bet(i, area, chip);
    }
}

bool RedBlack::Bet(int seat, int area, int chip) {
    // Area and chip can come straight from a client's message and become indexes below, so their
    // ranges are checked first.
    if (!mEnd || area < 0 || area > eLuck || chip < 0 || chip >= std::ssize(kChipValues)) return false;
    if (GetTime() > mEnd + static_cast<int64_t>(kLate * 1000)) return false;
    Person& p = mPeople[GetSeats()[seat].Role()];
    // The limit is tested before the chip is added: with 49,950 staked one more 5000 still passes,
    // if the account covers 54,950.
    if (p.staked >= kMostBets || p.staked + kChipValues[chip] > GetMoney(seat)) return false;
    // Luck goes with either side, but black and red exclude each other for the round.
    if (area != eLuck && p.side != eNoSide && p.side != area) return false;
    if (area != eLuck) p.side = area;
    ++p.chips[static_cast<size_t>(area * 5 + chip)];
    p.staked += kChipValues[chip];
    Hold(seat, p.staked);
    return true;
}

/// Who stands where for a player: the ranked, then the player, then all who have no seat.
std::array<std::string, 8> RedBlack::GetSlots(int seat) const {
    // Slot 7 stays empty and stands for the rest. The player may also be among the ranked, so a
    // role can appear more than once.
    std::array<std::string, 8> slots;
    for (size_t i = 0; i < mRanked.size(); ++i) slots[i] = mRanked[i].roleid();
    slots[6] = GetSeats()[seat].Role();
    return slots;
}

void RedBlack::SendBets(int seat) {
    if (GetSeats()[seat].isSimple) return;
    gin::game::TotalInfoPerSecond bets;
    const auto slots = GetSlots(seat);
    for (size_t i = 0; i < 7; ++i) {
        auto& record = *bets.add_richmanlist();
        record.set_roleid(slots[i]);
        const Person* p = Find(slots[i]);
        const int side = p ? p->side : eNoSide;
        for (size_t c = 0; c < 10; ++c) {
            // Ten figures per slot: the chips on the chosen side, then those on luck, so c = 7
            // reads cell 12. Without a side the first index would run past the array, which is why
            // the next line then gives 0 without reading it.
            const size_t cell = c < 5 ? static_cast<size_t>(side) * 5 + c : 5 + c;
            record.add_goldlist(!p || (c < 5 && side == eNoSide) ? 0 : p->chips[cell]);
        }
        record.set_betflag(side == eNoSide ? 2 : side);
    }
    std::array<int, 15> all{};
    for (auto& [role, p] : mPeople)
        for (size_t c = 0; c < all.size(); ++c) all[c] += p.chips[c];
    bets.mutable_blackareadgoldlist()->Add(all.begin(), all.begin() + 5);
    bets.mutable_redareadgoldlist()->Add(all.begin() + 5, all.begin() + 10);
    bets.mutable_luckyareadgoldlist()->Add(all.begin() + 10, all.end());
    Send(seat, CMD_S2C_GAME_BLACKRED_RAISE, bets);
}

/// Two hands of which one is stronger. Who was promised luck, or the opposite, gets it where they bet.
std::pair<Hand, Hand> RedBlack::Deal() {
    // Only seated players with a stake count. A promise above 0 lets their side win, one below 0
    // the other. Where several have one, the last seat decides, and if that player has bet on luck
    // alone the result is left open.
    int lucky = eNoSide;
    for (int i : GetPlayers())
        if (const Person* p = Find(GetSeats()[i].Role()); p && p->staked)
            if (const int promise = TakePromise(i)) lucky = promise > 0 || p->side == eNoSide ? p->side : 1 - p->side;
    // Draws until the hands differ and the wanted side wins, so Result need not handle a tie.
    for (;;) {
        const auto pack = ShuffledPacks(GetRandom(), 1, 0);
        Hand black({pack[0], pack[1], pack[2]}), red({pack[3], pack[4], pack[5]});
        if (black.worth == red.worth) continue;
        if (lucky == eNoSide || (black.worth > red.worth) == (lucky == eBlack)) return {black, red};
    }
}

void RedBlack::Result() {
    const auto [black, red] = Deal();
    const bool hasRedWon = red.worth > black.worth;
    const Hand& winner = hasRedWon ? red : black;
    // From here on Bet refuses, and OnLeave and Greet no longer move stakes.
    mEnd = 0;

    int64_t all = 0;
    Shares shares;
    for (auto& [role, p] : mPeople) {
        for (size_t c = 0; c < 5; ++c) {
            // If red wins with a pair of tens, 100 on red and 50 on luck bring 200 + 2 * 50 = 300;
            // chips on black bring nothing.
            p.won += int64_t{2} * kChipValues[c] * p.chips[(hasRedWon ? eRed : eBlack) * 5 + c];
            p.won += int64_t{winner.GetLuck()} * kChipValues[c] * p.chips[eLuck * 5 + c];
        }
        all += shares[role] = p.won;
    }
    for (int i : GetPlayers()) {
        const Person* p = Find(GetSeats()[i].Role());
        // A stake marked hasPaid is in the pot already and must not be paid in twice.
        if (!p || !p->staked || p->hasPaid) continue;
        Hold(i, 0);
        PayIn(i, p->staked);
    }
    // Stakes of 1000 on black and 300 on red fill the pot with 1300; if black wins, 2000 are due
    // and the house adds 700.
    if (all > GetPot()) PayFromHouse(all - GetPot());
    PayWinners(shares);
    for (auto& [role, p] : mPeople) {
        if (!p.staked) continue;
        CountGame(role, p.won > p.staked, p.won - p.staked);
        p.past.emplace_back(p.staked, p.won);
        if (p.past.size() > kRemembered) p.past.pop_front();
    }

    gin::game::BlackRedSettle settle;
    auto write = [](const Hand& hand, gin::game::CardInfo& to) {
        to.mutable_cards()->Add(hand.cards.begin(), hand.cards.end());
        to.set_cardtype(hand.GetKind());
    };
    write(black, *settle.mutable_bluecard());
    write(red, *settle.mutable_redcard());
    settle.set_winstate(hasRedWon);
    for (int i : GetPlayers()) {
        const auto slots = GetSlots(i);
        settle.clear_goldchange();
        int64_t others = all;
        for (size_t s = 0; s < 7; ++s) {
            const Person* p = Find(slots[s]);
            const int64_t won = p ? p->won : 0;
            // A role may fill several slots, but its winnings are taken off the rest only once:
            // the search tells whether an earlier slot had the same role.
            if (std::find(slots.begin(), slots.begin() + s, slots[s]) == slots.begin() + s) others -= won;
            settle.add_goldchange(static_cast<int32_t>(won));
        }
        settle.add_goldchange(static_cast<int32_t>(std::min<int64_t>(others, std::numeric_limits<int32_t>::max())));
        Send(i, CMD_S2C_GAME_BLACKRED_SETTLE, settle);
    }
    // Who looks at the past rounds must not see this one's winner before the cards are turned.
    After(Pace(kTurned), [this, won = std::pair(!hasRedWon, winner.GetKind())] {
        mPast.push_back(won);
        if (mPast.size() > kRemembered) mPast.pop_front();
    });
    EndRound(kBetsResult);
}

void RedBlack::AnnounceNextRound() {
    SendTurn(Statenotify::GameNextRound);
}

// --- People

void RedBlack::TellNewcomer(int seat) {
    if (!GetSeats()[seat].isSimple) return;
    // A crowd has its rich.
    const int64_t more = GetMoney(seat) * Below(1 + Below(60));
    PayFromHouse(more);
    PayOut(GetSeats()[seat].Role(), more);
}

/// The show is the answer. The round so far follows it.
void RedBlack::Greet(int seat, const Frame&, bool) {
    if (mPast.empty()) Remember();
    // Undoes OnLeave while the round is undecided: the stake returns to the account and is held
    // again, and Result will collect it like any other.
    if (const auto p = mPeople.find(GetSeats()[seat].Role()); mEnd && p != mPeople.end() && p->second.hasPaid) {
        PayOut(p->first, p->second.staked);
        Hold(seat, p->second.staked);
        p->second.hasPaid = false;
    }
    SendShow(seat);
}

void RedBlack::OnArrive(int seat) {
    if (mEnd) SendBets(seat);
}

/// The bets stay, and what they win is paid all the same.
int RedBlack::OnLeave(int seat) {
    const auto p = mPeople.find(GetSeats()[seat].Role());
    // Once the result is there nothing is left to pay, and a stake already in the pot is not paid
    // again.
    if (!mEnd || p == mPeople.end() || p->second.hasPaid) return 0;
    Hold(seat, 0);
    PayIn(seat, p->second.staked);
    p->second.hasPaid = true;
    return 0;
}

void RedBlack::SendList(int seat) {
    auto write = [this](int i, gin::game::PerPlayerInfo& to) {
        const auto& player = GetSeats()[i].player;
        *to.mutable_headinfo() = player.headinfo();
        to.set_playername(player.headinfo().name());
        to.set_goldnum(player.gold());
        const Person* p = Find(player.roleid());
        const int64_t bets = p ? p->Sum(&std::pair<int64_t, int64_t>::first) : 0;
        to.set_recentbetgoldnum(static_cast<int32_t>(std::min<int64_t>(bets, std::numeric_limits<int32_t>::max())));
        to.set_recentwinroundnum(p ? p->CountWins() : 0);
    };
    gin::game::BlackRedOtherPlayerList list;
    for (int i : GetPlayers()) {
        const std::string& role = GetSeats()[i].Role();
        if (role == mRanked[3].roleid()) write(i, *list.mutable_topwinplayer());
        if (role == mRanked[0].roleid()) write(i, *list.mutable_toprichplayer());
        if (role != mRanked[3].roleid() && role != mRanked[0].roleid()) write(i, *list.add_playerbetlist());
    }
    auto& bettors = *list.mutable_playerbetlist();
    // Sorting first means that the cut to 50 drops those who have bet least.
    std::ranges::sort(bettors, std::greater(), &gin::game::PerPlayerInfo::recentbetgoldnum);
    while (std::ssize(bettors) > static_cast<long>(kListed)) bettors.RemoveLast();
    SendOnce(seat, CMD_S2C_GAME_BLACKRED_RESPLAYERLIST, list);
}

void RedBlack::OnFrame(int seat, const Frame& frame) {
    if (frame.id == CMD_C2S_GAME_BLACKRED_BET) {
        gin::game::onceRaise bet;
        // A refused bet gets no answer of its own; clients see what counted in the next totals.
        if (frame.Read(bet)) Bet(seat, bet.type(), bet.index());
    } else if (frame.id == CMD_C2S_GAME_BLACKRED_REQPLAYERLIST) {
        SendList(seat);
    } else if (frame.id == CMD_C2S_GAME_BLACKRED_RECORD) {
        gin::game::BlackRedRecord record;
        for (auto [hasBlackWon, kind] : mPast) {
            record.add_blackwin(hasBlackWon);
            record.add_cardtype(kind);
        }
        SendOnce(seat, CMD_S2C_GAME_BLACKRED_RECORD, record);
    } else if (frame.id == CMD_C2S_REQ_PLAYER) {
        gin::common::PlayerInfo ask;
        if (!frame.Read(ask)) return;
        const auto found = std::ranges::find(GetSeats(), ask.roleid(), &Seat::Role);
        if (!ask.roleid().empty() && found != GetSeats().end()) SendOnce(seat, CMD_S2C_RESP_PLAYER, found->player);
    }
}

void RedBlack::Tell(Truth& truth) const {
    for (auto& [role, p] : mPeople) truth.cards[role] = {p.chips.begin(), p.chips.end()};
}

Game MakeRedBlack() {
    Game game;
    game.make = [] { return std::make_unique<RedBlack>(); };
    game.seats = 250;
    game.crowd = 6;
    game.least = 1;
    game.stakes = {{500, std::numeric_limits<int32_t>::max(), 0}};
    game.newcomers = Game::ePlays;
    return game;
}

const AddGame kRedBlack(7, MakeRedBlack());

}  // namespace
}  // namespace cr::standin
