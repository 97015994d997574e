/*
 * Builds a gallery page whose two buttons each open a lobby view, so that these can be looked at
 * without a login.
 */
#include "lobby/lobby_page.h"

#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "lobby/lobby_notice.h"
#include "lobby/private_table_purchase.h"

namespace cr {

namespace {

struct GalleryNodes {
    Node *tips, *time;
};
const ViewNodes<GalleryNodes> kGallery("prefab/gallery/lobby", {{"middle_tr/tips_tr/tips_btn", &GalleryNodes::tips},
                                                                {"middle_tr/time_tr/time_btn", &GalleryNodes::time}});

}  // namespace

void MakeLobbyPage(Node* page) {
    // The button below opens the view by its name, so the view has to be registered first.
    UIManager::RegistView<newGameTips_view>();
    Node* n = Engine::Get().GetAssets().Make("prefab/gallery/lobby", page);
    if (!n) return;
    const GalleryNodes nodes = kGallery.Find(n);
    ButtonWarp::Get(nodes.tips, kClick)->SetClickFunc([] {
        // The cast gives null if no such view opened, and nobody is greeted. OnShow alone would
        // greet an empty name.
        if (auto* tips = dynamic_cast<newGameTips_view*>(UIManager::Instance()->OpenView("newGameTips_view")))
            tips->Greet("Meera");  // nobody has logged in
    });
    ButtonWarp::Get(nodes.time, kClick)->SetClickFunc([] { innerPrivatePurchase_view::Open(); });
}

}  // namespace cr
