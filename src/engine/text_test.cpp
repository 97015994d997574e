/*
 * Checks how texts are shaped, placed, cut, marked up and drawn. Most tests lay out a text in a
 * node of known size and read its carets or the mesh that Build fills, without any renderer; a
 * glyph is four vertices there, so counting vertices counts glyphs. Node space has its origin in
 * the middle, so a text 600 wide reaches from -300 to 300. The last test renders offscreen and
 * compares pixels. Widths are compared with some slack, as glyph shapes do not end exactly at
 * their carets.
 */
#include "engine/text.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <ctime>

#include "engine/alike_texts.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/renderer.h"
#include "engine/rich_text.h"

namespace cr {
namespace {

using testing::ElementsAre;

class TextTest : public testing::Test {
protected:
    Text* Make(std::string_view t, Vec2 size = {600, 40}, bool markup = false) {
        auto* text = Node::CreateRect("text", nullptr, size)->Add<Text>();
        text->SetMarkup(markup);
        text->SetText(t);
        return text;
    }
    static Mesh Draw(Text* t) {
        Mesh m;
        t->Build(m);
        return m;
    }
    /// The colour of each letter, from left to right.
    static std::vector<uint32_t> Colors(const Mesh& m) {
        std::vector<uint32_t> r;
        // One vertex of each four is enough, as a glyph has one colour. Alpha is in the highest
        // byte and red in the lowest, so opaque red is 0xFF0000FF.
        for (size_t i = 0; i < m.vertices.size(); i += 4) r.push_back(m.vertices[i].color);
        return r;
    }
    Engine engine;
};

// A conjunct is one glyph for several characters. With a space after the virama it cannot form, so
// letter, virama and letter are drawn apart, and the space itself draws nothing.
TEST_F(TextTest, LettersJoin) {
    struct {
        const char* text;
        size_t glyphs;
    } cases[] = {
        {"abc", 3}, {"क्ष", 1}, {"ज्ञ", 1}, {"क् ष", 3}, {"ক্ষ", 1}, {"ક્ષ", 1}, {"纸牌", 2}, {"a b", 2},
    };
    for (auto& c : cases) EXPECT_EQ(Draw(Make(c.text)).vertices.size(), c.glyphs * 4) << c.text;
}

TEST_F(TextTest, RightToLeftWithDigitsInside) {
    const std::string t = "پاس 125 سکے";
    Text* text = Make(t);
    // Finds the first place of the letter, so "س" means the one in the first word.
    auto x = [&](std::string_view part) { return text->GetCaret(int(t.find(part))).x; };
    EXPECT_GT(x("پ"), x("س"));
    EXPECT_GT(x("س"), x("5"));
    // Digits run left to right even here: 2 stands left of 5, while the whole number lies left of
    // the first word.
    EXPECT_LT(x("2"), x("5"));
    EXPECT_GT(x("2"), x("ک"));
    EXPECT_TRUE(text->IsRightToLeft(0));
    // Its start is the right edge.
    text->SetAlign(eTextAlign::eStart);
    EXPECT_NEAR(text->GetCaret(0).x, 300, 1);
    EXPECT_LT(text->GetCaret(int(t.size())).x, x("ے")) << "the next letter comes at the left";
    text->SetText("pass");
    EXPECT_NEAR(text->GetCaret(0).x, -300, 1);
}

TEST_F(TextTest, CaretsAndTouchesAgree) {
    for (const std::string t : {"Play", "नमस्ते", "سلام 12", "two\nlines", "a <b>b</b> c"}) {
        Text* text = Make(t, {600, 90}, t.find('<') != t.npos);
        text->SetAlign(eTextAlign::eStart);
        for (int byte : Text::GetCuts(t)) {
            Rect c = text->GetCaret(byte);
            // A hair to the right of the caret, so the touch does not fall exactly on the border
            // of two letters.
            int back = text->GetByteAt(c.Center() + Vec2(0.01f, 0));
            // Places are compared, not bytes: cuts inside a tag are tried too, and several bytes
            // may share one place.
            EXPECT_EQ(text->GetCaret(back), c) << t << byte;
        }
    }
}

TEST_F(TextTest, WrapsShortensShrinks) {
    const char* t = "A button text that is far too long for its place";
    Text* text = Make(t, {200, 40});
    int lines = text->GetLineCount();
    EXPECT_GT(lines, 2);
    // 35 is the height of a line at the default size of 28, without extra spacing.
    EXPECT_FLOAT_EQ(text->GetPreferredSize(1), std::ceil(lines * 35.f));
    // The preferred width is that of the unwrapped line, whatever the node's 200.
    EXPECT_GT(text->GetPreferredSize(0), 400);
    auto width = [&] {
        float least = 1e9f, most = -1e9f;
        for (auto& v : Draw(text).vertices) {
            least = std::min(least, v.position.x);
            most = std::max(most, v.position.x);
        }
        return most - least;
    };
    EXPECT_LE(width(), 202);
    for (eOverflow o : {eOverflow::eShorten, eOverflow::eShrink}) {
        text->SetOverflow(o);
        EXPECT_EQ(text->GetLineCount(), 1);
        EXPECT_LE(width(), 202);
        // Neither way may give up much more room than it has to.
        EXPECT_GT(width(), 150);
    }
    text->SetOverflow(eOverflow::eOverflow);
    EXPECT_GT(width(), 400);
    // A rectangle of the preferred size holds the text without wrapping.
    text->SetOverflow(eOverflow::eWrap);
    text->GetNode()->SetSize(text->GetPreferred());
    EXPECT_EQ(text->GetLineCount(), 1);
}

/// As "Nobody here yet. Be the / first!"
TEST_F(TextTest, NoWordIsLeftAloneInTheLastLine) {
    Text* text = Make("One two three four five six seven", {0, 80});
    // Twenty less than the full line: plain wrapping would push only "seven" down. Evened out, the
    // second line begins with "five".
    text->GetNode()->SetSize({text->GetPreferred().x - 20, 80});
    auto room = [&](const char* word) { return std::abs(text->GetCaret(int(text->GetText().find(word))).x); };
    EXPECT_EQ(text->GetLineCount(), 2);
    EXPECT_NEAR(room("One"), room("five"), 40) << "both lines begin at about the same place";
    text->SetText("Unbreakable!");
    // A single word has no place to wrap, so it has to break between its letters.
    text->GetNode()->SetSize({text->GetPreferred().x * .8f, 80});
    EXPECT_EQ(text->GetLineCount(), 2) << "a word wider than its room is cut as ever";
}

// Texts of one size under the list shrink together to what the neediest of them needs. The caret's
// height shows the size in use.
TEST_F(TextTest, AListShrinksAsAWhole) {
    Node* list = Node::CreateRect("list", nullptr, {200, 200});
    list->Add<AlikeTexts>();
    auto add = [&](const char* words, float size) {
        Text* t = Make(words, {200, 40});
        t->GetNode()->SetParent(list, false);
        t->SetSize(size);
        t->SetOverflow(eOverflow::eShrink);
        return t;
    };
    auto height = [](Text* t) { return t->GetCaret(0).h; };
    Text *first = add("Yes", 28), *other = add("Yes", 20);
    const float whole = height(first), small = height(other);
    Text* longest = add("A line that is far too long for its place", 28);
    EXPECT_LT(height(longest), whole * .8f);
    EXPECT_FLOAT_EQ(height(first), height(longest));
    EXPECT_FLOAT_EQ(height(other), small) << "other type has its own measure";
    longest->SetText("No");
    // Once the long text is gone, the others must grow back by themselves.
    EXPECT_FLOAT_EQ(height(first), whole);
    // Now a narrow node is the reason, not a long text, and again both follow.
    first->GetNode()->SetSize({10, 40});
    EXPECT_FLOAT_EQ(height(first), height(longest));
    EXPECT_LT(height(first), whole);
}

TEST_F(TextTest, TimeGrowsWithTheLengthNotItsSquare) {
    auto measure = [](size_t letters) {
        double least = 1e9;
        // The least of three runs, so that a pause by the system does not count as work.
        for (int i = 0; i < 3; ++i) {
            const std::clock_t start = std::clock();
            Text::Measure(std::string(letters, 'a'), {}, 200);
            least = std::min(least, static_cast<double>(std::clock() - start));
        }
        return least;
    };
    // The limit of 24 leaves threefold room above linear growth; growth by the square would be 64.
    EXPECT_LT(measure(16000), measure(2000) * 24);  // 8 times as much; 50 times when each line costs all that follow
}

TEST_F(TextTest, ShortensBetweenLetters) {
    TextStyle style;
    for (const std::string t : {"Maharajadhiraj of Somewhere", "विद्यार्थी क्षत्रिय श्री कृष्ण",
                                "👨‍👩‍👧 e\u0301e\u0301e\u0301e\u0301 family", "بہت لمبا نام ہے"}) {
        auto cuts = Text::GetCuts(t);
        for (float width = 10; width < 400; width += 23) {
            std::string s = Text::Shorten(t, style, width);
            if (s == t) continue;
            ASSERT_TRUE(s.ends_with("…"));
            // The ending is one character but three bytes.
            s.resize(s.size() - 3);
            EXPECT_THAT(cuts, testing::Contains(s.size()));
            EXPECT_TRUE(t.starts_with(s));
            // In a very small width only the ending is left, and that may itself be too wide.
            if (!s.empty()) {
                EXPECT_LE(Text::Measure(s + "…", style).x, width + 1);
            }
            // One letter more would not fit.
            auto next = std::upper_bound(cuts.begin(), cuts.end(), int(s.size()));
            EXPECT_GT(Text::Measure(t.substr(0, *next) + "…", style).x, width - 1) << t;
        }
    }
    EXPECT_EQ(Text::Shorten("short", style, 500), "short");
    // The conjunct with its vowel sign is four characters of three bytes each, so it spans 1 to 13
    // without a cut inside.
    EXPECT_THAT(Text::GetCuts("aक्षिb"), ElementsAre(0, 1, 13, 14));
}

TEST_F(TextTest, Markup) {
    struct {
        const char *source, *text;
    } cases[] = {
        {"<color=red>5</color>/<color=#00ff0080>10</color>", "5/10"},
        {"<b>a<i>b</b>c</i>", "abc"},
        {"<b>open", "<b>open"},
        {"close</b>", "close</b>"},
        {"<u>a</u> <size=huge>b</size> <color=nocolor>c</color>",
         "<u>a</u> <size=huge>b</size> <color=nocolor>c</color>"},
        {"1 < 2 > 0 <", "1 < 2 > 0 <"},
        {"<img=ui/coin 30>5", "\uFFFC5"},
        {"<size=9999>a</size>", "<size=9999>a</size>"},
    };
    for (auto& c : cases) {
        // Tags that are understood vanish, and a picture leaves one placeholder character. Unknown
        // names, bad values and unclosed tags stay as written.
        EXPECT_EQ(RichText::Read(c.source, true).text, c.text);
        EXPECT_EQ(RichText::Read(c.source, false).text, c.source);
    }

    // Opened in one argument, closed in another.
    std::string t = fmt::format("{}1{}2{}3", "<color=#FF0000>", "<color=#0000FF80>", "</color></color>");
    // Colours nest: red, then blue at alpha 80, and after both are closed the text's own white.
    EXPECT_THAT(Colors(Draw(Make(t, {600, 40}, true))), ElementsAre(0xFF0000FF, 0x80FF0000, 0xFFFFFFFF));
}

TEST_F(TextTest, PicturesStandInTheLine) {
    Text* text = Make("a<img=ui_atlas/common/icon_coin 30>b", {600, 40}, true);
    text->SetAlign(eTextAlign::eStart);
    ASSERT_EQ(text->GetNode()->GetChildCount(), 1);
    // The picture has to fill exactly the gap between the caret before its tag and the caret of
    // the last letter.
    auto place = [](Text* t) {
        Node* picture = t->GetNode()->GetChild(0);
        EXPECT_TRUE(picture->Get<Image>()->GetSprite());
        EXPECT_EQ(picture->GetSize().y, 30);
        float x = picture->GetLocalPosition().x, half = picture->GetSize().x / 2;
        EXPECT_NEAR(x - half, t->GetCaret(int(t->GetText().find('<'))).x, 0.1f);
        EXPECT_NEAR(x + half, t->GetCaret(int(t->GetText().size()) - 1).x, 0.1f);
        return x;
    };
    float before = place(text);
    Text* copy = text->GetNode()->Clone()->Get<Text>();
    copy->SetText("longer" + text->GetText().substr(1));
    // The clone brought a picture of its own, which must be used again or replaced, not joined by
    // a second.
    EXPECT_EQ(copy->GetNode()->GetChildCount(), 1);
    EXPECT_GT(place(copy), before + 20);
    text->GetNode()->SetSize({800, 40});
    // Widening from 600 to 800 moves the left edge from -300 to -400, and the picture with it.
    EXPECT_FLOAT_EQ(place(text), before - 100);
    text->SetMarkup(false);
    EXPECT_EQ(text->GetNode()->GetChildCount(), 0);
}

TEST_F(TextTest, InvalidBytesShowMarksAndOneLine) {
    // Static, since a lambda without captures can reach no local variable; set to 0 by hand in
    // case the test is repeated.
    static int lines;
    lines = 0;
    LogSink former = SetLogSink([](eLogLevel, std::string_view) { ++lines; });
    Text* text = Make("a\xFF\xE0\xA4 b\xC0\x80");
    text->SetText("a\xFF\xE0\xA4 b\xC0\x80");
    // Each of the five bad bytes gets a mark of its own; with "a" and "b" that makes seven, and
    // the space draws nothing.
    EXPECT_EQ(Draw(text).vertices.size(), 7 * 4u);
    text->SetSize(20);
    Draw(text);
    EXPECT_EQ(text->GetByteAt({1000, 0}), int(text->GetText().size()));
    // The text has 8 bytes, so a byte beyond it means its end.
    EXPECT_EQ(text->GetCaret(99), text->GetCaret(8));
    text->SetText(std::string_view("\0x\0", 3));
    EXPECT_EQ(Draw(text).vertices.size(), 3 * 4u);
    // One line for each of the two texts: setting the same one again, resizing and drawing add
    // none.
    EXPECT_EQ(lines, 2);
    SetLogSink(former);
}

TEST_F(TextTest, ALetterIsDrawnOnceForAll) {
    Text *a = Make("W"), *b = Make("W");
    Mesh one = Draw(a), other = Draw(b);
    EXPECT_EQ(one.vertices[0].uv, other.vertices[0].uv);
    EXPECT_EQ(a->GetTexture(), b->GetTexture());
    // Sharp on every screen: the letters are drawn anew at its size.
    engine.SetScreenSize(2560, 1440);
    Mesh large = Draw(a);
    // The letter's width in texture pixels, which grows with the screen, while its place in design
    // pixels stays the same.
    auto part = [&](const Mesh& m) { return (m.vertices[2].uv.x - m.vertices[0].uv.x) * a->GetTexture()->width; };
    EXPECT_GT(part(large), 20);
    EXPECT_NEAR(large.vertices[2].position.x, one.vertices[2].position.x, 1);
}

TEST_F(TextTest, FullPagesAreReplaced) {
    std::string all;
    for (int c = 0x4E00; c < 0x4E00 + 60; ++c) {
        // Writes the character as three UTF-8 bytes: 0x4E00 becomes E4 B8 80.
        all += char(0xE0 | c >> 12);
        all += char(0x80 | (c >> 6 & 63));
        all += char(0x80 | (c & 63));
    }
    std::vector<Text*> texts;
    for (int i = 0; i < 20; ++i) {
        texts.push_back(Make(all, {1200, 700}));
        // Each text has its own size, so no glyph can be shared and 1200 large ones are needed.
        texts.back()->SetSize(150 + float(i));
        Mesh m = Draw(texts.back());
        EXPECT_EQ(m.vertices.size(), 60 * 4u);
    }
    // A weak pointer, as a shared one would itself keep the page alive.
    std::weak_ptr<Texture> first = texts[0]->GetTexture();
    EXPECT_NE(first.lock(), texts.back()->GetTexture());
    engine.Frame(.1);
    EXPECT_TRUE(first.expired());
    // Its page is gone, so the first text has to get its glyphs drawn again.
    EXPECT_EQ(Draw(texts[0]).vertices.size(), 60 * 4u);
}

TEST(DrawnText, IsSharpAnywhereAndCostsNothingUnchanged) {
    EngineConfig config;
    config.drawing = EngineConfig::eOffscreen;
    config.width = 480;
    config.height = 270;
    Engine engine(config);
    Node::Create("camera")->Add<Camera>();
    Node* canvas = Node::CreateRect("canvas", nullptr);
    canvas->Add<Canvas>();
    auto* text = Node::CreateRect("text", canvas, {201, 61})->Add<Text>();
    text->SetStyle({"ui", 60});
    text->SetText("Illi");
    auto draw = [&] {
        engine.Frame(.03);
        return engine.GetRenderer().Capture().pixels;
    };
    const auto before = draw();
    int bright = 0;
    // Looks at the red byte of each pixel. Enough nearly white ones mean the strokes are solid,
    // not smeared over neighbouring pixels.
    for (size_t i = 0; i < before.size(); i += 4) bright += before[i] > 200;
    EXPECT_GT(bright, 50);
    text->GetNode()->SetAnchoredPosition({.3f, .4f});
    // A shift by part of a pixel must not blur the letters, so the picture stays the same to the
    // byte.
    EXPECT_EQ(draw(), before);
    text->GetNode()->SetAnchoredPosition({3, 0});
    EXPECT_NE(draw(), before);

    text->SetText("Illi");
    text->SetSize(60);
    engine.Frame(.03);
    // Setting the same text and size again must not build the mesh anew.
    EXPECT_EQ(engine.GetRenderer().GetCounts().rebuilt, 0);
    text->SetText("Illy");
    engine.Frame(.03);
    EXPECT_EQ(engine.GetRenderer().GetCounts().rebuilt, 1);

    // An emoji has its own colours, and the size of the letters around it.
    text->SetColor({0, 0, 1, 1});
    text->SetText("\U0001F600");
    const auto face = draw();
    // Row 135 is the middle of 270, and column 233 lies just left of the middle of 480; a pixel
    // has four bytes.
    const uint8_t* cheek = &face[(135 * 480 + 240 - 7) * 4];
    EXPECT_GT(cheek[0], 200);
    EXPECT_GT(cheek[1], 130);
    // Yellow has little blue. The text's colour is pure blue, so it must not tint the emoji.
    EXPECT_LT(cheek[2], 120);
    EXPECT_NEAR(text->GetPreferred().x, 60 * 1.2f, 15);
    Mesh mesh;
    text->Build(mesh);
    ASSERT_EQ(mesh.vertices.size(), 4u);
    EXPECT_NEAR(mesh.vertices[2].position.x - mesh.vertices[0].position.x, text->GetPreferred().x, 8);
}

}  // namespace
}  // namespace cr
