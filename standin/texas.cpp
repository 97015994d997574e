/*
 * Runs Texas hold'em rounds at a table, with timed steps between the betting rounds. BeginRound
 * deals, takes the blinds and leads to NextTurn, which asks the next player who still owes a
 * decision; Bet and Fold come back to it. When nobody is left to ask, EndBets turns cards and
 * starts another betting round, or goes on by itself if fewer than two can bet. End splits the
 * pots and pays. The whole board is dealt at the start, and mShown tells how much of it players
 * may know.
 */
#include <algorithm>
#include <span>

#include "cards/pack.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/game_texas.pb.h"
#include "standin/tables.h"
#include "standin/texas_hand.h"

namespace cr::standin {
namespace {

using enum eMsgId;

constexpr int kHoldemTurn = 15;  // seconds
constexpr int kBuyIn = 100;      // big blinds
// What clients need to show things in peace, in seconds.
constexpr double kDeal = 3.9, kStreet = 1.3, kRunOut = 2.2, kHoldemResult = 2.4, kPotShown = 2.5;

/// Two cards each, five for all. Players bet that their best five win; who can't pay more stays in for what they have
/// paid.
class Texas : public Table {
    struct Player {
        std::string role;
        // Who has left stays in mPlayers until the next deal, since the money paid still belongs
        // to the pots and mTurn and mDealer are indexes into it.
        int seat;  // -1: has left
        std::vector<CardValue> cards;
        int64_t bet = 0, paid = 0;  // in this betting round, and in all
        bool isOut = false, hasActed = false;
    };

    // --- The table

    void BeginRound() override;
    void OnFrame(int seat, const Frame& frame) override;
    void OnThought(int seat) override;
    void OnTimeUp(int seat) override;
    int OnLeave(int seat) override;
    void OnLeft() override;
    void OnArrive(int seat) override;
    void OnClose() override;
    void OnRest() override;
    void OnMoney(int) override {}  // clients reckon it from the bets
    void Tell(Truth& truth) const override;

    // --- Turns

    int64_t GetBlind() const { return GetDetail().point2glod(); }
    // Null for who has folded, left or just watches, so callers can treat these alike.
    Player* Find(int seat) {
        const auto i = std::ranges::find(mPlayers, seat, &Player::seat);
        return seat < 0 || i == mPlayers.end() || i->isOut ? nullptr : &*i;
    }
    size_t Next(size_t player) const { return (player + 1) % mPlayers.size(); }
    int64_t GetStack(const Player& p) const { return p.seat < 0 ? 0 : GetMoney(p.seat); }
    bool CanBet(const Player& p) const { return !p.isOut && GetStack(p) > 0; }
    // Compares addresses, so p must be the element of mPlayers itself and not a copy.
    bool IsTurn(const Player& p) const { return mIsOpen && &p == &mPlayers[mTurn]; }
    long CountIn() const { return std::ranges::count(mPlayers, false, &Player::isOut); }
    // Cancels the step still waiting, so that no two of them can drive the round at once.
    void Then(double seconds, void (Texas::*next)()) {
        Cancel(mStep);
        mStep = After(Pace(seconds), [this, next] { (this->*next)(); });
    }
    void NextTurn();
    void EndBets();

    // --- What players do; false: not now

    void Pay(Player& p, int64_t chips);
    bool Bet(Player& p, int64_t chips);
    void Fold(Player& p);

    // --- The end

    void End();

    // --- Simple players

    double GetChance(const Player& p);

    std::vector<Player> mPlayers;  // by seat
    std::vector<CardValue> mBoard;
    size_t mShown = 0;  // cards of it
    int mDealerSeat = -1;
    size_t mDealer = 0, mTurn = 0;
    bool mIsOpen = false;                // the turn's player may act
    int64_t mMost = 0, mLeastRaise = 0;  // in this betting round
    uint64_t mStep = 0;
    // Kept by role and not by seat, so the choice goes with the player and outlasts the round.
    std::map<std::string, bool> mFillsUp;  // by role; on unless switched off
};

void Texas::BeginRound() {
    auto cards = ShuffledPacks(GetRandom(), 1, 0);
    // Takes the card out of the pack as well, or it could be dealt a second time.
    auto take = [&](CardValue card) {
        std::erase(cards, card);
        return card;
    };
    mPlayers.clear();
    mBoard.clear();
    for (int i = 0; i < std::ssize(GetSeats()); ++i)
        if (IsPlaying(i)) mPlayers.push_back({GetSeats()[i].Role(), i, {}});
    for (Player& p : mPlayers)
        if (mBoard.empty() && TakeLuck(p.seat)) {
            p.cards = {take(17), take(33)};  // four aces
            mBoard = {take(49), take(65)};
        }
    // Fills up to count instead of adding count: a lucky player already has two cards, and a board
    // with two aces gets three more.
    auto deal = [&](std::vector<CardValue>& to, size_t count) {
        for (; to.size() < count; cards.pop_back()) to.push_back(cards.back());
    };
    for (Player& p : mPlayers) deal(p.cards, 2);
    deal(mBoard, 5);
    mShown = 0;
    mIsOpen = false;

    // The seat is remembered and not the index, as indexes shift when people come and go. With
    // players on seats 0, 2 and 3, the deal goes from 2 to 3, and then, with no higher seat, back
    // to 0.
    const auto next = std::ranges::find_if(mPlayers, [&](auto& p) { return p.seat > mDealerSeat; });
    mDealer = next == mPlayers.end() ? 0 : static_cast<size_t>(next - mPlayers.begin());
    mDealerSeat = mPlayers[mDealer].seat;
    gin::game::Begin begin;
    begin.set_joker(0);
    begin.set_turn(kHoldemTurn);
    begin.set_bankerid(mPlayers[mDealer].role);
    SendHands(std::move(begin), mPlayers);

    // Clients take the blinds by themselves.
    const size_t small = Next(mDealer), big = Next(small);
    Pay(mPlayers[small], GetBlind() / 2);
    Pay(mPlayers[big], GetBlind());
    // The call is a full blind even if the big blind's player couldn't pay that much.
    mMost = mLeastRaise = GetBlind();
    // NextTurn moves on before it asks, so the player after the big blind is first. The big blind
    // hasn't acted yet and still gets a turn if others just call.
    mTurn = big;
    Then(kDeal, &Texas::NextTurn);
}

void Texas::NextTurn() {
    mIsOpen = false;
    if (CountIn() == 1) return End();
    const bool hasRival = std::ranges::count_if(mPlayers, [&](auto& p) { return CanBet(p); }) > 1;
    // What a player paid more than all others comes back: nobody is asked for that.
    auto isPaid = [&](const Player& p) {
        return p.bet >= mMost || std::ranges::all_of(mPlayers, [&](auto& o) { return &o == &p || o.bet <= p.bet; });
    };
    // Goes round once and ends with the player it started from. A raise lifts mMost above the
    // others' bets, so they are asked again though hasActed is still set.
    for (size_t i = 0; i < mPlayers.size(); ++i) {
        mTurn = Next(mTurn);
        Player& p = mPlayers[mTurn];
        if (!CanBet(p) || (hasRival ? p.bet >= mMost && p.hasActed : isPaid(p))) continue;
        mIsOpen = true;
        gin::game::Turn turn;
        turn.set_turn(kHoldemTurn);
        turn.set_id(p.role);
        turn.set_upcard(0);
        turn.set_pilecard(0);
        turn.set_pilenum(0);
        SendAll(CMD_S2C_GAME_TURN, turn);
        return Ask(p.seat, kHoldemTurn);
    }
    EndBets();
}

void Texas::EndBets() {
    for (Player& p : mPlayers) {
        p.bet = 0;
        p.hasActed = false;
    }
    mMost = 0;
    mLeastRaise = GetBlind();
    if (mShown == mBoard.size()) return End();
    gin::game::DrawCard street;
    // Three cards first, then one at a time: mShown goes 0, 3, 4, 5, and the next call ends the
    // round.
    for (const size_t to = mShown ? mShown + 1 : 3; mShown < to; ++mShown) street.add_cards(mBoard[mShown]);
    SendAll(CMD_S2C_GAME_DRAW_CARD, street);
    const bool isOpen = std::ranges::count_if(mPlayers, [&](auto& p) { return CanBet(p); }) > 1;
    // The dealer's place, so that betting starts with the next player who can bet.
    mTurn = mDealer;
    // With nobody left to bet against, this method calls itself after a pause until the board is
    // complete.
    isOpen ? Then(kStreet, &Texas::NextTurn) : Then(kRunOut, &Texas::EndBets);
}

// --- What players do

void Texas::OnFrame(int seat, const Frame& frame) {
    Player* p = IsRunning() ? Find(seat) : nullptr;
    bool isDone = false;
    eMsgId answer = frame.id;
    switch (frame.id) {
        case CMD_C2S_GAME_RAISE: {
            answer = CMD_S2C_GAME_RAISE;
            gin::game::Raise raise;
            // multiple is an amount of chips here, not a factor. Read and Bet come after the turn
            // check, so a frame out of turn changes nothing.
            isDone = p && IsTurn(*p) && frame.Read(raise) && Bet(*p, raise.multiple());
            break;
        }
        case CMD_C2S_GAME_DROP_CUR_ROUND:
            answer = CMD_S2C_GAME_DROP_CUR_ROUND;
            if ((isDone = p && IsTurn(*p))) Fold(*p);
            break;
        // Allowed at any time, also between rounds and after folding; OnArrive sends the new state
        // back.
        case CMD_C2S_GAME_TEXAS_AUTO_BUY_GOLD: {
            gin::game::C2STexasAutoBuyGold change;
            if (!frame.Read(change)) return;
            mFillsUp[GetSeats()[seat].Role()] = change.changedstate();
            return OnArrive(seat);
        }
        default:
            return;
    }
    if (!isDone) Answer(seat, frame, answer, gin::common::EmptyMessage(), eNotYourTurn);
}

void Texas::Pay(Player& p, int64_t chips) {
    // The amount PayIn reports is booked, not the one asked for, so a blind larger than the stack
    // counts as what was there.
    const int64_t paid = PayIn(p.seat, chips);
    p.bet += paid;
    p.paid += paid;
}

bool Texas::Bet(Player& p, int64_t chips) {
    // chips is what is added now. With mMost at 100, 50 already bet and a least raise of 100, a
    // player may pay 50, or 150 and more, or the whole stack, however small.
    const int64_t call = mMost - p.bet, stack = GetStack(p);
    if (chips < 0 || chips > stack) return false;
    if (chips != stack && chips != call && chips < call + mLeastRaise) return false;
    // Reached only by a valid bet: a refused one leaves clock and money alone, so the caller may
    // try another amount.
    Stop(p.seat);
    Pay(p, chips);
    p.hasActed = true;
    // Must come before mMost changes. A bet of 300 over 100 makes the least raise 200, so the next
    // goes to at least 500; going all in for less doesn't lower it.
    mLeastRaise = std::max(mLeastRaise, p.bet - mMost);
    mMost = std::max(mMost, p.bet);
    gin::game::RetRaise bet;
    bet.set_role(p.role);
    bet.set_types(1);
    bet.set_mingbrand(false);
    bet.set_gold(static_cast<int32_t>(chips));
    bet.set_prizepool(static_cast<int32_t>(GetPot()));
    SendAll(CMD_S2C_GAME_RAISE, bet);
    NextTurn();
    return true;
}

void Texas::Fold(Player& p) {
    Stop(p.seat);
    p.isOut = true;
    gin::game::DropCurRoundRsp own;
    own.set_dropstate(0);
    own.set_lostmoney(static_cast<int32_t>(p.paid));
    Send(p.seat, CMD_S2C_GAME_DROP_CUR_ROUND, own);
    gin::game::RivalDroped other;
    other.set_id(p.role);
    other.set_lostmoney(own.lostmoney());
    SendAll(CMD_S2C_GAME_RIVAL_DROPED, other, p.seat);
    NextTurn();
}

// --- The end

void Texas::End() {
    Cancel(mStep);
    mIsOpen = false;
    const bool isShown = CountIn() > 1;
    std::vector<const Player*> players;
    std::vector<TexasBest> hands;
    std::vector<TexasStake> stakes;
    // Starts after the dealer, because SplitPots gives odd chips to the winners who come first.
    for (size_t i = 0, at = Next(mDealer); i < mPlayers.size(); ++i, at = Next(at)) {
        const Player& p = mPlayers[at];
        std::vector<CardValue> cards = p.cards;
        cards.insert(cards.end(), mBoard.begin(), mBoard.end());
        players.push_back(&p);
        hands.push_back(FindBest(cards));
        // A score of 0 marks who is out: such players pay into the pots but can't win them.
        stakes.push_back({p.paid, p.isOut ? 0 : hands.back().score});
    }
    Shares won;
    gin::game::TexasOver over;
    for (const TexasPot& pot : SplitPots(stakes)) {
        auto& shown = *over.add_poolsettles();
        shown.set_gameid(GetId());
        for (auto& [player, money, hasWon] : pot.shares) {
            const Player& p = *players[player];
            won[p.role] += money;
            auto& settle = *shown.add_settles();
            settle.set_id(p.role);
            settle.set_gold(static_cast<int32_t>(money));
            settle.set_winstate(hasWon ? 0 : 1);
            // If the others folded, the last player's cards stay hidden.
            if (!isShown) continue;
            const TexasBest& hand = hands[player];
            // The first group is the player's own two cards, the second the best five.
            settle.add_groups()->mutable_cards()->Assign(p.cards.begin(), p.cards.end());
            settle.add_groups()->mutable_cards()->Assign(hand.five.begin(), hand.five.end());
            settle.set_texasscore(hand.score);
        }
    }
    SendAll(CMD_S2C_GAME_OVER, over);
    PayWinners(won);
    for (const Player& p : mPlayers) {
        // Getting back just what was paid, or less, is no win.
        CountGame(p.role, won[p.role] > p.paid, won[p.role]);
        if (p.seat >= 0) TellMoney(p.seat);
    }
    // Time for each pot to be shown: two pots give 2.4 + 2 * 2.5 = 7.4 seconds.
    EndRound(kHoldemResult + kPotShown * over.poolsettles_size());
}

/// Nobody can bet any more, only the cards have yet to be turned.
void Texas::OnClose() {
    const auto count = std::ranges::count_if(mPlayers, [&](auto& p) { return CanBet(p); });
    // mIsOpen is also false while cards are being dealt, and mShown rules that out. End rates the
    // whole board, so the result is the one that the remaining cards would have brought.
    if (IsRunning() && mShown && !mIsOpen && count < 2) End();
}

// --- People

void Texas::OnArrive(int seat) {
    const auto state = mFillsUp.find(GetSeats()[seat].Role());
    gin::game::S2CTexasAutoBuyGold told;
    told.set_changedstate(state == mFillsUp.end() || state->second);
    told.set_minbetchip(static_cast<int32_t>(GetBlind()));
    SendOnce(seat, CMD_S2C_GAME_TEXAS_AUTO_BUY_GOLD, told);
}

/// Chips are filled up, unless the player wants to play with what is there.
void Texas::OnRest() {
    for (int i = 0; i < std::ssize(GetSeats()); ++i) {
        if (!GetSeats()[i].hasEntered) continue;
        const auto state = mFillsUp.find(GetSeats()[i].Role());
        if (state == mFillsUp.end() || state->second) BuyIn(i, kBuyIn * GetBlind());
    }
}

int Texas::OnLeave(int seat) {
    // Before the seat is cleared, since Find looks for it. The loop below also reaches players who
    // had folded.
    if (Player* p = Find(seat)) p->isOut = true;
    for (Player& p : mPlayers)
        if (p.seat == seat) p.seat = -1;  // the seat may soon be another's
    return 0;
}

void Texas::OnLeft() {
    if (!IsRunning()) return;
    if (CountIn() == 1) return End();
    // If somebody else has the turn, or a timed step is waiting, the round simply goes on.
    if (mIsOpen && mPlayers[mTurn].seat < 0) NextTurn();
}

void Texas::OnTimeUp(int seat) {
    Player* p = Find(seat);
    if (!p || !IsTurn(*p)) return;
    TellLate(seat);
    // Who owes nothing checks; who would have to pay folds.
    if (p->bet != mMost || !Bet(*p, 0)) Fold(*p);
}

void Texas::Tell(Truth& truth) const {
    for (const Player& p : mPlayers) truth.cards[p.role] = p.cards;
    // Just the cards already turned, while the players' hands are told in full.
    truth.pile.assign(mBoard.begin(), mBoard.begin() + static_cast<std::ptrdiff_t>(mShown));
    truth.more.insert({{"turn", mIsOpen}, {"most", mMost}, {"raise", mLeastRaise}});
    for (const Player& p : mPlayers) truth.more[p.role] = p.bet;
}

// --- Simple players

/// How often these cards win against any others, by a few trials.
double Texas::GetChance(const Player& p) {
    constexpr int kTrials = 24;
    std::vector<CardValue> rest = ShuffledPacks(GetRandom(), 1, 0);
    const std::span board(mBoard.data(), mShown);
    // The rivals' real cards and the hidden board stay in the pack, so the estimate uses only what
    // this player may know.
    std::erase_if(rest, [&](CardValue c) { return std::ranges::count(p.cards, c) || std::ranges::count(board, c); });
    double wins = 0;
    for (int i = 0; i < kTrials; ++i) {
        std::ranges::shuffle(rest, GetRandom());
        size_t next = 0;
        std::array<CardValue, 7> cards{};
        for (size_t c = 0; c < 5; ++c) cards[c] = c < mShown ? mBoard[c] : rest[next++];
        std::ranges::copy(p.cards, cards.begin() + 5);
        const uint64_t own = FindBest(cards).score;
        bool hasWon = true;
        // Rivals take turns in the last two places, which is why the own score is worked out
        // before. A tie counts as a win; 18 wins give 18 / 24 = 0.75.
        for (long rival = CountIn(); hasWon && rival > 1; --rival) {
            cards[5] = rest[next++];
            cards[6] = rest[next++];
            hasWon = FindBest(cards).score <= own;
        }
        wins += hasWon;
    }
    return wins / kTrials;
}

/// Pays what the cards are worth, and bluffs a little.
void Texas::OnThought(int seat) {
    Player* p = Find(seat);
    if (!p || !IsTurn(*p)) return;
    const int64_t call = std::min(mMost - p->bet, GetStack(*p)), pot = GetPot();
    const double chance = GetChance(*p) + Below(10) * 0.01;
    const bool isBluffing = Below(100) < 6;
    const double fair = 1.0 / static_cast<double>(CountIn());
    // With three players left, fair is a third, so a chance above 0.5 raises in 45 of 100 cases.
    if (isBluffing || (chance > fair * 1.5 && Below(100) < 45)) {
        // A quarter, half or three quarters of the pot, rounded down to whole blinds: with a pot
        // of 750 and a blind of 100, a quarter is 187 and becomes 100. If the stack is too small,
        // Bet refuses and the code goes on to all in or a call.
        const int64_t raise = std::max(mLeastRaise, pot * (1 + Below(3)) / 4 / GetBlind() * GetBlind());
        if (Bet(*p, call + raise) || (chance > 0.7 && Bet(*p, GetStack(*p)))) return;
    }
    int64_t prize = 0;  // what others have paid beyond the own means goes back to them
    // Having paid 100 with 200 to call, against others who paid 300 and 1000, the prize is 100 +
    // 300 + 300 = 700. Calling then needs a chance of 200 / 900, about 0.22.
    for (const Player& other : mPlayers) prize += std::min(other.paid, p->paid + call);
    if (call && chance < static_cast<double>(call) / static_cast<double>(call + prize)) return Fold(*p);
    Bet(*p, call);
}

Game MakeTexas() {
    Game game;
    game.make = [] { return std::make_unique<Texas>(); };
    game.seats = 5;
    game.stakes = MakeStakes(kBuyIn);
    game.newcomers = Game::eWatches;
    game.buyIn = kBuyIn;
    return game;
}

// Nothing reads this object; it is there for its constructor, which is handed the finished game.
const AddGame kTexas(8, MakeTexas());

}  // namespace
}  // namespace cr::standin
