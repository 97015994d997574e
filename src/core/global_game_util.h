#pragma once
#include <string>
#include <string_view>

#include "engine/delegate.h"

namespace google::protobuf {
class Message;
}

namespace cr {

/// What the player reads when a server refuses.
class GlobalGameUtil {
public:
    static constexpr int kMaintenance = 169;

    /// A 5-second toast.
    static void ShowCommonError(int ms, int error);
    /// True, with a toast, when there is an error.
    static bool SwitchTableErrorHandle(int ms, int error);
    /// Runs the action, then opens the maintenance dialog with the text of this key, or shows any other error.
    static void ServerMaintainHandle(int ms, int error, std::string_view maintenanceMsg, const Action& handle = {});
    static void ServerMaintainHandle(std::string_view ms);
    /// With the developers' words.
    static void PrintMsgError(int ms, int errorCode);

    static std::string GetJsonStr(const google::protobuf::Message& record, bool isIndented = true);
    static void PrintJson(const google::protobuf::Message& record);  ///< into the log, as a warning
    static void SendGiftResError(int) {}                             ///< a refused gift shows nothing
};

}  // namespace cr
