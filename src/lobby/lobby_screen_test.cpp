/*
 * Plays the lobby as server and player would: messages go in with Say and Tell, taps with Click,
 * and the outcome is read from the nodes, the requests sent and the views opened. LobbyScreen
 * starts each test with a freshly opened lobby and notes the names of views that are not
 * registered, so that a test can tell where a tap leads. Much of the state lives in singletons
 * such as GameLobby, Offers and People, so it outlasts a reopened view, and several tests rely on
 * that. LobbyDrawn draws into an offscreen picture for what only pixels can show. The last two
 * tests need no screen: one checks the finders of HyperText, the other the kept order of games.
 */
#include <gmock/gmock.h>

#include "boot/phone_services.h"
#include "boot/platform_bridges.h"
#include "contracts/game_betting.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_rewards.pb.h"
#include "contracts/role_social.pb.h"
#include "core/hyper_text.h"
#include "core/picture_effects.h"
#include "engine/canvas.h"
#include "engine/input.h"
#include "engine/store.h"
#include "engine/test_device.h"
#include "engine/widgets.h"
#include "lobby/devtools/rank_button.h"
#include "lobby/entry_rig.h"
#include "lobby/fake_table.h"
#include "lobby/game_choice.h"
#include "lobby/horse_lamp.h"
#include "lobby/lobby_item_order.h"
#include "lobby/lobby_notice.h"
#include "lobby/lobby_view.h"
#include "lobby/offers.h"
#include "lobby/people.h"

namespace cr {
namespace {

using testing::ElementsAre;
using enum PlayMethodType;

const std::string kAll = "lobby_view_v2/AlphaEvent_tr/";
const std::string kBoard = kAll + "ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/";
const std::string kRow = kAll + "ItemsContainer_tr/lobbyItemScrollRect_tr/Viewport/Content_tr/";

// It is a message listener too, so a test can register it and see which messages get past the
// lobby.
class LobbyScreen : public EntryRig, public IMsg {
protected:
    std::vector<std::string> opened;  ///< of what is not here yet
    std::vector<eMsg> heard;

    LobbyScreen() {
        // A view without a registered class leaves its name in opened instead of a window, which
        // is how a test sees where a button leads.
        UIManager::sNotRegistered = [this](std::string_view name) {
            opened.emplace_back(name);
            return true;
        };
        Reopen();
    }
    // The hook holds a pointer to this fixture; left in place, the next unregistered view would
    // write into a destroyed object.
    ~LobbyScreen() override { UIManager::sNotRegistered = {}; }
    // Builds the view anew while the singletons keep their data. The second of waiting lets the
    // lobby settle, and what it opened by itself meanwhile is forgotten, so that tests count only
    // their own effects.
    void Reopen() {
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("lobby_view_v2");
        Wait(1);
        opened.clear();
    }
    // Reading empties the list, so each call tells what was opened since the one before.
    std::vector<std::string> Opened() { return std::exchange(opened, {}); }
    bool HandleMsg(int, eMsg id, const Extra&) override {
        heard.push_back(id);
        return false;
    }
};

TEST_F(LobbyScreen, AnInvitationOnTheClipboardIsRedeemedWithTheLogIn) {
    // The code is what stands between the comma and the next colon, here XY12.
    SDKUtil::CopyStrShearPlate(People::sInvitationMark + ":100002,XY12:end");
    Say(eMsgId::CMD_S2C_ROLE_LOGIN, *RoleInfo::Instance()->mLoginRsp());
    EXPECT_EQ(Next<gin::role::InvitationCodeReward>(eMsgId::CMD_C2S_ROLE_INVITATION_CODE_REWARD).code(), "XY12");
    // The clipboard is emptied so that a later log-in finds no invitation in it.
    SDKUtil::CopyStrShearPlate("");
}

TEST_F(LobbyScreen, WhoComesBackFindsTheGameWhereItWas) {
    // The scroll view is looked up at each call because Reopen destroys the old one. The substr
    // takes off the slash at the end of kRow, which leaves the path of the row itself.
    auto scroll = [] {
        return Node::FindInScene("UGUI/Root/" + kRow.substr(0, kRow.size() - 1))->GetInParents<ScrollView>();
    };
    EXPECT_NEAR(scroll()->GetPlace().x, 0, .01f);
    scroll()->SetPlace({.8f, 1});
    Frame();
    Reopen();
    EXPECT_NEAR(scroll()->GetPlace().x, .8f, .01f);
    Localization::ChangeLanguage("urd");
    Wait(.1);
    // The place is kept as counted from the first game, .8; in a language written from the right
    // LobbyRow sets 1 - .8 = .2.
    EXPECT_NEAR(scroll()->GetPlace().x, .2f, .01f) << "counted from the right";
    Reopen();
    EXPECT_NEAR(scroll()->GetPlace().x, .2f, .01f);
}

TEST_F(LobbyScreen, GamesStandInOrderAndLeadToTheirTables) {
    const char* pictures[] = {"13Card", "redblue", "malay4", "patti3", "gin", "tournament", "texas"};
    // The count is asserted first, as a missing or an extra tile would make the names below
    // misleading.
    ASSERT_EQ(Node::FindInScene("UGUI/Root/" + kRow.substr(0, kRow.size() - 1))->GetChildCount(), 7);
    for (int i = 0; i < 7; ++i) {
        const Node* tile = Node::FindInScene(fmt::format("UGUI/Root/{}item_{}", kRow, i));
        ASSERT_TRUE(tile) << i;
        EXPECT_TRUE(tile->Find(fmt::format("lobbyItem_{}(Clone)", pictures[i]))) << i;
        EXPECT_FALSE(tile->Find("icon")->IsActive()) << "its picture moves";
    }
    // The taps go to a fixed point of the screen and not to a named node, so the second one hits
    // whatever lies there by then.
    const Node* tile = Node::FindInScene("UGUI/Root/" + kRow + "item_0");
    const Vec2 at = WorldToScreen(tile, tile->GetPosition());
    for (int tap = 0; tap < 2; ++tap) {  // the second one lands beside the panel that opens
        Click(fmt::format("{} {}", at.x, at.y).c_str());
        Frame(.1);
    }
    Frame(1);
    EXPECT_TRUE(IsOpen("PlayInfo_view"));
    Reopen();
    // Without gold the same tile leads to the help for the broke, and no match is asked for.
    Lobby().GetPlayer().set_gold(0);
    Click("item_1");
    EXPECT_TRUE(Asked<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH).empty());
    EXPECT_THAT(Opened(), ElementsAre("broke_help_view"));
    Lobby().GetPlayer().set_gold(1'000'000);
    Click("item_1");
    Click("item_1");
    EXPECT_TRUE(Until([] { return GameChoice::isConnectMatch(); })) << "once its pictures are there";
    Frame(1);
    EXPECT_EQ(Next<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH).gametype(), 7);

    // The lobby opens its panel on this message and still lets it go on, so the fixture hears it
    // once.
    MsgMgr::Instance()->Regist(eMsg::eMalayRyPlayNow, this);
    Tell(eMsg::eMalayRyPlayNow);
    EXPECT_TRUE(IsOpen("PlayInfo_view"));
    EXPECT_EQ(heard.size(), 1u);
}

// A player who taps twice on a tile must not choose a stake in the panel that opens over it. The
// points on the tiles are gathered first, then the panel is opened and each point is looked up in
// it.
TEST_F(LobbyScreen, WhoTapsOnAtATileTakesNoStake) {
    // It still fits a 32-bit integer, whose largest value is 2,147,483,647.
    constexpr int kMost = 2'000'000'000;
    SayStakes(Play_13, {{0, kMost, 1}, {0, kMost, 2}, {0, kMost, 3}, {0, kMost, 4}, {0, kMost, 5}, {0, kMost, 6}});
    // The shape of the window and the direction of writing both move the tiles and the stakes, so
    // they are varied together.
    for (auto [language, window] : {std::pair("eng", "1280 720"),
                                    {"urd", "1280 720"},
                                    {"eng", "1024 768"},
                                    {"urd", "800 600"},
                                    {"eng", "2400 1080"}}) {
        player.Do(fmt::format("resize {}", window));
        Localization::ChangeLanguage(language);
        Reopen();
        std::vector<Vec2> taps;
        const Node* row = Node::FindInScene("UGUI/Root/" + kRow.substr(0, kRow.size() - 1));
        // Scrolling brings the tiles to other places on the screen, so the points cover more of it
        // than one position would.
        for (float scrolled : {0.f, .3f, .7f, 1.f}) {
            row->GetInParents<ScrollView>()->SetPlace({scrolled, 1});
            Frame();
            for (const Node* tile : row->GetChildren()) {
                const Rect r = tile->GetRect();
                // Four by six points for each tile reach almost to its edges. With seven tiles and
                // four places that is at most 672 points before those outside the screen are
                // dropped.
                for (float x : {.01f, .3f, .7f, .99f})
                    for (float y : {.01f, .2f, .4f, .6f, .8f, .99f}) {
                        const Vec2 at(r.Min() + Vec2(x, y) * r.Size());
                        const Vec2 tap = WorldToScreen(tile, tile->ToWorld(Vec3(at, 0)));
                        // Only x is tested, since the row scrolls sideways and its ends lie beyond
                        // the left and right borders.
                        if (tap.x > 0 && tap.x < engine->GetScreenSize().x) taps.push_back(tap);
                    }
            }
        }
        // With few or no points the checks below would pass without proving much.
        ASSERT_GT(taps.size(), 200u);
        UIManager::Instance()->OpenView("PlayInfo_view", {Play_13});
        Wait(2);
        const Node* stakes = Node::FindInScene("UGUI/Root/PlayInfo_view/ViewNode_tr/detailInfoNode/GoldNode_tr");
        for (Vec2 tap : taps) {
            // The hit test only asks what lies at the point; a real click could close or change
            // the panel for the points that follow.
            const auto hits = engine->GetInput().HitTest(tap);
            ASSERT_FALSE(hits.empty());
            // The first hit is the one a tap would reach. It may lie outside the stakes or be the
            // gap between them, but not a stake.
            EXPECT_TRUE(hits[0]->GetName() == "gap" || !hits[0]->IsChildOf(stakes))
                << language << " " << window << ": " << tap.x << " " << tap.y;
        }
    }
}

TEST_F(LobbyScreen, ADragOverTheGamesMovesThem) {
    const Node* last = Node::FindInScene("UGUI/Root/" + kRow + "item_6");
    const float x = last->GetPosition().x;
    // The finger goes down on item_3 and moves to where item_0 stands, so the row is pulled to the
    // left and the last tile's x falls. As it was a drag, letting go must open no panel.
    EXPECT_EQ(player.Do("press item_3"), "ok");
    EXPECT_EQ(player.Do("drag item_0"), "ok");
    EXPECT_EQ(player.Do("release"), "ok");
    Wait(1);
    EXPECT_LT(last->GetPosition().x, x - 1);
    EXPECT_FALSE(IsOpen("PlayInfo_view"));
}

TEST_F(LobbyScreen, WhatItHearsAndKeepsToItself) {
    // goesOn tells whether a listener that registered after the lobby still gets the message, or
    // whether the lobby keeps it.
    struct Case {
        eMsg id;
        bool goesOn;
    };
    for (auto [id, goesOn] : {Case{eMsg::eRefreshHeadInfo, true}, Case{eMsg::eRefreshLobbyMailFunctionRedPoint, false},
                              Case{eMsg::eUpdateFriendRedPoint, true}, Case{eMsg::eUpdateLobbyRewardsFromAds, false},
                              Case{eMsg::eRefDailyPrixInfo, true}, Case{eMsg::eRefreshLobbyChat, true},
                              Case{eMsg::eAdLoadDown, true}, Case{eMsg::eLobbyChatIconShow, false},
                              Case{eMsg::eFreshRedPoint, true}, Case{eMsg::eLobbyFreshGoldToGemCool, false}}) {
        MsgMgr::Instance()->Regist(id, this);
        // Cleared for each case, so that the size below counts this message alone.
        heard.clear();
        MsgMgr::Instance()->SendMsg(0, id, true);
        EXPECT_EQ(heard.size(), goesOn ? 1u : 0u) << static_cast<int>(id);
    }
    for (bool on : {true, false}) {
        Tell(eMsg::eUpdateFriendRedPoint, on);
        EXPECT_EQ(IsShown(kAll + "menuNode/btnFriends_tr/friendRedPoint_tr"), on);
    }
    // 1,234,567 is shortened to 1.2M. The values are set first and the messages sent afterwards,
    // because the labels are written when the message comes.
    Lobby().GetPlayer().set_gold(1'234'567);
    People::Get().unread = 3;
    Tell(eMsg::eRefreshHeadInfo);
    Tell(eMsg::eRefreshLobbyChat);
    EXPECT_EQ(TextAt(kAll + "HeadInfo/headCoin/headCoinLabel_txt"), "1.2M");
    EXPECT_EQ(TextAt(kAll + "lobbyChat_tr/unread_txt"), "3");
    // With nothing unread the label disappears instead of showing 0.
    People::Get().unread = 0;
    Tell(eMsg::eRefreshLobbyChat);
    EXPECT_FALSE(IsShown(kAll + "lobbyChat_tr/unread_txt"));
}

TEST_F(LobbyScreen, ARankingIsAskedForByItsName) {
    OnClickRank();
    EXPECT_THAT(Opened(), ElementsAre("rank_view"));
}

TEST_F(LobbyScreen, TheTableIsHiddenBehindIt) {
    Node* table = Node::Create("Table_Proxy");
    // The lobby of the constructor was opened before the node existed, so it has to be opened
    // again to find and hide it.
    Reopen();
    EXPECT_FALSE(table->IsActive());
    EXPECT_TRUE(Lobby().mIsInLobby);
    UIManager::Instance()->HideView("lobby_view_v2");
    EXPECT_TRUE(table->IsActive());
    EXPECT_FALSE(Lobby().mIsInLobby);
    UIManager::Instance()->OpenView("lobby_view_v2");
    EXPECT_FALSE(table->IsActive());
    // Closing must bring the table back just as hiding does, else the player would return to an
    // empty scene.
    UIManager::Instance()->CloseAll(false);
    EXPECT_TRUE(table->IsActive());
    // The node stands outside the views, so CloseAll does not remove it.
    table->Destroy();
}

TEST_F(LobbyScreen, MailThatCanBeCollectedHasAMark) {
    People::Get().friendsList.push_back(std::make_shared<gin::role::FriendList>());
    // The friend with role 7 is the one the cases below refer to.
    People::Get().friendsList.back()->set_role("7");
    struct Case {
        const char* mail;
        bool shown;
    };
    // The text is cut at #*. When the first piece is 1, the mark depends on the third piece being
    // a friend's role: 7 is known and 8 is not, and further pieces change nothing. The cases that
    // do not begin with 1, the empty text among them, have the mark.
    for (auto [text, shown] : {Case{"2#*x", true}, Case{"", true}, Case{"1", false}, Case{"1#*a", false},
                               Case{"1#*a#*7", true}, Case{"1#*a#*8", false}, Case{"1#*a#*7#*b", true}}) {
        auto mail = std::make_shared<gin::role::CollcetMsg>();
        mail->mutable_annexs()->set_fomattext(text);
        // The list is replaced and not added to, so an earlier mail cannot light the mark for a
        // later case.
        People::Get().collectCoinsList = {mail};
        Tell(eMsg::eRefreshLobbyMailFunctionRedPoint);
        EXPECT_EQ(IsShown(kAll + "menuNode/btnMail_tr/mailRedPoint_tr"), shown) << text;
    }
}

// --- What runs down

TEST_F(LobbyScreen, TheTournamentSaysHowItStands) {
    const std::string door = kBoard + "btnTournament_tr";
    auto say = [&](int state, bool isSigned, int prize = 0) {
        gin::role::PrixState tournament;
        tournament.set_gametype(100);
        tournament.set_state(state);
        // 3726 seconds are 1 hour, 2 minutes and 6 seconds. The wait below takes more than a
        // second off, so the patterns leave the last digit open.
        tournament.set_endsec(Lobby().ServerTime() + 3726);
        tournament.set_issigned(isSigned);
        tournament.mutable_reward()->set_rewardtype(0);
        tournament.mutable_reward()->set_rewardnum(prize);
        Say(eMsgId::CMD_S2C_ROLE_PRIX_STATE, tournament);
        // Longer than a second, so that a text refreshed once per second has surely been written
        // again.
        Wait(1.1);
        return TextAt(door + "/signUpGame_txt");
    };
    say(1, false);
    Click("btnTournament_tr");
    EXPECT_TRUE(Opened().empty()) << "no stakes: no tournament";
    SayStakes(Play_13PRIX, {{100, 2'000'000'000, 10}});
    // Only the colour tells whether the player has signed up; the time reads the same.
    EXPECT_THAT(say(1, false), testing::MatchesRegex("<color=#FFFFFFFF>01:02:0.</color>"));
    EXPECT_THAT(say(1, true), testing::MatchesRegex("<color=#4EE846FF>01:02:0.</color>"));
    EXPECT_TRUE(Opened().empty());
    EXPECT_EQ(say(2, true), Localization::GetStr("LOBBY_9"));
    for (int lobby = 0; lobby < 2; ++lobby) {
        // The view opens when state 2 is reached and not again for a second 2 or for 3. State 1
        // stands for a new tournament, so the next 2 opens it again, which makes two. The reopened
        // lobby has forgotten what it announced and comes to two once more.
        for (int state : {2, 2, 3, 1, 2}) say(state, true);
        EXPECT_THAT(Opened(), ElementsAre("dailyPrix_view1", "dailyPrix_view1")) << "once for each tournament";
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("lobby_view_v2");
    }
    say(1, true);
    opened.clear();
    // In state 3 the countdown is gone, and the prize is shown only when there is one.
    for (int prize : {0, 500}) {
        EXPECT_EQ(say(3, true, prize), "");
        EXPECT_EQ(IsShown(door + "/prize_tr"), prize > 0);
    }

    // At another table, a toast says that it begins.
    FakeTable table;
    table = true;
    // Each case builds on the state before it. The toast needs a change from 1 to 2 by a player
    // who has signed up; a repeated 2, state 3 or a player without a place brings none.
    for (auto [state, isSigned, isTold] : {std::tuple(1, true, false),
                                           {2, true, true},
                                           {2, true, false},
                                           {3, true, false},
                                           {1, false, false},
                                           {2, false, false}}) {
        // A toast left from the case before would count as a new one.
        TipsMessage::ClearTips();
        say(state, isSigned);
        EXPECT_EQ(TipsMessage::IsHas("Tournament: Playing now"), isTold) << state << isSigned;
    }
    table = false;
    Reopen();

    // A guest is asked for an account once a day.
    constexpr int kDay = 86'400;
    // The second round comes 31 days later, so the question that was used up on the first day must
    // be asked again.
    for (int days : {0, 31}) {
        Lobby().SetServerTime(1'700'000'000 + days * kDay);
        // Without the phone's services the tap goes straight to the tournament. It must not use up
        // the question for the day either, since the next tap still brings it.
        PhoneServices::sAreHere = false;
        Click("btnTournament_tr");
        EXPECT_THAT(Opened(), ElementsAre("dailyPrix_view1")) << "no account can be had";
        PhoneServices::sAreHere = true;
        Click("btnTournament_tr");
        EXPECT_TRUE(IsOpen("joinLogin_view")) << days;
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("lobby_view_v2");
        Wait(1);
        opened.clear();
        // The same day, a second tap goes straight through, even though the lobby was closed in
        // between.
        Click("btnTournament_tr");
        EXPECT_FALSE(IsOpen("joinLogin_view"));
        EXPECT_THAT(Opened(), ElementsAre("dailyPrix_view1"));
    }
}

TEST_F(LobbyScreen, GoldIsChangedForGemsOnceInAWhile) {
    const std::string door = kBoard + "btnPrivateTable_tr";
    // 36,000 seconds are ten hours. While they run, a tap on the door does nothing.
    Offers::Get().mCoolEndTime = Lobby().ServerTime() + 36'000;
    Tell(eMsg::eLobbyFreshGoldToGemCool);
    Frame();
    EXPECT_EQ(TextAt(door + "/surTime"), "10:00:00");
    Click("btnPrivateTable_tr");
    EXPECT_TRUE(Opened().empty());
    // An end equal to the present already counts as over, so the door opens in that very second.
    Offers::Get().mCoolEndTime = Lobby().ServerTime();
    Tell(eMsg::eLobbyFreshGoldToGemCool);
    Frame();
    EXPECT_EQ(TextAt(door + "/surTime"), Localization::GetStr("SHARED_26"));
    Click("btnPrivateTable_tr");
    EXPECT_THAT(Opened(), ElementsAre("gold2gem_view"));
}

TEST_F(LobbyScreen, VideosWaitForTheirTime) {
    const std::string button = kAll + "rewardFromAds_tr";
    gin::role::RewardFromAds videos;
    videos.set_gainfinsh(false);
    videos.set_resetsurplustime(100);
    // The first step is gained already and the second has three seconds to go, so the second is
    // the one that counts down.
    for (bool gained : {true, false}) {
        auto& step = *videos.add_itemlist();
        step.set_rewardtype(0);
        step.set_rewardnum(1);
        step.set_isgained(gained);
        step.set_surplustime(gained ? 0 : 3);
    }
    // Showing the video uses up the one that was loaded, so the button has to stay hidden even
    // though rewards are waiting.
    Platform::Get().video->Show();
    Wait(2);
    Say(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, videos);
    EXPECT_FALSE(IsShown(button)) << "no video is loaded";
    Platform::Get().video->Load();
    Wait(.2);
    Tell(eMsg::eAdLoadDown);
    EXPECT_TRUE(IsShown(button + "/notReadyNode"));
    // Five seconds are well past the step's three but far from the reset at 100, so only the
    // step's countdown can have changed the button.
    Wait(5);
    EXPECT_TRUE(IsShown(button + "/readyNode"));
    EXPECT_FALSE(IsShown(button + "/notReadyNode"));
    // Once everything is gained, the button goes away although a video is loaded.
    videos.set_gainfinsh(true);
    Say(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, videos);
    EXPECT_FALSE(IsShown(button));
}

TEST_F(LobbyScreen, MatchesThatAreNewHaveAMark) {
    const int64_t now = Lobby().ServerTime();
    struct Case {
        int lastLook;  ///< 0: never
        std::string updated, begins;
        bool shown;
    };
    // Who has never looked gets the mark for an updated match that is still to begin. Afterwards
    // only a later update counts: against a last look at 50, 51 is new and 50 is not. Text that is
    // no number gives no mark.
    for (const Case& c : {Case{0, "5", std::to_string(now + 100), true}, Case{0, "5", std::to_string(now - 100), false},
                          Case{0, "", std::to_string(now + 100), false}, Case{0, "5", "soon", false},
                          Case{50, "51", "", true}, Case{50, "50", "", false}, Case{50, "today", "", false}}) {
        gin::game::WinningGoalsData all;
        auto& match = *all.add_data();
        const auto* kind = match.GetDescriptor();
        // A message with a required field unset cannot be sent properly, so each required text or
        // integer gets an empty value through reflection, and the test need not name them. The two
        // fields under test are set afterwards.
        for (int i = 0; i < kind->field_count(); ++i) {
            const auto* field = kind->field(i);
            if (!field->is_required()) continue;
            if (field->type() == field->TYPE_STRING) match.GetReflection()->SetString(&match, field, "");
            if (field->type() == field->TYPE_INT32) match.GetReflection()->SetInt32(&match, field, 0);
            if (field->type() == field->TYPE_INT64) match.GetReflection()->SetInt64(&match, field, 0);
        }
        match.set_updated(c.updated);
        match.set_matchsystemdate(c.begins);
        // No entry in the store is what never having looked means, so the value of the case before
        // must go.
        engine->GetStore().Delete("winningLotsDate");
        if (c.lastLook) engine->GetStore().SetInt("winningLotsDate", c.lastLook);
        Say(eMsgId::CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL, all);
        EXPECT_EQ(IsShown(kBoard + "btnFootball_tr/Football_tr"), c.shown) << c.lastLook << " " << c.updated;
    }
}

TEST_F(LobbyScreen, TheClubTellsHowLongItsSeasonLasts) {
    const std::string time = kRow + "item_5/lobbyItem_tournament(Clone)/timeShow";
    EXPECT_EQ(TextAt(time), Localization::GetStr("LOBBY_TOURNAMENT_CLUB_SHOW_1"));
    gin::role::QuizSeasonState season;
    season.set_starttime(Lobby().ServerTime());
    // 100 hours and 61 seconds read 100:01:01, so hours are not turned into days. After a second
    // of waiting only the last digit may differ.
    season.set_endtime(Lobby().ServerTime() + 100 * 3600 + 61);
    Say(eMsgId::CMD_S2C_QUIZ_RANK_STATE, season);
    Wait(1);
    EXPECT_THAT(TextAt(time), testing::StartsWith("100:01:0"));
    // Past the end the door shows the same words as before there was a season. The wait is needed
    // because no message announces the change.
    Lobby().SetServerTime(season.endtime() + 1);
    Wait(1.1);
    EXPECT_EQ(TextAt(time), Localization::GetStr("LOBBY_TOURNAMENT_CLUB_SHOW_1"));
}

// --- News

TEST_F(LobbyScreen, BroadcastsRunPastOneAfterAnother) {
    // The empty line keeps its turn in the queue, as the list at the end shows.
    for (const char* line : {"first", "", "third"}) HorseLampTips::Open(line);
    auto* strip = Node::FindInScene("UGUI/Root/horseLamp_view/rect_tr");
    auto* words = strip->Find<Text>("mask_tr/content_txt");
    for (const char* name : {"newGameTips_view", "privateTablePurchase_view"}) {
        UIBase* window = UIManager::Instance()->OpenView(name);
        // The strip is invisible as long as one of these windows is open, and its first line has
        // not begun to move by then.
        Frame(1 / 30.);
        EXPECT_EQ(strip->Get<OpacityGroup>()->GetAlpha(), 0) << "it covers no " << name;
        UIManager::Instance()->CloseView(name, window);
    }
    Frame(1 / 30.);
    EXPECT_EQ(words->GetText(), "first");
    EXPECT_EQ(words->GetNode()->GetAnchoredPosition().x, 0);
    Frame(1 / 30.);
    // The line moves 3 units in a thirtieth of a second, which is 90 per second.
    EXPECT_NEAR(words->GetNode()->GetAnchoredPosition().x, -3, .01f);

    Node* result = Node::Create("result", Node::FindInScene("UGUI/Root"));
    // While this node lives the strip is hidden and the line stands still at -3. Once the node is
    // destroyed the line goes on to -6, neither begun again nor moved ahead by the time it waited.
    HorseLampTips::WaitWhileShown(result);
    Frame(1 / 30.);
    // A line that comes during the pause waits behind the others.
    HorseLampTips::Open("fourth");
    EXPECT_EQ(strip->Get<OpacityGroup>()->GetAlpha(), 0);
    EXPECT_NEAR(words->GetNode()->GetAnchoredPosition().x, -3, .01f);
    result->Destroy();
    Frame(1 / 30.);
    EXPECT_EQ(strip->Get<OpacityGroup>()->GetAlpha(), 1);
    EXPECT_NEAR(words->GetNode()->GetAnchoredPosition().x, -6, .01f);

    std::vector<std::string> seen;
    // The limit of 2000 frames, about 67 seconds, ends the test even if the strip never empties.
    for (int i = 0; i < 2000 && strip->Get<OpacityGroup>()->GetAlpha() > 0; ++i) {
        // Only a change of text is noted, so each line appears once however many frames it takes
        // to pass.
        if (seen.empty() || seen.back() != words->GetText()) seen.push_back(words->GetText());
        ASSERT_NE(player.Do("click horseLamp_view/rect_tr/mask_tr"), "ok") << "buttons are below it";
        Frame(1 / 30.);
    }
    EXPECT_THAT(seen, ElementsAre("first", "", "third", "fourth"));
    EXPECT_EQ(strip->Get<OpacityGroup>()->GetAlpha(), 0);
}

TEST_F(LobbyScreen, ABroadcastLeavesTheTableWithThePlayer) {
    HorseLampTips::Open("news");
    auto* strip = Node::FindInScene("UGUI/Root/horseLamp_view/rect_tr");
    Frame();
    const Vec2 lobby = strip->GetAnchoredPosition(), size = strip->GetSize();
    // The strip's place depends on the table the player sits at; the last name stands for a table
    // without a place of its own.
    for (const char* view : {"malayRy_view", "red_black_view", "any_view"}) {
        FakeTable table;
        table = true;
        Node* node = Node::Create(view, Node::FindInScene("UGUI/Root"));
        Frame();
        EXPECT_NE(strip->GetAnchoredPosition(), lobby) << view;
        const auto isSeen = [&] { return strip->Get<OpacityGroup>()->GetAlpha() > 0; };
        EXPECT_TRUE(isSeen());
        TipsMessage::Open("Now discard");
        Frame();
        EXPECT_FALSE(isSeen()) << "it would stick out beside the notice";
        TipsMessage::ClearTips();
        table = false;
        // Back in the lobby, place and size must be exactly the old ones, or the strip would
        // wander a little with each table visited.
        node->Destroy();
        Frame();
        EXPECT_EQ(strip->GetAnchoredPosition(), lobby) << view;
        EXPECT_EQ(strip->GetSize(), size) << view;
    }
}

TEST_F(LobbyScreen, ANoticeIsHiddenForGoodOnlyWhenConfirmed) {
    gin::role::AnnouncementItem item;
    item.set_version(6);
    item.set_body("Free drinks <b>");
    // The box is ticked both times, but only the second button confirms it. Closing comes first
    // because the confirmed one hides version 6 for good.
    for (const char* button : {"icon_close_tr", "btnGuide_Ry500_tr"}) {
        UIManager::Instance()->OpenView("lobby_notice_view", {item});
        Wait(.5);
        Click("toggle_img");
        Click(button);
        Wait(1);
        EXPECT_FALSE(IsOpen("lobby_notice_view"));
        EXPECT_EQ(GameLobby::GetIsShowNotice(6), std::string_view(button) == "icon_close_tr");
    }
    // What was hidden is one version, so the next notice still appears.
    EXPECT_TRUE(GameLobby::GetIsShowNotice(7));
}

/// One after the other, also by who has yet to play or reads another page when they come.
TEST_F(LobbyScreen, EveryNoticeIsSeen) {
    // Registered as a plain view, it really opens and covers the lobby; otherwise only its name
    // would be noted.
    UIManager::RegistView<UIBase>("help_view");
    UIManager::Instance()->OpenView("help_view");
    // Version 2 arrives twice but may be shown only once, which the last check of this test
    // proves.
    for (int version : {1, 2, 2}) {
        gin::role::AnnouncementItem item;
        item.set_version(version);
        item.set_body(fmt::format("News {}", version));
        Say(eMsgId::CMD_S2C_RET_ANNOUNCEMENT, item);
    }
    Wait(.5);
    // The notices wait while another page is read, and none of them is lost.
    EXPECT_FALSE(IsOpen("lobby_notice_view"));
    UIManager::Instance()->CloseView("help_view");
    Wait(.3);
    EXPECT_NE(player.Do("click icon_close_tr"), "ok") << "a tap meant for the lobby";
    for (const char* body : {"News 1", "News 2"}) {
        Wait(1);
        EXPECT_EQ(TextAt("lobby_notice_view/ViewNode_tr/bar_common_bg1/content/sv_tr/Viewport/text_txt"), body);
        Click("icon_close_tr");
        Wait(1);
    }
    EXPECT_FALSE(IsOpen("lobby_notice_view"));
}

TEST_F(LobbyScreen, OnlyATapOnALinkOpensIt) {
    // It records the addresses the game hands to the device, so nothing is really opened.
    TestDevice device;
    for (const char* language : {"eng", "urd"}) {
        Localization::ChangeLanguage(language);
        gin::role::AnnouncementItem item;
        // The angle brackets must stay plain text and not become markup. The first word takes
        // several bytes per letter, so positions counted in bytes and in letters differ from there
        // on.
        item.set_body("खेल <b> tonight: https://a.example/x?y=<1> or #BigNight\nhttp://b.example\nThe end");
        UIManager::Instance()->OpenView("lobby_notice_view", {item});
        Wait(.5);
        auto* body = Node::FindInScene("UGUI/Root/lobby_notice_view")->GetInChildren<HyperText>()->Get<Text>();
        const struct {
            const char *words, *opens;
            float beside = 0;
        } taps[] = {{"a.example", "https://a.example/x?y=<1>"},
                    {"b.example", "http://b.example"},
                    {"night", ""},
                    {"Night", ""},
                    {"end", ""},
                    {"b.example", "", 250}};
        for (auto& tap : taps) {
            const Vec2 at = body->GetCaret(static_cast<int>(body->GetText().find(tap.words))).Center();
            // The last tap misses the link by 250 units towards the middle, so it stays within the
            // text in both directions of writing.
            const float beside = at.x < body->GetNode()->GetRect().Center().x ? tap.beside : -tap.beside;
            const Vec2 screen = WorldToScreen(body->GetNode(), body->GetNode()->ToWorld({at.x + beside, at.y, 0}));
            Click(fmt::format("{:.0f} {:.0f}", screen.x, screen.y));
            // An empty opens makes a list of no entries, so a tap that opens anything fails as
            // well. The exchange clears the record for the next tap.
            EXPECT_EQ(std::exchange(device.opened, {}), std::vector<std::string>(*tap.opens ? 1 : 0, tap.opens))
                << language << " " << tap.words;
        }
        UIManager::Instance()->CloseAll(false);
    }
}

class LobbyDrawn : public EntryRig {
protected:
    LobbyDrawn() : EntryRig({.width = 320, .height = 180, .drawing = EngineConfig::eOffscreen}) {}
    // The picture is static and would outlive the engine; it is released here, before the base
    // class takes the engine down.
    ~LobbyDrawn() override { lobby_view_v2::lobbyBackground = nullptr; }
};

TEST_F(LobbyDrawn, ItsStillPictureIsTheLobbyBlurred) {
    Wait(1);
    const Picture sharp = engine->GetRenderer().Capture();
    lobby_view_v2::RenderLobbyBackgound();
    // The real lobby is closed before the second capture, so that only the still picture can be
    // seen in it.
    UIManager::Instance()->CloseAll(false);
    auto* still = Node::CreateRect("still", Node::FindInScene("UGUI/Root/backImag"))->Add<RawImage>();
    still->GetNode()->Stretch();
    still->SetTexture(lobby_view_v2::lobbyBackground);
    Frame();
    const Picture soft = engine->GetRenderer().Capture();
    /// From each colour to the same of the pixel so much further on.
    auto differ = [](const Picture& a, const Picture& b, size_t further) {
        double sum = 0;
        // Each pixel has four values, so further pixels are 4 * further entries; the bound keeps
        // the second index inside the picture.
        for (size_t i = 0; i + 4 * further < a.pixels.size(); ++i)
            sum += std::abs(a.pixels[i] - b.pixels[i + 4 * further]);
        return sum / static_cast<double>(a.pixels.size());
    };
    // Blurring brings neighbouring pixels closer together, so the mean step from one to the next
    // must fall below half.
    EXPECT_LT(differ(soft, soft, 1), differ(sharp, sharp, 1) / 2) << "no edges";
    // The blurred picture is held against the sharp one in place, then moved by 60 rows and 40
    // pixels. In place it must fit clearly better, which a shifted or flipped picture would not.
    EXPECT_LT(differ(sharp, soft, 0), differ(sharp, soft, 320 * 60 + 40) * .8) << "all is where it was";
}

TEST_F(LobbyDrawn, ATapOnWhatALinkThatComesBackHasClosedHitsNothingElse) {
    Wait(1);
    FadeFromLastFrame();
    // While the last frame fades, the tap must not reach the button below; half a second later the
    // same button answers.
    EXPECT_NE(player.Do("click btnHelp_tr"), "ok");
    Wait(.5);
    Click("btnHelp_tr");
}

TEST(HyperTextTest, FindsAddressesAndHashtags) {
    struct Case {
        HyperText::Finder find;
        std::string text, found;
    };
    for (const Case& c : {
             // An address needs http or https, two slashes and a dot with something on both sides;
             // a bad one does not stop the search for a later one. A hashtag's match includes the
             // character before it, and a letter there rules it out. The wide sign and letters
             // with vowel marks count too. The last case is a very long host without a dot, which
             // must end without a match.
             Case{HyperText::FindAddress, "see https://a.b/c?d now", "https://a.b/c?d"},
             Case{HyperText::FindAddress, "http://nodot http://x.yz", "http://x.yz"},
             Case{HyperText::FindAddress, "http://.x ftp://a.b https:/a.b http://x.", ""},
             Case{HyperText::FindHashtag, "Go #Big_Night2!", " #Big_Night2"},
             Case{HyperText::FindHashtag, "a#b # c", ""},
             Case{HyperText::FindHashtag, "^＃खेल।", "^＃खेल"},
             Case{HyperText::FindAddress, "http://" + std::string(60'000, 'a'), ""},
         }) {
        const auto match = c.find(c.text, 0);
        EXPECT_EQ(match.begin == std::string::npos ? "" : c.text.substr(match.begin, match.end - match.begin), c.found)
            << c.text.substr(0, 40);
    }
}

// --- The preferred order

TEST(LobbyOrder, IsKept) {
    // Declared before the engine, so the folder is still there when the engine shuts down.
    TemporaryFolder data;
    EngineConfig c;
    c.dataFolder = data.GetPath();
    Engine engine(c);
    LogLines log;
    // It asks for the instance at each call, because the one in games is gone after StaticRelease.
    auto order = [] { return lobbyItemOrderIns::Instance()->mRealOrderSorts; };
    auto* games = lobbyItemOrderIns::Instance();
    EXPECT_EQ(games->GetOrder(Play_13), 2);
    games->Sort(Play_13);
    EXPECT_EQ(games->GetOrder(Play_13), 2);
    games->Sort(Play_Private);
    EXPECT_THAT(order(), ElementsAre(Play_Rummy500, Play_13, Play_Private, Play_Gin, Play_TeenPatti, Play_Pool,
                                     Play_Rummy500Tow, Play_RedBlackFight));
    // A game that is not in the list gives -1 and a line in the log.
    EXPECT_EQ(games->GetOrder(Play_Texas), -1);
    EXPECT_NE(log.All().find("no contain the type : Play_Texas"), std::string::npos);
    games->LobbyItemSort(Play_Pool);
    const auto kept = order();
    engine.Frame(.1);
    // The next call of Instance builds a new object, so an equal order can only come from what was
    // stored.
    lobbyItemOrderIns::StaticRelease();
    EXPECT_EQ(order(), kept);
    lobbyItemOrderIns::StaticRelease();
}

}  // namespace
}  // namespace cr
