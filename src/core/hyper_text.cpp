/*
 * Turns plain text into coloured markup with parts that can be tapped. SetText asks the finders
 * for their next matches, writes text and links from left to right, and keeps in mLinks the byte
 * range of each link within the markup. OnPointerClick turns a touch into such a byte and calls
 * the pattern of the link there. Patterns are read by SetText, so they have to be added before it.
 */
#include "core/hyper_text.h"

#include <algorithm>

#include "engine/canvas.h"
#include "engine/rich_text.h"

namespace cr {
namespace {

constexpr size_t kNone = std::string_view::npos;

bool IsVisibleAscii(char c) {
    return c > ' ' && c <= '~';
}

/// How long the letter, digit or mark at a place is, in any language; 0: something else.
size_t GetWordLetter(std::string_view text, size_t at) {
    // isalnum is undefined for negative values, which a plain char may hold here.
    const auto c = static_cast<unsigned char>(text[at]);
    if (c < 0x80) return std::isalnum(c) || c == '_';
    size_t end = at + 1;
    while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
    // Spaces, dashes, quotation marks and full stops that the seven languages use.
    constexpr std::string_view kOther[] = {"\u00A0", "\u00AB", "\u00BB", "\u0964", "\u0965", "\u060C",
                                           "\u061B", "\u061F", "\u06D4", "\uFF01", "\uFF08", "\uFF09",
                                           "\uFF0C", "\uFF1A", "\uFF1B", "\uFF1F"};
    const std::string_view letter = text.substr(at, end - at);
    const bool isOther = letter.starts_with("\xE2\x80") || letter.starts_with("\xE3\x80") ||
                         std::ranges::find(kOther, letter) != std::end(kOther);
    return isOther ? 0 : end - at;
}

}  // namespace

HyperText::Match HyperText::FindAddress(std::string_view text, size_t from) {
    for (size_t begin; (begin = text.find("http", from)) != kNone; from = begin + 1) {
        size_t host = begin + 4;
        if (host < text.size() && text[host] == 's') ++host;
        if (text.substr(host, 3) != "://") continue;
        host += 3;
        const size_t end = static_cast<size_t>(
            std::find_if_not(text.begin() + static_cast<std::ptrdiff_t>(host), text.end(), IsVisibleAscii) -
            text.begin());
        const size_t dot = text.substr(0, end).find('.', host + 1);
        if (dot != kNone && dot + 1 < end) return {begin, end};
        // The loop goes on from end: a later "http" in the same run would miss the same dot, after
        // scanning it all again.
        begin = end - 1;  // there is none in the whole of it
    }
    return {};
}

HyperText::Match HyperText::FindHashtag(std::string_view text, size_t from) {
    for (size_t begin; (begin = text.find_first_of(" \t\r\n^", from)) != kNone; from = begin + 1) {
        const std::string_view rest = text.substr(begin + 1);
        // Without a mark, word is begin + 1, which the test below turns down. In " #win!" word is
        // 2 and end is 5, so the match is {0, 5}.
        const size_t word = begin + 1 + (rest.starts_with("#") ? 1 : rest.starts_with("\uFF03") ? 3 : 0);
        size_t end = word;
        while (end < text.size() && GetWordLetter(text, end)) end += GetWordLetter(text, end);
        if (word > begin + 1 && end > word) return {begin, end};
    }
    return {};
}

void HyperText::AddPattern(Finder find, Color color, Delegate<void(const std::string&)> click) {
    mPatterns.push_back({find, color, std::move(click)});
}

void HyperText::SetText(std::string_view text) {
    constexpr size_t kMost = 64 * 1024;
    if (text.size() > kMost) {
        // Steps back to the first byte of a character, so that none is cut in half.
        size_t end = kMost;
        while ((text[end] & 0xC0) == 0x80) --end;
        text = text.substr(0, end);
    }
    std::vector<Match> next;
    // Runs parallel to mPatterns. A pattern without a match has begin npos, the largest value, and
    // so comes last; on equal places the pattern added first wins.
    for (const Pattern& p : mPatterns) next.push_back(p.find(text, 0));
    mLinks.clear();
    std::string shown;
    for (size_t at = 0;;) {
        const auto first = std::ranges::min_element(next, {}, &Match::begin);
        const size_t begin = first == next.end() ? kNone : first->begin;
        shown += RichText::Quote(text.substr(at, begin == kNone ? kNone : begin - at));
        if (begin == kNone) break;
        // Finders have to return non-empty matches at or after their start, or this would not
        // advance.
        at = first->end;
        const auto pattern = static_cast<size_t>(first - next.begin());
        const std::string words(text.substr(begin, at - begin));
        auto byte = [](float part) { return static_cast<int>(std::lround(part * 255)); };
        const Color c = mPatterns[pattern].color;
        shown += fmt::format("<color=#{:02X}{:02X}{:02X}>", byte(c.r), byte(c.g), byte(c.b));
        const int from = static_cast<int>(shown.size());
        shown += RichText::Quote(words);
        mLinks.push_back({from, static_cast<int>(shown.size()), words, pattern});
        shown += "</color>";
        // Matches that begin before the end of the link just written are searched again from
        // there; the others stay valid.
        for (size_t i = 0; i < next.size(); ++i)
            if (next[i].begin < at) next[i] = mPatterns[i].find(text, at);
    }
    auto* label = Get<Text>();
    label->SetMarkup(true);
    label->SetTakesTouches(true);
    label->SetText(shown);
}

void HyperText::OnPointerClick(PointerEvent& e) {
    const auto* label = Get<Text>();
    Vec2 local;
    if (!ScreenToLocal(GetNode(), e.position, local)) return;
    const int byte = label->GetByteAt(local);
    for (const Link& link : mLinks) {
        if (byte < link.begin || byte > link.end) continue;
        const bool isBeside = glm::distance(label->GetCaret(byte).Center(), local) > label->GetStyle().size;
        if (isBeside) return;  // the rest of its line
        // A copy: the click may call SetText, which clears mLinks.
        const std::string words = link.words;
        return mPatterns[link.pattern].click(words);
    }
}

}  // namespace cr
