/*
 * Plays the wheel's page from outside: presses and drags go in, the server's answers are made up,
 * and what counts is which requests go out and what stands on the screen. The fixture starts with
 * all tasks done, so that one good swipe asks for a spin. Waits leave room for the page's own
 * times, such as the 3 s of its opening. Swipe and PressCollect count only requests that are new
 * since the last look, which is why a second call in a row expects 0.
 */
#include "core/tips_message.h"
#include "engine/canvas.h"
#include "lobby/rewards.h"
#include "rewards/rewards_rig.h"

namespace cr {
namespace {

using enum eMsgId;

class DialTest : public RewardsRig {
protected:
    const std::string kCollect = "dial_view/spinNode_tr/OpenRewardNode_tr/btnCollect_tr";

    DialTest() {
        Lobby().GetPlayer().set_exp(5000);
        Rewards::Get().spinTaskStateList = {3, 2, 1000, 8, 3, 5000};
        Annex().set_reward(4);
    }
    /// Down the right side of the wheel; returns how often the server was asked.
    size_t Swipe(int down = 150) {
        // 460 - down is the end point, so a negative value swipes upwards. The points are pixels
        // of a 1280 by 720 screen.
        auto point = [](int y) { return fmt::format("820 {}", y); };
        EXPECT_EQ(player.Do("press " + point(460)), "ok");
        EXPECT_EQ(player.Do("drag " + point(460 - down) + " 0.2"), "ok");
        EXPECT_EQ(player.Do("release"), "ok");
        return Asked<gin::role::QueryRoulettelNum>(CMD_C2S_ROLE_QUERY_ROULETTE_NUM).size();
    }
    static void Answer(std::vector<int> rows) {
        // No rows at all stand for a refusal.
        gin::role::ReturnRoulettelNum answer;
        for (int row : rows) answer.add_roulette(row);
        Say(CMD_S2C_ROLE_RETURN_ROULETTE_NUM, answer);
    }
    void SayCollected(bool success) {
        gin::role::ReturnRewardRoulette answer;
        answer.set_success(success);
        Say(CMD_S2C_ROLE_RETURN_REWARD_ROULETTE, answer);
    }
    /// At 4:3, where more of the stage is seen.
    void ExpectCollectStandsFree() {
        Engine::Get().SetScreenSize(1024, 768);
        const Node* view = Node::FindInScene("UGUI/Root/dial_view");
        auto getHeights = [](const Node* n) {
            auto at = [n](Vec2 p) { return WorldToScreen(n, n->ToWorld(Vec3(p, 0))).y; };
            return std::pair(at(n->GetRect().Min()), at(n->GetRect().Max()));
        };
        const auto [low, high] = getHeights(Node::FindInScene("UGUI/Root/" + kCollect));
        for (const char* part :
             {"constNode/titlePanel_tr/title_tr", "spinNode_tr/dialContentNode/dialBottomNode0_tr/bottomBg0_tr"}) {
            const auto [from, to] = getHeights(view->Find(part));
            // Entirely below the button or entirely above it; touching is allowed.
            EXPECT_TRUE(to <= low || from >= high) << part;
        }
        // Swipe counts in pixels of this size, so it has to be restored.
        Engine::Get().SetScreenSize(1280, 720);
    }
    /// How to set the wheel going.
    static bool SeesHint() {
        const Node* words =
            Node::FindInScene("UGUI/Root/dial_view/spinNode_tr/dialContentNode/dialBottomNode0_tr/hint_txt");
        // Being active is not enough: the foot that carries the words slides below the screen and
        // stays active.
        return words->IsActive() && WorldToScreen(words, words->GetPosition()).y > 0;
    }
    size_t PressCollect() {
        EXPECT_FALSE(SeesHint());
        ExpectCollectStandsFree();
        Click(kCollect);
        return Asked<gin::role::QueryRewardRoulette>(CMD_C2S_ROLE_QUERY_REWARD_ROULETTE).size();
    }
};

TEST_F(DialTest, ASpinNeedsAFirmSwipeAndAllTasks) {
    Open("dial_view");
    EXPECT_EQ(Swipe(), 0u) << "the curtain is still opening";
    Wait(4);
    EXPECT_EQ(Swipe(-150), 0u);
    // One pixel short of the 100 that pass further down.
    EXPECT_EQ(Swipe(99), 0u);
    // One less in the last number, and the tasks no longer count as done.
    Rewards::Get().spinTaskStateList.back() -= 1;
    EXPECT_EQ(Swipe(), 0u);
    Rewards::Get().spinTaskStateList.clear();  // the server has not spoken yet
    EXPECT_EQ(Swipe(), 0u);
    Rewards::Get().spinTaskStateList = {3, 2, 1000, 8, 3, 5000};
    EXPECT_EQ(Swipe(100), 1u);
    EXPECT_EQ(Swipe(), 0u) << "it is asked already";
    // An empty answer frees the wheel at once; a lost one only after a wait, here 9 s.
    Answer({});
    EXPECT_EQ(Swipe(), 1u) << "refused";
    Wait(9);
    EXPECT_EQ(Swipe(), 1u) << "the answer was lost";
    Answer({99, 3});
    EXPECT_EQ(Swipe(), 1u) << "nonsense";
}

TEST_F(DialTest, EveryResultLeadsToItsGold) {
    // One card with the sum if both results make one amount, two if they stay apart, as with time
    // at tables, whose text is empty. 14 in second place brings another spin, so {5, 14, 7, 19}
    // takes two swipes.
    const struct {
        std::vector<int> rows;
        std::vector<const char*> shown;
    } cases[] = {{{5, 15}, {"9,000"}}, {{12, 16}, {"20,000", ""}}, {{5, 14, 7, 19}, {"3,000", "25,000"}}};
    for (auto& c : cases) {
        // The rewards outlive each case, so what the last one left has to be undone.
        Annex().set_reward(4);
        Rewards::Get().spinFinish = false;
        Rewards::Get().lastRewardIndexList.clear();
        Open("dial_view");
        Wait(4);
        for (size_t spin = 0; spin < c.rows.size(); spin += 2) {
            EXPECT_TRUE(SeesHint());
            EXPECT_EQ(Swipe(), 1u);
            // Each spin is answered with the whole list, not just its own pair.
            Answer(c.rows);
            Annex().set_reward(0);
            Click("btnBack_tr");
            EXPECT_TRUE(IsOpen("dial_view")) << "not while it turns";
            Wait(14);
        }
        std::vector<std::string> shown;
        for (Node* n : Node::FindInScene("UGUI/Root/dial_view/spinNode_tr/OpenRewardNode_tr")->GetChildren())
            if (n->GetName().starts_with("dialRewardItem"))
                shown.push_back(n->Find<Text>("ItemNode/itemBg/IconAndText/labelDes")->GetText());
        EXPECT_EQ(shown, std::vector<std::string>(c.shown.begin(), c.shown.end()));

        EXPECT_EQ(PressCollect(), 1u);
        EXPECT_EQ(PressCollect(), 0u);
        SayCollected(false);
        EXPECT_EQ(PressCollect(), 1u) << "refused";
        Wait(9);
        EXPECT_EQ(PressCollect(), 1u) << "the answer was lost";
        SayCollected(true);
        EXPECT_TRUE(Rewards::Get().spinFinish);
        // Room for the 3 s of the settlement and the 1 s of the short closing.
        Wait(6);
        EXPECT_FALSE(IsOpen("dial_view"));
    }
}

/// A refusal leaves the result as it stands. If the gold was paid before, there is nothing more to collect.
TEST_F(DialTest, ARefusedCollectionShowsNoGold) {
    Rewards::Get().lastRewardIndexList = {5, 15};
    for (const int reward : {0, 4, 8}) {
        Annex().set_reward(0);
        Rewards::Get().spinFinish = false;
        // Else the tip from reward 4 could still be there at 8, where none is expected.
        TipsMessage::ClearTips();
        Open("dial_view");
        Wait(2);
        EXPECT_EQ(PressCollect(), 1u);
        // Changed between press and refusal: 8 counts as paid and takes the button away, 0 and 4
        // leave it.
        Annex().set_reward(reward);
        SayCollected(false);
        Wait(3);
        EXPECT_TRUE(IsShown("dial_view/spinNode_tr"));
        EXPECT_EQ(IsShown(kCollect), reward != 8) << reward;
        EXPECT_EQ(TipsMessage::IsHas("gain rewards failed !!!"), reward != 8);
        Click("btnBack_tr");
        Wait(4);
    }
}

/// Who left before collecting finds it again; what was collected is only shown.
TEST_F(DialTest, TheLastResultWaits) {
    Annex().set_reward(0);
    for (auto& [rows, isCollected] : std::initializer_list<std::pair<std::vector<int>, bool>>{
             {{}, false},
             {{5, 15}, false},
             {{5, 15}, true},
             {{5, 15, 7, 19}, false},  // the second pair is of another day
             {{5, 14, 7, 16}, false},
             {{5, 14, 7, 19}, false}}) {
        Rewards::Get().lastRewardIndexList = rows;
        Rewards::Get().spinFinish = isCollected;
        Open("dial_view");
        Wait(2);
        EXPECT_EQ(IsShown(kCollect), !rows.empty() && !isCollected);
        if (IsShown(kCollect)) ExpectCollectStandsFree();
        if (!rows.empty()) {
            const bool isInOnePiece = rows.back() != 16;  // else time at tables stands above the gold
            for (Node* n : Node::FindInScene("UGUI/Root/dial_view/spinNode_tr/OpenRewardNode_tr")->GetChildren())
                if (isInOnePiece && n->GetName().starts_with("dialRewardItem")) {
                    // A floating card circles its place with a radius of 10, hence 11.
                    EXPECT_NEAR(n->GetLocalPosition().y, 0, 11) << "as high as the spin left it";
                }
            EXPECT_EQ(Swipe(), 0u);
            const Node* ring = Node::FindInScene("UGUI/Root/dial_view/spinNode_tr/dialContentNode/dialNode_tr")
                                   ->Find("outCircleNode/dialOutCircle_tr");
            // 14 in second place hands over to the next pair: {5, 14, 7, 19} points at 7, which is
            // 180 degrees, {5, 15, 7, 19} at 5, which is 120.
            const int sector = rows[rows[1] == 14 ? 2 : 0];
            // remainder takes out whole turns, so 359.95 counts as .05 off.
            EXPECT_NEAR(std::remainder(ring->GetLocalEuler().z - 30.f * (sector - 1), 360.f), 0, .1) << "points at it";
        }
        Click("btnBack_tr");
        Wait(4);
        EXPECT_FALSE(IsOpen("dial_view"));
    }
}

}  // namespace
}  // namespace cr
