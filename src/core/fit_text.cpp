#include "core/fit_text.h"

#include "engine/text.h"

namespace cr {
namespace {

// More than any box holds in the smallest type.
constexpr size_t kMostLetters = 3000;
constexpr int kMostLines = 50;
constexpr int kSmallest = 14;

/// Marks that turn the direction of all that follows them, also of words that are not the writer's: U+202A to U+202E,
/// U+2066 to U+2069.
bool IsTurn(std::string_view s) {
    if (s.size() < 3 || !s.starts_with("\xE2")) return false;
    const auto last = static_cast<unsigned char>(s[2]);
    return (s[1] == '\x80' && last >= 0xAA && last <= 0xAE) || (s[1] == '\x81' && last >= 0xA6 && last <= 0xA9);
}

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
    if (fits(most)) return;
    // Not even so: other players may write letters as wide as a sentence. What does not fit is left out.
    const std::string whole = t->GetText();
    const std::vector<int> cuts = Text::GetCuts(whole);
    size_t kept = 0;
    for (size_t tooMany = cuts.size() - 1; tooMany - kept > 1;) {
        const size_t middle = (kept + tooMany) / 2;
        t->SetText(whole.substr(0, static_cast<size_t>(cuts[middle])) + "...");
        (t->GetPreferred(box.x).y <= box.y ? kept : tooMany) = middle;
    }
    t->SetText(whole.substr(0, static_cast<size_t>(cuts[kept])) + "...");
}

std::string OneLine(std::string_view words, size_t mostLetters) {
    std::string line;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string_view rest = words.substr(i);
        if (IsTurn(rest)) {
            i += 2;
            continue;
        }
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
