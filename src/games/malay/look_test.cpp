/*
 * Plays through whole tables the way a person would, clicking nodes and taking pictures on the
 * way. PlayARound goes from sitting down through a lost link to the result and then out, while
 * SeeATableForThree only looks on. ShowMany writes straight into the table's data to reach states
 * that a normal round seldom shows, then sends refresh events so that the view follows. Each test
 * runs once for each screen shape.
 */
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "engine/renderer.h"
#include "games/malay/entries.h"
#include "games/malay/malay_data.h"
#include "games/malay/malay_view.h"
#include "table/look_rig.h"
#include "table/meld_news.h"

namespace cr {
namespace {

/// A player who sees the table, and touches what is on it.
class SeenMalay : public SeenRig<MalayRyData> {
public:
    explicit SeenMalay(const LookShape& shape) : SeenRig(shape, RegistMalay, "malayRy_view") { SetGold(); }

    // Picks a hint and lays it at the first place that takes it. It returns false if the picked
    // cards fit nowhere, which is also the case after the last hint, when the button clears the
    // selection.
    bool LayAHint() {
        Click("btnHint_tr");
        See(.1);
        const auto targets = Table().GetTargets();
        if (targets.empty()) return false;
        Click(fmt::format("tabItem_{}/frame", targets.begin()->first));
        // Some melds open a choice first. If none is open the click fails, and there is nothing to
        // wait for.
        if (mRobot.Do("click selItem_0") == "ok") See(.1);
        return true;
    }

    void PlayARound() {
        all.Control("luck 1 " + Role());
        SitDown(PlayMethodType::Play_MalayRy_4);
        See(1);
        Shoot("1come");
        ASSERT_TRUE(SeesUntil([] { return Table().mIsGameBegin; }));
        See(1.1);
        Shoot("2deal");
        ASSERT_TRUE(SeesUntil([] { return Table().CanPlay(); }));
        See(.6);
        Shoot("3turn");
        Click("btnHint_tr");
        See(.5);
        Shoot("4hint");
        Click("btnHint_tr");
        ASSERT_TRUE(LayAHint());
        See(.6);
        Shoot("5shown");
        // Waits for the meld to be confirmed: a meld still being asked about is missing from
        // GetTable.
        ASSERT_TRUE(SeesUntil([] { return !Table().GetTable().empty() && !Table().IsAsking(); }));
        See(2.5);
        Shoot("6laid");
        // Back after a lost link, everything lies there again, and the round goes on.
        const auto hand = Table().GetHand();
        // Coming back builds a new data object while the old one is still kept, so a different
        // address shows that the table was really made anew.
        const auto* before = &Table();
        CutLink();
        ASSERT_TRUE(SeesUntil([&] { return &Table() != before && Table().mIsGameBegin && !Table().IsRebuild(); }));
        See(1);
        // The round may have moved on during the break, so the hand can be smaller but not larger.
        EXPECT_LE(Table().GetHand().size(), hand.size());
        EXPECT_EQ(Table().mView->mNodes.handCardsArea_tr->GetChildCount(), std::ssize(Table().GetHand()));
        Shoot("7back");
        Click("btnSort_tr");
        // The condition also plays: it lays a hint whenever the player may move, until the
        // settlement arrives.
        ASSERT_TRUE(SeesUntil([&] {
            if (Table().CanPlay()) LayAHint();
            return Table().mSettlement != nullptr;
        }));
        See(3);
        Shoot("8winner");
        ASSERT_TRUE(SeesUntil([] { return Node::FindInScene("UGUI/Root/malayRyJiesuan_view"); }));
        See(2.5);
        Shoot("9result");
        Click("malayRyJiesuan_view/constNode/btnPlayAgain_tr");
        See(.5);
        ShowMany();
        Click("btnMenu_tr");
        See(.5);
        Shoot("a_menu");
        Table().EndRound();
        mIsAlone = false;
        Click("btnBack_tr");
        ASSERT_TRUE(SeesUntil([&] { return !IsAtTable(); }));
    }

    // Lays nothing itself, and waits until at least three melds are on the table.
    void SeeATableForThree() {
        SitDown(PlayMethodType::Play_MalayRy_3);
        ASSERT_TRUE(SeesUntil([] { return Table().GetTable().size() > 2; }));
        See(2);
        Shoot("g_three");
        TableWeb::Leave(true);
    }

    /// As full as a table can be, and what seldom happens.
    void ShowMany() {
        mIsAlone = true;
        auto& table = Table();
        const auto show = [&](const char* name, double seconds = 2) {
            Tell(eMsg::eFreshPlayer);
            Tell(eMsg::eFreshUI);
            See(seconds);
            Shoot(name);
        };
        const auto as = [](int joker, CardValue card) { return strategyUtil::AddExtensionData(joker, card); };
        table.Begin({17, 18, 33, 34, 1, 2, 72, 73, 77}, 20);
        int index = 0;
        // Four suits with runs from ranks 1, 5 and 9, two melds each, make 24.
        for (int suit = 1; suit <= 4; ++suit)
            for (int rank = 1; rank < 13; rank += 4) {
                const CardValue first = 128 + GinVodiUtil::SuitRank2Value(suit, rank);
                table.TakeMeld(index++, {first, first + 1, first + 2}, Role());
                // Without the added 128 this run starts two ranks higher: 3, 4, 5 beside 1, 2, 3.
                // The owner "-" is no player, so these melds leave no marks.
                table.TakeMeld(index++, {first - 126, first - 125, first - 124}, "-");
            }
        EXPECT_EQ(table.GetTable().size(), 24u);
        // SetLazy gives back the former setting, which is restored after the measured frames.
        const bool isLazy = engine->GetRenderer().SetLazy(false);
        mRobot.Do("frame");
        show("b_full");  // while all cards fly
        if (mFolder) fmt::print("{}\n", mRobot.Do("frame"));
        engine->GetRenderer().SetLazy(isLazy);
        table.Begin({17, 18, 1, 2, 72, 73, 77, 45, 61}, 20);
        std::vector<std::string> roles;
        for (int pos = 1; pos < 4; ++pos)
            if (auto* player = table.FindAt(pos)) roles.push_back(player->RoleId());
        ASSERT_FALSE(roles.empty());
        table.TakeMeld(0, {49, 50, 51, 52, 53, 54, 55, 56, 57}, roles[0]);
        // With a single rival at the table, front and back are the same player.
        table.TakeMeld(1, {24, 40, 56 + 128, 72 + 128}, roles.back());
        // Joker 129 stands for 75 and closes the gap between 74 and 76.
        table.TakeMeld(2, {74, as(129, 75), 76}, Role());
        table.isMyFirstTurn = false;
        // The turn comes before the hints and the selection: it clears mHasLaid, which would leave
        // the hints empty, and GetTargets finds nothing outside the player's own turn.
        table.SetTurn(Role());
        table.FreshHints();
        table.mSelected = {1};
        show("c_lit");
        Click("tabItem_2/frame");
        See(.5);
        Shoot("d_jokers");
        Click("selPage_tr/panel_tr/close_tr");
        // Closing the choice without picking must leave the turn open.
        EXPECT_TRUE(table.CanPlay());
        table.mBoomNums = 4;
        Tell(eMsg::eTableShowFresh, MeldNews{1, 3});
        See(2.1);
        Click("popNode_tr");
        See(.2);
        Shoot("e_boom");
        Click("boomTipNode_tr");
        table.AskToFold();
        // The two seconds here lie within the six that a question lasts, so the fold is still
        // pending in the picture.
        show("e_fold");
        table.EndAsk();
        table.GetSelf()->mState = MalayRyPlayerData::eOut;
        table.mSettlement = nullptr;
        UIManager::Instance()->OpenView("malayRyJiesuanResult_view");
        show("f_out");
        Click("btnStay_tr");
        See(.5);
        // Set before Begin, which gives a watcher no cards and the others a full deal.
        table.GetSelf()->mPlayer->mutable_info()->set_iswatcher(true);
        table.mView->mBanner.Hide();
        table.Begin({}, 20);
        table.SetTurn(roles[0]);
        table.TakeMeld(0, {74, 75, 76}, roles[0]);
        show("g_watcher");
        table.GetSelf()->mPlayer->mutable_info()->set_iswatcher(false);
    }
};

class MalayLook : public testing::TestWithParam<LookShape> {};

TEST_P(MalayLook, ARoundAndTheWayOut) {
    SeenMalay(GetParam()).PlayARound();
}
TEST_P(MalayLook, ATableForThree) {
    SeenMalay(GetParam()).SeeATableForThree();
}
INSTANTIATE_TEST_SUITE_P(EveryShape, MalayLook, EveryShape());

}  // namespace
}  // namespace cr
