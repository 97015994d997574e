/*
 * Opens the table preview as a player would, lets time pass, and checks the labels, the clicks
 * reported to the server and the hooks of the waiting table. The fixture puts its own functions
 * into those hooks: a rival is seated exactly when `rivals` has an entry, and messages and quits
 * are kept in `sent` and `quits`. A change of `rivals` reaches an open view only with
 * eFreshPlayer, which SitDown sends.
 */
#include "contracts/role_social.pb.h"
#include "core/room_hooks.h"
#include "lobby/entry_rig.h"
#include "lobby/game_choice.h"
#include "lobby/round_detail_view.h"
#include "lobby/visit.h"

namespace cr {
namespace {

using enum PlayMethodType;

class RoundDetailTest : public EntryRig {
protected:
    const std::string kView = "roundDetail_view/ViewNode_tr/";
    std::vector<gin::common::PlayerInfo> rivals;
    std::vector<eMsgId> sent;
    int quits = 0;

    RoundDetailTest() {
        WaitingTable::Get() = {[this] { return rivals; }, [this](eMsgId id, auto&) { sent.push_back(id); },
                               [this] { ++quits; }};
    }
    // The hooks hold `this`, so they have to be emptied before the fixture is gone.
    ~RoundDetailTest() override { WaitingTable::Get() = {}; }

    void Open(PlayMethodType game, ePrivateGameState whose = ePrivateGameState::NoPrivate) {
        GameChoice::Get().mCurChooseGameType = game;
        GameChoice::Get().ePrivateGameState = whose;
        UIManager::Instance()->OpenView("roundDetail_view");
        Wait(0.3);
    }
    void SitDown(bool on) {
        rivals.clear();
        if (on) rivals.emplace_back().set_roleid("7");
        Tell(eMsg::eFreshPlayer);
    }
    std::string Seconds() { return TextAt(kView + "timeNode/surplusTime_txt"); }
    std::vector<int> Clicks() {
        std::vector<int> types;
        for (auto& c : Asked<gin::role::HallOnclick>(eMsgId::CMD_C2S_ROLE_HALL_ONCLICK_LOG))
            types.push_back(c.onclicktype());
        return types;
    }
};

TEST_F(RoundDetailTest, SwitchesTellTheServerToo) {
    RoomHooks::Get().lobby.countClick(17);
    EXPECT_EQ(Clicks(), std::vector{17});
}

TEST_F(RoundDetailTest, LeftAloneItCloses) {
    Open(Play_13);
    EXPECT_EQ(Seconds(), "5");
    // With the 0.3 seconds in Open this makes 5.5: enough for five steps, though each may last a
    // frame longer than a second.
    Wait(5.2);
    EXPECT_EQ(Seconds(), "0");
    // At zero the closing animation still has to run.
    Wait(0.5);
    EXPECT_FALSE(IsShown("roundDetail_view"));
    EXPECT_EQ(Clicks(), std::vector{11});
    Open(Play_13);
    Click(kView + "btnReady_tr");
    EXPECT_EQ(Next<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH).gametype(), 2);
    EXPECT_FALSE(IsShown("roundDetail_view"));
    EXPECT_EQ(Clicks(), std::vector{12});
    EXPECT_EQ(quits, 0);
}

TEST_F(RoundDetailTest, TenCardsWaitForARival) {
    Open(Play_Gin);
    // Longer than the whole countdown of 10, to show that it stands still.
    Wait(12);
    EXPECT_EQ(Seconds(), "10") << "nobody to hurry for";
    Click(kView + "btnReady_tr");
    EXPECT_TRUE(sent.empty());
    SitDown(true);
    EXPECT_TRUE(IsShown(kView + "gin10InfoNode_tr"));
    // Two full steps, 10 to 8; the rest is not enough for a third.
    Wait(2.2);
    EXPECT_EQ(Seconds(), "8");
    SitDown(false);
    Wait(2.2);
    EXPECT_EQ(Seconds(), "10");
    EXPECT_FALSE(IsShown(kView + "gin10InfoNode_tr"));
    SitDown(true);
    Click(kView + "btnReady_tr");
    // The second press must not send a second message.
    Click(kView + "btnReady_tr");
    EXPECT_EQ(sent, std::vector{eMsgId::CMD_C2S_GAME_GIN_ROLE_READY});
    Tell(eMsg::eGin10GameBegin);
    EXPECT_FALSE(IsShown("roundDetail_view"));
    EXPECT_EQ(quits, 0);

    // The rival of the first round is still in the list, so the view has to find him without any
    // message.
    Open(Play_Gin);
    EXPECT_TRUE(IsShown(kView + "gin10InfoNode_tr")) << "is there already";
    // The countdown runs out here, and unlike the start of a game that also quits the table.
    Wait(11);
    EXPECT_FALSE(IsShown("roundDetail_view"));
    EXPECT_EQ(quits, 1);
}

TEST_F(RoundDetailTest, AHostInvites) {
    auto match = std::make_shared<gin::role::MatchRsp>();
    match->mutable_game_detail()->set_score(50);
    Visit::Get().SetSeat(match, true);
    Open(Play_Gin, ePrivateGameState::PrivateMaster);
    // The rows are filled once, on opening, so the seat can be taken away before they are read.
    Visit::Get().SetSeat(nullptr, true);
    const std::string goal = kView + "gameInfoNode/bar_blue3/";
    EXPECT_EQ(TextAt(goal + "title3_txt") + ": " + TextAt(goal + "value3_txt"), "Points: 50");
    EXPECT_TRUE(IsShown(kView + "emptyPlayersNode_tr/privateRound_txt"));
    log.Clear();
    Click(kView + "btnReady_tr");
    EXPECT_NE(log.All().find("打开好友"), std::string::npos);
    EXPECT_TRUE(sent.empty());
}

}  // namespace
}  // namespace cr
