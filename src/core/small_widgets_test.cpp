/*
 * Checks the shared interface helpers on small node trees: number texts, generated lists, mirrored
 * layouts, shortened texts, drawing modes, dimming and two moving components. A test builds its
 * nodes, calls a helper or tells a message, lets time pass with Frame or Wait where something
 * needs it, and compares what the nodes then report. Tests that change the language remember the
 * old one and put it back last, since it lives in a singleton and not in the test's own nodes.
 */
#include "core/small_widgets.h"

#include <gtest/gtest.h>

#include "core/fit_text.h"
#include "core/localization.h"
#include "core/number_show.h"
#include "core/system_setting.h"
#include "core/transform_helper.h"
#include "core/ui_render_util.h"
#include "core/widget_test.h"
#include "engine/renderer.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {
namespace {

// Digits are cut and not rounded: 999,999 gives 999.9K, not 1000K. A zero decimal is dropped, as
// in 10M. Billions are the largest unit, so bigger numbers get commas in front of the B. INT64_MIN
// is there because its positive counterpart does not fit into int64_t.
TEST(NumberShow, CutsToOneDecimal) {
    struct {
        int64_t number;
        bool showBM, showK;
        const char* text;
    } cases[] = {
        {0, true, true, "0"},
        {999, true, true, "999"},
        {1000, true, true, "1K"},
        {1000, true, false, "1,000"},
        {1000, false, true, "1,000"},
        {1500, true, true, "1.5K"},
        {-2500, true, true, "-2.5K"},
        {999'999, true, true, "999.9K"},
        {1'234'567, true, false, "1.2M"},
        {10'000'000, true, false, "10M"},
        {123'456'789, true, true, "123.4M"},
        {1'999'999'999, true, true, "1.9B"},
        {1'234'567'890'123, true, true, "1,234.5B"},
        {1'002'003, false, false, "1,002,003"},
        {INT64_MIN, false, false, "-9,223,372,036,854,775,808"},
    };
    for (auto& c : cases) EXPECT_EQ(NumberShow::GetShowNumber(c.number, c.showBM, c.showK), c.text);
}

class SmallWidgets : public WidgetTest {};

TEST_F(SmallWidgets, ListsGrowFromTheirFirstChild) {
    Node* list = Node::CreateRect("list", canvas);
    LogLines lines;
    // Without a first child there is nothing to copy rows from; the call logs one line and goes
    // on.
    TransformHelper::GenList(list, 2, nullptr);
    EXPECT_EQ(lines.Count(), 1u);
    Place("row", {5, 6}, {10, 10}, list)->SetActive(false);
    std::string order;
    TransformHelper::GenList<Image>(
        list, 3, [&](int i, Image* image) { order += std::to_string(i) + (image ? "i" : "-"); }, false);
    // The row was hidden when the list was made, yet all three rows come out active, are visited
    // in order and have their Image.
    EXPECT_EQ(order, "0i1i2i");
    EXPECT_EQ(TransformHelper::ActiveCount(list), 3);
    EXPECT_EQ(list->GetChild(2)->GetAnchoredPosition(), Vec2(5, 6));
    TransformHelper::GenList(list, 1, [](int, Node* row) { row->SetLocalScale(2); });
    EXPECT_EQ(TransformHelper::ActiveCount(list), 1);
    // Hidden rows are used again before new ones are made: three rows exist and one is shown, so
    // two calls bring back the others and the third call makes the fourth.
    EXPECT_EQ(TransformHelper::ListAddOne(list), list->GetChild(1));
    TransformHelper::ListAddOne(list);
    Node* fourth = TransformHelper::ListAddOne(list);
    EXPECT_TRUE(fourth && fourth == list->GetChild(3));
    TransformHelper::GenList<Image>(list, 2, nullptr, true);
    // With true as the last argument, surplus rows are removed and not just hidden: four become
    // two.
    EXPECT_EQ(list->GetChildCount(), 2);
    TransformHelper::GenList(list, 0, nullptr);
    EXPECT_EQ(TransformHelper::ActiveCount(list), 0);
}

TEST_F(SmallWidgets, ForeignNamesStandAtTheirPicture) {
    Node* row = Place("row", {0, 0}, {600, 50});
    Node* name = Node::CreateRect("name", row, {200, 40});
    name->SetAnchoredPosition({-100, 0});
    auto* text = name->Add<Text>();
    text->SetText("Omar");
    text->SetAlign(eTextAlign::eStart);
    row->Add<Mirrored>();
    const std::string before = SystemSetting::Instance()->Language();
    for (const char* language : {"urd", "eng", "urd"}) {
        SystemSetting::Instance()->SetLanguage(language);
        Frame();
        const bool isUrdu = Mirrored::IsRightToLeft();
        EXPECT_EQ(name->GetAnchoredPosition().x, isUrdu ? 100 : -100);
        // The box is 200 wide, so its edges lie at -100 and 100. In Urdu the lines start at the
        // right edge, but the Latin name still reads from the left, so it is the caret after its
        // fourth letter that touches 100.
        EXPECT_NEAR(text->GetCaret(isUrdu ? 4 : 0).x, isUrdu ? 100 : -100, 1) << language;
        // A copy must take over the alignment as well as the place.
        EXPECT_NEAR(name->Clone()->Get<Text>()->GetCaret(isUrdu ? 4 : 0).x, isUrdu ? 100 : -100, 1) << language;
    }
    SystemSetting::Instance()->SetLanguage(before);
}

TEST_F(SmallWidgets, NothingIsMirroredTwiceOrNever) {
    const std::string before = SystemSetting::Instance()->Language();
    SystemSetting::Instance()->SetLanguage("urd");
    Node* page = Place("page", {0, 0}, {600, 50});
    Node* first = Node::CreateRect("first", page);
    first->SetAnchoredPosition({-100, 0});
    page->Add<Mirrored>();
    // Joins after the page was mirrored, so only OnChildrenChanged can move it.
    Node* late = Place("late", {-100, 0}, {10, 10});
    late->SetParent(page, false);
    Node* both = Place("both", {-100, 0}, {10, 10});
    // Changes sides by itself before it joins the page; the page must not turn it back.
    both->Add<ChangesSide>();
    both->SetParent(page, false);
    Node* hidden = page->Clone(canvas);
    hidden->SetActive(false);
    // Five ways to come under a mirrored page: there from the start, added later, already turned,
    // copied within the page, and copied along with a page that is then hidden.
    const Node* all[] = {first, late, both, first->Clone(page), hidden->GetChild(0)};
    // The first round sets the language that already holds, so it checks the places as they were
    // made. The next two go to English and back.
    for (auto [language, x] : {std::pair("urd", 100), std::pair("eng", -100), std::pair("urd", 100)}) {
        SystemSetting::Instance()->SetLanguage(language);
        for (const Node* n : all) {
            EXPECT_EQ(n->GetAnchoredPosition().x, x) << n->GetName() << " in " << language;
            // Place undoes the mirroring: 100 in Urdu and -100 in English both give the template's
            // -100.
            EXPECT_EQ(Mirrored::Place(n, n->GetAnchoredPosition()).x, -100) << n->GetName() << " in " << language;
        }
    }
    SystemSetting::Instance()->SetLanguage(before);
}

TEST_F(SmallWidgets, ABarFillsFromWhereLinesBegin) {
    Node* bar = Place("bar", {0, 0}, {100, 20});
    Node* fill = Node::CreateRect("fill", bar);
    fill->Stretch();
    auto* slider = bar->Add<Slider>();
    slider->SetParts(fill, nullptr);
    bar->Add<Mirrored>();
    const std::string before = SystemSetting::Instance()->Language();
    float value = 0;
    for (const char* language : {"urd", "eng", "urd"}) {
        SystemSetting::Instance()->SetLanguage(language);
        slider->SetValue(value += .25f);
        // The rounds use 0.25, 0.5 and 0.75. In Urdu a quarter fills 0.75 to 1, in English a half
        // fills 0 to 0.5, and in Urdu again three quarters fill 0.25 to 1.
        const float from = Mirrored::IsRightToLeft() ? 1 - value : 0;
        EXPECT_EQ(fill->GetAnchorMin().x, from) << language;
        EXPECT_EQ(fill->GetAnchorMax().x, from + value) << language;
    }
    SystemSetting::Instance()->SetLanguage(before);
}

TEST_F(SmallWidgets, ALongNameIsCutToItsWidth) {
    auto* text = Node::CreateRect("text", canvas, {120, 30})->Add<Text>();
    TextHelper::SetDetailToSimplify(text, "Asha", -1, "..");
    EXPECT_EQ(text->GetText(), "Asha");
    TextHelper::SetDetailToSimplify(text, "Maharajadhiraja of the long name", -1, "..");
    const std::string cut = text->GetText();
    EXPECT_TRUE(cut.starts_with("Maha") && cut.ends_with("..")) << cut;
    // The two dots are taken off before measuring: the box's width of 120 limits the letters
    // alone, with one unit of tolerance.
    EXPECT_LE(Text::Measure(cut.substr(0, cut.size() - 2), text->GetStyle()).x, 121);
    // A limit of 0 leaves no letter, but the dots still come.
    TextHelper::SetDetailToSimplify(text, "Maharajadhiraja", 0, "..");
    EXPECT_EQ(text->GetText(), "..");
}

TEST_F(SmallWidgets, WhatOthersSendStaysShort) {
    auto* text = Node::CreateRect("text", canvas, {200, 60})->Add<Text>();
    // Several code points joined into one visible sign; the limit counts it as one, and a cut must
    // not split it.
    const std::string family = "👨‍👩‍👧";
    // A run of breaks at the start vanishes, and later ones become a single space. Broken UTF-8
    // turns into the replacement character, and marks that change the writing direction are
    // dropped.
    struct {
        std::string sent;
        size_t most;
        std::string shown;
    } cases[] = {
        {"hello", 5, "hello"},
        {"hello", 4, "hell"},
        {"\n\r\nAsha\t\n\u2028of\u0085 the hills\n", 40, "Asha of  the hills "},
        {"क्षिक्षि", 1, "क्षि"},
        {family + family + family, 2, family + family},
        {std::string(20000, '\n'), 10, ""},
        {"a\xffz", 3, "a\uFFFDz"},
        {"\u202Eevil\u2066 Asha\u2069", 40, "evil Asha"},
        {"", 3, ""},
        {"x", 0, ""},
    };
    for (auto& c : cases) EXPECT_EQ(OneLine(c.sent, c.most), c.shown) << c.sent.substr(0, 40);
    // One visible sign is enough to keep a name unchanged, even with invisible ones before it. An
    // empty name stays empty.
    for (const char* name : {"Asha", "अ", "♥", "\u200b\u3164x", ""}) EXPECT_EQ(PlayerName(name, 20), name);
    for (const char* name : {" ", "\u3164", "\u200b\u200d", "\u2800 \u00ad", "\u0301", "\U000E0041", "\ufe0f"})
        EXPECT_EQ(PlayerName(name, 20), Localization::GetStr("NAMELESS")) << name;
    std::string tower = "o";
    // Ten thousand accents on one letter still count as one sign, so the limit of 10 alone would
    // let about 20,000 bytes through; the length in bytes has to be bounded too.
    for (int i = 0; i < 10000; ++i) tower += "\u0301";
    EXPECT_LT(OneLine("ab" + tower, 10).size(), 1000u);

    for (auto& words : {std::string(20000, 'w'), std::string(20000, '\n') + "end"}) {
        SetFitting(text, words, 20);
        // Type does not shrink below 14; what still does not fit is cut from the text.
        EXPECT_EQ(text->GetStyle().size, 14);
        EXPECT_LT(text->GetText().size(), 5000u);
    }
    // The largest type that fits.
    SetFitting(text, "A few words for a box that holds two or three lines of them", 30);
    const float size = text->GetStyle().size;
    EXPECT_TRUE(size > 14 && size < 30) << size;
    EXPECT_LE(text->GetPreferred(200).y, 60);
    // Two units more overflow the height of 60, so the size found lies less than two below the
    // limit.
    text->SetSize(size + 2);
    EXPECT_GT(text->GetPreferred(200).y, 60);
}

TEST_F(SmallWidgets, ModesOfDrawingComeAndGoByThemselves) {
    Node* seat = Place("seat", {0, 0});
    auto* head = Place("head", {0, 0}, {10, 10}, seat)->Get<Image>();
    head->GetNode()->SetActive(false);
    head->SetTint(Color::Hex(0x336699));
    UIRenderUtil::ChangeAll(seat, UIRenderUtil::eMulColor, true);
    // Asking twice must not darken twice: the tint below is halved, not quartered. The head is
    // hidden all the while, so the modes reach inactive nodes too.
    UIRenderUtil::ChangeAll(seat, UIRenderUtil::eMulColor, true);
    UIRenderUtil::GrayAll(seat, true);
    UIRenderUtil::HighLightAll(seat, true);
    EXPECT_EQ(UIRenderUtil::GetCurrentInfo(head), 7);
    EXPECT_EQ(head->GetTint(), Color::Hex(0x336699) * (Color{.5f, .5f, .5f, 1}));
    UIRenderUtil::GrayAll(seat, false);
    // Without grey 7 becomes 6: its bit is 1, and the rest stays.
    EXPECT_EQ(UIRenderUtil::GetCurrentInfo(head), 6);
    // Copied while darkened. The copy must find its way back to the full tint too, not take the
    // halved one for its own.
    auto* copy = seat->Clone(canvas)->Find<Image>("head");
    for (auto* image : {copy, head}) {
        UIRenderUtil::ChangeAll(image->GetNode(), UIRenderUtil::eMulColor, false);
        EXPECT_EQ(image->GetTint(), Color::Hex(0x336699));
        EXPECT_EQ(UIRenderUtil::GetCurrentInfo(image), UIRenderUtil::eNoControl);
    }
    LogLines lines;
    UIRenderUtil::GrayAll(nullptr, true);
    EXPECT_EQ(lines.All(), "hight light transform is null!!!\n");
}

TEST_F(SmallWidgets, APanelKeepsWhatWasGreyInsideIt) {
    Node *panel = Place("panel", {0, 0}), *off = Place("off", {0, 0}, {10, 10}, panel),
         *on = Place("on", {0, 0}, {10, 10}, panel);
    auto look = [&] {
        std::string text;
        for (Node* n : {panel, off, on}) text += n->Get<Image>()->IsGrey() ? 'x' : '-';
        return text;
    };
    UIRenderUtil::GrayAll(off, true);
    UIRenderUtil::GrayAll(panel, true);
    EXPECT_EQ(look(), "xxx");
    // Both children change their own state while the panel's grey covers them, and nothing is to
    // be seen of it yet.
    UIRenderUtil::GrayAll(on, true);  // disabled meanwhile
    UIRenderUtil::GrayAll(off, false);
    EXPECT_EQ(look(), "xxx");
    UIRenderUtil::GrayAll(panel, false);
    // Once the panel lets go, each child shows its own latest state: off was released, on was made
    // grey.
    EXPECT_EQ(look(), "--x");
}

TEST_F(SmallWidgets, TheInterfaceDarkensAndBrightensFromWhereItIs) {
    Node* n = Node::Create("UGUI");
    // Each node becomes the parent of the next, so n ends as the innermost one, firstPlan.
    for (auto name : {"Root", "backImag", "firstPlan"}) n = Node::CreateRect(name, n);
    auto* plane = n->Add<Image>();
    plane->SetColor(Color::Clear());
    n->SetActive(false);
    auto dimming = [&] { return engine->GetRenderer().GetDimming().r; };
    // Made on first use, so it has to exist before the message is told, or nobody would hear it.
    UIRenderUtil::Instance();
    Tell(eMsg::eUIBacking, true);
    Wait(.15);
    const float half = dimming();
    EXPECT_TRUE(half < 1 && half > .55f && n->IsActive()) << half;
    Tell(eMsg::eUIBacking, false);
    Frame();
    // Turning back starts from the present value. A jump to the full 0.55 first would leave the
    // screen darker than half after one frame.
    EXPECT_GT(dimming(), half);
    Wait(.4);
    EXPECT_EQ(dimming(), 1);
    EXPECT_FALSE(n->IsActive());
    Tell(eMsg::eUIBacking, true);
    Wait(.4);
    EXPECT_FLOAT_EQ(dimming(), .55f);
    EXPECT_FLOAT_EQ(plane->GetColor().a, .59f);
    SingleBase::ReleaseAll();  // a log-out in the middle of the tutorial
    EXPECT_EQ(dimming(), 1);
    EXPECT_FALSE(n->IsActive());
}

TEST_F(SmallWidgets, AShineSweepsUntilItsObjectIsHidden) {
    Node* n = Place("shine", {0, 0});
    // Switched off while the fields are set, so that the sweep begins with these values.
    n->SetActive(false);
    auto* flash = n->Add<UIFlash>();
    flash->posBegin = {-50, 0, 0};
    flash->posEnd = {50, 0, 0};
    flash->mTime = .4f;
    flash->endWaitTime = .6f;
    n->SetActive(true);
    for (int loop = 0; loop < 3; ++loop) {
        Wait(.2);
        // One round lasts a second, 0.4 of sweep and 0.6 of rest. After 0.2 the way from -50 to 50
        // is half done; after 0.6 it rests at 50.
        EXPECT_NEAR(n->GetLocalPosition().x, 0, 12) << loop;
        Wait(.4);
        EXPECT_EQ(n->GetLocalPosition().x, 50) << loop;
        Wait(.4);
    }
    Wait(.2);
    n->SetActive(false);
    // Hiding in the middle of a sweep puts the object back to its beginning.
    EXPECT_EQ(n->GetLocalPosition().x, -50);
}

TEST_F(SmallWidgets, TurnsAHundredDegreesASecond) {
    Node* n = Place("coin", {0, 0});
    n->SetLocalEuler({10, 20, 0});
    n->Add<Rotate>();
    Wait(3);
    // 20 degrees and three seconds at 100 make 320, still below a full turn. The tilt of 10 about
    // x stays, as the speed has no part there.
    EXPECT_NEAR(n->GetLocalEuler().y, 320, .1);
    EXPECT_EQ(n->GetLocalEuler().x, 10);
}

}  // namespace
}  // namespace cr
