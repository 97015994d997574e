#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/input.h"
#include "engine/text.h"

namespace cr {

/// Beside a text: finds links and the like in what it shows, colours them, and tells which one was tapped.
class HyperText : public Component, public IPointerClick {
public:
    struct Match {
        size_t begin = std::string_view::npos, end = 0;
    };
    using Finder = Match (*)(std::string_view text, size_t from);  ///< the next one

    static Match FindAddress(std::string_view text, size_t from);  ///< http://a.b
    static Match FindHashtag(std::string_view text, size_t from);  ///< with the space before it

    void AddPattern(Finder find, Color color, Delegate<void(const std::string&)> click);
    void SetText(std::string_view text);
    void OnPointerClick(PointerEvent& e) override;

private:
    struct Pattern {
        Finder find;
        Color color;
        Delegate<void(const std::string&)> click;
    };
    struct Link {
        int begin, end;  ///< in the shown text
        std::string words;
        size_t pattern;
    };
    std::vector<Pattern> mPatterns;
    std::vector<Link> mLinks;
};

}  // namespace cr
