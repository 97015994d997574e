// The exchange with the log-in server, and which one it is.
#include <charconv>
#include <limits>

#include "contracts/codec.h"
#include "core/game_enter.h"
#include "core/msg_hide_view.h"
#include "core/system_setting.h"
#include "core/thread_mgr.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/store.h"
#include "net/net_mgr.h"
#include "net/net_settings.h"

namespace cr {
namespace {

constexpr const char* mHideViewId = "httpRes";
constexpr int TIMEOUT = 5;  // seconds
// Resends after the first send, so a silent server is asked three times in total.
constexpr int kMostTries = 2;

// The whole text has to be one number that fits T. Empty text, "12x", or "70000" for a uint16_t
// all give nullopt.
template <class T>
std::optional<T> ToNumber(const std::string& text) {
    T value{};
    auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
    return fault == std::errc() && end == text.data() + text.size() && !text.empty() ? std::optional(value)
                                                                                     : std::nullopt;
}

// Starts one request and returns its handle at once; the caller polls it. The message id travels
// in the "cmd" header, and an empty body leaves the call's default method in place.
std::shared_ptr<HttpRequest> Ask(std::string url, eMsgId id, uint32_t session, const std::string& body) {
    HttpCall call;
    call.url = std::move(url);
    call.headers = {{"cmd", std::to_string(static_cast<int>(id))}, {"sessionID", std::to_string(session)}};
    if (!body.empty()) call.method = "POST";
    call.body = body;
    return Engine::Get().GetHttp().Send(std::move(call));
}

// Before a GameEnter exists the client counts as public.
bool IsPublic() {
    const GameEnter* game = GameEnter::Instance();
    return !game || game->mNetConnectType == GameEnter::eInternet;
}

const lua_table_interface& Servers() {
    return XLuaMgr::Instance()->server_ip;
}

}  // namespace

// One queued request together with its resends. The session number is drawn once at construction,
// so a resend carries the same number as the first try.
struct NetMgr::wwwRequestData {
    eMsgId mId;
    uint32_t mSessionId = GetSessionId();
    std::string mData;
    std::shared_ptr<HttpRequest> w;
    double mBeginTime = 0;
    int mTries = 0;
    bool mShowHide = false;

    // Also serves the resends: it replaces the previous try's handle and restarts the clock that
    // isTimeOut reads.
    void Send(const std::string& host) {
        if (mShowHide) MsgHideView::SetShow(mHideViewId, mHideViewId, true);  // anew: it must last until the end
        mBeginTime = Engine::Get().GetRealTime();
        w = Ask(host, mId, mSessionId, mData);
    }
    // The allowance grows by a second with each resend: 5, 6, then 7 seconds, 18 in total before
    // HttpStep gives up.
    bool isTimeOut() const { return Engine::Get().GetRealTime() - mBeginTime > mTries + TIMEOUT; }

    /// An error may come without a body. A page without the server's own header is somebody else's, such as the
    /// log-in page of a wireless network.
    std::optional<S2CMsgData> GetAnswer() const {
        if (!w->IsDone() || !w->IsOk()) return {};
        auto code = ToNumber<uint16_t>(w->GetHeader("AppCode"));
        // An error code is an answer even with an empty body, such as 162 alone. Code 0 without a
        // body is not, and leaves the request waiting for its time-out.
        if (!code || (*code == 0 && w->GetBody().empty())) return {};
        return S2CMsgData::Make(mId, w->GetBody(), ToNumber<uint32_t>(w->GetHeader("session")).value_or(0), *code);
    }
};

// Sends at once without waiting for earlier requests; the queue decides just the order in which
// answers are taken. A message that cannot be encoded is logged and nothing is queued.
void NetMgr::SendHttpRequest(eMsgId id, const google::protobuf::Message& contract, bool showHide) {
    auto body = Encode(contract);
    if (!body) return LogError("{}: the request holds a value outside its list", MsgName(id));
    auto request = std::make_shared<wwwRequestData>(wwwRequestData{id});
    request->mShowHide = showHide;
    request->mData = std::move(*body);
    request->Send(GetHost());
    mData_.push_back(std::move(request));
}

// Looks at the oldest request alone, so a later one that is answered sooner waits its turn. The
// answer is checked before the clock, because a request may have outlived its allowance while it
// stood behind others.
void NetMgr::HttpStep() {
    if (mData_.empty()) return;
    wwwRequestData& r = *mData_.front();
    if (auto answer = r.GetAnswer()) {
        AddServerMsg(std::move(*answer));
        return FinishHttp();
    }
    if (!r.isTimeOut()) return;
    if (r.mTries < kMostTries) {
        // The count goes up inside this argument. It must happen on each resend, since both the
        // limit above and the longer allowance depend on it.
        LogInfo("{}:消息尝试{}次", MsgName(r.mId), ++r.mTries);
        return r.Send(GetHost());
    }
    LogError("{}:消息发送失败,尝试{}次", MsgName(r.mId), kMostTries);
    // Copied because FinishHttp pops the request that r refers to, while the id is still needed
    // for the event.
    const eMsgId id = r.mId;
    // The fastest server of an earlier day may be gone: the next try goes where a new player would.
    if (IsPublic()) Engine::Get().GetStore().Delete(minLoginServer);
    // Comes after the stored key is deleted, or GetUrlKey would find it again, and before Tell, so
    // that a listener which sends anew already reaches the new choice.
    ChooseUrlKey();
    FinishHttp();
    Tell(eMsg::eHttpSendTimeOut, id);
}

void NetMgr::FinishHttp() {
    mData_.pop_front();
    MsgHideView::SetShow(mHideViewId, mHideViewId, false);
}

// --- Which server

std::string NetMgr::GetHost() const {
    // Outside the public mode the table is not consulted and mCurrentUrlKey has no effect.
    std::string url = IsPublic() ? Servers().GetStr(mCurrentUrlKey, "value")
                                 : fmt::format("http://{}/loginsvr", NetSettings::Get().mDevServer);
    url = Schemed(std::move(url));
    LogInfo("use login server ip:{}", url);
    return url;
}

void NetMgr::ChooseUrlKey() {
    // A fixed test key wins over everything else. The 1 is a mere filler, since GetHost ignores
    // the key when not public.
    mCurrentUrlKey = _isTestFixIp ? _testFixIp : IsPublic() ? GetUrlKey() : 1;
}

// Tries the stored fastest server, then the country, then the language. Whatever comes out must be
// a row of server_ip; a stored 77 without such a row ends at INTERNETDEFAULT_URLKEY.
int NetMgr::GetUrlKey() const {
    const Store& store = Engine::Get().GetStore();
    int key;
    if (store.Has(minLoginServer)) {
        key = static_cast<int>(store.GetInt(minLoginServer));
    } else {
        const std::string country = GetCountry();
        LogError("country:{}", country);
        key = GetURLKeyFromCountry(country);
        if (key == -1) key = GetURLKeyFromLanguage(SystemSetting::SystemLanguage());
    }
    return Servers().ContainKey_int(key) ? key : INTERNETDEFAULT_URLKEY;
}

// Gives -1 when the country is empty or has no row, which lets GetUrlKey go on to the language.
int NetMgr::GetURLKeyFromCountry(const std::string& code) {
    const auto& countries = XLuaMgr::Instance()->country_server;
    return !code.empty() && countries.ContainKey_str(code) ? countries.GetInt(code, "server") : -1;
}

// Goes from language to country to server. A language whose row names no country is treated as
// "IN", while one without a row gives -1.
int NetMgr::GetURLKeyFromLanguage(int language) {
    const auto& languages = XLuaMgr::Instance()->language_country;
    if (!languages.ContainKey_int(language)) return -1;
    const std::string country = languages.GetStr(language, "value");
    return GetURLKeyFromCountry(country.empty() ? "IN" : country);
}

std::string NetMgr::GetCountry() {
    return Platform::Get().device->GetCountry();
}

void NetMgr::SetMiniTime(int key) {
    Engine::Get().GetStore().SetInt(minLoginServer, key);
}

// --- The fastest one

void ChooseBestIpConnect::Init() {
    MsgMgr::Instance()->Regist(eMsg::eLoginSuc, this);
}

// The routines work on this object's members, so they are stopped before the instance is released.
void ChooseBestIpConnect::ReleaseIns() {
    for (auto& r : mRunning) r.Stop();
    mRunning.clear();
    MsgMgr::Instance()->UnRegist(eMsg::eLoginSuc, this);
    Singleton::ReleaseIns();
}

bool ChooseBestIpConnect::HandleMsg(int, eMsg, const Extra&) {
    // Without this, late results of the earlier round would be entered into the new round's
    // ip2Time and upset its count.
    for (auto& r : mRunning) r.Stop();  // of the log-in before
    mRunning = {CoroutineUtil::Instance()->StartRoutine(Measure())};
    return false;
}

// Asks the servers side by side after a pause of three seconds, with one Wait routine for each.
// mIpCount is set before the first of them starts, because SetIp2Time compares against it to know
// when the round is complete.
Routine ChooseBestIpConnect::Measure() {
    co_await Seconds(3);
    ip2Time.clear();
    const std::vector<int> keys = Servers().GetKeys();
    mIpCount = static_cast<int>(keys.size());
    for (int key : keys) {
        auto request =
            Ask(Schemed(Servers().GetStr(key, "value")), eMsgId::CMD_C2S_ACCOUNT_PING, NetMgr::GetSessionId(), {});
        // A handicap in milliseconds that is added to the measured time: 900 makes a server look
        // 0.9 seconds slower, and -1 means none.
        const int extra = Servers().GetInt(key, "time");
        mRunning.push_back(
            CoroutineUtil::Instance()->StartRoutine(Wait(key, request, extra == -1 ? 0 : extra * 0.001f)));
    }
}

// Polls once a frame, so times are no finer than a frame, and stops waiting after about six
// seconds.
Routine ChooseBestIpConnect::Wait(int key, std::shared_ptr<HttpRequest> request, float extra) {
    const double start = Engine::Get().GetRealTime();
    auto elapsed = [start] { return static_cast<float>(Engine::Get().GetRealTime() - start); };
    while (!request->IsDone() && elapsed() <= 6) co_await NextFrame();
    // One that refuses at once is not fast, nor is somebody else's page.
    const bool answered = request->IsOk() && !request->GetHeader("AppCode").empty();
    // A failure is entered too, as infinity. If it were left out, the count would never be reached
    // and no server would be chosen.
    SetIp2Time(key, answered ? extra + elapsed() : std::numeric_limits<float>::infinity());
}

void ChooseBestIpConnect::SetIp2Time(int key, float seconds) {
    // Nothing is decided until the last server has its entry. If none of them answered, selectMin
    // gives -1 and the stored key stays as it was.
    ip2Time[key] = seconds;
    if (static_cast<int>(ip2Time.size()) != mIpCount) return;
    const int best = selectMin(ip2Time);
    if (best != -1) NetMgr::SetMiniTime(best);
}

// The strict comparison gives a tie to the lower key, so {1: 0.5, 2: 0.2, 3: 0.2} yields 2.
// Infinity is not less than the starting value, so failed servers cannot win.
int ChooseBestIpConnect::selectMin(const std::map<int, float>& times) {
    int best = -1;
    float least = std::numeric_limits<float>::infinity();
    for (auto& [key, seconds] : times)
        if (seconds < least) {
            best = key;
            least = seconds;
        }
    return best;
}

void ChooseBestIpConnect::printInfo(const std::map<int, float>& times) {
    std::string text;
    for (auto& [key, seconds] : times)
        text += fmt::format("{}   {}   {}\n", key, Servers().GetStr(key, "value"), seconds);
    LogWarning("{}", text);
}

}  // namespace cr
