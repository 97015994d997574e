// The one table that never waits, as people come to it: with two taps, and away again while their bets lie there.
#include "road.h"

namespace cr {
namespace {

TEST_F(Road, FromTheLobbyToABetAndBack) {
    const auto client = Start({"--guest", "--size", "640x360"});
    auto expect = [&](const std::string& command) { EXPECT_EQ(client->Do(command), "") << command; };
    expect("wait lobby_view_v2 60");
    expect("advance 3");  // the curtain rises
    expect("click lobbyItem_redblue(Clone)");
    expect("wait red_black_view 60");
    expect("wait chips_tr/goldLevel0_tr 60");
    // The hands are dealt, and the clock runs.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90);
    while (client->Do("wait text \"100\" 1").empty() && std::chrono::steady_clock::now() < end) {
        client->Do("click chips_tr/goldLevel1_tr");
        client->Do("click desktop/blueArea_tr");
        if (client->Do("tree SelfBlue_tr/selfBlueCoin_txt").find("\"0\"") == std::string::npos) break;
    }
    EXPECT_EQ(client->Do("tree SelfBlue_tr/selfBlueCoin_txt").find("\"0\""), std::string::npos);

    expect("click rightTopNode/btnMenu_tr");
    expect("click Down_tr/BtnClose_tr");
    expect("wait comPopWindow_view 60");
    expect("advance 1");
    expect("click comPopWindow_view/ViewNode_tr/btnSure_tr");
    expect("wait lobby_view_v2 60");
    EXPECT_NE(client->Do("tree red_black_view").find("no: "), std::string::npos);
}

}  // namespace
}  // namespace cr
