/*
 * Turns a source with color, size, b, i and img tags into UTF-8 text, style spans and pictures,
 * and maps byte positions between source and text. FindTags collects tags through ReadTag and
 * keeps only pairs and pictures; RichText::Read then walks the source, taking those tags in order
 * and copying what lies between. Wherever a tag or an invalid byte shifts the two against each
 * other, Read notes a pair in mSteps, from which FromSource and ToSource work.
 */
#include "engine/rich_text.h"

#include <pango/pango.h>

#include <charconv>

namespace cr {
namespace {

enum eTag { eColor, eSize, eBold, eItalic, ePicture, eTagCount };
// In the order of eTag, since ReadTag casts the index of a name straight to the enum.
constexpr std::string_view kTagNames[eTagCount] = {"color", "size", "b", "i", "img"};
constexpr size_t kLongestTag = 200;

struct Tag {
    eTag kind = eColor;
    bool closes = false, counts = false;  ///< a tag without its partner stands as text
    size_t start = 0, end = 0;
    Color color;
    float size = 0, width = 0;
    std::string_view path;
};

bool ReadNumber(std::string_view s, float& out) {
    auto [end, error] = std::from_chars(s.data(), s.data() + s.size(), out);
    return error == std::errc() && end == s.data() + s.size() && out > 0 && out <= 1000;
}

// Eight hex digits end in the alpha: "#ff000080" calls Hex with ff0000 and 128 / 255. Strings
// without a # go to Pango as color names, whose 16-bit channels are scaled to 0..1.
bool ReadColor(std::string_view s, Color& out) {
    if (s.starts_with('#')) {
        uint32_t v = 0;
        auto [end, error] = std::from_chars(s.data() + 1, s.data() + s.size(), v, 16);
        if (error != std::errc() || end != s.data() + s.size() || (s.size() != 7 && s.size() != 9)) return false;
        out = s.size() == 7 ? Color::Hex(v) : Color::Hex(v >> 8, (v & 255) / 255.f);
        return true;
    }
    PangoColor c;
    if (!pango_color_parse(&c, std::string(s).c_str())) return false;
    out = {c.red / 65535.f, c.green / 65535.f, c.blue / 65535.f, 1};
    return true;
}

/// The tag that starts at a "<", if it is one of ours.
bool ReadTag(std::string_view source, size_t start, Tag& tag) {
    size_t end = source.substr(0, start + kLongestTag).find('>', start);
    if (end == source.npos) return false;
    std::string_view body = source.substr(start + 1, end - start - 1);
    tag = {};
    tag.start = start;
    tag.end = end + 1;
    tag.closes = body.starts_with('/');
    if (tag.closes) body.remove_prefix(1);
    size_t equals = body.find('=');
    std::string_view name = body.substr(0, equals), value = equals == body.npos ? "" : body.substr(equals + 1);
    auto found = std::find(std::begin(kTagNames), std::end(kTagNames), name);
    if (found == std::end(kTagNames)) return false;
    tag.kind = static_cast<eTag>(found - kTagNames);
    if (tag.closes) return equals == body.npos && tag.kind != ePicture;
    switch (tag.kind) {
        case eColor:
            return ReadColor(value, tag.color);
        case eSize:
            return ReadNumber(value, tag.size);
        case ePicture:
            // Only a last word that reads as a size is cut off, so a path may hold spaces: "coin
            // 32x24" gives width 32, size 24 and path "coin", while "my coin" stays whole.
            if (size_t space = value.rfind(' '); space != value.npos) {
                std::string_view size = value.substr(space + 1);
                if (size_t by = size.find('x'); by != size.npos && ReadNumber(size.substr(0, by), tag.width))
                    size.remove_prefix(by + 1);
                if (ReadNumber(size, tag.size))
                    value = value.substr(0, space);
                else
                    tag.width = 0;
            }
            tag.path = value;
            return !value.empty();
        default:
            return equals == body.npos;
    }
}

/// Texts are put together from pieces, so a tag closes the last open one of its own kind, whatever lies between.
std::vector<Tag> FindTags(std::string_view source) {
    std::vector<Tag> tags;
    // Openers still without a partner, by kind; kept as indexes, because tags moves its elements
    // when it grows.
    std::vector<size_t> open[eTagCount];
    Tag tag;
    for (size_t i = source.find('<'); i != source.npos; i = source.find('<', i)) {
        if (!ReadTag(source, i, tag)) {
            ++i;
            continue;
        }
        auto& stack = open[tag.kind];
        if (tag.kind == ePicture) {
            tag.counts = true;
        } else if (!tag.closes) {
            stack.push_back(tags.size());
        } else if (!stack.empty()) {
            tag.counts = tags[stack.back()].counts = true;
            stack.pop_back();
        }
        tags.push_back(tag);
        i = tag.end;
    }
    // Each closing tag left has its opener ahead of it, so Read can pop its stacks without asking
    // whether they are empty.
    std::erase_if(tags, [](const Tag& t) { return !t.counts; });
    return tags;
}

}  // namespace

std::string RichText::Quote(std::string_view words) {
    std::string quoted;
    for (char c : words) {
        quoted += c;
        if (c == '<') quoted += "\u2060";  // not seen, and no tag begins with it
    }
    return quoted;
}

RichText RichText::Read(std::string_view source, bool markup) {
    RichText r;
    std::vector<Tag> tags;
    if (markup) tags = FindTags(source);
    // Without tags and with valid bytes, mSteps stays empty and both mappings return their
    // argument.
    if (tags.empty() && g_utf8_validate_len(source.data(), source.size(), nullptr)) {
        r.text = source;
        return r;
    }

    r.text.reserve(source.size());
    std::vector<const Tag*> open[eTagCount];
    Span span;
    // Ends the run since the last style change; an empty or unstyled one leaves no span. With red
    // around "ab" and size 20 around "bc" in "abc", the spans are 0..1 red, 1..2 both, 2..3 size
    // 20.
    auto endSpan = [&] {
        span.end = static_cast<int>(r.text.size());
        if (span.end > span.start && (span.color || span.size > 0 || span.bold || span.italic)) r.spans.push_back(span);
        span.start = span.end;
    };
    auto step = [&](size_t at) { r.mSteps.emplace_back(static_cast<int>(at), static_cast<int>(r.text.size())); };

    auto tag = tags.begin();
    for (size_t i = 0; i < source.size();) {
        // i meets each tag's start exactly: no byte of a valid multi-byte character equals the
        // bracket, and an invalid byte moves i by one only.
        if (tag != tags.end() && tag->start == i) {
            if (tag->kind == ePicture) {
                r.pictures.push_back({static_cast<int>(r.text.size()), std::string(tag->path), tag->size, tag->width});
                r.text += "\uFFFC";
            } else {
                endSpan();
                if (tag->closes)
                    open[tag->kind].pop_back();
                else
                    open[tag->kind].push_back(&*tag);
                span.color = open[eColor].empty() ? std::nullopt : std::optional(open[eColor].back()->color);
                span.size = open[eSize].empty() ? 0 : open[eSize].back()->size;
                span.bold = !open[eBold].empty();
                span.italic = !open[eItalic].empty();
            }
            i = tag++->end;
            step(i);
            continue;
        }
        gunichar c = g_utf8_get_char_validated(source.data() + i, static_cast<gssize>(source.size() - i));
        if (c == gunichar(-1) || c == gunichar(-2)) {
            r.damaged = true;
            r.text += "\uFFFD";
            step(++i);
        } else {
            size_t length = g_utf8_skip[static_cast<unsigned char>(source[i])];
            r.text.append(source, i, length);
            i += length;
        }
    }
    endSpan();
    return r;
}

int RichText::FromSource(int byte) const {
    std::pair<int, int> last{0, 0};
    for (auto& s : mSteps) {
        // Bytes inside a tag are held at the text position behind it. For an "a" and then a "c" in
        // a pair of b tags, the steps are (4, 1) and (9, 2): source byte 2, within the opening
        // tag, gives min(2, 1) = 1.
        if (s.first > byte) return std::min(last.second + byte - last.first, s.second);
        last = s;
    }
    return last.second + byte - last.first;
}

int RichText::ToSource(int byte) const {
    std::pair<int, int> last{0, 0};
    for (auto& s : mSteps) {
        // In the same example text byte 1 gives 4, the "c" itself, and not 1, where its tag
        // begins, as the step at 1 is already passed.
        if (s.second > byte) return std::min(last.first + byte - last.second, s.first);
        last = s;
    }
    return last.first + byte - last.second;
}

}  // namespace cr
