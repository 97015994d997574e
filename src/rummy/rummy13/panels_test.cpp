#include <gmock/gmock.h>

#include "boot/pool_init.h"
#include "contracts/role_lobby.pb.h"
#include "engine/store.h"
#include "lobby/lobby_outside.h"
#include "rummy/rummy13/flow_rig.h"
#include "rummy/table/game_view.h"
#include "rummy/table/hand.h"

namespace cr {
namespace {

using testing::ElementsAre;

/// The table as the player uses it: buttons are pressed on the screen, and the server hears of it.
/// Pictures are kept in the folder that PANEL_SHOTS names.
class PanelsTest : public FlowRig {
protected:
    explicit PanelsTest(int width = 1280, int height = 720) : FlowRig(Config(width, height)) {}
    static EngineConfig Config(int width, int height) {
        EngineConfig c;
        c.width = width;
        c.height = height;
        if (std::getenv("PANEL_SHOTS")) c.drawing = EngineConfig::eOffscreen;
        return c;
    }
    void Shoot(const std::string& name) {
        if (const char* folder = std::getenv("PANEL_SHOTS")) {
            EXPECT_EQ(player.Do(fmt::format("shot {}/{}.png", folder, name)), "ok");
        }
    }

    void Open(PlayMethodType game = PlayMethodType::Play_13) {
        GameLobby::Instance()->mCurChooseGameType = game;
        EnterTable(game);
        Wait(1.5);
        ASSERT_TRUE(game_view::mIns);
    }
    /// Whose turn it is first.
    void Begin(const char* first = kSelf) {
        Deal(first);
        Wait(1.5);
    }
    static game_view::Nodes& At() { return game_view::mIns->mNodes; }
    static bool IsShown(const Ref<Node>& n) { return n && n->IsActive() && n->GetLocalScale().x > 0; }
};

TEST_F(PanelsTest, ARound) {
    Open();
    Shoot("1empty");
    Begin();
    Shoot("2turn");
    EXPECT_TRUE(IsShown(At().Drop_tr));

    Click("pileCard_tr");
    EXPECT_EQ(NextAsked<gin::game::PickCard>(CMD_C2S_GAME_PICK).picktype(), pickCardType::mPile);
    SayCard(CMD_S2C_GAME_PICK, kDiamond + 3);
    Wait(1);
    Shoot("3picked");
    EXPECT_EQ(Cards().size(), 14u);

    Click("BtnDown_tr");
    Wait(.5);
    Shoot("4menu");
    Click("btnBack_tr");
    Wait(.5);
    Shoot("5leave");
    Click("OkBtn_tr");
    NextAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT);
    EXPECT_FALSE(Gin13Rummy::mIsInGame());
}

TEST_F(PanelsTest, Dropping) {
    PoolInit::Instance()->Init();
    Open();
    Begin();
    Click("Drop_tr");
    Wait(.5);
    Shoot("6drop");
    Click("btnCancel_tr");
    Wait(.5);
    Click("TableBtn_tr");
    gin::game::AllDropCard all;
    for (int card : {17, 21, 21 + 128, 29, 33, 34, 35, 36, 37, 49, 1}) all.mutable_dropcard()->add_cards(card);
    Say(CMD_S2C_GAME_RET_ALL_DROP_CARD, all);
    Wait(.5);
    Shoot("7discards");
    Click("640 480");
    Wait(.5);
    for (auto* role : {kSelf, kOther, kThird}) {
        gin::game::RoomChat chat;
        chat.set_id(role);
        chat.set_messagecontext("Good luck, everybody!");
        Say(CMD_S2C_GAME_CHAT, chat);
    }
    Wait(1);
    Shoot("8chat");
    MsgMgr::Instance()->SendMsg(0, eMsg::eObserver);
    Wait(1);
    Shoot("9watch");
    Click("btn_wait");
    gin::game::S2CChangeTrusteeShip away;
    away.set_roleid(kSelf);
    away.set_state(true);
    MsgMgr::Instance()->SendMsg(0, eMsg::eRefTrusteeshipState, away);
    Wait(1);
    Shoot("91away");
    Click("HelpRightBtn_tr");
    Wait(1);
    Shoot("10goals");
}

}  // namespace
}  // namespace cr
