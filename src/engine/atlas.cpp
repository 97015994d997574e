/*
 * Turns the SVG drawings of a folder into pages of raw pixels with a JSON index, and reads such an
 * index back. MakeAtlas lets several threads run Draw, each on a drawing of its own, drops and
 * logs the faulty ones, and sorts the rest onto pages by height. Only then are the pages cut to
 * size and the pixels copied, because each copy needs the final page width. AtlasIndex::Parse
 * reads the numbers by position, in the order in which MakeAtlas writes them, so the two must
 * change together.
 */
#include "engine/atlas.h"

#include <librsvg/rsvg.h>

#include <atomic>
#include <bit>
#include <nlohmann/json.hpp>
#include <thread>

#include "engine/log.h"

namespace cr {
namespace {

constexpr int kBleed = 2;  // the outermost pixels are repeated, so that smoothing never meets a neighbour
constexpr int kPageWidth = 1024, kPageHeight = 1024;  // pages come in when needed: small ones sooner
// Counted in drawn pixels without the rim: 400 x 400 is exactly the limit and still shares a page.
constexpr int kAlonePixels = 160'000;  // a larger picture has a page of its own: it takes memory only while shown
// Applies to the longer side after scaling.
constexpr int kMostSize = 4096;        // of one sprite

// MakeAtlas fills in name and svg, Draw the rest. A fault that is not empty means the drawing is
// dropped; pixels hold the picture alone, without its rim.
struct Drawing {
    std::string name, svg, fault;
    AtlasIndex::Piece piece;
    std::vector<uint32_t> pixels;
};

/// An attribute of the root element.
std::string RootAttribute(const std::string& svg, const std::string& name) {
    // Without a root both are npos, the loop does not run, and the answer is empty, as for an
    // attribute that is absent.
    size_t root = svg.find("<svg"), end = svg.find('>', root);
    for (size_t at = root; (at = svg.find(name + "=\"", at)) < end; ++at) {
        // The name must start after white space, or the tail of a longer attribute name would
        // match too.
        if (!std::isspace(static_cast<unsigned char>(svg[at - 1]))) continue;
        at += name.size() + 2;
        return svg.substr(at, svg.find('"', at) - at);
    }
    return {};
}

/// From cairo's premultiplied 0xAARRGGBB to plain bytes r, g, b, a.
uint32_t Plain(uint32_t p) {
    uint32_t a = p >> 24;
    // A clear pixel has no colour to win back, and the division below would be by zero.
    if (!a) return 0;
    // Undoes the multiplication by alpha, rounded: a stored 64 at alpha 128 gives (64 * 255 + 64)
    // / 128 = 128. The limit of 255 keeps a part from running into its neighbour's bits.
    auto part = [&](int shift) { return std::min(255u, (((p >> shift) & 255) * 255 + a / 2) / a); };
    return part(16) | part(8) << 8 | part(0) << 16 | a << 24;
}

/// Clear pixels beside visible ones take their colour: smoothing would else draw a dark rim.
void SpreadColors(std::vector<uint32_t>& pixels, int width, int height) {
    // Reading from a copy keeps the colour from creeping on: it reaches just the clear pixels that
    // touch a visible one, whatever the order of the loop.
    std::vector<uint32_t> from = pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            if (from[y * width + x] >> 24) continue;
            uint32_t sum[3] = {}, count = 0;
            for (int v = std::max(0, y - 1); v <= std::min(height - 1, y + 1); ++v)
                for (int u = std::max(0, x - 1); u <= std::min(width - 1, x + 1); ++u) {
                    uint32_t p = from[v * width + u];
                    if (!(p >> 24)) continue;
                    for (int i = 0; i < 3; ++i) sum[i] += (p >> (8 * i)) & 255;
                    ++count;
                }
            // Alpha stays 0, so the picture looks the same. With no visible neighbour the pixel is
            // left alone, which also avoids dividing by zero.
            if (count) pixels[y * width + x] = sum[0] / count | sum[1] / count << 8 | sum[2] / count << 16;
        }
}

/// Finds what need not be drawn, and whether its edges can be seen.
void FindClear(const std::vector<uint32_t>& pixels, AtlasIndex::Piece& p) {
    constexpr uint32_t kFaint = 40;
    constexpr int kSmall = 64;  // holes that are not worth the triangles around them
    const int w = p.width, h = p.height;
    auto isClear = [&](int left, int top, int right, int bottom, uint32_t most) {
        for (int y = top; y < bottom; ++y)
            for (int x = left; x < right; ++x)
                if (pixels[static_cast<size_t>(y) * w + x] >> 24 > most) return false;
        return true;
    };
    // All four outermost lines must be faint, with alpha 40 at most; one stronger pixel on any of
    // them is enough for false.
    p.fades = isClear(0, 0, w, 1, kFaint) && isClear(0, h - 1, w, h, kFaint) && isClear(0, 0, 1, h, kFaint) &&
              isClear(w - 1, 0, w, h, kFaint);
    // Starts as an empty rectangle in the middle and pushes each side out by one line while that
    // line is wholly clear, until no side can move. The max calls make the test look at one pixel
    // at least while the rectangle is still empty.
    int left = w / 2, right = left, top = h / 2, bottom = top;
    for (bool grows = true; grows;) {
        grows = false;
        if (left > 0 && isClear(left - 1, top, left, std::max(bottom, top + 1), 0)) --left, grows = true;
        if (right < w && isClear(right, top, right + 1, std::max(bottom, top + 1), 0)) ++right, grows = true;
        if (top > 0 && isClear(left, top - 1, std::max(right, left + 1), top, 0)) --top, grows = true;
        if (bottom < h && isClear(left, bottom, std::max(right, left + 1), bottom + 1, 0)) ++bottom, grows = true;
    }
    // Smoothing looks at the pixels beside.
    const Vec2 from(left + 1, h - bottom + 1), to(right - 1, h - top - 1), size(w, h);
    // Stored as parts of the piece, with y counted from below. In a 100 x 100 picture, clear from
    // 10 to 90 both ways, the hole runs from 11 to 89 and becomes {.11, .11, .78, .78}.
    if (to.x - from.x >= kSmall && to.y - from.y >= kSmall)
        p.hole = {from.x / size.x, from.y / size.y, (to.x - from.x) / size.x, (to.y - from.y) / size.y};
}

void Draw(Drawing& d, float scale) {
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(d.svg.data()), d.svg.size(), &error);
    // Each way out goes through here, so that the handle and the error are released and the
    // library's message joins the fault.
    auto finish = [&](std::string fault) {
        d.fault = std::move(fault);
        if (error) {
            d.fault += error->message;
            g_error_free(error);
        }
        if (handle) g_object_unref(handle);
    };
    if (!handle) return finish("");
    double width, height;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height) || !(width > 0) || !(height > 0))
        return finish("its root needs width and height in pixels");
    if (std::string own = RootAttribute(d.svg, "data-scale"); !own.empty()) scale = std::strtof(own.c_str(), nullptr);
    // Checked before any surface is made, so a huge size costs no memory. Written as a negation,
    // the test also refuses a scale that is not a number.
    if (!(scale > 0) || std::max(width, height) * scale > kMostSize) return finish("too large");
    Vec4& b = d.piece.border;
    std::string border = RootAttribute(d.svg, "data-border");
    if (!border.empty() && std::sscanf(border.c_str(), "%f %f %f %f", &b.x, &b.y, &b.z, &b.w) != 4)
        return finish("data-border needs four numbers: left top right bottom");
    // Border and size are both in the drawing's units, not in pixels.
    if (b.x + b.z > width || b.y + b.w > height) return finish("data-border is larger than the drawing");

    d.piece.size = {width, height};
    // At least one pixel, so that a tiny drawing does not vanish. 11 x 7 units at 1.5 are 16.5 x
    // 10.5, which become 17 x 11.
    int w = d.piece.width = std::max(1, static_cast<int>(std::lround(width * scale)));
    int h = d.piece.height = std::max(1, static_cast<int>(std::lround(height * scale)));
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, w, h);
    cairo_t* context = cairo_create(surface);
    // Stretched to whole pixels, so that no edge is half covered.
    RsvgRectangle all{0, 0, static_cast<double>(w), static_cast<double>(h)};
    // In the same example the picture is laid out at 16.5 x 10.5 and stretched by 17 / 16.5 and 11
    // / 10.5.
    cairo_scale(context, w / (width * scale), h / (height * scale));
    all.width = width * scale;
    all.height = height * scale;
    bool ok = rsvg_handle_render_document(handle, context, &all, &error);
    cairo_destroy(context);
    cairo_surface_flush(surface);
    d.pixels.resize(static_cast<size_t>(w) * h);
    for (int y = 0; y < h; ++y) {
        // Rows are found by cairo's stride, which may be longer than the pixels of a row.
        auto* row = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface) +
                                                      static_cast<size_t>(y) * cairo_image_surface_get_stride(surface));
        std::transform(row, row + w, &d.pixels[static_cast<size_t>(y) * w], Plain);
    }
    cairo_surface_destroy(surface);
    FindClear(d.pixels, d.piece);
    // Changes only pixels of alpha 0 and leaves that alpha, so what FindClear found stays true.
    SpreadColors(d.pixels, w, h);
    finish(ok ? "" : "cannot be drawn: ");
}

// Fills shelves from left to right, and the next shelf starts below the tallest piece of the last.
struct Page {
    int width = 0, height = 0;
    int x = 0, y = 0, shelf = 0;  ///< where the next one goes, and how tall its shelf is
    int right = 0;                ///< of what is on it

    bool Place(AtlasIndex::Piece& p) {
        int w = p.width + 2 * kBleed, h = p.height + 2 * kBleed;
        // The shelf is closed before the height is checked, so this holds even if the piece is
        // then refused.
        if (x + w > width) {
            x = 0;
            y += std::exchange(shelf, 0);
        }
        // A shelf set beforehand raises the limit, which lets a piece taller than a page in. Once
        // that shelf is closed, the usual height counts again.
        if (y + h > std::max(kPageHeight, shelf)) return false;
        // The position is that of the picture inside its rim: the first on a page lies at (2, 2).
        p.x = x + kBleed;
        p.y = y + kBleed;
        x += w;
        right = std::max(right, x);
        shelf = std::max(shelf, h);
        height = std::max(height, y + h);
        return true;
    }
};

}  // namespace

// Adds to `out` without emptying it, and may leave it partly filled when it returns false.
bool AtlasIndex::Parse(const std::string& text, AtlasIndex& out) {
    try {
        auto all = nlohmann::json::parse(text);
        for (auto& p : all.at("pages")) out.pages.push_back({p.at(0), p.at(1)});
        for (auto& [name, p] : all.at("sprites").items()) {
            auto& piece = out.pieces[name] = {
                p.at(0), p.at(1), p.at(2), p.at(3), p.at(4), {p.at(5), p.at(6)}, {p.at(7), p.at(8), p.at(9), p.at(10)}};
            // An entry has 11 numbers, a twelfth value for fades, and four more if there is a
            // hole. Too few make at() throw, which counts as damage.
            if (p.size() == 11) continue;  // from an older pack
            piece.fades = p.at(11);
            if (p.size() > 12) piece.hole = {p.at(12), p.at(13), p.at(14), p.at(15)};
        }
        return true;
    } catch (const nlohmann::json::exception& e) {
        LogError("an atlas index is damaged: {}", e.what());
        return false;
    }
}

std::map<std::string, std::string> MakeAtlas(const std::string& folder, const std::map<std::string, std::string>& svgs,
                                             float scale) {
    std::vector<Drawing> drawings;
    for (auto& [name, svg] : svgs) drawings.push_back({name, svg});
    {
        // The counter hands each drawing to one thread. The threads are joined at the end of this
        // block, before anything below reads their results, and the vector must not grow while
        // they run.
        std::atomic<size_t> next = 0;
        std::vector<std::jthread> threads;
        // hardware_concurrency may answer 0, hence at least one.
        for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 8u); ++i)
            threads.emplace_back([&] {
                for (size_t n; (n = next++) < drawings.size();) Draw(drawings[n], scale);
            });
    }
    std::erase_if(drawings, [&](const Drawing& d) {
        if (!d.fault.empty()) LogError("{}/{}.svg: {}", folder, d.name, d.fault);
        return !d.fault.empty();
    });

    // Shelves, the tallest first.
    std::stable_sort(drawings.begin(), drawings.end(),
                     [](auto& a, auto& b) { return a.piece.height > b.piece.height; });
    auto isAlone = [](const Drawing& d) { return d.piece.width * d.piece.height > kAlonePixels; };
    size_t area = 0, widest = 0;
    for (Drawing& d : drawings) {
        if (isAlone(d)) continue;
        area += size_t{1} * (d.piece.width + 2 * kBleed) * (d.piece.height + 2 * kBleed);
        widest = std::max<size_t>(widest, d.piece.width + 2 * kBleed);
    }
    // The smallest power of two whose square holds the total area, up to the limit. Pieces of 30 x
    // 45 and 15 x 15 take 34 * 49 + 19 * 19 = 2027 with their rims, and 64 * 64 is enough.
    int pageWidth = 64;
    while (pageWidth < kPageWidth && size_t{1} * pageWidth * pageWidth < area) pageWidth *= 2;
    // No piece may be wider than its page: Place would close the shelf set for it and lose the
    // raised limit.
    pageWidth = std::max(pageWidth, static_cast<int>(widest));
    std::vector<Page> pages;
    for (Drawing& d : drawings) {
        if (isAlone(d)) continue;
        size_t n = 0;
        while (n < pages.size() && !pages[n].Place(d.piece)) ++n;
        if (n == pages.size()) {
            pages.push_back({pageWidth});
            pages[n].shelf = d.piece.height + 2 * kBleed;  // one taller than a page may have its own
            pages[n].Place(d.piece);
        }
        d.piece.page = static_cast<int>(n);
    }
    for (Drawing& d : drawings) {
        if (!isAlone(d)) continue;
        d.piece.page = static_cast<int>(pages.size());
        // Width and shelf fit this one piece exactly, so Place accepts it whatever its height.
        pages.push_back({.width = d.piece.width + 2 * kBleed, .shelf = d.piece.height + 2 * kBleed});
        pages.back().Place(d.piece);
    }
    // For each side that is a power of two, the software driver would compile its programs once more.
    auto uneven = [](int side) { return side + std::has_single_bit(static_cast<unsigned>(side)); };
    for (Page& p : pages) {
        p.width = uneven(p.right);
        p.height = uneven(p.height);
    }

    std::map<std::string, std::string> files;
    // Both keys exist even without a single drawing, since Parse requires them.
    nlohmann::json index{{"pages", nlohmann::json::array()}, {"sprites", nlohmann::json::object()}};
    std::vector<std::vector<uint32_t>> pixels;
    for (Page& p : pages) pixels.emplace_back(static_cast<size_t>(p.width) * p.height);
    for (Drawing& d : drawings) {
        auto& p = d.piece;
        index["sprites"][d.name] = {p.page,   p.x,        p.y,        p.width,    p.height,   p.size.x,
                                    p.size.y, p.border.x, p.border.y, p.border.z, p.border.w, p.fades};
        if (p.hole.w > 0)
            for (float part : {p.hole.x, p.hole.y, p.hole.w, p.hole.h}) index["sprites"][d.name].push_back(part);
        // Runs over the rim as well; clamp maps -2 and -1 to the first row or column, and the two
        // beyond the end to the last.
        for (int y = -kBleed; y < p.height + kBleed; ++y)
            for (int x = -kBleed; x < p.width + kBleed; ++x)
                pixels[p.page][static_cast<size_t>(p.y + y) * pages[p.page].width + p.x + x] =
                    d.pixels[static_cast<size_t>(std::clamp(y, 0, p.height - 1)) * p.width +
                             std::clamp(x, 0, p.width - 1)];
    }
    for (size_t i = 0; i < pages.size(); ++i) {
        index["pages"].push_back({pages[i].width, pages[i].height});
        files[folder + "/" + AtlasIndex::PageFile(static_cast<int>(i))].assign(
            reinterpret_cast<const char*>(pixels[i].data()), pixels[i].size() * 4);
    }
    files[folder + "/" + AtlasIndex::kFile] = index.dump();
    return files;
}

}  // namespace cr
