/*
 * Turns what the server says to a table into calls on the game, news on the bus, tips and boxes. A
 * message comes from NetMgr into the wrapper made by Add, which lets TableWeb note it first and
 * then runs the handler, for shared messages mostly a function of Shared. AddShared also makes its
 * object the current one, through which the static calls find the table, and End undoes both.
 * Entering stands apart: MakeEnter fills in the player, and ReadEnter decides whether the game may
 * go on with the answer.
 */
#include "table/table_messages.h"

#include "contracts/account.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/server_error.h"
#include "core/fit_text.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "lobby/chat_red_point.h"
#include "lobby/game_lobby.h"
#include "lobby/money_check.h"
#include "lobby/people.h"
#include "lobby/rewards.h"
#include "lobby/role_info.h"
#include "net/refusals.h"
#include "table/table_web.h"

namespace cr {
namespace {

using enum eMsgId;

constexpr size_t kLongestLine = 240, kLongestName = 60;

}  // namespace

void ITable::SendNetMsg(eMsgId id, const google::protobuf::Message& contract) {
    TableWeb::Send(id, contract);
}

void ITable::LeaveTable() {
    TableWeb::Leave(false);
}

void ITable::OnRankUpdate(const gin::game::SeasonInfoUpdateData& update) {
    RoomHooks::Get().profile.updateRank(update);
}

int64_t ITable::GetSpareGold() const {
    return GameLobby::Instance()->GetPlayer().gold();
}

// The caller gets a reference, so the empty list is static and outlives the call.
const ITable::ChatLines& ITable::GetChatData() const {
    static const ChatLines kNone;
    return kNone;
}

struct TableMessages::Shared {
    template <class M>
    using Got = std::shared_ptr<M>;

    static bool IsBlocked(const std::string& role) { return People::Get().IsContainInBlackList(role); }

    static void Chat(ITable& t, const Got<gin::game::RoomChat>& m) {
        if (IsBlocked(m->id())) return;
        // The message is shared and changed in place, so the line that is kept and the one that
        // pops up are both the cut one.
        m->set_messagecontext(OneLine(m->messagecontext(), kLongestLine));
        t.KeepChat(m);
        Tell(eMsg::eFreshGameChat);
        Tell(eMsg::eShowGameChatPop, *m);
        const std::string name = PlayerName(t.GetPlayerName(m->id()), kLongestName);
        // The name is empty when the sender doesn't sit here. Such a line has been kept and popped
        // up by now, but it isn't passed on to the radio or counted as unread.
        if (m->messagecontext().empty() || name.empty()) return;
        Tell(eMsg::eRadioTableMsg, globalChatDataItem{m->id(), name, m->messagecontext()});
        ChatRedPoint::Instance()->AddGameChat();
    }

    static void Emoji(ITable&, const Got<gin::game::DynamicChat>& m) {
        if (!IsBlocked(m->id())) Tell(eMsg::eGameEmoji, *m);
    }

    static void Season(ITable& t, const Got<gin::game::SeasonInfoUpdateData>& m) {
        const auto &last = m->lastitem(), &now = m->nowitem();
        // An update that repeats both index and score is dropped: 120 after 120 at the same index
        // tells nobody.
        if (last.index() != now.index() || last.inttergralscore() != now.inttergralscore()) t.OnRankUpdate(*m);
    }

    static void Trusteeship(ITable&, const Got<gin::game::S2CChangeTrusteeShip>& m) {
        Tell(eMsg::eRefTrusteeshipState, *m);
    }

    static void SwitchTable(ITable& t, const S2CMsgData& data) {
        if (SwitchTableErrorHandle(data)) return;
        gin::game::SwitchTableRsp answer;
        if (!data.Read(answer)) return LogError("the other table is damaged");
        // The seat must carry the new id before the game takes the table over, because entering
        // again after a lost link asks for the id in the seat.
        if (auto* web = TableWeb::Now()) web->SetGameId(answer.gameid());
        TipsMessage::ClearTips();  // what the last table said
        t.TakeOtherTable(answer);
    }

    static void TooPoorToSwitch(ITable& t, const Got<gin::game::SwitchTableMoneystat>& m) {
        if (!m->moneystat())
            TipsMessage::Open(Localization::GetStr(t.IsForGems() ? "TABLE_NO_GEMS" : "EXIT_tips_4"), 5);
    }

    // --- The ways out that the server knows

    static void TrusteeshipQuit(ITable& t, const S2CMsgData&) {
        // Leaving goes first here and in the other ways out: the way to the lobby closes views and
        // clears tips, and would take away what was opened before it.
        t.LeaveTable();
        OpenBox("OVERTIME_tips_1", "OVERTIME_tips_2", "SHARED_1");
    }

    static void MatchTimeOut(ITable& t, const S2CMsgData&) {
        // The tip is left with the lobby as an action to be done on entering, since a tip opened
        // now would be cleared on the way there.
        GameLobby::Instance()->AddEnterLobbyAction("match_time_out",
                                                   [] { TipsMessage::Open(Localization::GetStr("LOBBY_22"), 5); });
        // Quit has to go out while the link is still there. It also marks the visit as leaving,
        // and by that TableWeb::Leave knows that the seat must be given back without waiting for
        // an answer.
        t.SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
        t.LeaveTable();
    }

    static void HostLeft(ITable& t, const S2CMsgData&) {
        t.SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
        t.LeaveTable();
        OpenBox("TIPS_PRIVATE_TABLE_1", "TIPS_PRIVATE_TABLE_2", "SHARED_18");
    }

    static void NoMoney(ITable& t, const S2CMsgData&) {
        // The table is asked for everything before LeaveTable, which may end it. The reason is
        // just a view of a key, so its text must outlive the table.
        const bool isForGems = t.IsForGems();
        const char* lack = isForGems ? "TIPS_LACK_GEM_2" : "TIPS_LACK_GOLD_2";
        const std::string_view why = t.GetWhyPoor();
        t.LeaveTable();
        // A reason of the game's own comes first, then the help for who is broke, and last the
        // general hint about missing gems or gold.
        if (!why.empty()) return OpenBox("SHARED_22", why, "SHARED_18");
        if (Rewards::Get().BrokeHelp()) {  // it waits for nothing else that the lobby has to show
            TipsMessage::Open(Localization::GetStr(lack), 5);
            return Rewards::Get().OpenBroke(true);
        }
        OpenTipsWhenMoneyLess(isForGems ? eMoneyEnum::eDiamond : eMoneyEnum::eGold, lack, true, {}, 0, "GV_BUTTON_1");
    }

    static void Maintenance(ITable& t, const S2CMsgData& data) {
        ServerMaintainHandle(data, [&t] { t.LeaveTable(); });
    }
};

// The handlers hold table and replay by reference, so both must live until End has taken the
// handlers off.
void TableMessages::AddShared(ITable& table, ReplayState& replay, std::string name) {
    using S = Shared;
    // Set together with sNow, because the static calls use sNow->mTable without a check of its
    // own.
    mTable = &table;
    sNow = this;
    On(table, CMD_S2C_GAME_CHAT, &S::Chat);
    On(table, CMD_S2C_GAME_DYNAMIC_CHAT, &S::Emoji);
    On(table, CMD_S2C_GAME_SEASON_INFO, &S::Season);
    On(table, CMD_S2C_GAME_CHANGE_TRUSTEESHIP, &S::Trusteeship);
    On(table, CMD_S2C_GAME_SWITCH_TABLE, &S::SwitchTable);
    On(table, CMD_S2C_GAME_SWITCH_TABLE_NO_MONEY, &S::TooPoorToSwitch);
    On(table, CMD_S2C_GAME_TRUSTEESHIP_QUIT, &S::TrusteeshipQuit);
    On(table, CMD_S2C_GAME_MATCH_TIMEOUT, &S::MatchTimeOut);
    On(table, CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE, &S::HostLeft);
    On(table, CMD_S2C_GAME_NO_ENOUGH_MONEY, &S::NoMoney);
    On(table, CMD_S2C_GAME_MAINTENANCE, &S::Maintenance);
    Add(CMD_S2C_GAME_PLAY, [&table, &replay, name = std::move(name)](const S2CMsgData& data) {
        ReBuildGameUtil::ReBuildGame(data, replay, name, table.isWatcher());
    });
}

void TableMessages::AddShared(ITable& table, std::string name) {
    // While no table is being entered there is no replay to use, so nothing is registered and the
    // current table stays as it was.
    if (auto* web = TableWeb::Now()) AddShared(table, web->GetReplay(), std::move(name));
}

void TableMessages::NoMoney(ITable& table, const S2CMsgData& data) {
    Shared::NoMoney(table, data);
}

void TableMessages::Add(eMsgId id, NetMgr::Handler handle) {
    const NetMgr::Handler handler = [handle = std::move(handle)](const S2CMsgData& data) {
        // TableWeb hears first, so that the handler finds the visit up to date. The answer to a
        // quit, for instance, ends the state of leaving, and a game that now leaves doesn't give
        // its seat back a second time. The web is looked up for each message, as it can change
        // while the handler stays.
        if (auto* web = TableWeb::Now()) web->Hear(data);
        handle(data);
    };
    NetMgr::Instance()->RegistHandle(id, handler);
    // The handler is kept along with its id, since End needs both to take off this one and not
    // another's for the same message.
    mHandlers.emplace_back(id, handler);
}

void TableMessages::Log(eMsgId id, const google::protobuf::Message& message) {
    // While a round is rebuilt its old messages run through the handlers again, and they aren't
    // written down twice.
    if (!TableWeb::IsRebuild()) LogWarning("{}{}", MsgName(id), GlobalGameUtil::GetJsonStr(message, false));
}

void TableMessages::End() {
    // A newer table may have taken the place already, and then it must keep it.
    if (sNow == this) sNow = nullptr;
    // At shutdown NetMgr is gone and must not be asked for again, so the list is just emptied.
    if (NetMgr::isRelaseIns()) return mHandlers.clear();
    // The list is emptied before the loop, so a second End, such as the destructor's, finds
    // nothing to do.
    for (auto& [id, handler] : std::exchange(mHandlers, {})) NetMgr::Instance()->UnRegistHandle(id, handler);
}

bool TableMessages::Say(eMsgId id, const google::protobuf::Message& words) {
    if (!sNow) return false;
    sNow->mTable->SendNetMsg(id, words);
    return true;
}

void TableMessages::OpenBox(std::string_view title, std::string_view content, std::string_view button, Action sure) {
    auto text = Localization::GetStr;
    UIManager::Instance()->OpenMessageBox(text(title), text(content), std::move(sure), text(button));
}

void TableMessages::SendPlayerEnter(const gin::game::GamePlayer& player) {
    const auto& phrases = GameLobby::Instance()->mEnterContentIdx;
    gin::game::RoomChat chat;
    chat.set_id(player.info().roleid());
    // Both ends of the range count: of 5 phrases the index is 0 to 4. There must be at least one
    // phrase. The greeting is shown on this device and isn't sent.
    chat.set_enummessage(
        phrases[std::uniform_int_distribution<size_t>(0, phrases.size() - 1)(Engine::Get().GetRandom())]);
    Tell(eMsg::eShowGameChatPop, chat);
}

void TableMessages::CutName(gin::common::PlayerHeadInfo* head) {
    head->set_name(PlayerName(head->name(), kLongestName));
}

gin::game::EnterGame TableMessages::MakeEnter() {
    const auto& player = GameLobby::Instance()->GetPlayer();
    const auto* account = RoleInfo::Instance()->mAccountRsp();
    gin::game::EnterGame enter;
    // Without an account answer the token is empty. The game's id and info are still open here;
    // TableWeb::OnConnectSuc adds them from the seat.
    enter.set_token(account ? account->token() : "");
    enter.set_name(player.headinfo().name());
    enter.set_avator(player.headinfo().avator());
    enter.set_icon(player.headinfo().icon());
    enter.set_gold(player.gold());
    return enter;
}

bool TableMessages::ReadEnter(const S2CMsgData& message, gin::game::EnterGameRsp& answer) {
    if (message.errorCode == ServerError::eLoggedInElsewhere) {  // no fault: another device has taken the seat
        LogWarning("GAME_ENTER error:{}", message.errorCode);
        TableWeb::Leave(false);
        if (UIManager::Instance()->HasWindow()) return false;  // the lobby was told too, and logs out
        OpenBox("NET_6", "SERVER_ERROR_163", "SHARED_1");
        return false;
    }
    if (message.errorCode) {
        LogError("GAME_ENTER error:{}", message.errorCode);
        TableWeb::TurnAway(message.errorCode);
        return false;
    }
    if (!message.Read(answer)) {
        LogError("the table is damaged");
        return false;
    }
    // With no TableWeb the answer counts as it is. Otherwise LetIn can say false after a lost
    // link: it has then built the table anew and handed it this same answer, so the caller must
    // not use it again.
    return !TableWeb::IsHere() || TableWeb::Now()->LetIn(message, answer.reconnect());
}

}  // namespace cr
