/*
 * Runs WebSockets, plain or over TLS, on one shared network thread. Connecting goes through name
 * look-up, TCP, the TLS handshake and the WebSocket handshake, and ends in a loop that reads one
 * message after the other. The handler of each pending step holds a shared pointer to its socket,
 * so a socket lives until its last step has ended. Calls from other threads set atomic flags and
 * post the rest to the socket's strand, where queue, timers and stream are used without a lock.
 */
#include "net/web_socket_client.h"

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <charconv>
#include <chrono>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/log.h"
#include "net/frame.h"

namespace cr {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using boost::system::error_code;

class Socket : public WebSocketClient {
public:
    virtual void Cut() = 0;  ///< at once
};

/// The network thread, and who lives on it.
class NetThread {
public:
    static NetThread& Get() {
        static NetThread t;
        return t;
    }
    ~NetThread() { Stop(); }

    asio::io_context& Io() { return mIo; }

    // Sockets are held weakly, so being listed keeps none alive. The thread starts with the first
    // socket, and again with the first one after a Stop.
    void Add(const std::shared_ptr<Socket>& s) {
        std::lock_guard hold(mLock);
        std::erase_if(mSockets, [](auto& w) { return w.expired(); });
        mSockets.push_back(s);
        if (mThread.joinable()) return;
        // After a Stop the context counts as stopped, and run would return at once without this.
        mIo.restart();
        mWork.emplace(mIo.get_executor());
        mThread = std::thread([this] { mIo.run(); });
    }

    // The cuts are posted before the work guard goes, so run works off what they abort and then
    // returns. The lock is held through the join, so an Add on another thread waits and then
    // starts a new thread. The network thread must not call this, as it would join itself.
    void Stop() {
        std::lock_guard hold(mLock);
        for (auto& w : mSockets)
            if (auto s = w.lock()) s->Cut();
        mSockets.clear();
        mWork.reset();
        if (mThread.joinable()) mThread.join();
    }

private:
    std::mutex mLock;
    asio::io_context mIo{1};
    std::optional<asio::executor_work_guard<asio::io_context::executor_type>> mWork;
    std::vector<std::weak_ptr<Socket>> mSockets;
    std::thread mThread;
};

/// Finds a host's numbers. That may take half a minute and cannot be stopped, so it has a thread of its own for which
/// nobody waits, not even the end of the program.
class NameLookUp {
public:
    using Then = std::function<void(error_code, std::vector<tcp::endpoint>)>;

    static std::shared_ptr<NameLookUp> Start(const WebAddress& address, Then then) {
        auto look = std::make_shared<NameLookUp>();
        look->mThen = std::move(then);
        std::thread([look, host = address.host, port = std::to_string(address.port)] {
            asio::io_context own;
            error_code e;
            std::vector<tcp::endpoint> places;
            for (auto& found : tcp::resolver(own).resolve(host, port, e)) places.push_back(found);
            std::lock_guard hold(look->mLock);
            if (look->mThen) std::exchange(look->mThen, nullptr)(e, std::move(places));
        }).detach();
        return look;
    }
    void Forget() {
        // Declared before the lock and so destroyed after it: what the callback owns must not end
        // while the mutex is held.
        Then last;
        std::lock_guard hold(mLock);
        last.swap(mThen);
    }

private:
    std::mutex mLock;
    Then mThen;  ///< runs on that thread, under the lock
};

/// What a WebSocket runs over: the bare link, or TLS on it. One type with one kind of handler, since a compiler takes
/// a minute for each.
class Wire {
public:
    using executor_type = beast::tcp_stream::executor_type;
    using Done = std::function<void(error_code, size_t)>;

    Wire(const executor_type& strand, const WebAddress& address) {
        if (!address.secure) {
            mPlain.emplace(strand);
            return;
        }
        error_code ignored;
        mTls.emplace(asio::ssl::context::tls_client);
        // If no roots can be loaded the handshake fails, because verify_peer demands a chain that
        // ends in a trusted one.
        mTls->set_default_verify_paths(ignored);
        mSecure.emplace(strand, *mTls);
        mSecure->set_verify_mode(asio::ssl::verify_peer);
        // A valid chain is not enough; the certificate must also name the host that was asked for.
        mSecure->set_verify_callback(asio::ssl::host_name_verification(address.host));
        SSL_set_tlsext_host_name(mSecure->native_handle(), address.host.c_str());
    }

    beast::tcp_stream& Tcp() { return mSecure ? mSecure->next_layer() : *mPlain; }
    executor_type get_executor() { return Tcp().get_executor(); }

    void Shake(std::function<void(error_code)> then) {
        if (!mSecure) return then({});
        mSecure->async_handshake(asio::ssl::stream_base::client, std::move(then));
    }
    // Beast's WebSocket stream calls these two by name on the layer below it. The vector copies
    // the buffer descriptors, not the bytes, so that Read and Write need one type each.
    template <class Buffers, class Handler>
    void async_read_some(const Buffers& to, Handler&& handler) {
        Read({asio::buffer_sequence_begin(to), asio::buffer_sequence_end(to)}, Keep(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler>
    void async_write_some(const Buffers& from, Handler&& handler) {
        Write({asio::buffer_sequence_begin(from), asio::buffer_sequence_end(from)},
              Keep(std::forward<Handler>(handler)));
    }
    template <class Handler>
    friend void async_teardown(beast::role_type role, Wire& wire, Handler&& handler) {
        wire.End(role, [h = Keep(std::forward<Handler>(handler))](error_code e) { h(e); });
    }
    friend void beast_close_socket(Wire& wire) { beast_close_socket(wire.Tcp()); }

private:
    /// The handlers can't be copied.
    template <class Handler>
    static auto Keep(Handler&& handler) {
        // std::function needs a copyable target, so its copies share one handler. The wrapper
        // hides the handler's own executor, and completions run on the stream's, which is the
        // socket's strand.
        return [kept = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler))](auto... results) {
            (*kept)(results...);
        };
    }
    void Read(std::vector<asio::mutable_buffer> to, Done done) {
        mSecure ? mSecure->async_read_some(to, std::move(done)) : mPlain->async_read_some(to, std::move(done));
    }
    void Write(std::vector<asio::const_buffer> from, Done done) {
        mSecure ? mSecure->async_write_some(from, std::move(done)) : mPlain->async_write_some(from, std::move(done));
    }
    void End(beast::role_type role, std::function<void(error_code)> then) {
        using websocket::async_teardown;
        mSecure ? async_teardown(role, *mSecure, std::move(then)) : async_teardown(role, *mPlain, std::move(then));
    }

    std::optional<asio::ssl::context> mTls;
    std::optional<beast::tcp_stream> mPlain;
    std::optional<beast::ssl_stream<beast::tcp_stream>> mSecure;
};

class SocketOf final : public Socket, public std::enable_shared_from_this<SocketOf> {
public:
    SocketOf(const WebAddress& address, OnMessage onMessage)
        : mAddress(address), mOnMessage(std::move(onMessage)), mStrand(asio::make_strand(NetThread::Get().Io())) {}

    void Start() {
        asio::post(mStrand, [this, self = Self()] {
            // A StopAll that came between Add and Start has posted its cut first.
            if (mClosed) return;
            // Servers are mostly named by number, which needs no look-up.
            error_code none;
            auto number = asio::ip::make_address(mAddress.host, none);
            if (!none) return Reach(std::vector{tcp::endpoint(number, mAddress.port)});
            LookUp();
        });
    }

    // True means queued, not delivered. mOpen is read on the caller's thread, so the posted part
    // looks at mClosed again.
    bool Send(std::string message) override {
        if (!mOpen) return false;
        asio::post(mStrand, [this, self = Self(), m = std::move(message)]() mutable {
            if (mClosed) return;
            mOut.push_back(std::move(m));
            // The front of mOut is the message being written, and Beast allows one write at a
            // time. A first message makes the size 1 and starts writing; a second makes it 2 and
            // is picked up by Write when the first is done.
            if (mOut.size() == 1) Write();
        });
        return true;
    }

    // The first step runs as soon as the strand gets to it, and each pause counts from the end of
    // a step. The cast turns 0.25 into 250 ms in the clock's whole ticks.
    void Repeat(double seconds, std::function<bool()> step) override {
        using Clock = std::chrono::steady_clock;
        auto every = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
        auto round = std::make_shared<Round>(Round{asio::steady_timer(mStrand), every, std::move(step)});
        asio::post(mStrand, [this, self = Self(), round] {
            std::erase_if(mRounds, [](auto& r) { return r.expired(); });
            mRounds.push_back(round);
            Turn(round);
        });
    }

    // The flags are set on the caller's thread, so messages and steps stop without waiting for the
    // strand. Before the WebSocket handshake is done there is nobody to say goodbye to, and the
    // socket just ends. After it, queued messages go first, and Write says goodbye behind the
    // last.
    void Close() override {
        mDeaf = true;
        mOpen = false;
        asio::post(mStrand, [this, self = Self()] {
            StopRounds();
            if (mClosed) return;
            if (!mShaken) return End();
            mClosed = true;
            // A server that does not listen must not keep the socket.
            mGoodbye.expires_after(std::chrono::seconds(2));
            mGoodbye.async_wait([this, self](error_code e) {
                if (!e) End();
            });
            if (mOut.empty()) SayGoodbye();
        });
    }

    // Drops what is still queued. It also breaks off a goodbye in progress, since End runs here
    // even when mClosed is set.
    void Cut() override {
        mDeaf = true;
        mOpen = false;
        asio::post(mStrand, [this, self = Self()] {
            StopRounds();
            End();
        });
    }

private:
    std::shared_ptr<SocketOf> Self() { return shared_from_this(); }
    beast::tcp_stream& Tcp() { return mWeb.next_layer().Tcp(); }

    // Also true for a step that succeeded after closing, so that nothing is built on it; that case
    // is not logged.
    bool Fails(error_code e) {
        if (!e && !mClosed) return false;
        if (!mClosed) LogWarning("websocketInner:{}", e.message());
        End();
        return true;
    }

    /// Every step in progress ends with an error, and with the last one this object.
    void End() {
        mClosed = true;
        mOpen = false;
        mEnded = true;
        mGoodbye.cancel();
        // The look-up's callback holds this socket, and dropping it lets the socket go without
        // waiting for the name.
        if (mLookUp) mLookUp->Forget();
        Tcp().socket().close(mIgnored);
    }

    // A timer whose handler is already queued can't be cancelled; Turn then stops at mDeaf, which
    // Close and Cut set beforehand.
    void StopRounds() {
        for (auto& r : mRounds)
            if (auto round = r.lock()) round->timer.cancel();
        mRounds.clear();
    }

    struct Round {
        asio::steady_timer timer;
        std::chrono::steady_clock::duration every;
        std::function<bool()> step;
    };
    // The waiting timer's handler keeps a round alive. Once step answers false no timer is set,
    // the round dies, and its entry in mRounds expires.
    void Turn(const std::shared_ptr<Round>& round) {
        if (mDeaf || !round->step()) return;
        round->timer.expires_after(round->every);
        round->timer.async_wait([this, self = Self(), round](error_code e) {
            if (!e) Turn(round);
        });
    }

    void LookUp() {
        mLookUp = NameLookUp::Start(mAddress, [self = Self()](error_code e, std::vector<tcp::endpoint> places) mutable {
            // Moved on, so that the last handle never ends on the other thread.
            auto* s = self.get();
            asio::post(s->mStrand, [s, self = std::move(self), e, places = std::move(places)]() mutable {
                if (!s->Fails(e)) s->Reach(std::move(places));
            });
        });
    }

    void Reach(std::vector<tcp::endpoint> places) {
        auto all = std::make_shared<std::vector<tcp::endpoint>>(std::move(places));
        Tcp().async_connect(*all, [this, self = Self(), all](error_code e, const tcp::endpoint&) {
            if (Fails(e)) return;
            Tcp().socket().set_option(tcp::no_delay(true), mIgnored);
            mWeb.next_layer().Shake([this, self](error_code e) {
                if (!Fails(e)) Shake();
            });
        });
    }

    void Shake() {
        mWeb.binary(true);
        mWeb.read_message_max(4 * FrameHeader::kMostFrame);
        mWeb.async_handshake(fmt::format("{}:{}", mAddress.host, mAddress.port), mAddress.path,
                             [this, self = Self()](error_code e) {
                                 if (Fails(e)) return;
                                 mShaken = true;
                                 // A Close during the handshake has set mDeaf, and the socket must
                                 // not report itself open after that.
                                 mOpen = !mDeaf;
                                 Read();
                             });
    }

    void Read() {
        // Into a text of its own, which then travels on without a copy.
        mIn.clear();
        // The buffer keeps count of what it put into mIn, and the callback takes that text away,
        // so each message needs a new buffer.
        mBuffer.emplace(mIn);
        mWeb.async_read(*mBuffer, [this, self = Self()](error_code e, size_t) {
            if (e == websocket::error::closed) return End();
            if (mClosed && !e) return;  // the goodbye reads on
            if (Fails(e)) return;
            if (!mDeaf) mOnMessage(std::move(mIn));
            if (!mClosed) Read();
        });
    }

    void Write() {
        // The buffer only points at the front's bytes, so the message stays in mOut until the
        // write is done; adding at the back of a deque does not move it.
        mWeb.async_write(asio::buffer(mOut.front()), [this, self = Self()](error_code e, size_t) {
            if (e) return End();
            mOut.pop_front();
            if (!mOut.empty()) return Write();
            if (mClosed) SayGoodbye();
        });
    }

    void SayGoodbye() {
        mWeb.async_close(websocket::close_code::normal, [this, self = Self()](error_code) { End(); });
    }

    const WebAddress mAddress;
    const OnMessage mOnMessage;
    const asio::strand<asio::io_context::executor_type> mStrand;
    std::shared_ptr<NameLookUp> mLookUp;
    asio::steady_timer mGoodbye{mStrand};
    websocket::stream<Wire> mWeb{mStrand, mAddress};
    std::string mIn;
    std::optional<asio::dynamic_string_buffer<char, std::char_traits<char>, std::allocator<char>>> mBuffer;
    std::deque<std::string> mOut;
    std::vector<std::weak_ptr<Round>> mRounds;
    error_code mIgnored;
    bool mShaken = false, mClosed = false;  ///< on the strand; closed: nothing new begins
    std::atomic<bool> mDeaf{false};
};

}  // namespace

// After the scheme, "game:9000/a" gives host game, port 9000 and path /a; "game" alone gives path
// / and port 80, or 443 for wss.
std::optional<WebAddress> WebAddress::Parse(std::string_view url) {
    WebAddress a;
    a.secure = url.starts_with("wss://");
    if (!a.secure && !url.starts_with("ws://")) return {};
    url.remove_prefix(a.secure ? 6 : 5);
    const size_t slash = std::min(url.find('/'), url.size());
    a.path = slash < url.size() ? url.substr(slash) : "/";
    url = url.substr(0, slash);
    const size_t colon = std::min(url.rfind(':'), url.size());
    a.host = url.substr(0, colon);
    a.port = a.secure ? 443 : 80;
    if (colon < url.size()) {
        const char *from = url.data() + colon + 1, *to = url.data() + url.size();
        // An empty port, one above 65535 and trailing characters as in 80x are all refused.
        auto [end, fault] = std::from_chars(from, to, a.port);
        if (fault != std::errc() || end != to) return {};
    }
    const bool sound = std::all_of(a.host.begin(), a.host.end(),
                                   [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '-' || c == '_'; });
    // The path goes into the handshake's request line, where a space or a line break would change
    // the meaning.
    const bool path = std::all_of(a.path.begin(), a.path.end(), [](unsigned char c) { return c > ' ' && c < 0x7f; });
    if (!sound || !path || a.host.empty() || !a.port) return {};
    return a;
}

std::shared_ptr<WebSocketClient> WebSocketClient::Connect(const WebAddress& address, OnMessage onMessage) {
    auto s = std::make_shared<SocketOf>(address, std::move(onMessage));
    NetThread::Get().Add(s);
    s->Start();
    return s;
}

void WebSocketClient::StopAll() {
    NetThread::Get().Stop();
}

}  // namespace cr
