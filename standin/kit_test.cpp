/*
 * Checks a Host and its Servers from outside, over real loopback sockets, with plain WebSocket and
 * HTTP clients. The test's thread sends and reads while handlers and timers run on the host's
 * thread, so results are looked at through WaitFor or once it or Advance has returned. The
 * fixture's clock is turned by hand, so a delayed answer comes when the test advances the clock,
 * not after a real wait.
 */
#include "standin/kit.h"

#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <boost/beast.hpp>

#include "contracts/common.pb.h"

namespace cr::standin {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

constexpr auto kAsk = eMsgId::CMD_C2S_ROLE_KEEPALIVE, kAnswer = eMsgId::CMD_S2C_ROLE_KEEPALIVE;

/// A plain client that waits for every answer.
struct Caller {
    // Connecting throws, but a failed handshake only leaves its reason in `error`. RefusesLinks
    // tells a refused link from a port where nobody listens by this difference.
    explicit Caller(uint16_t port, const std::string& path = "/logic") {
        beast::get_lowest_layer(web).connect({asio::ip::address_v4::loopback(), port});
        web.binary(true);
        web.handshake("localhost", path, error);
    }
    void Ask(uint32_t session) { web.write(asio::buffer(MakeFrame(kAsk, "", session))); }
    /// One message; empty when the link is gone.
    std::string Read() {
        beast::flat_buffer b;
        web.read(b, error);
        return beast::buffers_to_string(b.data());
    }
    asio::io_context io;
    beast::websocket::stream<tcp::socket> web{io};
    boost::system::error_code error;
};

// The handler always answers with the time 7 and the session it was asked with, so Expected can
// build the very bytes of an answer and tests can compare whole frames.
class KitTest : public testing::Test {
protected:
    void SetUp() override {
        server.On(kAsk, [](const LinkPtr& link, const Frame& ask) {
            gin::common::KeepAliveRsp answer;
            answer.set_client_utc_time(7);
            link->Answer(ask, kAnswer, answer);
        });
        port = server.Listen();
        ASSERT_NE(port, 0);
    }
    static std::string Expected(uint32_t session) {
        gin::common::KeepAliveRsp answer;
        answer.set_client_utc_time(7);
        return MakeFrame(kAnswer, *Encode(answer), session);
    }
    Host host{Host::eByHand};
    // Declared after the host so that it is destroyed first, as a host must outlive its servers.
    Server server{host};
    uint16_t port = 0;
};

TEST_F(KitTest, AnswersFramesHoweverTheyArrive) {
    int opened = 0, closed = 0;
    server.OnOpen([&](auto& link) { opened += link->GetPath() == "/game" && link->GetPort() == port; });
    server.OnClose([&](auto&) { ++closed; });
    Caller c(port, "/game");
    const std::string two = MakeFrame(kAsk, "", 1) + MakeFrame(kAsk, "", 2);
    // Two frames go out as two messages cut at byte 17, wherever the first frame ends. The server
    // has to find the frames in the bytes itself.
    c.web.write(asio::buffer(two.substr(0, 17)));
    c.web.write(asio::buffer(two.substr(17)));
    EXPECT_EQ(c.Read(), Expected(1));
    EXPECT_EQ(c.Read(), Expected(2));
    c.web.close(beast::websocket::close_code::normal);
    EXPECT_TRUE(host.WaitFor([&] { return closed == 1; }));
    EXPECT_EQ(opened, 1);
    EXPECT_TRUE(server.GetLinks().empty());
}

TEST_F(KitTest, SpoilsFramesAsTold) {
    const std::string whole = Expected(1), half = whole.substr(0, whole.size() / 2);
    // What a client reads when only the answer to session 1 is spoiled. eSilent: answer 2 is the
    // first to come. eRefuse: no body, and error 5, the default in Fault. eJoin: answer 1 waits
    // for answer 2 and both make one message. An empty string means that the link has ended.
    struct {
        Fault::eKind kind;
        std::vector<std::string> seen;  // after one request, and a second one
    } cases[] = {
        {Fault::eSilent, {Expected(2)}},
        {Fault::eRefuse, {MakeFrame(kAnswer, "", 1, 5), Expected(2)}},
        {Fault::eDrop, {""}},
        {Fault::eCut, {half, ""}},
        {Fault::eSplit, {half, whole.substr(half.size()), Expected(2)}},
        {Fault::eJoin, {whole + Expected(2)}},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.kind);
        server.Spoil(kAnswer, {.kind = c.kind});
        Caller client(port);
        client.Ask(1);
        // No second request where the link is to end: this write takes no error code and would
        // throw on a cut link.
        if (c.seen.back() != "") client.Ask(2);
        for (auto& message : c.seen) EXPECT_EQ(client.Read(), message);
    }
    server.Spoil(kAnswer, {.kind = Fault::eDelay, .seconds = 3});
    int asked = 0;
    server.On(eMsgId::CMD_C2S_ROLE_MATCH, [&](auto&, auto&) { ++asked; });
    Caller late(port);
    // Sends a marker frame behind the request and waits until it is counted. By then the request
    // before it has been handled and its delay runs; if the clock were advanced sooner, the delay
    // could start too late to fall due. `sent` lasts between calls, so the third call waits for
    // asked == 3.
    auto ask = [&, sent = 0](int number) mutable {
        late.Ask(number);
        late.web.write(asio::buffer(MakeFrame(eMsgId::CMD_C2S_ROLE_MATCH, "")));
        return host.WaitFor([&, all = ++sent] { return asked == all; });
    };
    ASSERT_TRUE(ask(1));
    late.Ask(2);
    host.Advance(3);
    for (int i : {1, 2}) EXPECT_EQ(late.Read(), Expected(i));

    // A cut waits behind what is late.
    server.Spoil(kAnswer, {.kind = Fault::eDelay, .seconds = 3});
    ASSERT_TRUE(ask(1));
    server.Spoil(kAnswer, {.kind = Fault::eCut});
    ASSERT_TRUE(ask(2));
    host.Advance(3);
    for (const std::string& message : {whole, Expected(2).substr(0, half.size()), std::string()})
        EXPECT_EQ(late.Read(), message);
}

TEST_F(KitTest, RefusesLinks) {
    server.SpoilOpening({.kind = Fault::eRefuse});
    EXPECT_TRUE(Caller(port).error);
    EXPECT_FALSE(Caller(port).error);
    server.StopListening();
    // Braces are needed, as `Caller(port);` alone would declare a variable named port. The throw
    // comes from connect, before any handshake.
    EXPECT_THROW(Caller{port}, boost::system::system_error);
}

TEST_F(KitTest, ServesHttp) {
    server.OnHttp("/", [](auto& ask) { return HttpReply{200, "any" + ask.path, {}}; });
    server.OnHttp("/login", [](auto& ask) {
        return HttpReply{200, ask.method + ask.query + ask.body + ask.Header("CMD"), {{"AppCode", "3"}}};
    });
    asio::io_context io;
    tcp::socket socket(io);
    socket.connect({asio::ip::address_v4::loopback(), port});
    beast::flat_buffer buffer;
    boost::system::error_code error;
    auto get = [&](const char* target, const char* origin = "") {
        http::request<http::string_body> ask(http::verb::post, target, 11, "body");
        ask.set("cmd", "1");
        if (*origin) ask.set("Origin", origin);
        ask.prepare_payload();
        http::write(socket, ask, error);
        http::response<http::string_body> answer;
        http::read(socket, buffer, answer, error);
        return answer;
    };
    auto answer = get("/login?a=1");
    EXPECT_EQ(answer.body(), "POSTa=1body1");
    EXPECT_EQ(answer["appcode"], "3");
    EXPECT_EQ(get("/packs/x").body(), "any/packs/x");
    server.SpoilHttp("/login", {.kind = Fault::eRefuse});
    EXPECT_EQ(get("/login").result_int(), 503u);
    server.SpoilHttp("/login", {.kind = Fault::eCut});
    get("/login");
    EXPECT_EQ(error, http::error::partial_message);
    socket.close();
    socket.connect({asio::ip::address_v4::loopback(), port});
    // The buffer outlives each read, and bytes left from the old connection would be taken for the
    // start of the next reply.
    buffer.clear();
    EXPECT_EQ(get("/login", "http://some.page").result_int(), 403u);
}

TEST(Host, TurnsItsClockByHand) {
    Host host(Host::eByHand);
    std::string order;
    host.After(2, [&] { order += 'b'; });
    host.After(1, [&] {
        order += 'a';
        host.After(0.5, [&] { order += fmt::format("({})", host.Now()); });
    });
    const uint64_t never = host.After(1, [&] { order += 'x'; });
    host.Cancel(never);
    host.Advance(0.9);
    EXPECT_EQ(order, "");
    // Goes from 0.9 to 5.9 and runs a at 1, the timer that a sets at 1.5, and b at 2. Inside a
    // timer Now() is its due time, hence 1.5 and not 5.9.
    host.Advance(5);
    host.After(1, [&] { order += 'x'; });
    host.CancelAll();
    host.Advance(5);
    EXPECT_EQ(order, "a(1.5)b");

    Host real;
    bool rang = false;
    real.After(0.001, [&] { rang = true; });
    EXPECT_TRUE(real.WaitFor([&] { return rang; }));
    EXPECT_FALSE(real.WaitFor([] { return false; }, 0.001));
}

TEST(Host, CountsTheTimeThatTheMachineSleeps) {
    std::atomic<double> date = 1'000'000;
    Host host(Host::eReal, [&] { return date.load(); });
    bool isMorning = false;
    host.After(8 * 3600, [&] { isMorning = true; });
    // Nine hours pass by the date alone, which must be enough to set off the timer of eight.
    date = date + 9 * 3600;
    EXPECT_TRUE(host.WaitFor([&] { return isMorning; }));
    date = 0;
    EXPECT_GE(host.Now(), 9 * 3600 - 1) << "a date that is put back stops no timer";
}

}  // namespace
}  // namespace cr::standin
