/*
 * Opens four lobby views in turn for each phone shape, takes a shot of each and expects an empty
 * log at the end. No server takes part: a filled-in log-in answer, a cached notice and a closed
 * gate supply what the views show. A round has its own data folder, engine and robot, and releases
 * the singletons last, so that the next shape starts anew.
 */
#include <gtest/gtest.h>

#include "boot/login_mgr.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/main_scene.h"
#include "core/shared_widgets.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/robot.h"
#include "engine/testing.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "lobby/shape_rig.h"

namespace cr {
namespace {

TEST(LobbyLook, EveryViewOpensInEveryShape) {
    const char* folder = GetShotsFolder();
    for (const LookShape& s : kPhoneShapes) {
        TemporaryFolder data;
        data.Write("version_1.txt", R"({"mVersionNum": "v.1.4.2"})");
        Engine engine(s.GetConfig(true, data.GetPath()));
        Robot robot(engine);
        RegisterCoreWidgets();
        MakeMainScene();
        Localization::ChangeLanguage(s.language);
        RegistLobby();
        auto answer = std::make_shared<gin::role::LoginRsp>();
        auto& player = *answer->mutable_playeinfo();
        player.set_roleid("100001");
        player.set_gold(1250300);
        player.set_gem(480);
        player.mutable_headinfo()->set_name("Asha Raghunathan");
        player.mutable_headinfo()->set_icon(3);
        RoleInfo::Instance()->SetLoginRsp(answer);
        // Known already, so that nothing is asked of a server.
        std::string news = "We are setting new tables. Everything is back at 18:00.";
        // Each turn doubles the text: 1, 2, 4, then 8 copies. The notice has to be too long for
        // its page, or the scroll thumb expected below would have no reason to show.
        for (int i = 0; i < 3; ++i) news += " " + news;
        // The hash equals the key that CloseGate gets, which makes this the notice for that
        // closure.
        data.Write("cache/servermaintain.txt", R"({"hash": "KEY", "content": ")" + news + "\"}");
        LoginMgr::Instance()->CloseGate(eServerCrashMaintain, "KEY", 60);

        NetMgr::Instance();  // says which country it is
        LogLines log;
        for (const char* view : {"login_view", "joinLogin_view", "notify_view", "login_hide_view"}) {
            UIBase* opened = UIManager::Instance()->OpenView(view);
            ASSERT_TRUE(opened) << view;
            robot.Do("advance 0.8");
            if (std::string_view(view) == "notify_view") {
                const Node* bar = opened->GetNode()->Find("root_tr/scroll/bar_tr");
                EXPECT_TRUE(bar->Find("thumb_img")->IsActive()) << "there is more";
                EXPECT_EQ(bar->GetLocalPosition().x < 0, Mirrored::IsRightToLeft()) << "it stands where lines end";
            }
            Shots{folder, robot, s}(view);
            // The log-in view stays open beneath the other three until CloseAll.
            if (std::string_view(view) != "login_view") UIManager::Instance()->CloseView(view, opened);
        }
        EXPECT_EQ(log.All(), "");
        UIManager::Instance()->CloseAll(true);
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
        LoginMgr::StaticRelease();
        MsgMgr::StaticRelease();
    }
}

}  // namespace
}  // namespace cr
