#pragma once
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "core/thread_mgr.h"
#include "engine/node.h"
#include "net/heart.h"
#include "net/paid_requests.h"
#include "net/web_function.h"
#include "net/web_link.h"

namespace cr {

class WebSocketConnect;

/// A connection's socket, on a scene object of its own. A new attempt has a new one.
class WebSocketMono : public Component {
public:
    void Init(WebSocketConnect* connect, const std::string& host, eMsgId s2cHeart);
    bool IsConnect() const { return mLink && mLink->IsConnect(); }
    bool IsLost() const { return mLink && (mLink->mHeartWrong || mLink->HasEnded()); }
    bool Send(eMsgId id, std::string_view body, uint32_t session);
    void Close();                                 ///< with its object
    void StopListening() { mConnect = nullptr; }  ///< nothing reaches the connection any more
    /// Breaks the link: the connection notices on its next frame.
    void SetHeartWrong();
    const std::shared_ptr<WebLink>& GetLink() const { return mLink; }
    std::shared_ptr<WebLink> TakeLink() { return std::exchange(mLink, nullptr); }  ///< it outlives the object

    void OnUpdate() override;
    void OnDestroy() override;

private:
    Ref<WebSocketConnect> mConnect;
    std::shared_ptr<WebLink> mLink;
};

/// The link of one owner to its server: attempts, the requests that wait for their answer, heartbeats, reconnection.
/// Every call to the owner may close or end the connection.
class WebSocketConnect : public IWebFuction {
public:
    explicit WebSocketConnect(IWebConfig* owner);
    ~WebSocketConnect() override;

    /// An attempt covers the socket and the owner's log-in, until the heartbeat starts. It has 10 seconds, in which a
    /// socket that breaks is replaced; the third that fails ends in giving up. Once the player was let in, a lost link
    /// is rebuilt at once, or after a pause that grows while they keep breaking.
    void Connect() override;
    void AsyClose() override;
    void ReConnect() override;  ///< the requests that wait have failed
    void Close() override;

    /// For who has a last word to hear: the owner is told nothing more, and the link's end is the caller's. None before
    /// the owner could speak.
    std::shared_ptr<WebLink> TakeLink();

    void SendMsg(eMsgId id, const google::protobuf::Message& contract) override { SendMsg(id, contract, 1, {}); }
    void SendMsg(eMsgId id, const google::protobuf::Message& contract, int reTryTime, Action failCallBack);
    void SendMsg(eMsgId id, const google::protobuf::Message& contract, uint32_t session, int reTryTime,
                 Action failCallBack);
    void SendMsg(eMsgId id, std::string bts);
    /// Tries say how long a paired request waits, 5 seconds each. Nothing is sent twice.
    void SendMsg(eMsgId id, std::string bts, uint32_t session, int reTryTime, Action failCallBack);

    /// Giving up is still to come.
    bool IsBuilding() const { return mBuildConnectCheck_ != TimerNew::kNone || mPause != TimerNew::kNone; }
    eMsgId S2cHeartMs() const;
    bool IsUp() const { return mUp && mWeb_ && mWeb_->IsConnect(); }  ///< however slow
    bool NeedMaskControl() const;                                     ///< still connecting, or waiting for an answer

private:
    friend class WebSocketMono;
    static constexpr float mRetryTimeDelay = 5, mBuildConnectTimeOut_ = 10;
    static constexpr int mTryTime_ = 2;

    struct PairMsgData {
        eMsgId mC2S, mS2C;
        int mReTryTime, mRemainTryTime;
        double mCheckTime;
        Action mFailCallBack;
    };

    void AddHeartOf(MakeHeart make) override;
    IWebConfig* Owner() const { return mOwnerLife ? mWebConfig_ : nullptr; }
    void CallState(int state);
    void OnFrame();
    void CheckPairs();
    void FailRequests();
    void OpenWeb();
    void TimeOut();
    void LoseLink();
    float TakePause();
    void EndPause();
    void EndBuild();
    void CloseWeb();
    void SetBuildBusy(bool on);
    void SetPairBusy(bool on);

    IWebConfig* mWebConfig_;
    Ref<const IWebConfig::Life> mOwnerLife;
    std::string mName, mId_;
    Ref<WebSocketMono> mWeb_;
    Ref<HeartBase> mHeart_;
    uint64_t mBuildConnectCheck_ = TimerNew::kNone, mPause = TimerNew::kNone;
    int mNowTry_ = 0;
    int mBreaks = 0;  ///< since a link has stood for a while
    double mUpSince = 0;
    bool mConnected = false;  ///< the owner knows
    bool mUp = false;         ///< and has started the heartbeat
    bool mPairBusy = false;
    std::deque<PairMsgData> mPairMsg_;
    PaidRequests mPaid;
    std::vector<S2CMsgData> mMessages_;
};

}  // namespace cr
