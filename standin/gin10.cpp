/*
 * Plays gin for two over several rounds, until one player's total reaches the score of the table
 * or one leaves. BeginRound takes the entries once for a game and deals, and NextTurn passes the
 * turn or ends a round without a winner. A knock goes through Declare, which checks it, to Settle,
 * which counts it and then starts EndRound or EndGame. Read takes groups as a player made them,
 * while Lay has a strategy find them for regulars, defenders and arranged hands. The totals join
 * the rounds, and as long as there are none the table can be joined.
 */
#include "cards/pack.h"
#include "rummy/cards/gin_strategy.h"
#include "standin/rummy_table.h"

namespace cr::standin {
namespace {

using enum eMsgId;

constexpr int kKnock = 10, kBonus = 25, kUsualScore = 50;
constexpr double kGinDealing = 5, kBoard = 17, kLayoff = 1;  // what clients need to show things in peace

/// Gin with whatever card comes next.
constexpr CardValue kGinLucky[] = {17, 18, 19, 20, 37, 38, 39, 72, 73, 74};
/// Whatever card comes next, it can knock with at most 5 points, and has no gin.
constexpr CardValue kKnocking[] = {17, 18, 19, 20, 37, 38, 39, 40, 50, 67};

/// A hand on the table.
struct Laid {
    std::vector<CardGroup> melds;  // sequences from their lowest card on
    CardGroup dead;
    int GetPoints() const {
        int points = 0;
        // Ranks above 10 count 10, so loose cards of rank 12 and 3 make 13 points.
        for (CardValue card : dead) points += std::min(10, GinVodiUtil::GetRank(card));
        return points;
    }
};

// The cards must be sorted, as a run is checked against its first card. Values that follow each
// other aren't enough for a run, so the suit is compared too.
bool IsMeld(const CardGroup& cards) {
    const CardValue first = cards.front();
    bool isSet = cards.size() >= 3, isRun = isSet;
    for (size_t i = 1; i < cards.size(); ++i) {
        isSet &= GinVodiUtil::GetRank(cards[i]) == GinVodiUtil::GetRank(first);
        isRun &=
            cards[i] == first + static_cast<int>(i) && GinVodiUtil::GetSuit(cards[i]) == GinVodiUtil::GetSuit(first);
    }
    return isSet || isRun;
}

/// As the player grouped it.
Laid Read(std::vector<CardGroup> groups) {
    Laid laid;
    for (CardGroup& group : groups) {
        // Clients may send a run in any order; sorted, it is recognised by IsMeld and starts with
        // its lowest card. Groups that are no meld end up together among the loose cards.
        std::ranges::sort(group);
        if (IsMeld(group))
            laid.melds.push_back(group);
        else
            laid.dead.insert(laid.dead.end(), group.begin(), group.end());
    }
    return laid;
}

Laid Lay(const std::vector<CardValue>& cards) {
    VodiList hand;
    for (CardValue card : cards)
        hand.emplace_back(GinVodiData(card, 0));  // no wild rank: the global one is the client's
    AutoVodiStrategy strategy(kKnock);
    strategy.Begin(hand);
    strategy.Sort(true);
    strategy.End();
    std::map<int, CardGroup> groups;
    // The strategy marks each card with the tag of its group. Tag 0 holds the loose cards, and
    // every other tag becomes a meld.
    for (const VodiData& card : hand) groups[card.mTag].push_back(card.mValue);
    Laid laid;
    for (auto& [tag, group] : groups) {
        std::ranges::sort(group);
        tag ? laid.melds.push_back(group) : laid.dead.swap(group);
    }
    return laid;
}

/// What to give up of 11 cards, and how the others lie then.
std::pair<CardValue, Laid> GiveUp(const std::vector<CardValue>& cards) {
    std::pair<CardValue, Laid> best;
    int least = std::numeric_limits<int>::max();
    for (CardValue card : cards) {
        std::vector<CardValue> rest = cards;
        std::erase(rest, card);
        Laid laid = Lay(rest);
        // The factor 32 is above any rank, so the points left decide and the rank only breaks
        // ties. With 5 points left, giving up rank 12 costs 148 and rank 3 costs 157; 4 points
        // with rank 1 cost 127 and win.
        const int cost = laid.GetPoints() * 32 - GinVodiUtil::GetRank(card);  // of equals the highest goes
        if (cost >= least) continue;
        least = cost;
        best = {card, std::move(laid)};
    }
    return best;
}

class Gin10 : public RummyTable {
public:
    Gin10() : RummyTable(10, 20) {}

private:
    double AnnounceRound() override;
    void BeginRound() override;
    void NextTurn() override;
    std::vector<CardGroup> Arrange(const std::vector<CardValue>& cards) const override;
    void OnAsk(int seat, Player* p, const Frame& frame) override;
    void OnThought(int seat) override;
    void OnTimeUp(int seat) override;
    int OnLeave(int seat) override;
    void OnLeft() override;
    int GetPoints(const std::vector<CardGroup>& groups) const override { return Read(groups).GetPoints(); }
    void Tell(Truth& truth) const override {
        RummyTable::Tell(truth);
        for (auto& [role, points] : mTotals) truth.Add(role, {{"total", points}});
    }
    bool IsJoinable() const override { return mTotals.empty(); }

    bool Declare(Player& p, CardValue card, const std::vector<CardGroup>& groups);
    void Settle(const Player& declarer, Laid laid);
    void EndGame(const std::string& winner, bool isQuit);
    CardValue GetMarked(const Player& p) const;
    // With a limit of 0 a player can declare only without loose points.
    int GetLimit() const { return GetDetail().knock_gin() ? 0 : kKnock; }
    int GetJackpot() const { return GetDetail().point2glod() / 5; }

    // Also tells whether a game has begun: while it is empty, entries are still to be taken.
    std::map<std::string, int> mTotals;                     // of the game, by role
    std::map<int, gin::game::GinRummyRoundSettle> mResult;  // of the last round that was won, by seat
    gin::common::PlayerInfo mGone;                          // who left it
};

/// Nothing else tells how the game stands.
double Gin10::AnnounceRound() {
    for (auto& [seat, settle] : mResult) Remind(seat, CMD_S2C_GAME_GIN_ROUND_SETTLE, settle);
    return RummyTable::AnnounceRound();
}

void Gin10::BeginRound() {
    // Each pays the bet and a fifth of it as the jackpot: 1200 for a bet of 1000. Later rounds
    // find totals and take nothing.
    const int entry = GetDetail().point2glod() + GetJackpot();
    if (mTotals.empty()) {
        TakeEntries(entry);
        for (auto& seat : GetSeats()) mTotals[seat.Role()] = 0;
    }
    Deal(ShuffledPacks(GetRandom(), 1, 0), IsLuckToKnock() ? kKnocking : kGinLucky);
    gin::game::Begin begin;
    begin.set_joker(-1);
    begin.set_jackpot(GetJackpot());
    SendBegin(begin);
    // The round may be over, or another one running, when the dealing has been shown. The number
    // of the round keeps an old timer from passing the turn in a new one.
    After(Pace(kGinDealing), [this, round = GetRound()] {
        if (IsRunning() && GetRound() == round) NextTurn();
    });
}

void Gin10::NextTurn() {
    // The last two cards of the stock aren't played. The totals stay as they are.
    if (mStock.size() <= 2) {  // nobody wins
        SendAll(CMD_S2C_GAME_NO_CARD, gin::game::NoCard());
        return EndRound(4);
    }
    mTurn = 1 - mTurn;
    BeginTurn();
}

std::vector<CardGroup> Gin10::Arrange(const std::vector<CardValue>& cards) const {
    Laid laid = Lay(cards);
    laid.melds.push_back(laid.dead);
    return laid.melds;
}

void Gin10::OnAsk(int seat, Player* p, const Frame& frame) {
    if (frame.id != CMD_C2S_GAME_DECLARE) return;
    gin::game::Declare declare;
    // Whatever fails here gets the same refusal. A declaration that succeeds is answered by
    // Settle, to both players.
    if (!p || !IsTurn(*p) || !frame.Read(declare) || !Declare(*p, declare.declare(), ReadGroups(declare.groups())))
        Answer(seat, frame, CMD_S2C_GAME_DECLARE, gin::game::DeclareRsp(), eNotYourTurn);
}

bool Gin10::Declare(Player& p, CardValue card, const std::vector<CardGroup>& groups) {
    std::vector<CardValue> rest = p.cards;
    // Works on a copy, so a refusal leaves the hand as it was. The card must be in the hand after
    // picking, and the groups must match the cards that remain.
    if (!HasPicked(p) || !std::erase(rest, card) || !AreCards(groups, rest)) return false;
    Laid laid = Read(groups);
    if (laid.GetPoints() > GetLimit()) return false;
    Stop(p.seat);
    p.cards = std::move(rest);
    mPile.push_back(card);
    Settle(p, std::move(laid));
    gin::game::RivalDeclareShowTime show;  // clients show now what they were told before
    show.set_id(p.role);
    show.set_declarecard(card);
    SendAll(CMD_S2C_GAME_RIVAL_SHOWTIME, show);
    return true;
}

void Gin10::Settle(const Player& declarer, Laid laid) {
    // The comparison gives 1 when the first player declares and 0 otherwise, which is the index of
    // the other one.
    const Player& defender = mPlayers[&declarer == &mPlayers[0]];
    const Laid other = Lay(defender.cards);
    const bool isGin = laid.dead.empty();
    // The defender lays off what fits, one card making room for the next.
    std::vector<gin::game::GinJiesuanFixedItemData> layoffs;
    // Loses cards as they are laid off, while the first reading stays whole to be shown in the
    // settlement.
    Laid left = other;
    // Lays off one card and returns at once, because the erase changes the list that the loop
    // walks through. Starting over also finds cards that fit only now: with a run of 5, 6, 7 and
    // loose 9 and 8, the 8 goes first and then the 9.
    auto layOff = [&] {
        for (CardValue card : left.dead)
            for (size_t i = 0; i < laid.melds.size(); ++i)
                for (const bool isEnd : {false, true}) {
                    CardGroup with = laid.melds[i];
                    with.insert(isEnd ? with.end() : with.begin(), card);
                    if (!IsMeld(with)) continue;
                    laid.melds[i] = with;
                    std::erase(left.dead, card);
                    auto& layoff = layoffs.emplace_back();
                    layoff.set_data(card);
                    layoff.set_group_index(static_cast<int>(i));
                    layoff.set_dir(isEnd);
                    return true;
                }
        return false;
    };
    // Copied before cards are laid off: clients get the melds as declared, and the added cards in
    // a list of their own.
    const std::vector<CardGroup> melds = laid.melds;
    // Nothing can be laid off against gin.
    while (!isGin && layOff()) {
    }

    const int points = laid.GetPoints(), otherPoints = left.GetPoints();
    // With 6 against 16 the declarer gets 10. With 8 against 5 the defender gets 3 and the bonus
    // of 25, so 28. Equal points also go to the defender, for the bonus alone. Gin against 30
    // brings 55.
    const bool hasWon = isGin || points < otherPoints;
    const bool hasBonus = isGin || !hasWon;  // also for who had less than the one who knocked
    const Player& winner = hasWon ? declarer : defender;
    mTotals[winner.role] += std::abs(otherPoints - points) + kBonus * hasBonus;
    mDealer = winner.role;
    const int score = GetDetail().score() > 0 ? GetDetail().score() : kUsualScore;
    const bool isOver = mTotals[winner.role] >= score;

    gin::game::DeclareRsp answer;
    answer.set_succeed(true);
    answer.set_winner(winner.role);
    for (const Player* p : {&declarer, &defender}) {
        auto& declared = *answer.add_declares();
        declared.set_id(p->role);
        declared.set_misc(p == &declarer ? points : otherPoints);
    }
    SendAll(CMD_S2C_GAME_DECLARE, answer);
    for (const Player& p : mPlayers) {
        const bool isDeclarer = &p == &declarer;
        const Player& rival = isDeclarer ? defender : declarer;
        gin::game::GinRummyRoundSettle settle;
        WriteGroups(isDeclarer ? melds : other.melds, settle.mutable_own_card_group());
        WriteGroups(isDeclarer ? other.melds : melds, settle.mutable_op_card_group());
        // These are the defender's loose cards before any were laid off, whereas the points sent
        // below are those after it.
        const CardGroup &own = isDeclarer ? laid.dead : other.dead, &op = isDeclarer ? other.dead : laid.dead;
        settle.mutable_own_dead()->mutable_cards()->Assign(own.begin(), own.end());
        settle.mutable_op_dead()->mutable_cards()->Assign(op.begin(), op.end());
        for (auto& layoff : layoffs) *settle.add_fixed_group() = layoff;
        settle.set_is_own_jiesuan(isDeclarer);
        settle.set_is_own_win(&p == &winner);
        settle.set_is_game_over(isOver);
        settle.set_is_gin(hasBonus);
        settle.set_own_round_point(isDeclarer ? points : otherPoints);
        settle.set_op_round_point(isDeclarer ? otherPoints : points);
        settle.set_own_total_point(mTotals[p.role]);
        settle.set_op_total_point(mTotals[rival.role]);
        Send(p.seat, CMD_S2C_GAME_GIN_ROUND_SETTLE, settle);
        // Kept for AnnounceRound, which sends it again.
        mResult[p.seat] = settle;
    }
    // Each card laid off gives clients another second: three of them make 20.
    isOver ? EndGame(winner.role, false) : EndRound(kBoard + kLayoff * static_cast<double>(layoffs.size()));
}

/// The loser pays the bet, and the jackpot too when they have no point at all. What wasn't played for comes back whole.
void Gin10::EndGame(const std::string& winner, bool isQuit) {
    // There are two totals, so the loser is whichever end of the map isn't the winner.
    const std::string loser = mTotals.begin()->first == winner ? mTotals.rbegin()->first : mTotals.begin()->first;
    const int jackpot = mTotals[loser] || isQuit ? 0 : GetJackpot();
    const int back = GetJackpot() - jackpot;
    // With a bet of 1000, each has paid 1200. A loser with points, or one who quits, gets 200
    // back; otherwise these stay in the pot for the winner. The winner's own 200 are returned
    // before the house takes its share, so the share doesn't touch them.
    PayOut(loser, back);
    // This copy was made before the jackpot came back, so the gold shown to the winner is brought
    // up to date by hand.
    if (isQuit) mGone.set_gold(mGone.gold() + back);
    PayOut(winner, GetJackpot());
    KeepShare(kHouseShare);
    const int64_t won = GetPot();
    PayWinners({{winner, won}});
    // What the winner has beyond their own bet, including a jackpot that was won. Clients get the
    // two parts separately as well.
    const int gain = static_cast<int>(won) - GetDetail().point2glod();
    for (auto& role : {winner, loser}) CountGame(role, role == winner, gain);
    for (int i = 0; i < std::ssize(GetSeats()); ++i) {
        const std::string& role = GetSeats()[i].Role();
        if (GetSeats()[i].IsFree()) continue;
        gin::game::GinRummyGameOver over;
        over.set_game(gain - jackpot);
        over.set_jackpot(jackpot);
        over.set_total_win(gain);
        *over.mutable_op() = GetSeats()[1 - i].IsFree() ? mGone : GetSeats()[1 - i].player;
        over.set_is_own_win(role == winner);
        over.set_quit(isQuit);
        over.set_own_total_point(mTotals[role]);
        over.set_op_total_point(mTotals[role == winner ? loser : winner]);
        Send(i, CMD_S2C_GAME_GIN_GAMEOVER, over);
    }
    Finish();
}

// --- People

int Gin10::OnLeave(int seat) {
    // Copied now, since the seat is free by the time OnLeft ends the game and the winner must
    // still be shown a rival.
    mGone = GetSeats()[seat].player;
    return 0;
}

void Gin10::OnLeft() {
    const auto winner = std::ranges::find_if(GetSeats(), [](auto& s) { return !s.IsFree(); });
    EndGame(winner->Role(), true);
}

/// What blinks in the player's hand, as it lies there.
CardValue Gin10::GetMarked(const Player& p) const {
    CardList hand;
    VodiList row;
    for (const CardGroup& group : GetGroups(p))
        for (CardValue card : group) row.emplace_back(hand.emplace_back(card, 0));
    PosVodiStrategy strategy(GetLimit());
    strategy.Begin(row);
    strategy.Sort(false);
    strategy.End();
    return GetCardToThrow(GetLastLoose(row), hand);
}

void Gin10::OnTimeUp(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return;
    // Who has not picked yet gets a card from the stock first. The marked card is looked up after
    // that, so the new card counts too.
    if (!HasPicked(*p)) Pick(*p, false);
    Discard(*p, GetMarked(*p));
}

/// Plays as people do: takes what fits, knocks when it is worth it, and is not always awake.
void Gin10::OnThought(int seat) {
    constexpr int kSeesGin = 70, kKnocks = 20, kIsDistracted = 60;  // per cent of turns
    Player* p = FindPlayer(seat);
    if (!p) return;
    if (!HasPicked(*p)) {
        std::vector<CardValue> with = p->cards;
        // Tries the hand with the top card of the pile. It is taken only if it ends up in a meld,
        // neither given up nor loose; otherwise the card comes from the stock.
        with.push_back(mPile.back());
        const auto [discard, laid] = GiveUp(with);
        Pick(*p, discard != mPile.back() && !std::ranges::count(laid.dead, mPile.back()));
        // The discard is chosen at a later call, which finds that a card was picked.
        return Ask(seat, mTurnSeconds);
    }
    const auto [discard, laid] = GiveUp(p->cards);
    std::vector<CardGroup> groups = laid.melds;
    if (!laid.dead.empty()) groups.push_back(laid.dead);
    // Declare checks the limit itself. A hand with too many points is refused there, and the turn
    // goes on with a discard.
    if (HaveAllPlayed() && Below(100) < (laid.dead.empty() ? kSeesGin : kKnocks) && Declare(*p, discard, groups))
        return;
    // Only loose cards are thrown by distraction, so a meld isn't broken up by it.
    const bool isDistracted = !laid.dead.empty() && Below(100) < kIsDistracted;
    Discard(*p, isDistracted ? laid.dead[Below(static_cast<int>(laid.dead.size()))] : discard);
}

Game MakeGin10() {
    Game game;
    game.make = [] { return std::make_unique<Gin10>(); };
    game.stakes = MakeStakes(2);
    return game;
}

const AddGame kGin10(3, MakeGin10());

}  // namespace

}  // namespace cr::standin
