#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/math.h"

namespace cr {

/// A text as it is set: valid UTF-8, its tags turned into spans.
struct RichText {
    struct Span {
        int start = 0, end = 0;  ///< bytes of text; spans never overlap
        std::optional<Color> color;
        float size = 0;  ///< 0: the style's
        bool bold = false, italic = false;
    };
    struct Picture {
        int at = 0;  ///< of the object replacement character that stands in for it
        std::string path;
        float size = 0;   ///< height; 0: the text's
        float width = 0;  ///< 0: as its height asks for
    };

    std::string text;
    std::vector<Span> spans;
    std::vector<Picture> pictures;
    bool damaged = false;  ///< had invalid bytes; each became a replacement mark

    /// A stranger's words for a marked-up text: read as they stand, their tags too.
    static std::string Quote(std::string_view words);
    static RichText Read(std::string_view source, bool markup);

    /// Bytes of the source to bytes of the text, and back.
    int FromSource(int byte) const;
    int ToSource(int byte) const;

private:
    std::vector<std::pair<int, int>> mSteps;  ///< (source, text) wherever the distance between them changed
};

}  // namespace cr
