/*
 * Holds the queue of actions for the game thread and the desktop's answers to what a phone would
 * offer. Platform::Get gives the set in use, which is the desktop's until Set exchanges members.
 * Answers to callbacks are posted with RunOnGameThread and arrive when RunPosted empties the
 * queue, in the order in which they were posted.
 */
#include "engine/platform.h"

#include <SDL.h>
#include <glib.h>
#include <sys/utsname.h>

#include <fstream>
#include <mutex>
#include <thread>

#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"

namespace cr {
namespace {

// Guards gPosted, and is held only to add or to swap, never while an action runs.
std::mutex gPostedLock;
std::vector<Action> gPosted;

std::string NewId() {
    gchar* id = g_uuid_string_random();
    std::string s = id;
    g_free(id);
    return s;
}

/// Made at random when first asked for, and kept in a file of the player's folder.
std::string KeptId(const std::string& name) {
    static std::map<std::string, std::string> ids;
    const std::string folder = Engine::Exists() ? Engine::Get().GetConfig().dataFolder : "", file = folder + "/" + name;
    // By the whole path, so that an engine with another folder gets ids of its own. Without a
    // folder they last as long as the process.
    std::string& id = ids[file];
    if (!id.empty()) return id;
    if (!folder.empty()) std::getline(std::ifstream(file), id);
    // Catches a missing file as well as one with something else in it; both get a new id.
    if (!g_uuid_string_is_valid(id.c_str())) {
        id = NewId();
        if (!folder.empty()) WriteFileWhole(file, id, true);
    }
    return id;
}

/// As a phone does: never before the caller has returned.
template <class... A, class... V>
void AnswerLater(Delegate<void(A...)> then, V... values) {
    // Copies, as the caller's own values may be gone by then.
    RunOnGameThread([then, values...] { then(values...); });
}

class DesktopDevice : public IDevice {
public:
    std::string GetId() override { return KeptId("device_id"); }
    std::string GetModel() override {
        utsname u;
        return uname(&u) == 0 ? std::string("Desktop ") + u.machine : "Desktop";
    }
    std::string GetSystem() override {
        utsname u;
        return uname(&u) == 0 ? std::string(u.sysname) + " " + u.release : SDL_GetPlatform();
    }
    std::string GetCountry() override { return GetLocale().second; }
    std::string GetLanguage() override { return GetLocale().first; }
    // The library says 0 when it does not know.
    int GetProcessorCount() override { return static_cast<int>(std::max(1u, std::thread::hardware_concurrency())); }
    std::string GetClipboard() override {
        // SDL's clipboard needs its video part; without it the text is kept here alone.
        if (!SDL_WasInit(SDL_INIT_VIDEO)) return mClipboard;
        char* text = SDL_GetClipboardText();
        std::string s = text ? text : "";
        SDL_free(text);
        return s;
    }
    void SetClipboard(const std::string& text) override {
        mClipboard = text;
        if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
    }
    void OpenAddress(const std::string& url) override {
        bool known = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
        // Other kinds of address never get to SDL: the test before the second || ends it.
        if (!known || SDL_OpenURL(url.c_str()) != 0) LogWarning("cannot open the address {}", url);
    }
    void Vibrate(int) override {}
    void GetPushToken(Delegate<void(std::string)> then) override { AnswerLater(then, "desktop-" + KeptId("push_id")); }

private:
    static std::pair<std::string, std::string> GetLocale() {
        SDL_Locale* all = SDL_GetPreferredLocales();
        std::pair<std::string, std::string> l{all && all->language ? all->language : "en",
                                              all && all->country ? all->country : ""};
        SDL_free(all);
        return l;
    }
    std::string mClipboard;
};

/// Has nothing to show, and so pays nothing.
class DesktopVideo : public IRewardedVideo {
public:
    void Init(const std::string&, Delegate<void(const News&)> tell) override { mTell = std::move(tell); }
    bool IsReady() override { return mReady; }
    void Load(const std::string&) override {
        RunOnGameThread([this] {
            mReady = true;
            mTell({eLoaded});
        });
    }
    void Show() override {
        // One Show spends it; a second without a new Load tells nothing.
        if (!std::exchange(mReady, false)) return;
        for (eEvent e : {eOpening, eClosed}) RunOnGameThread([this, e] { mTell({e}); });
    }

private:
    Delegate<void(const News&)> mTell;
    bool mReady = false;
};

class DesktopSocial : public ISocial {
public:
    explicit DesktopSocial(std::string kind) : mKind(std::move(kind)) {}
    void Init(Delegate<void(bool)> then) override { AnswerLater(then, true); }
    bool IsLoggedIn() override { return mLoggedIn; }
    void LogIn(Delegate<void(SocialAccount)> then) override {
        // Set first, as GetProfile copies it into ok.
        mLoggedIn = true;
        GetProfile(then);
    }
    void GetProfile(Delegate<void(SocialAccount)> then) override {
        SocialAccount a;
        a.ok = mLoggedIn;
        // Others see it, and the device's own is all that a guest needs to log in.
        a.userId = mKind + "-" + KeptId(mKind + "_id");
        a.token = "desktop";
        a.name = "Desktop player";
        AnswerLater(then, a);
    }
    void LogOut() override { mLoggedIn = false; }
    void GetFriends(Delegate<void(bool, std::vector<SocialAccount>)> then) override {
        AnswerLater(then, true, std::vector<SocialAccount>());
    }
    void Share(const std::string&, const std::string&, Delegate<void(bool)> then) override { AnswerLater(then, true); }

private:
    std::string mKind;
    bool mLoggedIn = false;
};

// The objects are made once and live on, so each call returns the same pointers.
Platform Desktop() {
    static DesktopDevice device;
    static DesktopVideo video;
    static DesktopSocial facebook("facebook"), google("google"), apple("apple");
    return {&device, &video, &facebook, &google, &apple};
}

Platform& Current() {
    static Platform platform = Desktop();
    return platform;
}

}  // namespace

Platform& Platform::Get() {
    return Current();
}

// Starts from the desktop's set and not from the one in use: members replaced earlier and left out
// now go back, and Set({}) restores all. The objects stay the caller's and must outlive their use
// here.
void Platform::Set(const Platform& p) {
    Platform all = Desktop();
    if (p.device) all.device = p.device;
    if (p.video) all.video = p.video;
    if (p.facebook) all.facebook = p.facebook;
    if (p.google) all.google = p.google;
    if (p.apple) all.apple = p.apple;
    Current() = all;
}

void RunOnGameThread(Action a) {
    std::lock_guard lock(gPostedLock);
    gPosted.push_back(std::move(a));
}

// Takes the whole queue in one swap and runs it unlocked, since an action that posts would
// otherwise wait for a lock its own thread holds. If one action posts another, the first round
// runs the one, the second the other, and the third finds nothing and returns.
void RunPosted() {
    // What an action posts runs in the same frame.
    for (std::vector<Action> now;; now.clear()) {
        {
            std::lock_guard lock(gPostedLock);
            now.swap(gPosted);
        }
        if (now.empty()) return;
        for (Action& a : now) a();
    }
}

void DropPosted() {
    // Declared before the lock and so destroyed after it is released.
    std::vector<Action> dropped;  // their destructors may post
    std::lock_guard lock(gPostedLock);
    dropped.swap(gPosted);
}

}  // namespace cr
