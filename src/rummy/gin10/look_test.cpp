/*
 * Plays 10-card gin through the real views with waits, clicks and a shot at each stage, once for
 * each shape of screen. Both tests take the same way up to the board with the scores; then either
 * a second round or the result of the game is awaited.
 */
#include "lobby/game_choice.h"
#include "rummy/gin10/entries.h"
#include "rummy/gin10/gin10_rummy.h"
#include "rummy/gin10/results/gin_jiesuan_view.h"
#include "rummy/table/game_view.h"
#include "rummy/table/hand.h"
#include "rummy/table/play_rig.h"
#include "table/look_rig.h"

namespace cr {
namespace {

/// A player who sees the table.
class SeenGame : public LookRig<PlayRig> {
public:
    explicit SeenGame(const LookShape& shape) : LookRig(shape, RegistGin10) { UIManager::RegistView<game_view>(); }

    static Gin10Rummy& Flow() { return *Gin10Rummy::Instance(); }

    /// From the lobby to the second round or the game's result, with a look at each stage of the first.
    void PlayRound(int score) {
        // Set before the seat is asked for, so that it already holds for the first deal. The steps
        // below rely on it: the card on the pile must complete gin.
        all.Control("luck 1 " + Role());
        // Decides how the way ends: the tests pass 100 to go on to a second round and 20 to reach
        // the game's result.
        GameChoice::Get().mCurSettleCondition = score;
        AskForSeat(PlayMethodType::Play_Gin);
        ASSERT_TRUE(SeesUntil([] { return game_view::mIns && Flow().mSelfPlayer(); }));
        See(1.2);
        Shoot("1wait");
        ASSERT_TRUE(SeesUntil([] { return Flow().mBeginInfo() != nullptr; }));
        See(1.5);
        Shoot("2deal");
        ASSERT_TRUE(SeesUntil([] { return Flow().isCanGetCard(); }));
        See(1);
        Shoot("3turn");
        Flow().SetCachePickCard(pickCardType::mPile, Flow().GetTurnData()->pilecard());
        See(1.5);
        EXPECT_TRUE(Flow().mIsGen());
        Shoot("4gin");
        ASSERT_TRUE(game_view::mIns->mNodes.GinLock_tr->IsActive());
        const Node* button = game_view::mIns->mNodes.GinLock_tr.Get();
        // The button is clicked through its point on the screen, so the test also fails if
        // something covers it or the layout moved it out of reach.
        const Vec2 at = WorldToScreen(button, button->GetPosition());
        Click(at);
        ASSERT_TRUE(SeesUntil([] { return Flow().mDeclareShowData() != nullptr; }));
        See(1);
        Shoot("5show");
        See(3.2);
        Shoot("6down");
        ASSERT_TRUE(SeesUntil([] { return ginJiesuanView::mIns.Get() != nullptr; }));
        See(4);
        Shoot("7board");
        // With the board up the round is over, and no card may still be dragged.
        for (auto& card : CardOperatorManager::Instance()->CardsList()) EXPECT_FALSE(card->ListensTo(ePointer::eDrag));
        if (Flow().mCurGinJiesuanResultData) {
            auto isShown = [] {
                const Node* view = Node::FindInScene("UGUI/Root/GinJiesuanResult_view");
                return view && view->IsActive();
            };
            // The result must wait behind the board: not active yet, then active without a further
            // click.
            EXPECT_FALSE(isShown());
            ASSERT_TRUE(SeesUntil(isShown));
            See(2);
            return Shoot("9result");
        }
        // The old round's info is kept to tell the rounds apart, since mBeginInfo isn't null in
        // either.
        const auto round = Flow().mBeginInfo();
        ASSERT_TRUE(SeesUntil([&] { return Flow().mBeginInfo() != round && Flow().mIsMyTurn(); }));
        See(1);
        Shoot("8next");
        // The turn has begun but nothing is drawn yet, hence 10 cards and not 11.
        EXPECT_EQ(Flow().mCards().size(), 10u);
    }
};

class Gin10Look : public testing::TestWithParam<LookShape> {};

TEST_P(Gin10Look, ARound) {
    SeenGame(GetParam()).PlayRound(100);
}
TEST_P(Gin10Look, AGame) {
    SeenGame(GetParam()).PlayRound(20);
}
INSTANTIATE_TEST_SUITE_P(EveryShape, Gin10Look, EveryShape());

}  // namespace
}  // namespace cr
