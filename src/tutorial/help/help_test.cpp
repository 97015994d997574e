/*
 * Tests the help centre, the rating and the content of the rules. Most tests click through the
 * views and look at what is shown or sent to the server. The last two read the rules' template and
 * the language files, and compare the pictures with the code that judges hands, and the
 * translations with the English text. RatingTest builds on HelpTest, whose constructor registers
 * the views.
 */
#include "tutorial/help/help.h"

#include <gmock/gmock.h>

#include <regex>

#include "cards/cards_in_text.h"
#include "engine/assets.h"
#include "games/malay/rules/malay_game.h"
#include "lobby/entry_rig.h"
#include "lobby/fake_table.h"
#include "lobby/help_pages.h"
#include "rummy/cards/meld_rules.h"
#include "standin/patti_hand.h"
#include "standin/texas_hand.h"
#include "tutorial/help/feedback.h"

namespace cr {
namespace {

using enum eMsgId;

class HelpTest : public EntryRig {
protected:
    static constexpr const char *kTabs = "help_view/help0/normalNode_tr/", *kPages = "help_view/help1/contentNode_tr/";
    HelpTest() { RegistHelp(); }
    // Joins the numbers of all rules pages that are shown, so one comparison proves both which
    // page is open and that it is the only one: pages 1 and 6 together would give "16".
    static std::string GetRules() {
        std::string shown;
        for (int i = 0; i < 8; ++i)
            if (IsShown(fmt::format("{}rules_tr/rulesContent_tr/view/content/content_{}", kPages, i)))
                shown += std::to_string(i);
        return shown;
    }
    // From 0, as at a table, to 4, as in the lobby.
    static int CountTabs() {
        int count = 0;
        for (const char* tab : {"rules_tr", "video_tr", "report_tr", "lessons_tr"})
            count += IsShown(kTabs + std::string(tab));
        return count;
    }
    static void Open() { UIManager::Instance()->OpenView("help_view"); }
    static void Close() { UIManager::Instance()->CloseView("help_view"); }
};

TEST_F(HelpTest, ATableShowsItsOwnRulesAlone) {
    for (auto page : {eRulesPage::eRummy13, eRulesPage::eRummy500, eRulesPage::eTeenPatti, eRulesPage::eGin,
                      eRulesPage::eRedBlack, eRulesPage::eTexas, eRulesPage::eMalay}) {
        OpenRules(page);
        // A page's enum value is also the number of its content node.
        EXPECT_EQ(GetRules(), std::to_string(static_cast<int>(page)));
        EXPECT_EQ(CountTabs(), 0);
        // Hidden, not closed: even so, the next opening has to show the lobby's form and not the
        // table's.
        UIManager::Instance()->HideView("help_view");
        Open();
        EXPECT_EQ(GetRules(), "7") << "the lobby's first page again";
        EXPECT_EQ(CountTabs(), 4);
        Close();
        Wait(0.1);
    }
}

/// Nothing there leads away from the table, also after a result has covered it.
TEST_F(HelpTest, ATablesRulesStayAlone) {
    FakeTable table;
    table = true;
    OpenRules(eRulesPage::eRummy500);
    UIManager::Instance()->OpenView("lobby_view_v2");
    // Proves that the lobby really covered the rules; without that, the checks after it would show
    // nothing.
    ASSERT_FALSE(IsShown(kPages + std::string("rules_tr")));
    UIManager::Instance()->CloseView("lobby_view_v2");
    EXPECT_EQ(GetRules(), "1");
    EXPECT_EQ(CountTabs(), 0);
}

TEST_F(HelpTest, OnePageAtATime) {
    Open();
    Wait(0.5);
    Click("rules6");
    EXPECT_EQ(GetRules(), "6");
    Click("normalNode_tr/lessons_tr");
    EXPECT_FALSE(IsShown(kPages + std::string("rules_tr")));
    EXPECT_TRUE(IsShown(kPages + std::string("lessons_tr/pages_tr/_MalayRyCard_tr")));
    // Another lesson's tab must put the first lesson's page away.
    Click("_13CardTab_tr");
    EXPECT_FALSE(IsShown(kPages + std::string("lessons_tr/pages_tr/_MalayRyCard_tr")));
    Close();
    Wait(0.1);
    // Opened anew after a close, so what shows here was remembered outside the visit before.
    OpenLessons();
    Wait(0.5);
    EXPECT_TRUE(IsShown(kPages + std::string("lessons_tr/pages_tr/_13Card_tr"))) << "the lesson chosen last";
    // The choice outlives the view, and the check after this test's first opening expects this
    // lesson, so it is chosen again before leaving.
    Click("_MalayRyCardTab_tr");
    Close();
}

TEST_F(HelpTest, ALetterIsSentOnceAndCleared) {
    Open();
    Click("normalNode_tr/report_tr");
    // The field is still empty: this click must send nothing, or the message read below wouldn't
    // be the long one.
    Click("sendFeedbackBtn_tr");
    Click("feedBackInputField_tr");
    // Longer than a letter may be: of 600 characters 512 are sent.
    player.Do("type " + std::string(600, 'x'));
    Click("sendFeedbackBtn_tr");
    // A second click before the server has answered; the check for further letters at the end
    // covers it, too.
    Click("sendFeedbackBtn_tr");
    EXPECT_EQ(Next<gin::role::ReportBug>(CMD_C2S_ROLE_REPORT_BUG).text(), std::string(512, 'x'));
    Say(CMD_S2C_ROLE_REPORT_BUG, gin::common::EmptyMessage());
    EXPECT_EQ(player.Do("wait text \"" + Localization::GetStr("TIPS_FEEDBACK_1") + "\""), "ok");
    // The answer has emptied the field, so there is nothing left to send.
    Click("sendFeedbackBtn_tr");
    EXPECT_THAT(Asked<gin::role::ReportBug>(CMD_C2S_ROLE_REPORT_BUG), testing::IsEmpty());
    Close();
}

// --- The rating

class RatingTest : public HelpTest {
protected:
    // Makes the model, which has to be listening before IsAsked sends eLobbyCreate.
    RatingTest() { FeedBackModel::Instance(); }
    static void Play(int won, int lost) {
        Lobby().GetPlayer().set_win(won);
        Lobby().GetPlayer().set_lost(lost);
    }
    // Each call counts as a visit to the lobby, so the first one in a test finds the model's count
    // at 0 and gets no question.
    bool IsAsked() {
        Tell(eMsg::eLobbyCreate);
        Wait(1);
        return IsOpen("feedback_view");
    }
};

TEST_F(RatingTest, ComesOnceThePlayerKnowsTheRoom) {
    Play(3, 2);
    EXPECT_FALSE(IsAsked()) << "the first visit";
    Play(0, 1);
    EXPECT_FALSE(IsAsked()) << "one game";
    Play(1, 1);
    // Closing the page is no answer, so the second lobby asks again, and no rating has been sent
    // by the end.
    for (int lobby = 0; lobby < 2; ++lobby) {
        EXPECT_TRUE(IsAsked()) << "until he answers";
        Click("feedback_view/ViewNode_tr/btnClose_tr");
        Wait(1);
    }
    EXPECT_THAT(Asked<gin::role::C2SStar>(CMD_C2S_ROLE_STAR), testing::IsEmpty());
}

TEST_F(RatingTest, TheLastStarCounts) {
    Play(5, 0);
    // Uses up the first visit, at which nothing is asked.
    IsAsked();
    ASSERT_TRUE(IsAsked());
    // The button is still disabled. If it sent, the rating read below would have 0 stars instead
    // of 3.
    Click("btnOk_tr");  // no star yet
    Click("star_back5_tr");
    Click("star_back3_tr");
    std::string lit;
    for (int i = 1; i <= 5; ++i)
        lit += IsShown(fmt::format("feedback_view/ViewNode_tr/stars/star_back{0}_tr/star{0}_img", i)) ? '*' : '-';
    EXPECT_EQ(lit, "***--");
    Click("btnOk_tr");
    const auto rating = Next<gin::role::C2SStar>(CMD_C2S_ROLE_STAR);
    EXPECT_EQ(rating.star(), 3);
    // The words are set even when the player typed none.
    EXPECT_TRUE(rating.has_msg());
    Say(CMD_S2C_ROLE_STAR, gin::common::EmptyMessage());
    Wait(1);
    // Enough games are played and it isn't the first visit, so only the player's comment mark can
    // keep the question away now.
    EXPECT_FALSE(IsAsked());
}

// --- What the rules say

struct RowOfCards {
    std::string game, cards, key;  ///< no game: several rummies show it
};
/// In the template's order.
std::vector<RowOfCards> GetPictures(Engine& engine) {
    const std::string text = engine.GetAssets().GetBytes("prefab/shared/rules_pages.lua").value_or("");
    // Matches either a page's head, with the game's name in group 1, or a picture, with its cards
    // in group 2 and its text key in group 3. A card ends in one of the suit letters c, d, h, s,
    // perhaps with a plus; a star stands alone.
    const std::regex pageOrPicture(R"re(\{ \d+, "(\w+)"|\{ "((?: ?(?:\w+[cdhs]\+?|\*))+)", "(\w+)")re");
    std::vector<RowOfCards> all;
    std::string game;
    // A head sets the game for all pictures up to the next head; those before the first have none.
    // Pictures of a single card have no space in them and are left out.
    for (std::sregex_iterator i(text.begin(), text.end(), pageOrPicture), end; i != end; ++i)
        if ((*i)[1].matched)
            game = (*i)[1];
        else if ((*i)[2].str().find(' ') != std::string::npos)
            all.push_back({game, (*i)[2], (*i)[3]});
    return all;
}

// Rummy pictures must be valid melds of the kind their key names. Poker-like hands must come in
// falling order.
TEST_F(HelpTest, PicturesFollowTheRules) {
    const std::set<std::string> rummies{"", "rummy13", "gin", "rummy500", "malay"}, patti{"teenpatti", "redblack"};
    int melds = 0, hands = 0;
    uint64_t last = 0;
    for (auto& [game, cards, key] : GetPictures(*engine)) {
        SCOPED_TRACE(key + ": " + cards);
        if (key == "HELP_13_JOKER") continue;
        const auto row = Row(cards);
        if (rummies.contains(game)) {
            ++melds;
            const MeldKind kind = GinJokerInfinite().Calc(Hand(cards));
            EXPECT_TRUE(kind.isValid());
            // The key itself says what is expected: one with SET in it must show a set, any other
            // must not.
            EXPECT_EQ(kind.mIsSet, key.find("SET") != key.npos);
            // A run has to be pure unless a joker, written as a star, is among its cards.
            EXPECT_TRUE(kind.mIsPure || cards.find('*') != cards.npos || kind.mIsSet);
            if (key == "HELP_MALAY_BOOM") {
                EXPECT_EQ(MalayGame::GetBoom(row), 1);
            }
            continue;
        }
        const bool isPatti = patti.contains(game);
        if (!isPatti && game != "texas") continue;  // its own tests know its rules
        ++hands;
        // Both games are brought to one number for the kind of hand, higher being better; for
        // Texas it is the top byte of the score.
        const uint64_t kind =
            isPatti ? static_cast<uint64_t>(standin::PattiHand(row).type) : standin::FindBest(row).score >> 56;
        const bool isBest = kind == (isPatti ? static_cast<uint64_t>(standin::PattiHand::eSet) : 10u);
        // The best kind starts a list anew, and each later one must be exactly one lower: after 10
        // comes 9, then 8. A kind left out or shown twice fails.
        EXPECT_TRUE(isBest || kind + 1 == last) << "the hands are told from the best to the worst";
        last = kind;
    }
    // The counts guard against a pattern that finds too little, with which the loop would pass
    // unchecked. Ten hands are from Texas, six from each of the two patti games.
    EXPECT_GE(melds, 9);
    EXPECT_EQ(hands, 10 + 6 + 6);
}

// Translations may put the figures in another order, but must have the same ones equally often: "3
// of 13" and "13, 3" both give 3 and 13.
TEST_F(HelpTest, AllLanguagesTellTheSameFigures) {
    const std::string english = engine->GetAssets().GetBytes("lua_table/language_eng/help.txt").value_or("");
    auto getFigures = [](std::string text) {
        std::multiset<std::string> all;
        // Only the digits 0 to 9 match, so a figure written in a script's own numerals counts as
        // missing.
        const std::regex figure(R"(\d+)");
        for (std::sregex_iterator i(text.begin(), text.end(), figure), end; i != end; ++i) all.insert(i->str());
        return all;
    };
    std::map<std::string, std::multiset<std::string>> figures;
    // Takes the text up to the last quote on the line, so quotes within it do no harm.
    const std::regex entry(R"re((\w+) = "([^\n]*)")re");
    for (std::sregex_iterator i(english.begin(), english.end(), entry), end; i != end; ++i)
        figures[(*i)[1]] = getFigures((*i)[2]);
    // An unreadable file would leave the map empty, and the loops would compare nothing.
    EXPECT_GT(figures.size(), 50u);
    for (const char* language : {"chn", "hin", "guj", "mar", "ban", "urd"}) {
        ASSERT_TRUE(Localization::ChangeLanguage(language));
        for (auto& [key, told] : figures)
            EXPECT_EQ(getFigures(Localization::GetStr(key)), told) << language << " " << key;
    }
    // The language is shared state; later tests look up their words in it.
    Localization::ChangeLanguage("eng");
}

}  // namespace
}  // namespace cr
