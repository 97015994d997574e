#include <google/protobuf/message.h>
#include <gtest/gtest.h>

#include "contracts/account.pb.h"
#include "contracts/common.pb.h"
#include "core/xlua_mgr.h"
#include "engine/script.h"
#include "engine/store.h"
#include "net/net_test.h"

namespace cr {
namespace {

using standin::Fault;
using standin::HttpAsk;
using standin::HttpReply;

constexpr eMsgId kAccountLogin = eMsgId::CMD_C2S_ACCOUNT_LOGIN, kPing = eMsgId::CMD_C2S_ACCOUNT_PING;

class LoginServerTest : public NetTest, public IMsg {
protected:
    NetMgr& hub = *NetMgr::Instance();
    std::string answers;
    std::vector<HttpAsk> asked;
    int64_t gaveUp = 0;

    LoginServerTest() {
        SetConnectType(GameEnter::eLocalSelf);
        // The reply repeats the request's cmd and session, so the text in answers shows which
        // request it belongs to.
        server.OnHttp("/loginsvr", [this](const HttpAsk& ask) {
            asked.push_back(ask);
            return HttpReply{200, "body" + ask.Header("cmd"), {{"AppCode", "3"}, {"session", ask.Header("sessionID")}}};
        });
        for (eMsgId id : {kAccountLogin, kPing})
            hub.RegistHandle(id, [this](const S2CMsgData& d) {
                // One entry reads id, colon, error code, body: the log-in's reply becomes
                // "1:3body1 ". A session of 0 is spelled out, as that is what a missing header
                // turns into.
                answers += fmt::format("{}:{}{}{} ", static_cast<int>(d.ms), d.errorCode, d.Bytes(),
                                       d.session ? "" : " without session");
            });
        MsgMgr::Instance()->Regist(eMsg::eHttpSendTimeOut, this);
    }
    ~LoginServerTest() override {
        // The server's handler writes into this fixture, so it is stopped before the members go.
        server.Stop();
        MsgMgr::Instance()->UnRegist(eMsg::eHttpSendTimeOut, this);
    }
    bool HandleMsg(int, eMsg, const Extra& extra) override {
        // The event carries the message id, which is not 0 for the log-in, so a nonzero value also
        // tells that the event came.
        gaveUp = extra.Number();
        return false;
    }
    // Waits until at least n requests have arrived at /loginsvr. The list is read inside host.Do
    // because the server's handler fills it.
    bool Asked(size_t n) {
        return Until([&] {
            bool is = false;
            host.Do([&] { is = asked.size() >= n; });
            return is;
        });
    }
    void SendLogin() {
        gin::account::Login login;
        // A recognisable text, so that a test can search the log for it.
        login.set_token("a secret");
        hub.SendHttpRequest(kAccountLogin, login, true);
    }
};

TEST_F(LoginServerTest, AnswersComeToTheHandlersInTheOrderOfTheRequests) {
    // Holds back the log-in's reply, so that the ping's is ready first and has to wait behind it
    // in the queue.
    server.SpoilHttp("/loginsvr", {.kind = Fault::eDelay, .seconds = 1});
    SendLogin();
    ASSERT_TRUE(Asked(1));
    hub.SendHttpRequest(kPing, gin::common::EmptyMessage(), false);
    ASSERT_TRUE(Asked(2));
    // Long enough for the ping's reply, yet well below the five seconds after which the log-in
    // would be sent again.
    Wait(0.5);
    EXPECT_EQ(answers, "");
    EXPECT_TRUE(MsgHideView::IsShowing());
    host.Advance(1);
    ASSERT_TRUE(Until([&] { return answers == "1:3body1 2:3body2 "; })) << answers;
    Frame();
    EXPECT_FALSE(MsgHideView::IsShowing());
    EXPECT_EQ(asked[0].method, "POST");
    gin::account::Login login;
    EXPECT_TRUE(Decode(asked[0].body, login));
    EXPECT_EQ(login.token(), "a secret");
    // An EmptyMessage encodes to no bytes, and without a body the request stays a GET.
    EXPECT_EQ(asked[1].method, "GET");
    // The token may travel in the body but must not turn up in the log.
    EXPECT_EQ(log.All().find("a secret"), std::string::npos);
}

TEST_F(LoginServerTest, GivesUpAfterTheThirdSilence) {
    server.SpoilHttp("/loginsvr", {.kind = Fault::eSilent, .times = -1});
    SendLogin();
    for (int n = 1; n <= 3; ++n) {
        ASSERT_TRUE(Asked(static_cast<size_t>(n)));
        const double start = Now();
        // The first two silences each log a numbered resend; the third logs the failure.
        const std::string line =
            n < 3 ? fmt::format("CMD_C2S_ACCOUNT_LOGIN:消息尝试{}次", n) : "CMD_C2S_ACCOUNT_LOGIN:消息发送失败,尝试2次";
        while (log.All().find(line) == std::string::npos && Now() < start + 20) Frame(0.1);
        // Before the n-th time-out there have been n - 1 resends, so the limit is 5 + (n - 1): 5,
        // 6 and 7 seconds.
        EXPECT_NEAR(Now() - start, 4 + n, 0.15);
        EXPECT_EQ(gaveUp != 0, n == 3);
    }
    EXPECT_EQ(gaveUp, static_cast<int64_t>(kAccountLogin));
    EXPECT_FALSE(MsgHideView::IsShowing());
    server.Mend();
    // The abandoned request must have left the queue, or this one would be stuck behind it.
    SendLogin();
    ASSERT_TRUE(Until([&] { return answers == "1:3body1 "; }));
}

TEST_F(LoginServerTest, KnowsAnAnswerWhenItSeesOne) {
    // An empty expected answer means that the reply must be passed over and the request sent
    // again. 70000 is such a case because it does not fit the 16 bits of an error code.
    struct {
        HttpReply reply;
        const char* answer;
    } cases[] = {
        {{200, "x", {{"AppCode", "0"}}}, "1:0x without session "},
        {{200, "", {{"AppCode", "162"}}}, "1:162 without session "},
        {{200, "", {{"AppCode", "0"}}}, ""},
        {{200, "<html>Welcome to the airport", {}}, ""},
        {{200, "x", {{"AppCode", "70000"}}}, ""},
        {{500, "x", {{"AppCode", "0"}}}, ""},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.reply.body);
        answers.clear();
        bool first = true;
        int served = 0;
        server.OnHttp("/loginsvr", [&](auto&) {
            ++served;
            // The first request gets the reply under test, later ones a good reply, so a
            // passed-over case still ends with an answer.
            return std::exchange(first, false) ? c.reply : HttpReply{200, "again", {{"AppCode", "0"}}};
        });
        SendLogin();
        // Just past the first limit of five seconds, so exactly one resend is due.
        if (!*c.answer) Wait(5.2);
        ASSERT_TRUE(Until([&] { return !answers.empty(); }));
        EXPECT_EQ(answers, *c.answer ? c.answer : "1:0again without session ");
        // One request served shows that the reply was taken, two that it was passed over.
        host.Do([&] { EXPECT_EQ(served, *c.answer ? 1 : 2); });
    }
    server.Stop();
}

TEST_F(LoginServerTest, TheFastestIsChosenAndForgottenWhenItFails) {
    Store& store = engine->GetStore();
    standin::Server closed(host);
    // Listening and then stopping yields a port on which nobody answers, so connections to it are
    // refused.
    const uint16_t dead = closed.Listen();
    closed.StopListening();
    // 1 refuses at once, 2 is slow, 3 answers, 4 answers but has a larger handicap, 5 is somebody else by now.
    const std::string rows = fmt::format(R"(
        local urls = {{ "http://127.0.0.1:{0}/", "http://127.0.0.1:{1}/slow", "http://127.0.0.1:{1}/loginsvr",
                        "http://127.0.0.1:{1}/loginsvr", "http://127.0.0.1:{1}/parked" }}
        function server_ip:GetKeys() return {{ 1, 2, 3, 4, 5 }} end
        function server_ip:ContainKey_int(id) return urls[id] ~= nil end
        function server_ip:GetStr(id) return urls[id] end
        function server_ip:GetInt(id) return id == 4 and 900 or id == 3 and 100 or -1 end)",
                                         dead, port);
    // Replaces the table's functions so that it shows five rows. Rows 3 and 4 share one address
    // and differ in their handicaps alone, 0.1 against 0.9 seconds.
    ASSERT_TRUE(RunScript(XLuaMgr::env().Get(), rows, "rows"));
    bool slow = false;
    server.OnHttp("/slow", [&](auto&) {
        slow = true;
        return HttpReply{200, "x", {{"AppCode", "0"}}};
    });
    server.OnHttp("/parked", [](auto&) { return HttpReply{200, "This name is for sale", {}}; });
    server.SpoilHttp("/slow", {.kind = Fault::eDelay, .seconds = 1});

    // Called for its effect: the object must exist before the event it listens for is told.
    ChooseBestIpConnect::Instance();
    Tell(eMsg::eLoginSuc);
    // Passes the three seconds that Measure waits before it asks.
    Wait(3.1);
    // Two, since rows 3 and 4 both lead to /loginsvr.
    ASSERT_TRUE(Asked(2));
    ASSERT_TRUE(Until([&] {
        bool is = false;
        host.Do([&] { is = slow; });
        return is;
    }));
    for (int i = 0; i < 3; ++i) Frame();
    // Server 3 has replied by now, but the choice waits until the slow one has its entry too.
    EXPECT_FALSE(store.Has(NetMgr::minLoginServer));
    Wait(1);
    host.Advance(1);
    ASSERT_TRUE(Until([&] { return store.Has(NetMgr::minLoginServer); }, 0.01));
    EXPECT_EQ(store.GetInt(NetMgr::minLoginServer), 3);
    EXPECT_EQ(asked[0].Header("cmd"), "2");

    // Used at the next start; a server that is gone must not lock the player out.
    SetConnectType(GameEnter::eInternet);
    store.SetInt(NetMgr::minLoginServer, 1);
    hub.mCurrentUrlKey = hub.GetUrlKey();
    EXPECT_EQ(hub.mCurrentUrlKey, 1);
    SendLogin();
    // A refused connection does not end the request early, so this takes the full 5 + 6 + 7
    // seconds.
    ASSERT_TRUE(Until([&] { return gaveUp != 0; }, 0.05));
    EXPECT_NE(hub.mCurrentUrlKey, 1);
    EXPECT_FALSE(store.Has(NetMgr::minLoginServer));
    store.SetInt(NetMgr::minLoginServer, 77);
    EXPECT_EQ(hub.GetUrlKey(), NetMgr::INTERNETDEFAULT_URLKEY);
    // The /slow handler refers to a local variable, so the server stops before that goes out of
    // scope.
    server.Stop();
}

TEST_F(LoginServerTest, TheCountryNamesAServer) {
    EXPECT_EQ(NetMgr::GetURLKeyFromCountry("CN"), 2);
    EXPECT_EQ(NetMgr::GetURLKeyFromCountry(""), -1);
    EXPECT_EQ(NetMgr::GetURLKeyFromCountry("XX"), -1);
    EXPECT_EQ(NetMgr::GetURLKeyFromLanguage(0), 2);
    EXPECT_EQ(NetMgr::GetURLKeyFromLanguage(-1), -1);
    EXPECT_EQ(ChooseBestIpConnect::selectMin({{1, 0.5f}, {2, 0.2f}, {3, 0.2f}}), 2);
    // A round in which no server answered has no winner.
    EXPECT_EQ(ChooseBestIpConnect::selectMin({{1, std::numeric_limits<float>::infinity()}}), -1);
}

}  // namespace
}  // namespace cr
