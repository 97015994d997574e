#include "rewards/award_view.h"

#include "core/button_warp.h"
#include "engine/graphic.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/award_view",
                       {"maskUI_tr", "viewNode_tr/effectBg_tr", "viewNode_tr/startsEffect_img", "viewNode_tr/stars_tr",
                        "viewNode_tr/stars_tr/gold_tr", "viewNode_tr/stars_tr/gem_tr", "viewNode_tr/lvUpWord_tr",
                        "viewNode_tr/describe_txt", "btnOk_tr/collectCoin_txt/gold_tr",
                        "btnOk_tr/collectCoin_txt/gem_tr"});

}  // namespace

void award_view::OnCreate() {
    PageView::OnCreate();
    Node* n = GetNode();
    mCurrentData_ = AwardData::Get();
    ShowText(n, "viewNode_tr/describe_txt", mCurrentData_.mDescribe);
    ShowText(n, "btnOk_tr/collectCoin_txt", mCurrentData_.mCoinTex);
    const bool isGold = mCurrentData_.mType == eRewardType::Gold;
    for (const char* place : {"btnOk_tr/collectCoin_txt/", "viewNode_tr/stars_tr/"}) {
        ShowPart(n, std::string(place) + "gold_tr", isGold);
        ShowPart(n, std::string(place) + "gem_tr", !isGold);
    }
    CloseBy({"btnOk_tr", "maskUI_tr"});
    Enter();
    constexpr float kGlance = 3;  // at a table the player's time runs on below it
    if (GameLobby::InGame()) After(kGlance, {this, &award_view::Dismiss}).SetOwner(n);
}

void award_view::Enter() {
    Node* n = GetNode();
    Node* light = n->Find("viewNode_tr/effectBg_tr");
    auto* glitter = n->Find<Graphic>("viewNode_tr/startsEffect_img");
    auto* button = n->Find("btnOk_tr")->GetOrAdd<OpacityGroup>();
    button->SetAlpha(0);
    RotateTo(light, {0, 0, 180}, 3).SetEase(eEase::eLinear).SetLoops(-1);
    FadeTo(glitter, 1, .5f).SetLoops(-1);
    Sequence s;
    float at = 0;
    for (const char* path : {"viewNode_tr/stars_tr", "viewNode_tr/lvUpWord_tr", "viewNode_tr/describe_txt"}) {
        Node* part = n->Find(path);
        part->SetLocalScale(Vec3(0));
        s.Insert(at, ScaleTo(part, Vec3(1), .3f).SetEase(eEase::eOutBack));
        at += .2f;
    }
    s.Insert(.8f, FadeTo(button, 1, .5f));
    s.SetOwner(n);
}

}  // namespace cr
