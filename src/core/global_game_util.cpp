/*
 * Reports server errors to the log and the player, and turns protobuf records into JSON for the
 * log. Errors end in a log line and a tip, except maintenance, which opens a view of its own.
 */
#include "core/global_game_util.h"

#include <google/protobuf/util/json_util.h>

#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/log.h"

namespace cr {

// An id without a name is shown as its number: 1203 becomes "1203".
static std::string NameOf(const Delegate<std::string(int)>& names, int id) {
    std::string name = names(id);
    return name.empty() ? std::to_string(id) : name;
}

void GlobalGameUtil::ShowCommonError(int ms, int error) {
    LogError("{}:{}", NameOf(RoomHooks::Get().net.messageName, ms), error);
    // The number is part of the text's key: error 7 looks up "SERVER_ERROR_7".
    TipsMessage::Open(Localization::GetStr(fmt::format("SERVER_ERROR_{}", error)), 5);
}

// True means that there was an error, already shown, so the caller can stop; 0 shows nothing.
bool GlobalGameUtil::SwitchTableErrorHandle(int ms, int error) {
    if (error) ShowCommonError(ms, error);
    return error != 0;
}

void GlobalGameUtil::ServerMaintainHandle(int ms, int error, std::string_view maintenanceMsg, const Action& handle) {
    // Runs before either kind of message, whatever the error is.
    handle();
    if (error == kMaintenance)
        ServerMaintainHandle(maintenanceMsg);
    else
        ShowCommonError(ms, error);
}

void GlobalGameUtil::ServerMaintainHandle(std::string_view ms) {
    // The view takes its values by position, so their order matters. The message passed in serves
    // as a key for Localization.
    UIManager::Instance()->OpenView("maintainNotify_view",
                                    {Localization::GetStr("NET_6"), Localization::GetStr(ms), Action([] {}),
                                     Localization::GetStr("SHARED_21"), nullptr, "", nullptr});
}

// Unlike ShowCommonError, shows the player the same line that goes to the log.
void GlobalGameUtil::PrintMsgError(int ms, int errorCode) {
    const std::string text = fmt::format("{}:{}", NameOf(RoomHooks::Get().net.messageName, ms),
                                         NameOf(RoomHooks::Get().net.errorText, errorCode));
    LogError("{}", text);
    TipsMessage::Open(text, 5);
}

std::string GlobalGameUtil::GetJsonStr(const google::protobuf::Message& record, bool isIndented) {
    if (!record.IsInitialized()) return record.ShortDebugString();  // servers may leave out what JSON insists on
    google::protobuf::util::JsonPrintOptions options;
    options.add_whitespace = isIndented;
    // Fields that hold their default, such as a count of 0, are printed too, under the names in
    // the .proto file.
    options.always_print_primitive_fields = options.preserve_proto_field_names = true;
    std::string text;
    const auto result = google::protobuf::util::MessageToJsonString(record, &text, options);
    // A failure is logged but not reported to the caller, who gets whatever text there is.
    if (!result.ok()) LogError("{}: {}", record.GetTypeName(), result.ToString());
    return text;
}

void GlobalGameUtil::PrintJson(const google::protobuf::Message& record) {
    LogWarning("{}", GetJsonStr(record));
}

}  // namespace cr
