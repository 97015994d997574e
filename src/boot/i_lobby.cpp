/*
 * Finds the lobby through RoomHooks; while there is none, callers get one that does nothing and
 * need no null check.
 */
#include "boot/i_lobby.h"

#include "core/room_hooks.h"

namespace cr {

ILobby& ILobby::Get() {
    struct None : ILobby {
        void SetLoginAccount(const gin::account::LoginRsp&) override {}
        void LobbyEnter() override {}
        void SendNetMsg(eMsgId, const google::protobuf::Message&) override {}
    };
    static None none;
    ILobby* lobby = RoomHooks::Get().lobby.find();
    return lobby ? *lobby : none;
}

}  // namespace cr
