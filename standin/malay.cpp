/*
 * Runs a table of a card game in which players add to open melds. BeginRound deals and calls
 * NextTurn, which after a pause picks the next player who is still in and asks for a move. The
 * move arrives through OnFrame, OnThought or OnTimeUp and ends in Lay or Fold, which lead to
 * NextTurn again or to End. End ranks the players, takes what the losers owe and pays the winners.
 * It also sorts mPlayers, so indices and pointers from before it no longer mean the same player.
 */
#include "cards/pack.h"
#include "contracts/game_malay.pb.h"
#include "contracts/game_table.pb.h"
#include "games/malay/rules/malay_game.h"
#include "standin/tables.h"

namespace cr::standin {
namespace {

using namespace gin::game;
using enum eMsgId;

constexpr int kMalayForThree = 9, kMalayForFour = 10;  // as clients ask for them
constexpr int kMalayTurn = 20;
constexpr int kSecondPays = 50;                       // per cent
constexpr double kDealt = 1.5 + .05 * 20 + 1;         // what clients need to show things in peace
constexpr double kMalayResult = 1.5 + 5 + 10 + 1;     // likewise
constexpr double kAfterMeld = 1.3, kAfterBoom = 1.5;  // until a meld lies in its place, and its multiplier is counted

/// All of it can be laid: five in a row of each suit.
constexpr CardValue kMalayLucky[] = {17, 18, 19, 20, 21, 38, 39, 40, 41, 42, 51, 52, 53, 54, 55, 73, 74, 75, 76, 77};

template <class List>
void Assign(List* list, const MalayCards& cards) {
    list->Assign(cards.begin(), cards.end());
}

/// Melds lie open, and everybody may add to them, with one move a turn. Who has none is out of the round. The round
/// ends when somebody has no cards left, or nobody has a move: then whoever holds the fewest points is paid by the
/// others.
class Malay : public Table {
private:
    struct Player : MalayHand {
        int seat = 0;
        std::string role;
        bool isIn = true;  ///< still has moves
        bool hasLeft = false;
        // What this player has put into the pot: set in OnLeave for those who leave, in End for
        // the others.
        int64_t paid = 0;
    };

    void BeginRound() override;
    void OnFrame(int seat, const Frame& frame) override;
    void OnThought(int seat) override;
    void OnTimeUp(int seat) override;
    int64_t GetLeavingPrice(int seat) override;
    int OnLeave(int seat) override;
    void OnLeft() override;
    void Tell(Truth& truth) const override;

    void NextTurn(double pause = 0);
    bool Lay(Player& p, int index, const MalayCards& cards, bool isLeft);
    void Fold(Player& p);
    MalayRyHints FindHints(const Player& p) const { return {p.cards, mCards.table, p.isFirst}; }
    void LayOrFold(Player& p, const MalayRyHints& hints, size_t hint);
    size_t FindBest(const MalayRyHints& hints, int whim);
    void End();

    // Null for a seat that isn't in the round, has left, or when no round is running, so callers
    // need no checks of their own. The pointer is good until End sorts the players.
    Player* FindPlayer(int seat) {
        const auto p = std::ranges::find_if(mPlayers, [&](auto& p) { return p.seat == seat && !p.hasLeft; });
        return p == mPlayers.end() || !IsRunning() ? nullptr : &*p;
    }
    auto CountHere() const { return std::ranges::count(mPlayers, false, &Player::hasLeft); }

    std::vector<Player> mPlayers;
    MalayGame mCards;
    MalayCards mStock;
    // mTurn is an index into mPlayers, not a seat. mTurns grows with each NextTurn, and so also
    // tells a delayed step whether it is out of date.
    int mTurn = 0, mTurns = 0;
};

void Malay::BeginRound() {
    mPlayers.clear();
    mCards = {};
    mStock = ShuffledPacks(GetRandom());
    mTurns = 0;
    for (int i = 0; i < static_cast<int>(GetSeats().size()); ++i) {
        if (!IsPlaying(i)) continue;
        Player& p = mPlayers.emplace_back();
        p.seat = i;
        p.role = GetSeats()[i].Role();
        // Lucky hands are filled before anybody draws. Only cards still in the stock are given, so
        // a second lucky player finds them gone and is dealt from the stock like the rest.
        if (!TakeLuck(i)) continue;
        for (CardValue card : kMalayLucky)
            if (std::erase(mStock, card)) p.cards.push_back(card);
    }
    for (Player& p : mPlayers)
        while (p.cards.size() < MalayGame::kDealt) {
            p.cards.push_back(mStock.back());
            mStock.pop_back();
        }
    // NextTurn moves on before it asks, so the banker isn't the first to play: with four players
    // and mTurn 3, the first turn goes to (3 + 1) % 4 = 0.
    mTurn = Below(static_cast<int>(mPlayers.size()));

    Begin begin;
    begin.set_joker(0);
    begin.set_turn(kMalayTurn);
    begin.set_bankerid(mPlayers[mTurn].role);
    SendHands(std::move(begin), mPlayers);
    NextTurn(kDealt);
}

void Malay::NextTurn(double pause) {
    // Nobody may answer during the pause, so open questions are withdrawn first.
    for (const Player& p : mPlayers) Stop(p.seat);
    After(Pace(pause), [this, turn = ++mTurns, round = GetRound()] {
        // Drops steps that have been overtaken. If turn 7 is waiting and its predecessor leaves,
        // OnLeft starts turn 8, and the step that holds 7 does nothing.
        if (!IsRunning() || GetRound() != round || mTurns != turn) return;
        // This must come before the loop, which would never end with nobody in.
        if (std::ranges::none_of(mPlayers, &Player::isIn)) return End();
        do {
            mTurn = (mTurn + 1) % static_cast<int>(mPlayers.size());
        } while (!mPlayers[mTurn].isIn);
        Turn next;
        next.set_turn(mTurns);
        next.set_id(mPlayers[mTurn].role);
        next.set_upcard(0);
        next.set_pilecard(0);
        next.set_pilenum(0);
        SendAll(CMD_S2C_GAME_TURN, next);
        Ask(mPlayers[mTurn].seat, kMalayTurn);
    });
}

bool Malay::Lay(Player& p, int index, const MalayCards& cards, bool isLeft) {
    // An empty boom means that the rules refused the cards. A boom of 0 is a success and only
    // shortens the pause: 1.3 rather than 1.3 + 1.5 = 2.8, before Pace.
    const auto boom = mCards.Lay(p, p.role, index, cards, isLeft);
    if (!boom) return false;
    // Read after the cards are laid, so clients get the whole meld and not just what was added.
    const MalayCards& meld = mCards.table[index].GetDatas();
    S2CStickCard own;
    own.set_index(index);
    own.set_status(true);
    own.set_oddcards(static_cast<int>(p.cards.size()));
    own.set_boom(*boom);
    Assign(own.mutable_pickcards(), meld);
    Send(p.seat, CMD_S2C_GAME_STICK, own);
    BroadcastRivalDiscard other;
    other.set_index(index);
    other.set_role(p.role);
    Assign(other.mutable_pickcards(), meld);
    other.set_oddcards(own.oddcards());
    other.set_boom(*boom);
    SendAll(CMD_S2C_GAME_RIVAL_STICK, other, p.seat);
    if (p.cards.empty())
        End();
    else
        NextTurn(kAfterMeld + (*boom ? kAfterBoom : 0));
    return true;
}

/// Who has laid nothing by then has lost the whole hand.
void Malay::Fold(Player& p) {
    p.isIn = false;
    S2CFold fold;
    fold.set_status(p.isFirst ? S2CFold::Out : S2CFold::Fold);
    fold.set_role(p.role);
    SendAll(CMD_S2C_GAME_FOLD, fold);
    // If this was the last player in, the delayed step finds nobody and ends the round.
    NextTurn();
}

// --- The end

void Malay::End() {
    // A player without a meld can't win, unless there is nobody else.
    const auto isWorse = [&](const Player& a, const Player& b) {
        // Lower is better: players still here come before those who left, then those with a meld,
        // then fewer points. So 40 points with a meld rank before 5 without one. Equal ranks keep
        // their order of play.
        const auto rank = [&](const Player& p) {
            return std::tuple(p.hasLeft, p.isFirst && CountHere() > 1, MalayGame::GetPoints(p.cards));
        };
        return rank(a) < rank(b);
    };
    std::ranges::stable_sort(mPlayers, isWorse);
    const int least = MalayGame::GetPoints(mPlayers[0].cards);
    // If even the first after sorting has no meld, nobody who is still here has one.
    const bool isDrawn = CountHere() > 1 && mPlayers[0].isFirst;
    const auto isBest = [&](const Player& p) {
        return !isDrawn && !p.hasLeft && (!p.isFirst || CountHere() == 1) && MalayGame::GetPoints(p.cards) == least;
    };
    const auto best = std::ranges::count_if(mPlayers, isBest);

    S2CGameSettle settle;
    settle.set_boom(mCards.boom);
    int sum = 0;
    for (size_t i = 0; i < mPlayers.size(); ++i) {
        Player& p = mPlayers[i];
        auto& row = *settle.add_players();
        row.set_role(p.role);
        Assign(row.mutable_cards(), p.cards);
        row.set_jokernum(
            static_cast<int>(std::ranges::count_if(p.cards, [](CardValue c) { return !GinVodiUtil::GetSuit(c); })));
        row.set_point(MalayGame::GetPoints(p.cards));
        row.set_rank(static_cast<int>(i));
        row.set_winflag(isBest(p)   ? (i ? S2CPlayerSettleInfo::Win : S2CPlayerSettleInfo::Winner)
                        : p.isFirst ? S2CPlayerSettleInfo::Out
                                    : S2CPlayerSettleInfo::Lost);
        // Losers are charged for their points beyond the winner's. Players without a meld or who
        // have left may hold fewer than the winner, which counts as 0 and not as a gain.
        const int score = isBest(p) || isDrawn ? 0 : std::max(0, row.point() - least);
        // The runner-up pays half, if more than two players began and this one has a meld and is
        // still here.
        const bool isSecond = score && i == 1 && mPlayers.size() > 2 && !p.isFirst && !p.hasLeft;
        row.set_score(-score);
        row.set_percentage(isSecond ? kSecondPays : 0);
        sum += score;
        if (!p.hasLeft) {
            // With 30 points against 10, a boom of 2 and 100 gold a point, 20 * 2 * 100 = 4000 is
            // owed, or 2000 by the runner-up. The product starts as int64_t so that it can't
            // overflow an int.
            const int64_t owes =
                int64_t{score} * mCards.boom * GetDetail().point2glod() * (isSecond ? kSecondPays : 100) / 100;
            // PayIn may take less than is owed, and the row then shows the player as bankrupt.
            // Those who left are skipped, as OnLeave has charged them.
            p.paid = PayIn(p.seat, owes);
            row.set_isbankrupted(p.paid < owes);
        }
        row.set_lostgold(static_cast<int32_t>(-p.paid));
    }
    // The first row gets what the others lost: scores of 0, -20 and -35 become 55, -20 and -35.
    settle.mutable_players(0)->set_score(sum);
    Shares shares;
    // A draw gives back what was paid in, also to those who left, and the house keeps nothing.
    if (isDrawn) {
        for (auto& row : *settle.mutable_players()) row.set_lostgold(0);
        for (const Player& p : mPlayers) shares[p.role] = p.paid;
    } else {
        KeepShare(kHouseShare);
        // Read after KeepShare, so that only what the house leaves is divided.
        const int64_t pot = GetPot(), part = pot / best;
        for (int i = 0; i < best; ++i) {
            // Winners stand first after the sort, so i fits both lists. A pot of 1000 for three
            // gives 334, 333 and 333.
            const int64_t won = i ? part : pot - part * (best - 1);  // what does not divide goes to the first
            settle.mutable_players(i)->set_lostgold(static_cast<int32_t>(won));
            shares[mPlayers[i].role] = won;
        }
    }
    PayWinners(shares);
    for (size_t i = 0; i < mPlayers.size(); ++i)
        if (!mPlayers[i].hasLeft)
            CountGame(mPlayers[i].role, isBest(mPlayers[i]), settle.players(static_cast<int>(i)).lostgold());
    SendAll(CMD_S2C_GAME_SETTLE, settle);
    EndRound(kMalayResult);
}

// --- What clients ask

void Malay::OnFrame(int seat, const Frame& frame) {
    Player* p = FindPlayer(seat);
    if (!p) return;
    if (frame.id == CMD_C2S_GAME_STICK) {
        C2SStickCard stick;
        // A successful Lay has answered already. Everything else falls through to a refusal that
        // carries the unchanged number of cards.
        if (frame.Read(stick) && IsAsked(seat) &&
            Lay(*p, stick.index(), {stick.pickcards().begin(), stick.pickcards().end()}, stick.leftorright()))
            return;
        S2CStickCard no;
        no.set_index(stick.index());
        no.set_status(false);
        no.set_oddcards(static_cast<int>(p->cards.size()));
        no.set_boom(0);
        // Looked up with find, because operator[] would add an empty meld for an unknown index.
        if (const auto meld = mCards.table.find(stick.index()); meld != mCards.table.end())
            Assign(no.mutable_pickcards(), meld->second.GetDatas());
        SendOnce(seat, CMD_S2C_GAME_STICK, no);
    } else if (frame.id == CMD_C2S_GAME_FOLD) {
        // Folding is allowed only to a player who has no move left.
        if (IsAsked(seat) && !FindHints(*p).IsPossible()) return Fold(*p);
        S2CFold no;
        no.set_status(S2CFold::Faild);
        no.set_role(p->role);
        SendOnce(seat, CMD_S2C_GAME_FOLD, no);
    }
}

// --- What the table does itself

void Malay::LayOrFold(Player& p, const MalayRyHints& hints, size_t hint) {
    // The hint is used only after this check, so the 0 that FindBest returns for an empty list
    // does no harm.
    if (!hints.IsPossible()) return Fold(p);
    const MalayRyTableItem& meld = hints.mPossibles[hint][0];
    const MalayStick stick(mCards.table, meld);
    Lay(p, meld.GetGroupIndex(), stick.cards, stick.isLeft);
}

/// What gets rid of most.
size_t Malay::FindBest(const MalayRyHints& hints, int whim) {
    size_t best = 0;
    int most = 0;
    for (size_t i = 0; i < hints.mPossibles.size(); ++i) {
        // The whim adds 0 to 9 points at random when it is 10: a move worth 12 that draws 9 beats
        // one worth 20 that draws 0. Of equal moves the first is kept.
        const int points =
            MalayGame::GetPoints(MalayStick(mCards.table, hints.mPossibles[i][0]).cards) + (whim ? Below(whim) : 0);
        if (points > most) best = i;
        most = std::max(most, points);
    }
    return best;
}

/// Simple players like to get rid of much at once. It is wiser to keep what nobody can take away.
void Malay::OnThought(int seat) {
    constexpr int kWhim = 10;
    Player* p = FindPlayer(seat);
    if (!p) return;
    const MalayRyHints hints = FindHints(*p);
    LayOrFold(*p, hints, FindBest(hints, kWhim));
}

void Malay::OnTimeUp(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return;
    const MalayRyHints hints = FindHints(*p);
    // A whim of 0 draws no random number, so the move follows from the hand and the table alone.
    LayOrFold(*p, hints, FindBest(hints, 0));
}

// --- People

/// Who leaves pays as things stand.
int64_t Malay::GetLeavingPrice(int seat) {
    const Player* p = FindPlayer(seat);
    // The price covers all points in hand, not just those beyond the best player's: 30 points with
    // a boom of 2 at 100 gold cost 6000.
    return p ? int64_t{MalayGame::GetPoints(p->cards)} * mCards.boom * GetDetail().point2glod() : 0;
}

int Malay::OnLeave(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return 0;
    const int points = MalayGame::GetPoints(p->cards);
    // Charged before hasLeft is set: afterwards FindPlayer would no longer find the player, and
    // the price would be 0.
    p->paid = PayIn(seat, GetLeavingPrice(seat));
    CountGame(p->role, false, -p->paid);
    p->hasLeft = true;
    p->isIn = false;
    return points;
}

void Malay::OnLeft() {
    if (!IsRunning()) return;
    if (CountHere() <= 1) return End();
    // Players who left stay in mPlayers, so mTurn is still valid. The turn moves on only if it was
    // theirs; otherwise the player who was asked goes on thinking.
    if (mPlayers[mTurn].hasLeft) NextTurn();
}

void Malay::Tell(Truth& truth) const {
    for (const Player& p : mPlayers) {
        truth.cards[p.role] = p.cards;
        truth.Add(p.role, {{"in", p.isIn}, {"first", p.isFirst}});
    }
    truth.stock = mStock;
    for (auto& [index, meld] : mCards.table) truth.melds.push_back(meld.GetDatas());
    truth.more["boom"] = mCards.boom;
}

Game MakeMalay(int seats) {
    Game game;
    game.make = [] { return std::make_unique<Malay>(); };
    game.seats = seats;
    game.least = 3;
    game.stakes = MakeStakes(300);
    return game;
}

// Registered during static initialization. Both games share all the rules and differ only in their
// number and their seats.
const AddGame kThree(kMalayForThree, MakeMalay(3)), kFour(kMalayForFour, MakeMalay(4));

}  // namespace
}  // namespace cr::standin
