#pragma once
#include <memory>
#include <string>
#include <string_view>

struct lua_State;

namespace cr {

struct ScriptCloser {
    void operator()(lua_State* l) const;
};
using ScriptPtr = std::unique_ptr<lua_State, ScriptCloser>;

/// A Lua state that is safe for files from a download: texts, numbers and tables only (no files, system, debug,
/// binary chunks or finalisers). A run that takes too many steps or too much memory ends with an error.
ScriptPtr NewScript();

/// Runs a file's text; its place in errors is `name`. Leaves the results on the stack, or logs one line and leaves
/// nothing.
bool RunScript(lua_State* l, std::string_view text, const std::string& name, int results = 0);
/// Calls the function below its arguments on the stack, with the same limits and answers. Who wants the fault's text
/// gets it in place of the log.
bool CallScript(lua_State* l, int arguments, int results, std::string* fault = nullptr);

/// What the running script asks the program to do costs it steps. False: it has not so many left, and ends soon.
bool SpendScriptSteps(size_t steps);

/// The program's own code that a script calls holds one: no limit strikes there, since a Lua error jumps over
/// destructors.
class ScriptPause {
public:
    explicit ScriptPause(lua_State* l);
    ~ScriptPause();
    ScriptPause(const ScriptPause&) = delete;

private:
    bool& mLimited;
    bool mBefore;
};

}  // namespace cr
