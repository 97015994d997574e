#pragma once
#include <atomic>
#include <map>
#include <string>

#include "core/singleton.h"
#include "core/thread_mgr.h"
#include "net/frame.h"
#include "net/web_function.h"

namespace cr {

class WebLink;
class WebSocketConnect;
class WebSocketMono;

enum class eNetQuality { eGood, eNormal, eBad, eLost };

struct INetQuality {
    virtual eNetQuality getQuality() const = 0;

protected:
    ~INetQuality() = default;
};

/// How quickly the table's server answers, as the views show it.
class netQuality : public INetQuality {
public:
    eNetQuality getQuality() const override { return mQuality_; }
    void SetQuality(eNetQuality q);  ///< tells the bus

private:
    eNetQuality mQuality_ = eNetQuality::eGood;
};
struct GameViewData {
    static inline netQuality mNetQuality_;
};

/// The beats of one link. Runs on the network thread, so that a long frame or a pause costs no link.
class HeartCycle {
public:
    HeartCycle(eMsgId request, bool ratesLink) : mRequest(request), mRatesLink(ratesLink) {}

    void Begin();  ///< a new link doesn't look as the last one did; game thread
    /// One look at the clock; false once the link is broken.
    bool Look(WebLink& link);
    void OnAnswer(uint32_t session);
    static eNetQuality GetQuality(double milliseconds);

    std::atomic<bool> mSimuHeartBreak{false};  ///< the next beat finds the link broken

    // Tests turn this clock by hand.
    static inline double (*sClock)() = nullptr;  ///< seconds, steady, from any thread
    static inline double sLookEvery = 1;

private:
    static double Now();
    void Rate(eNetQuality q);

    const eMsgId mRequest;
    const bool mRatesLink;
    double mLast = Now() - 5, mSendTime_ = 0;
    uint32_t mPreSession_ = 0;  ///< sent and not answered; 0: none
};

/// The heartbeat of a connection's socket; lives on the socket's object.
class HeartBase : public Component {
public:
    void SetWebSocketConnect(WebSocketConnect* connect);
    void SessionUnEqual();  ///< rebuilds the link
    void SimuHeartBreak();
    void DownConnectCheck();  ///< abandons the check that runs after a pause

    /// Back from a pause, the link must answer within 3 seconds.
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;
    void OnDestroy() override { DownConnectCheck(); }

protected:
    HeartBase(eMsgId request, bool ratesLink) : mCycle(std::make_shared<HeartCycle>(request, ratesLink)) {}

private:
    void OnCheckAnswer(const S2CMsgData& data);
    void OnCheckTimeOut();

    static inline uint32_t uniId_ = 4200000001;

    const std::shared_ptr<HeartCycle> mCycle;
    Ref<WebSocketConnect> mWeb_;
    uint32_t mCheckId = 0;  ///< 0: no check
    eMsgId mCheckAnswer = eMsgId::None;
    double mCheckStart = 0;
    uint64_t mCheckTimer = TimerNew::kNone;
};

class LobbyHeart : public HeartBase {
public:
    LobbyHeart() : HeartBase(eMsgId::CMD_C2S_ROLE_KEEPALIVE, false) {}
};

class GameHeart : public HeartBase {
public:
    GameHeart() : HeartBase(eMsgId::CMD_C2S_GAME_KEEPALIVE, true) {}
};

/// How often a table's link may be made anew because it tells nothing: twice in a row.
class NetReconnectControl : public Singleton<NetReconnectControl> {
public:
    bool CanReconnect(const std::string& name);
    void ConnectSuc(const std::string& name) { mReconnectCount_[name] = 0; }

private:
    friend Singleton;
    NetReconnectControl() = default;
    std::map<std::string, int> mReconnectCount_;
};

}  // namespace cr
