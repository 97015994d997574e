/*
 * Plays rounds through the real game flow against a scripted server, and checks the hand, the
 * players, the open views and the requests sent. A typical test enters a table, deals, then
 * alternates the player's own moves on Flow() with server messages given to Say. Told messages
 * gather in mTold, while requests are taken out with NextAsked. The tests that end a table from
 * inside a message hook into onMsg, and must empty it before the locals it captures go out of
 * scope.
 */
#include <gmock/gmock.h>

#include <set>

#include "cards/cards_in_text.h"
#include "core/ear.h"
#include "core/pop_page.h"
#include "lobby/game_choice.h"
#include "rummy/rummy13/flow_rig.h"
#include "rummy/table/hand_order.h"
#include "table/rebuild.h"

namespace cr {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::UnorderedElementsAreArray;

using FlowTest = FlowRig;

TEST_F(FlowTest, FromTheLobbyToAHandAndBack) {
    EnterTable();
    EXPECT_TRUE(GameLobby::InGame());
    EXPECT_EQ(IGameData::Get(), &Flow());
    EXPECT_EQ(Flow().GetPlayerCount(), 3);
    Deal();
    EXPECT_THAT(Cards(), UnorderedElementsAreArray(Hand()));
    EXPECT_THAT(Flow().OriCards(), UnorderedElementsAreArray(Hand()));
    EXPECT_EQ(Flow().GetTurnTime(), 20);
    EXPECT_EQ(Flow().GetBankerPosId(), 1);
    // The deal's notice sets 10 gold a point, so 20 points cost 200.
    EXPECT_EQ(Flow().GetGoldFromPoint(20), 200);

    Flow().QuitGame();
    EXPECT_FALSE(GameLobby::InGame());
    EXPECT_EQ(IGameData::Get(), nullptr);
    EXPECT_TRUE(IsOpen("lobby_view_v2"));
    // mTold lists message numbers, each followed by a blank, so this checks which one came last.
    EXPECT_TRUE(mTold.ends_with("1074 "));
}

// SetCachePickCard puts the expected card into the hand before the server answers. The answer then
// confirms it, swaps it for another or takes it back, and the cases cover these outcomes for both
// piles. In the second case 35 is shown and 36 answered, so the hand must end with 36 and without
// 35.
TEST_F(FlowTest, APickIsShownAtOnceAndCorrected) {
    EnterTable();
    Deal();
    auto& flow = Flow();
    struct Case {
        int type;
        CardValue shown;
        int error;       ///< of the answer
        CardValue card;  ///< else
        const char* told;
        int remain;
    } cases[] = {
        {pickCardType::mPile, kDiamond + 3, 0, kDiamond + 3, "", 59},
        {pickCardType::mPile, kDiamond + 3, 0, kDiamond + 4, "1013 ", 59},
        {pickCardType::mDiscardPile, kDiamond + 2, 0, kDiamond + 4, "1011 1013 ", 59},
        {pickCardType::mPile, kDiamond + 3, 5, 0, "1013 1018 ", 60},
        {pickCardType::mDiscardPile, kDiamond + 2, 5, 0, "1011 1013 1018 ", 60},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.told));
        // A new deal per case brings back the 13 cards, the pile of 60 and the right to pick.
        Deal();
        ASSERT_TRUE(flow.SetCachePickCard(c.type, c.shown));
        EXPECT_EQ(mTold.substr(0, 5), "1013 ");
        EXPECT_FALSE(flow.SetCachePickCard(c.type, c.shown)) << "once a turn";
        // Thirteen dealt and one shown in advance; the rejected second pick added nothing.
        EXPECT_EQ(flow.mCards().size(), 14u);
        EXPECT_EQ(NextAsked<gin::game::PickCard>(CMD_C2S_GAME_PICK).picktype(), c.type);

        // Leaves out what the early pick told, so that the comparison below sees just the effect
        // of the answer.
        mTold.clear();
        if (c.error)
            Say(CMD_S2C_GAME_PICK, gin::game::PickCardRsp(), 5);
        else
            SayCard(CMD_S2C_GAME_PICK, c.card);
        EXPECT_EQ(Told({eMsg::eDiscardAni, eMsg::ePickCard, eMsg::eFreshCards}), c.told);
        auto expected = Hand();
        if (!c.error) expected.push_back(c.card);
        EXPECT_THAT(Cards(), UnorderedElementsAreArray(expected));
        // A good answer brings its own count of 59, while a refusal has to put back the 60 from
        // before the pick.
        EXPECT_EQ(flow.GetRemainCardNum(), c.remain);
        EXPECT_EQ(flow.isTurnPickCard(), !c.error) << "who was refused picks again";
        // Dropping costs 20 before the first pick and 40 after it. A refused pick must not leave
        // the higher price standing.
        EXPECT_EQ(flow.GetDropLostPoint(), c.error ? 20 : 40);
    }
}

/// Whatever was wild when, or where, a card was made.
TEST_F(FlowTest, TheRoundsWildRankJudgesEveryCard) {
    EnterTable();
    struct Case {
        const char* madeWhile;
        int wildElsewhere;
    } cases[] = {{"nothing is wild yet", 0}, {"the last table has been left", -1}, {"another rank is wild", 9}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.madeWhile);
        Deal();
        // Made after the deal and alive until the end of the loop body, so a card that took its
        // wildness from here instead of from the round's joker 5 would fail the checks below.
        const WildRank other(c.wildElsewhere);
        ASSERT_TRUE(Flow().SetCachePickCard(pickCardType::mPile, kHeart + 5));
        EXPECT_EQ(Flow().mCards().size(), 14u);
        for (auto& card : Flow().mCards()) EXPECT_EQ(card.IsJoker(), card.mRank == 5) << card.ToString();
        // The wild 5 counts 0, the ace 10, and other ranks their number up to 10: a 7 gives 7, a
        // queen (12) gives 10.
        for (int rank = 1; rank <= 13; ++rank)
            EXPECT_EQ(IGameData::MakeCard(kSpade + rank).GetPoint(), rank == 5   ? 0
                                                                     : rank == 1 ? 10
                                                                                 : std::min(rank, 10));
        Say(CMD_S2C_GAME_PICK, gin::game::PickCardRsp(), 5);
    }
}

// Starts with 14 cards, the dealt clubs and a confirmed three of diamonds. A refused show and then
// a refused discard must each bring the hand back to exactly these 14.
TEST_F(FlowTest, WhatTheServerRefusesComesBack) {
    EnterTable();
    Deal();
    auto& flow = Flow();
    flow.SetCachePickCard(pickCardType::mPile, kDiamond + 3);
    SayCard(CMD_S2C_GAME_PICK, kDiamond + 3);
    flow.CalcStrategy();
    auto all = Hand();
    all.push_back(kDiamond + 3);
    // Flattens the groups of a request into one list, and checks on the way that no empty group
    // was sent.
    auto groupsOf = [](const auto& request) {
        std::vector<CardValue> cards;
        for (auto& group : request.groups()) {
            EXPECT_GT(group.cards_size(), 0);
            cards.insert(cards.end(), group.cards().begin(), group.cards().end());
        }
        return cards;
    };

    flow.DeclareCard(kClub + 1);
    // The card thrown with the show is not among the groups, so 13 of the 14 remain.
    EXPECT_THAT(groupsOf(NextAsked<gin::game::Declare>(CMD_C2S_GAME_DECLARE)), testing::SizeIs(13));
    Say(CMD_S2C_GAME_DECLARE, gin::game::DeclareRsp(), 5);
    EXPECT_THAT(Cards(), UnorderedElementsAreArray(all));

    flow.DiscardCard(kClub + 2);
    EXPECT_THAT(groupsOf(NextAsked<gin::game::DiscardCard>(CMD_C2S_GAME_DISCARD)),
                testing::AllOf(testing::SizeIs(13), testing::Contains(kClub + 1)))
        << "the refused show took nothing away";
    // The discarded card leaves the hand at once, before the server has answered.
    EXPECT_THAT(Cards(), testing::SizeIs(13));
    // Tried while the first discard is still unanswered. It must neither send a request nor take a
    // card, or the refusal below would not restore all 14.
    flow.DiscardCard(kClub + 3);
    Say(CMD_S2C_GAME_DISCARD, gin::game::DiscardCardRsp(), 5);
    EXPECT_THAT(Cards(), UnorderedElementsAreArray(all));
    EXPECT_TRUE(flow.isCanDiscardCard(kClub + 2));
    EXPECT_THAT(AllAsked<gin::game::DiscardCard>(CMD_C2S_GAME_DISCARD), testing::IsEmpty()) << "one at a time";
}

TEST_F(FlowTest, WhoComesGreetsTheTable) {
    std::vector<gin::game::RoomChat> said;
    Ear ear(eMsg::eShowGameChatPop, [&](const Extra& extra) { said.push_back(*extra.As<gin::game::RoomChat>()); });
    EnterTable();
    gin::game::RivalEnter enter;
    *enter.mutable_player() = MakePlayers<gin::game::EnterGameRsp>().players(1);
    // This player was in the answer to entering the table, so the arrival is no news and brings no
    // greeting.
    Say(CMD_S2C_GAME_RIVAL_ENTER, enter);
    EXPECT_THAT(said, testing::IsEmpty()) << "was here already";

    // A role id the table doesn't know turns the same message into a real newcomer.
    enter.mutable_player()->mutable_info()->set_roleid("400004");
    auto& head = *enter.mutable_player()->mutable_info()->mutable_headinfo();
    head.set_icon(1);
    head.set_avator("");
    // Far too long and full of line breaks: the flow must drop the breaks and keep 60 characters,
    // as checked below.
    head.set_name(std::string(500, '\n') + std::string(20'000, 'x'));
    Say(CMD_S2C_GAME_RIVAL_ENTER, enter);
    ASSERT_EQ(said.size(), 1u);
    EXPECT_EQ(said[0].id(), "400004");
    // The greeting is one of the lobby's preset messages, so it is checked by number and not by
    // text.
    EXPECT_THAT(Lobby().mEnterContentIdx, testing::Contains(said[0].enummessage()));
    EXPECT_EQ(Flow().GetPlayerName("400004"), std::string(60, 'x'));

    // And may write what it likes.
    SayChat("400004", std::string(20'000, 'y'));
    EXPECT_EQ(said[1].messagecontext(), std::string(240, 'y'));
    // The stored history must hold the shortened text too, not just the message passed on to the
    // listeners.
    EXPECT_EQ(Flow().GetChatData().back()->messagecontext().size(), 240u);
}

TEST_F(FlowTest, ASavedOrderLosesNoPickedCard) {
    EnterTable();
    Deal();
    // Confirms a pick that was not shown in advance, so the answer alone has to add the card.
    SayCard(CMD_S2C_GAME_PICK, kDiamond + 3);
    gin::game::ForceUpdateCard saved;
    auto hand = Hand();
    std::ranges::reverse(hand);
    // The saved order holds the 13 dealt cards reversed and knows nothing of the picked one.
    saved.add_groups()->mutable_cards()->Add(hand.begin(), hand.end());
    // The action has to be in place before the saved order arrives, as it is what hands the
    // rebuilt cards to the flow.
    ReBuildCardSequence::Instance()->SetUpdateSequenceAction([](auto& cards) { Flow().SetCards(cards); });
    ReBuildCardSequence::Instance()->BeginRebuild();
    Tell(eMsg::ePlayCardStage);
    Say(CMD_S2C_GAME_FORCE_UPDATE_CARD, saved);
    hand.push_back(kDiamond + 3);
    // Here the order counts: clubs from king down to ace, then the picked card at the end.
    EXPECT_THAT(Cards(), ElementsAreArray(hand));
}

// Follows one round in which the third player drops, another shows and the own player pays, then
// goes on to the next round. The steps build on each other, so moving one changes what the later
// checks see.
TEST_F(FlowTest, ARoundEndsForEverySeatInItsWay) {
    EnterTable();
    Deal(kOther);
    gin::game::RivalDroped drop;
    drop.set_id(kThird);
    // The second message asks for 40, but the loss stays at the 20 of the first.
    for (int lost : {20, 40}) {
        drop.set_lostmoney(lost);
        Say(CMD_S2C_GAME_RIVAL_DROPED, drop);
        EXPECT_EQ(Flow().GetPlayerById(kThird)->mLostPoint, 20) << "nobody drops twice";
    }
    SayShow(kOther);
    EXPECT_THAT(Cards(), UnorderedElementsAreArray(Hand()));
    Say(CMD_S2C_GAME_DECLARE_TURN, gin::game::DeclareTurn());
    auto state = [](const char* role) { return Flow().GetPlayerById(role)->mActionState(); };
    EXPECT_EQ(state(kSelf), ePlayerActionState::eDeclaring);
    EXPECT_EQ(state(kOther), ePlayerActionState::eDeclared);
    EXPECT_EQ(state(kThird), ePlayerActionState::eDroped);
    Flow().CalcStrategy();
    // Until the round is settled for him, leaving would cost the points of the cards that fit no
    // group.
    EXPECT_EQ(Flow().GetExitLostPoint(), Flow().mGroups().InvalidNum());
    // The own player never picked, so he has 13 cards and none to throw; -1 stands for that and
    // must reach the server unchanged.
    Flow().DeclareCard(-1);
    const auto sent = NextAsked<gin::game::Declare>(CMD_C2S_GAME_DECLARE);
    EXPECT_EQ(sent.declare(), -1);

    SayLost(33);
    EXPECT_EQ(Flow().mSelfPlayer()->mLostPoint, 33);
    // His 33 points are already settled, so leaving now costs nothing more.
    EXPECT_EQ(Flow().GetExitLostPoint(), 0);

    gin::game::Over over;
    over.set_winerid(kOther);
    for (auto* role : {kSelf, kOther, kThird}) {
        auto& settle = *over.add_settles();
        settle.set_id(role);
        settle.set_totalmoney(role == kSelf ? 670 : 1530);
        settle.set_poolpoint(role == kSelf ? 33 : 0);
    }
    Say(CMD_S2C_GAME_OVER, over);
    EXPECT_EQ(Flow().mSelfPlayer()->mGamePlayer->info().gold(), 670);
    EXPECT_EQ(Flow().GetPlayerById(kOther)->mWinState, ePlayerWinState::eWin);
    // The settles above were sent without head data, so the flow has to fill in the name from the
    // player at the table.
    EXPECT_EQ(Flow().mGameOverData()->settles(0).headinfo().name(), "Asha");
    EXPECT_EQ(PoolPointData::Get()->GetPoint(kSelf), 33);

    SayLeft(kThird);
    EXPECT_EQ(Flow().GetPlayerCount(), 2);
    Flow().EnterNewGame();
    // Whoever left during the result is gone from the new round's seats as well, and the old hand
    // is cleared.
    EXPECT_EQ(Flow().mWarpPlayers().Count(), 2);
    EXPECT_THAT(Cards(), testing::IsEmpty());
    mTold.clear();
    Flow().EnterNewGame();
    EXPECT_EQ(mTold, "") << "once a round";
}

// The result of a round opens with a delay. A view opened during that delay must be closed by it,
// or it would cover the result.
TEST_F(FlowTest, TheResultLiesOverWhatWasOpenedAfterTheShow) {
    struct Store : PopPage {};
    UIManager::RegistView<Store>("innerStore_view");
    GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_Pool;
    EnterTable(PlayMethodType::Play_Pool);
    Deal(kOther);
    gin::game::Over over;
    over.set_winerid(kOther);
    Say(CMD_S2C_GAME_OVER, over);
    Wait(1);
    const Ref store = UIManager::Instance()->OpenView("innerStore_view");
    // After Wait(1) the result is still to come, which leaves a gap in which the store can open.
    ASSERT_TRUE(store && !IsOpen("jiesuan_view"));
    Wait(2);
    EXPECT_TRUE(IsOpen("jiesuan_view"));
    // The reference turns false once the view it points to is gone.
    EXPECT_FALSE(store);
}

/// The next round is near, and the chips have flown.
TEST_F(FlowTest, WhoComesBackToAResultSeesItAtOnce) {
    for (auto game : {PlayMethodType::Play_13, PlayMethodType::Play_Pool}) {
        SCOPED_TRACE(static_cast<int>(game));
        GameChoice::Get().mCurChooseGameType = game;
        EnterTable(game);
        gin::game::Over over;
        over.set_winerid(kOther);
        auto replay = MakeReplay();
        // Adds the end of the round to the replay, so the returning player gets the deal and the
        // result in one message.
        replay.Keep(CMD_S2C_GAME_OVER, *Encode(over), standin::Replay::All());
        Say(CMD_S2C_GAME_PLAY, replay.Tell(0, kSelf, 1));
        // Shorter than the delay of a live result, which is not yet open after Wait(1) in the test
        // above.
        Wait(.5);
        EXPECT_TRUE(IsOpen("jiesuan_view"));
        EXPECT_FALSE(IsOpen("game_view"));
        Flow().QuitGame();
        // Lets a frame pass after quitting, before the next kind of table is entered.
        Frame();
    }
}

// With both rivals gone, the end of the round is also the end of the pool. The pool update that
// follows marks this with big_settle and names the winner, and the pool's own result must then
// appear in place of the round's.
TEST_F(FlowTest, WhoStaysAloneInAPoolSeesThatItIsWon) {
    EnterTable(PlayMethodType::Play_Pool);
    GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_Pool;
    Deal();
    for (auto* role : {kOther, kThird}) SayLeft(role);
    gin::game::Over over;
    over.set_winerid(kSelf);
    Say(CMD_S2C_GAME_OVER, over);
    gin::game::PoolUpdate pool;
    pool.set_point(0);
    pool.set_big_settle(true);
    pool.set_winer_id(kSelf);
    Say(CMD_S2C_GAME_POOL_UPDATE, pool);
    // Long enough for the delayed round result to have opened if the pool update had not replaced
    // it.
    Wait(4);
    EXPECT_TRUE(IsShown("poolJiesuanResult_view/ViewNode_tr/normalWinNode_tr"));
    EXPECT_FALSE(IsOpen("jiesuan_view"));
    EXPECT_FALSE(IsOpen("game_view"));
}

TEST_F(FlowTest, EveryWayOutEndsInTheLobbyAndSaysWhy) {
    gin::game::LeaveTable self;
    self.set_id(kSelf);
    const gin::game::Quit none;
    struct Case {
        eMsgId id;
        // A reference, so the messages declared above must outlive the table of cases.
        const google::protobuf::Message& message;
        int error;
        const char* text;  ///< in a box or a toast
        bool tellsServer = false;
    } cases[] = {
        {CMD_S2C_GAME_ENTER, none, 7, "SERVER_ERROR_7"},
        {CMD_S2C_GAME_QUIT, none, 0, nullptr},
        {CMD_S2C_GAME_TRUSTEESHIP_QUIT, none, 0, "OVERTIME_tips_2"},
        {CMD_S2C_GAME_MATCH_TIMEOUT, none, 0, "LOBBY_22", true},
        {CMD_S2C_GAME_DISMISS_TABLE, none, 0, "PRIX_TIPS_20"},
        {CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE, none, 0, "TIPS_PRIVATE_TABLE_2", true},
        {CMD_S2C_GAME_RIVAL_KICK, self, 0, "TIPS_PRIVATE_TABLE_6"},
        {CMD_S2C_GAME_RIVAL_LEAVE, self, 0, "TIPS_PRIVATE_TABLE_6"},
        {CMD_S2C_GAME_NO_ENOUGH_MONEY, none, 0, "TIPS_LACK_GOLD_2"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(MsgName(c.id));
        EnterTable();
        Deal();
        Say(c.id, c.message, static_cast<uint16_t>(c.error));
        EXPECT_FALSE(GameLobby::InGame());
        EXPECT_TRUE(IsOpen("lobby_view_v2"));
        EXPECT_FALSE(IsOpen("game_view"));
        if (c.text) {
            const std::string text = Localization::GetStr(c.text);
            // Some reasons come as a toast and others in a box; either will do.
            EXPECT_TRUE(TipsMessage::IsHas(text) ||
                        TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt") == text);
        }
        if (c.tellsServer) NextAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT);
        // Several cases share a text, so a toast or box left over from one could let the next pass
        // without showing anything.
        TipsMessage::ClearTips();
        UIManager::Instance()->CloseAll(false);
    }
}

/// Whoever hears of anything may end the table, and everything else, at that very moment.
TEST_F(FlowTest, TheTableMayEndInsideAnyOfItsMessages) {
    // One round with nearly every kind of message. Direct moves on Flow() are guarded because the
    // table may already have ended, while server messages go on regardless, as they can still
    // arrive after the end.
    auto round = [&] {
        EnterTable();
        Deal(kOther);
        Say(CMD_S2C_GAME_TURN, MakeTurn(kSelf));
        if (Gin13Rummy::mIsInGame()) Flow().SetCachePickCard(pickCardType::mPile, kDiamond + 3);
        SayCard(CMD_S2C_GAME_PICK, kDiamond + 4);
        if (Gin13Rummy::mIsInGame()) Flow().DiscardCard(kDiamond + 4);
        SayCard(CMD_S2C_GAME_DISCARD, kDiamond + 4);
        SayShow(kSelf, kClub + 1);
        Say(CMD_S2C_GAME_DECLARE_TURN, gin::game::DeclareTurn());
        gin::game::Over over;
        over.set_winerid(kSelf);
        Say(CMD_S2C_GAME_OVER, over);
        Wait(1);
        SayPlayers<gin::game::PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    };
    // The first run just notes which messages are told. Each of them then gets a run of its own in
    // which the table ends at that message.
    std::set<eMsg> heard;
    onMsg = [&](eMsg id) { heard.insert(id); };
    round();
    // Emptied before quitting, so that messages told by the quit itself are not added to the set.
    onMsg = {};
    Flow().QuitGame();
    // Guards the loop below: with few or no messages heard it would pass while testing almost
    // nothing.
    EXPECT_GT(heard.size(), 15u);
    for (eMsg end : heard) {
        SCOPED_TRACE(static_cast<int>(end));
        bool done = false;
        onMsg = [&](eMsg id) {
            // The exchange comes last, so done is set only at the wanted message inside a game. It
            // is set before QuitGame runs, which keeps messages told while quitting from starting
            // a second quit.
            if (id != end || !Gin13Rummy::mIsInGame() || std::exchange(done, true)) return;
            Flow().QuitGame();
        };
        round();
        EXPECT_FALSE(GameLobby::InGame());
        EXPECT_EQ(IGameData::Get(), nullptr);
        EXPECT_FALSE(IsOpen("game_view"));
        Frame();
    }
    // The hook refers to variables of the loop body, so it must not stay in place after them.
    onMsg = {};
}

// Goes further than quitting: all services are released while a message is still being handled.
// The deal, the early pick and the replay below give the listed messages their chance to be told.
TEST_F(FlowTest, ALogOutInsideAMessageLeavesNothing) {
    for (eMsg end : {eMsg::eStartGame, eMsg::eFreshTurn, eMsg::ePickCard, eMsg::eRebuildGameBegin}) {
        SCOPED_TRACE(static_cast<int>(end));
        EnterTable();
        onMsg = [&](eMsg id) {
            if (id != end || !Gin13Rummy::mIsInGame()) return;
            GameEnter::ReleaseServices();
        };
        Deal();
        if (Gin13Rummy::mIsInGame()) Flow().SetCachePickCard(pickCardType::mPile, kDiamond + 3);
        if (Gin13Rummy::mIsInGame()) Say(CMD_S2C_GAME_PLAY, MakeReplay().Tell(0, kSelf, 1));
        EXPECT_FALSE(Gin13Rummy::mIsInGame());
        EXPECT_EQ(IGameData::Get(), nullptr);
        // The release interrupts the handling of a message, so this checks that the network is not
        // left refusing further ones.
        EXPECT_TRUE(NetMgr::Instance()->mCanHandleMsg());
        // Gives delayed work from the ended table time to run, when there is no table left for it.
        Wait(2);
        GameLobby::Instance()->LobbyEnter();
        // The next case needs a logged-in player, so the loop waits for the role id and stops the
        // test if none comes.
        ASSERT_TRUE(Until([] { return !GameLobby::Instance()->GetPlayer().roleid().empty(); }));
    }
    onMsg = {};
}

}  // namespace
}  // namespace cr
