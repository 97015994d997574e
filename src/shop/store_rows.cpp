/*
 * Fills and animates the rows of the store from the Lua tables, one row per table id. Packs for
 * money share StoreRow: their own Setup finds the nodes and passes them down, and the base sets
 * price, button and starting place before the rest is filled in. Setup has to run first, since
 * prices, slides and taps all use what it stores. A row starts transparent and becomes visible
 * through SlideIn or Show. A tap only sends a request to the server; no balance is changed here.
 */
#include "shop/store_rows.h"

#include <algorithm>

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
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using GoldNodes = storeBuyGoldsItem::Nodes;
// The names in a list take the place of {} one after another, so firstTime[0] is
// contentNode/frame_tr. The content node is bound twice, once as a node to move and once as the
// image whose background changes.
const ViewNodes<GoldNodes> kGold("storeBuyGoldsItem",
                                 {{"contentNode", &GoldNodes::content},
                                  {"contentNode", &GoldNodes::ground},
                                  {"contentNode/titleIcon_img", &GoldNodes::picture},
                                  {"contentNode/btnPurchase_tr", &GoldNodes::buy},
                                  {"contentNode/btnPurchase_tr/pay_txt", &GoldNodes::price},
                                  {"contentNode/discountNode_tr", &GoldNodes::badge},
                                  {"contentNode/discountNode_tr/oneLine_tr", &GoldNodes::oneLine},
                                  {"contentNode/discountNode_tr/oneLine_tr/oneline_txt", &GoldNodes::line},
                                  {"contentNode/discountNode_tr/twoLine_tr", &GoldNodes::twoLines},
                                  {"contentNode/discountNode_tr/twoLine_tr/twoline_text", &GoldNodes::upper},
                                  {"contentNode/discountNode_tr/twoLine_tr/twoline_disount", &GoldNodes::lower},
                                  {"contentNode/{}", &GoldNodes::firstTime, {"frame_tr", "activiIcon_tr", "plain_tr"}},
                                  {"contentNode/plain_tr/oldPrice", &GoldNodes::firstPlain},
                                  {"contentNode/discountPriceNode_tr", &GoldNodes::withBonus},
                                  {"contentNode/discountPriceNode_tr/oldPrice", &GoldNodes::plain},
                                  {"contentNode/discountPriceNode_tr/nowPrice", &GoldNodes::all},
                                  {"contentNode/normalPriceNode_tr", &GoldNodes::withoutBonus},
                                  {"contentNode/normalPriceNode_tr/price_txt", &GoldNodes::amount}});

// Plain pointers are enough here because these nodes are used only during Setup. The inherited
// parts are Refs, and StoreRow keeps its own copy of them for later prices, slides and taps.
struct GemNodes : StoreRow::Parts {
    Node *frame, *bonus, *withBonus, *withoutBonus;
    Image* picture;
    Text *percent, *plain, *all, *amount;
};
const ViewNodes<GemNodes> kGems("storeBuyGemsItem",
                                {{"contentNode", &GemNodes::content},
                                 {"contentNode/buy_yellowborder", &GemNodes::frame},
                                 {"contentNode/displayNode/gems_img", &GemNodes::picture},
                                 {"contentNode/btnPay", &GemNodes::buy},
                                 {"contentNode/btnPay/pay_txt", &GemNodes::price},
                                 {"contentNode/saveNode", &GemNodes::bonus},
                                 {"contentNode/saveNode/save_txt", &GemNodes::percent},
                                 {"contentNode/discountPriceNode", &GemNodes::withBonus},
                                 {"contentNode/discountPriceNode/oldPrice_txt", &GemNodes::plain},
                                 {"contentNode/discountPriceNode/nowPrice_txt", &GemNodes::all},
                                 {"contentNode/normalPriceNode", &GemNodes::withoutBonus},
                                 {"contentNode/normalPriceNode/normalPrice_txt", &GemNodes::amount}});

struct ExchangeNodes {
    Node *bonus, *buy;
    Image* picture;
    Text *gold, *gems;
};
const ViewNodes<ExchangeNodes> kExchange("BuyGemToGoldItem", {{"icon", &ExchangeNodes::picture},
                                                              {"discountNode_tr", &ExchangeNodes::bonus},
                                                              {"golds", &ExchangeNodes::gold},
                                                              {"btnBuy", &ExchangeNodes::buy},
                                                              {"btnBuy/num", &ExchangeNodes::gems}});

constexpr float kNear = 40;  // a pack comes from here, and has arrived before its neighbour shows

// The sprite comes first because the native size is taken from it.
void ShowPicture(const Ref<Image>& image, const std::string& sprite) {
    if (!image) return;
    image->SetSprite(sprite);
    image->SetNativeSize();
}

}  // namespace

// The text is set before its width is measured, as the line follows the new words. It is 4 wider
// than the words but no wider than the text's node: in a node of 120, words of 90 get a line of
// 94, and words of 130 get one of 120. A text without a child gets no line.
void ShowOldAmount(const Ref<Text>& text, std::string_view amount) {
    ShowAside(text, amount);
    if (!text || !text->GetNode()->GetChildCount()) return;
    Node* line = text->GetNode()->GetChild(0);
    const float most = text->GetNode()->GetSize().x;
    line->SetSizeDelta({std::min(text->GetPreferred().x + 4, most), line->GetSizeDelta().y});
}

// --- What is sold for money

void StoreRow::Setup(int id, const lua_table_interface& table, const Parts& parts) {
    // The id and the table have to be stored before GetWords reads the product below.
    mId = id;
    mParts = parts;
    // Only the address is kept, so the table must outlive the row.
    mTable = &table;
    mProduct = GetWords("purchase_tiers");
    // The default price stands until the phone's store names its own, so the button is not blank
    // meanwhile.
    ShowPrice(PurchaseMgr::Instance()->mDefaultPrice());
    ButtonWarp::Get(mParts.buy.Get(), kClick)
        ->SetClickFunc(GameCommonBtn::WarpClickFrequency({this, &StoreRow::OnClickBuy}, kBetweenTaps, ""));
    SlideOut();
}

// Prices are keyed by the product from purchase_tiers, not by the row's id.
void StoreRow::ShowPrice(const PurchaseMgr::Prices& prices) {
    const auto price = prices.find(mProduct);
    if (price == prices.end()) return LogError("{}中未包含该商品价格!!!!{}", What(), mId);
    ShowText(mParts.price, price->second);
}

// Rows follow each other by 0.2 s: place 0 starts at once, while place 3 waits 0.6 s, is opaque at
// 0.8 s and comes to rest at 1.6 s. The tween is returned so that the caller can act on its end.
Tween StoreRow::SlideIn(int place) {
    constexpr float kFade = .2f;
    Node* content = mParts.content.Get();
    const Tween slide = Sequence()
                            .Interval(static_cast<float>(place) * 0.2f)
                            .Append(MoveLocalTo(content, Vec3(0), 1, eAxis::eX).SetEase(eEase::eOutBack))
                            .Join(FadeTo(content->GetOrAdd<OpacityGroup>(), 1, kFade));
    SingleAnimation::Get(content)->ShowAni(slide);
    return slide;
}

/// Unseen, it takes no touch either: a tap never buys the pack that passes by.
void StoreRow::SlideOut() {
    Node* content = mParts.content.Get();
    // A slide still running would go on changing the position and opacity set below, so it is
    // ended first.
    SingleAnimation::Get(content)->ClearAni();
    content->GetOrAdd<OpacityGroup>()->SetAlpha(0);
    Vec3 place = content->GetLocalPosition();
    // Only x is replaced; SlideIn later brings it back to 0 and leaves the height alone.
    place.x = Mirrored::Place(GetNode(), {kNear, 0}).x;
    content->SetLocalPosition(place);
}

/// A guest hears first what an account is good for, and chooses.
void StoreRow::OnClickBuy() {
    if (!PhoneServices::Need()) return;
    // The product and the name are copied instead of capturing the row, because the question below
    // may still be open when the store has closed and destroyed its rows.
    const Action buy = [product = mProduct, what = What()] {
        LogInfo("{}: {}", what, product);
        gin::role::QuestBuy ask;
        ask.set_produceid(product);
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_QUEST_BUY, ask);
    };
    const GameLogin* login = LoginMgr::Instance()->mCurrentLogin;
    // A missing login is treated like a guest: the question comes first.
    if (login && login->LoginType() != eGuist) return buy();
    const Action nothing = [] {};  // who closes the question doesn't buy
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("BUY_L_14"), Localization::GetStr("BUY_L_15"), [] { LoginMgr::Instance()->Logout(); },
        Localization::GetStr("NET_4"), buy, Localization::GetStr("BUY_L_GUEST"), nothing);
}

// --- Gold

void storeBuyGoldsItem::Setup(int id) {
    // The nodes are found before the base Setup, which takes its content, button and price from
    // them.
    mNodes = kGold.Find(GetNode());
    StoreRow::Setup(id, XLuaMgr::Instance()->buy_gold, mNodes);
    ShowPicture(mNodes.picture, fmt::format("ui_atlas/sevensign/sign_gold{}", Get("picture_id")));
    Refresh();
}

// Each pack has one bit in goldrecharged, at the position of its id. With the value 5, binary 101,
// packs 0 and 2 have been bought and pack 1 still has its first offer, provided its recovery field
// is 1. The mask keeps the shift between 0 and 31, so ids that differ by 32 would share a bit. The
// unsigned cast makes the shift independent of the sign.
void storeBuyGoldsItem::Refresh() {
    const int bought = GameLobby::Instance()->GetPlayer().annexs().goldrecharged();
    const bool isFirst = Get("recovery") == 1 && !(static_cast<uint32_t>(bought) >> (mId & 31) & 1);
    for (auto& part : mNodes.firstTime) ShowNode(part, isFirst);
    mNodes.ground->SetSprite(isFirst ? "ui_atlas/store/buy_bar_purple" : "ui_atlas/mail/mail_bar_yellow");
    isFirst ? ShowFirstOffer() : ShowNormal();
}

// The discount counts in ten-thousandths: with 20000 and a plain amount of 5000 the row shows
// 10000, and the badge is given 2. The big amount uses the layout without bonus, while the
// struck-out one belongs to the parts shown only with the first purchase.
void storeBuyGoldsItem::ShowFirstOffer() {
    const int discount = Get("discount"), plain = Get("original_price_obtained");
    ShowNode(mNodes.withBonus, false);
    ShowNode(mNodes.withoutBonus, true);
    ShowAside(mNodes.amount,
              Amount(static_cast<int64_t>(static_cast<float>(discount) / 10000.f * static_cast<float>(plain))));
    ShowOldAmount(mNodes.firstPlain, Amount(plain));  // else the amount seems to be doubled once more
    ShowBadge("buy_yellow", Localization::Format(GetWords("localization_id_2"), discount / 10000));
}

// The rate counts in hundredths of a percent, so 1500 puts 15 into the words. With a rate of 0 the
// row shows one amount; otherwise it shows the plain amount struck out beside the full one, which
// comes from the table and is not calculated here.
void storeBuyGoldsItem::ShowNormal() {
    const int bonus = Get("extra_gain_rate"), plain = Get("original_price_obtained");
    ShowNode(mNodes.withBonus, bonus != 0);
    ShowNode(mNodes.withoutBonus, bonus == 0);
    ShowOldAmount(mNodes.plain, Amount(plain));
    ShowAside(mNodes.all, Amount(Get("actual_acquisition")));
    ShowAside(mNodes.amount, Amount(plain));
    const std::string key = GetWords("localization_id"), more = Localization::Format("BUY_L_13", bonus / 100);
    // The word nil means the pack has no label of its own, so the bonus takes the single line.
    // With a label the bonus goes below it, and a rate of 0 leaves that place empty, which selects
    // the badge with one line.
    if (key == "nil") return ShowBadge("buy_red", more);
    ShowBadge("buy_blue", Localization::GetStr(key), bonus ? more : "");
}

// An empty second text chooses the layout with one line. Both layouts are filled, but only one is
// visible; the line breaks go into the single line alone, and the upper text keeps its spaces.
void storeBuyGoldsItem::ShowBadge(const char* sprite, const std::string& above, const std::string& below) {
    mNodes.badge->SetSprite(std::string("ui_atlas/store/") + sprite);
    ShowNode(mNodes.oneLine, below.empty());
    ShowNode(mNodes.twoLines, !below.empty());
    std::string line = above;  // words stand below each other: the badge is round
    std::ranges::replace(line, ' ', '\n');
    ShowText(mNodes.line, line);
    ShowText(mNodes.upper, above);
    ShowText(mNodes.lower, below);
}

// --- Gems

void storeBuyGemsItem::Setup(int id, bool isLast) {
    const GemNodes n = kGems.Find(GetNode());
    StoreRow::Setup(id, XLuaMgr::Instance()->buying_diamonds, n);
    // The rate has the same unit as for gold: 1500 is shown as 15.
    const int bonus = Get("extra_gain_rate"), plain = Get("original_price_obtained");
    ShowNode(n.bonus, bonus != 0);
    ShowNode(n.withBonus, bonus != 0);
    ShowNode(n.withoutBonus, bonus == 0);
    ShowText(n.percent, Localization::Format("BUY_L_10", bonus / 100));
    ShowOldAmount(n.plain, Localization::Format("BUY_L_12", Amount(plain)));
    ShowText(n.all, Localization::Format("BUY_L_12", Amount(Get("actual_acquisition"))));
    ShowText(n.amount, Localization::Format("BUY_L_12", plain));
    ShowPicture(n.picture, fmt::format("ui_atlas/store/gems{}", Get("picture_id")));
    ShowNode(n.frame, isLast);
}

// --- Gold for gems

void storeBuyGemToGoldItem::Setup(int id) {
    mId = id;
    const auto& table = XLuaMgr::Instance()->exchange_gold;
    const ExchangeNodes n = kExchange.Find(GetNode());
    ShowPicture(n.picture, fmt::format("ui_atlas/sevensign/sign_gold{}", id));
    // This field is already in percent, unlike the rates of the packs for money: 15 becomes +15%,
    // and anything below 1 hides the badge.
    const int more = table.GetInt(id, "extra_gold");
    ShowNode(n.bonus, more >= 1);
    // The words are expected on the badge's first child, which must exist.
    if (auto* words = n.bonus->GetChild(0)->Get<Text>()) words->SetText("+" + Amount(more) + "%");
    ShowAside(n.gold, Amount(table.GetInt(id, "show_gold")));
    ShowText(n.gems, Amount(table.GetInt(id, "expend_gem")));
    // The id is copied, so the request does not depend on the row.
    const Action change = [id] {
        gin::role::Exchange ask;
        ask.set_index(id);
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GEM_TO_GOLD, ask);
    };
    ButtonWarp::Get(n.buy, kClick)->SetClickFunc(GameCommonBtn::WarpClickFrequency(change, kBetweenTaps, ""));
    // The row is made transparent before its fade begins. Here the id serves as the place: id 4
    // starts after 0.2 s. When the page is chosen later, the store counts places from 0 instead.
    Reset();
    Show(id);
}

void storeBuyGemToGoldItem::Show(int place) {
    SingleAnimation::Get(GetNode())->ShowAni(
        FadeTo(GetNode()->GetOrAdd<OpacityGroup>(), 1, 0.2f).SetDelay(static_cast<float>(place) * 0.05f));
}

void storeBuyGemToGoldItem::Reset() {
    // The fade is ended before the opacity is set, or it would bring the row back into sight.
    SingleAnimation::Get(GetNode())->ClearAni();
    GetNode()->GetOrAdd<OpacityGroup>()->SetAlpha(0);
}

}  // namespace cr
