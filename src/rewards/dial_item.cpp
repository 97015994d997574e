/*
 * Shows one result of the wheel as a card that grows while it drops to its place, reports its
 * arrival and can then circle there. InitData sets the card up and starts the flight; SetFloating
 * later hands the position over to OnUpdate, frame by frame. Two cards mirror each other: slot 0
 * tilts and circles one way, the other slot the opposite way.
 */
#include "rewards/dial_item.h"

#include <cmath>

#include "core/animation_holder.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/tween.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

const std::string kArt = "ui_atlas/activity/luckspin_";

}  // namespace

const ViewNodes<diaRewardItem::Nodes> diaRewardItem::kNodes("dialRewardItem",
                                                            {{"ItemNode/itemBg", &Nodes::ground},
                                                             {"lightEffect", &Nodes::halo},
                                                             {"ItemNode/itemBg/onlyText", &Nodes::onlyText},
                                                             {"ItemNode/itemBg/onlyText/content", &Nodes::content},
                                                             {"ItemNode/itemBg/IconAndText", &Nodes::withPicture},
                                                             {"ItemNode/itemBg/IconAndText/pic", &Nodes::picture},
                                                             {"ItemNode/itemBg/IconAndText/labelDes", &Nodes::amount}});

void diaRewardItem::InitData(const Data& data, int slot, Vec3 place, Action arrived) {
    mNodes = kNodes.Find(GetNode());
    mCurItemData = data;
    itemIndex = slot;
    itemInitPos = place;
    // Flipped in place from 5 to -5, so a second InitData on the same card would turn it back.
    if (slot) rotateOffest = -rotateOffest;
    ShowLooks();
    Node* n = GetNode();
    n->SetLocalPosition({0, 170, 0});
    n->SetLocalScale(Vec3(0));
    n->SetLocalEuler({0, 0, rotateOffest});
    StartAniamition(std::move(arrived));
}

void diaRewardItem::SetGround(int ground, int halo) {
    mNodes.ground->SetSprite(fmt::format("{}bonus{}", kArt, ground));
    mNodes.halo->SetSprite(fmt::format("{}light{}", kArt, halo));
}

void diaRewardItem::ShowLooks() {
    const auto [type, number] = mCurItemData;
    const bool hasPicture = type == eGold || type == eTable;
    ShowNode(mNodes.onlyText, !hasPicture);
    ShowNode(mNodes.withPicture, hasPicture);
    // Gold takes bonus2 with light1, the other kinds bonus1 with light2; the sum of both results
    // takes 3 and 3.
    SetGround(type == eGold ? 2 : 1, type == eGold ? 1 : 2);
    if (hasPicture) {
        ShowText(mNodes.amount, type == eGold ? Amount(number) : "");
        mNodes.picture->SetSprite(type == eGold ? "ui_atlas/sevensign/sign_gold7" : "ui_atlas/levelup/privatetable");
        mNodes.picture->SetNativeSize();
        if (type == eTable) mNodes.picture->GetNode()->SetAnchoredPosition({0, 0});  // no amount below it
    } else {
        ShowText(mNodes.content,
                 type == eTimes ? fmt::format("X{}", number) : Localization::GetStr("LUCKY_SPIN_AGAIN"));
    }
}

void diaRewardItem::StartAniamition(Action arrived) {
    Node* n = GetNode();
    Node* halo = mNodes.halo->GetNode();
    SingleAnimation::Get(halo)->ShowAni(RotateTo(halo, {0, 0, 360}, 8).SetEase(eEase::eLinear).SetLoops(-1));
    MoveLocalTo(n, itemInitPos, 1);
    // Move and growth both take a second. The flag is set before arrived runs, so the callback
    // already finds this card finished.
    ScaleTo(n, Vec3(1.3f), 1).OnComplete([this, arrived] {
        isCurAniFinish = true;
        arrived();
    });
}

void diaRewardItem::SetCombineItemData(int64_t amount) {
    // Only the look changes: GetData still returns the card's own result. The amount is seen only
    // on a card with a picture, so gold or a table.
    SetGround(3, 3);
    ShowText(mNodes.amount, Amount(amount));
}

void diaRewardItem::Straighten() {
    // Cleared as well, since SetFloating sets the tilt from it again.
    rotateOffest = 0;
    GetNode()->SetLocalEuler(Vec3(0));
}

void diaRewardItem::SetFloating(bool on) {
    GetNode()->SetLocalEuler({0, 0, rotateOffest});
    // Wherever the card stands now becomes the centre, so this belongs after the flight.
    orgCenterPos = GetNode()->GetLocalPosition();
    _tmpAngle = 0;
    mIsFloating = on;
}

void diaRewardItem::OnUpdate() {
    constexpr float kRadius = 10, kSpeed = 5;
    if (!mIsFloating) return;
    // In radians: at 5 a second a round takes about 1.26 s, whatever the frame rate.
    _tmpAngle += (itemIndex ? -kSpeed : kSpeed) * Engine::Get().GetDeltaTime();
    GetNode()->SetLocalPosition(orgCenterPos + Vec3(std::cos(_tmpAngle), std::sin(_tmpAngle), 0) * kRadius);
}

}  // namespace cr
