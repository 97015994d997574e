/*
 * Builds the launch scene and hands over from the update to the program proper. The launcher's
 * OnStart begins the update through ResUpdateManager and copies its test settings into NetMgr.
 * UpdateDown then enables, one frame later, whatever waits on the launcher's node. MainLogic is
 * meant to be among these, and its OnStart passes the loading of the packs and the other start
 * parts on to GameEnter.
 */
#include "boot/game_launch.h"

#include "boot/asset_bundle_manager.h"
#include "boot/global_tips_node.h"
#include "boot/loading_view.h"
#include "boot/res_update_manager.h"
#include "core/localization.h"
#include "core/system_setting.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/renderer.h"
#include "engine/store.h"
#include "net/net_mgr.h"

namespace cr {

/// The first start has no texts kept from the last one, so it reads the tables that came with the program.
static void KeepFirstTexts() {
    // This one key stands for the whole set: once it is stored, later starts skip the tables.
    if (Engine::Get().GetStore().Has("TIPS_LOADING_9")) return;
    const std::string language = SystemSetting::Instance()->Language();
    if (Engine::Get().GetAssets().Has("lua_table/language_" + language + "/localization.txt") &&
        Localization::ChangeLanguage(language))
        LoadingTextShow::KeepPlayersLanguage();
    Localization::StaticRelease();  // the packs bring newer ones
    XLuaMgr::StaticRelease();
}

GameLaunch* GameLaunch::MakeScene() {
    auto* camera = Node::Create("LaunchCamera")->Add<Camera>();  // until the main scene brings its own
    camera->fieldOfView = 30;
    camera->clears = true;
    // The texts must be kept before the loading screen is made, because that reads its tip from
    // the store when it is created.
    KeepFirstTexts();
    loading_view::Make();
    globalTipsNode::Make();
    return Node::Create("GameLaunch")->Add<GameLaunch>();
}

void GameLaunch::OnStart() {
    sInstance = this;
    Engine::Get().GetRenderer().SetDimming(Color::White());
    ResUpdateManager::Instance()->Initialize();
    NetMgr::_isTestFixIp = mTestFixNetAddress;
    NetMgr::_testFixIp = mFixNetAddress;
    GetNode()->KeepAcrossScenes();
}

void GameLaunch::UpdateDown() {
    StartRoutine(EnableAll());
}

Routine GameLaunch::EnableAll() {
    co_await NextFrame();
    std::vector<Component*> all;
    for (auto& c : GetNode()->GetComponents()) all.push_back(c.get());  // what starts may add more
    for (Component* c : all) c->SetEnabled(true);
}

void GameLaunch::OnDestroy() {
    if (!AssetBundleManager::isRelaseIns()) AssetBundleManager::Instance()->UnLoadAll();
}

void MainLogic::OnStart() {
    mParts.loadPacks = [] { AssetBundleManager::Instance()->Initialize(); };
    auto* launch = GameLaunch::Instance();
    // mParts is moved away here, so the component can enter the program only once.
    GameEnter::LaunchMainLogic(launch->mConnectNet, launch->mCurPublishType, std::move(mParts));
}

}  // namespace cr
