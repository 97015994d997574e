/*
 * Registers the store's views and a set of callbacks in RoomHooks, through which a table opens a
 * page and other code shows offers, buys and consumes. The login callback decides which purchase
 * store is current. Buying and consuming look that store up at the moment of the call, so a store
 * chosen later is used without registering again.
 */
#include "shop/shop.h"

#include <optional>

#include "boot/phone_services.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "lobby/game_choice.h"
#include "shop/gold2gem_view.h"
#include "shop/google_iap.h"
#include "shop/promotion_view.h"
#include "shop/purchase_mgr.h"
#include "shop/store_view.h"

namespace cr {

/// Whoever comes back to the lobby finds the offer that was closed.
struct OfferWatch : IMsg {
    bool HandleMsg(int, eMsg, const Extra&) override {
        ShowOfferSigns();
        return false;
    }
};

/// Where nothing can be paid, the phone's store still names its prices.
static void ChooseStore() {
    PurchaseMgr::Instance()->SetCurrentPurchase();
    if (PhoneServices::sAreHere) return;
    static std::optional<GetGoodsDumbIAP> sOnlyPrices;
    // Each call builds the object afresh in the same static storage, so the pointer handed over
    // stays valid after this function returns.
    PurchaseMgr::Instance()->SetCurrentPurchase(&sOnlyPrices.emplace(*GoogleIAP::Instance()));
}

void RegistShop() {
    static OfferWatch watch;
    // The static is built only once per process, so a second call resets it here before it is
    // registered again.
    watch = {};
    MsgMgr::Instance()->Regist(eMsg::eLobbyViewShow, &watch);
    UIManager::RegistView<store_view>();
    UIManager::RegistView<innerStore_view>();
    UIManager::RegistView<gold2gem_view>();
    UIManager::RegistView<promotion_view>();
    RoomHooks::Get().shop = {
        .openAtTable =
            [](RoomHooks::Shop::ePage page) {
                const bool isForGems = GameChoice::Get().mCurChooseGameType == PlayMethodType::Play_TeenPattiGem;
                if (page == RoomHooks::Shop::ePlayedFor)
                    page = isForGems ? RoomHooks::Shop::eGems : RoomHooks::Shop::eGold;
                innerStore_view::Open(page);
            },
        .loggedIn = ChooseStore,
        .offered = ShowOffer,
        .buy =
            [](const std::string& account, const std::string& goods) {
                // Without a current store the request is dropped silently; the same holds for
                // consuming.
                if (IStore* store = PurchaseMgr::Instance()->mCurrentStore) store->Buy(account, goods);
            },
        .consume =
            [](const std::string& order) {
                if (IStore* store = PurchaseMgr::Instance()->mCurrentStore) store->Consume(order);
            },
    };
}

}  // namespace cr
