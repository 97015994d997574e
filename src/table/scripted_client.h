#pragma once
#include "contracts/common.pb.h"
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
#include "table/scene.h"

namespace cr {

/// For tests: a client without servers, whose time they turn. The own player is number 10; at tables, the others are
/// counted from their seats.
class ScriptedClient {
public:
    void Pass(double seconds) {
        for (double t = 0; t < seconds; t += 1. / 30) {
            now += 1. / 30;
            engine.Frame(1. / 30);
        }
    }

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
              c.clocks.real = [this] { return now; };
              return c;
          }()) {
        SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
        RegisterCoreWidgets();
        MakeMainScene();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage(language);
        auto login = std::make_shared<gin::role::LoginRsp>();
        login->mutable_playeinfo()->set_roleid("10");
        RoleInfo::Instance()->SetLoginRsp(login);
    }
    ~ScriptedClient() {
        UIManager::Instance()->CloseAll(true);
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
        RoleInfo::StaticRelease();
        MsgMgr::StaticRelease();
    }
};

}  // namespace cr
