// The lessons, played as their steps tell a beginner to: at the real tables, with the robot's finger.
#include <nlohmann/json.hpp>
#include <regex>

#include "road.h"

namespace cr {
namespace {

using Json = nlohmann::json;

struct Lesson {
    const char *name, *steps, *tile, *hand;
};
constexpr Lesson kLessons[] = {
    {"Rummy13", "_13CardTutorial_config", "lobbyItem_13Card(Clone)", "CardPos_tr"},
    {"Gin", "_GinTutorial_config", "lobbyItem_gin(Clone)", "CardPos_tr"},
    {"Rummy500", "_Ry500Tutorial_config", "lobbyItem_persian(Clone)", "HandCards_tr"},
    {"Malay", "_MalayRyTutorial_config", "lobbyItem_malay4(Clone)", "handCardsArea_tr"},
};

class Lessons : public Road, public testing::WithParamInterface<Lesson> {
protected:
    Lessons() {
        isBeginner = true;
        LogIn();
        mGold = GetGold();
    }
    void LogIn() {
        client = Start({"--guest", "--size", "1280x720"});
        EXPECT_EQ(Do("wait lobby_view_v2 40"), "");
    }
    int64_t GetGold() {
        int64_t gold = 0;
        servers->GetHost().Do([&] { gold = servers->GetPlayers().GetNewest(1)[0].gold(); });
        return gold;
    }

    // --- What the beginner reads

    static std::string ReadFile(const std::string& path) {
        std::ifstream in(path);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    static Json GetSteps(const Lesson& lesson) {
        return Json::parse(ReadFile(std::string("assets/config/") + lesson.steps + ".txt")).at("guideLocalDatas");
    }
    /// Up to the player's name.
    static std::string GetWords(const Json& step) {
        static const std::string texts = ReadFile("assets/lua_table/language_eng/tutorial.txt");
        std::smatch found;
        const std::regex line(step.at("content_str").get<std::string>() + " = \"([^\"{]*)");
        EXPECT_TRUE(std::regex_search(texts, found, line)) << line.mark_count();
        return found[1];
    }
    bool Says(const std::string& words) { return Do("tree guideTips_txt").find('"' + words) != std::string::npos; }

    // --- What lies on the table

    struct Thing {
        std::string name, point;
        bool operator==(const Thing&) const = default;
    };
    std::vector<Thing> GetCards(const std::string& place) {
        std::vector<Thing> cards;
        const std::string tree = Do("tree " + place);
        const std::regex line(" Card @(-?\\d+) (-?\\d+) \\[ui_atlas/cards/(\\w+)");
        for (std::sregex_iterator i(tree.begin(), tree.end(), line), end; i != end; ++i)
            cards.push_back({(*i)[3], (*i)[1].str() + " " + (*i)[2].str()});
        return cards;
    }
    /// Of which the lesson's own answer at all times.
    std::vector<Thing> GetButtons() {
        std::vector<Thing> buttons;
        const std::string tree = Do("tree");
        const std::regex line(" *(\\S+) @(-?\\d+) (-?\\d+)[^\\n]* button");
        for (std::sregex_iterator i(tree.begin(), tree.end(), line), end; i != end; ++i)
            if ((*i)[1] != "btnLeave_tr" && (*i)[1] != "guideEvent_tr")
                buttons.push_back({(*i)[1], (*i)[2].str() + " " + (*i)[3].str()});
        return buttons;
    }
    Thing Find(const std::string& path) {
        const std::string tree = Do("tree " + path);
        std::smatch found;
        EXPECT_TRUE(std::regex_search(tree, found, std::regex("^(\\S+) @(-?\\d+) (-?\\d+)"))) << path;
        return {found[1], found[2].str() + " " + found[3].str()};
    }
    static bool IsNear(const std::string& a, const std::string& b) {
        constexpr double kFinger = 60;
        double ax = 0, ay = 0, bx = 0, by = 0;
        std::istringstream(a) >> ax >> ay;
        std::istringstream(b) >> bx >> by;
        return std::hypot(ax - bx, ay - by) < kFinger;
    }
    /// "Heart,4,0" is shown by the picture "Hearts4".
    std::string GetPoint(const std::string& place, const std::string& card) {
        const size_t comma = card.find(',');
        const std::string face = card.substr(0, comma) + "s" + card.substr(comma + 1, card.rfind(',') - comma - 1);
        for (auto& thing : GetCards(place))
            if (thing.name == face) return thing.point;
        ADD_FAILURE() << card << " is not there";
        return "";
    }

    // --- What the beginner does

    std::vector<std::string> GetTargets(const Json& step) {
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
                return {GetPoint(GetParam().hand, item.at("cardId"))};
            case 7:
                return {GetPoint("discardbg_tr", item.at("cardId"))};
            default: {
                std::vector<std::string> points;
                for (auto& card : item.at("cardsList")) points.push_back(GetPoint(GetParam().hand, card));
                return points;
            }
        }
    }
    void Act(const Json& step, bool twice) {
        if (step.at("guide_type") == 0) {  // while the lobby is sought, taps are lost
            EXPECT_TRUE(Until([&] { return Do("click guideEvent_tr").empty() && !Sees("guideEvent_tr"); }));
            return;
        }
        for (auto& target : GetTargets(step)) {
            if (step.at("guide_type") == 6) {
                Expect("press " + target);
                Expect("drag Table_tr 0.5");
                Expect("release");
            } else {
                Expect("click " + target);
                if (twice && step.at("guide_type") < 5) Do("click " + target);
            }
        }
    }
    void TakeLesson() {
        Do("advance 1");
        // Some tiles are farther to the right.
        for (int i = 0; i < 6 && !Do(std::string("click ") + GetParam().tile).empty(); ++i) {
            Do("press 1000 350");
            Do("drag 500 350 0.4");
            Do("release");
            Do("advance 1.5");
        }
        ASSERT_TRUE(Until([&] { return Sees("firstGuide_view"); }));
        Do("advance 0.6");
        Expect("click firstGuide_view/ViewNode_tr/bg/btn_tr");
    }
    /// trouble: what happens before each step is done.
    void Play(const std::function<void(const Json& step)>& trouble = {}, size_t steps = 99) {
        for (const Json& step : GetSteps(GetParam())) {
            if (!steps--) return;
            const std::string words = GetWords(step);
            SCOPED_TRACE(words);
            ASSERT_TRUE(Until([&] { return Says(words); }));
            Do("advance 1.3");
            if (trouble) trouble(step);
            Act(step, trouble != nullptr);
            if (HasFailure()) return;
        }
        ASSERT_TRUE(Until([&] { return Sees("lobby_view_v2"); }));
        EXPECT_TRUE(Until([&] { return GetGold() == mGold + 2000; })) << "the reward";
    }

    int64_t mGold = 0;
};

TEST_P(Lessons, AreWonAsTold) {
    TakeLesson();
    Play();
}

/// Whoever is thrown out, taps everywhere, and twice, in a train without a network, and changes his mind about leaving,
/// wins all the same.
TEST_P(Lessons, ForgiveEverything) {
    TakeLesson();
    Play({}, 3);
    client->Kill();
    LogIn();
    TakeLesson();  // offered again
    size_t taps = 0;
    Play([&](const Json& step) {
        const auto hand = GetCards(GetParam().hand);
        const auto targets = GetTargets(step);
        auto isMeant = [&](const Thing& thing) {
            for (auto& target : targets) {
                const std::string at = isdigit(target[0]) ? target : Find(target).point;
                if (IsNear(thing.point, at)) return true;
            }
            return false;
        };
        std::vector<Thing> wrong = GetButtons();
        wrong.insert(wrong.end(), hand.begin(), hand.end());
        for (auto& thing : wrong)
            if (!isMeant(thing)) {
                Do("click " + thing.point);
                ++taps;
            }
        Expect("key back");
        Do("advance 0.6");
        Expect("click btnPopContinue_tr");
        Do("advance 0.6");
        EXPECT_EQ(GetCards(GetParam().hand), hand);
        EXPECT_TRUE(Says(GetWords(step)));
        const Json all = GetSteps(GetParam());
        if (step != all.front() && step != all.back()) return;
        for (auto& link : servers->GetServer().GetLinks()) servers->GetHost().Do([&] { link->Drop(); });
    });
    EXPECT_GT(taps, 25u);
}

INSTANTIATE_TEST_SUITE_P(Of, Lessons, testing::ValuesIn(kLessons), [](auto& i) { return std::string(i.param.name); });

}  // namespace
}  // namespace cr
