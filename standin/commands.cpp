/*
 * Maps the first word of a line to a handler, which reads the remaining words from the same
 * stream. The table also serves as the help text.
 */
#include "standin/commands.h"

#include <fmt/format.h>

namespace cr::standin {

void Commands::Add(const std::string& usage, std::string does, Handler run) {
    // Adding a word again replaces its row.
    mRows[usage.substr(0, usage.find(' '))] = {usage, std::move(does), std::move(run)};
}

/// As one more line of the list; what doesn't fit goes on below.
std::string Commands::Describe(const Row& row) {
    constexpr size_t kColumn = 34, kWidth = 120;
    std::string all = "\n", line = fmt::format("{:{}}", row.usage, kColumn);
    std::istringstream words(row.does);
    for (std::string word; words >> word; line += " " + word) {
        // Strictly less, as a space is still to come: lines end at 120 characters at most.
        if (line.size() + word.size() < kWidth) continue;
        all += line + "\n";
        line = std::string(kColumn, ' ');
    }
    return all + line;
}

std::string Commands::Run(std::string_view line) const {
    std::istringstream words{std::string(line)};
    std::string word, all;
    words >> word;
    if (const auto row = mRows.find(word); row != mRows.end()) {
        const std::string answer = row->second.run(words);
        return answer == kNotUnderstood ? "no: it is" + Describe(row->second) : answer;
    }
    // An empty or unknown word gets the whole list; substr drops its leading line break.
    for (auto& [name, row] : mRows) all += Describe(row);
    return word == "help" ? all.substr(1) : "no: there are" + all;
}

}  // namespace cr::standin
