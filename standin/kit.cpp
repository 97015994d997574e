/*
 * Runs an event loop with timers on a thread of its own, and on it a loopback server for HTTP and
 * WebSocket that can spoil its answers on request. Server's methods reach their state through
 * Host::Do, so handlers and callers don't touch it at once. A connection starts as Plain; an
 * upgrade moves its stream into a Web, which cuts the incoming bytes into frames and hands them to
 * the handler of their id. Before something is sent, Take looks for a fault that is queued for it.
 * Pending callbacks hold shared pointers, and these keep connections alive.
 */
#include "standin/kit.h"

#include <atomic>
#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <chrono>
#include <cmath>
#include <deque>
#include <future>
#include <list>
#include <random>
#include <thread>

namespace cr::standin {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using boost::system::error_code;

// The header is the id in 2 bytes, the size of the whole frame in 4, the error in 2 and the
// session in 4, highest byte first.
constexpr size_t kHeader = 12;
constexpr size_t kMostFrame = 1 << 20;

// Reads highest byte first: the bytes 1 and 2 give 258. The caller makes sure that at + size lies
// within the bytes. The cast keeps a byte from 0x80 on from turning negative.
uint32_t Number(std::string_view bytes, size_t at, int size) {
    uint32_t v = 0;
    for (int i = 0; i < size; ++i) v = v << 8 | static_cast<uint8_t>(bytes[at + i]);
    return v;
}

std::string Nonsense(size_t size) {
    static std::mt19937 random(7);  // the same in every run
    std::string s(size, 0);
    for (char& c : s) c = static_cast<char>(random());
    return s;
}

}  // namespace

// --- Host

struct Host::State {
    struct Waiting {
        std::function<bool()> holds;
        std::promise<void> done;
    };
    struct Timer {
        uint64_t id;
        std::function<void()> run;
    };

    asio::io_context io{1};
    // Without this guard run_one would return 0 as soon as nothing is pending, and the thread
    // would end.
    asio::executor_work_guard<asio::io_context::executor_type> work{io.get_executor()};
    asio::steady_timer next{io};
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    std::function<double()> date;
    double firstDate = 0;
    std::atomic<double> slept{0};
    bool byHand;
    // Atomic like slept, because Now may be called from other threads.
    std::atomic<double> handTime{0};
    // Sorted by due time. Timers due at the same time are all kept and run in the order in which
    // they were added.
    std::multimap<double, Timer> timers;
    uint64_t lastTimer = 0;
    std::list<Waiting> waiting;
    std::thread thread;

    /// Follows the date forwards, never back.
    double Now() {
        if (byHand) return handTime;
        const double passed = date() - firstDate;
        const double awake = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        // If the date has moved 3610 seconds and the steady clock only 10, 3600 were slept and Now
        // gives 3610. A date set back leaves slept as it was, so time doesn't jump back with it.
        if (passed - awake > slept) slept = passed - awake;
        return awake + slept;
    }

    // Looks at the waiting conditions after each handler, on this thread, so they may read
    // whatever handlers change. A change made outside a handler is noticed only after the next
    // one. Stopping the io_context ends the loop.
    void Run() {
        while (io.run_one()) {
            for (auto i = waiting.begin(); i != waiting.end();) {
                if (i->holds()) {
                    i->done.set_value();
                    i = waiting.erase(i);
                } else {
                    ++i;
                }
            }
        }
    }

    // Each timer is taken out before it runs, since it may add or cancel others. By hand, the
    // clock stands at the timer's due time meanwhile: when Advance(10) starts at 0, a timer at 3
    // that asks for another 3 seconds gets it at 6, in the same call.
    void RunDue(double until) {
        while (!timers.empty() && timers.begin()->first <= until) {
            if (byHand) handTime = std::max(handTime.load(), timers.begin()->first);
            auto run = std::move(timers.begin()->second.run);
            timers.erase(timers.begin());
            run();
        }
    }

    void Watch() {
        if (byHand || timers.empty()) return;
        // Waking at least once a second lets Now look at the date again, so timers that came due
        // during a sleep don't wait for the steady clock.
        const double wait = std::min(timers.begin()->first - Now(), 1.);  // the machine may sleep meanwhile
        // Setting a new expiry cancels the wait before it, whose handler then gets an error and
        // returns, so only one chain of waits goes on. Rounding up keeps it from waking just
        // before the timer is due.
        next.expires_after(std::chrono::ceil<std::chrono::steady_clock::duration>(std::chrono::duration<double>(wait)));
        next.async_wait([this](error_code e) {
            if (e) return;
            RunDue(Now());
            Watch();
        });
    }
};

Host::Host(eClock clock, std::function<double()> date) : mState(std::make_unique<State>()) {
    using namespace std::chrono;
    mState->date = date ? date : [] { return duration<double>(system_clock::now().time_since_epoch()).count(); };
    mState->firstDate = mState->date();
    mState->byHand = clock == eByHand;
    // Started last, because the thread uses the state at once. It has only a bare pointer, which
    // the join in the destructor keeps valid.
    mState->thread = std::thread([s = mState.get()] { s->Run(); });
}

// Handlers still queued are dropped without running. The host mustn't be destroyed on its own
// thread, which can't join itself.
Host::~Host() {
    mState->io.stop();
    mState->thread.join();
}

void Host::Post(std::function<void()> f) {
    asio::post(mState->io, std::move(f));
}

void Host::Do(const std::function<void()>& f) {
    // On the host's own thread, waiting for a posted call would block the loop that has to run it.
    // So handlers may use everything here that goes through Do.
    if (std::this_thread::get_id() == mState->thread.get_id()) return f();
    std::promise<void> done;
    Post([&] {
        f();
        done.set_value();
    });
    done.get_future().wait();
}

// Must be called from another thread, as it blocks. The posted insertion is itself a handler, so
// Run checks the condition right after it, and one that already holds is met at once.
bool Host::WaitFor(std::function<bool()> holds, double mostSeconds) {
    std::future<void> done;
    std::list<State::Waiting>::iterator place;
    Do([&] {
        place = mState->waiting.insert(mState->waiting.end(), {std::move(holds), {}});
        done = place->done.get_future();
    });
    if (done.wait_for(std::chrono::duration<double>(mostSeconds)) == std::future_status::ready) return true;
    bool late = true;
    Do([&] {
        // The condition may have come true between the timeout and this call. Then Run has already
        // erased the entry, place is no longer valid, and the answer is true.
        if (done.wait_for(std::chrono::seconds(0)) == std::future_status::ready) return;
        mState->waiting.erase(place);
        late = false;
    });
    return late;
}

double Host::Now() const {
    return mState->Now();
}

// Milliseconds: with a first date of 1000.7 and Now at 2.25 it gives 1002250.
int64_t Host::GetTime() const {
    // From a whole second on: turned by hand, it shows the same fractions in every run.
    return static_cast<int64_t>((std::floor(mState->firstDate) + Now()) * 1000);
}

// Ids start at 1. The new timer may be the earliest, so Watch sets the wait anew; with a clock
// turned by hand, f runs only in a later Advance, even for 0 seconds.
uint64_t Host::After(double seconds, std::function<void()> f) {
    uint64_t id = 0;
    Do([&] {
        id = ++mState->lastTimer;
        mState->timers.insert({Now() + seconds, {id, std::move(f)}});
        mState->Watch();
    });
    return id;
}

// A timer that has already run is no longer in the map, and nothing happens.
void Host::Cancel(uint64_t timer) {
    Do([&] { std::erase_if(mState->timers, [&](auto& t) { return t.second.id == timer; }); });
}

void Host::CancelAll() {
    // The old timers are destroyed when the map is already empty, so whatever their functions
    // release finds it in order.
    Do([&] { std::exchange(mState->timers, {}); });
}

void Host::Advance(double seconds) {
    Do([&] {
        // The goal is fixed first, because RunDue moves handTime on the way. Afterwards the clock
        // is put there even if the last timer was earlier.
        const double until = mState->handTime + seconds;
        mState->RunDue(until);
        mState->handTime = until;
    });
}

// --- Frames

std::string MakeFrame(eMsgId id, std::string_view body, uint32_t session, uint16_t error) {
    std::string s;
    s.reserve(kHeader + body.size());
    // Writes the highest byte first, as Number reads it: put(258, 2) adds 1 and 2.
    auto put = [&](uint32_t v, int size) {
        while (size--) s += static_cast<char>(v >> 8 * size);
    };
    put(static_cast<uint32_t>(id), 2);
    put(static_cast<uint32_t>(kHeader + body.size()), 4);
    put(error, 2);
    put(session, 4);
    return s.append(body);
}

void Link::Send(eMsgId id, const google::protobuf::Message& message, uint32_t session, uint16_t error) {
    // A message that can't be encoded isn't sent, and the caller isn't told.
    if (auto body = Encode(message)) Send(Frame{id, session, error, std::move(*body)});
}

std::string HttpAsk::Header(std::string_view name) const {
    for (auto& [key, value] : headers)
        if (beast::iequals(key, {name.data(), name.size()})) return value;
    return {};
}

// --- Server

struct Server::State : std::enable_shared_from_this<State> {
    explicit State(Host& host) : host(host) {}

    struct Peer {
        virtual ~Peer() = default;
        virtual void Cut() = 0;
    };
    class Web;
    class Plain;
    template <class K>
    using Faults = std::map<K, std::deque<Fault>>;

    Host& host;
    // Callbacks can outlive the Server because they share this state. After Stop they see false
    // here and leave its handlers alone.
    bool alive = true;
    std::vector<std::shared_ptr<tcp::acceptor>> acceptors;
    // Weak, so that a connection ends with its last callback. An unanswered one has no callback
    // left, which is why silent holds it strongly.
    std::vector<std::weak_ptr<Peer>> peers;
    std::vector<std::shared_ptr<Peer>> silent;  // kept open, never answered
    std::vector<LinkPtr> links;

    LinkHandler onOpen, onClose;
    std::map<eMsgId, FrameHandler> onFrame;
    FrameHandler onOther;
    std::map<std::string, HttpHandler> onHttp;
    std::deque<Fault> openFaults;
    Faults<eMsgId> frameFaults;
    Faults<std::string> httpFaults;

    asio::io_context& Io() { return host.mState->io; }

    static std::optional<Fault> Take(std::deque<Fault>& faults) {
        if (faults.empty()) return {};
        Fault f = faults.front();
        // A fault with times 2 spoils two messages and is then removed, so the next in the queue
        // has its turn. With 0 or less it stays until Mend.
        if (f.times > 0 && --faults.front().times == 0) faults.pop_front();
        return f;
    }
    template <class K>
    static std::optional<Fault> Take(Faults<K>& faults, const K& key) {
        auto i = faults.find(key);
        return i == faults.end() ? std::nullopt : Take(i->second);
    }

    void Accept(std::shared_ptr<tcp::acceptor> a);
    // Closing an acceptor ends its pending accept with an error, and so its chain. Connections
    // already made stay open.
    void Deafen() {
        for (auto& a : acceptors) a->close();
        acceptors.clear();
    }
    // A path that ends in a slash also serves everything below it, and the longest match wins:
    // with "/" and "/img/", "/img/a" goes to the second.
    const HttpHandler* FindHttp(const std::string& path) const {
        const HttpHandler* best = nullptr;
        size_t length = 0;
        for (auto& [at, handler] : onHttp)
            if ((path == at || (at.ends_with('/') && path.starts_with(at))) && at.size() >= length) {
                best = &handler;
                length = at.size();
            }
        return best;
    }
    void CutAll() {
        // The list is taken away first, since Cut can call onClose, whose handler may come back
        // here.
        auto walk = std::exchange(peers, {});
        silent.clear();
        for (auto& p : walk)
            if (auto peer = p.lock()) peer->Cut();
    }
};

/// An upgraded connection.
class Server::State::Web : public Link, public Peer, public std::enable_shared_from_this<Web> {
public:
    Web(std::shared_ptr<State> server, beast::tcp_stream stream, std::string path)
        : mServer(std::move(server)), mWeb(std::move(stream)), mPath(std::move(path)) {
        error_code e;
        // Read now, because a closed socket couldn't tell its port any more.
        mPort = beast::get_lowest_layer(mWeb).socket().local_endpoint(e).port();
        mWeb.binary(true);
        // One WebSocket message may carry several frames, so it may be larger than a single frame.
        mWeb.read_message_max(4 * kMostFrame);
    }

    void Open(const http::request<http::string_body>& ask) {
        mWeb.async_accept(ask, [self = shared_from_this()](error_code e) {
            if (e || !self->mServer->alive) return;
            self->mOpen = true;
            self->mServer->links.push_back(self);
            // The link is listed and announced before the first read, so onOpen comes before any
            // of its frames.
            if (self->mServer->onOpen) self->mServer->onOpen(self);
            self->Read();
        });
    }

    const std::string& GetPath() const override { return mPath; }
    uint16_t GetPort() const override { return mPort; }
    bool IsOpen() const override { return mOpen; }

    void Send(const Frame& frame) override {
        std::string bytes = MakeFrame(frame.id, frame.body, frame.session, frame.error);
        auto fault = Take(mServer->frameFaults, frame.id);
        if (!fault) return SendRaw(std::move(bytes));
        switch (fault->kind) {
            case Fault::eSilent:
                break;
            case Fault::eDelay:
                SendLate(std::move(bytes), fault->seconds);
                break;
            case Fault::eRefuse:
                SendRaw(MakeFrame(frame.id, {}, frame.session, fault->error));
                break;
            case Fault::eDrop:
                Drop();
                break;
            case Fault::eCut:
                SendRaw(bytes.substr(0, bytes.size() / 2));
                // Set after SendRaw, which refuses everything once this is true. Write drops the
                // connection when the half frame is out.
                mDropWhenSent = true;
                break;
            case Fault::eSplit:
                SendRaw(bytes.substr(0, bytes.size() / 2));
                SendRaw(bytes.substr(bytes.size() / 2));
                break;
            case Fault::eJoin:
                // Nothing goes out yet; the next SendRaw puts these bytes in front of its own, and
                // both arrive as one message.
                mHeld += bytes;
                break;
            case Fault::eNonsense:
                SendRaw(Nonsense(bytes.size()));
                break;
        }
    }

    /// What follows waits behind it: a link keeps the order.
    void SendLate(std::string message, double seconds) {
        // Only the first late message starts a timer. Another delay in the meantime joins it, and
        // its own seconds don't count.
        if (!mLate) {
            mLate.emplace();
            mServer->host.After(seconds, [self = shared_from_this()] {
                const auto late = std::exchange(self->mLate, {});
                // Both marks are taken off before sending: with mLate set SendRaw would queue the
                // messages again, with mDropWhenSent it would refuse them. After a delay and then
                // a cut, the late frame goes out, then the half one, and then the connection
                // drops.
                const bool isLast = std::exchange(self->mDropWhenSent, false);
                for (auto& m : *late) self->SendRaw(m);
                self->mDropWhenSent = isLast;
            });
        }
        mLate->push_back(std::move(message));
    }

    void SendRaw(std::string message) override {
        if (!mOpen || mClosing || mDropWhenSent) return;
        if (mLate) return mLate->push_back(std::move(message));
        mOut.push_back(std::exchange(mHeld, {}) + message);
        // A stream takes one write at a time. The message being written stays in front of the
        // queue, so a size of 1 means that none is under way; otherwise Write goes on by itself.
        if (mOut.size() == 1) Write();
    }

    void Close() override {
        // Refuses further messages, but those in the queue still go out, and Write says goodbye
        // after the last.
        if (!mOpen || std::exchange(mClosing, true)) return;
        if (mOut.empty()) SayGoodbye();
    }
    // Ends without a closing handshake and reports it at once. The pending read then fails and
    // calls End again, which does nothing.
    void Drop() override {
        error_code ignored;
        beast::get_lowest_layer(mWeb).socket().close(ignored);
        End();
    }
    void Cut() override { Drop(); }

private:
    void Read() {
        mWeb.async_read(mIn, [self = shared_from_this()](error_code e, size_t) {
            if (e) return self->End();
            // Messages and frames needn't match: a frame may be spread over several messages, so
            // the bytes are gathered first.
            self->mBytes += beast::buffers_to_string(self->mIn.data());
            self->mIn.clear();
            if (self->Handle()) self->Read();
        });
    }

    bool Handle() {
        // Takes out every complete frame: 30 bytes may be one of 12 and one of 18. A handler may
        // drop the link, so mOpen is asked again each time.
        while (mOpen && mBytes.size() >= kHeader) {
            const size_t size = Number(mBytes, 2, 4);
            // The size includes the header. With a wrong one the start of the next frame is
            // unknown, so the connection can't go on; a size below 12 would also underflow in the
            // subtraction below.
            if (size < kHeader || size > kMostFrame) {
                Drop();
                return false;
            }
            if (mBytes.size() < size) break;
            Frame f{static_cast<eMsgId>(Number(mBytes, 0, 2)), Number(mBytes, 8, 4),
                    static_cast<uint16_t>(Number(mBytes, 6, 2)), mBytes.substr(kHeader, size - kHeader)};
            mBytes.erase(0, size);
            auto i = mServer->onFrame.find(f.id);
            // A copy, because the handler may register another for this id while it runs.
            auto handler = i == mServer->onFrame.end() ? mServer->onOther : i->second;
            if (handler) handler(shared_from_this(), f);
        }
        return mOpen;
    }

    void Write() {
        mWeb.async_write(asio::buffer(mOut.front()), [self = shared_from_this()](error_code e, size_t) {
            if (e) return self->End();
            self->mOut.pop_front();
            if (!self->mOut.empty()) return self->Write();
            if (self->mDropWhenSent) return self->Drop();
            if (self->mClosing) self->SayGoodbye();
        });
    }

    void SayGoodbye() {
        mWeb.async_close(websocket::close_code::normal, [self = shared_from_this()](error_code) { self->End(); });
    }

    void End() {
        // Several ways lead here, but onClose hears of a link once, and not at all if it was never
        // open.
        if (!std::exchange(mOpen, false)) return;
        // The list may hold one of the last references, so this one keeps the link alive for
        // onClose.
        LinkPtr self = shared_from_this();
        std::erase(mServer->links, self);
        if (mServer->alive && mServer->onClose) mServer->onClose(self);
    }

    std::shared_ptr<State> mServer;
    websocket::stream<beast::tcp_stream> mWeb;
    std::string mPath;
    uint16_t mPort = 0;
    beast::flat_buffer mIn;
    std::string mBytes, mHeld;
    std::optional<std::vector<std::string>> mLate;
    std::deque<std::string> mOut;
    bool mOpen = false, mClosing = false, mDropWhenSent = false;
};

/// A connection that speaks HTTP, until it asks for more.
class Server::State::Plain : public Peer, public std::enable_shared_from_this<Plain> {
public:
    Plain(std::shared_ptr<State> server, tcp::socket socket) : mServer(std::move(server)), mStream(std::move(socket)) {}

    void Cut() override {
        error_code ignored;
        mStream.socket().close(ignored);
    }

    void Read() {
        // A parser is good for one request. The buffer stays, as it may already hold the start of
        // the next.
        mParser.emplace();
        mParser->body_limit(64u << 20);
        http::async_read(mStream, mBuffer, *mParser, [self = shared_from_this()](error_code e, size_t) {
            if (!e && self->mServer->alive) self->Handle(self->mParser->release());
        });
    }

private:
    using Ask = http::request<http::string_body>;

    void Handle(Ask ask) {
        // Only browsers name an origin: some web page wants to command the servers of whoever looks at it.
        if (ask.count(http::field::origin)) return Answer({403, "", {}}, false, false);
        if (websocket::is_upgrade(ask)) return Upgrade(std::move(ask));
        HttpAsk a;
        a.method = std::string(ask.method_string());
        std::string target(ask.target());
        const size_t mark = target.find('?');
        a.path = target.substr(0, mark);
        // For "/a?x=1" the path is "/a" and the query "x=1".
        if (mark != target.npos) a.query = target.substr(mark + 1);
        a.body = std::move(ask.body());
        for (auto& field : ask) a.headers.emplace_back(field.name_string(), field.value());

        auto handler = mServer->FindHttp(a.path);
        // Called through a copy, since it may replace itself with OnHttp.
        HttpReply reply = handler ? HttpHandler(*handler)(a) : HttpReply{404, "not found", {}};
        const bool bodyless = ask.method() == http::verb::head;
        // Taken after the handler has run: a spoiled answer doesn't undo what the request did,
        // just as when a reply gets lost on its way.
        auto fault = Take(mServer->httpFaults, a.path);
        if (!fault) return Answer(reply, ask.keep_alive(), bodyless);
        switch (fault->kind) {
            case Fault::eSilent:
                mServer->silent.push_back(shared_from_this());
                break;
            case Fault::eDelay:
                mServer->host.After(fault->seconds, [self = shared_from_this(), reply, keep = ask.keep_alive(),
                                                     bodyless] { self->Answer(reply, keep, bodyless); });
                break;
            case Fault::eRefuse:
                Answer({503, "", {}}, ask.keep_alive(), bodyless);
                break;
            case Fault::eCut:
                Answer(reply, false, bodyless, true);
                break;
            case Fault::eNonsense:
                reply.body = Nonsense(reply.body.size());
                Answer(reply, ask.keep_alive(), bodyless);
                break;
            default:
                // The kinds that make sense only for frames close the connection without an
                // answer.
                Cut();
        }
    }

    void Upgrade(Ask ask) {
        // Keeps its own copy of the request, as a delay may run it after Upgrade has returned. It
        // moves the stream away, so this object can't be used for the connection afterwards.
        auto open = [self = shared_from_this(), ask] {
            if (!self->mServer->alive) return;
            auto web = std::make_shared<Web>(self->mServer, std::move(self->mStream), std::string(ask.target()));
            self->mServer->peers.push_back(web);
            web->Open(ask);
        };
        auto fault = Take(mServer->openFaults);
        if (!fault) return open();
        if (fault->kind == Fault::eSilent)
            mServer->silent.push_back(shared_from_this());
        else if (fault->kind == Fault::eDelay)
            mServer->host.After(fault->seconds, open);
        else
            Cut();
    }

    void Answer(const HttpReply& reply, bool keep, bool bodyless, bool half = false) {
        auto answer = std::make_shared<http::response<http::string_body>>(static_cast<http::status>(reply.status), 11);
        for (auto& [name, value] : reply.headers) answer->set(name, value);
        answer->keep_alive(keep);
        // Tells the full length even without a body, as an answer to HEAD should.
        answer->content_length(reply.body.size());
        if (!bodyless) answer->body() = reply.body;
        if (half) {
            // The length promises more than comes.
            auto text = std::make_shared<std::string>(ToText(*answer));
            // Rounded up so that a body of one byte is cut too: of 5 bytes 3 are missing, and an
            // empty body loses nothing.
            text->resize(text->size() - (reply.body.size() + 1) / 2);
            asio::async_write(mStream, asio::buffer(*text),
                              [self = shared_from_this(), text](error_code, size_t) { self->Cut(); });
            return;
        }
        http::async_write(mStream, *answer, [self = shared_from_this(), answer, keep](error_code e, size_t) {
            if (e || !keep) return self->Cut();
            // The next request is read only when this answer is out, so answers keep the order of
            // the requests.
            self->Read();
        });
    }

    static std::string ToText(const http::response<http::string_body>& r) {
        std::ostringstream s;
        s << r;
        return s.str();
    }

    std::shared_ptr<State> mServer;
    beast::tcp_stream mStream;
    beast::flat_buffer mBuffer;
    std::optional<http::request_parser<http::string_body>> mParser;
};

void Server::State::Accept(std::shared_ptr<tcp::acceptor> a) {
    a->async_accept([this, self = shared_from_this(), a](error_code e, tcp::socket socket) {
        if (e || !a->is_open()) return;
        error_code ignored;
        socket.set_option(tcp::no_delay(true), ignored);
        // Forgets the connections that are gone, or the list would grow with each new one.
        std::erase_if(peers, [](auto& p) { return p.expired(); });
        auto peer = std::make_shared<Plain>(self, std::move(socket));
        peers.push_back(peer);
        peer->Read();
        Accept(a);
    });
}

Server::Server(Host& host) : mState(std::make_shared<State>(host)) {}

// Stop goes through the host's thread, so the Host has to outlive the Server.
Server::~Server() {
    Stop();
}

void Server::Stop() {
    mState->host.Do([&] {
        // Comes first, so that cutting the links no longer calls onClose.
        mState->alive = false;
        mState->Deafen();
        mState->CutAll();
        mState->links.clear();
    });
}

// With port 0 the system chooses a free one. The result is the real port, or 0 if listening
// failed.
uint16_t Server::Listen(uint16_t port) {
    uint16_t got = 0;
    mState->host.Do([&] {
        try {
            auto a = std::make_shared<tcp::acceptor>(mState->Io(),
                                                     tcp::endpoint(asio::ip::address_v4::loopback(), port), true);
            got = a->local_endpoint().port();
            mState->acceptors.push_back(a);
            mState->Accept(a);
        } catch (const boost::system::system_error&) {
        }
    });
    return got;
}

void Server::StopListening() {
    mState->host.Do([&] { mState->Deafen(); });
}

void Server::OnOpen(LinkHandler f) {
    mState->host.Do([&] { mState->onOpen = std::move(f); });
}
void Server::OnClose(LinkHandler f) {
    mState->host.Do([&] { mState->onClose = std::move(f); });
}
void Server::On(eMsgId id, FrameHandler f) {
    mState->host.Do([&] { mState->onFrame[id] = std::move(f); });
}
void Server::OnOther(FrameHandler f) {
    mState->host.Do([&] { mState->onOther = std::move(f); });
}
void Server::OnHttp(std::string path, HttpHandler f) {
    mState->host.Do([&] { mState->onHttp[std::move(path)] = std::move(f); });
}
void Server::SpoilOpening(Fault f) {
    mState->host.Do([&] { mState->openFaults.push_back(f); });
}
void Server::Spoil(eMsgId id, Fault f) {
    mState->host.Do([&] { mState->frameFaults[id].push_back(f); });
}
void Server::SpoilHttp(std::string path, Fault f) {
    mState->host.Do([&] { mState->httpFaults[std::move(path)].push_back(f); });
}
void Server::Mend() {
    mState->host.Do([&] {
        mState->openFaults.clear();
        mState->frameFaults.clear();
        mState->httpFaults.clear();
    });
}

// Returns a copy, so the caller can walk through it while links come and go on the host's thread.
std::vector<LinkPtr> Server::GetLinks() const {
    std::vector<LinkPtr> links;
    mState->host.Do([&] { links = mState->links; });
    return links;
}

// Cuts the connections but keeps listening, so clients can connect again.
void Server::DropAll() {
    mState->host.Do([&] { mState->CutAll(); });
}

}  // namespace cr::standin
