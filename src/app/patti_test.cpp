// Teen Patti, as people play it: a round won by a show, one because all packed, and both once more after the client has
// died on the way.
#include "road.h"

namespace cr {
namespace {

class PattiRoad : public Road {
protected:
    void Open() {
        client = Start({"--guest", "--size", "640x360"});
        Expect(isSeated ? "wait teenPatti_view 40" : "wait lobby_view_v2 40");
    }
    void SitDown() {
        Do("advance 1");
        Expect("click lobbyItem_patti3(Clone)");
        Expect("wait stake_0 10");
        Do("advance 1");
        Expect("click stake_0");
        Expect("wait teenPatti_view 20");
        isSeated = true;
    }
    void Leave() {
        Expect("click btnMenu_tr");
        Do("advance 0.5");
        Expect("click btnBack_tr");
        Expect("wait lobby_view_v2 20");
        isSeated = false;
    }
    bool IsOver() {
        return Sees("head0_tr/0/state") || Sees("head1_tr/1/state") || Sees("head2_tr/2/state") ||
               Sees("head3_tr/3/state") || Sees("head4_tr/4/state");
    }

    bool isSeated = false;
};

TEST_F(PattiRoad, ShowAndPackAlsoWhenTheClientDies) {
    Open();
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        servers->Control("crowd 1");
        servers->Control("pace 3");
        servers->Control("luck");
        SitDown();
        // Blind at first, then with a look, to the show.
        ASSERT_TRUE(Until([&] { return Do("click cardGroup_0/btnSee").empty(); }));
        ASSERT_TRUE(Until([&] { return Sees("btnShow_tr") || IsOver(); }));
        if (dies) {
            client->Kill();
            Open();
        }
        ASSERT_TRUE(Until([&] { return Do("click btnShow_tr"), IsOver(); }));
        EXPECT_TRUE(Sees("head0_tr/0/state")) << "three aces";

        ASSERT_TRUE(Until([&] { return !IsOver(); })) << "the next round";
        ASSERT_TRUE(Until([&] { return Sees("BtnPack_tr") || IsOver(); }));
        if (dies) {
            client->Kill();
            Open();
        }
        ASSERT_TRUE(Until([&] { return Do("click BtnPack_tr"), IsOver(); }));
        Leave();
    }
}

}  // namespace
}  // namespace cr
