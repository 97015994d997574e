#include "shop/store_rows.h"

#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "contracts/common.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/game_common_btn.h"
#include "core/localization.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

const ViewPaths kGoldPaths("prefab/ui/storeBuyGoldsItem",
                           {"contentNode/titleIcon_img", "contentNode/discountNode_tr/oneLine_tr/oneline_txt",
                            "contentNode/discountNode_tr/twoLine_tr/twoline_text",
                            "contentNode/discountNode_tr/twoLine_tr/twoline_disount",
                            "contentNode/discountPriceNode_tr/oldPrice", "contentNode/discountPriceNode_tr/nowPrice",
                            "contentNode/normalPriceNode_tr/price_txt", "contentNode/btnPurchase_tr/pay_txt",
                            "contentNode/activiIcon_tr", "contentNode/frame_tr", "contentNode/plain_tr/oldPrice"});
const ViewPaths kGemPaths("prefab/ui/storeBuyGemsItem",
                          {"contentNode/buy_yellowborder", "contentNode/saveNode/save_txt",
                           "contentNode/btnPay/pay_txt", "contentNode/normalPriceNode/normalPrice_txt",
                           "contentNode/discountPriceNode/oldPrice_txt", "contentNode/discountPriceNode/nowPrice_txt",
                           "contentNode/displayNode/gems_img"});
const ViewPaths kExchangePaths("prefab/ui/BuyGemToGoldItem", {"icon", "golds", "discountNode_tr", "btnBuy/num"});

constexpr float kAway = 1280;  // where a row waits

void ShowPicture(Node* at, std::string_view path, const std::string& sprite) {
    if (auto* image = at->Find<Image>(path)) {
        image->SetSprite(sprite);
        image->SetNativeSize();
    }
}

}  // namespace

void ShowOldAmount(Node* at, std::string_view path, std::string_view amount) {
    ShowAside(at, path, amount);
    auto* text = at->Find<Text>(path);
    if (!text || !text->GetNode()->GetChildCount()) return;
    Node* line = text->GetNode()->GetChild(0);
    const float most = text->GetNode()->GetSize().x;
    line->SetSizeDelta({std::min(text->GetPreferred().x + 4, most), line->GetSizeDelta().y});
}

// --- What is sold for money

void StoreRow::Setup(int id, const lua_table_interface& table, std::string_view button, std::string_view price) {
    mId = id;
    mTable = &table;
    mProduct = GetWords("purchase_tiers");
    Node* buy = Content()->Find(button);
    mPrice = buy->Find<Text>(price);
    ShowPrice(PurchaseMgr::Instance()->mDefaultPrice());
    ButtonWarp::Get(buy, kClick)
        ->SetClickFunc(GameCommonBtn::WarpClickFrequency({this, &StoreRow::OnClickBuy}, kBetweenTaps, ""));
    SlideOut();
}

void StoreRow::ShowPrice(const PurchaseMgr::Prices& prices) {
    const auto price = prices.find(mProduct);
    if (price == prices.end()) return LogError("{}中未包含该商品价格!!!!{}", What(), mId);
    if (mPrice) mPrice->SetText(price->second);
}

Tween StoreRow::SlideIn(int place) {
    const Tween slide = MoveLocalTo(Content(), Vec3(0), 1, eAxis::eX)
                            .SetDelay(static_cast<float>(place) * 0.2f)
                            .SetEase(eEase::eOutBack);
    SingleAnimation::Get(Content())->ShowAni(slide);
    return slide;
}

void StoreRow::SlideOut() {
    SingleAnimation::Get(Content())->ClearAni();
    Vec3 place = Content()->GetLocalPosition();
    place.x = Mirrored::Place(GetNode(), {kAway, 0}).x;  // beyond the end of its row
    Content()->SetLocalPosition(place);
}

/// A guest hears first what an account is good for, and chooses.
void StoreRow::OnClickBuy() {
    if (!PhoneServices::Need()) return;
    const Action buy = [product = mProduct, what = What()] {
        LogInfo("{}: {}", what, product);
        gin::role::QuestBuy ask;
        ask.set_produceid(product);
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_QUEST_BUY, ask);
    };
    const GameLogin* login = LoginMgr::Instance()->mCurrentLogin;
    if (login && login->LoginType() != eGuist) return buy();
    const Action nothing = [] {};  // who closes the question doesn't buy
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("BUY_L_14"), Localization::GetStr("BUY_L_15"), [] { LoginMgr::Instance()->Logout(); },
        Localization::GetStr("NET_4"), buy, Localization::GetStr("BUY_L_GUEST"), nothing);
}

// --- Gold

void storeBuyGoldsItem::Setup(int id) {
    StoreRow::Setup(id, XLuaMgr::Instance()->buy_gold, "btnPurchase_tr", "pay_txt");
    ShowPicture(Content(), "titleIcon_img", fmt::format("ui_atlas/sevensign/sign_gold{}", Get("picture_id")));
    Refresh();
}

void storeBuyGoldsItem::Refresh() {
    const int bought = GameLobby::Instance()->GetPlayer().annexs().goldrecharged();
    const bool isFirst = Get("recovery") == 1 && !(static_cast<uint32_t>(bought) >> (mId & 31) & 1);
    ShowPart(Content(), "frame_tr", isFirst);
    ShowPart(Content(), "activiIcon_tr", isFirst);
    ShowPart(Content(), "plain_tr", isFirst);
    Content()->Get<Image>()->SetSprite(isFirst ? "ui_atlas/store/buy_bar_purple" : "ui_atlas/mail/mail_bar_yellow");
    isFirst ? ShowFirstOffer() : ShowNormal();
}

void storeBuyGoldsItem::ShowFirstOffer() {
    const int discount = Get("discount"), plain = Get("original_price_obtained");
    ShowPart(Content(), "discountPriceNode_tr", false);
    ShowPart(Content(), "normalPriceNode_tr", true);
    ShowAside(Content(), "normalPriceNode_tr/price_txt",
              Amount(static_cast<int64_t>(static_cast<float>(discount) / 10000.f * static_cast<float>(plain))));
    ShowOldAmount(Content(), "plain_tr/oldPrice", Amount(plain));  // else the amount seems to be doubled once more
    ShowBadge("buy_yellow", Localization::Format(GetWords("localization_id_2"), discount / 10000));
}

void storeBuyGoldsItem::ShowNormal() {
    const int bonus = Get("extra_gain_rate"), plain = Get("original_price_obtained");
    ShowPart(Content(), "discountPriceNode_tr", bonus != 0);
    ShowPart(Content(), "normalPriceNode_tr", bonus == 0);
    ShowOldAmount(Content(), "discountPriceNode_tr/oldPrice", Amount(plain));
    ShowAside(Content(), "discountPriceNode_tr/nowPrice", Amount(Get("actual_acquisition")));
    ShowAside(Content(), "normalPriceNode_tr/price_txt", Amount(plain));
    const std::string key = GetWords("localization_id"), more = Localization::Format("BUY_L_13", bonus / 100);
    if (key == "nil") return ShowBadge("buy_red", more);
    ShowBadge("buy_blue", Localization::GetStr(key), bonus ? more : "");
}

void storeBuyGoldsItem::ShowBadge(const char* sprite, const std::string& above, const std::string& below) {
    Node* badge = Content()->Find("discountNode_tr");
    badge->Get<Image>()->SetSprite(std::string("ui_atlas/store/") + sprite);
    ShowPart(badge, "oneLine_tr", below.empty());
    ShowPart(badge, "twoLine_tr", !below.empty());
    ShowText(badge, "oneLine_tr/oneline_txt", above);
    ShowText(badge, "twoLine_tr/twoline_text", above);
    ShowText(badge, "twoLine_tr/twoline_disount", below);
}

// --- Gems

void storeBuyGemsItem::Setup(int id, bool isLast) {
    StoreRow::Setup(id, XLuaMgr::Instance()->buying_diamonds, "btnPay", "pay_txt");
    const int bonus = Get("extra_gain_rate"), plain = Get("original_price_obtained");
    ShowPart(Content(), "saveNode", bonus != 0);
    ShowPart(Content(), "discountPriceNode", bonus != 0);
    ShowPart(Content(), "normalPriceNode", bonus == 0);
    ShowText(Content(), "saveNode/save_txt", Localization::Format("BUY_L_10", bonus / 100));
    ShowOldAmount(Content(), "discountPriceNode/oldPrice_txt", Localization::Format("BUY_L_12", Amount(plain)));
    ShowText(Content(), "discountPriceNode/nowPrice_txt",
             Localization::Format("BUY_L_12", Amount(Get("actual_acquisition"))));
    ShowText(Content(), "normalPriceNode/normalPrice_txt", Localization::Format("BUY_L_12", plain));
    ShowPicture(Content(), "displayNode/gems_img", fmt::format("ui_atlas/store/gems{}", Get("picture_id")));
    ShowPart(Content(), "buy_yellowborder", isLast);
}

// --- Gold for gems

void storeBuyGemToGoldItem::Setup(int id) {
    mId = id;
    const auto& table = XLuaMgr::Instance()->exchange_gold;
    Node* n = GetNode();
    ShowPicture(n, "icon", fmt::format("ui_atlas/sevensign/sign_gold{}", id));
    const int more = table.GetInt(id, "extra_gold");
    ShowPart(n, "discountNode_tr", more >= 1);
    if (auto* words = n->Find("discountNode_tr")->GetChild(0)->Get<Text>()) words->SetText("+" + Amount(more) + "%");
    ShowAside(n, "golds", Amount(table.GetInt(id, "show_gold")));
    ShowText(n, "btnBuy/num", Amount(table.GetInt(id, "expend_gem")));
    const Action change = [id] {
        gin::role::Exchange ask;
        ask.set_index(id);
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GEM_TO_GOLD, ask);
    };
    ButtonWarp::Get(n->Find("btnBuy"), kClick)
        ->SetClickFunc(GameCommonBtn::WarpClickFrequency(change, kBetweenTaps, ""));
    Reset();
    Show(id);
}

void storeBuyGemToGoldItem::Show(int place) {
    SingleAnimation::Get(GetNode())->ShowAni(
        FadeTo(GetNode()->GetOrAdd<OpacityGroup>(), 1, 0.2f).SetDelay(static_cast<float>(place) * 0.05f));
}

void storeBuyGemToGoldItem::Reset() {
    SingleAnimation::Get(GetNode())->ClearAni();
    GetNode()->GetOrAdd<OpacityGroup>()->SetAlpha(0);
}

}  // namespace cr
