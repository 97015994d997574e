#include "rewards/wheel_page.h"

#include "contracts/common.pb.h"
#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "rewards/dial_view.h"

namespace cr {

static const ViewPaths kPaths("prefab/gallery/wheel", {"middle_tr/wheel_tr/wheel_btn"});

void MakeWheelPage(Node* page) {
    UIManager::RegistView<dial_view>();
    Node* n = Engine::Get().GetAssets().Make("prefab/gallery/wheel", page);
    if (!n) return;
    ButtonWarp::Get(n->Find("middle_tr/wheel_tr/wheel_btn"), kClick)->SetClickFunc([] {
        // Nobody has logged in, and who has no gold is told so; but not offered help.
        GameLobby::Instance()->GetPlayer().mutable_annexs()->set_backroptnum(singleValue::GetInt("BROKE_TIME"));
        if (auto* wheel = UIManager::Instance()->OpenView("dial_view"))
            ShowPart(wheel->GetNode(), "spinNode_tr/btnListNode_tr/btnPlayNow_tr", true);
    });
}

}  // namespace cr
