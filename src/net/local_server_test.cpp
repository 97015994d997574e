/*
 * Checks the local transports and the replay by what reaches the client's handlers. The fixture
 * registers handlers for two messages and appends each arrival to got as name, colon, hexadecimal
 * body and a space; Got hands that text over and empties it. Frame and Wait move time on, so the
 * checks sit shortly before and after a delay runs out. The replay tests add a temporary folder
 * that serves as both asset and data folder.
 */
#include "net/local_server.h"

#include <gtest/gtest.h>

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/room_hooks.h"
#include "core/xlua_mgr.h"
#include "engine/script.h"
#include "net/local_server_web.h"
#include "net/net_test.h"

namespace cr {
namespace {

constexpr eMsgId kEnter = eMsgId::CMD_C2S_GAME_ENTER, kEntered = eMsgId::CMD_S2C_GAME_ENTER,
                 kTurn = eMsgId::CMD_S2C_GAME_TURN;

struct Table : IWebConfig {
    bool OnReConnect() override { return false; }
    eMsgId GetS2CHeart() override { return eMsgId::CMD_S2C_GAME_KEEPALIVE; }
    std::string GetHost() override { return ""; }
    void OnConnectSuc() override { ++opened; }
    std::string GetWebUniqueName() override { return "table"; }
    void TryTimeOutCallBack() override {}
    int opened = 0;
};

class LocalServerTest : public NetTest {
protected:
    gin::common::PlayerInfo me;
    Table table;
    std::string got;

    explicit LocalServerTest(EngineConfig c = {}) : NetTest(c) {
        me.set_roleid("me");
        me.mutable_headinfo()->set_name("Asha");
        // Returns the address of me, so editing me later changes who watches. The destructor
        // clears the hook because the lambda holds this.
        RoomHooks::Get().lobby.getPlayer = [this] { return &me; };
        for (eMsgId id : {kEntered, kTurn})
            NetMgr::Instance()->RegistHandle(id, [this](const S2CMsgData& d) {
                got += fmt::format("{}:{} ", MsgName(d.ms), LocalServerUtil::byte2HexString(d.Bytes()));
            });
    }
    ~LocalServerTest() override { RoomHooks::Get().lobby.getPlayer = {}; }
    std::string Got() { return std::exchange(got, {}); }
};

TEST_F(LocalServerTest, AnswersInsideTheCall) {
    struct Server : ILocalServer {
        void Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message&) override {
            EXPECT_EQ(role, "me");
            EXPECT_EQ(id, kEnter);
            FakeServerUtil::BuildAndSendServerData(gin::common::EmptyMessage(), kEntered);
        }
    };
    WarpLocalServerWeb web(&table, std::make_shared<Server>());
    web.Connect();
    Frame(0.02);
    // OnConnectSuc is due 0.03 seconds after Connect: 0.02 is too early, 0.04 is past it.
    EXPECT_EQ(table.opened, 0);
    Frame(0.02);
    EXPECT_EQ(table.opened, 1);
    NetMgr::Instance()->StopHandleMsg("a replay");
    web.SendMsg(kEnter, gin::common::EmptyMessage());
    // The handler ran inside SendMsg, so no frame is needed before this check. An empty message
    // has no bytes, hence nothing after the colon.
    EXPECT_EQ(Got(), "CMD_S2C_GAME_ENTER: ");

    auto gone = std::make_unique<Table>();
    LocalServerWeb late(gone.get());
    late.Connect();
    // The table goes before its 0.03 seconds are over; the pending OnConnect must notice and not
    // call it.
    gone.reset();
    Wait(0.1);
}

TEST_F(LocalServerTest, ATutorialsScriptServesItsTable) {
    ASSERT_TRUE(RunScript(XLuaMgr::env().Get(), R"(
        local web, ticks = nil, 0
        local server = {}
        function server:Init(w) web = w end
        function server:FrameLogic() ticks = ticks + 1 end
        function server:Client2Server(role, id)
            web:GetDelayCall(1, 0.5, function() error("replaced") end)
            web:GetDelayCall(2, 0.5, function(n)
                web:SendServerData(16386, role .. id .. n .. (ticks > 10 and "ticking" or ""))
            end)
        end
        function server:Close() web:SendServerData(16386, "end") end
        local_server_lua = { GetLuaServer = function(_, name) return name == "gin13" and server or nil end })",
                          "server"));
    XLuaMgr::Instance()->ReloadLua();
    auto web = std::make_shared<LuaLocalServer>(&table);
    EXPECT_EQ(web->Init("gin13"), web.get());
    web->SendMsg(kEnter, gin::common::EmptyMessage());
    auto text = [](const char* t) { return "CMD_S2C_GAME_ENTER:" + LocalServerUtil::byte2HexString(t) + " "; };
    // 14 frames make 0.467 seconds, short of the script's 0.5; the three after them make 0.567.
    for (int i = 0; i < 14; ++i) Frame(1 / 30.);
    EXPECT_EQ(got, "");
    for (int i = 0; i < 3; ++i) Frame(1 / 30.);
    // The body joins role "me", message id 16385, delay id 2 and "ticking", which needs more than
    // 10 FrameLogic calls. The second delayed call replaced the first, so the error in that one
    // never runs.
    EXPECT_EQ(Got(), text("me163852ticking"));
    web->SendMsg(kEnter, gin::common::EmptyMessage());
    web->AsyClose();
    // Close answers at once. The delayed reply to the message just sent is dropped with the
    // transport, so the next second stays silent.
    EXPECT_EQ(Got(), text("end"));
    Wait(1);
    EXPECT_EQ(got, "");
}

struct Place {
    TemporaryFolder folder;
    EngineConfig Config() const {
        EngineConfig c;
        c.assetFolder = c.dataFolder = folder.GetPath();
        return c;
    }
};

// Place stands first among the bases, so the folder exists before Config() is called for
// LocalServerTest, and it outlives that fixture.
class ReplayTest : protected Place, public LocalServerTest {
protected:
    ReplayTest() : LocalServerTest(Config()) {}
};

TEST_F(ReplayTest, PlaysWhatWasRecordedToWhoeverWatches) {
    gin::game::EnterGameRsp entered;
    for (const char* id : {"me", "rival"}) entered.add_players()->mutable_info()->set_roleid(id);
    gin::game::Turn turn;
    turn.set_id("me");

    // Recorded as it came…
    LocalServerWeb live(&table);
    LocalServerUtil::SaveWebInfo(live, "game.txt", kTurn);
    live.mGetMsgHook(S2CMsgData::Make(kEntered, *Encode(entered)));
    // The hooks are called by hand in place of real traffic. This heartbeat must leave no trace in
    // the journal.
    live.mSendMsgHook(eMsgId::CMD_C2S_GAME_KEEPALIVE);
    live.mSendMsgHook(kEnter);
    // kTurn is the message that triggers saving, so both files exist after this call; 9 is the
    // error code looked for below.
    live.mGetMsgHook(S2CMsgData::Make(kTurn, *Encode(turn), 0, 9));
    const std::string journal = folder.Read("localServerHelper.txt");
    EXPECT_NE(journal.find("CMD_C2S_GAME_ENTER++++++++++++++++++++++++"), std::string::npos);
    EXPECT_EQ(journal.find("KEEPALIVE"), std::string::npos);
    EXPECT_NE(folder.Read("lua_txt/game.txt").find(R"("errorCode": 9)"), std::string::npos);

    // …edited by the developer…
    LocalServerData script;
    script.mSelfId = "guid";
    for (eMsgId id : {kEntered, kTurn}) {
        MsgData d = LocalServerUtil::ToMsgData(S2CMsgData::Make(id, id == kTurn ? *Encode(turn) : *Encode(entered)));
        d.onlineChangeData = MsgName(id);
        script.mDatas.push_back(d);
    }
    script.mDatas[0].clientMs = kEnter;
    script.mDatas[1].handleType = eTimeTrigger;
    script.mDatas[1].waitTime = 500;
    // Turns "me" into "guid" in both bodies while "me" is still the local player; the replay then
    // finds the place to fill in.
    LocalServerUtil::Change2GuidData(script);
    ASSERT_EQ(LocalServerUtil::Save(script, "edited.txt"), 0);

    // …and played to somebody else.
    me.set_roleid("you");
    auto* server = LocalServer::Instance();
    EXPECT_EQ(server->BeginGuid(0, "none.txt"), 1);
    ASSERT_EQ(server->BeginGuid(1, "edited.txt"), 0);
    Wait(1);
    // Not the message the first entry waits for, so nothing goes out.
    server->ClientSend(kTurn);
    Wait(1);
    EXPECT_EQ(got, "");
    LocalServerWeb(&table).SendMsg(kEnter, gin::common::EmptyMessage());
    // One frame longer than a step of 0.033 seconds, enough for the first entry to leave.
    Frame(0.04);
    *entered.mutable_players(0)->mutable_info() = me;
    // The default of initGold, laid over the copied player.
    entered.mutable_players(0)->mutable_info()->set_gold(6000);
    EXPECT_EQ(Got(), "CMD_S2C_GAME_ENTER:" + LocalServerUtil::byte2HexString(*Encode(entered)) + " ");
    // The second entry's 500 milliseconds start on a step after the first has gone out: 0.4
    // seconds fall short, 0.7 are enough.
    Wait(0.4);
    EXPECT_EQ(got, "");
    Wait(0.3);
    turn.set_id("you");
    EXPECT_EQ(Got(), "CMD_S2C_GAME_TURN:" + LocalServerUtil::byte2HexString(*Encode(turn)) + " ");
    Wait(1);
    // The script has run out, so even the message that began it brings nothing more.
    server->ClientSend(kEnter);
    Wait(1);
    EXPECT_EQ(got, "");

    folder.Write("lua_txt/broken.txt", "{\"mDatas\": [{\"handleType\": \"x\"}]}");
    // handleType is text where a number is needed; the exception becomes result 2.
    EXPECT_EQ(server->ParseJsonData(2, "broken.txt"), 2);
}

TEST_F(ReplayTest, ScriptsFindTheMessageDefinitions) {
    LuaProtocWriter::Instance()->ProtocInit();
    EXPECT_NE(folder.Read("protoc/common.proto").find("message KeepAlive {"), std::string::npos);
    EXPECT_NE(folder.Read("protoc/game.proto").find("message TurnPersianRummy {"), std::string::npos);
    EXPECT_NE(folder.Read("protoc/role.proto").find("message ActiveClose {"), std::string::npos);
}

TEST(Hex, TakesCapitalsToo) {
    LogLines log;
    EXPECT_EQ(LocalServerUtil::hexString2Byte("0aFf"), "\x0a\xff");
    // Three digits make no whole bytes, so the result is empty and the length is logged.
    EXPECT_EQ(LocalServerUtil::hexString2Byte("0a0"), "");
    EXPECT_NE(log.All().find("s的长度不是2的倍数，不能转换为byte[],s:3"), std::string::npos);
    EXPECT_EQ(LocalServerUtil::byte2HexString("\x0a\xff"), "0aff");
}

}  // namespace
}  // namespace cr
