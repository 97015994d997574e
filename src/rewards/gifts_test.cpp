/*
 * Plays through the gift pages as a player would, with the test acting as server and as video
 * provider. Say delivers a server message, Asked and Next read what the client has sent, and
 * video.Loaded and video.Watched move an advertisement along. Asked hands over just the requests
 * made since the last reading, so the counts in successive checks do not add up. The player's
 * state is set directly through Annex and GetPlayer before a page opens, and Wait lets animations,
 * timers and repeated requests run.
 */
#include "boot/login_mgr.h"
#include "contracts/role_social.pb.h"
#include "core/room_hooks.h"
#include "engine/test_device.h"
#include "engine/widgets.h"
#include "lobby/award.h"
#include "lobby/game_choice.h"
#include "lobby/lobby_view.h"
#include "lobby/people.h"
#include "lobby/rewards.h"
#include "rewards/inner_dial.h"
#include "rewards/online_reward.h"
#include "rewards/rewards_rig.h"
#include "rewards/share_view.h"

namespace cr {
namespace {

using enum eMsgId;

class GiftsTest : public RewardsRig {
protected:
    const std::string kDetail = "sevenDayDaily_view/ViewNode_tr/bonusDetailNode/bar_darkbrown2/";
    const std::string kLadder = "rewardsFromAds_view/ViewNode_tr/";

    // The switch of account first logs the player out, so the lobby has to be gone before the
    // current login tells anything.
    void ExpectFacebookLogIn() {
        EXPECT_TRUE(Until([] { return !GameLobby::Exists(); })) << "logged out";
        const GameLogin* login = LoginMgr::Instance()->mCurrentLogin;
        EXPECT_TRUE(login && login->LoginType() == eFaceBook);
    }
    // Each step is worth 1000 in its currency. The whole ladder counts as finished when no step is
    // left ungained: {0, 1, 0}, {1, 0, 3} gives false, {0, 1, 0}, {1, 1, 0} gives true.
    static void SayLadder(std::initializer_list<std::array<int, 3>> steps) {  // gems, gained, wait
        gin::role::RewardFromAds videos;
        bool isDone = true;
        for (auto [isGems, isGained, wait] : steps) {
            auto& step = *videos.add_itemlist();
            step.set_rewardtype(isGems);
            step.set_rewardnum(1000);
            step.set_isgained(isGained);
            step.set_surplustime(wait);
            isDone = isDone && isGained;
        }
        videos.set_gainfinsh(isDone);
        videos.set_resetsurplustime(3600);
        Say(CMD_S2C_ROLE_RET_REWARD_FORM_ADS, videos);
    }
    static void SayVideoPaid(bool success) {
        gin::role::RewardAdsType answer;
        answer.set_success(success);
        Say(CMD_S2C_ROLE_RET_REWARD_ADS_TYPE, answer);
    }
};

TEST_F(GiftsTest, EachAwardSaysItsOwn) {
    ShowAward(false, 1000);
    ShowAward(true, 5);
    std::string shown;
    // Both awards stand in the scene together. Which currency one pays shows in its active icon,
    // so both icons are read: the first gives "1,000" and " gold ", the second "5", a space and
    // "gems ". An icon wrongly left on would add a word.
    for (Node* n : Node::FindInScene("UGUI/Root")->GetChildren()) {
        Node* amount = n->Find("btnOk_tr/collectCoin_txt");
        if (!amount) continue;
        shown += amount->Get<Text>()->GetText() + (amount->Find("gold_tr")->IsActive() ? " gold " : " ");
        shown += amount->Find("gem_tr")->IsActive() ? "gems " : "";
    }
    EXPECT_EQ(shown, "1,000 gold 5 gems ");
}

TEST_F(GiftsTest, AnAwardWaitsForThePageThatIsSeenOnce) {
    // A plain PopPage under this name is enough, because the award is held back by the open page
    // and not by its content.
    UIManager::RegistView<PopPage>("rankUpdate_view");
    UIBase* page = Open("rankUpdate_view");
    ShowAward(false, 1000);
    Wait(1);
    EXPECT_FALSE(IsOpen("award_view"));
    UIManager::Instance()->CloseView("rankUpdate_view", page);
    Wait(1);
    EXPECT_EQ(TextAt("award_view/btnOk_tr/collectCoin_txt"), "1,000");
}

TEST_F(GiftsTest, WhoDoubleClicksSeesTheAward) {
    // One tap takes .15 seconds, so the tap before the award and the two after it fall within half
    // a second, like a hurried double click.
    auto tap = [this] {
        engine->GetInput().PointerDown(engine->GetScreenSize() * Vec2(.5f, .2f));
        engine->GetInput().PointerUp(engine->GetScreenSize() * Vec2(.5f, .2f));
        Wait(.15);
    };
    tap();
    ShowAward(false, 1000);
    for (int i = 0; i < 2; ++i) tap();
    EXPECT_TRUE(IsOpen("award_view")) << "the taps were for what has brought it";
    // After a quiet second a tap does count, and the award closes.
    Wait(1);
    tap();
    Wait(.5);  // it folds
    EXPECT_FALSE(IsOpen("award_view"));
}

TEST_F(GiftsTest, TheDaysOfTheWeek) {
    struct Case {
        int day;
        bool isOpen;
        const char *checked, *amount;  ///< days with a mark; what the detail offers
    };
    // A day that is still open has its gift waiting: on day 3 the marks are on 1 and 2 and the
    // detail shows 2,000. Once it is taken, day 3 is marked as well and the detail shows 3,000.
    // After day 7 all seven are marked.
    for (const Case& c : {Case{3, true, "12", "2,000"}, Case{3, false, "123", "3,000"},
                          Case{7, false, "1234567", "10,000"}, Case{1, true, "", "1,000"}}) {
        SCOPED_TRACE(fmt::format("day {} {}", c.day, c.isOpen));
        Annex().set_sevenday(c.day);
        Annex().set_sendtype(c.isOpen);
        UIManager::Instance()->CloseAll(false);
        Open("sevenDayDaily_view");
        std::string checked;
        for (int i = 0; i < 7; ++i)
            if (IsShown(fmt::format("sevenDayDaily_view/ViewNode_tr/signPartNode/bar_darkbrown2/Viewport/Content_tr/"
                                    "Item_{}/signed_img",
                                    i)))
                checked += std::to_string(i + 1);
        EXPECT_EQ(checked, c.checked);
        EXPECT_EQ(TextAt(kDetail + "normalNode_tr/btnCollect_tr/normalRewardNum_txt"), c.amount);
        Wait(1);
        Click(kDetail + "normalNode_tr/btnCollect_tr");
        // The flag serves as the expected count: one request when the gift is due, none when it
        // has been taken.
        EXPECT_EQ(Asked<gin::role::GetSignIn>(CMD_C2S_ROLE_GET_SIGN_IN).size(), c.isOpen);
    }
    // The video's half follows what is loaded.
    EXPECT_TRUE(IsShown(kDetail + "loadingAdsNode_tr"));
    // The page is still open from the last case, day 1 with its gift due; a loaded video must swap
    // the waiting node for the button without reopening it.
    video.Loaded();
    EXPECT_FALSE(IsShown(kDetail + "loadingAdsNode_tr"));
    EXPECT_TRUE(IsShown(kDetail + "adsNode_tr/btnMore_tr"));
    // Items are numbered from 0, so this is the fifth day, while only the first is due. Its amount
    // can be looked at, but the click must not start a video.
    Click("Item_4");
    EXPECT_EQ(TextAt(kDetail + "adsNode_tr/btnMore_tr/adsRewardNum_txt"), "8,000");
    Click(kDetail + "adsNode_tr/btnMore_tr");
    EXPECT_EQ(video.shows, 0) << "not yet";
}

TEST_F(GiftsTest, TheSignInOpensByItselfOnceARunAndOnlyWithAGift) {
    // Neither condition is enough alone: a first opening without a gift stays quiet, and so does a
    // later opening with one.
    for (auto [isFirst, isDue] : {std::pair{true, false}, {true, true}, {false, true}}) {
        UIManager::Instance()->CloseAll(false);
        Annex().set_sendtype(isDue);
        // The flag is static and outlasts the view, so each case sets it before opening the lobby.
        lobby_view_v2::mFirstOpen = isFirst;
        Open("lobby_view_v2");
        Wait(1);
        EXPECT_EQ(IsOpen("sevenDayDaily_view"), isFirst && isDue);
    }
}

TEST_F(GiftsTest, ASpinPutOffIsOfferedByTheNextLobby) {
    for (int lobby = 0; lobby < 3; ++lobby) {
        UIManager::Instance()->CloseAll(false);
        Open("lobby_view_v2");
        Say(CMD_S2C_ROLE_LUCKY_SPIN_DATA, gin::role::S2CLuckySpinData());  // each lobby asks, and the server offers it
        Wait(1);
        // Closing the spin brings up a question. Cancel must leave the spin open, which the next
        // pass checks first, and only the second answer, sure, puts it away until the next lobby.
        for (const char* answer : {"btnCancel_tr", "btnSure_tr"}) {
            EXPECT_TRUE(IsOpen("luckSpin_view")) << lobby;
            Click("luckSpin_view/ViewNode_tr/spinNode_tr/btnClose_tr");
            Wait(.5);
            Click(std::string("comPopWindow_view/ViewNode_tr/") + answer);
            Wait(1);
        }
        EXPECT_FALSE(IsOpen("luckSpin_view"));
    }
}

TEST_F(GiftsTest, StepsOfADay) {
    struct Case {
        int rounds, flags, count;
        const char* schedule;
    };
    // Each of the low five bits is one collected step; higher bits are ignored, so 0xff00 counts 0
    // and -1 counts 5. The schedule turns coloured when more steps are reached than collected: 3
    // rounds reach two steps, which is coloured with none collected and plain with two. Twenty
    // rounds reach all five.
    for (const Case& c :
         {Case{0, 0, 0, "0/5"}, Case{20, 0b10101, 3, "<color=#4ffd3c>5</color>/5"}, Case{20, 0b11111, 5, "5/5"},
          Case{3, 0b11, 2, "2/5"}, Case{3, 0xff00, 0, "<color=#4ffd3c>2</color>/5"}, Case{20, -1, 5, "5/5"}}) {
        Annex().set_todayboard(c.rounds);
        Annex().set_onlinereward(c.flags);
        EXPECT_EQ(OnlineReward::GetRewardsNum(), c.count);
        EXPECT_EQ(OnlineReward::GetRewardsSchedule(), c.schedule);
    }
    // Twenty rounds remain from the last case, so five steps are reached, but the list must show
    // the three collected.
    Annex().set_onlinereward(0b111);
    const Node* line = Open("allActive_view")->GetNode()->GetInChildren<ScrollView>()->GetContent()->GetChild(4);
    EXPECT_EQ(line->Find<Text>("schedule")->GetText(), "3/5") << "what was collected";
}

/// The end of a round closes the panel by itself: nothing may stay over the result.
TEST_F(GiftsTest, TheWheelsTasksCloseWithTheTablesPanel) {
    const auto& panel = RoomHooks::Get().onlineRewards;
    Node* table = Node::CreateRect("table", UIManager::Instance()->UiParent());
    panel.add(table);
    panel.show(table, true);
    // The wheel's panel is opened separately from the table's, so hiding the table's panel has to
    // take it along; Find then returns null.
    innerDial_view::Instance()->Open();
    panel.show(table, false);
    EXPECT_FALSE(innerDial_view::Find());
}

TEST_F(GiftsTest, TheLadderOfVideos) {
    // The first step is gained, so the second is current and its three seconds are counted down;
    // the watch button stays hidden until they have run out.
    SayLadder({{0, 1, 0}, {1, 0, 3}, {0, 0, 60}});
    Open("rewardsFromAds_view");
    const std::string watch = kLadder + "btnNode/normalStateNode_tr";
    EXPECT_FALSE(IsShown(watch));
    EXPECT_EQ(TextAt(kLadder + "btnNode/gainedStateNode_tr/btnNextRewardSurplus_tr/nextSurplus_txt"), "00:00:03");
    EXPECT_FALSE(IsShown(kLadder + "RewardNode/slot_4")) << "there are only three";
    Wait(5);
    ASSERT_TRUE(IsShown(watch));

    video.Loaded();
    // The click merely starts the video. The reward is requested when it has been watched to the
    // end, hence no request before Watched and one after.
    Click(watch + "/btnWathchAds_tr");
    EXPECT_EQ(Asked<gin::common::EmptyMessage>(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM).size(), 0u);
    video.Watched();
    EXPECT_EQ(Asked<gin::common::EmptyMessage>(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM).size(), 1u);
    // An unanswered request is sent again after a while, so nothing is lost with one message. Any
    // answer ends the repeating, even the refusal below, which shows no award.
    Wait(9);
    EXPECT_EQ(Asked<gin::common::EmptyMessage>(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM).size(), 1u) << "it is still owed";
    SayVideoPaid(false);
    Wait(9);
    EXPECT_EQ(Asked<gin::common::EmptyMessage>(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM).size(), 0u);
    EXPECT_FALSE(IsOpen("award_view"));
    // The payment marks the second step as gained and makes the third current, whose wait of 60
    // seconds hides the button again.
    SayVideoPaid(true);
    EXPECT_TRUE(IsOpen("award_view"));
    EXPECT_FALSE(IsShown(watch)) << "the next one takes a minute";

    // With every step gained, a late payment finds no step to credit, so the one award already
    // open stays the only one.
    SayLadder({{0, 1, 0}, {1, 1, 0}});
    SayVideoPaid(true);  // late: there is nothing left that it could mean
    EXPECT_EQ(Count("award_view"), 1);
    // This ladder is sent as unfinished. The flag checked below is therefore set by the client
    // itself, when the payment completes the last open step, and the page closes with it.
    SayLadder({{0, 0, 0}});
    SayVideoPaid(true);
    Wait(1);
    EXPECT_TRUE(Rewards::Get().mCurRewardFromAdsGainedFinish);
    EXPECT_FALSE(IsOpen("rewardsFromAds_view"));
}

TEST_F(GiftsTest, HelpIsAskedForOnce) {
    Lobby().GetPlayer().set_gold(10);
    Open("broke_help_view");
    Wait(.5);
    const std::string take = "broke_help_view/ViewNode_tr/btnMenu/btnNor_tr";
    EXPECT_EQ(TextAt(take + "/btnNor_txt"), "2,000(3/3)");
    Click(take);
    // The second click comes before any answer and must not send a second request.
    Click(take);
    EXPECT_EQ(Asked<gin::role::AskBankrupt>(CMD_C2S_ROLE_BANKRUPT_PROTECTION).size(), 1u);
    gin::role::Retbankrupt answer;
    // A refusal leaves the page open and frees the button, so the next click sends a fresh
    // request; after a success the page gives way to the award.
    answer.set_success(false);
    answer.set_reward(0);
    Say(CMD_S2C_ROLE_BANKRUPT_PROTECTION, answer);
    Click(take);
    EXPECT_EQ(Asked<gin::role::AskBankrupt>(CMD_C2S_ROLE_BANKRUPT_PROTECTION).size(), 1u) << "refused: once more";
    answer.set_success(true);
    answer.set_reward(2000);
    Say(CMD_S2C_ROLE_BANKRUPT_PROTECTION, answer);
    Wait(1);
    EXPECT_FALSE(IsOpen("broke_help_view"));
    EXPECT_TRUE(IsOpen("award_view"));
}

/// A lost link opens the lobby anew, and often breaks while a video runs: its page is gone when the reward is due.
TEST_F(GiftsTest, WhatWasEarnedComesWithoutItsPage) {
    Lobby().GetPlayer().set_gold(10);
    SayLadder({{0, 0, 0}, {0, 0, 60}});
    gin::role::RetSignIn signedIn;
    // In this answer 0 is the value that brings the award, whereas the two below use true.
    signedIn.set_success(0);
    signedIn.set_golds(4000);
    gin::role::Retbankrupt helped;
    helped.set_success(true);
    helped.set_reward(2000);
    gin::role::RewardAdsType watched;
    watched.set_success(true);
    const struct {
        const char* view;
        std::string button;
        eMsgId ask, answer;
        // Held by reference, so the messages above have to outlive the table.
        const google::protobuf::Message& gift;
        const char* amount;
    } kGifts[] = {
        {"sevenDayDaily_view", kDetail + "adsNode_tr/btnMore_tr", CMD_C2S_ROLE_GET_SIGN_IN, CMD_S2C_ROLE_RET_SIGN_IN,
         signedIn, "4,000"},
        {"broke_help_view", "btnAd_tr", CMD_C2S_ROLE_BANKRUPT_PROTECTION, CMD_S2C_ROLE_BANKRUPT_PROTECTION, helped,
         "2,000"},
        {"rewardsFromAds_view", "btnWathchAds_tr", CMD_C2S_ROLE_GET_REWARD_ADS_ITEM, CMD_S2C_ROLE_RET_REWARD_ADS_TYPE,
         watched, "1,000"},
    };
    for (auto& gift : kGifts) {
        SCOPED_TRACE(gift.view);
        video.Loaded();
        Open(gift.view);
        Wait(1);
        Click(gift.button);
        // The page goes between the click and the end of the video. Request, award and the
        // player's state must therefore not depend on the view that started them.
        UIManager::Instance()->CloseAll(false);
        video.Watched();
        // Only the number of requests matters, so all three kinds are read as an empty message;
        // protobuf accepts fields it does not know.
        EXPECT_EQ(Asked<gin::common::EmptyMessage>(gift.ask).size(), 1u);
        Say(gift.answer, gift.gift);
        EXPECT_EQ(TextAt("award_view/btnOk_tr/collectCoin_txt"), gift.amount);
        UIManager::Instance()->CloseAll(false);
    }
    // The gifts also leave their mark on the player's state without a page: the sign-in is no
    // longer due and the ladder's first step is gained.
    EXPECT_FALSE(Annex().sendtype());
    EXPECT_TRUE(Rewards::Get().mCurRewardFromAdsItemList[0]->isgained());
}

/// Every language's invitation is understood by the friend's client.
TEST_F(GiftsTest, InvitationsAreUnderstood) {
    Open("share_view");
    Wait(.5);
    gin::role::InvitationCodeReward code;
    code.set_code("XY12");
    Say(CMD_S2C_ROLE_RET_INVATATION_CODE, code);
    EXPECT_EQ(TextAt("share_view/ViewNode_tr/constNode/bar_blue1/nameLabel_txt"), "XY12");
    for (const char* language : {"eng", "chn", "hin", "guj", "mar", "ban", "urd"}) {
        Localization::ChangeLanguage(language);
        SDKUtil::CopyStrShearPlate(share_view::GetShareUrl());
        // The text was built for player 100001. Under another id the same clipboard is read as a
        // friend would read it, and the code found there must go to the server.
        Lobby().GetPlayer().set_roleid("100007");  // the friend
        People::Get().InvitationCode();
        EXPECT_EQ(Next<gin::role::InvitationCodeReward>(CMD_C2S_ROLE_INVITATION_CODE_REWARD).code(), "XY12")
            << language;
        // The next language's invitation has to come from the inviter again.
        Lobby().GetPlayer().set_roleid("100001");
    }
}

TEST_F(GiftsTest, AnInvitationIsCopiedOnlyWhenThePlayerAgrees) {
    TestDevice device;
    for (auto [button, words, opensApp] :
         {std::tuple("shareWhatsAppBtn_tr", "FRIEND_18", true), {"shareLocalBtn_tr", "FRIEND_19", false}}) {
        SCOPED_TRACE(button);
        // Emptied for each button, or the second pass would find the text copied in the first.
        device.clipboard = "";
        Open("share_view");
        Wait(.5);
        // Takes the page's own request for a code out of the way before it is answered.
        Next<gin::common::EmptyMessage>(CMD_C2S_ROLE_GET_INVITATION_CODE);
        gin::role::InvitationCodeReward code;
        code.set_code("XY12");
        Say(CMD_S2C_ROLE_RET_INVATATION_CODE, code);
        Click(button);
        Wait(1);
        EXPECT_FALSE(IsOpen("share_view"));
        EXPECT_EQ(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"),
                  Localization::Format(words, "100001"));
        EXPECT_EQ(device.clipboard, "");
        // Created after the first click, so it covers the confirmation alone, which is where the
        // app may be started.
        LogLines log;
        Click("comPopWindow_view/ViewNode_tr/btnSure_tr");
        Wait(1);
        // The copied text carries the inviter's id and code together between colons, whichever
        // button was used.
        EXPECT_NE(device.clipboard.find(":100001,XY12:"), std::string::npos) << device.clipboard;
        EXPECT_EQ(log.All().find("DoActiveApp") != std::string::npos, opensApp);
    }
    Open("share_view");
    Wait(.5);
    Click("shareFbBtn_tr");  // with another account
    Wait(1);
    EXPECT_TRUE(GameLobby::Exists()) << "asked first";
    Click("comPopWindow_view/ViewNode_tr/btnSure_tr");
    Wait(1);
    ExpectFacebookLogIn();
}

TEST_F(GiftsTest, TheGroupPaysForAVisit) {
    TestDevice device;
    Open("fbreward_view");
    Wait(.5);
    // The refusal comes first: -1 leaves the page open for the second pass, as long as bit 16 is
    // not among the player's flags. Then 2500 pays and closes it.
    for (int gold : {-1, 2500}) {
        ASSERT_TRUE(IsOpen("fbreward_view")) << "a refusal changes nothing";
        EXPECT_FALSE(IsOpen("award_view"));
        Click("btn_send_tr");
        // Reading the opened addresses also empties the list, so each pass sees exactly the one
        // its own click has opened.
        EXPECT_EQ(std::exchange(device.opened, {}), std::vector{Localization::GetStr("LINK_FACEBOOK_GROUP")});
        Next<gin::common::EmptyMessage>(CMD_C2S_ROLE_ADD_GROUP_REWARD);
        gin::role::AddGroupReward answer;
        answer.set_rewardnum(gold);
        Say(CMD_S2C_ROLE_ADD_GROUP_REWARD, answer);
        Wait(1);
    }
    EXPECT_FALSE(IsOpen("fbreward_view"));
    EXPECT_EQ(TextAt("award_view/btnOk_tr/collectCoin_txt"), "2,500");
}

TEST_F(GiftsTest, EachActivityLeadsToItsPage) {
    SayLadder({{0, 0, 0}});
    std::string elsewhere;  // pages of other rooms
    // Pages without a registered view are caught here by name; returning true reports the request
    // as handled.
    UIManager::sNotRegistered = [&](std::string_view name) { return elsewhere = name, true; };
    // Opens the list, brings one row into sight and reports whether its button could be clicked.
    // The row gets a name of its own so that the click cannot hit the same button in another row.
    auto go = [this](int row) {
        UIManager::Instance()->CloseAll(false);
        Node* list = Open("allActive_view")->GetNode();
        Wait(.5);
        auto* scroll = list->GetInChildren<ScrollView>();
        Node *rows = scroll->GetContent(), *line = rows->GetChild(row);
        line->SetName("chosen");
        const Rect all = rows->GetRect();
        // Turns the row's height within the content into a fraction from 0 to 1: with a content
        // from -1000 to 0, a row at -250 gives (-250 + 1000) / 1000 = .75.
        scroll->SetPlace({1, (rows->ToLocal(line->GetPosition()).y - all.y) / all.h});
        Wait(.5);
        return player.Do("click chosen/btnGO") == "ok";
    };
    // The index is the row. An empty name marks a row whose button must not be clickable, and
    // nullptr one that leads to no page; row 7 is tried at the end, since it logs the player out.
    const char* pages[] = {
        "sevenDayDaily_view", "",      "rewardsFromAds_view", "help_view",    "PlayInfo_view", "friends_view",
        "share_view",         nullptr, "feedback_view",       "fbreward_view"};
    for (int row = 0; row < std::ssize(pages); ++row) {
        if (!pages[row]) continue;
        ASSERT_EQ(go(row), *pages[row] != 0) << row;
        if (!*pages[row]) continue;  // help comes by itself
        Wait(1);
        EXPECT_TRUE(IsShown(pages[row]) || elsewhere == pages[row]) << pages[row];
        EXPECT_FALSE(IsOpen("allActive_view")) << pages[row];
        if (row == 4) {
            EXPECT_EQ(TextAt("PlayInfo_view/ViewNode_tr/titleNode/title_txt"), Localization::GetStr("MES_GAME_27"));
        }
    }
    UIManager::sNotRegistered = {};
    // Puts everything in the state of being done, after which the five rows below must refuse the
    // click. The 16 is the bit that fbreward_view tests for its own reward.
    Annex().set_sendtype(false);
    Annex().set_comment(true);
    Annex().set_reward(16);
    SayLadder({{0, 1, 0}});
    RoomHooks::Get().lessons.areAllDone = [] { return true; };
    for (int done : {0, 2, 3, 8, 9}) EXPECT_FALSE(go(done)) << done;
    RoomHooks::Get().lessons.areAllDone = {};
    EXPECT_TRUE(go(7));
    ExpectFacebookLogIn();
}

/// The wheel's way to a table, which only the gallery shows: help for who is broke, else the store, else a stake.
TEST_F(GiftsTest, TheWheelLeadsToATableThatSuits) {
    struct Case {
        int gold, helped, stake;
        const char* opens;
    };
    // A poor player with no help used yet stays on the wheel, one who has been helped 9 times gets
    // a dialog, and 16,000 gold leads to the round's details with stake 1 chosen.
    for (const Case& c :
         {Case{100, 0, 0, "dial_view"}, Case{100, 9, 0, "comPopWindow_view"}, Case{16'000, 0, 1, "roundDetail_view"}}) {
        Lobby().GetPlayer().set_gold(c.gold);
        Annex().set_backroptnum(c.helped);
        Annex().set_reward(4);
        Node* wheel = Open("dial_view")->GetNode();
        wheel->Find("spinNode_tr/btnListNode_tr/btnPlayNow_tr")->SetActive(true);
        Wait(4);
        Click("btnPlayNow_tr");
        Wait(.5);
        EXPECT_TRUE(IsOpen(c.opens)) << c.gold;
        // The two flags add up to 0 when the wheel stays and to 1 otherwise; both windows at once
        // would give 2 and fail.
        EXPECT_EQ(IsOpen("comPopWindow_view") + IsOpen("roundDetail_view"), std::string_view(c.opens) != "dial_view");
        EXPECT_EQ(GameChoice::Get().mCurPointIndex, c.stake);
        UIManager::Instance()->CloseAll(false);
    }
}

}  // namespace
}  // namespace cr
