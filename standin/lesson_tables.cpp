/*
 * Plays scripted lessons to a client in place of a real table. An enter frame that asks for a
 * lesson creates a Lua state for its link, in which the script is started; from then on the id of
 * each frame from that link is passed to the script. The script answers through two C functions,
 * one that sends a frame and one that sets a timer, and the timer calls back into the script.
 */
#include "standin/lesson_tables.h"

#include <lua.hpp>

#include "contracts/for_scripts.h"
#include "contracts/game_table.pb.h"
#include "engine/log.h"
#include "standin/doors.h"

namespace cr::standin {
namespace {

// Pairs of module name and Lua text. The frame's `require` finds a lesson here only under its full
// name, such as "lua_txt/lessons/gin13".
constexpr std::pair<const char*, const char*> kLessonFiles[] = {
#include "lesson_scripts.inc"
};

/// Gives a lesson's script what the client gives it. Returns what hears the player, and what runs when the time is up.
constexpr const char* kLessonFrame = R"(
    local script, role, name, face, send, wait = ...
    local web, due = {}, nil
    function web:GetName() return name end
    function web:GetFace() return face end
    function web:SendServerData(id, body) send(id, body) end
    function web:GetDelayCall(id, seconds, what)
        due = function() what(id) end
        wait(seconds)
    end
    local lesson = require("lua_txt/lessons/" .. script)
    lesson:Init(web)
    return function(id) lesson:Client2Server(role, id) end, function() due() end
)";

}  // namespace

class LessonTables::Lesson : public std::enable_shared_from_this<Lesson> {
public:
    Lesson(Host& host, LinkPtr link, const char* script, const Players::Info& player)
        : mHost(host), mLink(std::move(link)) {
        lua_State* l = mLua.get();
        luaL_openlibs(l);
        AddContracts(l);
        luaL_getsubtable(l, LUA_REGISTRYINDEX, LUA_PRELOAD_TABLE);
        for (auto [name, text] : kLessonFiles) {
            luaL_loadstring(l, text);
            lua_setfield(l, -2, name);
        }
        // Clears what the setup left, so that the frame's two results land in slots 1 and 2, where
        // eHear and eTimeUp look for them.
        lua_settop(l, 0);
        luaL_loadstring(l, kLessonFrame);
        for (const char* word : {script, player.roleid().c_str(), player.headinfo().name().c_str()})
            lua_pushstring(l, word);
        lua_pushinteger(l, player.headinfo().icon());
        for (lua_CFunction f : {Send, Wait}) {
            lua_pushlightuserdata(l, this);
            lua_pushcclosure(l, f, 1);
        }
        // Runs the script's Init, which may already send and wait. Run would not do here, since
        // shared_from_this throws until a shared_ptr owns the lesson.
        Call(6, 2);
        // After a failed call the stack is empty, and this fills both slots with nil. A later Run
        // then logs an error instead of reading a slot that is not there.
        lua_settop(l, eTimeUp);
    }
    // The timer holds a bare reference to the lesson, so it must not outlive it.
    ~Lesson() { mHost.Cancel(mTimer); }

    void Hear(eMsgId id) { Run(eHear, static_cast<int>(id)); }

private:
    enum eFunction { eHear = 1, eTimeUp };  ///< where they lie on the stack

    void Run(eFunction f, int number) {
        const auto self = shared_from_this();  // what it says may end its link
        lua_pushvalue(mLua.get(), f);
        lua_pushinteger(mLua.get(), number);
        Call(1, 0);
    }
    void Call(int arguments, int results) {
        if (lua_pcall(mLua.get(), arguments, results, 0) == LUA_OK) return;
        LogError("a lesson's script is broken: {}", lua_tostring(mLua.get(), -1));
        lua_pop(mLua.get(), 1);
    }
    static Lesson& Of(lua_State* l) { return *static_cast<Lesson*>(lua_touserdata(l, lua_upvalueindex(1))); }
    // Wrong argument types raise a Lua error, which the lua_pcall in Call catches. The size is
    // passed on because a body may contain zero bytes.
    static int Send(lua_State* l) {
        const auto id = static_cast<eMsgId>(luaL_checkinteger(l, 1));
        size_t size = 0;
        const char* body = luaL_checklstring(l, 2, &size);
        Of(l).mLink->Send(Frame{id, 0, 0, {body, size}});
        return 0;
    }
    // There is one timer, just as the frame keeps one `due`: a new delay replaces the old. After a
    // delay of 5 seconds and then one of 3, only the second callback runs.
    static int Wait(lua_State* l) {
        const double seconds = luaL_checknumber(l, 1);
        Lesson& lesson = Of(l);
        lesson.mHost.Cancel(lesson.mTimer);
        lesson.mTimer = lesson.mHost.After(seconds, [&lesson] { lesson.Run(eTimeUp, 0); });
        return 0;
    }

    Host& mHost;
    const LinkPtr mLink;
    const std::unique_ptr<lua_State, void (*)(lua_State*)> mLua{luaL_newstate(), lua_close};
    uint64_t mTimer = 0;
};

bool LessonTables::Handle(const LinkPtr& link, const Frame& frame) {
    // Who comes for a lesson was given no table: he names the game, and shows his token twice.
    gin::game::EnterGame enter;
    const bool begins = frame.id == eMsgId::CMD_C2S_GAME_ENTER && frame.Read(enter) && !enter.token().empty() &&
                        enter.gameinfo() == enter.token();
    if (begins) {
        enum { eRummy13 = 2, eRummy500 = 4 };
        const char* script = enter.gameid() == eRummy13 ? "gin13" : enter.gameid() == eRummy500 ? "rummy500" : nullptr;
        const auto player = mPlayers.Find(mPlayers.FindToken(enter.token()));
        // An unknown player gets eNotAllowed, whatever game he names; eNoSuchGame is for known
        // players only.
        if (!script || !player) {
            link->Answer(frame, eMsgId::CMD_S2C_GAME_ENTER, gin::game::EnterGameRsp(),
                         player ? eNoSuchGame : eNotAllowed);
            return true;
        }
        mLessons[link] = std::make_shared<Lesson>(mHost, link, script, *player);
    }
    // The enter frame that began the lesson is also heard, as its first id. Later frames are heard
    // too, but Handle returns false for them.
    if (const auto lesson = mLessons.find(link); lesson != mLessons.end()) lesson->second->Hear(frame.id);
    return begins;
}

}  // namespace cr::standin
