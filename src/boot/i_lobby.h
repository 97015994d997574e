#pragma once
#include "contracts/msg_id.h"
#include "engine/delegate.h"

namespace google::protobuf {
class Message;
}
namespace gin::account {
class LoginRsp;
}

namespace cr {

/// The lobby as the log-in knows it. The lobby's room says where it is.
class ILobby {
public:
    static ILobby& Get();  ///< one that never answers, as long as there is no other

    virtual ~ILobby() = default;
    /// The log-in server's answer: who the player is, and the token that the lobby wants to see.
    virtual void SetLoginAccount(const gin::account::LoginRsp& answer) = 0;
    /// Connects to NetMgr's lobby address. The outcome comes through the call back.
    virtual void LobbyEnter() = 0;
    /// An attempt that timed out is followed by another.
    virtual bool IsConnecting() const { return false; }
    /// Dropped while there is no connection.
    virtual void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) = 0;

    /// 0: logged in; 1: an attempt timed out; 2: the lobby refused; 3: closed.
    Delegate<void(int state)> mWebStateCallBack;
};

}  // namespace cr
