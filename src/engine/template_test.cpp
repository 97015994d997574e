/*
 * Tests templates from their Lua text to the finished tree of nodes, and the messages that faulty
 * ones leave in the log. The fixture registers two small widgets, writes a theme and starts an
 * engine on a temporary asset folder. Each test passes its texts to Make, which stores them as
 * numbered files and builds nodes from them, then looks at the nodes and the captured log. Some
 * texts refer to others by these numbers, so the order of the calls to Make matters.
 */
#include "engine/template.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/testing.h"

namespace cr {
namespace {

using testing::HasSubstr;

/// A widget that keeps what its reader was told.
struct Box : Component {
    std::string words;
    Color color;
    Vec4 four{0};
    Ref<Node> other;
    // The reader stored a node of the tree it was run on; without the map a copy would point there
    // instead of to its own node.
    void OnCloned(const CloneMap& map) override { other = map(other); }
};

struct Late : Component {
    Box* found = nullptr;  ///< the box of another node, there already
};

class TemplateTest : public testing::Test {
protected:
    TemplateTest() {
        // Registered before "late", whose reader looks for a Box on another node and relies on
        // this one having run over the whole tree.
        RegisterWidget(
            "box",
            [](Node* n, const Props& p) {
                Box* b = n->GetOrAdd<Box>();
                // Also the setting meant by a bare value: box = 'ace' gives the words "ace", and a
                // table without words gives "none".
                b->words = p.Text("words", "none");
                b->color = p.GetColor("color");
                b->four = p.Four("four");
                b->other = p.GetNode("other");
                // The result is not kept; asking is enough for a missing sprite to be logged,
                // which one of the fault cases expects.
                p.GetSprite("sprite");
            },
            "words");
        RegisterWidget("late", [](Node* n, const Props& p) {
            Node* other = p.GetNode("other");
            n->Add<Late>()->found = other ? other->Get<Box>() : nullptr;
        });
        // Gives the tests a colour by name and a function that adds box = 'sheet' to a node,
        // unless the node brings a box of its own.
        folder.Write("assets/prefab/theme.lua",
                     "return { colors = { ink = '#43260f' },\n"
                     "  sheet = function(o) o.box = o.box or 'sheet'; return node(o) end }");
        EngineConfig c;
        c.assetFolder = folder / "assets";
        engine = std::make_unique<Engine>(c);
    }

    Node* Make(const std::string& text) {
        // Counts from t1 in each test, as every test gets a fixture of its own. Texts that say
        // from = 'prefab/t1' mean the first call in that test.
        std::string name = "prefab/t" + std::to_string(++made);
        folder.Write("assets/" + name + ".lua", text);
        return engine->GetAssets().Make(name, nullptr);
    }

    // Stands before the engine, so that it is destroyed after it and the assets outlive their
    // user.
    TemporaryFolder folder;
    std::unique_ptr<Engine> engine;
    int made = 0;
};

TEST_F(TemplateTest, BecomesATreeWithItsWidgets) {
    LogLines log;
    Node* n = Make(R"(
        local t = require "theme"
        return node{ "root", size = { 400, 300 }, layer = 3,
            node{ "first", late = { other = "../list/row2" } },
            false,
            t.sheet{ "sheet", box = { "own words", color = "ink", four = 7, other = "in/deep" },
                node{ "in", node{ "deep", hidden = true, scale = 0, turn = 90 } } },
            node{ "list", each(2, function(i) return t.sheet{ "row" .. i } end) },
        })");
    ASSERT_TRUE(n) << log.All();
    EXPECT_EQ(log.All(), "");
    // These are first, sheet and list: the false between them is skipped, which lets a template
    // leave out a child by a condition.
    EXPECT_EQ(n->GetChildCount(), 3);
    Box* b = n->Find<Box>("sheet");
    ASSERT_TRUE(b);
    EXPECT_EQ(b->words, "own words");
    EXPECT_EQ(b->color, Color::Hex(0x43260f));
    EXPECT_EQ(b->four, Vec4(7));
    EXPECT_EQ(b->other.Get(), n->Find("sheet/in/deep")) << "points into the copy";
    EXPECT_FALSE(b->other->IsSelfActive());
    // Set on the root only, and passed down to a node two levels below its child.
    EXPECT_EQ(b->other->GetLayer(), 3);
    EXPECT_EQ(b->other->GetLocalScale(), Vec3(0));
    EXPECT_EQ(b->other->GetLocalEuler(), Vec3(0, 0, 90));
    // The row has no box of its own, so the theme's function gave it the bare value "sheet".
    EXPECT_EQ(n->Find<Box>("list/row1")->words, "sheet");
    // "first" comes before the list in the tree, yet the box of row2 is there when its reader
    // runs.
    EXPECT_TRUE(n->Find<Late>("first")->found) << "widgets registered earlier stand everywhere";
}

TEST_F(TemplateTest, PlacesNodesInAParentOf400x300) {
    struct Case {
        const char* settings;
        Rect in;  ///< the parent's, from its lower left corner
    };
    // Without an anchor a node is centred: (400 - 40) / 2 = 180 and (300 - 20) / 2 = 140. An
    // anchor at the top right of zero offset touches the edges, so 'top' with -10 gives 300 - 20 -
    // 10 = 270. A pivot must not move the result. Margins run left, top, right, bottom: 10, 20,
    // 30, 40 leave 400 - 10 - 30 = 360 by 300 - 20 - 40 = 240, starting at 10, 40.
    const Case kCases[] = {
        {"size = { 40, 20 }", {180, 140, 40, 20}},
        {"size = { 40, 20 }, at = { 5, -5 }", {185, 135, 40, 20}},
        {"size = { 40, 20 }, anchor = 'top', at = { 0, -10 }", {180, 270, 40, 20}},
        {"size = { 40, 20 }, anchor = 'bottom right', at = { -10, 10 }", {350, 10, 40, 20}},
        {"size = { 40, 20 }, anchor = 'bottom right', at = { -10, 10 }, pivot = { 0.5, 0.5 }", {350, 10, 40, 20}},
        {"fill = true", {0, 0, 400, 300}},
        {"fill = true, margin = { 10, 20, 30, 40 }, pivot = { 0, 1 }", {10, 40, 360, 240}},
        {"fill = 'width', margin = 10, size = { 0, 50 }, anchor = 'top'", {10, 250, 380, 50}},
    };
    for (auto& c : kCases) {
        // Doubled braces come out of fmt as single ones; only the last pair inside is filled, with
        // the settings.
        Node* n = Make(fmt::format("return node{{ 'p', size = {{ 400, 300 }}, node{{ 'c', {} }} }}", c.settings));
        ASSERT_TRUE(n) << c.settings;
        Node* child = n->Find("c");
        Vec3 least = n->ToLocal(child->ToWorld(Vec3(child->GetRect().Min(), 0)));
        // Local coordinates need not start at the parent's corner, so its own lower left is
        // subtracted to compare with the table.
        Vec2 corner = Vec2(least) - n->GetRect().Min();
        EXPECT_NEAR(corner.x, c.in.x, .01) << c.settings;
        EXPECT_NEAR(corner.y, c.in.y, .01) << c.settings;
        EXPECT_EQ(child->GetSize(), c.in.Size()) << c.settings;
    }
}

TEST_F(TemplateTest, StartsFromAnotherTemplate) {
    Make("return node{ 'card', size = { 30, 40 }, box = 'ace', node{ 'face' } }");
    // Takes size, box and "face" from t1, and adds its own position and the child "mark" to them.
    Node* n = Make("return node{ 'hand', node{ 'one', from = 'prefab/t1', at = { 9, 0 }, node{ 'mark' } } }");
    Node* one = n->Find("one");
    ASSERT_TRUE(one);
    EXPECT_EQ(one->GetSize(), Vec2(30, 40));
    EXPECT_EQ(one->GetAnchoredPosition(), Vec2(9, 0));
    EXPECT_EQ(one->Get<Box>()->words, "ace");
    EXPECT_TRUE(one->Find("face") && one->Find("mark"));
}

TEST_F(TemplateTest, CopiesOfCopiesEnd) {
    Make("return node{ 'one' }");
    LogLines log;
    // Each template holds 30 copies of the one before: t1 has 1 node, t2 31, t3 931, and t4 would
    // have 27931. Without a limit the later ones would go on growing thirtyfold.
    for (int i = 1; i < 8; ++i)
        Make(fmt::format(
            "return node{{ 'more', each(30, function() return node{{ 'copy', from = 'prefab/t{}' }} end) }}", i));
    EXPECT_THAT(log.All(), HasSubstr("prefab/t4.lua:1: too many nodes in each other"));
}

// Every fault has one clear line, and what is sound in the same file still stands.
TEST_F(TemplateTest, FaultsNameFileAndLine) {
    struct Case {
        const char* text;
        const char* line;
        // False where the text yields no node at all; true where a node is returned and only the
        // faulty setting or child is reported.
        bool stands;
    };
    // The case that starts from 'prefab/t13' must stay the thirteenth, because that is the number
    // Make gives it and it has to name itself. New cases go behind it. The loops around pcall
    // check that a script cannot catch its own stop and run on.
    const Case kCases[] = {
        {"return node{ 'a',\n  size = 3 4 }", ".lua:2: '}' expected", false},
        {"local a\nreturn a.b", ".lua:2: attempt to index a nil value (local 'a')", false},
        {"return 5", "returns no node", false},
        {"while true do pcall(error) end", "runs too long", false},
        {"local f = function() while true do end end\nwhile true do pcall(f) end", "runs too long", false},
        {"return node{ ('x'):rep(1e9) }", "not enough memory", false},
        {"os.execute('true')", "attempt to index a nil value (global 'os')", false},
        {"setmetatable({}, { __gc = print })", "no finalisers", false},
        {"\x1bLua", "attempt to load a binary chunk", false},
        {"require 'nothing'", "no file \"prefab/nothing.lua\"", false},
        {"local n = node{ 'a' }\nn[2] = n\nreturn n", ".lua:1: too many nodes in each other", true},
        {"return node{ 'a', from = 'prefab/none' }", ".lua:1: no template \"prefab/none\"", true},
        {"return node{ 'a', from = 'prefab/t13' }", "starts from itself", true},
        {"return node{ 'a',\n node{ 'b', imgae = 'x' } }", ".lua:2: \"imgae\" is no setting and no widget", true},
        {"return node{ 'a', box = { colour = 'ink' } }", ".lua:1: box: \"colour\" means nothing here", true},
        {"return node{ 'a', box = { color = 'inc' } }", "\"color\" should be \"#RRGGBB\"", true},
        {"return node{ 'a', box = { four = { 1, 2 } } }", "\"four\" should be four numbers", true},
        {"return node{ 'a', box = { words = {} } }", "\"words\" should be a text", true},
        {"return node{ 'a', size = { 0/0, 1 } }", "\"size\" should be two numbers", true},
        {"return node{ 'a', anchor = 'upper' }", "no anchor \"upper\"", true},
        {"return node{ 'a', box = { other = 'b/c' } }", "no node \"b/c\" from \"a\"", true},
        {"return node{ 'a', box = { sprite = 'ui_atlas/no/thing' } }", "box: no sprite \"ui_atlas/no/thing\"", true},
        {"return node{ 'a', 'b' }", "a string is no child", true},
    };
    for (auto& c : kCases) {
        // A new one for each case, so that the count below covers this text alone.
        LogLines log;
        Node* n = Make(c.text);
        EXPECT_EQ(n != nullptr, c.stands) << c.text;
        EXPECT_THAT(log.All(), HasSubstr(c.line)) << c.text;
        EXPECT_THAT(log.All(), HasSubstr("prefab/")) << c.text;
        // Exactly one line: a fault must not draw further messages after it.
        EXPECT_EQ(log.Count(), 1u) << log.All();
    }
    // The same engine still makes a sound template after the endless loops and the exhausted
    // memory.
    EXPECT_TRUE(Make("return node{ 'after' }"));
}

TEST_F(TemplateTest, TheCheckFindsWhatAViewAsksForInVain) {
    folder.Write("assets/prefab/view.lua", "return node{ 'view', node{ 'ok_btn' } }");
    folder.Write("assets/prefab/deep/bad.lua", "return");
    folder.Write("assets/prefab/words.lua", "return node{ 'a', node{ 'link', button = true, node{ text = 'Go' } } }");
    // Constructing these enters them in the list that CheckTemplates goes through. "ok_btn" exists
    // and must give no fault; "cancel_btn" and the whole of "prefab/missing" do not.
    ViewPaths asked("prefab/view", {"ok_btn", "cancel_btn"}), none("prefab/missing", {});
    std::vector<std::string> faults = CheckTemplates(engine->GetAssets());
    // The match is exact in number, in any order. The missing template is expected twice, and
    // theme.lua, which returns no node either, must not appear.
    EXPECT_THAT(faults, testing::UnorderedElementsAre(HasSubstr("prefab/deep/bad.lua: returns no node"),
                                                      HasSubstr("nothing takes touches for \"link\""),
                                                      "prefab/view: no node \"cancel_btn\", but its view asks for it",
                                                      HasSubstr("prefab/missing"), HasSubstr("prefab/missing")));
}

}  // namespace
}  // namespace cr
