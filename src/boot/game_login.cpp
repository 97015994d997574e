/*
 * Takes a player through three stages: identity, log-in server, lobby. GameLogin chains them with
 * callbacks from Next, each carrying the number of its attempt, so that results of an abandoned
 * attempt are dropped. LoginServer, which GameLogin holds only by reference, answers from a cache
 * file or by an HTTP request. Either way Accept gives NetMgr the lobby's address before ToLobby
 * connects. A failed stage skips the rest and goes straight to Finish.
 */
#include "boot/game_login.h"

#include "boot/file_cache.h"
#include "boot/i_lobby.h"
#include "boot/login_mgr.h"
#include "boot/old_login.h"
#include "boot/pool_init.h"
#include "contracts/account.pb.h"
#include "core/game_enter.h"
#include "core/global_game_util.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace cr {
namespace {

constexpr const char* PATH = "logincache.txt";

// Judge fills this by position, so the order of the members matters; Fields pairs each of them
// with its name for the file.
struct LoginCache {
    std::string key;  ///< of the attempt that it came from
    std::string token, account, id;
    int states = 0;
    std::string message;
    int areaId = 0;
    std::string ip;
    int port = 0;
    double time = 0;  ///< until then it counts
    std::vector<CacheField> Fields() {
        return {{"key", &key},         {"token", &token},   {"account", &account}, {"id", &id},     {"states", &states},
                {"message", &message}, {"areaId", &areaId}, {"ip", &ip},           {"port", &port}, {"time", &time}};
    }
};

// A change of account kind, version, connection type, account or host gives another key, and the
// cached answer no longer fits. Without a GameEnter the connection counts as eInternet.
std::string getCacheKey(const gin::account::Login& data) {
    const auto* game = GameEnter::Instance();
    return fmt::format("{}_{}_{}_{}_{}", NameOf(static_cast<eLoginType>(data.logintype())), data.version(),
                       static_cast<int>(game ? game->mNetConnectType : GameEnter::eInternet), data.account(),
                       NetMgr::Instance()->GetHost());
}

void Accept(const gin::account::LoginRsp& answer) {
    NetMgr::Instance()->mLobbyArea = {answer.area().ip(), answer.area().port()};
    LogWarning("返回地址LobbyServer{}", answer.area().ip());
    ILobby::Get().SetLoginAccount(answer);
}

}  // namespace

LoginServer::LoginServer() {
    MsgMgr::Instance()->Regist(eMsg::eEnterLobbyFail, this);
}

// The key is set first because UseCache compares it with the stored one. On a hit the callback
// runs before this returns, and mThen stays empty, so IsBusy is not affected. On a miss either the
// answer or the time-out ends the exchange, and Finish removes both registrations.
void LoginServer::Login(const gin::account::Login& data, StateCall then) {
    mKey = getCacheKey(data);
    OldLogin::sIsUsed = UseCache();
    if (OldLogin::sIsUsed) return then(eSuccess);
    mThen = std::move(then);
    auto* net = NetMgr::Instance();
    net->RegistHandle(eMsgId::CMD_C2S_ACCOUNT_LOGIN, {this, &LoginServer::LoginServerCallBack});
    MsgMgr::Instance()->Regist(eMsg::eHttpSendTimeOut, this);
    net->SendHttpRequest(eMsgId::CMD_C2S_ACCOUNT_LOGIN, data, true);
}

bool LoginServer::UseCache() {
    const auto cache = CacheFileUtil::ReadFile<LoginCache>(PATH);
    // Needs the same key and an end that still lies ahead; an entry that ends at this very
    // millisecond is already too old.
    if (cache.key != mKey || CacheFileUtil::GetDate(cache.time) <= Engine::Get().GetUtcMillis()) return false;
    LogInfo(".........use login cache");
    gin::account::LoginRsp answer;
    answer.set_account(cache.account);
    answer.set_id(cache.id);
    answer.set_messages(cache.message);
    answer.set_states(cache.states);
    answer.set_token(cache.token);
    answer.mutable_area()->set_id(cache.areaId);
    answer.mutable_area()->set_ip(cache.ip);
    answer.mutable_area()->set_port(cache.port);
    Accept(answer);
    return true;
}

// After Forget the key is empty, so the answer is not even read and changes neither the cache nor
// the lobby. Finish still has to run, or IsBusy would stay true and block the next log-in.
void LoginServer::LoginServerCallBack(const S2CMsgData& answer) {
    Finish(mKey.empty() ? eWebClose : Judge(answer));
}

// State 0 is success and is cached; 4 is maintenance; anything else is a refusal. Both failures
// close LoginMgr's gate: state 4 with a retry time of 60 blocks new log-ins for 60 seconds and
// returns eServerCrashMaintain.
eProcessState LoginServer::Judge(const S2CMsgData& data) {
    if (data.errorCode) {
        LogError("返回错误码：{}", data.errorCode);
        return eLoginError;
    }
    gin::account::LoginRsp answer;
    if (!data.Read(answer)) {
        LogError("the log-in server's answer is damaged");
        return eLoginError;
    }
    LogInfo("login error:{}", answer.states());
    if (answer.states() == 0) {
        Accept(answer);
        CacheFileUtil::SaveFile(
            LoginCache{mKey, answer.token(), answer.account(), answer.id(), answer.states(), answer.messages(),
                       answer.area().id(), answer.area().ip(), answer.area().port(), CacheFileUtil::GetSaveTime(7)},
            PATH);
        return eSuccess;
    }
    const bool maintenance = answer.states() == 4;
    const eProcessState state = maintenance ? eServerCrashMaintain : eLoginStateError;
    LoginMgr::Instance()->CloseGate(state, answer.messages(), answer.retrytime());
    // Not for maintenance, since LoginMgr::OnResult opens a view of its own for that.
    if (!maintenance) GlobalGameUtil::ServerMaintainHandle(answer.messages());
    return state;
}

// A failed entry to the lobby deletes the cached answer, so the next log-in asks the server again.
// Time-outs of other requests are ignored.
bool LoginServer::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eEnterLobbyFail)
        CacheFileUtil::DeleteFile(PATH);
    else if (Read<eMsg::eHttpSendTimeOut>(extra) == eMsgId::CMD_C2S_ACCOUNT_LOGIN)
        Finish(eEnterLoginWrong);
    return false;
}

void LoginServer::Finish(eProcessState state) {
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_C2S_ACCOUNT_LOGIN, {this, &LoginServer::LoginServerCallBack});
    MsgMgr::Instance()->UnRegist(eMsg::eHttpSendTimeOut, this);
    // mThen is emptied before it is called, so the receiver finds IsBusy false and may start
    // another log-in.
    std::exchange(mThen, {})(state);
}

// --- The whole road

void GameLogin::Abandon() {
    OldLogin::sAskAnew = {};
    // Makes callbacks already handed out stale. A lobby callback stays registered, but it sees the
    // old number and reports nothing.
    ++mAttempt;
    if (mStage == eIdentity) mPreLogin->Abandon();
    if (mStage == eServer) mLoginServer.Forget();
    mStage = eIdle;
}

// The stage is set while the arguments of the step's call are evaluated, hence before the step
// begins. A callback made in attempt 3 does nothing once Abandon has raised mAttempt to 4.
StateCall GameLogin::Next(eStage stage, void (GameLogin::*step)()) {
    mStage = stage;
    return [this, step, attempt = mAttempt](eProcessState state) {
        if (attempt != mAttempt) return;
        if (state == eSuccess)
            (this->*step)();
        else
            Finish(state);
    };
}

void GameLogin::Login(StateCall then) {
    ++mAttempt;
    mThen = std::move(then);
    mPreLogin->Login(Next(eIdentity, &GameLogin::ToServer));
}

void GameLogin::ToServer() {
    mLoginServer.Login(mPreLogin->GetLoginData(), Next(eServer, &GameLogin::ToLobby));
}

void GameLogin::ToLobby() {
    mStage = eLobby;
    PoolInit::Instance();  // what tables will need
    ILobby& lobby = ILobby::Get();
    lobby.mWebStateCallBack = [this, attempt = mAttempt](int state) {
        // A time-out is no outcome while the lobby still tries again; 1 followed by 0 therefore
        // ends in success.
        if (state == 1 && ILobby::Get().IsConnecting()) return;
        ILobby::Get().mWebStateCallBack = {};  // first: whoever hears the outcome may start anew
        OldLogin::sAskAnew = {};
        if (attempt != mAttempt) return;
        Finish(state == 0 ? eSuccess : eEnterLobbyWrong);
        // Told after Finish, when this log-in is idle again. LoginServer hears it and drops the
        // cache.
        if (state != 0) Tell(eMsg::eEnterLobbyFail);
    };
    if (OldLogin::sIsUsed)
        OldLogin::sAskAnew = [this, attempt = mAttempt] {
            if (attempt != mAttempt) return;
            // The file goes first; otherwise UseCache would find the same answer again and
            // ToServer would send no request.
            CacheFileUtil::DeleteFile(PATH);
            ToServer();
        };
    lobby.LobbyEnter();
}

void GameLogin::Finish(eProcessState state) {
    mStage = eIdle;
    std::exchange(mThen, {})(state);
}

}  // namespace cr
