#include "engine/script.h"

#include <cstdlib>
#include <ctime>
#include <lua.hpp>

#include "engine/log.h"
#include "engine/script_patterns.h"
#include "engine/this_machine.h"

namespace cr {
namespace {

constexpr int kStepsAHook = 1000;
constexpr size_t kMostSteps = 20'000'000;
constexpr size_t kMostMemory = 256u << 20;
constexpr double kMostSeconds = 3;  ///< one step may work through a long text
constexpr size_t kLongText = 1u << 20;

/// Rides on the state's allocator, where the hook finds it too.
struct Budget {
    size_t memory = 0;
    size_t steps = 0;
    double start = 0, worked = 0;  ///< in seconds; what the thread had worked by then
    int depth = 0;
    bool limited = false;  ///< inside calls only: an error outside would end the program

    /// A script doesn't pay for a busy machine. But what the thread has worked is slow to ask for, so it comes last.
    bool IsLate() const {
        return GetSeconds(CLOCK_MONOTONIC) - start > kMostSeconds &&
               GetSeconds(CLOCK_THREAD_CPUTIME_ID) - worked > kMostSeconds;
    }
};

Budget* sRunning = nullptr;

Budget& BudgetOf(lua_State* l) {
    void* budget;
    lua_getallocf(l, &budget);
    return *static_cast<Budget*>(budget);
}

void* Allocate(void* budget, void* old, size_t oldSize, size_t size) {
    auto& b = *static_cast<Budget*>(budget);
    if (!old) oldSize = 0;  // then it says the kind of object
    if (size > oldSize && b.limited)
        if (b.memory + size - oldSize > kMostMemory || (size > kLongText && b.IsLate())) return nullptr;
    void* p = nullptr;
    if (size) {
        p = std::realloc(old, size);
        if (!p) return nullptr;
    } else {
        std::free(old);
    }
    b.memory += size - oldSize;
    return p;
}

void Count(lua_State* l, lua_Debug*) {
    if (SpendScriptSteps(kStepsAHook) && !BudgetOf(l).IsLate()) return;
    lua_sethook(l, Count, LUA_MASKCOUNT, 1);  // so that no pcall can go on after it
    luaL_where(l, 0);
    lua_pushliteral(l, "runs too long");
    lua_concat(l, 2);
    lua_error(l);
}

/// A function of Lua's own that works through a range, where no limit would strike.
struct Long {
    const char *library, *name;
    int least;     ///< with fewer arguments it is quick
    int from, to;  ///< the arguments that give the range; 0 or left out: the whole list
    int aStep;     ///< how much of it counts as one step
};
constexpr Long kLong[] = {{LUA_TABLIBNAME, "insert", 3, 2, 0, 1}, {LUA_TABLIBNAME, "remove", 2, 2, 0, 1},
                          {LUA_TABLIBNAME, "sort", 1, 0, 0, 1},   {LUA_TABLIBNAME, "concat", 1, 3, 4, 1},
                          {LUA_TABLIBNAME, "move", 4, 2, 3, 1},   {LUA_STRLIBNAME, "rep", 2, 0, 2, 64}};

/// Counts the range as steps first.
int RunLong(lua_State* l) {
    auto& f = *static_cast<const Long*>(lua_touserdata(l, lua_upvalueindex(1)));
    if (luaL_getmetafield(l, 1, "__len") != LUA_TNIL) return luaL_error(l, "only lists with a length of their own");
    if (lua_gettop(l) >= f.least) {
        const double from = f.from ? lua_tonumber(l, f.from) : 0;
        const double to =
            f.to && !lua_isnoneornil(l, f.to) ? lua_tonumber(l, f.to) : static_cast<double>(lua_rawlen(l, 1));
        if (to > from && !SpendScriptSteps(static_cast<size_t>(std::min((to - from) / f.aStep, 1e9))))
            Count(l, nullptr);
    }
    return lua_tocfunction(l, lua_upvalueindex(2))(l);
}

/// find, match, gmatch and gsub, which say by an upvalue which of them they are.
int RunPattern(lua_State* l) {
    enum { eFind, eMatch, eEach, eReplace };
    const auto kind = lua_tointeger(l, lua_upvalueindex(2));
    size_t length, size;
    const char* text = luaL_checklstring(l, 1, &length);
    const char* pattern = luaL_checklstring(l, 2, &size);
    PatternUse use{{text, length}, {pattern, size}};
    if (kind != eReplace) {
        lua_Integer from = luaL_optinteger(l, 3, 1);
        if (from < 0) from += static_cast<lua_Integer>(length) + 1;
        use.text.remove_prefix(std::min(length, static_cast<size_t>(std::max<lua_Integer>(from, 1) - 1)));
    }
    use.plain = kind == eFind && (lua_toboolean(l, 4) || use.pattern.find_first_of("^$*+?.([%-") == use.pattern.npos);
    use.anchors = kind != eEach;
    if (kind == eEach) use.most = HUGE_VAL;
    if (kind == eReplace) use.most = luaL_optnumber(l, 4, HUGE_VAL);
    if (!SpendOnPattern(use)) Count(l, nullptr);
    return lua_tocfunction(l, lua_upvalueindex(1))(l);
}

int Print(lua_State* l) {
    {
        std::string line;
        for (int i = 1; i <= lua_gettop(l); ++i) {
            size_t size;
            const char* s = lua_type(l, i) == LUA_TTABLE ? nullptr : lua_tolstring(l, i, &size);
            if (i > 1) line += '\t';
            line += s ? std::string_view(s, size) : luaL_typename(l, i);
        }
        LogInfo("{}", line);
    }
    return 0;
}

/// Finalisers run without the step limit.
int SetMetatable(lua_State* l) {
    luaL_checktype(l, 1, LUA_TTABLE);
    if (!lua_isnil(l, 2)) {
        luaL_checktype(l, 2, LUA_TTABLE);
        lua_pushliteral(l, "__gc");
        if (lua_rawget(l, 2) != LUA_TNIL) return luaL_error(l, "no finalisers here");
        lua_pop(l, 1);
    }
    if (luaL_getmetafield(l, 1, "__metatable") != LUA_TNIL) return luaL_error(l, "cannot change a protected metatable");
    lua_settop(l, 2);
    lua_setmetatable(l, 1);
    return 1;
}

/// Takes the error from the stack. The name comes first unless it is there already: some errors know no place, and
/// some happened in a file that this one uses.
void Report(lua_State* l, std::string_view name) {
    const char* what = lua_tostring(l, -1);
    std::string_view text = what ? what : "failed without a text";
    if (name.empty() || text.starts_with(name))
        WriteLog(eLogLevel::eException, text);
    else
        WriteLog(eLogLevel::eException, fmt::format("{}: {}", name, text));
    lua_pop(l, 1);
}

bool Call(lua_State* l, int arguments, int results, std::string_view name, std::string* fault = nullptr) {
    Budget& budget = BudgetOf(l);
    const bool before = std::exchange(budget.limited, true);
    if (budget.depth++ == 0) {
        budget.steps = 0;
        budget.start = GetSeconds(CLOCK_MONOTONIC);
        budget.worked = GetSeconds(CLOCK_THREAD_CPUTIME_ID);
        lua_sethook(l, Count, LUA_MASKCOUNT, kStepsAHook);
    }
    Budget* outer = std::exchange(sRunning, &budget);
    int status = lua_pcall(l, arguments, results, 0);
    sRunning = outer;
    budget.limited = before;
    if (--budget.depth == 0) lua_sethook(l, nullptr, 0, 0);
    if (status == LUA_OK) return true;
    if (fault) {
        const char* what = lua_tostring(l, -1);
        *fault = what ? what : "failed without a text";
        lua_pop(l, 1);
    } else {
        Report(l, name);
    }
    return false;
}

}  // namespace

void ScriptCloser::operator()(lua_State* l) const {
    Budget* budget = &BudgetOf(l);
    lua_close(l);
    delete budget;
}

ScriptPtr NewScript() {
    ScriptPtr script(lua_newstate(Allocate, new Budget));
    lua_State* l = script.get();
    constexpr luaL_Reg kParts[] = {{LUA_GNAME, luaopen_base},
                                   {LUA_TABLIBNAME, luaopen_table},
                                   {LUA_STRLIBNAME, luaopen_string},
                                   {LUA_MATHLIBNAME, luaopen_math},
                                   {LUA_UTF8LIBNAME, luaopen_utf8}};
    for (auto& part : kParts) {
        luaL_requiref(l, part.name, part.func, 1);
        lua_pop(l, 1);
    }
    for (const char* name : {"load", "loadfile", "dofile", "collectgarbage", "xpcall"}) {
        lua_pushnil(l);
        lua_setglobal(l, name);
    }
    lua_getglobal(l, "string");
    lua_pushnil(l);
    lua_setfield(l, -2, "dump");
    lua_pop(l, 1);
    for (auto& f : kLong) {
        lua_getglobal(l, f.library);
        lua_pushlightuserdata(l, const_cast<Long*>(&f));
        lua_getfield(l, -2, f.name);
        lua_pushcclosure(l, RunLong, 2);
        lua_setfield(l, -2, f.name);
        lua_pop(l, 1);
    }
    lua_getglobal(l, LUA_STRLIBNAME);
    int kind = 0;
    for (const char* name : {"find", "match", "gmatch", "gsub"}) {
        lua_getfield(l, -1, name);
        lua_pushinteger(l, kind++);
        lua_pushcclosure(l, RunPattern, 2);
        lua_setfield(l, -2, name);
    }
    lua_pop(l, 1);
    lua_register(l, "print", Print);
    lua_register(l, "setmetatable", SetMetatable);
    return script;
}

bool SpendScriptSteps(size_t steps) {
    if (!sRunning) return true;
    sRunning->steps += std::min(steps, kMostSteps);
    return sRunning->steps < kMostSteps;
}

bool CallScript(lua_State* l, int arguments, int results, std::string* fault) {
    return Call(l, arguments, results, "", fault);
}

ScriptPause::ScriptPause(lua_State* l) : mLimited(BudgetOf(l).limited), mBefore(std::exchange(mLimited, false)) {}
ScriptPause::~ScriptPause() {
    mLimited = mBefore;
}

bool RunScript(lua_State* l, std::string_view text, const std::string& name, int results) {
    if (luaL_loadbufferx(l, text.data(), text.size(), ("@" + name).c_str(), "t") != LUA_OK) {
        Report(l, name);
        return false;
    }
    return Call(l, 0, results, name);
}

}  // namespace cr
