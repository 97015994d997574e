#pragma once
#include <string>

#include "contracts/msg_id.h"
#include "engine/delegate.h"
#include "engine/node.h"
#include "engine/ref.h"
#include "net/frame.h"

namespace google::protobuf {
class Message;
}

namespace cr {

class HeartBase;
class Node;

/// What a game's systems post with eGameNetMsgSend to have it sent; valid during the post.
struct NetMsg {
    NetMsg(eMsgId id, const google::protobuf::Message& obj) : id(id), obj(obj) {}
    const eMsgId id;
    const google::protobuf::Message& obj;
};

/// The owner of a connection. It may end before its connection does, also inside one of these calls.
struct IWebConfig {
    virtual ~IWebConfig() = default;
    /// The link is lost, or an attempt timed out. The owner reconnects, or not, and says which.
    virtual bool OnReConnect() = 0;
    virtual eMsgId GetS2CHeart() = 0;   ///< under which this link's heartbeats are answered
    virtual std::string GetHost() = 0;  ///< WebUrl(…)
    virtual void OnConnectSuc() = 0;    ///< the socket is open: send the log-in
    virtual std::string GetWebUniqueName() = 0;
    virtual void TryTimeOutCallBack() = 0;  ///< connecting was given up

    struct Life final : Tracked {};
    Life mLife;
};

/// For owners that want to hear of it: 0 the link is fully up, 1 an attempt timed out, 3 closed.
struct IWebStateCallBack {
    virtual void CallState(int state) = 0;

protected:
    ~IWebStateCallBack() = default;
};

/// What an owner offers to its game.
struct IWebUserInterface {
    virtual void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) = 0;

protected:
    ~IWebUserInterface() = default;
};

/// A transport: a WebSocket, or a server inside the client. Owners need not know which.
class IWebFuction : public Tracked {
public:
    virtual void Connect() = 0;
    virtual void AsyClose() = 0;  ///< lets what was sent go out, and reports state 3
    virtual void ReConnect() = 0;
    virtual void Close() = 0;
    /// Once the log-in was accepted: AddHeart<LobbyHeart>().
    template <class T>
    void AddHeart() {
        AddHeartOf([](Node* n) -> HeartBase* { return n->template Add<T>(); });
    }
    virtual void SendMsg(eMsgId id, const google::protobuf::Message& contract) = 0;

    /// Observers: every message for the handlers, every request but heartbeats.
    Delegate<void(const S2CMsgData&)> mGetMsgHook;
    Delegate<void(eMsgId)> mSendMsgHook;

protected:
    using MakeHeart = HeartBase* (*)(Node*);
    virtual void AddHeartOf(MakeHeart make) = 0;
};

}  // namespace cr
