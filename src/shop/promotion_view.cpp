/*
 * Shows the special offer as a page of its own and as a small sign in the lobby and the store, and
 * takes the player from the tap to the payment. ShowOffer refreshes the signs and puts the page on
 * the stack if its index is new. A tap on the page only asks the server; the answer brings a
 * token, and with it Buy turns to the current store. The page closes when a charge succeeds or the
 * countdown ends.
 */
#include "shop/promotion_view.h"

#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "contracts/role_shop.pb.h"
#include "core/button_warp.h"
#include "core/game_common_btn.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "engine/tween.h"
#include "lobby/count_down.h"
#include "lobby/game_lobby.h"
#include "lobby/offers.h"
#include "lobby/view_parts.h"
#include "shop/purchase_mgr.h"
#include "shop/store_rows.h"

namespace cr {
namespace {

/// The way back to the offer, with the time that is left.
struct Sign {
    Node *all, *time;
};
const ViewNodes<Sign> kLobbySign("lobby_view_v2", {{"AlphaEvent_tr/buychip_tr/offer_tr", &Sign::all},
                                                   {"AlphaEvent_tr/buychip_tr/offer_tr/time_txt", &Sign::time}}),
    kStoreSign("store_view", {{"offer_tr", &Sign::all}, {"offer_tr/time_txt", &Sign::time}});

// The same name is the key into the price list and the product that the store is asked to sell.
std::string ProductOf(int offer) {
    return XLuaMgr::Instance()->special_offer.GetStr(offer, "purchase_tiers");
}

// No login at all counts as a guest too, which also keeps the null pointer from being followed.
bool IsGuest() {
    const GameLogin* login = LoginMgr::Instance()->mCurrentLogin;
    return !login || login->LoginType() == eGuist;
}

}  // namespace

const ViewNodes<promotion_view::Nodes> promotion_view::kNodes(
    "promotion_view", {{"mask_tr", &Nodes::mask},
                       {"ViewNode_tr/constNode/bar_blue2/close_tr", &Nodes::close},
                       {"ViewNode_tr/constNode/ani/light{}_tr", &Nodes::lights, 1},
                       {"ViewNode_tr/constNode/details/timebg/time_txt", &Nodes::time},
                       {"ViewNode_tr/constNode/details/original_cargo_txt", &Nodes::plainAmount},
                       {"ViewNode_tr/constNode/details/cargo_txt", &Nodes::amount},
                       {"ViewNode_tr/constNode/details/buy_tr", &Nodes::buy},
                       {"ViewNode_tr/constNode/details/buy_tr/price_txt", &Nodes::price}});

void promotion_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
}

void promotion_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(eMsgId::CMD_S2C_ROLE_BUY_SPECIAL_OFFER, this, &promotion_view::Buy);
    // This must come before GetGoods below: a store like DumbIAP tells eFreshStore from within
    // that call, and a page not yet registered would miss it. OnHide takes back the same two ids.
    for (eMsg id : {eMsg::eFreshStore, eMsg::eChargeSuc}) MsgMgr::Instance()->Regist(id, this);
    // The page shares ownership, so the offer that it shows stays readable even when Offers turns
    // to another.
    specialOfferInfo = Offers::Get().SpecialOffer;
    constexpr float kNothingToSee = 10;
    // Without an offer there is nothing to fill in, so the rest is skipped and the page closes
    // itself after a while. HandleMsg may still be called in that time and checks the pointer
    // again.
    if (!specialOfferInfo) return void(After(kNothingToSee, {this, &promotion_view::Close}).SetOwner(GetNode()));

    const int index = specialOfferInfo->index();
    // The known price is shown at once, or an empty text if there is none; the store's own follows
    // through HandleMsg.
    const auto& prices = PurchaseMgr::Instance()->mDefaultPrice();
    const auto price = prices.find(ProductOf(index));
    ShowPrice(price == prices.end() ? "" : price->second);
    if (IStore* store = PurchaseMgr::Instance()->mCurrentStore) store->GetGoods();

    constexpr float kBlink = 1.7f;
    for (const auto& light : mNodes.lights)
        if (Node* n = light.Get())
            Sequence().Interval(kBlink).Call([n] { n->SetActive(!n->IsActive()); }).SetLoops(-1).SetOwner(n);

    CountDown::Set(mNodes.time.Get(), Offers::Get().mSpecialOfferEnd, {this, &promotion_view::Close});
    const auto& offers = XLuaMgr::Instance()->special_offer;
    ShowOldAmount(mNodes.plainAmount, Amount(offers.GetInt(index, "original_price_obtained")));
    ShowText(mNodes.amount, Amount(offers.GetInt(index, "actual_acquisition")));
    // No money moves here. The payment starts in Buy, when the server has answered with a token.
    // The index is captured by value, since OnShow is long over when the tap comes.
    const Action buy = [index] {
        if (!PhoneServices::Need()) return;
        gin::role::BuySpecialOffer ask;
        ask.set_index(index);
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_BUY_SPECIAL_OFFER, ask);
    };
    ButtonWarp::Get(mNodes.buy.Get(), kClick)->SetClickFunc(GameCommonBtn::WarpClickFrequency(buy, kBetweenTaps, ""));
}

void promotion_view::OnHide() {
    PopPage::OnHide();
    mAnswers.reset();
    for (eMsg id : {eMsg::eFreshStore, eMsg::eChargeSuc}) MsgMgr::Instance()->UnRegist(id, this);
}

bool promotion_view::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eChargeSuc) return Close(), true;
    const auto* prices = Read<eMsg::eFreshStore>(extra);
    if (!prices || !specialOfferInfo) return false;
    // A list that doesn't name this product leaves the shown price as it is.
    if (const auto price = prices->find(ProductOf(specialOfferInfo->index())); price != prices->end())
        ShowPrice(price->second);
    return false;
}

void promotion_view::ShowPrice(std::string_view price) {
    ShowText(mNodes.price, price);
}

/// The offer is for accounts: a guest learns how to get one.
void promotion_view::Buy(const gin::role::BuySpecialOfferRet& answer) {
    LogInfo("热卖购买{}", answer.index());
    // The server has answered by now, but a guest's token goes unused: the store isn't called, and
    // the box offers to log out instead.
    if (IsGuest()) {
        UIManager::Instance()->OpenMessageBox(
            Localization::GetStr("BUY_L_14"), Localization::GetStr("OFFER_GUEST"),
            [] { LoginMgr::Instance()->Logout(); }, Localization::GetStr("NET_4"));
        return;
    }
    if (IStore* store = PurchaseMgr::Instance()->mCurrentStore) store->Buy(answer.token(), ProductOf(answer.index()));
}

void ShowOffer() {
    ShowOfferSigns();
    const Offers& offers = Offers::Get();
    const int index = offers.SpecialOfferLeft() ? offers.SpecialOffer->index() : 0;
    // The index is stored on each call, 0 when no time is left. With 0 stored, offer 3 opens the
    // page; a second call finds 3 and does nothing. When the offer ends, 0 is stored and no page
    // opens, so a later offer 3 counts as new.
    if (std::exchange(PurchaseMgr::Instance()->mShownOffer, index) != index && index)
        StackUIManager::Instance()->AddUi("promotion_view");
}

void ShowOfferSigns() {
    const int64_t left = Offers::Get().SpecialOfferLeft();
    for (auto [name, nodes] : {std::pair("lobby_view_v2", &kLobbySign), {"store_view", &kStoreSign}}) {
        Node* view = UIManager::Instance()->UiParent()->Find(name);
        // Either view may not exist at the moment; its sign is then passed over.
        if (!view) continue;
        const Sign sign = nodes->Find(view);
        ShowNode(sign.all, left > 0);
        // The callback runs when the time is up, perhaps long after this call, so it holds a Ref
        // and not the bare pointer.
        if (left) CountDown::SetLeft(sign.time, left, [all = Ref(sign.all)] { ShowNode(all, false); });
    }
}

}  // namespace cr
