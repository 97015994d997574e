// Rummy 500, as people play it: from its tile to a round won by going out, and the same after the client has died on
// the way; then a match for two is begun and left.
#include "road.h"

namespace cr {
namespace {

class Rummy500Road : public Road {
protected:
    Rummy500Road() : Road(standin::Host::eByHand) {}

    void Leave() {
        me.Click("btnMenu_tr");
        me.Pass(.5);
        me.Click("btnBack_tr");
        me.Pass(.5);
        if (me.Sees("comPopWindow_view")) me.Click("btnSure_tr");
        ASSERT_TRUE(me.Comes("lobby_view_v2"));
    }
    void LayAHint() { me.LayAHint("hintBtn_tr", "targets_tr/meld{}", 19); }

    Player me{*this};
};

TEST_F(Rummy500Road, ARoundIsWonAlsoWhenTheClientDies) {
    me.LogIn();
    servers->Control("crowd 3");
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        servers->Control("luck");
        me.SitDown("lobbyItem_persian(Clone)", "rummy500_view");
        ASSERT_TRUE(me.Comes("pickCardAreaTip_img"));
        me.Click("pilecard_tr");
        ASSERT_TRUE(me.Until([&] {
            LayAHint();
            return me.Do("tree melds_tr").find("rummy500_card") != std::string::npos;
        }));
        if (dies) {
            ASSERT_TRUE(me.DiesAndReturns("rummy500_view"));
            ASSERT_TRUE(me.Comes("HandCards_tr/rummy500_card(Clone)"));
        }
        ASSERT_TRUE(me.Until([&] { return LayAHint(), !GetTruth(me.role).isPlaying; }));
        ASSERT_TRUE(me.Catches([&] { return me.Sees("ry500jiesuan_view"); })) << "before the next round begins";
        EXPECT_TRUE(me.Sees("SingleItem0_tr/result") || me.Sees("SingleItem1_tr/result") ||
                    me.Sees("SingleItem2_tr/result") || me.Sees("SingleItem3_tr/result"));
        EXPECT_TRUE(me.Catches([&] { return me.Reads("You won the round!"); }));
        me.Click("constNode/btnClose_tr");
        me.Pass(.5);
        Leave();
    }
    me.SitDown("lobbyItem_rummy500(Clone)", "rummy500_view");
    ASSERT_TRUE(me.Comes("card_tips_tr"));
    Leave();
}

}  // namespace
}  // namespace cr
