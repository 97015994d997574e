/*
 * Clones a panel template under the table's second view, puts it behind its siblings and fades it
 * in and out through its alpha. Init has to come first, because the other methods work on the node
 * it makes and do nothing when the template didn't load. Show lets the derived class fill the
 * panel before the fade begins.
 */
#include "rummy/table/center_panel.h"

#include "boot/asset_manager.h"
#include "core/animation_holder.h"
#include "engine/widgets.h"

namespace cr {
namespace {

class FacesPlayer : public Component {
public:
    void OnLateUpdate() override {
        const Camera* eye = SceneUIInfoMgr::Instance()->mUiCamera();
        if (!eye || eye->GetNode()->GetRotation() == mEye) return;
        mEye = eye->GetNode()->GetRotation();
        GetNode()->SetRotation(mEye);
    }

private:
    // A camera's rotation is not all zeros, so the first comparison fails and the node is turned
    // once at the start.
    Quat mEye{0, 0, 0, 0};
};

}  // namespace

void CenterPanel::Init(game_view& view) {
    const Asset panel = AssetManager::Instance()->LoadAsset(eAssetType::Template, std::string("prefab/ui/") + mName);
    if (!panel.mTemplate) return;
    mPanel = panel.mTemplate->Clone(view.mNodes.secondView_tr.Get());
    mPanel->SetAsFirst();
    mPanel->GetOrAdd<OpacityGroup>()->SetAlpha(0);
}

void CenterPanel::InitCenter(game_view& view) {
    if (!mPanel) return;
    GameViewUtil::SetWorldPos(view.GetScenePos(e3DPos::centerPos), mPanel.Get());
    mPanel->SetLocalScale(GameViewUtil::GetWorldScale(SceneUIInfoMgr::Instance()->mDefaultScale(), 1));
}

void CenterPanel::Show() {
    if (mPanel) Fill(mPanel.Get());
    Fade(1);
}

void CenterPanel::Hide() {
    Fade(0);
}

void CenterPanel::FacePlayer() {
    if (mPanel) mPanel->GetOrAdd<FacesPlayer>();
}

void CenterPanel::Fade(float alpha) {
    if (!mPanel) return;
    auto* group = mPanel->Get<OpacityGroup>();
    auto* fade = SingleAnimation::Get(mPanel.Get());
    const auto* game = IGameData::Get();
    if (!game || !game->isRebuild()) return fade->ShowAni(FadeTo(group, alpha, mFade));
    // In a rebuild the last alpha is taken at once. A fade still running has to be cleared first,
    // or it would write over it.
    fade->ClearAni();
    group->SetAlpha(alpha);
}

}  // namespace cr
