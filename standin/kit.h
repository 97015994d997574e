#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "contracts/codec.h"
#include "contracts/msg_id.h"

/// What every stand-in server is built on. A Host is one thread; the servers on it, all their handlers and timers run
/// there, one at a time, so that what they share needs no locks:
///
///     Host host;
///     Server lobby(host);
///     lobby.On(eMsgId::CMD_C2S_ROLE_LOGIN, [&](const LinkPtr& link, const Frame& ask) {
///         gin::role::LoginLobby login;
///         if (ask.Read(login)) link->Answer(ask, eMsgId::CMD_S2C_ROLE_LOGIN, MakeAnswer(login));
///     });
///     uint16_t port = lobby.Listen();
namespace cr::standin {

class Host {
public:
    enum eClock { eReal, eByHand };
    /// eByHand: timers stand still until Advance. eReal: time passes also while the machine sleeps, which only its date
    /// tells; a test brings its own, in seconds.
    explicit Host(eClock clock = eReal, std::function<double()> date = {});
    ~Host();  ///< after the servers on it
    Host(const Host&) = delete;

    /// Any thread; runs later on the host's thread.
    void Post(std::function<void()> f);
    /// Any thread; returns when it has run. This is how a test looks at what handlers write.
    void Do(const std::function<void()>& f);
    /// Waits until the condition holds. It is looked at on the host's thread after everything that happens there.
    bool WaitFor(std::function<bool()> holds, double mostSeconds = 20);

    double Now() const;  ///< seconds since the start, by the host's clock
    /// The same clock in milliseconds since 1970, as clients reckon them, and in seconds. Whatever the servers date or
    /// compare with a date, they take from here: a test that turns the clock by hand turns the days, too.
    int64_t GetTime() const;
    int64_t GetDate() const { return GetTime() / 1000; }
    uint64_t After(double seconds, std::function<void()> f);
    void Cancel(uint64_t timer);
    void CancelAll();              ///< of servers that have ended
    void Advance(double seconds);  ///< runs what falls due, in order, and returns then

private:
    friend class Server;
    struct State;
    std::unique_ptr<State> mState;
};

struct Frame {
    eMsgId id = eMsgId::None;
    uint32_t session = 0;
    uint16_t error = 0;
    std::string body;

    template <class M>
    [[nodiscard]] bool Read(M& message) const {
        return Decode(body, message);
    }
};

/// The bytes of a frame, header included.
std::string MakeFrame(eMsgId id, std::string_view body, uint32_t session = 0, uint16_t error = 0);

/// One client's WebSocket. Host's thread only. Keep the pointer as long as you like: once the link is gone, sending
/// does nothing.
class Link {
public:
    virtual ~Link() = default;
    virtual const std::string& GetPath() const = 0;  ///< "/logic"
    virtual uint16_t GetPort() const = 0;            ///< of the server
    virtual bool IsOpen() const = 0;
    virtual void Send(const Frame& frame) = 0;
    virtual void SendRaw(std::string message) = 0;  ///< any bytes, as one binary message
    virtual void Close() = 0;                       ///< says goodbye, after what is still to be sent
    virtual void Drop() = 0;                        ///< as if the cable were cut

    void Send(eMsgId id, const google::protobuf::Message& message, uint32_t session = 0, uint16_t error = 0);
    /// With the session of the request, as the servers do.
    void Answer(const Frame& ask, eMsgId id, const google::protobuf::Message& message, uint16_t error = 0) {
        Send(id, message, ask.session, error);
    }

    std::shared_ptr<void> mUser;  ///< whatever the server knows of this client
};
using LinkPtr = std::shared_ptr<Link>;

struct HttpAsk {
    std::string method, path, query, body;  ///< the path without the query
    std::vector<std::pair<std::string, std::string>> headers;
    std::string Header(std::string_view name) const;  ///< case does not matter
};
struct HttpReply {
    int status = 200;
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;
};

/// How a server misbehaves when it is told to.
struct Fault {
    enum eKind {
        eSilent,    ///< does not answer
        eDelay,     ///< answers `seconds` later, and says nothing else on that link until then
        eRefuse,    ///< links: refused; HTTP: status 503. Frames: the answer carries `error` and no body
        eDrop,      ///< cuts the link instead
        eCut,       ///< sends half of it, then cuts the link
        eSplit,     ///< frames only: in two messages
        eJoin,      ///< frames only: in one message with the next frame
        eNonsense,  ///< random bytes instead
    } kind = eSilent;
    int times = 1;  ///< -1: for ever
    double seconds = 0;
    uint16_t error = 5;
};

class Server {
public:
    explicit Server(Host& host);
    ~Server();
    Server(const Server&) = delete;
    /// For good: cuts every link, and no handler runs any more. What handlers write may end after it.
    void Stop();

    /// Loopback only. 0: any free port. Returns the port, 0 when it is taken. A server may listen on several.
    uint16_t Listen(uint16_t port = 0);
    void StopListening();  ///< new clients find nobody; links stay

    using LinkHandler = std::function<void(const LinkPtr&)>;
    using FrameHandler = std::function<void(const LinkPtr&, const Frame&)>;
    using HttpHandler = std::function<HttpReply(const HttpAsk&)>;
    void OnOpen(LinkHandler f);
    void OnClose(LinkHandler f);  ///< however it ended
    void On(eMsgId id, FrameHandler f);
    void OnOther(FrameHandler f);  ///< ids without a handler
    /// A path that ends with "/" also takes everything below it; the longest one wins.
    void OnHttp(std::string path, HttpHandler f);

    /// Each is used up by what it spoils; those for the same thing follow one another.
    void SpoilOpening(Fault f);                 ///< of a link: eSilent, eDelay, eRefuse
    void Spoil(eMsgId id, Fault f);             ///< frames sent under this id
    void SpoilHttp(std::string path, Fault f);  ///< answers to this very path
    void Mend();                                ///< takes back what was not used up

    std::vector<LinkPtr> GetLinks() const;
    void DropAll();

private:
    struct State;
    std::shared_ptr<State> mState;
};

}  // namespace cr::standin
