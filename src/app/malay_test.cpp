// Malay rummy, as people play it: from its tile to a round won, and the same after the client has died on the way; once
// at a table for four, once for three.
#include "road.h"

namespace cr {
namespace {

class MalayRoad : public Road {
protected:
    MalayRoad() : Road(standin::Host::eByHand) {}

    void LayAHint() {
        me.LayAHint("btnHint_tr", "tabItem_{}/frame", 24);
        me.Tap("selItem_0");
    }

    Player me{*this};
};

TEST_F(MalayRoad, ARoundIsWonAlsoWhenTheClientDies) {
    me.LogIn();
    servers->Control("crowd 3");
    servers->Control("pace 3");
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        servers->Control("luck");
        me.SitDown(dies ? "lobbyItem_malay3(Clone)" : "lobbyItem_malay4(Clone)", "malayRy_view");
        ASSERT_TRUE(me.Until([&] {
            if (me.Sees("btnHint_tr")) LayAHint();
            return me.Do("tree cardsArea_tr").find("malayRy_card") != std::string::npos;
        }));
        if (dies) {
            ASSERT_TRUE(me.DiesAndReturns("malayRy_view"));
            ASSERT_TRUE(me.Comes("handCardsArea_tr/malayRy_card(Clone)"));
        }
        ASSERT_TRUE(me.Until([&] { return LayAHint(), !GetTruth(me.role).isPlaying; }));
        ASSERT_TRUE(me.Catches([&] { return me.Sees("malayRyJiesuan_view"); })) << "before the next round begins";
        EXPECT_TRUE(me.Catches([&] { return me.Reads("You won the round!"); }));
        EXPECT_EQ(me.Sees("SingleItem3_tr"), !dies);
        me.Click("constNode/btnExit_tr");
        ASSERT_TRUE(me.Comes("lobby_view_v2"));
    }
}

}  // namespace
}  // namespace cr
