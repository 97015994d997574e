// Hold'em as people come to it: with two taps, through hands won and lost, and away again.
#include "road.h"

namespace cr {
namespace {

class Poker : public Road {
protected:
    Poker() : Road(standin::Host::eByHand) { me.LogIn(); }
    /// A busy machine answers so late that the player may choose again.
    ~Poker() override { ExpectNoErrors("CMD_S2C_GAME_RAISE:135"); }

    void Enter() { me.SitDown("lobbyItem_texas(Clone)", "poker_view"); }
    /// Checks, calls, or puts everything in.
    void Stay() {
        for (auto* button :
             {"actions_tr/check_tr/btnroot", "actions_tr/call_tr/btnroot", "actions_tr/allIn_tr/btnroot"})
            if (me.Sees(button) && me.Tap(button)) return;
    }
    void RaiseAll() {
        if (!IsMyTurn()) return;
        me.Do("advance 0.7");  // the buttons come up
        if (me.Tap("actions_tr/add_tr/btnroot")) {
            me.Do("advance 1.1");  // the bets unfold
            me.Tap("AllInBtn_tr");
            me.Tap("confire_tr");
        }
        Stay();
    }
    bool IsMyTurn() { return me.Sees("actions_tr/fold_tr"); }
    /// Stays in until an own turn that fits. There the servers' time stands: nothing comes between the taps.
    template <class F>
    [[nodiscard]] bool StandsAtTurn(F fits) {
        me.stands = false;
        return me.stands = me.Until([&] {
            if (!IsMyTurn()) return false;
            me.Do("advance 2");  // the cards and what is said of them
            if (fits()) return true;
            Stay();
            return false;
        });
    }
    bool Shows(const std::string& path, const char* text) {
        return me.Do("tree " + path).find(text) != std::string::npos;
    }
    std::string GetRaise() { return me.Do("tree AddBetShow_txt"); }
    bool HasWon() { return me.Sees("head0_tr/head/win"); }
    /// As long as the next hand isn't dealt.
    bool IsDealt() { return me.Sees("deal0_tr/dealCard1/card1_tr") && !me.Sees("SettleResult/group/settleCard0_tr"); }

    Player me{*this};
};

TEST_F(Poker, HandsWonByCardsAndByNerveAlthoughTheClientDied) {
    servers->Control("crowd 1");  // one alone gives up sooner
    servers->Control("luck 999");
    Enter();
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        auto comeBack = [&] {
            if (!dies) return;
            ASSERT_TRUE(me.DiesAndReturns("poker_view")) << "back while the hand waits";
            ASSERT_TRUE(me.Until([&] { return IsDealt(); }));
        };
        ASSERT_TRUE(me.Until([&] { return !HasWon() && IsDealt(); }));
        comeBack();
        ASSERT_TRUE(me.Until([&] { return Stay(), HasWon() && me.Sees("settleCard0_tr"); })) << "a show-down";

        // Everything, again and again: sooner or later nobody dares.
        ASSERT_TRUE(me.Until([&] { return !HasWon() && IsDealt(); }));
        comeBack();
        ASSERT_TRUE(me.Until([&] { return RaiseAll(), HasWon() && !me.Sees("settleCard0_tr"); }));
    }

    ASSERT_TRUE(me.Until([&] {
        if (me.Sees("lobby_view_v2")) return true;
        if (!me.Tap("btnSure_tr")) me.Do("key back");
        return false;
    }));
    EXPECT_TRUE(me.Until([&] { return !GetTruth(me.role).table; }));
}

/// Everything that the table offers, as a player comes across it.
TEST_F(Poker, ANewcomerTriesEveryButton) {
    servers->Control("luck 999");  // whatever is called, the chips last
    Enter();

    // The own money, and how it comes to the table.
    ASSERT_TRUE(StandsAtTurn([] { return true; }));
    me.Click("commonBtns_tr/selfcoin");
    EXPECT_TRUE(Shows("AutoBuy_tr", "5/10"));
    EXPECT_TRUE(Shows("AutoBuy_tr", "1,000"));
    for (const bool fillsUp : {false, true}) {
        EXPECT_TRUE(me.Tap("AutoBuy_tr"));
        ASSERT_TRUE(me.Until([&] { return me.Sees("AutoBuyIn_tr/tick") == fillsUp; }));
        if (!fillsUp) me.Do("wait nothing 0.9");  // quicker taps are taken for one
    }
    EXPECT_TRUE(me.Tap("commonBtns_tr/selfcoin"));
    EXPECT_FALSE(me.Sees("AutoBuy_tr"));

    // The aces are named. A choice made early is carried out.
    ASSERT_TRUE(StandsAtTurn(
        [&] { return me.Sees("RatioTexasTypeShow_tr") && Shows("RatioTexasTypeShow_tr", "Four of a kind"); }));
    me.stands = false;
    ASSERT_TRUE(me.Until([&] {
        Stay();
        if (me.Sees("predicAnyCall_tr")) me.Do("advance 0.7");  // it comes up
        return me.Tap("predicAnyCall_tr/btnroot") && me.Sees("predicAnyCallChoose_tr");
    }));
    ASSERT_TRUE(me.Until([&] { return !me.Sees("predicAnyCallChoose_tr"); }));
    EXPECT_TRUE(me.Catches([&] { return !IsMyTurn(); })) << "the choice was made";

    // A raise: its amount by the slider, by its ends, and by the pot.
    ASSERT_TRUE(StandsAtTurn([&] {
        Truth truth = GetTruth(me.role);
        const int64_t least = truth.more["most"] + truth.more["raise"];
        return me.Sees("actions_tr/add_tr") && truth.money[me.role] > least + 100;  // room for the slider
    }));
    // Twice, quickly: the sum that has come up under the finger is not bet unread.
    const std::string button = me.ReadNode("actions_tr/add_tr");
    int x = 0, y = 0;
    ASSERT_EQ(std::sscanf(button.c_str(), "add_tr @%d %d", &x, &y), 2) << button;
    for (int tap = 0; tap < 2; ++tap) EXPECT_TRUE(me.Tap(fmt::format("{} {}", x, y)));
    me.Do("advance 0.3");
    ASSERT_TRUE(me.Sees("addCoinRoot_tr"));
    const std::string least = GetRaise();
    me.Do("press handle_img");
    me.Do("drag slider1_txt 0.3");
    me.Do("release");
    const std::string half = GetRaise();
    EXPECT_NE(half, least);
    me.Do("advance 0.5");  // "All-in" comes up last
    EXPECT_TRUE(me.Tap("addCoinRoot_tr/AllInBtn_tr"));
    const std::string all = GetRaise();
    EXPECT_NE(all, half);
    EXPECT_TRUE(me.Tap("addCoinRoot_tr/subBtn_tr"));
    EXPECT_NE(GetRaise(), all);
    EXPECT_TRUE(me.Tap("addCoinRoot_tr/addBtn_tr"));
    EXPECT_EQ(GetRaise(), all);
    EXPECT_TRUE(me.Tap("confire_tr"));
    // Said last in the last street, it ends the hand at once.
    ASSERT_TRUE(me.Until([&] { return me.Sees("head0_tr/head/allIn") || HasWon(); }));
    EXPECT_FALSE(me.Sees("addCoinRoot_tr"));

    // The chances, in one of the next hands: four aces have none to get better.
    servers->Control("luck 0");
    ASSERT_TRUE(StandsAtTurn([&] { return me.Sees("ratioShowBtn_tr"); }));
    me.Click("ratioShowBtn_tr/root");
    EXPECT_TRUE(Shows("ratioResultShow_tr", "%"));
    me.Do("advance 0.5");  // two quick taps would be one double click
    EXPECT_TRUE(me.Tap("ratioShowBtn_tr/root"));
    EXPECT_FALSE(me.Sees("ratioResultShow_tr"));

    EXPECT_TRUE(me.Tap("btnMenu_tr"));
    me.Do("advance 0.5");
    EXPECT_TRUE(me.Tap("BtnClose_tr"));
    ASSERT_TRUE(me.Until([&] { return me.Tap("btnSure_tr"), me.Sees("lobby_view_v2"); }));
}

}  // namespace
}  // namespace cr
