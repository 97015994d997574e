/*
 * Drives the message hub one frame at a time and compares what its handlers heard with a text
 * written out in full. Messages are queued, a frame dispatches them, and each recording handler
 * adds its name and the request number to one shared string. The cases go from plain order through
 * replaced, script-owned and failing handlers to pauses, the table's connection and the static
 * lookup tables.
 */
#include "net/net_mgr.h"

#include <gtest/gtest.h>

#include "net/net_error_code.h"
#include "net/net_test.h"

namespace cr {
namespace {

constexpr eMsgId kA = eMsgId::CMD_S2C_ROLE_MATCH, kB = eMsgId::CMD_S2C_ROLE_LOGIN;

class HubTest : public NetTest {
protected:
    NetMgr& hub = *NetMgr::Instance();
    std::string seen;
    NetMgr::Handler Note(std::string name) {
        return [this, name](const S2CMsgData& d) { seen += fmt::format("{}{} ", name, d.session); };
    }
    void Add(eMsgId id, uint32_t session) { hub.AddServerMsg(S2CMsgData::Make(id, "", session)); }
    std::string Seen() {
        Frame();
        return std::exchange(seen, {});
    }
};

TEST_F(HubTest, HandsMessagesToTheirHandlersInOrder) {
    const auto one = Note("one"), two = Note("two"), three = Note("three");
    hub.RegistHandle(kA, one, false);
    hub.RegistHandle(kA, two, false);
    // A handler that is already there is not added twice: the hub logs it, and message 1 gives
    // "one1" once.
    hub.RegistHandle(kA, one, false);
    EXPECT_NE(log.All().find("已经有注册的消息"), std::string::npos);
    Add(kA, 1);
    Add(kB, 2);
    Add(kA, 3);
    EXPECT_EQ(seen, "");
    EXPECT_EQ(Seen(), "one1 two1 one3 two3 ");
    EXPECT_NE(log.All().find("receve msg CMD_S2C_ROLE_LOGIN======================\n"), std::string::npos);

    hub.UnRegistHandle(kA, one);
    Add(kA, 4);
    EXPECT_EQ(Seen(), "two4 ");
    // Registered alone, this hides "two" without removing it, so message 6 reaches "two" again
    // after "three" has gone.
    hub.RegistHandle(kA, three);
    Add(kA, 5);
    EXPECT_EQ(Seen(), "three5 ");
    hub.UnRegistHandle(kA, three);
    Add(kA, 6);
    EXPECT_EQ(Seen(), "two6 ");
    hub.UnRegistHandle(kA, two);
    Add(kA, 7);
    EXPECT_EQ(Seen(), "");
}

TEST_F(HubTest, WhoWasReplacedHearsAgain) {
    const auto lobby = Note("lobby"), table = Note("table"), page = Note("page"), other = Note("other");
    auto heard = [&] {
        Add(kA, 0);
        return Seen();
    };
    hub.RegistHandle(kA, lobby);
    hub.RegistHandle(kA, table);
    hub.RegistHandle(kA, page);
    hub.RegistHandle(kA, other, false);
    EXPECT_EQ(heard(), "page0 other0 ");
    hub.UnRegistHandle(kA, table);  // ends below the page
    EXPECT_EQ(heard(), "page0 other0 ");
    hub.UnRegistHandle(kA, page);
    EXPECT_EQ(heard(), "lobby0 other0 ");
    hub.RegistHandle(kA, table);
    // The lobby is still listed from its first registration. Registering it again must move it to
    // the top and not add a second entry, or one UnRegistHandle would not be enough.
    hub.RegistHandle(kA, lobby);
    EXPECT_EQ(heard(), "lobby0 ");
    hub.UnRegistHandle(kA, lobby);
    EXPECT_EQ(heard(), "table0 ") << "once registered, once gone";
}

/// They name their handlers by the message only, and may let go more often than they took.
TEST_F(HubTest, ScriptsTakeOutOnlyTheirOwn) {
    auto heard = [&] {
        Add(kA, 0);
        return Seen();
    };
    hub.RegistHandle(kA, Note("lobby"));
    hub.UnRegistLuaHandle(kA);
    EXPECT_EQ(heard(), "lobby0 ");
    hub.RegistLuaHandle(kA, Note("beside"), false);
    EXPECT_EQ(heard(), "lobby0 beside0 ");
    hub.RegistLuaHandle(kA, Note("old"), true);
    hub.RegistLuaHandle(kA, Note("new"), true);
    EXPECT_EQ(heard(), "new0 ");
    // One call takes out "beside", "old" and "new" together, which uncovers the lobby's handler.
    hub.UnRegistLuaHandle(kA);
    EXPECT_EQ(heard(), "lobby0 ");
}

TEST_F(HubTest, ForgottenHandlersGo) {
    const auto held = std::make_shared<int>();
    // No copy is kept to unregister these, and each holds one reference to the counter, so
    // use_count shows how many the hub still stores. The frame lets go of the lists replaced
    // during it.
    for (int i = 0; i < 500; ++i) hub.RegistHandle(kA, [held](const S2CMsgData&) {});
    Frame();
    EXPECT_LT(held.use_count(), 30);

    hub.RegistHandle(kB, Note("lobby"));
    std::vector<NetMgr::Handler> pages;
    for (int i = 0; i < 50; ++i) hub.RegistHandle(kB, pages.emplace_back(Note("page")));
    for (auto& page : pages) hub.UnRegistHandle(kB, page);
    Add(kB, 1);
    EXPECT_EQ(Seen(), "lobby1 ");
}

/// A link is younger than the hub, and still its message is not a frame late.
TEST_F(HubTest, WhatComesInAFrameIsShownByIt) {
    struct Link : Component {
        void OnUpdate() override {
            NetMgr::Instance()->AddServerMsg(S2CMsgData::Make(kA, "", 7));
            Destroy();
        }
    };
    hub.RegistHandle(kA, Note("got"));
    Node::Create("link")->Add<Link>();
    EXPECT_EQ(Seen(), "got7 ");
}

TEST_F(HubTest, HandlersMayReplaceEachOtherAndFail) {
    const auto other = Note("other");
    hub.RegistHandle(kA, [&](const S2CMsgData& d) {
        hub.RegistHandle(kA, Note("next"));
        // Queued during a dispatch, so it waits for the next frame: 1 + 10 comes as "next11".
        // Message 1 still goes down the old list, which is why "other" hears it after being
        // replaced.
        Add(kA, d.session + 10);
        seen += "first ";
    });
    hub.RegistHandle(kA, other, false);
    Add(kA, 1);
    EXPECT_EQ(Seen(), "first other1 ");
    EXPECT_EQ(Seen(), "next11 ");

    hub.RegistHandle(kB, [](const S2CMsgData&) { throw std::runtime_error("a faulty handler"); });
    Add(kB, 1);
    Add(kA, 2);
    EXPECT_EQ(Seen(), "next2 ");
    EXPECT_NE(log.All().find("a faulty handler"), std::string::npos);
}

TEST_F(HubTest, WhatAHandlerHoldsMayTakeOthersOut) {
    const auto other = Note("other");
    // A shared_ptr runs its deleter when the last copy goes, even for a null pointer. Here that
    // calls back into the hub while it is clearing its old lists.
    std::shared_ptr<void> view(nullptr, [&](void*) {
        for (int i = 0; i < 20; ++i) hub.UnRegistHandle(kB, other);
    });
    NetMgr::Handler holder = [view = std::move(view)](const S2CMsgData&) {};
    hub.RegistHandle(kA, holder);
    hub.RegistHandle(kA, Note("next"));
    hub.UnRegistHandle(kA, holder);
    holder = {};  // the last one goes with the hub's old list
    Frame();
    Add(kA, 1);
    EXPECT_EQ(Seen(), "next1 ");
}

TEST_F(HubTest, PausesUntilTheLastSwitchIsResumed) {
    // An empty reason yields 0 and uses up no number: the first real switch below is 101.
    EXPECT_EQ(hub.StopHandleMsg(""), 0u);
    EXPECT_TRUE(hub.mCanHandleMsg());
    uint64_t own = 0;
    hub.RegistHandle(kA, Note(""));
    hub.RegistHandle(kB, [&](const S2CMsgData&) { own = hub.StopHandleMsg("a replay"); });
    Add(kA, 1);
    Add(kB, 2);
    Add(kA, 3);
    // Message 2 stops the hub in the middle of the round, so 3 stays behind. It comes first after
    // the last resume, and 4, queued later, takes a frame of its own.
    EXPECT_EQ(Seen(), "1 ");
    EXPECT_EQ(own, 101u);
    const uint64_t second = hub.StopHandleMsg("a film");
    hub.ResumeHandleMsg(own);
    Add(kA, 4);
    EXPECT_EQ(Seen(), "");
    hub.HandleMsg(S2CMsgData::Make(kA, "", 9));  // an in-process server does not wait
    EXPECT_EQ(Seen(), "9 ");
    hub.ResumeHandleMsg(second);
    EXPECT_EQ(Seen(), "3 ");
    EXPECT_EQ(Seen(), "4 ");
}

struct Web : IWebFuction {
    explicit Web(int& closed) : closed(closed) {}
    void Connect() override {}
    void AsyClose() override {
        ++closed;
        NetMgr::Instance()->CloseGameWeb();  // as an owner may that hears of it
    }
    void ReConnect() override {}
    void Close() override {}
    void SendMsg(eMsgId, const google::protobuf::Message&) override {}
    void AddHeartOf(MakeHeart) override {}
    int& closed;
};

TEST_F(HubTest, ClosesTheTablesConnectionOnce) {
    int closed = 0, actions = 0;
    // Adds 1 only if the hub has a connection while the action runs.
    hub.AddGameWebCloseAc([&] { actions += hub.isInGame(); });
    hub.CloseGameWeb();
    EXPECT_EQ(actions, 0);
    hub.SetGameWeb(std::make_shared<Web>(closed));
    auto next = std::make_shared<Web>(closed);
    hub.SetGameWeb(next);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(actions, 1);
    // Sets the connection again in the middle of its own closing. AsyClose may be counted only
    // once for that, and the next CloseGameWeb has to leave the hub empty.
    hub.AddGameWebCloseAc([&] { hub.SetGameWeb(next); });
    hub.CloseGameWeb();
    EXPECT_EQ(closed, 2);
    hub.CloseGameWeb();
    EXPECT_FALSE(hub.isInGame());
}

TEST(NetTables, KnowPairsAndErrors) {
    EXPECT_EQ(NetMgr::GetPairSeverMs(eMsgId::CMD_C2S_ROLE_SET_SETTING), eMsgId::CMD_S2C_ROLE_RET_SETTING);
    EXPECT_EQ(NetMgr::GetPairSeverMs(eMsgId::CMD_C2S_GAME_ENTER), eMsgId::None);
    EXPECT_EQ(NetErrorCode::GetErrorText(0), " 成功");
    EXPECT_EQ(NetErrorCode::GetErrorText(184), "没有prix奖励");
    EXPECT_EQ(NetErrorCode::GetErrorText(3), "");
    EXPECT_TRUE(NetErrorCode::NeedHandleError(eMsgId::CMD_S2C_GAME_ENTER));
    EXPECT_FALSE(NetErrorCode::NeedHandleError(eMsgId::CMD_S2C_GAME_OVER));
    // Only the step is checked, as the counter is shared by the whole program and its value here
    // depends on earlier calls.
    const uint32_t id = NetMgr::GetSessionId();
    EXPECT_EQ(NetMgr::GetSessionId(), id + 1);
}

}  // namespace
}  // namespace cr
