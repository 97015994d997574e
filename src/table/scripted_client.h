/*
 * Runs the client in tests with a clock and a server that the test plays itself. Pass moves the
 * clock and draws frames, and Hear hands messages to NetMgr as if they had arrived. The
 * constructor sets up widgets, scene, Lua, language and login in turn, and the destructor closes
 * the pages before it releases the singletons. ScriptedSeats adds a list of players, from which
 * its notices are filled.
 */
#pragma once
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/main_scene.h"
#include "core/msg_mgr.h"
#include "core/shared_widgets.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/robot.h"
#include "engine/testing.h"
#include "lobby/role_info.h"
#include "net/net_mgr.h"
#include "table/scene.h"

namespace cr {

/// For tests: a client without servers, whose time they turn. The own player is number 10; at tables, the others are
/// counted from their seats.
class ScriptedClient {
public:
    // Time goes in whole frames of 1/30 second, rounded up: Pass(.05) runs two frames, about .067
    // seconds. The clock moves before each frame, so the frame already sees the new time. Zero
    // runs none.
    void Pass(double seconds) {
        for (double t = 0; t < seconds; t += 1. / 30) {
            now += 1. / 30;
            engine.Frame(1. / 30);
        }
    }

    // Seat 0 gives "10", the role that the constructor logs in; seat 2 gives "12".
    static std::string Id(int pos) { return std::to_string(10 + pos); }
    static gin::game::GamePlayer MakePlayer(int pos, const char* name, int icon, int gold) {
        gin::game::GamePlayer player;
        player.set_pos(pos);
        auto& info = *player.mutable_info();
        info.set_roleid(Id(pos));
        info.set_gold(gold);
        info.mutable_headinfo()->set_name(name);
        info.mutable_headinfo()->set_icon(icon);
        info.mutable_headinfo()->set_avator("");
        return player;
    }

    // The order of these members matters: the engine's settings take the folder's path and a clock
    // that reads now, so both must exist before the engine and outlive it. The robot needs the
    // engine in turn.
    TemporaryFolder data;
    double now = 100;
    Engine engine;
    Robot robot{engine};

protected:
    ScriptedClient(int width, int height, const char* language, bool draws, bool sounds = false)
        : engine([&] {
              EngineConfig c;
              c.width = width;
              c.height = height;
              c.sound = sounds;
              if (draws) c.drawing = EngineConfig::eOffscreen;
              c.dataFolder = data.GetPath();
              // The clock reads now through this, so the client has to stay at the address where
              // it was made.
              c.clocks.real = [this] { return now; };
              return c;
          }()) {
        SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
        RegisterCoreWidgets();
        MakeMainScene();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage(language);
        // No server answers a login here, so the answer is made by hand; from it RoleInfo knows
        // which role is the own one.
        auto login = std::make_shared<gin::role::LoginRsp>();
        login->mutable_playeinfo()->set_roleid("10");
        RoleInfo::Instance()->SetLoginRsp(login);
    }
    ~ScriptedClient() {
        // Pages go first, while the singletons they may use still exist.
        UIManager::Instance()->CloseAll(true);
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
        RoleInfo::StaticRelease();
        MsgMgr::StaticRelease();
    }
};

/// Such a client at a table whose server is the test.
class ScriptedSeats : public ScriptedClient {
public:
    using ScriptedClient::ScriptedClient;

    // The message is encoded again, so that the client's own decoding is tested along with what it
    // does. An error other than 0 travels beside the message.
    void Hear(eMsgId id, const google::protobuf::Message& message, uint16_t error = 0) {
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(id, *Encode(message), 0, error));
    }
    // M may be any message with a repeated field of players. They are copied: a later change to
    // the list reaches only messages made after it.
    template <class M>
    M MakePlayers() const {
        M m;
        for (auto& player : players) *m.add_players() = player;
        return m;
    }
    void Announce(int stake) {
        auto notice = MakePlayers<gin::game::NotifyBegin>();
        notice.set_gameid(1);
        notice.set_countdown(3);
        notice.set_point2gold(stake);
        Hear(eMsgId::CMD_S2C_GAME_NOTIFY_BEGIN, notice);
    }
    // Finds the player by the role that MakePlayer gives to this seat, so a player with another
    // role id is not met.
    void SetAway(int pos, bool isAway) {
        gin::game::S2CChangeTrusteeShip change;
        change.set_roleid(Id(pos));
        change.set_state(isAway);
        Hear(eMsgId::CMD_S2C_GAME_CHANGE_TRUSTEESHIP, change);
    }

    std::vector<gin::game::GamePlayer> players;
};

}  // namespace cr
