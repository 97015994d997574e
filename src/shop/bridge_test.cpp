/*
 * Runs the shop against a phone store that only records calls, with the test giving the answers.
 * Answer sends a text through the same receiver name that the store code registered, and what
 * follows is seen in the recorded calls, in the messages Heard counts, in the requests the server
 * got, or on the screen. The fixture logs in to the shop in its constructor, so the first calls
 * are already recorded when a test body begins; tests that don't want them call Take first.
 */
#include <gmock/gmock.h>

#include "boot/login_mgr.h"
#include "boot/platform_bridges.h"
#include "contracts/role_shop.pb.h"
#include "core/android_back.h"
#include "core/room_hooks.h"
#include "engine/graphic.h"
#include "lobby/entry_rig.h"
#include "lobby/game_choice.h"
#include "shop/google_iap.h"
#include "shop/purchase_mgr.h"
#include "shop/shop.h"

namespace cr {
namespace {

using testing::Contains;
using testing::ElementsAre;

/// Writes down what the phone's store is asked; the test answers for it.
struct Phone : IPlugins {
    // The result is always empty: a real answer comes later, by way of Answer.
    struct Store : IPlugin {
        explicit Store(std::vector<std::string>* calls) : calls(calls) {}
        PluginValue Call(const std::string& method, const std::vector<PluginValue>& args) override {
            std::string line = method;
            // Arguments that are not strings are left out of the line.
            for (auto& a : args)
                if (auto* text = std::get_if<std::string>(&a)) line += " " + *text;
            if (calls) calls->push_back(line);
            return {};
        }
        std::vector<std::string>* calls;
    };
    Phone() { IPlugins::Set(this); }
    ~Phone() override { IPlugins::Set(nullptr); }
    /// The phone's other helpers are not the store's.
    PluginPtr GetClass(const std::string&) override { return std::make_shared<Store>(nullptr); }
    // Every object made by New writes into the one list, so the order of calls is kept across
    // them.
    PluginPtr New(const std::string&) override { return std::make_shared<Store>(&calls); }
    // Empties the list, so each look at it covers just the calls since the last one.
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
    std::vector<std::string> calls;
};

struct Heard : IMsg {
    bool HandleMsg(int, eMsg id, const Extra& extra) override {
        // The prices are copied because the sender's pointer may lead to a local variable that is
        // gone after the message.
        if (const auto* p = extra.As<PurchaseMgr::Prices>()) prices = *p;
        ++count[id];
        return false;
    }
    std::map<eMsg, int> count;
    PurchaseMgr::Prices prices;
};

// A base class listed before EntryRig, so the phone is in place before the rig starts and leaves
// after it has ended.
struct PhoneFirst {
    Phone phone;
};
class BridgeTest : public PhoneFirst, public EntryRig {
protected:
    BridgeTest() {
        RegistShop();
        // The log-in sets up the store and connects for the first time.
        RoomHooks::Get().shop.loggedIn();
        for (eMsg id : {eMsg::eFreshStore, eMsg::eChargeSuc}) MsgMgr::Instance()->Regist(id, &heard);
    }
    // The frame afterwards gives the answer time to take effect before the test looks.
    void Answer(const char* method, const std::string& text) {
        Android2UnityMessage::Receive("vodi.GoogleIAP", method, text);
        Frame();
    }
    Heard heard;
};

TEST_F(BridgeTest, ALostStoreIsLookedForAgainAndAgain) {
    EXPECT_THAT(phone.Take(), ElementsAre("Init X-X vodi.GoogleIAP BuyMethod", "Connect ConnectMothod"));
    std::vector<int> waits;
    for (int i = 0; i < 25; ++i) {
        // A connection counts only when the text is exactly 0, so even 00 is a failure here,
        // though other answers merely have to begin with 0.
        Answer("ConnectMothod", i ? "3" : "00");
        int seconds = 0;
        // Goes second by second until the next attempt is recorded; the limit of 100 keeps a lost
        // retry from hanging the test.
        for (; phone.calls.empty() && seconds < 100; ++seconds) Wait(1);
        waits.push_back(seconds);
        EXPECT_THAT(phone.Take(), ElementsAre("Connect ConnectMothod"));
    }
    // The wait grows by a second with each failure and stops at 20: 1, 2, 3 and so on to 20, then
    // 20 again.
    for (int i = 0; i < 25; ++i) EXPECT_NEAR(waits[i], std::min(i + 1, 20), 1) << i;
    // Two log-ins, two failures: still one search.
    RoomHooks::Get().shop.loggedIn();
    Answer("ConnectMothod", "3");
    Answer("ConnectMothod", "3");
    phone.Take();
    // Longer than the longest wait, so a second timer left running would have added a second
    // Connect.
    Wait(21);
    EXPECT_THAT(phone.Take(), ElementsAre("Connect ConnectMothod"));
    Answer("ConnectMothod", "0");
    // The first success after a log-in looks for unfinished purchases and then asks for the goods.
    EXPECT_THAT(phone.Take(), ElementsAre("CheckConsume SelfCheckMethod", testing::StartsWith("GetGoods gold_1X-X")));
    // The success has set the count of failures back to 0, so this one waits a single second.
    Answer("ConnectMothod", "3");
    Wait(2);
    EXPECT_THAT(phone.Take(), ElementsAre("Connect ConnectMothod")) << "soon, after a success";
}

TEST_F(BridgeTest, PricesComeFromTheStoreOrFromTheTable) {
    const auto own = PurchaseMgr::Instance()->mDefaultPrice();
    EXPECT_EQ(own.size(), 12u);
    struct Case {
        const char* text;
        PurchaseMgr::Prices prices;
    };
    // After the leading 0, names and prices alternate. A failure gives the own table, a bare 0 an
    // empty list. In the last case b comes twice and keeps its first price, 2, and c has an empty
    // one.
    for (const Case& c : {Case{"7", own}, Case{"", own}, Case{"0", {}}, Case{"0aX-X1X-X", {{"a", "1"}}},
                          Case{"0aX-X1X-XbX-X₹ 2", {{"a", "1"}, {"b", "₹ 2"}}},
                          Case{"0aX-X1X-XbX-X2X-XbX-X3X-XcX-X", {{"a", "1"}, {"b", "2"}, {"c", ""}}}}) {
        // A leftover entry, so that an empty list is seen to have arrived.
        heard.prices = {{"old", ""}};
        Answer("GetGoodsMethod", c.text);
        EXPECT_EQ(heard.prices, c.prices) << c.text;
    }
    Answer("GetGoodsMethod", "0gold_1X-X₹ 89X-X");
    const auto next = PurchaseMgr::Instance()->mDefaultPrice();
    EXPECT_EQ(next.at("gold_1"), "₹ 89") << "so the next page begins";
    EXPECT_EQ(next.at("gold_2"), own.at("gold_2"));
}

TEST_F(BridgeTest, OnePaymentIsOpenAtATime) {
    phone.Take();
    // A failed payment and a paid one both have to free the way for the next round of the loop.
    for (const char* end : {"1", "0{}X-Xsecret"}) {
        for (const char* token : {"first", "second"}) PurchaseMgr::Instance()->mCurrentStore->Buy(token, "gold_1");
        EXPECT_THAT(phone.Take(), ElementsAre("Buy first gold_1"));
        Answer("BuyMethod", end);
    }
}

TEST_F(BridgeTest, PurchasesGoToTheServerAndNowhereElse) {
    phone.Take();
    // The separator also stands inside the note. The cut is made at its last place, so the note
    // stays whole and only secret becomes the token.
    Answer("BuyMethod", R"(0{"note":"aX-Xb"}X-Xsecret)");
    const auto claim = Next<gin::role::GameRecharge>(eMsgId::CMD_C2S_ROLE_RECHARGE_TOKEN);
    EXPECT_EQ(claim.token(), "secret");
    EXPECT_EQ(claim.resultjson(), R"({"note":"aX-Xb"})");
    EXPECT_EQ(heard.count[eMsg::eChargeSuc], 1);
    // Purchases found by a check are claimed each time they are reported, even the same one.
    for (int i = 0; i < 3; ++i) Answer("SelfCheckMethod", "0{}X-Xsecret");
    EXPECT_EQ(Asked<gin::role::GameRecharge>(eMsgId::CMD_C2S_ROLE_RECHARGE_TOKEN).size(), 3u);
    EXPECT_EQ(heard.count[eMsg::eChargeSuc], 1) << "older ones are not news";

    // Only the exact text 7 means already owned; texts that merely contain it bring no tip and no
    // check.
    for (const char* failure : {"70", " 7", "1"}) Answer("BuyMethod", failure);
    EXPECT_FALSE(TipsMessage::IsHas(Localization::GetStr("BUY_L_23")));
    EXPECT_THAT(phone.Take(), ElementsAre());
    Answer("BuyMethod", "7");
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("BUY_L_23")));
    EXPECT_THAT(phone.Take(), ElementsAre("CheckConsume SelfCheckMethod"));

    server.StopListening();  // else the link may be back before anybody looks
    server.DropAll();
    EXPECT_TRUE(Until([] { return !Lobby().HasLink(); }));
    Answer("BuyMethod", "0{}X-Xsecret");
    EXPECT_EQ(heard.count[eMsg::eChargeSuc], 1) << "it has not left";
    phone.Take();
    // The check is repeated three seconds after a claim that found no link.
    Wait(4);
    EXPECT_THAT(phone.Take(), Contains("CheckConsume SelfCheckMethod")) << "it is not forgotten";
    LoginMgr::Instance()->Logout();
    Answer("SelfCheckMethod", "0{}X-Xsecret");
    EXPECT_FALSE(GameLobby::Exists()) << "nobody to claim it";
    // Neither the claims that were sent nor those that were dropped may write the token to the
    // log.
    EXPECT_EQ(log.All().find("secret"), std::string::npos);
}

/// Else a finger that aims at one buys another.
TEST_F(BridgeTest, PacksComeInWithoutCrossing) {
    for (const char* list : {"buyGoldsNode_tr/bar_darkbrown2/Scroll View/buyGoldsViewport_tr/buyGoldsContent_tr",
                             "buyGemsNode_tr/bar_darkbrown2/Scroll View/gemViewport_tr/buyGemsContent_tr"}) {
        UIManager::Instance()->OpenView("store_view", {std::string_view(list).starts_with("buyGems") ? 1 : 0});
        const Node* packs = Node::FindInScene(std::string("UGUI/Root/store_view/") + list);
        ASSERT_TRUE(packs);
        size_t seen = 0;
        // 50 steps of 0.05 seconds watch the packs while they come in, not just where they end.
        for (int step = 0; step < 50; ++step) {
            Wait(.05);
            std::vector<std::pair<Vec3, Vec3>> places;  // lower left, upper right
            for (const Node* row : packs->GetChildren()) {
                const Node* pack = row->GetChild(0);
                const Rect r = pack->GetRect();
                // A pack that is still fully transparent can't be hit by mistake and is left out.
                if (pack->Get<OpacityGroup>()->GetAlpha() > 0)
                    places.emplace_back(pack->ToWorld({r.x, r.y, 0}), pack->ToWorld({r.x + r.w, r.y + r.h, 0}));
            }
            seen = places.size();
            // Two rectangles cross only if they overlap in both directions; sharing an edge is
            // allowed.
            for (size_t a = 0; a < seen; ++a)
                for (size_t b = 0; b < a; ++b)
                    ASSERT_FALSE(places[a].first.x < places[b].second.x && places[b].first.x < places[a].second.x &&
                                 places[a].first.y < places[b].second.y && places[b].first.y < places[a].second.y)
                        << list << ": " << b << " and " << a << " at step " << step;
        }
        // Guards the loop above, which would also pass with no pack to be seen.
        EXPECT_EQ(seen, 6u);
        UIManager::Instance()->HideView("store_view");
    }
}

TEST_F(BridgeTest, TheStoreOpensWhereItIsAsked) {
    struct Case {
        Args page;
        const char* shown;
    };
    // Without an argument the gold page opens; 7, which is no page of its own, ends up on the same
    // page as 2.
    for (const Case& c : {Case{{}, "buyGoldsNode_tr"}, Case{{1}, "buyGemsNode_tr"}, Case{{2}, "buyGemToGoldNode_tr"},
                          Case{{7}, "buyGemToGoldNode_tr"}}) {
        UIManager::Instance()->OpenView("store_view", c.page);
        for (const char* page : {"buyGoldsNode_tr", "buyGemsNode_tr", "buyGemToGoldNode_tr"})
            EXPECT_EQ(IsShown(std::string("store_view/") + page), std::string_view(page) == c.shown) << c.shown;
        const Node* packs = Node::FindInScene(
            "UGUI/Root/store_view/buyGoldsNode_tr/bar_darkbrown2/Scroll View/buyGoldsViewport_tr/buyGoldsContent_tr");
        EXPECT_EQ(packs->GetChildCount(), 6) << "not those of the last time";
        UIManager::Instance()->HideView("store_view");
    }
    // Gold that is short leads to the gems that the player has.
    Lobby().GetPlayer().set_gold(19'999);
    UIManager::Instance()->OpenView("gold2gem_view");
    Wait(1);
    EXPECT_THAT(player.Do("tree btnMenu_tr/btn_0/cost"), testing::HasSubstr("button_grey")) << "it is too dear";
    // The first offer costs 20,000: exactly that much is enough, one less turns the price grey.
    for (int gold : {20'000, 19'999}) {
        Lobby().GetPlayer().set_gold(gold);
        Tell(eMsg::eRefreshHeadInfo);
        const std::string price = player.Do("tree btnMenu_tr/btn_0/cost");
        EXPECT_EQ(price.find("button_grey") != std::string::npos, gold < 20'000) << "it follows the purse";
    }
    // The pale button still answers. The first confirmation is for the exchange, and since the
    // gold is short a second box opens instead of a request going out.
    Click("btnMenu_tr/btn_0");
    Wait(1);
    Click("btnSure_tr");
    Wait(1);
    EXPECT_TRUE(Asked<gin::role::GoldChangeGemReq>(eMsgId::CMD_C2S_GOLD_CHANGE_GEM).empty());
    EXPECT_EQ(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"), "You need more gold for this.");
    Click("btnSure_tr");
    Wait(1);
    EXPECT_TRUE(IsShown("store_view/buyGemToGoldNode_tr"));
    EXPECT_FALSE(IsOpen("gold2gem_view"));
    // An answer with no gold stands for gems that are short, too, and its box leads on to the page
    // that sells them.
    gin::role::ExchangeRet none;
    none.set_gold(0);
    Say(eMsgId::CMD_S2C_ROLE_GEM_TO_GOLD, none);
    Wait(1);
    Click("btnSure_tr");
    Wait(1);
    EXPECT_TRUE(IsShown("store_view/buyGemsNode_tr"));

    UIManager::Instance()->CloseAll(false);
    // Opened twice, the shop at the table still has to be gone after one press of Back.
    for (int i = 0; i < 2; ++i) RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::eGold);
    Wait(1);
    AndroidBackInvoke::DoBack();
    Wait(1);
    EXPECT_FALSE(IsOpen("innerStore_view"));

    // A table for gems may want gold, too: for a face.
    GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_TeenPattiGem;
    // At a gem table the page for what is played for is the gems page, while gold asked for by
    // name stays gold.
    for (auto [page, rows] :
         {std::pair{RoomHooks::Shop::eGold, "buyGoldsNode_tr"}, {RoomHooks::Shop::ePlayedFor, "buyGemsNode_tr"}}) {
        RoomHooks::Get().shop.openAtTable(page);
        Wait(1);
        EXPECT_TRUE(IsShown(std::string("innerStore_view/") + rows));
        UIManager::Instance()->CloseAll(false);
    }
}

}  // namespace
}  // namespace cr
