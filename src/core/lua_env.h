#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct lua_State;

namespace cr {

class LuaEnv;

/// A script's table or function, kept by the program. It keeps its interpreter too.
class LuaRef {
public:
    LuaRef() = default;
    LuaRef(lua_State* l, int index);  ///< none for nil
    explicit operator bool() const { return mHeld != nullptr; }
    lua_State* Push() const;  ///< not on an empty one

private:
    struct Held;
    std::shared_ptr<const Held> mHeld;
};

/// A sandboxed interpreter whose scripts share modules. What goes in and out is in lua_bind.h.
class LuaEnv : public std::enable_shared_from_this<LuaEnv> {
public:
    using Loader = std::function<std::optional<std::string>(const std::string& module)>;
    static std::shared_ptr<LuaEnv> Make(Loader loader);
    ~LuaEnv();

    lua_State* Get() const;
    static std::shared_ptr<LuaEnv> Of(lua_State* l);

    /// Runs a module unless it ran before. False after a fault, whose text goes to `fault`, or else to the log.
    bool Require(std::string_view module, std::string* fault = nullptr);
    /// Every module whose name contains this is read again when next required.
    void Forget(std::string_view part);
    LuaRef GetGlobal(std::string_view name) const;  ///< tables and functions only

private:
    LuaEnv() = default;
    struct State;
    std::unique_ptr<State> mState;
};

}  // namespace cr
