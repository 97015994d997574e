// The lessons, played as their steps tell a beginner to: at the real tables, with the robot's finger.
#include "pupil.h"
#include "road.h"

namespace cr {
namespace {

using Json = nlohmann::json;
using Thing = Pupil<Road::Player>::Thing;

class Lessons : public Road, public testing::WithParamInterface<LessonPath> {
protected:
    Lessons() : Road(standin::Host::eByHand) {
        isBeginner = true;
        me.LogIn();
        mGold = GetGold();
    }
    int64_t GetGold() { return GetAccount(me.role).gold(); }

    /// Of which the lesson's own answer at all times.
    std::vector<Thing> GetButtons() {
        std::vector<Thing> buttons;
        const std::string tree = me.Do("tree");
        const std::regex line(" *(\\S+) @(-?\\d+) (-?\\d+)[^\\n]* button");
        for (std::sregex_iterator i(tree.begin(), tree.end(), line), end; i != end; ++i)
            if ((*i)[1] != "btnLeave_tr" && (*i)[1] != "guideEvent_tr")
                buttons.push_back({(*i)[1], (*i)[2].str() + " " + (*i)[3].str()});
        return buttons;
    }
    Thing Find(const std::string& path) {
        const std::string tree = me.Do("tree " + path);
        std::smatch found;
        EXPECT_TRUE(std::regex_search(tree, found, std::regex("^(\\S+) @(-?\\d+) (-?\\d+)"))) << path;
        return {found[1], found[2].str() + " " + found[3].str()};
    }
    static bool IsNear(const std::string& a, const std::string& b) {
        constexpr double kFinger = 30;
        double ax = 0, ay = 0, bx = 0, by = 0;
        std::istringstream(a) >> ax >> ay;
        std::istringstream(b) >> bx >> by;
        return std::hypot(ax - bx, ay - by) < kFinger;
    }
    void TakeLesson() {
        me.Pass(1);
        me.ChooseGame(GetParam().tile, "firstGuide_view");
        pupil.Take();
    }
    /// trouble: what happens before each step is done.
    void Play(const std::function<void(const Json& step)>& trouble = {}, size_t steps = 99) {
        pupil.Play(trouble, steps);
        if (HasFailure() || steps < 99) return;
        EXPECT_TRUE(me.Until([&] { return GetGold() == mGold + 2000; })) << "the reward";
    }

    Player me{*this};
    Pupil<Player> pupil{me, GetParam()};
    int64_t mGold = 0;
};

TEST_P(Lessons, AreWonAsTold) {
    TakeLesson();
    Play();
    // A server that keeps no list of them would pay for each time that it is told.
    me.Pass(1);
    servers->GetHost().Do([&] { servers->GetPlayers().SetNote(me.role, "lessons", ""); });
    me.client->Kill();
    me.LogIn();
    me.Pass(2);
    EXPECT_EQ(GetGold(), mGold + 2000);
}

/// Whoever is thrown out, taps everywhere, and twice, in a train without a network, and changes his mind about leaving,
/// wins all the same.
TEST_P(Lessons, ForgiveEverything) {
    TakeLesson();
    Play({}, 3);
    me.client->Kill();
    me.LogIn();
    TakeLesson();  // offered again
    size_t taps = 0;
    Play([&](const Json& step) {
        const auto hand = pupil.GetCards(GetParam().hand);
        const auto targets = pupil.GetTargets(step);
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
                me.Tap(thing.point);
                ++taps;
            }
        if (!me.Sees("btnPopContinue_tr")) me.Do("key back");  // a stray tap may have asked already
        me.Pass(0.6);
        me.Click("btnPopContinue_tr");
        me.Pass(0.6);
        EXPECT_EQ(pupil.GetCards(GetParam().hand), hand);
        EXPECT_TRUE(pupil.Says(pupil.GetWords(step)));
        const Json all = pupil.GetSteps();
        if (step != all.front() && step != all.back()) return;
        EXPECT_FALSE(me.Sees("surplusTime_tr")) << "no next round comes";
        for (auto& link : servers->GetServer().GetLinks()) servers->GetHost().Do([&] { link->Drop(); });
    });
    EXPECT_GT(taps, 25u);
}

INSTANTIATE_TEST_SUITE_P(Of, Lessons, testing::ValuesIn(kLessons), [](auto& i) { return std::string(i.param.name); });

}  // namespace
}  // namespace cr
