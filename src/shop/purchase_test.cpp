#include <gmock/gmock.h>

#include <random>
#include <regex>

#include "contracts/role_shop.pb.h"
#include "core/xlua_mgr.h"
#include "lobby/view_inputs.h"
#include "shop/shopper.h"

namespace cr {
namespace {

using enum eMsgId;

struct Purse {
    int gold, gems;
    friend bool operator==(const Purse&, const Purse&) = default;
    friend std::ostream& operator<<(std::ostream& out, const Purse& p) { return out << p.gold << " + " << p.gems; }
};
Purse Own() {
    return {Shopper::Me().gold(), Shopper::Me().gem()};
}

/// Who reads them can claim a purchase, or follow a buyer.
void ExpectNoSecrets(const std::string& log) {
    EXPECT_FALSE(std::regex_search(log, std::regex("[PT][0-9a-f]{48}|obfuscatedAccountId")));
}

class Purchases : public Servers, public testing::Test {};

TEST_F(Purchases, OneSitting) {
    Shopper client(*this);
    Purse purse{50'000, 100};
    ASSERT_EQ(Own(), purse);
    const std::string pack = "buyGoldsContent_tr/storeBuyGoldsItem(Clone)/contentNode/",
                      row = "store_view/buyGoldsNode_tr/bar_darkbrown2/Scroll View/buyGoldsViewport_tr/" + pack;
    auto expect = [&](Purse more, const std::string& words) {
        purse = {purse.gold + more.gold, purse.gems + more.gems};
        EXPECT_TRUE(client.Sees([&] { return Own() == purse; })) << Own() << " instead of " << purse;
        EXPECT_TRUE(client.Sees([&] { return AwardData::Get().mDescribe == words; })) << AwardData::Get().mDescribe;
        EXPECT_TRUE(client.Sees([&] { return Unconsumed(all) == 0; }));
        client.Pass(1);
        UIManager::Instance()->CloseView("award_view");
    };
    UIManager::Instance()->OpenView("store_view");
    client.Pass(3);
    EXPECT_EQ(Shopper::TextAt(row + "btnPurchase_tr/pay_txt"), "P$ 0.89") << "as the phone's store names it";
    EXPECT_EQ(Shopper::TextAt(row + "normalPriceNode_tr/price_txt"), "200,000");
    client.Click(pack + "btnPurchase_tr");
    client.Confirm();
    expect({200'000, 0}, "You received 200,000 gold.");
    EXPECT_EQ(Shopper::TextAt(row + "normalPriceNode_tr/price_txt"), "100,000") << "once";
    client.Click(pack + "btnPurchase_tr");
    client.Confirm();
    expect({100'000, 0}, "You received 100,000 gold.");

    client.Click("store_view/normalNode_tr/tabBuyGems_tr");
    client.Pass(3);
    client.Click("buyGemsContent_tr/storeBuyGemsItem(Clone)/contentNode/btnPay");
    client.Confirm();
    expect({0, 100}, "You received 100 gems.");
    client.Click("store_view/normalNode_tr/tabGemToGold_tr");
    client.Pass(1);
    client.Click("buyGemToGoldContent_tr/BuyGemToGoldItem(Clone)/btnBuy");
    expect({10'000, -10}, "You received 10,000 gold.");
    client.Click("store_view/btnClose_tr");
    client.Pass(1);

    client.Click("btnPrivateTable_tr");
    client.Pass(1);
    client.Click("gold2gem_view/ViewNode_tr/constNode/btnMenu_tr/btn_1");
    client.Pass(1);
    client.Click("btnSure_tr");
    expect({-100'000, 60}, "You received 10,000 gold.");
    client.Pass(1);
    EXPECT_FALSE(Shopper::IsOpen("gold2gem_view"));
    client.Click("btnPrivateTable_tr");
    client.Pass(1);
    EXPECT_FALSE(Shopper::IsOpen("gold2gem_view")) << "not so soon again";

    EXPECT_EQ(all.Control("offer 2"), "ok");
    ASSERT_TRUE(client.Sees([] { return Shopper::IsOpen("promotion_view"); }));
    client.Pass(1);
    client.Click("promotion_view/ViewNode_tr/constNode/details/buy_tr");
    client.Confirm();
    expect({450'000, 0}, "You received 10,000 gold.");
    EXPECT_TRUE(TipsMessage::IsHas("450,000 gold added."));
    client.Pass(1);
    EXPECT_FALSE(Shopper::IsOpen("promotion_view"));
    ExpectNoSecrets(client.Log().All());
}

}  // namespace
}  // namespace cr
