#pragma once
#include <array>
#include <memory>

#include "boot/game_login.h"
#include "core/singleton.h"
#include "engine/tween.h"

namespace cr {

/// What the player sees of an attempt: nothing, the loading bar and a toast, or the busy overlay.
enum eLoginEffect { eNone, eProcessMove, eHideMs };

/// The way in and out. It outlives log-out, with what the log-in server said last.
class LoginMgr : public Singleton<LoginMgr>, public IMsg {
public:
    static constexpr const char* LOGINAUTOSAVE = "LASTLOGIN";

    void AutoLogin();  ///< as last time; a guest chooses anew
    /// One at a time: while an attempt runs, others are refused.
    void Login(eLoginType t, eLoginEffect effect = eNone);
    void Logout();
    void SaveCurrentLogin(bool save);
    void GetFriendsList();  ///< the bus brings their ids

    /// The log-in server wants no further attempt for some seconds, and says why by the key of a text.
    void CloseGate(eProcessState state, const std::string& messageKey, int seconds);
    const std::string& mLoginMs() const { return mLoginMs_; }

    GameLogin* mCurrentLogin = nullptr;  ///< the kind tried last; none before

    void Init() override;
    void ReleaseIns() override {}
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    friend Singleton;
    LoginMgr() = default;
    bool CheckCanLogin();
    bool IsRunning() const;
    void ShowTips(const std::string& tip);
    void BeginEffect();
    void EndEffect(bool success);
    void OnResult(eProcessState state);

    LoginServer mLoginServer;
    std::array<std::unique_ptr<GameLogin>, 4> mLogins_;  ///< by kind
    eLoginEffect mEffect = eNone;
    Tween mTween_;          ///< of the loading bar
    double mBeginTime = 0;  ///< of the last attempt

    double mNextLoginTime = 0;  ///< real time; 0: open
    std::string mLoginMs_;
    eProcessState mLoginState = eSuccess;
};

}  // namespace cr
