/*
 * Plays the card table through simulated pointer input and checks the hand, the pile and the order
 * in which the cards cover each other. The fixture builds the page on a canvas of its own. Its
 * helpers turn cards and the pile into screen points, then press, move and release there, with a
 * frame after each step so that the table can react. The tests wait for a deal or a flight to end
 * before they read a corner, because it is taken from where the card is at that moment.
 */
#include "gallery/card_table.h"

#include <gtest/gtest.h>

#include <set>

#include "core/shared_widgets.h"
#include "core/ui_test.h"
#include "engine/canvas.h"
#include "engine/tween.h"

namespace cr {
namespace {

class CardTableTest : public UiTest {
protected:
    Node* page = nullptr;
    CardTable* table = nullptr;

    CardTableTest() {
        RegisterCoreWidgets();
        Node* canvas = Node::CreateRect("canvas", nullptr);
        canvas->Add<Canvas>();
        page = Node::CreateRect("page", canvas);
        page->Stretch();
        CardTable::Make(page);
        table = page->GetInChildren<CardTable>();
    }
    // An empty reference is listed as -1, so the comparison fails instead of the test crashing on
    // it.
    std::vector<CardValue> Hand() const {
        std::vector<CardValue> values;
        for (auto& card : table->GetHand()) values.push_back(card ? card->GetCard().mValue : -1);
        return values;
    }
    /// The corner with rank and suit, which no neighbour covers.
    Vec2 CornerOf(size_t place) const {
        // The offset is in the card's own space, so the point follows the card's turn and size as
        // well as its place.
        const Node* card = table->GetHand()[place]->GetNode();
        return WorldToScreen(card, card->ToWorld({-55, 70, 0}));
    }
    Vec2 Pile() const {
        Node* pile = Node::FindInScene("card_table_stage/plane/pile");
        return WorldToScreen(pile, pile->GetPosition());
    }
    void Press(Vec2 at) {
        engine->GetInput().PointerDown(at);
        Frame();
    }
    void Move(Vec2 to) {
        const Vec2 from = engine->GetInput().GetPosition();
        // Eight steps with a frame each make a real drag out of it. The first goes an eighth of
        // the way, and the last lands exactly on the target, as 8 / 8 is 1.
        for (int i = 1; i <= 8; ++i) {
            engine->GetInput().PointerMove(glm::mix(from, to, static_cast<float>(i) / 8));
            Frame();
        }
    }
    void Release() {
        engine->GetInput().PointerUp(engine->GetInput().GetPosition());
        Frame();
    }
    void Tap(Vec2 at) {
        Press(at);
        Release();
    }
};

TEST_F(CardTableTest, DealsThirteenCardsThatCanAllBeTouched) {
    EXPECT_TRUE(table->IsDealing());
    Wait(5);
    EXPECT_FALSE(table->IsDealing());
    const auto hand = Hand();
    // A set drops duplicates, so 13 means both that all cards came and that none was dealt twice.
    EXPECT_EQ(std::set(hand.begin(), hand.end()).size(), CardTable::kHand);
    const uint32_t place = table->GetHand()[3]->GetNode()->GetPlaceVersion();
    Wait(1);
    EXPECT_EQ(table->GetHand()[3]->GetNode()->GetPlaceVersion(), place) << "a card at rest is drawn again and again";
    for (auto [width, height] : {std::pair(1280, 720), std::pair(2400, 1080), std::pair(1024, 768)}) {
        engine->SetScreenSize(width, height);
        Frame();
        for (size_t i = 0; i < hand.size(); ++i) {
            TableCard* card = table->GetHand()[i].Get();
            EXPECT_TRUE(card->target.faceUp);
            const auto hits = engine->GetInput().HitTest(CornerOf(i));
            ASSERT_FALSE(hits.empty());
            // The first hit has to belong to this card; a neighbour lying over its corner would be
            // found there instead.
            EXPECT_TRUE(hits[0]->IsChildOf(card->GetNode())) << i << " at " << width;
        }
    }
}

TEST_F(CardTableTest, ADraggedCardTakesItsNewPlace) {
    Wait(5);
    struct {
        size_t from, to;
    } cases[] = {{2, 9}, {12, 0}, {0, 12}, {5, 5}};
    for (auto [from, to] : cases) {
        auto expected = Hand();
        const CardValue card = expected[from];
        // Both places count in the finished hand. For 2 to 9, erasing moves the old cards 3 to 9
        // down to 2 to 8, and the insertion at 9 then puts the card right behind them.
        expected.erase(expected.begin() + static_cast<ptrdiff_t>(from));
        expected.insert(expected.begin() + static_cast<ptrdiff_t>(to), card);
        // Read before the press, while the cards still lie in their old slots.
        const Vec2 there = CornerOf(to) + Vec2(0, 12);
        Press(CornerOf(from));
        Move(there);
        EXPECT_EQ(Hand(), expected) << "the others make room while it is carried";
        Release();
        Wait(1);
        EXPECT_EQ(Hand(), expected);
        for (size_t i = 0; i < expected.size(); ++i)
            EXPECT_EQ(table->GetHand()[i]->GetNode()->GetSiblingIndex(), static_cast<int>(i)) << "each covers the last";
    }
}

TEST_F(CardTableTest, CardsGoToThePile) {
    Wait(5);
    const auto hand = Hand();
    Press(CornerOf(4));
    Move(Pile());
    Release();
    ASSERT_EQ(table->GetPile().size(), 1u);
    EXPECT_EQ(table->GetPile()[0]->GetCard().mValue, hand[4]);
    Wait(1);
    EXPECT_LT(glm::distance(
                  Pile(), WorldToScreen(table->GetPile()[0]->GetNode(), table->GetPile()[0]->GetNode()->GetPosition())),
              15);

    Tap(Pile());
    EXPECT_EQ(table->GetPile().size(), 1u) << "nothing was picked";
    // The first tap picks the card; the tap on the pile then throws it there and clears the pick.
    Tap(CornerOf(7));
    EXPECT_EQ(table->GetPicked(), table->GetHand()[7].Get());
    Wait(.5);
    Tap(Pile());
    EXPECT_EQ(table->GetPile().size(), 2u);
    EXPECT_FALSE(table->GetPicked());

    // Eleven cards are left. The first place is used each time as the hand shrinks, and the wait
    // lets the others close up before the next corner is read.
    while (!table->GetHand().empty()) {
        Press(CornerOf(0));
        Move(Pile());
        Release();
        Wait(1);
    }
    EXPECT_EQ(table->GetPile().size(), CardTable::kHand);
    table->Deal();
    Wait(6);
    EXPECT_EQ(table->GetHand().size(), CardTable::kHand);
    EXPECT_TRUE(table->GetPile().empty());
}

TEST_F(CardTableTest, EndsAndStartsAnewAtAnyMoment) {
    // In mid-deal, over and over.
    for (double wait : {.1, .7, 1.5, 2.2, .4}) {
        Wait(wait);
        table->Deal();
    }
    Wait(6);
    // Exactly thirteen: a deal that was cut short must not go on adding cards beside the new one.
    EXPECT_EQ(table->GetHand().size(), CardTable::kHand);
    EXPECT_FALSE(table->IsDealing());
    // In mid-drag: what was carried is collected too.
    Press(CornerOf(3));
    Move(CornerOf(8));
    table->Deal();
    // The finger is still down but its card has been collected, so the rest of the drag must not
    // throw anything on the pile.
    Move(Pile());
    Release();
    Wait(6);
    EXPECT_EQ(table->GetHand().size(), CardTable::kHand);
    EXPECT_TRUE(table->GetPile().empty());
}

TEST_F(CardTableTest, ThePageIsClosedInMidDragAndInMidDeal) {
    // The log is read only from here on. Tweens are counted over the whole engine, so a single one
    // that outlives the page is noticed.
    auto nothingIsLeft = [&] {
        LogLines lines;
        Wait(2);
        EXPECT_FALSE(Node::FindInScene("card_table_stage"));
        EXPECT_EQ(engine->GetTweens().GetRunningCount(), 0);
        EXPECT_EQ(lines.All(), "");
    };
    Wait(5);
    Press(CornerOf(2));
    Move(Pile());
    page->DestroyChildren();
    // The pointer goes on moving after the carried card is destroyed, which must do no harm.
    Move({300, 200});
    Release();
    nothingIsLeft();

    CardTable::Make(page);
    Wait(1.2);
    page->DestroyChildren();
    nothingIsLeft();
}

}  // namespace
}  // namespace cr
