#include "lobby/lobby_page.h"

#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "lobby/lobby_notice.h"
#include "lobby/private_table_purchase.h"
#include "lobby/view_parts.h"

namespace cr {

static const ViewPaths kPaths("prefab/gallery/lobby", {"middle_tr/tips_tr/tips_btn", "middle_tr/time_tr/time_btn"});

void MakeLobbyPage(Node* page) {
    UIManager::RegistView<newGameTips_view>();
    Node* n = Engine::Get().GetAssets().Make("prefab/gallery/lobby", page);
    if (!n) return;
    ButtonWarp::Get(n->Find("middle_tr/tips_tr/tips_btn"), 2)->SetClickFunc([] {
        if (auto* tips = UIManager::Instance()->OpenView("newGameTips_view"))
            ShowText(tips->GetNode(), "ViewNode_tr/grop/down/username_txt", "Meera:");  // nobody has logged in
    });
    ButtonWarp::Get(n->Find("middle_tr/time_tr/time_btn"), 2)->SetClickFunc([] { innerPrivatePurchase_view::Open(); });
}

}  // namespace cr
