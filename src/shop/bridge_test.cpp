#include <gmock/gmock.h>

#include "boot/platform_bridges.h"
#include "contracts/role_shop.pb.h"
#include "core/room_hooks.h"
#include "lobby/entry_rig.h"
#include "shop/google_iap.h"
#include "shop/purchase_mgr.h"
#include "shop/shop.h"

namespace cr {
namespace {

using testing::ElementsAre;

/// Writes down what the phone's store is asked; the test answers for it.
struct Phone : IPlugins {
    struct Store : IPlugin {
        explicit Store(Phone& phone) : phone(phone) {}
        PluginValue Call(const std::string& method, const std::vector<PluginValue>& args) override {
            std::string line = method;
            for (auto& a : args)
                if (auto* text = std::get_if<std::string>(&a)) line += " " + *text;
            phone.calls.push_back(line);
            return {};
        }
        Phone& phone;
    };
    Phone() { IPlugins::Set(this); }
    ~Phone() override { IPlugins::Set(nullptr); }
    PluginPtr GetClass(const std::string&) override { return std::make_shared<Store>(*this); }
    PluginPtr New(const std::string&) override { return std::make_shared<Store>(*this); }
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
    std::vector<std::string> calls;
};

struct Heard : IMsg {
    bool HandleMsg(int, eMsg id, const Extra& extra) override {
        if (const auto* p = extra.As<PurchaseMgr::Prices>()) prices = *p;
        ++count[id];
        return false;
    }
    std::map<eMsg, int> count;
    PurchaseMgr::Prices prices;
};

struct PhoneFirst {
    Phone phone;
};
class BridgeTest : public PhoneFirst, public EntryRig {
protected:
    BridgeTest() {
        RegistShop();
        RoomHooks::Get().shop.loggedIn();
        for (eMsg id : {eMsg::eFreshStore, eMsg::eChargeSuc}) MsgMgr::Instance()->Regist(id, &heard);
    }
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
        Answer("ConnectMothod", i ? "3" : "00");
        int seconds = 0;
        for (; phone.calls.empty() && seconds < 100; ++seconds) Wait(1);
        waits.push_back(seconds);
        EXPECT_THAT(phone.Take(), ElementsAre("Connect ConnectMothod"));
    }
    for (int i = 0; i < 25; ++i) EXPECT_NEAR(waits[i], std::min(i + 1, 20), 1) << i;
    // Two log-ins, two failures: still one search.
    RoomHooks::Get().shop.loggedIn();
    Answer("ConnectMothod", "3");
    Answer("ConnectMothod", "3");
    phone.Take();
    Wait(21);
    EXPECT_THAT(phone.Take(), ElementsAre("Connect ConnectMothod"));
    Answer("ConnectMothod", "0");
    EXPECT_THAT(phone.Take(), ElementsAre("CheckConsume SelfCheckMethod"));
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
    for (const Case& c :
         {Case{"0", {}}, Case{"0aX-X1X-X", {{"a", "1"}}}, Case{"0aX-X1X-XbX-X₹ 2", {{"a", "1"}, {"b", "₹ 2"}}},
          Case{"0aX-X1X-XbX-X2X-XbX-X3X-XcX-X", {{"a", "1"}, {"b", "2"}, {"c", ""}}}, Case{"7", own}, Case{"", own}}) {
        heard.prices = {{"old", ""}};
        Answer("GetGoodsMethod", c.text);
        EXPECT_EQ(heard.prices, c.prices) << c.text;
    }
}

TEST_F(BridgeTest, PurchasesGoToTheServerAndNowhereElse) {
    phone.Take();
    Answer("BuyMethod", R"(0{"note":"aX-Xb"}X-Xsecret)");
    const auto claim = Next<gin::role::GameRecharge>(eMsgId::CMD_C2S_ROLE_RECHARGE_TOKEN);
    EXPECT_EQ(claim.token(), "secret");
    EXPECT_EQ(claim.resultjson(), R"({"note":"aX-Xb"})");
    EXPECT_EQ(heard.count[eMsg::eChargeSuc], 1);
    for (int i = 0; i < 3; ++i) Answer("SelfCheckMethod", "0{}X-Xsecret");
    EXPECT_EQ(Asked<gin::role::GameRecharge>(eMsgId::CMD_C2S_ROLE_RECHARGE_TOKEN).size(), 3u);
    EXPECT_EQ(heard.count[eMsg::eChargeSuc], 1) << "older ones are not news";

    for (const char* failure : {"70", " 7", "1"}) Answer("BuyMethod", failure);
    EXPECT_FALSE(TipsMessage::IsHas(Localization::GetStr("BUY_L_23")));
    EXPECT_THAT(phone.Take(), ElementsAre());
    Answer("BuyMethod", "7");
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("BUY_L_23")));
    EXPECT_THAT(phone.Take(), ElementsAre("CheckConsume SelfCheckMethod"));

    server.DropAll();
    EXPECT_TRUE(Until([] { return Lobby().GetQuality() == eNetQuality::eLost; }));
    Answer("BuyMethod", "0{}X-Xsecret");
    EXPECT_EQ(heard.count[eMsg::eChargeSuc], 1) << "it has not left";
    EXPECT_EQ(log.All().find("secret"), std::string::npos);
}

}  // namespace
}  // namespace cr
