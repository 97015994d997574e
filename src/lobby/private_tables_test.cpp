/*
 * Plays invitations to private tables and the purchase of time the way a player meets them. A test
 * speaks as the server, lets the clock run, clicks nodes by their paths, and then checks which
 * views are open and what was sent back. Who sends an invitation matters: the same host is used to
 * test refusals, a fresh one where an earlier refusal must not interfere.
 */
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"
#include "core/android_back.h"
#include "core/system_setting.h"
#include "lobby/entry_rig.h"
#include "lobby/game_choice.h"
#include "lobby/people.h"
#include "lobby/private_table_purchase.h"

namespace cr {
namespace {

using enum PlayMethodType;
using gin::role::PrivateGameInviteNotify;

class PrivateTablesTest : public EntryRig {
protected:
    const std::string kRoom = "private_room/ViewNode_tr/", kBox = "comPopWindow_view/ViewNode_tr/";

    // The host is \"7\" every time, so refusing or blocking one of these invitations also bears on
    // the next. The gold of 1,250,000 is what a later test reads as 1.2M.
    static PrivateGameInviteNotify MakeInvite(int64_t table, PlayMethodType game = Play_13) {
        PrivateGameInviteNotify invite;
        invite.set_game_id(table);
        invite.mutable_host_info()->set_roleid("7");
        invite.mutable_host_info()->mutable_headinfo()->set_name("Meera");
        invite.mutable_host_info()->mutable_headinfo()->set_icon(5);
        invite.mutable_host_info()->set_gold(1'250'000);
        auto& detail = *invite.mutable_game_detail();
        detail.set_game_type(static_cast<int>(game));
        detail.set_point2glod(1);
        detail.set_host("7");
        return invite;
    }
    void Invite(int64_t table, PlayMethodType game = Play_13) {
        Say(eMsgId::CMD_S2C_ROLE_RRIVATE_GAME_NOTIFY, MakeInvite(table, game));
    }
    /// Of somebody else each time: who was refused is silent for a while.
    void InviteAnew(int64_t table) {
        // The counter starts anew with each test's fixture, so the first host in a test is host0,
        // the name the test of refusals expects on the black list.
        auto invite = MakeInvite(table);
        invite.mutable_host_info()->set_roleid(fmt::format("host{}", mHosts++));
        Say(eMsgId::CMD_S2C_ROLE_RRIVATE_GAME_NOTIFY, invite);
    }
    int mHosts = 0;
    void SayAllStakes() {
        for (auto game : {Play_13, Play_TeenPattiGem})
            SayStakes(game, {{0, 10, 1}, {100, 100'000, 50}, {500'000, 1'000'000, 100}});
    }
};

// The second half repeats the same invitation with the host off the list. Without it the test
// would also pass if invitations did not open at all.
TEST_F(PrivateTablesTest, WhoIsBlockedInvitesNobody) {
    const std::string host = MakeInvite(42, Play_13).host_info().roleid();
    People::Get().AddBlackList(host);
    Invite(42);
    Wait(1);
    EXPECT_FALSE(IsOpen("private_room"));
    People::Get().RemoveBlackList(host);
    Invite(42);
    Wait(1);
    EXPECT_TRUE(IsOpen("private_room"));
}

// The second and third rounds are the point: each follows a refusal by the same host, who would be
// silent by now if not on the friends list.
TEST_F(PrivateTablesTest, AFriendMayAskAgainAtOnce) {
    UIManager::Instance()->OpenView("lobby_view_v2");
    auto host = std::make_shared<gin::role::FriendList>();
    host->set_role(MakeInvite(1, Play_13).host_info().roleid());
    People::Get().friendsList.push_back(host);
    for (int times = 0; times < 3; ++times) {
        Invite(42);
        Wait(1);
        EXPECT_TRUE(IsOpen("private_room")) << times;
        Click(kRoom + "btngroup_tr/levelupClose_tr");
        Wait(1);
        EXPECT_FALSE(IsOpen("private_room")) << times;
    }
}

TEST_F(PrivateTablesTest, WhoWasRefusedIsSilentForMinutes) {
    UIManager::Instance()->OpenView("lobby_view_v2");
    Invite(41);
    // Longer than the ten seconds an invitation stays, so it ends by itself. This must not count
    // as a refusal.
    Wait(13);
    EXPECT_FALSE(IsOpen("private_room")) << "nobody was there to say no";
    Invite(42);
    Wait(1);
    AndroidBackInvoke::DoBack();
    Wait(1);
    EXPECT_FALSE(IsOpen("private_room")) << "the back key says no, too";
    // The same host as before, now refused by the back key; this one must not open.
    Invite(43);
    Wait(1);
    EXPECT_FALSE(IsOpen("private_room"));
    InviteAnew(44);
    Wait(1);
    EXPECT_TRUE(IsOpen("private_room")) << "others may ask";
    // Blocking does three things, checked in turn: it tells the server, fills the local list and
    // closes the invitation.
    Click(kRoom + "right_tr/btnBlock_tr");
    EXPECT_EQ(Next<gin::role::AddBlackList>(eMsgId::CMD_C2S_ROLE_BLACKLIST_ADD).role(), "host0");
    EXPECT_TRUE(People::Get().IsContainInBlackList("host0"));
    Wait(1);
    EXPECT_FALSE(IsOpen("private_room"));
}

TEST_F(PrivateTablesTest, AFriendsTableIsJoined) {
    UIManager::Instance()->OpenView("PlayInfo_view", {Play_Gin});  // waits for stakes as well
    Invite(42);
    Wait(1);
    EXPECT_TRUE(IsOpen("private_room"));
    EXPECT_FALSE(IsShown("lobby_view_v2"));
    EXPECT_EQ(TextAt(kRoom + "right_tr/friendItem/infoNode/coinR_txt"), "1.2M");
    // Accepting before the stakes have arrived must neither close the invitation nor lose it; the
    // same button works once they are there.
    Click(kRoom + "btngroup_tr/btnPolicy_tr");
    Wait(1);
    EXPECT_TRUE(IsOpen("private_room")) << "the limits are not known yet";
    SayAllStakes();
    EXPECT_EQ(TextAt(kRoom + "middle_tr/title2_txt/bg/value2_txt"), "50");
    // Arrives while 42 is on the screen and has to wait behind it. The acceptance that follows
    // must join 42 and drop this one.
    Invite(43);
    Click(kRoom + "btngroup_tr/btnPolicy_tr");
    EXPECT_EQ(Next<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH).ShortDebugString(),
              "gameType: 2 point2Glod: 1 is_private: true private_game_id: 42");
    EXPECT_EQ(EnterGameInfo::Get()->roomID, 42);
    EXPECT_TRUE(EnterGameInfo::Get()->isNoPrivateRoomInvite);
    EXPECT_FALSE(IsOpen("private_room")) << "the others are forgotten";
    EXPECT_TRUE(IsShown("lobby_view_v2")) << "until the answer comes";
}

/// However an invitation ends, the lobby is back and the next one comes.
TEST_F(PrivateTablesTest, EveryWayOutOfAnInvitation) {
    // The result is dropped; the call is here for the top view itself, which each case later
    // expects to be shown.
    UIManager::Instance()->GetTopView();
    SayAllStakes();
    struct Case {
        const char* what;
        std::function<void()> end;
        bool nextComes = true;
    };
    const std::string close = kRoom + "btngroup_tr/levelupClose_tr", accept = kRoom + "btngroup_tr/btnPolicy_tr";
    // Each case ends the first invitation in its own way. After the new log-in the waiting ones
    // must be gone, so nextComes is false there.
    for (const Case& c :
         {Case{"closing", [&] { Click(close); }}, Case{"time", [&] { Wait(11); }},
          Case{"too poor",
               [&] {
                   // One piece of gold is too little for the table, so accepting opens a box
                   // instead. The gold is put back for the cases after it.
                   Lobby().GetPlayer().set_gold(1);
                   Click(accept);
                   Wait(1);
                   EXPECT_TRUE(IsOpen("comPopWindow_view"));
                   Lobby().GetPlayer().set_gold(20'000);
               }},
          Case{"a new log-in",
               [&] { UIManager::Instance()->CloseAll(false), UIManager::Instance()->OpenView("lobby_view_v2"); },
               false}}) {
        SCOPED_TRACE(c.what);
        InviteAnew(1);
        // Two hosts invite to the same table 2, and this must show only once. The wait of 12
        // seconds below outlasts one invitation of ten but not two, so a second showing would
        // still be open at the check.
        InviteAnew(2);
        InviteAnew(2);
        Wait(1);
        c.end();
        Wait(1);
        EXPECT_EQ(IsShown("private_room"), c.nextComes);
        if (c.nextComes) Wait(12);
        EXPECT_FALSE(IsOpen("private_room"));
        EXPECT_TRUE(IsShown("lobby_view_v2"));
        EXPECT_TRUE(IsShown("top_view"));
        InviteAnew(3);
        EXPECT_TRUE(IsShown("private_room"));
        // Waits out the new invitation. If an older one had survived the log-in, it would come up
        // now.
        if (!c.nextComes) {
            Wait(12);
            EXPECT_FALSE(IsOpen("private_room")) << "older ones ended with the lobby";
        }
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("lobby_view_v2");
        Frame();
        Wait(0.1);
    }
    // No case may have asked for a match, not even the one that clicked accept without enough
    // gold.
    EXPECT_TRUE(Asked<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH).empty());
}

// Tries two reasons for silence, a visit being asked for and the setting switched off. One check
// at the end covers both, as either invitation would have opened the room.
TEST_F(PrivateTablesTest, WhoIsBusyIsLeftAlone) {
    Visit::Get().Ask(1);
    Invite(1);
    Visit::Get().StopAsking();
    SystemSetting::Instance()->SetChallengeRequest(false);
    Invite(2);
    SystemSetting::Instance()->SetChallengeRequest(true);
    EXPECT_FALSE(IsOpen("private_room"));
}

TEST_F(PrivateTablesTest, TimeIsBoughtOnceConfirmed) {
    auto bought = [this] { return Asked<gin::role::BuyPrivateRoomTime>(eMsgId::CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME); };
    UIManager::Instance()->OpenView("privateTablePurchase_view");
    Frame();
    // In the tables used here the last package costs least per second, so it alone carries the
    // mark.
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(IsShown(fmt::format("privateTablePurchase_view/ContentNode/item_{}/exclusive", i)), i == 3);
    // Tries both sides of the limit of eleven wins. As the texts are numbered 1 and 2, 3 - words
    // names the other one.
    for (auto [wins, words] : {std::pair{10, 2}, {11, 1}}) {
        Lobby().GetPlayer().set_win(wins);
        // The text is chosen when the page is shown, so a changed number of wins needs a new
        // opening.
        UIManager::Instance()->CloseView("privateTablePurchase_view");
        UIManager::Instance()->OpenView("privateTablePurchase_view");
        EXPECT_TRUE(IsShown(fmt::format("privateTablePurchase_view/ConstNode/pri_words{}_tr", words)));
        EXPECT_FALSE(IsShown(fmt::format("privateTablePurchase_view/ConstNode/pri_words{}_tr", 3 - words)));
    }
    // Enough for item_1 but not for item_2, so one click leads to the hint and the other to the
    // confirmation.
    Lobby().GetPlayer().set_gold(10'000);
    Click("privateTablePurchase_view/ContentNode/item_2");
    Wait(1);
    EXPECT_EQ(TextAt(kBox + "contentNode/content_txt"), Localization::GetStr("GV_35"));
    Click(kBox + "btnClose_tr");
    Wait(1);
    Click("privateTablePurchase_view/ContentNode/item_1");
    Wait(1);
    // The confirmation is open by now, but nothing may be sent before the yes.
    EXPECT_TRUE(bought().empty());
    Click(kBox + "btnSure_tr");
    // The second package, item_1, has id 2, as ids count from 1.
    EXPECT_EQ(Next<gin::role::BuyPrivateRoomTime>(eMsgId::CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME).id(), 2);

    innerPrivatePurchase_view::Open();
    // Must find the first overlay and do nothing. A second one would still be there after the
    // click closes one.
    innerPrivatePurchase_view::Open();
    Wait(1);
    // The name appears twice because the prefab hangs under a parent of the same name.
    const std::string overlay = "top_view/innerPrivatePurchase_view/innerPrivatePurchase_view";
    Click(overlay + "/buygems_bluebar/contentsNode/item_0");
    Wait(1);
    EXPECT_FALSE(IsOpen(overlay));
    Click(kBox + "btnSure_tr");
    EXPECT_EQ(Next<gin::role::BuyPrivateRoomTime>(eMsgId::CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME).id(), 1);
    // Already closed by the click, so this call must pass without effect.
    innerPrivatePurchase_view::Close();
}

}  // namespace
}  // namespace cr
