/*
 * Draws the glyphs that texts ask for with FreeType and packs them on a shared texture page.
 * GetFace gives a Pango font a number; Find takes that number, looks among the glyphs of the
 * current page and, for a new one, has State draw it, place it and copy it there. When Find
 * returns null, the page is full, and only after NextPage can another try help. A new page forgets
 * all glyphs found so far, so a pointer from Find must not be used past it.
 */
#include "engine/glyphs.h"

#include <ft2build.h>
#include <pango/pangofc-font.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/renderer.h"
#include "engine/text.h"

namespace cr {
namespace {

// Only the very first page is small: 4 MB of pixels at four bytes each, against 16 MB for each one
// after it.
constexpr int kFirstPage = 1024, kPage = 2048;
constexpr size_t kMostPages = 4;
/// Above this size (screen pixels), a quarter of a pixel no longer shows.
constexpr float kFineSize = 60;
constexpr int kMargin = 1;  ///< keeps soft edges when a text is drawn scaled

struct Face {
    FT_Face face = nullptr;
    std::string file;
    int index = 0;
    bool bold = false;
    std::optional<FT_Matrix> slant;
    int size = 0;  ///< as last set, 26.6

    /// Coloured pictures (emoji), all of one size.
    bool HasPictures() const { return face && !FT_IS_SCALABLE(face) && face->num_fixed_sizes > 0; }
};

struct Key {
    uint32_t glyph;
    uint16_t size, outline;  ///< quarters and sixteenths of a pixel
    uint8_t face, fraction;  ///< quarters of a pixel that the pen stands past a whole one: x, and y in the upper bits
    friend bool operator==(const Key&, const Key&) = default;
};

struct KeyHash {
    size_t operator()(const Key& k) const {
        uint64_t a = uint64_t(k.glyph) << 32 | uint32_t(k.size) << 16 | k.outline;
        return std::hash<uint64_t>()(a * 0x9E3779B97F4A7C15u ^ (uint64_t(k.face) << 8 | k.fraction));
    }
};

/// Ready for the page.
struct Drawn {
    Picture picture;
    glm::ivec2 offset{0};  ///< its lower left corner from the pen
};

}  // namespace

struct Glyphs::State {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    std::vector<Face> faces;

    TexturePtr page;
    // Weak, so that they count the pages somebody still holds without keeping any alive.
    std::vector<std::weak_ptr<Texture>> pages;
    std::unordered_map<Key, Glyph, KeyHash> glyphs;  ///< of the current page
    struct Shelf {
        int y, height, x;
    };
    std::vector<Shelf> shelves;
    int bottom = 0;
    bool crowded = false;

    /// Rows of like height, filled from the left.
    bool Place(int width, int height, int& x, int& y) {
        // Takes the lowest shelf that is high enough and has room. A new one, its height rounded
        // up to a multiple of 8, is opened when none fits or the best wastes too much: a glyph 13
        // high rounds to 16 and accepts a shelf of 24, but one of 32 only if the page has no room
        // for another. On failure nothing has changed.
        Shelf* best = nullptr;
        for (auto& s : shelves)
            if (s.height >= height && s.x + width <= page->width && (!best || s.height < best->height)) best = &s;
        int rounded = (height + 7) / 8 * 8;
        if (!best || best->height > rounded + 8) {
            if (bottom + rounded <= page->height && width <= page->width) {
                shelves.push_back({bottom, rounded, 0});
                bottom += rounded;
                best = &shelves.back();
            } else if (!best) {
                return false;
            }
        }
        x = best->x;
        y = best->y;
        best->x += width;
        return true;
    }

    /// No picture when there is nothing to see.
    Drawn Draw(Face& f, const Key& key) {
        if (f.HasPictures()) return key.outline ? Drawn() : DrawPicture(f.face, key);
        // The key counts quarters of a pixel and FreeType 64ths, hence times 16: 72 becomes 1152,
        // which is 18 pixels.
        if (f.size != key.size) {
            if (FT_Set_Char_Size(f.face, 0, key.size * 16, 72, 72)) return {};
            f.size = key.size;
        }
        // Unhinted: the same text takes the same room at every screen size, and joined letters meet.
        if (FT_Load_Glyph(f.face, key.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return {};
        FT_GlyphSlot slot = f.face->glyph;
        if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return {};
        if (f.bold) FT_Outline_Embolden(&slot->outline, key.size * 16 / 24);
        if (f.slant) FT_Outline_Transform(&slot->outline, &*f.slant);
        // Comes after the slant, which would bend the shift as well. A fraction of 6 holds x = 2
        // and y = 1, so the glyph moves by 32 and 16 64ths.
        FT_Outline_Translate(&slot->outline, (key.fraction & 3) * 16, (key.fraction >> 2) * 16);
        FT_Glyph glyph = nullptr;
        if (FT_Get_Glyph(slot, &glyph)) return {};
        if (key.outline) {
            // The radius goes from sixteenths to 64ths. Only the outer border is kept; filled, it
            // covers the letter along with the ring around it.
            FT_Stroker_Set(stroker, key.outline * 4, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
            FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        }
        Drawn d;
        // This call and the stroker each put a new glyph in place of the old and free that one, so
        // a single FT_Done_Glyph is enough, also after a failure.
        if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
            auto* image = reinterpret_cast<FT_BitmapGlyph>(glyph);
            const FT_Bitmap& b = image->bitmap;
            d = MakeDrawn(image->left, image->top, static_cast<int>(b.width), static_cast<int>(b.rows));
            for (int y = 0; y < static_cast<int>(b.rows); ++y)
                for (int x = 0; x < static_cast<int>(b.width); ++x) At(d, x, y)[3] = b.buffer[y * b.pitch + x];
        }
        FT_Done_Glyph(glyph);
        return d;
    }

    // White and clear, so that Draw has to write only the coverage, into alpha. FreeType's top
    // counts upwards from the pen: left 1, top 12 and 8 x 15 pixels give a picture of 10 x 17 with
    // the offset {0, -4}. An empty size gives no picture.
    static Drawn MakeDrawn(int left, int top, int width, int height) {
        Drawn d;
        if (width <= 0 || height <= 0) return d;
        Picture& p = d.picture;
        p.width = width + 2 * kMargin;
        p.height = height + 2 * kMargin;
        p.pixels.assign(size_t(p.width) * p.height * 4, 255);
        for (size_t i = 3; i < p.pixels.size(); i += 4) p.pixels[i] = 0;
        d.offset = {left - kMargin, top + kMargin - p.height};
        return d;
    }
    static uint8_t* At(Drawn& d, int x, int y) {
        return &d.picture.pixels[(size_t(y + kMargin) * d.picture.width + x + kMargin) * 4];
    }

    /// The font's one picture of it, brought to the wanted size: each pixel is the mean of those it covers.
    static Drawn DrawPicture(FT_Face face, const Key& key) {
        if (FT_Select_Size(face, 0) || FT_Load_Glyph(face, key.glyph, FT_LOAD_COLOR)) return {};
        const FT_Bitmap& b = face->glyph->bitmap;
        if (b.pixel_mode != FT_PIXEL_MODE_BGRA || !b.width || !b.rows) return {};
        // Pixels of the font's picture for each wanted one, both sizes in quarters: a picture of
        // 128 pixels for a size of 32 gives 512 / 128 = 4.
        const float step = static_cast<float>(face->available_sizes[0].y_ppem) / 16 / static_cast<float>(key.size);
        const int width = static_cast<int>(b.width), height = static_cast<int>(b.rows);
        auto scale = [step](int length) { return static_cast<int>(std::lround(static_cast<float>(length) / step)); };
        Drawn d = MakeDrawn(scale(face->glyph->bitmap_left), scale(face->glyph->bitmap_top), std::max(1, scale(width)),
                            std::max(1, scale(height)));
        const int wide = d.picture.width - 2 * kMargin, high = d.picture.height - 2 * kMargin;
        for (int y = 0; y < high; ++y)
            for (int x = 0; x < wide; ++x) {
                const int left = x * width / wide, right = std::max(left + 1, (x + 1) * width / wide);
                const int top = y * height / high, bottom = std::max(top + 1, (y + 1) * height / high);
                int sum[4] = {};
                for (int v = top; v < bottom; ++v)
                    for (int u = left; u < right; ++u)
                        for (int c = 0; c < 4; ++c) sum[c] += b.buffer[v * b.pitch + u * 4 + c];
                if (!sum[3]) continue;
                uint8_t* out = At(d, x, y);
                // FreeType's colours are multiplied by alpha and come as blue, green, red.
                // Dividing by the summed alpha undoes the first, and 2 - c the second: 64 at an
                // alpha of 128 becomes 127.
                for (int c = 0; c < 3; ++c) out[2 - c] = static_cast<uint8_t>(std::min(255, sum[c] * 255 / sum[3]));
                out[3] = static_cast<uint8_t>(sum[3] / ((right - left) * (bottom - top)));
            }
        return d;
    }
};

Glyphs::Glyphs(Engine& engine) : mState(std::make_unique<State>()), mEngine(engine) {
    FT_Init_FreeType(&mState->library);
    FT_Stroker_New(mState->library, &mState->stroker);
    engine.OnScreenSize().Add({this, &Glyphs::OnScreenSize});
    OnScreenSize();
}

Glyphs::~Glyphs() {
    // The stroker belongs to the library and has to go first; FT_Done_FreeType closes the faces as
    // well.
    FT_Stroker_Done(mState->stroker);
    FT_Done_FreeType(mState->library);
}

void Glyphs::OnScreenSize() {
    Vec2 fit = mEngine.GetScreenSize() / kDesignSize;
    float scale = std::max(0.1f, std::min(fit.x, fit.y));
    if (scale == mScale) return;
    mScale = scale;
    if (!mState->page) return;
    NextPage();
    RestartTexts();
}

void Glyphs::RestartTexts() {
    std::vector<Text*> texts;
    for (Node* n : mEngine.GetRoots()) n->CollectInChildren(texts, true);
    for (Text* t : texts) t->DropGlyphs();
}

int Glyphs::GetFace(PangoFont* font) {
    if (!font || !PANGO_IS_FC_FONT(font)) return -1;
    FcPattern* p = pango_fc_font_get_pattern(PANGO_FC_FONT(font));
    FcChar8* file = nullptr;
    int index = 0;
    FcBool bold = false;
    FcMatrix* m = nullptr;
    if (FcPatternGetString(p, FC_FILE, 0, &file) != FcResultMatch) return -1;
    FcPatternGetInteger(p, FC_INDEX, 0, &index);
    FcPatternGetBool(p, FC_EMBOLDEN, 0, &bold);
    std::optional<FT_Matrix> slant;
    if (FcPatternGetMatrix(p, FC_MATRIX, 0, &m) == FcResultMatch && (m->xy != 0 || m->yx != 0))
        slant = FT_Matrix{FT_Fixed(m->xx * 65536), FT_Fixed(m->xy * 65536), FT_Fixed(m->yx * 65536),
                          FT_Fixed(m->yy * 65536)};

    auto& faces = mState->faces;
    std::string_view name = reinterpret_cast<const char*>(file);
    // A file that could not be read stays in the list without a face, so it is tried and reported
    // only once.
    for (size_t i = 0; i < faces.size(); ++i)
        if (faces[i].file == name && faces[i].index == index && faces[i].bold == bool(bold) &&
            faces[i].slant.has_value() == slant.has_value())
            return faces[i].face ? static_cast<int>(i) : -1;
    // The key has one byte for the face, which ends the numbers at 255.
    if (faces.size() > 255) return -1;
    Face f{nullptr, std::string(name), index, bool(bold), slant};
    if (FT_New_Face(mState->library, f.file.c_str(), index, &f.face)) {
        f.face = nullptr;
        LogError("Font cannot be read: {}", f.file);
    }
    faces.push_back(std::move(f));
    return faces.back().face ? static_cast<int>(faces.size()) - 1 : -1;
}

const Glyphs::Glyph* Glyphs::Find(int face, uint32_t glyph, float size, float outline, Vec2& pen) {
    GetPage();
    Face& from = mState->faces[face];
    // A rounded pen leaves no fraction, so a large or coloured glyph is drawn once rather than up
    // to 16 times.
    Vec2 exact = size > kFineSize || from.HasPictures() ? glm::round(pen) : pen;
    pen = glm::floor(exact);
    // A pen at {10.6, 3.3} becomes {10, 3} with the parts {2, 1}, which make the fraction 6.
    Vec2 part = glm::floor((exact - pen) * 4.f);
    Key key{glyph, static_cast<uint16_t>(std::lround(size * 4)), static_cast<uint16_t>(std::lround(outline * 16)),
            static_cast<uint8_t>(face), static_cast<uint8_t>(int(part.x) | int(part.y) << 2)};
    auto found = mState->glyphs.find(key);
    if (found != mState->glyphs.end()) return &found->second;

    // A glyph with nothing to see, such as a space, is kept too and not drawn again. One that
    // finds no room is not kept; the pen has moved by then, so another try needs its exact place
    // again.
    Glyph g;
    g.colored = from.HasPictures();
    const auto [p, offset] = mState->Draw(from, key);
    if (p.width) {
        int x = 0, y = 0;
        if (!mState->Place(p.width, p.height, x, y)) return nullptr;
        const Texture& page = *mState->page;
        mEngine.GetRenderer().Update(mState->page, x, y, p);
        g.size = {p.width, p.height};
        g.offset = offset;
        // Here y counts rows from the top, but uv from the lower edge: 17 rows at the top of a
        // page of 1024 begin at 1 - 17 / 1024, about 0.983.
        g.uv = {float(x) / page.width, 1 - float(y + p.height) / page.height, float(p.width) / page.width,
                float(p.height) / page.height};
    }
    return &mState->glyphs.emplace(key, g).first->second;
}

const TexturePtr& Glyphs::GetPage() {
    if (!mState->page) NextPage();
    return mState->page;
}

void Glyphs::NextPage() {
    auto& s = *mState;
    Picture blank;
    blank.width = blank.height = s.pages.empty() ? kFirstPage : kPage;
    blank.pixels.assign(size_t(blank.width) * blank.height * 4, 0);
    // The old page is let go before the living ones are counted below, so it does not count when
    // nobody else holds it.
    s.page = mEngine.GetRenderer().MakeTexture(blank);
    s.glyphs.clear();
    s.shelves.clear();
    s.bottom = 0;
    std::erase_if(s.pages, [](auto& p) { return p.expired(); });
    s.pages.push_back(s.page);
    s.crowded = s.pages.size() > kMostPages;
}

// The flag is cleared before the texts start again, so that a page begun meanwhile can set it
// anew.
void Glyphs::Frame() {
    // Not from NextPage, which a text calls while it is being drawn.
    if (std::exchange(mState->crowded, false)) RestartTexts();
}

}  // namespace cr
