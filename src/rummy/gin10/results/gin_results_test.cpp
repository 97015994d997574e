/*
 * Plays whole rounds and games on a fake table and looks at what a player would see. A test opens
 * the board or ends the game, lets time pass, then compares texts, the order of cards and the
 * messages told. The times passed are tied to the lengths of the board's stages, so changing a
 * duration there can break a test here.
 */
#include <gmock/gmock.h>

#include <random>

#include "core/android_back.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/shape_rig.h"
#include "lobby/visit.h"
#include "rummy/gin10/results/fake_gin.h"
#include "rummy/gin10/results/verdict.h"
#include "rummy/table/no_cards.h"

namespace cr {
namespace {

// Without a folder for pictures this only opens the board in each shape and runs it for half a
// second. With one, it takes 22 pictures of the round, half a second apart, and goes on to the
// other views.
TEST(GinResultsLook, EveryShape) {
    const char* folder = GetShotsFolder();
    for (const LookShape& s : kLookShapes) {
        FakeGin gin(s.width, s.height, s.language, true);
        const Shots shoot{folder, gin.robot, s};
        auto close = [](const char* view) { UIManager::Instance()->CloseView(view); };
        auto round = FakeGin::MakeRound();
        round.set_is_gin(true);
        gin.OpenBoard(round);
        for (int i = 0; i < (folder ? 22 : 1); ++i) {
            gin.Pass(.5);
            shoot(fmt::format("board{:02}", i));
        }
        close("ginJiesuanView");
        if (!folder) continue;

        for (bool isWon : {true, false}) {
            // The game ends before the board opens, because InitData reads the jackpot from the
            // game's result.
            gin.EndGame(isWon);
            auto last = FakeGin::MakeRound(isWon);
            last.set_is_game_over(true);
            // The loser needs a total of 0, or Show would leave out the jackpot.
            isWon ? last.set_op_total_point(0) : last.set_own_total_point(0);
            gin.OpenBoard(last);
            gin.Pass(7);
            shoot(isWon ? "jackpot_won" : "jackpot_lost");
            gin.Pass(7.5);
            shoot(isWon ? "won" : "lost");
            close("ginJiesuanView");
            close("GinJiesuanResult_view");
        }
        gin.EndGame(true, true);
        gin.Pass(1);
        shoot("left");
        close("GinJiesuanResult_view");
        GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateGuest;
        gin.EndGame(false);
        gin.OpenBoard(FakeGin::MakeRound(false));
        // The board is closed without a message, so the result has to appear by itself; 12 s are
        // enough for that.
        close("ginJiesuanView");
        gin.Pass(12);
        shoot("guest");
        close("GinJiesuanResult_view");
        NoCardsMessageBox::Instance()->Show();
        gin.Pass(1);
        shoot("no_cards");
    }
}

using testing::ElementsAre;
using testing::IsEmpty;

// A missing node reads as "(none)", so a wrong path shows up in the comparison.
std::string TextAt(const std::string& path) {
    Node* n = Node::FindInScene("UGUI/Root/" + path);
    return n ? n->Get<Text>()->GetText() : "(none)";
}
// The own score comes first, then the opponent's, as in "40:11".
std::string Scores() {
    const std::string heads = "ginJiesuanView/playerInfoNode/";
    return TextAt(heads + "ownHeadNode/gin_sbar/value") + ":" + TextAt(heads + "opHeadNode/gin_sbar/value");
}
// Lists the values in the order of the children, which is also how the cards overlap. The area has
// to exist.
std::vector<int> CardsIn(const std::string& area) {
    std::vector<int> cards;
    for (Node* n : Node::FindInScene("UGUI/Root/ginJiesuanView/contentNode/" + area)->GetChildren())
        cards.push_back(n->Get<GinVodiMono>()->value);
    return cards;
}

// Follows one round with gin from the first card to the next round, with two layoffs that count
// and two that must be ignored.
TEST(GinBoard, CardsAreLaidOutAndLaidOffAndPointsGoToTheWinner) {
    constexpr int kHeart = FakeGin::kHeart, kClub = FakeGin::kClub, kDiamond = FakeGin::kDiamond,
                  kSpade = FakeGin::kSpade;
    FakeGin gin;
    auto round = FakeGin::MakeRound();
    *round.add_fixed_group() = round.fixed_group(0);  // told twice
    // Names a card that is laid off elsewhere, but group 9 where there are three melds, so the
    // board has to skip it.
    round.add_fixed_group()->set_data(kHeart + 9);
    round.mutable_fixed_group(3)->set_group_index(9);
    round.mutable_fixed_group(3)->set_dir(0);
    round.set_is_gin(true);
    gin.OpenBoard(round);
    EXPECT_EQ(TextAt("ginJiesuanView/title_img/title_txt"), "You won the round!");
    EXPECT_EQ(Scores(), "0:11");  // 40 - 22 - 25, and not below 0
    gin.Pass(5.5);
    // The laid-off cards appear inside the melds through their copies: the 3 of hearts at the
    // front of its run, the 9 of hearts at the end of its group. A copy added twice would show
    // here.
    EXPECT_THAT(CardsIn("myGroupArea"),
                ElementsAre(kHeart + 3, kHeart + 4, kHeart + 5, kHeart + 6, kClub + 9, kDiamond + 9, kSpade + 9,
                            kHeart + 9, kSpade + 11, kSpade + 12, kSpade + 13));
    EXPECT_THAT(CardsIn("opGroupArea"), ElementsAre(kDiamond + 1, kDiamond + 2, kDiamond + 3, kDiamond + 4));
    // The clones, in the order of the layoffs, each once.
    EXPECT_THAT(CardsIn("tieCardArea"), ElementsAre(kHeart + 3, kHeart + 9));
    // The points have arrived, but the bonus of 25 has not: 40 - 25.
    gin.Pass(1.5);
    EXPECT_EQ(Scores(), "15:11");
    // The word for gin takes 1.0875 s, after which the full total stands.
    gin.Pass(1.1);
    EXPECT_EQ(Scores(), "40:11");
    EXPECT_EQ(gin.newRounds, 0);
    // The countdown lasts 5.5 s, so the next round has begun by now, and exactly once.
    gin.Pass(5.7);
    EXPECT_EQ(gin.newRounds, 1);
    // ReleaseData has let go of the round.
    EXPECT_FALSE(gin.mCurGinRoundJiesuanData);
    EXPECT_THAT(gin.told, ElementsAre(eMsg::eGin10GameBegin));
}

// Uneven frames must not leave a card half grown or leaning. The seed is fixed, so a failing trial
// can be repeated.
TEST(GinBoard, CardsLandWhateverTheFramesTake) {
    std::mt19937 random(7);
    for (int trial = 0; trial < 12; ++trial) {
        SCOPED_TRACE(trial);
        FakeGin gin;
        // Alternates who knocks, so layoffs go into the own melds in one trial and into the
        // opponent's in the next.
        const bool isOwnKnock = trial % 2;
        gin.OpenBoard(FakeGin::MakeRound(isOwnKnock));
        // Frames of .01 to .15 s add up to at least 8 s, long enough for the layoffs to be over.
        for (double t = 0; t < 8;) {
            const double step = std::uniform_real_distribution(.01, .15)(random);
            gin.engine.Frame(step);
            t += step;
        }
        // Checks the two areas a layoff touches: the declarer's melds, with the revealed copies,
        // and the row.
        for (const char* area : {isOwnKnock ? "myGroupArea" : "opGroupArea", "tieCardArea"})
            for (Node* card :
                 Node::FindInScene("UGUI/Root/ginJiesuanView/contentNode/" + std::string(area))->GetChildren()) {
                EXPECT_NEAR(card->GetLocalScale().x, .6f, .01f) << area;
                EXPECT_NEAR(card->GetLocalRotation().z, 0, .001f) << area;
            }
    }
}

TEST(GinBoard, TellsWhoHasWonAndWhy) {
    FakeGin gin;
    gin.mCurGinJiesuanResultData = nullptr;
    struct Case {
        bool isOwnKnock, isOwnWin, isGin;
        const char* reason;
    };
    // Three ways to win, each seen from both sides: gin, a knock with fewer points, and an
    // undercut. The gin flag is set for an undercut too, so it cannot decide the sentence alone.
    for (const Case& c : {Case{true, true, true, "You win with gin!"},
                          {false, false, true, "Asha wins with gin."},
                          {true, true, false, "You win: you knocked with 2, Asha has 24."},
                          {false, false, false, "Asha wins: they knocked with 2, you have 24."},
                          {false, true, true, "You win: your 1 undercuts Asha's 2."},
                          {true, false, false, "Asha wins: their 1 undercuts your 2."}}) {
        auto round = FakeGin::MakeRound(c.isOwnKnock);
        round.set_is_own_win(c.isOwnWin);
        round.set_is_gin(c.isGin);
        // When the one who knocked has lost, the defender is given 1 point, below the 2 of the
        // knock.
        if (c.isOwnKnock != c.isOwnWin) c.isOwnKnock ? round.set_op_round_point(1) : round.set_own_round_point(1);
        EXPECT_EQ(GinVerdict::Of(ginJiesuanData(round), "Asha").reason, c.reason);
    }
    auto round = FakeGin::MakeRound();
    round.set_is_gin(true);
    // The points are 24 - 2 + 25. A gain of 3,600 is what GinStakes yields for 4,000 a player:
    // 4,000 less a tenth.
    EXPECT_EQ(GinVerdict::Of(ginJiesuanData(round), "").worth,
              "+47 points. The first to 100 wins the game and 3,600 gold.");
    round.set_is_game_over(true);
    for (auto [isWon, worth] :
         {std::pair{true, "You won the game and 29,000 gold."}, {false, "You lost the game and 29,000 gold."}}) {
        gin.EndGame(isWon);
        EXPECT_EQ(GinVerdict::Of(ginJiesuanData(round), "").worth, worth);
        UIManager::Instance()->CloseView("GinJiesuanResult_view");
    }
}

// After a touch the waits of Pause are 0, so the score is reached in a fraction of the usual time.
TEST(GinBoard, ATouchLeadsToTheScoreAtOnce) {
    FakeGin gin;
    gin.OpenBoard(FakeGin::MakeRound());
    gin.Pass(.6);
    // Counts the layoffs in the row before the touch, to compare with later.
    const auto own = CardsIn("tieCardArea").size();
    EXPECT_EQ(gin.robot.Do("click 640 300"), "ok");
    gin.Pass(1.5);
    EXPECT_EQ(Scores().substr(0, 3), "40:");
    EXPECT_GT(CardsIn("tieCardArea").size(), own) << "all cards are where they belong";
    // The countdown is not shortened, so no round starts within these 1.5 s.
    EXPECT_EQ(gin.newRounds, 0) << "which is still to be looked at";
}

// Leaves at steps of .7 s through the whole show and beyond it, in a round that goes on and in the
// last one, by the player and by the table. Each way out must tell its message once and then stay
// silent.
TEST(GinBoard, ItCanBeClosedOrGoAtAnyMoment) {
    for (double seconds = 0; seconds < 16; seconds += .7) {
        // Takes the back key when the whole second is odd and the button when it is even.
        const bool byKey = static_cast<int>(seconds) % 2;
        for (const bool isLast : {false, true}) {
            for (const bool byPlayer : {false, true}) {
                FakeGin gin;
                auto round = FakeGin::MakeRound(isLast);
                round.set_is_game_over(isLast);
                // Leaves the opponent without points, so that in the last round the jackpot is
                // among the stages interrupted.
                round.set_op_total_point(0);
                gin.OpenBoard(round);
                gin.Pass(seconds);
                // What the show told by itself before this moment does not count. Late in the loop
                // a new round may have begun already, so the number is noted as well.
                gin.told.clear();
                const int rounds = gin.newRounds;
                if (byPlayer) {
                    if (byKey)
                        AndroidBackInvoke::DoBack();
                    else
                        EXPECT_EQ(gin.robot.Do("click btnClose"), "ok");
                    // Holds even after the show has run out: closing then tells the same message
                    // again.
                    EXPECT_THAT(gin.told,
                                ElementsAre(isLast ? eMsg::eShowGinJiesuanResultView : eMsg::eGin10GameBegin));
                    EXPECT_EQ(gin.newRounds, rounds + !isLast);
                    gin.told.clear();
                } else {
                    // The table goes first and the view after it; neither may start a round or ask
                    // for the result.
                    Tell(eMsg::eGameViewClose);
                    UIManager::Instance()->CloseView("ginJiesuanView");
                }
                // Long enough for a wait left running to betray itself with a message.
                gin.Pass(3);
                EXPECT_THAT(gin.told, IsEmpty());
            }
        }
    }
}

// The result stays hidden while a board may still come. It appears when the board asks for it,
// after a time if no board does, and soon if the round has been seen.
TEST(GinResult, ItWaitsForTheBoardUnlessThereIsNone) {
    const std::string won = "GinJiesuanResult_view/ViewNode_tr/normalWinNode_tr/";
    auto isSeen = [] { return Node::FindInScene("UGUI/Root/GinJiesuanResult_view")->IsActive(); };
    FakeGin gin;
    gin.EndGame(true);
    gin.Pass(1);
    EXPECT_FALSE(isSeen());
    UIManager::RegistView<UIBase>("goldFlyEffect");  // any view that covers it for a while
    // Opening and closing another view on top must not bring the result out early.
    UIManager::Instance()->OpenView("goldFlyEffect");
    UIManager::Instance()->CloseView("goldFlyEffect");
    EXPECT_FALSE(isSeen());
    // Stands for the board's own request at its end.
    Tell(eMsg::eShowGinJiesuanResultView);
    gin.Pass(2.1);
    EXPECT_TRUE(isSeen());
    EXPECT_EQ(TextAt(won + "valuePoint/normalWinCoins_txt"), "+29,000");
    EXPECT_EQ(TextAt(won + "btnLeaveNormalWin_tr/surplusLabel"), "7");
    // The label stood at 7, so 8 s take the countdown past its end. The view then leaves by
    // itself, with the flag false.
    gin.Pass(8);
    EXPECT_THAT(gin.quits, ElementsAre(false));

    gin.EndGame(false);  // no board ever comes
    // Still hidden after 9 s and shown after 11, so the wait for a board ends between the two.
    gin.Pass(9);
    EXPECT_FALSE(isSeen());
    gin.Pass(2);
    EXPECT_TRUE(isSeen());
    EXPECT_EQ(
        TextAt("GinJiesuanResult_view/ViewNode_tr/normalLostAndSpWinNode_tr/contentNode/roundInfoNode/totalwinNode/"
               "totalwinLabel_txt"),
        "0");
    EXPECT_FALSE(Node::FindInScene("UGUI/Root/GinJiesuanResult_view/ViewNode_tr/normalLostAndSpWinNode_tr/contentNode/"
                                   "roundInfoNode")
                     ->IsActive());
    UIManager::Instance()->CloseView("GinJiesuanResult_view");

    // With no round left to show there is nothing to wait for, and one second is enough.
    gin.mCurGinRoundJiesuanData = nullptr;  // it has been looked at already
    gin.EndGame(true, true);
    gin.Pass(1);
    EXPECT_TRUE(isSeen());
    // The gold changes while the view is open, and the message must bring the new amount into the
    // text.
    GameLobby::Instance()->GetPlayer().set_gold(125'200);  // the lobby's word comes last
    Tell(eMsg::eRefreshHeadInfo);
    EXPECT_EQ(TextAt("GinJiesuanResult_view/ViewNode_tr/normalLostAndSpWinNode_tr/contentNode/selfHeadInfo/"
                     "selfCoinLabel_txt"),
              "125,200");
    // A table of before the client was started anew: the next is like it.
    auto match = std::make_shared<gin::role::MatchRsp>();
    match->mutable_game_detail()->set_point2glod(3);
    match->mutable_game_detail()->set_score(100);
    match->mutable_game_detail()->set_knock_gin(true);
    // The seat supplies the settings of the earlier table. It is needed for the click and taken
    // away right after.
    Visit::Get().SetSeat(match, true);
    EXPECT_EQ(gin.robot.Do("click btnNewGame_tr"), "ok");
    Visit::Get().SetSeat(nullptr, true);
    // The first entry is from the countdown above; the new game adds true.
    EXPECT_THAT(gin.quits, ElementsAre(false, true));
    const auto& choice = GameChoice::Get();
    // The choice takes over the point value 3, the score 100 and the knock setting from the seat.
    EXPECT_THAT((std::array{choice.mCurPointIndex, choice.mCurSettleCondition, choice.mCurKnockAndGin}),
                ElementsAre(3, 100, 1));
}

// The box outlives 3 s and is gone after 4, counted from the last Show. At the first check 5 s
// have passed since the first Show, so a count that was not started anew would have closed it.
TEST(NoCards, TheBoxIsOneAndClosesByItself) {
    FakeGin gin;
    NoCardsMessageBox::Instance()->Show();
    gin.Pass(2);
    auto* box = NoCardsMessageBox::Instance();
    box->Show();  // told again: it counts anew
    gin.Pass(3);
    EXPECT_EQ(NoCardsMessageBox::Instance(), box);
    gin.Pass(1);
    EXPECT_FALSE(Node::FindInScene("UGUI/Root/top_view/nocardms"));
}

}  // namespace
}  // namespace cr
