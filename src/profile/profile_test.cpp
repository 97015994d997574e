/*
 * Plays through the player's profile and the views around it: friends, portrait, season boxes,
 * change of rank, new levels and gifts. A simulated lobby receives server messages and clicks, and
 * the tests compare what is visible, what is stored in the player and what was requested. Much of
 * the state is global, such as the selected player, the flag for an open profile question and the
 * current login, so the tests set it up and put it back themselves. Many waits let an animation or
 * a delay pass before the next click can count.
 */
#include "profile/profile.h"
#include "boot/login_mgr.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_social.pb.h"
#include "core/android_back.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/small_widgets.h"
#include "engine/assets.h"
#include "engine/graphic.h"
#include "engine/input.h"
#include "lobby/entry_rig.h"
#include "lobby/fake_table.h"
#include "lobby/people.h"
#include "lobby/rewards.h"
#include "lobby/view_inputs.h"
#include "profile/devtools/season_reward_item.h"

namespace cr {
namespace {

using enum eMsgId;

class ProfileTest : public EntryRig {
protected:
    static constexpr const char *kView = "roleinfo_view_v2",
                                *kPage = "roleinfo_view_v2/ViewNode_tr/informationNode_tr/",
                                *kPanel = "roleinfo_view_v2/chooseHeadIcon_tr/panel_tr/";

    ProfileTest() { RegistProfile(); }
    // The flag is static and OpenOther clears it, so without this a test could leave the next one
    // unable to ask.
    ~ProfileTest() override { RoleDisplayInfo::CanBeAsked() = true; }

    void OpenOwn() {
        Wait(0.1);  // the lobby fades in
        Click("HeadInfo/headMask/headImage_img");
        Wait(0.5);
    }
    // Puts the state where a click on another player would: the question is marked as under way
    // and the selection is cleared before it is filled. The profile stays hidden until a friend
    // status comes. The braces in the name look like a placeholder and must survive formatting.
    void OpenOther(const std::string& role) {
        RoleDisplayInfo::CanBeAsked() = false;
        RoleDisplayInfo::GetSelected() = {};
        RoleDisplayInfo::GetSelected().roleId = role;
        RoleDisplayInfo::GetSelected().name = "{2} Meera";
        RoleDisplayInfo::GetSelected().gold = 77;
        UIManager::Instance()->OpenView(kView);
    }
    static void SayStatus(eMsgId id, int success) {
        gin::common::FriendRequestStatus answer;
        answer.set_success(success);
        Say(id, answer);
    }
    static void Befriend(const std::string& role) {
        gin::role::RetFriendList friends;
        friends.add_data()->set_role(role);
        Say(CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
    }
    // The view is closed directly, without a click, and the frame lets the closing take effect.
    void Close() {
        UIManager::Instance()->CloseView(kView, Node::FindInScene("UGUI/Root/" + std::string(kView))->Get<UIBase>());
        Frame();
    }
};

TEST_F(ProfileTest, OwnAndOthers) {
    RoleDisplayInfo::CanBeAsked() = false;  // somebody else's never came
    OpenOwn();
    EXPECT_EQ(TextAt(std::string(kPage) + "coins/value"), "20,000");
    EXPECT_EQ(TextAt(std::string(kPage) + "id_txt"), "ID: 100001");
    for (const char* button : {"btnAddFriend_tr", "btnRemoveFriend_tr", "btnAddBlackList_tr"})
        EXPECT_FALSE(IsShown(std::string(kPage) + button)) << button;
    gin::role::UpdatePlayerMoney money;
    money.set_gold(5);
    money.set_gem(6);
    Say(CMD_S2C_ROLE_UPDATE_MONEY, money);
    EXPECT_EQ(TextAt(std::string(kPage) + "coins/value"), "5");
    Close();

    OpenOther("7");
    EXPECT_FALSE(IsShown(std::string(kView) + "/ViewNode_tr")) << "not before the server knows";
    // Two statuses arrive in a row, and the page must still end up with just one of the two friend
    // buttons.
    SayStatus(CMD_S2C_ROLE_RET_FRIEND_STATUS, 1);
    SayStatus(CMD_S2C_ROLE_RET_FRIEND_STATUS, 0);
    EXPECT_TRUE(IsShown(std::string(kPage) + "btnRemoveFriend_tr"));
    EXPECT_FALSE(IsShown(std::string(kPage) + "btnAddFriend_tr"));
    // This is the player's own money. It may not replace the masked figures of the other player
    // who is shown.
    Say(CMD_S2C_ROLE_UPDATE_MONEY, money);
    // The backslash keeps the question marks and the slash from being read as a trigraph by older
    // language modes; the text itself has no backslash.
    for (auto [fact, mask] : {std::pair{"coins", "??????"}, {"highestWin", "????"}, {"roundDetail", "?\?/??"}})
        EXPECT_EQ(TextAt(kPage + std::string(fact) + "/value"), mask);
    EXPECT_FALSE(IsShown(std::string(kView) + "/ViewNode_tr/tabsNode/tabPerformance_tr")) << "nothing to read there";
    Close();
}

TEST_F(ProfileTest, WhatWasWonIsReadFirst) {
    Lobby().GetPlayer().set_win(5);
    Lobby().GetPlayer().set_lost(10);
    for (const char* language : {"urd", "eng"}) {
        Localization::ChangeLanguage(language);
        OpenOwn();
        const Text* record = Node::FindInScene("UGUI/Root/" + std::string(kPage) + "roundDetail/value")->Get<Text>();
        // Gives the horizontal place where a number is drawn, which can differ from its order in
        // the string.
        const auto at = [&](const char* number) {
            return record->GetCaret(static_cast<int>(record->GetText().find(number))).x;
        };
        // One comparison serves both languages: 5 was won and 10 lost, so 5 stands to the right of
        // 10 exactly when the text runs from right to left.
        EXPECT_EQ(at("5") > at("10"), Mirrored::IsRightToLeft()) << language;
        Close();
    }
}

/// The answer does not say whom it is about.
TEST_F(ProfileTest, ALateFarewellIsNobodyElses) {
    gin::role::RetFriendList friends;
    // Both are friends at first, so a farewell credited to the wrong one would show in the list.
    for (const char* role : {"7", "8"}) friends.add_data()->set_role(role);
    Say(CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
    OpenOther("7");
    Wait(0.5);
    Click(std::string(kPage) + "btnRemoveFriend_tr");
    Wait(0.5);
    EXPECT_TRUE(Asked<gin::common::FriendRequest>(CMD_C2S_ROLE_DELETE_FRIEND_REQ).empty()) << "not without a question";
    Click("comPopWindow_view/ViewNode_tr/btnSure_tr");
    Close();
    // The friend list is asked for anew, so the outcome is learnt even though the profile that
    // asked is gone.
    EXPECT_EQ(Asked<gin::common::EmptyMessage>(CMD_C2S_ROLE_GET_FRIEND_LIST).size(), 1u);
    OpenOther("8");
    Wait(0.5);
    // The answer meant for 7 arrives while 8 is open. It must neither close this profile nor
    // strike 8 from the friends.
    SayStatus(CMD_S2C_ROLE_DELETE_FRIEND_RETURN, 0);
    Wait(0.5);
    EXPECT_TRUE(IsOpen(kView));
    EXPECT_TRUE(People::Get().IsContainFriend("8"));
}

TEST_F(ProfileTest, TheBackKeyLeavesOneThingAtATime) {
    OpenOwn();
    // Each pair is a button and the panel it opens over the profile.
    const std::pair<std::string, std::string> panels[] = {
        {std::string(kPage) + "lvStar_tr", "levelTips_tr"},
        {std::string(kPage) + "headMask", "chooseHeadIcon_tr"},
        {"ViewNode_tr/seasonNode_tr/seasonRankHead_tr", "rewardRulesNode_tr"}};
    for (auto& [button, panel] : panels) {
        // The last button lies on the season tab, which has to be opened first.
        if (panel == "rewardRulesNode_tr") Click("tabSeason_tr");
        Click(button);
        EXPECT_TRUE(IsShown(std::string(kView) + "/" + panel));
        // The first press of the back key closes the panel alone; the profile goes with a further
        // press, once no panel is left.
        AndroidBackInvoke::DoBack();
        EXPECT_FALSE(IsShown(std::string(kView) + "/" + panel));
        EXPECT_TRUE(IsShown(std::string(kView) + "/ViewNode_tr"));
    }
    AndroidBackInvoke::DoBack();
    Wait(0.5);
    EXPECT_FALSE(IsOpen(kView));
}

/// Whatever becomes of the question, the next profile opens.
TEST_F(ProfileTest, AProfileThatNeverComesBlocksNoOther) {
    // The question can end in three ways: no answer within six seconds, all views closed, or an
    // answer. Each has to allow questions again.
    const std::function<void()> ends[] = {[&] { Wait(6); }, [&] { UIManager::Instance()->CloseAll(false); },
                                          [&] { SayStatus(CMD_S2C_ROLE_RET_FRIEND_STATUS, 0); }};
    for (auto& end : ends) {
        OpenOther("7");
        EXPECT_FALSE(RoleDisplayInfo::CanBeAsked());
        end();
        Frame();
        EXPECT_TRUE(RoleDisplayInfo::CanBeAsked());
    }
    // The last way was an answer, which opened the profile, so it is closed before the next
    // attempt.
    Close();
    OpenOther("7");
    // The logout comes while the question is open. The answer that follows belongs to the old
    // session and may not open the profile.
    LoginMgr::Instance()->Logout();
    Frame();
    SayStatus(CMD_S2C_ROLE_RET_FRIEND_STATUS, 0);
    EXPECT_FALSE(IsOpen(kView));
}

TEST_F(ProfileTest, ANewFace) {
    Lobby().GetPlayer().set_area(0x1147);  // a woman from area 7, and bits of somebody else's
    OpenOwn();
    Click(std::string(kPage) + "headMask");
    // Only the bit for the gender may change: 0x1147 without 0x40 is 0x1107. The area 7 and the
    // higher bits have to come through untouched.
    Click(std::string(kPanel) + "btnGenderBoy_tr");
    const std::string heads = std::string(kPanel) + "list_tr/Viewport/HeadIconContent_tr";
    Node* rows = Node::FindInScene("UGUI/Root/" + heads);
    ASSERT_EQ(rows->GetChildCount(), 13);
    EXPECT_TRUE(rows->GetChild(4)->Find("chooseBg")->IsActive()) << "the one that is worn";
    // Head 6 in the list is sent as "5", so the place in the list is not the number of the
    // portrait.
    auto choose = [&](int i) { Click(heads + "/head_" + std::to_string(i)); };
    choose(6);
    Click(std::string(kPanel) + "btnChooseGender_tr");
    EXPECT_EQ(Next<gin::role::AreaChangeC2S>(CMD_C2S_ROLE_COMFIRM_AREA_CHANGE).area(), 0x1107);
    EXPECT_EQ(Next<gin::role::SetPlayerInfo>(CMD_C2S_ROLE_SET_PLAYER_INFO).avator(), "5");
    // Another head is marked between the request and its answer, to tell the two apart.
    choose(2);
    Say(CMD_S2C_ROLE_SET_PLAYER_INFO, gin::common::EmptyMessage());
    EXPECT_EQ(Lobby().GetPlayer().headinfo().icon(), 5) << "what was sent, not what is marked now";
    gin::role::AreaChangeS2C area;
    area.set_area(0x1107);
    // The answer about the area brings the profile page back and stores the new value.
    Say(CMD_S2C_ROLE_COMFIRM_AREA_CHANGE, area);
    EXPECT_TRUE(IsShown(std::string(kView) + "/ViewNode_tr"));
    EXPECT_EQ(Lobby().GetPlayer().area(), 0x1107);
    Click(std::string(kPage) + "edit_img");  // the pencil does the same
    // The first head is sent as "101" here, and as an empty text further down, when the account is
    // a Facebook one.
    choose(0);
    Click(std::string(kPanel) + "btnChooseGender_tr");
    EXPECT_EQ(Next<gin::role::SetPlayerInfo>(CMD_C2S_ROLE_SET_PLAYER_INFO).avator(), "101");
    // The view is gone before its answer comes, so storing the portrait cannot depend on the view
    // being open.
    Close();
    Say(CMD_S2C_ROLE_SET_PLAYER_INFO, gin::common::EmptyMessage());
    EXPECT_EQ(Lobby().GetPlayer().headinfo().icon(), 101) << "worn, though the profile was closed";

    LoginServer logins;
    // The login refers to the server object, which is declared first so that it is destroyed last.
    GameLogin account(std::make_unique<FaceBookPreLogin>(), logins);
    LoginMgr::Instance()->mCurrentLogin = &account;
    OpenOwn();
    Click(std::string(kPage) + "headMask");
    choose(0);
    Click(std::string(kPanel) + "btnChooseGender_tr");
    EXPECT_EQ(Next<gin::role::SetPlayerInfo>(CMD_C2S_ROLE_SET_PLAYER_INFO).avator(), "") << "it has no picture";
    Say(CMD_S2C_ROLE_SET_PLAYER_INFO, gin::common::EmptyMessage());
    // The answer to an empty choice leaves the stored portrait as it was.
    EXPECT_EQ(Lobby().GetPlayer().headinfo().icon(), 101);
    // An area of -1 is a refusal: the old value stays, and the page still comes back.
    area.set_area(-1);
    Say(CMD_S2C_ROLE_COMFIRM_AREA_CHANGE, area);
    EXPECT_EQ(Lobby().GetPlayer().area(), 0x1107) << "refused";
    EXPECT_TRUE(IsShown(std::string(kView) + "/ViewNode_tr"));
    // The account lives on the stack of this test, so the global pointer has to be cleared before
    // it goes.
    LoginMgr::Instance()->mCurrentLogin = nullptr;
}

TEST_F(ProfileTest, ABoxIsOpenedOnce) {
    OpenOwn();
    gin::role::GetSeasonData data;
    data.set_role("100001");
    data.mutable_seasonreward()->set_boxreward(0x51);  // ready, opened, ready, and one too early
    Say(CMD_S2C_ROLE_GET_SEASON_DATA, data);
    Rewards::Get().mRedPointFreshs[eRedPointEnum::eSeasonRewards] = true;
    Click("tabSeason_tr");
    const std::string boxes = "rewardsNode_tr/awardItem_";
    // Box 0 is clicked twice in a row and may be claimed just once; boxes 1 and 3 may not be
    // claimed at all.
    for (int i : {0, 0, 1, 2, 3}) Click(boxes + std::to_string(i));
    std::vector<int> claimed;
    for (auto& claim : Asked<gin::common::SeasonNeedIndex>(CMD_C2S_ROLE_GET_SEASON_BOX_REWARD))
        claimed.push_back(claim.rewardindex());
    EXPECT_EQ(claimed, (std::vector{0, 2}));
    gin::common::SeasonGotStatus got;
    got.set_getstatus(true);
    got.set_goldnum(5000);
    // There are boxes 0 to 3, so -1 and 4 lie just outside and have to be ignored. Only the last
    // index is a real answer.
    for (int i : {-1, 4, 0}) {
        got.set_rewardindex(i);
        Say(CMD_S2C_ROLE_GET_SEASON_BOX_REWARD, got);
    }
    // Box 2 is still unclaimed, so the red point stays until its answer comes as well.
    EXPECT_TRUE(Rewards::Get().GetRedPointShow(eRedPointEnum::eSeasonRewards));
    EXPECT_TRUE(TipsMessage::IsHas(Localization::Format("LOBBY_REWARD_4", "5K")));
    got.set_rewardindex(2);
    Say(CMD_S2C_ROLE_GET_SEASON_BOX_REWARD, got);
    EXPECT_FALSE(Rewards::Get().GetRedPointShow(eRedPointEnum::eSeasonRewards));
    Wait(6);
    // A box already opened stays closed to clicks, even after six seconds, when any pause between
    // claims should be over.
    Click(boxes + "0");
    EXPECT_TRUE(Asked<gin::common::SeasonNeedIndex>(CMD_C2S_ROLE_GET_SEASON_BOX_REWARD).empty());
    // The server has opened one, but its answer was lost.
    Asked<gin::role::CommonRole>(CMD_C2S_ROLE_GET_SEASON_DATA);
    // A claim that was not granted makes the view ask for the whole season data again instead of
    // guessing the state of the box.
    got.set_getstatus(false);
    Say(CMD_S2C_ROLE_GET_SEASON_BOX_REWARD, got);
    EXPECT_EQ(Next<gin::role::CommonRole>(CMD_C2S_ROLE_GET_SEASON_DATA).role(), "100001") << "how do they stand?";
}

TEST_F(ProfileTest, ARowOfTheLadderOffersItsReward) {
    using enum eSeasonRewardState;
    OpenOwn();
    const std::string at = std::string(kView) + "/row/";
    // A single row is filled again for each case, so whatever one case shows or hides has to be
    // undone by the next.
    Node* row = engine->GetAssets().Make("prefab/ui/seasonRewardItem", Node::FindInScene("UGUI/Root")->Find(kView));
    row->SetName("row");
    // Five steps make a tier and each step adds 2000 gold. Step 6 gives 7 * 2000 = 14,000 in the
    // second tier with two stars, and step 7 has the third. Step 99 is held at 19: 20 * 2000 =
    // 40,000 in the fourth tier. The state 9 is shown like a reward that can be collected.
    const struct {
        int id;
        eSeasonRewardState state;
        const char *gold, *tier, *says;  ///< nothing: the button is there
        bool hasThirdStar;
    } cases[] = {{0, eGained, "2000", "SEASON_LEVEL_1", "Collected", false},
                 {99, eNoReach, "40000", "SEASON_LEVEL_4", "Not reached yet", true},
                 {6, eNoGain, "14000", "SEASON_LEVEL_2", "", false},
                 {7, eSeasonRewardState{9}, "16000", "SEASON_LEVEL_2", "", true}};
    for (auto& c : cases) {
        seasonRewardItem::Get(row)->InitData(c.id, c.state);
        EXPECT_EQ(TextAt(at + "coins/value"), c.gold);
        EXPECT_EQ(TextAt(at + "seasonRankHead/rankDesLabel"), Localization::GetStr(c.tier));
        EXPECT_EQ(IsShown(at + "seasonRankHead/starsListNode/star_2/show"), c.hasThirdStar) << c.id;
        EXPECT_EQ(IsShown(at + "stateDesLabel") ? TextAt(at + "stateDesLabel") : "", c.says);
        EXPECT_EQ(IsShown(at + "btnReward"), !*c.says) << c.id;
    }
    Frame();
    Click(at + "btnReward");
    // The button claims the step the row was filled with last.
    EXPECT_EQ(Next<gin::common::SeasonNeedIndex>(CMD_C2S_ROLE_GET_SEASON_BOX_REWARD).rewardindex(), 7);
}

TEST_F(ProfileTest, TheWayUpAndDown) {
    // Tier and stars follow from the new index: five to a tier, and the remainder plus one is the
    // number of stars. 16 is the fourth tier with 2 stars, 4 the first with 5. An index of -1
    // counts as 0 and gives one star.
    struct Case {
        int from, to, gold;
        const char *points, *name;
        int stars;
        bool showsGold;
    };
    const std::string card = "rankUpdate_view/ViewNode_tr/", head = card + "seasonRankHead/starsListNode/star_";
    for (const Case& c : {Case{4, 5, 2000, "+60", "Elite", 1, true}, Case{5, 4, 2000, "-60", "Rookie", 5, false},
                          Case{1, 3, 0, "+60", "Rookie", 4, false}, Case{18, 16, 0, "-60", "Grand master", 2, false},
                          Case{1000, -1, 0, "-60", "Rookie", 1, false}}) {
        SCOPED_TRACE(fmt::format("{} to {}", c.from, c.to));
        gin::game::SeasonInfoUpdateData change;
        change.mutable_lastitem()->set_index(c.from);
        change.mutable_lastitem()->set_inttergralscore(500);
        change.mutable_nowitem()->set_index(c.to);
        // Both directions differ from 500 by 60, so only the sign of the text tells the way up
        // from the way down.
        change.mutable_nowitem()->set_inttergralscore(c.to > c.from ? 560 : 440);
        change.set_totalrewardsgold(c.gold);
        Say(CMD_S2C_GAME_SEASON_INFO, change);
        EXPECT_TRUE(RoomHooks::Get().profile.isRankUpdateDue());
        UIManager::Instance()->OpenView("rankUpdate_view");
        Wait(.4);
        // Takes a place as a fraction of the screen and looks at the topmost hit alone, since that
        // is the node a press would reach.
        auto takesPress = [&](Vec2 part) {
            const auto hits = engine->GetInput().HitTest(engine->GetScreenSize() * part);
            return !hits.empty() && hits[0]->IsChildOf(Node::FindInScene("UGUI/Root/rankUpdate_view"));
        };
        EXPECT_TRUE(takesPress({.5f, .25f})) << "nobody aims at what the panel hides";
        EXPECT_FALSE(takesPress({.1f, .25f})) << "that press is for the result";
        EXPECT_EQ(TextAt(card + "updateLabel_txt"), c.points);
        Wait(c.showsGold ? 3.5 : 1.4);
        // A step into another tier needs more time than one within it: 1000 / 5 differs from -1 /
        // 5, while 18 / 5 and 16 / 5 are both 3.
        if (c.from / 5 != c.to / 5 && !c.showsGold) Wait(1.4);
        EXPECT_EQ(TextAt(card + "rankDesLabel_txt"), c.name);
        int stars = 0;
        for (int i = 0; i < 5; ++i) {
            Node* star = Node::FindInScene("UGUI/Root/" + head + std::to_string(i) + "/show");
            ASSERT_TRUE(star);
            // A star can be active while it is still growing or shrinking, so it counts only above
            // half its size.
            stars += star->IsActive() && star->GetLocalScale().x > .5f;
        }
        EXPECT_EQ(stars, c.stars);
        // The reward text is faded and not switched off, so its opacity is what tells.
        EXPECT_EQ(Node::FindInScene("UGUI/Root/" + card + "rewardsTips_txt")->Get<OpacityGroup>()->GetAlpha() > 0,
                  c.showsGold);
        // The view closes by itself, and having been shown it is no longer due.
        Wait(2);
        EXPECT_FALSE(IsOpen("rankUpdate_view"));
        EXPECT_FALSE(RoomHooks::Get().profile.isRankUpdateDue()) << "seen";
    }
    // Three rounds pass before anybody looks. The second replaces the first, and the third has
    // equal rank and points, so its 700 gold is ignored. What remains is 300 gold and 600 - 500 =
    // +100 points.
    for (auto [from, to, gold] : {std::array{4, 5, 2000}, {5, 6, 300}, {6, 6, 700}}) {  // the last changes nothing
        gin::game::SeasonInfoUpdateData change;
        change.mutable_lastitem()->set_index(from);
        change.mutable_lastitem()->set_inttergralscore(100 * from);
        change.mutable_nowitem()->set_index(to);
        change.mutable_nowitem()->set_inttergralscore(100 * to);
        change.set_totalrewardsgold(gold);
        Say(CMD_S2C_GAME_SEASON_INFO, change);
    }
    UIManager::Instance()->OpenView("rankUpdate_view");
    EXPECT_EQ(TextAt(card + "rewardsTips_txt"), Localization::Format("LOBBY_REWARD_4", "300")) << "of the last round";
    EXPECT_EQ(TextAt(card + "updateLabel_txt"), "+100");
    Wait(6);
    UIManager::Instance()->OpenView("rankUpdate_view");
    Wait(2);
    EXPECT_FALSE(IsOpen("rankUpdate_view")) << "with nothing to show";
}

TEST_F(ProfileTest, ANewLevelIsSeenOnce) {
    auto rise = [](int exp) {
        gin::role::RefreshPlayerInfo news;
        news.set_exp(exp);
        news.set_gold(20'000);
        Say(CMD_S2C_ROLE_REFRESH_PLAYER_INFO, news);
    };
    const std::string rewards = "lvup_view/rewardNode_tr/";
    // 39 points are still short of a new level, so nothing opens.
    rise(39);
    EXPECT_FALSE(IsOpen("lvup_view"));
    rise(1080);
    Frame();
    EXPECT_EQ(TextAt("lvup_view/viewNode_tr/level_txt"), "10");
    Wait(2);
    // A click this early may not close the view: the rewards are checked after it.
    Click("lvup_view/maskUI_tr");  // before all is shown
    Wait(1);
    const auto at = [](const char* path) { return Node::FindInScene(std::string("UGUI/Root/") + path)->GetPosition(); };
    // The gap between two neighbouring lobby buttons serves as the measure of how far apart two
    // targets must be.
    const float size = glm::distance(at("lobby_view_v2/AlphaEvent_tr/menuNode/btnSetting_tr"),
                                     at("lobby_view_v2/AlphaEvent_tr/menuNode/btnHelp_tr"));
    EXPECT_GT(glm::distance(at("lvup_view/btnClose_tr"), at("lobby_view_v2/AlphaEvent_tr/menuNode/btnSetting_tr")),
              size)
        << "who is late with the cross must not open the settings";
    EXPECT_TRUE(IsShown(rewards + "coinNode_tr"));
    EXPECT_TRUE(IsShown(rewards + "privateNode_tr"));
    EXPECT_FALSE(IsShown(rewards + "chatNode_tr"));
    // The rise goes from level 1 to 10 in one step, and the gold of the levels passed over is
    // added up.
    EXPECT_EQ(TextAt(rewards + "coinNode_tr/coin_txt"), "27,000") << "of all nine";
    Click("lvup_view/maskUI_tr");
    Wait(0.7);
    // A second click while the view is closing must do no harm.
    Click("lvup_view/maskUI_tr");  // on its way
    Wait(0.5);
    EXPECT_FALSE(IsOpen("lvup_view"));
    // Ten more points stay within level 10, so the view does not open again.
    rise(1090);
    EXPECT_FALSE(IsOpen("lvup_view"));

    FakeTable table;
    table = true;
    // Two levels are reached while the table runs. They wait, and are shown together once the
    // lobby is back.
    for (int exp : {1300, 1540}) rise(exp);
    EXPECT_FALSE(IsOpen("lvup_view")) << "not over a running table";
    table = false;
    Lobby().ShowLobbyView();
    Frame();
    EXPECT_EQ(TextAt(rewards + "coinNode_tr/coin_txt"), "11,500") << "of both levels";
    // Left alone, the view closes by itself.
    Wait(9);
    EXPECT_FALSE(IsOpen("lvup_view"));
}

TEST_F(ProfileTest, GemsForAFriend) {
    const std::string gift = "giftNode_tr/gift_0/back";
    Lobby().GetPlayer().set_gem(120);
    OpenOther("7");
    SayStatus(CMD_S2C_ROLE_RET_FRIEND_STATUS, 0);
    Wait(0.5);
    Click("tabSendGift_tr");
    Click(gift);
    // The status has been answered, but the friend list does not hold 7 yet, and the gift depends
    // on that list.
    EXPECT_FALSE(IsOpen("comPopWindow_view")) << "a stranger";
    Befriend("7");
    // 120 gems do not cover the second gift, so even a friend cannot be given it.
    Click("giftNode_tr/gift_1/back");
    EXPECT_FALSE(IsOpen("comPopWindow_view")) << "too dear";
    {
        // With a running table even an affordable gift to a friend is refused. The block ends the
        // table before the next step.
        FakeTable table;
        table = true;
        Click(gift);
        EXPECT_FALSE(IsOpen("comPopWindow_view"));
    }
    Lobby().GetPlayer().set_gem(5000);
    // The gems were set behind the view's back, so it has to be told to read them again.
    Tell(eMsg::eRefreshHeadInfo);
    EXPECT_EQ(TextAt("roleinfo_view_v2/ViewNode_tr/giftNode_tr/gift_3/back/num"), "5K");
    Click("giftNode_tr/gift_3/back");
    Wait(0.5);
    // A tenth is kept back: 5000 gems arrive as 4500. The braces in the name stay as they are,
    // although the sentence is put together by formatting.
    EXPECT_EQ(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"),
              "You give 5K gems. {2} Meera receives 4.5K.");
    Click("comPopWindow_view/ViewNode_tr/btnSure_tr");
    // Gifts are counted from 0 on the screen and from 1 in the request, so gift_3 becomes level 4.
    EXPECT_EQ(Next<gin::role::SendFriendGiftReq>(CMD_C2S_ROLE_SEND_FRIEND_GIFT).ShortDebugString(),
              "frole: \"7\" giftType: 1 gemLev: 4");
    gin::role::SendFriendGiftRes answer;
    // For this answer a value of 1 brings the message that the gift was not made.
    answer.set_success(1);
    Say(CMD_S2C_ROLE_SEND_FRIEND_GIFT, answer);
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("PROFILE_NO_GIFT")));
}

/// The friends' view waits for gifts and blocks too, and a profile opens over it.
TEST_F(ProfileTest, WhoListenedBeforeGoesOnListening) {
    int heard = 0;
    const eMsgId ids[] = {CMD_S2C_ROLE_SEND_FRIEND_GIFT, CMD_S2C_ROLE_BLACKLIST_RESULT};
    // These handlers stand for a view that was listening first on the same messages.
    for (eMsgId id : ids) NetMgr::Instance()->RegistHandle(id, [&](const S2CMsgData&) { ++heard; });
    OpenOther("7");
    for (eMsgId id : ids) Say(id, gin::common::EmptyMessage());
    // Opening the profile must not displace the earlier handlers: one call for each of the two
    // messages.
    EXPECT_EQ(heard, 2);
    Close();
    for (eMsgId id : ids) Say(id, gin::common::EmptyMessage());
    // Closing it must remove the profile's own handlers alone, so the same two messages are heard
    // again.
    EXPECT_EQ(heard, 4);
}

}  // namespace
}  // namespace cr
