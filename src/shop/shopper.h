#pragma once
#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "lobby/at_screen.h"
#include "lobby/lobby_view.h"
#include "lobby/server_rig.h"
#include "shop/shop.h"

namespace cr {

/// A player's client, which a test may end at any moment and start again: servers and the phone's folder stay.
class Shopper : public NetTest, public AtScreen {
public:
    explicit Shopper(Servers& servers, const char* phone = "phone", eLoginType login = eGoogle)
        : NetTest(Config(servers, phone)), AtScreen(*engine), all(servers.all) {
        SetConnectType(GameEnter::eLocalSelf);
        NetSettings::Get().mDevServer = fmt::format("127.0.0.1:{}", servers.door);
        RegisterCoreWidgets();
        RegistLobby();
        RegistShop();
        lobby_view_v2::mFirstOpen = false;  // no sign-in waits before the offers
        Localization::ChangeLanguage("eng");
        UIManager::Instance();
        LoginMgr::Instance()->Login(login);
        EXPECT_TRUE(Until([] { return IsOpen("lobby_view_v2"); }, 0.01));
    }
    ~Shopper() override { EndClient(); }
    void TestBody() override {}

    static const gin::common::PlayerInfo& Me() { return GameLobby::Instance()->GetPlayer(); }
    template <class F>
    [[nodiscard]] bool Sees(F holds, double seconds = 0.02) {
        return Until(holds, seconds);
    }
    void Pass(double seconds) { Wait(seconds); }
    void Step(double seconds) { Frame(seconds); }
    const LogLines& Log() const { return log; }
    using AtScreen::IsOpen;
    using AtScreen::IsShown;
    using AtScreen::player;
    using AtScreen::TextAt;

    /// As soon as nothing lies over it.
    void Click(const std::string& path) {
        std::string why;
        EXPECT_TRUE(Sees([&] { return (why = player.Do("click " + path)) == "ok"; })) << path << ": " << why;
    }
    /// In the phone's own sheet.
    void Confirm() {
        EXPECT_TRUE(Sees([] { return IsOpen("purchase_sheet"); }));
        Wait(0.5);
        Click("purchase_sheet/ViewNode_tr/buy_tr");
    }

    standin::StandIn& all;

private:
    static EngineConfig Config(const Servers& servers, const char* phone) {
        EngineConfig c;
        c.dataFolder = servers.data / phone;
        return c;
    }
};

/// What the phones' store still waits to hear of.
inline size_t Unconsumed(standin::StandIn& all) {
    size_t n = 0;
    all.GetHost().Do([&] { n = all.GetBilling().GetAll().size(); });
    return n;
}

}  // namespace cr
