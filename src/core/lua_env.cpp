/*
 * Runs one Lua interpreter per LuaEnv, with its own module loading, and lets C++ hold script
 * values beyond the stack. Make stores the environment's address in the state's extra space, where
 * Of finds it again from a bare lua_State, and binds `require` to the loader. The registry is the
 * shared ground: it holds the loaded modules, the require function and the values behind each
 * LuaRef, which also keeps the environment alive.
 */
#include "core/lua_env.h"

#include <lua.hpp>

#include "engine/log.h"
#include "engine/script.h"

namespace cr {

struct LuaEnv::State {
    ScriptPtr script = NewScript();
    Loader load;
    int require;  ///< the function, wherever scripts put theirs
};

struct LuaRef::Held {
    std::shared_ptr<LuaEnv> env;
    int place;
    // The body runs before `env` is released, so the interpreter still exists when the registry
    // slot is given back.
    ~Held() { luaL_unref(env->Get(), LUA_REGISTRYINDEX, place); }
};

LuaRef::LuaRef(lua_State* l, int index) {
    if (lua_isnoneornil(l, index)) return;
    lua_pushvalue(l, index);
    const int place = luaL_ref(l, LUA_REGISTRYINDEX);
    mHeld = std::make_shared<Held>(LuaEnv::Of(l), place);
}

lua_State* LuaRef::Push() const {
    lua_State* l = mHeld->env->Get();
    lua_rawgeti(l, LUA_REGISTRYINDEX, mHeld->place);
    return l;
}

namespace {

/// Scripts see modules only through this. A Lua error skips destructors, so none may be pending when it is raised.
int Require(lua_State* l) {
    const char* name = luaL_checkstring(l, 1);
    lua_settop(l, 1);
    luaL_getsubtable(l, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
    if (lua_getfield(l, 2, name) != LUA_TNIL) return 1;
    lua_pop(l, 1);
    int status;
    {
        ScriptPause pause(l);
        auto* load = static_cast<const LuaEnv::Loader*>(lua_touserdata(l, lua_upvalueindex(1)));
        if (auto text = (*load)(name)) {
            // Mode "t" refuses precompiled chunks, and the "@" makes Lua name the module as the
            // source in its messages.
            status = luaL_loadbufferx(l, text->data(), text->size(), ("@" + std::string(name)).c_str(), "t");
        } else {
            luaL_where(l, 1);
            lua_pushfstring(l, "no module \"%s\"", name);
            lua_concat(l, 2);
            status = LUA_ERRFILE;
        }
    }
    if (status != LUA_OK) return lua_error(l);
    lua_pushboolean(l, true);  // what requires itself gets this instead of an endless round
    lua_setfield(l, 2, name);
    if (lua_pcall(l, 0, 1, 0) != LUA_OK) {
        // Takes the placeholder back, so the next require runs the module again. Setting the field
        // pops the nil and leaves the error on top for lua_error.
        lua_pushnil(l);
        lua_setfield(l, 2, name);
        return lua_error(l);
    }
    // A module that returns nothing yields nil here, and a nil entry would read as not loaded, so
    // true stands in.
    if (lua_isnil(l, -1)) {
        lua_pop(l, 1);
        lua_pushboolean(l, true);
    }
    lua_pushvalue(l, -1);
    lua_setfield(l, 2, name);
    return 1;
}

}  // namespace

std::shared_ptr<LuaEnv> LuaEnv::Make(Loader loader) {
    std::shared_ptr<LuaEnv> env(new LuaEnv);
    env->mState = std::make_unique<State>();
    env->mState->load = std::move(loader);
    lua_State* l = env->Get();
    *static_cast<LuaEnv**>(lua_getextraspace(l)) = env.get();
    // The closure keeps this bare address, so the loader must already be in its final place in
    // State.
    lua_pushlightuserdata(l, &env->mState->load);
    lua_pushcclosure(l, cr::Require, 1);
    lua_pushvalue(l, -1);
    env->mState->require = luaL_ref(l, LUA_REGISTRYINDEX);
    lua_setglobal(l, "require");
    return env;
}

LuaEnv::~LuaEnv() = default;

lua_State* LuaEnv::Get() const {
    return mState->script.get();
}

std::shared_ptr<LuaEnv> LuaEnv::Of(lua_State* l) {
    return (*static_cast<LuaEnv**>(lua_getextraspace(l)))->shared_from_this();
}

bool LuaEnv::Require(std::string_view module, std::string* fault) {
    lua_State* l = Get();
    lua_rawgeti(l, LUA_REGISTRYINDEX, mState->require);
    lua_pushlstring(l, module.data(), module.size());
    return CallScript(l, 1, 0, fault);
}

void LuaEnv::Forget(std::string_view part) {
    lua_State* l = Get();
    luaL_getsubtable(l, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
    for (lua_pushnil(l); lua_next(l, -2); lua_pop(l, 1)) {
        // The type is tested first because lua_tostring would turn a number key into a string in
        // place and confuse lua_next. "shop" matches "ui.shop" and "shop_item"; an empty part
        // matches each string key. Clearing an existing field during the walk is allowed.
        if (lua_type(l, -2) != LUA_TSTRING || std::string_view(lua_tostring(l, -2)).find(part) == std::string::npos)
            continue;
        lua_pushvalue(l, -2);
        lua_pushnil(l);
        lua_rawset(l, -5);
    }
    lua_pop(l, 1);
}

LuaRef LuaEnv::GetGlobal(std::string_view name) const {
    lua_State* l = Get();
    lua_pushglobaltable(l);
    lua_pushlstring(l, name.data(), name.size());
    const int type = lua_rawget(l, -2);
    LuaRef ref;
    if (type == LUA_TTABLE || type == LUA_TFUNCTION) ref = LuaRef(l, -1);
    lua_pop(l, 2);
    return ref;
}

}  // namespace cr
