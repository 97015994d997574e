/*
 * Plays purchases through from the client's side: a guest asks the lobby for an order, pays for it
 * at the billing address under a phone's name, and claims the token. The tests check who is
 * credited, how much and how often, when offers are heard of, and what is still known after the
 * servers start again. Results are compared as the numbers clients get: 0 credited, 1 known, 3
 * refused.
 */
#include <nlohmann/json.hpp>

#include "contracts/role_shop.pb.h"
#include "standin/stand_in_test.h"

namespace cr::standin {
namespace {

using enum eMsgId;

class StoreTest : public StandInTest {
public:
    // The token is what Claim brings to the lobby; the order is the store's own number, which
    // Consume takes as goods.
    struct Paid {
        std::string token, order;
    };
    /// Asks the lobby for an order, and pays for it on this phone.
    Paid Buy(Guest& buyer, const std::string& product, const std::string& phone = "phone") {
        gin::role::QuestBuy ask;
        ask.set_produceid(product);
        gin::role::ResultBuyToken order;
        EXPECT_TRUE(buyer.lobby.Ask(CMD_C2S_ROLE_QUEST_BUY, ask, CMD_S2C_ROLE_RESULT_BUY_TOKEN).Read(order));
        return Pay(order.token(), product, phone);
    }
    Paid Pay(const std::string& order, const std::string& product, const std::string& phone = "phone") {
        const std::string told = AskBilling("Buy", {{"phone", phone}, {"account", order}, {"goods", product}});
        // A good answer is 0, then JSON, X-X and the token. In 0{}X-Xab the mark is at 3, so the
        // JSON is the 2 characters from 1 and the token starts at 6. Other answers give an empty
        // Paid.
        const size_t end = told.rfind("X-X");
        if (!told.starts_with("0") || end == told.npos) return {};
        return {told.substr(end + 3), nlohmann::json::parse(told.substr(1, end - 1)).at("orderId")};
    }
    std::string AskBilling(const std::string& call, const nlohmann::json& words) {
        return Post("/billing/" + call, words.dump()).body;
    }
    int GoldOf(const Guest& who) {
        int gold = 0;
        all->GetHost().Do([&] { gold = all->GetPlayers().Find(who.role)->gold(); });
        return gold;
    }
    static gin::role::ResultRecharge Claim(Guest& who, const std::string& token) {
        gin::role::GameRecharge claim;
        claim.set_token(token);
        // Names gold_6 whatever was bought, so a credit taken from the client's words would show
        // up as a wrong amount.
        claim.set_resultjson(R"({"productId":"gold_6","purchaseState":0})");
        gin::role::ResultRecharge answer;
        EXPECT_TRUE(who.lobby.Ask(CMD_C2S_ROLE_RECHARGE_TOKEN, claim, CMD_S2C_ROLE_RECHARGE_RESULT).Read(answer));
        return answer;
    }
};

TEST_F(StoreTest, StrangersGetNothing) {
    Guest buyer(*this, "buyer"), stranger(*this, "stranger");
    const Paid paid = Buy(buyer, "gold_4");
    EXPECT_EQ(Claim(stranger, "").result(), 3);
    EXPECT_EQ(Claim(stranger, "P1234").result(), 3) << "invented";
    // Billing knows this purchase, but its account is no number that MakeOrder gave out.
    const Paid wild = Pay("T1234", "gold_6", "other phone");
    EXPECT_EQ(Claim(stranger, wild.token).result(), 3) << "of no order of ours";
    EXPECT_EQ(Claim(stranger, paid.token).result(), 1) << "foreign: it goes to who paid";
    // 50,000 to begin with and 1,300,000 for gold_4, which has no first-time bonus.
    EXPECT_EQ(GoldOf(buyer), 1'350'000);
    EXPECT_EQ(Claim(buyer, paid.token).result(), 1);
    EXPECT_EQ(AskBilling("Consume", {{"phone", "other phone"}, {"goods", paid.order}}), "8") << "not theirs";
    EXPECT_EQ(AskBilling("Consume", {{"phone", "phone"}, {"goods", paid.order}}), "0");
    // Consumed by now, yet Credit answers from its own record before it asks billing.
    EXPECT_EQ(Claim(stranger, paid.token).result(), 1) << "old";
    EXPECT_EQ(GoldOf(stranger), 50'000);
    EXPECT_EQ(GoldOf(buyer), 1'350'000);
}

/// Neither a cheap pack under a dear order, nor an offer that was never made.
TEST_F(StoreTest, WhatWasPaidIsWhatCounts) {
    Guest buyer(*this, "buyer");
    gin::role::BuySpecialOffer ask;
    ask.set_index(3);
    EXPECT_NE(buyer.lobby.Ask(CMD_C2S_ROLE_BUY_SPECIAL_OFFER, ask, CMD_S2C_ROLE_BUY_SPECIAL_OFFER).error, 0);
    EXPECT_EQ(all->Control("offer 3"), "ok");
    gin::role::BuySpecialOfferRet order;
    EXPECT_TRUE(buyer.lobby.Ask(CMD_C2S_ROLE_BUY_SPECIAL_OFFER, ask, CMD_S2C_ROLE_BUY_SPECIAL_OFFER).Read(order));
    // The order was for gold_3 at the offer's price. Paying for diamond_1 gives 100 gems and
    // leaves the offer open for the next payment.
    const auto answer = Claim(buyer, Pay(order.token(), "diamond_1").token);
    EXPECT_TRUE(answer.result() == 0 && answer.product_type() == "diamond" && answer.amount() == 100);
    EXPECT_EQ(Claim(buyer, Pay(order.token(), "gold_3").token).amount(), 1'200'000);
    EXPECT_NE(buyer.lobby.Ask(CMD_C2S_ROLE_BUY_SPECIAL_OFFER, ask, CMD_S2C_ROLE_BUY_SPECIAL_OFFER).error, 0) << "once";
}

/// Whose client was started anew at a table hears of his offer when he has left.
TEST_F(StoreTest, AnOfferWaitsUntilOneIsInTheLobby) {
    Guest before(*this, "buyer");
    before.Match();
    before.Sit();
    EXPECT_EQ(all->Control("offer 3"), "ok");
    Guest buyer(*this, "buyer");
    const auto hearsOffer = [&] {
        bool hears = false;
        // The keepalive's answer marks the end: what was sent to this client before it has been
        // read by then.
        buyer.lobby.Send(CMD_C2S_ROLE_KEEPALIVE, gin::common::KeepAlive());
        for (Frame f; !buyer.lobby.error && f.id != CMD_S2C_ROLE_KEEPALIVE; f = buyer.lobby.Next())
            hears |= f.id == CMD_S2C_ROLE_SPECIAL_OFFER;
        return hears;
    };
    EXPECT_FALSE(hearsOffer());
    before.game->Ask(CMD_C2S_GAME_QUIT, gin::game::Quit(), CMD_S2C_GAME_QUIT);
    // Past the 3 seconds after which TellOnceFree looks again.
    all->GetHost().Advance(4);
    EXPECT_TRUE(hearsOffer());
}

TEST_F(StoreTest, PurchasesOutliveTheServers) {
    std::string token;
    {
        Guest buyer(*this, "buyer");
        token = Buy(buyer, "diamond_2").token;
    }
    Start();
    // Not yet consumed, so the phone's store still lists it after the restart.
    EXPECT_NE(AskBilling("CheckConsume", {{"phone", "phone"}}).find(token), std::string::npos);
    Guest buyer(*this, "buyer");
    EXPECT_EQ(Claim(buyer, token).amount(), 220);
    Start();
    Guest again(*this, "buyer");
    EXPECT_EQ(Claim(again, token).result(), 1);
    // 220 from the pack, credited once, on top of the 100 gems a player begins with.
    EXPECT_EQ(GetPlayer("buyer").gem(), 320);
}

}  // namespace
}  // namespace cr::standin
