/*
 * Plays a game's tutorial from the same files that the client ships: the steps come from a
 * lesson's config, the words from the language's table. Play goes through the steps in order,
 * waits until the words of each are on the screen, and lets Act do what the step asks. Act gets
 * its targets from GetTargets, which finds cards by their pictures in the tree that the player's
 * client prints. Nothing is kept between steps, so positions are read anew for each.
 */
#pragma once
#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>

namespace cr {

// steps is a file name without folder and ending; hand is the node under which the own cards are
// looked up.
struct LessonPath {
    const char *name, *steps, *tile, *hand;
};
inline constexpr LessonPath kLessons[] = {
    {"Rummy13", "_13CardTutorial_config", "lobbyItem_13Card(Clone)", "CardPos_tr"},
    {"Gin", "_GinTutorial_config", "lobbyItem_gin(Clone)", "CardPos_tr"},
    {"Rummy500", "_Ry500Tutorial_config", "lobbyItem_persian(Clone)", "HandCards_tr"},
    {"Malay", "_MalayRyTutorial_config", "lobbyItem_malay4(Clone)", "handCardsArea_tr"},
};

/// Plays a lesson as its steps tell a beginner to, at the real table.
template <class Player>
struct Pupil {
    using Json = nlohmann::json;

    // Both are references, so the player and the lesson must outlive the pupil.
    Player& player;
    const LessonPath& lesson;
    std::string language = "eng";  ///< of the texts' folder

    // --- What the beginner reads

    static std::string ReadFile(const std::string& path) {
        // A file that cannot be opened reads as empty text, on which the parsing in GetSteps
        // throws.
        std::ifstream in(path);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    Json GetSteps() const {
        return Json::parse(ReadFile(std::string("assets/config/") + lesson.steps + ".txt")).at("guideLocalDatas");
    }
    /// Up to the player's name.
    std::string GetWords(const Json& step) const {
        const std::string texts = ReadFile("assets/lua_table/language_" + language + "/tutorial.txt");
        std::smatch found;
        // The group ends at a quote or a brace: from key = "Hi {0}, welcome" it takes "Hi ". The
        // match points into texts, so the words are copied out on return.
        const std::regex line(step.at("content_str").get<std::string>() + " = \"([^\"{]*)");
        EXPECT_TRUE(std::regex_search(texts, found, line)) << line.mark_count();
        return found[1];
    }
    // The quote in front ties the words to the beginning of the text; what follows them, such as
    // the name, may be anything.
    bool Says(const std::string& words) {
        return player.Do("tree guideTips_txt").find('"' + words) != std::string::npos;
    }

    // --- What lies on the table

    struct Thing {
        std::string name, point;
        bool operator==(const Thing&) const = default;
    };
    std::vector<Thing> GetCards(const std::string& place) {
        std::vector<Thing> cards;
        const std::string tree = player.Do("tree " + place);
        // " Card @120 300 [ui_atlas/cards/Hearts4" becomes the name "Hearts4" and the point "120
        // 300", which can be tapped as it is.
        const std::regex line(" Card @(-?\\d+) (-?\\d+) \\[ui_atlas/cards/(\\w+)");
        for (std::sregex_iterator i(tree.begin(), tree.end(), line), end; i != end; ++i)
            cards.push_back({(*i)[3], (*i)[1].str() + " " + (*i)[2].str()});
        return cards;
    }
    /// "Heart,4,0" is shown by the picture "Hearts4".
    std::string GetPoint(const std::string& place, const std::string& card) {
        const size_t comma = card.find(',');
        // The part after the last comma is dropped. For "Heart,10,0" the commas are at 5 and 8, so
        // two characters are taken: "Hearts10". Of equal cards, the first in the tree is meant.
        const std::string face = card.substr(0, comma) + "s" + card.substr(comma + 1, card.rfind(',') - comma - 1);
        for (auto& thing : GetCards(place))
            if (thing.name == face) return thing.point;
        ADD_FAILURE() << card << " is not there";
        return "";
    }

    // --- What the beginner does

    std::vector<std::string> GetTargets(const Json& step) {
        // itemData is JSON within a string, hence the second parsing. A step without it gets an
        // empty object, which is enough for the kinds 0 and 2.
        const Json item = Json::parse(step.value("itemData", "{}"));
        switch (step.at("guide_type").get<int>()) {
            case 0:
                return {"guideEvent_tr"};
            case 2:
                return {"Table_tr"};
            case 1:
            case 3:
                return {item.at("btnAbsPath")};
            case 6:
                return {GetPoint(lesson.hand, item.at("cardId"))};
            case 7:
                return {GetPoint("discardbg_tr", item.at("cardId"))};
            default: {
                std::vector<std::string> points;
                for (auto& card : item.at("cardsList")) points.push_back(GetPoint(lesson.hand, card));
                return points;
            }
        }
    }
    void Act(const Json& step, bool twice) {
        if (step.at("guide_type") == 0) {
            // While the lobby is sought, taps are lost. On a slow machine, the next words may come with the tap.
            EXPECT_TRUE(player.Until([&, words = GetWords(step)] {
                return !Says(words) || (player.Tap("guideEvent_tr") && !player.Sees("guideEvent_tr"));
            }));
            return;
        }
        // All points are found before the first is touched.
        for (auto& target : GetTargets(step)) {
            if (step.at("guide_type") == 6) {
                for (auto& word : {"press " + target, std::string("drag Table_tr 0.5"), std::string("release")})
                    EXPECT_EQ(player.Do(word), "") << word;
            } else {
                player.Click(target);
                // The result is ignored: after the first tap the target may be gone.
                if (twice && step.at("guide_type") < 5) player.Tap(target);
            }
        }
    }
    /// The first tap on the game offers it.
    void Take() { ASSERT_TRUE(player.MeetsAndClicks("firstGuide_view/ViewNode_tr/bg/btn_tr")); }
    /// trouble: what happens before each step is done.
    void Play(const std::function<void(const Json& step)>& trouble = {}, size_t steps = 99) {
        for (const Json& step : GetSteps()) {
            // With steps = 2 two steps are done, and the third is left waiting on the screen; the
            // lobby is not awaited then.
            if (!steps--) return;
            const std::string words = GetWords(step);
            SCOPED_TRACE(words);
            ASSERT_TRUE(player.Until([&] { return Says(words); }));
            player.Pass(1.3);
            if (trouble) trouble(step);
            // Whoever passes trouble also gets the double taps.
            Act(step, trouble != nullptr);
            // Failures inside Act do not leave this loop by themselves.
            if (testing::Test::HasFailure()) return;
        }
        ASSERT_TRUE(player.Comes("lobby_view_v2"));
    }
};

}  // namespace cr
