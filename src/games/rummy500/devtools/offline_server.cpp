/*
 * Plays a two-handed game inside the client by answering its messages as a server would. Requests
 * land in Client2Server; entering leads through Enter to BeginRound, and from there NextTurn hands
 * the turn back and forth until End reports the scores and sets the next round going. Cards and
 * rules live in mGame and mHands, while the code here keeps turns, timing and messages. mWait
 * holds the one step that comes next, mTimeOut the limit of the turn. State is changed and the
 * next step is set before a message goes out, because the client may leave on hearing it.
 */
#include "games/rummy500/devtools/offline_server.h"

#include "cards/pack.h"
#include "contracts/common.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "lobby/game_lobby.h"

namespace cr {
namespace {

using enum eMsgId;
using namespace gin::game;

// Seconds. The client is told the same number that mTimeOut counts, so its clock and the forced
// move agree.
constexpr int kTurnTime = 30;
/// All jacks, and the beginning of a sequence: something to lay in the first turn.
constexpr CardValue kOwnCards[] = {27, 43, 59, 75, 21, 22};

template <class List>
void Assign(List* list, const R500Cards& cards) {
    list->Assign(cards.begin(), cards.end());
}

void Say(eMsgId id, const google::protobuf::Message& message) {
    FakeServerUtil::BuildAndSendServerData(message, id);
}

// M is EnterGameRsp or PrepareNextRound here. The own player is added first and the rival second,
// which End relies on when it looks up names by seat.
template <class M>
M MakePlayers() {
    M m;
    auto& self = *m.add_players();
    *self.mutable_info() = GameLobby::Instance()->GetPlayer();
    self.set_pos(0);
    auto& rival = *m.add_players();
    rival.set_pos(2);  // face to face
    rival.mutable_info()->set_roleid(R500OfflineServer::kRival);
    rival.mutable_info()->set_gold(0);
    rival.mutable_info()->mutable_headinfo()->set_name("Robot");
    rival.mutable_info()->mutable_headinfo()->set_icon(10);
    return m;
}

}  // namespace

R500OfflineServer::~R500OfflineServer() {
    // Both tweens call back into this object, so they must be dead before it is.
    Stop();
}

void R500OfflineServer::Stop() {
    mIsPlaying = false;
    mWait.Kill();
    mTimeOut.Kill();
}

std::string R500OfflineServer::Role(size_t seat) {
    return seat ? kRival : LocalPlayer::GetSelfId();
}

/// Any word may make the client leave: whatever follows comes a moment later.
void R500OfflineServer::Wait(float seconds, void (R500OfflineServer::*then)()) {
    // One step at most is pending: a new one takes the place of the old, which then never comes.
    mWait.Kill();
    mWait = After(seconds, {this, then});
}

void R500OfflineServer::Client2Server(const std::string&, eMsgId id, const google::protobuf::Message& contract) {
    if (id == CMD_C2S_GAME_ENTER) return Wait(.1f, &R500OfflineServer::Enter);
    if (id == CMD_C2S_GAME_QUIT) return Stop();
    // Moves count only while a turn is open and it is seat 0's; one that comes during the deal or
    // too late gets no answer at all.
    if (!mIsPlaying || mTurn) return;
    const R500Hand& hand = mHands[0];
    if (const auto* pick = dynamic_cast<const PickCardPersianRummyC2S*>(&contract)) {
        // Type 0 asks for the stock, which Pick knows as card 0; otherwise the named card of the
        // pile is wanted. A refusal is answered with status false, and with the pile and the hand
        // as this side has them.
        if (Pick(0, pick->picktype() ? pick->poker() : 0)) return;
        PickCardPersianRummyS2C no;
        no.set_picktype(0);
        no.set_role(Role(0));
        no.set_pilenum(static_cast<int>(mGame.stock.size()));
        no.set_status(false);
        no.set_playercardnum(static_cast<int>(hand.cards.size()));
        no.set_playertotalscore(mTotals[0]);
        Assign(no.mutable_discards(), mGame.pile);
        Assign(no.mutable_handscards(), hand.cards);
        Say(CMD_S2C_GAME_PERSIANRUMMY_PICK, no);
    } else if (const auto* lay = dynamic_cast<const StickCardPersianRummyC2S*>(&contract)) {
        if (Lay(0, lay->index(), {lay->pickcards().begin(), lay->pickcards().end()})) return;
        StickCardPersianRummyS2C no;
        // An unknown index is answered with the next free slot, or the last one when the table is
        // full. With 3 melds, -1 becomes 3 and no cards are sent, since no meld lies there; 2 is
        // kept and its meld is sent back.
        const bool isKnown = lay->index() >= 0 && lay->index() < std::ssize(mGame.melds);
        no.set_index(isKnown ? lay->index() : static_cast<int>(std::min(mGame.melds.size(), R500Game::kMostMelds - 1)));
        if (no.index() < std::ssize(mGame.melds))
            Assign(no.mutable_pickcards(), mGame.melds[static_cast<size_t>(no.index())]->GetInfo());
        no.set_status(false);
        no.set_role(Role(0));
        no.set_playerscore(R500Game::GetPoints(hand.laid));
        no.set_playercardnum(static_cast<int>(hand.cards.size()));
        no.set_playertotalscore(mTotals[0]);
        Assign(no.mutable_handcards(), hand.cards);
        Say(CMD_S2C_GAME_PERSIANRUMMY_STICK, no);
    } else if (const auto* discard = dynamic_cast<const DisCardPersianRummyC2S*>(&contract)) {
        if (Discard(0, discard->card())) return;
        DisCardPersianRummyS2C no;
        no.set_card(0);
        no.set_status(false);
        no.set_role(Role(0));
        no.set_playercardnum(static_cast<int>(hand.cards.size()));
        no.set_isforce(false);
        no.set_playertotalscore(mTotals[0]);
        Assign(no.mutable_discards(), mGame.pile);
        Assign(no.mutable_handcards(), hand.cards);
        Say(CMD_S2C_GAME_PERSIANRUMMY_DISCARD, no);
    }
}

void R500OfflineServer::Enter() {
    Wait(1, &R500OfflineServer::BeginRound);
    Say(CMD_S2C_GAME_ENTER, MakePlayers<EnterGameRsp>());
}

void R500OfflineServer::BeginRound() {
    constexpr float kDeal = 4;
    // mTurns counts on over all rounds, so it is zero only before the first one, which needs no
    // PrepareNextRound.
    const bool isFirst = !mTurns;
    mHands = {};
    mGame.Begin(ShuffledPacks(mRandom, 1, 2));
    // The own hand is fixed, so its cards must leave the stock, or they would be in the game
    // twice.
    for (CardValue card : kOwnCards) std::erase(mGame.stock, card);
    mHands[0].cards.assign(std::begin(kOwnCards), std::end(kOwnCards));
    mGame.Deal(mHands[1], R500Game::GetDealt(mHands.size()));
    mGame.pile = {mGame.stock.back()};
    mGame.stock.pop_back();
    Wait(kDeal, &R500OfflineServer::NextTurn);
    // Two messages may go out in a row, and the first may end this object; self is then null, and
    // the function returns before it reads a member.
    const Ref<R500OfflineServer> self(this);
    if (!isFirst) Say(CMD_S2C_GAME_PREPARE_NEXT_ROUND, MakePlayers<PrepareNextRound>());
    if (!self) return;
    Begin begin;
    begin.set_gameid(0);
    Assign(begin.mutable_cards(), mHands[0].cards);
    begin.set_joker(0);
    begin.set_turn(kTurnTime);
    begin.set_bankerid("");
    begin.set_firstcardid(mGame.pile[0]);
    begin.set_jackpot(static_cast<int>(mGame.stock.size()));
    begin.set_playertotalscore(mTotals[0]);
    Say(CMD_S2C_GAME_BEGIN, begin);
}

void R500OfflineServer::NextTurn() {
    // Who takes the stock's last card still finishes the turn; the round ends here, when the next
    // one would begin.
    if (mGame.stock.empty()) return End();
    // Swaps 0 and 1. It starts at 1 and is not reset between rounds, so the player opens the first
    // round, and later ones are opened by whoever did not make the last move.
    mTurn = 1 - mTurn;
    mHands[mTurn].hasPicked = false;
    mHands[mTurn].must = 0;
    mIsPlaying = true;
    if (mTurn) Wait(1, &R500OfflineServer::Think);
    mTimeOut = After(kTurnTime, {this, &R500OfflineServer::Force});
    TurnPersianRummy turn;
    turn.set_turn(++mTurns);
    turn.set_id(Role(mTurn));
    Say(CMD_S2C_GAME_PERSIANRUMMY_TURN, turn);
}

/// The time is up: a card from the stock for who has none yet, and the hand's last one goes.
void R500OfflineServer::Force() {
    const Ref<R500OfflineServer> self(this);
    if (!mHands[mTurn].hasPicked) Pick(mTurn, 0);
    // Pick may have sent a message: by now the server can be gone or stopped, and then there is no
    // hand to discard from.
    if (self && mIsPlaying) Discard(mTurn, mHands[mTurn].cards.back(), true);
}

/// One step of the other player.
void R500OfflineServer::Think() {
    R500Hand& hand = mHands[1];
    // Set first, so that the turn goes on after a pick or a lay; a discard, or a lay that empties
    // the hand, replaces it. If a discard is refused, this tries again until the time is up.
    Wait(1, &R500OfflineServer::Think);
    if (!hand.hasPicked) return void(Pick(1, 0));
    const auto hints = FindHints(hand.cards, mGame.melds, 1);
    const auto lay = hints.empty() ? R500Lay() : FindLay(hints[0], mGame.melds);
    if (lay.slot < 0 || !Lay(1, lay.slot, lay.cards)) Discard(1, R500Game::ChooseDiscard(hand));
}

bool R500OfflineServer::Pick(size_t seat, CardValue fromPile) {
    const R500Cards cards = mGame.Pick(mHands[seat], fromPile);
    if (cards.empty()) return false;
    PickCardPersianRummyS2C picked;
    picked.set_picktype(fromPile ? 1 : 0);
    // What the rival draws from the stock stays hidden: a single 0 goes out instead of the card.
    // Cards from the pile lay open and are named.
    Assign(picked.mutable_pickcards(), seat && !fromPile ? R500Cards{0} : cards);
    picked.set_role(Role(seat));
    picked.set_pilenum(static_cast<int>(mGame.stock.size()));
    picked.set_status(true);
    picked.set_playercardnum(static_cast<int>(mHands[seat].cards.size()));
    picked.set_playertotalscore(mTotals[seat]);
    Say(CMD_S2C_GAME_PERSIANRUMMY_PICK, picked);
    return true;
}

bool R500OfflineServer::Lay(size_t seat, int slot, const R500Cards& cards) {
    const int index = mGame.Lay(mHands[seat], slot, cards);
    if (index < 0) return false;
    // The last card is laid, so the round is over without a discard. Stop has to come before Wait,
    // as it kills mWait too; the message below still goes out before End.
    if (mHands[seat].cards.empty()) {
        Stop();
        Wait(.1f, &R500OfflineServer::End);
    }
    StickCardPersianRummyS2C laid;
    laid.set_index(index);
    Assign(laid.mutable_pickcards(), mGame.melds[static_cast<size_t>(index)]->GetInfo());
    laid.set_status(true);
    laid.set_role(Role(seat));
    laid.set_playerscore(R500Game::GetPoints(mHands[seat].laid));
    laid.set_playercardnum(static_cast<int>(mHands[seat].cards.size()));
    laid.set_playertotalscore(mTotals[seat]);
    Say(CMD_S2C_GAME_PERSIANRUMMY_STICK, laid);
    return true;
}

bool R500OfflineServer::Discard(size_t seat, CardValue card, bool isForced) {
    // A refusal leaves the turn and both timers as they were, so the same seat can try again.
    if (!mGame.Discard(mHands[seat], card, isForced)) return false;
    Stop();
    Wait(.2f, mHands[seat].cards.empty() ? &R500OfflineServer::End : &R500OfflineServer::NextTurn);
    DisCardPersianRummyS2C discard;
    discard.set_card(card);
    discard.set_status(true);
    discard.set_role(Role(seat));
    discard.set_playercardnum(static_cast<int>(mHands[seat].cards.size()));
    discard.set_isforce(isForced);
    discard.set_playertotalscore(mTotals[seat]);
    Say(CMD_S2C_GAME_PERSIANRUMMY_DISCARD, discard);
    return true;
}

void R500OfflineServer::End() {
    constexpr float kResult = 14;
    mIsPlaying = false;
    Wait(kResult, &R500OfflineServer::BeginRound);
    const auto players = MakePlayers<EnterGameRsp>();
    // Taken for both seats before the loop, since each result depends on the other's score.
    const std::array<int, 2> scores{mHands[0].GetScore(), mHands[1].GetScore()};
    PersianRummyEnd end;
    for (size_t seat = 0; seat < mHands.size(); ++seat) {
        mTotals[seat] += scores[seat];
        const auto& head = players.players(static_cast<int>(seat)).info().headinfo();
        auto& item = *end.add_items();
        item.set_role(Role(seat));
        item.set_winlostgold(0);
        // 0 is won, 1 lost, 2 even: with 80 against 35, 80 < 35 gives 0 for the first seat and 35
        // < 80 gives 1 for the second.
        item.set_resulttype(scores[seat] == scores[1 - seat] ? 2 : scores[seat] < scores[1 - seat]);
        Assign(item.mutable_wincards(), mHands[seat].laid);
        item.set_winscore(R500Game::GetPoints(mHands[seat].laid));
        Assign(item.mutable_lostcards(), mHands[seat].cards);
        // What is left in the hand counts against its owner, hence the minus: 25 points are sent
        // as -25.
        item.set_lostscore(-R500Game::GetPoints(mHands[seat].cards));
        item.set_name(head.name());
        item.set_avator(head.avator());
        item.set_icon(head.icon());
        item.set_finalscore(mTotals[seat]);
        item.set_isescape(false);
    }
    Say(CMD_S2C_GAME_PERSIANRUMMY_END, end);
}

}  // namespace cr
