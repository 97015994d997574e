/*
 * Drives the match rules directly and the betting screen through a simulated lobby: server answers
 * are fed in, buttons are clicked, and the outgoing requests and the visible texts are compared.
 * The helpers of the fixture build the answers and collect the requests. Collecting also removes
 * what it returns, so a bare call to such a helper clears earlier requests before the step that
 * counts.
 */
#include "engine/store.h"
#include "engine/widgets.h"
#include "lobby/entry_rig.h"
#include "profile/match_data.h"
#include "profile/match_rules.h"
#include "profile/profile.h"

namespace cr {
namespace {

using enum eMsgId;
using Match = gin::game::WinningGoalsItem;

TEST(MatchRules, WhoWinsAndWhat) {
    // The last two numbers are the payout expected before the bet is counted and after. With stake
    // 500, 20,000 on the other side and 3 bets on the same one, the estimate divides by 4: 0.9 *
    // 5000 + 500 = 5000. Once placed it divides by 3 and gives 6500. With nothing on the other
    // side the stake itself is shared out, and the huge case ends at the int limit.
    struct Case {
        int stake, others, same, estimate, placed;
    };
    Match m;
    for (const Case& c : {Case{100, 900, 9, 181, 190}, Case{100, 900, 10, 173, 181}, Case{1000, 0, 0, 1900, 1900},
                          Case{1000, 0, 4, 1180, 1225}, Case{500, 20'000, 3, 5000, 6500},
                          Case{2'000'000'000, 2'000'000'000, 0, 2'147'483'647, 2'147'483'647}})
        for (int side : {1, 2}) {
            m.set_singlebetgold(c.stake);
            m.set_abetamount(side == 1 ? 0 : c.others);
            m.set_bbetamount(side == 2 ? 0 : c.others);
            // The 99 goes to the side not bet on, so reading the wrong side's total would change
            // the result.
            m.set_abettotal(side == 1 ? c.same : 99);
            m.set_bbettotal(side == 2 ? c.same : 99);
            EXPECT_EQ(MatchRules::GetPayout(m, side, false), c.estimate) << c.stake << " " << c.others;
            EXPECT_EQ(MatchRules::GetPayout(m, side, true), c.placed) << c.stake << " " << c.others;
        }
    // The handicap is added to the second score: 20 to 0 with 15 is 20 against 15 and side 1 wins,
    // while 10 to 0 with 15 goes to side 2. 20 to 10 with 10 is a draw.
    for (auto [a, b, handicap, winner] : {std::array{20, 0, 15, 1}, {10, 0, 15, 2}, {20, 10, 10, 0}, {20, 10, 0, 1}}) {
        m.set_ascore(a);
        m.set_bscore(b);
        m.set_atoconcede(handicap);
        EXPECT_EQ(MatchRules::GetWinner(m), winner);
    }
    EXPECT_EQ(MatchRules::Tenths(15) + " " + MatchRules::Tenths(20), "1.5 2");
}

class MatchTest : public EntryRig {
protected:
    static constexpr const char* kMain = "winning_goals_view/main/";
    static constexpr const char* kBet = "mainScrollView/Viewport/Content/item_tr(Clone)/main_btn1_new_tr";

    // Registration comes first, as the view is opened by its name.
    MatchTest() {
        RegistProfile();
        UIManager::Instance()->OpenView("winning_goals_view");
    }
    static void SayMatches(const std::vector<Match>& all) {
        gin::game::WinningGoalsData matches;
        for (auto& m : all) *matches.add_data() = m;
        Say(CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL, matches);
    }
    // Each race becomes a bet on side 1, and the number of unpublished results is kept equal to
    // the number of bets.
    static void SayBets(std::initializer_list<int64_t> races) {
        gin::game::WinningGoalsBetData bets;
        for (int64_t race : races) {
            auto& bet = *bets.add_data();
            bet.set_raceid(race);
            bet.set_roleid("100001");
            bet.set_label("");
            bet.set_bettarget(1);
        }
        bets.set_unpublishedresultsnum(static_cast<int>(races.size()));
        Say(CMD_S2C_RET_BET_WINNINGGOALS_DATA_BY_ROLE, bets);
    }
    // A hidden list counts as empty, whatever rows it still holds. The path must exist, since the
    // node is used unchecked.
    static int Count(const char* list) {
        Node* n = Node::FindInScene(fmt::format("UGUI/Root/{}{}", kMain, list));
        return n->IsActive() ? n->Get<RecyclingList>()->GetCount() : 0;
    }
    std::string Label(int option) {
        return TextAt(fmt::format("{}right_cho/option{}_tr/unselected/europe", kMain, option));
    }
    void Tab(int option) { Click(fmt::format("{}right_cho/option{}_tr", kMain, option)); }
    auto Bets() { return Asked<gin::game::WinningGoalsBetItem>(CMD_C2S_BET_WINNINGGOALS_BY_RACE_ID); }
    // Builds one page with the races from up to from + count - 1. A count of 0 gives an empty
    // page, which is how the end of the log is told.
    static void SayLog(int page, int from, int count) {
        gin::game::WinningGoalsBetLogData log;
        for (int i = from; i < from + count; ++i) {
            auto& bet = *log.add_data();
            *bet.mutable_race() = MakeGame(i, 5000);
            bet.set_bettarget(1);
            bet.set_created("");
        }
        log.set_pagenum(page);
        log.set_perpagenum(20);
        log.set_totalnum(0);  // some servers don't count
        Say(CMD_S2C_RET_BET_LOG_WINNINGGOALS, log);
    }
    auto LogAsks() { return Asked<gin::game::WinningGoalsBetLogReq>(CMD_C2S_GET_BET_LOG_WINNINGGOALS); }
};

TEST_F(MatchTest, MatchesComeAndGo) {
    auto broken = MakeGame(5, 0);
    broken.set_matchsystemdate("soon");
    auto plain = MakeGame(4, 5000, "BASKETBALL");
    plain.set_isfeature(0);
    // Two of the five count as featured: the third began five seconds ago, the fourth has its flag
    // cleared, and the fifth has a date that reads as 0 and so has begun too.
    SayMatches({MakeGame(1, 5000), MakeGame(2, 3, "E-SPORTS"), MakeGame(3, -5), plain, broken});
    EXPECT_EQ(Count("mainScrollView"), 2);
    EXPECT_EQ(Label(1) + "," + Label(2) + "," + Label(3) + "," + Label(4),
              "Featured (2),E-sports (1),Football (1),Basketball (1)");
    // The second match had three seconds left, so it drops out by the clock alone, without a new
    // answer.
    Wait(4);
    EXPECT_EQ(Count("mainScrollView"), 1) << "one has begun";
    SayBets({1});
    EXPECT_EQ(Count("mainScrollView"), 0) << "and one has the player's bet";
    EXPECT_TRUE(IsShown(std::string(kMain) + "empty"));
    // Clears the requests made so far, so that the next one found is the tab's own.
    Asked<gin::game::WinningGoalsLabel>(CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL);
    Tab(4);
    EXPECT_EQ(Next<gin::game::WinningGoalsLabel>(CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL).label(), "BASKETBALL");
    EXPECT_EQ(Label(4), "Basketball") << "seen";
    SayMatches({plain});
    EXPECT_EQ(Count("mainScrollView"), 1);
    Click("winning_goals_view/btnClose_tr");
    EXPECT_EQ(Next<gin::game::WinningGoalsLabel>(CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL).label(), "")
        << "the lobby looks whether anything is new";
}

TEST_F(MatchTest, ADoubleClickDoesNotBetOnTheNextMatchAsWell) {
    engine->GetStore().SetText("winningBetTip", "true");  // nobody asks any more
    Lobby().GetPlayer().set_gold(100'000);
    SayMatches({MakeGame(1, 5000), MakeGame(2, 5000), MakeGame(3, 5000)});
    Wait(.5);
    const Node* button = Node::FindInScene(std::string("UGUI/Root/") + kMain + kBet);
    // The position is taken once. After the first bet the row of match 1 goes and match 2 moves
    // under the same spot, which is where the later clicks land.
    const Vec2 at = WorldToScreen(button, button->GetPosition());
    const auto click = [&](float aside) { return player.Do(fmt::format("click {} {}", at.x + aside, at.y)); };
    EXPECT_EQ(click(0), "ok");
    SayBets({1});
    for (float aside : {15, -15}) {  // a finger wobbles
        Wait(.2f);
        EXPECT_EQ(click(aside), "ok");
    }
    // The two extra clicks came about 0.2 and 0.4 seconds after the first and must have sent
    // nothing.
    EXPECT_EQ(Bets().size(), 1u);
    // After a further second the same spot accepts a click again, now for match 2.
    Wait(1);
    EXPECT_EQ(click(0), "ok");
    EXPECT_EQ(Next<gin::game::WinningGoalsBetItem>(CMD_C2S_BET_WINNINGGOALS_BY_RACE_ID).raceid(), 2);
}

TEST_F(MatchTest, EachPageBeginsAtItsTop) {
    std::vector<Match> many;
    // Twelve rows are enough to make the list scroll; a list that fits would be at its top in
    // either case.
    for (int race = 1; race <= 12; ++race) many.push_back(MakeGame(race, 5000));
    const Node* list = Node::FindInScene(fmt::format("UGUI/Root/{}mainScrollView", kMain));
    // The frame lets the list lay itself out before its place is read. A y of 1 is the top and 0
    // the bottom.
    auto isAtTop = [&] {
        Frame();
        return list->Get<ScrollView>()->GetPlace().y > .99f;
    };
    SayMatches(many);
    list->Get<ScrollView>()->SetPlace({1, 0});
    SayMatches(many);
    EXPECT_FALSE(isAtTop()) << "the same page, asked for anew";
    // Another tab with the same matches must start at the top, so it is the change of tab that
    // resets the place, not the change of data.
    Tab(3);
    SayMatches(many);
    EXPECT_TRUE(isAtTop());
}

TEST_F(MatchTest, ABetAndWhatItBroughtStandBelowItsTeam) {
    Tab(5);
    // The first score stays at 20, b is the second in whole points, and state 3 means settled. A
    // win shows the payout, while a loss and a draw both show the stake of 1K. The fourth case is
    // the draw: 10 + 10 equals 20. In the open one, state 1, both sides show what they would
    // bring.
    const struct {
        int side, b, handicap;
        const char *amount, *other = "";
        int state = 3;
    } kBets[] = {{1, 0, 0, "1.3K"},
                 {2, 0, 0, "1K"},
                 {2, 3, 0, "3.7K"},  // won, lost, won
                 {1, 1, 10, "1K"},
                 {1, 0, 0, "1.3K", "3.7K", 1}};  // a draw, still open
    for (const auto& b : kBets) {
        gin::game::WinningGoalsBetLogData log;
        auto& bet = *log.add_data();
        Match& m = *bet.mutable_race() = MakeGame(1, -500);
        m.set_datastate(b.state);
        m.set_ascore(20);
        m.set_bscore(10 * b.b);
        m.set_atoconcede(b.handicap);
        bet.set_bettarget(b.side);
        bet.set_created("");
        log.set_pagenum(1);
        log.set_perpagenum(20);
        log.set_totalnum(1);
        Say(CMD_S2C_RET_BET_LOG_WINNINGGOALS, log);
        const std::string row = std::string(kMain) + "myScrollView/Viewport/Content/myitem_tr(Clone)/side";
        EXPECT_EQ(TextAt(row + std::to_string(b.side) + "/stake"), "1K");
        EXPECT_EQ(TextAt(row + std::to_string(b.side) + "/result_amount"), b.amount);
        // Sides are 1 and 2, so 3 - side is the opposite one.
        const std::string other = row + std::to_string(3 - b.side);
        EXPECT_EQ(IsShown(other) ? TextAt(other + "/result_amount") : "", b.other);
        EXPECT_FALSE(IsShown(other + "/stake"));
        // An answer to a request made before a restart is dropped. Page 2 is therefore answered,
        // with nothing in it, before the log starts over for the next case.
        SayLog(2, 0, 0);
        Say(CMD_S2C_WINNINGGOALS_ENTER_RESULT, gin::common::EmptyMessage());  // the log begins anew
    }
}

TEST_F(MatchTest, ABetIsPlacedOnce) {
    SayMatches({MakeGame(1, 5000), MakeGame(2, 5000)});
    // One frame passes so that the rows exist before they are clicked.
    Frame();
    const std::string tip = "winningBetTip_view/ViewNode_tr/";
    // One gold short of the stake: the click must bring up the lack of gold instead of the
    // question.
    Lobby().GetPlayer().set_gold(999);
    Click(kBet);
    Wait(0.5);
    EXPECT_EQ(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"),
              Localization::GetStr("TIPS_LACK_GOLD_4"));
    Click("comPopWindow_view/ViewNode_tr/btnClose_tr");
    Wait(0.5);
    Lobby().GetPlayer().set_gold(5000);
    Click(kBet);
    // This is the estimate for a bet not yet counted, so it uses the formula that adds the player
    // to the side.
    EXPECT_EQ(TextAt(tip + "contentNode/content_txt"), "Your win could be 1,270 gold.");
    Wait(0.5);
    // Closing the question is a no: nothing may be sent.
    Click(tip + "btnClose_tr");
    EXPECT_TRUE(Bets().empty());
    Click(kBet);
    Wait(0.5);
    // The toggle is set before agreeing, so later clicks on a bet go without the question.
    Click(tip + "toggle_img");
    Click(tip + "btnSure_tr");
    ASSERT_EQ(Bets().size(), 1u);
    Click(kBet);
    EXPECT_FALSE(IsOpen("winningBetTip_view"));
    EXPECT_TRUE(Bets().empty()) << "it is on its way";
    // The trailing 1 makes the answer a refusal. It must release the button, or the player could
    // not try again.
    Say(CMD_S2C_RET_BET_WINNINGGOALS_RESULT, Match(), 1);
    Click(kBet);
    EXPECT_EQ(Bets().size(), 1u) << "refused, and asked no more";
    Say(CMD_S2C_RET_BET_WINNINGGOALS_RESULT, MakeGame(1, 5000));
    // With the bet listed, match 1 leaves the main list and one row remains.
    SayBets({1});
    Wait(1.5);
    EXPECT_EQ(Node::FindInScene("UGUI/Root/winning_goals_view/anilayer")->GetChildCount(), 0) << "it has flown";
    EXPECT_EQ(Count("mainScrollView"), 1);
}

TEST_F(MatchTest, WhatThePlayerHasBetOnIsNoNews) {
    SayMatches({MakeGame(1, 5000), MakeGame(2, 5000)});
    SayBets({1});
    // Match 1 moves from the count of featured matches to that of the player's bets.
    EXPECT_EQ(Label(1) + "," + Label(5), "Featured (1),My bets (1)");
    Asked<gin::game::WinningGoalsBetRole>(CMD_C2S_GET_BET_WINNINGGOALS_DATA_BY_ROLE);
    // New results make the view ask for the bets again, exactly once.
    Say(CMD_S2C_WINNINGGOALS_ENTER_RESULT, gin::common::EmptyMessage());
    EXPECT_EQ(Asked<gin::game::WinningGoalsBetRole>(CMD_C2S_GET_BET_WINNINGGOALS_DATA_BY_ROLE).size(), 1u);
    SayBets({});
    // With no bets left the label loses its brackets instead of showing a zero.
    EXPECT_EQ(Label(5), "My bets");
}

TEST_F(MatchTest, NoBetAfterTheStart) {
    SayMatches({MakeGame(1, 3), MakeGame(2, 5000)});
    Frame();
    // The question opens while there are still three seconds to go. It stays open past the start,
    // so the time has to be checked again on agreeing.
    Click(kBet);
    Wait(4);
    Click("winningBetTip_view/ViewNode_tr/btnSure_tr");
    EXPECT_TRUE(Bets().empty());
}

TEST_F(MatchTest, TheLogComesPageByPage) {
    Tab(5);
    EXPECT_EQ(LogAsks().size(), 1u);
    // Both clicks switch a sport off while the first page is awaited. They change what is wanted
    // but may not send a second request.
    Click("chType_tr/soccer_tr");
    Click("chType_tr/mvp_tr");
    EXPECT_TRUE(LogAsks().empty()) << "one at a time";
    // This answer belongs to the old filter. It is dropped, and its arrival triggers the request
    // for the one sport still on.
    SayLog(1, 0, 20);
    EXPECT_EQ(Count("myScrollView"), 0) << "not what is wanted now";
    EXPECT_EQ(Next<gin::game::WinningGoalsBetLogReq>(CMD_C2S_GET_BET_LOG_WINNINGGOALS).label(), "BASKETBALL");
    // The error ends the wait, so the silence after the next click comes from the empty filter and
    // not from an open request.
    Say(CMD_S2C_RET_BET_LOG_WINNINGGOALS, gin::game::WinningGoalsBetLogData(), 1);
    Click("chType_tr/basketball_tr");
    EXPECT_TRUE(LogAsks().empty()) << "no sports, no bets";
    EXPECT_TRUE(IsShown(std::string(kMain) + "empty"));
    // On, off and on again while a page is awaited. Page 1 is then sent twice, and the total of
    // 5000 further down shows that it was kept only once.
    Click("chType_tr/soccer_tr");
    Click("chType_tr/soccer_tr");
    Click("chType_tr/soccer_tr");
    LogAsks();
    SayLog(1, 0, 20);
    LogAsks();
    SayLog(1, 0, 20);

    // All of them, as fast as they come: only what is seen is made.
    auto* list = Node::FindInScene(fmt::format("UGUI/Root/{}myScrollView", kMain))->Get<RecyclingList>();
    // Scrolling to the end is what makes the view ask for the next page; two frames give it time
    // to notice.
    auto showLast = [&] {
        list->Get<ScrollView>()->SetPlace({1, 0});
        Frame(), Frame();
    };
    for (int page = 2; page <= 250; ++page) {
        showLast();
        SayLog(page, 20 * page, 20);
    }
    // Page 1 and the 249 pages of the loop hold 20 bets each: 250 * 20 = 5000.
    EXPECT_EQ(list->GetCount(), 5000);
    showLast();
    SayLog(251, 0, 0);
    // Pages 2 to 251 were each asked for once. The last came back empty, so scrolling on asks for
    // nothing more.
    EXPECT_EQ(LogAsks().size(), 250u);
    showLast();
    EXPECT_TRUE(LogAsks().empty()) << "that was all";
    EXPECT_LT(Node::FindInScene(fmt::format("UGUI/Root/{}myScrollView/Viewport/Content", kMain))->GetChildCount(), 12);
    Say(CMD_S2C_WINNINGGOALS_ENTER_RESULT, gin::common::EmptyMessage());
    EXPECT_EQ(LogAsks().size(), 1u) << "anew, with the results";
}

}  // namespace
}  // namespace cr
