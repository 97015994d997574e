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

}  // namespace

struct Glyphs::State {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    std::vector<Face> faces;

    TexturePtr page;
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

    FT_Glyph Draw(Face& f, const Key& key) {
        if (f.size != key.size) {
            if (FT_Set_Char_Size(f.face, 0, key.size * 16, 72, 72)) return nullptr;
            f.size = key.size;
        }
        // Unhinted: the same text takes the same room at every screen size, and joined letters meet.
        if (FT_Load_Glyph(f.face, key.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return nullptr;
        FT_GlyphSlot slot = f.face->glyph;
        if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return nullptr;
        if (f.bold) FT_Outline_Embolden(&slot->outline, key.size * 16 / 24);
        if (f.slant) FT_Outline_Transform(&slot->outline, &*f.slant);
        FT_Outline_Translate(&slot->outline, (key.fraction & 3) * 16, (key.fraction >> 2) * 16);
        FT_Glyph glyph = nullptr;
        if (FT_Get_Glyph(slot, &glyph)) return nullptr;
        if (key.outline) {
            FT_Stroker_Set(stroker, key.outline * 4, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
            FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        }
        if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
            FT_Done_Glyph(glyph);
            return nullptr;
        }
        return glyph;
    }
};

Glyphs::Glyphs(Engine& engine) : mState(std::make_unique<State>()), mEngine(engine) {
    FT_Init_FreeType(&mState->library);
    FT_Stroker_New(mState->library, &mState->stroker);
    engine.OnScreenSize().Add({this, &Glyphs::OnScreenSize});
    OnScreenSize();
}

Glyphs::~Glyphs() {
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
    for (size_t i = 0; i < faces.size(); ++i)
        if (faces[i].file == name && faces[i].index == index && faces[i].bold == bool(bold) &&
            faces[i].slant.has_value() == slant.has_value())
            return faces[i].face ? static_cast<int>(i) : -1;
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
    Vec2 exact = size > kFineSize ? glm::round(pen) : pen;
    pen = glm::floor(exact);
    Vec2 part = glm::floor((exact - pen) * 4.f);
    Key key{glyph, static_cast<uint16_t>(std::lround(size * 4)), static_cast<uint16_t>(std::lround(outline * 16)),
            static_cast<uint8_t>(face), static_cast<uint8_t>(int(part.x) | int(part.y) << 2)};
    auto found = mState->glyphs.find(key);
    if (found != mState->glyphs.end()) return &found->second;

    Glyph g;
    if (FT_Glyph drawn = mState->Draw(mState->faces[face], key)) {
        auto* image = reinterpret_cast<FT_BitmapGlyph>(drawn);
        const FT_Bitmap& b = image->bitmap;
        if (b.width && b.rows) {
            Picture p;
            p.width = static_cast<int>(b.width) + 2 * kMargin;
            p.height = static_cast<int>(b.rows) + 2 * kMargin;
            int x = 0, y = 0;
            if (!mState->Place(p.width, p.height, x, y)) {
                FT_Done_Glyph(drawn);
                return nullptr;
            }
            p.pixels.assign(size_t(p.width) * p.height * 4, 255);
            for (size_t i = 3; i < p.pixels.size(); i += 4) p.pixels[i] = 0;
            for (unsigned row = 0; row < b.rows; ++row)
                for (unsigned column = 0; column < b.width; ++column)
                    p.pixels[((row + kMargin) * p.width + column + kMargin) * 4 + 3] =
                        b.buffer[int(row) * b.pitch + int(column)];
            Texture& page = *mState->page;
            mEngine.GetRenderer().Update(page, x, y, p);
            g.size = {p.width, p.height};
            g.offset = {image->left - kMargin, image->top + kMargin - p.height};
            g.uv = {float(x) / page.width, 1 - float(y + p.height) / page.height, float(p.width) / page.width,
                    float(p.height) / page.height};
        }
        FT_Done_Glyph(drawn);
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
    s.page = mEngine.GetRenderer().MakeTexture(blank);
    s.glyphs.clear();
    s.shelves.clear();
    s.bottom = 0;
    std::erase_if(s.pages, [](auto& p) { return p.expired(); });
    s.pages.push_back(s.page);
    s.crowded = s.pages.size() > kMostPages;
}

void Glyphs::Frame() {
    // Not from NextPage, which a text calls while it is being drawn.
    if (std::exchange(mState->crowded, false)) RestartTexts();
}

}  // namespace cr
