#include "rummy/rummy13/results/player_item.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/localization.h"
#include "engine/image.h"
#include "lobby/lobby_types.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "table/card_widget.h"

namespace cr {

using enum PlayMethodType;

static constexpr const char* kStrip = "innerScroll_tr/Viewport/Content_tr";

void PlayerItem::SetPlayerData(const gin::game::PlayerSettle& settle, bool needAni, int joker, int gameType) {
    FreshInfo(settle, gameType);
    const bool hasLeft = settle.actionstate() == static_cast<int>(ePlayerActionState::eLeaveTable);
    const GinVodiGroups hand(ReadGroups(settle.groups()), joker, hasLeft);
    GroupMoveCor(hand, needAni ? .07f : 0);
    const bool hasDropped = settle.actionstate() == static_cast<int>(ePlayerActionState::eDroped);
    if (settle.winstate() == 0 || hasLeft || hasDropped || hand.CanCalcInvalidNum()) return;
    // Why the melds count, too.
    ShowText(GetNode(), "info/house_txt", Localization::GetStr(hand.HasPure() ? "JS_ONE_RUN" : "JS_NO_PURE"));
    ShowPart(GetNode(), "info/house_txt", true);
}

void PlayerItem::FreshInfo(const gin::game::PlayerSettle& settle, int gameType) {
    Node* row = GetNode();
    const bool isWinner = settle.winstate() == 0, isSelf = RoleInfo::Instance()->isSelfId(settle.id());
    const bool isPool = gameType == static_cast<int>(Play_Pool), isPrix = gameType == static_cast<int>(Play_13PRIX);
    auto picture = [row](std::string_view path, const std::string& name) {
        auto* image = row->Find<Image>(path);
        if (image) image->SetSprite("ui_atlas/" + name);
        return image;
    };

    const auto& head = settle.headinfo();
    ShowText(row, "head/name_txt", head.name());
    ShowText(row, "head/getCoinNum_txt", Amount(settle.totalmoney()));
    AvatorSetUtil::Instance()->SetImage(row->Find<Image>("head/mask/head_img"), head.icon(), head.avator(), false);
    ShowPart(row, "head/own_img", isSelf);
    const bool hasDropped = settle.actionstate() == static_cast<int>(ePlayerActionState::eDroped);
    const char* sign = hasDropped ? "drop" : isWinner ? "winner" : "lost";
    if (auto* image = picture("head/res_img", std::string("cards/sign_") + sign)) image->SetNativeSize();
    picture("", isWinner ? "jiesuan/js_green" : isSelf ? "jiesuan/js_red" : "jiesuan/js_grey");

    const char* title = isPool   ? "JS_UI_06"
                        : isPrix ? (isWinner ? "JS_UI_18" : "JS_UI_19")
                                 : (isWinner ? "JS_UI_04" : "JS_UI_05");
    ShowText(row, "info/pointTitle_txt", Localization::GetStr(title));
    ShowText(row, "info/pointNum_txt", std::to_string(settle.misc()));
    const bool isBad = isPool ? settle.gold() > 0 : settle.gold() < 0;
    auto *box = row->Find<Image>("info/pointback_img"), *look = row->Find<Image>(isBad ? "red_img" : "green_img");
    if (box && look) box->SetSprite(look->GetSprite());
    for (const char* money : {"info/purse_img", "info/coinNum_txt"}) ShowPart(row, money, !isPool);
    ShowPart(row, "info/all_pointNum_txt", isPool);
    ShowText(row, "info/all_pointNum_txt", Amount(PoolPointData::Get()->GetPoint(settle.id())));
    if (auto* coins = row->Find<Text>("info/coinNum_txt")) {
        coins->SetText((settle.gold() > 0 ? "+" : "") + Amount(settle.gold()));
        coins->SetColor(settle.gold() < 0 ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1});
    }
}

std::vector<GinVodiGroup> PlayerItem::GetShownGroups(const GinVodiGroups& hand) {
    std::vector<GinVodiGroup> shown;
    CardList strays;
    for (auto& group : hand.GetSortGroups()) {
        if (group.VodiNum() > 2)
            shown.push_back(group);
        else
            strays.insert(strays.end(), group.mPokes.begin(), group.mPokes.end());
    }
    shown.emplace_back(std::move(strays), 0);
    return shown;
}

void PlayerItem::GroupMoveCor(const GinVodiGroups& hand, float interval) {
    Node* strip = GetNode()->Find(kStrip);
    if (!strip) return;
    const auto groups = GetShownGroups(hand);
    auto widthOf = [this](const GinVodiGroup& group) {
        return mSize.mGroupInter + mSize.mCardWidth + mSize.mCardInter * static_cast<float>(group.VodiNum() - 1);
    };
    float width = 2 * mSize.mMarginOffset;
    for (auto& group : groups) width += widthOf(group);
    strip->SetSize({width, strip->GetSize().y});
    strip->SetAnchoredPosition({0, 0});
    // Many small groups need more room than the strip has.
    const float room = strip->GetParent()->GetRect().w;
    if (room > 0 && width * strip->GetLocalScale().x > room) strip->SetLocalScale(room / width);

    float left = mSize.mMarginOffset, wait = 0;
    for (auto& group : groups) {
        if (group.mPokes.empty()) continue;
        float x = left + (mSize.mCardWidth + mSize.mGroupInter) / 2;
        for (const GinVodiData& data : group.mPokes) {
            auto* card = GinVodiMono::CreateCard(data);
            if (!card) return;
            Node* n = card->GetNode();
            n->SetParent(strip, false);
            n->SetAnchors({0, 1}, {0, 1});
            card->SetScaleRotateOri();
            n->SetLocalScale(mSize.mCardWidth / n->GetSize().x);
            const Vec2 to(x, -strip->GetSize().y / 2);
            n->SetAnchoredPosition(interval > 0 ? to - Vec2(0, 200) : to);
            if (interval > 0)
                SingleAnimation::Get(n)->ShowAni(
                    MoveAnchoredTo(n, to, mSize.mSeconds).SetEase(eEase::eLinear).SetDelay(wait));
            wait += interval;
            x += mSize.mCardInter;
        }
        SetGroupOuterColor(group, left, widthOf(group) - 5, wait);
        left += widthOf(group);
    }
}

void PlayerItem::SetGroupOuterColor(const GinVodiGroup& group, float left, float width, float wait) {
    Node* pattern = GetNode()->Find(std::string(kStrip) + "/outer_img");
    if (!pattern) return;
    Node* outline = pattern->Clone(pattern->GetParent());
    outline->SetAsFirst();
    outline->SetActive(true);
    outline->SetSize({width, mSize.mCardHeight + 10});
    outline->SetAnchoredPosition({left + 2.5f + width / 2, -outline->GetParent()->GetSize().y / 2});
    const GroupColor& c = group.GetCircleColor();
    auto* image = outline->Get<Image>();
    if (!image) return;
    image->SetColor({c[0], c[1], c[2], wait > 0 ? 0 : c[3]});
    if (wait > 0) SingleAnimation::Get(outline)->ShowAni(FadeTo(image, c[3], .3f).SetDelay(wait + mSize.mSeconds));
}

}  // namespace cr
