/*
 * Plays the end of a round, a pool and a tournament through the messages a server would send, and
 * checks which views open, what they say and whether the player still sits at the table. The
 * fixture adds to FlowRig a way to sit down, rounds to show and the pool's standing. A test sits
 * first, then opens a result or lets a message open it, moves time on with Wait or Frame, and
 * reads the scene by node paths. Time matters throughout: rows are made over several frames, and
 * countdowns close views or give up the seat by themselves.
 */
#include <gmock/gmock.h>

#include "contracts/role_compete.pb.h"
#include "core/android_back.h"
#include "core/pop_page.h"
#include "core/room_hooks.h"
#include "lobby/contests.h"
#include "lobby/game_choice.h"
#include "rummy/rummy13/flow_rig.h"
#include "rummy/rummy13/results/jiesuan_view.h"
#include "rummy/rummy13/results/pool_result.h"
#include "table/card_widget.h"

namespace cr {
namespace {

using enum PlayMethodType;
using testing::ElementsAre;

/// A table whose round has just ended. Its view is not needed.
class ResultsTest : public FlowRig {
protected:
    ResultsTest() { UIManager::RegistView("game_view", nullptr); }

    // Each row is an id, a win state and an action state. Win state 0 is the winner with 200 gold;
    // others lose 100. The name equals the id, so Names can be compared with the ids given here.
    static std::shared_ptr<gin::game::Over> MakeOver(std::initializer_list<std::tuple<const char*, int, int>> rows) {
        auto over = std::make_shared<gin::game::Over>();
        over->set_gameid(1);
        for (auto [id, winState, actionState] : rows) {
            auto& settle = *over->add_settles();
            settle.set_id(id);
            settle.set_gold(winState ? -100 : 200);
            settle.set_totalmoney(6000);
            settle.mutable_headinfo()->set_name(id);
            settle.set_winstate(winState);
            settle.set_actionstate(actionState);
            // The first card of a run opens a new group and the next two join the last one. This
            // gives kClub + 2 to + 4 and kDiamond + 6 to + 8, followed by a group with the lone
            // kClub + 12.
            for (int first : {kClub + 2, kDiamond + 6})
                for (int i = 0; i < 3; ++i)
                    (i ? settle.mutable_groups(settle.groups_size() - 1) : settle.add_groups())->add_cards(first + i);
            settle.add_groups()->add_cards(kClub + 12);
        }
        return over;
    }
    // The player loses and is the second settle, which the tournament test relies on when it
    // changes settle 1.
    static std::shared_ptr<gin::game::Over> MakeOver() { return MakeOver({{kOther, 0, 0}, {kSelf, 1, 0}}); }
    // Seats the player and starts a round. Tests that let the next round come wait 5.5 seconds,
    // just beyond the 5 given here.
    void Sit(PlayMethodType game = Play_13) {
        EnterTable(game);
        GameChoice::Get().mCurChooseGameType = game;
        Deal();
        auto begin = MakeBegin();
        begin.set_nextround(5);
        Say(CMD_S2C_GAME_BEGIN, begin);
    }
    // Reads the rows from top to bottom as they stand in the scene; a list that isn't there gives
    // no names.
    static std::vector<std::string> Names(const std::string& view = "jiesuan_view") {
        std::vector<std::string> names;
        if (Node* list = Node::FindInScene("UGUI/Root/" + view + "/Scroll View/Viewport/scrollContent_tr"))
            for (Node* row : list->GetChildren()) names.push_back(row->Find<Text>("head/name_txt")->GetText());
        return names;
    }
    static constexpr const char* kNewPool =
        "poolJiesuanResult_view/ViewNode_tr/normalLostAndSpWinNode_tr/btnNewGame_tr";
    /// The lobby's server had refused the player meanwhile.
    void LeaveLoggedOut(const char* button) {
        // The log-out is set to happen on entering the lobby, so the click that leaves the table
        // runs into it. After that neither the lobby nor the tournament's screen may open; the
        // latter is looked for by name in the log.
        Lobby().AddEnterLobbyAction("NetDisconnect", [] { LoginMgr::Instance()->Logout(); });
        Click(button);
        EXPECT_FALSE(Gin13Rummy::mIsInGame());
        Wait(6);
        EXPECT_FALSE(GameLobby::IsLoggedIn());
        EXPECT_FALSE(IsOpen("lobby_view_v2"));
        EXPECT_EQ(log.All().find("dailyPrix_view1"), std::string::npos);
    }
    // The pool's win of 5000 is what the winner's panel later shows as "+5,000". With isOver false
    // the pool goes on, whoever is named as winner.
    static void SayPool(bool isOver, const char* winner = kSelf) {
        gin::game::PoolUpdate pool;
        pool.set_point(120);
        pool.set_big_settle(isOver);
        pool.set_winer_id(winner);
        pool.set_winmoney(5000);
        Say(CMD_S2C_GAME_POOL_UPDATE, pool);
    }
};

// The rows go in as left, lost, self, won, lost too. The winner moves to the top, and the player
// comes second in spite of action state 3. The others follow by action state: 0, 1, 3.
TEST_F(ResultsTest, TheWinnerStandsFirstThenThePlayerAndWhoLeftLast) {
    Sit();
    jiesuan_view::OpenView(
        {true, true, false,
         MakeOver({{"left", 1, 3}, {"lost", 1, 0}, {kSelf, 1, 3}, {"won", 0, 0}, {"lost too", 1, 1}})});
    Wait(2);
    EXPECT_THAT(Names(), ElementsAre("won", kSelf, "lost", "lost too", "left"));
    // Again with another round, in the middle of making the rows.
    jiesuan_view::mIns->SetPara({true, true, false, MakeOver({{"a", 1, 0}, {"b", 0, 0}, {"c", 1, 0}})});
    // Two short frames stop the list partway through its rows. None of a, b and c may remain once
    // the next round has been set.
    Frame(.01);
    Frame(.01);
    jiesuan_view::mIns->SetPara({true, true, false, MakeOver()});
    Wait(1);
    EXPECT_THAT(Names(), ElementsAre(kOther, kSelf));
}

TEST_F(ResultsTest, CardsLieInTheirGroupsAndStrayOnesTogether) {
    Sit();
    jiesuan_view::OpenView({.mOverData = MakeOver()});
    Wait(1);
    Node* strip = Node::FindInScene("UGUI/Root/jiesuan_view/Scroll View/Viewport/scrollContent_tr")
                      ->GetChild(0)
                      ->Find("innerScroll_tr/Viewport/Content_tr");
    // A lone card takes 69 and each further card of its group 32 more, so three cards take 69 + 2
    // * 32 = 133. With the margin of 20 the strip is 355 wide.
    EXPECT_EQ(strip->GetSize().x, 20 + 133 + 133 + 69);
    std::vector<float> cards;
    for (Node* n : strip->GetChildren())
        if (n->Get<GinVodiMono>()) cards.push_back(n->GetAnchoredPosition().x);
    // Cards of a group lie 32 apart and groups of three start 133 apart: 44.5 + 133 = 177.5, and
    // 177.5 + 133 = 310.5 for the stray card.
    EXPECT_THAT(cards, ElementsAre(44.5f, 76.5f, 108.5f, 177.5f, 209.5f, 241.5f, 310.5f));
}

TEST_F(ResultsTest, WhoPaysForTheMeldsTooReadsWhy) {
    Sit();
    auto over = MakeOver({{"won", 0, 0}, {"two runs", 1, 0}, {"one run", 1, 0}, {"none", 1, 0}, {"dropped", 1, 1}});
    // A sequence also to the server: an ace, and jokers behind it.
    constexpr CardValue kAceAndJokers[] = {kHeart + 1, 1, 129};
    for (int i = 0; i < 3; ++i) over->mutable_settles(1)->mutable_groups(0)->set_cards(i, kAceAndJokers[i]);
    // Each hand has two runs and a stray card. Removing groups 1 and 2 leaves one run; removing 0
    // and 1 on the next line leaves the stray card alone. The dropped player has no run either,
    // but gets no reason because of action state 1.
    over->mutable_settles(2)->mutable_groups()->DeleteSubrange(1, 2);
    for (int i : {3, 4}) over->mutable_settles(i)->mutable_groups()->DeleteSubrange(0, 2);
    jiesuan_view::OpenView({.mOverData = over});
    Wait(1);
    std::vector<std::string> reasons;
    for (Node* row : Node::FindInScene("UGUI/Root/jiesuan_view/Scroll View/Viewport/scrollContent_tr")->GetChildren()) {
        const Node* note = row->Find("info/house_txt");
        // A hidden note counts as empty, whatever text it still holds.
        reasons.push_back(note->IsActive() ? note->Get<Text>()->GetText() : "");
    }
    EXPECT_THAT(reasons, ElementsAre("", "", "Only one sequence", "No pure sequence", ""));
}

// Tries three ways of closing the list after 0 to 8 frames of .05 seconds, so that the close falls
// before, amid and after the making of rows. The instance must be gone at once each time.
TEST_F(ResultsTest, TheListCanGoWhileItsRowsAreMade) {
    const Action ways[] = {[] { Flow().QuitGame(); }, [] { AndroidBackInvoke::DoBack(); },
                           [] { SayPlayers<gin::game::PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND); }};
    for (int frames = 0; frames < 9; ++frames) {
        for (auto& go : ways) {
            Sit();
            Say(CMD_S2C_GAME_OVER, *MakeOver());
            jiesuan_view::OpenView({true, true, false, MakeOver()});
            for (int i = 0; i < frames; ++i) Frame(.05);
            go();
            // Leaving and the back key give up the seat; the server's next round keeps it. The
            // addresses can be compared because go refers to the array's own element.
            EXPECT_EQ(Gin13Rummy::mIsInGame(), &go == &ways[2]);
            EXPECT_FALSE(jiesuan_view::mIns);
            Wait(.5);
            // The next turn sits down anew, so a seat that was kept has to be given up first.
            if (Gin13Rummy::mIsInGame()) Flow().QuitGame();
        }
    }
}

TEST_F(ResultsTest, ItLiesOnTopAndClosesWithAllElseForTheNextRound) {
    UIManager::RegistView<PageView>("help_view");
    Sit();
    // The Ref turns null when the page is gone, which is how the last line sees it closed. The
    // result closes at once with the message, while the page is checked a frame later.
    const Ref page = UIManager::Instance()->OpenView("help_view");
    jiesuan_view::OpenView({true, true, false, MakeOver()});
    Wait(.5);
    ASSERT_TRUE(page && jiesuan_view::mIns);
    EXPECT_FALSE(page->GetNode()->IsActive()) << "it is covered";
    SayPlayers<gin::game::PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    EXPECT_FALSE(jiesuan_view::mIns);
    Frame(.05);
    EXPECT_FALSE(page);
}

// The turn in which the player isn't away comes first, so its count of 0 is taken before this test
// has caused a request.
TEST_F(ResultsTest, ATouchBringsBackWhomTheServerPlaysFor) {
    Sit();
    for (const bool isAway : {false, true}) {
        SayAway(isAway);
        jiesuan_view::OpenView({true, true, false, MakeOver()});
        Wait(.5);
        Click("640 20");
        EXPECT_EQ(AskedSoFar<gin::game::C2SChangeTrusteeShip>(CMD_C2S_GAME_CHANGE_TRUSTEESHIP).size(),
                  isAway ? 1u : 0u);
    }
}

// A result asked for from history is closed by its button or the back key without giving up the
// seat. Another player's turn leaves it open, the player's own closes it. It can't replace the
// result of a round that has just ended.
TEST_F(ResultsTest, ALookBackLeavesTheTableAlone) {
    Sit();
    gin::game::PreRoundHistoryRsp before;
    before.set_havedata(true);
    *before.mutable_gameover() = *MakeOver();
    Say(CMD_S2C_GAME_PRE_ROUND_HISTORY, before);
    Wait(1);
    EXPECT_EQ(TextAt("jiesuan_view/title2_txt"), "Previous round");
    EXPECT_TRUE(IsShown("jiesuan_view/lostout_tr"));
    Click("jiesuan_view/parent/levelParent_tr/levelBtn_tr");
    EXPECT_FALSE(IsOpen("jiesuan_view"));
    Say(CMD_S2C_GAME_PRE_ROUND_HISTORY, before);
    AndroidBackInvoke::DoBack();
    EXPECT_FALSE(IsOpen("jiesuan_view"));
    EXPECT_TRUE(Gin13Rummy::mIsInGame());
    *before.mutable_gameover() = *MakeOver({{kOther, 0, 0}, {kThird, 1, 0}});  // which the player only watched
    Say(CMD_S2C_GAME_PRE_ROUND_HISTORY, before);
    Wait(1);
    EXPECT_FALSE(IsShown("jiesuan_view/lostout_tr"));
    Say(CMD_S2C_GAME_TURN, MakeTurn(kOther));
    EXPECT_TRUE(IsOpen("jiesuan_view"));
    Say(CMD_S2C_GAME_TURN, MakeTurn(kSelf));
    EXPECT_FALSE(IsOpen("jiesuan_view")) << "it hides that the player is awaited";

    // Asked for too late: the round's own result stays.
    jiesuan_view::OpenView({true, true, false, MakeOver({{kSelf, 0, 0}})});
    Say(CMD_S2C_GAME_PRE_ROUND_HISTORY, before);
    Wait(1);
    EXPECT_THAT(Names(), ElementsAre(kSelf));
    EXPECT_TRUE(IsShown("jiesuan_view/winout_tr"));
}

TEST_F(ResultsTest, TheKeyAsksBeforeItGivesUpASeatThatNoButtonOffersToLeave) {
    Sit(Play_Pool);
    GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_point2glod(1500);
    jiesuan_view::OpenView({true, true, false, MakeOver()});
    // Presses the back key and tells whether the question is open afterwards. Because a second
    // press answers no, calls in a row give true, false, true.
    const auto ask = [&] {
        AndroidBackInvoke::DoBack();
        Wait(.5);
        return IsOpen("comPopWindow_view");
    };
    ASSERT_TRUE(ask());
    EXPECT_THAT(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"),
                testing::HasSubstr("your entry of 1,500 gold"));
    EXPECT_FALSE(ask()) << "the second key is a no";
    ASSERT_TRUE(ask());
    // Closing the result has to take the question along; the seat is still held, as nobody has
    // said yes.
    jiesuan_view::CloseView();
    Wait(.5);
    EXPECT_FALSE(IsOpen("comPopWindow_view")) << "it goes with the result";
    ASSERT_TRUE(Gin13Rummy::mIsInGame());

    jiesuan_view::OpenView({true, true, false, MakeOver()});
    ask();
    Click("btnSure_tr");
    EXPECT_FALSE(Gin13Rummy::mIsInGame());
}

/// At a private table only the key does, and the host is told what that means.
TEST_F(ResultsTest, BetweenTheRoundsAButtonOffersToLeave) {
    using enum ePrivateGameState;
    // The back key makes the host confirm first and lets a guest go at once; elsewhere the button
    // leaves. Each turn first opens a look back, where the same button merely closes the view.
    for (auto table : {PrivateMaster, PrivateGuest, NoPrivate}) {
        Sit(Play_13);
        GameChoice::Get().ePrivateGameState = table;
        jiesuan_view::OpenView({.mCloseDestory = true, .mOverData = MakeOver()});
        Wait(.5);
        Click("levelBtn_tr");
        ASSERT_TRUE(Gin13Rummy::mIsInGame()) << "a look back is closed";
        Say(CMD_S2C_GAME_OVER, *MakeOver());
        jiesuan_view::OpenView({true, true, false, MakeOver()});
        Wait(2);
        EXPECT_EQ(IsShown("jiesuan_view/parent/levelParent_tr"), table == NoPrivate);
        // The cast gives both arms of the choice the type void.
        table == NoPrivate ? Click("levelBtn_tr") : void(AndroidBackInvoke::DoBack());
        Wait(.5);
        if (table == PrivateMaster) {
            EXPECT_EQ(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"),
                      Localization::GetStr("EXIT_HOST"));
            Click("btnSure_tr");
        }
        EXPECT_FALSE(Gin13Rummy::mIsInGame());
        Wait(.5);
    }
}

/// Once, if the next result comes within the wait. The lobby shows it to who has left.
TEST_F(ResultsTest, ARiseInRankIsShownAfterTheResultWhateverIsOpen) {
    for (const char* view : {"rankUpdate_view", "innerStore_view"}) UIManager::RegistView<PopPage>(view);
    // A rise is due at every moment of this test, so what shows it or holds it back is the course
    // of events alone.
    RoomHooks::Get().profile.isRankUpdateDue = [] { return true; };
    // The order counts: the checks below take the values before eSeesNext as the cases in which
    // the rank appears.
    enum eThen { eShops, eCloses, eSeesNext, eLeaves };
    for (const eThen then : {eShops, eCloses, eSeesNext, eLeaves}) {
        Sit();
        jiesuan_view::OpenView({true, true, false, MakeOver()});
        // After 2.5 seconds the rank is still held back; one second later it must be there, even
        // over the store or with the result closed.
        Wait(2.5);
        EXPECT_FALSE(IsOpen("rankUpdate_view"));
        if (then == eShops) UIManager::Instance()->OpenView("innerStore_view");
        if (then == eCloses || then == eSeesNext) jiesuan_view::CloseView();
        if (then == eSeesNext) jiesuan_view::OpenView({true, true, false, MakeOver()});
        if (then == eLeaves) Flow().QuitGame();
        Wait(1);
        EXPECT_EQ(IsOpen("rankUpdate_view"), then < eSeesNext);
        Flow().EnterNewGame();
        EXPECT_EQ(IsOpen("rankUpdate_view"), then < eSeesNext) << "the next round doesn't cut it short";
        Flow().QuitGame();
        Frame();
    }
    // The hooks are shared by all tests, so they are emptied before the next one.
    RoomHooks::Get().profile = {};
}

// With the pool over, the first key asks nothing and leads from the round's result to the pool's.
// The second key leaves for the lobby.
TEST_F(ResultsTest, TheKeyLeadsThroughAPoolsEnd) {
    Sit(Play_Pool);
    SayPool(true);
    jiesuan_view::OpenView({true, true, false, MakeOver()});
    AndroidBackInvoke::DoBack();
    Wait(.5);
    EXPECT_TRUE(poolJiesuanResult_view::IsOpen());
    AndroidBackInvoke::DoBack();
    EXPECT_FALSE(Gin13Rummy::mIsInGame());
    EXPECT_TRUE(IsShown("lobby_view_v2"));
}

// First a pool that goes on: the result announces the next round and closes when it begins. Then
// the pool's last round: the same wait leads to the pool's result instead, which gives up the seat
// when its own time has run out.
TEST_F(ResultsTest, APoolGoesOnByItselfUntilItIsWon) {
    Sit(Play_Pool);
    SayPool(false);
    jiesuan_view::OpenView({true, true, false, MakeOver()});
    Frame(0);
    EXPECT_TRUE(Flow().HasNewGame());
    EXPECT_EQ(TextAt("jiesuan_view/title1_tr/nowRound_tr"), Localization::GetStr("JS_NEXT"));
    Wait(5.5);
    EXPECT_FALSE(IsOpen("jiesuan_view"));  // the next round has begun
    EXPECT_FALSE(Flow().HasNewGame());

    SayPool(true);
    EXPECT_FALSE(poolJiesuanResult_view::IsOpen());  // not while others sit here
    jiesuan_view::OpenView({true, true, false, MakeOver()});
    EXPECT_EQ(TextAt("jiesuan_view/title1_tr/nowRound_tr"), Localization::GetStr("JS_FINAL"));
    Wait(5.5);
    ASSERT_TRUE(poolJiesuanResult_view::IsOpen());
    // The server's word may come again while the pool's result is open; the winner's panel must
    // still be right.
    SayPool(true);
    Wait(1);
    EXPECT_TRUE(IsShown("poolJiesuanResult_view/ViewNode_tr/normalWinNode_tr"));
    // With 8 on the label, the two waits below add up to 9 seconds, enough for the countdown to
    // end and the seat to go.
    EXPECT_EQ(TextAt("poolJiesuanResult_view/ViewNode_tr/normalWinNode_tr/btnLeaveNormalWin_tr/surplusLabel"), "8");
    Wait(1);
    EXPECT_EQ(TextAt("poolJiesuanResult_view/ViewNode_tr/normalWinNode_tr/valuePoint/normalWinCoins_txt"), "+5,000");
    Wait(8);
    EXPECT_FALSE(Gin13Rummy::mIsInGame());
    EXPECT_FALSE(poolJiesuanResult_view::IsOpen());
}

// There are two ways on from a lost pool. If the server offers a new one at this table, the result
// closes and the seat stays. If the player presses the button, the seat is given up and a new
// match is asked for.
TEST_F(ResultsTest, AnotherPoolAtTheSameTableOrANewOne) {
    Sit(Play_Pool);
    SayPool(true, kOther);
    poolJiesuanResult_view::OpenView();
    Wait(.5);
    EXPECT_TRUE(IsShown("poolJiesuanResult_view/ViewNode_tr/normalLostAndSpWinNode_tr"));
    Say(CMD_S2C_GAME_POOL_NEW_TABLE, gin::common::EmptyMessage());
    Wait(1);
    EXPECT_FALSE(poolJiesuanResult_view::IsOpen());
    EXPECT_TRUE(Gin13Rummy::mIsInGame());

    GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_point2glod(500);
    GameChoice::Get().mCurPointIndex = 0;  // the client was started anew amid this pool
    poolJiesuanResult_view::OpenView();
    SayStakes(Play_Pool, {{0, 100'000, 100}, {0, 100'000, 500}});
    Wait(.5);
    Click(kNewPool);
    EXPECT_FALSE(Gin13Rummy::mIsInGame());
    const auto request = Next<gin::role::Match>(CMD_C2S_ROLE_MATCH);
    EXPECT_EQ(request.gametype(), static_cast<int>(Play_Pool));
    // The request carries a place in the list of stakes, not an amount. The seat's 500 is the
    // second stake, so 1 is expected, although the remembered index was 0.
    EXPECT_EQ(request.point2glod(), 1);
}

TEST_F(ResultsTest, WhoCannotPayOnIsToldAndShownTheStore) {
    using Shop = RoomHooks::Shop;
    std::vector<Shop::ePage> pages;
    // The list gathers the pages of both halves of the test, which is why the second check expects
    // eGold twice.
    RoomHooks::Get().shop.openAtTable = [&](Shop::ePage page) { pages.push_back(page); };
    const auto sit = [&](PlayMethodType game) {
        Sit(game);
        GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_point2glod(50);
        // The seat's stake of 50 belongs to the second entry with its floor of 500. The player's
        // 400 gold would do for the first entry but not for this one.
        SayStakes(game, {{100, 100'000, 10}, {500, 100'000, 50}});
        Lobby().GetPlayer().set_gold(400);
        Lobby().GetPlayer().set_gem(0);
    };
    // Another pool: asked before this seat is given up, and with all the time to read it.
    sit(Play_Pool);
    SayPool(true, kOther);
    poolJiesuanResult_view::OpenView();
    Wait(.5);
    Click(kNewPool);
    // Longer than the pool result's own countdown: while the question is open, the time must stand
    // still.
    Wait(15);
    EXPECT_TRUE(Gin13Rummy::mIsInGame());
    // The gap is named in the question: 500 - 400 = 100.
    EXPECT_THAT(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"),
                testing::EndsWith(Localization::Format("PLAY_MISSING", "100")));
    Click("btnSure_tr");
    EXPECT_THAT(pages, ElementsAre(Shop::eGold));
    Wait(12);
    EXPECT_FALSE(Gin13Rummy::mIsInGame()) << "then the time runs on";

    // The next round of points, until there is gold for it.
    sit(Play_13);
    jiesuan_view::OpenView({true, true, false, MakeOver()});
    Wait(.5);
    const std::string offer = "jiesuan_view/title1_tr/gold_tr", next = "jiesuan_view/title1_tr/nowRound_tr";
    EXPECT_TRUE(IsShown(offer) && !IsShown(next));
    Click(offer);
    EXPECT_THAT(pages, ElementsAre(Shop::eGold, Shop::eGold));
    // Exactly the floor is enough. The message makes the open result judge again and swap the
    // offer for the next round's line.
    Lobby().GetPlayer().set_gold(500);
    Tell(eMsg::eRefreshHeadInfo);
    EXPECT_TRUE(!IsShown(offer) && IsShown(next));
    // The hook refers to the local list of pages and must not outlive this test.
    RoomHooks::Get().shop = {};
}

TEST_F(ResultsTest, ALogOutOnTheWayBackFromAPoolIsTheEnd) {
    Sit(Play_Pool);
    SayPool(true, kOther);
    // A floor of 0 keeps the question about missing gold out of the way, so the click goes
    // straight on to leaving.
    SayStakes(Play_Pool, {{0, 100'000, 0}});
    poolJiesuanResult_view::OpenView();
    Wait(.5);
    LeaveLoggedOut(kNewPool);
}

// The button leads through GoOn to jiesuan_prix_view::Leave, where the check for a login keeps the
// tournament's screen shut.
TEST_F(ResultsTest, ALogOutOnTheWayBackFromATournamentIsTheEnd) {
    Sit(Play_13PRIX);
    jiesuan_prix_view::OpenView({true, true, false, MakeOver()});
    Wait(.5);
    LeaveLoggedOut("jiesuan_prix_view/opPlan/nextGame_tr/opPlanBtn2_tr");
}

TEST_F(ResultsTest, TheTournamentOffersAnotherTableWhileThereIsMoneyAndTime) {
    Sit(Play_13PRIX);
    const std::string plan = "jiesuan_prix_view/opPlan/";
    struct Case {
        int money, state, seconds;
        bool goesOn;
        const char* note;
    };
    // The cases stand on both sides of the limits. With enough money, 180 seconds left go on and
    // 179 don't. With none, the note changes from the minimum at 360 seconds to the time at 359.
    // Stage 3 ends it whatever money and time are left.
    for (const Case& c : {Case{6000, 2, 400, true, ""}, Case{6000, 2, 180, true, ""},
                          Case{6000, 2, 179, false, "PRIX_TIPS_11"}, Case{0, 2, 360, false, "PRIX_TIPS_5"},
                          Case{0, 2, 359, false, "PRIX_TIPS_11"}, Case{6000, 3, 400, false, "PRIX_TIPS_9"}}) {
        SCOPED_TRACE(fmt::format("{} {} {}", c.money, c.state, c.seconds));
        Contests::Get().PSinfo = std::make_shared<gin::role::PrixState>();
        Contests::Get().PSinfo->set_state(c.state);
        // The end is given in server time, from which the view works out the seconds left.
        Contests::Get().PSinfo->set_endsec(Lobby().ServerTime() + c.seconds);
        auto over = MakeOver();
        over->mutable_settles(1)->set_totalmoney(c.money);
        jiesuan_prix_view::OpenView({true, true, false, over});
        // A frame without time lets the view draw while the seconds left stay exactly at the
        // limit.
        Frame(0);
        EXPECT_EQ(IsShown(plan + "nextGame_tr/opPlanBtn1_tr"), c.goesOn);
        EXPECT_EQ(IsShown(plan + "noGame_tr"), !c.goesOn);
        if (*c.note) {
            EXPECT_EQ(TextAt(plan + "noGame_tr/noGame_txt"), Localization::Format(c.note, 5000));
        }
        jiesuan_prix_view::CloseView();
    }
}

// The rank is asked for on opening and shown when it comes; then the button asks for another
// table. The player's 6000 and the 1000 seconds left meet every condition of GoOn.
TEST_F(ResultsTest, TheTournamentTellsTheRankAndGoesOn) {
    Sit(Play_13PRIX);
    Contests::Get().PSinfo = std::make_shared<gin::role::PrixState>();
    Contests::Get().PSinfo->set_state(2);
    Contests::Get().PSinfo->set_endsec(Lobby().ServerTime() + 1000);
    jiesuan_prix_view::OpenView({true, true, false, MakeOver()});
    EXPECT_EQ(Next<gin::role::PrixRankC2S>(CMD_C2S_ROLE_PRIX_RANK).gametype(), 100);
    gin::role::PrixRankS2C rank;
    rank.set_gametype(100);
    auto& own = *rank.mutable_myrank();
    own.set_role(kSelf);
    own.set_name("Asha");
    own.set_icon(1);
    own.set_avator("");
    for (auto set : {&gin::role::PrixRankRecord::set_scores, &gin::role::PrixRankRecord::set_wintimes,
                     &gin::role::PrixRankRecord::set_totaltimes, &gin::role::PrixRankRecord::set_lv})
        (own.*set)(1);
    // The order matters: -1 must show nothing on a line still hidden, and it wouldn't hide a rank
    // already shown.
    for (int place : {-1, 7}) {
        own.set_rankno(place);
        Say(CMD_S2C_ROLE_PRIX_RANK, rank);
        // Longer than the .5 seconds of pause and .3 of filling after which the words appear.
        Wait(1);
        EXPECT_EQ(IsShown("jiesuan_prix_view/willBegin_tr"), place == 7);
    }
    EXPECT_EQ(TextAt("jiesuan_prix_view/willBegin_tr/willBeginLabel_txt"), "Your place: 7");
    Click("jiesuan_prix_view/opPlan/nextGame_tr/opPlanBtn2_tr");
    EXPECT_EQ(Next<gin::role::Match>(CMD_C2S_ROLE_PRIX_MATCH).gametype(), 100);
    // GoOn has left the result open behind the request, so after the refusal the back key can
    // still lead to the lobby.
    Say(CMD_S2C_ROLE_MATCH, gin::role::MatchRsp(), 128);
    EXPECT_TRUE(IsShown("jiesuan_prix_view")) << "who was refused can try again, or leave";
    AndroidBackInvoke::DoBack();
    EXPECT_TRUE(IsShown("lobby_view_v2"));
    EXPECT_FALSE(Gin13Rummy::mIsInGame());
}

}  // namespace
}  // namespace cr
