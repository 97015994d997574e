/*
 * Drives the stakes page as a player and a server would: the rig sends stakes, money and rankings,
 * the tests press buttons, let time pass and read back texts and outgoing requests. Open and Close
 * frame most visits to the page, and Matches tells which tables were asked for since the last
 * look. Saved choices go to a temporary folder, so records carry over within a test where it opens
 * the page repeatedly.
 */
#include "contracts/role_compete.pb.h"
#include "engine/canvas.h"
#include "engine/input.h"
#include "lobby/entry_rig.h"
#include "lobby/game_choice.h"
#include "lobby/stake_records.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum PlayMethodType;

// A base class rather than a member: bases are built in order and before members, so the folder
// exists when EntryRig is given its path, and it outlives the rig.
struct DataFolder {
    TemporaryFolder folder;
};

class PlayInfoTest : public DataFolder, public EntryRig {
protected:
    static constexpr const char* kView = "PlayInfo_view/ViewNode_tr/";

    PlayInfoTest() : EntryRig(Config(folder)) {
        // Four games share these rows. Ceilings of exactly 1.5 billion and one more lie on both
        // sides of the bound between a written limit and a plus sign.
        for (auto game : {Play_13, Play_Gin, Play_Texas, Play_Rummy500})
            SayStakes(game,
                      {{0, 10'000, 10}, {1000, 100'000, 1000}, {50'000, 1'500'000'000, 5000}, {0, 1'500'000'001, 20}});
    }
    // Static because it runs while the bases are still being built.
    static EngineConfig Config(const TemporaryFolder& folder) {
        EngineConfig c;
        c.dataFolder = folder.GetPath();
        return c;
    }
    void Open(PlayMethodType game) {
        // The wait lets the page come up; before that its buttons don't hear presses.
        UIManager::Instance()->OpenView("PlayInfo_view", {game});
        Wait(1);
    }
    void Close() {
        UIManager::Instance()->CloseAll(false);
        if (GameChoice::isConnectMatch()) Wait(6);  // nobody answers, and a cover lies over everything
    }
    std::string Stake(int i) { return fmt::format("{}detailInfoNode/GoldNode_tr/stake_{}", kView, i); }
    int Chosen() {
        for (int i = 0; i < 6; ++i)
            if (IsShown(Stake(i) + "/choose")) return i;
        return -1;
    }
    /// Stakes that tables were asked for.
    std::vector<int> Matches() {
        // The numbers are rows, not bets. Asking takes the requests away, so a second call returns
        // just what has come since.
        std::vector<int> stakes;
        for (auto& m : Asked<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH)) stakes.push_back(m.point2glod());
        return stakes;
    }
};

TEST_F(PlayInfoTest, StakesAsTheyAreRead) {
    Open(Play_Texas);
    EXPECT_EQ(TextAt(Stake(1) + "/typeNode/value"), "Stake: 500/1,000");
    // Exactly at the bound, so the ceiling is still written out; the next line is one above it.
    EXPECT_EQ(TextAt(Stake(2) + "/moneyNode/range"), "50,000-1.5B");
    EXPECT_EQ(TextAt(Stake(3) + "/moneyNode/range"), "0+");
    EXPECT_FALSE(IsShown(Stake(4)));
    Close();
    Open(Play_Gin);
    EXPECT_EQ(TextAt(std::string(kView) + "detailInfoNode/bg1/titleBg/OneTabNode_tr/more"), "+ 20% for the jackpot");
    Close();
    Open(Play_13);
    EXPECT_EQ(TextAt(Stake(1) + "/typeNode/value"), "Per point: 1,000");
    for (int i : {1, 2}) EXPECT_EQ(IsShown(Stake(i) + "/lock_img"), i == 2) << "who has too little sees it at once";
    // Of the player's 20,000, row 3 puts 20 * 20 * 40 = 16,000 at risk. Row 0 ends at 10,000, row
    // 1 is far too dear and row 2 starts at 50,000.
    EXPECT_EQ(Chosen(), 3) << "the dearest that one round cannot ruin";
    Close();
    Open(Play_MalayRy_4);
    EXPECT_TRUE(IsShown(std::string(kView) + "detailInfoNode/wait_txt"));
    EXPECT_FALSE(IsShown(Stake(0))) << "not the stakes of another game";
    // Stakes that arrive while the page is open fill it and light a first choice.
    SayStakes(Play_MalayRy_4, {{0, 100'000, 10}});
    EXPECT_EQ(Chosen(), 0);
    EXPECT_EQ(TranslateTimeStr(3725), "01:02:05");
    // Hours run on past a day: 400,000 seconds are 111 hours, 6 minutes and 40 seconds.
    EXPECT_EQ(TranslateTimeStr(400'000), "111:06:40");
}

TEST_F(PlayInfoTest, APressBetweenTheStakesTakesNone) {
    // Open isn't used here, as its wait of a second would skip the moment under test.
    UIManager::Instance()->OpenView("PlayInfo_view", {Play_13});
    Wait(.2);
    Node* stake = Node::FindInScene("UGUI/Root/" + Stake(1));
    // Looks after 0.2 and after 0.5 seconds. The point is worked out anew in each round because
    // the page may still be moving.
    for (bool isSeen : {false, true}) {
        const Vec2 at = WorldToScreen(stake, stake->ToWorld(Vec3(stake->GetRect().Center(), 0)));
        EXPECT_EQ(engine->GetInput().Hears(at), isSeen) << "what has just come up";
        Wait(.3);
    }
    const Rect r = stake->GetRect();
    // Measured from two edges: 2 outside and 3 inside miss the button, 8 inside hits it. A miss
    // must land on the node "gap", which keeps the press from a neighbour.
    for (auto [fromEdge, isOn] : {std::pair(-2, false), {3, false}, {8, true}}) {  // its shadow ends at the edge
        for (const Vec2 at : {Vec2(r.Center().x, r.y + fromEdge), Vec2(r.x + fromEdge, r.Center().y)}) {
            const auto hits = engine->GetInput().HitTest(WorldToScreen(stake, stake->ToWorld(Vec3(at, 0))));
            ASSERT_FALSE(hits.empty());
            EXPECT_EQ(hits[0]->IsChildOf(stake), isOn) << fromEdge;
            EXPECT_EQ(hits[0]->GetName() == "gap", !isOn) << "nor its neighbour";
        }
    }
}

TEST_F(PlayInfoTest, OneRoundAtTheLitStakeCostsATwentieth) {
    SayStakes(Play_13, {{800, 20'000, 10}, {2'000, 50'000, 25}, {8'000, 200'000, 100}, {80'000, 2'000'000, 1'000}});
    struct Case {
        int gold, lit;
    };
    // At 20,000 a bet of 25 just fits, as 25 * 20 * 40 is 20,000; with one coin less row 0 stays
    // lit. 800, 79,999 and 799,999 afford no twentieth, so the cheapest open row is lit. 799 and
    // 2,000,001 lie outside all limits.
    for (const Case& c : {Case{799, -1}, Case{800, 0}, Case{19'999, 0}, Case{20'000, 1}, Case{79'999, 2},
                          Case{799'999, 3}, Case{2'000'001, -1}}) {
        Lobby().GetPlayer().set_gold(c.gold);
        Open(Play_13);
        EXPECT_EQ(Chosen(), c.lit) << c.gold;
        Close();
    }
    Lobby().GetPlayer().set_gold(20'000);
    // Rows 1 and 3 are closed by a bet of -1, and row 2 keeps its number although its button moves
    // up.
    SayStakes(Play_13, {{800, 20'000, 10}, {0, 2'000'000, -1}, {2'000, 50'000, 25}, {0, 2'000'000, -1}});
    Open(Play_13);
    EXPECT_EQ(Chosen(), 2);
    for (int row : {1, 3}) EXPECT_FALSE(IsShown(Stake(row))) << "closed";
    Click(Stake(0));
    // Arrives within the half second after the press; Enter finds the row closed and asks for
    // nothing.
    SayStakes(Play_13, {{800, 20'000, -1}, {2'000, 50'000, 25}});
    Wait(1);
    EXPECT_TRUE(Matches().empty()) << "it has closed meanwhile";
}

TEST_F(PlayInfoTest, WhoHasLostAllIsHelpedAtTheCheapestStakes) {
    SayStakes(Play_13, {{800, 20'000, 10}, {8'000, 200'000, 100}});
    // The floors differ by one coin: help reaches 800 but not 801, so the first stake opens the
    // help and the second the window about money.
    SayStakes(Play_Gin, {{800, 20'000, 10}, {801, 200'000, 100}});
    Lobby().GetPlayer().set_gold(799);
    for (int stake : {0, 1}) {
        std::string opened;
        // Notes the name of a view that the test doesn't know and answers true. The hook is static
        // and refers to a local string, hence the reset at the end.
        UIManager::sNotRegistered = [&](std::string_view view) { return !(opened = view).empty(); };
        Open(Play_Gin);
        Click(Stake(stake));
        Wait(1);
        EXPECT_EQ(opened, stake ? "" : "broke_help_view");
        EXPECT_EQ(IsOpen("comPopWindow_view"), stake == 1) << "help wouldn't be enough";
        Close();
    }
    UIManager::sNotRegistered = {};
}

TEST_F(PlayInfoTest, ThePageFollowsTheAccount) {
    SayStakes(Play_13, {{800, 20'000, 10}, {8'000, 200'000, 100}});
    Lobby().GetPlayer().set_gold(0);
    Open(Play_13);
    EXPECT_EQ(Chosen(), -1);
    gin::role::UpdatePlayerMoney money;
    money.set_gold(3'000);
    money.set_gem(0);
    // With 3,000 no bet costs as little as a twentieth (10 counts as 8,000), so the one open row
    // is lit. The choice was -1 until now and is therefore made anew.
    Say(eMsgId::CMD_S2C_ROLE_UPDATE_MONEY, money);
    Wait(.1);
    EXPECT_EQ(TextAt(std::string(kView) + "own/own_txt"), "3,000");
    EXPECT_EQ(Chosen(), 0);
}

/// A table is entered only by the choice that the player left standing.
TEST_F(PlayInfoTest, EveryWayOutOfTheHalfSecondBeforeATable) {
    struct Case {
        const char* what;
        std::function<void()> then;
        std::vector<int> stakes;
    };
    const std::string close = std::string(kView) + "btnClose_tr";
    // Each case acts while the timer runs and lists the rows then asked for. A repeated press must
    // not lead to two requests, and new limits must not move the choice.
    const Case cases[] = {
        {"nothing", [] {}, {1}},
        {"the same again", [&] { Click(Stake(1)); }, {1}},
        {"another stake", [&] { Click(Stake(0)); }, {0}},
        {"new limits",
         [] {
             SayStakes(Play_13, {{0, 100'000, 10}, {0, 100'000, 20}});
         },
         {1}},
        {"limits that shut it",
         [] {
             SayStakes(Play_13, {{0, 100'000, 10}});
         },
         {}},
        {"another game", [&] { Click(std::string(kView) + "tabsNode_tr/game_3"); }, {}},
        {"closing", [&] { Click(close); }, {}},
        {"closing by something else", [] { UIManager::Instance()->CloseAll(false); }, {}},
        {"a log-out", [] { LoginMgr::Instance()->Logout(); }, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SayStakes(Play_13, {{0, 100'000, 10}, {0, 100'000, 20}, {0, 100'000, 30}});
        Open(Play_13);
        // Stake 1 may be lit already, by fit or from the record of an earlier case, and a press on
        // it would enter at once. The detour over stake 2 makes the press on 1 a new choice with
        // its half second.
        if (Chosen() == 1)
            Click(Stake(2)), Click(Stake(1));
        else
            Click(Stake(1));
        EXPECT_EQ(Chosen(), 1);
        // Less than the half second, so the timer is still running when the case acts.
        Wait(0.2);
        EXPECT_TRUE(Matches().empty());
        c.then();
        Wait(1.5);
        EXPECT_EQ(Matches(), c.stakes);
        if (!c.stakes.empty()) {
            EXPECT_TRUE(IsOpen("PlayInfo_view")) << "the lobby isn't seen before the table";
            // The request runs out without an answer, and the page, which has been looking for its
            // end, closes.
            Wait(5);
            EXPECT_FALSE(IsOpen("PlayInfo_view")) << "nobody has answered";
        }
        Close();
    }
}

TEST_F(PlayInfoTest, TheLastChoiceIsRememberedEvenAfterDamage) {
    // One file breaks off in the middle, the other holds values of the wrong type. Both must read
    // as no record, so the fitting stake is lit.
    folder.Write("gamedetail.txt", R"({"mGameDetailsLst": [{"_gameType": 2, "_btn)");
    folder.Write("gametype.txt", R"({"mGameTypesLst": [{"_gameType": "two", "_extraType": []}]})");
    Open(Play_13);
    EXPECT_EQ(Chosen(), 3);
    Click(Stake(1));
    Wait(1);
    EXPECT_EQ(Matches(), std::vector{1});
    EXPECT_EQ(folder.Read("gamedetail.txt"), R"({
    "mGameDetailsLst": [
        {
            "_gameType": 2,
            "_btnIndex": 1
        }
    ]
})");
    EXPECT_NE(folder.Read("gametype.txt").find("\"_extraType\": 2"), std::string::npos);
    Close();
    // Overwriting the file shows two things: the choice now comes from memory, and choosing the
    // same stake again writes nothing.
    folder.Write("gamedetail.txt", "untouched");
    Open(Play_13);
    EXPECT_EQ(Chosen(), 1);
    Click(Stake(1));
    Wait(1);
    EXPECT_EQ(Matches(), std::vector{1}) << "at once";
    EXPECT_EQ(folder.Read("gamedetail.txt"), "untouched");
    Close();
    Open(Play_Texas);
    Click(Stake(1));
    Wait(1);
    // Drops the records held in memory, so the next lines read the file. The new choice for the
    // second game must have written the older one out with it.
    SingleBase::ReleaseAll();
    EXPECT_EQ(GameMenuDetailRecord::Instance()->GetSaveItem(2)->_btnIndex, 1);
    EXPECT_EQ(GameMenuDetailRecord::Instance()->GetSaveItem(8)->_btnIndex, 1);
    EXPECT_EQ(GameMenuDetailRecord::Instance()->GetSaveItem(3), nullptr);
}

TEST_F(PlayInfoTest, TheLastRankingOfEachGameIsKept) {
    auto ranking = [](int game) { return WinRateRankRecord::Instance()->GetWinRateRankList(game); };
    folder.Write("win_rate_detail.txt", R"({"_winRateRanks": [{"_gameType": 2, "_rankL)");  // cut off
    WinRateRankRecord::WriteFile({2, {{1, 4, "", "Bilal", 500, 1}, {2, 5, "", "Esha", 400, 2}}});
    // A written list can't be read back until a later frame, hence the short wait further down.
    EXPECT_EQ(ranking(2), nullptr) << "not in this frame";
    WinRateRankRecord::WriteFile({3, {}});
    // The second list for game 2 replaces the first one, so Bilal and Esha must not appear in the
    // file.
    WinRateRankRecord::WriteFile({2, {{1, 7, "https://a.b/c", "चित्रा", 667, 9}}});
    Wait(.1);
    std::string file = folder.Read("win_rate_detail.txt");
    // Strips the layout so that just the content is compared.
    std::erase_if(file, [](char c) { return c == ' ' || c == '\n'; });
    EXPECT_EQ(file, R"({"_winRateRanks":[{"_gameType":2,"_rankList":[{"_rank":1,"_headIcon":7,)"
                    R"("_headAvator":"https://a.b/c","_name":"चित्रा","_rate":667,"_area":9}]},)"
                    R"({"_gameType":3,"_rankList":[]}]})");
    SingleBase::ReleaseAll();
    ASSERT_TRUE(ranking(2) && ranking(3) && !ranking(4));
    ASSERT_EQ(ranking(2)->_rankList.size(), 1u);
    const auto& best = ranking(2)->_rankList[0];
    EXPECT_EQ(std::tie(best._rank, best._headIcon, best._headAvator, best._name, best._rate, best._area),
              std::tuple(1, 7, "https://a.b/c", "चित्रा", 667, 9));
}

TEST_F(PlayInfoTest, MoneyThatDoesNotFit) {
    const std::string box = "comPopWindow_view/ViewNode_tr/";
    struct Case {
        int stake, gem;
        const char *text, *button;
    };
    // The player has 20,000: too much for stake 0, which ends at 10,000, and 30,000 short of stake
    // 2. Having gems changes the label of the button but not the text.
    for (const Case& c : {Case{0, 0, "GAME_DET_05", "SHARED_18"}, Case{2, 0, "TIPS_LACK_GOLD_2", "SHARED_16"},
                          Case{2, 500, "TIPS_LACK_GOLD_2", "BUY_L_16"}}) {
        Lobby().GetPlayer().set_gem(c.gem);
        Open(Play_13);
        Click(Stake(c.stake));
        Wait(1);
        EXPECT_TRUE(Matches().empty());
        EXPECT_TRUE(IsOpen("PlayInfo_view"));
        const std::string missing = c.stake == 2 ? "\nYou are 30,000 short." : "";
        EXPECT_EQ(TextAt(box + "contentNode/content_txt"), Localization::GetStr(c.text) + missing);
        EXPECT_NE(player.Do("tree comPopWindow_view").find(Localization::GetStr(c.button)), std::string::npos);
        Click(box + "btnSure_tr");
        Wait(1);
        EXPECT_TRUE(IsOpen("PlayInfo_view")) << "no store has opened";
        Close();
    }
}

TEST_F(PlayInfoTest, ARankingBelongsToItsPage) {
    Open(Play_13);
    EXPECT_EQ(Next<gin::role::QueryRankData>(eMsgId::CMD_C2S_ROLE_QUERY_RANK_INFO).qureygametype(), 2);
    const std::string list = std::string(kView) + "rankListNode_tr/bg/rankScroll_tr";
    gin::role::WinRateRankItem ranking;
    auto& row = *ranking.add_winranklist();
    row.set_rank(1);
    row.set_headicon(1);
    row.set_headavator("");
    row.set_playername("Meera");
    row.set_winrate(713);
    row.set_area(64 + 2);
    // The answer for game 3 comes first and must be dropped, as the page shows game 2; the second
    // one fills the list.
    for (int game : {3, 2}) {
        ranking.set_respgametype(game);
        Say(eMsgId::CMD_S2C_ROLE_QUERY_RANK_INFO, ranking);
        EXPECT_EQ(IsShown(list), game == 2);
    }
    // The rate is sent in tenths of a percent: 713 reads 71.3%.
    EXPECT_EQ(TextAt(list + "/Viewport/rankList_tr/_winnerRateItem_0/winRate"), "Won 71.3%");
    Click(std::string(kView) + "tabsNode_tr/game_3");
    // The new tab has no answer yet, so the old list must already be gone.
    EXPECT_FALSE(IsShown(list));
}

TEST_F(PlayInfoTest, AGameThatIsOpenedHasItsTab) {
    GinEntryUtil::Regist<Entry<4>>(Play_Rummy500, {.name = "new", .title = "TUT_RUL_UI_10", .tile = "persian"});
    Open(Play_13);
    Node* tabs = Node::FindInScene("UGUI/Root/" + std::string(kView) + "tabsNode_tr");
    EXPECT_EQ(tabs->GetChildCount(), 5);
    Close();
    Open(Play_Rummy500);
    tabs = Node::FindInScene("UGUI/Root/" + std::string(kView) + "tabsNode_tr");
    // Opened for the newly registered game, the page has one more tab, at the end, and it is the
    // chosen one.
    ASSERT_EQ(tabs->GetChildCount(), 6);
    EXPECT_TRUE(tabs->GetChild(5)->Find("choose")->IsActive());
    EXPECT_EQ(tabs->GetChild(5)->Find<Text>("choose/label_txt")->GetText(), Localization::GetStr("TUT_RUL_UI_10"));
    Close();
}

TEST_F(PlayInfoTest, PrivateTablesTakeTime) {
    Lobby().GetPlayer().set_room_time(0);
    Open(Play_Private);
    EXPECT_FALSE(IsShown(std::string(kView) + "privateTabs_tr/privateTabs/surTimeNode_tr"));
    Close();

    // The player's room time is a moment on the server's clock, not a length, so the time left is
    // added to the present.
    Lobby().GetPlayer().set_room_time(static_cast<int>(Lobby().ServerTime()) + 40'000);
    Open(Play_Private);
    Click(std::string(kView) + "privateTabs_tr/privateTabs/privateTabItem2_tr");
    // News for a game that isn't shown. Taking it over would leave a single row and hide stake 3.
    SayStakes(Play_13, {{0, 10, 10}});
    EXPECT_TRUE(IsShown(Stake(3))) << "stakes of another game";
    Click(Stake(3));
    // Whichever of the two presses enters, the other must not ask for a second table.
    Click(Stake(3));
    const auto request = Next<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH);
    EXPECT_EQ(request.ShortDebugString(), "gameType: 4 point2Glod: 3 is_private: true private_game_id: 1");
    Wait(1);
    EXPECT_TRUE(Matches().empty()) << "one table is enough";
    EXPECT_TRUE(IsOpen("PlayInfo_view"));
    Close();

    // Two seconds are left on opening, so the countdown runs out during the wait and closes the
    // page by itself.
    Lobby().GetPlayer().set_room_time(static_cast<int>(Lobby().ServerTime()) + 2);
    Open(Play_Private);
    EXPECT_TRUE(IsOpen("PlayInfo_view"));
    Wait(4);
    EXPECT_FALSE(IsOpen("PlayInfo_view")) << "the time is over";
}

}  // namespace
}  // namespace cr
