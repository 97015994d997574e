/*
 * Puts together the parts of a 13-card table. SetFunction names the parts in one fixed order and
 * asks virtual makers for those that differ, so the pool and tournament kinds exchange a part
 * without touching the order. Heads are made apart from the parts, by CreateHead, with the prefab
 * and head class of the kind. What a kind does not override it takes from the points game.
 */
#include "rummy/rummy13/creators.h"

#include "rummy/rummy13/beginner_hints.h"
#include "rummy/rummy13/buttons13.h"
#include "rummy/rummy13/center.h"
#include "rummy/rummy13/coins.h"
#include "rummy/rummy13/drop.h"
#include "rummy/rummy13/hand_model.h"
#include "rummy/rummy13/heads13.h"
#include "rummy/rummy13/notices13.h"
#include "rummy/rummy13/objective.h"
#include "rummy/rummy13/statistics.h"

namespace cr {
namespace {

/// The own money stands beside the own head, larger.
void HideOwnCoins(const HeadInfos& heads) {
    auto* own = dynamic_cast<GameView13HeadInfo*>(heads[0].get());
    if (own && own->mCoinRoot) own->mCoinRoot->GetParent()->SetLocalScale(0);
    if (own && own->mPlate) own->mPlate->SetActive(false);
}

// The tournament has its own chip model; everything else about places in the scene is inherited.
struct GinPrix3DPosModel : Gin3DPosModel {
    Node* mChip() const override {
        return SceneUIInfoMgr::Instance()->GetOtherChips("Assets/client_res/prefab/3d/chip_model_prix.prefab",
                                                         "prixModel");
    }
};

/// Every tip lies to the right of its head. The own bubble stands higher, above the hand.
struct PRIXShowPop : GameViewShowPopModel {
    // Seats go by index, the own first, then three that use the left setting and two the right.
    // The own lies at 114 instead of -4, so 118 higher.
    static constexpr Seat kOwn{PopShowModel::eLeft, {60, 114, 0}}, kLeft{PopShowModel::eLeft, {60, -4, 0}},
        kRight{PopShowModel::eRight, {60, -4, 0}};
    PRIXShowPop() : GameViewShowPopModel({kOwn, kLeft, kLeft, kLeft, kRight, kRight}) {}
};

}  // namespace

// The parts hear the bus in this order.
void Gin13GameViewCreator::SetFunction(game_view& view) {
    // The makers are virtual calls, so a derived creator's part lands in the same slot. The
    // countdown slot holds null unless the tournament fills it. A part that depends on another
    // having heard a message first must keep its place after it.
    view.AddGameViewFunction({
        CreateHeadControl(),
        std::make_shared<DropCardStaticsTableModel>(),
        CreateBtnListener(),
        CreateDropModel(),
        std::make_shared<Gin13ViewHandleModel>(),
        std::make_shared<Gin13CardGroupFunctionModel>(),
        CreateDropDeclareShow(),
        CreateGameCenter(),
        std::make_shared<Gin13AssistantModel>(),
        std::make_shared<Gin13ObjectiveModel>(),
        std::make_shared<Gin13ViewOpt>(),
        CreateShowPop(),
        MakeCardSounds13(),
        MakeCardBlink13(),
        CreateCoins(),
        std::make_shared<Gin13ObserverModel>(),
        CreateCountdownModel(),
        MakePickWarn13(),
        std::make_shared<Gin13GuidModel>(),
    });
}

Gin13GameViewCreator::Part Gin13GameViewCreator::CreateHeadControl() {
    return std::make_shared<Gin13Head>();
}
Gin13GameViewCreator::Part Gin13GameViewCreator::CreateBtnListener() {
    return std::make_shared<Gin13BtnsListener>();
}
Gin13GameViewCreator::Part Gin13GameViewCreator::CreateDropModel() {
    return std::make_shared<DropBtnModel>();
}
Gin13GameViewCreator::Part Gin13GameViewCreator::CreateDropDeclareShow() {
    // Points and tournament tables lay chips for what is lost; the pool overrides this with the
    // plain base, as its losses are counted in points.
    return std::make_shared<Gin13DeskChipShowModel>();
}
Gin13GameViewCreator::Part Gin13GameViewCreator::CreateGameCenter() {
    return std::make_shared<GameCenterInfo>();
}
Gin13GameViewCreator::Part GinPool13GameViewCreator::CreateGameCenter() {
    return std::make_shared<pool_game_center>();
}
Gin13GameViewCreator::Part GinPRIX13GameViewCreator::CreateGameCenter() {
    // True selects the chip pictures; the stake is worked out as at a points table.
    return std::make_shared<GameCenterInfo>(true);
}
Gin13GameViewCreator::Part Gin13GameViewCreator::CreateShowPop() {
    return MakeShowPop13();
}
Gin13GameViewCreator::Part Gin13GameViewCreator::CreateCoins() {
    return std::make_shared<Gin13CoinModel>();
}

HeadInfos Gin13GameViewCreator::CreateHead(const HeadParents& parents) {
    HeadInfos heads = GameViewUtil::CreateHeadTool<GameView13HeadInfo>(parents, "gin13_head");
    // After the heads are made, since it works on what CreateHeadTool returns. The pool leaves
    // this out and keeps its own head whole.
    HideOwnCoins(heads);
    return heads;
}

HeadInfos GinPool13GameViewCreator::CreateHead(const HeadParents& parents) {
    parents[0]->SetLocalScale(1);  // before the deal, too: the total stands above it
    return GameViewUtil::CreateHeadTool<GameViewPool13HeadInfo>(parents, "ginpool13_head");
}

Gin13GameViewCreator::Part GinPool13GameViewCreator::CreateHeadControl() {
    return std::make_shared<GinPoolHead>();
}
Gin13GameViewCreator::Part GinPool13GameViewCreator::CreateBtnListener() {
    return std::make_shared<ginPoolBtnListner>();
}
Gin13GameViewCreator::Part GinPool13GameViewCreator::CreateDropModel() {
    return std::make_shared<PoolDropBtnModel>();
}
Gin13GameViewCreator::Part GinPool13GameViewCreator::CreateDropDeclareShow() {
    return std::make_shared<PoolDropDeclareShow>();
}

void GinPRIX13GameViewCreator::SetFunction(game_view& view) {
    // The common parts go in first; the replacement then puts the chip model of this kind in place
    // of the usual one.
    Gin13GameViewCreator::SetFunction(view);
    view.ReplaceFunc<Gin3DPosModel>(std::make_shared<GinPrix3DPosModel>());
}

Gin13GameViewCreator::Part GinPRIX13GameViewCreator::CreateCountdownModel() {
    return std::make_shared<countdownModel>();
}
Gin13GameViewCreator::Part GinPRIX13GameViewCreator::CreateBtnListener() {
    return std::make_shared<ginPRIXBtnListner>();
}
Gin13GameViewCreator::Part GinPRIX13GameViewCreator::CreateShowPop() {
    return std::make_shared<PRIXShowPop>();
}
Gin13GameViewCreator::Part GinPRIX13GameViewCreator::CreateCoins() {
    return std::make_shared<Gin13CoinModelPRIX>();
}

HeadInfos GinPRIX13GameViewCreator::CreateHead(const HeadParents& parents) {
    HeadInfos heads = GameViewUtil::CreateHeadTool<GameViewPRIX13HeadInfo>(parents, "prix_head");
    HideOwnCoins(heads);
    return heads;
}

}  // namespace cr
