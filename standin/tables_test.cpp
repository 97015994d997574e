#include "contracts/game_redblack.pb.h"
#include "standin/stand_in_test.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// Each player's frame is told to the other; after 10 seconds the first one has won the stake of the second.
class Echo : public Table {
protected:
    // The round has one event, a timer of 10 seconds. PayIn moves the stake from seat 1 to the pot
    // and returns the sum, which becomes the share of seat 0, so with a stake of 100 the two end
    // 200 apart. Seats and stake are read when the timer fires, not when the round begins.
    void BeginRound() override {
        After(10, [this] {
            PayWinners({{GetSeats()[0].Role(), PayIn(1, GetDetail().point2glod())}});
            Close();
        });
    }
    // Sends the frame's id back with a random number below 1000 to everybody but the sender. The
    // contents of the frame are not read, so a test may send whatever message it likes, and the
    // number shows which random sequence the table draws from.
    void OnFrame(int seat, const Frame& frame) override {
        gin::game::LeaveTable word;
        word.set_id("");
        word.set_lost_point(Below(1000));
        SendAll(frame.id, word, seat);
    }
    void OnThought(int) override {}
    void OnTimeUp(int) override {}
};

class TablesTest : public StandInTest {
protected:
    static constexpr int kType = 2;
    // Has to follow each Start in the test that starts the servers several times. With a crowd of
    // 0 no simple players take seats, so guests meet only each other.
    void Register() {
        all->GetHost().Do([&] {
            auto& tables = all->GetTables();
            tables.mCrowd = 0;
            // A guest who comes with 50,000 gold fits the first range and not the second, which
            // begins at 1,000,000. That is why Match() succeeds below and Match(1) answers
            // eTooPoor.
            tables.Add(kType, {2, {{100, 1'000'000, 100}, {1'000'000, 2'000'000, 5000}}, [] {
                                   return std::make_unique<Echo>();
                               }});
        });
    }
};

TEST_F(TablesTest, PlayersMeetPlayAndPay) {
    EXPECT_EQ(Guest(*this, "a", 77).Match(), eNoSuchGame);
    std::vector<int> chances;
    // Runs 0 and 1 start with the same number and run 2 with another. The chances drawn must
    // therefore agree in the first two and differ in the third, which is checked after the loop.
    for (int run = 0; run < 3; ++run) {
        Start(run < 2 ? 5 : 6);
        Register();
        Guest a(*this, "a"), b(*this, "b"), c(*this, "c");
        EXPECT_EQ(a.Match(1), eTooPoor);
        EXPECT_EQ(a.Match(7), eNoSuchGame);
        ASSERT_EQ(a.Match(), eDone);
        EXPECT_EQ(a.match.port(), port);
        EXPECT_EQ(a.match.game_detail().point2glod(), 100);
        ASSERT_EQ(b.Match(), eDone);
        EXPECT_EQ(b.match.gameid(), a.match.gameid());
        // The table has two seats and both are reserved by now, though nobody has sat down yet. A
        // reservation alone must be enough to send the third guest to another table.
        ASSERT_EQ(c.Match(), eDone);
        EXPECT_NE(c.match.gameid(), a.match.gameid()) << "a full table";

        gin::game::EnterGameRsp seats;
        ASSERT_TRUE(a.Sit().Read(seats) && b.Sit().Read(seats));
        EXPECT_EQ(seats.players_size(), 2);
        EXPECT_EQ(a.game->Wait(CMD_S2C_GAME_RIVAL_ENTER).error, eDone);
        // With the match of a, the third guest knocks at a table where no seat is reserved for
        // them. Knowing the game id must not be enough to get in.
        c.match = a.match;
        EXPECT_EQ(c.Sit().error, eNoSeat) << "no seat of theirs";

        // A lost link: back to the same seat, which the lobby names too.
        a.game.reset();
        gin::role::LoginRsp again;
        ASSERT_TRUE(EnterLobby(a.lobby, a.token).Read(again));
        EXPECT_EQ(again.match().gameid(), a.match.gameid());
        ASSERT_TRUE(a.Sit().Read(seats));
        EXPECT_TRUE(seats.reconnect());

        // The round has to begin within these 3 seconds. Its payment comes 10 seconds after the
        // beginning, so the Advance(10) further down reaches it at 13 seconds at the latest.
        all->GetHost().Advance(3);
        b.game->Send(CMD_C2S_GAME_PICK, gin::game::LeaveTable());
        gin::game::LeaveTable word;
        ASSERT_TRUE(a.game->Wait(CMD_C2S_GAME_PICK).Read(word));
        chances.push_back(word.lost_point());

        all->GetHost().Advance(10);
        // Each run moves 100 from b to a, which widens the gap by 200: 200, 400, then 600. The sum
        // grows over the runs because accounts outlive a Start, while tables do not.
        EXPECT_EQ(a.Gold() - b.Gold(), 200 * (run + 1));
        EXPECT_EQ(b.Match(), eDone);
        EXPECT_NE(b.match.gameid(), a.match.gameid()) << "that game is over";
    }
    EXPECT_EQ(chances[0], chances[1]);
    EXPECT_NE(chances[0], chances[2]);
}

/// Everybody has a secret and says "pass" in turn; after 20 turns the round is over.
class Pass : public Table {
    // Watchers get the message without a card, and each player gets it with their seat number as
    // the secret. The same message is used again for every seat, so the cards are cleared first;
    // otherwise seat 2 would also read the secrets of 0 and 1.
    void BeginRound() override {
        gin::game::Begin begin;
        begin.set_gameid(GetId());
        begin.set_joker(0);
        SendWatchers(CMD_S2C_GAME_BEGIN, begin);
        for (int i = 0; i < 3; ++i) {
            if (!IsPlaying(i)) continue;
            begin.clear_cards();
            begin.add_cards(i);
            Send(i, CMD_S2C_GAME_BEGIN, begin);
        }
        mLeft = 20;
        Next(0);
    }
    // The count goes down before anybody is asked: from 20, the first 19 calls ask a seat and the
    // twentieth ends the round. Callers pass seat + 1, which may be 3, hence the remainder. The
    // search for a seat that plays ends only if there is one.
    void Next(int seat) {
        if (!--mLeft) return EndRound(5);
        while (!IsPlaying(seat % 3)) ++seat;
        Ask(seat % 3, 10);
    }
    // Whatever the asked player sends counts as a pass, and frames of the others are ignored. The
    // open question is stopped before the next seat is asked, so that its time limit cannot move
    // the turn a second time.
    void OnFrame(int seat, const Frame&) override {
        if (!IsAsked(seat)) return;
        Stop(seat);
        Next(seat + 1);
    }
    void OnThought(int seat) override { Next(seat + 1); }
    void OnTimeUp(int seat) override { Next(seat + 1); }
    // The number comes out as lost_point in the message about who left, where a test looks for 7.
    int OnLeave(int seat) override { return 7; }
    int mLeft = 0;
};

// Registers the passing game once, with three seats and no crowd. Tests that want simple players
// raise the crowd themselves with a control line.
class FrameTest : public StandInTest {
protected:
    FrameTest() {
        all->GetHost().Do([&] {
            all->GetTables().mCrowd = 0;
            all->GetTables().Add(2, {3, MakeStakes(1), [] { return std::make_unique<Pass>(); }});
        });
    }
    void Tell(const char* line) { EXPECT_EQ(all->Control(line), "ok"); }
    void Go(double seconds) { all->GetHost().Advance(seconds); }
    /// The clock is not turned before the table knows that this link is gone.
    void WaitForLoss(const Guest& guest) {
        // Starts as true so that the tables are asked at least once, then asks until none of them
        // reports the link as up. Call it only after the guest's link has been dropped, or it does
        // not end. A role that no table lists counts as not linked.
        for (bool isLinked = true; isLinked;)
            all->GetHost().Do([&] {
                isLinked = false;
                for (const Table::Truth& t : all->GetTables().GetTruth())
                    if (const auto i = t.more.find("linked." + guest.role); i != t.more.end()) isLinked |= i->second;
            });
    }
    // A missing or unreadable message fails the test but does not stop it, and the caller goes on
    // with what was read. ASSERT_TRUE cannot be used here, as it needs a function that returns
    // nothing.
    template <class M>
    static M Wait(Guest& guest, eMsgId id) {
        M message;
        EXPECT_TRUE(guest.game->Wait(id).Read(message)) << static_cast<int>(id);
        return message;
    }
    /// What is told to who arrives: the ids, and the secrets.
    static std::string ReadRound(Guest& guest) {
        std::string text;
        // The whole round arrives packed in one message. Each packed id is written down, and after
        // a Begin its cards in brackets: "16390 16391 (1) " means two messages, the second of them
        // a Begin with card 1.
        const auto play = Wait<gin::game::GamePlay>(guest, CMD_S2C_GAME_PLAY);
        for (auto& item : play.list()) {
            text += fmt::format("{} ", item.pack().cmd());
            gin::game::Begin begin;
            if (item.pack().cmd() == int(CMD_S2C_GAME_BEGIN) && Decode(item.pack().msg(), begin))
                for (int card : begin.cards()) text += fmt::format("({}) ", card);
        }
        return text;
    }
};

TEST_F(FrameTest, RoundsAreToldToWhoComesBackAndToWatchers) {
    Guest host(*this, "host"), friendly(*this, "friend"), late(*this, "late");
    // The second argument chooses the table: 1 opens a private one, and the id of a game asks for
    // a seat at that one.
    host.Match(0, 1);
    host.Sit();
    friendly.Match(0, host.match.gameid());
    friendly.Sit();
    // A private table waits for its host. After a minute nobody has been sent away and no round
    // has begun, and the frame of the guest must not begin one either.
    Go(60);
    gin::game::PrivateGameBegin start;
    start.set_game_id(host.match.gameid());
    friendly.game->Send(CMD_C2S_GAME_PRIVATE_GAME_BEGIN, start);  // not theirs to say
    host.game->Send(CMD_C2S_GAME_PRIVATE_GAME_BEGIN, start);
    EXPECT_EQ(Wait<gin::game::NotifyBegin>(friendly, CMD_S2C_GAME_NOTIFY_BEGIN).players_size(), 2);
    Go(3);
    // The guest sits on seat 1, and the passing game uses the seat number as the secret.
    EXPECT_EQ(Wait<gin::game::Begin>(friendly, CMD_S2C_GAME_BEGIN).cards(0), 1);

    friendly.game.reset();
    friendly.Sit();
    // Who comes back in the middle of a round hears it again with their own secret. The watcher
    // below gets the same two ids without a card, so the table has to keep apart what it told
    // players and what it told watchers.
    EXPECT_EQ(ReadRound(friendly), "16390 16391 (1) ");
    EXPECT_EQ(late.Match(0, host.match.gameid()), eDone);
    gin::game::EnterGameRsp seats;
    ASSERT_TRUE(late.Sit().Read(seats));
    EXPECT_TRUE(seats.players(2).info().iswatcher());
    EXPECT_EQ(ReadRound(late), "16390 16391 ");

    gin::game::RoomChat chat;
    // The sender claims another name. What the host hears must carry the role of the link instead.
    chat.set_id("somebody else");
    chat.set_messagecontext("hello");
    late.game->Send(CMD_C2S_GAME_CHAT, chat);
    EXPECT_EQ(Wait<gin::game::RoomChat>(host, CMD_S2C_GAME_CHAT).id(), late.role);

    friendly.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
    const auto left = Wait<gin::game::LeaveTable>(late, CMD_S2C_GAME_RIVAL_LEAVE);
    EXPECT_TRUE(left.id() == friendly.role && left.lost_point() == 7);
    EXPECT_EQ(friendly.Match(0, 1), eDone) << "free to play elsewhere";
    // The last player goes while a watcher is still there. The watcher is told that the host has
    // left, and the id of the table is of no use afterwards, even to somebody who once played
    // there.
    host.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
    late.game->Wait(CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE);
    EXPECT_EQ(friendly.Match(0, host.match.gameid()), eTableClosed);
}

/// Nobody else can begin their game.
TEST_F(FrameTest, GuestsDoNotWaitForAHostWhoIsGone) {
    Guest host(*this, "host"), guest(*this, "guest");
    host.Match(0, 1);
    host.Sit();
    guest.Match(0, host.match.gameid());
    guest.Sit();
    // Marks out how long a lost host is waited for: 20 seconds away leave the table open, while 31
    // seconds further down close it. Coming back in between has to stop the first count, or the
    // second Go(20) would bring it to 40.
    host.game.reset();
    Go(20);
    host.Sit();  // only his link was
    Go(20);
    // Asking for a table of one's own while sitting at another gives back the seat one has. The
    // equal ids show that the first table is still alive.
    EXPECT_EQ(guest.Match(0, 1), eDone);
    EXPECT_EQ(guest.match.gameid(), host.match.gameid());
    host.game.reset();
    WaitForLoss(host);
    Go(31);
    guest.game->Wait(CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE);
    EXPECT_EQ(guest.Match(0, host.match.gameid()), eTableClosed);
}

TEST_F(FrameTest, LongLinesAndFloodsReachNobody) {
    Guest a(*this, "a"), b(*this, "b");
    a.Match(), b.Match();
    a.Sit(), b.Sit();
    auto say = [&](const std::string& text) {
        gin::game::RoomChat chat;
        chat.set_id("");
        chat.set_messagecontext(text);
        a.game->Send(CMD_C2S_GAME_CHAT, chat);
    };
    auto hear = [&] { return Wait<gin::game::RoomChat>(b, CMD_S2C_GAME_CHAT).messagecontext(); };
    std::string longest;
    // This letter takes three bytes in UTF-8, so the longest line has three times as many bytes as
    // characters. It must pass, which shows that the limit counts characters.
    for (int i = 0; i < kLongestLine; ++i) longest += "अ";
    // The first three are one character too long, far too long, and broken by a newline. None may
    // arrive, so the first line that b hears is the fourth.
    for (const std::string& text : {longest + "a", std::string(1'000'000, 'a'), std::string("two\nlines"), longest})
        say(text);
    EXPECT_EQ(hear(), longest);
    // Of 100 lines said at once only 0 to 6 get through, after the long line before them. The rest
    // are dropped, not delayed, as "calm again" comes right after 6.
    for (int i = 0; i < 100; ++i) say(std::to_string(i));
    // Frames of one link are handled in order, so the answer shows that the table has taken all
    // 100 lines. Without it the clock could move on in the middle of the flood and let more lines
    // pass.
    a.game->Ask(CMD_C2S_GAME_KEEPALIVE, gin::common::KeepAlive(), CMD_S2C_GAME_KEEPALIVE);
    Go(2);
    say("calm again");
    for (int i = 0; i < 7; ++i) EXPECT_EQ(hear(), std::to_string(i));
    EXPECT_EQ(hear(), "calm again");
}

TEST_F(FrameTest, SeatsAreNotHeldForEver) {
    Guest a(*this, "a"), b(*this, "b");
    a.Match();
    const auto first = a.match.gameid();
    // A seat that is reserved and never taken is free again after 31 seconds, so the same guest
    // gets another table. Sitting down and finding no rival for 61 seconds ends with a timeout
    // instead.
    Go(31);
    a.Match();
    EXPECT_NE(a.match.gameid(), first);

    a.Sit();
    Go(61);
    a.game->Wait(CMD_S2C_GAME_MATCH_TIMEOUT);

    a.Match(0, 1);
    a.Sit();
    b.Match(0, a.match.gameid());
    b.Sit();
    gin::game::PrivateGameKick kick;
    kick.set_role_id(b.role);
    // The one who is kicked hears their own role in the message, and may then be matched to an
    // ordinary table.
    a.game->Send(CMD_C2S_GAME_PRIVATE_GAME_KICK, kick);
    EXPECT_EQ(Wait<gin::game::LeaveTable>(b, CMD_S2C_GAME_RIVAL_KICK).id(), b.role);
    b.Match();
    EXPECT_NE(b.match.gameid(), a.match.gameid());
}

TEST_F(FrameTest, EachReservationLastsItsOwnTime) {
    Guest host(*this, "host"), b(*this, "b");
    host.Match(0, 1);
    host.Sit();
    b.Match(0, host.match.gameid());
    b.Sit();
    // The first reservation was made at 0 seconds and the second at 10. The clock reaches 35
    // before b sits, which is 35 seconds after the first but only 25 after the second. A count
    // left over from the first would have taken the seat away.
    Go(10);
    b.game->Ask(CMD_C2S_GAME_QUIT, gin::game::Quit(), CMD_S2C_GAME_QUIT);
    b.Match(0, host.match.gameid());
    Go(25);
    EXPECT_EQ(b.Sit().error, eDone);

    // Who never comes leaves room for a simple player.
    Tell("crowd 1");
    Guest waits(*this, "waits"), c(*this, "c"), d(*this, "d");
    // Three reservations fill the table, but only one guest sits down. After 40 seconds the other
    // two have lapsed and the crowd of one takes a seat, which makes the two players of the
    // notice.
    for (Guest* guest : {&waits, &c, &d}) guest->Match();
    waits.Sit();
    Go(40);
    EXPECT_EQ(Wait<gin::game::NotifyBegin>(waits, CMD_S2C_GAME_NOTIFY_BEGIN).players_size(), 2);
}

TEST_F(StandInTest, WhoComesTooLateForAPoolDoesNotPlayForNothing) {
    all->Control("crowd 0");
    Guest a(*this, "a", 5), b(*this, "b", 5), late(*this, "late", 5);
    for (Guest* guest : {&a, &b, &late}) guest->Match();
    a.Sit(), b.Sit();
    // Two of three have sat down when the pool begins. The third still holds a reservation, but is
    // turned away, and a new match has to lead to a pool that is still open.
    all->GetHost().Advance(4);
    EXPECT_EQ(late.Sit().error, eHasBegun);
    EXPECT_EQ(late.Match(), eDone);
    EXPECT_EQ(late.Sit().error, eDone) << "another pool";
}

TEST_F(FrameTest, TheTablePlaysForTheAbsentAndSendsThemHomeAfterwards) {
    Guest a(*this, "a"), b(*this, "b");
    a.Match(), b.Match();
    a.Sit(), b.Sit();
    Go(3);
    // Turns the message into the guest's letter and the state, so "a1" means that the table now
    // plays for a, and "a0" that a plays again.
    auto change = [&](Guest& guest) {
        const auto m = Wait<gin::game::S2CChangeTrusteeShip>(guest, CMD_S2C_GAME_CHANGE_TRUSTEESHIP);
        return (m.roleid() == a.role ? "a" : "b") + std::to_string(m.state());
    };
    // Nobody answers, so each turn lasts its full 10 seconds: a is asked at 0, 20 and 40, b at 10
    // and 30. After 50 seconds a has missed three turns and b two.
    Go(5 * 10);  // a begins, and misses the third turn
    EXPECT_EQ(change(b), "a1");
    a.game->Send(CMD_C2S_GAME_CHANGE_TRUSTEESHIP, gin::game::C2SChangeTrusteeShip());
    EXPECT_EQ(change(b), "a0");
    // These 10 seconds are the third turn that b misses. Both guests hear about both changes, so a
    // reads its own two first and then "b1".
    Go(10);
    for (const char* expected : {"a1", "a0", "b1"}) EXPECT_EQ(change(a), expected);
    // Long enough for the rest of the round. The guest who is still played for is sent home only
    // at its end, and is then free to be matched again.
    Go(10 * 14);
    b.game->Wait(CMD_S2C_GAME_TRUSTEESHIP_QUIT);
    EXPECT_EQ(b.Match(), eDone);
}

TEST_F(FrameTest, SimplePlayersFillTheTableAndOneMaySwitch) {
    Tell("crowd 9");
    Guest a(*this, "a");
    a.Match();
    a.Sit();
    Go(12);
    const auto notice = Wait<gin::game::NotifyBegin>(a, CMD_S2C_GAME_NOTIFY_BEGIN);
    ASSERT_GE(notice.players_size(), 2);
    Wait<gin::game::Begin>(a, CMD_S2C_GAME_BEGIN);
    gin::game::SwitchTableRsp other;
    // The switch is asked for while a round is running. The answer already describes the other
    // table, where a has the first seat, and the crowd fills that one within another 12 seconds.
    ASSERT_TRUE(
        a.game->Ask(CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage(), CMD_S2C_GAME_SWITCH_TABLE).Read(other));
    EXPECT_NE(other.gameid(), a.match.gameid());
    EXPECT_EQ(other.game_data().players(0).info().roleid(), a.role);
    Go(12);
    Wait<gin::game::Begin>(a, CMD_S2C_GAME_BEGIN);

    // Simple players accept invitations.
    Guest host(*this, "host");
    host.Match(0, 1);
    host.Sit();
    gin::common::PlayerInfo guest;
    guest.set_roleid("77");
    guest.mutable_headinfo()->set_name("Tara");
    guest.set_gold(1000);
    // The invitation names a simple player by a made-up role and gold. Some seconds later the host
    // must see exactly that role come in, although nobody has a link for it.
    all->GetHost().Do([&] { all->GetTables().Invite(host.match.gameid(), guest); });
    Go(6);
    EXPECT_EQ(Wait<gin::game::RivalEnter>(host, CMD_S2C_GAME_RIVAL_ENTER).player().info().roleid(), "77");
}

TEST_F(StandInTest, ASwitchThatOneCannotPayForCostsNothing) {
    all->Control("crowd 0");
    for (int game : {2, 4}) {  // points, and Rummy 500
        SCOPED_TRACE(game);
        Guest a(*this, "a", game), b(*this, "b", game);
        a.Match(), b.Match();
        a.Sit(), b.Sit();
        all->GetHost().Advance(8);
        // The variable lives in the lambda because Do only runs a function here and hands nothing
        // back.
        auto getGold = [&, gold = int64_t{0}]() mutable {
            all->GetHost().Do([&] { gold = all->GetPlayers().Find(a.role)->gold(); });
            return gold;
        };
        const int64_t least = all->GetTables().Find(game)->stakes.front().least;
        // Brings the account to exactly the least sum of the cheapest stake, so that whatever a
        // switch costs would put it below. The difference is worked out when the lambda is made,
        // before the outer Do runs, so the two calls of Do do not nest.
        all->GetHost().Do([&, more = least - getGold()] { EXPECT_TRUE(all->GetPlayers().Pay(a.role, more)); });
        a.game->Send(CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage());
        // The answer shows that the switch, sent before it on the same link, has been dealt with.
        // Only then does it mean something that the gold has not changed.
        a.game->Ask(CMD_C2S_GAME_KEEPALIVE, gin::common::KeepAlive(), CMD_S2C_GAME_KEEPALIVE);
        EXPECT_EQ(getGold(), least);
        EXPECT_EQ(a.Match(), eDone);
        EXPECT_EQ(a.match.gameid(), b.match.gameid()) << "the seat is kept";
        // Guests called a and b come again for the next game, so these two give up their seats
        // first.
        for (Guest* guest : {&a, &b}) guest->game->Ask(CMD_C2S_GAME_QUIT, gin::game::Quit(), CMD_S2C_GAME_QUIT);
    }
}

TEST_F(StandInTest, AGameThatAllHaveLeftAloneEnds) {
    all->Control("crowd 0");
    Guest a(*this, "a"), b(*this, "b");
    a.Match(), b.Match();
    a.Sit(), b.Sit();
    a.game.reset();
    const auto old = a.match.gameid();
    // One player has no link and the other never answers. The game must come to its end without
    // them, and b is sent home with a message while the link itself stays in order.
    all->GetHost().Advance(240);
    EXPECT_EQ(b.game->Wait(CMD_S2C_GAME_TRUSTEESHIP_QUIT).error, eDone);
    EXPECT_FALSE(b.game->error);
    a.Match();
    EXPECT_NE(a.match.gameid(), old);
}

TEST_F(TablesTest, ALinkServesTheNextTableToo) {
    struct Brief : Echo {
        // Ends the game the moment a round begins, so the timer and payment of Echo never come
        // into it. Frames are still passed on as Echo does.
        void BeginRound() override { Finish(); }
    };
    Start();
    all->GetHost().Do([&] {
        all->GetTables().Add(kType, {2, MakeStakes(1), [] { return std::make_unique<Brief>(); }});
    });
    Guest a(*this, "a"), b(*this, "b");
    a.Match(), b.Match();
    a.Sit(), b.Sit();
    all->GetHost().Advance(4);
    a.Match(0, 1);
    // The entry is written by hand because it has to go over the link that a already uses, and
    // that served the first table.
    gin::game::EnterGame enter;
    enter.set_token(a.token);
    enter.set_gameid(a.match.gameid());
    EXPECT_EQ(a.game->Ask(CMD_C2S_GAME_ENTER, enter, CMD_S2C_GAME_ENTER).error, eDone);
    b.Match(0, a.match.gameid());
    b.Sit();
    // Closing the first table must neither cut the link of a nor catch its frames. The pick below
    // has to reach b at the second table, and the quit has to be answered.
    all->GetHost().Advance(40);  // the first one closes
    a.game->Send(CMD_C2S_GAME_PICK, gin::game::LeaveTable());
    a.game->Ask(CMD_C2S_GAME_QUIT, gin::game::Quit(), CMD_S2C_GAME_QUIT);
    EXPECT_EQ(b.game->Wait(CMD_C2S_GAME_PICK).error, eDone);
    EXPECT_FALSE(b.game->error);
}

TEST_F(TablesTest, WhoHasBoughtGoldMayStay) {
    struct Brief : Echo {
        void BeginRound() override { EndRound(5); }
    };
    Start();
    all->GetHost().Do([&] {
        all->GetTables().Add(kType, {2, MakeStakes(1), [] { return std::make_unique<Brief>(); }});
    });
    Guest a(*this, "a"), b(*this, "b");
    auto pay = [&](int gold) { all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(a.role, gold)); }); };
    a.Match(), b.Match();
    a.Sit();
    // Takes the whole 50,000 after a has sat down. The round begins within 3 seconds and ends at
    // once with a pause of 5; the 700 are paid during that pause. As a is still listed for the
    // next round, the money is judged at the end of the pause.
    pay(-50'000);
    b.Sit();
    all->GetHost().Advance(3);
    pay(700);
    all->GetHost().Advance(5);
    gin::game::PrepareNextRound next;
    ASSERT_TRUE(b.game->Wait(CMD_S2C_GAME_PREPARE_NEXT_ROUND).Read(next));
    ASSERT_EQ(next.players_size(), 2);
    EXPECT_EQ(next.players(0).info().gold(), 700);
}

/// Nobody else can begin their game.
TEST_F(TablesTest, AHostWhomTheHouseSendsHomeLeavesNobodyWaiting) {
    struct Brief : Echo {
        void BeginRound() override { EndRound(5); }
    };
    // The host goes for one of two reasons: the table plays for them, or their gold is gone. Each
    // has its own message to the host, but both must close the private table and tell the guest.
    for (const bool isPoor : {false, true}) {
        SCOPED_TRACE(isPoor);
        Start();
        all->GetHost().Do([&] {
            all->GetTables().Add(kType, {2, MakeStakes(1), [] { return std::make_unique<Brief>(); }});
        });
        Guest host(*this, "host"), guest(*this, "guest");
        host.Match(0, 1);
        host.Sit();
        guest.Match(0, host.match.gameid());
        guest.Sit();
        gin::game::C2SChangeTrusteeShip away;
        away.set_state(!isPoor);
        host.game->Send(CMD_C2S_GAME_CHANGE_TRUSTEESHIP, away);
        if (isPoor) all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(host.role, -50'000)); });
        host.game->Send(CMD_C2S_GAME_PRIVATE_GAME_BEGIN, gin::game::PrivateGameBegin());
        host.game->Wait(CMD_S2C_GAME_NOTIFY_BEGIN);
        // Covers the start of the round and the pause of 5 seconds after it, since players are
        // sent home between rounds.
        all->GetHost().Advance(9);
        host.game->Wait(isPoor ? CMD_S2C_GAME_NO_ENOUGH_MONEY : CMD_S2C_GAME_TRUSTEESHIP_QUIT);
        ASSERT_EQ(guest.Match(0, host.match.gameid()), eTableClosed);
        EXPECT_EQ(guest.game->Wait(CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE).error, eDone);
    }
}

TEST_F(TablesTest, PrivateTablesTakeWhoKnowsThem) {
    Register();
    Guest host(*this, "host"), friendly(*this, "friend"), third(*this, "third"), stranger(*this, "stranger");
    ASSERT_EQ(host.Match(0, 1), eDone);
    EXPECT_FALSE(host.match.game_detail().host().empty());
    // A guest who names no game must never be put at a private table, even though it has a free
    // seat.
    ASSERT_EQ(stranger.Match(), eDone);
    EXPECT_NE(stranger.match.gameid(), host.match.gameid());
    EXPECT_EQ(friendly.Match(0, host.match.gameid()), eDone);
    EXPECT_EQ(friendly.match.gameid(), host.match.gameid());
    EXPECT_EQ(third.Match(0, host.match.gameid()), eTableFull);
    EXPECT_EQ(third.Match(0, 999), eTableClosed);
}

/// Heads or tails against the house, in a large hall: who stakes an even sum wins as much again.
class Toss : public Table {
public:
    // buyIn counts in units of the stake: 100 times 10 brings 1,000 to the table, and a stake of
    // 25 leaves 975 there. Newcomers play at once, so one who arrives in the middle of a round may
    // still stake.
    static Game Make() {
        Game game{200, {{500, 1'000'000, 10}}, [] { return std::make_unique<Toss>(); }};
        game.least = 1;
        game.buyIn = 100;
        game.newcomers = Game::ePlays;
        return game;
    }

private:
    gin::game::Statenotify GetState(bool isOpen) const {
        gin::game::Statenotify state;
        state.set_status(isOpen ? gin::game::Statenotify::GamePlayerBet : gin::game::Statenotify::GameNextRound);
        state.set_gameround(GetRound());
        return state;
    }
    // Replaces the usual greeting by one message about the state. The test reads the very next
    // frame, so anything more that was sent to an arriving guest would fail it.
    void Greet(int seat, const Frame&, bool) override {
        SendOnce(seat, CMD_S2C_GAME_BLACKRED_TURN, GetState(IsRunning()));
    }
    void TellNewcomer(int) override {}
    void TellLeft(const gin::game::LeaveTable&) override {}
    // No wait between the announcement and the round, which is why a tenth of a second is enough
    // in the test to see it open.
    double AnnounceRound() override { return 0; }
    void AnnounceNextRound() override { SendAllOnce(CMD_S2C_GAME_BLACKRED_TURN, GetState(false)); }
    // Stakes are collected for 10 seconds and then settled together. For an even sum the house
    // adds as much again, so the pot covers the double share: 40 becomes 80. An odd sum such as 25
    // stays in the pot and wins nothing. The stakes are cleared first, or those of the last round
    // would be paid again.
    void BeginRound() override {
        SendAllOnce(CMD_S2C_GAME_BLACKRED_TURN, GetState(true));
        mStakes.clear();
        After(10, [this] {
            Shares won;
            for (auto& [role, stake] : mStakes) {
                if (stake % 2) continue;
                PayFromHouse(stake);
                won[role] = 2 * stake;
            }
            PayWinners(won);
            EndRound(2);
        });
    }
    void OnFrame(int seat, const Frame& frame) override {
        gin::game::Raise raise;
        // Adds what PayIn reports and not what was asked for, so a share never rests on money that
        // was not paid. Several stakes of one player add up, and being kept by role they still
        // count when the link is lost.
        if (frame.Read(raise) && IsPlaying(seat)) mStakes[GetSeats()[seat].Role()] += PayIn(seat, raise.multiple());
    }
    void OnThought(int) override {}
    void OnTimeUp(int) override {}
    std::map<std::string, int64_t> mStakes;
};

// Registers the game when the program starts, so the test needs no Add.
const AddGame kToss(90, Toss::Make());

TEST_F(StandInTest, AGameMayGreetAnnounceAndPayInItsOwnWay) {
    all->GetHost().Do([&] { all->GetTables().mCrowd = 150; });
    Guest a(*this, "a", 90), b(*this, "b", 90);
    auto sit = [&](Guest& guest) {
        ASSERT_EQ(guest.Match(), eDone);
        guest.game = std::make_unique<Client>(port, "/game");
        gin::game::EnterGame enter;
        enter.set_token(guest.token);
        enter.set_gameid(guest.match.gameid());
        enter.set_gameinfo("");
        guest.game->Send(CMD_C2S_GAME_ENTER, enter);
    };
    auto expectState = [](Guest& guest, int status, int round) {
        gin::game::Statenotify state;
        // Takes the next frame whatever it is, unlike Wait, so the order and the absence of other
        // messages are checked too.
        const Frame frame = guest.game->Next();
        ASSERT_EQ(frame.id, CMD_S2C_GAME_BLACKRED_TURN) << "and nothing else comes";
        ASSERT_TRUE(frame.Read(state));
        EXPECT_EQ(state.status(), status);
        EXPECT_EQ(state.gameround(), round);
    };
    auto stake = [](Guest& guest, int money) {
        gin::game::Raise raise;
        raise.set_role("");
        raise.set_multiple(money);
        guest.game->Send(CMD_C2S_GAME_RAISE, raise);
    };
    auto expectMoney = [](Guest& guest, const Guest& whose, int all, int atTable) {
        gin::game::GoldCoinChange change;
        ASSERT_TRUE(guest.game->Wait(CMD_S2C_GAME_GOLD_COIN_CHANGE).Read(change));
        EXPECT_EQ(change.role(), whose.role);
        EXPECT_EQ(change.gold(), all);
        EXPECT_EQ(change.carrygold(), atTable);
    };
    auto getGold = [&](const Guest& guest) {
        int gold = 0;
        all->GetHost().Do([&] { gold = all->GetPlayers().Find(guest.role)->gold(); });
        return gold;
    };

    sit(a);
    expectState(a, 5, 0);
    all->GetHost().Advance(0.1);
    expectState(a, 9, 1);
    sit(b);
    EXPECT_EQ(b.match.gameid(), a.match.gameid()) << "in the middle of a round";
    expectState(b, 9, 1);
    // The 150 simple players and the two guests.
    all->GetHost().Do([&] { EXPECT_EQ(all->GetTables().GetTruth()[0].money.size(), 152u); });

    stake(b, 25);
    for (Guest* guest : {&a, &b}) expectMoney(*guest, b, 49'975, 975);
    stake(a, 40);
    for (Guest* guest : {&a, &b}) expectMoney(*guest, a, 49'960, 960);
    EXPECT_EQ(getGold(a), 49'960) << "the account knows at once";
    // The account holds 49,960, of which 960 lie on the table. So 49,000 can be taken and one more
    // cannot.
    all->GetHost().Do([&] {
        EXPECT_FALSE(all->GetPlayers().Pay(a.role, -49'001)) << "what lies on the table";
        EXPECT_TRUE(all->GetPlayers().Pay(a.role, -49'000));
    });
    b.game.reset();
    // The stakes are settled: a gets 80 for the 40 and goes from 960 to 1,040, while b has staked
    // an odd 25 and stays at 49,975 although the link is gone.
    all->GetHost().Advance(10);
    expectMoney(a, a, 1'040, 1'040);
    all->GetHost().Advance(2.1);
    expectState(a, 5, 1);
    expectState(a, 9, 2);
    all->GetHost().Advance(40);
    EXPECT_EQ(getGold(b), 49'975);
    a.game->Ask(CMD_C2S_GAME_QUIT, gin::game::Quit(), CMD_S2C_GAME_QUIT);
    EXPECT_EQ(getGold(a), 1'040);
    EXPECT_EQ(a.game->Ask(CMD_C2S_GAME_QUIT, gin::game::Quit(), CMD_S2C_GAME_QUIT).error, eDone) << "at no table";

    // The servers end in the middle of a round: nobody has lost anything.
    sit(a);
    all->GetHost().Advance(0.1);
    // Of the 1,040 only 1,000 go to the table, so after this stake the account shows 999 and the
    // table 959. Start cuts the round off before it is settled, and the 41 have to be back in the
    // account.
    stake(a, 41);
    expectMoney(a, a, 999, 959);
    Start();
    EXPECT_EQ(getGold(a), 1'040);
}

}  // namespace
}  // namespace cr::standin
