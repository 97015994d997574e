/*
 * Runs a WebSocketConnect against a test server and checks what its owner is told, in which order
 * and after how many seconds. Owner writes its callbacks as words into one string, which the tests
 * compare or search. A log-in travels the whole way: Connect opens the socket, OnConnectSuc sends
 * the log-in, the server answers, and the handler for that answer starts the heartbeat, which
 * reports state0. Damage is then done from the server's side, through spoiled answers, refused
 * openings, raw bytes or dropped links, and the tests watch for rebuilding, giving up or silence.
 * The last test rates delays and counts reconnections without a server.
 */
#include "net/web_socket_connect.h"

#include <gtest/gtest.h>

#include <dirent.h>

#include "contracts/common.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/room_hooks.h"
#include "net/net_test.h"
#include "net/refusals.h"

namespace cr {
namespace {

using standin::Fault;
using standin::Frame;
using standin::LinkPtr;

constexpr eMsgId kLobbyLogin = eMsgId::CMD_C2S_ROLE_LOGIN, kLoggedIn = eMsgId::CMD_S2C_ROLE_LOGIN;
constexpr eMsgId kBeat = eMsgId::CMD_C2S_ROLE_KEEPALIVE, kBeatAnswer = eMsgId::CMD_S2C_ROLE_KEEPALIVE;
// Mostly a message the server sends unasked, but also the answer to CMD_C2S_ROLE_GET_ROLE_INFO,
// and in some tests the client sends it itself as plain traffic.
constexpr eMsgId kNews = eMsgId::CMD_S2C_ROLE_RET_ROLE_INFO;

/// Logs in as the lobby's owner does, and writes down what happens to it.
struct Owner : IWebConfig, IWebStateCallBack {
    // The word is written before ReConnect runs, so whatever is reported from inside that call
    // lands behind it. Returning false leaves the connection without a further attempt.
    bool OnReConnect() override {
        did += "lost ";
        if (rebuilds) web->ReConnect();
        return rebuilds;
    }
    eMsgId GetS2CHeart() override { return kBeatAnswer; }
    std::string GetHost() override { return url; }
    // The socket is open here but the player is not in yet. The attempt goes on until the log-in's
    // answer has started the heartbeat, so its 10 seconds cover that answer too.
    void OnConnectSuc() override {
        did += "open ";
        if (logsIn) web->SendMsg(kLobbyLogin, gin::common::EmptyMessage());
    }
    // Also the name of the scene object that carries the socket; tests look it up with
    // FindInScene.
    std::string GetWebUniqueName() override { return "LobbyNet_____"; }
    void TryTimeOutCallBack() override { did += "gave up "; }
    // In these tests 0 follows the start of a heartbeat, 3 the end of a link that was up, and 1 an
    // attempt that timed out and is retried or given up.
    void CallState(int state) override { did += fmt::format("state{} ", state); }

    // Empties the record as it reads it, so the next check sees only what has happened since.
    // Comparing did itself leaves it standing.
    std::string Did() { return std::exchange(did, {}); }
    std::string url, did;
    bool rebuilds = true, logsIn = true;
    // Declared last and therefore destroyed first, while url and did still exist for a callback.
    std::shared_ptr<WebSocketConnect> web = std::make_shared<WebSocketConnect>(this);
};

class ConnectTest : public NetTest {
protected:
    std::unique_ptr<Owner> owner = std::make_unique<Owner>();
    std::vector<uint32_t> news;  // sessions of what the handlers got
    // Counted in the server's handlers and read directly by the tests, without host.Do, hence
    // atomic.
    std::atomic<int> beats{0}, logins{0};

    ConnectTest() {
        owner->url = WebUrl("127.0.0.1", port, "/logic");
        // Without this handler no log-in would finish: the heartbeat it starts is what ends the
        // attempt and brings state0.
        NetMgr::Instance()->RegistHandle(kLoggedIn, [this](const S2CMsgData&) { owner->web->AddHeart<LobbyHeart>(); });
        NetMgr::Instance()->RegistHandle(kNews, [this](const S2CMsgData& d) { news.push_back(d.session); });
        // Counts only after answering, so a test that sees logins rise knows that a fault set for
        // this answer has been used up.
        server.On(kLobbyLogin, [this](auto& link, auto& ask) {
            link->Answer(ask, kLoggedIn, gin::common::EmptyMessage());
            ++logins;
        });
        server.On(kBeat, [this](auto& link, auto& ask) {
            gin::common::KeepAlive beat;
            EXPECT_TRUE(ask.Read(beat));
            link->Answer(ask, kBeatAnswer, gin::common::KeepAliveRsp());
            ++beats;
        });
    }
    // The server's handlers use members of this class, which are gone before the base destructor
    // runs, so the server has to stop here. Some tests stop it earlier because their handlers hold
    // locals; Stop is then called twice.
    ~ConnectTest() override {
        server.Stop();
        owner.reset();
    }

    // Clears the record only once state0 is in it, so it can be polled. Everything written before
    // goes with it: a test that cares about "lost" must look first.
    bool IsUp() {
        const bool up = owner->did.find("state0") != std::string::npos;
        if (up) owner->did.clear();
        return up;
    }
    // A failed ASSERT leaves only this helper; the calling test runs on.
    void LogIn() {
        owner->web->Connect();
        ASSERT_TRUE(Until([&] { return IsUp(); }));
    }
    // Plays a frame before it looks, so the view has caught up with the last call. Polling it
    // therefore also moves the game on.
    bool Busy() {
        Frame();
        return MsgHideView::IsShowing();
    }
    // Talks over the newest link. The lambda borrows f and links by reference, which relies on
    // host.Do returning only after it has run.
    void ServerSends(std::function<void(const LinkPtr&)> f) {
        const auto links = server.GetLinks();
        ASSERT_FALSE(links.empty());
        host.Do([&] { f(links.back()); });
    }
    // The directory also lists "." and "..", so the result is two too high: 5 threads give 7. Only
    // comparisons between two calls mean anything.
    static int Threads() {
        int n = 0;
        DIR* d = opendir("/proc/self/task");
        while (readdir(d)) ++n;
        closedir(d);
        return n;
    }
};

TEST_F(ConnectTest, LogsInAndBeats) {
    owner->web->Connect();
    EXPECT_TRUE(Busy());
    ASSERT_TRUE(Until([&] { return owner->did == "open state0 "; })) << owner->did;
    EXPECT_FALSE(Busy());
    Wait(4.9);
    EXPECT_EQ(beats, 0);
    for (int n = 1; n <= 4; ++n) {
        // The first beat is due about 5 seconds after the log-in and the others 10 apart: none at
        // 4.9, one by 5.2, then another after each 10.1.
        Wait(n == 1 ? 0.3 : 10.1);
        ASSERT_TRUE(Until([&] { return beats == n; }));
        // The answer must be in before the next one is due.
        ServerSends([](auto& link) { link->Send(kNews, gin::common::EmptyMessage()); });
        // Messages of one link keep their order, so once this one is in, the beat's answer sent
        // before it is in as well.
        ASSERT_TRUE(Until([&] { return news.size() == static_cast<size_t>(n); }));
    }
    Wait(9);
    EXPECT_EQ(owner->did, "open state0 ");
    owner->web->AsyClose();
    EXPECT_EQ(owner->Did(), "open state0 state3 ");
    // Sending on a closed connection must neither open a link again nor bring the scene object
    // back.
    owner->web->SendMsg(kNews, gin::common::EmptyMessage());
    Wait(0.3);
    EXPECT_TRUE(Until([&] { return server.GetLinks().empty(); }));
    EXPECT_FALSE(Node::FindInScene("LobbyNet_____"));
}

TEST_F(ConnectTest, AnUnansweredBeatBreaksTheLink) {
    for (bool mismatched : {false, true}) {
        LogIn();
        if (mismatched)
            server.On(kBeat, [&](auto& link, auto& ask) {
                // An answer with the wrong session counts as none, so both passes run to the same
                // end; only this one leaves a line in the log.
                link->Send(kBeatAnswer, gin::common::EmptyMessage(), ask.session + 1);
                ++beats;
            });
        else
            server.Spoil(kBeatAnswer, {.kind = Fault::eSilent});
        beats = 0;
        Wait(5.5);
        ASSERT_TRUE(Until([&] { return beats == 1; }));
        // A missing answer is noticed when the next beat falls due, 10 seconds after the first:
        // nothing is reported at 9, the loss comes by about 10.5.
        Wait(9);
        EXPECT_EQ(owner->did, "");
        Wait(1.5);
        ASSERT_TRUE(Until([&] { return owner->did == "state3 lost open state0 "; })) << owner->did;
        EXPECT_EQ(log.All().find("收到的心跳不匹配") != std::string::npos, mismatched);
        owner->did.clear();
    }
}

TEST_F(ConnectTest, WhoWasLetInIsBackSoonHoweverOftenTheLinkBreaks) {
    LogIn();
    auto isBackWithin = [&](double seconds) {
        const double start = sNow;
        EXPECT_TRUE(Until([&] { return IsUp(); }, 0.02));
        EXPECT_LE(sNow - start, seconds);
    };
    // Breaks 7 seconds apart count as a series, whose growing pause must still fit into 3 seconds.
    // A link that stood for 20 ends the series, so the next one is back within 0.5.
    for (double apart : {7., 7., 7., 7., 20.}) {
        Wait(apart);
        server.DropAll();
        isBackWithin(apart > 10 ? 0.5 : 3);
        EXPECT_FALSE(Busy());
    }
    // Again before the server has let him in, and while the next link is being opened.
    server.Spoil(kLoggedIn, {.kind = Fault::eSilent, .times = 2});
    for (int i = 0; i < 2; ++i) {
        const int before = logins;
        server.DropAll();
        // Waits for the socket only, since the log-in's answer is being swallowed. The record is
        // cleared at the end of the pass so that this matches a new "open".
        ASSERT_TRUE(Until([&] { return owner->did.ends_with("open "); }, 0.02));
        ASSERT_TRUE(Until([&] { return logins > before; }));  // else the silence would fall on a later one
        EXPECT_TRUE(Busy());
        EXPECT_TRUE(owner->web->IsBuilding());
        owner->did.clear();
    }
    // Both silences are used up, so the third log-in is answered.
    server.DropAll();
    isBackWithin(3);
    EXPECT_FALSE(Busy()) << "still waits for what it asked over the links before";
    server.SpoilOpening({.kind = Fault::eRefuse, .times = 2});
    server.DropAll();
    isBackWithin(9);
    // Long enough for a leftover pause or 10-second time-out of the earlier attempts to show
    // itself.
    Wait(30);
    EXPECT_EQ(owner->did, "");
}

TEST_F(ConnectTest, AServerThatDamagesEveryLinkIsSparedAndLeftWhenItLetsNobodyIn) {
    std::atomic<int> links{0};
    for (bool afterLogIn : {false, true}) {
        links = 0;
        server.On(kLobbyLogin, [&, afterLogIn](auto& link, auto& ask) {
            ++links;
            // Twelve zero bytes break the link. In the first pass they come instead of the answer,
            // so nobody gets in and three attempts of 10 seconds end in giving up at about 30. In
            // the second the answer comes first, so each break hits a player who was let in and
            // the rebuilding goes on past 35.
            link->SendRaw((afterLogIn ? standin::MakeFrame(kLoggedIn, "", ask.session) : "") + std::string(12, '\0'));
        });
        owner->web->Connect();
        const double start = sNow;
        auto hasGivenUp = [&] { return owner->did.find("gave up") != std::string::npos; };
        ASSERT_TRUE(Until([&] { return hasGivenUp() || sNow - start > 35; }, 0.05));
        EXPECT_EQ(hasGivenUp(), !afterLogIn);
        EXPECT_GT(sNow - start, 29);
        // The upper bound shows that pauses spare the server, the lower one that a broken socket
        // is replaced within an attempt instead of waiting out its 10 seconds.
        EXPECT_LE(links, 30);
        EXPECT_GE(links, 6);
        owner->web->Close();
        EXPECT_FALSE(Busy());
        // Outlasts an attempt, so anything still on its way is written before the record is
        // cleared for the next pass.
        Wait(11);
        owner->did.clear();
    }
    // The log-in handler refers to the local links, so it must not run after this test has
    // returned.
    server.Stop();
}

TEST_F(ConnectTest, AFloodEndsTheLink) {
    LogIn();
    ServerSends([](auto& link) {
        // Each frame stays below the largest size allowed, so it is the pile of unread ones that
        // ends the link and not a single frame.
        const std::string most = standin::MakeFrame(kNews, std::string(FrameHeader::kMostFrame - 100, 'x'), 1);
        for (int i = 0; i < 20; ++i) link->SendRaw(most);
    });
    // The game stands still meanwhile.
    ASSERT_TRUE(
        GoOnUntil([&] { return log.All().find("more messages than anyone can read") != std::string::npos; }, [] {}));
    ASSERT_TRUE(Until([&] { return IsUp(); }));
    EXPECT_LE(news.size(), 16u);
}

TEST_F(ConnectTest, AFloodEndsTheLinkAlsoWhileMessagesWaitInTheHub) {
    LogIn();
    const uint64_t stop = NetMgr::Instance()->StopHandleMsg("a film");
    int taken = 0;
    // Counts what the connection has taken off its link, although the handlers do not get it while
    // the hub is stopped.
    owner->web->mGetMsgHook = [&](const S2CMsgData& d) { taken += d.ms == kNews; };
    auto isLost = [&] { return owner->did.starts_with("state3 lost"); };
    const std::string most = standin::MakeFrame(kNews, std::string(FrameHeader::kMostFrame - 100, 'x'), 1);
    for (int n = 1; n <= 20 && !isLost(); ++n) {
        // One at a time and each taken before the next, so hardly anything waits in the link
        // itself. The limit is reached only if what waits in the hub counts too.
        ServerSends([&](auto& link) { link->SendRaw(most); });
        ASSERT_TRUE(Until([&] { return taken == n || isLost(); }));
    }
    EXPECT_TRUE(isLost());
    EXPECT_LE(taken, 16);
    // Has to come before the wait for IsUp, because the new log-in's answer is held back with the
    // rest and cannot start the heartbeat.
    NetMgr::Instance()->ResumeHandleMsg(stop);
    ASSERT_TRUE(Until([&] { return IsUp(); }));
}

TEST_F(ConnectTest, RestartingTheHeartbeatKeepsTheLink) {
    LogIn();
    Wait(4);
    GameViewData::mNetQuality_.SetQuality(eNetQuality::eLost);  // of a table that was left
    owner->web->AddHeart<LobbyHeart>();
    // A lobby's heartbeat leaves the table's rating alone; the game's heartbeat below sets it back
    // to good.
    EXPECT_EQ(GameViewData::mNetQuality_.getQuality(), eNetQuality::eLost);
    owner->web->AddHeart<GameHeart>();
    EXPECT_EQ(GameViewData::mNetQuality_.getQuality(), eNetQuality::eGood);
    owner->web->AddHeart<LobbyHeart>();
    EXPECT_EQ(owner->Did(), "state0 state0 state0 ");
    ServerSends([](auto& link) { link->Send(kNews, gin::common::EmptyMessage()); });
    ASSERT_TRUE(Until([&] { return news.size() == 1; }));  // so the new one runs by now
    // The first heartbeat would have beaten 5 seconds after the log-in, about 1 second from here.
    // Silence for 4 and exactly one beat by 5.5 show that the replaced ones have stopped and the
    // time counts anew.
    Wait(4);
    EXPECT_EQ(beats, 0);
    Wait(1.5);
    ASSERT_TRUE(Until([&] { return beats == 1; }));
    EXPECT_EQ(owner->did, "");
}

TEST_F(ConnectTest, GivesUpAtTheThirdTimeOut) {
    for (auto kind : {Fault::eSilent, Fault::eRefuse, Fault::eDelay}) {
        SCOPED_TRACE(kind);
        // With times at -1 the fault lasts until Mend, and a delay of 100 seconds outlasts all
        // three attempts.
        server.SpoilOpening({.kind = kind, .times = -1, .seconds = 100});
        owner->web->Connect();
        EXPECT_TRUE(Busy());
        Wait(9.8);
        // Refused sockets are replaced within the attempt without a word to the owner, so the
        // three faults look alike to him: "lost" at about 10 and 20 seconds, giving up at about
        // 30.
        EXPECT_EQ(owner->did, "");
        Wait(0.5);
        EXPECT_EQ(owner->Did(), "lost state1 ");
        EXPECT_TRUE(owner->web->NeedMaskControl());
        Wait(10.2);
        EXPECT_EQ(owner->Did(), "lost state1 ");
        Wait(10.2);
        EXPECT_EQ(owner->Did(), "gave up state1 ");
        EXPECT_FALSE(Busy());
        Wait(20);
        EXPECT_EQ(owner->did, "");
        server.Mend();
    }
    // The log-in's answer belongs to the attempt. An owner that does not rebuild gets no more.
    owner->rebuilds = false;
    server.Spoil(kLoggedIn, {.kind = Fault::eSilent});
    owner->web->Connect();
    ASSERT_TRUE(Until([&] { return owner->did == "open "; }));
    Wait(10.5);
    EXPECT_EQ(owner->Did(), "open lost ");
    EXPECT_FALSE(Busy());
    // Nor does one reach a place that is none.
    owner->url = "ws://nowhere at all/";
    owner->web->Connect();
    // An address that cannot be opened is not reported early; the attempt runs its 10 seconds like
    // the others.
    Wait(10.5);
    EXPECT_EQ(owner->Did(), "lost ");
    owner->web->AddHeart<LobbyHeart>();  // an answer of the link before may come this late
    // state0 tells that a heartbeat was started, not that a link is there.
    EXPECT_EQ(owner->Did(), "state0 ");
}

TEST_F(ConnectTest, FramesArriveHoweverTheyAreCutAndFaultsRebuildTheLink) {
    LogIn();
    const std::string body(1000, 'x');
    auto frame = [&](uint32_t session) { return standin::MakeFrame(kNews, body, session); };
    ServerSends([&](auto& link) {
        // Two frames arrive in one piece; frame 3 is cut after 5 bytes, and its rest comes
        // together with the first 500 bytes of frame 4. The sessions show that nothing is lost,
        // doubled or out of order.
        link->SendRaw(frame(1) + frame(2));
        link->SendRaw(frame(3).substr(0, 5));
        link->SendRaw(frame(3).substr(5) + frame(4).substr(0, 500));
        link->SendRaw(frame(4).substr(500));
    });
    ASSERT_TRUE(Until([&] { return news.size() == 4; }));
    EXPECT_EQ(news, (std::vector<uint32_t>{1, 2, 3, 4}));

    // What came before the damage still counts.
    ServerSends([&](auto& link) { link->SendRaw(frame(5) + std::string(12, '\0')); });
    ASSERT_TRUE(Until([&] { return IsUp(); }));
    EXPECT_EQ(news.back(), 5u);
    // The damaged bytes belonged to the old link; the new one must start reading with an empty
    // buffer.
    ServerSends([&](auto& link) { link->SendRaw(frame(6)); });
    ASSERT_TRUE(Until([&] { return news.size() == 6; }));
}

TEST_F(ConnectTest, RequestsWaitForTheirAnswer) {
    constexpr eMsgId kInfo = eMsgId::CMD_C2S_ROLE_GET_ROLE_INFO, kMatch = eMsgId::CMD_C2S_ROLE_MATCH;
    LogIn();
    std::string failed;
    auto ask = [&](eMsgId id, int tries, const char* name) {
        owner->web->SendMsg(id, gin::common::EmptyMessage(), tries, [&, name] { failed += name; });
    };
    ask(kInfo, 1, "info ");
    EXPECT_TRUE(Busy());
    // PairMsgData keeps no session, so a message with the awaited id ends the wait, whatever
    // request it was sent for.
    ServerSends([](auto& link) { link->Send(kNews, gin::common::EmptyMessage()); });
    ASSERT_TRUE(Until([&] { return !Busy(); }));

    // A refusal is told to the player and to who asked, and ends the wait.
    int refused = 0;
    // Kept in a variable because UnRegistHandle is given the same handler again.
    const NetMgr::Handler hear = [&](const S2CMsgData& d) { refused = d.errorCode; };
    NetMgr::Instance()->RegistHandle(RefusalOf(kNews), hear);
    ask(kInfo, 1, "refused ");
    ServerSends([](auto& link) { link->Send(kNews, gin::common::EmptyMessage(), 0, 20); });
    ASSERT_TRUE(Until([&] { return refused == 20; }));
    EXPECT_NE(log.All().find("CMD_S2C_ROLE_RET_ROLE_INFO:20"), std::string::npos);
    EXPECT_FALSE(Busy());
    EXPECT_EQ(std::exchange(failed, ""), "refused ");
    EXPECT_EQ(news.size(), 1u) << "who did not ask for refusals takes them for answers";
    NetMgr::Instance()->UnRegistHandle(RefusalOf(kNews), hear);

    // An answer takes only the oldest request off.
    ask(kInfo, 1, "info ");
    ask(kMatch, 2, "match ");
    bool isHeard = false;
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_MATCH, [&](const S2CMsgData&) { isHeard = true; });
    ServerSends([](auto& link) { link->Send(eMsgId::CMD_S2C_ROLE_MATCH, gin::common::EmptyMessage()); });
    ASSERT_TRUE(Until([&] { return isHeard; }));
    // The answer to match was heard, but info is older, so neither request is taken off. Counted
    // from the asking, info with one try fails after 5 seconds and match with two after 10:
    // nothing at 4.5, "info " at 5.3, both by 10.8.
    Wait(4.5);
    EXPECT_EQ(failed, "");
    Wait(0.8);
    EXPECT_EQ(failed, "info ");
    EXPECT_TRUE(Busy());
    Wait(5.5);
    EXPECT_EQ(failed, "info match ");
    EXPECT_FALSE(Busy());

    // No answer comes over a link that is rebuilt.
    ask(kInfo, 1, "info ");
    ask(kMatch, 1, "match ");
    // Both callbacks run inside this call. The 6 seconds further down outlast their one try and
    // show that they are not called a second time.
    owner->web->ReConnect();
    EXPECT_EQ(failed, "info match info match ");
    ASSERT_TRUE(Until([&] { return IsUp(); }));
    Wait(6);
    EXPECT_EQ(failed, "info match info match ");
}

TEST_F(ConnectTest, WhatCostsSomethingRestsUntilItsAnswerHasCome) {
    constexpr eMsgId kBuy = eMsgId::CMD_C2S_ROLE_GEM_TO_GOLD, kBought = eMsgId::CMD_S2C_ROLE_GEM_TO_GOLD;
    std::vector<standin::Frame> bought;  // as the server hears it
    server.On(kBuy, [&](auto&, auto& ask) { bought.push_back(ask); });
    LogIn();
    auto press = [&](int pack) {
        gin::role::Exchange ask;
        ask.set_index(pack);
        owner->web->SendMsg(kBuy, ask);
    };
    // Reads the server's whole list afresh at each poll and compares it from the start. A doubled
    // request that arrives after one check has passed thus still spoils the next.
    auto hears = [&](std::vector<int> packs) {
        std::vector<int> heard;
        const bool all = Until([&] {
            heard.clear();
            host.Do([&] {
                for (auto& frame : bought) {
                    gin::role::Exchange ask;
                    EXPECT_TRUE(frame.Read(ask));
                    heard.push_back(ask.index());
                }
            });
            return heard.size() >= packs.size();
        });
        return all && heard == packs;
    };
    for (int pack : {1, 1, 1, 2}) press(pack);
    EXPECT_TRUE(hears({1, 2})) << "another thing can be bought meanwhile";

    bool isTold = false;
    NetMgr::Instance()->RegistHandle(kBought, [&](const S2CMsgData&) { isTold = true; });
    ServerSends([&](auto& link) { link->Answer(bought[0], kBought, gin::common::EmptyMessage()); });
    ASSERT_TRUE(Until([&] { return isTold; }));
    // Only pack 1 was answered, so pack 2 still rests and this press of it is dropped, while pack
    // 1 goes out again.
    for (int pack : {2, 1}) press(pack);
    EXPECT_TRUE(hears({1, 2, 1}));

    owner->web->ReConnect();  // with the link, the answers are gone
    ASSERT_TRUE(Until([&] { return IsUp(); }));
    press(2);
    EXPECT_TRUE(hears({1, 2, 1, 2}));
    // The last request for pack 2 gets no answer; after about 10 seconds it no longer blocks the
    // same purchase.
    Wait(10.5);  // who refuses may say nothing
    press(2);
    EXPECT_TRUE(hears({1, 2, 1, 2, 2}));
}

TEST_F(ConnectTest, RefusedMovesReachTheirHandlers) {
    LogIn();
    std::string refused;
    const eMsgId moves[] = {eMsgId::CMD_S2C_GAME_ENTER, eMsgId::CMD_S2C_GAME_PICK, eMsgId::CMD_S2C_GAME_DISCARD,
                            eMsgId::CMD_S2C_GAME_DECLARE, eMsgId::CMD_S2C_GAME_SWITCH_TABLE};
    for (eMsgId id : moves)
        NetMgr::Instance()->RegistHandle(
            id, [&](const S2CMsgData& d) { refused += fmt::format("{}:{} ", static_cast<int>(d.ms), d.errorCode); });
    ServerSends([&](auto& link) {
        for (eMsgId id : moves) link->Send(id, gin::common::EmptyMessage(), 0, 168);
        // Sent last as a marker: once it is in, the refusals before it have been handed out. Their
        // handlers were registered under the plain id, unlike the one for RefusalOf(kNews) above.
        link->Send(kNews, gin::common::EmptyMessage());
    });
    ASSERT_TRUE(Until([&] { return news.size() == 1; }));
    EXPECT_EQ(refused, "16386:168 16394:168 16396:168 16398:168 16449:168 ");
}

TEST_F(ConnectTest, TenReconnectsLoseNothingAndLeaveNoThread) {
    LogIn();
    const int threads = Threads();
    std::vector<uint32_t> expected;
    std::vector<uint32_t> got;  // by the server
    server.On(kNews, [&](auto&, auto& ask) { got.push_back(ask.session); });
    for (uint32_t n = 1; n <= 10; ++n) {
        for (uint32_t k = 0; k < 20; ++k) {
            // Tells round and place apart, for instance 307 for the eighth message of round 3, so
            // the final comparison finds losses, doubles and swaps in both directions.
            const uint32_t session = n * 100 + k;
            expected.push_back(session);
            ServerSends([&](auto& link) { link->Send(kNews, gin::common::EmptyMessage(), session); });
            owner->web->SendMsg(kNews, "", session, 1, {});
        }
        ASSERT_TRUE(Until([&] { return news.size() == expected.size(); }));
        ASSERT_TRUE(host.WaitFor([&] { return got.size() == expected.size(); }));
        // Odd rounds lose the link from the server's side, even ones rebuild it from the client's;
        // neither may leave a thread behind.
        if (n % 2) {
            server.DropAll();
            ASSERT_TRUE(Until([&] { return owner->did.starts_with("state3 lost "); }));
        } else {
            owner->web->ReConnect();
        }
        ASSERT_TRUE(Until([&] { return IsUp(); }));
        Wait(10.1);  // it stands
    }
    EXPECT_EQ(news, expected);
    EXPECT_EQ(got, expected);
    EXPECT_TRUE(Until([&] { return server.GetLinks().size() == 1; }));
    EXPECT_EQ(Threads(), threads);
    owner.reset();
    engine.reset();
    EXPECT_EQ(Threads(), threads - 1);
    server.Stop();
    // Puts an engine and a main scene back for what still runs after the test body.
    engine = std::make_unique<Engine>();
    MakeMainScene();
}

TEST_F(ConnectTest, TwoThreadsSendOnOneLink) {
    LogIn();
    int got = 0;
    // Counts only bodies of full length, so two sends that ran into each other would leave the sum
    // short of 1000.
    server.On(kNews, [&](auto&, auto& ask) { got += ask.body.size() == 5000; });
    // The shared pointer keeps the link alive for the other thread, which sends on it directly and
    // does not touch the connection.
    auto link = Node::FindInScene("LobbyNet_____")->Get<WebSocketMono>()->GetLink();
    const std::string body(5000, 'x');
    std::thread other([&] {
        for (int i = 0; i < 500; ++i) link->Send(kNews, body, 1);
    });
    for (int i = 0; i < 500; ++i) owner->web->SendMsg(kNews, body);
    other.join();
    EXPECT_TRUE(host.WaitFor([&] { return got == 1000; }));
    server.Stop();
}

TEST_F(ConnectTest, MayEndInsideItsOwnCalls) {
    struct Ender : Owner {
        void End(const char* where) {
            // Destroys this object in the middle of its own callback. Nothing of it may be used
            // afterwards, neither here nor in the connection that made the call.
            if (at == where) gone->reset();
        }
        void OnConnectSuc() override { End("open"); }
        bool OnReConnect() override {
            End("lost");
            return true;
        }
        void TryTimeOutCallBack() override { End("gave up"); }
        void CallState(int) override { End("state"); }
        std::string at;
        std::unique_ptr<Ender>* gone = nullptr;
    };
    for (const char* at : {"open", "lost", "gave up", "state"}) {
        SCOPED_TRACE(at);
        auto ender = std::make_unique<Ender>();
        ender->at = at;
        ender->gone = &ender;
        if (at == std::string("open")) ender->url = owner->url;
        auto web = ender->web;  // lives on, as the hub may hold it
        web->Connect();
        if (at == std::string("state")) web->AsyClose();
        // Connecting during an attempt uses up a try. After three calls the first time-out, 10
        // seconds later, is already the one that gives up.
        if (at == std::string("gave up"))
            for (int i = 0; i < 2; ++i) web->Connect();
        if (at != std::string("open")) Wait(10.2);
        EXPECT_TRUE(Until([&] { return !ender; }));
        // The connection has outlived its owner: a new attempt must reach nobody, even past its 10
        // seconds.
        web->Connect();
        Wait(11);
    }
    // Observers may close it, too.
    LogIn();
    // Closes the connection while it hands a message on; the message must still reach its handler.
    owner->web->mGetMsgHook = [this](const S2CMsgData&) { owner->web->Close(); };
    ServerSends([](auto& link) { link->Send(kNews, gin::common::EmptyMessage()); });
    EXPECT_TRUE(Until([&] { return news.size() == 1; }));
    owner->web->mGetMsgHook = {};
    LogIn();
    // Drops the last reference to the connection while its own SendMsg is running.
    owner->web->mSendMsgHook = [this](eMsgId) { owner->web = nullptr; };
    owner->web->SendMsg(kNews, gin::common::EmptyMessage());
    owner->web = std::make_shared<WebSocketConnect>(owner.get());
    // And the connection with it, from a handler.
    LogIn();
    NetMgr::Instance()->RegistHandle(kNews, [this](const S2CMsgData&) { owner = nullptr; });
    ServerSends([](auto& link) { link->Send(kNews, gin::common::EmptyMessage()); });
    EXPECT_TRUE(Until([&] { return !owner; }));
    EXPECT_TRUE(Until([&] { return server.GetLinks().empty(); }));
}

TEST_F(ConnectTest, ChecksTheLinkAfterAPause) {
    LogIn();
    std::vector<uint32_t> sessions;
    server.On(kBeat, [&](auto& link, auto& ask) {
        sessions.push_back(ask.session);
        link->Answer(ask, kBeatAnswer, gin::common::KeepAliveRsp());
    });
    eMsgId toLobby = eMsgId::None;
    RoomHooks::Get().lobby.send = [&](eMsgId id, const google::protobuf::Message&) { toLobby = id; };
    engine->SetFocused(false);
    EXPECT_EQ(toLobby, eMsgId::None);
    engine->SetFocused(true);
    EXPECT_EQ(toLobby, eMsgId::CMD_C2S_GAME_ENV);
    // The hook writes to a local, so it is taken out as soon as it has served.
    RoomHooks::Get().lobby.send = {};

    auto pause = [&] {
        engine->SetPaused(true);
        engine->SetPaused(false);
    };
    pause();
    EXPECT_TRUE(Busy());
    ASSERT_TRUE(Until([&] { return !Busy(); }));
    // A beat sent on return has its session near the top of the uint32_t range, which ends at
    // 4294967295.
    EXPECT_GT(sessions.at(0), 4200000000u);
    Wait(3.5);
    EXPECT_EQ(owner->did, "");

    // An answer that waits with all the others is none the less there.
    const uint64_t stop = NetMgr::Instance()->StopHandleMsg("a film");
    pause();
    // Longer than the 3 seconds or so that a check waits: the answer has to count on arrival, not
    // when its handler finally runs.
    Wait(3.5);
    NetMgr::Instance()->ResumeHandleMsg(stop);
    EXPECT_FALSE(Busy());
    EXPECT_EQ(owner->did, "");

    server.Spoil(kBeatAnswer, {.kind = Fault::eSilent, .times = -1});
    pause();
    Wait(2);
    // Without a fresh start the check from 2 seconds ago would run out during the next wait.
    // Pausing again then drops the check and its mask, and only the one begun on the last return
    // breaks the link, within 3.2 seconds.
    pause();  // begins anew
    Wait(2);
    engine->SetPaused(true);
    EXPECT_FALSE(Busy());
    Wait(0.5);
    EXPECT_EQ(owner->did, "");
    engine->SetPaused(false);
    Wait(3.2);
    ASSERT_TRUE(Until([&] { return owner->did == "state3 lost open state0 "; })) << owner->did;
    EXPECT_FALSE(Busy());
    server.Stop();
}

TEST(Heart, RatesATablesLink) {
    EXPECT_EQ(HeartCycle::GetQuality(499), eNetQuality::eGood);
    EXPECT_EQ(HeartCycle::GetQuality(500), eNetQuality::eNormal);
    EXPECT_EQ(HeartCycle::GetQuality(1999), eNetQuality::eBad);
    EXPECT_EQ(HeartCycle::GetQuality(2000), eNetQuality::eLost);
    auto* control = NetReconnectControl::Instance();
    std::string can;
    for (int i = 0; i < 5; ++i) can += control->CanReconnect("gameA") ? 'y' : 'n';
    // The third request in a row is refused and the count starts over. The fourth and fifth have
    // used up two again, so the sixth is granted only because ConnectSuc clears the count.
    EXPECT_EQ(can, "yynyy");
    control->ConnectSuc("gameA");
    EXPECT_TRUE(control->CanReconnect("gameA"));
    // Releases the shared instance so that its counts do not reach another test.
    NetReconnectControl::StaticRelease();
}

}  // namespace
}  // namespace cr
