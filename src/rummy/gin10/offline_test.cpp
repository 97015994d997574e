/*
 * Plays the offline gin table on a built page and checks it from two sides: by messages and the
 * entities' own fields, and by clicks on what is shown. The fixture makes the page and reaches the
 * entities through GameCenter by id. The tests act for the own side, let waiting bring on the
 * other side's moves and the turn limit, then compare deck, pile, hands and settlement. One test
 * does plain row arithmetic without a page, and the last takes pictures at four points of play for
 * the listed screen shapes.
 */
#include <random>

#include "core/localization.h"
#include "core/shared_widgets.h"
#include "core/ui_test.h"
#include "core/xlua_mgr.h"
#include "engine/canvas.h"
#include "engine/robot.h"
#include "lobby/shape_rig.h"
#include "rummy/gin10/offline_ui.h"
#include "rummy/table/hand.h"

namespace cr {
namespace {

class Offline : public UiTest {
protected:
    Node* page = nullptr;

    explicit Offline(EngineConfig c = {}, const char* language = "eng") : UiTest(std::move(c)) {
        // Widgets, scripts and language have to be ready before Make, which builds the prefab and
        // its entities straight away.
        RegisterCoreWidgets();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage(language);
        page = Node::CreateRect("page", nullptr);
        page->Add<Canvas>();
        OfflineTable::Make(page);
    }
    // The derived destructor runs first, so the page goes while the base class still holds the
    // engine.
    ~Offline() override { page->Destroy(); }

    template <class T>
    T& Get(int id) {
        // Looked up afresh on each call, because a new round replaces the entities. The id must
        // fit T: the lookup casts dynamically, and a null result would be dereferenced here.
        return *GameCenter::Instance()->GetEntity<T>(id);
    }
    ServerSimu& Server() { return Get<ServerSimu>(GameEntity::SERVER); }
    Table& Pile() { return Get<Table>(GameEntity::TABLE); }
    Player& Self() { return Get<Player>(GameEntity::SELFPLAYER); }
    OtherPlayerL& Other() { return Get<OtherPlayerL>(GameEntity::OTHERPLAYER); }

    void Tell(int sender, int receiver, eMsg id, const Extra& extra = {}) {
        MsgMgr::Instance()->SendMsg(sender, receiver, id, extra);
    }
    // A reference or pointer taken from here does not outlive "again_btn", which destroys this
    // node and makes another.
    Node* Root() { return page->GetChild(0); }
    void Draw(bool pile) { Tell(GameEntity::SELFPLAYER, GameEntity::SERVER, eMsg::eGetCard, pile); }
    void Click(const char* path) {
        // A frame passes first, so that what the step before changed is in place when the click
        // looks for its target.
        Frame();
        EXPECT_EQ(Robot(*engine).Do(std::string("click ") + path), "ok");
    }
    bool Shows(const char* path) { return Root()->Find(path)->IsActive(); }

    /// Sorted, all 52 when none is lost or doubled.
    std::vector<CardValue> All() {
        std::vector<CardValue> all = Pile().mCards;
        for (auto* list : {&Server().mPokes, &Self().mPlayerNoSortVodi, &Other().mHandCard})
            for (auto& card : *list) all.push_back(card.mValue);
        std::ranges::sort(all);
        return all;
    }
    // A card is suit * 16 + rank: 17 to 29, 33 to 45, 49 to 61 and 65 to 77. The loops produce
    // them in rising order, so the result compares directly with the sorted All().
    static std::vector<CardValue> Pack() {
        std::vector<CardValue> pack;
        for (int suit = 1; suit <= 4; ++suit)
            for (int rank = 1; rank <= 13; ++rank) pack.push_back(suit * 16 + rank);
        return pack;
    }
    /// Another hand than the dealt one. Its cards leave the deck.
    void Hold(std::vector<CardValue> cards) {
        VodiList hand;
        // The old widgets go before the new hand arrives, since a widget belongs to a card value
        // and not to a hand.
        for (auto& card : Self().mPlayerNoSortVodi) HideCard(card.mValue);
        for (CardValue card : cards) hand.emplace_back(card);
        Tell(GameEntity::SERVER, GameEntity::SELFPLAYER, eMsg::eReceCard, hand);
        // Wanted cards are taken out of the deck alone. One may still be in the other hand or on
        // the pile, so a test that needs it to be unique removes it there itself. The replaced
        // hand is out of play, and All() then no longer has to equal Pack().
        std::erase_if(Server().mPokes, [&](auto& card) { return std::ranges::count(cards, card.mValue) > 0; });
    }
};

TEST_F(Offline, RandomChoicesKeepEveryCardOnce) {
    // The fixed seed makes a failure repeatable.
    std::mt19937 random(11);
    auto chance = [&](unsigned n) { return random() % n == 0; };
    for (int round = 0; round < 4; ++round) {
        Wait(.5);
        // 52 cards less two hands of 10 and the one turned up leaves 31.
        ASSERT_EQ(Server().mPokes.size(), 31u);
        ASSERT_EQ(Self().mPlayerNoSortVodi.size(), 10u);
        // The bound keeps a round that gets stuck from looping forever; the checks after the loop
        // then fail.
        for (int step = 0; Server().mTurn && step < 400; ++step) {
            if (Server().mTurn == GameEntity::SELFPLAYER) {
                if (chance(8)) {
                    Wait(23.2);  // too late, with or without a card
                } else if (Self().isCanGetCard()) {
                    Draw(Pile().mCards.size() > 1 && chance(2));
                } else if (chance(3)) {
                    const int sorts[] = {13, 14, 15};
                    Tell(GameEntity::UI, GameEntity::SELFPLAYER, static_cast<eMsg>(sorts[random() % 3]));
                    // The hand has 11 cards here, so the source index 0 to 10 is in range, while
                    // the target may also be 11, one past the last card.
                    Self().ChangeCard(static_cast<int>(random() % 11), static_cast<int>(random() % 12));
                } else {
                    Self().DiscardCard(Self().mPlayerNoSortVodi[random() % 11].mValue);
                }
            } else {
                // Short waits let the checks below also see states in the middle of the other
                // side's turn.
                Wait(.4);
            }
            ASSERT_EQ(All(), Pack());
            // Copies are sorted, because the shown hand may differ from the received one in order
            // but not in content.
            VodiList shown = Self().mPlayerHandSortVodi, held = Self().mPlayerNoSortVodi;
            VodiStrategy::SortValue(shown);
            VodiStrategy::SortValue(held);
            ASSERT_EQ(shown, held);
            ASSERT_EQ(CardOperatorManager::Instance()->CardsList().size(), held.size());
        }
        // Nobody declares in this test, so a round can end only by using up the deck.
        EXPECT_TRUE(Server().mPokes.empty());
        EXPECT_EQ(Server().mTurn, 0);
        // Laying out pauses .4 s after each of 20 cards, which makes 8 s, and the hand slides for
        // .6 s before that.
        Wait(10);  // both hands are laid out
        EXPECT_EQ(Root()->Find("JieSuan/SelfOri")->GetChildCount() + Root()->Find("JieSuan/SelfDead")->GetChildCount(),
                  10);
        EXPECT_EQ(
            Root()->Find("JieSuan/OtherOri")->GetChildCount() + Root()->Find("JieSuan/OtherDead")->GetChildCount(), 10);
        page->DestroyChildren();
        OfflineTable::Make(page);
    }
}

TEST_F(Offline, AMissedTurnGivesBackWhatWasTaken) {
    Wait(.5);
    const CardValue first = Pile().mCards.back();
    Draw(false);
    const CardValue drawn = Self().mPlayerNoSortVodi.back().mValue;
    Draw(false);  // one a turn
    EXPECT_EQ(Self().mPlayerNoSortVodi.size(), 11u);
    // The turn limit runs out during this wait. The drawn card lands on the pile above the first
    // one, and the turn passes on.
    Wait(23);
    EXPECT_EQ(Pile().mCards, (std::vector{first, drawn}));
    EXPECT_EQ(Self().mPlayerNoSortVodi.size(), 10u);
    EXPECT_EQ(Server().mTurn, GameEntity::OTHERPLAYER);
    Draw(false);  // not in turn
    EXPECT_EQ(Self().mPlayerNoSortVodi.size(), 10u);
    // The other side has drawn but not yet thrown.
    EXPECT_EQ(Other().mHandCard.size(), 11u);
    Wait(1.1);
    EXPECT_EQ(Other().mHandCard.size(), 10u);
    const CardValue thrown = Pile().mCards.back();
    Draw(true);
    EXPECT_EQ(Self().mPlayerNoSortVodi.back().mValue, thrown);
    // The limit passes again: the card taken from the pile returns to index 2, and the other
    // side's next throw makes the fourth.
    Wait(23);
    ASSERT_EQ(Pile().mCards.size(), 4u);
    EXPECT_EQ(Pile().mCards[2], thrown);
    EXPECT_EQ(All(), Pack());
}

struct Ending {
    std::vector<CardValue> hand;
    CardValue drawn;
    const char *button, *other;
    // Numbers of cards laid out, not points.
    int melds, deadwood;
};

TEST_F(Offline, KnockAndGin) {
    // In the last hand 17 to 20 are a run and 37, 53, 69 three fives, 7 cards in melds. The king
    // 77 is thrown, and 33, 66, 51 remain: an ace, a two and a three, 3 cards worth 6 points,
    // hence a knock.
    const Ending endings[] = {
        // Three melds and a stray card: it is the discard.
        {{17, 18, 19, 20, 37, 53, 69, 75, 76, 77}, 45, "Hook/Gen", "Hook/Kike", 10, 0},
        // 4, 4 and 3 cards: the highest of the fours goes.
        {{17, 18, 19, 20, 37, 53, 69, 21, 75, 76}, 77, "Hook/Gen", "Hook/Kike", 10, 0},
        {{17, 18, 19, 37, 53, 69, 33, 66, 51, 20}, 77, "Hook/Kike", "Hook/Gen", 7, 3},
    };
    for (const Ending& e : endings) {
        Wait(.5);
        Hold(e.hand);
        // The deck is drawn from its end, so the card is removed from wherever it lies and put
        // back last.
        std::erase(Server().mPokes, VodiData(e.drawn));
        std::erase_if(Other().mHandCard, [&](auto& c) { return c == e.drawn || std::ranges::count(e.hand, c.mValue); });
        Server().mPokes.emplace_back(e.drawn);
        EXPECT_FALSE(Shows("Hook/Gen") || Shows("Hook/Kike"));
        Click("Hook/getCard");
        Click("Down/Auto");
        ASSERT_TRUE(Shows(e.button));
        EXPECT_FALSE(Shows(e.other));
        Click(e.button);
        EXPECT_EQ(Server().mTurn, 0);
        Wait(10);
        EXPECT_FALSE(Shows("Hook"));
        EXPECT_EQ(Root()->Find("JieSuan/SelfOri")->GetChildCount(), e.melds);
        EXPECT_EQ(Root()->Find("JieSuan/SelfDead")->GetChildCount(), e.deadwood);
        // Longer than the turn limit, to show that no timer starts another turn after the
        // settlement.
        Wait(30);
        EXPECT_EQ(Server().mTurn, 0);
        Click("again_btn");
    }
}

TEST_F(Offline, TheOfferGoesWithTheCardThatMadeIt) {
    Wait(.5);
    // These ten cards are all in melds already, so gin is on offer whatever card is drawn.
    Hold({17, 18, 19, 20, 37, 53, 69, 75, 76, 77});
    Draw(false);
    Tell(GameEntity::UI, GameEntity::SELFPLAYER, eMsg::eAutoClick);
    ASSERT_TRUE(Shows("Hook/Gen"));
    Wait(23);
    EXPECT_FALSE(Shows("Hook/Gen"));
}

TEST_F(Offline, ATappedCardIsThrown) {
    Wait(1.5);
    Click("Hook/getCard");
    Wait(1);
    auto& row = CardOperatorManager::Instance()->CardsList();
    ASSERT_EQ(row.size(), 11u);
    const CardValue last = row.back()->GetValue();
    // The card is tapped at its place on the screen, which selects it; the Play button then throws
    // the selection.
    const Node* n = row.back()->GetNode();
    const Vec2 at = WorldToScreen(n, n->GetPosition());
    Click(fmt::format("{} {}", at.x, at.y).c_str());
    Click("Down/Play");
    EXPECT_EQ(Pile().mCards.back(), last);
    Wait(1.5);
    Click("stackPos/card(Clone)#2");  // what the other side threw
    EXPECT_EQ(Self().mPlayerNoSortVodi.size(), 11u);
}

TEST(OfflineRow, IsCentred) {
    // Nine cards in three melds have 6 inner steps and 2 between melds, so 8 steps share the free
    // width.
    EXPECT_FLOAT_EQ(CardRow::GetMeldOri(6, 3).step, 37.25f);
    EXPECT_FLOAT_EQ(CardRow::GetMeldOri(6, 3).origin, -293);
    // The centre of the first card is half the row's steps left of zero: 5 cards give 4 * 76 / 2 =
    // 152. With 8 cards the step shrinks below 76, to 340 / 7.
    const std::pair<int, float> kLoose[] = {{1, 0}, {2, -38}, {5, -152}, {8, -170}};
    for (auto [cards, first] : kLoose)
        EXPECT_NEAR(CardRow::GetDeadWoodOri(cards - 1).origin + CardRow::kCard / 2, first, .01f) << cards;
}

class OfflineLook : public Offline {
protected:
    explicit OfflineLook(const LookShape& s) : Offline(s.GetConfig(GetShotsFolder()), s.language) {}
    // The base leaves this pure virtual; the empty body allows Shoot to create the fixture itself,
    // once per shape.
    void TestBody() override {}

public:
    static void Shoot(const LookShape& s) {
        OfflineLook t(s);
        Robot robot(*t.engine);
        const Shots shot{GetShotsFolder(), robot, s};
        t.Wait(1.5);
        t.Click("Hook/getCard");
        t.Wait(1);
        shot("offline_1draw");
        t.Self().DiscardCard(t.Self().mPlayerNoSortVodi.back().mValue);
        t.Wait(2);
        t.Hold({17, 18, 19, 37, 53, 69, 33, 66, 51, 20});
        for (CardValue card : {17, 18, 19, 37, 53, 69, 33, 66, 51, 20}) {
            std::erase(t.Other().mHandCard, VodiData(card));
            HideCard(card);
        }
        t.Draw(true);
        t.Click("Down/Auto");
        t.Wait(1);
        shot("offline_2knock");
        t.Click("Hook/Kike");
        t.Wait(10);
        shot("offline_3end");
        t.Click("again_btn");
        t.Wait(.5);
        t.Draw(false);
        // With the deck emptied, the own discard leaves the other side nothing to draw, which
        // brings up the end without playing a whole round.
        t.Server().mPokes.clear();
        t.Self().DiscardCard(t.Self().mPlayerNoSortVodi.back().mValue);
        t.Wait(2);
        shot("offline_4empty");
    }
};

TEST(OfflinePictures, EveryShape) {
    for (const LookShape& s : kLookShapes) OfflineLook::Shoot(s);
}

}  // namespace
}  // namespace cr
