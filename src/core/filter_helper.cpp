/*
 * Replaces the words of a dictionary with asterisks wherever they occur in a text. Words are
 * grouped by first byte, so a scan looks up the byte at the cursor and compares just the rest.
 * Filter and Check share the cursor and the length of the last match as members, so one filtering
 * must end before another begins.
 */
#include "core/filter_helper.h"

#include <set>

#include "engine/assets.h"

namespace cr {
namespace {

char Lower(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
}

/// Not the second or a later byte of a character.
bool IsFirst(char c) {
    return (c & 0xC0) != 0x80;
}

}  // namespace

void FilterHelper::LoadDictionary() {
    if (dictionaryPath.empty()) return;
    sensitiveLibs.clear();
    std::set<std::string> words;  // in order, so that a word comes before the longer ones that begin with it
    std::string word;
    // The added "\r" closes the last word of a file without a final line break.
    for (char c : Engine::Get().GetAssets().GetBytes(dictionaryPath).value_or("") + "\r") {
        if (c != '\r' && c != '\n')
            word += Lower(c);
        else if (!word.empty())
            words.insert(std::exchange(word, {}));
    }
    for (auto& w : words) sensitiveLibs[w[0]].Add(w.substr(1));
}

std::string FilterHelper::Filter(std::string_view _con) {
    std::string out;
    for (cursor = 0; cursor < _con.size();) {
        maskWordsLength = 0;
        bool found = false;
        if (auto group = sensitiveLibs.find(Lower(_con[cursor])); group != sensitiveLibs.end())
            for (int i = 0; i < group->second.Count() && !found; ++i) found = Check(_con, group->second.GetWord(i));
        if (!found) {
            out += _con[cursor++];
            continue;
        }
        // The stored word lacks its first byte, hence the 1: "bad" is kept as "ad", and 2 + 1
        // bytes become three stars.
        const std::string_view word = _con.substr(cursor, maskWordsLength + 1);
        out.append(static_cast<size_t>(std::count_if(word.begin(), word.end(), IsFirst)), '*');
        cursor += word.size();
    }
    return out;
}

bool FilterHelper::Check(std::string_view sourctText, std::string_view blackWord) {
    if (cursor >= sourctText.size()) return false;
    const std::string_view rest = sourctText.substr(cursor + 1, blackWord.size());
    // Near the end of the text the rest is shorter than the word; std::equal with both ends given
    // then answers false.
    if (!std::equal(rest.begin(), rest.end(), blackWord.begin(), blackWord.end(),
                    [](char a, char b) { return Lower(a) == b; }))
        return false;
    maskWordsLength = blackWord.size();
    return true;
}

std::string FilterHelper::FilterNegativeLetter(std::string_view _sen) {
    std::string out;
    for (char c : _sen)
        if (c >= 32 && c <= 126)
            out += c;
        else if (IsFirst(c))
            out += '#';
    return out;
}

}  // namespace cr
