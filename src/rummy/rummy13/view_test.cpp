/*
 * Tests the table's view against a ScriptedTable: fields are changed, a message is told, and
 * nodes, heads and texts are looked at after a chosen time. The waits matter, since many tests
 * look once while a card is flying and again when it has landed. The fixture's Open seats six
 * players, the own one with role 10, and gives a hand of 13; tests about watchers, hosts or
 * tournaments open the table directly instead.
 */
#include <gtest/gtest.h>

#include "core/android_back.h"
#include "core/ear.h"
#include "lobby/game_choice.h"
#include "rummy/rummy13/scripted_table.h"

namespace cr {
namespace {

class GameView : public testing::Test {
protected:
    ScriptedTable t;
    LogLines log;
    // Not owned, and not reset when the view closes: a test that closes it has to open again
    // before using this.
    game_view* view = nullptr;

    // Seats are filled from the own one onward. With ownSeat 4, role 10 sits at 4, 11 at 5, 12 at
    // 0 and 13 at 1. The hand is cards 17 to 29, ready before the view opens.
    void Open(int ownSeat = 0) {
        for (int i = 0; i < 6; ++i) t.Sit((ownSeat + i) % 6, i ? "Player" : "Asha", i, 10'000, i ? 10 + i : 10);
        for (int card = 17; card < 30; ++card) t.cards.emplace_back(card);
        view = t.Open();
        view->InitCardOperatorAndGroupOperator(&t);
        t.Pass(.5);
    }
    // Counts the cards the view holds, not those in t.cards; the two differ while a card is
    // flying.
    static size_t HandSize() { return CardOperatorManager::Instance()->CardsList().size(); }
    // One assignment fills both the hand and the picked card, which have to name the same card
    // when the message goes out.
    void Pick(CardValue card) {
        t.cards.emplace_back(t.picked = card);
        Tell(eMsg::ePickCard);
    }
};

TEST_F(GameView, TheOwnSeatIsAlwaysInFront) {
    Open(4);
    auto* heads = view->mGameHead();
    for (int place = 0; place < 6; ++place)
        EXPECT_EQ(heads->GetHeadInfoByPos((4 + place) % 6), view->mHeadInfo()[static_cast<size_t>(place)].get());
    EXPECT_EQ(heads->GetRoleId(heads->GetHeadInfoByPos(1)->mHead->GetNode()->GetParent()), "13");
    log.Clear();
    // There is no seat 6 at a table of six: the call falls back to seat 0 and logs exactly one
    // line.
    EXPECT_EQ(heads->GetHeadInfoByPos(6), heads->GetHeadInfoByPos(0));
    EXPECT_EQ(log.Count(), 1u);

    // Role 12 sat down third, at seat (4 + 2) % 6 = 0, so it is the head of seat 0 that must
    // become empty.
    t.players[2]->mActionState(ePlayerActionState::eLeaveTable);
    Tell(eMsg::ePlayerLevelGame, std::string("12"));
    EXPECT_EQ(heads->GetHeadInfoByPos(0)->mPlayerId, "");
    EXPECT_FALSE(heads->GetHeadInfoByPos(0)->mState->IsActive());
}

TEST_F(GameView, TheTimerWarnsOnceInItsLastFifth) {
    Open();
    Ear warn(eMsg::eTurnTimeWarn);
    // Somebody else's turn comes first: 17 of its 18 seconds pass and no warning may be heard.
    t.Turn(3, 57);
    t.Pass(17);
    EXPECT_EQ(warn.heard, 0);
    t.Turn(0, 57);
    auto* ring = view->mHeadInfo()[0]->mTime.Get();
    // The warning has to fall between 13.9 and 14.2 seconds into the turn. The last wait brings
    // the sum to 20.2, past the 18 of GetTurnTime, and must neither warn again nor leave the ring
    // filled.
    t.Pass(13.9);
    EXPECT_EQ(warn.heard, 0);
    EXPECT_GT(ring->GetColor().g, .5f);
    t.Pass(.3);
    EXPECT_EQ(warn.heard, 1);
    EXPECT_LT(ring->GetColor().g, .5f);
    t.Pass(6);
    EXPECT_EQ(warn.heard, 1);
    EXPECT_EQ(ring->GetFill(), 0);
}

TEST_F(GameView, WhoseTimeRanOutIsToldSo) {
    Open();
    t.Turn(0, 57);
    const auto* line = view->GetNode()->Find("firstView_tr/turn_tr")->GetInChildren<Text>(true);
    // Told before the next turn starts: the words must outlast that change of turn and be gone
    // four seconds later.
    Tell(eMsg::eForceDiscard);
    t.Turn(1, 57);
    EXPECT_EQ(line->GetText(), Localization::GetStr("TURN_TIME_OUT"));
    t.Pass(4);
    EXPECT_NE(line->GetText(), Localization::GetStr("TURN_TIME_OUT"));
}

TEST_F(GameView, APickedCardFliesIntoTheHand) {
    Open();
    t.Turn(0, 57);
    Pick(44);
    t.Pass(.1);
    // The table already has 14 cards, but the view takes the new one into the hand only when it
    // lands.
    EXPECT_EQ(HandSize(), 13u);
    // The player sorts meanwhile: the card still arrives, once.
    Tell(eMsg::eFreshCards);
    EXPECT_EQ(HandSize(), 13u);
    t.Pass(.4);
    EXPECT_EQ(HandSize(), 14u);
    EXPECT_TRUE(view->mNodes.circleBlure_tr->IsActive());
    t.DiscardCard(44);
    // The other way round there is no delay: a discarded card leaves the hand at once, and its
    // node hangs under the pile from the start.
    EXPECT_EQ(HandSize(), 13u);
    EXPECT_EQ(GinVodiMono::GetSingleCard(GinVodiData(44))->GetNode()->GetParent(),
              view->mNodes.ThrowCardParent_tr.Get());

    // While the table is rebuilt nothing flies, so the 13 cards left become 14 without any time
    // passing.
    t.rebuild = true;
    Pick(45);
    EXPECT_EQ(HandSize(), 14u);
}

/// The hand makes room as the card sets out, and is heard again when it is there.
TEST_F(GameView, WhoHasPickedPlaysOnAtOnce) {
    Open();
    t.Turn(0, 57);
    auto& input = t.engine.GetInput();
    // Looks the card up anew on each call, because the hand moves and its list grows between the
    // checks.
    const auto hears = [&](size_t i) {
        const Node* n = CardOperatorManager::Instance()->CardsList().at(i)->GetNode();
        return input.Hears(WorldToScreen(n, n->GetPosition()) - Vec2(40, 0));
    };
    Pick(44);
    t.Pass(.1);
    EXPECT_FALSE(hears(5));
    // Now .35 seconds after the pick, every card must hear again, the new one included.
    t.Pass(.25);
    for (size_t i = 0; i < 14; ++i) EXPECT_TRUE(hears(i)) << i;

    const auto hearsPile = [&] {
        const Node* pile = view->mNodes.ThrowCardParent_tr.Get();
        return input.Hears(WorldToScreen(pile, pile->GetPosition()));
    };
    t.DiscardCard(44);
    // The pile is checked on both sides of the landing: still deaf at .25 seconds after the
    // discard, hearing at .35.
    t.Pass(.25);
    EXPECT_FALSE(hearsPile());
    t.Pass(.1);
    EXPECT_TRUE(hearsPile());
}

/// What was on the pile, and comes to the hand, is a card of the hand.
TEST_F(GameView, ACardFromThePileBelongsToTheHand) {
    Open();
    Node* pile = view->mNodes.ThrowCardParent_tr.Get();
    t.Turn(3, 44);
    ASSERT_EQ(pile->GetChildCount(), 1);
    // The same node is followed through the whole test: it lies on the pile, goes to the hand, is
    // thrown and comes back. On the pile it carries an EventListener, which must be gone once it
    // is in the hand.
    Node* n = pile->GetChild(0);
    EXPECT_TRUE(n->Get<EventListener>());
    t.Turn(0, 44);
    Pick(44);
    t.Pass(.5);
    EXPECT_FALSE(n->Get<EventListener>());

    // The server refuses the discard while the card is flying.
    t.DiscardCard(44);
    t.Pass(.1);
    // DiscardCard took it out of the list, so the refusal is played by putting it back and telling
    // the hand to refresh.
    t.cards.emplace_back(44);
    Tell(eMsg::eFreshCards);
    t.Pass(.2);
    const Vec3 early = n->GetLocalPosition();
    t.Pass(2);
    // Only .2 seconds after the refusal the card must already be near its place, so the flight to
    // the pile may not carry on. In the end it lies at index 13 of 14, the last place.
    EXPECT_LT(glm::distance(early, n->GetLocalPosition()), 300);
    EXPECT_LT(glm::distance(n->GetLocalPosition(), CardOperatorManager::GetOrgPosAndRot(13, 14).place), 1);
}

TEST_F(GameView, OnlyWhoMustDiscardSeesTheGlow) {
    Open();
    t.Turn(0, 57);
    Pick(44);
    // The turn moves on before any time has passed, so the card lands in somebody else's turn and
    // must not light the glow.
    t.Turn(3, 57);  // the server has played for the player
    t.Pass(1);
    EXPECT_FALSE(view->mNodes.circleBlure_tr->IsActive());
}

/// A card can be thrown twice in a round.
TEST_F(GameView, AReplayLeavesTheNewestOnThePile) {
    Open();
    t.rebuild = true;
    // Six throws, of which the pile keeps the newest four. Card 40 comes first and last and must
    // count as the newest, not be dropped as the oldest.
    for (CardValue card : {40, 41, 42, 43, 44, 40}) {
        t.rivalDiscard.set_id("12");
        t.rivalDiscard.set_card(card);
        Tell(eMsg::eRivalDisCard);
    }
    t.rebuild = false;
    Tell(eMsg::eRebuildGameEnd);
    std::vector<CardValue> left;
    for (Node* n : view->mNodes.ThrowCardParent_tr->GetChildren()) {
        left.push_back(n->Get<GinVodiMono>()->value);
        // The size is taken after the push, so only the fourth child, the top card, may have a
        // listener.
        EXPECT_EQ(n->Get<EventListener>() != nullptr, left.size() == 4);
    }
    EXPECT_EQ(left, (std::vector<CardValue>{42, 43, 44, 40}));
}

/// Somebody took the newest card and left: the server names the one that lay below.
TEST_F(GameView, TheTurnsCardLiesOnTop) {
    Open();
    Node* pile = view->mNodes.ThrowCardParent_tr.Get();
    for (CardValue card : {40, 41, 42}) {
        t.rivalDiscard.set_id("12");
        t.rivalDiscard.set_card(card);
        Tell(eMsg::eRivalDisCard);
    }
    // Card 42 must go, because the turn names 41: 40 and 41 stay, with 41 on top and able to be
    // pressed.
    t.Turn(0, 41);
    ASSERT_EQ(pile->GetChildCount(), 2);
    EXPECT_EQ(pile->GetChild(1)->Get<GinVodiMono>()->value, 41);
    EXPECT_TRUE(pile->GetChild(1)->Get<EventListener>());

    // A stock that grows, here from 72 to 92, tells the view that the pile was used up; only the
    // card the turn names may stay.
    t.remain += 20;  // the stock had run out, and was made of the pile
    t.Turn(3, 41);
    ASSERT_EQ(pile->GetChildCount(), 1);
    EXPECT_EQ(pile->GetChild(0)->Get<GinVodiMono>()->value, 41);
}

/// The server took the pick back while the card was on its way.
TEST_F(GameView, ACardThatGoesBackToTheCacheIsNotPicked) {
    Open();
    Pick(44);
    t.Pass(.1);
    t.cards.pop_back();
    // The card's node is taken away in mid-flight. The landing must not bring it into the hand,
    // and a later pick of the same card has to work as usual.
    GinVodiCache::Instance()->Add2Cache(GinVodiMono::GetSingleCard(GinVodiData(44)));
    Tell(eMsg::eFreshCards);
    t.Pass(1);
    EXPECT_EQ(HandSize(), 13u);
    Pick(44);
    t.Pass(1);
    EXPECT_EQ(HandSize(), 14u);
}

TEST_F(GameView, NothingIsLeftWhenItCloses) {
    const auto close = [] { UIManager::Instance()->CloseView("game_view"); };
    // Ways to close the view at an awkward time. They reach view through the fixture, so each one
    // acts on the view its round has just opened.
    const std::function<void()> moments[] = {
        close,
        [&] {
            Pick(44);
            t.Pass(.1);
            close();
        },
        [&] {
            t.Turn(0, 57);
            t.DiscardCard(17);
            t.Pass(.1);
            close();
        },
        [&] {  // from inside the messages of a turn, its warning, a pick that lands
            Ear ear(eMsg::eTurnTimeWarn, [&](auto&) { close(); });
            t.Turn(0, 57);
            t.Pass(18);
        },
        [&] {
            Ear ear(eMsg::eFreshCards, [&](auto&) { close(); });
            Pick(44);
            t.Pass(1);
        },
        [&] {
            Ear ear(eMsg::eShowGinKnock, [&](auto&) { close(); });
            view->DisableAllTableThing();
        },
    };
    for (auto& moment : moments) {
        Open();
        // A Ref and not a pointer, since it reads as empty once the node has been destroyed.
        Ref<Node> table = view->mNodes.secondView_tr;
        moment();
        EXPECT_FALSE(game_view::mIns);
        EXPECT_FALSE(table);
        // Gives anything still due a second to run after the close, when it would show itself as a
        // leftover card or node.
        t.Pass(1);
        EXPECT_TRUE(GinVodiMonoUtil::Instance()->mCards.empty());
        EXPECT_FALSE(Node::FindInScene("game_view3dParent"));
        EXPECT_FALSE(CardOperatorManager::Exists());
        // All rounds share one table, and Open adds players and cards to what is there, so it has
        // to be emptied in between.
        t.cards.clear();
        t.players = WarpPlayers(6);
        t.turn = nullptr;
    }
}

// Hiding the views must take the table's node along, and bringing them back must show it again.
TEST_F(GameView, TheTableHidesWithItsView) {
    Open();
    UIManager::Instance()->HideAll();
    EXPECT_FALSE(view->mNodes.secondView_tr->IsActive());
    UIManager::Instance()->RecoverAllWhenCancelInvite();
    EXPECT_TRUE(view->mNodes.secondView_tr->IsActive());
}

// The least a view needs to lie over the table; it is registered below under the shop's name.
struct Shop : UIBase {
    ViewType GetViewType() const override { return ViewType::Pop; }
};

TEST_F(GameView, AShowClosesWhatLiesOverTheTable) {
    Open();
    UIManager::RegistView<Shop>("innerStore_view");
    const Ref shop = UIManager::Instance()->OpenView("innerStore_view");
    ASSERT_TRUE(shop);
    t.Pass(1);
    view->DisableTopUIs();
    EXPECT_FALSE(shop);
    for (auto& part : {view->mNodes.pileCard_tr, view->mNodes.chatBtn_tr})
        EXPECT_TRUE(Engine::Get().GetInput().HasJustCome(part.Get())) << "a press was meant for the shop";
}

TEST_F(GameView, TheBackKeyAsksToLeave) {
    Open();
    Ear leave(eMsg::eClickExitGame);
    AndroidBackInvoke::DoBack();
    EXPECT_EQ(leave.heard, 1);
}

TEST_F(GameView, AHostStartsOnceSomebodyIsThere) {
    // Set before the view opens, so that it opens as the host's. Alone, the host sees the start
    // button but cannot press it; a second player and eFreshPlayer enable it.
    GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateMaster;
    t.Sit(0, "Asha", 1, 100);
    view = t.Open();
    auto* start = view->getButton(view->mNodes.Start_tr.Get());
    EXPECT_TRUE(view->mNodes.Start_tr->IsActive());
    EXPECT_EQ(start->mState(), ButtonWarp::eDisable);
    t.Sit(3, "Zola", 2, 100);
    Tell(eMsg::eFreshPlayer);
    EXPECT_EQ(start->mState(), ButtonWarp::eNormal);
    auto* guest = view->mHeadInfo()[3].get();
    EXPECT_TRUE(guest->mDec->IsActive());
    EXPECT_FALSE(view->mHeadInfo()[0]->mDec->IsActive());
    Tell(eMsg::eNotifyGameBegin);
    EXPECT_FALSE(guest->mDec->IsActive());
    EXPECT_FALSE(view->mNodes.Start_tr->IsActive());
}

TEST_F(GameView, WhoComesBackSeesTheMoneyOfAll) {
    Open();
    UIManager::Instance()->CloseView("game_view");
    // No time passes after opening, so the sums must be there at once. Place 0, the own one, is
    // left out.
    view = t.Open();  // before the players' first round
    for (int place = 1; place < 6; ++place)
        EXPECT_EQ(view->mHeadInfo()[static_cast<size_t>(place)]->mCoinTex->GetText(), "10,000");
}

TEST_F(GameView, ADropCostsGoldButNeverMoreThanThereIs) {
    Open();
    auto money = [this](int place) { return view->mHeadInfo()[static_cast<size_t>(place)]->mCoinTex->GetText(); };
    EXPECT_EQ(money(2), "10,000");
    // 20 points cost 1,000 here, so 50 gold each. 400 points would cost 20,000 and stop at 0, and
    // the largest int must end there too instead of overflowing in the product.
    t.players[2]->mMisc = 20;
    Tell(eMsg::ePlayerDroped, std::string("12"));
    t.players[3]->mMisc = 400;
    t.players[4]->mMisc = std::numeric_limits<int>::max();
    for (auto* role : {"13", "14"}) Tell(eMsg::eRivalDeclaredShowChipDown, std::string(role));
    t.Pass(3);
    EXPECT_EQ(money(2), "9,000");
    EXPECT_EQ(money(3), "0");
    EXPECT_EQ(money(4), "0");
    // The player's data has to stop at 0 as well, not just the text on the head.
    EXPECT_EQ(t.players[3]->mGamePlayer->info().gold(), 0);
}

TEST_F(GameView, WhoIsPlayedForKeepsTheSignWhenAnotherLeaves) {
    Open();
    // No message announces this. The sign has to appear on the right head when role 13 leaves and
    // the heads are refreshed.
    t.players[2]->mGamePlayer->mutable_info()->set_trusteeship(true);
    t.players[3]->mActionState(ePlayerActionState::eLeaveTable);
    Tell(eMsg::ePlayerLevelGame, std::string("13"));
    EXPECT_TRUE(view->mHeadInfo()[2]->mRobot->IsActive());
    EXPECT_FALSE(view->mHeadInfo()[1]->mRobot->IsActive());
}

TEST_F(GameView, WhoWatchesSeesTheWildCard) {
    // Opened without the fixture's Open: nobody sits down and the hand is empty, as for a watcher.
    // Card 34 must still reach the pile, and exactly one wild card lie by the stock at full scale.
    view = t.Open();
    t.Deal(0, 34, 5);
    EXPECT_EQ(GinVodiMono::GetSingleCard(GinVodiData(34))->GetNode()->GetParent(),
              view->mNodes.ThrowCardParent_tr.Get());
    std::vector<GinVodiMono*> wild;
    view->mNodes.pileCard_tr->GetParent()->CollectInChildren(wild);
    ASSERT_EQ(wild.size(), 1u);
    EXPECT_EQ(wild[0]->GetNode()->GetLocalScale().x, 1);
}

TEST_F(GameView, TheTournamentHasItsOwnChips) {
    t.Sit(0, "Asha", 1, 100, 10);
    view = t.Open<GinPRIX13GameViewCreator>();
    auto* places = view->GetFunctionModel<Gin3DPosModel>();
    // Only the creator differs from the other tests, so a chip equal to the scene's usual one
    // would mean that its model was not used.
    EXPECT_NE(places->mChip(), SceneUIInfoMgr::Instance()->mChipOb());
}

}  // namespace
}  // namespace cr
