#pragma once
#include <utility>
#include <vector>

#include "core/msg_mgr.h"
#include "engine/log.h"
#include "net/net_mgr.h"

struct lua_State;

namespace cr {

class GameLobby;

/// Which of the server's messages goes where. A handler is a plain function on the lobby and the contract, which it
/// may keep by moving it out; a damaged message never reaches it.
struct LobbyHandlers {
    GameLobby& lobby;
    std::vector<std::pair<eMsgId, NetMgr::Handler>> list;

    template <class M>
    void On(eMsgId id, void (*handle)(GameLobby&, M&)) {
        list.emplace_back(id, [&l = lobby, id, handle](const S2CMsgData& data) {
            M message;
            if (!data.Read(message)) return LogError("the lobby's message {} is damaged", static_cast<int>(id));
            handle(l, message);
        });
    }
    /// The message says all by its coming, or the handler wants its frame.
    void On(eMsgId id, void (*handle)(GameLobby&, const S2CMsgData&)) {
        list.emplace_back(id, [&l = lobby, handle](const S2CMsgData& data) { handle(l, data); });
    }
};

// By theme, a file each.
void AddAccountHandlers(LobbyHandlers& h);
void AddChoiceHandlers(LobbyHandlers& h);
void AddContestHandlers(LobbyHandlers& h);
void AddNoticeHandlers(LobbyHandlers& h);
void AddOfferHandlers(LobbyHandlers& h);
void AddPeopleHandlers(LobbyHandlers& h);
void AddRewardHandlers(LobbyHandlers& h);

void RegistLobbyScripts();  ///< what scripts can reach of this room, and of the network
void InstallPeopleScripts(lua_State* l);

/// Without a "later", there is no other way.
void AskForNewVersion(const std::string& url, const Action& later);

}  // namespace cr
