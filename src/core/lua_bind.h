#pragma once
#include <limits>
#include <lua.hpp>
#include <tuple>

#include "core/args.h"
#include "core/lua_env.h"
#include "engine/delegate.h"
#include "engine/graphic.h"
#include "engine/node.h"
#include "engine/script.h"

// What goes between the program and its scripts. For .cpp files.
//
// Scripts see nodes and components as objects with the methods that LuaClass gives them, and vectors, colours and
// lists as tables. An argument that is left out counts as 0, false, an empty text or none. The objects are checked
// handles: a method of what was destroyed does nothing.

namespace cr {

template <class T>
struct LuaType;  ///< Push, Is, Get

/// What an object of ours holds in a script; scripts can neither make nor take apart one.
struct LuaObject {
    Ref<Node> node;
    Ref<Component> component;
    SpritePtr sprite;
    Action action;  ///< scripts call it like a function

    static LuaObject* Find(lua_State* l, int index);  ///< none for anything else
    void Push(lua_State* l) const;
    Node* GetNode() const {
        Component* c = component.Get();
        return c ? c->GetNode() : node.Get();
    }
};

template <class T>
requires std::is_arithmetic_v<T> || std::is_enum_v<T>
struct LuaType<T> {
    static void Push(lua_State* l, T v) {
        if constexpr (std::is_same_v<T, bool>)
            lua_pushboolean(l, v);
        else if constexpr (std::is_floating_point_v<T>)
            lua_pushnumber(l, v);
        else
            lua_pushinteger(l, static_cast<lua_Integer>(v));
    }
    static bool Is(lua_State* l, int i) {
        return std::is_same_v<T, bool> ? lua_isboolean(l, i) : lua_type(l, i) == LUA_TNUMBER;
    }
    static T Get(lua_State* l, int i) {
        if constexpr (std::is_same_v<T, bool>) {
            return lua_toboolean(l, i);
        } else if constexpr (std::is_floating_point_v<T>) {
            const double v = lua_tonumber(l, i);
            return std::isfinite(v) ? static_cast<T>(v) : 0;
        } else {
            if (lua_isinteger(l, i) && sizeof(T) == sizeof(lua_Integer)) return static_cast<T>(lua_tointeger(l, i));
            const double v = lua_tonumber(l, i), most = std::min(std::ldexp(1., sizeof(T) * 8 - 1) - 1, 9.2e18);
            return static_cast<T>(static_cast<int64_t>(std::isnan(v) ? 0 : std::clamp(v, -most, most)));
        }
    }
};

template <>
struct LuaType<std::string_view> {  ///< as an argument, valid during the call
    static void Push(lua_State* l, std::string_view v) { lua_pushlstring(l, v.data(), v.size()); }
    static bool Is(lua_State* l, int i) { return lua_isstring(l, i); }
    static std::string_view Get(lua_State* l, int i) {
        size_t size = 0;
        const char* s = lua_tolstring(l, i, &size);
        return {s ? s : "", size};
    }
};
template <>
struct LuaType<std::string> : LuaType<std::string_view> {
    static std::string Get(lua_State* l, int i) { return std::string(LuaType<std::string_view>::Get(l, i)); }
};
template <>
struct LuaType<const char*> : LuaType<std::string_view> {};
template <>
struct LuaType<char*> : LuaType<std::string_view> {};  ///< a literal

/// {x=, y=, z=} or a list.
template <int N>
struct LuaNumbers {
    static void Push(lua_State* l, const float* v) {
        lua_createtable(l, 0, N);
        for (int i = 0; i < N; ++i) {
            lua_pushnumber(l, v[i]);
            lua_setfield(l, -2, kNames[i]);
        }
    }
    static bool Is(lua_State* l, int i) { return lua_istable(l, i); }
    static void Get(lua_State* l, int index, float* v) {
        if (!lua_istable(l, index)) return;
        for (int i = 0; i < N; ++i) {
            lua_pushstring(l, kNames[i]);
            if (lua_rawget(l, index) == LUA_TNIL) {
                lua_pop(l, 1);
                lua_rawgeti(l, index, i + 1);
            }
            if (!lua_isnil(l, -1)) v[i] = LuaType<float>::Get(l, -1);
            lua_pop(l, 1);
        }
    }
    static constexpr const char* kNames[] = {"x", "y", "z"};
};
template <class T>
requires std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3>
struct LuaType<T> {
    using Numbers = LuaNumbers<T::length()>;
    static void Push(lua_State* l, const T& v) { Numbers::Push(l, &v.x); }
    static bool Is(lua_State* l, int i) { return Numbers::Is(l, i); }
    static T Get(lua_State* l, int i) {
        T v(0);
        Numbers::Get(l, lua_absindex(l, i), &v.x);
        return v;
    }
};

/// Of a node's component, scripts may also pass the node.
template <class T>
requires std::is_base_of_v<Component, T> || std::is_same_v<Node, T>
struct LuaType<T*> {
    static void Push(lua_State* l, T* v) {
        LuaObject o;
        if constexpr (std::is_same_v<Node, T>)
            o.node = v;
        else
            o.component = v;
        v ? o.Push(l) : lua_pushnil(l);
    }
    static bool Is(lua_State* l, int i) { return LuaObject::Find(l, i); }
    static T* Get(lua_State* l, int i) {
        LuaObject* o = LuaObject::Find(l, i);
        if (!o) return nullptr;
        if constexpr (std::is_same_v<Node, T>) {
            return o->GetNode();
        } else {
            if (T* t = dynamic_cast<T*>(o->component.Get())) return t;
            Node* n = o->GetNode();
            return n ? n->Get<T>() : nullptr;
        }
    }
};

template <>
struct LuaType<SpritePtr> {
    static void Push(lua_State* l, const SpritePtr& v) { v ? LuaObject{{}, {}, v, {}}.Push(l) : lua_pushnil(l); }
    static bool Is(lua_State* l, int i) { return LuaObject::Find(l, i); }
    static SpritePtr Get(lua_State* l, int i) {
        LuaObject* o = LuaObject::Find(l, i);
        return o ? o->sprite : nullptr;
    }
};

template <class T>
struct LuaType<std::vector<T>> {
    static void Push(lua_State* l, const std::vector<T>& v) {
        lua_createtable(l, static_cast<int>(v.size()), 0);
        for (size_t i = 0; i < v.size(); ++i) {
            LuaType<T>::Push(l, v[i]);
            lua_rawseti(l, -2, static_cast<lua_Integer>(i) + 1);
        }
    }
    static bool Is(lua_State* l, int i) { return lua_istable(l, i); }
    static std::vector<T> Get(lua_State* l, int index) {
        std::vector<T> v;
        if (!lua_istable(l, index)) return v;
        for (lua_Integer i = 1, n = static_cast<lua_Integer>(lua_rawlen(l, index)); i <= n; ++i) {
            lua_rawgeti(l, index, i);
            if (LuaType<T>::Is(l, -1)) v.push_back(LuaType<T>::Get(l, lua_absindex(l, -1)));
            lua_pop(l, 1);
        }
        return v;
    }
};

/// Numbers, texts and flags; of what a view is opened with, actions too.
template <>
struct LuaType<Arg> {
    static void Push(lua_State* l, const Arg& v);
    static bool Is(lua_State*, int) { return true; }
    static Arg Get(lua_State* l, int i);
};
template <>
struct LuaType<Args> {  ///< a list, which may have holes: "n" is its length
    static void Push(lua_State* l, const Args& v);
};

/// The answer of a call that matters only as done.
struct LuaDone {
    bool ok = false;
};
template <>
struct LuaType<LuaDone> {
    static bool Is(lua_State*, int) { return true; }
    static LuaDone Get(lua_State*, int) { return {true}; }
};

/// A last argument that counts as true when it is left out.
struct LuaYes {
    bool on = true;
};
template <>
struct LuaType<LuaYes> {
    static bool Is(lua_State* l, int i) { return lua_isboolean(l, i); }
    static LuaYes Get(lua_State* l, int i) { return {lua_isnoneornil(l, i) || lua_toboolean(l, i)}; }
};

template <>
struct LuaType<LuaRef> {
    static void Push(lua_State* l, const LuaRef& v) { v ? static_cast<void>(v.Push()) : lua_pushnil(l); }
    static bool Is(lua_State* l, int i) { return lua_istable(l, i) || lua_isfunction(l, i); }
    static LuaRef Get(lua_State* l, int i) { return Is(l, i) ? LuaRef(l, i) : LuaRef(); }
};

/// Calls what lies on the stack below its arguments, and takes the result.
template <class R>
R TakeLuaResult(lua_State* l, int arguments) {
    constexpr int kResults = std::is_void_v<R> ? 0 : 1;
    const bool ok = CallScript(l, arguments, kResults);
    if constexpr (!std::is_void_v<R>) {
        R result{};
        if (!ok) return result;
        if (LuaType<R>::Is(l, -1)) result = LuaType<R>::Get(l, lua_absindex(l, -1));
        lua_pop(l, 1);
        return result;
    }
}

/// A call that fails logs one line and gives nothing.
template <class R = void, class... A>
R CallLua(const LuaRef& function, const A&... a) {
    if (!function) return R();
    lua_State* l = function.Push();
    lua_checkstack(l, sizeof...(A) + 10);
    (LuaType<std::decay_t<A>>::Push(l, a), ...);
    return TakeLuaResult<R>(l, sizeof...(A));
}

/// table:name(…). A table without the function answers nothing.
template <class R = void, class... A>
R CallLuaMethod(const LuaRef& table, const char* name, const A&... a) {
    if (!table) return R();
    lua_State* l = table.Push();
    lua_checkstack(l, sizeof...(A) + 10);
    lua_pushstring(l, name);
    if (!lua_istable(l, -2) || lua_rawget(l, -2) != LUA_TFUNCTION) {
        lua_pop(l, 2);
        return R();
    }
    lua_insert(l, -2);
    (LuaType<std::decay_t<A>>::Push(l, a), ...);
    return TakeLuaResult<R>(l, sizeof...(A) + 1);
}

template <class R, class... A>
struct LuaType<Delegate<R(A...)>> {
    static bool Is(lua_State* l, int i) { return lua_isfunction(l, i); }
    static Delegate<R(A...)> Get(lua_State* l, int i) {
        if (!lua_isfunction(l, i)) return {};
        return [f = LuaRef(l, i)](A... a) { return CallLua<R>(f, a...); };
    }
};

// --- The program's functions for scripts

template <class R, class F, class... A, size_t... I>
int RunForLua(lua_State* l, F f, std::tuple<A...>*, std::index_sequence<I...>) {
    int wrong = 0;
    (void)((lua_isnoneornil(l, I + 1) || LuaType<A>::Is(l, I + 1) || (wrong = I + 1, false)) && ...);
    if (wrong) {
        luaL_where(l, 1);
        lua_pushfstring(l, "argument %d is a %s", wrong, luaL_typename(l, wrong));
        lua_concat(l, 2);
        return -1;
    }
    if constexpr (std::is_void_v<R>) {
        f(LuaType<A>::Get(l, I + 1)...);
        return 0;
    } else {
        LuaType<std::decay_t<R>>::Push(l, f(LuaType<A>::Get(l, I + 1)...));
        return 1;
    }
}
template <class R, class... A>
int RunForLua(lua_State* l, R (*f)(A...)) {
    return RunForLua<R>(l, f, static_cast<std::tuple<std::decay_t<A>...>*>(nullptr), std::index_sequence_for<A...>());
}
template <class C, class R, class... A>
int RunMethodForLua(lua_State* l, auto method) {
    using Result = std::decay_t<R>;
    auto f = [method](C* self, A... a) -> Result { return self ? (self->*method)(std::forward<A>(a)...) : Result(); };
    return RunForLua<R>(l, f, static_cast<std::tuple<C*, std::decay_t<A>...>*>(nullptr),
                        std::make_index_sequence<sizeof...(A) + 1>());
}
template <class C, class R, class... A>
int RunForLua(lua_State* l, R (C::*m)(A...)) {
    return RunMethodForLua<C, R, A...>(l, m);
}
template <class C, class R, class... A>
int RunForLua(lua_State* l, R (C::*m)(A...) const) {
    return RunMethodForLua<C, R, A...>(l, m);
}

/// Texts and lists for the program cost the script steps: it works them through where no limit strikes.
bool SpendStepsOnArguments(lua_State* l);

template <class F>
int CallForLua(lua_State* l, F f) {
    if (!SpendStepsOnArguments(l)) return luaL_error(l, "runs too long");
    int results;
    {
        ScriptPause pause(l);
        results = RunForLua(l, f);
    }
    return results < 0 ? lua_error(l) : results;  // no destructor is pending here
}
/// Of a function or method, and of a lambda without captures.
template <auto F>
int LuaFunction(lua_State* l) {
    return CallForLua(l, F);
}
template <class F>
int LuaLambda(lua_State* l) {
    return CallForLua(l, +F());
}

/// A table of functions for scripts; made, or added to.
class LuaServices {
public:
    LuaServices(lua_State* l, const char* global);
    ~LuaServices();
    template <auto F>
    LuaServices& Add(const char* name) {
        return Set(name, LuaFunction<F>);
    }
    template <class F>
    LuaServices& Add(const char* name, F) {
        return Set(name, LuaLambda<F>);
    }

private:
    LuaServices& Set(const char* name, lua_CFunction f);
    lua_State* mLua;
};

/// What scripts may do with a class of components (or with nodes), for every interpreter. A component answers to all
/// of its classes, and to Node. Scripts know only classes that are listed here.
class LuaClass {
public:
    template <class T>
    static LuaClass& Of(std::string_view name) {
        LuaClass& c = Make(name);
        if constexpr (!std::is_same_v<T, Node>) {
            c.mIs = [](const Component* x) { return dynamic_cast<const T*>(x) != nullptr; };
            if constexpr (std::is_default_constructible_v<T>)
                c.mAdd = [](Node* n) -> Component* { return n->GetOrAdd<T>(); };
        }
        return c;
    }
    template <auto F>
    LuaClass& Add(const char* name) {
        mMethods[name] = LuaFunction<F>;
        return *this;
    }
    template <class F>
    LuaClass& Add(const char* name, F) {
        mMethods[name] = LuaLambda<F>;
        return *this;
    }

    static const LuaClass* Find(std::string_view name);
    bool Has(const Component* c) const { return mIs && mIs(c); }
    Component* AddTo(Node* n) const { return mAdd ? mAdd(n) : nullptr; }
    static lua_CFunction FindMethod(const Component* c, std::string_view name);  ///< c: none for a node

private:
    static LuaClass& Make(std::string_view name);
    bool (*mIs)(const Component*) = nullptr;
    Component* (*mAdd)(Node*) = nullptr;
    std::map<std::string, lua_CFunction, std::less<>> mMethods;
};

}  // namespace cr
