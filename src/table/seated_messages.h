#pragma once
// For the one file in which a game hears its server: it brings the contracts along.
#include <array>
#include <vector>

#include "cards/card_value.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/msg_mgr.h"
#include "lobby/role_info.h"
#include "table/table_messages.h"
#include "table/table_web.h"

namespace cr {

/// What games say and hear alike whose record keeps its Seats from round to round. Net: the system that hears the
/// server, with mData and mMessages. FirstStage: where the table begins. MostCards: of the game's packs.
template <class Net, auto FirstStage, int MostCards>
struct SeatedMessages {
    using T = Net;
    template <class M>
    using Got = std::shared_ptr<M>;

    /// name: as the replay knows the game. The game adds its own words afterwards.
    static void Listen(T& t, std::string name) {
        t.mMessages.AddShared(t, std::move(name));
        t.mMessages.mIsLogged = true;
        t.mMessages.On(t, eMsgId::CMD_S2C_GAME_ENTER, &Enter);
        t.mMessages.On(t, eMsgId::CMD_S2C_GAME_RIVAL_ENTER, &RivalEnter);
    }

    static bool IsSelf(const std::string& role) { return RoleInfo::Instance()->isSelfId(role); }

    template <class List>
    static std::vector<CardValue> Cards(const List& list) {
        if (list.size() > MostCards) LogError("a message has {} cards", list.size());
        return {list.begin(), list.begin() + std::min<int>(list.size(), MostCards)};
    }

    static std::string GetName(const T& t, std::string_view role) {
        const auto* player = t.mData.Find(role);
        return player ? player->Info().headinfo().name() : std::string();
    }

    template <class List>
    static void Sit(T& t, const List& players) {
        t.mData.Sit(players);
        Tell(eMsg::eFreshPlayer);
    }

    static void Enter(T& t, const S2CMsgData& message) {
        gin::game::EnterGameRsp answer;
        if (!TableMessages::ReadEnter(message, answer)) return;
        t.mData.RstData();
        t.mData.Sit(answer.players());
        Tell(eMsg::ePlayStage, FirstStage);
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eGameEnter);
        if (t.mData.IsWatcher()) Tell(eMsg::eObserver);
    }

    static void RivalEnter(T& t, const Got<gin::game::RivalEnter>& m) {
        const bool isNew = !t.mData.Find(m->player().info().roleid());
        Sit(t, std::array{m->player()});
        if (isNew && !t.mData.IsRebuild()) TableMessages::SendPlayerEnter(m->player());
    }

    /// What other systems want the server to hear.
    static void PassOn(eMsg id, const Extra& extra) {
        if (const auto* chat = extra.As<gin::game::RoomChat>(); chat && id == eMsg::eGameChat)
            TableWeb::Send(eMsgId::CMD_C2S_GAME_CHAT, *chat);
        if (const auto* ask = extra.As<NetMsg>(); ask && id == eMsg::eGameNetMsgSend) TableWeb::Send(ask->id, ask->obj);
    }
};

}  // namespace cr
