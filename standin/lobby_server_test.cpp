/*
 * Plays through the lobby with test clients: private tables, friends, gifts, chat, rankings,
 * notices, and a small service defined here. Guests talk to the server over their links, while the
 * tests reach into its state through the host's Do and let time pass with Advance. Most checks
 * wait for a message and compare what it says, so the order of sending and waiting is part of each
 * test. The fixture replaces real play by a table where nothing happens, which keeps results and
 * gold under the test's control.
 */
#include <set>

#include "contracts/role_compete.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"
#include "standin/stand_in_test.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// A table where nothing is played.
class Idle : public Table {
    void BeginRound() override {}
    void OnFrame(int, const Frame&) override {}
    void OnThought(int) override {}
    void OnTimeUp(int) override {}
};

// Offers one quiet game, number 2, with bets of 10 and 50, and short ways to ask, read and look
// up.
class LobbyServerTest : public StandInTest {
protected:
    LobbyServerTest() {
        all->GetHost().Do([&] {
            constexpr int kMost = 2'000'000'000;
            // Without a crowd, the tests themselves decide who matters at the tables.
            all->GetTables().mCrowd = 0;
            all->GetTables().Add(2,
                                 {3, {{100, kMost, 10}, {1000, kMost, 50}}, [] { return std::make_unique<Idle>(); }});
        });
    }
    // Uses EXPECT and not ASSERT, which can't be used in a function that returns a value. After a
    // failure the test goes on with whatever the message holds.
    template <class M>
    static M Read(const Frame& frame) {
        M message;
        EXPECT_TRUE(frame.Read(message)) << static_cast<int>(frame.id);
        return message;
    }
    template <class M>
    static M Ask(Guest& who, eMsgId id, const google::protobuf::Message& request, eMsgId answer) {
        return Read<M>(who.lobby.Ask(id, request, answer));
    }
    // Copies the player inside Do, so the test can compare the values afterwards without touching
    // the server's state. The role must exist, as the result is used unchecked.
    Players::Info Find(const std::string& role) {
        Players::Info info;
        all->GetHost().Do([&] { info = *all->GetPlayers().Find(role); });
        return info;
    }
};

// Follows a private table from the refusal for want of time, through buying it, to a player and a
// regular who come by invitation.
TEST_F(LobbyServerTest, PrivateTablesTakeTimeAndInvitations) {
    Guest host(*this, "host"), guest(*this, "guest");
    all->GetHost().Do([&] {
        auto player = *all->GetPlayers().Find(host.role);
        player.set_room_time(0);
        all->GetPlayers().Save(player);
    });
    // An id of 1 asks for a new table, which needs time left; at zero the server refuses before it
    // looks for one.
    EXPECT_EQ(host.Match(1, 1), eNoPrivateTable);
    const int gold = Find(host.role).gold();
    gin::role::BuyPrivateRoomTime buy;
    buy.set_role_id(host.role);
    // Packages 0 and 5 must be refused at no cost. The other two together take 9,000 gold and give
    // ten days.
    for (auto [package, result] : {std::pair{0, eTooPoor}, {5, eTooPoor}, {1, eDone}, {2, eDone}}) {
        buy.set_id(package);
        const auto bought = Ask<gin::role::BuyPrivateRoomTimeRet>(host, CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME, buy,
                                                                  CMD_S2C_ROLE_BUY_PRIVATE_ROOM_TIME);
        EXPECT_EQ(bought.result(), result) << package;
    }
    EXPECT_EQ(Find(host.role).gold(), gold - 9'000);
    // Ten days are 864,000 seconds. As the old time was zero, they count from now, and the second
    // package goes behind the first. The margin of 10 covers the time the test itself takes.
    EXPECT_NEAR(Find(host.role).room_time() - std::time(nullptr), 10 * 86'400, 10);
    ASSERT_EQ(host.Match(1, 1), eDone);
    ASSERT_EQ(host.Sit().error, eDone);

    const auto candidates = Ask<gin::role::PrivateGamePlayerResp>(
        host, CMD_C2S_ROLE_PRIVATE_GAME_PLAYER, gin::role::PrivateGamePlayerReq(), CMD_S2C_ROLE_PRIVATE_GAME_PLAYER);
    ASSERT_GT(candidates.list_size(), 2);
    // A real player who is in the lobby is listed ahead of the regulars.
    EXPECT_EQ(candidates.list(0).baseinfo().role(), guest.role);
    gin::role::PrivateGameInvite invite;
    invite.set_game_id(host.match.gameid());
    invite.add_friend_role_id(guest.role);
    invite.add_friend_role_id(candidates.list(1).baseinfo().role());  // a regular
    guest.lobby.Send(CMD_C2S_ROLE_PRIVATE_GAME_INVTIE, invite);       // not their table
    host.lobby.Send(CMD_C2S_ROLE_PRIVATE_GAME_INVTIE, invite);
    // The guest's own attempt was sent first. Had it been obeyed, the notice could name the guest
    // as host, which the next check would show.
    const auto invitation =
        Read<gin::role::PrivateGameInviteNotify>(guest.lobby.Wait(CMD_S2C_ROLE_RRIVATE_GAME_NOTIFY));
    EXPECT_EQ(invitation.host_info().roleid(), host.role);
    // The message carries the index of the stake: 1 stands for the bet of 50.
    EXPECT_EQ(invitation.game_detail().point2glod(), 1) << "which of the stakes";
    EXPECT_EQ(guest.Match(1, invitation.game_id()), eDone);
    EXPECT_EQ(guest.match.gameid(), host.match.gameid());
    // Regulars take a while to follow an invitation, so the host's clock has to move before one
    // sits down.
    all->GetHost().Advance(10);
    const auto newcomer = Read<gin::game::RivalEnter>(host.game->Wait(CMD_S2C_GAME_RIVAL_ENTER));
    EXPECT_EQ(newcomer.player().info().headinfo().name(), candidates.list(1).baseinfo().headinfo().name());
}

// One long evening: each part builds on the one before, from friendship and gifts to coming and
// going, chat, rankings and the tournament.
TEST_F(LobbyServerTest, PlayersMeetInTheLobby) {
    Guest a(*this, "a");
    const auto friends = Read<gin::role::RetFriendList>(a.lobby.Wait(CMD_S2C_ROLE_RET_FRIEND_LIST));
    EXPECT_GE(friends.data_size(), 5);
    auto b = std::make_unique<Guest>(*this, "b");

    // Friendship: asked for, agreed, one gift a day each, and over for both.
    gin::common::FriendRequest toB, toA;
    // A request names the other side: a sends toB, and b sends toA.
    toB.set_fid(b->role);
    toA.set_fid(a.role);
    // Must have no effect. The friendship that a hears of below comes from the second agreement,
    // after the request.
    b->lobby.Send(CMD_C2S_ROLE_GET_AGREE_ADD_FRIEND, toA);  // nobody has asked
    a.lobby.Send(CMD_C2S_ROLE_GET_RECEIVE_FRIEND_REQUESTS, toB);
    const auto ask = Read<gin::role::PushAddFriendQuery>(b->lobby.Wait(CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS));
    EXPECT_EQ(ask.role(), a.role);
    b->lobby.Send(CMD_C2S_ROLE_GET_AGREE_ADD_FRIEND, toA);
    EXPECT_EQ(Read<gin::role::RetFriendForAmInfo>(a.lobby.Wait(CMD_S2C_ROLE_RET_FRIEND_FOR_AM_INFO)).info().role(),
              b->role);
    gin::role::SendFriendGiftReq gift;
    gin::role::CollectBlessGiftReq take;
    gift.set_gifttype(7);  // a blessing
    gift.set_frole(b->role);
    take.set_frole(b->role);
    // In these answers success holds an error code, so 0 means that it worked and anything else
    // that it didn't.
    auto give = [&] {
        return Ask<gin::role::SendFriendGiftRes>(a, CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift, CMD_S2C_ROLE_SEND_FRIEND_GIFT)
            .success();
    };
    auto collect = [&] {
        return Ask<gin::role::CollectBlessGiftRes>(a, CMD_C2S_ROLE_COLLECT_BLESS_GIFT, take,
                                                   CMD_S2C_ROLE_COLLECT_BLESS_GIFT)
            .success();
    };
    EXPECT_EQ(give(), 0);
    EXPECT_NE(give(), 0) << "one a day";
    EXPECT_NE(collect(), 0) << "nothing came back yet";
    // Now b gives to a, and only then is there something to collect, once.
    gift.set_frole(a.role);
    Ask<gin::role::SendFriendGiftRes>(*b, CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift, CMD_S2C_ROLE_SEND_FRIEND_GIFT);
    EXPECT_EQ(collect(), 0);
    EXPECT_NE(collect(), 0);

    // Destroying the guest ends its links, which the friend should hear of at once; a new guest of
    // the same name is the same player again.
    b.reset();
    EXPECT_FALSE(Read<gin::role::RetFriendOnLine>(a.lobby.Wait(CMD_S2C_ROLE_RET_FRIEND_ONLINE)).success());
    b = std::make_unique<Guest>(*this, "b");
    auto news = Read<gin::role::RetFriendOnLine>(a.lobby.Wait(CMD_S2C_ROLE_RET_FRIEND_ONLINE));
    EXPECT_TRUE(news.role() == b->role && news.success());
    auto isAtTable = [&] {  // as who wants to invite is told
        a.lobby.Send(CMD_C2S_ROLE_PRIVATE_GAME_PLAYER, gin::role::PrivateGamePlayerReq());
        // Asking for players to invite also brings a fresh list of friends, in which a roomnum
        // other than zero means that the friend is at a table.
        const auto now = Read<gin::role::RetFriendList>(a.lobby.Wait(CMD_S2C_ROLE_RET_FRIEND_LIST));
        return std::ranges::find(now.data(), b->role, &gin::role::FriendList::role)->roomnum() != 0;
    };
    ASSERT_EQ(b->Match(), eDone);
    EXPECT_TRUE(isAtTable());
    // A place counts from the match on, even if nobody sat down, and giving it up must show in the
    // next list.
    all->GetHost().Do([&] { all->GetTables().CancelMatch(b->role); });
    EXPECT_FALSE(isAtTable());
    gin::role::C2SChat line;
    line.set_messagecontext("hello");
    // Any type but zero is a colored line and costs 10,000 gold, so this also needs b to be able
    // to pay.
    line.set_messagetype(2);
    b->lobby.Send(CMD_C2S_ROLE_CHAT, line);
    EXPECT_EQ(Read<gin::role::S2CChat>(a.lobby.Wait(CMD_S2C_ROLE_CHAT)).role_id(), b->role);
    b.reset();
    news = Read<gin::role::RetFriendOnLine>(a.lobby.Wait(CMD_S2C_ROLE_RET_FRIEND_ONLINE));
    EXPECT_FALSE(news.success());
    // b is away by now: ending a friendship doesn't need the other side to be here.
    a.lobby.Send(CMD_C2S_ROLE_DELETE_FRIEND_REQ, toB);
    EXPECT_EQ(Read<gin::role::RetDelFriend>(a.lobby.Wait(CMD_S2C_ROLE_DEL_FRIEND)).info().role(), toB.fid());
    Guest c(*this, "c");
    const auto history = Read<gin::role::S2CChatList>(c.lobby.Wait(CMD_S2C_ROLE_CHAT_LIST));
    // A regular's reply comes four seconds after the line at the earliest, by the host's clock, so
    // "hello" is still the last one.
    EXPECT_EQ(history.chats().rbegin()->messagecontext(), "hello");
    EXPECT_GT(history.chats(0).seasonsmalllev(), 0) << "a name has its season's color";

    // Gathers the leader of each of five rankings. At least four different names show that the
    // games don't all share one list.
    std::set<std::string> bestOfEach;
    for (int game : {0, 2, 3, 8, 10}) {
        gin::role::QueryRankData ranking;
        ranking.set_qureygametype(game);
        const auto ranks =
            Ask<gin::role::WinRateRankItem>(c, CMD_C2S_ROLE_QUERY_RANK_INFO, ranking, CMD_S2C_ROLE_QUERY_RANK_INFO);
        ASSERT_GT(ranks.winranklist_size(), 1);
        EXPECT_GE(ranks.winranklist(0).winrate(), ranks.winranklist(1).winrate());
        bestOfEach.insert(ranks.winranklist(0).playername());
    }
    EXPECT_GT(bestOfEach.size(), 3u);
    gin::role::PrixRankC2S tournament;
    tournament.set_gametype(100);
    c.lobby.Ask(CMD_C2S_ROLE_PRIX_SIGNUP, tournament, CMD_S2C_ROLE_PRIX_SIGNUP);
    const auto places = Ask<gin::role::PrixRankS2C>(c, CMD_C2S_ROLE_PRIX_RANK, tournament, CMD_S2C_ROLE_PRIX_RANK);
    EXPECT_EQ(places.myrank().role(), c.role);
    // Ranks count from 1 and the list from 0, hence the step back by one.
    EXPECT_EQ(places.toprank(places.myrank().rankno() - 1).role(), c.role);
}

// Whatever can be collected is collected twice, and the second time must bring nothing.
TEST_F(LobbyServerTest, GiftsAreGivenOnce) {
    Guest a(*this, "a");
    const int gold = Find(a.role).gold();
    gin::role::GetColloeRewad mail;
    mail.set_mailid(1);
    // The same letter is asked for twice, and its 500 gold arrive once.
    for (bool first : {true, false}) {
        const auto got =
            Ask<gin::role::RetColloeRewad>(a, CMD_C2S_ROLE_GET_DOLLOE_REWAD, mail, CMD_S2C_ROLE_RET_DOLLOE_REWAD);
        EXPECT_EQ(got.success(), first);
    }
    EXPECT_EQ(Find(a.role).gold(), gold + 500);

    // The rest of the box, together; then a friend's gold, which is answered in kind.
    const auto empty = gin::common::EmptyMessage();
    auto collectAll = [&] {
        return Ask<gin::role::RetClickCoreward>(a, CMD_C2S_ROLE_GET_CLICK_COREWARD, empty,
                                                CMD_S2C_ROLE_RET_CLICK_COREWARD);
    };
    const auto before = Find(a.role);
    // Hides the fixture's member of the same name from here on, which is why the server is reached
    // through this->all below.
    const auto all = collectAll();
    // The box must hold all three kinds, or the comparisons below would pass with nothing gained.
    EXPECT_TRUE(all.success() && all.chipreward() && all.gemreward() && all.seasonscore());
    const auto after = Find(a.role);
    EXPECT_EQ(after.gold(), before.gold() + all.chipreward());
    EXPECT_EQ(after.gem(), before.gem() + all.gemreward());
    EXPECT_EQ(after.annexs().seanson().score(), before.annexs().seanson().score() + all.seasonscore());
    // The box is empty after the first time, which is answered as a failure.
    EXPECT_FALSE(collectAll().success());
    gin::role::SendFriendGiftReq gift;
    gift.set_frole("900001");
    for (bool first : {true, false}) {
        const auto sent =
            Ask<gin::role::SendFriendGiftRes>(a, CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift, CMD_S2C_ROLE_SEND_FRIEND_GIFT);
        EXPECT_EQ(sent.success() == 0, first);
    }
    // The friend's gift in return takes some time to arrive; its 500 gold are then the whole
    // content of the box.
    this->all->GetHost().Advance(10);
    EXPECT_EQ(collectAll().chipreward(), 500);
}

TEST_F(LobbyServerTest, FacesAreBoughtOnce) {
    Guest a(*this, "a");
    const auto gems = Find(a.role).gem();
    ASSERT_GE(gems, 100);
    gin::role::BuyOneEmoji one;
    // Face 9 is not for sale, and face 1 can be bought once. Just one of the three requests may
    // cost anything, which the sum of 100 gems confirms.
    for (auto [face, isSold] : {std::pair{9, false}, {1, true}, {1, false}}) {
        one.set_num(face);
        const auto bought =
            Ask<gin::common::RetBoolMsg>(a, CMD_C2S_ROLE_BUY_ONE_EMOJI, one, CMD_S2C_ROLE_RET_SHOPING_EMOJI_TYPE);
        EXPECT_EQ(bought.success(), isSold) << face;
    }
    EXPECT_EQ(Find(a.role).gem(), gems - 100);
    // Logs the same player in again: the face must be in what the server sends on arrival, not
    // only in the memory of the first client.
    Guest again(*this, "a");
    EXPECT_EQ(Read<gin::role::RetRoleEmojiInfo>(again.lobby.Wait(CMD_S2C_ROLE_RET_ROLE_EMOJI_INFO)).data_size(), 1);
}

/// Nobody sits there all day, and who is away doesn't come when invited.
TEST_F(LobbyServerTest, RegularsComeAndGo) {
    Guest a(*this, "a");
    std::map<std::string, std::string> seen;
    // Each step of 80 seconds must bring at least one piece of news, or the wait fails.
    for (int i = 0; i < 6; ++i) {
        all->GetHost().Advance(80);
        const auto news = Read<gin::role::RetFriendOnLine>(a.lobby.Wait(CMD_S2C_ROLE_RET_FRIEND_ONLINE));
        // Collects the moves of each regular in order, so "-+" is one who left and came back.
        seen[news.role()] += news.success() ? '+' : '-';
    }
    EXPECT_GE(seen.size(), 3u);
    // Everyone is here at the start, so the first move of each has to be a departure.
    for (auto& [role, moves] : seen) EXPECT_TRUE(moves.starts_with("-")) << role << moves;
}

TEST_F(LobbyServerTest, AlsoPublicTablesHaveRoomForFriends) {
    Guest a(*this, "a"), b(*this, "b");
    ASSERT_EQ(a.Match(), eDone);
    a.Sit();
    gin::role::PrivateGameInvite invite;
    invite.set_game_id(a.match.gameid());
    invite.add_friend_role_id(b.role);
    a.lobby.Send(CMD_C2S_ROLE_PRIVATE_GAME_INVTIE, invite);
    const auto invitation = Read<gin::role::PrivateGameInviteNotify>(b.lobby.Wait(CMD_S2C_ROLE_RRIVATE_GAME_NOTIFY));
    // A public table has no host, and the invitation says so with an empty name.
    EXPECT_EQ(invitation.game_detail().host(), "");
    // The id leads the friend to this very table, although it isn't private.
    EXPECT_EQ(b.Match(0, invitation.game_id()), eDone);
    EXPECT_EQ(b.match.gameid(), a.match.gameid());
}

// The notice is split at the '|' into title and text and is kept for b, who logs in after it was
// sent. A marquee line goes just to those who are here.
TEST_F(LobbyServerTest, NoticesReachAlsoThoseWhoComeLater) {
    Guest a(*this, "a");
    EXPECT_EQ(all->Control("notice Tonight|Free drinks"), "ok");
    EXPECT_EQ(all->Control("marquee Hello"), "ok");
    EXPECT_EQ(Read<gin::role::AnnouncementItem>(a.lobby.Wait(CMD_S2C_RET_ANNOUNCEMENT)).body(), "Free drinks");
    EXPECT_EQ(Read<gin::role::BroadTopMessage>(a.lobby.Wait(CMD_S2C_ROLE_BROAD_TOP_MESSAGE)).message(), "Hello");
    Guest b(*this, "b");
    EXPECT_EQ(Read<gin::role::AnnouncementItem>(b.lobby.Wait(CMD_S2C_RET_ANNOUNCEMENT)).title(), "Tonight");
}

// What Diary keeps for a player: the number of log-ins, and a line for each game.
struct Visits {
    int count = 0;
    std::vector<std::string> games;
};
// Makes the struct readable from JSON and writable to it. Members that the JSON lacks keep the
// values of a new Visits.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Visits, count, games)

/// Counts what a player does, and answers with it.
class Diary : public LobbyService {
public:
    explicit Diary(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::common::EmptyMessage, gin::role::BroadTopMessage>(
            kAsk, kAnswer, [this](auto& role, auto&, auto& answer) {
                const Visits visits = mVisits.Get(role);
                answer.set_times(visits.count);
                answer.set_message(visits.games.empty() ? "" : visits.games.back());
                // The error is the test's sign for no games yet. The first game turns it into
                // eDone.
                return visits.games.empty() ? eNotAllowed : eDone;
            });
    }
    void Prepare(const std::string& role) override {
        Visits visits = mVisits.Get(role);
        ++visits.count;
        mVisits.Set(role, visits);
    }
    void OnPlayed(const std::string& role, const LobbyServer::Played& game) override {
        Visits visits = mVisits.Get(role);
        // A won game of type 2 for 30 is written as "2+30".
        visits.games.push_back(fmt::format("{}{}{}", game.gameType, game.hasWon ? "+" : "-", game.money));
        mVisits.Set(role, visits);
    }
    // As clients send no such id, this handler can't take the place of one that a real service has
    // registered.
    static constexpr eMsgId kAsk = CMD_S2C_ROLE_BROAD_TOP_MESSAGE, kAnswer = kAsk;  // no client asks for it

private:
    Kept<Visits> mVisits{mLobby, "diary"};
};

// Registers before any test runs, so every server in this test program has a diary.
const AddLobbyService<Diary> kDiary;

TEST_F(LobbyServerTest, AServiceIsOneFileAndRemembersPlayers) {
    // A table whose round ends as soon as it begins, with one win counted for whoever has the
    // first seat.
    struct Short : Idle {
        void BeginRound() override {
            CountGame(GetSeats()[0].Role(), true, 30);
            Finish();
        }
    };
    all->GetHost().Do([&] { all->GetTables().Add(2, {2, MakeStakes(1), [] { return std::make_unique<Short>(); }}); });
    auto ask = [](Guest& who) { return who.lobby.Ask(Diary::kAsk, gin::common::EmptyMessage(), Diary::kAnswer); };
    {
        Guest a(*this, "a"), b(*this, "b");
        // a has logged in but not played, so the list is empty.
        EXPECT_EQ(ask(a).error, eNotAllowed);
        a.Match(), b.Match();
        a.Sit(), b.Sit();
        // Gives the table time to begin its round, which also ends it.
        all->GetHost().Advance(4);
        EXPECT_EQ(Read<gin::role::BroadTopMessage>(ask(a)).message(), "2+30");
    }
    // The guests are gone by now. What the diary says afterwards must come from what was kept, not
    // from their links.
    Start();
    Guest a(*this, "a");
    const auto diary = Read<gin::role::BroadTopMessage>(ask(a));
    // One log-in before Start and one after it: the count went on and didn't begin anew.
    EXPECT_EQ(diary.times(), 2);
    EXPECT_EQ(diary.message(), "2+30");
    // JSON that breaks off in the middle. Reading it must give an empty diary, which shows as the
    // error for no games.
    all->GetHost().Do([&] { all->GetPlayers().SetNote(a.role, "diary", "[1, 2"); });
    EXPECT_EQ(ask(a).error, eNotAllowed) << "damaged: like new";
}

}  // namespace
}  // namespace cr::standin
