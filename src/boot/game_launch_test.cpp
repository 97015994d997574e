/*
 * Runs the start from published packs to the log-in and checks what it leaves behind. BootTest
 * supplies the publishing and the engine; the tests reach the launcher through its entry node.
 */
#include <gtest/gtest.h>

#include "boot/asset_manager.h"
#include "boot/boot_test.h"
#include "core/ui_manager.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

TEST_F(BootTest, TheProgramStartsOnThePacksOfTheUpdate) {
    folder.Write("assets/lua_txt/luamain.txt", "");
    PublishNow();
    Begin();
    bool loggedIn = false;
    StartParts parts;
    parts.autoLogin = [&] { loggedIn = true; };
    // Added disabled, so that it waits for EnableAll instead of starting before the update is
    // done.
    entry->GetNode()->Add<MainLogic>(parts)->SetEnabled(false);
    ASSERT_TRUE(Until([&] { return loggedIn; }));
    EXPECT_TRUE(engine->GetAssets().HasPack("config_bundle"));
    EXPECT_EQ(*AssetManager::Instance()->LoadAsset(eAssetType::Text, "text/en").mBytes, "one");
    EXPECT_TRUE(loading_view::Instance()) << "it stays until there is a view";
    EXPECT_FALSE(Node::FindInScene("LaunchCamera"));
    UIManager::Instance()->CloseAll(true);
}

TEST_F(BootTest, ADeveloperFixesTheLogInServer) {
    PublishNow();
    for (const bool isFixed : {true, false}) {
        Begin();
        // Set between Begin and GoOn, because GameLaunch::OnStart copies both fields to NetMgr.
        // The second round keeps row 2 but must ignore it.
        entry->Get<GameLaunch>()->mTestFixNetAddress = isFixed;
        entry->Get<GameLaunch>()->mFixNetAddress = 2;
        ASSERT_TRUE(GoOn());
        EXPECT_EQ(NetMgr::Instance()->mCurrentUrlKey, isFixed ? 2 : NetMgr::INTERNETDEFAULT_URLKEY);
    }
}

}  // namespace
}  // namespace cr
