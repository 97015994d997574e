/*
 * Makes text of unknown length and content fit its place. SetFitting wraps it, searches by halving
 * for the largest type that fits and, if even the smallest is too large, searches again for the
 * longest beginning that fits with three dots. OneLine drops direction marks and turns breaks into
 * spaces, and PlayerName builds on it.
 */
#include "core/fit_text.h"

#include "core/localization.h"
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
    // In UTF-8, U+202A is E2 80 AA and U+2066 is E2 81 A6, so the second byte chooses the group
    // and the third the mark.
    if (s.size() < 3 || !s.starts_with("\xE2")) return false;
    const auto last = static_cast<unsigned char>(s[2]);
    return (s[1] == '\x80' && last >= 0xAA && last <= 0xAE) || (s[1] == '\x81' && last >= 0xA6 && last <= 0xA9);
}

/// Spaces, marks without a letter, and letters whose picture is empty.
bool IsInvisible(std::string_view text) {
    struct Range {
        char32_t first, last;
    };
    constexpr Range kEmpty[] = {
        {0, 0x20},        {0x7F, 0xA0},     {0xAD, 0xAD},       {0x300, 0x36F},    {0x61C, 0x61C},   {0x115F, 0x1160},
        {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F},   {0x2000, 0x200F},  {0x2028, 0x202F}, {0x205F, 0x206F},
        {0x20D0, 0x20FF}, {0x2800, 0x2800}, {0x3000, 0x3000},   {0x3164, 0x3164},  {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF},
        {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF}};
    // Decodes UTF-8: the first byte gives the high bits and each following byte six more. E3 80 80
    // gives 3, then 0xC0, then 0x3000, which is in the table. Empty text ends as invisible too, so
    // PlayerName tests for that first.
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        char32_t c = first < 0x80 ? first : first < 0xE0 ? first & 0x1F : first < 0xF0 ? first & 0x0F : first & 0x07;
        for (; i < text.size() && (text[i] & 0xC0) == 0x80; ++i) c = c << 6 | (text[i] & 0x3F);
        if (std::ranges::none_of(kEmpty, [c](const Range& r) { return c >= r.first && c <= r.last; })) return false;
    }
    return true;
}

}  // namespace

void SetFitting(Text* t, std::string_view words, float size) {
    if (!t) return;
    size_t end = 0;
    // Cuts the text at a line break once there are too many. With fewer breaks, end becomes npos
    // and substr keeps everything; the loop must stop there, since npos + 1 would start again at
    // 0.
    for (int lines = 0; lines < kMostLines && end != words.npos; ++lines) end = words.find('\n', end + 1);
    t->SetOverflow(eOverflow::eWrap);
    t->SetText(Text::Begin(words.substr(0, end), kMostLetters));

    const Vec2 box = t->GetNode()->GetSize();
    // Also sets the size as a side effect, so the last call decides which size the text keeps.
    auto fits = [&](int steps) {
        t->SetSize(size - 2.f * static_cast<float>(steps));
        return t->GetPreferred(box.x).y <= box.y;
    };
    if (fits(0)) return;
    // Counts steps of 2 down from the wanted size: from 30 to 14 there are 8. A size already at or
    // below the smallest gives 0.
    int tooLarge = 0, most = std::max(0, static_cast<int>(std::ceil((size - kSmallest) / 2)));
    // Step tooLarge is known not to fit, and small is the best candidate so far. From 30, if 20
    // fits and 22 does not, the steps tried are 4, 6 and 5.
    for (int small = most; small - tooLarge > 1;) {
        const int middle = (small + tooLarge) / 2;
        if (fits(middle))
            most = small = middle;
        else
            tooLarge = middle;
    }
    // Sets the chosen size again, as the last trial may have been another, and tests the smallest,
    // which the loop takes for granted.
    if (fits(most)) return;
    // Not even so: other players may write letters as wide as a sentence. What does not fit is left out.
    const std::string whole = t->GetText();
    const std::vector<int> cuts = Text::GetCuts(whole);
    size_t kept = 0;
    // The whole text has just failed, so the last cut starts as too many without another trial.
    for (size_t tooMany = cuts.size() - 1; tooMany - kept > 1;) {
        const size_t middle = (kept + tooMany) / 2;
        t->SetText(whole.substr(0, static_cast<size_t>(cuts[middle])) + "...");
        (t->GetPreferred(box.x).y <= box.y ? kept : tooMany) = middle;
    }
    // The last trial may have been one that was too long, so the best cut is set once more.
    t->SetText(whole.substr(0, static_cast<size_t>(cuts[kept])) + "...");
}

std::string OneLine(std::string_view words, size_t mostLetters) {
    std::string line;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string_view rest = words.substr(i);
        if (IsTurn(rest)) {
            // Together with the loop's own step this passes the three bytes of the mark.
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
        // A run of breaks leaves one space, and none at the start: "a\r\nb" becomes "a b".
        if (!line.empty() && line.back() != ' ') line += ' ';
    }
    return Text::Begin(line, mostLetters);
}

std::string PlayerName(std::string_view sent, size_t mostLetters) {
    const std::string name = OneLine(sent, mostLetters);
    return !name.empty() && IsInvisible(name) ? Localization::GetStr("NAMELESS") : name;
}

}  // namespace cr
