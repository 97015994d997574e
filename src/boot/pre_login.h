#pragma once
#include <string>
#include <vector>

#include "boot/plugins.h"
#include "core/msg_mgr.h"
#include "engine/platform.h"

namespace gin::account {
class Login;
}

namespace cr {

enum eLoginType { eGuist, eGoogle, eFaceBook, eApple };

/// How a log-in, or a part of it, ended.
enum eProcessState {
    eSuccess = 0,
    eWebConnectWrong,
    eWebServerWrong,
    eWebClose,
    eFBInitWrong,
    eFBLoginWrong,
    eFBGetMeWrong,
    eAPLoginWrong,
    eGGNotAndroid,
    eGGInnerFail,
    eGGException,
    eLoginError,
    eLoginStateError = 100,      ///< refused
    eServerCrashMaintain = 200,  ///< maintenance
    eEnterLoginWrong,            ///< the log-in server did not answer
    eEnterLobbyWrong,
};
using StateCall = Delegate<void(eProcessState)>;

const char* NameOf(eLoginType type);
std::string NameOf(eProcessState state);

/// Who the player is, as the phone or a social network says.
class PreLoginBase {
public:
    explicit PreLoginBase(eLoginType type) : mLoginType(type) {}
    virtual ~PreLoginBase() = default;
    PreLoginBase(const PreLoginBase&) = delete;

    /// Answers once. A new call takes the place of one that never answered.
    void Login(StateCall then) {
        Abandon();
        mThen = std::move(then);
        Start();
    }
    void Abandon() {
        ++mAttempt;
        mThen = {};
    }
    virtual void LogOut() {}
    gin::account::Login GetLoginData() const;

    const eLoginType mLoginType;
    std::string mName, mAvator, mAccount;

protected:
    virtual void Start() = 0;
    void DoCallBack(eProcessState state) { std::exchange(mThen, {})(state); }
    bool IsWaiting() const { return static_cast<bool>(mThen); }
    /// A callback for the next step, which a late answer to an earlier attempt does not reach.
    template <class T, class A>
    auto Next(void (T::*step)(A)) {
        return [this, step, attempt = mAttempt](A answer) {
            if (attempt == mAttempt) (static_cast<T*>(this)->*step)(std::move(answer));
        };
    }

    /// An identity kept from an earlier sign-in.
    bool ReadCache(const std::string& path);
    void SaveCache(const std::string& path, int days) const;

    std::string mToken;  ///< shown to the log-in server, and to nobody else

private:
    StateCall mThen;
    uint32_t mAttempt = 0;
};

class GuistPreLogin : public PreLoginBase {
public:
    GuistPreLogin() : PreLoginBase(eGuist) {}

private:
    void Start() override;
};

/// Through a plug-in of the phone, which answers over the bus.
class GooglePreLogin : public PreLoginBase, public IMsg {
public:
    static constexpr const char* SPLIT = "X-X-X";
    GooglePreLogin() : PreLoginBase(eGoogle) {}
    void LogOut() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Start() override;
    PluginPtr mJob;
};

/// A sign-in is remembered for a week, as long as the network has not logged the player out.
class FaceBookPreLogin : public PreLoginBase {
public:
    FaceBookPreLogin() : PreLoginBase(eFaceBook) {}
    void LogOut() override;

private:
    void Start() override;
    void OnReady(bool ok);
    void OnLogin(SocialAccount a);
    void OnProfile(SocialAccount a);
};

/// There is no sign-in here; an identity that was saved before still counts.
class ApplePreLogin : public PreLoginBase {
public:
    ApplePreLogin() : PreLoginBase(eApple) {}

private:
    void Start() override;
};

}  // namespace cr
