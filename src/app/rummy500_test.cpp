// Rummy 500, as people play it: from its tile to a round won by going out, and the same after the client has died on
// the way; then a match for two is begun and left.
#include "road.h"

namespace cr {
namespace {

class Rummy500Road : public Road {
protected:
    void Open(const char* view) {
        client = Start({"--guest", "--size", "640x360"});
        Expect(fmt::format("wait {} 50", view));
    }
    void SitDown(const char* tile) {
        Do("advance 1");
        ASSERT_TRUE(Until([&] {
            if (Sees("stake_0")) return true;
            if (!Do(fmt::format("click {}(Clone)", tile)).empty()) {  // one of the last, and a prize may lie over it
                for (auto* word : {"press 560 180", "drag 60 180 0.3", "release"}) Do(word);
                Do("advance 1");
            }
            return false;
        }));
        Do("advance 1");
        Expect("click stake_0");
        Expect("wait rummy500_view 20");
    }
    void Leave() {
        Expect("click btnMenu_tr");
        Do("advance 0.5");
        Expect("click btnBack_tr");
        Do("advance 0.5");
        if (Sees("comPopWindow_view")) Expect("click btnSure_tr");
        Expect("wait lobby_view_v2 20");
    }
    /// What the hint shows goes where it is lit.
    void LayAHint() {
        Do("click hintBtn_tr");
        Do("advance 0.4");
        for (int slot : {18, 0, 1, 2, 3, 4, 5})
            if (Do(fmt::format("click targets_tr/meld{}", slot)).empty()) break;
        Do("advance 0.4");
    }
};

TEST_F(Rummy500Road, ARoundIsWonAlsoWhenTheClientDies) {
    Open("lobby_view_v2");
    servers->Control("crowd 3");
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        servers->Control("pace 3");
        servers->Control("luck");
        SitDown("lobbyItem_persian");
        ASSERT_TRUE(Until([&] { return Sees("pickCardAreaTip_img"); }));
        Expect("click pilecard_tr");
        ASSERT_TRUE(Until([&] {
            LayAHint();
            return Do("tree melds_tr").find("rummy500_card") != std::string::npos;
        }));
        servers->Control("pace 0.3");  // however slow the client, its result comes before the next round
        if (dies) {
            client->Kill();
            Open("rummy500_view");
            ASSERT_TRUE(Until([&] { return Sees("HandCards_tr/rummy500_card(Clone)"); }));
        }
        ASSERT_TRUE(Until([&] {
            if (!Sees("ry500jiesuan_view")) LayAHint();
            return Sees("ry500jiesuan_view");
        }));
        EXPECT_TRUE(Sees("SingleItem0_tr/result") || Sees("SingleItem1_tr/result") || Sees("SingleItem2_tr/result") ||
                    Sees("SingleItem3_tr/result"));
        EXPECT_EQ(Do("wait text \"You won!\" 5"), "");
        Expect("click constNode/btnClose_tr");
        Do("advance 0.5");
        Leave();
    }
    SitDown("lobbyItem_rummy500");
    ASSERT_TRUE(Until([&] { return Sees("card_tips_tr"); }));
    Leave();
}

}  // namespace
}  // namespace cr
