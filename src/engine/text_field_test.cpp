/*
 * Drives a text field as a player would, through the engine's input, and checks the stored text,
 * the shown text and the calls to its handlers. The fixture builds a field with a label and a
 * hint, focuses it and swaps the platform's device for one whose clipboard is a plain string. Type
 * and Press each run one frame after their input, so what a test reads next is settled. Places are
 * in the label's own space, 280 wide around 0.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/input.h"
#include "engine/platform.h"
#include "engine/widgets.h"

namespace cr {
namespace {

/// The desktop's answers, but for the clipboard.
struct Clipboard : IDevice {
    explicit Clipboard(IDevice& d) : desktop(d) {}
    IDevice& desktop;
    // Tests read and write this directly, so the desktop's real clipboard is neither used nor
    // changed.
    std::string text;
    std::string GetId() override { return desktop.GetId(); }
    std::string GetModel() override { return desktop.GetModel(); }
    std::string GetSystem() override { return desktop.GetSystem(); }
    std::string GetCountry() override { return desktop.GetCountry(); }
    std::string GetLanguage() override { return desktop.GetLanguage(); }
    int GetProcessorCount() override { return desktop.GetProcessorCount(); }
    std::string GetClipboard() override { return text; }
    void SetClipboard(const std::string& t) override { text = t; }
    void OpenAddress(const std::string& url) override { desktop.OpenAddress(url); }
    void Vibrate(int ms) override { desktop.Vibrate(ms); }
    void GetPushToken(Delegate<void(std::string)> then) override { desktop.GetPushToken(then); }
};

class TextFieldTest : public testing::Test {
protected:
    // The engine is declared before the clipboard and so exists first; the desktop's device is
    // taken before Set replaces it.
    TextFieldTest() : clipboard(*Platform::Get().device) {
        former = Platform::Get();
        Platform p;
        p.device = &clipboard;
        Platform::Set(p);
        Node* box = Node::CreateRect("field", nullptr, {300, 50});
        shown = Node::CreateRect("text", box, {280, 40})->Add<Text>();
        // At the start a left-to-right line rests at -140, which the scrolling test counts on.
        shown->SetAlign(eTextAlign::eStart);
        hint = Node::CreateRect("hint", box, {280, 40})->Add<Text>();
        field = box->Add<TextField>();
        field->SetParts(shown, hint);
        field->onChange.Add([this](const std::string&) { ++changes; });
        field->onEnd.Add([this](const std::string& t) { ended.push_back(t); });
        field->Focus();
    }
    // The body runs before the members are destroyed, so the platform never points to a clipboard
    // that is gone.
    ~TextFieldTest() override { Platform::Set(former); }

    // The whole string arrives as one input and so makes at most one change, however long it is.
    void Type(const std::string& t) {
        engine.GetInput().Text(t);
        engine.Frame(.03);
    }
    void Press(std::initializer_list<int> keys, bool shift = false, bool control = false) {
        for (int k : keys) {
            engine.GetInput().KeyDown(k, shift, control);
            engine.GetInput().KeyUp(k);
        }
        engine.Frame(.03);
    }
    const std::string& Shown() { return shown->GetText(); }

    Engine engine;
    Clipboard clipboard;
    Platform former;
    TextField* field;
    Text *shown, *hint;
    int changes = 0;
    std::vector<std::string> ended;
};

TEST_F(TextFieldTest, EditsAndEnds) {
    EXPECT_TRUE(hint->GetNode()->IsActive());
    Type("Hallo");
    EXPECT_FALSE(hint->GetNode()->IsActive());
    Press({eKeyLeft, eKeyLeft, eKeyLeft, eKeyBackspace});
    Type("e");
    // "Hallo" became "Hllo" and then "Hello"; now the last and the first letter go. With the
    // typing that makes five changes.
    Press({eKeyEnd, eKeyBackspace, eKeyHome, eKeyDelete});
    EXPECT_EQ(field->GetText(), "ell");
    EXPECT_EQ(changes, 5);
    Press({eKeyEnter});
    EXPECT_FALSE(field->IsFocused());
    EXPECT_EQ(ended, std::vector<std::string>{"ell"});
    // Enter has given up the focus, so this reaches no field.
    Type("x");
    EXPECT_EQ(field->GetText(), "ell");
    EXPECT_EQ(shown->GetNode()->GetChildCount(), 0);  // no caret left behind
}

TEST_F(TextFieldTest, SelectsAndUsesTheClipboard) {
    Type("one two");
    // Three steps back from byte 7 to 4 select "two", the anchor staying at the end.
    Press({eKeyLeft, eKeyLeft, eKeyLeft}, true);
    Press({eKeyX}, false, true);
    EXPECT_EQ(clipboard.text, "two");
    Press({eKeyHome});
    Press({eKeyV}, false, true);
    EXPECT_EQ(field->GetText(), "twoone ");
    Press({eKeyA}, false, true);
    clipboard.text = "line\nand \xFF\x01line";
    Press({eKeyV}, false, true);
    // The line break became a space, the invalid byte a replacement mark, and the control
    // character was dropped.
    EXPECT_EQ(field->GetText(), "line and \uFFFDline");

    field->content = TextField::ePassword;
    field->SetText("geheim");
    EXPECT_EQ(Shown(), "••••••");
    Press({eKeyA}, false, true);
    clipboard.text = "";
    // Neither copies a password, and cutting must leave it whole as well.
    Press({eKeyC, eKeyX}, false, true);
    EXPECT_EQ(clipboard.text, "");
    EXPECT_EQ(field->GetText(), "geheim");
}

// Each case runs twice, typed and through SetText, as both must keep to the same limits. A limit
// of 0 means none.
TEST_F(TextFieldTest, KeepsToItsLimits) {
    struct {
        TextField::eContent content;
        int most;
        const char *typed, *kept;
    } cases[] = {
        {TextField::eAny, 3, "abcd", "abc"},
        {TextField::eAny, 2, "क्षत्रिय", "क्षत्रि"},
        {TextField::eInteger, 0, "-1-2.3a", "-123"},
        {TextField::eDecimal, 0, "1.2.3", "1.23"},
        {TextField::eInteger, 0, "-१২૩۴٥", "-12345"},  // as the keyboards of our languages type them
        {TextField::eCode, 0, "क-१২ ৩", "क-12 3"},
        {TextField::eAny, 0, "१২૩۴٥", "१২૩۴٥"},
        {TextField::eName, 0, "  Mohan  Das ", "Mohan Das "},
        {TextField::ePassword, 4, "secret", "secr"},
    };
    for (auto& c : cases) {
        // Emptied first, so that nothing left from the last case limits what the next may insert.
        field->SetText("");
        field->content = c.content;
        field->mostCharacters = c.most;
        Type(c.typed);
        EXPECT_EQ(field->GetText(), c.kept);
        field->SetText("");
        field->SetText(c.typed);
        EXPECT_EQ(field->GetText(), c.kept);
    }
}

TEST_F(TextFieldTest, Composition) {
    Type("ab");
    Press({eKeyLeft});
    engine.GetInput().Composition("ni", 2);
    engine.Frame(.03);
    // The composed letters show at the cursor, between "a" and "b", while the field's own text
    // stays without them.
    EXPECT_EQ(Shown(), "anib");
    EXPECT_EQ(field->GetText(), "ab");
    Press({eKeyBackspace});  // the input method's own
    EXPECT_EQ(field->GetText(), "ab");
    Type("你");
    EXPECT_EQ(Shown(), "a你b");
    EXPECT_EQ(field->GetText(), "a你b");
}

TEST_F(TextFieldTest, Scripts) {
    Type("سلام");
    // From byte 8 the cursor goes back to 6, and the two-byte letter before it is deleted.
    Press({eKeyRight, eKeyBackspace});  // right is back towards the start
    EXPECT_EQ(field->GetText(), "سلم");
    field->SetText("");
    Type("कि");
    Press({eKeyBackspace});
    EXPECT_EQ(field->GetText(), "क");
    field->SetText("");
    Type("👨‍👩‍👧");
    // Joined emoji are outside the scripts taken back by parts, so one key removes the whole
    // family.
    Press({eKeyBackspace});
    EXPECT_EQ(field->GetText(), "");
}

TEST_F(TextFieldTest, ALongLineFollowsTheCaret) {
    Type("A text much longer than its little field can ever show");
    auto caretAt = [&](int byte) { return shown->GetNode()->GetAnchoredPosition().x + shown->GetCaret(byte).x; };
    // The right edge is at 140, less 2 for the caret's width.
    EXPECT_NEAR(caretAt(int(field->GetText().size())), 138, 1);
    Press({eKeyHome});
    EXPECT_NEAR(caretAt(0), -140, 1);
    Press({eKeyEnd, eKeyEnter});
    // End scrolls the line away, and losing the focus brings its beginning back.
    EXPECT_NEAR(caretAt(0), -140, 1);
}

TEST_F(TextFieldTest, HandlersMayDoAnything) {
    field->onChange.Add([this](const std::string& t) {
        if (t == "a") field->SetText("b");
        // Destroys the field from inside its own handler, which works because OnTextInput touches
        // no member after calling onChange.
        if (t == "bx") field->GetNode()->Destroy();
    });
    Type("a");
    EXPECT_EQ(field->GetText(), "b");
    Type("x");
    EXPECT_EQ(engine.GetInput().GetFocus(), nullptr);
    Type("y");
}

}  // namespace
}  // namespace cr
