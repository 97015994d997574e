/*
 * Presses the buttons of a 13-card table and plays the server's part, then checks what was asked
 * of the server and what the screen shows. Click and NextAsked or AllAsked cover the way out, Say
 * and its relatives the way in, and Wait lets animations and windows settle in between. Tests
 * start with Open and Begin, or StartRound for both; those that go through several games leave the
 * table before the next one. PanelsLook runs the same steps in different shapes and languages,
 * mainly for pictures.
 */
#include <gmock/gmock.h>

#include "boot/pool_init.h"
#include "contracts/role_lobby.pb.h"
#include "core/android_back.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "engine/store.h"
#include "engine/widgets.h"
#include "lobby/game_choice.h"
#include "lobby/shape_rig.h"
#include "rummy/rummy13/drop.h"
#include "rummy/rummy13/flow_rig.h"
#include "rummy/rummy13/objective.h"
#include "rummy/rummy13/stages.h"
#include "rummy/table/chips.h"
#include "rummy/table/game_view.h"
#include "rummy/table/hand.h"

namespace cr {
namespace {

/// The table as the player uses it: buttons are pressed on the screen, and the server hears of it.
class PanelsTest : public FlowRig {
protected:
    // The default shape serves the plain tests, while PanelsLook hands in the shape of its
    // parameter.
    explicit PanelsTest(const LookShape& s = {1280, 720, "eng"}) : FlowRig(s.GetConfig(GetShotsFolder())) {}
    // Without a folder for the pictures this does nothing, so the tests run the same either way.
    void Shoot(const std::string& name) {
        if (const char* folder = GetShotsFolder()) {
            EXPECT_EQ(player.Do(fmt::format("shot {}/{}.png", folder, name)), "ok");
        }
    }

    void Open(PlayMethodType game = PlayMethodType::Play_13) {
        GameChoice::Get().mCurChooseGameType = game;
        // Only the pool has an entry to pay. LeavingAsksWhatItCosts finds these 1500 again in its
        // question.
        EnterTable(game, game == PlayMethodType::Play_Pool ? 1500 : 0);
        Wait(1.5);
        ASSERT_TRUE(game_view::mIns);
    }
    /// Whose turn it is first.
    void Begin(const char* first = kSelf) {
        Deal(first);
        Wait(1.5);
    }
    // Tests that need the time between sitting down and the deal, such as Dropping, call Open and
    // Begin themselves.
    void StartRound(const char* first = kSelf, PlayMethodType game = PlayMethodType::Play_13) {
        Open(game);
        Begin(first);
    }
    // The click only asks; the card comes with the server's answer, so both are needed to get a
    // hand of 14.
    void PickFromStock() {
        Click("pileCard_tr");
        SayCard(CMD_S2C_GAME_PICK, kDiamond + 3);
        Wait(1);
    }
    // The win is fixed at 500. The second argument is the purse after the round, with the win
    // already in it.
    static void SayWon(const char* role, int money) {
        gin::game::Over over;
        over.set_winerid(role);
        over.set_totalwin(500);
        auto& settle = *over.add_settles();
        settle.set_id(role);
        settle.set_gold(500);
        settle.set_totalmoney(money);
        Say(CMD_S2C_GAME_OVER, over);
    }
    static void SayDrop(int state) {
        gin::game::DropCurRoundRsp drop;
        drop.set_dropstate(state);
        drop.set_lostmoney(20);
        Say(CMD_S2C_GAME_DROP_CUR_ROUND, drop);
    }
    static constexpr const char* kQuestion = "comPopWindow_view/ViewNode_tr/contentNode/content_txt";
    static game_view::Nodes& At() { return game_view::mIns->mNodes; }
    static Node* Find(const char* path) { return At().firstView_tr->Find(path); }
    // Being active is not enough, because some parts are hidden by scaling them to 0. A node that
    // has gone counts as not shown.
    static bool IsShown(const Ref<Node>& n) { return n && n->IsActive() && n->GetLocalScale().x > 0; }
    static Rect GetBox(const char* path) { return GetBox(Find(path)); }
    // Two opposite corners are enough here as long as the node is not turned on the screen.
    static Rect GetBox(const Node* n) {
        const Vec2 low = WorldToScreen(n, n->ToWorld(Vec3(n->GetRect().Min(), 0)));
        const Vec2 high = WorldToScreen(n, n->ToWorld(Vec3(n->GetRect().Max(), 0)));
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
};

TEST_F(PanelsTest, PickingSortingAndGrouping) {
    StartRound();
    Click("pileCard_tr");
    // The request has to name the stock as the place to pick from.
    EXPECT_EQ(NextAsked<gin::game::PickCard>(CMD_C2S_GAME_PICK).picktype(), pickCardType::mPile);
    SayCard(CMD_S2C_GAME_PICK, kDiamond + 3);
    Wait(1);

    // Puts the given values first and the rest of the hand behind them in their old order. The
    // values are taken over without looking, so they must be in the hand. A card that is there
    // twice would be left once, as its value is already found in the order.
    auto lay = [](std::initializer_list<CardValue> values) {
        CardList cards = Flow().mCards();
        std::vector<CardValue> order(values);
        for (auto& card : cards)
            if (std::ranges::find(order, card.mValue) == order.end()) order.push_back(card.mValue);
        CardList now;
        for (CardValue v : order) now.emplace_back(v);
        Flow().SetCards(now);
    };
    // Nine cards are laid out of order with the odd diamond among them, and the other five follow,
    // so sorting has something to do.
    lay({kClub + 13, kDiamond + 3, kClub + 1, kClub + 4, kClub + 2, kClub + 9, kClub + 7, kClub + 11, kClub + 10});
    Click("Sort_tr");
    const auto sorted = Cards();
    int melds = 0;
    bool isLoose = false;
    for (auto& group : Flow().mGroups().GetGroups()) {
        // Once a loose group has been seen, no valid one may follow: valid, valid, loose passes,
        // while valid, loose, valid fails at the third.
        EXPECT_FALSE(isLoose && group.isValid());
        isLoose |= !group.isValid();
        melds += group.isValid();
    }
    EXPECT_GT(melds, 0);
    EXPECT_EQ(sorted.size(), 14u);

    // Two cards of different suits are no group; three in a row are, wherever they lay.
    auto select = [this](std::initializer_list<CardValue> values) {
        for (CardValue value : values) {
            PointerEvent tap;
            GinVodiMono::GetSingleCard(GinVodiData(value))->GetNode()->Get<CardOperator>()->OnPointerClick(tap);
            Wait(.5);  // not a double tap
        }
    };
    const auto isLit = [] { return !At().Group_tr->Get<Image>()->IsGrey(); };
    EXPECT_FALSE(isLit()) << "there is nothing to group";
    // A refused group leaves the order of the hand alone but still lifts the selection, so the
    // next selection starts from nothing.
    select({kClub + 9, kDiamond + 3});
    EXPECT_TRUE(isLit());
    Click("Group_tr");
    EXPECT_EQ(Cards(), sorted);
    EXPECT_EQ(CardOperatorManager::Instance()->GetSelectedCardsCount(), 0);
    select({kClub + 13, kClub + 11, kClub + 12});
    Click("Group_tr");
    const auto grouped = Cards();
    // The group goes to the front of the hand. Its inner order is left open, as the cards were
    // tapped king, jack, queen.
    EXPECT_THAT(std::vector(grouped.begin(), grouped.begin() + 3),
                testing::UnorderedElementsAre(kClub + 11, kClub + 12, kClub + 13));
    EXPECT_EQ(Cards().size(), 14u);
}

/// By them it takes gold when the time runs out, or when the player leaves.
TEST_F(PanelsTest, TheServerKnowsTheGroupsThatAreShown) {
    StartRound();
    std::vector<CardGroup> told;
    // Each entry is one step, and the steps build on each other: a pick, a discard, a move, a sort
    // and a reconnection. After each the groups last sent must equal those the client believes the
    // server has.
    const std::function<void()> changes[] = {
        [&] { Click("pileCard_tr"); },
        [&] { SayCard(CMD_S2C_GAME_PICK, kDiamond + 3); },
        [&] { Flow().DiscardCard(kClub + 8); },
        [&] { SayCard(CMD_S2C_GAME_DISCARD, kClub + 8); },
        [&] { Flow().ChangeCard(1, 9); },
        [&] { Click("Sort_tr"); },
        [&] {  // the link was lost
            Say(CMD_S2C_GAME_ENTER, MakePlayers<gin::game::EnterGameRsp>());
            Say(CMD_S2C_GAME_PLAY, MakeReplay().Tell(0, kSelf, 1));
            // What was told before the cut no longer counts, so groups have to be sent again for
            // the comparison to hold.
            told.clear();
            Say(CMD_S2C_GAME_TURN, MakeTurn(kOther));
        },
    };
    for (auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        change();
        Wait(1);
        // Groups travel with a discard as well as alone. Uploads are read last and so win over a
        // discard of the same step. If nothing was sent, told keeps its value, and a change that
        // was not reported is found out.
        for (auto& discard : AllAsked<gin::game::DiscardCard>(CMD_C2S_GAME_DISCARD))
            told = ReadGroups(discard.groups());
        for (auto& upload : AllAsked<gin::game::UploadCard>(CMD_C2S_GAME_UPLOAD_CARD))
            told = ReadGroups(upload.groups());
        EXPECT_EQ(told, Flow().mServerGroups());
    }
}

TEST_F(PanelsTest, AfterARefusedPickAllIsAsBefore) {
    StartRound();
    // The words for the turn, the count of the stock and the price of a drop.
    const auto seen = [] {
        return std::vector<std::string>{Find("turn_tr/words_txt")->Get<Text>()->GetText(),
                                        At().pileCard_tr->Find("RemainCard_txt")->Get<Text>()->GetText(),
                                        At().Drop_tr->Find("drop_txt")->Get<Text>()->GetText()};
    };
    const auto before = seen();
    Click("pileCard_tr");
    Wait(.1);
    // All three texts change as soon as the card is asked for, before any answer, so a refusal has
    // to bring each of them back.
    for (size_t i = 0; i < before.size(); ++i) EXPECT_NE(seen()[i], before[i]);
    Say(CMD_S2C_GAME_PICK, gin::game::PickCardRsp(), 5);
    Wait(1);
    EXPECT_EQ(seen(), before);
    EXPECT_FALSE(IsShown(At().circleBlure_tr)) << "nothing is to be discarded";
}

/// Somebody shops, or pays for a face; the winner also before his coins have arrived.
TEST_F(PanelsTest, TheOthersPursesAreThoseOfTheServer) {
    StartRound();
    const auto purse = [this] {
        // The wait is long enough for flying coins to arrive, so the final amount is read and not
        // one on the way.
        Wait(4);
        return game_view::mIns->mGameHead()->GetHeadInfoById(kOther)->mCoinTex->GetText();
    };
    gin::game::GoldCoinChange change;
    change.set_role(kOther);
    change.set_gold(4321);
    Say(CMD_S2C_GAME_GOLD_COIN_CHANGE, change);
    EXPECT_EQ(purse(), "4,321");

    // No time passes between the two messages. The purse of 4,821 is still on its way when 4,800
    // comes, and the later number has to stand at the end.
    SayWon(kOther, 4821);
    change.set_gold(4800);
    Say(CMD_S2C_GAME_GOLD_COIN_CHANGE, change);
    EXPECT_EQ(purse(), "4,800");
}

TEST_F(PanelsTest, OnePanelIsOpenAtATime) {
    StartRound();
    Click("TableBtn_tr");
    NextAsked<gin::game::GetAllDropCard>(CMD_C2S_GAME_GET_ALL_DROP_CARD);
    Wait(.5);
    // At x 0 the panel is out, at 424 it is put away.
    EXPECT_EQ(At().TableInfo_tr->GetAnchoredPosition().x, 0);
    Say(CMD_S2C_GAME_TURN, MakeTurn(kOther));
    NextAsked<gin::game::GetAllDropCard>(CMD_C2S_GAME_GET_ALL_DROP_CARD);  // one more lies there
    // There are two ways to close it: a tap on the panel itself, and the button in the layer above
    // the table.
    for (const Node* closes : {At().TableInfo_tr.Get(), At().secondView_tr->Find("TableBtnRoot_tr/TableBtn_tr")}) {
        const Vec2 point = WorldToScreen(closes, closes->ToWorld(Vec3(closes->GetRect().Center(), 0)));
        // The press goes to a point and not to a name, so it reaches whatever lies on top there.
        Click(fmt::format("{} {}", point.x, point.y));
        Wait(.5);
        EXPECT_EQ(At().TableInfo_tr->GetAnchoredPosition().x, 424) << closes->GetName();
        Click("TableBtn_tr");
        NextAsked<gin::game::GetAllDropCard>(CMD_C2S_GAME_GET_ALL_DROP_CARD);
        Wait(1);  // not a double click
    }

    const Vec2 menu = WorldToScreen(Find("OutBtns_tr/rightTopBtn_tr/BtnDown_tr"),
                                    Find("OutBtns_tr/rightTopBtn_tr/BtnDown_tr")->GetPosition());
    const std::string press = fmt::format("{} {}", menu.x, menu.y);
    Click(press);  // through the layer
    Wait(.5);
    EXPECT_TRUE(At().Down_tr->IsActive());
    // One press does both, putting the discards away and opening the menu.
    EXPECT_EQ(At().TableInfo_tr->GetAnchoredPosition().x, 424);
    Wait(.5);
    Click(press);
    EXPECT_FALSE(At().Down_tr->IsActive());
    Wait(.5);
    for (int i = 0; i < 2; ++i) Click(press);  // a double click
    // The menu was shut before, so the second press of the double click must not close it again.
    EXPECT_TRUE(At().Down_tr->IsActive());
    Click("640 250");
    EXPECT_FALSE(At().Down_tr->IsActive());
    // None of the presses on the menu may have opened the discards, which would have asked for
    // them.
    EXPECT_TRUE(AllAsked<gin::game::GetAllDropCard>(CMD_C2S_GAME_GET_ALL_DROP_CARD).empty());
}

TEST_F(PanelsTest, WhatIsUnreadStaysSoAtTheNextView) {
    StartRound();
    SayChat(kOther, "Hello");
    // The message arrives at the old view and the mark is looked for in the next, so it can't be
    // kept by the view alone.
    Flow().EnterNewGame();  // as after a cut
    Wait(1.5);
    EXPECT_TRUE(IsShown(Find("OutBtns_tr/chatBtn_tr/chatPop_tr")));
}

TEST_F(PanelsTest, TheTableCanBeKnockedOn) {
    StartRound();
    const auto under = engine->GetInput().HitTest({640, 235});
    ASSERT_FALSE(under.empty());
    // At a free point of the table nothing may lie in front of it, not even something unseen, or
    // the knock would not arrive.
    EXPECT_EQ(under[0]->GetName(), "TableTop");
}

TEST_F(PanelsTest, LeavingAsksWhatItCosts) {
    // In the two games that charge by points, leaving costs 200 here; in the pool the entry paid
    // at Open is lost.
    const struct {
        PlayMethodType game;
        const char* price;
    } cases[] = {{PlayMethodType::Play_13, "you lose 200 gold."},
                 {PlayMethodType::Play_Pool, "you won't get your entry of 1,500 gold back."},
                 {PlayMethodType::Play_13PRIX, "you lose 200 chips."}};
    for (auto& c : cases) {
        Open(c.game);
        Tell(eMsg::eClickExitGame);  // before the round: free
        // The request goes out at once, without a question, since nothing can be lost yet.
        NextAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT);
        EXPECT_FALSE(Gin13Rummy::mIsInGame());

        // From its announcement on it isn't, as long as others sit there.
        Open(c.game);
        auto notice = MakePlayers<gin::game::NotifyBegin>();
        notice.set_point2gold(10);
        Say(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
        Tell(eMsg::eClickExitGame);
        Wait(.5);
        EXPECT_EQ(TextAt(kQuestion), fmt::format("If you leave now, {}", c.price));
        EXPECT_THAT(TextAt("game_view/firstView_tr/WaitRival_txt"), testing::HasSubstr("begins soon"));
        // The others leave while the question is open. Its text has to follow, from the price to
        // nothing, and the line on the table goes back to waiting.
        for (auto* role : {kOther, kThird}) SayLeft(role);
        Wait(.6);
        EXPECT_THAT(TextAt(kQuestion), testing::HasSubstr("nothing"));
        EXPECT_THAT(TextAt("game_view/firstView_tr/WaitRival_txt"), testing::HasSubstr("Waiting"));
        Click("btnSure_tr");
        EXPECT_FALSE(Gin13Rummy::mIsInGame());
        Wait(1);

        StartRound(kSelf, c.game);
        Click("BtnDown_tr");
        Click("btnBack_tr");
        Wait(.5);
        EXPECT_EQ(TextAt(kQuestion), fmt::format("If you leave now, {}", c.price));
        // The tip is looked for before and after the message, so it is certain that this turn
        // brought it.
        EXPECT_FALSE(TipsMessage::IsHas("Your turn"));
        Say(CMD_S2C_GAME_TURN, MakeTurn(kSelf));
        EXPECT_TRUE(TipsMessage::IsHas("Your turn")) << "the question lies over the table";
        // Cleared because the next game in the loop expects that no such tip is there yet.
        TipsMessage::ClearTips();
        EXPECT_TRUE(Gin13Rummy::mIsInGame());
        Click("btnSure_tr");
        NextAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT);
        EXPECT_FALSE(Gin13Rummy::mIsInGame());
        Wait(1);
    }
}

TEST_F(PanelsTest, WhoHasDroppedIsStillAskedBeforeLeavingAPool) {
    for (auto game : {PlayMethodType::Play_Pool, PlayMethodType::Play_13}) {
        StartRound(kSelf, game);
        Gin13Rummy::Instance()->mSelfPlayer()->mActionState(ePlayerActionState::eDroped);
        Tell(eMsg::eClickExitGame);
        Wait(.5);
        // Who dropped in the points game has paid already and leaves at once. In the pool the
        // entry is still at stake, so the question comes first and the player is in the game until
        // it is answered.
        ASSERT_EQ(Gin13Rummy::mIsInGame(), game == PlayMethodType::Play_Pool);
        if (Gin13Rummy::mIsInGame()) Click("btnSure_tr");
        EXPECT_FALSE(Gin13Rummy::mIsInGame());
        Wait(1);
    }
}

/// What asks about a round or a turn goes with it.
TEST_F(PanelsTest, NoQuestionOutlivesWhatItAsksAbout) {
    for (auto game : {PlayMethodType::Play_13, PlayMethodType::Play_Pool}) {
        // The pool asks about a drop in the common window, the points game in one of its own.
        const char* question = game == PlayMethodType::Play_Pool ? "comPopWindow_view" : "dropTipsWindow_view";
        StartRound(kSelf, game);
        Tell(eMsg::eClickExitGame);
        Wait(.5);
        EXPECT_TRUE(IsOpen("comPopWindow_view"));
        // Here the server ends the stay, so the question about leaving closes without an answer
        // and the lobby opens.
        Say(CMD_S2C_GAME_QUIT, gin::game::Quit());
        Wait(.5);
        EXPECT_FALSE(IsOpen("comPopWindow_view"));
        EXPECT_TRUE(IsOpen("lobby_view_v2"));

        StartRound(kSelf, game);
        Click("Drop_tr");
        Wait(.5);
        EXPECT_TRUE(IsOpen(question));
        Say(CMD_S2C_GAME_TURN, MakeTurn(kOther));  // the time has run out
        EXPECT_FALSE(IsOpen(question));
        Click("Drop_tr");
        Wait(.5);
        // This question was opened during another's turn, so a change of turn among the others
        // leaves it open. Only a declaration ends it.
        Say(CMD_S2C_GAME_TURN, MakeTurn(kThird));
        EXPECT_TRUE(IsOpen(question)) << "the others play on";
        SayShow(kOther);
        EXPECT_FALSE(IsOpen(question));
        Flow().QuitGame();
        Frame();
    }
}

TEST_F(PanelsTest, TheQuestionNamesWhatIsTakenNow) {
    for (bool switches : {false, true}) {
        SCOPED_TRACE(switches);
        StartRound();
        Click("BtnDown_tr");
        Click(switches ? "BtnSwitchTable_tr" : "btnBack_tr");
        Wait(.5);
        EXPECT_THAT(TextAt(kQuestion), testing::HasSubstr("200 gold"));
        SayCard(CMD_S2C_GAME_PICK, kDiamond + 3);  // the time has run out
        SayCard(CMD_S2C_GAME_FORCE_DISCARD, kDiamond + 3);
        Say(CMD_S2C_GAME_TURN, MakeTurn(kOther));
        Wait(.5);
        // The price doubles once a card has been picked, and the open question has to say so
        // without being opened again.
        EXPECT_THAT(TextAt(kQuestion), testing::HasSubstr("400 gold"));
        gin::game::Over over;
        over.set_winerid(kSelf);  // all others have dropped
        Say(CMD_S2C_GAME_OVER, over);
        Wait(.5);
        // Pressing back at the moment the round ends must not be taken as an answer to the
        // question that is just closing.
        AndroidBackInvoke::DoBack();
        EXPECT_TRUE(Gin13Rummy::mIsInGame()) << "the question has only just gone";
        Wait(1.5);
        EXPECT_FALSE(IsOpen("comPopWindow_view"));
        // Between the rounds leaving costs nothing, whatever the last one would have cost.
        EXPECT_EQ(Flow().GetExitLostPoint(), 0);
        Flow().QuitGame();
        Frame();
    }
}

TEST_F(PanelsTest, GoldBoughtAtTheTableStaysInThePurse) {
    StartRound();
    // The new amount is set in the lobby's player before the message, as a purchase would do.
    Lobby().GetPlayer().set_gold(6000);
    Tell(eMsg::eBuyGoldSuc);
    Wait(1.5);
    // The heads are refreshed and a declaration follows, both of which could bring back the amount
    // from before the purchase.
    Tell(eMsg::eRefreshHeadInfo);
    gin::game::DeclareRsp declared;
    declared.set_winner(kOther);
    Say(CMD_S2C_GAME_DECLARE, declared);
    Wait(1.5);
    EXPECT_EQ(Find("HeadParent_tr/Coin_txt")->Get<Text>()->GetText(), "6,000");
}

TEST_F(PanelsTest, OnlyWhoMayIsAskedToSwitchTables) {
    for (bool isPrivate : {false, true}) {
        GameChoice::Get().ePrivateGameState =
            isPrivate ? ePrivateGameState::PrivateGuest : ePrivateGameState::NoPrivate;
        StartRound();
        Tell(eMsg::eObserver);
        const Node* tip = At().firstView_tr->Find("observer_tip(Clone)");
        ASSERT_TRUE(tip);
        // The tip itself comes in both cases; only the button to switch is missing for a guest at
        // a private table.
        EXPECT_NE(tip->Find("btn_switch")->IsActive(), isPrivate);
        Shoot(isPrivate ? "watch_private" : "watch");
        Flow().QuitGame();
        Frame();
    }
}

TEST_F(PanelsTest, WhoWatchesHasNoCardsToArrange) {
    StartRound(kOther);
    // The flag is set in the player's data before eObserver is told, so that those who handle the
    // message already find a watcher.
    Flow().mSelfPlayer()->mGamePlayer->mutable_info()->set_iswatcher(true);
    Tell(eMsg::eObserver);
    Say(CMD_S2C_GAME_TURN, MakeTurn(kThird));
    Wait(.5);
    ASSERT_TRUE(IsShown(Find("turn_tr")));
    // The tip lies where the own cards would be and must end before the line about the turn
    // begins.
    EXPECT_LE(GetBox("observer_tip(Clone)").Max().y, GetBox("turn_tr").y);
    SayShow(kThird);
    Say(CMD_S2C_GAME_DECLARE_TURN, gin::game::DeclareTurn());
    Wait(1);
    Shoot("watch_declaring");
    EXPECT_FALSE(IsShown(Find("turn_tr")));
}

TEST_F(PanelsTest, ARoundCanBeCountedDown) {
    Open();
    auto notice = MakePlayers<gin::game::NotifyBegin>();
    notice.set_countdown(3);
    Say(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
    // The stage is run by hand here, as the test wants its beginning and its end at fixed moments.
    Gin13CountDownStage stage;
    stage.begin();
    Wait(.5);
    // Counting from 3, the text still reads 3 after half a second and 2 after one and a half.
    EXPECT_EQ(Find("NotifyBegin_txt")->Get<Text>()->GetText(), "3");
    Wait(1);
    EXPECT_EQ(Find("NotifyBegin_txt")->Get<Text>()->GetText(), "2");
    stage.end();
    // The stage hides its number by scale, so the node itself stays active.
    EXPECT_EQ(Find("NotifyBegin_txt")->GetLocalScale().x, 0);
}

/// Before the next round begins, with whole hands.
TEST_F(PanelsTest, TheResultOfSixIsSeenToItsEnd) {
    auto over = std::make_shared<gin::game::Over>();
    for (int i = 0; i < 6; ++i) {
        auto& settle = *over->add_settles();
        settle.set_id(std::to_string(i));
        settle.set_winstate(i > 0);
        // Four groups of three and one loose card make 13, a whole hand, so each row has its full
        // width.
        for (int suit : {kClub, kDiamond, kHeart, kSpade}) {
            auto* cards = settle.add_groups()->mutable_cards();
            for (int rank : {3, 4, 5}) cards->Add(suit + rank);
        }
        settle.add_groups()->add_cards(kClub + 12);
    }
    GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_13;
    UIManager::Instance()->OpenView("jiesuan_view", {JieSuanData{true, true, false, over}});
    Wait(2);
    auto* list = Node::FindInScene("UGUI/Root/jiesuan_view/Scroll View")->Get<ScrollView>();
    // A place of 1 is the top of the list. Nobody touches it, and after four more seconds it has
    // to have moved down by itself.
    EXPECT_FLOAT_EQ(list->GetPlace().y, 1);
    Shoot("six");
    Wait(4);
    const Node *rows = list->GetNode()->Find("Viewport/scrollContent_tr"), *last = rows->GetChild(5);
    const Vec3 foot = last->ToWorld(Vec3(last->GetRect().Min(), 0));
    // The foot of the last row is brought into the space of the visible window and may lie below
    // its edge by no more than one unit.
    EXPECT_GE(rows->GetParent()->ToLocal(foot).y, rows->GetParent()->GetRect().y - 1);
    Shoot("six_end");
    const Node* strip = rows->GetChild(0)->Find("innerScroll_tr/Viewport/Content_tr");
    // The strip may be scaled down to fit, so its scaled width is compared, with a little room for
    // rounding.
    EXPECT_LE(strip->GetSize().x * strip->GetLocalScale().x, strip->GetParent()->GetRect().w + .1f);
}

TEST_F(PanelsTest, Dropping) {
    auto isSet = [] { return At().Drop_tr->Find("toggleGreen")->GetLocalScale().x > 0; };
    Open();
    SayPlayers<gin::game::NotifyBegin>(CMD_S2C_GAME_NOTIFY_BEGIN);
    // Somebody leaves after the announcement and pays 20, before any cards are dealt. The chips
    // are counted at first, but the deal has to forget them.
    SayLeft(kThird, 20);
    EXPECT_TRUE(Chip3dInfo::Get()->mDropNum);
    EXPECT_FALSE(IsShown(At().Drop_tr));
    Begin(kOther);
    EXPECT_FALSE(Chip3dInfo::Get()->mDropNum) << "of a round that was never dealt";
    Click("Drop_tr");
    Wait(.5);
    Click("ViewNode_tr/btnCancel_tr");
    Wait(.5);
    // Cancelling sends nothing to the server.
    EXPECT_TRUE(AllAsked<gin::game::DropCurRound>(CMD_C2S_GAME_DROP_CUR_ROUND).empty());
    Click("Drop_tr");
    Wait(.5);
    // The tick in the window says not to ask again, which is why the later drops below go out at
    // once.
    Click("toggle_img");
    Click("btnSure_tr");
    EXPECT_EQ(NextAsked<gin::game::DropCurRound>(CMD_C2S_GAME_DROP_CUR_ROUND).id(), kSelf);
    Wait(.5);
    // Another player has the turn, so the drop is only noted and can still be taken back. The
    // button shows what the server answers.
    SayDrop(DropButton::eWillDrop);
    EXPECT_TRUE(isSet());
    Click("Drop_tr");  // taken back, without a question
    NextAsked<gin::game::DropCurRound>(CMD_C2S_GAME_DROP_CUR_ROUND);
    SayDrop(DropButton::eNormal);
    EXPECT_FALSE(isSet());
    Click("Drop_tr");  // and none from now on
    NextAsked<gin::game::DropCurRound>(CMD_C2S_GAME_DROP_CUR_ROUND);
    // Held as a Ref, so that IsShown can also cope with the node being gone after the drop.
    const Ref points(Find("HeadParent_tr/points"));
    EXPECT_TRUE(IsShown(At().Sort_tr) && IsShown(points));
    SayDrop(DropButton::eDropped);
    EXPECT_FALSE(IsShown(At().Drop_tr) || IsShown(At().Sort_tr) || IsShown(points));
}

TEST_F(PanelsTest, WhatWasDiscarded) {
    StartRound();
    Click("TableBtn_tr");
    gin::game::AllDropCard all;
    // The values 5 and 5 + 128 of one suit are two cards and give two lines, while a value that is
    // sent again adds none. So three fives read as two, and the two tens of diamonds as one.
    for (int card :
         {kClub + 1, kClub + 5, kClub + 5 + 128, kClub + 5, kClub + 13, 1, 2, -1, kDiamond + 10, kDiamond + 10})
        all.mutable_dropcard()->add_cards(card);
    Say(CMD_S2C_GAME_RET_ALL_DROP_CARD, all);
    // Joins the texts of the active cells with a bar behind each and adds the words for an empty
    // row. The empty entries at the end show that a row keeps four cells even with fewer ranks.
    auto row = [](const char* name) {
        Node* item = At().TableInfo_tr->Find(name);
        std::string texts;
        for (int i = 0; i < 13; ++i)
            if (Node* cell = item->Find("CardsInfo")->GetChild(i); cell->IsActive())
                texts += cell->Get<Text>()->GetText() + "|";
        return texts + item->Find<Text>("NoCard")->GetText();
    };
    EXPECT_EQ(row("Item1_tr"), "A|K|5\n5||");
    EXPECT_EQ(row("Item2_tr"), "10||||");
    EXPECT_EQ(row("Item3_tr"), "||||None yet");
    EXPECT_EQ(At().TableInfo_tr->GetSize().x, 193);
}

TEST_F(PanelsTest, TheGoalsStayOpenWhereTheyAreSwitchedOnAndInLessons) {
    // Each call sits down at a new table, reads where the panel stands and leaves again, so
    // nothing but settings can carry over.
    const auto isOpen = [&] {
        Open();
        const bool isOpen = Find("OutBtns_tr/Helper_tr")->GetAnchoredPosition().x > 0;
        Flow().QuitGame();
        Frame();
        return isOpen;
    };
    EXPECT_FALSE(isOpen());
    RoomHooks::Get().lessons.isRunning = [] { return true; };
    EXPECT_TRUE(isOpen());
    // The lesson is ended first, so the panel can be open at the last table only because of the
    // switch.
    RoomHooks::Get().lessons.isRunning = {};
    Open();
    Click("BtnDown_tr");
    Click("switchAssist_tr");
    Flow().QuitGame();
    Frame();
    EXPECT_TRUE(isOpen()) << "at the next table as well";
}

TEST_F(PanelsTest, TheTipOnGoalsHidesNoButton) {
    // The tip comes from level 2 on, so the player needs some experience.
    Lobby().GetPlayer().set_exp(100'000);
    StartRound();
    // The tip starts 3 s after the view opens and takes 0.3 s to grow. StartRound waits 3 s, so
    // one more second is enough.
    Wait(1);
    Shoot("goals_tip");
    ASSERT_TRUE(IsShown(Find("assistpop(Clone)")));
    EXPECT_LE(GetBox("assistpop(Clone)").Max().y, GetBox("OutBtns_tr/rightTopBtn_tr/BtnDown_tr").y);
}

TEST_F(PanelsTest, GoalsShowThemselvesWhenReached) {
    StartRound();  // a hand of one suit: all goals at once
    // StartRound waits 1.5 s after the deal. By then the ticks have changed, at 0.6 s, and the
    // panel has not yet folded, at 2.1 s.
    EXPECT_GT(Find("OutBtns_tr/Helper_tr")->GetAnchoredPosition().x, 0);
    auto picture = [](const char* name) { return Find("OutBtns_tr/Helper_tr")->Find<Image>(name)->GetSprite(); };
    EXPECT_EQ(picture("HelpPureTog_img"), picture("TogGreen_img"));
    Wait(2);
    EXPECT_LT(Find("OutBtns_tr/Helper_tr")->GetAnchoredPosition().x, 0);
    EXPECT_TRUE(IsShown(Find("OutBtns_tr/Helper1_tr")));
    // The order of the hand changes, but no goal goes from unmet to met, so the panel stays
    // folded.
    Flow().ChangeCard(0, 1);
    Wait(.5);
    EXPECT_LT(Find("OutBtns_tr/Helper_tr")->GetAnchoredPosition().x, 0);  // nothing new
}

TEST_F(PanelsTest, TheCardToDiscardBlinksWhenTimeRunsOut) {
    StartRound();
    PickFromStock();
    // A card blinks if the blue of its face has changed after 0.2 s, so each call also lets time
    // pass.
    auto isBlinking = [this](CardValue value) {
        const auto* face = GinVodiMono::GetSingleCard(GinVodiData(value))->GetNode()->Find<Image>("Card");
        const Color before = face->GetColor();
        Wait(.2);
        return face->GetColor().b != before.b;
    };
    EXPECT_FALSE(isBlinking(kDiamond + 3));
    Tell(eMsg::eTurnTimeWarn);
    EXPECT_TRUE(isBlinking(kDiamond + 3));  // all others lie in melds
    // The next turn ends the blinking, whether or not the card was thrown.
    Say(CMD_S2C_GAME_TURN, MakeTurn(kOther));
    EXPECT_FALSE(isBlinking(kDiamond + 3));
}

/// Each shows once on the device, one at a time.
TEST_F(PanelsTest, NoWordsLieOverAHeldCard) {
    StartRound(kOther);
    const auto* line = Find("turn_tr")->Get<OpacityGroup>();
    ASSERT_TRUE(line);
    const auto card = CardOperatorManager::Instance()->CardsList()[6];
    PointerEvent e;
    // The drag is called on the card directly, which leaves out the input but runs the same
    // handlers.
    card->OnDragBegin(e);
    Wait(.1);
    EXPECT_EQ(line->GetAlpha(), 0);
    card->OnDragEnd(e);
    Wait(.1);
    EXPECT_EQ(line->GetAlpha(), 1);
}

TEST_F(PanelsTest, ANewPlayerIsShownTheWay) {
    auto isShown = [](const char* part) { return IsShown(Find((std::string("guid_node(Clone)/") + part).c_str())); };
    auto getWords = [] { return Find("guid_node(Clone)/describe_root/describe")->Get<Text>()->GetText(); };
    auto isDone = [this](const char* key) { return engine->GetStore().Has(key); };
    // It begins with another's turn, because the first hint is due only when the player can pick.
    StartRound(kOther);
    EXPECT_FALSE(isShown("leftArrow"));
    Say(CMD_S2C_GAME_TURN, MakeTurn(kSelf));
    Wait(1);
    EXPECT_TRUE(isShown("leftArrow") && isShown("rightArrow"));
    EXPECT_EQ(getWords(), Localization::GetStr("GUIDE_GAME_1"));
    Shoot("hint_pick");
    CardList loose;
    // No two cards next to each other follow in rank, so the hand can't be declared and the hint
    // about moving cards gets its chance.
    for (int rank : {1, 3, 6, 8, 10, 12, 2, 4, 7, 9, 11, 13, 5}) loose.emplace_back(kClub + rank);
    Flow().SetCards(loose);
    PickFromStock();
    EXPECT_TRUE(isDone("GUIDEPICKCARD"));
    EXPECT_FALSE(isShown("leftArrow"));
    EXPECT_TRUE(isShown("hand"));
    EXPECT_EQ(getWords(), Localization::GetStr("GUIDE_GAME_2"));
    Shoot("hint_move");
    Wait(2.5);
    // The hint counts as seen once it has run to its end, without the player having moved a card.
    EXPECT_TRUE(isDone("GUIDEMOVECARD"));
    EXPECT_FALSE(isShown("hand"));
    Tell(eMsg::eShowGinKnock, false);
    Tell(eMsg::eTurnTimeWarn);
    Wait(.6);
    EXPECT_TRUE(isShown("hand"));
    EXPECT_EQ(getWords(), Localization::GetStr("GUIDE_GAME_3"));
    Shoot("hint_throw");
    Say(CMD_S2C_GAME_TURN, MakeTurn(kOther));
    EXPECT_TRUE(isDone("GUIDTHROWCARD"));

    // The words stay while the hand can be declared, and stand in the same place each time.
    std::set<float> places;
    // Told twice on purpose: a repeated message must neither hide the words nor shift them. Had
    // they moved in any of the three rounds, the set would hold more than one height.
    for (int i = 0; i < 3; ++i) {
        Tell(eMsg::eShowGinKnock, true);
        Tell(eMsg::eShowGinKnock, true);
        Wait(.5);
        EXPECT_TRUE(isShown("describe_root"));
        places.insert(Find("guid_node(Clone)/describe_root")->GetAnchoredPosition().y);
        if (!i) Shoot("hint_declare");
        Tell(eMsg::eShowGinKnock, false);
        EXPECT_FALSE(isShown("describe_root"));
    }
    EXPECT_EQ(places.size(), 1u);
    // Seeing these words is not enough to be done with them; only the time for declaring stores
    // the key.
    EXPECT_FALSE(isDone("GUIDGIN"));
    Tell(eMsg::eDeclaringTime);
    EXPECT_TRUE(isDone("GUIDGIN"));
}

TEST_F(PanelsTest, WhoCanDeclareIsNotToldToPlayOn) {
    auto getWords = [] { return Find("guid_node(Clone)/describe_root/describe")->Get<Text>()->GetText(); };
    StartRound();
    // A whole suit and one card over can be declared at once, so the hints about moving and
    // throwing have to stay away, even when time runs short.
    PickFromStock();
    EXPECT_EQ(getWords(), Localization::GetStr("GUIDE_GAME_4"));
    EXPECT_FALSE(IsShown(Find("guid_node(Clone)/hand")));
    Tell(eMsg::eTurnTimeWarn);
    EXPECT_EQ(getWords(), Localization::GetStr("GUIDE_GAME_4"));
    EXPECT_FALSE(engine->GetStore().Has("GUIDEMOVECARD")) << "it has not been shown";
}

TEST_F(PanelsTest, TheArrowsFindThePilesWhenTheTurnEndsTheDeal) {
    StartRound();
    for (auto [name, pile] : {std::pair{"leftArrow", At().pileCard_tr}, {"rightArrow", At().ThrowCardParent_tr}}) {
        const Node* arrow = Find("guid_node(Clone)")->Find(name);
        const Node* plane = arrow->GetParent();
        // Arrow and pile lie in different layers, so the pile's place is first carried over into
        // the arrow's plane. Only x is compared, with one unit of tolerance.
        EXPECT_NEAR(plane->ToLocal(arrow->GetPosition()).x,
                    plane->ToLocal(GameViewUtil::GetPosOver(pile->GetPosition(), plane)).x, 1)
            << name;
    }
}

TEST_F(PanelsTest, ADoubleTapDeclaresOnce) {
    StartRound();
    PickFromStock();
    // No time passes between the taps, so the second arrives before any answer of the server.
    Click("GinLock_tr");
    Click("GinLock_tr");
    NextAsked<gin::game::Declare>(CMD_C2S_GAME_DECLARE);
    Wait(.5);
    EXPECT_TRUE(AllAsked<gin::game::Declare>(CMD_C2S_GAME_DECLARE).empty());
}

TEST_F(PanelsTest, TheWinnerWaitsForTheLastToDeclare) {
    StartRound();
    SayShow(kSelf, kClub + 1);
    Say(CMD_S2C_GAME_DECLARE_TURN, gin::game::DeclareTurn());
    // The sign for being away opens over the table, and the words about waiting have to keep clear
    // of its button.
    SayAway(true);
    Wait(.5);
    Shoot("waits");
    EXPECT_GE(GetBox(At().secondView_tr->Find("waitrivaltxt(Clone)/text")).y,
              GetBox("trusteeship_tr/mask/trusteCancel_tr").Max().y);
    for (auto* role : {kOther, kThird}) {
        Wait(.2);
        // Looked for before each answer, so the words must outlast the first of the two and go
        // only after the second.
        EXPECT_TRUE(At().secondView_tr->Find("waitrivaltxt(Clone)")) << role;
        gin::game::RivalDeclare declare;
        declare.set_id(role);
        declare.set_misc(10);
        Say(CMD_S2C_GAME_RIVAL_DECLARE, declare);
    }
    Wait(.2);
    EXPECT_FALSE(At().secondView_tr->Find("waitrivaltxt(Clone)"));
}

TEST_F(PanelsTest, ATournamentsWinIsCountedOnce) {
    StartRound(kSelf, PlayMethodType::Play_13PRIX);
    // The 1500 already hold the win of 500. If the client added it once more, the purse would end
    // at 2,000.
    SayWon(kSelf, 1500);
    Wait(5.5);
    EXPECT_EQ(Find("HeadParent_tr/Coin_txt")->Get<Text>()->GetText(), "1,500");
}

TEST_F(PanelsTest, OtherGames) {
    for (auto game : {PlayMethodType::Play_Pool, PlayMethodType::Play_13PRIX}) {
        const bool isPool = game == PlayMethodType::Play_Pool;
        StartRound(kSelf, game);
        Wait(3);
        Shoot(isPool ? "pool" : "prix");
        // This seat is in use at the table of the pool and stays hidden in the tournament.
        EXPECT_EQ(At().secondView_tr->Find("headCanvas/Head1_tr")->IsActive(), isPool);
        // The pool counts in points, the tournament in chips.
        EXPECT_EQ(At().Drop_tr->Find("drop_txt")->Get<Text>()->GetText(), isPool ? "20" : "200");
        Click("Drop_tr");
        Wait(.5);
        // Both windows have buttons of the same names, so the path has to begin with the window.
        const std::string buttons = isPool ? "comPopWindow_view/ViewNode_tr/" : "dropTipsWindow_view/ViewNode_tr/";
        EXPECT_EQ(TextAt(buttons + "btnSure_tr/sureLabel_txt"), "Drop");
        EXPECT_EQ(TextAt(buttons + "btnCancel_tr/cancelLabel_txt"), "Play on");
        Click(buttons + "btnSure_tr");
        NextAsked<gin::game::DropCurRound>(CMD_C2S_GAME_DROP_CUR_ROUND);
        Wait(1);
        Flow().QuitGame();
        Frame();
    }
}

/// Everything that can stand on the table, in every shape.
class PanelsLook : public PanelsTest, public testing::WithParamInterface<LookShape> {
protected:
    // The shape decides the size of the screen through the base class. The language has to be set
    // before a table is opened, as its texts are read from then on.
    PanelsLook() : PanelsTest(GetParam()) {
        Localization::ChangeLanguage(GetParam().language);
        PoolInit::Instance()->Init();
    }
    void Take(const char* name) { Shots{GetShotsFolder(), player, GetParam()}(std::string("panel_") + name); }
};
INSTANTIATE_TEST_SUITE_P(, PanelsLook, EveryShape());

TEST_P(PanelsLook, All) {
    StartRound();
    Take("1turn");
    Click("Drop_tr");
    Wait(.5);
    Take("2drop");
    Click("btnCancel_tr");
    Wait(3);
    gin::game::AllDropCard all;
    // A whole suit and some cards of others, so that the panel of discards is pictured with a long
    // row.
    for (int rank = 1; rank <= 13; ++rank) all.mutable_dropcard()->add_cards(kClub + rank);
    for (int card : {21 + 128, 33, 34, 35, 36, 37, 49, 1}) all.mutable_dropcard()->add_cards(card);
    Say(CMD_S2C_GAME_RET_ALL_DROP_CARD, all);
    Click("TableBtn_tr");
    // All three talk at once while the panel is open, to have the bubbles and the discards in one
    // picture.
    for (auto* role : {kSelf, kOther, kThird}) SayChat(role, "Good luck, everybody!");
    Wait(1);
    Take("3discards");
    Click("10 300");
    Click("BtnDown_tr");
    Tell(eMsg::eObserver);
    Wait(3);
    Take("4menu");
    Click("btn_wait");
    Click("640 300");
    gin::game::S2CChangeTrusteeShip away;
    away.set_roleid(kSelf);
    away.set_state(true);
    Tell(eMsg::eRefTrusteeshipState, away);
    Wait(1);
    Take("5away");
    Click("trusteCancel_tr");
    // The button only asks to come back. The state changes with the server's message, which is
    // played below.
    EXPECT_FALSE(NextAsked<gin::game::C2SChangeTrusteeShip>(CMD_C2S_GAME_CHANGE_TRUSTEESHIP).state());

    away.set_state(false);
    Tell(eMsg::eRefTrusteeshipState, away);
    SayShow(kOther);
    Wait(2);
    Say(CMD_S2C_GAME_DECLARE_TURN, gin::game::DeclareTurn());
    SayLost(33);
    Wait(1.5);
    Take("6declared");
}

TEST_P(PanelsLook, TheWorthOfDroppedChipsIsRead) {
    StartRound(kOther);
    SayDrop(DropButton::eDropped);
    // The picture is taken while the worth of the chips still stands on the table; it is gone some
    // time later.
    Wait(.8);
    Take("9dropped");
    const Node* worth = At().secondView_tr->Find("ChipNum_tr(Clone)");
    ASSERT_TRUE(worth && IsShown(Find("turn_tr")));
    const Rect sum = GetBox(worth), line = GetBox("turn_tr");
    // The number may stand to the left of the line about the turn or beyond it in height, but not
    // on it.
    EXPECT_TRUE(sum.x + sum.w < line.x || sum.y > line.y + line.h);
}

/// What a private table is played for is seen before it starts.
TEST_P(PanelsLook, AtAPrivateTable) {
    for (auto state : {ePrivateGameState::PrivateMaster, ePrivateGameState::PrivateGuest}) {
        const bool isHost = state == ePrivateGameState::PrivateMaster;
        GameChoice::Get().ePrivateGameState = state;
        GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_13;
        // The 50 given here is the stake that has to be read on the table below.
        EnterTable(PlayMethodType::Play_13, 50);
        Wait(2.5);
        Take(isHost ? "7host" : "8guest");
        const Node* stake = At().secondView_tr->Find("game_info0(Clone)/point");
        ASSERT_TRUE(stake);
        EXPECT_EQ(stake->Get<Text>()->GetText(), "50");
        // It must have faded in fully by now, as a half-seen number would pass the check of its
        // text.
        EXPECT_EQ(stake->GetParent()->Get<OpacityGroup>()->GetAlpha(), 1);
        if (isHost) {
            // Once the others have left, the host can't start alone and gets a tip instead.
            for (auto* role : {kOther, kThird}) SayLeft(role);
            Click("Start_tr");
            EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("TIPS_PJ_006")));
        }
        Flow().QuitGame();
        Frame();
    }
}

}  // namespace
}  // namespace cr
