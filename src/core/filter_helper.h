#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "core/singleton.h"
#include "core/small_widgets.h"

namespace cr {

/// Masks forbidden words in what other players write, wherever they stand and in any case of letters.
class FilterHelper : public Singleton<FilterHelper> {
public:
    std::string dictionaryPath = "config/swear_words_en.txt";

    void LoadDictionary();
    /// One "*" for each character of a word. Of words that begin alike the shortest counts.
    std::string Filter(std::string_view _con);
    /// Whether the text goes on like this after the cursor.
    bool Check(std::string_view sourctText, std::string_view blackWord);
    /// "#" for each character that is not printable ASCII.
    static std::string FilterNegativeLetter(std::string_view _sen);

    void Init() override { LoadDictionary(); }

private:
    friend Singleton;
    FilterHelper() = default;
    std::unordered_map<char, WordGroup> sensitiveLibs;  ///< by their first byte, which they are kept without
    size_t cursor = 0, maskWordsLength = 0;
};

}  // namespace cr
