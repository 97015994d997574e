#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace cr {

/// The parts of "ws://host:port/path" or "wss://…"; none unless each is sound.
struct WebAddress {
    bool secure = false;
    std::string host, path;
    uint16_t port = 0;
    static std::optional<WebAddress> Parse(std::string_view url);
};

/// One WebSocket. All of them live on one network thread, on which their callbacks run; everything else may be called
/// from any thread.
class WebSocketClient {
public:
    using OnMessage = std::function<void(std::string message)>;

    /// Starts to connect. The callback must not call back into the game: it holds only what it shares with it.
    static std::shared_ptr<WebSocketClient> Connect(const WebAddress& address, OnMessage onMessage);
    virtual ~WebSocketClient() = default;

    bool IsConnect() const { return mOpen; }
    bool HasEnded() const { return mEnded; }  ///< will never be open again: refused, broken or closed
    /// One binary message. False, and nothing sent, when the socket is not open.
    virtual bool Send(std::string message) = 0;
    /// Runs on the network thread once, and then again and again while it answers true, until Close. A socket that the
    /// other side ended is not closed.
    virtual void Repeat(double seconds, std::function<bool()> step) = 0;
    /// What was sent before still goes out, but nothing comes in any more. Also abandons a connect in progress.
    virtual void Close() = 0;

    /// Cuts every socket and ends the network thread, which starts again when needed.
    static void StopAll();

protected:
    std::atomic<bool> mOpen{false}, mEnded{false};
};

}  // namespace cr
