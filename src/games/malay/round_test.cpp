/*
 * Checks single rounds in which the test itself speaks for the server. The `Say...` helpers each
 * build one message and hand it to the client, `Lay` acts for the player, and `AskedSoFar` tells
 * what the client has sent. The tests then look at hand, melds, view nodes and requests, with
 * `Pass` letting time run between the steps. A round needs `SayBegin` before its turns. What goes
 * through the fixture's own `Say` is also kept in `sSaid`, from which one test rebuilds a broken
 * round.
 */
#include <gmock/gmock.h>

#include "boot/pool_init.h"
#include "cards/cards_in_text.h"
#include "contracts/game_malay.pb.h"
#include "core/event_listener.h"
#include "core/pop_page.h"
#include "core/xlua_mgr.h"
#include "engine/robot.h"
#include "engine/script.h"
#include "games/malay/entries.h"
#include "games/malay/malay_data.h"
#include "games/malay/malay_view.h"
#include "games/malay/net_system.h"
#include "net/refusals.h"
#include "table/card_single_get.h"
#include "table/talk_rig.h"
#include "table/way_out.h"

namespace cr {
namespace {

using namespace gin::game;
using Net = MalayRyNetSystem;

/// A table whose server says what a test wants.
class MalayRound : public TalkRig {
protected:
    // Scripts, pool and the game's registration come first, because `Enter` already opens a table.
    MalayRound() {
        XLuaMgr::Instance()->LoadLua();
        PoolInit::Instance();
        RegistMalay();
        Enter();
    }
    void Enter() { EnterTable(PlayMethodType::Play_MalayRy_3); }
    static MalayRyData& Now() { return *MalayRyData::Get(); }
    // Reads the hand as it is shown, so cards just laid are gone from it even before the server
    // has answered.
    static std::string Hand() { return InText(Now().GetShownHand()); }
    static std::string Melds() {
        std::string melds;
        for (auto& [index, meld] : Now().GetShownTable())
            melds += fmt::format("{}: {}; ", index, InText(meld.GetDatas()));
        return melds;
    }

    // Hides the `Say` of the rig in order to keep a copy of each message. What a test sends
    // through `TalkRig::Say` directly is not kept.
    template <class M>
    static void Say(eMsgId id, const M& message) {
        sSaid.push_back(S2CMsgData::Make(id, *Encode(message)));
        TalkRig::Say(id, message);
    }
    // Being static, it outlives a test and still holds what earlier tests have said, so whoever
    // reads it has to clear it first.
    static inline std::vector<S2CMsgData> sSaid;
    // An empty text is a deal too: it is what a watcher gets.
    static void SayBegin(const std::string& hand) {
        Begin begin;
        begin.set_gameid(1);
        begin.set_joker(0);
        begin.set_turn(30);
        const auto cards = Row(hand);
        begin.mutable_cards()->Assign(cards.begin(), cards.end());
        Say(CMD_S2C_GAME_BEGIN, begin);
    }
    void SayTurn(const char* role = kSelf) {
        gin::game::Turn turn;
        // The number goes on across deals, so no two turns of a test share one.
        turn.set_turn(++mTurns);
        turn.set_id(role);
        Say(CMD_S2C_GAME_TURN, turn);
    }
    // The answer to the player's own meld. `meld` is the whole meld as it lies afterwards, not
    // just the new cards; `status` false refuses, and `boom` is added to a multiplier that starts
    // at 1.
    static void SayStick(int index, const MalayCards& meld, bool status = true, int boom = 0) {
        S2CStickCard stick;
        stick.set_index(index);
        stick.set_status(status);
        stick.set_oddcards(3);
        stick.set_boom(boom);
        stick.mutable_pickcards()->Assign(meld.begin(), meld.end());
        Say(CMD_S2C_GAME_STICK, stick);
    }
    static void SayRivalStick(int index, const MalayCards& meld, int boom = 0, const char* role = kOther) {
        BroadcastRivalDiscard stick;
        stick.set_index(index);
        stick.set_role(role);
        stick.set_oddcards(3);
        stick.set_boom(boom);
        stick.mutable_pickcards()->Assign(meld.begin(), meld.end());
        Say(CMD_S2C_GAME_RIVAL_STICK, stick);
    }
    static void SayFold(S2CFold::FoldStatus status, const char* role = kSelf) {
        S2CFold fold;
        fold.set_status(status);
        fold.set_role(role);
        Say(CMD_S2C_GAME_FOLD, fold);
    }
    static void SaySettle(const char* winner = kSelf) {
        S2CGameSettle settle;
        settle.set_boom(2);
        // `role == winner` compares addresses, not letters, so callers pass one of the constants
        // of the rig. Any other name, such as "nobody", leaves three losers.
        for (auto* role : {kSelf, kOther, kThird}) {
            auto& player = *settle.add_players();
            player.set_role(role);
            player.set_jokernum(0);
            player.set_lostgold(role == winner ? 100 : -50);
            player.set_score(5);
            player.set_winflag(role == winner ? S2CPlayerSettleInfo::Winner : S2CPlayerSettleInfo::Lost);
            player.set_percentage(role == kThird ? 50 : 0);
            player.set_rank(0);
            player.set_point(5);
        }
        Say(CMD_S2C_GAME_SETTLE, settle);
    }
    /// What is selected goes to that place, in the first way that there is.
    static void Lay(const std::string& cards, int index) {
        Now().Select(Row(cards));
        const auto targets = Now().GetTargets();
        // A failed assertion ends only this helper; the test that called it goes on.
        ASSERT_TRUE(targets.contains(index)) << cards;
        Net::StickCards(Now(), targets.at(index)[0]);
    }
    // Reading uses up what was asked: after one fold this gives 1, and 0 when called again.
    size_t CountFolds() { return AskedSoFar<C2SFold>(CMD_C2S_GAME_FOLD).size(); }
    int mTurns = 0;
};

TEST_F(MalayRound, WhatIsRefusedLiesWhereItLayAndMayBeTriedAgain) {
    const std::string hand = "4c 5c 6c 9h 9s Kh";
    SayBegin(hand);
    SayTurn();
    const std::string before = Hand();
    Lay("4c 5c 6c", 0);
    EXPECT_EQ(Melds(), "0: 4c 5c 6c; ");
    EXPECT_EQ(InText(Now().GetShownHand()).find("5c"), std::string::npos);
    // Two sorts bring back the first order, so the hand can be compared with `before` although it
    // was sorted while three of its cards were away.
    Now().Sort();  // while the answer is on its way
    Now().Sort();
    EXPECT_TRUE(Now().GetTargets().empty()) << "one at a time";
    SayStick(0, {}, false);
    EXPECT_EQ(Hand(), before);
    EXPECT_EQ(Melds(), "");

    // No answer at all: after a while everything lies as before.
    Lay("4c 5c 6c", 0);
    // Seven seconds are longer than the client waits for an answer, so it takes the cards back by
    // itself.
    Pass(7);
    EXPECT_EQ(Hand(), before);
    Lay("4c 5c 6c", 0);
    // The same answer told twice must neither lay the cards twice nor open the turn again.
    for (int twice = 0; twice < 2; ++twice) SayStick(0, Row("4c 5c 6c"));
    EXPECT_EQ(Melds(), "0: 4c 5c 6c; ");
    EXPECT_FALSE(Now().CanPlay()) << "one meld a turn";
    const auto asked = AskedSoFar<C2SStickCard>(CMD_C2S_GAME_STICK);
    // One request for each `Lay`: the refused one, the unanswered one and the accepted one.
    ASSERT_EQ(asked.size(), 3u);
    EXPECT_FALSE(asked[0].leftorright());

    // The server has the last word about what lies where, and only new cards are sent.
    SayTurn(kOther);
    // The rival's message replaces the meld at place 0. Told twice, its boom of 2 counts once: 1 +
    // 2 makes 3, not 5.
    for (int twice = 0; twice < 2; ++twice) SayRivalStick(0, Row("3c 4c 5c 6c"), 2);
    EXPECT_EQ(Now().mBoomNums, 3);
    SayTurn();
    // With 9h 9s Kh left nothing can be laid, and the client asks to fold as soon as its turn
    // comes.
    EXPECT_EQ(CountFolds(), 1u) << "nothing fits";
}

TEST_F(MalayRound, SendsOnlyNewCardsAndTheirSide) {
    SayBegin("4c 5c 6c 2c 3c 8c 9h 9s Kh");
    SayTurn();
    Lay("4c 5c 6c", 0);
    SayStick(0, Row("4c 5c 6c"));
    SayTurn();
    // Chosen as 3c 2c, the cards are sent as 2c 3c, in the order in which they will lie.
    Lay("3c 2c", 0);
    SayStick(0, Row("2c 3c 4c 5c 6c"));
    const auto asked = AskedSoFar<C2SStickCard>(CMD_C2S_GAME_STICK);
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(InText(asked[1].pickcards()), "2c 3c");
    // True here, where the new cards go in front of the 4c; the test above finds it false for a
    // new meld.
    EXPECT_TRUE(asked[1].leftorright());
    EXPECT_EQ(asked[1].index(), 0);
}

TEST_F(MalayRound, WhoCanLayNothingFoldsOnceAndSeesWhy) {
    // There is no meld in this hand: 4c and 6c lack the 5c between them, and two nines are one
    // short of a set.
    SayBegin("4c 5d 6c 9h 9s Kh");
    SayTurn(kOther);
    EXPECT_EQ(CountFolds(), 0u);
    SayTurn();
    EXPECT_EQ(CountFolds(), 1u);
    EXPECT_TRUE(Now().HasFolded());
    auto& n = Now().mView->mNodes;
    EXPECT_TRUE(n.tips_tr->IsActive());
    EXPECT_EQ(n.tips_txt->GetText(), Localization::GetStr("MALAY_NO_SEQUENCE"));
    SayFold(S2CFold::Fold);
    Pass(10);
    // Once the server has confirmed the fold, a further turn must not ask for it again.
    SayTurn();
    EXPECT_EQ(CountFolds(), 0u);
    EXPECT_EQ(Now().GetSelf()->mState, MalayRyPlayerData::eFold);

    // The server may think otherwise; and where it plays for the player, it decides.
    SayBegin("4c 5d 6c 9h 9s Kh");
    SayTurn();
    // The server rejects the fold. The client drops its folded state, and the single request
    // counted below was sent before that answer.
    SayFold(S2CFold::Faild);
    Pass(7);
    EXPECT_FALSE(Now().HasFolded()) << "and is not asked again";
    EXPECT_EQ(CountFolds(), 1u);
    SayBegin("4c 5d 6c 9h 9s Kh");
    // While the server plays for the player the client sends no fold. When that ends within the
    // same turn, it catches up at once.
    SayAway(true);
    SayTurn();
    EXPECT_EQ(CountFolds(), 0u);
    SayAway(false);
    EXPECT_EQ(CountFolds(), 1u);
}

TEST_F(MalayRound, OddNumbersDoNoHarm) {
    SayBegin("4c 5c 6c 9h");
    SayTurn();
    // Negative, huge and repeated values, sent to places that are negative or far too high.
    const MalayCards odd{-1, 15, 1 << 30, 80, 128 + 17, 17, 17};
    for (int index : {-1, 24, 1 << 30}) {
        SayStick(index, odd);
        SayRivalStick(index, odd, 1 << 30);
    }
    SayRivalStick(23, odd, 1 << 30);
    // Far more cards than a meld can have, laid by a role that sits at no seat.
    SayRivalStick(3, MalayCards(300, 1 << 30), 1 << 30, "nobody");
    SayFold(S2CFold::Out, "nobody");
    SayTurn("nobody");
    Pass(1);
    EXPECT_EQ(Hand(), "4c 5c 6c 9h");
    // Two booms of `1 << 30` alone add up to 2^31, one more than a 32-bit int can hold, so the sum
    // has to be bounded.
    EXPECT_LT(Now().mBoomNums, 10'000);
    // Nobody at the table has won, and the results must open all the same.
    SaySettle("nobody");
    Pass(4);
    EXPECT_TRUE(Node::FindInScene("UGUI/Root/malayRyJiesuan_view"));
}

/// Some servers answer with an error alone.
TEST_F(MalayRound, AnErrorIsARefusalAtOnce) {
    const gin::common::EmptyMessage nothing;
    SayBegin("4c 5c 6c 9h 9s Kh");
    SayTurn();
    const std::string before = Hand();
    Lay("4c 5c 6c", 0);
    // Goes through the rig's own `Say`, which takes the error code. No time passes before the
    // checks, so the cards must be back at once and not after the wait for an answer.
    TalkRig::Say(RefusalOf(CMD_S2C_GAME_STICK), nothing, 135);
    EXPECT_EQ(Hand(), before);
    EXPECT_TRUE(Now().CanPlay());
    SayBegin("4c 5d 6c 9h 9s Kh");
    SayTurn();
    EXPECT_TRUE(Now().HasFolded());
    TalkRig::Say(RefusalOf(CMD_S2C_GAME_FOLD), nothing, 135);
    EXPECT_FALSE(Now().HasFolded());
}

/// Who comes after the deal is told so, sees who plays, touches nothing and may go.
TEST_F(MalayRound, ALatePlayerWatches) {
    auto players = MakePlayers<PrepareNextRound>();
    // Marks the first player of the list, the one at seat 0, whose head is looked at below.
    players.mutable_players(0)->mutable_info()->set_iswatcher(true);
    Say(CMD_S2C_GAME_PREPARE_NEXT_ROUND, players);
    SayBegin("");
    SayTurn(kOther);
    Pass(1);
    const Node* view = Now().mView->GetNode();
    const auto& line = Now().mView->mNodes.tips_txt;
    EXPECT_TRUE(line->GetNode()->IsActive());
    EXPECT_EQ(line->GetText(), Localization::GetStr("WATCH_WAIT"));
    EXPECT_TRUE(view->Find("contentNode/headNode_tr/malayRy_head_0/0/info/watcher")->IsActive());
    EXPECT_EQ(Now().Find(kOther)->mCardsNum, 20);
    EXPECT_FALSE(Now().mView->mNodes.vsBtns_tr->IsActive());
    Robot robot(*engine);
    ASSERT_EQ(robot.Do("click btnMenu_tr"), "ok");
    Pass(.5);
    ASSERT_EQ(robot.Do("click btnBack_tr"), "ok");
    // A watcher's wish to go reaches the server directly, with no question in between.
    NextAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT);
    SayRivalStick(0, Row("7d 8d 9d"), 0, kSelf);  // before they left the round, and came back to it
    EXPECT_EQ(Melds(), "0: 7d 8d 9d; ");
    SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    Pass(.1);
    EXPECT_FALSE(line->GetNode()->IsActive());

    // Those of the last table don't come along.
    SwitchTableRsp other;
    other.set_gameid(7);
    *other.mutable_game_data()->add_players() = players.players(0);
    Say(CMD_S2C_GAME_SWITCH_TABLE, other);
    // The new table names a single player, so any count above 1 means that some of the old ones
    // were kept.
    EXPECT_EQ(Now().mPlayers.size(), 1u);
}

TEST_F(MalayRound, WhatTheTableLaysForAPlayerIsTold) {
    SayBegin("4c 5c 6c 9h 9d 9s Kh 7d");
    const auto words = [] { return Now().mView->mNodes.tips_txt->GetText(); };
    SayTurn();
    Lay("4c 5c 6c", 0);
    SayStick(0, Row("4c 5c 6c"));
    SayTurn(kOther);
    EXPECT_EQ(words(), Localization::Format("MALAY_WAIT", kOther));
    SayTurn();
    // The server lays this meld without having been asked. That is how the client can tell that
    // time ran out, and it says so for a while before the usual line returns.
    SayStick(1, Row("9h 9d 9s"));
    SayTurn(kOther);
    EXPECT_EQ(words(), Localization::GetStr("TURN_TIME_OUT"));
    Pass(4);
    EXPECT_EQ(words(), Localization::Format("MALAY_WAIT", kOther));
}

/// What the player sees: which parts are there, where, and their words.
std::string GetPicture(const Node* n) {
    // A hidden node hides its children too, so the whole branch is left out. Positions are rounded
    // to whole units, and children are listed in their order, so a changed order makes another
    // picture; colours are not part of it.
    if (!n->IsSelfActive()) return "";
    const Vec3 at = n->GetLocalPosition();
    const auto* text = n->Get<Text>();
    std::string all = fmt::format("{} {:.0f} {:.0f} {}\n", n->GetName(), at.x, at.y, text ? text->GetText() : "");
    for (const Node* child : n->GetChildren()) all += GetPicture(child);
    return all;
}

/// Whenever the link breaks, the table looks as if it had not.
TEST_F(MalayRound, ARoundToldAgainLooksAsItDidWhereverItIsCut) {
    // Every entry says exactly one message. The comparison by index further down depends on that,
    // and the check of the two sizes guards it.
    const std::vector<std::function<void()>> moments{
        [] { SayBegin("4c 5c 6c 9h 9s Kh Kd Ks"); },   [this] { SayTurn(kOther); },
        [] { SayRivalStick(0, Row("7d 8d 9d"), 2); },  [this] { SayTurn(kThird); },
        [] { SayFold(S2CFold::Fold, kThird); },        [this] { SayTurn(); },
        [] { SayStick(1, Row("4c 5c 6c"), true, 1); }, [this] { SayTurn(kOther); },
        [] { SayRivalStick(1, Row("3c 4c 5c 6c")); },  [this] { SayTurn(); },
        [] { SayStick(2, Row("Kh Kd Ks")); },          [] { SayFold(S2CFold::Out, kOther); },
    };
    std::vector<std::string> live;
    sSaid.clear();
    for (auto& moment : moments) {
        moment();
        // Leaves time for movements to end, since a card still on its way would stand elsewhere in
        // the picture.
        Pass(6);
        live.push_back(GetPicture(Now().mView->GetNode()));
    }
    // Makes sure that cards are in the picture at all; without them equal pictures would prove
    // little.
    EXPECT_NE(live.back().find("malayRy_card"), std::string::npos);
    // Takes the list away before the replays, because each `Say` in the loop below adds to `sSaid`
    // again.
    const auto said = std::exchange(sSaid, {});
    ASSERT_EQ(said.size(), live.size());
    standin::Replay replay;
    // The replay grows by one message each time: cut 0 knows only the deal, and cut 3 the first
    // four messages. Each is told in one piece to a newly entered table and must give the picture
    // seen live at that point.
    for (size_t cut = 0; cut < said.size(); ++cut) {
        SCOPED_TRACE(cut);
        replay.Keep(said[cut].ms, std::string(said[cut].Bytes()), standin::Replay::All());
        TableWeb::Leave(false);
        Enter();
        Say(CMD_S2C_GAME_PLAY, replay.Tell(0, kSelf, 1));
        Pass(6);
        EXPECT_EQ(GetPicture(Now().mView->GetNode()), live[cut]);
    }
}

/// What is still seen while the player comes back does nothing any more.
TEST_F(MalayRound, ALostLinkLeavesAQuietTable) {
    SayBegin("4c 5c 6c 9h 9s Kh 7d");
    SayTurn();
    // Cards are chosen before the link breaks, so a tap on a place would have something to lay.
    Now().Select(Row("4c 5c 6c"));
    Tell(eMsg::eFreshUI);
    Pass(3);
    TableWeb::Now()->OnReConnect();
    Robot robot(*engine);
    // The robot's answers are ignored, as some of these nodes may not be there. What counts is
    // that no meld has been sent at the end.
    for (int i = 0; i < 2; ++i) {
        Pass(1);
        for (const char* path : {"tabItem_0/frame", "btnHint_tr", "btnSort_tr", "malayRy_head_1/1", "btnBack_tr",
                                 "handCardsArea_tr/malayRy_card(Clone)"})
            robot.Do(std::string("click ") + path);
    }
    NextAsked<EnterGame>(CMD_C2S_GAME_ENTER);
    SayPlayers<EnterGameRsp>(CMD_S2C_GAME_ENTER);
    EXPECT_TRUE(AskedSoFar<C2SStickCard>(CMD_C2S_GAME_STICK).empty());
}

/// The script is enough to look at a table: whatever is laid, the server says what lies there.
TEST_F(MalayRound, NeedsNoServerToBeLookedAt) {
    TableWeb::Leave(false);
    // This changes the script environment that the tests share, which is why the reload at the end
    // is needed.
    ASSERT_TRUE(RunScript(XLuaMgr::env().Get(), "function view_effect:GetFloat() return 0 end", "chosen"));
    for (auto [game, seats] : {std::pair(PlayMethodType::Play_MalayRy_4, 4), {PlayMethodType::Play_MalayRy_3, 3}}) {
        SCOPED_TRACE(seats);
        ASSERT_TRUE(GinEntryUtil::Enter(game));
        Pass(4.5);
        ASSERT_TRUE(Now().GetSelf());
        for (int pos = 0; pos < seats; ++pos) EXPECT_TRUE(Now().FindAt(pos)) << pos;
        EXPECT_EQ(Now().GetHand().size(), 12u);
        EXPECT_FALSE(Now().IsMyTurn());
        Pass(1);
        Lay("4s 5s 6s", 0);
        Pass(7);
        // One meld lies there for each seat: with 4 seats they have the places 0 to 3, and the
        // last one belongs to the last player.
        ASSERT_EQ(std::ssize(Now().GetTable()), seats);
        EXPECT_TRUE(Now().IsMyTurn());
        EXPECT_EQ(Now().GetTable().at(seats - 1).GetEleCount(), 3);
        TableWeb::Leave(false);
        // Messages that the script still had planned must not bring the table back in these 8
        // seconds.
        Pass(8);
        EXPECT_FALSE(TableWeb::IsHere()) << "nothing more comes";
    }
    XLuaMgr::Instance()->ReloadLua();  // the next test has servers again
}

/// Marked is what could be laid: the chosen cards, if they fit somewhere, else the first hint.
TEST_F(MalayRound, PointsAndHintsBeginAnewWithEachTry) {
    SayBegin("4c 5c 6c 9h 10h Jh Kd 2s 2d 2h");
    SayTurn();
    Robot robot(*engine);
    // Collects the marked cards in the order in which they lie in the hand, so they can be
    // compared as text.
    const auto marked = [] {
        MalayCards cards;
        for (const Node* card : Now().mView->mNodes.handCardsArea_tr->GetChildren())
            if (card->Find("tip")->IsActive()) cards.push_back(card->Get<CardValueMono>()->CardValue());
        return InText(cards);
    };
    const auto hint = [&] {
        EXPECT_EQ(robot.Do("click btnHint_tr"), "ok");
        return InText(Now().mSelected);
    };
    Pass(2);
    // The two taps run in this order, since each declarator is finished before the next begins.
    const std::string first = hint(), second = hint();
    EXPECT_NE(first, second);
    EXPECT_EQ(marked(), second);
    struct Case {
        const char* chosen;
        std::string marked;
    };
    // Kd 2s fits nowhere, and neither does 4c Kd, although the 4c alone belongs to a run; both
    // fall back to the first hint. The three hearts fit and are marked themselves.
    for (auto& c : {Case{"", first}, Case{"Kd 2s", first}, Case{"4c Kd", first}, Case{"9h 10h Jh", "9h 10h Jh"}}) {
        Now().Select(Row(c.chosen));
        Tell(eMsg::eFreshUI);
        EXPECT_EQ(marked(), c.marked) << c.chosen;
    }
    Lay(second, 0);
    SayStick(0, {}, false);
    EXPECT_EQ(hint(), first) << "after a refusal";
    SayTurn(kOther);
    // Its result is dropped on purpose: the new turn has started the hints over, so this tap gives
    // the first and the next one the second.
    hint();
    EXPECT_EQ(hint(), second);
    EXPECT_EQ(marked(), second) << "while others play";

    SayTurn();
    Lay(second, 0);
    SayStick(0, Row(second));
    robot.Do("click btnHint_tr");
    EXPECT_TRUE(Now().mSelected.empty()) << "the turn is over";
    SayTurn(kOther);
    EXPECT_EQ(hint(), first);

    SayTurn();
    Lay(first, 1);
    // The next turn overtakes the answer. When the answer does come, it must not close the hints
    // as if it belonged to the present turn.
    SayTurn(kOther);
    SayStick(1, Row(first));
    EXPECT_EQ(robot.Do("click btnHint_tr"), "ok");
    EXPECT_FALSE(Now().mSelected.empty()) << "the answer came after the next turn";

    SaySettle();
    SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    SayBegin("4c 5c 6c 9h 10h Jh Kd 2s");
    Pass(3);
    EXPECT_EQ(marked(), "") << "no turn yet";
    robot.Do("click btnHint_tr");
    EXPECT_TRUE(Now().mSelected.empty());
}

TEST_F(MalayRound, EachDealIsSortedTheOtherWay) {
    const std::string bySuits = "2c 4c 3d", byRanks = "2c 3d 4c";
    // The order changes with each deal: by suits, by ranks, by suits again.
    for (auto& hand : {bySuits, byRanks, bySuits}) {
        SayBegin("3d 4c 2c");
        EXPECT_EQ(Hand(), hand);
        Pass(2);
        SayTurn();
        SaySettle();
        SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    }
    // The fourth deal lies by ranks, so a single tap on the sort button brings the suits back.
    SayBegin("3d 4c 2c");
    Pass(2);
    Now().Select(Row("2c 4c"));
    EXPECT_EQ(Robot(*engine).Do("click btnSort_tr"), "ok");
    EXPECT_EQ(Hand(), bySuits);
    EXPECT_TRUE(Now().mSelected.empty()) << "all cards lie again";
}

/// The count of who will soon be through.
TEST_F(MalayRound, ACountThatBlinkedStaysRedUntilTheNextDeal) {
    const Text* count =
        Now().mView->GetNode()->Find<Text>("contentNode/headNode_tr/malayRy_head_1/1/info/surplus/number");
    ASSERT_TRUE(count);
    // Looks eight times, a tenth of a second apart, so a blinking colour is caught within 0.8
    // seconds.
    const auto isStill = [&](Color color) {
        for (int i = 0; i < 8; ++i, Pass(.1))
            if (count->GetColor() != color) return false;
        return true;
    };
    const std::function<void()> ends[] = {[] { SayFold(S2CFold::Fold, kOther); }, [] { SaySettle(); }};
    // The second pass also shows that a new deal turns the red count white again.
    for (auto& end : ends) {
        SayBegin("4c 5c 6c 9h 9s Kh 7d");
        SayTurn(kOther);
        EXPECT_TRUE(isStill(Color::White()));
        // The message reports three cards left, few enough for the count to blink.
        SayRivalStick(0, Row("7s 8s 9s"));
        EXPECT_FALSE(isStill(count->GetColor()));
        end();
        EXPECT_TRUE(isStill({1, .36f, .3f, 1}));
        SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    }
}

/// Who is out reads what leaving costs, and pays that.
TEST_F(MalayRound, ThePriceOfLeavingIsTheOneThatIsRead) {
    // Ten gold a point: 4 + 5 + 6 + 9 and 10 for the king make 34 points, so leaving costs 340.
    GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_point2glod(10);
    const auto isOffered = [] { return Node::FindInScene("UGUI/Root/malayRyJiesuanResult_view") != nullptr; };
    // The first pass settles the round and sees the offer close. The second stops while the offer
    // is open, for the steps below.
    for (const bool isOver : {true, false}) {
        SayBegin("4c 5d 6c 9h Kh");  // 34 points
        SayTurn();
        SayFold(S2CFold::Out);
        Pass(2);
        EXPECT_TRUE(isOffered());
        if (!isOver) break;
        SaySettle(kOther);
        Pass(.1);
        EXPECT_FALSE(isOffered()) << "the round has been paid for";
        SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    }
    Robot robot(*engine);
    const auto expectPrice = [](const char* price) {
        const Node* why = Node::FindInScene("UGUI/Root/malayRyJiesuanResult_view/ViewNode_tr/why_txt");
        ASSERT_TRUE(why);
        EXPECT_EQ(why->Get<Text>()->GetText(), Localization::Format("MALAY_OUT_WHY", price));
    };
    const auto leave = [&] {
        robot.Do("click malayRyJiesuanResult_view/ViewNode_tr/btnBack_tr");
        return AskedSoFar<gin::game::Quit>(CMD_C2S_GAME_QUIT).size();
    };
    expectPrice("340");
    // A boom of 1 raises the multiplier from 1 to 2, and the price from 340 to 680.
    SayRivalStick(0, Row("7d 8d 9d 10d Jd"), 1);
    expectPrice("680");
    EXPECT_EQ(leave(), 0u) << "the new price is read first";
    // The multiplier is now 3. That would make 1,020, but the price ends at the gold the player
    // has.
    SayRivalStick(1, Row("7s 8s 9s 10s Js"), 1);
    expectPrice("1,000");  // all that there is
    // The button stays locked for 1.5 seconds after each change of price.
    Pass(2);
    EXPECT_EQ(leave(), 1u);
}

TEST_F(MalayRound, WhoIsOutAndStaysIsToldThePriceByTheMenu) {
    GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_point2glod(10);
    SayBegin("4c 5d 6c 9h Kh");  // 34 points
    SayTurn();
    SayFold(S2CFold::Out);
    Pass(2);
    Robot robot(*engine);
    robot.Do("click malayRyJiesuanResult_view/ViewNode_tr/btnStay_tr");
    Pass(1);
    PointerEvent touch;
    // Calls the button's handler directly, without opening the menu first.
    Now().mView->mNodes.btnBack_tr->Get<EventListener>()->OnPointerClick(touch);
    Pass(1);
    // One text goes into the other: the price is put into its phrase, and the phrase into the
    // question.
    const std::string question = Localization::Format("EXIT_tips_1", Localization::Format("EMAIL_REWARD_2", "340"));
    EXPECT_EQ(robot.Do("wait text \"" + question + "\" 1"), "ok");
    // So far the player has only been asked; nothing is sent before the answer.
    EXPECT_TRUE(AskedSoFar<gin::game::Quit>(CMD_C2S_GAME_QUIT).empty());
}

TEST_F(MalayRound, TheServerLetsPlayersGo) {
    // Asked for before the deal. Once the round has begun, the question must not come up any more.
    WayOut::AskFor("", [] {});
    SayBegin("4c 5c 6c 9h 9s Kh 7d");
    EXPECT_FALSE(IsOpen("comPopWindow_view")) << "too late";
    SayTurn(kOther);
    const auto leave = [] {
        PointerEvent touch;
        Now().mView->mNodes.btnBack_tr->Get<EventListener>()->OnPointerClick(touch);
    };
    const Node* menu = Now().mView->GetNode()->Find("Down_tr");
    Robot robot(*engine);
    Pass(1);  // the camera comes
    ASSERT_EQ(robot.Do("click btnMenu_tr"), "ok");
    EXPECT_TRUE(menu->IsActive());
    leave();
    EXPECT_FALSE(menu->IsActive());
    EXPECT_TRUE(AskedSoFar<gin::game::Quit>(CMD_C2S_GAME_QUIT).empty()) << "not in a round";
    SayFold(S2CFold::Out);
    // Two quick taps make one request, since the first is still without an answer.
    for (int taps = 0; taps < 2; ++taps) leave();
    EXPECT_EQ(AskedSoFar<gin::game::Quit>(CMD_C2S_GAME_QUIT).size(), 1u);
    QuitRsp no;
    // A result other than 0 refuses, so the player is still at the table 5 seconds later.
    no.set_result(1);
    Say(CMD_S2C_GAME_QUIT, no);
    Pass(5);
    EXPECT_TRUE(TableWeb::IsHere());
    // Unlike the refusal before, silence doesn't hold the player: the client leaves by itself.
    leave();  // and no answer at all
    Pass(5);
    EXPECT_FALSE(TableWeb::IsHere());
}

/// Who left after the last card is still in the result, and the store doesn't hide it. What the player had unfolded is
/// closed with the round.
TEST_F(MalayRound, AResultIsWholeAndTheNextRoundBeginsWithACleanTable) {
    // An empty page that takes the store's name, so that something lies over the table when the
    // results come.
    struct Store : PopPage {};
    UIManager::RegistView<Store>("innerStore_view");
    SayBegin("4c 5c 6c 9h 9s Kh 7d");
    SayTurn();
    Lay("4c 5c 6c", 0);
    SayStick(0, Row("4c 5c 6c"), true, 2);
    Pass(1.5);
    const Node* effects = Now().mView->mNodes.boomLayer_tr.Get();
    // The effect is there after 1.5 seconds and has been cleared away 3.5 seconds later, while the
    // multiplier of 1 + 2 stays.
    EXPECT_TRUE(effects->Find("boomEffect(Clone)") && effects->Find("boomEffect(Clone)")->IsActive());
    Pass(3.5);
    EXPECT_EQ(effects->GetChildCount(), 0);
    EXPECT_EQ(Now().mView->mNodes.boom_txt->GetText(), "X3");
    SaySettle(kOther);
    Robot robot(*engine);
    robot.Do("key back");
    EXPECT_TRUE(AskedSoFar<gin::game::Quit>(CMD_C2S_GAME_QUIT).empty()) << "the key was meant for the round";
    // This player goes after the settlement but before the results open; the name must still be in
    // its row below.
    SayLeft(kOther);
    ASSERT_EQ(robot.Do("click btnMenu_tr"), "ok");
    Pass(2.3);
    const auto read = [](const std::string& path) {
        const Node* n = Node::FindInScene("UGUI/Root/" + path);
        return n && n->Get<Text>() ? n->Get<Text>()->GetText() : "";
    };
    EXPECT_EQ(read("malayRyJiesuanResult_view/ViewNode_tr/headNode/ribbon_img/ribbon_txt"), "WINNER");
    // The reference becomes empty when the page goes, which is how the closing is noticed further
    // down.
    const Ref store = UIManager::Instance()->OpenView("innerStore_view");
    ASSERT_TRUE(store);
    Pass(4.5);
    EXPECT_FALSE(store || Now().mView->GetNode()->Find("Down_tr")->IsActive());
    const std::string result = "malayRyJiesuan_view/";
    EXPECT_EQ(read(result + "contentNode/mask/SingleItem1_tr/head/playerName"), kOther);
    // The third player is the one to whom `SaySettle` gives a share of 50.
    EXPECT_EQ(read(result + "contentNode/mask/SingleItem2_tr/house_txt"), "Second place pays 50%");
    EXPECT_EQ(read(result + "constNode/surplusTime_tr/surplusTimeValue_txt"), "9");
    ASSERT_EQ(robot.Do("click btnPlayAgain_tr"), "ok");
    EXPECT_TRUE(AskedSoFar<C2SChangeTrusteeShip>(CMD_C2S_GAME_CHANGE_TRUSTEESHIP).empty()) << "he has played himself";
    Pass(1);
    EXPECT_EQ(Melds() + Hand(), "") << "the next round is awaited";

    // Opens the menu in one pass and the boom tip in the other; the message that prepares the next
    // round has to close either. The deal and settlement at the end set up the next pass.
    for (const char* button : {"btnMenu_tr", "popNode_tr"}) {
        ASSERT_EQ(robot.Do(std::string("click ") + button), "ok");
        const Node* view = Now().mView->GetNode();
        // One side is made a `std::string` so that letters are compared and not addresses.
        const Node* open = view->Find(button == std::string("popNode_tr") ? "boomTipNode_tr" : "Down_tr");
        EXPECT_TRUE(open->IsActive());
        SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
        EXPECT_FALSE(open->IsActive());
        SayBegin("4c 5c 6c 9h 9s Kh 7d");
        SaySettle();
    }
    // The players have been announced several times by now and must still be three.
    EXPECT_EQ(Now().mPlayers.size(), 3u);
}

TEST_F(MalayRound, MayEndAtAnyMoment) {
    // Each step builds on those before it: an empty table, the deal, a turn, a meld on its way,
    // its effect, the settlement, both result pages and the next round.
    const std::vector<std::function<void()>> moments{
        [] {},
        [] { SayBegin("4c 5c 6c 9h 9s Kh 7d"); },
        [&] { Pass(1); },
        [&] { SayTurn(); },
        [] { Lay("4c 5c 6c", 0); },
        [] { SayStick(0, Row("4c 5c 6c"), true, 2); },
        [&] { Pass(1.3); },
        [] { SaySettle(); },
        [&] { Pass(2); },
        [&] { Pass(6); },
        [] { SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND); },
    };
    // The player leaves, twice in a row so that the second call finds nothing left to do; the
    // server agrees, as an unset result is 0; or the server itself ends the stay, unasked.
    const std::vector<Way> ways{
        {1, [] { TableWeb::Leave(true), TableWeb::Leave(true); }},
        {1, [] { Net::AskToLeave(), Say(CMD_S2C_GAME_QUIT, QuitRsp()); }},
        {0, [] { Say(CMD_S2C_GAME_TRUSTEESHIP_QUIT, gin::common::EmptyMessage()); }},
        {0, [] { Say(CMD_S2C_GAME_NO_ENOUGH_MONEY, gin::common::EmptyMessage()); }},
    };
    TryEveryWayOut(PlayMethodType::Play_MalayRy_3, moments, ways, "malayRy_view", "malayRyJiesuan_view");
}

}  // namespace
}  // namespace cr
