/*
 * Tests how sprites, bytes and templates are found in a source tree and in packs, how drawings
 * become atlas pages, and how pictures from raw bytes are checked. The fixture writes a small tree
 * into a temporary folder; a test starts an engine on it, asks its Assets, and runs frames by hand
 * where a request has to finish. The atlas and picture tests need no engine and call their
 * functions directly. LogLines counts from where it is declared, so its place decides which lines
 * a test sees.
 */
#include "engine/assets.h"

#include <gdk-pixbuf/gdk-pixbuf.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <webp/encode.h>

#include "engine/atlas.h"
#include "engine/engine.h"
#include "engine/pack.h"
#include "engine/pack_tree.h"
#include "engine/picture.h"
#include "engine/testing.h"

namespace cr {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// `more` goes into the root tag itself, which is where data-border and data-scale are looked for.
std::string Svg(int w, int h, const std::string& body, const std::string& more = "") {
    return fmt::format("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{0}\" height=\"{1}\" {2}>{3}</svg>", w, h,
                       more, body);
}
const std::string kRedBox = "<rect width=\"100%\" height=\"100%\" fill=\"#ff0000\"/>";

// No engine runs until a test calls Start, so a test may add or change files first.
class AssetsTest : public testing::Test {
protected:
    AssetsTest() {
        // The line break before data-border shows that any white space may stand before an
        // attribute, not just a blank.
        folder.Write("assets/ui_atlas/cards/ace.svg", Svg(20, 30, kRedBox, "\n data-border=\"1 2 3 4\""));
        folder.Write("assets/ui_atlas/cards/two.svg", Svg(10, 10, kRedBox));
        folder.Write("assets/text/en.txt", "hello");
    }
    void Start(const std::string& assets) {
        EngineConfig c;
        c.assetFolder = assets;
        // The old engine is destroyed before the next one is built, so the two do not exist at
        // once.
        engine.reset();
        engine = std::make_unique<Engine>(c);
    }
    /// The picture tree as a pack.
    std::string WritePack(const std::string& name, std::map<std::string, std::string> files) {
        folder.Write(name, MakePack(files, 3));
        return folder / name;
    }
    // Preloading is spread over frames, so the loop has to run them itself; a request that does
    // not get done would hang the test.
    void WaitFor(Request& r) {
        while (!r.IsDone()) engine->Frame(0);
    }

    // Declared before the engine and so destroyed after it: the files outlive their reader.
    TemporaryFolder folder;
    std::unique_ptr<Engine> engine;
};

TEST(Atlas, DrawsSpritesWithBleedAndColouredRims) {
    LogLines log;
    std::string half = "<rect width=\"4\" height=\"8\" fill=\"#00ff00\"/>";
    auto files = MakeAtlas("a", {{"full", Svg(11, 7, kRedBox, "data-border=\"1 2 3 4\"")},
                                 {"half", Svg(8, 8, half, "data-scale=\"1\"")},
                                 {"wide", Svg(3000, 10, kRedBox)},
                                 {"tall", Svg(10, 2000, kRedBox)},
                                 {"bad", "<svg width="},
                                 {"border", Svg(8, 8, kRedBox, "data-border=\"9 9\"")},
                                 {"endless", Svg(900000, 8, kRedBox)}});
    // One line each for wide, bad, border and endless. At 1.5 pixels a unit, wide would be 4500
    // pixels, over the 4096 allowed to one sprite, while tall is 3000 and passes.
    EXPECT_EQ(log.Count(), 4u) << log.All();
    EXPECT_THAT(log.All(), HasSubstr("a/bad.svg: "));
    EXPECT_THAT(log.All(), HasSubstr("a/border.svg: data-border needs four numbers"));
    AtlasIndex index;
    ASSERT_TRUE(AtlasIndex::Parse(files["a/atlas.json"], index));
    // full, half and tall are left: a faulty drawing is missing from the index but does not spoil
    // the others.
    EXPECT_EQ(index.pieces.size(), 3u);

    // Gives one pixel of a piece as rrggbbaa. x and y count from the piece's top left corner and
    // may reach 2 outside it, into the repeated rim. Each call also checks that the page has room
    // for that rim at the right and below.
    auto at = [&](const char* name, int x, int y) {
        auto& p = index.pieces.at(name);
        AtlasIndex::Page page = index.pages.at(p.page);
        std::string& pixels = files["a/" + AtlasIndex::PageFile(p.page)];
        EXPECT_EQ(pixels.size(), size_t{4} * page.width * page.height);
        EXPECT_LE(p.x + p.width + 2, page.width);
        EXPECT_LE(p.y + p.height + 2, page.height);
        auto* c = reinterpret_cast<const uint8_t*>(pixels.data()) + 4 * (size_t{1} * (p.y + y) * page.width + p.x + x);
        return fmt::format("{:02x}{:02x}{:02x}{:02x}", c[0], c[1], c[2], c[3]);
    };
    auto& full = index.pieces.at("full");
    EXPECT_EQ(full.size, Vec2(11, 7));
    EXPECT_EQ(full.border, Vec4(1, 2, 3, 4));
    EXPECT_EQ(at("full", 0, 0), "ff0000ff") << "edges are whole, although 10.5 pixels are not";
    // The piece is 17 x 11 pixels, so this is (18, 12), the outer corner of the rim; the next line
    // takes the opposite one.
    EXPECT_EQ(at("full", full.width + 1, full.height + 1), "ff0000ff");
    EXPECT_EQ(at("full", -2, -2), "ff0000ff");
    // data-scale keeps this one at 8 x 8 pixels, so the green ends exactly between columns 3 and
    // 4. Column 4 is clear and takes the green of its neighbour with alpha 0.
    EXPECT_EQ(at("half", 3, 3), "00ff00ff");
    EXPECT_EQ(at("half", 4, 3), "00ff0000") << "clear, but not black";
    EXPECT_EQ(at("tall", 14, 2999), "ff0000ff") << "taller than a page";
}

TEST_F(AssetsTest, ComeFromTheSourceTree) {
    Start(folder / "assets/");
    Assets& a = engine->GetAssets();
    SpritePtr s = a.GetSprite("ui_atlas/cards/ace");
    ASSERT_TRUE(s);
    // Size and border stay in the drawing's units, while uv covers the 30 x 45 pixels drawn at 1.5
    // a unit.
    EXPECT_EQ(s->size, Vec2(20, 30));
    EXPECT_EQ(s->border, Vec4(1, 2, 3, 4));
    EXPECT_FLOAT_EQ(s->uv.w * s->texture->width, 30);
    EXPECT_FLOAT_EQ(s->uv.h * s->texture->height, 45);
    // uv counts from below, so this is the distance to the page's top edge: the 2 pixels of rim.
    EXPECT_NEAR((1 - s->uv.y - s->uv.h) * s->texture->height, 2, .001) << "the tallest lies on top";
    EXPECT_EQ(a.GetSprite("ui_atlas/cards/two")->texture, s->texture);
    EXPECT_EQ(a.GetBytes("text/en.txt"), "hello");
    EXPECT_TRUE(a.Has("text/en") && a.Has("text/en.txt") && a.Has("ui_atlas/cards/two"));
    // Part of a name, a folder, and a path that leaves the tree and comes back are all unknown.
    EXPECT_FALSE(a.Has("text/e") || a.Has("text") || a.Has("../assets/text/en"));
    EXPECT_THAT(a.List("ui_atlas"), ElementsAre("ui_atlas/cards/ace.svg", "ui_atlas/cards/two.svg"));

    LogLines log;
    // The second round adds no lines, because a path that failed once is not reported again.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(a.GetSprite("ui_atlas/cards/three"));
        EXPECT_FALSE(a.GetBytes("text/../../assets/text/en.txt"));
        EXPECT_FALSE(a.GetBytes("text"));
    }
    EXPECT_EQ(log.Count(), 3u) << "one line each\n" << log.All();
}

TEST_F(AssetsTest, DrawnPagesAreKeptUntilADrawingChanges) {
    auto kept = [&] {
        std::set<std::string> names;
        for (auto& e : std::filesystem::directory_iterator(folder / ".cache/atlas")) names.insert(e.path().filename());
        return names;
    };
    // Each call starts a new engine, so the sprite must come from the kept file or be drawn again,
    // not from memory.
    auto width = [&] {
        Start(folder / "assets");
        return engine->GetAssets().GetSprite("ui_atlas/cards/ace")->size.x;
    };
    EXPECT_EQ(width(), 20);
    auto first = kept();
    ASSERT_EQ(first.size(), 1u);
    std::string file = ".cache/atlas/" + *first.begin(), bytes = folder.Read(file);
    {
        LogLines log;  // a damaged one is drawn again
        folder.Write(file, bytes.substr(0, bytes.size() / 2));
        EXPECT_EQ(width(), 20);
        EXPECT_EQ(folder.Read(file), bytes);
    }
    folder.Write("assets/ui_atlas/cards/ace.svg", Svg(25, 30, kRedBox));
    EXPECT_EQ(width(), 25);
    // The page of the old drawing is gone, not just joined by a new one; otherwise the folder
    // would grow with each change.
    EXPECT_EQ(kept().size(), 1u);
    EXPECT_NE(kept(), first);
}

TEST_F(AssetsTest, PacksAnswerAsTheTreeDoesTheNewestFirst) {
    // Another size, 50 instead of 20, tells from which source the sprite came.
    auto files = MakeAtlas("ui_atlas/cards", {{"ace", Svg(50, 50, kRedBox)}});
    files["text/en.txt"] = "packed";
    files["prefab/view.lua"] = "return node{ 'packed' }";
    std::string file = WritePack("res_bundle", files);
    Start(folder / "assets");
    Assets& a = engine->GetAssets();
    SpritePtr before = a.GetSprite("ui_atlas/cards/ace");
    ASSERT_TRUE(a.OpenPack(file, "res"));
    auto loading = a.LoadPack("res");
    WaitFor(*loading);
    EXPECT_TRUE(loading->IsOk());
    EXPECT_EQ(loading->GetProgress(), 1);
    EXPECT_EQ(a.GetSprite("ui_atlas/cards/ace")->size.x, 50);
    EXPECT_EQ(before->size.x, 20) << "what is shown stays";
    EXPECT_EQ(a.GetSprite("ui_atlas/cards/two")->size.x, 10) << "the tree fills the gaps";
    EXPECT_EQ(a.GetBytes("text/en.txt"), "packed");
    EXPECT_EQ(a.Make("prefab/view", nullptr)->GetName(), "packed(Clone)");
    // ace is in both the pack and the tree but is listed once, and the pack's page and index files
    // do not show up.
    EXPECT_THAT(a.List("ui_atlas"), ElementsAre("ui_atlas/cards/ace.svg", "ui_atlas/cards/two.svg"));

    // This pack is opened but not loaded, and still answers at once, before the older one.
    ASSERT_TRUE(a.OpenPack(WritePack("newer", {{"text/en.txt", "newer"}}), "config"));
    EXPECT_EQ(a.GetBytes("text/en.txt"), "newer");
    a.ClosePack("config");
    a.ClosePack("res");
    EXPECT_EQ(a.GetBytes("text/en.txt"), "hello");
    EXPECT_EQ(a.GetSprite("ui_atlas/cards/ace")->size.x, 20);

    // Only the end is awaited here: a folder without sprites must not keep the request from
    // getting done.
    WaitFor(*a.Preload({"ui_atlas/cards/", "ui_atlas/none/"}));  // all of a folder
    // One path exists and one does not: the request must end, and a single miss is enough to make
    // it not ok.
    auto preload = a.Preload({"ui_atlas/cards/two", "prefab/none"});
    LogLines log;
    WaitFor(*preload);
    EXPECT_FALSE(preload->IsOk());
}

TEST_F(AssetsTest, TheTreePacksIntoBundlesWithAStableName) {
    folder.Write("assets/scene/table.lua", "return node{ 'table' }");
    folder.Write("assets/prefab/view.lua", "return node{ 'view' }");
    auto names = [&] {
        EXPECT_TRUE(PackTree(folder / "assets", folder / "out"));
        std::map<std::string, std::string> names;
        for (auto& e : std::filesystem::directory_iterator(folder / "out")) {
            std::string name = e.path().filename();
            // Cuts at the last underscore, so the changing end falls off and res_bundle stays as
            // the key. For a name without one, such as Android, rfind gives npos and substr keeps
            // it whole.
            names[name.substr(0, name.rfind('_'))] = name;
        }
        EXPECT_EQ(names.size(), 5u);
        return names;
    };
    LogLines log;
    auto first = names();
    EXPECT_EQ(names(), first);
    folder.Write("assets/text/en.txt", "hi");
    auto second = names();
    // Only the bundle that holds the changed text must get a new name; res_bundle keeps its own.
    EXPECT_NE(second["config_bundle"], first["config_bundle"]);
    EXPECT_EQ(second["res_bundle"], first["res_bundle"]);

    Start("/nowhere");  // packs only
    Assets& a = engine->GetAssets();
    ASSERT_TRUE(a.OpenPack(folder / "out/Android", "Android"));
    EXPECT_THAT(*a.GetBytes("AssetBundleManifest.json"), HasSubstr(second["scene_bundle"]));
    for (auto& [name, file] : second) ASSERT_TRUE(a.OpenPack(folder / ("out/" + file), name));
    EXPECT_EQ(a.GetBytes("text/en.txt"), "hi");
    EXPECT_EQ(a.GetSprite("ui_atlas/cards/ace")->size, Vec2(20, 30));
    EXPECT_TRUE(a.GetTemplate("prefab/view") && a.GetTemplate("scene/table"));
}

TEST_F(AssetsTest, DamagedPacksAreRefused) {
    std::string noise(5000, 0);
    // Bytes without much repetition keep the pack long, so that byte 100, flipped below, lies in
    // the data and not in the directory near the end.
    for (size_t i = 0; i < noise.size(); ++i) noise[i] = static_cast<char>(i * i >> 3);
    std::string good = MakePack({{"text/en.txt", "packed"}, {"noise", noise}}, 3);
    Start(folder / "assets");
    Assets& a = engine->GetAssets();
    struct Case {
        std::string bytes;
        bool opens;
        const char* line;
    };
    std::string middle = good, end = good, old = good;
    // A flipped bit in the data is found only when all bytes are read, so this pack opens and
    // LoadPack refuses it. One in the directory is found by OpenPack already.
    middle[100] ^= 1;
    end[good.size() - 5] ^= 1;
    old[6] = '0';
    const Case kCases[] = {{"", false, "too short"},
                           {"<html>not found, but with status 200</html>", false, "not a pack"},
                           {old, false, "not a pack of this version"},
                           {good.substr(0, good.size() - 1), false, "cut off"},
                           {good.substr(0, good.size() / 2), false, "cut off"},
                           {end, false, "its directory is damaged"},
                           {middle, true, "is damaged"}};
    for (auto& c : kCases) {
        LogLines log;
        folder.Write("bad", c.bytes);
        EXPECT_EQ(a.OpenPack(folder / "bad", "bad"), c.opens) << c.line;
        if (c.opens) {
            auto loading = a.LoadPack("bad");
            WaitFor(*loading);
            EXPECT_FALSE(loading->IsOk());
        }
        // Holds for both ways of failing: a pack refused while loading is dropped, although it had
        // been opened.
        EXPECT_FALSE(a.HasPack("bad"));
        EXPECT_THAT(log.All(), HasSubstr(c.line));
        EXPECT_THAT(log.All(), HasSubstr("/bad"));
        EXPECT_EQ(log.Count(), 1u) << log.All();
        EXPECT_EQ(a.GetBytes("text/en.txt"), "hello");
    }
    LogLines log;
    EXPECT_FALSE(a.OpenPack(folder / "none", "bad"));
    // Loading a name that is not open still gives a request, one that has failed, and not null.
    EXPECT_FALSE(a.LoadPack("bad")->IsOk());
}

/// 30 x 20 red pixels.
std::map<std::string, std::string> MakePictures() {
    // Each buffer must be released by the library that made it: g_free for the first two, WebPFree
    // for the last.
    std::map<std::string, std::string> all;
    GdkPixbuf* picture = gdk_pixbuf_new(GDK_COLORSPACE_RGB, true, 8, 30, 20);
    gdk_pixbuf_fill(picture, 0xff0000ff);
    for (const char* kind : {"png", "jpeg"}) {
        gchar* data = nullptr;
        gsize size = 0;
        EXPECT_TRUE(gdk_pixbuf_save_to_buffer(picture, &data, &size, kind, nullptr, nullptr));
        all[kind].assign(data, size);
        g_free(data);
    }
    uint8_t* data = nullptr;
    // 120 is the length of a row in bytes: 30 pixels of 4.
    const size_t size = WebPEncodeLosslessRGBA(gdk_pixbuf_read_pixels(picture), 30, 20, 120, &data);
    all["webp"].assign(reinterpret_cast<char*>(data), size);
    WebPFree(data);
    g_object_unref(picture);
    return all;
}

TEST(PictureTest, WhatStrangersSendIsCheckedBeforeItIsDecoded) {
    auto pictures = MakePictures();
    for (auto& [kind, bytes] : pictures) {
        // 30 is exactly the longer side, so the limit itself is still allowed; 29, at the end of
        // the test, is not.
        Picture p = DecodePicture(bytes, 30, 30);
        ASSERT_EQ(Vec2(p.width, p.height), Vec2(30, 20)) << kind;
        // Bounds instead of exact values, because JPEG does not keep colours exactly.
        EXPECT_GT(p.pixels[0], 250);
        EXPECT_LT(p.pixels[1], 5);
        p = DecodePicture(bytes, 2048, 15);
        EXPECT_EQ(Vec2(p.width, p.height), Vec2(15, 10)) << kind << " is kept smaller";
        // 15 x 10 pixels of 4 bytes.
        EXPECT_EQ(p.pixels.size(), 600u);
    }

    const std::string &png = pictures["png"], &jpeg = pictures["jpeg"], &webp = pictures["webp"];
    // ff da begins a scan. What follows from the last one on, without the 2 bytes that end the
    // file, is repeated 33 times; the end is put back in the table below.
    const size_t scan = jpeg.rfind("\xff\xda");
    std::string scans = jpeg.substr(0, scan), hidden = scans;
    for (int i = 0; i < 33; ++i) {
        scans += jpeg.substr(scan, jpeg.size() - 2 - scan);
        hidden += "\xff\x01" + jpeg.substr(scan, jpeg.size() - 2 - scan);
    }
    // The lengths are given because these strings contain zero bytes, at which one made from a
    // plain literal would end.
    const std::string extended("\x0a\0\0\0\x02\0\0\0\x0f\0\0\x0f\0\0", 14);
    const std::string animated = "RIFF" + std::string("\x16\0\0\0", 4) + "WEBPVP8X" + extended;
    // An empty text is found in any log, so for those two only the number of lines counts.
    const std::pair<std::string, const char*> faults[] = {{png.substr(0, 40), ""},
                                                          {jpeg.substr(0, 40), ""},
                                                          {webp.substr(0, 25), "damaged"},
                                                          {scans + "\xff\xd9", "too many scans"},
                                                          {hidden + "\xff\xd9", "too many scans"},
                                                          {animated, "animated"},
                                                          {"GIF89a", "not PNG"},
                                                          {"", "not PNG"}};
    for (auto& [bytes, line] : faults) {
        LogLines log;
        EXPECT_FALSE(DecodePicture(bytes, 2048, 2048).width) << line;
        EXPECT_THAT(log.All(), HasSubstr(line));
        EXPECT_EQ(log.Count(), 1u) << log.All();
    }
    for (auto& [kind, bytes] : pictures) {
        LogLines log;
        EXPECT_FALSE(DecodePicture(bytes, 29, 29).width) << kind << " is too large";
        EXPECT_EQ(log.Count(), 1u);
    }
}

}  // namespace
}  // namespace cr
