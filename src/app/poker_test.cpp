// Hold'em as people come to it: with two taps, through hands won and lost, and away again.
#include "road.h"

namespace cr {
namespace {

/// The servers' time passes only with the player's, so that a slow machine loses no turn.
class Poker : public Road {
protected:
    Poker() : Road(standin::Host::eByHand) {
        client = Start({"--guest", "--size", "640x360"});
        EXPECT_TRUE(Comes("lobby_view_v2"));
    }
    /// A busy machine answers so late that the player may choose again.
    ~Poker() override { ExpectNoErrors("CMD_S2C_GAME_RAISE:135"); }
    bool Click(const std::string& path) { return client->Do("click " + path).empty(); }
    /// Gives up after 60 seconds of the machine's time and several hands: some wait for good luck.
    template <class F>
    [[nodiscard]] bool Until(F holds) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        for (int passes = 0; !holds(); ++passes) {
            if (passes > 2000 && std::chrono::steady_clock::now() > end) return false;
            client->Do("advance 0.2");
            servers->GetHost().Advance(0.2);
        }
        return true;
    }
    [[nodiscard]] bool Comes(const std::string& path) {
        return Until([&] { return Sees(path); });
    }
    void Enter() {
        ASSERT_TRUE(Until([&] {
            if (Sees("stake_0")) return true;
            if (!Click("lobbyItem_texas(Clone)"))  // it stands further right
                for (auto* word : {"press 500 190", "drag 100 190 0.4", "release"}) client->Do(word);
            return false;
        }));
        client->Do("advance 0.5");  // the panel stands
        EXPECT_TRUE(Click("stake_0"));
        ASSERT_TRUE(Comes("poker_view"));
    }
    /// Checks, calls, or puts everything in.
    void Stay() {
        for (auto* button :
             {"actions_tr/check_tr/btnroot", "actions_tr/call_tr/btnroot", "actions_tr/allIn_tr/btnroot"})
            if (Sees(button) && Click(button)) return;
    }
    void RaiseAll() {
        if (Sees("actions_tr/add_tr/btnroot") && Click("actions_tr/add_tr/btnroot")) {
            client->Do("advance 0.2");
            Click("AllInBtn_tr");
            Click("confire_tr");
        }
        Stay();
    }
    bool IsMyTurn() { return Sees("actions_tr/fold_tr"); }
    bool Shows(const std::string& path, const char* text) {
        return client->Do("tree " + path).find(text) != std::string::npos;
    }
    std::string GetRaise() { return client->Do("tree AddBetShow_txt"); }
    bool HasWon() { return Sees("head0_tr/head/win"); }
    /// As long as the next hand isn't dealt.
    bool IsDealt() { return Sees("deal0_tr/dealCard1/card1_tr") && !Sees("SettleResult/group/settleCard0_tr"); }
};

TEST_F(Poker, HandsWonByCardsAndByNerveAlthoughTheClientDied) {
    servers->Control("crowd 1");  // one alone gives up sooner
    Enter();
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        auto comeBack = [&] {
            if (!dies) return;
            client->Kill();
            client = Start({"--guest", "--size", "640x360"});
            ASSERT_TRUE(Road::Until([&] { return Sees("poker_view"); })) << "back while the hand waits";
            ASSERT_TRUE(Until([&] { return IsDealt(); }));
        };
        servers->Control("luck 1");
        ASSERT_TRUE(Until([&] { return !HasWon() && IsDealt(); }));
        comeBack();
        ASSERT_TRUE(Until([&] { return Stay(), HasWon() && Sees("settleCard0_tr"); })) << "a show-down";

        // Everything, again and again: sooner or later nobody dares.
        ASSERT_TRUE(Until([&] { return !HasWon() && IsDealt(); }));
        comeBack();
        ASSERT_TRUE(Until([&] { return RaiseAll(), HasWon() && !Sees("settleCard0_tr"); }));
    }

    ASSERT_TRUE(Until([&] {
        if (Sees("lobby_view_v2")) return true;
        if (!Click("btnSure_tr")) client->Do("key back");
        return false;
    }));
    size_t tables = 1;
    EXPECT_TRUE(Until([&] {
        servers->GetHost().Do([&] { tables = servers->GetTables().GetTruth().size(); });
        return !tables;
    }));
}

/// Everything that the table offers, as a player comes across it.
TEST_F(Poker, ANewcomerTriesEveryButton) {
    Enter();
    servers->Control("luck 1");

    // The own money, and how it comes to the table.
    ASSERT_TRUE(Until([&] { return Sees("selfcoin") && Click("commonBtns_tr/selfcoin") && Sees("AutoBuy_tr"); }));
    EXPECT_TRUE(Shows("AutoBuy_tr", "5/10"));
    EXPECT_TRUE(Shows("AutoBuy_tr", "1,000"));
    const bool fillsUp = Sees("AutoBuyIn_tr/tick");
    EXPECT_TRUE(Click("AutoBuy_tr"));
    ASSERT_TRUE(Until([&] { return Sees("AutoBuyIn_tr/tick") != fillsUp; }));
    EXPECT_TRUE(Click("commonBtns_tr/selfcoin"));
    EXPECT_FALSE(Sees("AutoBuy_tr"));

    // Two aces are named. A choice made early is carried out.
    ASSERT_TRUE(Until([&] { return Sees("RatioTexasTypeShow_tr") || IsMyTurn(); }));
    ASSERT_TRUE(Until([&] {
        Stay();
        return Sees("RatioTexasTypeShow_tr") && Shows("RatioTexasTypeShow_tr", "Four of a kind");
    }));
    ASSERT_TRUE(Until([&] {
        if (IsMyTurn()) Stay();
        return Click("predicAnyCall_tr/btnroot") && Sees("predicAnyCallChoose_tr");
    }));
    ASSERT_TRUE(Until([&] {
        EXPECT_FALSE(IsMyTurn()) << "the choice was made";
        return !Sees("predicAnyCallChoose_tr");
    }));

    // A raise: its amount by the slider, by its ends, and by the pot.
    ASSERT_TRUE(Until([&] {
        if (Click("actions_tr/add_tr/btnroot")) return true;
        Stay();
        return false;
    }));
    client->Do("advance 0.3");
    const std::string least = GetRaise();
    client->Do("press handle_img");
    client->Do("drag slider1_txt 0.3");
    client->Do("release");
    const std::string half = GetRaise();
    EXPECT_NE(half, least);
    EXPECT_TRUE(Click("addCoinRoot_tr/AllInBtn_tr"));
    const std::string all = GetRaise();
    EXPECT_NE(all, half);
    EXPECT_TRUE(Click("addCoinRoot_tr/subBtn_tr"));
    EXPECT_NE(GetRaise(), all);
    EXPECT_TRUE(Click("addCoinRoot_tr/addBtn_tr"));
    EXPECT_EQ(GetRaise(), all);
    EXPECT_TRUE(Click("confire_tr"));
    // Said last in the last street, it ends the hand at once.
    ASSERT_TRUE(Until([&] { return Sees("head0_tr/head/allIn") || HasWon(); }));
    EXPECT_FALSE(Sees("addCoinRoot_tr"));

    // The chances, in one of the next hands.
    ASSERT_TRUE(Until([&] {
        if (Click("ratioShowBtn_tr/root")) return true;
        Stay();
        return false;
    }));
    EXPECT_TRUE(Shows("ratioResultShow_tr", "%"));
    EXPECT_TRUE(Click("ratioShowBtn_tr/root"));
    EXPECT_FALSE(Sees("ratioResultShow_tr"));

    EXPECT_TRUE(Click("btnMenu_tr"));
    client->Do("advance 0.5");
    EXPECT_TRUE(Click("BtnClose_tr"));
    ASSERT_TRUE(Until([&] { return Click("btnSure_tr"), Sees("lobby_view_v2"); }));
}

}  // namespace
}  // namespace cr
