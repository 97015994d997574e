#pragma once
#include "core/shared_widgets.h"
#include "lobby/end_client.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "net/net_test.h"
#include "standin/stand_in.h"

namespace cr {

using Truth = standin::Table::Truth;

struct Servers {
    TemporaryFolder data;
    standin::StandIn all{{.players = data / "players", .content = data / "content", .clock = standin::Host::eByHand}};
    uint16_t door = all.Listen();
};

/// The client with a lobby, before the log-in, and all its servers.
class ServerRig : public Servers, public NetTest {
protected:
    explicit ServerRig(EngineConfig c = {}) : NetTest(Config(data, std::move(c))) {
        SetConnectType(GameEnter::eLocalSelf);
        NetSettings::Get().mDevServer = fmt::format("127.0.0.1:{}", door);
        RegisterCoreWidgets();
        RegistLobby();
    }
    ~ServerRig() override { EndClient(); }

    /// The servers' time goes on with the player's, once they have heard what he has said.
    void Pass(double seconds) {
        LetOthersFinish();
        all.GetHost().Advance(seconds);
        Frame(seconds);
    }

    static std::string Role() { return RoleInfo::Instance()->mSelfId(); }
    /// What the server knows of the table where the player sits.
    Truth GetTruth() {
        Truth mine;
        all.GetHost().Do([&] {
            for (auto& t : all.GetTables().GetTruth())
                if (t.money.contains(Role())) mine = t;
        });
        return mine;
    }
    auto GetTableLinks() {
        auto links = all.GetServer().GetLinks();
        all.GetHost().Do(
            [&] { std::erase_if(links, [](auto& link) { return link->GetPath() != standin::Tables::kPath; }); });
        return links;
    }
    void CutLink() {
        for (auto& link : GetTableLinks()) all.GetHost().Do([&] { link->Drop(); });
    }

private:
    static EngineConfig Config(const TemporaryFolder& data, EngineConfig c) {
        c.dataFolder = data / "client";
        return c;
    }
};

}  // namespace cr
