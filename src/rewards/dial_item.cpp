#include "rewards/dial_item.h"

#include <cmath>

#include "core/animation_holder.h"
#include "core/localization.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/dialRewardItem",
                       {"ItemNode/itemBg/onlyText/content", "ItemNode/itemBg/IconAndText/labelDes",
                        "ItemNode/itemBg/IconAndText/pic", "lightEffect"});

const std::string kArt = "ui_atlas/activity/luckspin_";
constexpr const char* kWithPicture = "ItemNode/itemBg/IconAndText";

void SetGround(Node* n, int ground, int halo) {
    n->Find<Image>("ItemNode/itemBg")->SetSprite(fmt::format("{}bonus{}", kArt, ground));
    n->Find<Image>("lightEffect")->SetSprite(fmt::format("{}light{}", kArt, halo));
}

}  // namespace

void diaRewardItem::InitData(const Data& data, int slot, Vec3 place, Action arrived) {
    mCurItemData = data;
    itemIndex = slot;
    itemInitPos = place;
    if (slot) rotateOffest = -rotateOffest;
    ShowLooks();
    Node* n = GetNode();
    n->SetLocalPosition({0, 170, 0});
    n->SetLocalScale(Vec3(0));
    n->SetLocalEuler({0, 0, rotateOffest});
    StartAniamition(std::move(arrived));
}

void diaRewardItem::ShowLooks() {
    Node* n = GetNode();
    const auto [type, number] = mCurItemData;
    const bool hasPicture = type == eGold || type == eTable;
    ShowPart(n, "ItemNode/itemBg/onlyText", !hasPicture);
    ShowPart(n, kWithPicture, hasPicture);
    SetGround(n, type == eGold ? 2 : 1, type == eGold ? 1 : 2);
    if (hasPicture) {
        ShowText(n, "ItemNode/itemBg/IconAndText/labelDes", type == eGold ? Amount(number) : "");
        auto* picture = n->Find<Image>("ItemNode/itemBg/IconAndText/pic");
        picture->SetSprite(type == eGold ? "ui_atlas/sevensign/sign_gold7" : "ui_atlas/levelup/privatetable");
        picture->SetNativeSize();
    } else {
        ShowText(n, "ItemNode/itemBg/onlyText/content",
                 type == eTimes ? fmt::format("X{}", number) : Localization::GetStr("LUCKY_SPIN_AGAIN"));
    }
}

void diaRewardItem::StartAniamition(Action arrived) {
    Node* n = GetNode();
    Node* halo = n->Find("lightEffect");
    SingleAnimation::Get(halo)->ShowAni(RotateTo(halo, {0, 0, 360}, 8).SetEase(eEase::eLinear).SetLoops(-1));
    MoveLocalTo(n, itemInitPos, 1);
    ScaleTo(n, Vec3(1.3f), 1).OnComplete([this, arrived] {
        isCurAniFinish = true;
        arrived();
    });
}

void diaRewardItem::SetCombineItemData(int64_t amount) {
    SetGround(GetNode(), 3, 3);
    ShowText(GetNode(), "ItemNode/itemBg/IconAndText/labelDes", Amount(amount));
}

void diaRewardItem::Straighten() {
    rotateOffest = 0;
    GetNode()->SetLocalEuler(Vec3(0));
}

void diaRewardItem::SetFloating(bool on) {
    GetNode()->SetLocalEuler({0, 0, rotateOffest});
    orgCenterPos = GetNode()->GetLocalPosition();
    _tmpAngle = 0;
    mIsFloating = on;
}

void diaRewardItem::OnUpdate() {
    constexpr float kRadius = 10, kSpeed = 5;
    if (!mIsFloating) return;
    _tmpAngle += (itemIndex ? -kSpeed : kSpeed) * Engine::Get().GetDeltaTime();
    GetNode()->SetLocalPosition(orgCenterPos + Vec3(std::cos(_tmpAngle), std::sin(_tmpAngle), 0) * kRadius);
}

}  // namespace cr
