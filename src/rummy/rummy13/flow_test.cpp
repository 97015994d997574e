#include <gmock/gmock.h>

#include "rummy/rummy13/flow_rig.h"
#include "rummy/rummy13/stages.h"

namespace cr {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::UnorderedElementsAreArray;

using FlowTest = FlowRig;

TEST_F(FlowTest, FromTheLobbyToAHandAndBack) {
    EnterTable();
    EXPECT_TRUE(GameLobby::InGame());
    EXPECT_EQ(IGameData::Get(), &Flow());
    EXPECT_EQ(Flow().GetPlayerCount(), 3);
    Deal();
    EXPECT_THAT(Cards(), UnorderedElementsAreArray(Hand()));
    EXPECT_THAT(Flow().OriCards(), UnorderedElementsAreArray(Hand()));
    EXPECT_EQ(Flow().GetTurnTime(), 20);
    EXPECT_EQ(Flow().GetBankerPosId(), 1);
    EXPECT_EQ(Flow().GetGoldFromPoint(20), 200);

    Flow().QuitGame();
    EXPECT_FALSE(GameLobby::InGame());
    EXPECT_EQ(IGameData::Get(), nullptr);
    EXPECT_TRUE(IsOpen("lobby_view_v2"));
    EXPECT_TRUE(mTold.ends_with("1074 "));
}

}  // namespace
}  // namespace cr
