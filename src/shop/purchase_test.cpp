/*
 * Plays purchases from the tap to the credited purse, with a Shopper as the client and test
 * servers that include the phone's billing. Own reads the client's purse, while Unconsumed and
 * GetSold tell the billing's side; a purchase is finished when the purse has grown and nothing is
 * left unconsumed. The first tests follow fixed paths through the views: an account, a guest, and
 * a build without payments. The last one breaks clients, links and answers by chance and then
 * compares the purse with what was sold.
 */
#include <gmock/gmock.h>

#include <random>
#include <regex>

#include "boot/phone_services.h"
#include "contracts/role_shop.pb.h"
#include "lobby/view_inputs.h"
#include "shop/purchase_mgr.h"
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
    // Looks for a P or T followed by 48 hexadecimal digits, or for the name of the account field.
    EXPECT_FALSE(std::regex_search(log, std::regex("[PT][0-9a-f]{48}|obfuscatedAccountId")));
}

class Purchases : public Servers, public testing::Test {};

TEST_F(Purchases, OneSitting) {
    Shopper client(*this);
    Purse purse{50'000, 100};
    ASSERT_EQ(Own(), purse);
    const std::string pack = "buyGoldsContent_tr/storeBuyGoldsItem(Clone)/contentNode/",
                      row = "store_view/buyGoldsNode_tr/bar_darkbrown2/Scroll View/buyGoldsViewport_tr/" + pack;
    // Takes the change, not the total, and adds it to the purse so far, so an error in one step
    // also shows in the later ones. It waits for purse, words and consumption, then closes the
    // award, which would otherwise lie over the next click.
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
    EXPECT_TRUE(client.Sees([&] { return Shopper::TextAt(row + "btnPurchase_tr/pay_txt") == "P$ 0.89"; }))
        << "as the phone's store names it";
    EXPECT_EQ(Shopper::TextAt(row + "normalPriceNode_tr/price_txt"), "200,000");
    client.Click(pack + "btnPurchase_tr");
    // Do sends the second tap with no time passed since the first. Were it to buy as well, the
    // purse would not stop at 50,000 + 200,000 = 250,000.
    client.player.Do("click " + pack + "btnPurchase_tr");  // an impatient finger buys once
    client.Confirm();
    expect({200'000, 0}, "You received 200,000 gold.");
    // The first purchase of this pack gives double, and the row promises it only until then; the
    // next one brings the purse to 350,000.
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
    const std::string change = "buyGemToGoldContent_tr/BuyGemToGoldItem(Clone)/btnBuy";
    client.Click(change);
    // Two exchanges would cost 20 gems; one leaves 360,000 gold and 190 gems.
    client.player.Do("click " + change);
    expect({10'000, -10}, "You received 10,000 gold.");
    client.Click("store_view/btnClose_tr");
    client.Pass(1);

    client.Click("btnPrivateTable_tr");
    client.Pass(1);
    client.Click("gold2gem_view/ViewNode_tr/constNode/btnMenu_tr/btn_1");
    client.Pass(1);
    client.Click("btnSure_tr");
    // Here gold is paid for gems, which leaves 260,000 gold and 250 gems. The words expected are
    // still those of the exchange before.
    expect({-100'000, 60}, "You received 10,000 gold.");
    client.Pass(1);
    EXPECT_FALSE(Shopper::IsOpen("gold2gem_view"));
    client.Click("btnPrivateTable_tr");
    client.Pass(1);
    EXPECT_FALSE(Shopper::IsOpen("gold2gem_view")) << "not so soon again";

    EXPECT_EQ(all.Control("offer 2"), "ok");
    ASSERT_TRUE(client.Sees([] { return Shopper::IsOpen("promotion_view"); }));
    client.Pass(1);
    // Closed without buying, so that the way back through the signs is tried: first the lobby's is
    // seen, then the store's is clicked.
    client.Click("promotion_view/ViewNode_tr/constNode/bar_blue2/close_tr");
    client.Pass(1);
    EXPECT_TRUE(Shopper::IsShown("lobby_view_v2/AlphaEvent_tr/buychip_tr/offer_tr"));
    client.Click("buychip_tr");
    client.Pass(0.5);
    client.Click("store_view/offer_tr");
    client.Pass(0.5);
    // The server's answer to the offer is held back, so that the second tap falls between the
    // question and the answer.
    all.Control(fmt::format("spoil {} delay 2 0.5", static_cast<int>(eMsgId::CMD_S2C_ROLE_BUY_SPECIAL_OFFER)));
    client.Click("promotion_view/ViewNode_tr/constNode/details/buy_tr");
    client.Pass(1);  // no answer yet
    client.player.Do("click promotion_view/ViewNode_tr/constNode/details/buy_tr");
    // The comma moves the host's clock on at each look and yields only whether the sheet is open;
    // the delayed answer needs that clock to arrive.
    EXPECT_TRUE(client.Sees([&] { return all.GetHost().Advance(.05), Shopper::IsOpen("purchase_sheet"); }));
    // Leaves time for a second answer to come in before the payment is confirmed, had the second
    // tap asked for one.
    all.GetHost().Advance(1);
    client.Confirm();
    expect({450'000, 0}, "You received 450,000 gold.");
    EXPECT_FALSE(Shopper::IsOpen("purchase_sheet")) << "two taps, one payment";
    EXPECT_TRUE(TipsMessage::IsHas("450,000 gold added."));
    client.Pass(1);
    EXPECT_FALSE(Shopper::IsOpen("promotion_view"));
    EXPECT_FALSE(Shopper::IsShown("store_view/offer_tr")) << "once";
    ExpectNoSecrets(client.Log().All());
}

TEST_F(Purchases, AGuestPaysOnlyWhenHeConfirms) {
    Shopper client(*this, "phone", eGuist);
    const std::string buy = "buyGoldsContent_tr/storeBuyGoldsItem(Clone)/contentNode/btnPurchase_tr";
    UIManager::Instance()->OpenView("store_view");
    client.Pass(3);
    client.Click(buy);
    client.Pass(1);
    // Closing the question and cancelling it differ: the close button ends the matter, while
    // btnCancel_tr in the loop below goes on to the payment as a guest.
    client.Click("comPopWindow_view/ViewNode_tr/btnClose_tr");
    client.Pass(3);
    EXPECT_FALSE(Shopper::IsOpen("purchase_sheet")) << "a closed question buys nothing";
    // The same way twice: first the payment sheet is cancelled, then confirmed.
    for (bool confirms : {false, true}) {
        client.Pass(3);
        client.Click(buy);
        client.Pass(1);
        EXPECT_TRUE(Shopper::IsOpen("comPopWindow_view")) << "an account would be safer";
        client.Click("comPopWindow_view/ViewNode_tr/btnCancel_tr");
        ASSERT_TRUE(client.Sees([] { return Shopper::IsOpen("purchase_sheet"); }));
        client.Pass(1);
        client.Click(confirms ? "purchase_sheet/ViewNode_tr/buy_tr" : "purchase_sheet/ViewNode_tr/cancel_tr");
        client.Pass(1);
    }
    // 50,000 + 200,000: one payment, and the cancelled one hasn't used up the double amount of the
    // first purchase.
    EXPECT_TRUE(client.Sees([] { return Own() == Purse{250'000, 100}; }));
    client.Click("store_view/btnClose_tr");
    UIManager::Instance()->CloseView("award_view");

    // It opens by itself, under a finger that double-clicks at nothing, where its price comes to lie.
    const Vec2 size = Engine::Get().GetScreenSize();
    // Given as parts of the screen's size, so that the tap hits the same place at any resolution.
    const std::string tap = fmt::format("click {} {}", size.x * .583, size.y * .248);
    all.Control("offer 1");
    ASSERT_TRUE(client.Sees([&] {
        EXPECT_EQ(client.player.Do(tap), "ok");
        return Shopper::IsOpen("promotion_view");
    }));
    // The page has only just opened, so a tap meant for what lay beneath must do nothing. A second
    // later the same tap counts, and the guest gets the message box in place of the payment sheet.
    EXPECT_EQ(client.player.Do(tap), "ok");
    EXPECT_FALSE(Shopper::IsOpen("comPopWindow_view"));
    client.Pass(1);
    EXPECT_EQ(client.player.Do(tap), "ok");
    EXPECT_TRUE(client.Sees([] { return Shopper::IsOpen("comPopWindow_view"); })) << "it is for accounts";
    client.Pass(1);
    EXPECT_FALSE(Shopper::IsOpen("purchase_sheet"));
    EXPECT_EQ(Unconsumed(all), 0u);
}

TEST_F(Purchases, ABuildWithoutPaymentsShowsPricesAndSellsNothing) {
    // Set before the client is made, and set back at the end because a static outlives the test.
    // The checks between are EXPECTs, which don't leave early, so the last line is reached.
    PhoneServices::sAreHere = false;
    Shopper client(*this, "phone", eGuist);
    UIManager::Instance()->OpenView("store_view");
    client.Pass(3);
    const std::string rows =
        "store_view/buyGoldsNode_tr/bar_darkbrown2/Scroll View/buyGoldsViewport_tr/buyGoldsContent_tr";
    EXPECT_EQ(Shopper::TextAt(rows + "/storeBuyGoldsItem(Clone)/contentNode/btnPurchase_tr/pay_txt"),
              PurchaseMgr::Instance()->mDefaultPrice().at("gold_1"));
    // Goes past the buttons and asks the store itself, which must not open a payment either.
    PurchaseMgr::Instance()->mCurrentStore->Buy("token", "gold_1");
    client.Pass(1);
    EXPECT_FALSE(Shopper::IsOpen("purchase_sheet"));
    EXPECT_FALSE(TipsMessage::IsHas(Localization::GetStr("NOT_AVAILABLE"))) << "nothing was even asked for";
    PhoneServices::sAreHere = true;
}

/// Clients end, links break and answers are lost at any moment. SHOP_PURCHASES and SHOP_SEED try more, and others.
TEST_F(Purchases, NothingIsPaidAndForgotten) {
    // Reads a number from the environment, or takes the given one if the variable isn't set. A
    // text that isn't a number gives 0, and with 0 purchases the loop below doesn't run.
    auto ask = [](const char* name, int otherwise) {
        const char* value = std::getenv(name);
        return value ? std::atoi(value) : otherwise;
    };
    const int count = ask("SHOP_PURCHASES", 30);
    std::mt19937 chance(ask("SHOP_SEED", 1));
    // The remainder is taken instead of a standard distribution, whose results differ between
    // libraries; a seed thus gives the same picks everywhere.
    auto pick = [&](size_t n) { return chance() % n; };
    struct Goods {
        const char* product;
        int gold, gems;
    };
    static constexpr Goods kGoods[] = {
        {"gold_1", 100'000, 0}, {"gold_2", 220'000, 0}, {"diamond_1", 0, 100}, {"diamond_3", 0, 600}};
    // Counts at the billing's side, and inside the host's Do, so the number doesn't depend on what
    // the client believes.
    auto sold = [this](const char* product) {
        int n = 0;
        all.GetHost().Do([&] { n = all.GetBilling().GetSold(product); });
        return n;
    };
    auto soldInAll = [&] {
        int n = 0;
        for (auto& g : kGoods) n += sold(g.product);
        return n;
    };
    static constexpr const char* kLost[] = {
        "spoil 12385 silent",
        "spoil 12377 silent",
        "spoil 12377 cut",
        "spoil 12377 drop",
        "spoil /billing/Buy drop",
        "spoil /billing/Consume drop",
        "spoil /billing/CheckConsume drop",
        "billing Buy 6",
        "billing Consume 6",
    };
    std::map<std::string, int> happened;
    std::unique_ptr<Shopper> client;
    // The log is searched first, since it goes with the client.
    auto kill = [&] {
        ExpectNoSecrets(client->Log().All());
        client.reset();
    };
    // Counts payments, not tries, because a trouble may stop an order before it is paid. The limit
    // ends a run that gets nowhere: 30 purchases may take 20 * 30 + 100 = 700 tries.
    for (int tries = 0, paid; (paid = soldInAll()) < count; ++tries) {
        ASSERT_LT(tries, 20 * count + 100);
        if (!client) client = std::make_unique<Shopper>(*this);
        auto isHere = [] {
            return GameLobby::Exists() && GameLobby::Instance()->HasLink() && Shopper::IsOpen("lobby_view_v2") &&
                   !Shopper::IsOpen("comPopWindow_view");
        };
        // Up to 200 * 0.1 = 20 seconds to get back to a lobby with a link and no question open. A
        // client that doesn't make it is replaced on the next round.
        for (int i = 0; i < 200 && !isHere(); ++i) client->Pass(0.1);
        if (!isHere()) {  // it has given up
            kill();
            continue;
        }
        enum { eNothing, eKill, eCut, eLose };
        const auto trouble = pick(4);
        // One of the steps 0 to 29, at 0.02 each, so a kill or a cut comes within the first 0.6
        // seconds of the order. A lost answer is arranged before the order goes out.
        const size_t moment = pick(30);  // of a purchase's frames
        if (trouble == eLose) {
            const char* what = kLost[pick(std::size(kLost))];
            ++happened[what];
            all.Control(what);
        }
        gin::role::QuestBuy order;
        order.set_produceid(kGoods[pick(std::size(kGoods))].product);
        GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_QUEST_BUY, order);
        for (size_t step = 0; client && step < 2000; ++step) {
            client->Step(0.02);
            if (Shopper::IsOpen("purchase_sheet")) client->player.Do("click purchase_sheet/ViewNode_tr/buy_tr");
            // Counted before the two lines below act, while the state is still the one that the
            // trouble meets: paid, but not consumed.
            if (step == moment && (trouble == eKill || trouble == eCut) && Unconsumed(all))
                ++happened["(between payment and end)"];
            // kill() empties client, and the loop's condition then ends the steps.
            if (step == moment && trouble == eKill) ++happened["client killed"], kill();
            if (step == moment && trouble == eCut) ++happened["link cut"], all.Control("drop");
            // Not before the chosen moment, or a quick purchase would escape its trouble. An order
            // that never gets paid runs out after 2000 steps, and the next try follows.
            if (step > moment && soldInAll() > paid && Unconsumed(all) == 0) break;
        }
    }
    all.Control("open");
    if (client) kill();
    // Whatever the earlier clients left open must be handed in by this new one after its log-in.
    client = std::make_unique<Shopper>(*this);
    EXPECT_TRUE(client->Sees([this] { return Unconsumed(all) == 0; })) << "paid and forgotten";
    client->Pass(1);
    Purse purse{50'000, 100};
    // The purse is worked out from the sales alone: a forgotten purchase leaves the player with
    // less, one credited twice with more. Three sales of gold_1 make 3 * 100,000, and 100,000 more
    // for the first.
    for (auto& g : kGoods) purse = {purse.gold + g.gold * sold(g.product), purse.gems + g.gems * sold(g.product)};
    purse.gold += (sold("gold_1") ? 100'000 : 0) + (sold("gold_2") ? 180'000 : 0);  // the first of each
    EXPECT_EQ(Own(), purse);
    std::printf("%d purchases, each credited once:", soldInAll());
    for (auto& [what, times] : happened) std::printf(" %s %d;", what.c_str(), times);
    std::printf("\n");
}

}  // namespace
}  // namespace cr
