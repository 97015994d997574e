/*
 * Plays rounds of the red versus black table by feeding it server messages and checks the round's
 * data, the widgets and what is sent back. Most tests follow one path: a show seats the players, a
 * turn opens the bets, reports tell the stakes and a settle pays them, with waits in between to
 * let the steps run. Times matter, because the table works out from the end of the bets whether
 * they are still to open. The last fixture uses the local server instead and lets it play whole
 * rounds by itself.
 */
#include <gmock/gmock.h>

#include "boot/pool_init.h"
#include "contracts/game_redblack.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/android_back.h"
#include "engine/canvas.h"
#include "engine/script.h"
#include "games/redblack/chips.h"
#include "games/redblack/devtools/local_server.h"
#include "games/redblack/devtools/plain_parts.h"
#include "games/redblack/entries.h"
#include "games/redblack/red_black_view.h"
#include "games/redblack/steps.h"
#include "lobby/view_inputs.h"
#include "table/talk_rig.h"

namespace cr {
namespace {

using Data = RedBlackFightData;
using gin::game::Statenotify;
using testing::ElementsAre;

/// A table whose server says what a test wants.
class RedBlackRound : public TalkRig {
protected:
    // Each test starts at an open table that has not been told anything yet, so the data and the
    // view exist before the first show.
    RedBlackRound() {
        RegistRedBlack();
        EnterTable(PlayMethodType::Play_RedBlackFight);
    }
    // Holds only while the table is open, as the pointer is not checked. Tests that leave the
    // table ask Data::Get() itself.
    static Data& Now() { return *Data::Get(); }

    static void AddPlayer(google::protobuf::RepeatedPtrField<gin::game::playerInfo>& list, const std::string& role,
                          int gold) {
        auto& player = *list.Add();
        player.set_roleid(role);
        player.set_gem(0);
        player.mutable_headinfo()->set_name(role);
        player.mutable_headinfo()->set_icon(1);
        player.mutable_headinfo()->set_avator("");
        player.mutable_headinfo()->set_gold(gold);
    }
    // The first three names go to the rich list and the rest to the winners, so with six names the
    // position in the list is the seat from 0 to 5. The smallest chip is worth 10, which is why
    // three chips in a report make 30 gold.
    static gin::game::BeginGameShow MakeShow(std::vector<std::string> ranked = {kOther, "b", "c", kThird, "e", "f"}) {
        gin::game::BeginGameShow show;
        for (size_t i = 0; i < ranked.size(); ++i)
            AddPlayer(i < 3 ? *show.mutable_richmanlist() : *show.mutable_winmanlist(), ranked[i], 10'000);
        show.set_bluewinrate(60);
        for (int chip : {10, 50, 100, 500, 1000}) show.add_jettonpos(chip);
        show.set_waitbettime(10);
        show.set_maxbetlimit(5000);
        return show;
    }
    // The end is told in milliseconds. By default it lies 13 seconds ahead: about three before the
    // bets open and ten for betting, as waitbettime in MakeShow says. With 9 the bets have already
    // been open for a second.
    void SayBets(double seconds = 13) {
        Statenotify turn;
        turn.set_status(Statenotify::GamePlayerBet);
        // The counter makes the end of each turn differ by at least a millisecond, even if the
        // clock stands still between two of them. Otherwise a new turn could equal the last one.
        turn.set_betendtime(Lobby().ServerTime() * 1000 + static_cast<int64_t>(seconds * 1000) + ++mTurns);
        Say(CMD_S2C_GAME_BLACKRED_TURN, turn);
        mLastTurn = turn;
    }
    /// Who has bet how many chips of the smallest value, on which side; then all chips together.
    static gin::game::TotalInfoPerSecond MakeReport(const std::vector<std::tuple<std::string, int, int>>& bets,
                                                    std::array<int, 3> all) {
        gin::game::TotalInfoPerSecond report;
        // The position of a record is its seat, so tests fill the gaps with {} to put the player's
        // own record at index 6.
        for (auto& [role, side, chips] : bets) {
            auto& record = *report.add_richmanlist();
            record.set_roleid(role);
            record.set_betflag(side);
            // Ten counts per record, of which the first, for the smallest chip, is the one that is
            // set.
            for (int i = 0; i < 10; ++i) record.add_goldlist(i ? 0 : chips);
        }
        report.add_blackareadgoldlist(all[0]);
        report.add_redareadgoldlist(all[1]);
        report.add_luckyareadgoldlist(all[2]);
        return report;
    }
    // The gold is listed by seat: 6 is the player's own place and 7 the crowd. Red wins unless a
    // test changes winstate.
    static gin::game::BlackRedSettle MakeResult(std::vector<int> gold, std::vector<int> blue = {17, 18, 35},
                                                int blueKind = 0, std::vector<int> red = {20, 38, 55},
                                                int redKind = 0) {
        gin::game::BlackRedSettle settle;
        settle.mutable_bluecard()->mutable_cards()->Add(blue.begin(), blue.end());
        settle.mutable_bluecard()->set_cardtype(blueKind);
        settle.mutable_redcard()->mutable_cards()->Add(red.begin(), red.end());
        settle.mutable_redcard()->set_cardtype(redKind);
        settle.set_winstate(true);
        settle.mutable_goldchange()->Add(gold.begin(), gold.end());
        return settle;
    }
    int mTurns = 0;
    // Kept so that a test can tell the very same turn again, with the same end.
    Statenotify mLastTurn;
};

TEST_F(RedBlackRound, WhoSitsTwiceIsCountedOnce) {
    // The player has seats 0 and 4 besides the own one, 6, and kOther has 1 and 3. Their records
    // repeat the same bet and must be taken once.
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kSelf, kOther, "c", kOther, kSelf, "f"}));
    const auto report = MakeReport(
        {{kSelf, 1, 3}, {kOther, 0, 7}, {"c", 2, 0}, {kOther, 0, 7}, {kSelf, 1, 3}, {"f", 1, 1}, {kSelf, 1, 3}},
        {9, 10, 0});
    // A report holds totals and not additions, so hearing it twice changes nothing.
    for (int twice = 0; twice < 2; ++twice) Say(CMD_S2C_GAME_BLACKRED_RAISE, report);
    EXPECT_EQ(Now().GetHeadData(kSelf)->mGold(), 10'000 - 30);
    EXPECT_EQ(Now().GetHeadData(kOther)->mGold(), 10'000 - 70);
    // The crowd gets what is left of the totals. On blue that is 9 - 7 = 2. Index 5 is the
    // smallest chip on red, as each area has five: 10 - 3 - 1 = 6, where the 3 of the player count
    // once.
    EXPECT_EQ(Now().GetBets(Data::kOthers)[0], 2);
    EXPECT_EQ(Now().GetBets(Data::kOthers)[5], 6);
    EXPECT_EQ(Now().mView->mSelfCoins[eRBRed]->GetText(), "30");
    EXPECT_EQ(Now().mView->mTotalCoins[eRBBlue]->GetText(), "90");

    const auto result = MakeResult({60, 0, 0, 0, 60, 20, 60, 120});
    for (int twice = 0; twice < 2; ++twice) Say(CMD_S2C_GAME_BLACKRED_SETTLE, result);
    // 9,970 after the stake, plus 60 paid once, though three seats list it and the message comes
    // twice.
    EXPECT_EQ(Now().GetHeadData(kSelf)->mGold(), 10'030);
    // Of the player's three seats just the own one, 6, counts as a winner.
    EXPECT_THAT(GetWinners(Now()), ElementsAre(7, 6, 5));
    // The next round begins with it, before the server has told the new players.
    Statenotify next;
    next.set_status(Statenotify::GameNextRound);
    Say(CMD_S2C_GAME_BLACKRED_TURN, next);
    EXPECT_EQ(Now().GetHeadData(kSelf)->mGold(), 10'030);
    EXPECT_EQ(Now().mSelfTotalBetCoin(), 0);
    EXPECT_FALSE(IsOpen("lobby_view_v2"));
}

/// The account is told on another connection: before the table's words or after them.
TEST_F(RedBlackRound, TheOwnGoldFollowsTheAccount) {
    auto tell = [](int gold) {
        gin::role::UpdatePlayerMoney money;
        money.set_gold(gold);
        money.set_gem(0);
        Say(CMD_S2C_ROLE_UPDATE_MONEY, money);
    };
    auto own = [] { return Now().GetHeadData(kSelf)->mGold(); };
    const auto bets = MakeReport({{}, {}, {}, {}, {}, {}, {kSelf, 1, 3}}, {0, 3, 0});
    tell(970);  // left with a stake, and comes back
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
    SayBets(9);
    Say(CMD_S2C_GAME_BLACKRED_RAISE, bets);
    tell(1000);
    // The account still holds the stake, so the head shows 1,000 - 30.
    EXPECT_EQ(own(), 970);
    tell(900);  // has bought something
    EXPECT_EQ(own(), 870);
    Wait(11);
    // First the stake leaves the account, 900 - 30 = 870, then the win comes in, 870 + 60 = 930.
    // The head must stay at 870, or it would give the result away before the cards do.
    tell(870);  // the server settles
    tell(930);
    EXPECT_EQ(own(), 870);
    Say(CMD_S2C_GAME_BLACKRED_SETTLE, MakeResult({0, 0, 0, 0, 0, 0, 60, 0}));
    tell(920);  // bought again
    Wait(12);
    // 930 less the 10 just spent. Once the result has been shown, the head follows the account
    // again.
    EXPECT_EQ(own(), 920);
    tell(910);
    Wait(2);
    EXPECT_EQ(Now().mView->mHeades[Data::kSelf]->GetChild(0)->Find<Text>("coinControl/coinRoot/coinNum")->GetText(),
              "910");

    // Without a stake, nothing of the result can be mistaken for it. The richest stand in the list, too.
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kSelf}));
    tell(910);
    SayBets(1);
    Wait(2);
    tell(1'000);
    // The bets are over here as well, but with nothing staked the new sum shows at once.
    EXPECT_EQ(own(), 1'000);
    Say(CMD_S2C_GAME_BLACKRED_SETTLE, MakeResult({}));
    tell(1'100);
    EXPECT_EQ(own(), 1'100);
    Statenotify next;
    next.set_status(Statenotify::GameNextRound);
    Say(CMD_S2C_GAME_BLACKRED_TURN, next);
    EXPECT_EQ(own(), 1'100);
}

TEST_F(RedBlackRound, AHeadFloatsWhatTheServerSent) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kOther, "b", "c"}));
    SayBets(9);
    Say(CMD_S2C_GAME_BLACKRED_RAISE,
        MakeReport({{kOther, 1, 3}, {"b", 0, 3}, {"c", 0, 3}, {}, {}, {}, {kSelf, 1, 3}}, {6, 6, 0}));
    // Seats 1 and 2 have both lost 30 on blue, but the server sends 0 for one and -30 for the
    // other. The words must follow the message and not be worked out from the bets.
    Say(CMD_S2C_GAME_BLACKRED_SETTLE, MakeResult({60, 0, -30, 0, 0, 0, 60, 0}));
    // Told directly, so that the test need not wait for the steps that lead up to it.
    Tell(eMsg::eRBShowWinGolds);
    for (auto [seat, words] : {std::pair{0, "+60"}, {1, ""}, {2, "-30"}, {6, "+60"}})
        EXPECT_EQ(Now().mView->mHeades[static_cast<size_t>(seat)]->GetChild(0)->Find<Text>("winText")->GetText(), words)
            << seat;
}

TEST_F(RedBlackRound, AWinCountsWhileTheLobbyIsLost) {
    server.Stop();
    // From here on no news of the account can come, so the table has to count for itself.
    ASSERT_TRUE(Until([&] { return !Lobby().HasLink(); }));
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
    const int64_t gold = Now().GetHeadData(kSelf)->mGold();
    SayBets(9);
    Say(CMD_S2C_GAME_BLACKRED_RAISE, MakeReport({{}, {}, {}, {}, {}, {}, {kSelf, 1, 3}}, {0, 3, 0}));
    Say(CMD_S2C_GAME_BLACKRED_SETTLE, MakeResult({0, 0, 0, 0, 0, 0, 60, 0}));
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());  // the next round
    // The stake of 30 and the win of 60 leave 30 more. The second show does not list the player,
    // so this sum has to outlast the change of rounds.
    EXPECT_EQ(Now().GetHeadData(kSelf)->mGold(), gold + 30);
}

TEST_F(RedBlackRound, LuckIsForStrongHands) {
    struct Case {
        std::vector<int> blue;
        int blueKind;
        std::vector<int> red;
        int redKind;
        bool hasLuck;
    };
    const std::vector<int> high{18, 36, 58};
    // For hands of kind 1 the cards decide: nines and aces bring luck, eights and fives do not.
    // The hands of kinds 2 and 5 here bring it as well. One strong hand on either side is enough,
    // and a hand without cards must simply count as weak.
    const Case cases[] = {
        {high, 0, high, 0, false},
        {{25, 41, 18}, 1, high, 0, true},           // nines
        {{24, 40, 18}, 1, {21, 37, 18}, 1, false},  // eights and fives
        {high, 0, {17, 33, 18}, 1, true},           // aces
        {{18, 20, 25}, 2, high, 0, true},
        {high, 0, {21, 37, 53}, 5, true},
        {{}, 1, {}, 0, false},
    };
    for (auto& c : cases) {
        // Puts the result straight into the data, so that the two functions are tried without any
        // message or step.
        Now().mSettle =
            std::make_shared<gin::game::BlackRedSettle>(MakeResult({}, c.blue, c.blueKind, c.red, c.redKind));
        EXPECT_EQ(HasLuck(Now()), c.hasLuck) << testing::PrintToString(c.blue) << testing::PrintToString(c.red);
        EXPECT_THAT(GetWinners(Now()), ElementsAre(7));  // nobody: all goes to the crowd
    }
}

TEST_F(RedBlackRound, WhatHasWonShinesAndTheRestLiesInTheShade) {
    for (const bool hasRedWon : {false, true}) {
        for (const int kind : {0, 5}) {  // three alike pay luck
            SCOPED_TRACE(testing::Message() << hasRedWon << kind);
            Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
            SayBets();
            Wait(4);
            auto result = MakeResult({}, {17, 18, 35}, kind, {20, 38, 55}, kind);
            result.set_winstate(hasRedWon);
            Say(CMD_S2C_GAME_BLACKRED_SETTLE, result);
            // Long enough for the cards and the shades, but short of the end of the winner's
            // banner.
            Wait(7);
            const auto& view = *Now().mView;
            const auto& n = view.mNodes;
            EXPECT_EQ(view.mLost[eRBBlue]->IsActive(), hasRedWon);
            EXPECT_EQ(view.mLost[eRBRed]->IsActive(), !hasRedWon);
            // Kind 0 on both sides brings no luck, so that area lies in the shade whichever color
            // has won.
            EXPECT_EQ(view.mLost[eRBLuck]->IsActive(), !kind);
            EXPECT_EQ(n.redRays_tr->IsActive(), hasRedWon);
            const auto ribbon = [](const Ref<Node>& hand) { return hand->GetInChildren<Image>()->GetSprite()->name; };
            EXPECT_THAT(ribbon(hasRedWon ? n.redResult_tr : n.blueResult_tr), testing::EndsWith("ribbon_gold"));
            EXPECT_THAT(ribbon(hasRedWon ? n.blueResult_tr : n.redResult_tr), testing::EndsWith("ribbon_grey"));
            EXPECT_TRUE(n.winner_txt->GetNode()->IsActive());
            EXPECT_THAT(n.winner_txt->GetText(), testing::StartsWith(hasRedWon ? "Red wins" : "Black wins"));
            // The banner's words last three seconds, after which the tip below the table grows to
            // full size. The wait covers both.
            Wait(3);
            EXPECT_FALSE(n.winner_txt->GetNode()->IsActive());
            EXPECT_GT(n.waitNextTip_tr->GetLocalScale().x, .9f) << "it can still be read";
        }
    }
}

TEST_F(RedBlackRound, OnlyFairBetsAreSent) {
    auto show = MakeShow({kSelf, kOther, "c"});
    // The show says 10,000 for the player and the account 600. The bets below must be measured by
    // the account.
    Lobby().GetPlayer().set_gold(600);  // something was paid since the heads were told
    show.set_maxbetlimit(550);
    Say(CMD_S2C_GAME_BLACKRED_SHOW, show);
    auto bet = [](int area, int chip) {
        Now().mCurrentSelChip = chip;
        return Now().Bet(area);
    };
    EXPECT_EQ(bet(eRBRed, 0), Data::eClosed);
    SayBets();
    // The bets open about three seconds after the turn, so the first real attempt has to wait for
    // that.
    Wait(4);
    EXPECT_EQ(bet(eRBRed, -1), Data::eClosed);
    // Chip 4 is worth 1,000, more than the 600 there are.
    EXPECT_EQ(bet(eRBRed, 4), Data::eTooPoor);
    EXPECT_EQ(bet(eRBLuck, 0), Data::eTaken);
    // 10 on luck and 500 on red make 510, which leaves 90 gold.
    EXPECT_EQ(bet(eRBRed, 3), Data::eTaken);
    EXPECT_EQ(bet(eRBBlue, 0), Data::eOtherColor);
    // 100 is more than the 90 left, although no report has confirmed the earlier chips.
    EXPECT_EQ(bet(eRBRed, 2), Data::eTooPoor);  // what is on its way counts
    // 50 can be paid, and 510 is still below the limit of 550, so the chip is taken though the sum
    // becomes 560.
    EXPECT_EQ(bet(eRBRed, 1), Data::eTaken);    // past the limit, from below it
    // The 40 gold left would pay for this chip; it is the limit that stops it.
    EXPECT_EQ(bet(eRBRed, 0), Data::eAtLimit);
}

TEST_F(RedBlackRound, ARefusedChipDoesNotStay) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kSelf}));
    SayBets();
    Wait(4);
    Click("red_black_view/chips_tr/goldLevel2_tr");
    Click("red_black_view/desktop/redArea_tr");
    EXPECT_EQ(NextAsked<gin::game::onceRaise>(CMD_C2S_GAME_BLACKRED_BET).index(), 2);
    // The chip lies on the table and the color is chosen as soon as the bet is sent, before any
    // answer.
    EXPECT_EQ(RBChips::Of(Now())->GetCount(eRBRed), 1u);
    EXPECT_EQ(Now().mRaiseType(), eRBRed);
    // Three reports without the bet mean that the server did not take it. The chip goes, and the
    // choice of color is open again.
    for (int i = 0; i < 3; ++i) Say(CMD_S2C_GAME_BLACKRED_RAISE, MakeReport({}, {0, 0, 0}));
    EXPECT_EQ(RBChips::Of(Now())->GetCount(eRBRed), 0u);
    EXPECT_EQ(Now().mRaiseType(), eRBNone);
}

TEST_F(RedBlackRound, TheTouchThatClosesTheMenuIsABet) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kSelf}));
    SayBets();
    Wait(4);
    Click("commonBtn_tr/btnsParent/rightTopNode/btnMenu_tr");
    Wait(.5);
    // Turns the area into a point on the screen, so that the touch lands there whatever lies above
    // it while the menu is open.
    const Vec2 field = WorldToScreen(Now().mView->GetNode(), Now().mView->mAreas[eRBBlue]->GetPosition());
    // The first touch closes the menu and bets too; the second is a plain bet. Hence one chip and
    // then two.
    for (int bets : {1, 2}) {
        player.Do(fmt::format("click {} {}", field.x, field.y));
        EXPECT_FALSE(Now().mView->GetNode()->Find("commonBtn_tr/Down_tr")->IsActive());
        EXPECT_EQ(RBChips::Of(Now())->GetCount(eRBBlue), bets);
        Wait(.5);
    }
}

TEST_F(RedBlackRound, ASlidingFingerChoosesAChipButBetsNothing) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kSelf}));
    Wait(1);  // the curtain rises
    auto drag = [this](int chip, const char* to) {
        // Pressing already chooses the chip. The finger then slides onto the target and lets go
        // there, which must not count as a click on it.
        for (auto& step : {fmt::format("press red_black_view/chips_tr/goldLevel{}_tr", chip),
                           fmt::format("drag red_black_view/{} .2", to), std::string("release")})
            EXPECT_EQ(player.Do(step), "ok");
    };
    drag(2, "desktop/redArea_tr");  // no bets are taken yet
    EXPECT_EQ(Now().mCurrentSelChip, 2) << "but the chip is chosen";
    SayBets();
    Wait(4);
    drag(1, "desktop/redArea_tr");
    Click("red_black_view/desktop/specalArea_tr");
    // The next request must be the one for luck. Had the slide onto red made a bet, that one would
    // come first.
    const auto bet = NextAsked<gin::game::onceRaise>(CMD_C2S_GAME_BLACKRED_BET);
    EXPECT_EQ(bet.type(), gin::game::onceRaise::Luck);
    EXPECT_EQ(bet.index(), 1);
}

TEST_F(RedBlackRound, AHeapOfChipsHasItsLimits) {
    auto* chips = RBChips::Of(Now());
    // Other nodes are there already, so the chips are counted on top of them.
    const int others = chips->GetNode()->GetChildCount();
    for (int i = 0; i < 400; ++i) chips->Throw({}, eRBRed, i % 5, false);
    for (int i = 0; i < 3; ++i) chips->Throw({}, eRBLuck, 0, false);
    // Of 400 thrown chips 250 are kept, so a heap can't grow without end.
    EXPECT_EQ(chips->GetCount(eRBRed), 250u);
    chips->LostToEmblem(eRBBlue, {});
    EXPECT_EQ(chips->GetCount(eRBRed), 50u) << "the others lay below them";
    EXPECT_EQ(chips->GetCount(eRBLuck), 3u);
    // 50 on red and 3 on luck. This checks that the dropped chips have really left the scene and
    // are not merely uncounted.
    EXPECT_EQ(chips->GetNode()->GetChildCount(), others + 53);
    chips->Clear();
    EXPECT_EQ(chips->GetNode()->GetChildCount(), others);

    // The chips land while the window has one shape and must still lie within their area when it
    // takes another.
    Engine::Get().SetScreenSize(1024, 768);
    for (int i = 0; i < 50; ++i) chips->Throw({}, eRBRed, 0, false);
    Engine::Get().SetScreenSize(1280, 720);
    const Node* area = Now().mView->mAreaRects[eRBRed].Get();
    // New chips are appended, so the 50 thrown last begin at index others.
    for (int i = others; i < others + 50; ++i)
        EXPECT_TRUE(area->GetRect().Contains(Vec2(area->ToLocal(chips->GetNode()->GetChild(i)->GetPosition()))))
            << "the area has shrunk with the window";
}

TEST_F(RedBlackRound, BetsOpenAndCloseInTime) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
    SayBets();
    Wait(3);
    // The bets open between 3 and 3.3 seconds after the turn.
    EXPECT_FALSE(Now().mIsBetting);
    Wait(.3);
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());  // only new faces
    EXPECT_TRUE(Now().mIsBetting);
    // Now 11.5 seconds into a turn of 13. The second show must not have closed the bets or moved
    // their end.
    Wait(8.2);
    EXPECT_TRUE(Now().mIsBetting);
    Wait(2.5);
    EXPECT_FALSE(Now().mIsBetting);
    EXPECT_FALSE(Now().mView->mNodes.Time_tr->GetLocalScale().x > .01f);

    SayBets();  // without a word on the last round's end
    Wait(1);
    // Comes one second into the turn, before the bets open. It must cancel the opening, which
    // would otherwise fall within the next wait.
    Say(CMD_S2C_GAME_BLACKRED_SETTLE, MakeResult({}));  // before the cards are dealt
    Wait(3);
    EXPECT_FALSE(Now().mIsBetting);

    // Nine seconds are left of ten for betting, so the player has come in too late and has to wait
    // for the next round.
    SayBets(9);  // it has long begun
    Wait(2);
    EXPECT_TRUE(Now().mIsClosed && !Now().mIsBetting);
    EXPECT_TRUE(Now().mView->mNodes.waitNextTipCenter_tr->IsActive());

    SayBets();
    Wait(9);
    TableWeb::Now()->Renew();  // as after a cut: the server tells the round once more
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
    // Four seconds are left, which would look like a late arrival too. The end is the same as in
    // the turn heard before, and so the table knows that the player was there.
    Say(CMD_S2C_GAME_BLACKRED_TURN, mLastTurn);
    Wait(1);
    EXPECT_TRUE(Now().mIsBetting) << "the player was here when it began";
    EXPECT_FALSE(Now().mView->mNodes.waitNextTipCenter_tr->IsActive());
    // 14 seconds after the turn, and so past its end, which the second telling has not moved.
    Wait(4);
    EXPECT_FALSE(Now().mIsBetting);
}

TEST_F(RedBlackRound, OddMessagesDoNoHarm) {
    // A whole round with values out of range: an unknown area, negative and huge counts, a record
    // without counts, cards and kinds that do not exist, and gold for a single seat. The waits let
    // each step run on them.
    auto play = [&] {
        SayBets();
        Wait(4);
        Say(CMD_S2C_GAME_BLACKRED_RAISE, gin::game::TotalInfoPerSecond());
        auto wild = MakeReport({{kSelf, 77, -5}, {"", 0, 2'000'000'000}}, {-1, 2'000'000'000, 3});
        wild.mutable_richmanlist(0)->clear_goldlist();
        Say(CMD_S2C_GAME_BLACKRED_RAISE, wild);
        Wait(1);
        gin::game::BlackRedSettle settle = MakeResult({1}, {17, 99}, 12, {}, -3);
        Say(CMD_S2C_GAME_BLACKRED_SETTLE, settle);
        Wait(14);
    };
    auto show = MakeShow({kOther, ""});
    show.mutable_jettonpos()->Truncate(2);
    show.set_bluewinrate(-400);
    // Does not bear being multiplied by 1,000 in 32 bits.
    show.set_waitbettime(2'000'000'000);
    show.mutable_richmanlist(0)->mutable_headinfo()->set_name(std::string(100'000, 'x'));
    play();  // before any show
    Say(CMD_S2C_GAME_BLACKRED_SHOW, show);
    // The name had 100,000 letters and must be cut before it reaches a label.
    EXPECT_LE(Now().GetHeadData(size_t{0})->mPlayerName.size(), 30u);
    play();
    // After all that, a proper round has to open its bets as usual.
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
    SayBets();
    Wait(4);
    EXPECT_TRUE(Now().mIsBetting);
    Say(CMD_S2C_GAME_BLACKRED_SETTLE, MakeResult({}, {17, 18, 35}, 9, {20, 38, 55}, 5));
    Wait(14);
}

/// Wherever the link broke, and whether the table knew the round already.
TEST_F(RedBlackRound, ALostRoundIsToldAgain) {
    Lobby().GetPlayer().set_gold(10'000);
    const auto show = MakeShow({kSelf, kOther});
    Statenotify turn, next;
    turn.set_status(Statenotify::GamePlayerBet);
    // Six seconds before the end the bets have long been open, so the player may not bet in this
    // round.
    turn.set_betendtime(Lobby().ServerTime() * 1000 + 6000);
    next.set_status(Statenotify::GameNextRound);
    const auto bets = MakeReport({{kSelf, 1, 3}, {kOther, 0, 2}, {}, {}, {}, {}, {kSelf, 1, 3}}, {2, 3, 0});
    const auto result = MakeResult({60, 0, 0, 0, 0, 0, 60, 0});
    const std::pair<eMsgId, const google::protobuf::Message*> round[] = {
        {CMD_S2C_GAME_BLACKRED_SHOW, &show},     {CMD_S2C_GAME_BLACKRED_TURN, &turn},
        {CMD_S2C_GAME_BLACKRED_RAISE, &bets},    {CMD_S2C_GAME_BLACKRED_RAISE, &bets},
        {CMD_S2C_GAME_BLACKRED_SETTLE, &result}, {CMD_S2C_GAME_BLACKRED_TURN, &next}};
    // The player's gold after each message: the stake of 30 goes with the first report, the second
    // report changes nothing, and the result pays 60. The two records of the player count once.
    const int64_t gold[] = {10'000, 10'000, 9'970, 9'970, 10'030, 10'030};

    standin::Replay replay;
    // Each turn of the loop keeps one message more, so the link breaks once after every step of
    // the round.
    for (size_t told = 0; told < std::size(round); ++told) {
        replay.Keep(round[told].first, *Encode(*round[told].second), standin::Replay::All());
        // The first telling meets a table that knows less, the second one that has heard all of
        // it. Both must end in the same state.
        for (int twice = 0; twice < 2; ++twice) {
            SCOPED_TRACE(testing::Message() << told << " " << twice);
            Say(CMD_S2C_GAME_PLAY, replay.Tell(0, kSelf, 1));
            EXPECT_EQ(Now().GetHeadData(kSelf)->mGold(), gold[told]);
            Wait(twice);
            EXPECT_FALSE(Now().mIsBetting);  // too late for this one
            // The stake shows from the first report, index 2, until the next round begins, index
            // 5.
            EXPECT_EQ(Now().mView->mSelfCoins[eRBRed]->GetText(), told > 1 && told < 5 ? "30" : "0");
            EXPECT_TRUE(IsOpen("red_black_view") && !IsOpen("lobby_view_v2"));
            // The replay must not leave the table unable to send.
            EXPECT_FALSE(rbWeb::Now()->GetReplay().mStopSendMsg);
        }
    }
    EXPECT_TRUE(AllAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT).empty());
    // The next round is live again.
    Say(CMD_S2C_GAME_BLACKRED_SHOW, show);
    SayBets();
    Wait(4);
    Click("red_black_view/desktop/redArea_tr");
    NextAsked<gin::game::onceRaise>(CMD_C2S_GAME_BLACKRED_BET);
    // Who leaves now is asked, though no report has told of the bet.
    Click("commonBtn_tr/btnsParent/rightTopNode/btnMenu_tr");
    Wait(.5);
    Click("commonBtn_tr/Down_tr/BtnClose_tr");
    // The chip on the table is enough for the question, and until it is answered the player stays
    // in the game.
    EXPECT_TRUE(GameLobby::InGame());
    EXPECT_TRUE(IsOpen("comPopWindow_view"));
}

TEST_F(RedBlackRound, PlayersTalkOverTheirSeats) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kOther, "b", "c", kSelf}));
    auto* layer = Now().mView->mNodes.emojiChat_tr.Get();
    auto face = [](const std::string& role, int item) {
        gin::game::DynamicChat emoji;
        emoji.set_id(role);
        emoji.set_item(item);
        emoji.set_isanimation(false);
        Say(CMD_S2C_GAME_DYNAMIC_CHAT, emoji);
    };
    // An unknown player and an unknown face are both dropped without a trace.
    face("nobody", 1);
    face(kOther, 4711);
    EXPECT_EQ(layer->GetChildCount(), 0);
    face(kSelf, 1);
    face(kSelf, 2);
    face(kOther, 3);
    // Three faces but two players: the second own one waits until the first has gone.
    ASSERT_EQ(layer->GetChildCount(), 2);
    // The list has the player in seat 3 as well, but the face belongs over the own seat.
    EXPECT_LT(glm::distance(layer->GetChild(0)->GetPosition(), Now().mView->mHeades[Data::kSelf]->GetPosition()), .01f);
    // A face lasts about five seconds. By now both first ones are gone and the waiting one has
    // taken its place.
    Wait(5.2);
    EXPECT_EQ(layer->GetChildCount(), 1);  // the second of the own ones
    Wait(5.2);
    EXPECT_EQ(layer->GetChildCount(), 0);
    PoolInit::Instance();         // of bubbles
    // The bubble must stay level with its head at either height; 5 is the tolerance in the layer's
    // own units.
    for (size_t seat : {0, 2}) {  // from the screen's top to its bottom
        SayChat(Now().GetHeadId(seat), "Hello");
        Wait(1);
        ASSERT_GT(layer->GetChildCount(), 0);
        const Node* bubble = layer->GetChild(layer->GetChildCount() - 1);
        const Vec3 head = bubble->GetParent()->ToLocal(Now().mView->mHeades[seat]->GetPosition());
        EXPECT_NEAR(bubble->GetLocalPosition().y, head.y, 5) << seat;
    }
}

TEST_F(RedBlackRound, AHeadOpensItsProfileOnce) {
    // A bare view will do, as the test asks just whether it opens and what was chosen for it.
    UIManager::RegistView("roleinfo_view_v2", [](Node* n) -> UIBase* { return n->Add<UIBase>(); });
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kOther, "b"}));
    Wait(1);  // the curtain rises
    Click("red_black_view/heads/head1_tr");
    auto player = NextAsked<gin::common::PlayerInfo>(CMD_C2S_REQ_PLAYER);
    EXPECT_EQ(player.roleid(), kOther);
    player = Lobby().GetPlayer();
    player.mutable_headinfo()->set_name("Hina");
    for (int gold : {700, 800}) {  // the answer to a second tap
        player.set_gold(gold);
        Say(CMD_S2C_RESP_PLAYER, player);
    }
    EXPECT_TRUE(IsOpen("roleinfo_view_v2"));
    EXPECT_EQ(RoleDisplayInfo::GetSelected().name, "Hina");
    // The second answer comes when the profile is already open and must not replace the first.
    EXPECT_EQ(RoleDisplayInfo::GetSelected().gold, 700);
}

TEST_F(RedBlackRound, ALogOutEndsIt) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow({kOther}));
    SayBets();
    Wait(5);
    Say(CMD_S2C_GAME_BLACKRED_RAISE, MakeReport({{kOther, 1, 3}}, {0, 3, 0}));
    // Stops while the chips of the report may still be moving, so that the log out cuts into
    // running steps.
    Wait(.3);
    LoginMgr::Instance()->Logout();
    // Long enough for whatever was still planned to come due, with neither view nor data there any
    // more.
    Wait(20);
    EXPECT_FALSE(IsOpen("red_black_view"));
    EXPECT_FALSE(Data::Get() || Data::mShowData || rbWeb::Now());
    EXPECT_FALSE(NetMgr::Instance()->isInGame());
}

/// The panel has room for the last rounds only, but counts them all.
TEST_F(RedBlackRound, ThePastCountsEveryRound) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
    Wait(2);
    Click("red_black_view/Top/trend_tr");
    gin::game::BlackRedRecord record;
    for (int round = 0; round < 30; ++round) {
        // Black wins the first 11 rounds, which leaves 19 to red. The texts count all 30, while
        // the lists below keep 20.
        record.add_blackwin(round < 11);
        record.add_cardtype(round % 6);
    }
    Say(CMD_S2C_GAME_BLACKRED_RECORD, record);
    const std::string panel = "trend_view/Root_tr/";
    EXPECT_EQ(TextAt(panel + "blueWin_txt"), Localization::Format("RED_BLUE_TREND_SHOW_3", 11));
    EXPECT_EQ(TextAt(panel + "redWin_txt"), Localization::Format("RED_BLUE_TREND_SHOW_4", 19));
    for (const char* list : {"points_tr", "Mask/cardTypes_tr"})
        EXPECT_EQ(Node::FindInScene("UGUI/Root/" + panel + list)->GetChildCount(), 20);
}

TEST_F(RedBlackRound, TheWaysOut) {
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
    SayBets();
    Wait(2);
    for (auto [button, page] : {std::pair("head7_tr", "rb_list_view"), {"Top/trend_tr", "trend_view"}}) {
        Click(std::string("red_black_view/") + button);
        EXPECT_TRUE(IsOpen(page));
        AndroidBackInvoke::DoBack();
        EXPECT_FALSE(IsOpen(page));
        EXPECT_TRUE(GameLobby::InGame()) << "the page alone closes";
        Wait(.5);
    }
    Click("red_black_view/Top/trend_tr");
    // The server ends the game while a page lies over the table. Page and table must both close,
    // and the lobby comes back with a message.
    Say(CMD_S2C_GAME_QUIT, gin::game::Quit());
    EXPECT_FALSE(GameLobby::InGame());
    EXPECT_TRUE(IsOpen("lobby_view_v2"));
    EXPECT_FALSE(IsOpen("trend_view"));
    EXPECT_FALSE(IsOpen("red_black_view"));
    EXPECT_TRUE(IsOpen("comPopWindow_view"));
    Wait(20);  // what was to come is no more

    ASSERT_TRUE(GinEntryUtil::Enter(PlayMethodType::Play_RedBlackFight));
    Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
    // The link breaks in the middle of a result; the player comes back by itself, until nobody answers.
    for (int loss = 1; loss <= 3; ++loss) {
        Say(CMD_S2C_GAME_BLACKRED_SETTLE, MakeResult({}));
        Wait(1);
        TableWeb::Now()->OnReConnect();
        // The first two times a show answers and the player is back in the round, with the old
        // result cleared. The third time nobody answers, so the result and the view stay as they
        // were.
        if (loss < 3) Say(CMD_S2C_GAME_BLACKRED_SHOW, MakeShow());
        EXPECT_EQ(TableWeb::IsIn(), loss < 3) << loss;
        EXPECT_EQ(Data::Get()->mSettle != nullptr, loss == 3);
        EXPECT_TRUE(IsOpen("red_black_view"));
        Frame();
    }
    // Called directly instead of waiting for the time to run out. Only now does the table close.
    TableWeb::Now()->TryTimeOutCallBack();
    EXPECT_FALSE(IsOpen("red_black_view"));
    EXPECT_TRUE(IsOpen("comPopWindow_view") && IsOpen("lobby_view_v2"));
    EXPECT_FALSE(Data::mShowData);
}

// --- For developers

TEST_F(RedBlackRound, PlainChipsHopAndFadeOnTheirWayToTheSeats) {
    // Chips are thrown from seat 0 to the middle and then sent on as winnings. Coins_tr appends
    // new children, so the last five are the ones just thrown, once they have landed.
    auto& view = *Now().mView;
    const std::vector seats{view.mHeades[0]->GetPosition(), view.mHeades[3]->GetPosition()};  // left and right
    auto lay = [&] {
        for (int i = 0; i < 5; ++i) RBChips::Of(Now())->Throw(seats[0], eRBLuck, 0, false);
        Wait(1.1);
        const auto& all = view.mNodes.Coins_tr->GetChildren();
        return std::vector<Ref<Node>>(all.end() - 5, all.end());
    };
    auto coins = lay();
    std::vector<Vec3> from;
    for (auto& coin : coins) from.push_back(coin->GetPosition());
    RBWinGolds(&view, {coins, seats}).BeginAni();
    Wait(1.1);
    for (size_t i = 0; i < coins.size(); ++i) {
        // Five chips for two seats: two for the first, and the last seat takes the odd one as
        // well.
        const Vec3 seat = seats[i < 2 ? 0 : 1];
        EXPECT_LT(glm::distance(coins[i]->GetPosition(), seat), glm::distance(from[i], seat) * .8f) << i;
        EXPECT_NEAR(coins[i]->Get<Image>()->GetColor().a, .1f, .05f);
    }
    Wait(.2);
    // The references turn empty when their nodes are destroyed, which is what is checked here.
    for (auto& coin : coins) EXPECT_FALSE(coin);

    RBWinGolds cut(&view, {coins = lay(), seats});
    cut.BeginAni();
    Wait(.3);
    cut.EndAni();
    // Ending it early clears everything under Coins_tr, the area rectangles included. The view
    // lacks them until Renew brings a new set.
    EXPECT_FALSE(coins[0] || coins[4] || view.mAreaRects[eRBRed]);
    view.Renew();
    EXPECT_TRUE(view.mAreaRects[eRBRed]);

    const UIHeadGoldOnlyAdd gold{view.mSelfCoins[0]};
    for (auto [number, shown] : {std::pair(12'345, "12,345"), {2'500'000, "2.5M"}}) {
        // The text is mBase less mStaked: 12,445 - 100 gives 12,345 and is written in full, while
        // 2,500,000 is shortened.
        gold.Fresh({.mBase = number + 100, .mStaked = 100});
        EXPECT_EQ(gold.mGoldText->GetText(), shown);
    }
}

class RedBlackTryOut : public EntryRig {
protected:
    RedBlackTryOut() {
        RegistRedBlack();
        // Overrides one key so that the local server is used and passes all others on. The and/or
        // form works because 0 counts as true in Lua.
        RunScript(XLuaMgr::env().Get(), R"(
            local get = view_effect.GetFloat
            function view_effect:GetFloat(key) return key == "localServer" and 0 or get(self, key) end)",
                  "test");
    }
    // Loads Lua anew, or the override would last into the tests that follow.
    ~RedBlackTryOut() override { XLuaMgr::Instance()->ReloadLua(); }
};

TEST_F(RedBlackTryOut, TheServerInTheClientPlaysRoundsUntilThePlayerLeaves) {
    gin::game::PerPlayerRaiseInfo many;
    many.mutable_goldlist()->Resize(15, 0);
    // Fifteen counts are three areas of five chips. This one sets two of the second chip on luck,
    // which is worth 2,000 here.
    many.set_goldlist(eRBLuck * kRBChips + 1, 2);
    // Sent before anybody has entered, so it must not appear as a stake in the first round.
    redBlackLocalServer().Client2Server(kSelf, CMD_C2S_GAME_BLACKRED_BET, many);  // nobody sits there yet

    log.Clear();
    ASSERT_TRUE(GinEntryUtil::enterRedBlack());
    for (int round = 0; round < 2; ++round) {
        Wait(1);
        const auto data = Data::Get();
        ASSERT_TRUE(TableWeb::IsIn() && data->GetHeadData("winman2"));
        EXPECT_FALSE(data->mBetEndTime || data->mSettle);
        Wait(6);
        ASSERT_TRUE(data->mIsBetting);
        EXPECT_EQ(data->mSelfTotalBetCoin(), 0) << "the last round's chips are forgotten";
        Click("chips_tr/goldLevel0_tr");
        Click(round ? "desktop/blueArea_tr" : "desktop/redArea_tr");
        TableWeb::Send(CMD_C2S_GAME_BLACKRED_BET, many);
        // A bet without any counts must change nothing.
        TableWeb::Send(CMD_C2S_GAME_BLACKRED_BET, gin::game::PerPlayerRaiseInfo());
        Wait(14.5);
        EXPECT_EQ(data->GetOwn(round ? eRBBlue : eRBRed), 500);
        EXPECT_EQ(data->GetOwn(eRBLuck), 2000);
        EXPECT_GT(data->GetGold(data->GetBets(Data::kOthers)), 0);
        EXPECT_FALSE(data->mSettle);
        Wait(1);
        EXPECT_TRUE(data->mSettle && data->mSettle->winstate());
        // 500 from the click and 2,000 from the message are staked, and 20 come back. The same sum
        // in both rounds shows that the second one starts from 20,000 again.
        EXPECT_EQ(data->GetHeadData(kSelf)->mGold(), 20'000 - 2500 + 20);
        Wait(14.5);
    }
    Wait(4);
    TableWeb::Leave(true);
    EXPECT_EQ(log.Errors(), "");
    log.Clear();
    // Longer than one whole round of about 37 seconds, so a server that still ran would have sent
    // something.
    Wait(40);
    EXPECT_THAT(log.All(), testing::Not(testing::HasSubstr("LocalServer Send")));
    EXPECT_EQ(Lobby().GetPlayer().gold(), 20'000);
}

}  // namespace
}  // namespace cr
