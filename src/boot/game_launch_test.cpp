#include "boot/asset_bundle_manager.h"

#include <gtest/gtest.h>
#include "boot/boot_test.h"
#include "core/ui_manager.h"

namespace cr {
namespace {

TEST_F(BootTest, TheProgramStartsOnThePacksOfTheUpdate) {
    folder.Write("assets/lua_txt/luamain.txt", "");
    PublishNow();
    Begin();
    bool loggedIn = false;
    StartParts parts;
    parts.autoLogin = [&] { loggedIn = true; };
    entry->GetNode()->Add<MainLogic>(parts)->SetEnabled(false);
    ASSERT_TRUE(Until([&] { return loggedIn; }));
    EXPECT_TRUE(engine->GetAssets().HasPack("config_bundle"));
    EXPECT_EQ(*AssetManager::Instance()->LoadAsset(eAssetType::Text, "text/en").mBytes, "one");
    EXPECT_TRUE(loading_view::Instance()) << "it stays until there is a view";
    EXPECT_FALSE(Node::FindInScene("LaunchCamera"));
    UIManager::Instance()->CloseAll(true);
}

}  // namespace
}  // namespace cr
