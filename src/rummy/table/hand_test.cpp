/*
 * Drives the hand with real pointer input and engine frames, while the fixture plays the game flow
 * behind it. Requests from the hand are written to a string, carried out on the card list and
 * answered with a refresh, as a game would do. The tests touch cards where they lie on the screen,
 * so the hand must have come to rest before a position is read.
 */
#include "rummy/table/hand.h"

#include <gtest/gtest.h>

#include "core/main_scene.h"
#include "core/room_hooks.h"
#include "core/shared_widgets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/input.h"
#include "rummy/table/devtools/card_tools.h"

namespace cr {
namespace {

/// A hand on the screen, and a flow that writes down what it is asked.
class Hand : public testing::Test, public ICardOperator, public IMsg {
protected:
    // Stands above the engine because members are initialised in order and the engine's clock
    // reads it. It starts far from 0, the click time a new card holds, so a first tap is no double
    // tap.
    double now = 100;
    Engine engine{[this] {
        EngineConfig c;
        c.clocks.real = [this] { return now; };
        return c;
    }()};
    CardList cards;
    std::vector<CardValue> ori;
    std::string told;
    bool mayDiscard = true;
    Node* circle = nullptr;

    bool isCanDiscardCard(CardValue) const override { return mayDiscard; }
    void DiscardCard(CardValue card) override {
        told += fmt::format("discard {} ", card);
        std::erase(cards, GinVodiData(card));
        Fresh();
    }
    // The target counts in the list without the moved card: 4->8 erases index 4, then inserts at
    // 8, and the card ends up at index 8.
    void ChangeCard(int from, int to) override {
        told += fmt::format("{}->{} ", from, to);
        const GinVodiData card = cards[static_cast<size_t>(from)];
        cards.erase(cards.begin() + from);
        cards.insert(cards.begin() + to, card);
        Fresh();
    }
    void SetCards(const CardList& c) override { cards = c; }
    const std::vector<CardValue>& OriCards() override { return ori; }
    const CardList& mCards() const override { return cards; }
    bool mIsNeedGroup() const override { return false; }
    int mCanDiscardCardsNums() const override { return 14; }
    bool HandleMsg(int, eMsg, const Extra&) override {
        Fresh();
        return false;
    }

    std::vector<Ref<Node>> Widgets() {
        std::vector<Ref<Node>> nodes;
        for (auto& card : cards) nodes.push_back(GinVodiMono::GetSingleCard(card, circle)->GetNode());
        return nodes;
    }
    void Fresh() { CardOperatorManager::Instance()->RefreshCardList(Widgets()); }

    void SetUp() override {
        RegisterCoreWidgets();
        MakeMainScene();
        auto* canvas = Node::CreateRect("view", nullptr)->Add<Canvas>();
        circle = Node::CreateRect("circle", canvas->GetNode(), Vec2(0));
        // -360 + 60 - 3000 = -3300 for the centre, which puts the top of the circle at -300.
        circle->SetAnchoredPosition({0, -360 + 60 - CardOperatorManager::Radius});
        // Gives 17 to 29 for the first thirteen cards and 17 + 0 + 16 = 33 for the last. No value
        // repeats, which matters as widgets are looked up and cards erased by value.
        for (int i = 0; i < 14; ++i) cards.emplace_back(17 + i % 13 + 16 * (i / 13));
        CardOperatorManager::Instance()->mOperCenter = this;
        CardOperatorManager::Instance()->InitCardsData(Widgets(), nullptr);
        Rest();
    }
    // The hand lets go of its cards before they go to the cache, and the cache is used before the
    // singletons are released.
    void TearDown() override {
        CardOperatorManager::StaticRelease();
        GinVodiCache::Instance()->AddSingleCard2Cache();
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
    }
    // Sixty frames are two seconds of engine time, enough for cards to reach their slots. The
    // clock in now stands still meanwhile, so each test sets the time between taps itself.
    void Rest() {
        for (int i = 0; i < 60; ++i) engine.Frame(1. / 30);
    }
    /// Where a card can be touched: its left edge, which the next one leaves free.
    Vec2 At(int i) {
        Node* n = GinVodiMono::GetSingleCard(cards[static_cast<size_t>(i)])->GetNode();
        return WorldToScreen(n, n->GetPosition()) - Vec2(40, 0);
    }
    // Leaves the pointer down, so a test can change things in mid-drag; Up ends it. The way is cut
    // into eight moves with a frame each, so that the hand follows the card along the way.
    void Drag(Vec2 from, Vec2 to) {
        auto& input = engine.GetInput();
        input.PointerDown(from);
        engine.Frame(1. / 30);
        for (int i = 1; i <= 8; ++i) {
            input.PointerMove(glm::mix(from, to, static_cast<float>(i) / 8));
            engine.Frame(1. / 30);
        }
    }
    void Up(Vec2 at) {
        engine.GetInput().PointerUp(at);
        engine.Frame(1. / 30);
    }
    void Tap(Vec2 at) {
        engine.GetInput().PointerDown(at);
        Up(at);
    }
    // Empties the record too, so each check sees only what was asked since the last one.
    std::string Take() { return std::exchange(told, {}); }
};

TEST_F(Hand, StandsOnItsCircle) {
    // The first card stands at angle 1.7311: 3000 * cos gives about -478.85 and 3000 * sin about
    // 2961.54.
    const auto slot = CardOperatorManager::GetOrgPosAndRot(0, 14);
    EXPECT_NEAR(slot.place.x, -478.85f, .1f);
    EXPECT_NEAR(slot.place.y, 2961.54f, .1f);
    Node* last = GinVodiMono::GetSingleCard(cards[13])->GetNode();
    EXPECT_LT(glm::distance(last->GetLocalPosition(), CardOperatorManager::GetOrgPosAndRot(13, 14).place), 1);
    // A single card takes the middle of the fan, like the second of three.
    EXPECT_EQ(CardOperatorManager::GetOrgPosAndRot(0, 1).place.x, CardOperatorManager::GetOrgPosAndRot(1, 3).place.x);
}

TEST_F(Hand, ADragMovesACardOrDiscardsIt) {
    const CardValue fifth = cards[4].mValue;
    // The left edge of card 9. With card 4 lifted out, the old card 9 has index 8, and the dragged
    // card goes in before it, hence 4->8.
    const Vec2 to = At(9);
    Drag(At(4), to);
    Up(to);
    EXPECT_EQ(Take(), "4->8 ");
    EXPECT_EQ(cards[8].mValue, fifth);
    Rest();

    const Vec2 table = At(3) + Vec2(0, 330);
    // A refused discard asks for nothing at all, not even a move, so card 3 is back in its slot
    // for the next drag.
    mayDiscard = false;
    Drag(At(3), table);
    Up(table);
    EXPECT_EQ(Take(), "");
    Rest();
    mayDiscard = true;
    Drag(At(3), table);
    engine.SetFocused(false);
    EXPECT_FALSE(CardOperatorManager::Instance()->GetChooseCard());
    Up(table);
    EXPECT_EQ(Take(), "") << "the window was lost: the card goes back";
    engine.SetFocused(true);
    Rest();
    const CardValue fourth = cards[3].mValue;
    Drag(At(3), table);
    Up(table);
    EXPECT_EQ(Take(), fmt::format("discard {} ", fourth));
    EXPECT_EQ(CardOperatorManager::Instance()->CardsList().size(), 13u);
}

TEST_F(Hand, TwoQuickTapsDiscard) {
    const CardValue third = cards[2].mValue;
    Tap(At(2));
    EXPECT_EQ(CardOperatorManager::Instance()->GetSelectedCardsCount(), 1);
    // The taps come at 100, 100.25 and 100.40. A gap of .25 is too long, .15 is short enough, and
    // it is measured from the second tap, not the first.
    now += .25;
    Tap(At(2));
    EXPECT_EQ(Take(), "");
    now += .15;
    Tap(At(2));
    EXPECT_EQ(Take(), fmt::format("discard {} ", third));
}

TEST_F(Hand, TheOnlySelectedCardIsDiscardedFromThePile) {
    Tap(At(1));
    Tap(At(6));
    Tell(eMsg::eThrowCardClick);
    EXPECT_EQ(Take(), "");
    // A second has passed, so this tap takes card 6 out of the selection instead of discarding it.
    // Card 1 remains, with the value 17 + 1 = 18.
    now += 1;
    Tap(At(6));
    Tell(eMsg::eThrowCardClick);
    EXPECT_EQ(Take(), "discard 18 ");
}

/// The server's word comes in the midst of a drag: every card is there afterwards, and none hangs at the finger.
TEST_F(Hand, AChangeEndsTheDrag) {
    Drag(At(5), At(5) + Vec2(90, 60));
    cards.pop_back();
    Fresh();
    EXPECT_FALSE(CardOperatorManager::Instance()->GetChooseCard());
    Up({900, 300});
    EXPECT_EQ(Take(), "");
    // Thirteen includes the card that was being dragged, which is kept out of the list during a
    // drag.
    EXPECT_EQ(CardOperatorManager::Instance()->CardsList().size(), 13u);

    Drag(At(5), At(5) + Vec2(90, 60));
    // The hand goes away under the finger, and the release that follows must not reach it.
    // TearDown then releases it a second time.
    CardOperatorManager::StaticRelease();
    Up({900, 300});
    EXPECT_EQ(Take(), "");
}

/// A lesson decides what the hand answers to, and each thing done leads to the next.
TEST_F(Hand, ALessonWaitsForAMoveAndForAGroup) {
    struct Lesson {
        int steps = 0;
        std::function<void()> next = [] {};
        Lesson() {
            RoomHooks::Get().lessons.isRunning = [] { return true; };
            RoomHooks::Get().lessons.goOn = [this] {
                ++steps;
                next();
            };
        }
        // The hooks outlive the test and hold a pointer to this object, so they are emptied before
        // it goes.
        ~Lesson() {
            RoomHooks::Get().lessons.isRunning = {};
            RoomHooks::Get().lessons.goOn = {};
        }
    } lesson;
    auto& hand = *CardOperatorManager::Instance();
    auto node = [this](int i) { return Ref(GinVodiMono::GetSingleCard(cards[static_cast<size_t>(i)])->GetNode()); };
    // A lesson runs but waits for nothing yet: taps select no card.
    Tap(At(1));
    EXPECT_EQ(hand.GetSelectedCardsCount(), 0);

    hand.SetGuideMoveEvent(node(4).Get(), 8);
    // The next task is set from inside the report of the first, so finishing the move must not
    // wipe it. The nodes are looked up at that moment, after the cards were reordered, and are
    // therefore the ones tapped below.
    lesson.next = [&] { hand.SetGuideGroupEvent({node(1), node(3), node(6)}); };
    const Vec2 table = At(3) + Vec2(0, 330);
    Drag(At(3), table);
    Up(table);
    EXPECT_EQ(Take().find("discard"), std::string::npos);
    Rest();
    EXPECT_EQ(lesson.steps, 0);
    const Vec2 to = At(9);
    Drag(At(4), to);
    Up(to);
    EXPECT_EQ(Take(), "4->8 ");
    EXPECT_EQ(lesson.steps, 1);
    EXPECT_FALSE(hand.GetGuideMoveEventCard());
    Rest();

    lesson.next = [] {};
    // Card 2 is one too many, so the group is not complete until it is tapped again; the order of
    // the taps does not matter. Time stands still between both taps on card 2, yet this double tap
    // discards nothing.
    for (int i : {6, 2, 1, 3}) Tap(At(i));
    EXPECT_EQ(lesson.steps, 1);
    EXPECT_FALSE(hand.IsCanBeDiscard());
    Tap(At(2));
    EXPECT_EQ(lesson.steps, 2);
    EXPECT_TRUE(hand.IsCanBeDiscard());
    EXPECT_EQ(hand.GetSelectedCardsCount(), 3);
    EXPECT_EQ(Take(), "");
}

TEST_F(Hand, TheOtherWayOfATapLiftsTheNeighboursToo) {
    // Each digit is a card's growth in tenths: 2 stands for scale 1.2, 1 for 1.1. The last card
    // has one neighbour to lift, and null counts as the first card.
    const auto& hand = CardOperatorManager::Instance()->CardsList();
    const struct {
        CardOperator* tapped;
        const char* tenths;
    } cases[] = {{hand[2].Get(), "01210000000000"}, {hand[13].Get(), "00000000000012"}, {nullptr, "21000000000000"}};
    for (auto [tapped, tenths] : cases) {
        UpdateScaleFactorWhenClick(tapped);
        Rest();
        std::string grown;
        for (auto& card : hand) grown += std::to_string(std::lround(card->GetNode()->GetLocalScale().x * 10) - 10);
        EXPECT_EQ(grown, tenths);
    }
}

}  // namespace
}  // namespace cr
