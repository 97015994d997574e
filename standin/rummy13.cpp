/*
 * Runs rounds of 13-card rummy, in a points game, a pool or a tournament. BeginRound deals and
 * NextTurn passes the turn; OnAsk, OnTimeUp and OnThought make the moves of people, of the clock
 * and of simple players. A round ends through Over, either because one player is left in or
 * because a hand was shown and the others have declared. mWinner separates the two phases: once it
 * is set, nobody has a turn any more. Points become money at once through Lose, except in a pool,
 * where they add up until one player remains.
 */
#include "cards/pack.h"
#include "rummy/cards/hand_groups.h"
#include "standin/hand_search.h"
#include "standin/rummy_table.h"

namespace cr::standin {
namespace {

using enum eMsgId;

constexpr int kCards = 13;
constexpr int kRummyTurn = 20, kDeclare = 10;  // seconds
constexpr int kNextRound = 10;  // seconds for the result, half of which a slow machine needs to lay it out
// Five first drops make 100 points, which still is in the pool; the sixth makes 120 and is out.
constexpr int kFirstDrop = 20, kDrop = 40, kMostPoints = 80, kPoolEnd = 101;

// What clients need to show things in peace.
constexpr double kRummyDealing = 6, kShowing = 3.2, kPaying = 1.5, kChipsFly = 6.5, kPoolPause = 2.5;

/// Can be shown with whatever card comes next.
constexpr CardValue kRummyLucky[] = {17, 18, 19, 42, 43, 44, 45, 55, 56, 57, 67, 68, 69};

class Rummy13 : public RummyTable {
public:
    enum eMode { ePoints = 2, ePool = 5, eTournament = 100 };
    explicit Rummy13(eMode mode) : RummyTable(13, 20), mMode(mode) {}

private:
    void BeginRound() override;
    void NextTurn() override;
    bool MayTakeTop() const override { return !GinVodiData(mPile.back(), mWild).IsJoker(); }
    std::vector<CardGroup> Arrange(const std::vector<CardValue>& cards) const override {
        return HandSearch(cards, mWild).Find().groups;
    }
    void OnAsk(int seat, Player* p, const Frame& frame) override;
    void OnThought(int seat) override;
    void OnTimeUp(int seat) override;
    int64_t GetLeavingPrice(int seat) override;
    int OnLeave(int seat) override;
    void OnLeft() override;
    void OnArrive(int seat) override;
    void Tell(Truth& truth) const override {
        RummyTable::Tell(truth);
        for (auto& [role, points] : mPoolPoints) truth.Add(role, {{"pool", points}});
        truth.more.insert({{"wild", mWild}, {"shown", mWinner != nullptr}});
    }
    // The points are filled as the entries are taken, so a pool admits nobody after its first
    // deal.
    bool IsJoinable() const override { return mMode != ePool || mPoolPoints.empty(); }
    void OnClose() override;

    void Drop(Player& p, const Frame* ask = nullptr);
    bool Show(Player& p, CardValue card, const std::vector<CardGroup>& groups);
    void BeginDeclaring();
    void Declare(Player& p, const std::vector<CardGroup>& groups, const Frame* ask = nullptr);
    void LookWhoDeclares();
    void Over(Player& winner);
    void EndPoolRound();
    bool IsPoolWon();
    void SendPoolUpdate(int seat, bool isOver, int64_t won = 0);
    gin::game::AllPoolPoint GetPoolPoints() const;

    int64_t CountIn() const { return std::ranges::count_if(mPlayers, &Player::IsIn); }
    void Lose(Player& p, int points);
    int GetPoints(const std::vector<CardGroup>& groups) const override;
    int GetRisk(int seat);
    CardValue GetMarked(Player p) const;

    const eMode mMode;
    int mWild = 0;
    // Points into mPlayers; null until a hand is shown, and reset by the next deal.
    Player* mWinner = nullptr;
    // By role id rather than seat; empty means that no entry has been taken yet.
    std::map<std::string, int> mPoolPoints;
    std::optional<gin::game::Over> mLast;
};

// --- The round

void Rummy13::BeginRound() {
    // Only a pool's first round takes entries; later ones find the points filled. Of two entries
    // of 100, a house share of 5 per cent would leave a jackpot of 190.
    if (mMode == ePool && mPoolPoints.empty()) {
        TakeEntries(GetDetail().point2glod());
        for (int i = 0; i < std::ssize(GetSeats()); ++i)
            if (IsPlaying(i)) mPoolPoints[GetSeats()[i].Role()] = 0;
        GetDetail().set_jackpot(static_cast<int32_t>(GetPot() - GetPot() * kHouseShare / 100));
    }
    mWinner = nullptr;
    mWild = 1 + Below(13);
    auto pack = ShuffledPacks(GetRandom());
    std::erase(pack, GinVodiUtil::SuitRank2Value(GinVodiData::Club, mWild));  // lies beside the stock
    Deal(std::move(pack), kRummyLucky);
    gin::game::Begin begin;
    begin.set_joker(mWild);
    begin.set_declareturn(kDeclare);
    begin.set_nextround(kNextRound);
    begin.set_jackpot(GetDetail().jackpot());
    SendBegin(begin);
    // The table may have ended this round, or begun another, while the cards were still being
    // dealt; the round number taken along keeps an old timer from passing the turn.
    After(Pace(kRummyDealing), [this, round = GetRound()] {
        if (IsRunning() && GetRound() == round) NextTurn();
    });
}

// Passes the turn to the next player still in. Who asked to drop is dropped only here, as the turn
// arrives, and then the count is taken again, since that drop may leave a sole winner.
void Rummy13::NextTurn() {
    for (;;) {
        if (CountIn() == 1) return Over(*std::ranges::find_if(mPlayers, &Player::IsIn));
        do mTurn = (mTurn + 1) % static_cast<int>(mPlayers.size());
        while (!mPlayers[mTurn].IsIn());
        if (mPlayers[mTurn].state != eWillDrop) break;
        Drop(mPlayers[mTurn]);
    }
    if (mPile.empty()) {  // whoever took its only card has left with it
        // MayTakeTop and OnThought read the pile's last card, so the pile must not be empty as a
        // turn begins.
        mPile.push_back(mStock.back());
        mStock.pop_back();
    }
    if (mStock.empty()) {  // the pile is turned over, its top card stays
        // Of a pile of 30 cards, 29 are shuffled into the new stock and the last stays to be
        // taken.
        mStock.assign(mPile.begin(), mPile.end() - 1);
        mPile.erase(mPile.begin(), mPile.end() - 1);
        std::ranges::shuffle(mStock, GetRandom());
    }
    BeginTurn();
}

/// The next turn is for the caller.
void Rummy13::Drop(Player& p, const Frame* ask) {
    Stop(p.seat);
    p.state = eDropped;
    // The field hasPicked remembers earlier turns, unlike the call HasPicked: who picked in a turn
    // before pays 40, though nothing is picked in this one.
    Lose(p, p.hasPicked ? kDrop : kFirstDrop);
    gin::game::DropCurRoundRsp answer;
    answer.set_dropstate(eDropped);
    answer.set_lostmoney(p.points);
    Reply(p, ask, CMD_S2C_GAME_DROP_CUR_ROUND, answer);
    gin::game::RivalDroped seen;
    seen.set_id(p.role);
    seen.set_lostmoney(p.points);
    SendAll(CMD_S2C_GAME_RIVAL_DROPED, seen, p.seat);
}

// --- The end of a round

bool Rummy13::Show(Player& p, CardValue card, const std::vector<CardGroup>& groups) {
    // Checked on a copy, so that a refused hand stays as it was and its owner can go on playing.
    std::vector<CardValue> rest = p.cards;
    if (!std::erase(rest, card) || !AreCards(groups, rest) || !GinVodiGroups::AsSent(groups, mWild).CanShow())
        return false;
    Stop(p.seat);
    p.cards = std::move(rest);
    p.groups = groups;
    p.state = eDeclared;
    mPile.push_back(card);
    // From here on OnAsk grants no turn and no drop, and OnLeft waits for the declarations instead
    // of passing the turn.
    mWinner = &p;
    gin::game::RivalDeclareShowTime show;
    show.set_id(p.role);
    show.set_declarecard(card);
    SendAll(CMD_S2C_GAME_RIVAL_SHOWTIME, show);
    After(Pace(kShowing), [this] {
        if (IsRunning()) BeginDeclaring();
    });
    return true;
}

void Rummy13::BeginDeclaring() {
    SendAll(CMD_S2C_GAME_DECLARE_TURN, gin::game::DeclareTurn());
    for (Player& p : mPlayers) {
        if (!p.IsIn()) continue;
        p.state = eDeclaring;
        Ask(p.seat, kDeclare + 1, false);  // their clock may run late
    }
    // If the rest have left during the pause, no declaration will come to end the round, so this
    // must look by itself.
    LookWhoDeclares();
}

void Rummy13::Declare(Player& p, const std::vector<CardGroup>& groups, const Frame* ask) {
    Stop(p.seat);
    if (AreCards(groups, p.cards)) p.groups = groups;
    p.groups = GetGroups(p);
    p.state = eDeclared;
    Lose(p, GetPoints(p.groups));
    gin::game::DeclareRsp answer;
    answer.set_succeed(true);
    answer.set_winner(mWinner->role);
    for (const Player& other : mPlayers) {
        if (other.state != eDeclared || &other == mWinner) continue;
        auto& declared = *answer.add_declares();
        declared.set_id(other.role);
        declared.set_misc(other.points);
    }
    Reply(p, ask, CMD_S2C_GAME_DECLARE, answer);
    gin::game::RivalDeclare seen;
    seen.set_id(p.role);
    seen.set_misc(p.points);
    SendAll(CMD_S2C_GAME_RIVAL_DECLARE, seen, p.seat);
    LookWhoDeclares();
}

void Rummy13::LookWhoDeclares() {
    // Between the show and the call to declare, the others are not yet declaring but still in;
    // CountIn keeps the round open for them.
    if (std::ranges::count(mPlayers, eDeclaring, &Player::state) || CountIn()) return;
    After(Pace(kPaying), [this] {
        if (IsRunning()) Over(*mWinner);
    });
}

/// The round is won once a hand is shown, though the others have yet to lay theirs.
void Rummy13::OnClose() {
    if (!mWinner || !IsRunning()) return;
    for (Player& p : mPlayers) {
        // No time is left to ask, so whoever still owes a declaration is charged for the hand as
        // it lies. Who dropped or declared has been charged already.
        if (&p == mWinner || !(p.IsIn() || p.state == eDeclaring)) continue;
        p.groups = GetGroups(p);
        p.state = eDeclared;
        Lose(p, GetPoints(p.groups));
    }
    Over(*mWinner);
}

void Rummy13::Over(Player& winner) {
    // The share must be kept before the pot is read, so that the winner gets what remains: of 40
    // points' worth, 38 at 5 per cent.
    const int64_t commission = mMode == ePool ? 0 : KeepShare(kHouseShare);
    const int64_t won = mMode == ePool ? 0 : GetPot();
    if (mMode != ePool) PayWinners({{winner.role, won}});
    gin::game::Over over;
    over.set_gameid(GetId());
    over.set_totalwin(static_cast<int32_t>(won));
    over.set_commistion(static_cast<int32_t>(commission));
    over.set_wildjocker(mWild);
    over.set_winerid(winner.role);
    for (Player& p : mPlayers) {
        const bool isWinner = &p == &winner;
        // The winner was paid above, so a seated player's balance already holds the prize. For one
        // who left, OnLeave saved the balance beforehand, and the prize is added: somebody may
        // show a hand and then leave.
        p.money = p.state != eLeft ? GetMoney(p.seat) : p.money + isWinner * won;
        CountGame(p.role, isWinner, mMode == eTournament ? 0 : won);  // chips are no gold
        auto& settle = *over.add_settles();
        settle.set_id(p.role);
        settle.set_gold(static_cast<int32_t>(mMode == ePool ? p.points : isWinner ? won : -p.paid));
        settle.set_totalmoney(static_cast<int32_t>(p.money));
        *settle.mutable_headinfo() = p.head;
        const auto groups = GetGroups(p);
        WriteGroups(groups, settle.mutable_groups());
        settle.set_winstate(isWinner ? 0 : 1);
        settle.set_misc(p.points);
        settle.set_actionstate(p.state);
        // Adds this round's points and reports the new total: 60 before and 40 now give 100.
        if (mMode == ePool) settle.set_poolpoint(mPoolPoints[p.role] += p.points);
    }
    mLast = over;
    mDealer = winner.role;
    SendAll(CMD_S2C_GAME_OVER, over);
    if (mMode == ePool) return EndPoolRound();
    if (mMode == eTournament) return Finish();
    EndRound(kChipsFly + kNextRound);
}

/// Who has 101 points is out.
void Rummy13::EndPoolRound() {
    SendAll(CMD_S2C_GAME_ALL_POOL_POINT, GetPoolPoints());
    auto isOut = [&](const Player& p) { return mPoolPoints[p.role] >= kPoolEnd; };
    for (const Player& p : mPlayers) {
        if (p.state == eLeft || !isOut(p)) continue;
        // Losers are marked done before IsPoolWon looks, since it counts the seats that are not.
        SendPoolUpdate(p.seat, true);
        SetDone(p.seat);
    }
    if (IsPoolWon()) return;
    for (const Player& p : mPlayers)
        if (p.state != eLeft && !isOut(p)) SendPoolUpdate(p.seat, false);
    EndRound(kPoolPause + kNextRound);
}

/// The last one takes the pool.
bool Rummy13::IsPoolWon() {
    const auto& seats = GetSeats();
    auto isIn = [](const Seat& s) { return s.hasEntered && !s.isDone; };
    if (std::ranges::count_if(seats, isIn) > 1) return false;
    const auto winner = std::ranges::find_if(seats, isIn);
    KeepShare(kHouseShare);
    const int64_t won = GetPot();
    PayWinners({{winner->Role(), won}});
    SendPoolUpdate(static_cast<int>(winner - seats.begin()), true, won);  // the prize, as the table names it
    Finish();
    return true;
}

void Rummy13::SendPoolUpdate(int seat, bool isOver, int64_t won) {
    const std::string& role = GetSeats()[seat].Role();
    gin::game::PoolUpdate update;
    update.set_point(mPoolPoints[role]);
    update.set_big_settle(isOver);
    update.set_winer_id(won ? role : "");
    update.set_winmoney(static_cast<int32_t>(won));
    Send(seat, CMD_S2C_GAME_POOL_UPDATE, update);
}

gin::game::AllPoolPoint Rummy13::GetPoolPoints() const {
    gin::game::AllPoolPoint all;
    for (auto& [role, points] : mPoolPoints) {
        auto& item = *all.add_list();
        item.set_role_id(role);
        item.set_pool_point(points);
    }
    return all;
}

void Rummy13::Lose(Player& p, int points) {
    p.points = points;
    // In a pool the entry is all that can be lost, so points cost nothing here. Elsewhere 40
    // points at 10 each are 400.
    if (mMode != ePool) p.paid = PayIn(p.seat, int64_t{points} * GetDetail().point2glod());
}

int Rummy13::GetPoints(const std::vector<CardGroup>& groups) const {
    return std::min(GinVodiGroups::AsSent(groups, mWild).InvalidNum(), kMostPoints);
}

// --- People

void Rummy13::OnAsk(int seat, Player* p, const Frame& frame) {
    const bool isTurn = p && IsTurn(*p) && !mWinner;
    switch (frame.id) {
        case CMD_C2S_GAME_DECLARE: {
            gin::game::Declare declare;
            if (frame.Read(declare) && p) {
                const auto groups = ReadGroups(declare.groups());
                // One request has two meanings: after a hand was shown it lays down a losing one,
                // and on the player's own turn it tries to win. A show that fails ends in the
                // refusal below.
                if (p->state == eDeclaring) return Declare(*p, groups, &frame);
                if (isTurn && HasPicked(*p) && Show(*p, declare.declare(), groups)) return;
            }
            return Answer(seat, frame, CMD_S2C_GAME_DECLARE, gin::game::DeclareRsp(), eNotYourTurn);
        }
        case CMD_C2S_GAME_DROP_CUR_ROUND: {
            gin::game::DropCurRoundRsp answer;
            if (!p || !p->IsIn() || mWinner)
                return Answer(seat, frame, CMD_S2C_GAME_DROP_CUR_ROUND, answer, eNotYourTurn);
            if (isTurn && !HasPicked(*p)) {
                Drop(*p, &frame);
                return NextTurn();
            }
            // Out of turn, or with a card picked, the request only marks the player for NextTurn
            // to drop, and a second one takes the mark back.
            p->state = p->state == eWillDrop ? eNormal : eWillDrop;
            answer.set_dropstate(p->state);
            answer.set_lostmoney(p->hasPicked ? kDrop : kFirstDrop);
            return Answer(seat, frame, CMD_S2C_GAME_DROP_CUR_ROUND, answer);
        }
        case CMD_C2S_GAME_GET_ALL_DROP_CARD: {
            gin::game::AllDropCard all;
            all.mutable_dropcard()->mutable_cards()->Assign(mDropped.begin(), mDropped.end());
            return Answer(seat, frame, CMD_S2C_GAME_RET_ALL_DROP_CARD, all);
        }
        case CMD_C2S_GAME_PRE_ROUND_HISTORY: {
            gin::game::PreRoundHistoryRsp answer;
            answer.set_havedata(mLast.has_value());
            *answer.mutable_gameover() = mLast.value_or(gin::game::Over());
            return Answer(seat, frame, CMD_S2C_GAME_PRE_ROUND_HISTORY, answer);
        }
        default:
            return;
    }
}

/// What blinks in the player's hand, grouped as the client groups it.
CardValue Rummy13::GetMarked(Player p) const {
    // The player is a copy, so this guess at the groups doesn't reach the table. The last card is
    // left out as the one just picked.
    if (p.groups.empty()) p.groups = Arrange({p.cards.begin(), p.cards.end() - 1});  // nobody has said how they lie
    CardList hand;
    for (const CardGroup& group : GetGroups(p))
        for (CardValue card : group) hand.emplace_back(card, mWild);
    return GetCardToThrow(GinVodiGroups::AsHeld(hand).GetWillThrowCard(), hand);
}

void Rummy13::OnTimeUp(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return;
    // Who is away can't lay his cards side by side.
    if (p->state == eDeclaring) return Declare(*p, HandSearch(p->cards, mWild).Find().groups);
    // Takes from the stock, then throws, so a missed turn leaves 13 cards as a played one does.
    if (!HasPicked(*p)) Pick(*p, false);
    Discard(*p, GetMarked(*p));
}

/// Plays as people do. The search sees everything, and would win after three turns.
void Rummy13::OnThought(int seat) {
    constexpr int kSeesTheEnd = 20, kIsDistracted = 50;  // per cent of turns
    Player* p = FindPlayer(seat);
    if (!p) return;
    const auto now = HandSearch(p->cards, mWild).Find();
    // Who has dropped only waits for the end.
    const bool hurries =
        std::ranges::none_of(mPlayers, [&](auto& o) { return o.IsIn() && !GetSeats()[o.seat].isSimple; });
    if (p->state == eDeclaring) return Declare(*p, now.groups);
    if (HasPicked(*p)) {
        // Even a finished hand waits: it is shown only after all have had a turn, and then in
        // about one turn of five unless no person is still in.
        if (!now.cost && HaveAllPlayed() && (hurries || Below(100) < kSeesTheEnd) && Show(*p, now.discard, now.groups))
            return;
        const bool isDistracted = !hurries && Below(100) < kIsDistracted;
        const CardGroup& loose = now.groups.back();
        return Discard(*p, isDistracted ? loose[Below(static_cast<int>(loose.size()))] : now.discard);
    }
    constexpr int kHopeless = 130;
    // With two left, a drop would end the round before all have played, so none happens then.
    const bool isEnd = CountIn() == 2 && !HaveAllPlayed();
    if (!p->hasPicked && now.cost > kHopeless && !isEnd && Below(2)) {
        Drop(*p);
        return NextTurn();
    }
    const CardValue top = mPile.back();
    bool wantsTop = false;
    if (!GinVodiData(top, mWild).IsJoker() && Below(5)) {
        std::vector<CardValue> with = p->cards;
        with.push_back(top);
        const auto then = HandSearch(with, mWild).Find();
        // The pile's card must be worth keeping and lower the cost by more than 8: from 60 to 51
        // it is taken, to 52 it is not.
        wantsTop = then.discard != top && then.cost + 8 < now.cost;
    }
    Pick(*p, wantsTop);
    Ask(seat, kRummyTurn);
}

/// Points for leaving now, from the announcement on. Who has dropped or declared loses no more.
int Rummy13::GetRisk(int seat) {
    const Player* p = FindPlayer(seat);
    if (!p) return IsAnnounced() ? kFirstDrop : 0;
    if (!p->IsIn() && p->state != eDeclaring) return 0;
    return mWinner ? GetPoints(GetGroups(*p)) : p->hasPicked ? kDrop : kFirstDrop;
}

int64_t Rummy13::GetLeavingPrice(int seat) {
    const int points = GetRisk(seat);
    if (mMode != ePool) return int64_t{points} * GetDetail().point2glod();
    return points && mPoolPoints.empty() ? GetDetail().point2glod() : 0;  // its entry, which the first deal takes
}

int Rummy13::OnLeave(int seat) {
    // Worked out first, since the state set below would make the risk zero. A risk of zero leaves
    // the points of an earlier drop or declaration as they are.
    const int points = GetRisk(seat);
    const int64_t paid = PayIn(seat, GetLeavingPrice(seat));
    Player* p = FindPlayer(seat);
    if (!p) return points;
    if (points) {
        p->points = points;
        p->paid = paid;
    }
    // Over reads this instead of the seat, which may no longer be this player's by then.
    p->money = GetMoney(seat);
    p->state = eLeft;
    return p->points;
}

void Rummy13::OnLeft() {
    if (!IsRunning()) {
        IsPoolWon();
        return;
    }
    if (mWinner) return LookWhoDeclares();
    if (CountIn() == 1) return Over(*std::ranges::find_if(mPlayers, &Player::IsIn));
    // While dealing, the timer from BeginRound starts the first turn; passing it here too would
    // skip a player.
    if (!mIsDealing && !mPlayers[mTurn].IsIn()) NextTurn();
}

void Rummy13::OnArrive(int seat) {
    if (!mPoolPoints.empty()) SendOnce(seat, CMD_S2C_GAME_ALL_POOL_POINT, GetPoolPoints());
    RummyTable::OnArrive(seat);
}

Game MakeRummy13(int gameType) {
    Game game;
    game.make = [gameType] { return std::make_unique<Rummy13>(static_cast<Rummy13::eMode>(gameType)); };
    game.seats = 6;
    // A pool risks one entry, so its stakes are reckoned for 1; a points game can cost 80 points.
    game.stakes = MakeStakes(gameType == Rummy13::ePool ? 1 : kMostPoints);
    if (gameType != Rummy13::eTournament) return game;
    game.seats = 2;
    game.seatGap = 3;  // face to face
    game.money = eChips;
    game.stakes = {{kMostPoints * 10, std::numeric_limits<int32_t>::max(), 10}};
    return game;
}

// Constructing these objects passes each mode's game to AddGame as the program starts; no function
// here has to be called for it.
const AddGame kPoints(Rummy13::ePoints, MakeRummy13(Rummy13::ePoints)),
    kPool(Rummy13::ePool, MakeRummy13(Rummy13::ePool)),
    kTournament(Rummy13::eTournament, MakeRummy13(Rummy13::eTournament));

}  // namespace

}  // namespace cr::standin
