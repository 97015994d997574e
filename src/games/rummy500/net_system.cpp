/*
 * Turns what the server says about a Rummy 500 table into changes of the shared Rummy500Data and
 * news on the bus, and the player's moves into requests. RegistMsg ties message ids to the
 * handlers in Messages. A handler such as End writes the record before it calls Tell, because
 * listeners read the record when they hear. A request goes the other way: check, SetAsk, send,
 * ShowAsked; the ask then stands until Mover or Refused ends it or its time runs out.
 * mGameBeginData, which End clears, tells several handlers whether a round is running.
 */
#include "games/rummy500/net_system.h"

#include "contracts/common.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/tween.h"
#include "games/rummy500/entries.h"
#include "games/rummy500/rummy500_view.h"
#include "games/rummy500/stages.h"
#include "net/net_mgr.h"
#include "net/net_state.h"
#include "net/refusals.h"
#include "table/meld_news.h"
#include "table/seated_messages.h"
#include "table/tutorial.h"

namespace cr {
namespace {

using enum eMsgId;
using namespace gin::game;

// HandleMsgSub acts on three of these itself and hands all five on to PassOn, so an id meant for
// the shared seat code has to stand here too.
constexpr eMsg kRequests[] = {eMsg::eGameNetMsgSend, eMsg::eGameChat, eMsg::eSwitchTable, eMsg::eR500SendDetail,
                              eMsg::eRebuildGameEnd};
constexpr int kCards = 54;  // one pack with its jokers

/// Without an answer, it all lies where it lay before.
void ShowAsked(const Rummy500Data& data) {
    // The first redraw shows the cards as asked for. The second comes .1 after the answer time,
    // when an ask that is still open has run out and the screen must show the old state again. The
    // timer belongs to the view's node, so it needs a view and does not outlast it.
    Tell(eMsg::eFreshUI);
    constexpr float kAfterwards = Rummy500Data::kAnswerTime + .1f;
    if (data.mView) After(kAfterwards, [] { Tell(eMsg::eFreshUI); }).SetOwner(data.mView->GetNode());
}

}  // namespace

struct Rummy500NetSystem::Messages : SeatedMessages<Rummy500NetSystem, kCards> {
    // --- Who sits here

    static void NotifyBegin(T& t, const Got<gin::game::NotifyBegin>& m) {
        // RivalLeave takes this mark back when fewer than two are left playing.
        t.mData.mIsAnnounced = true;
        Sit(t, m->players());
        if (t.mData.mView) t.mData.mView->mBanner.Show("TIPS_PJ_017");
        if (t.mData.mIsMatch && !t.mData.IsRebuild() && !Node::FindInScene("UGUI/Root/rummy500Detail_view"))
            UIManager::Instance()->OpenView("rummy500Detail_view", {true});  // a glance
    }

    static void RivalLeave(T& t, const Got<gin::game::LeaveTable>& m) {
        // Serves the leave message and the kick message alike. For the own id the table is left
        // and a box tells why; for another id that player is removed. If one of two goes, 1 < 2
        // also withdraws the announcement of the round.
        if (IsSelf(m->id())) {
            TableWeb::Leave(true);
            return TableMessages::OpenBox("TIPS_PRIVATE_TABLE_5", "TIPS_PRIVATE_TABLE_6", "SHARED_18");
        }
        t.mData.RemovePlayer(m->id());
        if (t.mData.CountPlaying() < 2) t.mData.mIsAnnounced = false;
        Tell(eMsg::eFreshPlayer);
    }

    /// The server keeps the seat of whom it sends home until it hears a goodbye.
    static void NoMoney(T& t, const S2CMsgData& m) {
        TableWeb::Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
        TableMessages::NoMoney(t, m);
    }

    // --- The round

    /// The next one has begun.
    static void EndResult(T& t) {
        // PlayAgain sets mPlaysOn so that MatchEnd does not open the result view again; with a new
        // round the mark has done its work.
        t.mData.mPlaysOn = false;
        for (const char* page : {"ry500jiesuan_view", "RummyTowJiesuanResult_view"})
            if (UIManager::Instance()->UiParent()->Find(page)) CloseOverTable(t.mData.mView.Get(), {page});
    }

    // While a table is being rebuilt the result pages stay as they are, and HandleMsgSub calls
    // EndResult at the end of the rebuild if a round is then running.
    static void Begin(T& t, const Got<gin::game::Begin>& m) {
        t.mData.Begin(m);
        if (!t.mData.IsRebuild()) EndResult(t);
        // The record may end up with the hand in another order than the message has it. Then the
        // server is told, so that it holds the order the player sees.
        if (!std::ranges::equal(t.mData.GetBoard().hand, m->cards())) TellOrder(t.mData);
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eGameBegin);
        Tell(eMsg::ePlayStage, eDealingCard);
        Tell(eMsg::eFreshUI);
    }

    static void Turn(T& t, const Got<TurnPersianRummy>& m) {
        if (!t.mData.mGameBeginData) return;                                        // of a round that is over
        // Role and turn number must both match to count as a repeat. Without this line a repeated
        // message would ring the bell for the player's turn a second time.
        if (t.mData.mTurnRoleId == m->id() && t.mData.mRound == m->turn()) return;  // said twice
        t.mData.SetTurn(m->id(), m->turn());
        if (t.mData.IsMyTurn()) {
            PlaySound(eSound::eMyTurn);
            if (Tutorial::IsInTutorial()) Tell(eMsg::eRefreshTutorial);
        }
        // The stage changes with the first turn after the deal; later turns find mIsPlayStage set
        // and leave it alone.
        if (!t.mData.mIsPlayStage) Tell(eMsg::ePlayStage, ePlay);
        Tell(eMsg::eFreshTurn);
        Tell(eMsg::eFreshUI);
    }

    /// Whose move it was. None, who sits not here. An answer to the own player ends what was asked.
    static RY500PlayerData* Mover(T& t, const std::string& role, int cards) {
        // Shared first step of the answers to a move. It sets the count of cards from the server,
        // held between 0 and 54, and ends the own ask whether the move succeeded or failed, since
        // callers look at status afterwards. A null result means that the caller should stop.
        auto* player = t.mData.Find(role);
        if (!player || !t.mData.mGameBeginData) return nullptr;
        player->mHandCardsNum = std::clamp(cards, 0, 54);
        if (IsSelf(role)) t.mData.EndAsk();
        return player;
    }
    static void Show(bool isSilent = false) {
        if (!isSilent) PlaySound(eSound::eCardFlipped);
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eFreshUI);
    }

    static void Pick(T& t, const Got<PickCardPersianRummyS2C>& m) {
        auto& data = t.mData;
        // Taken before the role is looked up, so the stock count stays right even when the mover
        // is not found here.
        data.mTableRemainCardsNum = std::clamp(m->pilenum(), 0, 54);
        const auto* player = Mover(t, m->role(), m->playercardnum());
        if (!player) return;
        // A pick type other than 0 means the open pile, as PickPile sends 1 and PickStock 0.
        const bool isOwn = IsSelf(m->role()), isFromPile = m->picktype() != 0;
        const R500Cards cards = Cards(m->pickcards());
        if (m->status()) {
            // A rival's card from the stock stays hidden, so only its count changes, in Mover.
            // Cards from the pile were open to everybody and are entered for a rival too.
            if (isFromPile || isOwn) data.TakeHand(m->role(), {cards.rbegin(), cards.rend()});  // as they lay
            if (!isOwn) {
                Tell(eMsg::eRivalPickCard, isFromPile ? -1 : player->mPos);
            } else if (data.IsMyTurn()) {
                data.mIsPickCard = true;
                // After a pick from the pile this holds the last card of the message, which comes
                // first once the list is turned round. Stick sets it back to 0 when the own lay
                // succeeds. A pick from the stock leaves 0 here.
                data.mSelectCard = isFromPile && !cards.empty() ? strategyUtil::RemoveExtensionData(cards.back()) : 0;
                if (data.mSelectCard) data.mSelected.clear();
                Tutorial::TriggerTutorial();
                Tell(eMsg::eSelfPickCard);
            }
        } else if (isOwn) {
            // A failed own pick brings pile and hand as the server has them, and both are taken
            // over in place of what the client believed.
            data.TakePile(Cards(m->discards()), true);
            data.TakeHand(m->role(), Cards(m->handscards()), true);
        }
        Show(!m->status());
    }

    static void Stick(T& t, const Got<StickCardPersianRummyS2C>& m) {
        auto& data = t.mData;
        auto* player = Mover(t, m->role(), m->playercardnum());
        if (!player) return;
        player->mScore = m->playerscore();
        if (!m->status() && !IsSelf(m->role())) return;  // their trouble
        // Runs for a success of anybody and for the own failure. In the second case the message
        // carries the meld as it stands at the server, and the hand below is set right in the same
        // way.
        data.TakeMeld(m->index(), Cards(m->pickcards()));
        if (m->status()) {
            if (IsSelf(m->role())) data.mSelectCard = 0;
            Tell(eMsg::eTableShowFresh, MeldNews{m->index()});
        } else if (IsSelf(m->role())) {
            data.TakeHand(m->role(), Cards(m->handcards()), true);
        }
        Show(!m->status());
    }

    /// The player knows why: everything lies as before.
    static void Refused(T& t, const S2CMsgData&) {
        // Refusals of pick, stick and discard all end here. They bring no cards, so dropping the
        // ask is enough to undo what was shown.
        t.mData.EndAsk();
        Show(true);
    }

    static void Discard(T& t, const Got<DisCardPersianRummyS2C>& m) {
        if (!Mover(t, m->role(), m->playercardnum())) return;
        if (m->status()) {
            if (IsSelf(m->role())) Tutorial::TriggerTutorial();
            t.mData.TakePile({m->card()});
            // Or-ed in, so that a rival's discard does not wipe out the mark of the own one.
            t.mData.mIsDiscard |= IsSelf(m->role());
        } else if (IsSelf(m->role())) {
            t.mData.TakePile(Cards(m->discards()), true);
            t.mData.TakeHand(m->role(), Cards(m->handcards()), true);
        }
        Show(!m->status());
    }

    static void ForcedDiscard(T& t, const Got<TimeOutCard>& m) {
        const auto* player = t.mData.Find(m->role());
        const R500Cards cards = Cards(m->forcedisacards());
        if (!player || cards.empty()) return;
        // This message has no count of the cards left, so it is reckoned from the known one: 8 in
        // the hand and 1 forced out leave 7. Mover also ends an own ask that the timeout has
        // overtaken.
        Mover(t, m->role(), player->mHandCardsNum - static_cast<int>(cards.size()));
        t.mData.TakePile(cards);
        t.mData.mIsDiscard |= IsSelf(m->role());
        Show();
        if (IsSelf(m->role())) Tell(eMsg::eForceDiscard);
    }

    static void End(T& t, const Got<PersianRummyEnd>& m) {
        auto& data = t.mData;
        if (!data.mGameBeginData) return;  // said twice
        // The settlement has to be in the record before eR500jiesuan goes out, since the result
        // view reads it from there. Clearing mGameBeginData makes a second End return at the top
        // and lets Turn drop latecomers of this round.
        data.mSettleData = m;
        data.mHasScores = true;
        data.EndFirstGame();
        data.mGameBeginData = nullptr;
        data.SetTurn("");
        for (auto& item : m->items())
            if (auto* player = data.Find(item.role())) player->mTotal = item.finalscore();
        Tell(eMsg::ePlayStage, eSettlement);
        Tell(eMsg::eR500jiesuan);
        Tell(eMsg::eFreshTurn);
        Tell(eMsg::eFreshUI);
    }

    static void NextRound(T& t, const Got<PrepareNextRound>& m) { Renew(t, m->players()); }
    template <class List>
    static void Renew(T& t, const List& players) {
        // Seats the given players for what comes next. NextRound, MatchEnd and TakeOtherTable
        // share it, and it is a template because they bring either a list from a message or a
        // plain vector.
        Tell(eMsg::ePlayStage, eNextRoundReady);
        Sit(t, players);
        Tell(eMsg::eNextNewGame);
        Tell(eMsg::eFreshTurn);
        if (t.mData.IsWatcher()) Tell(eMsg::eObserver);
    }

    /// The settlement of the last round leads on to it, unless there was none: the rival has left. Who comes back after
    /// a lost link has not much time left for it, and sees it at once; or still, or has answered it.
    static void MatchEnd(T& t, const Got<Rummy500BigSettle>& m) {
        t.mData.mBigSettleData = m;
        if (t.mData.IsRebuild()) t.mData.mSettleData = nullptr;
        // With a settlement still in the record the round's result view is left to open the match
        // result, which it does in OnClickClose.
        if (t.mData.mSettleData) return;
        if (!t.mData.mPlaysOn) UIManager::Instance()->OpenView("RummyTowJiesuanResult_view");
        // Copies of the players' messages, so that the list does not hang on mPlayers while Sit
        // works on the seats.
        std::vector<GamePlayer> here;
        for (auto& player : t.mData.mPlayers) here.push_back(*player.mPlayer);
        Renew(t, here);
    }

    // --- The rest

    static void ScoreList(T&, const Got<Rummy500ScoreList>& m) { Tell(eMsg::eR500ReapDetail, *m); }

    static void TimeOut(T& t, const Got<RoundTimeOutRsp>& m) {
        constexpr int kLast = 3;
        // The third timeout in a row of counts takes the player from the table and explains it in
        // a box. Other counts bring a short tip, except during a rebuild, when the news is old.
        if (m->count() == kLast) {
            t.LeaveTable();
            return TableMessages::OpenBox("OVERTIME_tips_1", "OVERTIME_tips_3", "SHARED_1");
        }
        if (!t.mData.IsRebuild()) TipsMessage::Open(Localization::GetStr("TIPS_PJ_004"), 2);
    }

    /// The server lets a client think for a seat that it plays itself.
    static void Think(T& t, const Got<AiS2CStickCards>& m) {
        // Works with the hand from the message, not with the own one, but with the melds of this
        // table. Cards are stripped of their extension data and entered once, so a card that is
        // both in the hand and in the pile counts as one.
        R500Cards hand;
        auto add = [&](const R500Cards& cards) {
            for (CardValue card : cards)
                if (IsR500Card(card) && !std::ranges::count(hand, strategyUtil::RemoveExtensionData(card)))
                    hand.push_back(strategyUtil::RemoveExtensionData(card));
        };
        add(Cards(m->handcards()));
        if (m->isneedupcard()) add(t.mData.GetBoard().pile);
        const auto& melds = t.mData.GetBoard().melds;
        const auto hints = FindHints(hand, melds, 1);
        const auto lay = hints.empty() ? R500Lay() : FindLay(hints[0], melds);
        AiC2SStickCards answer;
        // An answer goes out even when no hint was found; a slot below zero is then sent as index
        // 0. The message id is returned as it came, so that the answer can be matched to its
        // question.
        answer.set_index(std::max(0, lay.slot));
        answer.mutable_handcards()->Assign(lay.cards.begin(), lay.cards.end());
        answer.set_onlymessageid(m->onlymessageid());
        TableWeb::Send(CMD_C2S_GAME_PERSIANRUMMY_AI_STICK, answer);
    }
};

std::span<const eMsg> Rummy500NetSystem::Hears() const {
    return kRequests;
}

void Rummy500NetSystem::RegistMsg() {
    SystemBase::RegistMsg();
    using M = Messages;
    auto& m = mMessages;
    M::Listen(*this, "rummy500");
    m.On(*this, CMD_S2C_GAME_NOTIFY_BEGIN, &M::NotifyBegin);
    m.On(*this, CMD_S2C_GAME_RIVAL_LEAVE, &M::RivalLeave);
    m.On(*this, CMD_S2C_GAME_RIVAL_KICK, &M::RivalLeave);
    m.On(*this, CMD_S2C_GAME_NO_ENOUGH_MONEY, &M::NoMoney);
    m.On(*this, CMD_S2C_GAME_GOLD_COIN_CHANGE, &M::Gold);
    m.On(*this, CMD_S2C_GAME_BEGIN, &M::Begin);
    m.On(*this, CMD_S2C_GAME_PERSIANRUMMY_TURN, &M::Turn);
    m.On(*this, CMD_S2C_GAME_PERSIANRUMMY_PICK, &M::Pick);
    m.On(*this, CMD_S2C_GAME_PERSIANRUMMY_STICK, &M::Stick);
    m.On(*this, CMD_S2C_GAME_PERSIANRUMMY_DISCARD, &M::Discard);
    // A refusal comes under an id of its own, derived from the id of the answer, so each of the
    // three moves needs this second entry.
    for (eMsgId id :
         {CMD_S2C_GAME_PERSIANRUMMY_PICK, CMD_S2C_GAME_PERSIANRUMMY_STICK, CMD_S2C_GAME_PERSIANRUMMY_DISCARD})
        m.On(*this, RefusalOf(id), &M::Refused);
    m.On(*this, CMD_S2C_GAME_PERSIANRUMMY_TIMEOUT_DISCARD, &M::ForcedDiscard);
    m.On(*this, CMD_S2C_GAME_PERSIANRUMMY_END, &M::End);
    m.On(*this, CMD_S2C_GAME_PREPARE_NEXT_ROUND, &M::NextRound);
    m.On(*this, CMD_S2C_GAME_RUMMY500_BIGSETTLE, &M::MatchEnd);
    m.On(*this, CMD_S2C_GAME_RUMMY500SCORE_SCORELIST, &M::ScoreList);
    m.On(*this, CMD_S2C_GAME_TIMEOUT, &M::TimeOut);
    m.On(*this, CMD_S2C_GAME_PERSIANRUMMY_AI_STICK, &M::Think);
}

void Rummy500NetSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    mMessages.End();
}

bool Rummy500NetSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eSwitchTable) TableWeb::Send(CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage());
    if (id == eMsg::eR500SendDetail) TableWeb::Send(CMD_C2S_GAME_RUMMY500SCORE_SCORELIST, gin::common::EmptyMessage());
    if (id == eMsg::eRebuildGameEnd) {
        // Begin left the result pages open during the rebuild. If a round is running now, they
        // belong to an earlier one.
        if (mData.mGameBeginData) Messages::EndResult(*this);
        // Until this call has ended, everybody takes what they hear for the past.
        After(0, [self = Ref(this)] {
            if (self) Tell(eMsg::eRebuildDelay);
        });
    }
    Messages::PassOn(id, extra);
    return false;
}

void Rummy500NetSystem::Open() {
    Tell(eMsg::ePlayStage, eEnterGame);
}

std::string Rummy500NetSystem::GetPlayerName(std::string_view roleId) const {
    return Messages::GetName(*this, roleId);
}

void Rummy500NetSystem::TakeOtherTable(const SwitchTableRsp& table) {
    Messages::Renew(*this, table.game_data().players());
}

// --- What the player does

void Rummy500NetSystem::PickStock(Rummy500Data& data) {
    // This check must come before SetAsk, which changes what the record allows. The ask is set
    // before sending so that a second tap finds it.
    if (!data.CanPick()) return;
    data.SetAsk(Rummy500Data::Ask::eStock);
    PickCardPersianRummyC2S pick;
    pick.set_picktype(0);
    pick.set_poker(0);
    TableWeb::Send(CMD_C2S_GAME_PERSIANRUMMY_PICK, pick);
    ShowAsked(data);
}

void Rummy500NetSystem::PickPile(Rummy500Data& data, CardValue card) {
    const auto& pile = data.GetBoard().pile;
    const auto from = std::ranges::find(pile, card);
    if (!data.CanPick() || from == pile.end()) return;
    // Whoever takes a card from the pile takes those after it too: with five in the pile and the
    // third tapped, the ask holds three cards. The server gets just the tapped one.
    data.SetAsk(Rummy500Data::Ask::ePile, R500Cards(from, pile.end()));
    PickCardPersianRummyC2S pick;
    pick.set_picktype(1);
    pick.set_poker(card);
    TableWeb::Send(CMD_C2S_GAME_PERSIANRUMMY_PICK, pick);
    ShowAsked(data);
}

void Rummy500NetSystem::Lay(Rummy500Data& data, int slot, const R500Cards& place) {
    const auto fit = data.GetFit(slot);
    // GetFit answers for the selected cards and this slot; without a fit nothing is sent.
    if (!fit) return;
    RummySeleData selection(data.mSelected);
    // Writes into the selection what its jokers stand for. The stamped cards go both into the ask
    // and to the server, so the two cannot differ.
    fit.Stamp(selection, place);
    const R500Cards cards = selection.GetDatas();
    data.SetAsk(Rummy500Data::Ask::eLay, cards, slot);
    StickCardPersianRummyC2S stick;
    stick.set_index(slot);
    stick.mutable_pickcards()->Assign(cards.begin(), cards.end());
    TableWeb::Send(CMD_C2S_GAME_PERSIANRUMMY_STICK, stick);
    ShowAsked(data);
}

void Rummy500NetSystem::Discard(Rummy500Data& data) {
    if (!data.CanDiscard()) return;
    // Read after CanDiscard, which has to make sure that a card is selected.
    const CardValue card = data.mSelected[0];
    data.SetAsk(Rummy500Data::Ask::eDiscard, {card});
    DisCardPersianRummyC2S discard;
    discard.set_card(card);
    TableWeb::Send(CMD_C2S_GAME_PERSIANRUMMY_DISCARD, discard);
    ShowAsked(data);
}

void Rummy500NetSystem::TellOrder(const Rummy500Data& data) {
    MoveCard order;
    // The field is a string of bytes with one byte for each card, in the order of the hand.
    for (CardValue card : data.GetBoard().hand) order.mutable_card()->push_back(static_cast<char>(card));
    TableWeb::Send(CMD_C2S_GAME_PERSIANRUMMY_MOVECARD, order);
}

}  // namespace cr
