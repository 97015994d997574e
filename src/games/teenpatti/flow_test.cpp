/*
 * Plays whole rounds of Teen Patti against a scripted server and checks what the table knows and
 * what the player sees. A test may change the players first, then enters and begins a round, lets
 * the server speak through helpers such as Turn, See, Raise and End, and moves time on with Pass.
 * Presses go through the robot, which needs the camera to have arrived, so many tests pass a
 * second before the first one. Since animations run in that scripted time, the waits are tied to
 * their lengths.
 */
#include <gmock/gmock.h>

#include "core/android_back.h"
#include "core/ear.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "games/teenpatti/scripted_patti.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "net/refusals.h"
#include "standin/replay.h"

namespace cr {
namespace {

using testing::ElementsAre;

// Five players with 10,000 gold each; number 0 is the own one. What the server says of a player on
// entering comes from players, so a test has to change that list before Enter or Start.
struct PattiFlow : testing::Test, ScriptedPatti {
    PattiFlow() {
        for (int pos = 0; pos < 5; ++pos) Sit(pos, "Asha", 1, 10'000);
    }
    void Start(int boot = 50) {
        Enter();
        Begin(boot);
    }
    static std::vector<int> Seats(const std::vector<const TeenPattiPlayerData*>& players) {
        std::vector<int> seats;
        for (auto* p : players) seats.push_back(p->mPos);
        return seats;
    }
};

TEST_F(PattiFlow, TheOwnSeatIsTheFirst) {
    // Seats are counted from the own one. With the own at 3, seat 4 becomes 1 and seat 0 becomes
    // 2, going round past the end of five.
    players[0].set_pos(3);  // the own one
    players[1].set_pos(4);
    players[2].set_pos(0);
    players[3].set_pos(3);  // nobody takes it
    players[4].set_pos(-7);
    Enter();
    auto seat = [](int id) { return Table().Find(Id(id))->mPos; };
    EXPECT_EQ(seat(0), 0);
    EXPECT_EQ(seat(1), 1);
    EXPECT_EQ(seat(2), 2);
    EXPECT_FALSE(Table().Find(Id(3)));
    EXPECT_EQ(seat(4), -1) << "there is no such seat";
    Begin();
    Turn(2);
    Pack(2);
    // The player without a valid seat is not among those who survive. Going back from the own
    // seat, 4 and 3 are empty and 2 has packed, so the last one before is 1.
    EXPECT_THAT(Seats(Table().GetSurvivePlayers()), ElementsAre(0, 1));
    EXPECT_EQ(Table().GetLastPosPlayer()->mPos, 1);
    // A player who is already known enters again: the gold is taken over, but the pack of this
    // round must not be forgotten.
    gin::game::RivalEnter again;
    *again.mutable_player() = players[2];
    again.mutable_player()->mutable_info()->set_gold(77);
    Hear(CMD_S2C_GAME_RIVAL_ENTER, again);
    EXPECT_TRUE(Table().Find(Id(2))->mIsPack) << "known players keep their state";
    EXPECT_EQ(Table().Find(Id(2))->Info().gold(), 77);
}

TEST_F(PattiFlow, WhatABetCosts) {
    Start(100);
    Turn(0);
    EXPECT_EQ(Table().GetStake(), 100);
    // The rate is set and not added up: choosing it twice still makes 200 of 100, not 400.
    Table().SetBetRate(1);
    Table().SetBetRate(1);
    EXPECT_EQ(Table().GetStake(), 200);
    Raise(1, 300, false);
    EXPECT_EQ(Table().GetStake(), 300) << "at the single rate again";
    See(0);
    EXPECT_EQ(Table().GetStake(), 600) << "who has seen pays double";
    // A bet of one who has seen counts half for the others, so 300 leaves a basic bet of 150.
    Raise(2, 300, true);
    EXPECT_EQ(Table().mBasicBets, 150);
    // A raise of this type must leave the basic bet alone, however large its sum.
    gin::game::RetRaise nothing;
    nothing.set_role(Id(3));
    nothing.set_types(2);
    nothing.set_gold(9000);
    nothing.set_mingbrand(false);
    Hear(CMD_S2C_GAME_RAISE, nothing);
    EXPECT_EQ(Table().mBasicBets, 150);

    struct {
        int unit;
        bool isMost, isTooMuch;
        // The own player has seen and pays double: a unit of 200 costs 400, and 10,000 gold is
        // enough for 25 of those. A unit of 5100 costs 10,200, which is too much. With a boot of
        // 100 the highest bet is reached at 6400 and not yet at 6300.
        int64_t left;
    } const cases[] = {{200, false, false, 25}, {5100, false, true, 0}, {6300, false, true, 0}, {6400, true, true, 0}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.unit);
        Raise(1, c.unit, false);
        EXPECT_EQ(Table().IsMaxChaal(), c.isMost);
        EXPECT_EQ(Table().IsGoldLack(), c.isTooMuch);
        EXPECT_EQ(Table().GetResidualPourNum(), c.left);
    }
    Pass(1);  // the camera comes
    // The second press must be answered like the first, so a bet that cannot be paid does not
    // block the button.
    for (int press : {1, 2}) {
        robot.Do("click BtnBlind_tr");
        Pass(4);
        EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("GV_35"))) << press;
    }
}

TEST_F(PattiFlow, SeatsShowWhenTheCameraIsThere) {
    Enter();
    // Read from the opacity of the whole view, with .9 as the limit, so the very end of a fade
    // already counts as seen.
    const auto isSeen = [] { return Table().mView->GetNode()->Get<OpacityGroup>()->GetAlpha() > .9f; };
    EXPECT_FALSE(isSeen());
    Pass(1.1);
    EXPECT_TRUE(isSeen());
    Begin();
    EXPECT_TRUE(isSeen()) << "nobody comes anew";
}

TEST_F(PattiFlow, AHandIsNotGivenUpByOneTouch) {
    Start(100);
    Pass(1);  // the camera comes
    // Leaving by the menu during a round has to bring up the question first.
    robot.Do("click btnMenu_tr");
    Pass(.5);
    EXPECT_EQ(robot.Do("click btnBack_tr"), "ok");
    EXPECT_EQ(robot.Do("wait comPopWindow_view 1"), "ok");
}

TEST_F(PattiFlow, WhoMayAskForAShow) {
    Start();
    // With five players in, both the own player and the one before, at seat 4, must have seen
    // their cards. The two calls of See fulfil this one after the other.
    Turn(0);
    EXPECT_FALSE(Table().CanShow()) << "five are in, and blind";
    See(0);
    EXPECT_FALSE(Table().CanShow()) << "the one before is still blind";
    See(4);
    EXPECT_TRUE(Table().CanShow());
    Ask(0, 4);
    EXPECT_FALSE(Table().CanShow() || Table().CanBet()) << "one wish at a time";
    // The last argument is the error code; anything but success gives the choice back.
    Hear(CMD_S2C_GAME_RATIO_CARD, gin::common::EmptyMessage(), 1);
    EXPECT_TRUE(Table().CanShow()) << "refused: the player may choose again";
    // The third number names the winner, here seat 4, so the own player is out.
    Compare(0, 4, 4, 100, true);
    EXPECT_TRUE(Table().IsPack());
    EXPECT_FALSE(Table().CanBet());
}

TEST_F(PattiFlow, OneBetATurnHoweverLateTheAnswer) {
    Start();
    Turn(0);
    Pass(1);  // the camera comes
    EXPECT_EQ(robot.Do("click BtnBlind_tr"), "ok");
    // Waiting alone must not free the button: without an answer, a second press could pay twice.
    Pass(5);
    EXPECT_FALSE(Table().CanBet());
    Hear(RefusalOf(CMD_S2C_GAME_RAISE), gin::common::EmptyMessage());
    EXPECT_TRUE(Table().CanBet()) << "refused: the player may choose again";
    // This press gets no answer at all. The lock has to go when the turn comes round again.
    robot.Do("click BtnBlind_tr");
    Turn(1);
    Turn(0);
    EXPECT_TRUE(Table().CanBet());
}

TEST_F(PattiFlow, WhoLosesTheLastShowHasNotPacked) {
    Start();
    Pass(6);  // the cards are dealt
    auto isCalledPacked = [](int pos) { return Table().mView->GetCards(pos).packed->IsActive(); };
    for (int pos : {1, 2}) Pack(pos);
    // Seat 4 is still in, so the loser at 3 counts as packed. The next show is between the last
    // two, and its loser at seat 0 must keep his hand without that mark, while seat 1 keeps the
    // mark it had.
    Compare(0, 3, 0, 100, true);
    EXPECT_TRUE(isCalledPacked(3)) << "others play on";
    Compare(0, 4, 4, 100, true);
    EXPECT_TRUE(isCalledPacked(1));
    EXPECT_FALSE(isCalledPacked(0));
}

/// The rival leaves while the cards are still turning.
TEST_F(PattiFlow, AShowCutShortLeavesTheHandsOpen) {
    Start();
    Turn(0);
    Ask(0, 1);
    ShowHand(1, {20, 36, 55}, 1);
    ShowHand(0, {65, 66, 67}, 4);
    // Long enough for the turning to have begun, so that the result arrives in the middle of it.
    Pass(2);
    End(0, {{0, {65, 66, 67}, 4}, {1, {20, 36, 55}, 1}});
    Pass(6);
    for (int pos : {0, 1}) {
        SCOPED_TRACE(pos);
        Node* hand = Table().mView->GetCards(pos).parent.Get();
        ASSERT_EQ(hand->GetChildCount(), 3);
        // An angle within one degree of 0 means that the card lies open; one that stopped halfway
        // would show here.
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(hand->GetChild(i)->GetLocalEuler().y, 0, 1);
    }
}

TEST_F(PattiFlow, TheResultSaysWhoHasWonAndWhatTheHouseKeeps) {
    // Five boots of 50 make a pot of 250. The own win of 237 is 13 less, and then the line about
    // the share must be there; for a rival's win it stays hidden.
    struct {
        int winner, won;
        const char* words;
        bool isShared;
    } const cases[] = {{0, 237, "You  \u200e+237", true},
                       {2, 250, "Asha  \u200e+250", false},
                       {3, 250, "…  \u200e+250", false}};  // the name gives way, not the sum
    players[3].mutable_info()->mutable_headinfo()->set_name("Venkatanarasimharajuvaripeta Raghunathan");
    for (auto& c : cases) {
        Start();
        End(c.winner, {});
        SetMoney(c.winner, 10'000 + c.won);
        // The sum won must be taken from the first change. Read from the purse now, it would be
        // 9,900 less 10,000, a loss of 100.
        SetMoney(c.winner, 9'900);  // a face that costs something
        EXPECT_FALSE(Nodes().won_tr->IsActive()) << "the pot is on its way";
        Pass(3);
        EXPECT_TRUE(Nodes().won_tr->IsActive());
        EXPECT_THAT(Nodes().won_txt->GetText(), testing::EndsWith(c.words));
        // The long name of seat 3 would push the sum out of its box, so the text has to be
        // shortened to fit the width.
        EXPECT_LE(Nodes().won_txt->GetPreferred().x, Nodes().won_txt->GetNode()->GetSize().x);
        EXPECT_EQ(Nodes().share_txt->IsActive(), c.isShared);
    }
}

TEST_F(PattiFlow, WaysOutLeadToTheLobby) {
    gin::game::RoundTimeOutRsp third;
    third.set_count(3);
    const gin::common::EmptyMessage nothing;
    // Three messages that end the visit: a refused entering, the third missed round and the end of
    // the server's play for the player.
    const std::pair<eMsgId, const google::protobuf::Message*> kWays[] = {
        {CMD_S2C_GAME_ENTER, &nothing}, {CMD_S2C_GAME_TIMEOUT, &third}, {CMD_S2C_GAME_TRUSTEESHIP_QUIT, &nothing}};
    for (auto [id, message] : kWays) {
        SCOPED_TRACE(MsgName(id));
        Start();
        Turn(0);
        EXPECT_TRUE(GameLobby::InGame());
        // Entering is a way out only with an error code; the other two are so by themselves.
        Hear(id, *message, id == CMD_S2C_GAME_ENTER ? 172 : 0);
        EXPECT_FALSE(GameLobby::InGame());
        EXPECT_EQ(Robot(engine).Do("wait comPopWindow_view 1"), "ok");
        Hear(CMD_S2C_GAME_ROUND_TEENPATTI, nothing);  // nobody listens any more
        // Closes the window of this way, or the next one would find it and pass without opening
        // its own.
        UIManager::Instance()->CloseAll(false);
    }
}

TEST_F(PattiFlow, TheBackKeyClosesTheMenuFirst) {
    Enter();
    Pass(1);
    EXPECT_EQ(robot.Do("click btnMenu_tr"), "ok");
    // The menu is open at the first press, which just closes it. At the second it is closed, and
    // the player leaves since no round is running.
    for (const bool isAtTable : {true, false}) {
        EXPECT_EQ(Nodes().Down_tr->IsActive(), isAtTable);
        AndroidBackInvoke::DoBack();
        EXPECT_EQ(GameLobby::InGame(), isAtTable);
    }
    // During a round the same key asks first, and the player is at the table until the answer is
    // confirmed.
    Start();  // there is something to lose
    AndroidBackInvoke::DoBack();
    EXPECT_TRUE(GameLobby::InGame());
    Pass(.5);
    EXPECT_EQ(robot.Do("click comPopWindow_view/ViewNode_tr/btnSure_tr"), "ok");
    EXPECT_FALSE(GameLobby::InGame());
}

TEST_F(PattiFlow, AWatcherGetsNoCardsAndNoButtons) {
    players[0].mutable_info()->set_iswatcher(true);
    Enter();
    Pass(1);
    EXPECT_EQ(robot.Do("wait btn_wait 1"), "ok");
    Begin();
    Pass(6);
    Turn(0);
    EXPECT_FALSE(Table().CanBet() || Nodes().operatorNode_tr->IsActive());
    // The own seat of a watcher stays empty while the rivals get their three cards as usual.
    EXPECT_EQ(Table().mView->GetCards(0).parent->GetChildCount(), 0);
    EXPECT_EQ(Table().mView->GetCards(1).parent->GetChildCount(), 3);
    // The same player takes part in the next round: the tip has to go and the cards have to come.
    players[0].mutable_info()->set_iswatcher(false);
    NextRound();
    Begin();
    Pass(6);
    EXPECT_EQ(robot.Do("wait gone btn_wait 1"), "ok");
    EXPECT_EQ(Table().mView->GetCards(0).parent->GetChildCount(), 3);
}

TEST_F(PattiFlow, WhomTheServerPlaysForStaysMarked) {
    Start();
    for (int pos : {0, 2}) SetAway(pos, true);
    // Money that changes at another seat draws the heads anew, and the marks at seats 0 and 2 must
    // still be there afterwards.
    SetMoney(1, 9'000);
    EXPECT_TRUE(Nodes().trusteeship_tr->IsActive());
    EXPECT_TRUE(Table().mView->GetHeadPlace(2)->Find("2/robot")->IsActive());
    EXPECT_FALSE(Table().mView->GetHeadPlace(3)->Find("3/robot")->IsActive());
}

/// The bet lies in the pot at once. Nobody knows how long the answer takes.
TEST_F(PattiFlow, WhoAsksForASideShowWaitsInPeace) {
    // Counts the warnings from the start, so one that comes during the long wait is noticed.
    Ear warnings(eMsg::eTurnTimeWarn);
    players[4].mutable_info()->mutable_headinfo()->set_name("Vikram");
    Start();
    Turn(0);
    See(0);
    See(4);
    // Far enough into the turn for the clock to be seen running. Asking for the show must then
    // stop it, and the clock of the one asked must not start.
    Pass(13);
    auto time = [](int pos) {
        return Table().mView->GetHeadPlace(pos)->Find<Image>(fmt::format("{}/timeImg", pos))->GetFill();
    };
    EXPECT_GT(time(0), 0);
    Raise(0, 100, true);
    Ask(0, 4);
    Pass(1);
    EXPECT_EQ(time(0), 0);
    EXPECT_EQ(time(4), 0);
    EXPECT_TRUE(Nodes().awaited_tr->IsActive());
    EXPECT_THAT(Nodes().awaited_txt->GetText(), testing::ContainsRegex("waiting for .*Vikram"));
    // By now 20 seconds have passed since the turn began, and the warning would be due if the turn
    // still counted.
    Pass(6);
    EXPECT_EQ(warnings.heard, 0);
    Answer(4, true);
    EXPECT_FALSE(Nodes().awaited_tr->IsActive());
    pot -= 100;  // of this one the result speaks again
    Compare(0, 4, 0, 100, true);
    EXPECT_EQ(Table().mTableBets, pot);
    // The 100 that came with the wish is named again by the result. It may neither raise the pot
    // twice nor send a second chip.
    EXPECT_TRUE(Table().mUiData.mAddBetsInfos.empty());
}

TEST_F(PattiFlow, WhoIsAskedBehindAPageIsCalled) {
    const std::string call = Localization::GetStr("PATTI_ASKED");
    for (const bool hasPage : {false, true}) {
        Start();
        See(0);
        See(1);
        Turn(1);
        Pass(1);
        if (hasPage) UIManager::Instance()->OpenMessageBox("A page", "that hides the table", {}, "Close");
        Pass(1);
        Ask(1, 0);
        // A player who sees the table needs no call; one with a page before it does.
        EXPECT_EQ(TipsMessage::IsHas(call), hasPage);
        EXPECT_EQ(Nodes().btn_no_tr->GetInChildren<Text>()->GetText(), Localization::GetStr("PATTI_NO"));
        // With the turn gone on, the question is void, and the call must vanish with it.
        Turn(2);
        EXPECT_FALSE(TipsMessage::IsHas(call));
    }
}

TEST_F(PattiFlow, WhoDoubleClicksAtHisBetAgreesToNoShow) {
    Start();
    See(0);
    See(1);
    Turn(0);
    Pass(1);  // the camera comes
    const Node* bet = Nodes().BtnBlind_tr.Get();
    // The point is kept and not the button's name, because the answer to the show appears at the
    // same place once the question comes.
    const Vec2 at = WorldToScreen(bet, bet->GetPosition());
    const std::string tap = fmt::format("click {} {}", at.x, at.y);
    EXPECT_EQ(robot.Do(tap), "ok");
    Raise(0, 100, true);
    Turn(1);
    Ask(1, 0);
    // These touches come .1 and .2 seconds after the question, as the rest of a double click
    // would, and must not answer it. The one at .6 does.
    for (int i = 0; i < 2; ++i) {
        Pass(.1);
        robot.Do(tap);
        EXPECT_TRUE(Nodes().affirmThanCard_tr->IsActive()) << i;
    }
    Pass(.4);
    robot.Do(tap);
    EXPECT_FALSE(Nodes().affirmThanCard_tr->IsActive()) << "now he means it";
}

/// Each change of the own money counts at once, in either direction.
TEST_F(PattiFlow, TheMoneyBlinksWhenFewStakesAreLeft) {
    Start(100);
    Turn(0);
    const Text* money = Table().mView->GetHeadPlace(0)->Find<Text>("0/coinRoot/coinNum");
    auto isRed = [](const Text* text) { return text->GetColor().g < .5f; };
    const Text* bet = Nodes().BtnBlind_label_txt.Get();
    const Color betColor = bet->GetColor();
    enum eLook { eCalm, eBlinks, eRed };
    struct {
        int gold;
        eLook money, stake;
        // The stake is 100. From 600 on all is calm; below six stakes the money blinks; below two
        // the stake blinks too and the player is told. At 99 not even one stake can be paid: the
        // stake stays red and the money is calm.
        bool isTold;
    } const cases[] = {{600, eCalm, eCalm, false}, {599, eBlinks, eCalm, false},  {199, eBlinks, eBlinks, true},
                       {99, eCalm, eRed, false},   {100, eBlinks, eBlinks, true}, {200'000, eCalm, eCalm, false}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.gold);
        SetMoney(0, c.gold);
        Pass(.6);
        EXPECT_EQ(TipsMessage::IsHas(Localization::GetStr("TIPS_3_PATTI_1")), c.isTold);
        constexpr int kLooks = 6;
        int redMoney = 0, redStake = 0, redBet = 0;
        // Six looks .2 seconds apart cover more than a second. None red is calm, all red is
        // steady, and a mixture means blinking.
        for (int i = 0; i < kLooks; ++i, Pass(.2)) {
            redMoney += isRed(money);
            redStake += isRed(Nodes().chipContent_txt.Get());
            redBet += bet->GetColor() != betColor;
        }
        auto look = [](int red) { return !red ? eCalm : red < kLooks ? eBlinks : eRed; };
        EXPECT_EQ(look(redMoney), c.money);
        EXPECT_EQ(look(redStake), c.stake);
        EXPECT_EQ(look(redBet), c.isTold ? eBlinks : eCalm);
    }
    SetMoney(0, 300);
    Pass(.7);
    // Three stakes are left, so the money blinks. It has to be caught while red, or the check
    // after packing would prove nothing.
    ASSERT_TRUE(isRed(money));
    Pack(0);
    EXPECT_FALSE(isRed(money)) << "nothing more is to be paid";
}

/// A result that is told anew while the banner of the first still stands.
TEST_F(PattiFlow, NoResultOutlivesItsRound) {
    Start();
    End(1, {}, true);
    // The banner takes 2.5 seconds, so at 2.2 it still stands when the second result comes. The
    // next round begins at 2.7, and no winner of the old one may be announced after that.
    Pass(2.2);
    See(2);
    End(1, {});
    Pass(.5);
    NextRound();
    Ear winners(eMsg::eFreshHeadResult);
    Pass(2);
    EXPECT_EQ(winners.heard, 0);
}

/// What was paid before the link was lost is not paid before the player's eyes again.
TEST_F(PattiFlow, AReplayCountsNoMoney) {
    players[0].mutable_info()->set_gold(9'850);
    Enter();
    auto* purse = Table().mView->GetHeadPlace(0)->Find("0/coinRoot");
    // Sums that float up are children of the purse, so an unchanged count shows that none were
    // made.
    const int parts = purse->GetChildCount();
    standin::Replay replay;
    // The money goes up and back down to where it was. Told live, these would be two changes to
    // show; in a replay the final sum is enough.
    for (int gold : {9'950, 9'850}) {
        gin::game::GoldCoinChange change;
        change.set_role(Id(0));
        change.set_gold(gold);
        replay.Keep(CMD_S2C_GAME_GOLD_COIN_CHANGE, *Encode(change), standin::Replay::All());
    }
    Hear(CMD_S2C_GAME_PLAY, replay.Tell(0, Id(0), 1));
    EXPECT_EQ(purse->GetChildCount(), parts) << "no sums float";
    EXPECT_EQ(purse->Find<Text>("coinNum")->GetText(), "9,850");
}

TEST_F(PattiFlow, GemTablesSpeakOfGemsAndInviteFriends) {
    // One gem is less than the stake of 100, so the press below has to be refused for want of
    // gems.
    players[0].mutable_info()->set_gem(1);
    Enter<TeenPattiGemEntry>();
    GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_TeenPattiGem;
    Visit::Get().SetSeat(std::make_shared<gin::role::MatchRsp>(), false);
    GinEntryUtil::mMatchInfo()->set_gameid(77);
    EXPECT_EQ(GinEntryUtil::GetNowGameId(), 77);
    EXPECT_TRUE(GinEntryUtil::GetNowGameDetail());
    Visit::Get().SetSeat(nullptr, false);
    Begin(100);
    Turn(0);
    Pass(1);
    robot.Do("click BtnBlind_tr");
    const std::string words = Localization::GetStr("TIPS_LACK_GEM_2");
    EXPECT_TRUE(TipsMessage::IsHas(words));
    // The same words are expected again below and must not be found from the first time.
    TipsMessage::ClearTips();
    UIManager::RegistView("broke_help_view", [](Node* n) -> UIBase* { return n->Add<UIBase>(); });
    Hear(CMD_S2C_GAME_NO_ENOUGH_MONEY, gin::common::EmptyMessage());
    EXPECT_TRUE(TipsMessage::IsHas(words));
    EXPECT_FALSE(TipsMessage::IsHas(Localization::GetStr("TIPS_LACK_GOLD_2")));
}

/// While cards are on their way, players come and go.
TEST_F(PattiFlow, CardsGoToNobodyElse) {
    Start();
    // One second into the dealing, with cards still to come for seat 1.
    Pass(1);
    gin::game::LeaveTable left;
    left.set_id(Id(1));
    Hear(CMD_S2C_GAME_RIVAL_LEAVE, left);
    gin::game::RivalEnter guest;
    *guest.mutable_player() = players[1];
    // A watcher with another id takes the seat that was just left. Cards dealt by seat alone would
    // go to the guest, so seat 1 must end with none and seat 2 with three.
    guest.mutable_player()->mutable_info()->set_roleid("guest");
    guest.mutable_player()->mutable_info()->set_iswatcher(true);
    Hear(CMD_S2C_GAME_RIVAL_ENTER, guest);
    Pass(6);
    EXPECT_EQ(Table().mView->GetCards(1).parent->GetChildCount(), 0);
    EXPECT_EQ(Table().mView->GetCards(2).parent->GetChildCount(), 3);

    // An answer that has no seat for the player changes nothing.
    Turn(0);
    See(0, {65, 66, 67}, 4);
    // This answer names one rival and not the own player. Taking it over would lose the hand that
    // has been seen.
    gin::game::EnterGameRsp others;
    *others.add_players() = players[2];
    Hear(CMD_S2C_GAME_ENTER, others);
    Pass(4);
    EXPECT_TRUE(Table().IsSee());
}

/// Whatever a server says, and about whomever.
TEST_F(PattiFlow, NonsenseHurtsNobody) {
    Start();
    // Seat 0 is the own one, 4 a rival and 77 nobody. Each gets eight cards instead of three, with
    // impossible values, a negative bet and shows against players who do not exist.
    for (int who : {0, 4, 77}) {
        Turn(who);
        See(who, {1000, -5, 15, 65, 66, 67, 68, 69}, 99);
        Raise(who, -500, true);
        Ask(who, 77);
        Ask(77, who);
        Answer(who, true);
        ShowHand(who, {77, 0, 14, 1}, -3);
        Compare(who, 77, 88, 500'000'000, false);
        Pass(.3);
    }
    // Results for nobody and two for the same seat, the first of them without cards.
    End(77, {{77, {1, 2, 3}, 7}, {0, {}, 2}, {0, {65, 66, 67}, 4}}, true);
    Pass(5);
    NextRound();
    NextRound();
    Begin();
    Begin();
    Pass(6);
    // Although the round was begun twice, the hand has three cards and not six.
    EXPECT_EQ(Table().mView->GetCards(0).parent->GetChildCount(), 3);
}

}  // namespace
}  // namespace cr
