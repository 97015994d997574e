/*
 * Feeds the client server messages and checks what comes out: its table data, the requests it
 * sends and the views it shows. The Say helpers build a message and deliver it. A test then reads
 * Now() or the collected requests, and lets time run with Pass or Frame. Play follows the
 * protocol's order of begin, turn, pick, then lay or discard, and the data changes before the
 * answer comes. Tests that use EnterWith put a server object inside the client instead, so that
 * requests are answered on the spot and both sides can be compared.
 */
#include <gmock/gmock.h>

#include "boot/pool_init.h"
#include "cards/cards_in_text.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "core/pop_page.h"
#include "core/shared_widgets.h"
#include "core/xlua_mgr.h"
#include "engine/canvas.h"
#include "engine/robot.h"
#include "games/rummy500/devtools/count_time.h"
#include "games/rummy500/devtools/local_server.h"
#include "games/rummy500/devtools/offline_server.h"
#include "games/rummy500/entries.h"
#include "games/rummy500/net_system.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/game_choice.h"
#include "net/net_mgr.h"
#include "table/card_single_get.h"
#include "table/talk_rig.h"
#include "table/tutorial.h"

namespace cr {
namespace {

using namespace gin::game;
using Net = Rummy500NetSystem;
using testing::ElementsAre;

/// A table whose server says what a test wants.
class Rummy500Round : public TalkRig {
protected:
    // Setup is done before Enter, so a test starts at a Play_Rummy500 table. One that needs
    // another table must first give this one up with TableWeb::Leave(true).
    Rummy500Round() {
        XLuaMgr::Instance()->LoadLua();
        PoolInit::Instance();
        RegistRummy500();
        Enter();
    }
    void Enter() { EnterTable(PlayMethodType::Play_Rummy500); }
    // Looks the data up on each call, since leaving and entering may put another object there. It
    // is dereferenced unchecked, so there must be a table when this is called.
    static Rummy500Data& Now() { return *Rummy500Data::Get(); }
    // Reads GetShown and not GetBoard: a discard that still waits for its answer has already gone
    // from this hand. Order counts, so a test can also see where a card lies.
    static std::string Hand() { return InText(Now().GetShown().hand); }

    // Gives the player a hand and puts one card on the pile, but gives nobody the turn; SayTurn
    // has to follow before a pick. An empty hand is allowed, for a watcher or for a hand that will
    // hold just the card it draws.
    static void SayBegin(const std::string& hand, const std::string& first = "Kd") {
        Begin begin;
        begin.set_gameid(1);
        begin.set_joker(0);
        begin.set_turn(30);
        begin.set_bankerid(kSelf);
        begin.set_firstcardid(Row(first)[0]);
        begin.set_jackpot(20);
        const auto cards = Row(hand);
        begin.mutable_cards()->Assign(cards.begin(), cards.end());
        Say(CMD_S2C_GAME_BEGIN, begin);
    }
    static void SayTurn(const char* role = kSelf) {
        TurnPersianRummy turn;
        turn.set_turn(1);
        turn.set_id(role);
        Say(CMD_S2C_GAME_PERSIANRUMMY_TURN, turn);
    }
    // The counts of stock and hand are fixed numbers and don't follow from the cards, so a test
    // mustn't expect them to fit. With fromPile the cards come from the pile, otherwise from the
    // stock.
    static void SayPick(R500Cards cards, bool fromPile = false, const char* role = kSelf) {
        PickCardPersianRummyS2C pick;
        pick.set_picktype(fromPile);
        pick.set_role(role);
        pick.set_pilenum(19);
        pick.set_status(true);
        pick.set_playercardnum(8);
        pick.set_playertotalscore(0);
        pick.mutable_pickcards()->Assign(cards.begin(), cards.end());
        Say(CMD_S2C_GAME_PERSIANRUMMY_PICK, pick);
    }
    // The meld is given whole, as it lies after the move: 4h 5h 6h and then 4h 5h 6h 7h in the
    // same slot adds one card. A refusal has status false, no meld, and the hand that the player
    // really holds. The role is left with 5 cards whatever was laid.
    static void SayStick(int slot, R500Cards meld, bool status = true, R500Cards hand = {}, const char* role = kSelf) {
        StickCardPersianRummyS2C stick;
        stick.set_index(slot);
        stick.mutable_pickcards()->Assign(meld.begin(), meld.end());
        stick.set_status(status);
        stick.set_role(role);
        stick.set_playerscore(15);
        stick.set_playercardnum(5);
        stick.set_playertotalscore(0);
        stick.mutable_handcards()->Assign(hand.begin(), hand.end());
        Say(CMD_S2C_GAME_PERSIANRUMMY_STICK, stick);
    }
    // Speaks of the player's own discard. When status is false the card is 0, and pile and hand
    // tell how things really stand, from which the client puts itself right.
    static void SayDiscard(CardValue card, bool status, R500Cards pile = {}, R500Cards hand = {}) {
        DisCardPersianRummyS2C discard;
        discard.set_card(card);
        discard.set_status(status);
        discard.set_role(kSelf);
        discard.set_playercardnum(5);
        discard.set_isforce(false);
        discard.set_playertotalscore(0);
        discard.mutable_discards()->Assign(pile.begin(), pile.end());
        discard.mutable_handcards()->Assign(hand.begin(), hand.end());
        Say(CMD_S2C_GAME_PERSIANRUMMY_DISCARD, discard);
    }
    static void SayEnd(bool hasLeft = false) { Say(CMD_S2C_GAME_PERSIANRUMMY_END, MakeEnd(hasLeft)); }
    // A round that the player wins. Result type 0 goes to him and 1 to the rival, from a bool
    // turned into a number. His points are 15 + 0 = 15 and the rival's 15 - 25 = -10, which is why
    // the result view later says 25 points behind.
    static PersianRummyEnd MakeEnd(bool hasLeft = false) {
        PersianRummyEnd end;
        for (auto* role : {kSelf, kOther}) {
            auto& item = *end.add_items();
            item.set_role(role);
            item.set_winlostgold(role == kSelf ? 100 : -100);
            item.set_resulttype(role != kSelf);
            item.set_winscore(15);
            item.set_lostscore(role == kSelf ? 0 : -25);
            item.set_name(role);
            item.set_avator("");
            item.set_icon(1);
            item.set_finalscore(15);
            item.set_isescape(hasLeft && role != kSelf);
        }
        return end;
    }
    static void SayMatchEnd(const char* winner = kSelf) {
        Rummy500BigSettle end;
        // The role is a std::string so that the comparison with winner looks at the text. Two
        // const char pointers would be compared by address.
        for (std::string role : {kSelf, kOther}) {
            auto& item = *end.add_items();
            item.set_winroleid(role);
            item.set_winlostgold(role == winner ? 950 : -950);
            item.set_name("");
            item.set_avator("");
            item.set_icon(1);
        }
        Say(CMD_S2C_GAME_RUMMY500_BIGSETTLE, end);
    }
    // The short wait lets the click take effect before the test looks at anything.
    void Click(const std::string& path) {
        Do("click " + path);
        Pass(.1);
    }
    // A command that fails answers with something other than ok, which the test reports together
    // with the command; it then goes on.
    void Do(const std::string& command) { EXPECT_EQ(player.Do(command), "ok") << command; }
    /// A table for two, whose server is inside the client.
    template <class Server, class... A>
    std::shared_ptr<Server> EnterWith(A... a) {
        TableWeb::Leave(true);
        const auto server = std::make_shared<Server>(a...);
        // The factory is there just while Enter runs. It holds the local variable by reference, so
        // it has to be cleared before this function returns, and a later Enter gets no server from
        // here. The caller shares ownership and can look into the server's game even after the
        // table is left.
        Rummy500Web::sServer = [&] { return server; };
        EXPECT_TRUE(GinEntryUtil::Enter(PlayMethodType::Play_Rummy500Tow));
        Rummy500Web::sServer = {};
        return server;
    }
};

TEST_F(Rummy500Round, WhatIsRefusedLiesWhereItLayAndMayBeTriedAgain) {
    const std::string hand = "Ac 2c 3c 9h 9s Kh";
    SayBegin(hand);
    SayTurn();
    SayPick(Row("5d"));
    Now().mSelected = Row("9h");
    Net::Discard(Now());
    EXPECT_EQ(Hand(), "Ac 2c 3c 9s Kh 5d");
    // The first discard is still unanswered, so this one must not be sent. That shows at the end
    // of the test, where no further discard request is found.
    Now().mSelected = Row("9s");
    Net::Discard(Now());  // one at a time
    EXPECT_EQ(NextAsked<DisCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_DISCARD).card(), Row("9h")[0]);
    // The server lists 9h before 9s, yet the card comes back to where it lay in the sorted hand,
    // between 9s and Kh. The list settles which cards are held, not their order.
    SayDiscard(0, false, Row("Kd"), Row(hand + " 5d"));
    EXPECT_EQ(Hand(), "Ac 2c 3c 9s 9h Kh 5d");
    EXPECT_TRUE(Now().CanPlay());

    // A refused meld leaves no ghost, and the next one has its place.
    Now().mSelected = Row("Ac 2c 3c");
    Net::Lay(Now(), R500Lay::kNew, {});
    EXPECT_EQ(Now().GetShown().melds.size(), 1u);
    // A second meld while the first still waits is held back as well. Of the three calls to Lay in
    // this test two lead to a request, both with three cards, and the pair of nines is in neither.
    Now().mSelected = Row("9h 9s");
    Net::Lay(Now(), R500Lay::kNew, {});
    SayStick(0, {}, false, Row(hand + " 5d"));
    EXPECT_EQ(Now().GetShown().melds.size(), 0u);
    EXPECT_EQ(NextAsked<StickCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_STICK).pickcards_size(), 3);
    Now().mSelected = Row("Ac 2c 3c");
    Net::Lay(Now(), R500Lay::kNew, {});
    // The same answer twice must count once: the hand loses the three cards a single time and one
    // meld lies on the table.
    for (int twice = 0; twice < 2; ++twice) SayStick(0, Row("Ac 2c 3c"));
    EXPECT_EQ(Hand(), "9s 9h Kh 5d");
    // This refusal carries an empty hand but belongs to another role. Taken for the player's own,
    // it would empty his hand and remove his meld.
    SayStick(0, {}, false, {}, kOther);  // a refusal of theirs
    EXPECT_EQ(Now().GetBoard().melds.size(), 1u);

    EXPECT_EQ(NextAsked<StickCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_STICK).pickcards_size(), 3);
    EXPECT_TRUE(AllAsked<StickCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_STICK).empty());
    EXPECT_TRUE(AllAsked<DisCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_DISCARD).empty());

    // No answer at all: after a while everything lies as before.
    Now().mSelected = Row("9h");
    // While the question is open the player can't play. Five seconds are more than the client
    // waits for an answer; then it drops the question, 9h is back in the hand and the tip appears.
    Net::Discard(Now());
    EXPECT_FALSE(Now().CanPlay());
    EXPECT_FALSE(Now().mView->mNodes.card_tips_tr->IsActive());
    Pass(5);
    EXPECT_TRUE(Now().CanPlay());
    EXPECT_EQ(Hand(), "9s 9h Kh 5d");
    EXPECT_TRUE(Now().mView->mNodes.card_tips_tr->IsActive()) << "the player is told";
}

TEST_F(Rummy500Round, TheLastCardGoesByItselfOnce) {
    SayBegin("");
    SayTurn();
    SayPick(Row("5d"));
    EXPECT_EQ(NextAsked<DisCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_DISCARD).card(), Row("5d")[0]);
    // After a refusal the single card must not be sent by itself again, or request and refusal
    // would follow each other without end. The player may still throw it by hand.
    SayDiscard(0, false, Row("Kd"), Row("5d"));
    Pass(1);
    EXPECT_TRUE(AllAsked<DisCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_DISCARD).empty());
    EXPECT_TRUE(Now().CanPlay());
}

TEST_F(Rummy500Round, WhatWasChosenWhileOthersPlayedOutlivesTheDraw) {
    SayBegin("Ac 2c 3c 9h 9s Kh");
    SayTurn(kOther);
    // These are chosen during another's turn. Neither the new turn nor the drawn card may clear
    // them, and with no meld on the table a new one is the one place where they fit.
    for (const char* card : {"Ac", "2c", "3c"}) Now().Select(Row(card)[0], true);
    SayTurn();
    Net::PickStock(Now());
    SayPick(Row("5d"));
    EXPECT_EQ(InText(Now().mSelected), "Ac 2c 3c");
    EXPECT_THAT(Now().GetTargets(), ElementsAre(R500Lay::kNew));
}

/// New cards are marked until the player's own turn is over; the result tells who has gone, over a clean table.
TEST_F(Rummy500Round, WhatIsNewIsMarkedAndTheResultTellsWhoLeft) {
    SayBegin("Ac 2c 3c 9h 9s Kh");
    SayTurn(kOther);
    SayStick(0, Row("4h 5h 6h"), true, {}, kOther);
    SayTurn(kThird);
    SayStick(0, Row("4h 5h 6h 7h"), true, {}, kThird);
    SayTurn();
    Pass(.5);
    // Counts the cards on the table whose mark is visible. At the start of the player's turn these
    // are 4h 5h 6h from one rival and the 7h that another added, so 4. When his turn ends the
    // marks go, and of the next message's five cards just 8h is new, so 1.
    const auto countMarked = [] {
        int marked = 0;
        for (const Node* card : Now().mView->mNodes.melds_tr->GetChildren()) marked += card->Find("new")->IsActive();
        return marked;
    };
    EXPECT_EQ(countMarked(), 4);
    SayTurn(kOther);
    SayStick(0, Row("4h 5h 6h 7h 8h"), true, {}, kOther);
    EXPECT_EQ(countMarked(), 1);
    GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_point2glod(4);
    // The end comes in two steps: after 2.5 seconds the banner speaks, and 1.5 seconds later the
    // result is open. The rival's row shows the sign for having gone, and the melds have been
    // cleared from the table by then.
    SayEnd(true);
    Pass(2.5);
    EXPECT_EQ(Now().mView->mBanner.GetWords()->GetText(), Localization::GetStr("TIPS_PJ_015"));
    Pass(1.5);
    const Node* result = Node::FindInScene("UGUI/Root/ry500jiesuan_view");
    ASSERT_TRUE(result);
    EXPECT_FALSE(result->Find("contentNode/mask/SingleItem0_tr/gone")->IsActive());
    EXPECT_TRUE(result->Find("contentNode/mask/SingleItem1_tr/gone")->IsActive());
    EXPECT_EQ(result->Find<Text>("contentNode/stake_txt")->GetText(), "Per point: 4");
    EXPECT_EQ(result->Find<Text>("contentNode/mask/SingleItem1_tr/house_txt")->GetText(), "25 points behind");
    EXPECT_EQ(Now().mView->mNodes.melds_tr->GetChildCount(), 0);
}

TEST_F(Rummy500Round, TheCardFromThePileComesFirst) {
    SayBegin("Ac 2c 9h 9s Kh 7d", "3c");
    SayTurn();
    Pass(1);
    EXPECT_THAT(Now().mWorth, ElementsAre(Row("3c")[0]));
    Now().TakePile(Row("8h"));
    Net::PickPile(Now(), Row("3c")[0]);
    // Read while the question is open, when the client has already moved the cards. The answer
    // names them in the server's order, and that must not rearrange the hand.
    const std::string hand = Hand();
    SayPick(Row("8h 3c"), true);
    EXPECT_EQ(Hand(), hand) << "nothing moves when the answer comes";
    EXPECT_EQ(InText(Now().mSelected), "");
    Pass(1);
    Click("hintBtn_tr");
    EXPECT_EQ(InText(Now().mSelected), "Ac 2c 3c");

    // Without it the others are grey: none stands out, none can be moved.
    Pass(1);
    // Finds a card by its value and gives a screen point 30 to the left of its middle. Cards
    // further right overlap it, so its left part is what a finger can reach. The card must be in
    // the fan, as the found position is used unchecked.
    const auto at = [](const char* card) {
        const auto& fan = Now().mView->mNodes.HandCards_tr->GetChildren();
        const auto node =
            std::ranges::find(fan, Row(card)[0], [](auto* n) { return n->template Get<CardValueMono>()->CardValue(); });
        const Vec2 point = WorldToScreen(fan[0]->GetParent(), (*node)->GetPosition());
        return fmt::format("{} {}", point.x - 30, point.y);
    };
    // The hint had chosen 3c together with Ac and 2c. A tap lowers 3c, and the other two go down
    // with it, since nothing may stay chosen without the card from the pile.
    Click(at("3c"));
    EXPECT_EQ(InText(Now().mSelected), "");
    Pass(1);
    const auto drag = [&](const char* card, const char* to) {
        Do("press " + at(card));
        Do("drag " + at(to) + " 0.3");
        Do("release");
        Pass(.5);
        return Hand();
    };
    EXPECT_EQ(drag("9h", "Ac"), hand);
    Click(at("3c"));
    Click(at("7d"));
    EXPECT_EQ(InText(Now().mSelected), "3c 7d");
    EXPECT_NE(drag("9h", "Ac"), hand);
    EXPECT_EQ(InText(Now().mSelected), "") << "who arranges the hand has nothing else in mind";

    // Whoever takes from the pile owes a meld with that card. 7d can't be thrown while 3c is in
    // the hand, and can be as soon as the meld with 3c is confirmed.
    Now().mSelected = Row("7d");
    EXPECT_FALSE(Now().CanDiscard());
    Now().mSelected = Row("Ac 2c 3c");
    EXPECT_THAT(Now().GetTargets(), ElementsAre(R500Lay::kNew));
    Net::Lay(Now(), R500Lay::kNew, {});
    SayStick(0, Row("Ac 2c 3c"));
    Now().mSelected = Row("7d");
    EXPECT_TRUE(Now().CanDiscard());
    Click("sortBtn_tr");
    EXPECT_EQ(InText(Now().mSelected), "") << "sorting lowers all cards";
}

TEST_F(Rummy500Round, OddNumbersDoNoHarm) {
    SayBegin("Ac 2c 3c");
    SayTurn();
    // Values below and above the range of cards, and one value twice. As a pick they must leave
    // the hand as it is, and as a meld they must leave no meld behind, whatever the slot.
    const R500Cards odd{0, -1, 15, 1 << 20, 80, 128 + 17, 17, 17};
    SayPick(R500Cards(300, 1 << 30));
    SayPick(odd, true, kOther);
    SayPick(odd);
    for (int slot : {-1, 17, 18, 1 << 30}) SayStick(slot, odd);
    SayStick(3, Row("4h 5h 6h"), true, {}, "nobody");
    SayStick(3, Row("4h 5h 6h"), true, {}, kOther);
    SayDiscard(1 << 30, true);
    SayTurn("nobody");
    Pass(1);
    EXPECT_EQ(Hand(), "Ac 2c 3c");
    // The list reaches as far as its highest used slot: slot 3 holds 4h 5h 6h, so there are 4
    // entries. Had the odd cards been accepted in slot 17, there would be 18.
    EXPECT_EQ(Now().GetBoard().melds.size(), 4u);
    EXPECT_TRUE(Now().GetTargets().empty());
    SayTurn();
    // The table still works after all this: 7h continues the meld in slot 3, and that slot is
    // offered.
    SayPick(Row("7h"));
    Now().mSelected = Row("7h");
    EXPECT_THAT(Now().GetTargets(), ElementsAre(3));
}

TEST_F(Rummy500Round, ThinksForSeatsThatTheServerPlays) {
    SayBegin("Ac 2c 3c", "5c");
    struct Case {
        const char *meld, *hand;
        bool withPile;
        int index;
        R500Cards cards;
    };
    const CardValue joker = 1;
    auto as = [&](const char* card) { return strategyUtil::AddExtensionData(joker, Row(card)[0]); };
    int id = 0;
    // Index 18 stands for a new meld, and an answer without cards means there is nothing to lay.
    // In the third case the joker is named with the 9h it replaces, and in the fourth 5c comes
    // from the pile. The last case adds to slot 0: 8h comes before 7h because it has to touch 9h
    // first, and the joker is kept. That case stays last, as its meld remains on the table for
    // whatever follows.
    for (auto& c : {Case{"", "7h 8h 9h Ks", false, 18, Row("7h 8h 9h")}, Case{"", "Ks 2d", false, 0, {}},
                    Case{"", "7h 8h * Ks", false, 18, {71, 72, as("9h")}}, Case{"", "6c 7c", true, 18, Row("5c 6c 7c")},
                    Case{"9h 10h Jh", "7h 8h *", false, 0, Row("8h 7h")}}) {
        if (*c.meld) SayStick(0, Row(c.meld), true, {}, kOther);
        AiS2CStickCards ask;
        const auto hand = Row(c.hand);
        ask.mutable_handcards()->Assign(hand.begin(), hand.end());
        ask.set_isneedupcard(c.withPile);
        ask.set_onlymessageid(++id);
        Say(CMD_S2C_GAME_PERSIANRUMMY_AI_STICK, ask);
        const auto answer = NextAsked<AiC2SStickCards>(CMD_C2S_GAME_PERSIANRUMMY_AI_STICK);
        // The answer repeats the number of its question, which tells the answers apart.
        EXPECT_EQ(answer.onlymessageid(), id);
        EXPECT_EQ(answer.index(), c.index) << c.hand;
        EXPECT_EQ(R500Cards(answer.handcards().begin(), answer.handcards().end()), c.cards) << c.hand;
    }
}

/// The server inside the client keeps the same game.
TEST_F(Rummy500Round, NeedsNoServerToBeTried) {
    const auto server = EnterWith<R500OfflineServer>();
    for (int i = 0; i < 100 && !Now().CanPick(); ++i) Frame(.1);
    EXPECT_THAT(Now().GetBoard().hand, testing::UnorderedElementsAreArray(Row("Jc Jd Js Jh 5c 6c")));
    EXPECT_EQ(server->GetHand(1).cards.size(), 13u);
    EXPECT_EQ(server->GetGame().stock.size(), 34u) << "the first turn is the player's";
    int rounds = 0, turns = 0, laid = 0;
    std::shared_ptr<const PersianRummyEnd> last;
    for (int i = 0; i < 20'000 && rounds < 3; ++i) {
        Frame(.1);
        auto& table = Now();
        // A new round is known by a new result object. Holding the previous one in last keeps its
        // address in use, so the next result can't be mistaken for it.
        if (table.mSettleData && table.mSettleData != last) last = table.mSettleData, ++rounds;
        if (!table.mGameBeginData || !table.IsMyTurn()) continue;
        // Both sides are compared whenever it is the player's turn, before he acts. The server
        // inside has answered by the time a call returns, so a pick here can be followed by a play
        // in the same frame.
        EXPECT_EQ(table.GetBoard().pile, server->GetGame().pile);
        EXPECT_EQ(table.GetBoard().melds.size(), server->GetGame().melds.size());
        EXPECT_EQ(table.GetBoard().hand.size(), server->GetHand(0).cards.size());
        if (table.CanPick()) Net::PickStock(table), ++turns;
        if (!table.CanPlay()) continue;
        const auto hints = table.GetHints();
        // Plays the first hint if there is one, otherwise the first card of the hand. What fits
        // nowhere is thrown, and that ends the turn.
        table.mSelected = hints.empty() ? R500Cards{table.GetBoard().hand[0]} : hints[0];
        const auto targets = table.GetTargets();
        if (targets.empty()) {
            Net::Discard(table);
            continue;
        }
        R500Cards place;
        for (auto& p : table.GetFit(targets[0]).GetPlaces(RummySeleData(table.mSelected)))
            if (!p.empty()) place = p;
        // The server counts what a player has laid card by card. Three chosen cards must raise the
        // number by exactly three, be it for a new meld or for one that is added to.
        const size_t before = server->GetHand(0).laid.size() + table.mSelected.size();
        Net::Lay(table, targets[0], place);
        EXPECT_EQ(server->GetHand(0).laid.size(), before);
        ++laid;
    }
    EXPECT_GT(laid, 3);
    EXPECT_EQ(rounds, 3);
    EXPECT_GT(turns, 5);
    TableWeb::Leave(true);
    // The test still holds the server, so it lives on through these 20 seconds. Nothing it had
    // planned may bring the table back.
    Pass(20);  // nothing more comes
    EXPECT_FALSE(TableWeb::IsHere());
}

/// The client believes something that isn't so: the refusal sets it right, and the turn goes on.
TEST_F(Rummy500Round, TheServerInsideRefusesWhatIsWrong) {
    const auto server = EnterWith<R500OfflineServer>();
    const R500Game& game = server->GetGame();
    // Waits for a turn of the player with at least one meld on the table, so that slot 0 below is
    // a real one.
    for (int i = 0; i < 600 && !(Now().CanPick() && !game.melds.empty()); ++i) Frame(.5);
    ASSERT_TRUE(Now().CanPick() && !game.melds.empty());
    // The client must have no open question and must show what the server holds. The order of the
    // hand is the player's own affair and isn't compared. The number of melds is asserted first,
    // since the loop reads both lists by the same index.
    const auto expectAgreed = [&] {
        const R500Board shown = Now().GetShown();
        EXPECT_FALSE(Now().IsAsking());
        EXPECT_THAT(shown.hand, testing::UnorderedElementsAreArray(server->GetHand(0).cards));
        EXPECT_EQ(shown.pile, game.pile);
        ASSERT_EQ(shown.melds.size(), game.melds.size());
        for (size_t i = 0; i < shown.melds.size(); ++i) EXPECT_EQ(shown.melds[i]->GetInfo(), game.melds[i]->GetInfo());
    };
    // A card that nobody holds. Cards are drawn from the back of the stock, so the one at the
    // front stays there while the player draws below, and to claim it remains wrong for the whole
    // test.
    const CardValue ghost = game.stock.front();
    Now().TakePile({ghost});
    Net::PickPile(Now(), ghost);
    expectAgreed();
    ASSERT_TRUE(Now().CanPick());
    Net::PickStock(Now());

    const R500Cards hand = server->GetHand(0).cards;
    // An existing meld, a new one, a slot far beyond those in use and one below zero. The question
    // is set and sent by hand, so the slot reaches the server just as it is, without the choices
    // that Net::Lay might make.
    for (int slot : {0, R500Lay::kNew, 17, -1}) {
        SCOPED_TRACE(slot);
        Now().TakeHand(kSelf, {ghost});
        Now().SetAsk(Rummy500Data::Ask::eLay, {ghost}, slot);
        StickCardPersianRummyC2S lay;
        lay.set_index(slot);
        lay.add_pickcards(ghost);
        TableWeb::Send(CMD_C2S_GAME_PERSIANRUMMY_STICK, lay);
        expectAgreed();
    }
    Now().TakeHand(kSelf, {ghost});
    Now().mSelected = {ghost};
    Net::Discard(Now());
    expectAgreed();
    EXPECT_EQ(server->GetHand(0).cards, hand);
    EXPECT_TRUE(Now().CanPlay());
}

TEST_F(Rummy500Round, TheServerInsidePlaysForWhoTakesTooLong) {
    const auto server = EnterWith<R500OfflineServer>();
    for (const bool picks : {false, true}) {
        SCOPED_TRACE(picks);
        for (int i = 0; i < 200 && !Now().CanPick(); ++i) Frame(.1);
        const R500Cards hand = server->GetHand(0).cards;
        const CardValue next = server->GetGame().stock.back();
        // The turn lasts 30 seconds and a draw doesn't lengthen it: 10 + 19.5 = 29.5 is still the
        // player's time, one second more is not. In the second pass he draws at 10 seconds and
        // loses the turn at the same moment as in the first.
        Pass(10);
        if (picks) Net::PickStock(Now()), Now().Select(next, true);
        Pass(19.5);
        EXPECT_TRUE(picks ? Now().CanPlay() : Now().CanPick());
        Pass(1);
        EXPECT_EQ(Now().mTurnRoleId, R500OfflineServer::kRival);
        // Whether he drew it himself or the server did so for him, the card on top of the stock is
        // the one thrown. So the hand is what it was before the turn.
        EXPECT_EQ(Now().GetBoard().pile.back(), next);
        EXPECT_THAT(Now().GetBoard().hand, testing::UnorderedElementsAreArray(hand));
        EXPECT_EQ(InText(Now().mSelected), "") << "what has left the hand is chosen no longer";
    }
}

TEST_F(Rummy500Round, TheScriptInsideDealsAndGivesTurnsForEver) {
    const auto server = EnterWith<Rummy500LocalServer>();
    std::vector<std::string> turns;
    std::vector<PickCardRsp> picks;
    // Declared after the two lists, because its handlers write to them; it is destroyed first.
    TableMessages ears;
    ears.Add(CMD_S2C_GAME_TURN, [&](const S2CMsgData& said) {
        gin::game::Turn turn;
        EXPECT_TRUE(said.Read(turn));
        turns.push_back(turn.id());
    });
    ears.Add(CMD_S2C_GAME_PICK, [&](const S2CMsgData& said) { EXPECT_TRUE(said.Read(picks.emplace_back())); });
    // The rival isn't there after .8 seconds but is after 1.5. At 4.5 seconds the 12 cards have
    // been dealt, all different, and nobody has had a turn.
    Pass(.8);
    EXPECT_EQ(Now().mPlayers.size(), 1u);
    Pass(.7);
    EXPECT_TRUE(Now().Find(Rummy500LocalServer::kRival));
    Pass(3);
    std::set<CardValue> cards(Now().GetBoard().hand.begin(), Now().GetBoard().hand.end());
    EXPECT_EQ(cards.size(), 12u);
    EXPECT_TRUE(cards.contains(1));
    EXPECT_TRUE(turns.empty());
    Pass(31.5);
    EXPECT_THAT(turns, ElementsAre(kSelf, Rummy500LocalServer::kRival, kSelf));

    // Of 54 cards 12 are dealt, which leaves 42. So 42 of these 50 requests get a card and the
    // other eight get no answer; the first answer reports 41 left.
    for (int i = 0; i < 50; ++i) TableWeb::Send(CMD_C2S_GAME_PICK, PickCard());
    ASSERT_EQ(picks.size(), 42u);
    EXPECT_EQ(picks[0].oddcard(), 41);
    for (auto& pick : picks) cards.insert(pick.card());
    EXPECT_EQ(cards.size(), 54u) << "each card once";
    TableWeb::Leave(true);
    // Three turns came within 31.5 seconds, so the gaps between them are below 16 on average. If
    // the script still ran after the table was left, this wait would bring a fourth.
    Pass(16);
    EXPECT_EQ(turns.size(), 3u);
}

TEST_F(Rummy500Round, TheBannerCountsDownUntilThereIsNews) {
    Pass(1);  // the banner stands
    CountTime::SetCountTime(*Now().mView);
    const Text* words = Now().mView->mBanner.GetWords();
    // The seconds add up from case to case: .2, .7, 1.2, 1.7, 2.2 and 17.2. Each half second
    // changes the dots, from none to one, to two and back to none, while the number stays at 9
    // from .7 to 1.7. At the end it stands at 0 and goes no lower, though the dots go on.
    const std::pair<double, const char*> cases[] = {{.2, "(10)"}, {.5, "(9)."}, {.5, "(9).."},
                                                    {.5, "(9)"},  {.5, "(8)."}, {15, "(0)."}};
    for (auto [seconds, end] : cases) {
        Pass(seconds);
        EXPECT_EQ(words->GetText(), Localization::GetStr("TIPS_PJ_006") + end);
    }
    // New words end the countdown. One that still ran would have written over them within this
    // second.
    Now().mView->mBanner.Show("TIPS_PJ_017");
    Pass(1);
    EXPECT_EQ(words->GetText(), Localization::GetStr("TIPS_PJ_017"));
}

TEST_F(Rummy500Round, ACardIsDraggedToAnotherPlaceInTheHand) {
    SayBegin("9h Ac 3c 9s 2c Kh");
    // The client sorts the dealt hand and reports the order at once, as a string with one
    // character for each card.
    const std::string order = NextAsked<MoveCard>(CMD_C2S_GAME_PERSIANRUMMY_MOVECARD).card();
    EXPECT_EQ(InText(R500Cards(order.begin(), order.end())), "Ac 2c 3c 9s 9h Kh") << "as it was sorted";
    SayTurn(kOther);
    Pass(1);
    const Node* fan = Now().mView->mNodes.HandCards_tr.Get();
    /// As they overlap, which is from left to right.
    const auto seen = [&] {
        // Reads the cards in drawing order and checks that each lies further right than the one
        // before. The exchange hands out the previous x and stores the new one, and the very low
        // start lets the first card pass.
        R500Cards cards;
        float x = -1e6f;
        for (const Node* card : fan->GetChildren()) {
            cards.push_back(card->Get<CardValueMono>()->CardValue());
            EXPECT_GT(card->GetLocalPosition().x, std::exchange(x, card->GetLocalPosition().x));
        }
        return InText(cards);
    };
    const auto at = [&](int card, float beside) {
        const Vec2 point = WorldToScreen(fan, fan->GetChild(card)->GetPosition());
        return fmt::format("{} {}", point.x + beside, point.y);
    };
    const auto hold = [&](int card, int to, float beside) {
        // The goal is worked out before the press, as the cards may shift once one is held. The
        // press goes 35 to the left of the middle, where the next card doesn't cover it.
        const std::string goal = at(to, beside);
        Do("press " + at(card, -35));
        Do("drag " + goal + " 0.3");
    };
    struct Case {
        int card, to;
        float beside;
        const char* hand;
        size_t told;
    };
    // Each case starts from the hand the last one left. Ac goes just right of 3c, then Kh far left
    // of the first card, then 2c far right of the last. The fourth drag ends where it began, so
    // nothing has changed and the server isn't told.
    for (auto& c : {Case{0, 2, 30, "2c 3c Ac 9s 9h Kh", 1}, Case{5, 0, -200, "Kh 2c 3c Ac 9s 9h", 1},
                    Case{1, 5, 300, "Kh 3c Ac 9s 9h 2c", 1}, Case{3, 3, 20, "Kh 3c Ac 9s 9h 2c", 0}}) {
        SCOPED_TRACE(c.hand);
        hold(c.card, c.to, c.beside);
        const Node* held = fan->GetChildren().back();
        Tell(eMsg::eFreshUI);  // somebody else has moved
        EXPECT_EQ(fan->GetChildren().back(), held) << "it stays on top";
        Do("release");
        Pass(.5);
        EXPECT_EQ(Hand(), c.hand);
        EXPECT_EQ(seen(), c.hand);
        EXPECT_TRUE(Now().mSelected.empty()) << "a drag is no tap";
        // Asking also empties what was collected, so the count is that of this case alone.
        const auto orders = AskedSoFar<MoveCard>(CMD_C2S_GAME_PERSIANRUMMY_MOVECARD);
        ASSERT_EQ(orders.size(), c.told);
        for (auto& order : orders) EXPECT_EQ(InText(R500Cards(order.card().begin(), order.card().end())), c.hand);
    }

    // It goes from under the finger: to the pile, or with the whole round.
    hold(0, 2, 30);
    SayDiscard(Row("Kh")[0], true);
    Do("drag " + at(4, 0));
    Do("release");
    Pass(.5);
    EXPECT_EQ(seen(), "3c Ac 9s 9h 2c");
    hold(0, 2, 30);
    SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    Do("release");
    Pass(.5);
    EXPECT_EQ(seen(), "");
}

TEST_F(Rummy500Round, ACardHeldOverTheTableStaysInTheHand) {
    SayBegin("Ac 2c 3c 7h 9h Kh");
    SayTurn(kOther);
    SayStick(0, Row("4h 5h 6h"), true, {}, kOther);
    SayTurn();
    SayPick(Row("7d"));
    Pass(1);
    const auto& n = Now().mView->mNodes;
    for (const Node* place : {n.discard_tr.Get(), n.targets[0].Get()}) {
        Now().mSelected = Row("7h");
        Tell(eMsg::eFreshUI);
        Pass(.5);
        EXPECT_TRUE(n.targets[0]->IsActive() && n.discardHigh_img->GetNode()->IsActive()) << "it may be laid or thrown";
        // The fourth card of the sorted hand, which is the chosen 7h. It fits the meld in slot 0
        // and may also be thrown, so both places are lit before the drag starts.
        const Node* card = n.HandCards_tr->GetChild(3);
        const Vec2 from = WorldToScreen(card, card->GetPosition());
        const Vec2 over = WorldToScreen(place, place->ToWorld(Vec3(place->GetRect().Center(), 0)));
        Do(fmt::format("press {} {}", from.x - 35, from.y));
        Do(fmt::format("drag {} {} 0.3", from.x, over.y));
        // The finger goes up to the place on the table, but the card keeps a fixed distance from
        // the middle of the fan's circle, 40 more than the resting radius. Picking it up also
        // clears the choice, which puts out both places.
        EXPECT_NEAR(glm::length(Vec2(card->GetLocalPosition())), R500HandRadius + 40, 1) << "it rides along the arc";
        EXPECT_TRUE(Now().mSelected.empty());
        EXPECT_FALSE(n.targets[0]->IsActive() || n.discardHigh_img->GetNode()->IsActive());
        Do("release");
        Pass(.5);
        EXPECT_EQ(Hand(), "Ac 2c 3c 7h 9h Kh 7d");
    }
    EXPECT_TRUE(AllAsked<DisCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_DISCARD).empty());
    EXPECT_TRUE(AllAsked<StickCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_STICK).empty());
}

/// However it ends, the stock is back at its place and the pile is seen.
TEST_F(Rummy500Round, TheDealGoesFromTheMiddleThroughARow) {
    struct Case {
        const char* name;
        std::function<void()> end;
        int cards;
    };
    const Case cases[] = {{"whole", [] {}, 7},
                          {"an early turn", [] { SayTurn(kOther); }, 7},
                          {"another round", [] { SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND); }, 0},
                          {"sorted meanwhile", [&] { Click("sortBtn_tr"); }, 7}};
    const auto& n = Now().mView->mNodes;
    const auto isAt = [&](const Ref<Node>& place) {
        return glm::distance(n.pilecard_tr->GetPosition(), place->GetPosition()) < .001f;
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Clears what the last case left, so that the cards are dealt onto an empty table again.
        SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
        SayBegin("Ac 2c 3c 9s 9h Kh 7d");
        // The deal is caught halfway: the stock is at the dealing place, two cards are in the row
        // and two in the hand, and the pile is hidden. Then the case cuts in. 1.8 seconds later
        // the hand must be whole, or empty if another round was announced.
        Pass(.7);
        EXPECT_TRUE(isAt(n.dealPos_tr));
        EXPECT_EQ(n.dealingCardMiddle_tr->GetChildCount(), 2);
        EXPECT_EQ(n.HandCards_tr->GetChildCount(), 2);
        EXPECT_EQ(n.discard_tr->GetChildCount(), 0);
        EXPECT_EQ(n.disArea_img->Get<OpacityGroup>()->GetAlpha(), 0);
        c.end();
        Pass(1.8);
        EXPECT_TRUE(isAt(n.pilecardPos_tr));
        EXPECT_EQ(n.disArea_img->Get<OpacityGroup>()->GetAlpha(), 1);
        EXPECT_EQ(n.dealingCardMiddle_tr->GetChildCount(), 0);
        EXPECT_EQ(n.HandCards_tr->GetChildCount(), c.cards);
        // The card's own z axis must still point along z. A value over .99 allows a tilt of about
        // 8 degrees, so a card stuck halfway through its turn would fail.
        for (const Node* card : n.HandCards_tr->GetChildren())
            EXPECT_GT((card->GetLocalRotation() * Vec3(0, 0, 1)).z, .99f) << "face up";
    }
}

TEST_F(Rummy500Round, TheResultMarksEachRowAndCountsTheOwnGold) {
    struct Case {
        const char* name;
        PlayMethodType game;
        const char* first;  ///< whose row it is
        int result, gold;
        std::string mark, jackpot;
    };
    constexpr auto kFour = PlayMethodType::Play_Rummy500, kTwo = PlayMethodType::Play_Rummy500Tow;
    // The last text joins what the gold panel shows: its side, the number when it appears and the
    // number at the end. A winner's gold counts up from 0 to 1,200 and a loser's down from 1,200
    // to 0. A draw, a watched round, a match and an unknown result show no panel, so the text
    // stays empty.
    for (auto& c : {Case{"won", kFour, kSelf, 0, 1200, "WINNER", "win 0 1,200"},
                    Case{"lost", kFour, kSelf, 1, -1200, "LOST", "lost 1,200 0"},
                    Case{"draw", kFour, kSelf, 2, 0, "DRAW", ""}, Case{"watched", kFour, kThird, 1, -1200, "LOST", ""},
                    Case{"match", kTwo, kSelf, 0, 0, "", ""}, Case{"unknown", kFour, kThird, 77, 0, "", ""}}) {
        SCOPED_TRACE(c.name);
        TableWeb::Leave(true);
        EnterTable(c.game);
        SayBegin("Ac 2c 3c");
        SayStick(0, Row("Ac 2c 3c"));
        PersianRummyEnd end = MakeEnd();
        auto& item = *end.mutable_items(0);
        item.set_role(c.first);
        item.set_resulttype(c.result);
        item.set_winlostgold(c.gold);
        // The cards are named out of order on purpose. The row must show them as they lay on the
        // table, Ac 2c 3c.
        for (CardValue card : Row("3c Ac 2c")) item.add_wincards(card);
        // The second row takes the other side: it has won if the first one lost, and has lost
        // otherwise.
        end.mutable_items(1)->set_resulttype(c.result != 1);
        for (CardValue card : Row("Ah Kh")) end.mutable_items(1)->add_lostcards(card);
        Say(CMD_S2C_GAME_PERSIANRUMMY_END, end);
        Pass(3.8);
        const std::string view = "ry500jiesuan_view/", rows = view + "contentNode/mask/SingleItem";
        // A hidden node reads as an empty text, so one that is there but not shown counts the same
        // as no text.
        const auto read = [](const std::string& path) { return IsShown(path) ? TextAt(path) : ""; };
        EXPECT_EQ(read(rows + "0_tr/result/word_txt"), c.mark);
        EXPECT_EQ(read(rows + "0_tr/winNode/totalSorce/score"), "15");
        std::vector<SpritePtr> laid, onTable;
        for (const Node* card : Node::FindInScene("UGUI/Root/" + rows + "0_tr/winNode/mask")->GetChildren())
            laid.push_back(card->Get<Image>()->GetSprite());
        for (CardValue card : Row("Ac 2c 3c"))
            onTable.push_back(GinVodiData::GetPokerSprite(GinVodiUtil::GetSuit(card), GinVodiUtil::GetRank(card)));
        EXPECT_EQ(laid, onTable);
        EXPECT_EQ(read(rows + "0_tr/lostNode/totalSorce/score"), "");
        EXPECT_EQ(read(rows + "1_tr/lostNode/totalSorce/score"), "-25");
        const std::string panel = view + "JackpotNode/jackpot/";
        EXPECT_FALSE(IsShown(panel + "jackpotValue")) << "the rows are seen first";
        Pass(1);
        std::string jackpot = IsShown(panel + "win") ? "win " : IsShown(panel + "lost") ? "lost " : "";
        if (!jackpot.empty()) {
            const char* part = c.result ? "lost/word_txt" : "win/word_txt";
            EXPECT_EQ(read(panel + part), c.result ? "LOST" : "WIN");
        }
        jackpot += read(panel + "jackpotValue");
        Pass(1);
        const Node* flights = Node::FindInScene("UGUI/Root/" + view + "JackpotNode/goldParent");
        // A coin flight is under way when the player has lost; otherwise there is none at this
        // moment. The bool is compared as 1 or 0.
        EXPECT_EQ(flights->GetChildCount(), c.jackpot.starts_with("lost")) << "coins go to the winner";
        Pass(1.5);
        if (!jackpot.empty()) jackpot += " " + read(panel + "jackpotValue");
        EXPECT_EQ(jackpot, c.jackpot);
        Pass(1.6);
        EXPECT_FALSE(IsShown(view + "JackpotNode"));
        EXPECT_TRUE(IsOpen("ry500jiesuan_view"));
    }
}

/// Who plays on is asked before he leaves; who has played, no more.
TEST_F(Rummy500Round, AKeyThatWasMeantForTheRoundKeepsTheSeat) {
    SayBegin("Ac 2c 3c");
    Pass(1);
    SayEnd();
    // A back key in the moment the round ends was still meant for the round and is swallowed. Half
    // a second later the same key leaves the table.
    Do("key back");
    EXPECT_TRUE(TableWeb::IsHere());
    Pass(.5);
    Do("key back");
    EXPECT_FALSE(TableWeb::IsHere());
}

/// And a key that was meant for it doesn't give up the seat.
TEST_F(Rummy500Round, TheResultLiesOnTop) {
    struct Store : PopPage {};
    UIManager::RegistView<Store>("innerStore_view");
    const std::function<void()> ends[] = {
        [] { SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND); },
        [&] {
            // Lets the result close by its own time, for at most 60 seconds. The steps are short
            // because the key below has to come right after the closing, before the half second is
            // over in which it is ignored.
            for (int i = 0; i < 1200 && IsOpen("ry500jiesuan_view"); ++i) Frame(.05);
        },
    };
    for (auto& end : ends) {
        if (!TableWeb::IsHere()) Enter();
        SayBegin("Ac 2c 3c");
        // The reference turns empty once the page is destroyed. The page is still there 2 seconds
        // after the end and gone at 4, when the result is open.
        const Ref store = UIManager::Instance()->OpenView("innerStore_view");
        SayEnd();
        Pass(2);
        EXPECT_TRUE(store) << "the last cards are seen first";
        Pass(2);
        EXPECT_FALSE(store);
        ASSERT_TRUE(IsOpen("ry500jiesuan_view"));
        end();
        ASSERT_FALSE(IsOpen("ry500jiesuan_view"));
        Do("key back");
        EXPECT_TRUE(TableWeb::IsHere() && !IsOpen("comPopWindow_view"));
        Pass(.5);
        Do("key back");
        EXPECT_FALSE(TableWeb::IsHere());
    }
}

TEST_F(Rummy500Round, AResultMayHaveAnyNumbers) {
    constexpr int kMost = std::numeric_limits<int>::max();
    GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_point2glod(kMost);
    SayBegin("Ac 2c 3c");
    PersianRummyEnd end = MakeEnd();
    for (int i = 0; i < 2; ++i) {
        // The row's score is the sum of both values: 2 x 2147483647 = 4294967294, which no longer
        // fits an int. It has to be added in a wider type, or the sign would turn.
        end.mutable_items(i)->set_winscore(i ? -kMost : kMost);
        end.mutable_items(i)->set_lostscore(i ? -kMost : kMost);
        end.mutable_items(i)->set_winlostgold(i ? -kMost : kMost);
        for (CardValue card : Row("2c 3c 4c 5c 6c 7c 8c 9c 10c Jc Qc Kc 2h 3h 4h 5h 6h 7h 8h 9h"))
            end.mutable_items(i)->add_wincards(card);
        for (CardValue card : Row("2d 4d 6d 8d 10d Qd")) end.mutable_items(i)->add_lostcards(card);
    }
    Say(CMD_S2C_GAME_PERSIANRUMMY_END, end);
    Pass(4);
    const std::string rows = "ry500jiesuan_view/contentNode/mask/SingleItem";
    EXPECT_EQ(TextAt(rows + "0_tr/singleScore"), "4294967294");
    EXPECT_EQ(TextAt(rows + "1_tr/singleScore"), "-4294967294");
    for (const char* group : {"0_tr/winNode/mask", "1_tr/lostNode/mask"}) {
        constexpr float kRank = 18;  // as wide as one that can be read
        const Node* cards = Node::FindInScene("UGUI/Root/" + rows + group);
        // However many cards there are, two neighbours are at least 18 apart: to the right within
        // a row, or downwards where a new row begins. Otherwise ranks would be covered.
        for (int i = 1; i < cards->GetChildCount(); ++i) {
            const Vec3 apart = cards->GetChild(i)->GetLocalPosition() - cards->GetChild(i - 1)->GetLocalPosition();
            EXPECT_TRUE(apart.x >= kRank || apart.y <= -kRank) << group << " " << i;
        }
    }
}

TEST_F(Rummy500Round, TheMenuClosesBehindWhatWasChosen) {
    GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_point2glod(10);  // else one leaves without a question
    SayBegin("Ac 2c 3c");
    SayTurn(kOther);
    const Node* menu = Now().mView->GetNode()->Find("Down_tr");
    Pass(1);  // the camera comes
    for (const char* button : {"BtnSwitchTable_tr", "btnBack_tr"}) {
        Click("btnMenu_tr");
        EXPECT_TRUE(menu->IsActive());
        Pass(.5);
        Click(button);
        // The menu has to be gone as soon as its button is clicked, while the question that the
        // button raises is still open. That question is then closed, so the player keeps his seat
        // for the next button.
        EXPECT_FALSE(menu->IsActive()) << button;
        Pass(.5);
        Click("comPopWindow_view/ViewNode_tr/btnClose_tr");
        Pass(1);
    }
}

TEST_F(Rummy500Round, TheHostOfAPrivateTableStartsItAndSendsPeopleAway) {
    // This choice is shared beyond the table and outlives it. It is set back at the end, or later
    // tests would have a host too.
    GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateMaster;
    Tell(eMsg::eFreshPlayer);
    const auto& n = Now().mView->mNodes;
    Pass(1);
    EXPECT_TRUE(n.host_tr->IsActive());
    Click("head1_tr/1/dec");
    EXPECT_EQ(NextAsked<PrivateGameKick>(CMD_C2S_GAME_PRIVATE_GAME_KICK).role_id(), kOther);
    Click("start_tr");
    EXPECT_EQ(NextAsked<PrivateGameBegin>(CMD_C2S_GAME_PRIVATE_GAME_BEGIN).game_id(), 0xABC);

    SayPlayers<NotifyBegin>(CMD_S2C_GAME_NOTIFY_BEGIN);
    EXPECT_FALSE(n.host_tr->IsActive()) << "it has been heard";

    // Alone, nobody can start.
    for (auto* role : {kOther, kThird}) SayLeft(role);
    Click("start_tr");
    EXPECT_TRUE(AllAsked<PrivateGameBegin>(CMD_C2S_GAME_PRIVATE_GAME_BEGIN).empty());
    SayBegin("Ac 2c 3c");
    EXPECT_FALSE(n.host_tr->IsActive());
    GameChoice::Get().ePrivateGameState = ePrivateGameState::NoPrivate;
}

TEST_F(Rummy500Round, AWatcherSeesAllAndTouchesNothing) {
    auto players = MakePlayers<PrepareNextRound>();
    // Marks the first of the players as a watcher, which puts the client in the watcher's place
    // when the message comes.
    players.mutable_players(0)->mutable_info()->set_iswatcher(true);
    Say(CMD_S2C_GAME_PREPARE_NEXT_ROUND, players);
    SayBegin("");
    SayTurn(kOther);
    SayStick(0, Row("4h 5h 6h"), true, {}, kOther);
    Pass(1);
    const auto hasTip = [] {
        const Node* tip = Now().mView->mNodes.topCanvas_tr->Find("observer_tip(Clone)");
        return tip && tip->IsActive();
    };
    EXPECT_TRUE(hasTip());
    // A pick in the watcher's own name must not give him cards. The rival's 5 cards are those that
    // came with the meld.
    SayPick(Row("Kd"), true);  // before they left the round, and came back to it
    EXPECT_EQ(Hand(), "");
    EXPECT_EQ(Now().GetBoard().melds.size(), 1u);
    EXPECT_EQ(Now().Find(kOther)->mHandCardsNum, 5);
    Click("pilecard_tr");
    EXPECT_TRUE(AllAsked<PickCardPersianRummyC2S>(CMD_C2S_GAME_PERSIANRUMMY_PICK).empty());
    Click("btn_switch");
    // Taking the request shows that the wish for another table was sent; its content doesn't
    // matter.
    NextAsked<gin::common::EmptyMessage>(CMD_C2S_GAME_SWITCH_TABLE);
    EXPECT_FALSE(hasTip());
    Say(CMD_S2C_GAME_PREPARE_NEXT_ROUND, players);
    Pass(.1);
    EXPECT_TRUE(hasTip()) << "each round asks anew";
    Click("btn_wait");

    // With a seat of their own, they are asked no more; and again, should they lose it.
    SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    Pass(.1);
    EXPECT_FALSE(hasTip());
    Say(CMD_S2C_GAME_PREPARE_NEXT_ROUND, players);
    Pass(.1);
    EXPECT_TRUE(hasTip());

    // Those of the last table don't come along.
    SwitchTableRsp other;
    other.set_gameid(7);
    *other.mutable_game_data()->add_players() = players.players(0);
    // The new table names a single player, and those of the old one must be dropped. He watches
    // there as well, so the tip comes up again.
    Say(CMD_S2C_GAME_SWITCH_TABLE, other);
    EXPECT_EQ(Now().mPlayers.size(), 1u);
    Pass(.1);
    EXPECT_TRUE(hasTip());
}

TEST_F(Rummy500Round, WhoseTimeRanOutIsToldSo) {
    SayBegin("Ac 2c 3c 9h");
    SayTurn();
    TimeOutCard late;
    late.set_role(kSelf);
    late.add_forcedisacards(Row("9h")[0]);
    late.set_playertotalscore(0);
    Say(CMD_S2C_GAME_PERSIANRUMMY_TIMEOUT_DISCARD, late);
    // The next turn comes at once and would put its own words there. The notice about the lost
    // time has to stand for a while first, and 4 seconds later the usual text is back.
    SayTurn(kOther);
    const auto words = [] { return Now().mView->mNodes.card_tips_txt->GetText(); };
    EXPECT_EQ(words(), Localization::GetStr("TURN_TIME_OUT"));
    Pass(4);
    EXPECT_EQ(words(), Localization::Format("R500_WAIT", kOther));
    // Being away goes before whose turn it is; on return the words for the turn come back.
    for (const bool isAway : {true, false}) {
        SayAway(isAway);
        EXPECT_EQ(words(), isAway ? Localization::GetStr("TURN_AUTO") : Localization::Format("R500_WAIT", kOther));
    }
}

/// The rival may give up at any moment between two rounds.
TEST_F(Rummy500Round, AMatchEndsWithItsResult) {
    // The steps add up: pass n plays steps 0 to n and then ends the match. So the end falls right
    // after the round, while its list is open, after the list was closed, after the next round was
    // announced and after it was dealt.
    const std::vector<std::function<void()>> moments{
        [] {},
        [&] { Pass(3.5); },
        [&] { Click("ry500jiesuan_view/constNode/btnClose_tr"); },
        [] { SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND); },
        [] { SayBegin("Ac 2c 3c"); },
    };
    for (size_t moment = 0; moment < moments.size(); ++moment) {
        SCOPED_TRACE(moment);
        TableWeb::Leave(true);
        EnterTable(PlayMethodType::Play_Rummy500Tow);
        SayBegin("Ac 2c 3c");
        SayEnd();
        for (size_t i = 0; i <= moment; ++i) moments[i]();
        SayMatchEnd();
        // In two of the passes a new round is announced right after the match's end. It must not
        // take the result away before it has been seen.
        if (moment % 2) SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
        for (int i = 0; i < 15 && !IsOpen("RummyTowJiesuanResult_view"); ++i) Pass(1);
        EXPECT_TRUE(IsOpen("RummyTowJiesuanResult_view/ViewNode_tr/normalWinNode_tr"));
    }
    Pass(12);
    EXPECT_FALSE(TableWeb::IsHere()) << "who does nothing leaves";
}

TEST_F(Rummy500Round, AfterAMatchTheTwoPlayOn) {
    // Counts the open views of one name, which shows a view that was opened twice.
    const auto count = [](std::string_view view) {
        return std::ranges::count(Node::FindInScene("UGUI/Root")->GetChildren(), view, &Node::GetName);
    };
    const auto saysImBack = [&] {
        return AskedSoFar<C2SChangeTrusteeShip>(CMD_C2S_GAME_CHANGE_TRUSTEESHIP).size() == 1;
    };
    TableWeb::Leave(true);
    EnterTable(PlayMethodType::Play_Rummy500Tow);
    const auto* table = &Now();
    for (const bool isAway : {false, true}) {
        SCOPED_TRACE(isAway);
        auto notice = MakePlayers<NotifyBegin>();
        notice.set_gameid(1);
        notice.set_countdown(2);
        notice.set_point2gold(1);
        // The same notice comes twice, but the points may be shown once.
        for (int i = 0; i < 2; ++i) Say(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
        EXPECT_EQ(count("rummy500Detail_view"), 1);
        Pass(3);
        SayBegin("Ac 2c 3c");
        SayAway(isAway);
        SayEnd();
        SayMatchEnd(isAway ? kOther : kSelf);
        Pass(4);
        EXPECT_FALSE(IsShown("ry500jiesuan_view/constNode/btnClose_tr")) << "time leads on, and the key";
        // A tap on the list does nothing; the back key then leads on to the match's result. A
        // player who was away also tells the server that he is back, one who wasn't tells it
        // nothing.
        Click("ry500jiesuan_view/contentNode/mask/SingleItem0_tr");
        Do("key back");
        EXPECT_EQ(saysImBack(), isAway);
        Click(isAway ? "btnNewGame_tr" : "btnBackNormalWin_tr");
        EXPECT_EQ(saysImBack(), isAway);
        for (int i = 0; i < 2; ++i) {
            // The result is gone after the button and stays gone when the next round is announced.
            // The table's data is still the same object, so playing on doesn't leave and enter
            // again.
            EXPECT_EQ(count("RummyTowJiesuanResult_view"), 0);
            SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
        }
        EXPECT_EQ(&Now(), table);
        EXPECT_TRUE(Now().Find(kOther));
    }
    EXPECT_TRUE(AllAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT).size() == 1) << "of the first table";

    // The rival has left; and another match begins before the player has looked up.
    SayBegin("Ac 2c 3c");
    // The match ends in the middle of a round, without a round's end before it. The result opens
    // and the hand is cleared.
    SayMatchEnd();
    EXPECT_EQ(count("RummyTowJiesuanResult_view"), 1);
    EXPECT_EQ(Hand(), "");
    SayBegin("4c 5c 6c");
    EXPECT_EQ(count("RummyTowJiesuanResult_view"), 0);
    // Longer than an unattended result keeps the player at the table. The closed one must have
    // taken its time with it, or it would lead him out of the new match.
    Pass(12);
    EXPECT_EQ(Hand(), "4c 5c 6c");

    Now().mPlaysOn = true;  // he chose to, and his link was lost until the next match had begun
    Tell(eMsg::eRebuildGameEnd);
    SayMatchEnd();
    EXPECT_EQ(count("RummyTowJiesuanResult_view"), 1);
}

/// The last round is told again then, or the next one, which wants the whole table.
TEST_F(Rummy500Round, AfterALostLinkAResultIsSeenOnce) {
    const auto play = [](bool ends) {
        SayBegin("Ac 2c 3c");
        if (ends) SayEnd();
        if (ends && Now().mIsMatch) SayMatchEnd();
    };
    const std::string list = "ry500jiesuan_view", result = "RummyTowJiesuanResult_view";
    constexpr auto kFour = PlayMethodType::Play_Rummy500, kTwo = PlayMethodType::Play_Rummy500Tow;
    // Cut before the round's list, at it, at the match's result.
    for (auto [game, cut, isNext] :
         {std::tuple(kTwo, 1, false), {kTwo, 5, false}, {kTwo, 15, false}, {kFour, 5, false}, {kFour, 5, true}}) {
        SCOPED_TRACE(fmt::format("{} {}", cut, isNext));
        TableWeb::Leave(true);
        EnterTable(game);
        play(true);
        Pass(cut);
        // Refers to the very node, if there is one. After the link is back it is still set only if
        // that node was kept and not built anew.
        const Ref before = Node::FindInScene("UGUI/Root/" + result);
        table.DropAll();
        NextAsked<EnterGame>(CMD_C2S_GAME_ENTER);
        Say(CMD_S2C_GAME_ENTER, MakePlayers<EnterGameRsp>());
        // The assignment yields the field itself, so the reference can switch it off again below.
        // While it is on, the messages count as a repetition of what has been.
        auto& isRebuild = TableWeb::Now()->GetReplay().mIsRebuild = true;
        play(!isNext);
        Tell(eMsg::eRebuildGameEnd);
        isRebuild = false;
        EXPECT_EQ(IsShown(list), game == kFour && !isNext);
        EXPECT_EQ(IsShown(result), game == kTwo);
        if (IsShown(list)) Do("key back");
        Pass(5);
        EXPECT_FALSE(IsOpen(list)) << "it has been seen";
        EXPECT_EQ(before != nullptr, cut == 15) << "it stays";
        // A result that was already open before the cut has used up part of its time, so 3 seconds
        // more are enough for it to leave. One that was opened after it gets 5. A table for four
        // stays.
        Pass(before ? 3 : 5);
        EXPECT_EQ(TableWeb::IsHere(), game == kFour) << "its time runs on";
    }
}

TEST_F(Rummy500Round, TheFingerAdvisesNoJokerAsADiscard) {
    const auto& n = Now().mView->mNodes;
    SayBegin("2c Kh");
    SayTurn();
    const CardValue joker = Row("*")[0];
    SayPick({joker});
    Pass(1);
    for (int place : {0, 1, 2}) {
        const auto& hand = Now().GetBoard().hand;
        const Node* card = n.HandCards_tr->GetChild(static_cast<int>(std::ranges::find(hand, joker) - hand.begin()));
        const Vec2 from = WorldToScreen(card, card->GetPosition());
        // Carries the joker to the left, the middle and the right of the three cards, at 350, 650
        // and 950 across the screen. The assert makes sure that it got there.
        Do(fmt::format("press {} {}", from.x - 35, from.y));
        Do(fmt::format("drag {} {} 0.3", 350 + 300 * place, from.y));
        Do("release");
        Pass(1);
        ASSERT_EQ(hand[static_cast<size_t>(place)], joker);
        ASSERT_TRUE(n.finger_tr->IsActive());
        // Clicks exactly where the finger points and sees which card that chooses. So the test
        // needs no knowledge of how the finger picks its place.
        const Vec3 at = SceneUIInfoMgr::Instance()->mUiCamera()->ToScreen(n.finger_tr->GetPosition());
        Click(fmt::format("{} {}", std::lround(at.x), std::lround(at.y)));
        ASSERT_EQ(Now().mSelected.size(), 1u) << place;
        EXPECT_NE(Now().mSelected[0], joker) << place;
        Now().mSelected.clear();
    }
}

TEST_F(Rummy500Round, BeginnersAreShownTheWayOnce) {
    const auto& n = Now().mView->mNodes;
    // The finger is visible and its tip lies inside the node, measured in the node's own
    // coordinates so that its place and scale don't matter.
    const auto pointsAt = [&](const Node* node) {
        return n.finger_tr->IsActive() && node->GetRect().Contains(Vec2(node->ToLocal(n.finger_tr->GetPosition())));
    };
    SayBegin("Ac 2c 3c 9h Kh");
    SayTurn(kOther);
    EXPECT_FALSE(n.finger_tr->IsActive());
    Pass(1);
    SayTurn();
    // From here the finger follows the turn: the stock, the hint, the place for a new meld, the
    // hand and at last the pile. It hides when the player has chosen something that the hint would
    // better.
    EXPECT_TRUE(pointsAt(n.pilecard_tr.Get()));
    SayPick(Row("5d"));
    EXPECT_TRUE(pointsAt(n.hintBtn_tr.Get()));
    Now().Select(Row("Kh")[0], true);
    Tell(eMsg::eFreshUI);
    EXPECT_FALSE(n.finger_tr->IsActive()) << "it is chosen, but no better than the hint";
    Click("hintBtn_tr");
    EXPECT_TRUE(pointsAt(n.targets.back().Get()));
    Click("targets_tr/meld18");
    SayStick(0, Row("Ac 2c 3c"));
    EXPECT_TRUE(n.finger_tr->IsActive()) << "at the hand";
    Now().Select(Row("Kh")[0], true);
    Tell(eMsg::eFreshUI);
    EXPECT_TRUE(pointsAt(n.discard_tr.Get()));
    SayEnd();
    EXPECT_FALSE(n.finger_tr->IsActive());
    SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND);
    SayBegin("Ac 2c 3c 9h Kh");
    // In the second round the player could draw just as before, but the finger has shown the way
    // once and stays hidden.
    SayTurn();
    EXPECT_TRUE(Now().CanPick());
    EXPECT_FALSE(n.finger_tr->IsActive());
}

TEST_F(Rummy500Round, MayEndAtAnyMoment) {
    // The steps of one round in order, each resting on those before: the meld needs the pick, and
    // the pick needs the turn. Further on come the round's end, the time when its result is open,
    // and the next round.
    const std::vector<std::function<void()>> moments{
        [] {},
        [] { SayBegin("Ac 2c 3c 9h 9s Kh 7d"); },
        [&] { Pass(1); },
        [] { SayTurn(); },
        [&] { SayPick(Row("5d")), Pass(.1); },
        [] { Now().mSelected = Row("Ac 2c 3c"), Net::Lay(Now(), R500Lay::kNew, {}); },
        [] { SayStick(0, Row("Ac 2c 3c")); },
        [] { SayEnd(); },
        [&] { Pass(4); },
        [] { SayPlayers<PrepareNextRound>(CMD_S2C_GAME_PREPARE_NEXT_ROUND); },
    };
    MaintenanceInfo maintenance;
    maintenance.set_maintenancemsg("Back at noon.");
    RoundTimeOutRsp late;
    late.set_count(3);
    // The ways out range from the player's own leave, done twice to show that the second does no
    // harm, to being sent away by the server or giving up after a timeout. Each must work at
    // whatever step the table is.
    const std::vector<Way> ways{
        {1, [] { TableWeb::Leave(true), TableWeb::Leave(true); }},
        {1, [] { SayLeft(kSelf); }},
        {1, [] { Say(CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE, gin::common::EmptyMessage()); }},
        {0, [&] { Say(CMD_S2C_GAME_TIMEOUT, late); }},
        {0, [] { Say(CMD_S2C_GAME_TRUSTEESHIP_QUIT, gin::common::EmptyMessage()); }},
        {1, [] { Say(CMD_S2C_GAME_NO_ENOUGH_MONEY, gin::common::EmptyMessage()); }},
        {0, [&] { Say(CMD_S2C_GAME_MAINTENANCE, maintenance, 169); }},
        {0, [] { Say(CMD_S2C_GAME_ENTER, gin::common::EmptyMessage(), 5); }},
        {0, [] { Rummy500Web::Now()->TryTimeOutCallBack(); }},
    };
    TryEveryWayOut(PlayMethodType::Play_Rummy500, moments, ways, "rummy500_view", "ry500jiesuan_view");
}

}  // namespace
}  // namespace cr
