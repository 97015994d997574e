#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

#include "net/frame.h"
#include "net/web_socket_client.h"

namespace cr {

class HeartCycle;

/// One socket and all that the network thread does for it: cutting frames, answering for heartbeats, sorting errors
/// out. The game takes the messages from it. What happens to it after the game let go touches nobody.
class WebLink : public std::enable_shared_from_this<WebLink> {
public:
    /// heart: the id under which heartbeats are answered.
    WebLink(const WebAddress& address, eMsgId heart) : mAddress(address), mS2cHeart(heart) {}
    void Connect();
    void Close() { mClient->Close(); }

    bool IsConnect() const { return mClient && mClient->IsConnect(); }
    bool HasEnded() const { return mClient && mClient->HasEnded(); }
    bool Send(eMsgId id, std::string_view body, uint32_t session);  ///< any thread
    void Start(std::shared_ptr<HeartCycle> heart);                  ///< in place of the one before; or none
    bool IsCurrent(const HeartCycle* heart) const { return mHeart.get() == heart; }

    /// What came since the last call, oldest first.
    void TakeMessages(std::vector<S2CMsgData>& into);

    std::atomic<bool> mHeartWrong{false};  ///< judged broken

    /// A game that does not take its messages for hours has fewer waiting; more is a flood, and breaks the link.
    static constexpr size_t kMostWaiting = 16 << 20;

private:
    void OnMessage(std::string bytes);
    void OnFrame(S2CMsgData data);

    const WebAddress mAddress;
    const eMsgId mS2cHeart;
    std::shared_ptr<WebSocketClient> mClient;
    // On the network thread.
    TcpConnectPack mPack;
    std::shared_ptr<HeartCycle> mHeart;

    std::mutex mMul_;
    std::vector<S2CMsgData> mMessages_;
    size_t mWaiting = 0;  ///< bytes, about
    bool mIsFlooded = false;
};

}  // namespace cr
