// What the server wants the player to read, and the versions that it offers.
#include <charconv>

#include "boot/res_update_manager.h"
#include "boot/res_util.h"
#include "boot/version.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/custom_debug_writer.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/platform.h"
#include "engine/store.h"
#include "lobby/game_lobby.h"
#include "lobby/horse_lamp.h"
#include "lobby/lobby_handlers.h"
#include "lobby/role_info.h"

namespace cr {
namespace {

void CommonTips(GameLobby&, gin::role::GeneralTips& push) {
    // Other kinds of tip are passed over without a word.
    if (push.tip() == gin::role::GeneralTips::Acs) TipsMessage::Open(Localization::GetStr("ACS_TIPS_1"));
}

void SetDeliver(GameLobby& lobby, gin::role::LobbySpecType& push) {
    lobby.isDeliver = push.spectype() == gin::role::LobbySpecType::Arraignment;
}

void LobbyGameMaintaince(GameLobby&, gin::game::MaintenanceInfo& push) {
    GlobalGameUtil::ServerMaintainHandle(push.maintenancemsg());
}

void UpdateServerTime(GameLobby& lobby, gin::common::GameEnv& push) {
    LogInfo("更新服务器时间{{\"serveTime\":{}}}", push.servetime());
    // The message counts in thousandths of the lobby's unit: 5999 becomes 5.
    lobby.SetServerTime(push.servetime() / 1000);
}

void RoleLogUpLoad(GameLobby&, gin::role::S2CLoadFile& ask) {
    const std::string self = RoleInfo::Instance()->mSelfId();
    // Before a login there is no id, and the log goes up under "000".
    CustomDebugWriter::Instance()->UploadLogFile(self.empty() ? "000" : self, std::to_string(ask.times()));
}

/// It waits in the queue until the player is back from another page or a table: the server says it once.
void BulletinBoard(GameLobby&, gin::role::AnnouncementItem& item) {
    // Checked on arrival: a version no newer than the one the player silenced is not queued at
    // all.
    if (!GameLobby::GetIsShowNotice(item.version())) return;
    StackUIManager::Instance()->AddUi("lobby_notice_view", {item}, std::to_string(item.version()));
}

void Broadcast(const std::string& line, int times) {
    constexpr int kMostTimes = 100;
    // A count of 250 is cut to 100, so that one message cannot flood the ticker; zero or less
    // shows nothing.
    for (int i = 0; i < std::min(times, kMostTimes); ++i) HorseLampTips::Open(line);
}

void ResponseBroadTopMsg(GameLobby&, gin::role::BroadTopMessage& push) {
    Broadcast(push.message(), push.times());
}

void ResponseBroadRewardMsg(GameLobby&, gin::role::BroadPramInfo& push) {
    // The first entry is the key of the text, the others fill its places: {"KEY", "a", "b"}
    // formats KEY with a and b. An empty list has no key, and begin() + 1 would pass its end.
    if (push.para().empty()) return;
    const std::vector<std::string> arguments(push.para().begin() + 1, push.para().end());
    Broadcast(Localization::FormatText(Localization::GetStr(push.para(0)), arguments), push.showtimes());
}

// Compares the server's four versions with the player's own. A newer big version ends the matter
// here, a newer little one may bring up a question, and the other two decide the flag for updating
// resources.
void ResponseCompareUpdateMsg(GameLobby& lobby, gin::role::ResUpdate& update) {
    // Indices 0 to 3 are read next, so a shorter list must stop here.
    if (update.verlist_size() < 4) return LogError("data is error");
    const int big = update.verlist(0), configuration = update.verlist(1), resources = update.verlist(2),
              little = update.verlist(3);
    LogWarning("_bigVer:{} _configVer:{} _resVer:{}", big, configuration, resources);
    if (VersionUtil::BigVer() < big) return LogWarning("大版本需要更新Server:{}  Local:{}", big, VersionUtil::BigVer());
    if (VersionUtil::littleVer() < little && Engine::Get().Random(0, 100) < 26) {  // not everyone at once
        // The address is copied, as the question may be asked long after the message is gone. The
        // empty action counts as a "later", so the player can decline.
        const Action ask = [url = update.url()] { AskForNewVersion(url, [] {}); };
        // At a table the question is put off until the lobby is shown.
        GameLobby::InGame() ? lobby.AddShowLobbyViewAction("newVersion", ask) : ask();
    }
    // -1 is below any version from 0 up, so without a readable file the flag is set.
    int ownConfiguration = -1, ownResources = -1;  // packs that cannot be read are loaded anew
    const auto version = VersionConfig::Parse(ReadFileWhole(ResUtil::versionFileReadPath()).value_or(""));
    const auto parts = version ? version->GetParts() : std::vector<std::string>();
    if (parts.size() < 4) {
        LogError("文件损坏");
    } else {
        ownConfiguration = std::atoi(parts[2].c_str());
        ownResources = std::atoi(parts[3].c_str());
    }
    // One part behind is enough: own 5 and 7 against 5 and 8 sets the flag, 6 and 8 against 5 and
    // 8 clears it.
    ResUpdateManager::SetUpdateFlag(ownConfiguration < configuration || ownResources < resources);
    LogWarning("_localConfigVer:{} _configVer:{} _localResVer{} _resVer{}", ownConfiguration, configuration,
               ownResources, resources);
}

}  // namespace

// Ties each message to its handler above. On deduces the contract to read from the handler's
// second parameter, so a handler must take the very type that its message carries.
void AddNoticeHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_GENERAL_TIPS, CommonTips);
    h.On(eMsgId::CMD_S2C_LOBBY_SPEC_STATE, SetDeliver);
    h.On(eMsgId::CMD_S2C_LOBBY_MAINTENANCE, LobbyGameMaintaince);
    h.On(eMsgId::CMD_S2C_GAME_ENV, UpdateServerTime);
    h.On(eMsgId::CMD_S2C_ROLE_UPLOAD_FILE, RoleLogUpLoad);
    h.On(eMsgId::CMD_S2C_RET_ANNOUNCEMENT, BulletinBoard);
    h.On(eMsgId::CMD_S2C_ROLE_BROAD_TOP_MESSAGE, ResponseBroadTopMsg);
    h.On(eMsgId::CMD_S2C_ROLE_BROAD_REWARD_MESSAGE, ResponseBroadRewardMsg);
    h.On(eMsgId::CMD_S2C_ROLE_RES_UPDATE, ResponseCompareUpdateMsg);
}

// Decides whether an announcement is new to the player, by the version that lobby_notice_view
// stored. With nothing stored, each one is shown.
bool GameLobby::GetIsShowNotice(int64_t version) {
    constexpr const char* kLastSeen = "locbby_notice_list";
    const Store& settings = Engine::Get().GetStore();
    if (!settings.Has(kLastSeen)) return true;
    const std::string seen = settings.GetText(kLastSeen);
    int64_t last = 0;
    // The whole text must be a number: "12x" would leave 12 in last, so it is put back to 0, and
    // versions from 1 up are shown.
    if (std::from_chars(seen.data(), seen.data() + seen.size(), last).ptr != seen.data() + seen.size()) last = 0;
    return last < version;
}

void GameLobby::needUpdate(const std::string& url) {
    Platform::Get().device->OpenAddress(url);
    // Quitting comes last, after the device was asked to open the address.
    Engine::Get().Quit();
}

void AskForNewVersion(const std::string& url, const Action& later) {
    const Action update = [url] { GameLobby::needUpdate(url); };
    // Without a "later" the last text is empty and the last action is the update as well, so that
    // this way leads there, too.
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("SHARED_22"), Localization::GetStr("TIPS_UPDATE_1"),
                                          update, Localization::GetStr("TIPS_UPDATE_2"), later,
                                          later ? Localization::GetStr("LOBBY_STATS_6") : "", later ? later : update);
}

}  // namespace cr
