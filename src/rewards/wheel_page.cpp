/*
 * Adds a prefab to a gallery page and lets its button open the wheel's view. The view type is
 * registered before a click can ask for it by name.
 */
#include "rewards/wheel_page.h"

#include "contracts/common.pb.h"
#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "lobby/game_lobby.h"
#include "rewards/dial_view.h"

namespace cr {

namespace {

struct PageNodes {
    Node* open;
};
const ViewNodes<PageNodes> kPage("prefab/gallery/wheel", {{"middle_tr/wheel_tr/wheel_btn", &PageNodes::open}});

}  // namespace

void MakeWheelPage(Node* page) {
    UIManager::RegistView<dial_view>();
    Node* n = Engine::Get().GetAssets().Make("prefab/gallery/wheel", page);
    if (!n) return;
    ButtonWarp::Get(kPage.Find(n).open, kClick)->SetClickFunc([] {
        // Nobody has logged in, and who has no gold is told so; but not offered help.
        GameLobby::Instance()->GetPlayer().mutable_annexs()->set_backroptnum(singleValue::GetInt("BROKE_TIME"));
        // The cast yields null when OpenView gives nothing or some other view, and the way to a
        // table is then not shown.
        if (auto* wheel = dynamic_cast<dial_view*>(UIManager::Instance()->OpenView("dial_view")))
            wheel->ShowWayToTable();
    });
}

}  // namespace cr
