/*
 * Gives scripts handles to the program's objects and finds the functions behind them. Push wraps a
 * LuaObject in a userdata; when a script reads a name from it, Index asks FindMethod, which
 * searches the classes registered through Make. That registry is shared by all interpreters, while
 * a LuaServices fills a global table of just one.
 */
#include "core/lua_bind.h"

#include <map>

namespace cr {
namespace {

constexpr const char* kObject = "object";

std::map<std::string, LuaClass, std::less<>>& Classes() {
    static std::map<std::string, LuaClass, std::less<>> classes;
    return classes;
}

int Index(lua_State* l) {
    lua_CFunction f = nullptr;
    // A destroyed component counts as none here, which leaves it the methods of classes without
    // mIs; an unknown name reads as nil.
    if (LuaObject* o = LuaObject::Find(l, 1); o && lua_type(l, 2) == LUA_TSTRING)
        f = LuaClass::FindMethod(o->component.Get(), lua_tostring(l, 2));
    if (!f) return 0;
    lua_pushcfunction(l, f);
    return 1;
}

// Each Push makes a new userdata, so without this a node fetched twice would differ from itself.
int IsSame(lua_State* l) {
    LuaObject *a = LuaObject::Find(l, 1), *b = LuaObject::Find(l, 2);
    lua_pushboolean(l, a && b && a->node == b->node && a->component == b->component && a->sprite == b->sprite);
    return 1;
}

int Run(lua_State* l) {
    ScriptPause pause(l);
    if (LuaObject* o = LuaObject::Find(l, 1)) Action(o->action)();
    return 0;
}

int Drop(lua_State* l) {
    // Lua frees the memory itself; the destructor is run by hand, as the counterpart of the
    // placement new in Push.
    static_cast<LuaObject*>(lua_touserdata(l, 1))->~LuaObject();
    return 0;
}

}  // namespace

LuaObject* LuaObject::Find(lua_State* l, int index) {
    return static_cast<LuaObject*>(luaL_testudata(l, index, kObject));
}

void LuaObject::Push(lua_State* l) const {
    new (lua_newuserdatauv(l, sizeof(LuaObject), 0)) LuaObject(*this);
    if (luaL_newmetatable(l, kObject)) {
        const luaL_Reg kParts[] = {
            {"__index", Index}, {"__eq", IsSame}, {"__call", Run}, {"__gc", Drop}, {nullptr, nullptr}};
        luaL_setfuncs(l, kParts, 0);
        lua_pushboolean(l, false);
        lua_setfield(l, -2, "__metatable");  // out of the scripts' reach
    }
    // Set last: Lua marks an object for finalization only if __gc is already in the table by now.
    lua_setmetatable(l, -2);
}

void LuaType<Arg>::Push(lua_State* l, const Arg& v) {
    const std::any& a = v.Get();
    if (auto* number = std::any_cast<int64_t>(&a))
        lua_pushinteger(l, *number);
    else if (auto* real = std::any_cast<double>(&a))
        lua_pushnumber(l, *real);
    else if (auto* text = std::any_cast<std::string>(&a))
        LuaType<std::string>::Push(l, *text);
    else if (auto* action = std::any_cast<Action>(&a))
        LuaObject{{}, {}, {}, *action}.Push(l);
    else
        lua_pushnil(l);
}

Arg LuaType<Arg>::Get(lua_State* l, int i) {
    if (lua_isboolean(l, i)) return lua_toboolean(l, i) != 0;
    // Before the test for numbers, which integers pass too: 3 becomes an int64_t, 3.0 a double.
    if (lua_isinteger(l, i)) return static_cast<int64_t>(lua_tointeger(l, i));
    if (lua_type(l, i) == LUA_TNUMBER) return LuaType<double>::Get(l, i);
    if (lua_type(l, i) == LUA_TSTRING) return LuaType<std::string>::Get(l, i);
    return {};
}

void LuaType<Args>::Push(lua_State* l, const Args& v) {
    lua_createtable(l, static_cast<int>(v.Count()), 1);
    for (size_t i = 0; i < v.Count(); ++i) {
        LuaType<Arg>::Push(l, v.At(i));
        lua_rawseti(l, -2, static_cast<lua_Integer>(i) + 1);
    }
    lua_pushinteger(l, static_cast<lua_Integer>(v.Count()));
    lua_setfield(l, -2, "n");
}

// A text of 100 bytes and a list of 10 cost 20 * 110 = 2200 steps; on false, CallForLua raises an
// error.
bool SpendStepsOnArguments(lua_State* l) {
    constexpr size_t kStepsAnItem = 20;
    size_t items = 0;
    for (int i = lua_gettop(l); i > 0; --i)
        if (lua_type(l, i) == LUA_TSTRING || lua_type(l, i) == LUA_TTABLE) items += lua_rawlen(l, i);
    return SpendScriptSteps(kStepsAnItem * items);
}

// Leaves the table on top of the stack until the destructor pops it. Set relies on that, so
// whatever is pushed in between has to be popped again.
LuaServices::LuaServices(lua_State* l, const char* global) : mLua(l) {
    // Raw, here and below: outside of calls, an error in what scripts did to these tables would end the program.
    lua_pushglobaltable(l);
    lua_pushstring(l, global);
    if (lua_rawget(l, -2) != LUA_TTABLE) {
        lua_pop(l, 1);
        lua_newtable(l);
        lua_pushstring(l, global);
        lua_pushvalue(l, -2);
        lua_rawset(l, -4);
    }
    lua_remove(l, -2);
}

LuaServices::~LuaServices() {
    lua_pop(mLua, 1);
}

LuaServices& LuaServices::Set(const char* name, lua_CFunction f) {
    lua_pushstring(mLua, name);
    lua_pushcfunction(mLua, f);
    lua_rawset(mLua, -3);
    return *this;
}

LuaClass& LuaClass::Make(std::string_view name) {
    return Classes()[std::string(name)];
}

const LuaClass* LuaClass::Find(std::string_view name) {
    auto i = Classes().find(name);
    return i == Classes().end() ? nullptr : &i->second;
}

// Classes are tried in order of name, and the first that fits and has the method wins; those
// without mIs fit everything.
lua_CFunction LuaClass::FindMethod(const Component* c, std::string_view name) {
    for (auto& [_, k] : Classes()) {
        if (k.mIs && !(c && k.mIs(c))) continue;
        if (auto i = k.mMethods.find(name); i != k.mMethods.end()) return i->second;
    }
    return nullptr;
}

}  // namespace cr
