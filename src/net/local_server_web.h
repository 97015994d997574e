#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "core/lua_env.h"
#include "core/singleton.h"
#include "engine/tween.h"
#include "net/web_function.h"

namespace gin::common {
class PlayerInfo;
}

namespace cr {

/// The player of this client, as far as servers inside it need to know. The profile fills it in.
struct LocalPlayer {
    static std::string GetSelfId();
    static bool IsSelfId(std::string_view id) { return id == "guid" || (!id.empty() && id == GetSelfId()); }
};

/// A game's server inside the client. It answers through FakeServerUtil, also from within this call.
struct ILocalServer {
    virtual ~ILocalServer() = default;
    virtual void Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message& contract) = 0;
};

/// How in-process servers answer: the handlers run inside these calls, also while messages are paused.
struct FakeServerUtil {
    static S2CMsgData BuildServerData(const google::protobuf::Message* contract, eMsgId id);
    static void SendServerData(const S2CMsgData& data);
    static void BuildAndSendServerData(const google::protobuf::Message& contract, eMsgId id);
};

/// A transport without a network: no states, no heartbeat. By itself it serves the replay of a recorded session.
class LocalServerWeb : public IWebFuction {
public:
    explicit LocalServerWeb(IWebConfig* owner);
    void Connect() override;
    void AsyClose() override {}
    void ReConnect() override {}
    void Close() override {}
    void SendMsg(eMsgId id, const google::protobuf::Message& contract) override;

private:
    void AddHeartOf(MakeHeart) override {}
    void OnConnect();
    IWebConfig* mConfig_;
    Ref<IWebConfig::Life> mOwnerLife;
};

/// To a server written into the client. The games name theirs.
class WarpLocalServerWeb : public LocalServerWeb {
public:
    WarpLocalServerWeb(IWebConfig* owner, std::shared_ptr<ILocalServer> server)
        : LocalServerWeb(owner), mServer_(std::move(server)) {}
    void SendMsg(eMsgId id, const google::protobuf::Message& contract) override;

private:
    std::shared_ptr<ILocalServer> mServer_;
};

/// To the scripted server of a tutorial table. The script is given an object with
///     GetDelayCall(id, seconds, function(id))   its one timer: a new call replaces the pending one
///     SendServerData(message id, body)          its answers
///     GetFace(), GetName()                      the player's
/// and makes its answers with contracts/for_scripts.h.
class LuaLocalServer : public LocalServerWeb {
public:
    using LocalServerWeb::LocalServerWeb;
    ~LuaLocalServer() override;
    LuaLocalServer* Init(std::string_view name);
    void SendMsg(eMsgId id, const google::protobuf::Message& contract) override;
    void AsyClose() override;
    void GetDelayCall(int id, float seconds, Action action);

private:
    template <class... A>
    void Call(const char* name, const A&... a);
    void Stop();
    void Tick();
    LuaRef _mLuaServer;
    Ref<Node> mHost;  ///< what the script holds, and what carries the timers
    Tween mFrameTween_, mTween;
};

/// Keeps the message definitions where the scripts' tools look for them.
class LuaProtocWriter : public Singleton<LuaProtocWriter> {
public:
    void Init() override;
    void ProtocInit();
    void SetFile(const std::string& name, const std::string& text);

private:
    friend Singleton;
    LuaProtocWriter() = default;
    std::string mSaveDir;
};

}  // namespace cr
