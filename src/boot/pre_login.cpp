/*
 * Establishes the player's identity by device id, Google plug-in, Facebook or a kept Apple
 * identity, and packs it into the log-in request. A successful route has filled mAccount and
 * mToken before it calls DoCallBack, so GetLoginData makes sense after eSuccess. Facebook goes
 * through Init, LogIn and GetProfile, each step wrapped by Next so that an abandoned attempt
 * cannot go on; Google's answer comes over the message bus and is dropped when nobody waits.
 * Facebook and Apple can also take an unexpired identity from a cache file.
 */
#include "boot/pre_login.h"

#include "boot/device_verify.h"
#include "boot/file_cache.h"
#include "boot/platform_bridges.h"
#include "boot/res_util.h"
#include "boot/version.h"
#include "contracts/account.pb.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

constexpr const char* kFaceBookCache = "facebookcache.txt";
constexpr const char* kAppleCache = "applecache.txt";

struct PreLoginCache {
    std::string id, name;
    double time = 0;  ///< until then it counts
    std::string avator;
    // The pointers lead into this very object, so the list must not outlive it. The texts are the
    // keys of the fields.
    std::vector<CacheField> Fields() { return {{"id", &id}, {"name", &name}, {"time", &time}, {"avator", &avator}}; }
};

void SetAvataURL(const std::string& url) {
    Engine::Get().GetStore().SetText("AVATAURL", url);
}

}  // namespace

const char* NameOf(eLoginType type) {
    static constexpr const char* kNames[] = {"eGuist", "eGoogle", "eFaceBook", "eApple"};
    // The value is the index, so the names must stand in the order of eLoginType, and a new type
    // needs its name at the same place.
    return kNames[type];
}

std::string NameOf(eProcessState state) {
    static const std::map<eProcessState, const char*> kNames = {
#define CR_STATE(name) {name, #name}
        CR_STATE(eSuccess),         CR_STATE(eWebConnectWrong),     CR_STATE(eWebServerWrong),
        CR_STATE(eWebClose),        CR_STATE(eFBInitWrong),         CR_STATE(eFBLoginWrong),
        CR_STATE(eFBGetMeWrong),    CR_STATE(eAPLoginWrong),        CR_STATE(eGGNotAndroid),
        CR_STATE(eGGInnerFail),     CR_STATE(eGGException),         CR_STATE(eLoginError),
        CR_STATE(eLoginStateError), CR_STATE(eServerCrashMaintain), CR_STATE(eEnterLoginWrong),
        CR_STATE(eEnterLobbyWrong)};
#undef CR_STATE
    // The values have gaps, from 11 to 100 and from 100 to 200, hence a map instead of an array.
    // One without an entry, say 150, comes out as "150".
    auto i = kNames.find(state);
    return i == kNames.end() ? std::to_string(state) : i->second;
}

gin::account::Login PreLoginBase::GetLoginData() const {
    gin::account::Login data;
    data.set_account(mAccount);
    data.set_token(mToken);
    data.set_logintype(mLoginType);
    data.set_deviceid(Platform::Get().device->GetId());
    data.set_routeid(NetMgr::Instance()->mCurrentUrlKey);
    data.set_version(VersionUtil::BigVer());
    data.set_platform(1);
    data.set_packagename(BootSettings::Get().mPackageName);
    data.set_versioninfo(VersionUtil::versionAll());
    return data;
}

bool PreLoginBase::ReadCache(const std::string& path) {
    const auto cache = CacheFileUtil::ReadFile<PreLoginCache>(path);
    if (cache.id.empty() || CacheFileUtil::GetDate(cache.time) < Engine::Get().GetUtcMillis()) {
        LogInfo("don't use cache login");
        return false;
    }
    mName = cache.name;
    mAvator = cache.avator;
    mAccount = cache.id;
    // The token is not part of the cache: it is made anew each time, so the file holds an identity
    // but no proof of it.
    mToken = GetDeviceVerify();
    return true;
}

void PreLoginBase::SaveCache(const std::string& path, int days) const {
    CacheFileUtil::SaveFile(PreLoginCache{mAccount, mName, CacheFileUtil::GetSaveTime(days), mAvator}, path);
}

// --- Guest

void GuistPreLogin::Start() {
    mAccount = Platform::Get().device->GetId();
    mToken = GetDeviceVerify();
    DoCallBack(eSuccess);
}

// --- Google

void GooglePreLogin::Start() {
    // Registered before the plug-in is asked, so that the answer cannot arrive while nobody
    // listens.
    MsgMgr::Instance()->Regist(eMsg::eGoogleLogin, this);
    Android2UnityMessage::Instance();
    mJob = IPlugins::Get().New("com.velto.googlelogin.GoogleLogin");
    mJob->Call("Login", {int64_t{0}, Android2UnityMessage::Receiver(), "GoogleLogin", SPLIT});
}

void GooglePreLogin::LogOut() {
    if (mJob) mJob->Call("LoginOut", {});
}

bool GooglePreLogin::HandleMsg(int, eMsg, const Extra& extra) {
    if (!IsWaiting()) return true;
    std::vector<std::string> parts(1);
    // Cuts the text at each separator: "AnnX-X-XurlX-X-X42X-X-Xkey" gives Ann, url, 42 and key. A
    // separator at the very end leaves an empty last part, and an empty text leaves the single
    // empty part made above, so one part means that no separator came at all, which is taken as a
    // failed sign-in.
    for (std::string_view text = Read<eMsg::eGoogleLogin>(extra); !text.empty();) {
        const size_t at = text.find(SPLIT);
        parts.back() = text.substr(0, at);
        if (at == text.npos) break;
        text.remove_prefix(at + std::string_view(SPLIT).size());
        parts.emplace_back();
    }
    if (parts.size() == 1) {
        LogError("Login Fail");
        DoCallBack(eGGInnerFail);
    } else if (parts.size() != 4 ||
               parts[2].empty()) {  // a name may hold the separator too: nobody knows which is which
        LogError("the Google sign-in answered {} parts", parts.size());
        DoCallBack(eGGException);
    } else {
        mName = parts[0];
        mAvator = parts[1];
        mAccount = parts[2];
        mToken = parts[3];
        LogInfo("google login: name, avator, account, token");  // logs leave the phone: never their values
        SetAvataURL(mAvator);
        DoCallBack(eSuccess);
    }
    return true;
}

// --- Facebook

void FaceBookPreLogin::Start() {
    Platform::Get().facebook->Init(Next(&FaceBookPreLogin::OnReady));
}

void FaceBookPreLogin::LogOut() {
    CacheFileUtil::DeleteFile(kFaceBookCache);
    // The cache is gone before the network is asked, so a failing Init still prevents a sign-in
    // from it. This lambda uses no member, unlike those made by Next, and may thus run after this
    // object is gone or a new attempt has begun.
    Platform::Get().facebook->Init([](bool ok) {
        if (ok) Platform::Get().facebook->LogOut();
    });
}

void FaceBookPreLogin::OnReady(bool ok) {
    if (!ok) return DoCallBack(eFBInitWrong);
    // The cache counts only while the network itself still reports a log-in, which can be asked
    // once Init has succeeded. Otherwise the full sign-in follows.
    if (Platform::Get().facebook->IsLoggedIn() && ReadCache(kFaceBookCache)) return DoCallBack(eSuccess);
    Platform::Get().facebook->LogIn(Next(&FaceBookPreLogin::OnLogin));
}

void FaceBookPreLogin::OnLogin(SocialAccount a) {
    if (!a.error.empty() || a.cancelled || a.userId.empty()) {
        if (!a.error.empty())
            LogError("{}", a.error);
        else if (a.cancelled)
            LogError("user cancelled");
        else
            LogError("didn't has user id");
        return DoCallBack(eFBLoginWrong);
    }
    mAccount = a.userId;
    mAvator = a.pictureUrl;
    SetAvataURL(mAvator);
    Platform::Get().facebook->GetProfile(Next(&FaceBookPreLogin::OnProfile));
}

void FaceBookPreLogin::OnProfile(SocialAccount a) {
    if (!a.ok) {
        LogError("face login get name wrong");
        return DoCallBack(eFBGetMeWrong);
    }
    mName = a.name;
    mToken = GetDeviceVerify();
    // Comes after the name is set, since the cache takes account, name and picture from the
    // members. The account and picture were set one step earlier, in OnLogin.
    SaveCache(kFaceBookCache, 7);
    DoCallBack(eSuccess);
}

// --- Apple

void ApplePreLogin::Start() {
    DoCallBack(ReadCache(kAppleCache) ? eSuccess : eWebServerWrong);
}

}  // namespace cr
