/*
 * Walks the player's state through whole visits: the allowed road, a change of tables, and a seat
 * given back. FakeTable stands for the connection and is switched on and off to sit down and rise.
 */
#include "lobby/fake_table.h"
#include "lobby/game_lobby.h"
#include "net/net_test.h"

namespace cr {
namespace {

using enum Visit::eState;

class VisitTest : public NetTest {
protected:
    ~VisitTest() override { visit = {}; }
    // Get returns the one shared Visit, so it is reset before a test and again in the destructor;
    // otherwise a state would leak into the next test.
    Visit& visit = Visit::Get() = {};
};

TEST_F(VisitTest, WhatCannotFollowIsRefused) {
    const std::vector<Visit::eState> road{eAsked, eOffered, eEntering, eIn, eLinkLost, eIn, eLeaving, eFree};
    for (auto next : road) EXPECT_TRUE(visit.Go(next)) << next;
    EXPECT_NE(log.All().find("visit: link lost"), std::string::npos);
    // The road ended at free, from where none of these three may follow, and a refusal must leave
    // the state alone.
    for (auto never : {eEntering, eIn, eLinkLost}) {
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
    // The next table sits down before the last one rises, so the late rise must not touch the new
    // seat.
    next = true;
    last = false;
    EXPECT_TRUE(visit.SitsAt(&next));
    EXPECT_TRUE(GameLobby::InGame());
    next = false;
    EXPECT_EQ(visit.Where(), eFree);
    EXPECT_FALSE(GameLobby::InGame());
}

/// As far as the player can see, he is in the lobby.
TEST_F(VisitTest, ASeatIsLeftOnceItsServerHasHeardIt) {
    FakeTable table;
    table = true;
    EXPECT_TRUE(visit.GiveBack(7));
    EXPECT_FALSE(visit.GiveBack(7)) << "on its way already";
    EXPECT_EQ(visit.Where(), eIn);
    table = false;
    EXPECT_EQ(visit.Where(), eLeaving);
    EXPECT_FALSE(GameLobby::InGame());
    // A seat on its way back doesn't bar a new request. Stopping that request leads back to
    // leaving, because seat 7 is still unanswered.
    EXPECT_TRUE(visit.Ask(1));
    visit.StopAsking();
    EXPECT_EQ(visit.Where(), eLeaving);
    visit.EndGivingBack(7);
    EXPECT_EQ(visit.Where(), eFree);
    visit.GiveBack(8);
    EXPECT_EQ(visit.Where(), eLeaving);
    visit.LogOut();
    EXPECT_EQ(visit.Where(), eFree);
}

}  // namespace
}  // namespace cr
