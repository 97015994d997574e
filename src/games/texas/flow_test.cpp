/*
 * Plays hands at the table by sending it the server's messages and reading what the player would
 * see. ScriptedTexas supplies the messages and the clock, a robot clicks nodes by path, and Shown
 * and Read turn the view into text that can be compared. Amounts given to Bet are added to what
 * the seat has already paid in the street. Pass lets animations and waits run, so its seconds are
 * part of what is tested. Tests that play several cases in a loop clear the old players before
 * each.
 */
#include <gmock/gmock.h>

#include "core/android_back.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "engine/widgets.h"
#include "games/texas/devtools/local_server.h"
#include "games/texas/scripted_texas.h"
#include "net/refusals.h"
#include "standin/replay.h"

namespace cr {
namespace {

class TexasFlow : public testing::Test, protected ScriptedTexas {
protected:
    /// The own player has the button: the others pay the blinds.
    void Start(int own, int blind = 100) {
        // Only the own chips vary; seat 1 pays the small blind and seat 2 the big one. The four
        // seconds at the end let the opening play out before the first turn.
        Sit(0, "Asha", 3, own);
        Sit(1, "Meera", 1, 10'000);
        Sit(2, "Callum", 2, 10'000);
        Enter();
        Begin(0, {17, 33}, blind);
        Pass(4);
    }
    /// Two have called, and the big blind thinks.
    void CallAndWait(int own) {
        Start(own);
        Turn(0);
        Bet(0, 100);
        Turn(1);
        Bet(1, 50);
        Turn(2);
        Pass(1);
    }
    void Click(const std::string& path) { EXPECT_EQ(robot.Do("click " + path), "ok") << path; }
    /// The buttons to see, by the first letters of their nodes.
    static std::string Shown() {
        // Each name loses its last three characters, "_tr", and gets a space: fold_tr becomes
        // "fold ". The nodes are asked in a fixed order, so the expected strings need the same
        // order and the space at the end.
        std::string all;
        for (auto& node :
             {Nodes().fold_tr, Nodes().check_tr, Nodes().call_tr, Nodes().add_tr, Nodes().allIn_tr,
              Nodes().predicFold_tr, Nodes().predicCheck_tr, Nodes().predicCall_tr, Nodes().predicAnyCall_tr})
            if (node->IsActive()) all += node->GetName().substr(0, node->GetName().size() - 3) + " ";
        return all;
    }
    static std::string Read(const Ref<Text>& text) { return text->GetText(); }
};

/// What a bet makes of the price, the least raise and its player.
TEST_F(TexasFlow, BetsAreReckonedAsTheServerDoes) {
    Start(1000, 25);
    auto& table = Table();
    auto player = [&](int pos) { return table.Find(Id(pos)); };
    EXPECT_EQ(player(1)->mTurnBet, 12) << "half of an odd blind";
    EXPECT_EQ(player(2)->mTurnBet, 25);
    // Chips are what is added, price is the total. Seat 1 has 12 and adds 88 to reach 100, which
    // is 75 over 25; seat 2 goes from 25 to 300, 200 more; seat 0 puts in its last 975 for 1,000,
    // 700 more. The final call leaves price and least raise alone.
    struct {
        int pos, chips, price, raise;
        eTexasBet state;
    } const bets[] = {{0, 25, 25, 25, eTexasBet::eCall},
                      {1, 88, 100, 75, eTexasBet::eAdd},
                      {2, 275, 300, 200, eTexasBet::eAdd},
                      {0, 975, 1000, 700, eTexasBet::eAllIn},
                      {1, 900, 1000, 700, eTexasBet::eCall}};
    for (auto& bet : bets) {
        Turn(bet.pos);
        Bet(bet.pos, bet.chips);
        EXPECT_EQ(table.mTurnMaxBet, bet.price);
        EXPECT_EQ(table.mTurnMinAddBet, bet.raise);
        EXPECT_EQ(player(bet.pos)->mTurnState, bet.state) << bet.chips;
    }
    // Whoever folds or leaves is gone, but not their bet.
    Fold(1);
    gin::game::LeaveTable left;
    left.set_id(Id(2));
    Hear(CMD_S2C_GAME_RIVAL_LEAVE, left);
    for (auto [seat, chips] : {std::pair{1, "1,000"}, {2, "300"}}) {
        Node* bet = table.mView->GetBet(seat).root.Get();
        EXPECT_TRUE(bet->IsActive()) << seat;
        EXPECT_EQ(bet->Find<Text>("num")->GetText(), chips);
    }
    Board({18, 19, 20});
    // The street is over: its bets go to the pot, the price falls to nothing and the least raise
    // goes back to the blind.
    EXPECT_EQ(table.mTotalBet, 1000 + 1000 + 300);
    EXPECT_EQ(table.mTurnMaxBet, 0);
    EXPECT_EQ(table.mTurnMinAddBet, 25);
}

/// A hand that was announced may fall through, when somebody leaves.
TEST_F(TexasFlow, TheTableSaysWhatItWaitsFor) {
    Sit(0, "Asha", 3, 1000);
    Sit(1, "Meera", 1, 1000);
    Enter();
    auto signs = [] { return std::pair{Nodes().waitingPlayer_tr->IsActive(), Nodes().beginsSoon_tr->IsActive()}; };
    Pass(1);
    EXPECT_EQ(signs(), (std::pair{true, false}));
    // Three seconds after the notice the hand is still expected; after seven without a beginning
    // the table waits for players again.
    Announce(100);
    Pass(3);
    EXPECT_EQ(signs(), (std::pair{false, true}));
    Pass(4);
    EXPECT_EQ(signs(), (std::pair{true, false}));
    Begin(0, {17, 33});
    Pass(8);
    EXPECT_EQ(signs(), (std::pair{false, false}));
}

TEST_F(TexasFlow, CardsAreNotGivenUpByOneTouch) {
    Start(1000);
    const auto says = [this](const char* key) {
        return robot.Do(fmt::format("wait text \"{}\" 1", Localization::GetStr(key))) == "ok";
    };
    Turn(0);
    Click("btnMenu_tr");
    Pass(.5);
    Click("BtnClose_tr");
    EXPECT_TRUE(says("EXIT_CARDS"));
    // Folding while the question is open changes its words, since the price is asked for anew.
    Fold(0);
    EXPECT_TRUE(says("EXIT_FREE")) << "whoever wants to leave still does";
    AndroidBackInvoke::DoBack();
    Pass(1);
    EXPECT_TRUE(GameLobby::InGame());
    AndroidBackInvoke::DoBack();
    EXPECT_FALSE(GameLobby::InGame());
}

/// The question lies where the result is shown.
TEST_F(TexasFlow, AGuestIsAskedToWaitWhileTheHandRuns) {
    Sit(0, "Asha", 3, 1000);
    Sit(1, "Meera", 1, 1000);
    Sit(2, "Callum", 2, 1000);
    players[0].mutable_info()->set_iswatcher(true);
    Enter();
    auto isAsked = [&] {
        const std::string tip = robot.Do("tree tip_tr");
        return tip.find("btn_wait") != tip.npos;
    };
    EXPECT_FALSE(isAsked());
    Begin(1, {});
    Pass(1);
    EXPECT_TRUE(isAsked());
    Fold(1);
    EXPECT_TRUE(isAsked());
    // Each inner list is a pot, each entry a seat with its chips, whether it wins, and its cards.
    // Here seat 2 takes both blinds, 150.
    End({{{2, 150, true, {}}}});
    Pass(1);
    EXPECT_FALSE(isAsked());
    NextHand();
    Pass(1);
    EXPECT_FALSE(isAsked());
}

/// The hand is told again as it was dealt, then everybody stands there as they are now.
TEST_F(TexasFlow, WhoComesBackFindsTheHandAsTheServerCountsIt) {
    struct Case {
        const char* what;
        bool isNamed, isWatcher;
        int chips;
        const char *bar, *shown;
    };
    for (const Case& c : {Case{"plays", true, false, 700, "fold call add ", "700"},
                          {"sat down after the announcement", false, false, 700, "fold call add ", "700"},
                          {"the same, and has little left", false, false, 150, "fold allIn ", "150"},
                          {"has left the hand, and watches", true, true, 1000, "", "1,000"}}) {
        SCOPED_TRACE(c.what);
        players.clear();
        board.clear();
        for (int pos = 0; pos < 3; ++pos) Sit(pos, "Asha", 3, 1000);
        // Collects the messages of the hand so far, to be sent back in one piece as
        // CMD_S2C_GAME_PLAY.
        standin::Replay replay;
        auto tell = [&](eMsgId id, const google::protobuf::Message& message) {
            replay.Keep(id, *Encode(message), standin::Replay::All());
        };
        gin::game::NotifyBegin notice;
        notice.set_gameid(1);
        notice.set_countdown(3);
        notice.set_point2gold(100);
        for (auto& player : players)
            if (c.isNamed || &player != &players[0]) *notice.add_players() = player;
        tell(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
        tell(CMD_S2C_GAME_BEGIN, MakeBegin(0, c.isWatcher ? std::vector<CardValue>{} : std::vector{17, 33}));
        // Seat 0 bets 300, and seat 1 adds 550 to its 50 for 600. The own player owes 300 and
        // needs 600 to raise: possible with 700 chips, while 150 leave only fold and all-in.
        for (auto [pos, chips] : {std::pair{0, 300}, {1, 550}}) {
            tell(CMD_S2C_GAME_TURN, MakeTurn(pos));
            tell(CMD_S2C_GAME_RAISE, MakeBet(pos, chips));
            if (pos) tell(CMD_S2C_GAME_TURN, MakeTurn(0));
        }
        // The seat's present state may differ from what the replayed bets add up to, and the
        // present one must show in the end.
        auto& self = *players[0].mutable_info();
        self.set_iswatcher(c.isWatcher);
        self.set_gold(c.chips);
        // The head holds the whole gold; less the chips at the table, 18,000 remain.
        self.mutable_headinfo()->set_gold(c.chips + 18'000);  // it has cost something
        Enter();
        // The same replay a second time must not count the bets twice.
        for (int twice = 0; twice < 2; ++twice) {
            Hear(CMD_S2C_GAME_PLAY, replay.Tell(0, Id(0), 1));
            Pass(1);
            EXPECT_EQ(Shown(), c.bar);
            EXPECT_EQ(Read(Table().mView->GetHeadUi(0).coinNum), c.shown);
            EXPECT_EQ(Read(Nodes().remainCoin_txt), "18,000");
            EXPECT_EQ(Table().GetBetAt(0)->mTurnBet, 300);
            EXPECT_EQ(Table().mView->GetDealCard(0)->IsActive(), !c.isWatcher);
            EXPECT_TRUE(Table().mView->GetDealCard(2)->IsActive());
        }
    }
}

// Seat 0 owes 100 and has 30, seat 1 owes 50 of its 60. The price is still 100, though nobody has
// paid that much.
TEST_F(TexasFlow, AShortStackPaysWhatItHasAsABlind) {
    Sit(0, "Asha", 3, 30);
    Sit(1, "Meera", 1, 60);
    Enter();
    Begin(0, {17, 33});  // the dealer has the big blind, with two players
    EXPECT_EQ(Table().GetSelf()->mCoins, 0);
    EXPECT_EQ(Table().GetSelf()->mPlayerGameState, TexasPlayerData::eGameAllIn);
    EXPECT_EQ(Table().mTurnMaxBet, 100);
    Turn(1);
    EXPECT_EQ(Shown(), "") << "all is said";
}

TEST_F(TexasFlow, TheBarOffersWhatIsPossible) {
    struct Case {
        int coins, bet;  ///< own, and of the one before
        const char *bar, *price;
    };
    // With 450 chips against 300 a call is possible, but a raise needs 600, so all-in takes its
    // place. With 100 chips and no bet, the least raise of 100 would take everything, so that is
    // an all-in too.
    for (const Case& c : {Case{1000, 0, "fold check add ", "0"},
                          {1000, 300, "fold call add ", "300"},
                          {450, 300, "fold call allIn ", "300"},
                          {300, 300, "fold allIn ", "300"},
                          {200, 300, "fold allIn ", "300"},
                          {100, 0, "fold check allIn ", "0"}}) {
        players.clear();
        board.clear();
        // The extra 100 goes into the first street, so exactly c.coins are left on the flop. There
        // the price starts at nothing and seat 1's bet sets it.
        Start(c.coins + 100);
        Turn(0);
        Bet(0, 100);
        Bet(1, 50);
        Board({18, 19, 20});
        Turn(1);
        Bet(1, c.bet);
        Turn(0);
        Pass(.1);
        EXPECT_EQ(Shown(), c.bar) << c.coins << " against " << c.bet;
        EXPECT_EQ(Read(Nodes().callNum_txt), c.price);
    }
}

TEST_F(TexasFlow, RaisesStayWithinTheirBounds) {
    Start(1100);
    Turn(0);
    Bet(0, 100);
    Bet(1, 50);
    Board({18, 19, 20});
    Turn(1);
    Bet(1, 300);
    Turn(0);
    Pass(1);
    Click("add_tr/btnroot");
    Pass(.3);
    auto raise = [&] { return Read(Nodes().AddBetShow_txt); };
    EXPECT_EQ(raise(), "600") << "300 more than 300";
    EXPECT_EQ(Read(Nodes().slider1_txt), "800");
    auto* slider = Nodes().addPro_tr->Get<Slider>();
    // The slider runs from 600 to 1,000: .1 means 640 and is cut to 600, .6 means 840 and is cut
    // to 800, and .99 already stands for everything.
    for (auto [part, chips] : {std::pair{.1f, "600"}, {.6f, "800"}, {.99f, "1,000"}, {0.f, "600"}}) {
        slider->SetValue(part);
        EXPECT_EQ(raise(), chips) << part;
    }
    auto isOn = [](const Ref<Node>& button) { return button->Get<ButtonWarp>()->mState() == ButtonWarp::eNormal; };
    EXPECT_FALSE(isOn(Nodes().subBtn_tr));
    // The pot holds 300 from the first street, below the least raise of 600.
    EXPECT_FALSE(isOn(Nodes().AllPoolBtn_tr)) << "more than there is";
    Click("addBtn_tr");
    EXPECT_EQ(raise(), "700");
    Click("addCoinRoot_tr/AllInBtn_tr");
    EXPECT_EQ(raise(), "1,000");
    EXPECT_FALSE(isOn(Nodes().addBtn_tr));
    const Vec2 back = WorldToScreen(Nodes().backBtn_tr.Get(), Nodes().backBtn_tr->GetPosition());
    Click("backBtn_tr");
    EXPECT_FALSE(Nodes().addCoinRoot_tr->IsActive());
    EXPECT_EQ(Shown(), "fold call add ") << "nothing was bet";
    Pass(.2);
    // Presses where the back button was, .2 seconds after the bar came back; so early a touch must
    // not reach what lies there now.
    robot.Do(fmt::format("press {} {}", back.x, back.y));
    robot.Do("release");
    EXPECT_EQ(Shown(), "fold call add ") << "the second click of two";

    // The time runs out over the panel: a finger may be on its way to it.
    Pass(1);
    Click("add_tr/btnroot");
    Pass(.3);
    // The bet comes from the server, not from a click, and with Turn(1) the early options take the
    // panel's place. A touch after .1 seconds is ignored, one .45 seconds later counts.
    Bet(0, 300);
    Turn(1);
    const Vec2 box = WorldToScreen(Nodes().predicAnyCall_tr.Get(), Nodes().predicAnyCall_tr->GetPosition());
    for (const bool isMeant : {false, true}) {
        Pass(isMeant ? .45 : .1);
        robot.Do(fmt::format("click {} {}", box.x, box.y));
        EXPECT_EQ(Nodes().predicAnyCallChoose_tr->IsActive(), isMeant);
    }
}

/// The bets of this street don't belong to it yet.
TEST_F(TexasFlow, ThePotCanBeBetWhereItIsEnough) {
    struct Case {
        bool isFlop;
        int bet;                   ///< there, of the one before
        const char *half, *whole;  ///< none: not offered
    };
    // On the flop the pot is 700: 300 each from seats 0 and 1 and the blind of seat 2. Against no
    // bet both shares fit; against 250 the least raise is 500, so half the pot, 350, is too
    // little. Before the flop no pot has been collected.
    for (const Case& c : {Case{false, 0, "", ""}, {true, 0, "350", "700"}, {true, 250, "", "700"}}) {
        SCOPED_TRACE(c.bet);
        players.clear();
        board.clear();
        Start(1300);
        if (c.isFlop) {
            Bet(0, 300);
            Bet(1, 250);
            Fold(2);
            Board({18, 19, 20});
            Turn(1);
            Bet(1, c.bet);
        }
        Turn(0);
        Pass(1);
        Click("add_tr/btnroot");
        Pass(.3);
        for (auto [button, chips] : {std::pair{Nodes().halfPoolBtn_tr, c.half}, {Nodes().AllPoolBtn_tr, c.whole}}) {
            EXPECT_EQ(button->Get<ButtonWarp>()->mState() == ButtonWarp::eNormal, *chips != 0) << button->GetName();
            if (!*chips) continue;
            Click(button->GetName());
            EXPECT_EQ(Read(Nodes().AddBetShow_txt), chips);
        }
    }
}

TEST_F(TexasFlow, WhatIsPaidAndWonFloatsAndTheWarningEndsWithTheTurn) {
    Start(1100);
    Turn(0);
    Bet(0, 100);
    Turn(1);
    Bet(1, 250);
    Turn(0);
    // The turn's start, to measure when the warning sounds: at .8 of 15 seconds, so after about
    // 12.
    const double begin = now;
    Pass(3);
    Click("add_tr/btnroot");
    Pass(.3);
    EXPECT_EQ(Read(Nodes().AddBetShow_txt), "400") << "on top of 100";
    EXPECT_EQ(Read(Nodes().confire_txt), "Raise to 500");
    const auto* warning = AudioMgr::Instance()->GetNode()->Find<AudioSource>("turnover_timeaudio");
    ASSERT_TRUE(warning);
    for (int i = 0; i < 150 && !warning->IsPlaying(); ++i) Pass(.1);
    EXPECT_TRUE(warning->IsPlaying());
    EXPECT_NEAR(now - begin, .8 * 15, .2);
    auto floating = [](int seat) {
        const auto* text = Table().mView->GetHead(seat)->Find<Text>("head/coinControl/coinRoot/coinNum(Clone)");
        return text ? text->GetText() : "";
    };
    EXPECT_EQ(floating(0), "");
    Bet(0, 400);
    EXPECT_FALSE(warning->IsPlaying());
    EXPECT_EQ(floating(0), "-400");
    Pass(3);
    EXPECT_EQ(floating(0), "");
    Fold(1);
    End({{{0, 300, true, {}}}});
    const Text* won = nullptr;
    // Asks step by step, since the moment of the payment isn't fixed here; after eight seconds it
    // gives up.
    for (int i = 0; i < 80 && !won; ++i) {
        Pass(.1);
        won = Table().mView->GetNode()->Find<Text>("settleNum_txt(Clone)");
    }
    ASSERT_TRUE(won);
    EXPECT_EQ(won->GetText(), "+300");
    const std::string before = Read(Table().mView->GetHeadUi(0).coinNum);
    for (int i = 0; i < 80 && Read(Table().mView->GetHeadUi(0).coinNum) == before; ++i) Pass(.1);
    EXPECT_TRUE(Table().mView->GetNode()->Find("settleNum_txt(Clone)")) << "it stays while the chips are counted";
    EXPECT_EQ(floating(0), "") << "once is enough";
}

/// A choice made before the turn holds as long as the price does.
TEST_F(TexasFlow, ChoicesMadeEarly) {
    CallAndWait(5000);
    EXPECT_EQ(Shown(), "predicFold predicCheck predicAnyCall ");
    Click("predicCheck_tr/btnroot");
    EXPECT_TRUE(Nodes().predicCheckChoose_tr->IsActive());
    // Seat 2 now stands at 300 and the own player at 100, so 200 are owed and the early check
    // falls.
    Bet(2, 200);
    Pass(1);
    EXPECT_EQ(Shown(), "predicFold predicCall predicAnyCall ");
    EXPECT_FALSE(Nodes().predicCheckChoose_tr->IsActive()) << "there is something to call now";
    Click("predicCall_tr/btnroot");
    EXPECT_EQ(Read(Nodes().predicCallNum_txt), "200");
    Turn(1);
    // Seat 1 goes from 100 to 700: the own player would owe 600, not the 200 agreed to.
    Bet(1, 600);
    EXPECT_FALSE(Nodes().predicCallChoose_tr->IsActive()) << "it costs more now";
    Click("predicAnyCall_tr/btnroot");
    Turn(0);
    EXPECT_EQ(Shown(), "") << "done at once";
    // The bet has gone out but has not been confirmed, so nothing may be offered during these five
    // seconds.
    Pass(5);
    EXPECT_EQ(Shown(), "") << "a second bet would count for the next turn";
    Hear(RefusalOf(CMD_S2C_GAME_RAISE), gin::common::EmptyMessage());
    EXPECT_EQ(Shown(), "fold call add ") << "refused: the player may choose again";
}

/// A tap that was on its way to one button doesn't press another that means something else.
TEST_F(TexasFlow, ALateTapAgreesToNothingElse) {
    struct Case {
        const char *meant, *there;
        int chips, rivalBets;
        bool isOwnTurn;
    };
    // The finger was aiming at "meant", and "there" is the button that takes its place. Of 300
    // chips 200 are left after the first call, and the 900 that seat 2 adds turn the answer into
    // an all-in.
    for (const Case& c :
         {Case{"predicAnyCall", "allIn", 300, 900, true}, Case{"predicCheck", "call", 5000, 900, true},
          Case{"predicCheck", "predicCall", 5000, 900, false}, Case{"predicFold", "fold", 5000, 900, true}}) {
        SCOPED_TRACE(c.there);
        players.clear();
        CallAndWait(c.chips);
        ASSERT_THAT(Shown(), testing::HasSubstr(c.meant));
        Bet(2, c.rivalBets);
        Turn(c.isOwnTurn ? 0 : 1);
        const Node* button = Nodes().actions_tr->Find(fmt::format("{}_tr/btnroot", c.there));
        ASSERT_TRUE(button && button->IsActive());
        const Vec2 at = WorldToScreen(button, button->GetPosition());
        // The spot is deaf .2 seconds after the change and hears again after .4.
        for (const bool isSeen : {false, true}) {
            Pass(.2);
            EXPECT_EQ(engine.GetInput().Hears(at), isSeen);
        }
    }
}

/// Who presses twice has not chosen for the next turn.
TEST_F(TexasFlow, AfterTheOwnBetNothingIsChosenAtOnce) {
    CallAndWait(5000);
    Turn(0);
    Pass(1);
    const Node* button = Nodes().check_tr->Find("btnroot");
    // The place of the check button is kept, because the early check appears there after the bet.
    const Vec2 at = WorldToScreen(button, button->GetPosition());
    Click("check_tr/btnroot");
    Bet(0, 0);
    Turn(1);
    // Clicks about .2, .4 and .85 seconds after the turn has passed on; only the last counts.
    for (const bool isMeant : {false, false, true}) {
        Pass(isMeant ? .45 : .2);
        robot.Do(fmt::format("click {} {}", at.x, at.y));
        EXPECT_EQ(Nodes().predicCheckChoose_tr->IsActive(), isMeant);
    }
}

/// The own gold changes when the result has been seen, not before.
TEST_F(TexasFlow, GoldWaitsForThePots) {
    Start(1000);
    EXPECT_EQ(Read(Nodes().remainCoin_txt), "20,000");
    Turn(0);
    Fold(0);
    End({{{2, 150, true, {}}}});
    gin::game::GoldCoinChange change;
    change.set_role(Id(0));
    change.set_gold(1300);
    // The number shown is the gold less what is carried to the table: 1,300 - 500 = 800, and later
    // 2,300 - 500 = 1,800.
    change.set_carrygold(500);
    Hear(CMD_S2C_GAME_GOLD_COIN_CHANGE, change);
    EXPECT_EQ(Read(Nodes().remainCoin_txt), "20,000");
    Pass(5);
    EXPECT_EQ(Read(Nodes().remainCoin_txt), "800");
    change.set_gold(2300);
    Hear(CMD_S2C_GAME_GOLD_COIN_CHANGE, change);
    Pass(.5);
    EXPECT_EQ(Read(Nodes().remainCoin_txt), "1,800") << "nothing is left to wait for";
}

TEST_F(TexasFlow, EachPotsWinnerKeepsHisSign) {
    Start(1000);
    // Two pots: 300 for seat 0 and 500 for seat 2. The signs are expected to begin with the last
    // pot: first none, then seat 2, then both.
    End({{{0, 300, true, {17, 33}}, {2, 0, false, {18, 34}}}, {{2, 500, true, {18, 34}}, {1, 0, false, {19, 20}}}});
    std::string seen;  // who has a sign
    for (int i = 0; i < 200; ++i) {
        Pass(.1);
        std::string signs;
        for (int seat : {0, 1, 2})
            if (Table().mView->GetHead(seat)->Find("head/win")->IsActive()) signs += std::to_string(seat);
        if (!seen.ends_with(signs + " ")) seen += signs + " ";
    }
    EXPECT_EQ(seen, " 2 02 ");
}

/// Whoever leaves folds at any time.
TEST_F(TexasFlow, AFoldOfAnotherLeavesTheTurnAsItIs) {
    Sit(3, "Ravi", 4, 10'000);
    Start(1000);
    Turn(0);
    Pass(1);
    auto time = [] { return Table().mView->GetHead(0)->Find<Image>("head/timeImg")->GetFill(); };
    // Seat 3 gives up out of turn; the own bar and clock must go on.
    Fold(3);
    Pass(3);
    EXPECT_EQ(Shown(), "fold call add ");
    EXPECT_GT(time(), 0);
    Click("call_tr/btnroot");
    // A choice is under way, and this fold must not bring the bar back.
    Fold(2);
    EXPECT_EQ(Shown(), "") << "the server has yet to answer";
    Bet(0, 100);
    EXPECT_EQ(time(), 0);
    Turn(1);
    EXPECT_EQ(Shown(), "predicFold predicCheck predicAnyCall ");
}

TEST_F(TexasFlow, WhoEndsAStreetAndOpensTheNextHasAWholeTurn) {
    Start(1000);
    auto time = [] { return Table().mView->GetHead(1)->Find<Image>("head/timeImg")->GetFill(); };
    Turn(1);
    Pass(9);
    // Nine of 15 seconds are gone, leaving about .4 of the circle; the repeated message must not
    // fill it again.
    Turn(1);  // said twice
    EXPECT_LT(time(), .5f);
    Bet(1, 50);
    Board({18, 19, 20});
    Pass(1);
    Turn(1);
    Pass(.2);
    EXPECT_GT(time(), .95f);
}

TEST_F(TexasFlow, NothingIsOfferedThatNobodyCanAnswer) {
    // Seat 1 folds and seat 2 puts in its last 9,900. The own player has 11,900 left and owes
    // 9,900: enough to call, but more than that would find no answer.
    Start(12'000);
    Turn(0);
    Bet(0, 100);
    Turn(1);
    Fold(1);
    Turn(2);
    Bet(2, 9'900);
    Turn(0);
    Pass(.1);
    EXPECT_EQ(Shown(), "fold call ") << "there is no one left to raise against";
    Bet(0, 9'900);
    Board({18, 19, 20});
    Pass(1);
    EXPECT_EQ(Shown(), "") << "the board runs out";
}

/// When all are all-in, the streets follow each other without a turn between them.
TEST_F(TexasFlow, TheBoardRunsOut) {
    Start(1000);
    for (auto& street : std::vector<std::vector<CardValue>>{{18, 19, 20}, {21}, {22}}) {
        Board(street);
        Pass(.2);
    }
    Pass(1.5);
    for (int i = 0; i < 5; ++i) {
        SCOPED_TRACE(i);
        const Node* card = Table().mView->GetDeskCard(i);
        EXPECT_TRUE(card->IsActive());
        EXPECT_GT(card->GetLocalScale().x, .5f);
        EXPECT_NEAR(card->GetLocalEuler().y, 0, 1);
    }
}

/// All bets have come into the pot before it is paid.
TEST_F(TexasFlow, TheLastBetsReachThePot) {
    Start(1000);
    Turn(0);
    // 700 and the blinds of 50 and 100 make the 850 that is paid.
    Bet(0, 700);
    Turn(1);
    Fold(1);
    Turn(2);
    Fold(2);
    End({{{0, 850, true, {}}}});
    std::vector<std::string> seen;
    for (int i = 0; i < 80; ++i) {
        Pass(.05);
        const bool isShown = Nodes().betTotal1_tr->GetLocalScale().x > 0;
        const std::string pot = isShown ? Read(Nodes().betTotalNum1_txt) : "";
        // Records changes only; a pot shown before the last bets arrived would add another number
        // to the list.
        if (seen.empty() || seen.back() != pot) seen.push_back(pot);
    }
    EXPECT_THAT(seen, testing::ElementsAre("", "850", ""));
}

/// Who has gold, but brings no more of it to the table, isn't told to buy some. Who has none gets help at once.
TEST_F(TexasFlow, WithoutChipsThePlayerIsToldWhy) {
    UIManager::RegistView("broke_help_view", [](Node* n) -> UIBase* { return n->Add<UIBase>(); });
    for (const bool fillsUp : {true, false}) {
        players.clear();
        Sit(0, "Asha", 3, 50);
        Enter();
        gin::game::S2CTexasAutoBuyGold buyIn;
        buyIn.set_changedstate(fillsUp);
        buyIn.set_minbetchip(100);
        Hear(CMD_S2C_GAME_TEXAS_AUTO_BUY_GOLD, buyIn);
        Hear(CMD_S2C_GAME_NO_ENOUGH_MONEY, gin::common::EmptyMessage());
        EXPECT_FALSE(GameLobby::InGame());
        const std::string words = Localization::GetStr("TEXAS_NO_CHIPS");
        // A player who doesn't fill up gets the words that explain it; one who does gets the help
        // view and the tip about lacking gold instead.
        EXPECT_EQ(robot.Do("wait text \"" + words + "\" 1") == "ok", !fillsUp);
        EXPECT_EQ(UIManager::Instance()->UiParent()->Find("broke_help_view") != nullptr, fillsUp);
        EXPECT_EQ(TipsMessage::IsHas(Localization::GetStr("TIPS_LACK_GOLD_2")), fillsUp);
        UIManager::Instance()->CloseAll(false);
    }
}

/// For development, a written hand needs no server.
TEST_F(TexasFlow, TheServerInTheClientPlaysOneHand) {
    const auto server = std::make_shared<TexasLocalServer>();
    EnterGameConfigData::Get()->mConnection = std::make_shared<TexasWeb>();
    TexasEntry().EnterGame();
    server->Client2Server(Id(0), CMD_C2S_GAME_ENTER, gin::game::EnterGame());
    // The script begins the hand at 1 second and ends it at 8: after 1.5 the three sit there,
    // after 4.5 the board is full, and after 12.5 the result is paid.
    Pass(1.5);
    EXPECT_EQ(Table().GetAll().size(), 3u);
    Pass(3);
    EXPECT_EQ(Table().mCards.size(), 5u);
    EXPECT_EQ(Table().mTotalBet, 150);
    const int64_t before = Table().GetSelf()->mCoins;
    Pass(8);
    EXPECT_EQ(Table().GetSelf()->mCoins, before + 150);
}

/// Whatever a server sends, the table stands.
TEST_F(TexasFlow, NonsenseHurtsNobody) {
    Turn(3);
    Start(1000);
    // Entering again drops the running hand, so turn, bet and card of the old link must do nothing
    // until the next Begin.
    Enter();
    Turn(1);  // of the link that was lost
    Bet(1, 100);
    Board({30});
    EXPECT_TRUE(Table().mCards.empty() && Table().mTurnId.empty());
    EXPECT_EQ(Table().Find(Id(1))->mTurnBet, 0);
    Begin(0, {17, 33});
    // Strange values and too many of them; the board keeps five.
    Board({0, 255, 1 << 20, 18, 19, 20, 21, 22, 23, 24});
    EXPECT_EQ(Table().mCards.size(), 5u);
    Bet(4, 100);
    Fold(4);
    Turn(4);
    Bet(1, -5);
    // Takes no more than the seat has, so its coins end at zero, not below.
    Bet(1, 1 << 30);
    EXPECT_EQ(Table().Find(Id(1))->mCoins, 0);
    gin::game::TexasOver over;
    auto& pot = *over.add_poolsettles();
    pot.set_gameid(1);
    // Twenty entries run through four seats, of which the last is empty, with gold from -5 to 14.
    // Groups grow with i: the first entry has none, the last has three of 19 cards.
    for (int i = 0; i < 20; ++i) {
        auto& settle = *pot.add_settles();
        settle.set_id(Id(i % 4));
        settle.set_gold(i - 5);
        settle.set_winstate(i % 3);
        settle.set_texasscore(~uint64_t{0} >> i);
        for (int group = 0; group < 3; ++group)
            for (int card = 0; card < i; ++card) {
                if (!card) settle.add_groups();
                settle.mutable_groups(settle.groups_size() - 1)->add_cards(card * 37);
            }
    }
    over.add_poolsettles()->set_gameid(1);
    Hear(CMD_S2C_GAME_OVER, over);
    Pass(8);
    NextHand();
    Pass(1);
    EXPECT_TRUE(Table().GetSelf());
}

}  // namespace
}  // namespace cr
