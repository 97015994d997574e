#include "core/global_game_util.h"

#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/log.h"

namespace cr {

static std::string NameOf(const Delegate<std::string(int)>& names, int id) {
    std::string name = names(id);
    return name.empty() ? std::to_string(id) : name;
}

void GlobalGameUtil::ShowCommonError(int ms, int error) {
    LogError("{}:{}", NameOf(sMsgName, ms), error);
    TipsMessage::Open(Localization::GetStr(fmt::format("SERVER_ERROR_{}", error)), 5);
}

bool GlobalGameUtil::SwitchTableErrorHandle(int ms, int error) {
    if (error) ShowCommonError(ms, error);
    return error != 0;
}

void GlobalGameUtil::ServerMaintainHandle(int ms, int error, std::string_view maintenanceMsg, const Action& handle) {
    handle();
    if (error == kMaintenance)
        ServerMaintainHandle(maintenanceMsg);
    else
        ShowCommonError(ms, error);
}

void GlobalGameUtil::ServerMaintainHandle(std::string_view ms) {
    UIManager::Instance()->OpenView("maintainNotify_view",
                                    {Localization::GetStr("NET_6"), Localization::GetStr(ms), Action([] {}),
                                     Localization::GetStr("SHARED_21"), nullptr, "", nullptr});
}

void GlobalGameUtil::PrintMsgError(int ms, int errorCode) {
    const std::string text = fmt::format("{}:{}", NameOf(sMsgName, ms), NameOf(sErrorText, errorCode));
    LogError("{}", text);
    TipsMessage::Open(text, 5);
}

}  // namespace cr
