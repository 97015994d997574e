/*
 * Plays the 10-card game through its flow object and checks what that object, the views and the
 * players' money say afterwards. Enter takes a seat and waits for the table, and the code after it
 * may then use the flow. From there PlayRound plays sensibly up to somebody's show, while Move
 * makes one random step per call and starts the next game when one is over. Both put the hand in
 * order with Arrange before they part with a card. One fixture talks to a scripted server instead,
 * and another runs the same play with the table's view loaded.
 */
#include "rummy/table/play_rig.h"

#include "cards/cards_in_text.h"
#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "core/pop_page.h"
#include "core/xlua_mgr.h"
#include "lobby/round_detail_view.h"
#include "rummy/gin10/entries.h"
#include "rummy/gin10/gin10_rummy.h"
#include "rummy/gin10/results/gin_jiesuan_view.h"
#include "rummy/gin10/stages.h"
#include "rummy/table/hand.h"
#include "table/talk_rig.h"

namespace cr {
namespace {

class Gin10Play : public PlayRig {
protected:
    // The result page is registered with nullptr here. The real page clears the flow's results
    // when it is released, and the tests below read them after the game.
    Gin10Play() : PlayRig(RegistGin10) { UIManager::RegistView("GinJiesuanResult_view", nullptr); }
    static Gin10Rummy& Flow() { return *Gin10Rummy::Instance(); }

    void Enter() {
        AskForSeat(PlayMethodType::Play_Gin);
        // The last table may have to hear the goodbye first.
        ASSERT_TRUE(Until([] { return Gin10Rummy::mIsInGame() && Flow().mSelfPlayer(); }, .01));
    }
    /// Plays as well as the table's own strategy can, until somebody shows.
    void PlayRound() {
        // The show of the last round may still be there. Without this wait the loop below would
        // take it for the end of the new round and return without a move.
        ASSERT_TRUE(Passes([] { return !Flow().mDeclareShowData(); }));
        ASSERT_TRUE(Passes([&] {
            if (Flow().isCanGetCard() && !Flow().isTurnPickCard()) {
                Flow().SetCachePickCard(pickCardType::mPile, Flow().GetTurnData()->pilecard());
                EXPECT_TRUE(Until([&] { return Flow().OriCards().size() == 11; }));
                Arrange();
                if (Flow().mIsKike() || Flow().mIsGen()) {
                    Flow().DeclareCard(Flow().mGinOrKikeDiscardCard());
                    return Until([&] { return Flow().mDeclareShowData() != nullptr; });
                }
                Flow().DiscardCard(Flow().GetWillThrowCard());
            }
            return Flow().mDeclareShowData() != nullptr;  // the last word on a round
        }));
    }
    // Sorts a copy of the hand with the strategy and writes the order back. CalcStrategy comes
    // last, because mIsGen, mIsKike and GetWillThrowCard, which the callers read next, must fit
    // the new order.
    static void Arrange() {
        VodiList hand;
        for (auto& card : Flow().mCards()) hand.emplace_back(card);
        AutoVodiStrategy strategy(10);
        strategy.Begin(hand);
        strategy.Sort(true);
        strategy.End();
        CardList order;
        for (auto& card : hand) order.push_back(card.mGinVodiData);
        Flow().SetCards(order);
        Flow().CalcStrategy();
    }

    void EnterAgain() override { Enter(); }
    // Takes one step at most: a seat at a new table, a draw, or a card thrown or declared. It
    // doesn't wait between draw and throw, so the table may change between them.
    void Move() override {
        if (!Gin10Rummy::mIsInGame()) return;
        auto& flow = Flow();
        // A round told again after a cut link counts as well, since it comes with a new begin
        // record, as ALostRoundIsToldAgain shows.
        if (flow.mBeginInfo() != mRound) {
            mRound = flow.mBeginInfo();
            ++mStarted;
        }
        if (flow.mCurGinJiesuanResultData) {  // the game is over
            flow.QuitGame(false);
            Frame();
            return Enter();
        }
        if (flow.mDeclareShowData() || !flow.mIsMyTurn()) return;
        if (!flow.isTurnPickCard()) {
            const auto* turn = flow.GetTurnData();
            if (Chance(30))
                flow.SetCachePickCard(pickCardType::mDiscardPile, turn->upcard());
            else
                flow.SetCachePickCard(pickCardType::mPile, turn->pilecard());
            return;
        }
        // The drawn card may still be on its way. With 10 cards an index of up to 10 would lie
        // past the end of the hand.
        if (flow.mCards().size() < 11) return;
        Arrange();
        const CardValue any = flow.mCards()[mRandom() % 11].mValue;
        if (flow.mIsGen() || flow.mIsKike()) return flow.DeclareCard(flow.mGinOrKikeDiscardCard());
        // Now and then a hand is declared for which neither flag is set, with whatever card, so
        // that shows the hand does not bear out are played too.
        if (Chance(5)) return flow.DeclareCard(any);
        // A negative GetWillThrowCard means that the strategy names no card; then the random one
        // goes, as there must be a throw.
        flow.DiscardCard(Chance(30) || flow.GetWillThrowCard() < 0 ? any : flow.GetWillThrowCard());
    }

    RummyGame::Record<const gin::game::Begin> mRound;
};

/// A table whose server says only what a test wants.
class Gin10Talk : public TalkRig {
protected:
    Gin10Talk() { RegistGin10(); }
};

TEST_F(Gin10Talk, WhoMustGoSaysOneGoodbyeThatIsFinal) {
    for (eMsgId id : {CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE, CMD_S2C_GAME_MATCH_TIMEOUT}) {
        EnterTable(PlayMethodType::Play_Gin);
        Say(id, gin::common::EmptyMessage());
        EXPECT_FALSE(Gin10Rummy::mIsInGame());
        EXPECT_TRUE(NextAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT).quit());
    }
}

TEST_F(Gin10Play, TheWaitingRoomKnowsTheTable) {
    Enter();
    ASSERT_TRUE(Passes([] { return Flow().GetPlayerCount() == 2; }));
    const auto rivals = WaitingTable::Get().GetRivals();
    ASSERT_EQ(rivals.size(), 1u);
    EXPECT_NE(rivals[0].roleid(), Role());
    WaitingTable::Get().Quit();
    EXPECT_FALSE(GameLobby::InGame());
    EXPECT_TRUE(WaitingTable::Get().GetRivals().empty());
}

TEST_F(Gin10Play, AGameWonByGin) {
    all.Control("luck 9 " + Role());
    Enter();
    const int before = GetTruth().money[Role()];
    for (int round = 0; !Flow().mCurGinJiesuanResultData; ++round) {
        ASSERT_LT(round, 9);
        PlayRound();
        const auto result = Flow().mCopyCurGinRoundJiesuanData;
        ASSERT_TRUE(result);
        EXPECT_TRUE(result->isOwnWin && result->isGin && result->isOwnJiesuan);
        EXPECT_TRUE(result->ownDeadwoodGroupDataList.empty());
        EXPECT_EQ(Flow().mWiner(), Role());
    }
    EXPECT_TRUE(Flow().mCurGinJiesuanResultData->isWin);
    EXPECT_GE(Flow().mCurGinJiesuanResultData->selfTotalPoint, 50);
    EXPECT_FALSE(Flow().isGameIn());
    EXPECT_GT(GetTruth().money[Role()], before);
    Flow().QuitGame(false);
    EXPECT_FALSE(GameLobby::InGame());
}

TEST_F(Gin10Play, ARoundWonByKnocking) {
    all.Control("knock 1 " + Role());
    Enter();
    PlayRound();
    const auto result = Flow().mCopyCurGinRoundJiesuanData;
    ASSERT_TRUE(result);
    EXPECT_TRUE(result->isOwnJiesuan && result->isOwnWin && !result->isGin);
    EXPECT_LE(result->ownRoundPoint, 5);
    EXPECT_EQ(result->ownDeadwoodGroupDataList.size(), 2u);

    // A second press was on its way.
    LogLines log;
    // The round is settled, so this declaration must not go out. The chat sent after it is a
    // marker: once it has come back, a declaration sent before it would have left its line in the
    // log.
    Flow().DeclareCard(Flow().mGinOrKikeDiscardCard());
    Flow().SendNetMsg(CMD_C2S_GAME_CHAT, gin::game::RoomChat());
    ASSERT_TRUE(Until([] { return !Flow().GetChatData().empty(); }));
    EXPECT_THAT(log.All(), testing::Not(testing::HasSubstr("DECLARE:")));
}

TEST_F(Gin10Play, ALostRoundIsToldAgain) {
    Enter();
    ASSERT_TRUE(Passes([&] { return Flow().isCanGetCard(); }));
    Flow().SetCachePickCard(pickCardType::mPile, Flow().GetTurnData()->pilecard());
    ASSERT_TRUE(Until([&] { return Flow().OriCards().size() == 11; }));
    // Taken after the draw, so the 11th card must survive as well. Both sides are sorted, because
    // the order in the hand may differ after the round is told again.
    const auto hand = Sorted(Cards());
    const auto round = Flow().mBeginInfo();
    CutLink();
    ASSERT_TRUE(Until([&] { return Flow().mBeginInfo() != round && Flow().mCards().size() == 11; }, 0.001));
    EXPECT_EQ(Sorted(Cards()), hand);
    EXPECT_TRUE(Flow().mIsMyTurn() && Flow().isTurnPickCard());
    EXPECT_FALSE(Flow().isRebuild() || Flow().mShowWaitRival());
    Flow().DiscardCard(hand[0]);
    EXPECT_TRUE(Until([&] { return Flow().OriCards().size() == 10; }));
}

TEST_F(Gin10Play, WhoComesBackKnowsHowTheGameStands) {
    Enter();
    PlayRound();
    for (int game = 0; Flow().mCurGinJiesuanResultData; ++game) {  // won by a single round
        ASSERT_LT(game, 9);
        Flow().QuitGame(false);
        Enter();
        PlayRound();
    }
    // Without a last round the score counts as 0 : 0. The sum is asserted to be above 0, so an
    // empty answer after the cut can't pass for the right score.
    const auto getScore = [] {
        const auto last = Flow().mCopyCurGinRoundJiesuanData;
        return last ? std::pair(last->ownTotalPoint, last->opTotalPoint) : std::pair(0, 0);
    };
    const auto isDealt = [](auto& before) { return Flow().mBeginInfo() != before && !Flow().mCards().empty(); };
    const auto score = getScore();
    ASSERT_GT(score.first + score.second, 0);
    const auto first = Flow().mBeginInfo();
    ASSERT_TRUE(Passes([&] { return isDealt(first); }));
    Flow().mCopyCurGinRoundJiesuanData = nullptr;  // as after a restart
    const auto second = Flow().mBeginInfo();
    CutLink();
    ASSERT_TRUE(Until([&] { return isDealt(second); }, .001));
    EXPECT_EQ(getScore(), score);
    EXPECT_FALSE(Flow().mCurGinRoundJiesuanData) << "its board has been seen";
}

TEST_F(Gin10Play, NoCardAndNoCoinIsLostIn300Rounds) {
    PlayInTrouble(300);
}

/// With the table's view, which shows in seconds what comes here in hundredths of them: a deal during the sweep, a turn
/// during the deal, the next round during the board.
class Gin10Seen : public Gin10Play {
protected:
    // The base's constructor has run by now, so this registration comes after the nullptr that it
    // gave for the result page.
    Gin10Seen() {
        RegistGin10();
        XLuaMgr::Instance()->LoadLua();
    }
};

TEST_F(Gin10Seen, WhoAwaitsARivalMayGo) {
    all.Control("crowd 0");
    Enter();
    for (int i = 0; i < 40; ++i) Frame(.05);
    ASSERT_TRUE(game_view::mIns);
    const auto* change = game_view::mIns->getButton(game_view::mIns->mNodes.BtnSwitchTable_tr.Get());
    EXPECT_EQ(change->mState(), ButtonWarp::eNormal);
    game_view::mIns->ShowGameCenter(true);  // as at a private table; the stakes are asked for only now
    const auto* stake = game_view::mIns->mNodes.secondView_tr->Find<Text>("gin10game_center(Clone)/Bet_txt");
    ASSERT_TRUE(stake);
    EXPECT_TRUE(Until([&] { return std::atoi(stake->GetText().c_str()) > 0; })) << stake->GetText();
    Tell(eMsg::eClickExitGame);
    EXPECT_FALSE(Gin10Rummy::mIsInGame());
    for (int i = 0; i < 40; ++i) Frame(.05);
    // Nothing lies over the lobby.
    const auto under = engine->GetInput().HitTest({640, 360});
    ASSERT_FALSE(under.empty());
    const Node* lobby = Node::FindInScene("UGUI/Root/lobby_view_v2");
    EXPECT_TRUE(lobby && under[0]->IsChildOf(lobby)) << under[0]->GetName();

    all.Control("crowd 9");
    Enter();
    ASSERT_TRUE(Passes([] { return Flow().isGameIn() && game_view::mIns; }));
    change = game_view::mIns->getButton(game_view::mIns->mNodes.BtnSwitchTable_tr.Get());
    EXPECT_EQ(change->mState(), ButtonWarp::eDisable);
}

TEST_F(Gin10Seen, NobodyLeavesBeforeThePageWithThePrize) {
    all.Control("luck 9 " + Role());
    Enter();
    for (int round = 0; !Flow().mCurGinJiesuanResultData; ++round) {
        ASSERT_LT(round, 9);
        PlayRound();
    }
    ASSERT_TRUE(game_view::mIns);
    // The game is decided, yet the click must leave the player at the table, where the result page
    // is still to come.
    Tell(eMsg::eClickExitGame);
    EXPECT_TRUE(Gin10Rummy::mIsInGame());
}

TEST_F(Gin10Seen, TheBoardLiesOverWhatWasOpenedAfterTheShow) {
    struct Store : PopPage {};
    UIManager::RegistView<Store>("innerStore_view");
    all.Control("luck 1 " + Role());
    Enter();
    PlayRound();
    // Aims at the gap in which the board's node is there but ginJiesuanView::mIns isn't set; the
    // store opens within it. The Ref turns false once the board's coming has closed the store.
    ASSERT_TRUE(Passes([] {
        return game_view::mIns &&
               game_view::mIns->GetNode()->Find("firstView_tr/JiesuanViewParent_tr/ginJiesuanView(Clone)");
    }));
    const Ref store = UIManager::Instance()->OpenView("innerStore_view");
    ASSERT_TRUE(store && !ginJiesuanView::mIns);
    ASSERT_TRUE(Passes([] { return ginJiesuanView::mIns; }));
    EXPECT_FALSE(store);
}

TEST_F(Gin10Seen, WhatBlinksGoesWhenTheTimeIsUp) {
    Enter();
    LetTurnsRunOut(10, [] { return Flow().GetWillThrowCard(); });
}

TEST_F(Gin10Seen, SortingLeavesTheMeldsThatOneHasLaid) {
    all.Control("crowd 0");
    Enter();
    ASSERT_TRUE(Until([] { return game_view::mIns; }));
    const std::string dealt = "9c 9d 2s 5h 6h 7h 10s Kd 3c 9s";
    gin::game::Begin begin;
    begin.set_gameid(1);
    begin.set_joker(0);
    for (CardValue card : Row(dealt)) begin.add_cards(card);
    NetMgr::Instance()->HandleMsg(S2CMsgData::Make(eMsgId::CMD_S2C_GAME_BEGIN, begin.SerializeAsString()));
    GameStageUtil::Play(Gin10GameStageMgr::ePlayCard);
    Flow().SetCards(Hand(dealt));
    // CalcStrategy finds the melds in the order in which the cards lie at the press, so the result
    // of one press decides what the next one keeps.
    const auto press = [](const Ref<Node>& button) {
        Flow().CalcStrategy();
        game_view::mIns->getButton(button.Get())->Press();
        return InText(Flow().mCards());
    };
    const auto& n = game_view::mIns->mNodes;
    // 5h 6h 7h lie together and stay in front. The rest goes by suit, clubs, diamonds, spades,
    // which leaves 9s apart from 9c and 9d. Group_tr then sorts by value and brings the three
    // nines together, so the second Sort_tr keeps them as a meld.
    EXPECT_EQ(press(n.Sort_tr), "5h 6h 7h 3c 9c 9d Kd 2s 9s 10s");
    EXPECT_EQ(press(n.Group_tr), "5h 6h 7h 2s 3c 9c 9d 9s 10s Kd");
    EXPECT_EQ(press(n.Sort_tr), "5h 6h 7h 9c 9d 9s 3c Kd 2s 10s") << "by now the nines are one";
}

TEST_F(Gin10Seen, TheTableKeepsUpWithWhateverComes) {
    PlayInTrouble(100);
    if (!Gin10Rummy::mIsInGame()) Enter();
    all.GetHost().Do([&] { all.GetTables().mPace = 1; });
    // Rivals' turns began at the new pace; the own turn may still be one that ends at once.
    bool wasRival = false;
    // wasRival stays true once set. The wait ends at an own turn before its draw, and a finished
    // game is followed by a new one on the way.
    ASSERT_TRUE(Passes([&] {
        if (Flow().mCurGinJiesuanResultData) Move();
        wasRival |= !Flow().mIsMyTurn();
        if (!wasRival) return false;
        return Flow().isCanGetCard() && !Flow().isTurnPickCard() && !Flow().mDeclareShowData();
    }));
    for (int i = 0; i < 30; ++i) Pass();
    ASSERT_TRUE(game_view::mIns);
    EXPECT_EQ(Flow().mStage()->GetCurrentStage()->stageName(), Gin10GameStageMgr::ePlayCard);
    // Before the draw the hand has 10 cards, and there must be just as many widgets: none left
    // over from the fast rounds, none missing.
    EXPECT_EQ(CardOperatorManager::Instance()->CardsList().size(), 10u);
}

}  // namespace
}  // namespace cr
