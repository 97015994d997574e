/*
 * Keeps a button in the lobby that opens the wheel's view. One static handler is registered for
 * two messages; on either it refreshes the task list if one is found, makes the button if it is
 * missing, and sets whether it and its mark are shown. Showing the lobby also sends the query, so
 * the button is drawn at once from known state and again after eRefreshLobbyActivity.
 */
#include "rewards/wheel_door.h"

#include "contracts/common.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/dial_view.h"
#include "rewards/inner_dial.h"

namespace cr {
namespace {

struct DoorNodes {
    Node* point;
};
const ViewNodes<DoorNodes> kDoor("wheel_door", {{"point_img", &DoorNodes::point}});

class WheelDoor : public IMsg {
public:
    bool HandleMsg(int, eMsg id, const Extra&) override {
        if (id == eMsg::eLobbyViewShow) AskForWheel();
        if (auto* tasks = innerDial_view::Find()) tasks->InitData();
        Show();
        return false;
    }

private:
    static void Show() {
        Node* lobby = UIManager::Instance()->UiParent()->Find("lobby_view_v2/AlphaEvent_tr");
        if (!lobby || !GameLobby::Exists()) return;
        constexpr const char* kName = "wheel_door";
        Node* door = lobby->Find(kName);
        if (!door) {
            door = Engine::Get().GetAssets().Make("prefab/ui/wheel_door", lobby);
            if (!door) return;
            // The lookup above goes by this name, so a later message finds the door and does not
            // make another.
            door->SetName(kName);
            ButtonWarp::Get(door, kClick)->SetClickFunc([] { UIManager::Instance()->OpenView("dial_view"); });
        }
        door->SetActive(Rewards::Get().IsOpenSpinActivity());
        // & binds tighter than &&: the bit of value 4 is tested first, and the tasks are asked
        // about only if it is set.
        const bool canSpin = GameLobby::Instance()->GetPlayer().annexs().reward() & 4 && dial_view::IsAllTaskFinish();
        ShowNode(kDoor.Find(door).point,
                 canSpin || (!Rewards::Get().lastRewardIndexList.empty() && !Rewards::Get().spinFinish));  // gold waits
    }
};

}  // namespace

void AskForWheel() {
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_QUERY_ROULETTE_INFO, gin::role::QueryRouletteInfo());
}

void WatchWheel() {
    static WheelDoor door;
    door = {};
    for (eMsg id : {eMsg::eLobbyViewShow, eMsg::eRefreshLobbyActivity}) MsgMgr::Instance()->Regist(id, &door);
}

}  // namespace cr
