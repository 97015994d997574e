/*
 * Plays the client against a local server as a player would: it clicks nodes by name, waits for a
 * view or a condition, and then checks open views, stored settings, log lines or what the server
 * holds. The fixture begins the log-in, and most tests then click a log-in button and wait for the
 * lobby before they act. Faults are ordered from the server as text through all.Control, before
 * the step that is to meet them. Server state is read and changed inside GetHost().Do. Tests that
 * loop over cases bring the client back to a known view at the end of a pass, since the next pass
 * starts from there.
 */
#include "lobby/game_lobby.h"
#include "lobby/at_screen.h"
#include "lobby/entry_util.h"
#include "lobby/fake_table.h"
#include "lobby/game_choice.h"
#include "lobby/offers.h"

#include <gtest/gtest.h>

#include "boot/platform_bridges.h"
#include "boot/res_util.h"
#include "contracts/account.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/custom_debug_writer.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "engine/robot.h"
#include "engine/store.h"
#include "engine/test_device.h"
#include "engine/text.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "net/local_server_web.h"

namespace cr {
namespace {

/// The client as a player has it, from the log-in view on.
class LobbyTest : public ServerRig, public AtScreen {
protected:
    LobbyTest() : AtScreen(*engine) {
        Localization::ChangeLanguage("eng");
        LoginMgr::Instance()->AutoLogin();
        Frame(1);
    }

    // The result must be asserted, because the lines after it use the lobby and its nodes.
    [[nodiscard]] bool Arrives() {
        return Until([] { return IsOpen("lobby_view_v2"); });
    }
    // The count is written through a reference inside Do, so the return relies on Do having run
    // its function by the time it comes back.
    size_t Links() {
        size_t n = 0;
        all.GetHost().Do([&] { n = all.GetServer().GetLinks().size(); });
        return n;
    }
};

// The guest's id is kept to compare after the second log-in: another button must lead to the same
// role, while the shown name becomes the account's.
TEST_F(LobbyTest, AGuestComesInLeavesAndComesBackWithAnAccount) {
    Click("btnGuest_tr");
    ASSERT_TRUE(Arrives());
    const std::string guest = RoleInfo::Instance()->mSelfId();
    EXPECT_FALSE(guest.empty());
    EXPECT_EQ(LocalPlayer::GetSelfId(), guest);
    const auto& info = RoleInfo::Instance()->mLoginRsp()->playeinfo();
    EXPECT_EQ(TextAt("lobby_view_v2/AlphaEvent_tr/HeadInfo/name_txt"), info.headinfo().name());
    EXPECT_TRUE(GameLobby::Instance()->HasLink());
    EXPECT_EQ(engine->GetStore().GetText("LASTLOGIN"), "eGuist");
    Frame();
    EXPECT_FALSE(MsgHideView::IsShowing());

    LoginMgr::Instance()->Logout();
    Frame();
    EXPECT_TRUE(IsOpen("login_view"));
    EXPECT_FALSE(IsOpen("lobby_view_v2"));
    // Leaving must end the server's side of the link as well. Waiting for zero links also keeps
    // the old link from being mistaken for the next one.
    EXPECT_TRUE(Until([&] { return Links() == 0; }));
    Frame(1);
    Click("btnGoogle_tr");
    ASSERT_TRUE(Arrives());
    EXPECT_EQ(RoleInfo::Instance()->mSelfId(), guest) << "who keeps everything";
    EXPECT_EQ(TextAt("lobby_view_v2/AlphaEvent_tr/HeadInfo/name_txt"), "Desktop player");
    // The whole log of both log-ins is searched for the session token, which must not be written
    // there. An empty token would be found at position 0 and fail the check too, so it cannot pass
    // for want of a token.
    const std::string lines = log.All();
    EXPECT_EQ(lines.find(RoleInfo::Instance()->mAccountRsp()->token()), std::string::npos);
}

TEST_F(LobbyTest, ALostLinkComesBack) {
    Click("btnGuest_tr");
    ASSERT_TRUE(Arrives());
    all.Control("drop");
    // The log line is awaited first, because HasLink could still be true from before the drop was
    // noticed, and the next check would then prove nothing.
    EXPECT_TRUE(Until([&] { return log.All().find("LobbyNet_____:重新连接") != std::string::npos; }, 0.01));
    EXPECT_TRUE(Until([&] { return GameLobby::Instance()->HasLink(); }));
    EXPECT_TRUE(IsOpen("lobby_view_v2"));
}

TEST_F(LobbyTest, ARefusingLobbyLeadsBackToTheLogIn) {
    struct Case {
        int error;
        const char* view;
    };
    // Each error has its own view: 169 opens the maintenance notice, 162 and 188 the common
    // message box. The 1 in the command spoils a single answer, so each pass has to order its own
    // refusal.
    for (const Case& c :
         {Case{162, "comPopWindow_view"}, Case{169, "maintainNotify_view"}, Case{188, "comPopWindow_view"}}) {
        all.Control(fmt::format("spoil 12290 refuse 1 {}", c.error));
        Click("btnGuest_tr");
        ASSERT_TRUE(Until([&] { return IsOpen(c.view); }));
        EXPECT_TRUE(IsOpen("login_view")) << c.error;
        // After a refusal no cached log-in may be left on the disk.
        EXPECT_FALSE(std::filesystem::exists(data / "client/cache/logincache.txt"));
        // The notice and the old log-in view are both closed, so that the next click meets a fresh
        // button with nothing in front of it.
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("login_view");
        Frame(1);
    }
    // With the ordered refusals used up, the same button leads in, so none of them has left a
    // lasting mark on the client.
    Click("btnGuest_tr");
    EXPECT_TRUE(Arrives());
}

TEST_F(LobbyTest, AStaleLogInIsMadeAnewBeforeThePlayerIsTroubled) {
    // The first number is how many answers are spoiled, the second the error. One refusal or one
    // silence is overcome by a second attempt that the player does not notice; with two refusals
    // the second attempt fails as well, and the message box appears. That case stands last because
    // it leaves its box open and does not log out.
    for (const char* trouble : {"refuse 1 1", "silent 1", "refuse 2 1"}) {
        SCOPED_TRACE(trouble);
        Click("btnGuest_tr");
        ASSERT_TRUE(Arrives());
        // Coming in and leaving once gives the client an earlier log-in, which the spoiled attempt
        // below then finds to be stale.
        LoginMgr::Instance()->Logout();
        Frame(1);
        all.Control(fmt::format("spoil 12290 {}", trouble));
        const double before = Now();
        Click("btnGuest_tr");
        if (std::string_view(trouble) == "refuse 2 1") {
            EXPECT_TRUE(Until([&] { return IsOpen("comPopWindow_view"); }));
        } else {
            EXPECT_TRUE(Until([] { return IsOpen("lobby_view_v2"); }, .01));
            // One silent attempt takes ten seconds, so twelve leave less than two for the one that
            // succeeds. A second silent attempt would break the limit.
            EXPECT_LT(Now() - before, 12) << "an attempt lasts ten seconds";
            EXPECT_FALSE(IsOpen("comPopWindow_view"));
            LoginMgr::Instance()->Logout();
            Frame(1);
        }
    }
}

TEST_F(LobbyTest, ASilentLobbyIsGivenUp) {
    all.Control("spoil 12290 silent -1");
    Click("btnGuest_tr");
    UIManager::Instance()->OpenMessageBox("", "the table is lost, too", {}, "");  // one notice is enough
    // The tip is awaited before the box, so both signs of giving up are checked, in this order.
    EXPECT_TRUE(Until([&] { return TipsMessage::IsHas(Localization::GetStr("LOGIN_LNG_09")); }, 0.01));
    EXPECT_TRUE(Until(
        [] { return TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt") == Localization::GetStr("NET_7"); },
        0.01));
    Frame(1);
    // A single click must clear the screen. If the notice had been stacked on the box opened
    // above, one of the two would still be open at the next check.
    Click("btnSure_tr");
    Frame(1);
    EXPECT_FALSE(IsOpen("comPopWindow_view"));
    EXPECT_TRUE(IsOpen("login_view"));
}

/// Whatever happens to the lobby meanwhile, the player sees it after the table.
TEST_F(LobbyTest, ARunningTableIsNotDisturbed) {
    const auto box = [] { return IsOpen("comPopWindow_view"); };
    struct Case {
        const char* control;
        const char* view;
        const char* text;
    };
    // Declared outside the loop because the callback stored in the lobby captures it by reference
    // and may still be called after a pass has ended.
    bool refused = false;
    // The empty case is a plain drop that mends itself. In the others the reconnection fails for
    // good, and the view named here may appear only after the table. The maintenance case needs no
    // text, since text is compared only when the message box is open.
    for (const Case& c : {Case{"", "", ""}, Case{"spoil 12290 refuse 1 162", "comPopWindow_view", "SERVER_ERROR_162"},
                          Case{"spoil 12290 refuse 1 169", "maintainNotify_view", nullptr},
                          Case{"spoil 12290 silent -1", "comPopWindow_view", "NET_7"}}) {
        SCOPED_TRACE(c.control);
        Click("btnGuest_tr");
        ASSERT_TRUE(Arrives());
        FakeTable table;
        table = true;
        UIManager::Instance()->CloseAll(false);  // as tables do
        // A new answer is recognised by its pointer. Holding the old one keeps it alive, so the
        // new object cannot turn up at the same address.
        const auto answer = GameLobby::Instance()->mLoginRsp;
        // The fault is ordered before the drop, so that the reconnection already runs into it.
        if (*c.control) all.Control(c.control);
        all.Control("drop");
        if (!*c.control) {
            EXPECT_TRUE(Until([&] { return GameLobby::Instance()->mLoginRsp != answer; }, 0.01));
            EXPECT_FALSE(IsOpen("lobby_view_v2"));
            EXPECT_TRUE(GameLobby::Instance()->HasLink());
        } else {
            refused = false;
            GameLobby::Instance()->mWebStateCallBack = [&](int state) { refused |= state == 2; };
            // Either sign ends the wait: state 2 from the callback, or the log line about giving
            // up during a game.
            EXPECT_TRUE(
                Until([&] { return refused || log.All().find("try out,is in game") != std::string::npos; }, 0.02));
            Frame(1);
            EXPECT_FALSE(IsOpen(c.view));
        }
        table = false;
        UIManager::Instance()->OpenView("lobby_view_v2");
        // The table ends and the lobby's view opens before this message is sent. The checks follow
        // without a frame between, so the notice kept back must be open as soon as Tell returns.
        Tell(eMsg::eEnterLobby);
        EXPECT_EQ(box(), std::string_view(c.view) == "comPopWindow_view");
        if (box()) {
            EXPECT_EQ(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"), Localization::GetStr(c.text));
            Frame(1);
            Click("btnSure_tr");
        } else if (*c.view) {
            EXPECT_TRUE(IsOpen(c.view));
        } else {
            // Without a notice nothing leads out of the lobby, so this case logs out itself; all
            // cases must end at the log-in view.
            LoginMgr::Instance()->Logout();
        }
        Frame(1);
        EXPECT_TRUE(IsOpen("login_view"));
        all.Control("open");
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("login_view");
        Frame(1);
    }
}

TEST_F(LobbyTest, TheServerHearsTheDevicesLanguage) {
    TestDevice device;
    Click("btnGuest_tr");
    ASSERT_TRUE(Arrives());
    const std::string role = RoleInfo::Instance()->mSelfId();
    for (auto [code, name] : {std::pair{"en", "English"}, {"fr", "French"}, {"zh-Hans", "Chinese"}, {"x", "Unknown"}}) {
        device.language = code;
        // The new language is set before the drop, so it is the reconnection that reports it. An
        // unknown code such as "x" must arrive as "Unknown".
        all.Control("drop");
        std::string heard;
        const auto hears = [&] {
            all.GetHost().Do([&] { heard = all.GetPlayers().GetNote(role, "language"); });
            return heard == name;
        };
        EXPECT_TRUE(Until(hears, .05)) << name << ", not " << heard;
    }
}

TEST_F(LobbyTest, TableTimeCostsWhatThePlayerReads) {
    Click("btnGuest_tr");
    ASSERT_TRUE(Arrives());
    GameLobby& lobby = *GameLobby::Instance();
    const auto& packages = XLuaMgr::Instance()->buyPrivateChat;
    // Purchase ids count from 1 and the table's rows from 10: at i = 2 the client buys id 3 and is
    // compared with row 12.
    for (int i = 0; i < 4; ++i) {
        const int gold = lobby.GetPlayer().gold();
        const int64_t left = Offers::Get().PrivateRoomTime();
        gin::role::BuyPrivateRoomTime buy;
        buy.set_role_id(lobby.GetPlayer().roleid());
        buy.set_id(i + 1);
        lobby.SendNetMsg(eMsgId::CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME, buy);
        // The wait ends on a clear gain in time, not on any small change. The gold is then
        // compared exactly, the time with a tolerance of 5.
        ASSERT_TRUE(Until([&] { return Offers::Get().PrivateRoomTime() > left + 100; }));
        EXPECT_EQ(gold - lobby.GetPlayer().gold(), packages.GetInt(10 + i, "diamond_demand"));
        EXPECT_NEAR(Offers::Get().PrivateRoomTime() - left, packages.GetInt(10 + i, "time"), 5);
    }
}

/// What is behind the door does not matter here.
struct Door : GameEntryBase {
    // Static, because the entry is registered by type and the test holds no object of it. The test
    // sets it back to 0 for each page.
    static inline int sEntered = 0;
    std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
    std::shared_ptr<IGameViewCreator> GetCreator() override { return nullptr; }
    int Enter() override { return ++sEntered; }
};

TEST_F(LobbyTest, TwoTapsFromTheChoiceOfAGameToASeat) {
    // A table where nothing happens: the empty overrides keep play from moving on while the test
    // looks only at the way to the seat.
    struct Idle : standin::Table {
        void BeginRound() override {}
        void OnFrame(int, const standin::Frame&) override {}
        void OnThought(int) override {}
        void OnTimeUp(int) override {}
    };
    all.GetHost().Do([&] {
        all.GetTables().Add(2, {3, standin::MakeStakes(1), [] { return std::make_unique<Idle>(); }});
    });
    GinEntryUtil::Regist<Door>(PlayMethodType::Play_13, {.name = "rummy", .canBePrivate = true});
    Click("btnGuest_tr");
    ASSERT_TRUE(Arrives());
    for (auto page : {PlayMethodType::Play_13, PlayMethodType::Play_Private}) {
        Door::sEntered = 0;
        UIManager::Instance()->OpenView("PlayInfo_view", {page});
        const char* stake = "PlayInfo_view/ViewNode_tr/detailInfoNode/GoldNode_tr/stake_1";
        ASSERT_TRUE(Until([&] { return Node::FindInScene("UGUI/Root/" + std::string(stake))->IsActive(); }));
        Frame(1);
        Click(stake);
        // Half a second passes before the count is read, so a second entry within that time would
        // make it 2 and the wait for exactly 1 would fail.
        Frame(0.5);
        ASSERT_TRUE(Until([] { return Door::sEntered == 1; }));
        EXPECT_EQ(GameChoice::Get().ePrivateGameState, page == PlayMethodType::Play_Private
                                                           ? ePrivateGameState::PrivateMaster
                                                           : ePrivateGameState::NoPrivate);
        UIManager::Instance()->CloseAll(false);
        all.GetHost().Advance(40);  // nobody came: the seat is free again
    }
}

TEST_F(LobbyTest, TheLobbyAsksForAnUpdate) {
    struct Case {
        std::vector<int> versions;
        bool update;
    };
    data.Write("client/version_1.txt", R"({"mVersionNum": "v.9.3.5"})");
    // No one logs in here, so the lobby is made by hand before the push is handed to NetMgr.
    GameLobby::Instance();
    // The first number is not compared with the client's 9; the next two are, against its 3.5. So
    // 4.5 and 3.6 ask for an update, 3.5 and the older 2.4 do not. A list that starts with 99 or
    // has fewer than four numbers must be ignored.
    for (const Case& c : {Case{{1, 3, 5, 0}, false}, Case{{1, 4, 5, 0}, true}, Case{{1, 3, 6, 0}, true},
                          Case{{1, 2, 4, 0}, false}, Case{{99, 9, 9, 9}, true}, Case{{1, 4}, true}}) {
        // A marker text tells a push that was ignored from one that stored "no update": only the
        // latter overwrites it.
        engine->GetStore().SetText(ResUtil::updateLaunchKey, "as before");
        gin::role::ResUpdate update;
        for (int v : c.versions) update.add_verlist(v);
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(eMsgId::CMD_S2C_ROLE_RES_UPDATE, *Encode(update)));
        const bool changed = engine->GetStore().GetText(ResUtil::updateLaunchKey) != "as before";
        EXPECT_EQ(changed, c.versions.size() == 4 && c.versions[0] < 99);
        if (changed) {
            EXPECT_EQ(engine->GetStore().GetInt(ResUtil::updateLaunchKey) == 1, c.update);
        }
    }
}

}  // namespace
}  // namespace cr
