/*
 * Stands in for a server connection: a transport takes what the client sends, and answers go
 * straight to NetMgr's handlers. LocalServerWeb tells the replay only the message id,
 * WarpLocalServerWeb passes the whole message to a server object, and LuaLocalServer calls a
 * script's methods. The script answers through a LuaServerHost on a node made by Init, which must
 * run before messages are sent; Stop ends the timers and destroys that node.
 */
#include "net/local_server_web.h"

#include "contracts/common.pb.h"
#include "contracts/for_scripts.h"
#include "core/lua_bind.h"
#include "core/room_hooks.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "net/local_server.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

const gin::common::PlayerInfo* Me() {
    return RoomHooks::Get().lobby.getPlayer();
}

/// What a script sees of its transport.
class LuaServerHost : public Component {
public:
    Ref<LuaLocalServer> mServer;

    static void Register() {
        LuaClass::Of<LuaServerHost>("LuaLocalServer")
            .Add<&LuaServerHost::GetDelayCall>("GetDelayCall")
            .Add<&LuaServerHost::SendServerData>("SendServerData")
            .Add<&LuaServerHost::GetFace>("GetFace")
            .Add<&LuaServerHost::GetName>("GetName");
    }

private:
    int GetFace() const { return Me() ? Me()->headinfo().icon() : 0; }
    std::string GetName() const { return Me() ? Me()->headinfo().name() : ""; }
    void GetDelayCall(int id, float seconds, Delegate<LuaDone(int)> action) {
        // Once the transport is gone, a script's request does nothing. The id is handed back to
        // the action when its time comes.
        if (mServer)
            mServer->GetDelayCall(id, seconds, [id, action] {
                if (!action(id).ok) RoomHooks::Get().lessons.scriptFailed();
            });
    }
    void SendServerData(int id, std::string body) {
        FakeServerUtil::SendServerData(S2CMsgData::Make(static_cast<eMsgId>(id), std::move(body)));
    }
};

}  // namespace

std::string LocalPlayer::GetSelfId() {
    const gin::common::PlayerInfo* info = Me();
    return info ? info->roleid() : "";
}

// --- Answers

S2CMsgData FakeServerUtil::BuildServerData(const google::protobuf::Message* contract, eMsgId id) {
    // Without a contract the message carries its id alone; one that cannot be encoded goes out
    // with an empty body.
    if (!contract) return {id};
    return S2CMsgData::Make(id, Encode(*contract).value_or(""));
}

void FakeServerUtil::SendServerData(const S2CMsgData& data) {
    NetMgr::Instance()->HandleMsg(data);
}

void FakeServerUtil::BuildAndSendServerData(const google::protobuf::Message& contract, eMsgId id) {
    LogInfo("LocalServer Send: {}================", MsgName(id));
    SendServerData(BuildServerData(&contract, id));
}

// --- Transports

LocalServerWeb::LocalServerWeb(IWebConfig* owner) : mConfig_(owner), mOwnerLife(owner ? &owner->mLife : nullptr) {}

void LocalServerWeb::Connect() {
    After(0.03f, {this, &LocalServerWeb::OnConnect});
}

void LocalServerWeb::OnConnect() {
    // The owner may be destroyed in the 0.03 seconds since Connect; mOwnerLife tells, and mConfig_
    // is then left untouched.
    if (mOwnerLife) mConfig_->OnConnectSuc();
}

void LocalServerWeb::SendMsg(eMsgId id, const google::protobuf::Message&) {
    // A replay matches on the id, so the body is dropped.
    LocalServer::Instance()->ClientSend(id);
}

void WarpLocalServerWeb::SendMsg(eMsgId id, const google::protobuf::Message& contract) {
    const auto server = mServer_;  // it may end this transport
    if (server) server->Client2Server(LocalPlayer::GetSelfId(), id, contract);
}

LuaLocalServer::~LuaLocalServer() {
    Stop();
}

/// Told from a frame of its own: the game may still be making its table.
template <class... A>
void LuaLocalServer::Call(const char* name, const A&... a) {
    if (!CallLuaMethod<LuaDone>(LuaRef(_mLuaServer), name, a...).ok)
        After(0, [] { RoomHooks::Get().lessons.scriptFailed(); });
}

LuaLocalServer* LuaLocalServer::Init(std::string_view name) {
    LuaServerHost::Register();
    AddContracts(XLuaMgr::env().Get());
    Stop();
    Node* host = Node::Create("LuaLocalServer");
    host->KeepAcrossScenes();
    mHost = host;
    auto* seen = host->Add<LuaServerHost>();
    // Set before the script's Init runs, because that may already ask for a delayed call.
    seen->mServer = this;
    _mLuaServer = XLuaMgr::Instance()->local_server_lua.GetLuaServer(name);
    Call("Init", seen);
    mFrameTween_ = After(0.033333335f, {}).SetLoops(-1).SetOwner(host).OnStep({this, &LuaLocalServer::Tick});
    return this;
}

void LuaLocalServer::Tick() {
    CallLuaMethod(LuaRef(_mLuaServer), "FrameLogic");
}

void LuaLocalServer::SendMsg(eMsgId id, const google::protobuf::Message&) {
    LogInfo("send msg:ms{}==================", MsgName(id));
    Call("Client2Server", LocalPlayer::GetSelfId(), static_cast<int>(id));
}

void LuaLocalServer::AsyClose() {
    // Close runs first, while host and timers still stand, so the script can send a last message.
    // That message's handler may end this object, hence the check before Stop.
    const Ref<LuaLocalServer> self(this);
    CallLuaMethod(LuaRef(_mLuaServer), "Close");
    if (self) Stop();
}

void LuaLocalServer::Stop() {
    mTween.Kill();
    mFrameTween_.Kill();
    if (mHost) mHost->Destroy();
}

void LuaLocalServer::GetDelayCall(int id, float seconds, Action action) {
    // One delayed call is pending at a time: a new request drops the earlier one, whatever its id.
    mTween.Kill();
    mTween = After(seconds, std::move(action)).SetOwner(mHost.Get());
}

}  // namespace cr
