#include "core/fit_text.h"

#include "engine/text.h"

namespace cr {
namespace {

// More than any box holds in the smallest type.
constexpr size_t kMostLetters = 3000;
constexpr int kMostLines = 50;
constexpr int kSmallest = 14;

}  // namespace

void SetFitting(Text* t, std::string_view words, float size) {
    if (!t) return;
    size_t end = 0;
    for (int lines = 0; lines < kMostLines && end != words.npos; ++lines) end = words.find('\n', end + 1);
    t->SetOverflow(eOverflow::eWrap);
    t->SetText(Text::Begin(words.substr(0, end), kMostLetters));

    const Vec2 box = t->GetNode()->GetSize();
    auto fits = [&](int steps) {
        t->SetSize(size - 2.f * static_cast<float>(steps));
        return t->GetPreferred(box.x).y <= box.y;
    };
    if (fits(0)) return;
    int tooLarge = 0, most = std::max(0, static_cast<int>(std::ceil((size - kSmallest) / 2)));
    for (int small = most; small - tooLarge > 1;) {
        const int middle = (small + tooLarge) / 2;
        if (fits(middle))
            most = small = middle;
        else
            tooLarge = middle;
    }
    t->SetSize(size - 2.f * static_cast<float>(most));
}

std::string OneLine(std::string_view words, size_t mostLetters) {
    std::string line;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string_view rest = words.substr(i);
        const bool wide = rest.starts_with("\u2028") || rest.starts_with("\u2029");
        const bool breaks = wide || rest.starts_with("\u0085") || static_cast<unsigned char>(rest[0]) < ' ';
        if (!breaks) {
            line += rest[0];
            continue;
        }
        i += wide ? 2 : rest[0] < 0;
        if (!line.empty() && line.back() != ' ') line += ' ';
    }
    return Text::Begin(line, mostLetters);
}

}  // namespace cr
