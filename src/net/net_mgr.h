#pragma once
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "net/frame.h"
#include "net/web_function.h"

namespace cr {

class HttpRequest;

struct AreaInfo {
    std::string ip;
    int port = 0;
};

/// Where server messages meet their handlers: once a frame, in the order of their arrival.
class NetMgr : public MonoSingleton<NetMgr> {
public:
    using Handler = Delegate<void(const S2CMsgData&)>;
    static constexpr uint32_t HEARTMODEVAL = 4200000001;  ///< request numbers stay below

    /// Each message goes to the handlers that were registered when its turn came, whatever they do to each other. So,
    /// as with the bus, a handler's memory outlives the frame in which it goes.
    /// singleRegist: in place of all others of the id, until it goes.
    void RegistHandle(eMsgId id, Handler handler, bool singleRegist = true);
    void UnRegistHandle(eMsgId id, const Handler& handler);
    /// For scripts, which cannot name a handler again: all of theirs go together, and nobody else's.
    void RegistLuaHandle(eMsgId id, Handler handler, bool singleRegist);
    void UnRegistLuaHandle(eMsgId id);
    /// Dispatches at once, past queue and pause.
    void HandleMsg(const S2CMsgData& data);
    void AddServerMsg(S2CMsgData data) { mMessages_.push_back(std::move(data)); }

    /// Messages wait until every switch is resumed. The reason must say something; 0: refused.
    uint64_t StopHandleMsg(std::string_view reason);
    void ResumeHandleMsg(uint64_t switchId) { mStops.erase(switchId); }
    bool mCanHandleMsg() const { return mStops.empty(); }

    static uint32_t GetSessionId();  ///< the next request number; any thread
    static bool ContainPairMsg(eMsgId id) { return GetPairSeverMs(id) != eMsgId::None; }
    static eMsgId GetPairSeverMs(eMsgId id);  ///< the answer that this request waits for

    /// The one connection to a table.
    void SetGameWeb(std::shared_ptr<IWebFuction> web);
    void CloseGameWeb();
    void AddGameWebCloseAc(Action ac);
    const std::shared_ptr<IWebFuction>& GetGameWeb() const { return mGameWeb_; }
    bool isInGame() const { return mGameWeb_ != nullptr; }

    AreaInfo mLobbyArea, mGameArea;

    // --- The log-in server, asked over HTTP (login_server.cpp). Its answers come to the handlers of the request's id.

    static constexpr int INTERNETDEFAULT_URLKEY = 3;
    static constexpr const char* minLoginServer = "MinTimeUseLoginServer";
    static inline bool _isTestFixIp = false;  ///< the launcher's switch: always this server
    static inline int _testFixIp = -1;

    void SendHttpRequest(eMsgId id, const google::protobuf::Message& contract, bool showHide);
    std::string GetHost() const;
    int GetUrlKey() const;
    static int GetURLKeyFromCountry(const std::string& code);  ///< -1: none
    static int GetURLKeyFromLanguage(int language);
    static std::string GetCountry();
    static void SetMiniTime(int key);
    int mCurrentUrlKey = 1;
    std::string mCountry;

    NetMgr() = default;
    NetMgr(const NetMgr&) = delete;
    void OnCreate() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;
    void ReleaseIns() override {}

private:
    struct Handlers {
        std::unique_ptr<const std::vector<Handler>> list;  ///< replaced, never changed: a dispatch may be walking it
        std::string line;                                  ///< for the log
    };
    std::vector<std::unique_ptr<const std::vector<Handler>>> mOldLists;  ///< of this frame
    Handlers& GetHandlers(eMsgId id);
    static void Dispatch(const Handlers& handlers, const S2CMsgData& data);
    void Change(eMsgId id, const std::function<void(std::vector<Handler>&)>& change);
    void DispatchMessages();

    std::unordered_map<eMsgId, Handlers> mHandleDic_;
    std::unordered_map<eMsgId, std::vector<Handler>> mLuaHandlers;
    std::vector<S2CMsgData> mMessages_, mRound;  ///< to come; being dispatched
    size_t mRoundAt = 0;
    std::map<uint64_t, std::string> mStops;
    uint64_t mLastStop = 100;

    std::shared_ptr<IWebFuction> mGameWeb_, mClosingWeb;
    std::vector<Action> mGameWebCloseAcs;

    struct wwwRequestData;
    void HttpStep();
    void FinishHttp();
    void ChooseUrlKey();
    std::deque<std::shared_ptr<wwwRequestData>> mData_;  ///< all sent; the first is being watched
};

/// After each log-in to the lobby, finds the log-in server that answers fastest, for the next start.
class ChooseBestIpConnect : public Singleton<ChooseBestIpConnect>, public IMsg {
public:
    void Init() override;
    void ReleaseIns() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

    /// Infinite: it did not answer.
    void SetIp2Time(int key, float seconds);
    static int selectMin(const std::map<int, float>& times);  ///< -1: none answered
    static void printInfo(const std::map<int, float>& times);

private:
    friend Singleton;
    ChooseBestIpConnect() = default;
    Routine Measure();
    Routine Wait(int key, std::shared_ptr<HttpRequest> request, float extra);

    std::map<int, float> ip2Time;
    int mIpCount = 0;
    std::vector<RoutineRef> mRunning;
};

}  // namespace cr
