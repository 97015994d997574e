/*
 * Supplies the plugin objects that the bridges call, and answers for the phone on a desktop. Get
 * returns the source given to Set, or else a built-in one whose single object sorts calls by
 * method name and passes them to the platform's clipboard, tips and Google log-in. Log-in answers
 * go back through Android2UnityMessage::Receive, as a phone's would.
 */
#include "boot/plugins.h"

#include "boot/desktop_billing.h"
#include "boot/platform_bridges.h"
#include "core/tips_message.h"
#include "engine/log.h"
#include "engine/platform.h"

namespace cr {
namespace {

std::string ArgAt(const std::vector<PluginValue>& args, size_t i) {
    // An argument that is missing or no text counts as empty.
    auto* text = i < args.size() ? std::get_if<std::string>(&args[i]) : nullptr;
    return text ? *text : std::string();
}

/// All classes in one: their methods have different names.
struct DesktopPlugin : IPlugin, std::enable_shared_from_this<DesktopPlugin> {
    PluginValue Call(const std::string& method, const std::vector<PluginValue>& args) override {
        const Platform& platform = Platform::Get();
        // Class and object are the same here, so AndroidUtil finds the object it asks for.
        if (method == "GetInstance") return shared_from_this();
        if (method == "onPasteStr") return platform.device->GetClipboard();
        if (method == "GetCountry") return platform.device->GetCountry();
        if (method == "onCopyStr") {
            platform.device->SetClipboard(ArgAt(args, 0));
        } else if (method == "ShowToast") {
            TipsMessage::Open(ArgAt(args, 0), 3);
        } else if (method == "HasWhatsApp") {
            return int64_t{0};
        } else if (method == "Login") {
            platform.google->LogIn(
                [receiver = ArgAt(args, 1), answer = ArgAt(args, 2), split = ArgAt(args, 3)](SocialAccount a) {
                    Android2UnityMessage::Receive(
                        receiver, answer,
                        a.ok ? a.name + split + a.pictureUrl + split + a.userId + split + a.token : "failed");
                });
        } else if (method == "LoginOut") {
            platform.google->LogOut();
        } else {
            // An unknown method is logged and gives an empty value, so callers carry on without
            // it.
            LogInfo("the phone's {} is not here", method);
        }
        return {};
    }
};

struct DesktopPlugins : IPlugins {
    PluginPtr GetClass(const std::string&) override { return mOne; }
    PluginPtr New(const std::string& name) override {
        // Billing is made anew for each request, while other classes share one object.
        return name == "com.velto.googleiap3.GoogleIAP3" ? MakeDesktopBilling() : mOne;
    }
    PluginPtr mOne = std::make_shared<DesktopPlugin>();
};

// Not owned: whoever sets it must set null before the object ends.
IPlugins* gPlugins = nullptr;

}  // namespace

IPlugins& IPlugins::Get() {
    static DesktopPlugins desktop;
    return gPlugins ? *gPlugins : desktop;
}

void IPlugins::Set(IPlugins* p) {
    // Null brings the desktop back. Pointers fetched earlier stay with the old source.
    gPlugins = p;
}

}  // namespace cr
