/*
 * Runs the table for Rummy 500, either for four, paid round by round, or for two who play a match
 * for their entries. BeginRound deals and, after a pause, NextTurn asks the players in order.
 * Client frames, the table's own thoughts and the time limit lead to the same Pick, Lay and
 * Discard, which change mCards and tell the table. An empty hand or an empty stock leads to End,
 * which settles the round and then waits for the next one or goes on to EndMatch. Totals by role
 * outlast a round; in a match, empty totals mean that new entries are due.
 */
#include "cards/pack.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "games/rummy500/rules/r500_game.h"
#include "standin/tables.h"

namespace cr::standin {
namespace {

using namespace gin::game;
using enum eMsgId;

constexpr int kFour = 4, kTwo = 6;  // as clients ask for them
constexpr int kMatchTurn = 30;
constexpr int kLeavePoints = 100;  // to each of the others; clients say so before
constexpr int kMatch = 500, kEntry = 50;
constexpr double kDealtCard = .2, kAfterDeal = 1.6;  // what clients need to show things in peace
constexpr double kRoundResult = 14, kMatchResult = 24;

/// All can be laid down at once, and whatever card comes next goes to the pile. The first seven too.
constexpr CardValue kMatchLucky[] = {17, 18, 19, 20, 45, 61, 77, 69, 70, 71, 72, 73, 74};

// Replaces what the list held. BeginRound and Pick rely on that when they fill one message again
// for the next receiver.
template <class List>
void Assign(List* list, const R500Cards& cards) {
    list->Assign(cards.begin(), cards.end());
}

/// Melds lie open, and everybody may add to them. What a player has laid counts for them, what they still hold, against
/// them. At the table for four each round is paid by points; the two play a match for their entries.
class Rummy500 : public Table {
public:
    explicit Rummy500(bool isMatch) : mIsMatch(isMatch) {}

private:
    // Stays in mPlayers after leaving, until the next BeginRound, so that End can still count the
    // cards and show the name.
    struct Player : R500Hand {
        int seat = 0;
        std::string role;
        gin::common::PlayerHeadInfo head;
        bool hasLeft = false;
        int64_t paid = 0;  ///< for leaving
        int lays = 0;      ///< of a simple player, in this turn
    };

    void BeginRound() override;
    void OnFrame(int seat, const Frame& frame) override;
    void OnThought(int seat) override;
    void OnTimeUp(int seat) override;
    int64_t GetLeavingPrice(int seat) override;
    int OnLeave(int seat) override;
    void OnLeft() override;
    void OnArrive(int seat) override;
    // A match can be joined while no totals exist, that is before its first round or after
    // EndMatch has cleared them. The table for four takes people at any time.
    bool IsJoinable() const override { return mTotals.empty() || !mIsMatch; }
    /// Nobody pays another entry while his link is cut.
    bool CanStay(int seat) const override {
        const Seat& s = GetSeats()[seat];
        return Table::CanStay(seat) && (!mIsMatch || s.isSimple || s.link);
    }
    void Tell(Truth& truth) const override;

    void NextTurn();
    bool Pick(Player& p, CardValue fromPile);
    bool Lay(Player& p, int slot, const R500Cards& cards);
    bool Discard(Player& p, CardValue card, bool isForced = false);
    bool LayOne(Player& p);
    void End();
    void EndMatch(const std::string& winner);
    void TellRefusal(const Player& p, const Frame& frame);

    // Gives null for a seat that was not dealt in, for one who has left, and for everybody while
    // no round is running. The handlers below rest on this check and do nothing on null. The
    // pointer goes into mPlayers, which BeginRound clears.
    Player* FindPlayer(int seat) {
        const auto p = std::ranges::find_if(mPlayers, [&](auto& p) { return p.seat == seat && !p.hasLeft; });
        return p == mPlayers.end() || !IsRunning() ? nullptr : &*p;
    }
    int CountIn() const { return static_cast<int>(std::ranges::count(mPlayers, false, &Player::hasLeft)); }

    const bool mIsMatch;
    std::vector<Player> mPlayers;
    R500Game mCards;
    // mTurn is an index into mPlayers, not a seat: with seats 0, 2 and 3 taken, index 1 is seat 2.
    // mTurns counts the turns of this round from 1.
    int mTurn = 0, mTurns = 0;
    // True from BeginRound to the first NextTurn, while the timer for that turn is still out.
    bool mIsDealing = false;
    // In milliseconds, as OnArrive divides by 1000 to get seconds.
    int64_t mMatchEnd = 0;
    std::map<std::string, int> mTotals;  // by role
    // One entry by role for each round finished, for the score list. Who leaves gets no entry for
    // that round, though their total still changes.
    std::map<std::string, std::vector<int>> mScores;
};

void Rummy500::BeginRound() {
    // Must come before the loop below fills mTotals: that is how the later rounds of a match go
    // without a new entry.
    if (mIsMatch && mTotals.empty()) TakeEntries(GetDetail().point2glod());
    mPlayers.clear();
    mTurns = 0;
    mIsDealing = true;
    for (int i = 0; i < static_cast<int>(GetSeats().size()); ++i) {
        if (!IsPlaying(i)) continue;
        Player& p = mPlayers.emplace_back();
        p.seat = i;
        p.role = GetSeats()[i].Role();
        p.head = GetSeats()[i].player.headinfo();
        mTotals.try_emplace(p.role, 0);
    }
    // Totals and scores of those who no longer play are dropped, so a newcomer starts from 0 and
    // End cannot pick an absent role as leader.
    const auto isGone = [this](auto& item) { return !std::ranges::count(mPlayers, item.first, &Player::role); };
    std::erase_if(mTotals, isGone);
    std::erase_if(mScores, isGone);
    mCards.Begin(ShuffledPacks(GetRandom(), 1, 2));
    const size_t each = R500Game::GetDealt(mPlayers.size());
    // Lucky cards leave the stock before anybody is dealt to. A card counts only if it was still
    // in the stock, so a second lucky player cannot get a copy of it. The span needs a deal of no
    // more than the 13 cards listed.
    for (Player& p : mPlayers) {
        if (!TakeLuck(p.seat)) continue;
        for (CardValue card : std::span(kMatchLucky).first(each))
            if (std::erase(mCards.stock, card)) p.cards.push_back(card);
    }
    for (Player& p : mPlayers) mCards.Deal(p, each);
    mCards.pile.push_back(mCards.stock.back());
    mCards.stock.pop_back();
    // This one is named as banker but does not begin: NextTurn moves on before it asks. With four
    // players and mTurn 3, index 0 has the first turn.
    mTurn = Below(static_cast<int>(mPlayers.size()));

    Begin begin;
    begin.set_gameid(GetId());
    begin.set_joker(0);
    begin.set_turn(kMatchTurn);
    begin.set_bankerid(mPlayers[mTurn].role);
    begin.set_firstcardid(mCards.pile.back());
    begin.set_jackpot(static_cast<int>(mCards.stock.size()));
    begin.set_round(GetRound());
    // Watchers are served before any hand is put into the message. Below, each player's cards
    // replace those of the one before, so nobody is sent another's hand.
    SendWatchers(CMD_S2C_GAME_BEGIN, begin);
    for (const Player& p : mPlayers) {
        Assign(begin.mutable_cards(), p.cards);
        begin.set_playertotalscore(mTotals[p.role]);
        Send(p.seat, CMD_S2C_GAME_BEGIN, begin);
    }
    // Seven cards give .2 * 7 + 1.6 = 3 seconds, before Pace. The round may have ended by then
    // because people left, so the timer acts only if the same round is still running.
    After(Pace(kDealtCard * static_cast<double>(each) + kAfterDeal), [this, round = GetRound()] {
        if (IsRunning() && GetRound() == round) NextTurn();
    });
}

void Rummy500::NextTurn() {
    constexpr int kMostTurns = 400;
    mIsDealing = false;
    // Taking from the pile leaves the stock as it is, so an empty stock alone would not bound the
    // round; the count of turns does.
    if (mCards.stock.empty() || ++mTurns > kMostTurns) return End();
    // Needs at least one player who has not left, or it would not end. OnLeft sees to that by
    // ending the round when no more than one is in.
    do {
        mTurn = (mTurn + 1) % static_cast<int>(mPlayers.size());
    } while (mPlayers[mTurn].hasLeft);
    Player& p = mPlayers[mTurn];
    p.hasPicked = false;
    p.must = 0;
    TurnPersianRummy turn;
    turn.set_turn(mTurns);
    turn.set_id(p.role);
    SendAll(CMD_S2C_GAME_PERSIANRUMMY_TURN, turn);
    Ask(p.seat, kMatchTurn);
}

/// fromPile 0: the stock's next card.
bool Rummy500::Pick(Player& p, CardValue fromPile) {
    const R500Cards cards = mCards.Pick(p, fromPile);
    if (cards.empty()) return false;
    PickCardPersianRummyS2C picked;
    picked.set_picktype(fromPile ? 1 : 0);
    picked.set_role(p.role);
    picked.set_pilenum(static_cast<int>(mCards.stock.size()));
    picked.set_status(true);
    picked.set_playercardnum(static_cast<int>(p.cards.size()));
    picked.set_playertotalscore(mTotals[p.role]);
    Assign(picked.mutable_pickcards(), cards);
    Send(p.seat, CMD_S2C_GAME_PERSIANRUMMY_PICK, picked);
    // The player has been sent the real card by now. The others get a 0 in its place, while cards
    // from the pile lay open and are shown as they are.
    if (!fromPile) Assign(picked.mutable_pickcards(), {0});
    SendAll(CMD_S2C_GAME_PERSIANRUMMY_PICK, picked, p.seat);
    return true;
}

/// The last card may be laid too: then the round is over.
bool Rummy500::Lay(Player& p, int slot, const R500Cards& cards) {
    const int index = mCards.Lay(p, slot, cards);
    if (index < 0) return false;
    StickCardPersianRummyS2C laid;
    laid.set_index(index);
    Assign(laid.mutable_pickcards(), mCards.melds[index]->GetInfo());
    laid.set_status(true);
    laid.set_role(p.role);
    laid.set_playerscore(R500Game::GetPoints(p.laid));
    laid.set_playercardnum(static_cast<int>(p.cards.size()));
    laid.set_playertotalscore(mTotals[p.role]);
    SendAll(CMD_S2C_GAME_PERSIANRUMMY_STICK, laid);
    if (p.cards.empty()) End();
    return true;
}

// A forced discard is told by a message of its own, in place of the usual one. Either way the
// question to the player is stopped before the turn passes on, so that no time limit is left over
// from it.
bool Rummy500::Discard(Player& p, CardValue card, bool isForced) {
    if (!mCards.Discard(p, card, isForced)) return false;
    if (isForced) {
        TimeOutCard forced;
        forced.set_role(p.role);
        forced.add_forcedisacards(card);
        forced.set_playertotalscore(mTotals[p.role]);
        SendAll(CMD_S2C_GAME_PERSIANRUMMY_TIMEOUT_DISCARD, forced);
    } else {
        DisCardPersianRummyS2C discard;
        discard.set_card(card);
        discard.set_status(true);
        discard.set_role(p.role);
        discard.set_playercardnum(static_cast<int>(p.cards.size()));
        discard.set_isforce(false);
        discard.set_playertotalscore(mTotals[p.role]);
        SendAll(CMD_S2C_GAME_PERSIANRUMMY_DISCARD, discard);
    }
    Stop(p.seat);
    p.cards.empty() ? End() : NextTurn();
    return true;
}

// --- The end

void Rummy500::End() {
    // Who has left ranks below any score, so even a player at -50 beats them.
    const auto rank = [](const Player& p) { return p.hasLeft ? std::numeric_limits<int>::min() : p.GetScore(); };
    const Player& winner = *std::ranges::max_element(mPlayers, {}, rank);
    const auto best = std::ranges::count_if(mPlayers, [&](auto& p) { return rank(p) == rank(winner); });
    // A draw needs all who are still in to be level. With 40, 40 and 10 the first two both win and
    // share; with 40, 40 and 40 it is a draw.
    const bool isDraw = best == CountIn() && best > 1;
    PersianRummyEnd end;
    std::vector<int64_t> won(mPlayers.size());
    for (size_t i = 0; i < mPlayers.size(); ++i) {
        const Player& p = mPlayers[i];
        won[i] = -p.paid;
        // Comes before the check for leavers, so their points go into their total as well.
        mTotals[p.role] += p.GetScore();
        if (p.hasLeft) continue;
        auto& scores = mScores[p.role];
        scores.push_back(p.GetScore());
        if (mIsMatch || rank(p) == rank(winner)) continue;
        // Each loser pays by the distance to the winner: 80 against -20 makes 100 points, times
        // point2glod. What PayIn returns is booked, not the sum asked for.
        won[i] = -PayIn(p.seat, int64_t{winner.GetScore() - p.GetScore()} * GetDetail().point2glod());
    }
    const auto first = static_cast<size_t>(&winner - mPlayers.data());
    if (!mIsMatch) {
        // The order matters: losers pay in above, the house takes its share, and only then is the
        // pot read and divided.
        KeepShare(kHouseShare);
        const int64_t pot = GetPot(), part = pot / best;
        for (size_t i = 0; i < mPlayers.size(); ++i) {
            if (rank(mPlayers[i]) != rank(winner)) continue;
            // A pot of 100 for three winners gives 33 to two of them and 100 - 33 * 2 = 34 to the
            // first, so no coin is lost in the division.
            won[i] += i == first ? pot - part * (best - 1) : part;  // what does not divide goes to the first
        }
        Shares shares;
        for (size_t i = 0; i < mPlayers.size(); ++i) shares[mPlayers[i].role] = won[i];
        PayWinners(shares);
    }
    for (size_t i = 0; i < mPlayers.size(); ++i) {
        const Player& p = mPlayers[i];
        const bool isBest = rank(p) == rank(winner);
        auto& item = *end.add_items();
        item.set_role(p.role);
        item.set_winlostgold(static_cast<int32_t>(won[i]));
        // 0 for a win, shared ones too, 1 for a loss, 2 for a draw.
        item.set_resulttype(!isBest ? 1 : isDraw ? 2 : 0);
        Assign(item.mutable_wincards(), p.laid);
        item.set_winscore(R500Game::GetPoints(p.laid));
        Assign(item.mutable_lostcards(), p.cards);
        item.set_lostscore(-R500Game::GetPoints(p.cards));
        item.set_name(p.head.name());
        item.set_avator(p.head.avator());
        item.set_icon(p.head.icon());
        item.set_finalscore(mTotals[p.role]);
        item.set_isescape(p.hasLeft);
        // Leavers were counted in OnLeave, and a match is counted once in EndMatch; counting them
        // here would do it twice.
        if (!mIsMatch && !p.hasLeft) CountGame(p.role, isBest, won[i]);
    }
    SendAll(CMD_S2C_GAME_PERSIANRUMMY_END, end);
    const auto getTotal = [](auto& t) { return t.second; };
    const auto leader = std::ranges::max_element(mTotals, {}, getTotal);
    // The top total must belong to one player alone. At 510 to 510 the match goes on for another
    // round; at 520 to 510 it ends.
    const bool isAhead = std::ranges::count(mTotals, leader->second, getTotal) == 1;
    if (mIsMatch && leader->second >= kMatch && isAhead) return EndMatch(leader->first);
    EndRound(kRoundResult);
}

/// Who is still here then plays the next one.
void Rummy500::EndMatch(const std::string& winner) {
    KeepShare(kHouseShare);
    // In a match point2glod is the whole entry. The winner takes the pot but is shown the gain: a
    // pot of 190 with entries of 100 is shown as 90.
    const int64_t pot = GetPot(), entry = GetDetail().point2glod(), won = pot - entry;
    PayWinners({{winner, pot}});
    Rummy500BigSettle settle;
    for (const Player& p : mPlayers) {
        CountGame(p.role, p.role == winner, p.role == winner ? won : -entry);
        if (p.role != winner) continue;
        auto& item = *settle.add_items();
        item.set_winroleid(winner);
        item.set_winlostgold(static_cast<int32_t>(won));
        item.set_name(p.head.name());
        item.set_avator(p.head.avator());
        item.set_icon(p.head.icon());
    }
    SendAll(CMD_S2C_GAME_RUMMY500_BIGSETTLE, settle);
    // From here on the table can be joined again, and the next BeginRound takes entries. The
    // winner passed in may be a key of this map, as it is when End calls, so it must not be read
    // after this.
    mTotals.clear();
    mScores.clear();
    mMatchEnd = GetTime();
    Rest(kMatchResult);
}

/// Who comes back late to a match's result still has his time for it: the next entry isn't taken before.
void Rummy500::OnArrive(int) {
    constexpr double kSeen = 11;
    const double since = static_cast<double>(GetTime() - mMatchEnd) / 1000;
    // Without Pace, somebody who comes 20 seconds after the end would have 4 of the 24 left, and
    // the rest is set to 11 instead. Who comes within the first 13 still has at least 11, so
    // nothing changes.
    if (mIsMatch && mTotals.empty() && IsResting() && since > Pace(kMatchResult - kSeen)) Rest(kSeen);
}

// --- What clients ask

void Rummy500::TellRefusal(const Player& p, const Frame& frame) {
    const int count = static_cast<int>(p.cards.size()), total = mTotals[p.role];
    if (frame.id == CMD_C2S_GAME_PERSIANRUMMY_PICK) {
        PickCardPersianRummyS2C no;
        no.set_picktype(0);
        no.set_role(p.role);
        no.set_pilenum(static_cast<int>(mCards.stock.size()));
        no.set_status(false);
        no.set_playercardnum(count);
        no.set_playertotalscore(total);
        Assign(no.mutable_discards(), mCards.pile);
        Assign(no.mutable_handscards(), p.cards);
        return SendOnce(p.seat, CMD_S2C_GAME_PERSIANRUMMY_PICK, no);
    }
    if (frame.id == CMD_C2S_GAME_PERSIANRUMMY_STICK) {
        StickCardPersianRummyC2S ask;
        StickCardPersianRummyS2C no;
        // An unreadable frame, a negative index or one past the last meld is answered as a try for
        // a new meld. With 3 melds the answer carries index 3 and no cards; with the table full,
        // it is the last meld and its cards.
        const bool isNew = !frame.Read(ask) || ask.index() < 0 || ask.index() >= std::ssize(mCards.melds);
        no.set_index(isNew ? static_cast<int>(std::min(mCards.melds.size(), R500Game::kMostMelds - 1)) : ask.index());
        if (no.index() < std::ssize(mCards.melds)) Assign(no.mutable_pickcards(), mCards.melds[no.index()]->GetInfo());
        no.set_status(false);
        no.set_role(p.role);
        no.set_playerscore(R500Game::GetPoints(p.laid));
        no.set_playercardnum(count);
        no.set_playertotalscore(total);
        Assign(no.mutable_handcards(), p.cards);
        return SendOnce(p.seat, CMD_S2C_GAME_PERSIANRUMMY_STICK, no);
    }
    // What remains is a discard, as OnFrame lets just three kinds of frame get here.
    DisCardPersianRummyS2C no;
    no.set_card(0);
    no.set_status(false);
    no.set_role(p.role);
    no.set_playercardnum(count);
    no.set_isforce(false);
    no.set_playertotalscore(total);
    Assign(no.mutable_discards(), mCards.pile);
    Assign(no.mutable_handcards(), p.cards);
    SendOnce(p.seat, CMD_S2C_GAME_PERSIANRUMMY_DISCARD, no);
}

void Rummy500::OnFrame(int seat, const Frame& frame) {
    // Answered before the player is looked up, so it works between rounds and for those not dealt
    // in. A role without scores gets an empty list.
    if (frame.id == CMD_C2S_GAME_RUMMY500SCORE_SCORELIST) {
        Rummy500ScoreList all;
        for (auto& s : GetSeats()) {
            if (s.IsFree()) continue;
            auto& item = *all.add_perplayerscoreitems();
            item.set_playername(s.player.headinfo().name());
            item.mutable_scorelist()->Assign(mScores[s.Role()].begin(), mScores[s.Role()].end());
        }
        return Answer(seat, frame, CMD_S2C_GAME_RUMMY500SCORE_SCORELIST, all);
    }
    Player* p = FindPlayer(seat);
    if (!p) return;
    const bool isTurn = IsAsked(seat);
    bool isDone = false;
    switch (frame.id) {
        case CMD_C2S_GAME_PERSIANRUMMY_PICK: {
            PickCardPersianRummyC2S pick;
            // A 0 means the stock in Pick, so a pick from the pile that names no card has to be
            // refused here, or it would quietly become a card from the stock.
            isDone = frame.Read(pick) && isTurn && (pick.picktype() != 1 || pick.poker()) &&
                     Pick(*p, pick.picktype() == 1 ? pick.poker() : 0);
            break;
        }
        case CMD_C2S_GAME_PERSIANRUMMY_STICK: {
            StickCardPersianRummyC2S lay;
            isDone = frame.Read(lay) && isTurn &&
                     Lay(*p, lay.index(), R500Cards(lay.pickcards().begin(), lay.pickcards().end()));
            break;
        }
        case CMD_C2S_GAME_PERSIANRUMMY_DISCARD: {
            DisCardPersianRummyC2S discard;
            isDone = frame.Read(discard) && isTurn && Discard(*p, discard.card());
            break;
        }
        default:
            return;
    }
    if (!isDone) TellRefusal(*p, frame);
}

// --- What the table does itself

/// What it sees; a player does not see everything.
bool Rummy500::LayOne(Player& p) {
    constexpr int kSees = 60;  // per cent
    // With a card that must be laid, only lays that use it are looked at, and none is overlooked.
    // Otherwise each hint is missed 40 times in 100: with three hints, all are missed in about 6
    // of 100 tries.
    const auto hints = p.must ? FindHintsWith(p.must, p.cards, mCards.melds) : FindHints(p.cards, mCards.melds);
    for (auto& hint : hints) {
        if (!p.must && Below(100) >= kSees) continue;
        const auto lay = FindLay(hint, mCards.melds);
        if (lay.slot >= 0 && Lay(p, lay.slot, lay.cards)) return true;
    }
    return false;
}

/// In steps that others can follow.
void Rummy500::OnThought(int seat) {
    constexpr int kTakes = 45;  // per cent of chances
    Player* p = FindPlayer(seat);
    if (!p) return;
    if (!p->hasPicked) {
        const auto worth = FindPileHints(p->cards, mCards.pile, mCards.melds);
        // The newest one brings the fewest others along.
        const auto newest =
            std::find_if(mCards.pile.rbegin(), mCards.pile.rend(), [&](CardValue c) { return worth.contains(c); });
        // The card must be among the newest four of the pile, which bounds how many others come
        // into the hand with it. The check against rend comes first, as there may be no such card.
        const bool takes = newest != mCards.pile.rend() && newest - mCards.pile.rbegin() < 4 && Below(100) < kTakes;
        Pick(*p, takes ? *newest : 0);
        p->lays = 0;
        return Ask(seat, kMatchTurn);
    }
    // Nobody likes to lose without having played.
    const auto turn = (mTurns - 1) / std::ssize(mPlayers);
    const int most = turn > 2 ? 2 : turn > 0 || mPlayers.size() == 2 ? 1 : 0;
    const int round = GetRound();
    if ((p->must || p->lays < most) && LayOne(*p)) {
        // The lay may have been the last card and so have ended the round. Asking again would then
        // put a question to a round that is over.
        if (!IsRunning() || GetRound() != round) return;
        ++p->lays;
        return Ask(seat, kMatchTurn);
    }
    Discard(*p, R500Game::ChooseDiscard(*p));
}

// Finishes the turn from wherever the player stopped: takes from the stock if nothing was taken,
// lays what has to be laid, then discards by force.
void Rummy500::OnTimeUp(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return;
    if (!p->hasPicked) Pick(*p, 0);
    if (p->must) {  // nobody keeps what they took to lay down
        LayOne(*p);
        if (p->cards.empty()) return;  // that ended the round
    }
    Discard(*p, R500Game::ChooseDiscard(*p), true);
}

// --- People

int64_t Rummy500::GetLeavingPrice(int seat) {
    // With four in and point2glod 10 this is 100 * 3 * 10 = 3000. Leaving a match has no price
    // here, as the entry is already paid.
    return mIsMatch || !FindPlayer(seat) ? 0 : int64_t{kLeavePoints} * (CountIn() - 1) * GetDetail().point2glod();
}

int Rummy500::OnLeave(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return 0;
    const int points = mIsMatch ? 0 : kLeavePoints * (CountIn() - 1);
    // Price and points count the leaver as still in, so both must be worked out before hasLeft is
    // set below.
    if (points) {
        p->paid = PayIn(seat, GetLeavingPrice(seat));
        CountGame(p->role, false, -p->paid);
    }
    p->hasLeft = true;
    return points;
}

// Runs on what OnLeave has marked. In a match the seat still taken wins at once; at the table for
// four the round goes on while at least two are in.
void Rummy500::OnLeft() {
    if (mIsMatch) {
        const auto rival = std::ranges::find_if(GetSeats(), [](auto& s) { return !s.IsFree(); });
        if (rival != GetSeats().end()) EndMatch(rival->Role());
        return;
    }
    if (!IsRunning()) return;
    if (CountIn() <= 1) return End();
    // While dealing, the timer of BeginRound will call NextTurn and skip leavers itself. Calling
    // it here too would pass somebody over.
    if (!mIsDealing && mPlayers[mTurn].hasLeft) NextTurn();
}

// Shows the whole state, hidden cards too: stock, pile, hands and melds together hold the full
// pack, which the tests count.
void Rummy500::Tell(Truth& truth) const {
    for (const Player& p : mPlayers) {
        truth.cards[p.role] = p.cards;
        truth.Add(p.role, {{"laid", R500Game::GetPoints(p.laid)}, {"picked", p.hasPicked}, {"must", p.must}});
    }
    for (auto& [role, points] : mTotals) truth.Add(role, {{"total", points}});
    truth.stock = mCards.stock;
    truth.pile = mCards.pile;
    for (auto& meld : mCards.melds) truth.melds.push_back(meld->GetInfo());
}

Game MakeRummy500(bool isMatch) {
    Game game;
    game.make = [isMatch] { return std::make_unique<Rummy500>(isMatch); };
    game.seats = isMatch ? 2 : 4;
    game.seatGap = isMatch ? 2 : 1;  // face to face
    // 300 points, what a leaver owes when three others are in.
    game.stakes = MakeStakes(3 * kLeavePoints);
    if (isMatch)  // the entry
        for (auto& stake : game.stakes) stake = {stake.bet * kEntry, stake.most, stake.bet * kEntry};
    return game;
}

// Making these objects registers the games when the program starts. The numbers are those by which
// clients ask for a table.
const AddGame kForFour(kFour, MakeRummy500(false)), kForTwo(kTwo, MakeRummy500(true));

}  // namespace
}  // namespace cr::standin
