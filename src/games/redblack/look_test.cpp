/*
 * Plays the table as a player would, in each shape of screen, and takes pictures on the way.
 * PlayRounds goes through one round, from entry to bets, talk, result and trend, then leaves,
 * comes back for a bet, leaves and enters once more. It waits on the round's data at the turning
 * points and for fixed times in between, so a change in how long an animation takes also changes
 * what the pictures show.
 */
#include "contracts/game_table.pb.h"
#include "engine/canvas.h"
#include "engine/text.h"
#include "games/redblack/entries.h"
#include "games/redblack/red_black_data.h"
#include "games/redblack/red_black_view.h"
#include "lobby/entry_util.h"
#include "table/look_rig.h"

namespace cr {
namespace {

using Data = RedBlackFightData;

/// A player who sees the table, and presses what is on it.
class SeenTable : public SeenRig<Data> {
public:
    explicit SeenTable(const LookShape& shape) : SeenRig(shape, RegistRedBlack, "red_black_view") {}
    bool IsAtTable() const override { return NetMgr::Instance()->isInGame(); }

    // Returns void, as the ASSERT macros need it. A failed one ends only this method, which is the
    // last thing the test calls.
    void PlayRounds() {
        all.Control("luck 1 " + Role());
        ASSERT_TRUE(GinEntryUtil::enterRedBlack());
        ASSERT_TRUE(SeesUntil([] { return Data::mShowData && Data::Get()->mView; }));
        See(.3);
        Shoot("1come");
        ASSERT_TRUE(SeesUntil([] { return Data::Get()->mBetEndTime; }));
        See(1.3);
        Shoot("2versus");
        See(1.1);
        Shoot("3deal");
        ASSERT_TRUE(SeesUntil([] { return Data::Get()->mIsBetting; }));
        See(1);
        Click("chips_tr/goldLevel2_tr");
        for (int i = 0; i < 3; ++i) {
            Click("desktop/redArea_tr");
            See(.1);
        }
        Click("desktop/specalArea_tr");
        // Through the numbers on it.
        const Vec2 total = WorldToScreen(Data::Get()->mView->GetNode(),
                                         Data::Get()->mView->mTotalCoins[eRBRed]->GetNode()->GetPosition());
        Click(total);
        See(3);
        // Five chips of 500: three clicks and the one through the numbers make 2,000 on red, and
        // the special area has the fifth. If the numbers caught the click, red would have 1,500.
        EXPECT_EQ(Data::Get()->mSelfTotalBetCoin(), 2500);
        EXPECT_EQ(Data::Get()->mView->mSelfCoins[eRBRed]->GetText(), "2,000");
        Shoot("4bets");
        // The own seat speaks too. The messages go in at HandleMsg, as if they had come over the
        // net.
        for (size_t seat = 0; seat < Data::kOthers; ++seat) {
            gin::game::RoomChat chat;
            chat.set_id(Data::Get()->GetHeadId(seat));
            chat.set_messagecontext("Good luck!");
            NetMgr::Instance()->HandleMsg(S2CMsgData::Make(eMsgId::CMD_S2C_GAME_CHAT, *Encode(chat), 0, 0));
        }
        See(.8);
        Shoot("4talk");
        Click("head7_tr");
        See(1.5);
        Shoot("5players");
        Click("rb_list_view/Root_tr/close_tr");
        See(.5);
        Click("commonBtn_tr/btnsParent/rightTopNode/btnMenu_tr");
        See(.3);
        Click("commonBtn_tr/Down_tr/BtnClose_tr");
        See(.7);
        Shoot("5leave");
        // A bet is on the table, so leaving asks first; closing the question keeps the player in
        // the round.
        Click("comPopWindow_view/ViewNode_tr/btnClose_tr");
        See(.5);
        ASSERT_TRUE(SeesUntil([] { return Data::Get()->mIsClosed; }));
        See(.5);
        Shoot("6closed");
        ASSERT_TRUE(SeesUntil([] { return Data::Get()->mSettle != nullptr; }));
        See(1.2);
        Shoot("7banner");
        See(2);
        Shoot("8black");
        See(3);
        Shoot("9red");
        See(1.1);
        Shoot("a_light");
        See(2.7);
        Shoot("b_chips");
        See(1.8);
        Shoot("c_win");
        // Held, so that the old data stays alive and the new round's cannot have the same address.
        const auto round = Data::Get();
        ASSERT_TRUE(SeesUntil([&] { return Data::Get() != round; }));
        See(.4);
        Click("Top/trend_tr");
        See(.6);
        Shoot("d_trend");
        // What the player looks at stays open when the next round begins.
        EXPECT_TRUE(Node::FindInScene("UGUI/Root/trend_view"));
        Click("trend_view/Root_tr/close_tr");
        See(.3);
        Click("commonBtn_tr/btnsParent/rightTopNode/btnMenu_tr");
        See(.4);
        Shoot("e_menu");
        // No bet in the new round, so this time no question comes.
        Click("commonBtn_tr/Down_tr/BtnClose_tr");
        See(.3);
        EXPECT_FALSE(IsAtTable());

        // Back in the middle of the bets.
        ASSERT_TRUE(GinEntryUtil::enterRedBlack());
        ASSERT_TRUE(SeesUntil([] { return Data::Get()->mIsBetting; }));
        Click("desktop/redArea_tr");
        See(1);
        // Called directly, so no question comes although there is a bet.
        TableWeb::Leave(true);
        See(.5);
        ASSERT_TRUE(GinEntryUtil::enterRedBlack());
        ASSERT_TRUE(SeesUntil([] { return Data::mShowData && Data::Get()->mBetEndTime; }));
        See(2);
        Shoot("f_late");
        // To know when bets end is not enough to place one: they open with eRBBeginAniDown.
        EXPECT_FALSE(Data::Get()->mIsBetting);
    }
};

class RedBlackLook : public testing::TestWithParam<LookShape> {};

TEST_P(RedBlackLook, ARoundAndTheWayOut) {
    SeenTable(GetParam()).PlayRounds();
}
INSTANTIATE_TEST_SUITE_P(EveryShape, RedBlackLook, EveryShape());

}  // namespace
}  // namespace cr
