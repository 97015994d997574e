/*
 * Plays 10-card gin without a network: a simulated server, the pile, the own player and a
 * simulated rival talk through messages, each under its own id. The server owns the deck, the turn
 * and its timer; players ask it for cards and discards, and change their hands only when it
 * answers. A discard goes from player to server, back to the player and on to the pile. Messages
 * are handled while they are being sent, so state must be set before a Send that depends on it.
 */
#include "rummy/gin10/offline_table.h"

#include "cards/pack.h"
#include "core/event_listener.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "net/local_server.h"
#include "rummy/gin10/offline_ui.h"
#include "rummy/table/hand.h"

namespace cr {
namespace {

constexpr float kStep = .1f;  ///< between the steps of the deal
// kThinking must stay below kOtherTurn, or the server would force a discard before the simulated
// player throws.
constexpr float kOwnTurn = 23, kOtherTurn = 2, kThinking = 1;
constexpr int kKnockLimit = 10;

// Takes out the first match and keeps the order of the rest. False means that the card wasn't
// there, which callers use to skip duplicates and unknown values.
bool Erase(VodiList& cards, CardValue value) {
    auto at = std::ranges::find(cards, value, &VodiData::mValue);
    if (at == cards.end()) return false;
    cards.erase(at);
    return true;
}

}  // namespace

// --- Who is there

GameEntity::GameEntity(int id) : mId(id) {
    // Registers under the id, so a second entity with the same id would take the place of the
    // first. The center's map holds plain pointers; the objects made in Begin belong to mOwned.
    GameCenter::Instance()->RegistEntity(this);
}

void GameEntity::PassOn(int receiver, eMsg id, const Extra& extra) const {
    MsgMgr::Instance()->SendMsg(mId, receiver, id, extra);
}

void GameCenter::Init() {
    // Asks Exists() first, so that a message sent without an offline table finds no receiver
    // instead of creating a center.
    MsgMgr::Instance()->SetEntitySource([](int id) -> IMsg* { return Exists() ? Instance()->GetEntity(id) : nullptr; });
}

void GameCenter::RegistEntity(GameEntity* entity) {
    if (entity) mEntity_[entity->mId] = entity;
}

GameEntity* GameCenter::GetEntity(int id) const {
    auto i = mEntity_.find(id);
    return i == mEntity_.end() ? nullptr : i->second;
}

void GameCenter::Begin(Node* root) {
    mOwned.push_back(std::make_unique<ServerSimu>());
    mOwned.push_back(std::make_unique<Table>(root));
    mOwned.push_back(std::make_unique<Player>(root));
    mOwned.push_back(std::make_unique<OtherPlayerL>());
    mOwned.push_back(std::make_unique<GenUI>(root));
    // Sent last, when every entity can be reached. It starts the chain of timers: deal, first
    // card, own turn.
    MsgMgr::Instance()->SendMsg(GameEntity::CENTER, GameEntity::SERVER, eMsg::eCustomReady, {});
}

void GameCenter::ReleaseIns() {
    // The map is emptied before the entities are disposed of, so a message sent meanwhile finds
    // none of them. Dispose runs while the objects still exist and lets go of timers and the card
    // operator.
    for (auto& [id, entity] : std::exchange(mEntity_, {})) entity->Dispose();
    Singleton::ReleaseIns();
}

// --- The server

ServerSimu::ServerSimu() : GameEntity(SERVER) {
    for (CardValue card : ShuffledPacks(Engine::Get().GetRandom(), 1, 0)) mPokes.emplace_back(card);
}

void ServerSimu::Dispose() {
    TimerNew::RemoveTimer(turnTimer_);
    mTurn = 0;
}

// The deck must not be empty. BeginTurn sees to this by ending the round before a turn could start
// without a card.
VodiData ServerSimu::getVodi() {
    LogInfo("get poke");
    const VodiData card = mPokes.back();
    mPokes.pop_back();
    return card;
}

void ServerSimu::GiveCard() {
    LogInfo("give card____server");
    VodiList own, other;
    // Saved values come first. Each must still be in the deck, so one that is unknown or named
    // twice is skipped; with seven usable values, three more cards are drawn. Both hands are sent
    // before either is shown.
    for (int value : SaveCardData::Load().mValue)
        if (own.size() < 10 && Erase(mPokes, value)) own.emplace_back(value);
    while (own.size() < 10) own.push_back(getVodi());
    Send(SELFPLAYER, eMsg::eReceCard, own);
    while (other.size() < 10) other.push_back(getVodi());
    Send(OTHERPLAYER, eMsg::eReceCard, other);
    LogInfo("show card___server");
    Send(SELFPLAYER, eMsg::eShowCard);
    Send(OTHERPLAYER, eMsg::eShowCard);
    turnTimer_ = TimerNew::AddTimer(kStep, {this, &ServerSimu::FirstCardShow});
}

void ServerSimu::FirstCardShow() {
    LogInfo("first card show____server");
    mLastPlay_ = getVodi().mValue;
    Send(TABLE, eMsg::eFirstCard, mLastPlay_);
    turnTimer_ = TimerNew::AddTimer(kStep, {this, &ServerSimu::PlayerTurn});
}

// Reached in two ways: after a discard, or when the timer of the turn before runs out. In the
// second case mIsPlay_ is still false and the late player's turn is closed by force.
void ServerSimu::BeginTurn(int side) {
    TimerNew::RemoveTimer(turnTimer_);
    LogInfo("{}", side == SELFPLAYER ? "player turn____server" : "other turn_____server");
    // Before the check for an empty deck, as it may take the last card: with one card left and a
    // late player who drew nothing, that card goes to the pile and the round ends here.
    if (!mIsPlay_) ForceDiscard();
    // No turn takes more than one card, so none finds the deck empty.
    if (mPokes.empty()) {
        EndRound();
        return Send(UI, eMsg::eJieSuan);
    }
    // Must precede the Send below. The simulated player's draw arrives within it and sets these
    // again; a reset afterwards would forget that draw and allow a second one.
    mUsePre = mIsPlay_ = false;
    mCurrentVodi_ = -1;
    mTurn = side;  // first: the simulated player draws while it is being told
    side == SELFPLAYER ? Send(TABLE, eMsg::eTurnSelf) : Send(TABLE, eMsg::eTurnOther);
    // The timer names the other side: when it runs out, that side's BeginTurn first clears up
    // after this one.
    turnTimer_ = side == SELFPLAYER ? TimerNew::AddTimer(kOwnTurn, {this, &ServerSimu::OtherTurn})
                                    : TimerNew::AddTimer(kOtherTurn, {this, &ServerSimu::PlayerTurn});
}

// Ends a turn without a discard, in one of three ways. If card 25 was drawn from the deck, it goes
// to the pile and leaves the hand. If 25 was taken from the pile, it is put back and a new card
// from the deck is laid on it. If nothing was drawn, a new card is laid too, and the player is
// told -1, which matches no card in the hand.
void ServerSimu::ForceDiscard() {
    LogInfo("force play card____server");
    const int late = mTurn;
    CardValue back = mCurrentVodi_;
    if (mUsePre) {
        back = mLastPlay_;
        Send(TABLE, eMsg::eForcePlayCard, back);
    }
    // Drawn or not, a card of the deck comes to lie on top.
    mLastPlay_ = mCurrentVodi_ != -1 ? mCurrentVodi_ : getVodi().mValue;
    Send(TABLE, eMsg::eForcePlayCard, mLastPlay_);
    Send(late, eMsg::eForcePlayCard, back);
}

void ServerSimu::EndRound() {
    TimerNew::RemoveTimer(turnTimer_);
    // With no side in turn, draws, discards and claims that still arrive are refused.
    mTurn = 0;
}

bool ServerSimu::HandleMsg(int sender, eMsg id, const Extra& extra) {
    const bool isInTurn = sender == mTurn;
    switch (id) {
        case eMsg::eCustomReady:
            turnTimer_ = TimerNew::AddTimer(kStep, {this, &ServerSimu::GiveCard});
            return true;
        case eMsg::eGetCard: {
            // One draw a turn: mUsePre tells of a card from the pile, mCurrentVodi_ of one from
            // the deck, and either blocks another.
            if (!isInTurn || mUsePre || mCurrentVodi_ != -1) {
                LogInfo("it not your turn");
                return true;
            }
            mUsePre = Read<eMsg::eGetCard>(extra) != 0;
            if (!mUsePre) mCurrentVodi_ = getVodi().mValue;
            const CardValue card = mUsePre ? mLastPlay_ : mCurrentVodi_;
            if (mUsePre) Send(TABLE, eMsg::eGetCard, card);
            Send(sender, eMsg::eGetCard, card);
            return true;
        }
        case eMsg::ePlayCard:
            if (!isInTurn) {
                LogInfo("it not your turn");
                return true;
            }
            // The answer takes the card out of the hand and brings it to the pile before the next
            // turn is announced. mIsPlay_ has to be true before BeginTurn, or that would force a
            // second discard.
            Send(sender, eMsg::ePlayCard, Read<eMsg::ePlayCard>(extra));
            mIsPlay_ = true;
            mLastPlay_ = Read<eMsg::ePlayCard>(extra);
            BeginTurn(sender == SELFPLAYER ? OTHERPLAYER : SELFPLAYER);
            return true;
        case eMsg::eGen:
        case eMsg::eKike:
            if (!isInTurn) return true;
            EndRound();
            PassOn(UI, id, extra);
            return true;
        default:
            return false;
    }
}

// --- The pile

Table::Table(Node* root) : GameEntity(TABLE), mNodes(OfflineNodes::Of(root)) {}

bool Table::HandleMsg(int sender, eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eFirstCard:
            PlayCard(Read<eMsg::eFirstCard>(extra), mNodes.deck.Get());
            break;
        case eMsg::ePlayCard:
        case eMsg::eForcePlayCard:
            // One Read serves both messages, since both carry a card value. A card from the
            // simulated player flies in from its seat, others from the deck.
            PlayCard(Read<eMsg::ePlayCard>(extra), sender == OTHERPLAYER ? mNodes.other.Get() : mNodes.deck.Get());
            // Only the top can be taken, and never the card that was turned up.
            EventListener::get(ShowCard(VodiData(mCards.back()), mNodes.pile.Get())->GetNode())->onClick = {
                this, &Table::StackVodiClick};
            break;
        case eMsg::eGetCard:
            // A card that isn't on top stays where it is.
            if (mCards.empty() || mCards.back() != Read<eMsg::eGetCard>(extra)) break;
            mCards.pop_back();
            if (auto* top = ShowCard(VodiData(Read<eMsg::eGetCard>(extra)), mNodes.pile.Get())) {
                // The card now belongs to a hand: it must neither go on flying to the pile nor
                // draw again when clicked.
                KillTweens(top->GetNode());
                if (auto* listener = top->Get<EventListener>()) listener->Destroy();
            }
            break;
        case eMsg::eTurnSelf:
            mTurn = SELFPLAYER;
            PassOn(UI, id, extra);
            break;
        case eMsg::eTurnOther:
            // Set before the message is passed on, since the simulated player draws at once. It
            // comes after the UI, which has then shown the turn before the draw.
            mTurn = OTHERPLAYER;
            PassOn(UI, id, extra);
            PassOn(OTHERPLAYER, id, extra);
            break;
        default:
            break;
    }
    return false;
}

// Keeps two cards in sight. With a, b and c on the pile and d arriving, b is hidden, c loses its
// click and stays under d; a went when c came.
void Table::PlayCard(CardValue value, Node* from) {
    // What lies deeper than the last one is never seen again, and so many shadows would be black.
    if (mCards.size() > 1) HideCard(mCards[mCards.size() - 2]);
    if (!mCards.empty())
        if (auto* listener = ShowCard(VodiData(mCards.back()), mNodes.pile.Get())->Get<EventListener>())
            listener->Destroy();
    mCards.push_back(value);
    LayCard(VodiData(value), mNodes.pile.Get(), 0, .25f, from);
}

void Table::StackVodiClick() {
    if (auto* self = GameCenter::Instance()->GetEntity<Player>(SELFPLAYER)) self->Draw(true);
}

// --- The own player

Player::Player(Node* root) : GameEntity(SELFPLAYER), mRow(root) {
    CardOperatorManager::Instance()->mOperCenter = this;
}

void Player::Dispose() {
    // The manager holds a pointer to this player as mOperCenter, so it has to go first.
    CardOperatorManager::StaticRelease();
}

bool Player::IsMyTurn() {
    auto* table = GameCenter::Instance()->GetEntity<Table>(TABLE);
    return table && table->mTurn == SELFPLAYER;
}

void Player::Draw(bool fromPile) {
    // 1 asks for the top of the pile, 0 for the deck. The hand grows only when the server answers
    // with eGetCard.
    if (isCanGetCard()) Send(SERVER, eMsg::eGetCard, fromPile ? 1 : 0);
}

void Player::Declare(const OfflineResult& result) {
    result.mType == OfflineResult::eGen ? Send(SERVER, eMsg::eGen, result) : Send(SERVER, eMsg::eKike, result);
}

void Player::DiscardCard(CardValue card) {
    Send(SERVER, eMsg::ePlayCard, card);
    Fresh();  // a refused card is back
}

void Player::ChangeCard(int from, int to) {
    // The struct needs its namespace here, because the method of the same name hides it.
    Send(SELFPLAYER, eMsg::eChangeCard, cr::ChangeCard{from, to});
}

// Keeps two lists of the same cards: mPlayerNoSortVodi in the order they came, and the row as it
// is shown. Cases that break redraw the hand at the end; those that return either leave that to a
// later message or have done it already.
bool Player::HandleMsg(int, eMsg id, const Extra& extra) {
    VodiList& row = mPlayerHandSortVodi;
    switch (id) {
        case eMsg::eReceCard:
            if (auto* cards = Read<eMsg::eReceCard>(extra)) mPlayerNoSortVodi = row = *cards;
            VodiStrategy::SortRank(row);
            return false;
        case eMsg::eShowCard:
            break;
        case eMsg::eGetCard:
            mPlayerNoSortVodi.emplace_back(Read<eMsg::eGetCard>(extra));
            row.emplace_back(Read<eMsg::eGetCard>(extra));
            PlayCalc(false);
            break;
        case eMsg::ePlayCard:
            // Only a card that was in the hand goes on to the pile.
            if (!Remove(Read<eMsg::ePlayCard>(extra))) break;
            Fresh();
            PassOn(TABLE, id, extra);
            return false;
        case eMsg::eForcePlayCard:
            Remove(Read<eMsg::eForcePlayCard>(extra));
            break;
        case eMsg::eRemoveCard:
            Remove(Read<eMsg::eRemoveCard>(extra));
            break;
        case eMsg::eChangeCard: {
            auto* move = Read<eMsg::eChangeCard>(extra);
            const int count = static_cast<int>(row.size());
            if (!move || std::min(move->ori, move->to) < 0 || std::max(move->ori, move->to) >= count) break;
            const VodiData card = row[static_cast<size_t>(move->ori)];
            // The target counts after the removal: moving 1 to 3 in A B C D leaves A C D, then
            // gives A C D B. With both indexes below count, the insertion is at most at the end.
            row.erase(row.begin() + move->ori);
            row.insert(row.begin() + move->to, card);
            PlayCalc(false);
            break;
        }
        case eMsg::e777Click:
        case eMsg::e123Click:
            // Sorts from the order of arrival, so earlier moves by hand have no part in the
            // result.
            row = mPlayerNoSortVodi;
            (id == eMsg::e777Click ? VodiStrategy::SortRank : VodiStrategy::SortValue)(row);
            PlayCalc(true);
            break;
        case eMsg::eAutoClick: {
            AutoVodiStrategy strategy(kKnockLimit);
            // The strategy works on the row itself, so its sorting is what Fresh draws afterwards.
            strategy.Begin(row);
            strategy.Sort(true);
            Offer(strategy);
            break;
        }
        default:
            return false;
    }
    Fresh();
    return false;
}

bool Player::Remove(CardValue value) {
    Erase(mPlayerNoSortVodi, value);
    const bool had = Erase(mPlayerHandSortVodi, value);
    if (had) PlayCalc(false);
    return had;
}

void Player::PlayCalc(bool moveToLeft) {
    PosVodiStrategy strategy(kKnockLimit);
    strategy.Begin(mPlayerHandSortVodi);
    strategy.Sort(moveToLeft);
    Offer(strategy);
}

// Sends exactly one of three messages, so an earlier offer is replaced or withdrawn whenever the
// hand is judged anew. Gin is asked first and outranks a knock.
void Player::Offer(const VodiStrategy& strategy) const {
    int points = 0, highest = 0;
    if (strategy.isGen()) return Send(UI, eMsg::eShowGen);
    strategy.isKike(points, highest) ? Send(UI, eMsg::eShowKike) : Send(UI, eMsg::eHideGenAKike);
}

// Builds the lists for others from the two kept ones, so a change to either hand list shows only
// after this has run.
void Player::Fresh() {
    mOri.clear();
    mShown.clear();
    for (const VodiData& card : mPlayerNoSortVodi) mOri.push_back(card.mValue);
    for (const VodiData& card : mPlayerHandSortVodi) mShown.push_back(card.mGinVodiData);
    mRow.FreshCard(mPlayerHandSortVodi);
}

// --- The simulated player

bool OtherPlayerL::HandleMsg(int, eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eReceCard:
            if (auto* cards = Read<eMsg::eReceCard>(extra)) mHandCard = *cards;
            Calc();
            break;
        case eMsg::eTurnOther:
            // It draws from the deck each time. The server's answer comes back within this call,
            // so mDearest is already judged with the new card when Throw runs a second later.
            Send(SERVER, eMsg::eGetCard, 0);
            mThinking = TimerNew::AddTimer(kThinking, {this, &OtherPlayerL::Throw});
            break;
        case eMsg::eGetCard:
            mHandCard.emplace_back(Read<eMsg::eGetCard>(extra));
            Calc();
            break;
        case eMsg::ePlayCard:
            if (Erase(mHandCard, Read<eMsg::ePlayCard>(extra))) PassOn(TABLE, id, extra);
            break;
        case eMsg::eForcePlayCard:
            // The server has closed the turn; a throw still waiting would otherwise come too late.
            TimerNew::RemoveTimer(mThinking);
            Erase(mHandCard, Read<eMsg::eForcePlayCard>(extra));
            break;
        default:
            break;
    }
    return false;
}

void OtherPlayerL::Calc() {
    AutoVodiStrategy strategy(kKnockLimit);
    strategy.Begin(mHandCard);
    strategy.Sort(true);
    int points = 0, highest = 0;
    if (strategy.isGen())
        LogInfo("other player is gen");
    else if (strategy.isKike(points, highest))
        LogInfo("other player is kike");
    mDearest = strategy.GetGinOrKikeDiscardCard().mValue;
}

void OtherPlayerL::Throw() {
    // The timer has fired, so its id is dropped before the discard ends the turn and starts the
    // next.
    mThinking = TimerNew::kNone;
    Send(SERVER, eMsg::ePlayCard, mDearest);
}

}  // namespace cr
