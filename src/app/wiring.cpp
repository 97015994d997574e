/*
 * Turns the client's options into global settings and then starts the game by one of two routes.
 * StartClient fills the shared network, boot and service settings first, since the launch calls at
 * its end come after them. Without packs it goes straight into the main logic; with packs it
 * builds a launch scene that carries the main logic as a disabled component. Both routes receive
 * the same set of deferred start steps, the last of which logs the player in.
 */
#include "wiring.h"

#include "boot/game_launch.h"
#include "boot/loading_view.h"
#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "boot/platform_bridges.h"
#include "boot/pool_init.h"
#include "boot/res_update_manager.h"
#include "boot/res_util.h"
#include "core/custom_debug_writer.h"
#include "core/game_enter.h"
#include "core/picture_download.h"
#include "core/room_hooks.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "engine/this_machine.h"
#include "net/local_server_web.h"
#include "net/net_mgr.h"
#include "net/net_settings.h"
#include "rewards/own_video.h"
#include "rewards/rewarded_video.h"
#include "rooms.h"
#include "table/card_widget.h"
#include "tutorial/help/feedback.h"

namespace cr {
namespace {

/// A guest has nothing to choose: no need to ask.
void LogIn(bool asGuest) {
    LoadingTextShow::KeepPlayersLanguage();
    // A saved login other than guest wins over asGuest and goes through AutoLogin.
    const std::string last = Engine::Get().GetStore().GetText(LoginMgr::LOGINAUTOSAVE);
    if (asGuest && (last.empty() || last == NameOf(eGuist)))
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
    else
        LoginMgr::Instance()->AutoLogin();
}

// Nothing is started here: each part is a callback that does its work only when invoked. asGuest
// is captured by value, so the login callback stays valid after this function returns.
StartParts GetParts(bool asGuest) {
    StartParts parts;
    parts.serverChoice = [] { ChooseBestIpConnect::Instance(); };
    parts.phoneMessages = [] { Android2UnityMessage::Instance(); };
    parts.attribution = [] { KochavaMgr::Instance(); };
    parts.pushMessages = [] { FirebaseMessage::Instance(); };
    parts.feedBack = [] { FeedBackModel::Instance(); };
    parts.rewardedVideo = [] { AdMobMgr::Instance(); };
    parts.pictures = [] {
        Engine::Get().GetAssets().Preload({"ui_atlas/common/", "ui_atlas/lobby_items/", "ui_atlas/lobby/",
                                           "ui_atlas/headImage/", "prefab/ui/lobby_view_v2"});
    };
    parts.cardCache = [] {
        GinVodiCache::Instance()->InitCache(20);
        Node::Create("cardsReady", Node::FindInScene("UGUI"))->Add<PrefabPreLoad>();
    };
    parts.autoLogin = [asGuest] { LogIn(asGuest); };
    return parts;
}

}  // namespace

void StartClient(const ClientOptions& options) {
    GameEnter::eNetConnectType net = GameEnter::eInternet;
    NetSettings::Get().mSecure = options.forPlayers;
    PhoneServices::sAreHere = !options.forPlayers;
    if (!options.contentServer.empty()) BootSettings::Get().mContentServer = options.contentServer;
    BootSettings::Get().mLogServer = options.logServer;
    BootSettings::Get().mStorePage = options.storePage;
    if (!options.server.empty()) {
        net = GameEnter::eLocalSelf;
        NetSettings::Get().mDevServer = options.server;
        // Overrides the value taken from forPlayers: only a server on this machine is used without
        // the secure setting.
        NetSettings::Get().mSecure = !IsThisMachine("http://" + options.server);
        BootSettings::Get().mContentServer = "http://" + options.server + "/resources/cdn_publish/release/";
        WWWLoadAvator::sFromAnywhere = !NetSettings::Get().mSecure;
        BootSettings::Get().mLogServer = "http://" + options.server;
    }
    // Must follow the block above, which may still change the log server.
    CustomDebugWriter::Instance()->SetServer(Schemed(BootSettings::Get().mLogServer));
    RegistRooms();
    if (!options.forPlayers)
        ShowOwnVideos(options.server.empty() ? "" : Schemed("http://" + options.server + "/video"));
    RoomHooks::Get().scripts.prepare = [] { LuaProtocWriter::Instance()->ProtocInit(); };
    if (options.packs.empty()) return GameEnter::LaunchMainLogic(net, PublishType::Editor, GetParts(options.asGuest));

    BootSettings::Get().mPackagedFolder = options.packs;
    // The stand-ins show what was built last: packs and program must fit together.
    if (!options.server.empty() && !Engine::Get().GetStore().GetInt(ResUtil::updateLaunchKey))
        ResUpdateManager::SetUpdateFlag(true);
    auto* launch = GameLaunch::MakeScene();
    launch->mConnectNet = net;
    // Presence decides, not content: even an empty loginServer string turns the fixed address on.
    launch->mTestFixNetAddress = options.loginServer.has_value();
    if (options.loginServer) launch->mFixNetAddress = *options.loginServer;
    // Added disabled, so the main logic waits until something enables it.
    launch->GetNode()->Add<MainLogic>(GetParts(options.asGuest))->SetEnabled(false);
}

}  // namespace cr
