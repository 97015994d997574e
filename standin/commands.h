#pragma once
#include <functional>
#include <map>
#include <sstream>
#include <string>
#include <string_view>

namespace cr::standin {

/// All that the servers can be told, in one table: a word, what follows it, what it does, and who does it. Whoever
/// answers to a word adds a row; the lobby's services do so, too. The servers show the table when they are asked:
///     curl -d help http://127.0.0.1:18090/control
class Commands {
public:
    static constexpr const char* kDone = "ok";
    static constexpr const char* kNotUnderstood = "no";  ///< the row itself is the answer

    /// Reads what follows the word. Answers with one of these two, or with what was asked for.
    using Handler = std::function<std::string(std::istringstream& words)>;
    /// How it is written: "luck [ROUNDS [ROLE]]", with brackets around what may be left out. And what it does.
    void Add(const std::string& usage, std::string does, Handler run);

    /// Answers "ok", what was asked for, or "no: " and what it expects.
    std::string Run(std::string_view line) const;

private:
    struct Row {
        std::string usage, does;
        Handler run;
    };
    static std::string Describe(const Row& row);
    std::map<std::string, Row> mRows;  ///< by the first word
};

}  // namespace cr::standin
