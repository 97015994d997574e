#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <variant>
#include <vector>

namespace cr {

struct IPlugin;
using PluginValue = std::variant<std::monostate, int64_t, double, std::string, std::shared_ptr<IPlugin>>;

/// A plug-in class of the phone, or an object of one. A method that is not there answers nothing.
struct IPlugin {
    virtual ~IPlugin() = default;
    virtual PluginValue Call(const std::string& method, const std::vector<PluginValue>& args) = 0;

    std::string CallText(const std::string& method, const std::vector<PluginValue>& args = {}) {
        const PluginValue v = Call(method, args);
        auto* text = std::get_if<std::string>(&v);
        return text ? *text : std::string();
    }
};
using PluginPtr = std::shared_ptr<IPlugin>;

/// The phone's side, by class name. On a desktop, stand-ins do what can be done there.
struct IPlugins {
    virtual ~IPlugins() = default;
    virtual PluginPtr GetClass(const std::string& name) = 0;  ///< its static methods
    virtual PluginPtr New(const std::string& name) = 0;

    static IPlugins& Get();
    static void Set(IPlugins* p);  ///< none: the desktop's
};

}  // namespace cr
