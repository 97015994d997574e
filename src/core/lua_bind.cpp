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
    if (LuaObject* o = LuaObject::Find(l, 1); o && lua_type(l, 2) == LUA_TSTRING)
        f = LuaClass::FindMethod(o->component.Get(), lua_tostring(l, 2));
    if (!f) return 0;
    lua_pushcfunction(l, f);
    return 1;
}

int IsSame(lua_State* l) {
    LuaObject *a = LuaObject::Find(l, 1), *b = LuaObject::Find(l, 2);
    lua_pushboolean(l, a && b && a->node == b->node && a->component == b->component && a->sprite == b->sprite);
    return 1;
}

int Drop(lua_State* l) {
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
        const luaL_Reg kParts[] = {{"__index", Index}, {"__eq", IsSame}, {"__gc", Drop}, {nullptr, nullptr}};
        luaL_setfuncs(l, kParts, 0);
        lua_pushboolean(l, false);
        lua_setfield(l, -2, "__metatable");  // out of the scripts' reach
    }
    lua_setmetatable(l, -2);
}

LuaServices::LuaServices(lua_State* l, const char* global) : mLua(l) {
    if (lua_getglobal(l, global) == LUA_TTABLE) return;
    lua_pop(l, 1);
    lua_newtable(l);
    lua_pushvalue(l, -1);
    lua_setglobal(l, global);
}

LuaServices::~LuaServices() {
    lua_pop(mLua, 1);
}

LuaServices& LuaServices::Add(const char* name, lua_CFunction f) {
    lua_pushcfunction(mLua, f);
    lua_setfield(mLua, -2, name);
    return *this;
}

LuaClass& LuaClass::Make(std::string_view name) {
    return Classes()[std::string(name)];
}

const LuaClass* LuaClass::Find(std::string_view name) {
    auto i = Classes().find(name);
    return i == Classes().end() ? nullptr : &i->second;
}

lua_CFunction LuaClass::FindMethod(const Component* c, std::string_view name) {
    for (auto& [_, k] : Classes()) {
        if (k.mIs && !(c && k.mIs(c))) continue;
        if (auto i = k.mMethods.find(name); i != k.mMethods.end()) return i->second;
    }
    return nullptr;
}

}  // namespace cr
