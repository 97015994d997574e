#include "rummy/rummy13/creators.h"

#include "rummy/rummy13/hand_model.h"
#include "rummy/rummy13/heads13.h"

namespace cr {
namespace {

/// The own money stands beside the own head, larger.
void HideOwnCoins(const HeadInfos& heads) {
    if (heads[0] && heads[0]->mCoinRoot) heads[0]->mCoinRoot->GetParent()->SetLocalScale(0);
}

struct GinPrix3DPosModel : Gin3DPosModel {
    Node* mChip() const override {
        return SceneUIInfoMgr::Instance()->GetOtherChips("Assets/client_res/prefab/3d/chip_model_prix.prefab",
                                                         "prixModel");
    }
};

}  // namespace

// The parts hear the bus in this order.
void Gin13GameViewCreator::Init(game_view& view) {
    view.AddGameViewFunction({
        std::make_shared<Gin13ViewHandleModel>(),
        std::make_shared<Gin13CardGroupFunctionModel>(),
    });
}

HeadInfos Gin13GameViewCreator::CreateHead(const HeadParents& parents) {
    HeadInfos heads = GameViewUtil::CreateHeadTool<GameView13HeadInfo>(parents, "gin13_head");
    HideOwnCoins(heads);
    return heads;
}

HeadInfos GinPool13GameViewCreator::CreateHead(const HeadParents& parents) {
    return GameViewUtil::CreateHeadTool<GameViewPool13HeadInfo>(parents, "ginpool13_head");
}

void GinPRIX13GameViewCreator::Init(game_view& view) {
    Gin13GameViewCreator::Init(view);
    view.ReplaceFunc<Gin3DPosModel>(std::make_shared<GinPrix3DPosModel>());
}

HeadInfos GinPRIX13GameViewCreator::CreateHead(const HeadParents& parents) {
    HeadInfos heads = GameViewUtil::CreateHeadTool<GameViewPRIX13HeadInfo>(parents, "prix_head");
    HideOwnCoins(heads);
    return heads;
}

}  // namespace cr
