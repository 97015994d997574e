/*
 * Plays a scripted table through real pointer input and checks the bars that group the hand. Open
 * seats the players, deals and lets the view settle; the tests then tap, drag or send bus
 * messages, and compare the bars, written out as text, with the order of t.cards. Time passes only
 * through t.Pass, so each gesture has to be followed by enough of it. Open also clears the log, so
 * that a test counts only the lines it caused itself.
 */
#include "rummy/table/group_bars.h"

#include <gmock/gmock.h>

#include "cards/cards_in_text.h"
#include "engine/testing.h"
#include "rummy/rummy13/scripted_table.h"
#include "rummy/table/throw_card.h"

namespace cr {
namespace {

class GroupBars : public testing::Test {
protected:
    ScriptedTable t{1280, 720, "eng", GetShotsFolder() != nullptr};
    LogLines log;
    game_view* view = nullptr;

    // Without needsGroups the same table opens with no bars. The hand has to be set before the
    // view opens, and the bars are set up before the turn begins.
    void Open(const std::string& hand, bool needsGroups = true) {
        for (int i = 0; i < 2; ++i) t.Sit(i, "Asha", i, 10'000);
        t.needsGroups = needsGroups;
        t.cards = Hand(hand);
        view = t.Open();
        view->InitCardOperatorAndGroupOperator(&t);
        t.Turn(0, 57);
        t.Pass(2);
        log.Clear();
    }
    static CardGroupManager& Bars() { return *CardGroupManager::Instance(); }
    /// The groups, each with its label.
    static std::string Shown() {
        // Two bars read as "2c 5c [] | 4h 5h 6h [pure]"; empty brackets mean that the cards form
        // no valid group.
        std::string text;
        for (auto& bar : Bars().CardGroupList())
            text += fmt::format("{}{} [{}]", text.empty() ? "" : " | ", InText(bar->GetCardsDataList()),
                                bar->GetNode()->Find<Text>("TextContent")->GetText());
        return text;
    }
    // The index counts in t.cards as it is now, so after a move the same number may mean another
    // card. The point lies 40 pixels to the left of the card's own position.
    Vec2 At(int i) const {
        Node* n = GinVodiMono::GetSingleCard(t.cards[static_cast<size_t>(i)])->GetNode();
        return WorldToScreen(n, n->GetPosition()) - Vec2(40, 0);
    }
    void Tap(int i) {
        t.engine.GetInput().PointerDown(At(i));
        t.engine.GetInput().PointerUp(At(i));
        t.Pass(.4);
    }
    // Moves in eight equal steps, .4 in all, and leaves the pointer down, so that a test can look
    // at the bars while the card is still held. Up ends the gesture.
    void Drag(Vec2 from, Vec2 to) {
        t.engine.GetInput().PointerDown(from);
        for (int i = 1; i <= 8; ++i) {
            t.engine.GetInput().PointerMove(glm::mix(from, to, static_cast<float>(i) / 8));
            t.Pass(.05);
        }
    }
    void Up(Vec2 at) {
        t.engine.GetInput().PointerUp(at);
        t.Pass(1);
    }
};

TEST_F(GroupBars, SayWhatTheCardsAre) {
    const WildRank wild(9);
    Open("2c 5c 4h 5h 6h 7d Jd Qd 9d 7c 7s Ks 2s");
    // At the start a new bar begins wherever the suit changes: 7c stands alone between the
    // diamonds and the spades.
    EXPECT_EQ(Shown(), "2c 5c [] | 4h 5h 6h [pure] | 7d Jd Qd 9d [] | 7c [] | 7s Ks 2s []");
    Bars().Grouping();
    // With no card chosen, grouping changes nothing.
    EXPECT_EQ(Bars().GetGroupsCount(), 5);
    // These are 7d, 7c and 7s. Grouped, they move to the front, and the bar that held only 7c
    // vanishes, so there are five again. Without 7d the other diamonds become valid, with the wild
    // 9d filling in.
    for (int i : {5, 9, 10}) Tap(i);
    Bars().Grouping();
    EXPECT_EQ(Shown(), "7d 7c 7s [Set] | 2c 5c [] | 4h 5h 6h [pure] | Jd Qd 9d [impure] | Ks 2s []");
    EXPECT_EQ(InText(t.cards), "7d 7c 7s 2c 5c 4h 5h 6h Jd Qd 9d Ks 2s");
    EXPECT_EQ(GroupsInText(Bars().GetCardGroupsOrgData()), "7d 7c 7s | 2c 5c | 4h 5h 6h | Jd Qd 9d | Ks 2s");
    t.Pass(1);

    // Side by side, from the first card to the last.
    const auto& bars = Bars().CardGroupList();
    // Starts at the second bar, because each one is compared with its left neighbour: it has to
    // begin where that one ends, within 1.
    for (size_t i = 1; i < bars.size(); ++i) {
        const Node *left = bars[i - 1]->GetNode(), *right = bars[i]->GetNode();
        EXPECT_GT(right->GetSize().x, 50);
        EXPECT_NEAR(left->GetAnchoredPosition().x + left->GetSize().x, right->GetAnchoredPosition().x, 1);
    }
    if (const char* folder = GetShotsFolder()) {
        EXPECT_EQ(t.robot.Do(fmt::format("shot {}/group_bars.png", folder)), "ok");
    }

    // The same 13 cards in another order, from which GroupsSort builds the bars anew. Once the
    // first is erased only 12 are left, and the sort has to report that count together with the
    // cards.
    for (CardValue card : Row("2c 5c Ks 2s Jd Qd 9d 7d 7c 7s 4h 5h 6h")) t.ori.push_back(card);
    Bars().GroupsSort();
    EXPECT_EQ(Shown(), "7d 7c 7s [Set] | 4h 5h 6h [pure] | Jd Qd 9d [impure] | 2c 5c [] | 2s Ks []");
    EXPECT_EQ(log.Count(), 0u);
    t.ori.erase(t.ori.begin());
    Bars().GroupsSort();
    EXPECT_THAT(log.Errors(), testing::HasSubstr("count : 12"));
    EXPECT_THAT(log.Errors(), testing::HasSubstr("  ♥:4  ♥:5  ♥:6\n"));
}

TEST_F(GroupBars, ADraggedCardChangesItsGroup) {
    Open("2c 3c 4c 5c 4h 5h 6h 7h 2s 3s 4s 5s 6s");
    // Takes 3c to just right of the middle of 5h's grip. It belongs to the second group while
    // still held, and lands between 4h and 5h.
    Drag(At(1), At(5) + Vec2(20, 0));
    EXPECT_EQ(Bars().GetCardGroupIndex(Hand("3c")[0]), 1);
    Up(At(5));
    EXPECT_EQ(InText(Bars().GetGroupsListSortedData()), InText(t.cards));
    EXPECT_EQ(Shown(), "2c 4c 5c [] | 4h 3c 5h 6h 7h [] | 2s 3s 4s 5s 6s [pure]");

    // A dialog that hides the table takes the card out of the player's hand, not out of the hand.
    const std::string before = Shown();
    Drag(At(1), At(9));
    view->GetNode()->SetActive(false);
    Up(At(9));
    view->GetNode()->SetActive(true);
    t.Pass(1);
    EXPECT_EQ(Shown(), before);
    EXPECT_EQ(CardOperatorManager::Instance()->CardsList().size(), 13u);

    // Over the table it is in none; what the server says in the meantime puts it back.
    t.cards.emplace_back(t.picked = Row("Kd")[0]);
    Tell(eMsg::ePickCard);
    t.Pass(1);
    EXPECT_EQ(Shown(), "2c 4c 5c [] | 4h 3c 5h 6h 7h [] | 2s 3s 4s 5s 6s [pure] | Kd []");
    const Vec2 table = At(4) + Vec2(0, 330);
    Drag(At(4), table);
    EXPECT_EQ(Bars().GetCardGroupIndex(Hand("3c")[0]), -1);
    Tell(eMsg::eFreshCards);
    Up(table);
    EXPECT_EQ(Shown(), "2c 4c 5c [] | 4h 3c 5h 6h 7h [] | 2s 3s 4s 5s 6s [pure] | Kd []");
    Drag(At(4), table);
    Up(table);
    EXPECT_EQ(Shown(), "2c 4c 5c [] | 4h 5h 6h 7h [pure] | 2s 3s 4s 5s 6s [pure] | Kd []");
    EXPECT_EQ(log.Count(), 0u);

    // Another order is another hand; the table may close while a card is held.
    std::ranges::reverse(t.cards);
    Tell(eMsg::eFreshCards);
    // A run counts as pure in falling order too.
    EXPECT_EQ(Shown(), "Kd [] | 6s 5s 4s 3s 2s [pure] | 7h 6h 5h 4h [pure] | 5c 4c 2c []");
    Drag(At(4), At(8));
    UIManager::Instance()->CloseAll(true);
    EXPECT_FALSE(CardGroupManager::Exists());
    // Letting go after everything has closed must not reach the card that was held.
    Up(table);
}

TEST_F(GroupBars, ACardIsOverThePileWhereThePlayerSeesItSo) {
    Open("2c 3c 4c 5c 4h 5h 6h 7h 2s 3s 4s 5s 6s");
    Camera* camera = SceneUIInfoMgr::Instance()->mUiCamera();
    const ThrowCardRange range(*view, camera);
    Node* card = GinVodiMono::GetSingleCard(t.cards[4])->GetNode();
    EXPECT_FALSE(range.isInThrowRange(card));
    const Vec3 pile = view->mNodes.ThrowCardParent_tr->GetPosition(), eye = camera->GetNode()->GetPosition();
    // Both places lie on the line from the pile to the camera, so the player sees the card over
    // the pile at either depth, and the range has to agree.
    for (float near : {.3f, .9f}) {
        card->SetPosition(glm::mix(pile, eye, near));
        EXPECT_TRUE(range.isInThrowRange(card)) << near;
    }
}

/// With 13 cards nothing can be thrown: the card stays above the hand, and yet it was no wish to lie elsewhere there.
TEST_F(GroupBars, ACardThatThePileRefusesGoesBackToItsPlace) {
    Open("2c 3c 4c 5c 4h 5h 6h 7h 2s 3s 4s 5s 6s", false);
    const std::string before = InText(t.cards);
    const Node* pile = view->mNodes.ThrowCardParent_tr.Get();
    const Vec2 onPile = WorldToScreen(pile, pile->GetPosition());
    // The first and the last card, as the ends of the hand are where a wrong insertion would show.
    for (int card : {0, 12}) {
        Drag(At(card), onPile);
        Up(onPile);
        EXPECT_EQ(InText(t.cards), before);
    }
    // The counter-check: a drag within the hand does change the order, so the loop above didn't
    // pass merely because dragging had no effect.
    Drag(At(0), At(6));
    Up(At(6));
    EXPECT_NE(InText(t.cards), before);
}

TEST_F(GroupBars, AreOnlyThereWhenAskedFor) {
    // Picking a card is tried as well, since that is another path that could create the bars.
    Open("2c 3c 4c 5c 4h 5h 6h 7h 2s 3s 4s 5s 6s", false);
    t.cards.emplace_back(t.picked = Row("Kd")[0]);
    Tell(eMsg::ePickCard);
    t.Pass(1);
    EXPECT_EQ(view->mNodes.secondView_tr->Find("GroupPos_tr")->GetChildCount(), 0);
    EXPECT_FALSE(CardGroupManager::Exists());
}

}  // namespace
}  // namespace cr
