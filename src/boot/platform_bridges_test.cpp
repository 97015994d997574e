/*
 * Checks the bridges against a phone that records calls as text. Phone puts itself in place of the
 * plugin source, so the singletons created during a test talk to it, and each test compares the
 * recorded lines with the names and arguments expected. Covered are the tool calls and the Google
 * log-in, the prices of sales, and the sending of the push token.
 */
#include "boot/login_rig.h"

#include <gtest/gtest.h>
#include "contracts/role_shop.pb.h"

namespace cr {
namespace {

/// Writes down what the phone is asked.
struct Phone : IPlugins {
    struct Plugin : IPlugin, std::enable_shared_from_this<Plugin> {
        Plugin(Phone& phone, std::string name) : phone(phone), name(std::move(name)) {}
        PluginValue Call(const std::string& method, const std::vector<PluginValue>& args) override {
            // "com.velto.androidutil.Util" is shortened to "Util". A name without a dot stays
            // whole, because npos + 1 is 0. Each argument ends with ";", so an empty text still
            // shows.
            std::string line = name.substr(name.rfind('.') + 1) + "." + method + "(";
            for (auto& a : args) {
                if (auto* t = std::get_if<std::string>(&a)) line += *t + ";";
                if (auto* d = std::get_if<double>(&a)) line += fmt::format("{:.2f};", *d);
                if (auto* n = std::get_if<int64_t>(&a)) line += fmt::format("{};", *n);
            }
            phone.calls.push_back(line + ")");
            // The new name tells calls on the object from calls on its class.
            if (method == "GetInstance") return std::make_shared<Plugin>(phone, "object");
            if (method == "HasWhatsApp") return int64_t{1};
            if (method == "onPasteStr" || method == "GetCountry") return "IN";
            return {};
        }
        Phone& phone;
        std::string name;
    };
    PluginPtr GetClass(const std::string& name) override { return std::make_shared<Plugin>(*this, name); }
    PluginPtr New(const std::string& name) override { return std::make_shared<Plugin>(*this, "new " + name); }
    // Hands over the calls and empties the list, so each check sees only what came since the last
    // one.
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
    std::vector<std::string> calls;

    Phone() { IPlugins::Set(this); }
    ~Phone() override { IPlugins::Set(nullptr); }
};

class BridgeTest : public LoginRig {
protected:
    Phone phone;
    // The singletons hold plugins that refer to this phone. They are released here, before the
    // member phone is destroyed, and the next test gets new ones whose Init runs again.
    ~BridgeTest() override {
        AndroidUtil::StaticRelease();
        KochavaMgr::StaticRelease();
    }
    using Calls = std::vector<std::string>;
};

TEST_F(BridgeTest, ThePhoneIsCalledByItsNames) {
    auto* util = AndroidUtil::Instance();
    EXPECT_EQ(phone.Take(), Calls{"unityHelp.GetInstance(unityHelp;)"});
    EXPECT_TRUE(util->HasWhatsApp());
    EXPECT_EQ(util->AndroidGetContry(), "IN");
    EXPECT_EQ(SDKUtil::GetTextFromClipboard(), "IN");
    util->ShowToast("hi");
    util->InviteWhatsApp("a");
    util->Invite("b");
    SDKUtil::CopyStrShearPlate("c");
    SDKUtil::OpenApp(AppFlag::facebook);
    SDKUtil::OpenApp(AppFlag::whatsapp);
    // A value outside the enum must end in an empty package name, not in one of the two apps.
    SDKUtil::OpenApp(static_cast<AppFlag>(7));
    EXPECT_EQ(phone.Take(), (Calls{"Util.HasWhatsApp(com.whatsapp;)", "Util.GetCountry()", "object.onPasteStr()",
                                   "Util.ShowToast(hi;)", "Util.WhatsApp(a;)", "Util.Invite(b;)",
                                   "object.onCopyStr(c;)", "object.DoActiveApp(com.facebook.katana;)",
                                   "object.DoActiveApp(com.whatsapp;)", "object.DoActiveApp(;)"}));
    LoginMgr::Instance()->Login(eGoogle);
    // The arguments after the first are the receiver, its method and the separator for the parts
    // of the answer.
    EXPECT_EQ(phone.Take(), Calls{"GoogleLogin.Login(0;vodi.Android2UnityMessage;GoogleLogin;X-X-X;)"});
    EXPECT_TRUE(Node::FindInScene("vodi.Android2UnityMessage"));
    // Comes from another thread as the phone's answers may; Frame then lets the game thread handle
    // it. "no" is not a usable answer, so the log-in goes back to idle.
    std::thread([] { Android2UnityMessage::Receive("vodi.Android2UnityMessage", "GoogleLogin", "no"); }).join();
    Frame();
    EXPECT_EQ(LoginMgr::Instance()->mCurrentLogin->GetStage(), GameLogin::eIdle);
    // Throws away what was called so far, leaving only the log-out to compare.
    phone.Take();
    LoginMgr::Instance()->Logout();
    EXPECT_EQ(phone.Take(), Calls{"GoogleLogin.LoginOut()"});
}

TEST_F(BridgeTest, SalesAreReportedWithTheirPrices) {
    // Must be set before the first Instance, whose Init passes it on.
    BootSettings::Get().mAttributionId = "guid";
    auto* sales = KochavaMgr::Instance();
    EXPECT_EQ(phone.Take(), Calls{"kochavaPlugin.Init(guid;)"});
    struct Case {
        // A null call means that nothing may be reported.
        const char *id, *type, *call;
    };
    // "gold_3" reads row 3 and "diamond_2" row 101. The others fail in turn on the type, on text
    // that is no number, on text after the number, on a row that does not exist and on an empty
    // id.
    for (const Case& c :
         {Case{"gold_3", "gold", "kochavaPlugin.SendPriceMsg(CHARGEMONEY;4.99;)"},
          Case{"diamond_2", "diamond", "kochavaPlugin.SendPriceMsg(CHARGEMONEY;1.99;)"},
          Case{"gold_3", "ticket", nullptr}, Case{"gold_x", "gold", nullptr}, Case{"gold_3x", "gold", nullptr},
          Case{"gold_99", "gold", nullptr}, Case{"", "gold", nullptr}}) {
        gin::role::ResultRecharge charge;
        charge.set_product_id(c.id);
        charge.set_product_type(c.type);
        sales->SendPrice(charge);
        EXPECT_EQ(phone.Take(), c.call ? Calls{c.call} : Calls{}) << c.id;
    }
    EXPECT_NE(log.All().find("id转换失败：gold_x:gold"), std::string::npos);
}

TEST_F(BridgeTest, TheLobbyLearnsThePushToken) {
    auto* push = FirebaseMessage::Instance();
    // Gives the phone's token time to arrive; with no log-in yet it is saved but not sent.
    Frame();
    EXPECT_FALSE(push->GetSavedToken().empty());
    EXPECT_TRUE(lobby.sent.empty()) << "nobody is logged in";
    Tell(eMsg::eLoginSuc);
    EXPECT_EQ(lobby.sent, std::vector{eMsgId::CMD_C2S_ROLE_TOKEN});
    // After the log-in a changed token goes out at once, without another message.
    push->OnTokenReceived("new-token");
    EXPECT_EQ(lobby.sent.size(), 2u);
    EXPECT_EQ(push->GetSavedToken(), "new-token");
    // The token itself must stay out of the log.
    EXPECT_EQ(log.All().find("new-token"), std::string::npos);
}

}  // namespace
}  // namespace cr
