/*
 * Plays the betting rounds of a card game as a chain of steps, each of which either asks one seat
 * or sets the one timer that Then keeps. BeginRound deals and leads to NextTurn, which ends the
 * round or opens a turn. Frames, missed time and the thoughts of simulated players all lead to the
 * same actions: See, Bet, Pack and Compare. Bet and Pack go on to NextTurn, Compare first to
 * ShowHands, and End pays the pot. Who may act follows from mTurn, mIsOpen, mOther and
 * mIsAnswering, so these must be set before anybody is asked.
 */
#include <cmath>

#include "cards/pack.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "standin/patti_hand.h"
#include "standin/tables.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// Three cards each, and whoever stays in or has the best of them takes the pot. Whoever has looked at their cards pays
/// double.
class TeenPatti : public Table {
    static constexpr int kTurn = 20, kAnswer = 10;                        // seconds
    static constexpr int kMostChaal = 128, kMostPot = 1024, kBlinds = 4;  // in boots; rounds that may be played blind
    static constexpr int kLeastBoots = 10;                                // to play another round
    // What clients need to show things in peace, in seconds.
    static constexpr double kBoot = 2, kDealt = 0.6, kAsking = 1.6, kAnswered = 1.6, kComparing = 4.2, kLoser = 1.6,
                            kResult = 6, kBanner = 2.6;

    // Made anew for each round. Whoever packs or leaves stays in the list and is only marked as
    // out, because timers hold references to these entries and the order of turns is counted from
    // them. The list must not grow or shrink during a round.
    struct Player {
        std::string role;
        int seat;
        std::vector<CardValue> cards;
        bool isSeen = false, isOut = false;
        int blindTurns = 0;
    };

    // --- The table

    void BeginRound() override;
    void OnFrame(int seat, const Frame& frame) override;
    void OnThought(int seat) override;
    void OnTimeUp(int seat) override;
    int OnLeave(int seat) override;
    bool CanStay(int seat) const override { return GetMoney(seat) >= kLeastBoots * GetBoot(); }
    void OnLeft() override;
    void OnClose() override;
    void Tell(Truth& truth) const override {
        for (const Player& p : mPlayers) {
            truth.cards[p.role] = p.cards;
            truth.Add(p.role, {{"seen", p.isSeen}, {"out", p.isOut}});
        }
        truth.more.insert({{"unit", mUnit}, {"turn", mIsOpen}, {"turns", mTurns}, {"answering", mIsAnswering}});
    }

    // --- Turns

    Player* FindPlayer(int seat) {
        // Gives null for watchers and for those who are out, so a caller needs no other check that
        // the seat still has a hand to play.
        const auto i = std::ranges::find_if(mPlayers, [&](auto& p) { return p.seat == seat && !p.isOut; });
        return i == mPlayers.end() ? nullptr : &*i;
    }
    long CountIn() const { return std::ranges::count(mPlayers, false, &Player::isOut); }
    /// The next of those who are in, or with -1 the one before.
    Player& Next(const Player& from, int step = 1) {
        // The index comes from the address, so from must be an element of mPlayers; it may be out
        // itself. Adding the count keeps a step back from going below zero: from 0 of 4, (0 - 1 +
        // 4) % 4 is 3. If only from is in, it is returned itself, and with nobody in the loop
        // would not end.
        const int count = static_cast<int>(mPlayers.size());
        int i = static_cast<int>(&from - mPlayers.data());
        do i = (i + step + count) % count;
        while (mPlayers[i].isOut);
        return mPlayers[i];
    }
    // Also finds a player who is already out. NextTurn needs that, as it counts on from the one
    // who has just packed or left.
    Player& GetTurn() { return *std::ranges::find(mPlayers, mTurn, &Player::seat); }
    bool IsTurn(const Player& p) const { return mIsOpen && mTurn == p.seat; }
    void NextTurn();
    /// What comes when clients have shown the last thing.
    void Then(double seconds, std::function<void()> f) {
        // At most one step is waiting at a time, so a new one replaces the old and two chains can
        // never run side by side.
        Cancel(mStep);
        mStep = After(Pace(seconds), std::move(f));
    }

    // --- What players do; false: not now

    int64_t GetBoot() const { return GetDetail().point2glod(); }
    // With a unit of 200, a player who has looked and doubles pays 200 * 2 * 2 = 800.
    int64_t GetPrice(const Player& p, int multiple) const { return mUnit * (p.isSeen ? 2 : 1) * multiple; }
    bool CanPay(const Player& p, int multiple) const;
    void Pay(Player& p, int multiple);
    void TellPaid();
    void See(Player& p);
    bool Bet(Player& p, int multiple);
    void Pack(Player& p);
    bool Compare(Player& p, int multiple);
    void AnswerSideShow(bool isYes);
    void ShowHands();
    /// Of equal hands, who asked loses.
    static Player& FindLoser(Player& asker, Player& other) {
        return PattiHand(other.cards) < PattiHand(asker.cards) ? other : asker;
    }
    /// shown: whose hands all may see.
    void End(const Player& winner, const std::vector<const Player*>& shown, bool isForced = false);

    std::vector<Player> mPlayers;  // by seat
    std::string mDealer;
    int64_t mUnit = 0;     // what a blind player pays
    int mTurn = -1;        // a seat
    bool mIsOpen = false;  // they may act
    int mTurns = 0;
    uint64_t mStep = 0;
    // Stays at -1 except from the moment a comparison is paid until the next turn.
    int mOther = -1;            // whose hand is compared with that of the turn
    bool mIsAnswering = false;  // they are asked whether they agree
    // This and mHasPaidSeen keep the last payment for messages sent seconds later. A player may
    // look at their cards in the meantime, so isSeen could no longer tell how they paid.
    int64_t mPaid = 0;
    bool mHasPaidSeen = false;
    // Carries the seat from OnLeave to OnLeft, which is not told who went.
    int mLeaving = -1;
};

void TeenPatti::BeginRound() {
    TakeEntries(GetBoot());
    auto cards = ShuffledPacks(GetRandom(), 1, 0);
    mPlayers.clear();
    for (int i = 0; i < std::ssize(GetSeats()); ++i)
        if (IsPlaying(i)) mPlayers.push_back({GetSeats()[i].Role(), i, {}});
    // Lucky players are served before anybody draws, and their aces are taken out of the pack so
    // that nobody else is dealt the same cards. The loop after this one gives them nothing more,
    // as they already hold three.
    for (Player& p : mPlayers)
        if (TakeLuck(p.seat)) {
            p.cards = {17, 33, 49};  // three aces
            for (CardValue card : p.cards) std::erase(cards, card);
        }
    for (Player& p : mPlayers)
        for (; p.cards.size() < 3; cards.pop_back()) p.cards.push_back(cards.back());
    mUnit = GetBoot();
    mOther = -1;
    mIsOpen = mIsAnswering = false;
    mTurns = 0;

    // The deal goes round.
    auto dealer = std::ranges::find(mPlayers, mDealer, &Player::role);
    // The dealer is remembered by role, as seats may change hands between rounds. In the first
    // round, or when the last dealer no longer plays, one is drawn by chance.
    Player& next = dealer == mPlayers.end() ? mPlayers[Below(static_cast<int>(mPlayers.size()))] : Next(*dealer);
    mDealer = next.role;
    gin::game::GemeBegin begin;
    begin.set_gameid(GetId());
    begin.set_double_(false);
    begin.set_turn(kTurn);
    begin.set_basic(static_cast<int32_t>(GetBoot()));
    begin.set_showtime(static_cast<int32_t>(kComparing));
    begin.set_next_round(static_cast<int32_t>(kResult));
    begin.set_banker_id(mDealer);
    begin.set_player_num(static_cast<int32_t>(mPlayers.size()));
    begin.set_prizepool(static_cast<int32_t>(GetPot()));
    SendAll(CMD_S2C_GAME_BEGIN_TEENPATTI, begin);
    // The dealer counts as the one who has just played, so the first turn goes to the player after
    // them. With four players it opens after 2 + 4 * 0.6 = 4.4 seconds.
    mTurn = next.seat;
    Then(kBoot + kDealt * static_cast<double>(mPlayers.size()), [this] { NextTurn(); });
}

void TeenPatti::NextTurn() {
    Cancel(mStep);
    mIsAnswering = false;
    mOther = -1;
    // Looked up before the checks because it also serves the first of them: when only one is left,
    // the next player is that winner.
    Player& next = Next(GetTurn());
    if (CountIn() == 1) return End(next, {});
    // With a boot of 100 the pot is full at 102,400. All who are still in then show their hands
    // and the best score wins.
    if (GetPot() >= kMostPot * GetBoot()) {
        std::vector<const Player*> in;
        for (const Player& p : mPlayers)
            if (!p.isOut) in.push_back(&p);
        const auto best = std::ranges::max_element(in, {}, [](auto* p) { return PattiHand(p->cards).score; });
        return End(**best, in, true);
    }
    mTurn = next.seat;
    mIsOpen = true;
    gin::game::RoundTeenPatti turn;
    turn.set_role(next.role);
    turn.set_round(++mTurns);
    SendAll(CMD_S2C_GAME_ROUND_TEENPATTI, turn);
    // The old count is compared, so turns one to four may be played blind and the fifth opens the
    // cards. This happens before the question, so that turn already costs double.
    if (!next.isSeen && next.blindTurns++ == kBlinds) See(next);
    Ask(next.seat, kTurn);
}

// --- What players do

void TeenPatti::OnFrame(int seat, const Frame& frame) {
    Player* p = IsRunning() ? FindPlayer(seat) : nullptr;
    bool isDone = false;
    // An answer has the id of its request plus one. It is only used for a refusal, as what
    // succeeds is told to the table by the action itself.
    const eMsgId answer = static_cast<eMsgId>(static_cast<int>(frame.id) + 1);
    switch (frame.id) {
        case CMD_C2S_GAME_IS_WATCH:
            // Looking is allowed at any time while a player is in, not just in their turn.
            if ((isDone = p && !p->isSeen)) See(*p);
            break;
        case CMD_C2S_GAME_DROP_CUR_ROUND:
            if ((isDone = p && IsTurn(*p))) Pack(*p);
            break;
        case CMD_C2S_GAME_RAISE: {
            gin::game::Raise raise;
            // Bet stands last because it pays and moves the turn on; the checks before it must all
            // hold first.
            isDone = p && IsTurn(*p) && frame.Read(raise) && Bet(*p, raise.multiple());
            break;
        }
        case CMD_C2S_GAME_RATIO_CARD: {
            gin::game::RatioCard show;
            isDone = p && IsTurn(*p) && frame.Read(show) && Compare(*p, show.multiple());
            break;
        }
        case CMD_C2S_GAME_SHOWASK: {
            gin::game::AgreeStatua agree;
            if (mIsAnswering && seat == mOther && frame.Read(agree)) AnswerSideShow(agree.status());
            return;  // a late one needs no answer
        }
        default:
            return;
    }
    if (!isDone) Answer(seat, frame, answer, gin::common::EmptyMessage(), eNotYourTurn);
}

// Everybody learns that the player has looked, but the cards go to that player alone.
void TeenPatti::See(Player& p) {
    p.isSeen = true;
    gin::game::RetWatchPocker seen;
    seen.set_role(p.role);
    SendAll(CMD_S2C_GMAE_IS_WATCH, seen);
    gin::game::RetMingCard cards;
    cards.mutable_pocker()->Assign(p.cards.begin(), p.cards.end());
    cards.set_cardtype(PattiHand(p.cards).type);
    Send(p.seat, CMD_S2C_GAME_MING_CARD_POCKER, cards);
}

bool TeenPatti::CanPay(const Player& p, int multiple) const {
    // At a unit of 64 boots doubling ends, and a player who has looked then pays 128 boots, the
    // most there is. Any multiple but 1 and 2 is refused, which also keeps out zero and negative
    // numbers from a client.
    const bool isAtLimit = mUnit >= kMostChaal / 2 * GetBoot();
    return (multiple == 1 || (multiple == 2 && !isAtLimit)) && GetMoney(p.seat) >= GetPrice(p, multiple);
}

void TeenPatti::Pay(Player& p, int multiple) {
    Stop(p.seat);
    mIsOpen = false;
    mHasPaidSeen = p.isSeen;
    // The price is taken before the unit goes up. With a unit of 100, a player who has looked and
    // doubles pays 400, and the unit becomes 200 for those who follow.
    mPaid = PayIn(p.seat, GetPrice(p, multiple));
    mUnit *= multiple;
}

// Names the player of the turn as the one who paid, so it must be called before NextTurn.
void TeenPatti::TellPaid() {
    gin::game::RetRaise raise;
    raise.set_role(GetTurn().role);
    raise.set_types(1);
    raise.set_mingbrand(mHasPaidSeen);
    raise.set_gold(static_cast<int32_t>(mPaid));
    raise.set_prizepool(static_cast<int32_t>(GetPot()));
    SendAll(CMD_S2C_GAME_RAISE, raise);
}

bool TeenPatti::Bet(Player& p, int multiple) {
    if (!CanPay(p, multiple)) return false;
    Pay(p, multiple);
    TellPaid();
    NextTurn();
    return true;
}

void TeenPatti::Pack(Player& p) {
    Stop(p.seat);
    mIsOpen = false;
    p.isOut = true;
    gin::game::DropCardTeenPatti pack;
    pack.set_role(p.role);
    SendAll(CMD_S2C_GAME_DROP_CARD_TEENPATTI, pack);
    NextTurn();
}

// --- Show and side show

bool TeenPatti::Compare(Player& p, int multiple) {
    // The rival is the nearest one before the player who is still in. With more than two in, both
    // must have looked and the rival is asked first; with two, the hands are shown without asking.
    // All checks come before the payment, so a refused comparison changes nothing.
    Player& other = Next(p, -1);
    const bool isSide = CountIn() > 2;
    if (!CanPay(p, multiple) || (isSide && !(p.isSeen && other.isSeen))) return false;
    Pay(p, multiple);
    mOther = other.seat;
    TellPaid();  // it is a bet like any other, whatever comes of it
    gin::game::RatioCardInfo info;
    info.set_roleid(p.role);
    info.set_otherrole(other.role);
    SendAll(CMD_S2C_GAME_RATIO_CARD_INFO, info);
    if (!isSide) {
        Then(kAsking, [this] { ShowHands(); });
        return true;
    }
    mIsAnswering = true;
    gin::game::AskName ask;
    ask.set_role_id(p.role);
    Send(other.seat, CMD_S2C_GAME_SHOWASK, ask);
    Ask(other.seat, kAnswer, false);
    return true;
}

void TeenPatti::AnswerSideShow(bool isYes) {
    Stop(mOther);
    mIsAnswering = false;
    gin::game::OthervalAttitude answer;
    answer.set_othervalid(GetSeats()[mOther].Role());
    answer.set_agreestat(isYes);
    SendAll(CMD_S2C_GAME_RATIO_CARD_ATTITUDE, answer);
    // Whatever the answer, the payment stays in the pot. mOther is kept until the next turn, so
    // that OnLeft still notices when one of the two goes during the wait.
    if (isYes) return Then(kAnswered, [this] { ShowHands(); });
    Then(kAnswered, [this] { NextTurn(); });
}

/// Only the two see them.
void TeenPatti::ShowHands() {
    Player &asker = GetTurn(), &other = Next(asker, -1);
    for (const Player* p : {&other, &asker}) {
        gin::game::RetPoker hand;
        hand.set_role(p->role);
        hand.mutable_poker()->Assign(p->cards.begin(), p->cards.end());
        hand.set_cardtype(PattiHand(p->cards).type);
        for (const Player* to : {&other, &asker}) Send(to->seat, CMD_S2C_GAME_GET_POKER, hand);
    }
    // The references point into mPlayers, which is filled again only by the next BeginRound. If
    // one of the two leaves before the time is up, OnLeft calls NextTurn, and that cancels this
    // step.
    Then(kComparing, [this, &asker, &other] {
        Player& loser = FindLoser(asker, other);
        const Player& winner = &loser == &asker ? other : asker;
        loser.isOut = true;
        gin::game::RetRatioCard result;
        result.set_ratiorole(asker.role);
        result.set_otherrole(other.role);
        result.set_winer(winner.role);
        result.set_money(static_cast<int32_t>(mPaid));
        result.set_prizepool(static_cast<int32_t>(GetPot()));
        result.set_mingbrand(mHasPaidSeen);
        SendAll(CMD_S2C_GAME_RATIO_CARD, result);
        // With one player left this was the final show, and both hands are opened to the table.
        // After a side show the round goes on, counted from the asker even if they lost.
        Then(kLoser, [this, &asker, &other, &winner] { CountIn() == 1 ? End(winner, {&asker, &other}) : NextTurn(); });
    });
}

// --- The end

/// Who won because the others packed keeps the secret, and may look alone.
void TeenPatti::End(const Player& winner, const std::vector<const Player*>& shown, bool isForced) {
    Cancel(mStep);
    mIsOpen = false;
    gin::game::AllRolePockers hidden;
    hidden.set_winer(winner.role);
    hidden.set_force(isForced);
    gin::game::AllRolePockers open = hidden;
    // Without hands to show, the open message holds only the winner's cards and goes to the
    // winner, and the others get the one without cards.
    for (const Player* p : shown.empty() ? std::vector{&winner} : shown) {
        auto& hand = *open.add_packers();
        hand.set_role(p->role);
        hand.set_mingbrand(p->isSeen);
        hand.mutable_cards()->Assign(p->cards.begin(), p->cards.end());
        hand.set_cardtype(PattiHand(p->cards).type);
    }
    if (shown.empty()) {
        Send(winner.seat, CMD_S2C_GAME_TEENPATTI_END, open);
        SendAll(CMD_S2C_GAME_TEENPATTI_END, hidden, winner.seat);
    } else {
        SendAll(CMD_S2C_GAME_TEENPATTI_END, open);
    }
    // The house takes its share first, so what is then read as the pot is what the winner really
    // gets. The winner is told from the others by address and must therefore be an element of
    // mPlayers.
    KeepShare(kHouseShare);
    const int64_t won = GetPot();
    PayWinners({{winner.role, won}});
    for (const Player& p : mPlayers) CountGame(p.role, &p == &winner, won);
    EndRound(kResult + (isForced ? kBanner : 0));
}

/// A show that is paid for has its winner.
void TeenPatti::OnClose() {
    if (!IsRunning()) return;
    // If the table closes between the payment for a final show and its result, the hands decide at
    // once. With two or more still in and no such show, nobody is paid here.
    if (CountIn() == 2 && mOther >= 0) FindLoser(GetTurn(), Next(GetTurn(), -1)).isOut = true;
    if (CountIn() == 1) End(*std::ranges::find(mPlayers, false, &Player::isOut), {});
}

// --- People

int TeenPatti::OnLeave(int seat) {
    mLeaving = seat;
    Player* p = FindPlayer(seat);
    // The last one in may go during the wait before NextTurn would have ended the round. They are
    // paid before being marked as out, while they still count as the winner.
    if (p && IsRunning() && CountIn() == 1) End(*p, {});  // has won, and does not wait for the money
    if (p) p->isOut = true;
    return 0;
}

/// A comparison ends without a result when one of the two goes; it has been paid for.
void TeenPatti::OnLeft() {
    const int left = std::exchange(mLeaving, -1);
    if (!IsRunning()) return;
    const bool isCompared = mOther >= 0 && (left == mTurn || left == mOther);
    // When the asker goes, the rival's question is taken back, or its time limit would still run
    // into the following turn.
    if (isCompared && mIsAnswering && left == mTurn) Stop(mOther);
    // Anybody else may go without disturbing the turn that is open. The one who left is still in
    // the list, so NextTurn can count on from their place.
    if (isCompared || CountIn() == 1 || (mIsOpen && left == mTurn)) NextTurn();
}

void TeenPatti::OnTimeUp(int seat) {
    // Silence counts as a no to a side show, but in one's own turn it costs the hand.
    if (mIsAnswering && seat == mOther) return AnswerSideShow(false);
    if (Player* p = FindPlayer(seat); p && IsTurn(*p)) {
        TellLate(seat);
        Pack(*p);
    }
}

/// Plays as people do: looks sooner or later, gives up bad cards, mostly, and bluffs a little.
void TeenPatti::OnThought(int seat) {
    Player* p = FindPlayer(seat);
    if (!p) return;
    const double rank = PattiHand(p->cards).GetRank();
    if (mIsAnswering && seat == mOther) return AnswerSideShow(rank > 0.6 || Below(100) < 20);
    if (!IsTurn(*p)) return;
    if (!p->isSeen) {
        // NextTurn has already counted this turn, so the chance to look is 35, 55, 75 and 95
        // percent in turns one to four. After looking, the same seat is asked again and decides at
        // the doubled price.
        if (Below(100) < 15 + 20 * p->blindTurns) {
            See(*p);
            return Ask(seat, kTurn);
        }
        if (!Bet(*p, Below(100) < 15 ? 2 : 1) && !Bet(*p, 1)) Pack(*p);
        return;
    }
    const auto rivals = static_cast<double>(CountIn() - 1);
    // More rivals make the same hand worth less: a rank of 0.8 gives about 0.73 against two. It is
    // given up when the chance is below the price's part of the whole, for example 200 / (200 +
    // 600) = 0.25, unless this is a bluff.
    const double chance = std::pow(rank, 0.7 * rivals);
    const double price = static_cast<double>(GetPrice(*p, 1)), pot = static_cast<double>(GetPot());
    const bool isBluffing = Below(100) < 12;
    if (chance < price / (price + pot) && !isBluffing) return Pack(*p);
    // A refused comparison has paid nothing, so the turn goes on to a raise, then a plain bet, and
    // packs only when neither can be paid.
    if (Below(100) < (rivals > 1 ? 25 : 35) && Compare(*p, 1)) return;
    const bool isRaising = isBluffing || (chance > 0.6 && Below(2));
    if (!(isRaising && Bet(*p, 2)) && !Bet(*p, 1)) Pack(*p);
}

Game MakeTeenPatti(eMoney money) {
    constexpr int kAnySum = std::numeric_limits<int32_t>::max();
    Game game;
    game.make = [] { return std::make_unique<TeenPatti>(); };
    game.seats = 5;
    game.stakes = MakeStakes(100);
    if (money == eGems)  // they are dearer: the first table stays open to newcomers who lose
        game.stakes = {{20, 10'000, 1}, {500, 50'000, 5}, {2000, 200'000, 20}, {10'000, kAnySum, 100}};
    game.money = money;
    // Hands are dealt only at the start of a round, so whoever arrives later watches until the
    // next one.
    game.newcomers = Game::eWatches;
    return game;
}

// The same game is registered twice when the program starts, under two numbers that differ in the
// money and the stakes.
const AddGame kPattiGold(0, MakeTeenPatti(eGold)), kPattiGems(101, MakeTeenPatti(eGems));

}  // namespace
}  // namespace cr::standin
