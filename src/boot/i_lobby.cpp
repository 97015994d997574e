#include "boot/i_lobby.h"

namespace cr {

ILobby& ILobby::Get() {
    struct None : ILobby {
        void SetLoginAccount(const gin::account::LoginRsp&) override {}
        void LobbyEnter() override {}
        void SendNetMsg(eMsgId, const google::protobuf::Message&) override {}
    };
    static None none;
    return sFind ? *sFind() : none;
}

}  // namespace cr
