// Teen Patti, as people play it: with a show, with nerve, side shows, as a watcher, and once more after the client has
// died on the way.
#include "road.h"

namespace cr {
namespace {

class PattiRoad : public Road {
protected:
    PattiRoad() : Road(standin::Host::eByHand) {}

    struct Player : Road::Player {
        using Road::Player::Player;
        void Die() { ASSERT_TRUE(DiesAndReturns("teenPatti_view")); }
        /// The game's page, and there the kind of table.
        void SitDown(const char* kind = "") {
            ASSERT_TRUE(Until([&] { return Tap("\"lobbyItem_patti3(Clone)\""), Sees("stake_0"); }));
            Pass(1);  // the panel stands
            if (*kind) {
                Click(kind);
                Pass(1);
            }
            const char* stake = kind == std::string("TabGem_tr") ? "stake_6" : "stake_0";
            ASSERT_TRUE(Comes(stake));
            Click(stake);
            ASSERT_TRUE(Comes("teenPatti_view"));
        }
        void Leave() {
            ASSERT_TRUE(Until([&] {
                return Sees("lobby_view_v2") || (Tap("btnMenu_tr"), Tap("btnBack_tr"), Tap("btnSure_tr"), false);
            }));
            EXPECT_TRUE(Until([&] { return !trial.GetTruth(role).table; })) << "the server was told";
        }

        bool IsMyTurn() { return Sees("operatorNode_tr"); }
        /// Of the own hand, once it is open.
        std::string GetHandName() {
            for (const std::string plate : {"handType", "resultTypeNode"})
                if (const std::string path = "cardGroup_0/" + plate; Sees(path))
                    return ReadText(path + (plate == "handType" ? "/type" : "/result"));
            return "";
        }
        int GetWinner() {
            for (int seat = 0; seat < 5; ++seat)
                if (Sees(fmt::format("head{0}_tr/{0}/state", seat))) return seat;
            return -1;
        }
        [[nodiscard]] bool SeesAWinner() {
            return Catches([&] { return GetWinner() >= 0; });
        }
        /// Does it again and again, until the round is over.
        template <class F>
        [[nodiscard]] bool EndsTheRound(F act) {
            return Until([&] { return act(), !trial.GetTruth(role).isPlaying; }) && SeesAWinner();
        }
        /// Nobody has shown a card: all others have packed.
        bool HasWonByNerve() {
            if (GetWinner()) return false;
            for (int seat = 1; seat < 5; ++seat)
                if (Sees(fmt::format("head{0}_tr/{0}/plate", seat)) &&
                    !Sees(fmt::format("cardGroup_{}/stateLabel", seat)))
                    return false;
            return true;
        }
        void Bet(bool isRaising = false) {
            if (isRaising) Tap("btnAdd_tr");
            Tap("BtnBlind_tr");
        }
    };

    /// A busy machine answers so late that a tap comes twice: "not your turn".
    ~PattiRoad() override { ExpectNoErrors(":135"); }
};

TEST_F(PattiRoad, AShowIsWonAlsoWhenTheClientDies) {
    servers->Control("crowd 1");
    servers->Control("luck 999");  // the rival may pack before the own turn comes
    Player a{*this, "a"};
    a.LogIn();
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        a.SitDown(dies ? "TabGem_tr" : "");
        ASSERT_TRUE(a.Until([&] { return a.IsMyTurn(); }));
        a.Click("cardGroup_0/btnSee");
        ASSERT_TRUE(a.Catches([&] { return a.GetHandName() == "Trail"; }));
        if (dies) {
            a.Die();
            EXPECT_TRUE(a.Catches([&] { return a.GetHandName() == "Trail"; })) << "the cards lie open again";
        }
        // Whoever sits there may pack before it comes to that.
        ASSERT_TRUE(a.EndsTheRound([&] { a.Tap("btnShow_tr"); }));
        EXPECT_EQ(a.GetWinner(), 0) << "three aces";
        a.Leave();
    }
}

/// Two friends: one has the nerve, the other packs.
TEST_F(PattiRoad, AllPackAlsoWhenTheClientDies) {
    servers->Control("crowd 0");
    servers->Control("pace 2");
    Player me{*this, "me"}, rival{*this, "rival"};
    me.LogIn();
    rival.LogIn();
    me.SitDown();
    rival.SitDown();
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        const int64_t before = GetTruth(me.role).money.at(me.role);
        ASSERT_TRUE(me.Until([&] {
            if (rival.IsMyTurn()) rival.Bet();
            return me.IsMyTurn();
        }));
        me.Pass(0.5);  // the buttons come up
        const std::string stake = me.ReadText("chipContent_txt");
        EXPECT_TRUE(me.Tap("btnAdd_tr"));
        EXPECT_EQ(std::stoi(me.ReadText("chipContent_txt")), 2 * std::stoi(stake));
        EXPECT_TRUE(me.Tap("BtnBlind_tr"));
        if (dies) me.Die();
        ASSERT_TRUE(me.Until([&] {
            if (me.IsMyTurn()) me.Bet();  // the server may not have heard it before
            return rival.IsMyTurn();
        }));
        ASSERT_TRUE(rival.EndsTheRound([&] { rival.Tap("BtnPack_tr"); }));
        ASSERT_TRUE(me.SeesAWinner());
        EXPECT_TRUE(me.HasWonByNerve());
        EXPECT_GT(GetTruth(me.role).money.at(me.role), before);
        ASSERT_TRUE(me.Until([&] { return me.GetWinner() < 0 && rival.GetWinner() < 0; })) << "the next round";
    }
    rival.Leave();
    me.Leave();
}

TEST_F(PattiRoad, SideShowsAndAWatcher) {
    servers->Control("crowd 2");
    servers->Control("pace 3");
    Player a{*this, "a"}, b{*this, "b"};
    a.LogIn();
    b.LogIn();
    a.SitDown();
    // Asks whenever it is possible, and agrees when asked, round after round.
    bool hasAsked = false, wasAsked = false;
    auto play = [&] {
        if (a.Sees("cardGroup_0/btnSee")) a.Tap("cardGroup_0/btnSee");
        if (a.Sees("affirmThanCard_tr")) {
            wasAsked = true;
            EXPECT_TRUE(a.Tap("btn_yes_tr"));
            EXPECT_TRUE(a.Until([&] { return !a.Sees("affirmThanCard_tr"); }));
        }
        if (a.IsMyTurn()) {
            a.Tap("btnShow_tr");
            for (int i = 0; i < 5 && !hasAsked; ++i) {
                a.Do("advance 0.1");
                hasAsked = a.Sees("ThanCardTipsItem/sideShow");
            }
            a.Bet();
        }
        return hasAsked && wasAsked;
    };
    // However long the machine takes for them.
    for (int round = 1; round <= 200 && !(hasAsked && wasAsked); ++round)
        ASSERT_TRUE(a.Until([&] { return play() || GetTruth(a.role).round > round; })) << round;
    ASSERT_TRUE(hasAsked && wasAsked) << hasAsked << wasAsked;

    // Who comes while they play sees it, and joins the next round.
    servers->Control("pace 1");
    ASSERT_TRUE(a.Until([&] { return a.IsMyTurn() && GetTruth(a.role).isPlaying; }));
    b.stands = true;  // else the round could end meanwhile
    b.SitDown();
    EXPECT_TRUE(b.Until([&] { return GetTruth(a.role).table == GetTruth(b.role).table; }));
    ASSERT_TRUE(b.Comes("btn_wait"));
    b.Click("btn_wait");
    b.stands = false;
    ASSERT_TRUE(b.Until([&] { return a.Tap("BtnPack_tr"), b.Sees("cardGroup_0/btnSee"); }));
    b.Leave();
    a.Leave();
}

}  // namespace
}  // namespace cr
