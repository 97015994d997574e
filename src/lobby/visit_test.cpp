#include "lobby/fake_table.h"
#include "lobby/game_lobby.h"
#include "net/net_test.h"

namespace cr {
namespace {

using enum Visit::eState;

class VisitTest : public NetTest {
protected:
    ~VisitTest() override { visit = {}; }
    Visit& visit = Visit::Get() = {};
};

TEST_F(VisitTest, WhatCannotFollowIsRefused) {
    const std::vector<Visit::eState> road{eAsked, eOffered, eEntering, eIn, eLinkLost, eIn, eLeaving, eFree};
    for (auto next : road) EXPECT_TRUE(visit.Go(next)) << next;
    EXPECT_NE(log.All().find("visit: link lost"), std::string::npos);
    for (auto never : {eEntering, eIn, eLinkLost, eLeaving}) {
        EXPECT_FALSE(visit.Go(never)) << never;
        EXPECT_EQ(visit.Where(), eFree);
    }
    EXPECT_NE(log.All().find("visit: free, and in cannot follow"), std::string::npos);
}

TEST_F(VisitTest, TheNextTableTakesThePlaceOfTheLast) {
    EXPECT_FALSE(GameLobby::InGame());
    FakeTable last, next;
    last = true;
    EXPECT_TRUE(GameLobby::IsInGame(true));
    EXPECT_NE(log.All().find("gin13:True,gin10:False"), std::string::npos);
    EXPECT_TRUE(visit.Ask(7));
    visit.StopAsking();
    EXPECT_EQ(visit.Where(), eIn) << "still at the result";
    next = true;
    last = false;
    EXPECT_TRUE(visit.SitsAt(&next));
    EXPECT_TRUE(GameLobby::InGame());
    next = false;
    EXPECT_EQ(visit.Where(), eFree);
    EXPECT_FALSE(GameLobby::InGame());
}

}  // namespace
}  // namespace cr
