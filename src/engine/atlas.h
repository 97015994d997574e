#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/math.h"
#include "engine/renderer.h"

namespace cr {

/// Where the sprites of one folder are on their pages. Positions are page pixels from the upper left corner.
struct AtlasIndex {
    struct Piece {
        int page = 0, x = 0, y = 0, width = 0, height = 0;
        Vec2 size{0};        ///< design pixels
        Vec4 border{0};      ///< left, top, right, bottom
        bool fades = false;  ///< as in Sprite
        Rect hole{0, 0, 0, 0};
    };
    std::map<std::string, Piece, std::less<>> pieces;
    struct Page {
        int width = 0, height = 0;
    };
    std::vector<Page> pages;

    static constexpr const char* kFile = "atlas.json";  ///< beside the pages, in the folder of the sprites
    /// Pixels as in Picture, nothing else.
    static std::string PageFile(int page) { return "page" + std::to_string(page); }

    static bool Parse(const std::string& text, AtlasIndex& out);
};

/// Draws SVG files (by name, without ending) into pages and returns the atlas's files. `scale` is page pixels in a
/// design pixel; data-scale on a drawing's root replaces it. A drawing with a fault is logged and left out.
/// The root's width and height are the design size, data-border="left top right bottom" its nine-slice.
std::map<std::string, std::string> MakeAtlas(const std::string& folder, const std::map<std::string, std::string>& svgs,
                                             float scale = 1.5f);

}  // namespace cr
