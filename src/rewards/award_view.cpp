/*
 * Fills the award popup once, when it is created, and plays its entrance. The data is copied into
 * the page first, and the texts and pictures are set from that copy. Enter hides the moving parts
 * and brings them in one after the other. The button and the mask both dismiss the page.
 */
#include "rewards/award_view.h"

#include "core/button_warp.h"
#include "core/view_nodes.h"
#include "engine/graphic.h"
#include "engine/tween.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

struct AwardNodes {
    Node *mask, *button, *light;
    Graphic* glitter;
    std::array<Node*, 3> parts;  ///< in the order in which they appear
    Text *words, *amount;
    std::array<Node*, 2> gold, gems;
};
// {} stands for each name in the list, which fills the array in that order. describe_txt is looked
// up twice: as a node to scale and as a text to fill.
const ViewNodes<AwardNodes> kAward(
    "award_view", {{"maskUI_tr", &AwardNodes::mask},
                   {"btnOk_tr", &AwardNodes::button},
                   {"viewNode_tr/effectBg_tr", &AwardNodes::light},
                   {"viewNode_tr/startsEffect_img", &AwardNodes::glitter},
                   {"viewNode_tr/{}", &AwardNodes::parts, {"stars_tr", "lvUpWord_tr", "describe_txt"}},
                   {"viewNode_tr/describe_txt", &AwardNodes::words},
                   {"btnOk_tr/collectCoin_txt", &AwardNodes::amount},
                   {"{}/gold_tr", &AwardNodes::gold, {"viewNode_tr/stars_tr", "btnOk_tr/collectCoin_txt"}},
                   {"{}/gem_tr", &AwardNodes::gems, {"viewNode_tr/stars_tr", "btnOk_tr/collectCoin_txt"}}});

}  // namespace

void award_view::OnCreate() {
    PopPage::OnCreate();
    const AwardNodes n = kAward.Find(GetNode());
    mCurrentData_ = AwardData::Get();
    ShowText(n.words, mCurrentData_.mDescribe);
    ShowText(n.amount, mCurrentData_.mCoinTex);
    // Gold and gems each have a picture in two places, under the stars and under the amount. A
    // kind other than gold shows the gems.
    const bool isGold = mCurrentData_.mType == eRewardType::Gold;
    for (Node* gold : n.gold) ShowNode(gold, isGold);
    for (Node* gems : n.gems) ShowNode(gems, !isGold);
    Enter();
    for (Node* way : {n.button, n.mask}) ButtonWarp::Get(way, kClick)->SetClickFunc({this, &award_view::Dismiss});
}

void award_view::Enter() {
    const AwardNodes n = kAward.Find(GetNode());
    auto* button = n.button->GetOrAdd<OpacityGroup>();
    button->SetAlpha(0);
    RotateTo(n.light, {0, 0, 180}, 3).SetEase(eEase::eLinear).SetLoops(-1);
    FadeTo(n.glitter, 1, .5f).SetLoops(-1);
    Sequence s;
    float at = 0;
    for (Node* part : n.parts) {
        part->SetLocalScale(Vec3(0));
        s.Insert(at, ScaleTo(part, Vec3(1), .3f).SetEase(eEase::eOutBack));
        // The parts start at 0, .2 and .4 s and take .3 s each, so they overlap; the last ends at
        // .7, just before the button fades in at .8.
        at += .2f;
    }
    s.Insert(.8f, FadeTo(button, 1, .5f));
    s.SetOwner(GetNode());
}

}  // namespace cr
