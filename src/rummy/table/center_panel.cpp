#include "rummy/table/center_panel.h"

#include "boot/asset_manager.h"
#include "core/animation_holder.h"
#include "engine/widgets.h"
#include "rummy/table/game_view.h"

namespace cr {

Node* CenterPanel::Make(const char* name, game_view& view) {
    const Asset panel = AssetManager::Instance()->LoadAsset(eAssetType::Template, std::string("prefab/ui/") + name);
    if (!panel.mTemplate) return nullptr;
    Node* n = panel.mTemplate->Clone(view.mNodes.secondView_tr.Get());
    n->SetAsFirst();
    n->GetOrAdd<OpacityGroup>()->SetAlpha(0);
    return n;
}

void CenterPanel::Place(Node* panel, game_view& view) {
    if (!panel) return;
    GameViewUtil::SetWorldPos(view.GetScenePos(e3DPos::centerPos), panel);
    panel->SetLocalScale(GameViewUtil::GetWorldScale(SceneUIInfoMgr::Instance()->mDefaultScale(), 1));
}

void CenterPanel::Fade(Node* panel, float alpha, float seconds) {
    if (panel) SingleAnimation::Get(panel)->ShowAni(FadeTo(panel->Get<OpacityGroup>(), alpha, seconds));
}

}  // namespace cr
