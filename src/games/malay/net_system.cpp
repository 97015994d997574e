/*
 * Turns the server's messages into changes of the shared MalayRyData and sends the player's moves
 * back. Handlers such as Begin and Settle change the record first and then tell the bus, so that
 * whoever redraws reads finished data. A move is marked as asked before it is sent, and Stick,
 * Fold or Refused takes that mark away. LookForMove folds for a player who has no move and repeats
 * itself by a timer. Leaving is asked of the server as well, with a limit to the waiting.
 */
#include "games/malay/net_system.h"

#include "contracts/common.pb.h"
#include "contracts/game_malay.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/server_error.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/system_setting.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/platform.h"
#include "games/malay/entries.h"
#include "games/malay/malay_view.h"
#include "games/malay/stages.h"
#include "lobby/game_lobby.h"
#include "net/net_error_code.h"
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

constexpr eMsg kRequests[] = {eMsg::eGameNetMsgSend, eMsg::eGameChat, eMsg::eRefTrusteeshipState,
                              eMsg::eRebuildGameEnd};
constexpr int kCards = 108;  // two packs with their jokers
constexpr int kShake = 200;

}  // namespace

// All handlers are static and get the system as t; being nested, they may use its private mData
// and mLook. What is not defined here, such as Sit, Cards and Gold, comes from SeatedMessages.
struct MalayRyNetSystem::Messages : SeatedMessages<MalayRyNetSystem, kCards> {
    // --- Who sits here

    static void NotifyBegin(T& t, const Got<gin::game::NotifyBegin>& m) {
        Sit(t, m->players());
        if (t.mData.mView) t.mData.mView->mBanner.Show("TIPS_PJ_017");
    }

    /// Who leaves a round stays on its list until the result has been seen.
    static void RivalLeave(T& t, const Got<gin::game::LeaveTable>& m) {
        // Two conditions, since mIsGameBegin covers the running round and mSettlement the time
        // after it, while the result still needs the names.
        if (IsSelf(m->id()) || t.mData.mIsGameBegin || t.mData.mSettlement) return;
        t.mData.RemovePlayer(m->id());
        Tell(eMsg::eFreshPlayer);
    }

    // --- The round

    static void Begin(T& t, const Got<gin::game::Begin>& m) {
        t.mData.Begin(Cards(m->cards()), m->turn());
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::ePlayStage, eGameBegin);
        Tell(eMsg::eFreshTurn);
        Tell(eMsg::eFreshUI);
    }

    static void Turn(T& t, const Got<gin::game::Turn>& m) {
        if (!t.mData.mIsGameBegin) return;  // of a round that is over
        // Role and number together name a turn. The same pair is dropped until the player has
        // laid, because a second pass would repeat the sound and ask for a fold again.
        const bool isSame = t.mData.mTurnRoleId == m->id() && t.mData.mTurnNumber == m->turn();
        if (isSame && !t.mData.mHasLaid) return;  // said twice; after a move it is a new turn, whatever its number
        if (!t.mData.mIsPlayStage) Tell(eMsg::ePlayStage, eGamePlay);
        t.mData.SetTurn(m->id(), m->turn());
        t.mData.FreshHints();
        // While a running table is being rebuilt, old turns pass through here too; they change the
        // record but make no noise.
        if (t.mData.IsMyTurn() && !t.mData.IsRebuild()) {
            PlaySound(eSound::eMyTurn);
            if (SystemSetting::Instance()->Vibration()) Platform::Get().device->Vibrate(kShake);
            if (Tutorial::IsInTutorial()) Tell(eMsg::eRefreshTutorial);
        }
        Tell(eMsg::eFreshTurn);
        // After FreshHints, whose result decides whether to fold, and before the redraw, which
        // then shows the asked fold as well.
        t.LookForMove();
        Tell(eMsg::eFreshUI);
    }

    static void Stick(T& t, const Got<S2CStickCard>& m) {
        auto* self = t.mData.GetSelf();
        if (!self || !t.mData.mIsGameBegin) return;
        // Must be read before EndAsk, which clears it. It tells an answer to the player's own move
        // from cards that the server laid for them.
        const bool isOwnIdea = t.mData.IsAsking();
        t.mData.EndAsk();
        bool isLaid = false;
        if (m->status()) {
            t.mData.isMyFirstTurn = false;
            isLaid = Lay(t, *self, *m);
            // Laying ends the own turn only if it is the own turn. A repeated message gives false
            // from Lay and leaves mHasLaid as it was.
            if (isLaid) t.mData.mHasLaid = t.mData.IsMyTurn();
        }
        t.mData.FreshHints();
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eFreshUI);
        if (isLaid && !isOwnIdea) Tell(eMsg::eForceDiscard);
    }

    /// The player knows why: everything lies as before.
    static void Refused(T& t, const S2CMsgData&) {
        t.mData.EndAsk();
        // A refused fold comes here too, and the timer would otherwise ask for it again.
        t.mLook.Kill();
        t.mData.FreshHints();
        Tell(eMsg::eFreshUI);
    }

    static void RivalStick(T& t, const Got<BroadcastRivalDiscard>& m) {
        auto* player = t.mData.Find(m->role());
        // The own move arrives twice, as an answer and as a broadcast. A watcher takes the
        // broadcast, even for the own role.
        const bool isAnswered = IsSelf(m->role()) && !t.mData.IsWatcher();  // Stick has it
        if (!player || !t.mData.mIsGameBegin || isAnswered) return;
        Lay(t, *player, *m);
        // Somebody else's meld can open or close places for the own hand. An own question stays
        // open, so EndAsk is not called.
        t.mData.FreshHints();
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eFreshUI);
    }

    /// False: said twice.
    template <class M>
    static bool Lay(T& t, MalayRyPlayerData& player, const M& m) {
        constexpr int kMostBoom = 9999;
        player.mCardsNum = std::clamp(m.oddcards(), 0, 108);
        // A repeated message ends here, before the sound and the multiplier: a boom of 3 raises 1
        // to 4 once, not to 7. The number of cards above is a total, so setting it twice changes
        // nothing.
        if (!t.mData.TakeMeld(m.index(), Cards(m.pickcards()), player.RoleId())) return false;
        PlaySound(eSound::eCardFlipped);
        // Keeps the multiplier at 9999 or below: at 9990 a boom of 20 adds 9, and the next one
        // adds 0 and is not shown as news.
        const int grown = std::min(m.boom(), kMostBoom - t.mData.mBoomNums);
        if (grown < 1) return true;
        t.mData.mBoomNums += grown;
        Tell(eMsg::eTableShowFresh, MeldNews{m.index(), grown});
        return true;
    }

    static void Fold(T& t, const Got<S2CFold>& m) {
        constexpr float kReads = 1.5f;  // why
        if (Tutorial::IsInTutorial()) Tell(eMsg::eRefreshTutorial);
        auto* player = t.mData.Find(m->role());
        if (!player) return;
        const bool isSelf = IsSelf(m->role());
        if (isSelf) {
            t.mData.EndAsk();
            t.mLook.Kill();  // answered: the player goes on, or watches
        }
        // After a failed fold the player keeps both state and selection.
        if (m->status() != S2CFold::Faild) {
            PlaySound(eSound::eCardThrown);
            player->mState = m->status() == S2CFold::Out ? MalayRyPlayerData::eOut : MalayRyPlayerData::eFold;
            if (isSelf) t.mData.mSelected.clear();
        }
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eFreshUI);
        if (isSelf && m->status() == S2CFold::Out && t.mData.mView && !t.mData.IsRebuild())
            After(kReads, [] {
                // Asked again after the delay, because the player may have left or the round may
                // have been settled meanwhile; then the window stays closed.
                if (const auto data = MalayRyData::Get(); TableWeb::IsHere() && data && data->mIsGameBegin)
                    UIManager::Instance()->OpenView("malayRyJiesuanResult_view");
            }).SetOwner(t.mData.mView->GetNode());
    }

    static void Settle(T& t, const Got<S2CGameSettle>& m) {
        if (!t.mData.mIsGameBegin) return;  // said twice
        // Stored before the stage is told, so that its hearers find the result. The record shares
        // the message and keeps it alive.
        t.mData.mSettlement = m;
        t.mData.EndRound();
        Tell(eMsg::ePlayStage, eSettlement);
        Tell(eMsg::eFreshTurn);
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eFreshUI);
    }

    /// Nobody can go on: the cards are dealt anew.
    static void Drawn(T& t, const S2CMsgData&) {
        t.mData.ClearTable();
        Tell(eMsg::eMalayRyCloseDownPage);  // that the player is out
        Tell(eMsg::eFreshTurn);
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eFreshUI);
        if (!t.mData.IsRebuild()) TableMessages::OpenBox("SHARED_22", "TIPS_PJ_021", "SHARED_18");
    }

    static void NextRound(T& t, const Got<PrepareNextRound>& m) { Renew(t, m->players()); }
    template <class List>
    static void Renew(T& t, const List& players) {
        // Told before the players sit down, so nothing that hearers clear for the new round can
        // take the new players away.
        Tell(eMsg::ePlayStage, eGameReBegin);
        Sit(t, players);
        Tell(eMsg::eFreshTurn);
    }

    // --- The ways out

    static void Quit(T& t, const Got<QuitRsp>& m) {
        // Zero means that the server agrees; with any other result the player stays and gets a
        // box.
        if (!m->result()) return t.LeaveTable();
        LogError("back to lobby wrong:{}", m->result());
        TableMessages::OpenBox("SHARED_22", "TIPS_MALAY_RUMMY_1", "SHARED_18");
    }

    static void Stay(T&, const S2CMsgData&) {}  // he knows why

    static void Prompt(T& t, const S2CMsgData& data) {
        gin::common::CommonPrompt prompt;
        if (!data.Read(prompt)) return LogError("a prompt is damaged");
        if (prompt.promptno() == ServerError::eTooPoor) return TooPoor();
        // Queued before leaving, so that the message is there when the lobby opens. The code is
        // copied, since prompt ends with this call.
        GameLobby::Instance()->AddEnterLobbyAction("MalayRyNoEnoughMoney", [code = prompt.promptno()] {
            TipsMessage::Open(NetErrorCode::GetNetErrorStr(code), 5);
        });
        t.LeaveTable();
    }

    static void TooPoorToSwitch(T&, const S2CMsgData&) {
        TooPoor();
        TipsMessage::Open(Localization::GetStr("EXIT_tips_4"), 5);
    }

    // Hands a made-up message to the network manager as if the server had sent it, so its usual
    // handling also serves the cases found here.
    static void TooPoor() { NetMgr::Instance()->HandleMsg(S2CMsgData::Make(CMD_S2C_GAME_NO_ENOUGH_MONEY, "", 0, 0)); }
};

std::span<const eMsg> MalayRyNetSystem::Hears() const {
    return kRequests;
}

void MalayRyNetSystem::RegistMsg() {
    SystemBase::RegistMsg();
    using M = Messages;
    auto& m = mMessages;
    M::Listen(*this, "malayrummy");
    m.On(*this, CMD_S2C_GAME_NOTIFY_BEGIN, &M::NotifyBegin);
    m.On(*this, CMD_S2C_GAME_RIVAL_LEAVE, &M::RivalLeave);
    m.On(*this, CMD_S2C_GAME_GOLD_COIN_CHANGE, &M::Gold);
    m.On(*this, CMD_S2C_GAME_BEGIN, &M::Begin);
    m.On(*this, CMD_S2C_GAME_TURN, &M::Turn);
    m.On(*this, CMD_S2C_GAME_STICK, &M::Stick);
    m.On(*this, CMD_S2C_GAME_RIVAL_STICK, &M::RivalStick);
    m.On(*this, CMD_S2C_GAME_FOLD, &M::Fold);
    // Both refusals need the same undoing. A refused leave has its own handler, which changes
    // nothing.
    for (eMsgId id : {CMD_S2C_GAME_STICK, CMD_S2C_GAME_FOLD}) m.On(*this, RefusalOf(id), &M::Refused);
    m.On(*this, CMD_S2C_GAME_SETTLE, &M::Settle);
    m.On(*this, CMD_S2C_GAME_FLOW_BUREAU, &M::Drawn);
    m.On(*this, CMD_S2C_GAME_PREPARE_NEXT_ROUND, &M::NextRound);
    m.On(*this, CMD_S2C_GAME_QUIT, &M::Quit);
    m.On(*this, RefusalOf(CMD_S2C_GAME_QUIT), &M::Stay);
    m.On(*this, CMD_S2C_COMMON_PROMPT, &M::Prompt);
    m.On(*this, CMD_S2C_GAME_SWITCH_TABLE_NO_MONEY, &M::TooPoorToSwitch);
}

void MalayRyNetSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    mMessages.End();
    // The timer holds a bare this and must not fire after the system has stopped listening.
    mLook.Kill();
}

bool MalayRyNetSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    // Until this call has ended, everybody takes what they hear for the past.
    if (id == eMsg::eRebuildGameEnd)
        After(0, [self = Ref(this)] {
            // Ref notices when the system is gone. It is tested twice, as the hearers of
            // eRebuildDelay may end the table. LookForMove does nothing during a rebuild, so the
            // look it missed is made up for here.
            if (!self) return;
            Tell(eMsg::eRebuildDelay);
            if (self) self->LookForMove();
        });
    if (const auto* change = Read<eMsg::eRefTrusteeshipState>(extra); change && id == eMsg::eRefTrusteeshipState) {
        auto* player = mData.Find(change->roleid());
        if (!player) return false;
        player->mIsAuto = change->state();
        Tell(eMsg::eFreshPlayer);
        LookForMove();
    }
    Messages::PassOn(id, extra);
    return false;
}

/// Who can lay nothing in the own turn, folds. An answer that does not come is asked for again.
void MalayRyNetSystem::LookForMove() {
    constexpr float kAgain = 6.1f;
    // One timer at most: each look replaces the one before, and one that finds no reason to fold
    // leaves none running.
    mLook.Kill();
    const auto* self = mData.GetSelf();
    if (!self || self->mIsAuto || self->mState != MalayRyPlayerData::eNormal || !mData.mIsGameBegin ||
        !mData.IsMyTurn() || mData.mHasLaid || mData.IsRebuild() || mData.GetHints().IsPossible())
        return;
    // The next look tests everything again, so the asking goes on at 6.1, 12.2 seconds and so on
    // until a condition above fails or an answer kills the timer.
    mLook = After(kAgain, [this] { LookForMove(); });
    mData.AskToFold();
    TableWeb::Send(CMD_C2S_GAME_FOLD, C2SFold());
    Tell(eMsg::eMalayRyHandCardsAndBtnsDisable);
    Tell(eMsg::eFreshUI);
}

void MalayRyNetSystem::Open() {
    Tell(eMsg::ePlayStage, eEnterGame);
}

std::string MalayRyNetSystem::GetPlayerName(std::string_view roleId) const {
    return Messages::GetName(*this, roleId);
}

void MalayRyNetSystem::TakeOtherTable(const SwitchTableRsp& table) {
    Messages::Renew(*this, table.game_data().players());
}

void MalayRyNetSystem::StickCards(MalayRyData& data, const MalayRyTableItem& meld) {
    if (!data.CanPlay()) return;
    const int index = meld.GetGroupIndex();
    const auto& cards = meld.GetDatas();
    // The table as the server knows it, without the move about to be made, so the comparisons
    // below find what is new.
    const auto old = data.GetTable().find(index);
    C2SStickCard stick;
    stick.set_index(index);
    stick.set_role(RoleInfo::Instance()->mSelfId());
    // Judged by the first card: over 5-6-7, the meld 4-5-6-7 gives true and 5-6-7-8 gives false. A
    // new place gives false too.
    stick.set_leftorright(old != data.GetTable().end() && cards.front() != old->second.GetDatas().front());
    // The meld comes whole, but only cards not yet lying there are sent: the 4 in 4-5-6-7 over
    // 5-6-7. For a new place that is all of them.
    for (CardValue card : cards)
        if (old == data.GetTable().end() || !std::ranges::count(old->second.GetDatas(), card))
            stick.add_pickcards(card);
    data.AskToLay(meld);
    TableWeb::Send(CMD_C2S_GAME_STICK, stick);
    Tell(eMsg::eFreshUI);
    constexpr float kNoAnswer = 6.1f;  // everything lies as before then: the player must see it
    if (data.mView) After(kNoAnswer, [] { Tell(eMsg::eFreshUI); }).SetOwner(data.mView->GetNode());
}

bool MalayRyNetSystem::MayLeave() {
    const auto data = MalayRyData::Get();
    const auto* self = data ? data->GetSelf() : nullptr;
    // eFold is not enough in a running round: that player still has to stay, while one who is eOut
    // may go.
    return !self || !data->mIsGameBegin || self->IsWatcher() || self->mState == MalayRyPlayerData::eOut;
}

/// The server says when the seat is free. One that does not answer is left all the same, unless the cards have been
/// dealt meanwhile.
void MalayRyNetSystem::AskToLeave() {
    constexpr float kPatience = 4;
    const auto isLeaving = [] { return Visit::Get().Where() == Visit::eLeaving; };
    const auto data = MalayRyData::Get();
    if (!data || !data->mView || isLeaving()) return;
    // Not in at the table, so there is no seat to ask about, and the player leaves at once.
    if (!TableWeb::IsIn()) return TableWeb::Leave(true);
    TableWeb::Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
    After(kPatience, [isLeaving] {
        // MayLeave is asked anew because a deal in these four seconds can change it; then the
        // visit goes back to eIn and the player plays on. The cast to void gives both branches the
        // same type.
        if (isLeaving()) MayLeave() ? TableWeb::Leave(false) : void(Visit::Get().Go(Visit::eIn));
    }).SetOwner(data->mView->GetNode());
}

}  // namespace cr
