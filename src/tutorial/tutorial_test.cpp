/*
 * Runs the 13-card lesson in a scripted client and checks how it is offered, how it can end and
 * what it shows. The lesson tests start it through the manager or the first-guide view, let time
 * go by with Pass, press buttons by their scene path, and then read nodes, flags and the renderer.
 * Manager, views and the lesson flag are reached through statics, so a test that starts a lesson
 * also has to see it ended. A table of card names and a moving light are tested apart from a
 * running lesson.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <set>

#include "contracts/common.pb.h"
#include "core/android_back.h"
#include "core/ear.h"
#include "engine/assets.h"
#include "engine/pack.h"
#include "engine/renderer.h"
#include "engine/store.h"
#include "engine/text.h"
#include "lobby/game_lobby.h"
#include "rummy/rummy13/entries.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/game_view.h"
#include "table/scripted_client.h"
#include "table/tutorial.h"
#include "tutorial/first_guide_view.h"
#include "tutorial/spotlight.h"
#include "tutorial/tutorial_manager.h"

namespace cr {
namespace {

// The first three rows spell one card: the suit by name or by number, with or without blanks
// around the fields. From "Heart,12" on, each row breaks one thing (a field missing or left over,
// an unknown suit, a word for a number, text behind the end) and must give no card rather than a
// wrong one.
TEST(TutorialFile, NamesCardsAsPeopleWriteThem) {
    const struct {
        const char* text;
        std::optional<CardValue> card;
    } cases[] = {{"Heart,12,0", 76},
                 {" Heart, 12, 0 ", 76},
                 {"4,12,0", 76},
                 {"Joker,1,1", 129},
                 {"Heart,12", {}},
                 {"Heart,12,0,0", {}},
                 {"Herz,12,0", {}},
                 {"Heart,queen,0", {}},
                 {"Heart,12,0 and on", {}},
                 {"", {}}};
    for (auto& c : cases) EXPECT_EQ(TutorialFile::GetCardValue(c.text), c.card) << c.text;
}

/// The 13-card lesson without a lobby around it.
class LessonTest : public testing::Test, protected ScriptedClient {
protected:
    LessonTest() : ScriptedClient(1280, 720, "eng", false) {
        XLuaMgr::Instance()->ReloadLua();  // an earlier test has read other scripts
        RegistRummy13();
        RegistTutorial();
        UIManager::RegistView("lobby_view_v2", nullptr);
    }
    // Puts a single file in place of the shipped one by opening a pack named "change" that holds
    // nothing else. Frames of length 0 drive the loading, so no lesson time passes. The ASSERTs
    // leave only this helper, not the test that called it. Whoever calls it closes "change" again
    // before the next replacement.
    void Replace(const std::string& file, const std::string& text) {
        data.Write("pack", MakePack({{file, text}}, 1));
        ASSERT_TRUE(engine.GetAssets().OpenPack(data / "pack", "change"));
        const auto loading = engine.GetAssets().LoadPack("change");
        while (!loading->IsDone()) {
            LetOthersFinish();
            engine.Frame(0);
        }
        ASSERT_TRUE(loading->IsOk());
    }
    std::string GetSteps() { return engine.GetAssets().GetBytes(GetLessons()[0].steps).value(); }
    static tutorialManager& Manager() { return *tutorialManager::Instance(); }
    // Asks before each step of .1 s and stops as soon as the answer is yes. The condition is then
    // asked once more for the result, so one with side effects, such as a click, runs again after
    // it first held.
    bool Passes(double seconds, const std::function<bool()>& until) {
        for (double t = 0; t < seconds && !until(); t += .1) Pass(.1);
        return until();
    }
    std::string Click(const std::string& path) { return robot.Do("click " + path); }
};

/// Whatever is wrong with what was downloaded, the player is back in the lobby, is told, and can go on.
TEST_F(LessonTest, ThatIsBrokenEndsWithAWord) {
    // Both originals are read before the loop, because Replace changes what GetBytes returns for
    // these paths.
    const std::string steps = GetSteps(), script = engine.GetAssets().GetBytes("lua_txt/lessons/gin13.txt").value();
    // Only the first match is replaced. If the shipped text no longer holds the words, the case
    // would run with an intact lesson and prove nothing, so that counts as a failure too.
    auto change = [](std::string text, const std::string& what, const std::string& by) {
        const size_t at = text.find(what);
        EXPECT_NE(at, text.npos) << what;
        return at == text.npos ? text : text.replace(at, what.size(), by);
    };
    const std::string kSteps = GetLessons()[0].steps, kScript = "lua_txt/lessons/gin13.txt";
    const struct {
        const char* what;
        std::string file, text;
    } cases[] = {
        {"no steps", kSteps, ""},
        {"cut off", kSteps, steps.substr(0, steps.size() / 2)},
        {"an empty list", kSteps, R"({"guideLocalDatas": []})"},
        {"a number as a text", kSteps, change(steps, "\"guide_type\": 0", "\"guide_type\": \"read\"")},
        {"an unknown kind", kSteps, change(steps, "\"guide_type\": 0", "\"guide_type\": 10")},
        {"a button that isn't there", kSteps,
         R"({"guideLocalDatas": [{"guide_type": 1, "itemData": "{\"btnAbsPath\": \"game_view/none\"}"}]})"},
        {"a card that isn't there", kSteps,
         R"({"guideLocalDatas": [{"guide_type": 6, "itemData": "{\"cardId\": \"Heart,2,0\"}"}]})"},
        {"a script that can't be read", kScript, script + "end"},
        {"a script that fails", kScript,
         "return { Init = function() end, Client2Server = function() error('no') end }"},
        {"a silent script", kScript,
         "return { Init = function() end, Client2Server = function() end, FrameLogic = function() end }"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        Replace(c.file, c.text);
        // The scripts are read again after the pack is open; otherwise a replaced script would not
        // take the place of one already loaded.
        XLuaMgr::Instance()->ReloadLua();
        Manager().Start(0);
        EXPECT_TRUE(Tutorial::IsInTutorial());
        // The limit has to leave room for the silent script, which never answers and never raises
        // an error: there, only waiting can end the lesson.
        EXPECT_TRUE(Passes(40, [] { return !Tutorial::IsInTutorial(); }));
        Pass(1);
        EXPECT_FALSE(Gin13Rummy::mIsInGame());
        EXPECT_FALSE(Node::FindInScene("UGUI/Root/noviceGuide_view"));
        EXPECT_EQ(engine.GetRenderer().GetDimming(), Color::White());
        EXPECT_EQ(Click("comPopWindow_view/ViewNode_tr/btnSure_tr"), "ok") << "touches work, and there is a word";
        Pass(1);
        // Takes the replacement away, so that the next case changes one file only and the other is
        // the shipped one again.
        engine.GetAssets().ClosePack("change");
    }
}

/// The player answers once; who was thrown out of the lesson is asked again.
TEST_F(LessonTest, IsOfferedOnce) {
    auto isDue = [] { return firstGuide_view::IsDue(PlayMethodType::Play_13); };
    EXPECT_FALSE(firstGuide_view::IsDue(PlayMethodType::Play_Pool)) << "there is no lesson";
    // The first round declines the lesson, the second takes it. The store is emptied each time, so
    // no answer is carried over.
    for (const bool learns : {false, true}) {
        engine.GetStore().DeleteAll();
        if (!learns) engine.GetStore().SetInt("lessonRunning", 0);  // the last one was broken off
        EXPECT_TRUE(isDue());
        UIManager::Instance()->OpenView("firstGuide_view", {PlayMethodType::Play_13});
        Pass(1);
        if (!learns) {  // the key is no answer
            AndroidBackInvoke::DoBack();
            Pass(1);
            EXPECT_TRUE(isDue());
            EXPECT_FALSE(Tutorial::IsInTutorial());
            UIManager::Instance()->OpenView("firstGuide_view", {PlayMethodType::Play_13});
            Pass(1);
        }
        std::string answers;
        // Collects each answer as a word, so a second one would show up as "play play ". The text
        // is declared before the ear and therefore outlives it.
        Ear tile(eMsg::eReCallPlayNow,
                 [&](const Extra& extra) { answers += Read<eMsg::eReCallPlayNow>(extra) ? "play " : "learn "; });
        const std::string button = learns ? "firstGuide_view/ViewNode_tr/bg/btn_tr" : "skip_tr";
        EXPECT_EQ(Click(button), "ok");
        // A second press right after the first must not answer again. What the robot says to it
        // doesn't matter, since the button may already be gone.
        Click(button);
        Pass(1);
        EXPECT_EQ(answers, learns ? "learn " : "play ");
        EXPECT_EQ(Tutorial::IsInTutorial(), learns);
        // Taking the lesson leaves the question due while the lesson runs. Only the release below
        // turns it into an answer; declining settles it at once.
        EXPECT_EQ(isDue(), learns) << "the client could end now";
        Tutorial::ReleaseInsData();
        EXPECT_FALSE(isDue());
        Pass(1);
    }
    engine.GetStore().DeleteAll();
    Manager().Start(0);  // from the help centre
    Manager().Complete();
    EXPECT_FALSE(isDue()) << "its gold comes once";
    Pass(1);
    // Starts at 1 since lesson 0 was completed above. AreAllDone is asked before each completion,
    // so it has to stay false until the very last lesson is done. The type is set by hand, which
    // spares playing the other lessons.
    for (int lesson = 1; lesson < std::ssize(GetLessons()); ++lesson) {
        EXPECT_FALSE(tutorialManager::AreAllDone()) << lesson;
        Manager().mTutorialType = lesson;
        Manager().Complete();
    }
    // The manager outlives this test, so the type set by hand is taken back.
    Manager().mTutorialType = -1;
    EXPECT_TRUE(tutorialManager::AreAllDone());
}

TEST_F(LessonTest, HidesNothingThatIsToBeRead) {
    auto find = [](const std::string& path) { return Node::FindInScene("UGUI/Root/noviceGuide_view/" + path); };
    auto isShown = [](const Node* n) { return n && n->IsActive(); };
    // Set before the start, because the first words of the lesson address the player by this name.
    GameLobby::Instance()->GetPlayer().mutable_headinfo()->set_name("Desktop player");
    Manager().Start(0);
    const std::string words = "GuideTipsNode_tr/guideTips_tr/guideTips_txt";
    ASSERT_TRUE(Passes(10, [&] { return isShown(find(words)); }));
    EXPECT_THAT(find(words)->Get<Text>()->GetText(), testing::HasSubstr("Desktop player"));

    // The comma drops the click's result and yields only whether the finger shows: the press is
    // repeated every .1 s until the lesson has come that far.
    ASSERT_TRUE(Passes(30, [&] { return Click("guideEvent_tr"), isShown(find("ContentNode/finger_tr")); }));
    const Node *finger = find("ContentNode/finger_tr"), *stock = game_view::mIns->mNodes.pileCard_tr.Get();
    const Rect hand = finger->GetRect();
    // The finger's edge at y + h is taken from its own space through the world to the screen. Both
    // nodes are then measured in one space, whatever their parents are, and the two must be more
    // than 20 apart.
    EXPECT_LT(WorldToScreen(finger, finger->ToWorld({0, hand.y + hand.h, 0})).y,
              WorldToScreen(stock, stock->GetPosition()).y - 20)
        << "the stock's number";
    Tutorial::ReleaseInsData();
}

/// The way out lies open at every step, and from whatever the step does.
TEST_F(LessonTest, CanBeLeftAtAnyMoment) {
    std::set<int> steps;
    // Each round plays .7 s longer than the one before, from 0, where the lesson is left before
    // any time passes, up to 15.4. Inside, a click follows every .35 s, so the rounds break off at
    // different steps.
    for (double seconds = 0; seconds < 16; seconds += .7) {
        Manager().Start(0);
        for (double t = 0; t < seconds; t += .35) {
            Pass(.35);
            Click("guideEvent_tr");
        }
        // Noted before leaving, while the index still tells where the lesson stood.
        steps.insert(Manager().mCurTutorialIndex);
        if (Node::FindInScene("UGUI/Root/noviceGuide_view")) {
            for (const bool asks : {true, false}) {  // the key asks, and takes its question back
                AndroidBackInvoke::DoBack();
                Pass(.5);
                EXPECT_EQ(Node::FindInScene("UGUI/Root/noviceGuide_view/noviceGuideLeaveView_tr")->IsActive(), asks);
            }
            EXPECT_EQ(Click("btnLeave_tr"), "ok") << seconds;
            Pass(.5);
            EXPECT_EQ(Click("btnPopClose_tr"), "ok") << seconds;
            Pass(.5);
        } else {
            // Without the guide's view there is no button to leave by, so the lesson is ended
            // directly.
            Tutorial::ReleaseInsData();
        }
        EXPECT_FALSE(Tutorial::IsInTutorial()) << seconds;
        EXPECT_FALSE(Gin13Rummy::mIsInGame());
        Pass(.5);
        EXPECT_EQ(engine.GetRenderer().GetDimming(), Color::White());
    }
    // Shows that the sweep really broke off at each of these steps. If the clicks stopped moving
    // the lesson on, the checks above could still pass, but this set would be too small.
    EXPECT_EQ(steps, (std::set{-1, 0, 1, 2, 3}));
}

/// However long a frame takes, it closes in without passing its end, and follows what moves.
TEST_F(LessonTest, ALightFindsItsTarget) {
    Node* view = UIManager::Instance()->OpenView("firstGuide_view", {PlayMethodType::Play_13})->GetNode();
    Pass(1);
    auto make = [view](const char* name, Vec2 size) {
        Node* n = Node::CreateRect(name, view, size);
        n->SetLayer(view->GetLayer());
        return n;
    };
    Node* card = make("card", {60, 80});
    // One frame far longer than usual and one at 60 per second: the end must not depend on the
    // step.
    for (const double frame : {.3, 1 / 60.}) {
        auto* light = make("light", {1280, 720})->Add<tutorialMaskController>();
        card->SetAnchoredPosition({-300, 100});
        light->InitData(card);
        float last = light->GetRadius();
        // From the card at (-300, 100) the farthest corner of a 1280 x 720 screen is (640, -360),
        // which is 940 across and 460 down, so the light starts at about 1046.5.
        EXPECT_NEAR(last, std::hypot(940, 460), 1) << "the whole screen";
        for (double t = 0; t < 3; t += frame) {
            engine.Frame(frame);
            EXPECT_LE(light->GetRadius(), last);
            last = light->GetRadius();
        }
        // Half the diagonal of the 60 x 80 card: hypot(30, 40) = 50, the smallest circle that
        // holds it.
        EXPECT_NEAR(last, 50, 1);
        Mesh mesh;
        light->Build(mesh);
        // The first vertex lies to the right of the centre by the radius: -300 + 50 = -250. After
        // the move to (0, 0) the same sum gives 50, and a single frame has to be enough for it.
        EXPECT_NEAR(mesh.vertices[0].position.x, -250, 2);
        card->SetAnchoredPosition({0, 0});
        engine.Frame(frame);
        mesh.Clear();
        light->Build(mesh);
        EXPECT_NEAR(mesh.vertices[0].position.x, 50, 2);
        light->GetNode()->Destroy();
    }
}

}  // namespace
}  // namespace cr
