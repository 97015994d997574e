#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/delegate.h"

namespace cr {

/// What a phone offers beyond drawing and sound. Answers come later, on the game thread. The desktop's stand in
/// until a phone build brings its own; tests bring theirs.
struct IDevice {
    virtual ~IDevice() = default;
    virtual std::string GetId() = 0;
    virtual std::string GetModel() = 0;
    virtual std::string GetSystem() = 0;
    virtual std::string GetCountry() = 0;
    virtual std::string GetLanguage() = 0;  ///< "en", "hi", …
    virtual int GetProcessorCount() = 0;
    virtual std::string GetClipboard() = 0;
    virtual void SetClipboard(const std::string& text) = 0;
    virtual void OpenAddress(const std::string& url) = 0;  ///< http, https, mailto
    virtual void Vibrate(int milliseconds) = 0;
    virtual void GetPushToken(Delegate<void(std::string)> then) = 0;
    virtual void LogEvent(const std::string& name) {}  ///< for the makers' statistics
};

/// A network that pays for watching. It says what happens by events, also some that nobody asked for.
struct IRewardedVideo {
    enum eEvent { eLoaded, eFailed, eOpening, eStarted, eRewarded, eCompleted, eClosed, eLeaving };
    struct News {
        eEvent event;
        std::string text;   ///< why it failed, or the kind of reward
        double amount = 0;  ///< of the reward
    };
    virtual ~IRewardedVideo() = default;
    virtual void Init(const std::string& app, Delegate<void(const News&)> tell) = 0;  ///< once
    virtual bool IsReady() = 0;
    virtual void Load(const std::string& unit = "") = 0;
    virtual void Show() = 0;
};

struct SocialAccount {
    bool ok = false, cancelled = false;
    std::string userId, token, name, pictureUrl, email;
    std::string error;  ///< in the network's own words
};
struct ISocial {
    virtual ~ISocial() = default;
    virtual void Init(Delegate<void(bool ok)> then) = 0;  ///< before each use
    virtual bool IsLoggedIn() = 0;
    virtual void LogIn(Delegate<void(SocialAccount)> then) = 0;
    virtual void GetProfile(Delegate<void(SocialAccount)> then) = 0;  ///< of who is logged in: the name
    virtual void LogOut() = 0;
    virtual void GetFriends(Delegate<void(bool ok, std::vector<SocialAccount>)> then) = 0;
    virtual void Share(const std::string& url, const std::string& text, Delegate<void(bool)> then) = 0;
};

struct Platform {
    IDevice* device = nullptr;
    IRewardedVideo* video = nullptr;
    ISocial* facebook = nullptr;
    ISocial* google = nullptr;
    ISocial* apple = nullptr;
    static Platform& Get();              ///< the desktop's, unless replaced
    static void Set(const Platform& p);  ///< members that are none stay the desktop's
};

/// Runs on the game thread at the next frame's start; callable from any thread. Handles count without locks: from
/// another thread, give a function that holds no Ref.
void RunOnGameThread(Action a);
void RunPosted();   ///< called by the engine each frame
void DropPosted();  ///< and at its end

}  // namespace cr
