#pragma once
#include <memory>

#include "boot/pre_login.h"
#include "net/net_mgr.h"

namespace cr {

/// Trades the player's identity for the lobby's address and token. An answer counts for a week, until the lobby refuses
/// it.
class LoginServer : public IMsg, public Tracked {
public:
    LoginServer();
    void Login(const gin::account::Login& data, StateCall then);
    /// The answer that is still to come changes nothing any more.
    void Forget() { mKey.clear(); }
    bool IsBusy() const { return static_cast<bool>(mThen); }
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    bool UseCache();
    void SaveCache() const;
    void LoginServerCallBack(const S2CMsgData& answer);
    eProcessState Judge(const S2CMsgData& answer);
    void Finish(eProcessState state);

    StateCall mThen;
    std::string mKey;  ///< for whom the running exchange is; empty: nobody any more
};

/// The road of one kind of account: who the player is, the log-in server, the lobby.
class GameLogin {
public:
    GameLogin(std::unique_ptr<PreLoginBase> prelogin, LoginServer& login)
        : mPreLogin(std::move(prelogin)), mLoginServer(login) {}

    void Login(StateCall then);
    void LoginOut() { mPreLogin->LogOut(); }
    /// What is still to come of the running attempt concerns nobody any more.
    void Abandon();
    enum eStage { eIdle, eIdentity, eServer, eLobby };
    eStage GetStage() const { return mStage; }

    const std::string& Name() const { return mPreLogin->mName; }
    const std::string& Avator() const { return mPreLogin->mAvator; }
    const std::string& Account() const { return mPreLogin->mAccount; }
    eLoginType LoginType() const { return mPreLogin->mLoginType; }

private:
    /// A callback for the next stage of this attempt.
    StateCall Next(eStage stage, void (GameLogin::*step)());
    void ToServer();
    void ToLobby();
    void Finish(eProcessState state);

    const std::unique_ptr<PreLoginBase> mPreLogin;
    LoginServer& mLoginServer;
    StateCall mThen;
    eStage mStage = eIdle;
    uint32_t mAttempt = 0;
};

}  // namespace cr
