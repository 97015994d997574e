/*
 * Gives lobby tests a logged-in player and a server in the same process that records requests. The
 * constructor registers the games and the server's handlers first and only then enters the lobby,
 * because the login is sent as soon as a link opens. What the client sends arrives over the real
 * connection in `asked`, on the host's thread; Asked and Next take it out there and remember its
 * session. Say and Answer skip the connection and hand a message straight to NetMgr, so the
 * client's handlers see it without waiting.
 */
#pragma once
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/shared_widgets.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "lobby/at_screen.h"
#include "lobby/end_client.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "net/net_test.h"

namespace cr {

/// A player in the lobby of a server that keeps what it is asked, and answers only what a test lets it.
class EntryRig : public NetTest, public AtScreen {
protected:
    TemporaryFolder data;
    // Static, so that an Entry, which the registry creates without knowing the rig, can write to
    // it. Entering 2 and then 7 leaves "2 7 ".
    static inline std::string sEntered;  ///< games, in order

    template <int Game>
    struct Entry : GameEntryBase {
        std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
        std::shared_ptr<IGameViewCreator> GetCreator() override { return nullptr; }
        int Enter() override {
            sEntered += fmt::format("{} ", Game);
            return 0;
        }
    };

    explicit EntryRig(EngineConfig c = {}) : NetTest(std::move(c)), AtScreen(*engine) {
        HeartCycle::sLookEvery = 3600;  // the test's clock may run faster than answers come
        // A static outlives the fixture, so what the previous test entered must go.
        sEntered = "";
        SetConnectType(GameEnter::eLocalSelf);  // who logs in again asks this server
        RegisterCoreWidgets();
        XLuaMgr::Instance()->ReloadLua();
        RegistLobby();
        Localization::ChangeLanguage("eng");
        // Each number serves both as the PlayMethodType and as what Entry writes into sEntered.
        Regist<0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 100, 101>();

        gin::role::LoginRsp login;
        auto& info = *login.mutable_playeinfo();
        // InitGameState compares a table's host with this id: MakeMatch(0, "100001") makes the
        // player the private table's master, any other non-empty host makes him a guest.
        info.set_roleid("100001");
        info.set_gold(20'000);
        info.set_gem(500);
        info.set_lastlogintime(1'000'000);
        info.mutable_headinfo()->set_name("Asha");
        info.mutable_headinfo()->set_icon(3);
        info.mutable_annexs();
        // The login is captured by copy, as the local one is gone when a link opens after the
        // constructor.
        server.OnOpen([login](auto& link) { link->Send(eMsgId::CMD_S2C_ROLE_LOGIN, login); });
        server.On(eMsgId::CMD_C2S_ROLE_KEEPALIVE, [](auto& link, auto& ask) {
            link->Answer(ask, eMsgId::CMD_S2C_ROLE_KEEPALIVE, gin::common::KeepAliveRsp());
        });
        server.OnOther([this](auto&, auto& ask) { asked.push_back(ask); });
        NetMgr::Instance()->mLobbyArea = {"127.0.0.1", port};
        GameLobby::Instance()->LobbyEnter();
        EXPECT_TRUE(Until([] { return !GameLobby::Instance()->GetPlayer().roleid().empty(); }));
        Frame();
    }
    ~EntryRig() override {
        // The server stops before anything is destroyed: its handler writes to `asked`, a member
        // that goes before the base class's server does.
        server.Stop();
        EndClient();
    }

    static GameLobby& Lobby() { return *GameLobby::Instance(); }

    /// What the server was asked under this id, since the last look: all that was sent until now has arrived.
    template <class M>
    std::vector<M> Asked(eMsgId id) {
        std::vector<M> all;
        if (GameLobby::Exists() && Lobby().HasLink()) {
            // The mark is sent after everything the test wants to see, on the same link, so once
            // it has arrived the earlier requests have too. Without a link only what is already
            // recorded is looked at.
            constexpr eMsgId kMark = eMsgId::CMD_C2S_GAME_ENV;
            Lobby().SendNetMsg(kMark, gin::common::EmptyMessage());
            EXPECT_TRUE(Until([&] {
                size_t marks = 0;
                host.Do([&] { marks = std::erase_if(asked, [](auto& ask) { return ask.id == kMark; }); });
                return marks > 0;
            }));
        }
        // Only requests with this id are taken out; the others stay for a later look. With several
        // matches lastSession keeps the last one's session, and that is the one Answer replies to.
        host.Do([&] {
            std::erase_if(asked, [&](auto& ask) {
                if (ask.id != id) return false;
                lastSession = ask.session;
                EXPECT_TRUE(ask.Read(all.emplace_back()));
                return true;
            });
        });
        return all;
    }
    /// The one such request.
    template <class M>
    M Next(eMsgId id) {
        const auto all = Asked<M>(id);
        // A failed expectation doesn't end the function, so it still needs a value: an empty M for
        // no request, the first one for several.
        EXPECT_EQ(all.size(), 1u) << MsgName(id);
        return all.empty() ? M() : all[0];
    }
    /// The server speaks; at once.
    static void Say(eMsgId id, const google::protobuf::Message& message, uint16_t error = 0) {
        // Session 0 belongs to no request, and MatchCallBack never takes such an answer for an old
        // one.
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(id, *Encode(message), 0, error));
    }
    /// In answer to what was looked at last.
    void Answer(eMsgId id, const google::protobuf::Message& message, uint16_t error = 0) const {
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(id, *Encode(message), lastSession, error));
    }
    template <class M = gin::role::MatchRsp>
    static M MakeMatch(int game, const std::string& hostRole = "") {
        M match;
        match.set_ip("127.0.0.1");
        match.set_port(1);
        match.set_gameid(0xABC);
        match.set_gameinfo("");
        match.mutable_game_detail()->set_game_type(game);
        match.mutable_game_detail()->set_point2glod(0);
        // Without a host the answer means an ordinary table, and the client sets NoPrivate.
        if (!hostRole.empty()) match.mutable_game_detail()->set_host(hostRole);
        return match;
    }
    static void SayStakes(PlayMethodType game, std::initializer_list<std::array<int, 3>> rows) {
        gin::role::RoomChipControlRes stakes;
        stakes.set_gametype(static_cast<int>(game));
        // A row is {least, most, bet}: {100, 5000, 10} admits 100 to 5000 at a bet of 10.
        for (auto [least, most, bet] : rows) {
            auto& row = *stakes.add_chipinfo();
            row.set_roomminlimit(least);
            row.set_roommaxlimit(most);
            row.set_roombet(bet);
        }
        Say(eMsgId::CMD_S2C_ROOM_CHIPS_CONTROL, stakes);
    }

    static GameSign MakeSign(int game) {
        using Signs = std::map<int, GameSign>;
        const Signs signs{
            {0, {"teenpatti", "MES_GAME_19", "patti3", 20}}, {2, {"gin13", "MES_GAME_06", "13Card", 40}},
            {3, {"gin10", "GAME_DET_TYPE_04", "gin"}},       {7, {"redBlack", "TUT_RUL_UI_07", "redblue"}},
            {8, {"Texas", "TUT_RUL_UI_08", "texas", 50}},    {10, {"Malay4", "MES_GAME_27", "malay4", 200}}};
        const auto known = signs.find(game);
        // A game that isn't listed gets an empty tile. The fourth value in the table is usualLoss,
        // which stays 1 where it is left out, as for gin10.
        GameSign sign = known == signs.end() ? GameSign{"other", "MES_GAME_10", ""} : known->second;
        sign.canBePrivate = game != 5 && game != 9 && game != 10 && game != 100;
        return sign;
    }

private:
    template <int... Game>
    void Regist() {
        (GinEntryUtil::Regist<Entry<Game>>(static_cast<PlayMethodType>(Game), MakeSign(Game)), ...);
    }
    uint32_t lastSession = 0;
    std::vector<standin::Frame> asked;  ///< the host's thread writes it
};

}  // namespace cr
