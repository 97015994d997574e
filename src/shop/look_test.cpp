/*
 * Takes pictures of the shop's screens, once for each shape that EveryShape yields. The fixture
 * registers the shop, fixes a price list and leaves no store to pay with. The test writes straight
 * into the player's record, clicks from view to view and takes a shot at each stop. CloseAll
 * stands between the parts, so that the pages of one don't lie in the pictures of the next.
 */
#include "contracts/role_shop.pb.h"
#include "core/room_hooks.h"
#include "lobby/entry_rig.h"
#include "lobby/shape_rig.h"
#include "shop/purchase_mgr.h"
#include "shop/shop.h"

namespace cr {
namespace {

/// Every screen of this room, as players see it.
class ShopLook : public PageLook<EntryRig> {
protected:
    ShopLook() {
        RegistShop();
        PurchaseMgr::Prices prices;
        const char* kPrices[] = {"₹ 89.00", "₹ 179.00", "₹ 449.00", "₹ 899.00", "₹ 1,799.00", "₹ 4,499.00"};
        // Both kinds share a price: gold_2 and diamond_2 cost "₹ 179.00" alike.
        for (int i = 0; i < 6; ++i)
            for (const char* kind : {"gold_", "diamond_"}) prices[kind + std::to_string(i + 1)] = kPrices[i];
        mPrices = prices;
        PurchaseMgr::Instance()->SetCurrentPurchase(nullptr);  // there is no phone
    }
    void Open(const char* view, const Args& args = {}) {
        ASSERT_TRUE(UIManager::Instance()->OpenView(view, args)) << view;
        // Told after OpenView, since a page such as promotion_view registers for the prices in its
        // OnShow.
        Tell(eMsg::eFreshStore, &mPrices);
        Wait(2.5);
    }
    PurchaseMgr::Prices mPrices;
};

TEST_P(ShopLook, EveryScreen) {
    auto& own = Lobby().GetPlayer();
    own.set_gold(1'250'300);
    own.set_gem(480);
    own.set_win(1);
    own.mutable_annexs()->set_goldrecharged(0b100);
    Open("store_view");
    Shot("gold");
    Click("tabBuyGems_tr");
    Wait(2);
    Shot("gems");
    Click("tabGemToGold_tr");
    Shot("exchange");
    own.mutable_annexs()->set_goldrecharged(0b1110);
    Click("store_view/btnClose_tr");
    Open("store_view");
    Shot("gold_later");
    Click("buyGoldsContent_tr/storeBuyGoldsItem(Clone)/contentNode/btnPurchase_tr");
    Shot("guest");
    UIManager::Instance()->CloseAll(false);

    UIManager::Instance()->OpenView("lobby_view_v2");
    Open("gold2gem_view");
    Shot("gold2gem");
    Click("btn_2");
    Shot("gold2gem_ask");
    UIManager::Instance()->CloseAll(false);

    UIManager::Instance()->OpenView("lobby_view_v2");
    gin::role::NotifySpecialOffer offer;
    offer.set_index(3);
    offer.set_opened(1);
    offer.set_endtime(3661);
    Say(eMsgId::CMD_S2C_ROLE_SPECIAL_OFFER, offer);
    Wait(1);
    EXPECT_TRUE(IsOpen("promotion_view")) << "by itself";
    // OnShow has filled in the price that PurchaseMgr knows; this one replaces it if the list
    // names the offer's product.
    Tell(eMsg::eFreshStore, &mPrices);
    Shot("offer");
    UIManager::Instance()->CloseAll(false);
    UIManager::Instance()->OpenView("lobby_view_v2");
    RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::eGems);
    Wait(3);
    Shot("at_table");
}

INSTANTIATE_TEST_SUITE_P(Shapes, ShopLook, EveryShape());

}  // namespace
}  // namespace cr
