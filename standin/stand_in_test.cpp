/*
 * Plays the client against all servers, from log-in over the lobby to a table, and checks what it
 * is told. Most tests run the servers in their own process through the fixture, which lets them
 * turn the clock, give commands and start again on the same accounts. The others start the servers
 * as a program of its own and end one side or the other by a signal, to see that money is given
 * back and no process stays behind.
 */
#include "standin/stand_in_test.h"

#include <sys/resource.h>

#include <nlohmann/json.hpp>
#include <set>

#include "contracts/role_compete.pb.h"

namespace cr::standin {
namespace {

TEST_F(StandInTest, FromAccountToLobbyAndKeptBetweenRuns) {
    EXPECT_EQ(Get(LoginServer::kPath, "2").body, "ok");
    const auto login = LogIn("phone");
    EXPECT_EQ(login.area().ip(), "127.0.0.1");
    EXPECT_EQ(login.area().port(), port);
    EXPECT_EQ(LogIn("phone").id(), login.id());
    EXPECT_NE(LogIn("phone", 1).id(), login.id()) << "another kind of account";

    const auto player = GetPlayer("phone");
    EXPECT_EQ(player.roleid(), login.id());
    EXPECT_GT(player.gold(), 0);
    EXPECT_NEAR(player.lastlogintime(), std::time(nullptr), 600);
    // Takes all the gold and adds 5 gems. Start then builds new servers on the same file, so the
    // values checked after it must have been written there.
    all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(login.id(), -player.gold(), 5)); });
    Start();
    EXPECT_EQ(GetPlayer("phone").gold(), 0);
    EXPECT_EQ(GetPlayer("phone").gem(), player.gem() + 5);
    Client later(port, "/logic");
    EXPECT_EQ(EnterLobby(later, login.token()).error, eDone) << "clients keep their tokens";
}

TEST_F(StandInTest, AGuestWhoSignsInWithFacebookKeepsEverythingAndIsPaidOnce) {
    // Type 0 is the guest's account and 2 the Facebook one. The device is what connects the two.
    auto signIn = [&](const char* account, int type, const char* device) {
        gin::account::Login login;
        login.set_account(account);
        login.set_logintype(type);
        login.set_deviceid(device);
        gin::account::LoginRsp answer;
        EXPECT_TRUE(Decode(Post(LoginServer::kPath, *Encode(login)).body, answer));
        return answer.id();
    };
    auto getGold = [&](const std::string& role) {
        int gold = 0;
        all->GetHost().Do([&] { gold = all->GetPlayers().Find(role)->gold(); });
        return gold;
    };
    const std::string guest = signIn("phone", 0, "phone");
    const int gold = getGold(guest);
    // The second pass signs in just as the first did and must find the same gold: the 10,000 are
    // paid once.
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(signIn("me", 2, "phone"), guest);
        EXPECT_EQ(signIn("me", 2, "new phone"), guest);
        EXPECT_EQ(signIn("phone", 0, "phone"), guest);
        EXPECT_EQ(getGold(guest), gold + 10'000);
    }
    EXPECT_NE(signIn("my sister", 2, "phone"), guest) << "somebody else's account stays theirs";
}

TEST_F(StandInTest, LobbyAnswersOnlyWhoIsLoggedIn) {
    using enum eMsgId;
    const gin::common::EmptyMessage nothing;
    gin::common::KeepAlive beat;
    beat.set_client_utc_time(5);
    Client client(port, "/logic");
    // Sent before the log-in. It must not end the link, as the same client logs in further down.
    client.Send(CMD_C2S_ROLE_KEEPALIVE, beat, 1);
    EXPECT_EQ(EnterLobby(client, "made up").error, eNotAllowed);
    client.Send(CMD_C2S_ROLE_KEEPALIVE, beat, 2);
    const auto token = LogIn("phone").token();
    EXPECT_EQ(EnterLobby(client, token).error, eDone);
    // The sessions from here on are those of a client that was in the background.
    Frame answer = client.Ask(CMD_C2S_ROLE_KEEPALIVE, beat, CMD_S2C_ROLE_KEEPALIVE, 4200000001);
    // Above 2,147,483,647, so a session that went through a signed 32-bit number would not come
    // back the same.
    EXPECT_EQ(answer.session, 4200000001);
    gin::common::GameEnv clock;
    answer = client.Ask(CMD_C2S_GAME_ENV, nothing, CMD_S2C_GAME_ENV);
    ASSERT_TRUE(answer.Read(clock));
    EXPECT_NEAR(clock.servetime() / 1000, std::time(nullptr), 5);

    Client other(port, "/logic");
    EXPECT_EQ(EnterLobby(other, token).error, eDone);
    EXPECT_EQ(client.Wait(CMD_S2C_ROLE_LOGIN).error, eLoggedInElsewhere);
    // No real frame has this id, so this reads on until the link has ended.
    client.Wait(None);
    EXPECT_TRUE(client.error) << "one link for each player";
}

/// Days pass for all servers at once.
TEST_F(StandInTest, WhatIsDatedFollowsTheClockThatATestTurns) {
    const auto lastMonth = LogIn("phone").token();
    constexpr int kDay = 86'400;
    all->GetHost().Advance(40 * kDay);
    // The checks against now below are exact, which needs a clock that stands still between two
    // calls of Advance.
    const int64_t now = all->GetHost().GetDate();
    EXPECT_NEAR(now, std::time(nullptr) + 40 * kDay, 60);

    Client client(port, "/logic");
    EXPECT_EQ(EnterLobby(client, lastMonth).error, eNotAllowed) << "its time is over";
    gin::role::LoginRsp here;
    ASSERT_TRUE(EnterLobby(client, LogIn("new phone").token()).Read(here));
    EXPECT_EQ(here.playeinfo().lastlogintime(), now);
    EXPECT_EQ(here.playeinfo().room_time(), now + kDay) << "time for private tables";
    gin::role::PrixState tournament;
    ASSERT_TRUE(client.Wait(eMsgId::CMD_S2C_ROLE_PRIX_STATE).Read(tournament));
    EXPECT_GE(tournament.endsec(), now);
    gin::role::RetTopToday best;
    ASSERT_TRUE(
        client.Ask(eMsgId::CMD_C2S_ROLE_GET_TOP_TODAY, gin::role::GetTopToday(), eMsgId::CMD_S2C_ROLE_RET_TOP_TODAY)
            .Read(best));
    // The seconds left of the day in UTC: 80,000 seconds after midnight it is 6,400.
    EXPECT_EQ(best.times(), kDay - now % kDay) << "until tomorrow";
}

TEST_F(StandInTest, ServesThePublishedRelease) {
    // The servers are running already, so the release has to be found although its folder is made
    // after their start.
    std::filesystem::create_directory(folder / "release");
    auto write = [&](const char* name, const char* text) { std::ofstream(folder / name) << text; };
    write("release/version_1.txt", R"({"mBigVerionNum": 3, "mVersionNum": "v.4.5.6"})");
    // Lies beside the release folder, where no name asked for may lead. %2e%2e is ".." in percent
    // encoding, and "" and "." mean the folder itself.
    write("secret", "secret");
    const std::string path = ContentServer::kPath;
    EXPECT_THAT(Get(path + "version_1.txt").body, testing::HasSubstr("v.4.5.6"));
    for (const char* name : {"none", "", "..", "../secret", "%2e%2e/secret", "."})
        EXPECT_EQ(Get(path + name).status, 404) << name;

    Client client(port, "/logic");
    EnterLobby(client, LogIn("phone").token());
    gin::role::ResUpdate update;
    ASSERT_TRUE(client.Wait(eMsgId::CMD_S2C_ROLE_RES_UPDATE).Read(update));
    // The 3 is mBigVerionNum, and 5 and 6 are the last two parts of v.4.5.6.
    EXPECT_THAT(update.verlist(), testing::ElementsAre(3, 5, 6, 0));
}

TEST_F(StandInTest, BehavesAsTold) {
    Client client(port, "/logic");
    const auto token = LogIn("phone").token();
    EnterLobby(client, token);
    auto tell = [&](const char* line) { return Post("/control", line).body; };

    EXPECT_EQ(tell("refuse 60 SERVER_ERROR_162"), "ok\n");
    auto login = LogIn("phone");
    EXPECT_TRUE(login.states() == 1 && login.messages() == "SERVER_ERROR_162" && login.retrytime() == 60);
    EXPECT_EQ(login.token(), "");

    EXPECT_EQ(tell("maintenance 5 Back at noon."), "ok\n");
    EXPECT_EQ(LogIn("phone").states(), 4);
    // This client entered before the command, so it is told why before its link ends.
    const Frame closing = client.Wait(eMsgId::CMD_S2C_LOBBY_MAINTENANCE);
    gin::game::MaintenanceInfo why;
    EXPECT_TRUE(closing.error == eMaintenance && closing.Read(why));
    EXPECT_EQ(why.maintenancemsg(), "Back at noon.");
    client.Wait(eMsgId::None);
    EXPECT_TRUE(client.error) << "the lobby closes";
    Client again(port, "/logic");
    // Only the log-in is refused. The link stays, and the same client gets in after open.
    EXPECT_EQ(EnterLobby(again, token).error, eMaintenance);
    EXPECT_THAT(Get(std::string(ContentServer::kPath) + "servermaintain.txt").body,
                testing::HasSubstr("Back at noon."));

    EXPECT_EQ(tell("open"), "ok\n");
    EXPECT_EQ(EnterLobby(again, token).error, eDone);
    // Once, with error 29, which EnterLobby then finds in the answer to its log-in.
    EXPECT_EQ(tell("spoil 12290 refuse 1 29"), "ok\n");
    EXPECT_EQ(EnterLobby(again, token).error, 29);
    // With -1 the fault does not wear off, so the 200 further down is the work of open.
    EXPECT_EQ(tell("spoil /loginsvr refuse -1"), "ok\n");
    EXPECT_EQ(Get(LoginServer::kPath, "2").status, 503);
    EXPECT_EQ(tell("open"), "ok\n");
    EXPECT_EQ(Get(LoginServer::kPath, "2").status, 200);
    // Each fails in its own way: no command, an unknown one, words missing, an unknown HOW, a WHAT
    // that is neither link, number nor path, and seconds that are no number.
    for (const char* wrong : {"", "sleep", "spoil", "spoil link softly", "spoil none drop", "refuse soon"})
        EXPECT_TRUE(tell(wrong).starts_with("no: ")) << wrong;
    // What the servers and the lobby's services understand, with what each word takes.
    for (const char* question : {"help", "sleep"})
        EXPECT_THAT(tell(question),
                    testing::AllOf(testing::HasSubstr("luck [ROUNDS [ROLE]]"), testing::HasSubstr("tournament PHASE")));
    EXPECT_THAT(tell("tournament soon"), testing::HasSubstr("sign-up, game or award"));
    EXPECT_EQ(tell("drop"), "ok\n");
    again.Wait(eMsgId::None);
    EXPECT_TRUE(again.error);
}

TEST_F(StandInTest, AWinThatCannotBeWrittenDownIsNotShown) {
    using enum eMsgId;
    Guest winner(*this, "winner", 3), loser(*this, "loser", 3);
    // No simple player may take a seat, so the two guests meet at one table.
    all->Control("crowd 0");
    winner.Match(), loser.Match();
    winner.Sit(), loser.Sit();
    all->GetHost().Advance(5);
    // Waiting for this message makes sure that the entry was paid before writing becomes
    // impossible, so that it is the win that fails.
    winner.Gold();  // the entry is paid

    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // With a soft limit of 0 no file can grow. The hard limit stays as it was, so that the soft
    // one can be raised again afterwards.
    const rlimit full{0, before.rlim_max};
    // By default this signal would end the test itself. Ignored, it leaves the write to fail with
    // an error.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    loser.game->Send(CMD_C2S_GAME_QUIT, gin::common::EmptyMessage());
    Frame last;
    // Stops at whichever comes first, so a game over that was shown before the maintenance would
    // be caught here and fail the check below.
    while (!winner.game->error && last.id != CMD_S2C_GAME_GIN_GAMEOVER && last.id != CMD_S2C_GAME_MAINTENANCE)
        last = winner.game->Next();
    const Frame after = last.id == CMD_S2C_GAME_MAINTENANCE ? winner.game->Next() : last;
    const bool opens = StandIn({.players = folder / "other.db"}).IsOk();
    // Put back before the first check, so that the test's own output can be written to a file
    // again.
    setrlimit(RLIMIT_FSIZE, &before);

    gin::game::MaintenanceInfo why;
    ASSERT_TRUE(last.id == CMD_S2C_GAME_MAINTENANCE && last.Read(why));
    EXPECT_EQ(why.maintenancemsg(), "TIPS_NO_ROOM");
    EXPECT_EQ(after.id, None);
    EXPECT_EQ(LogIn("winner").messages(), "TIPS_NO_ROOM");
    Client again(port, "/logic");
    EXPECT_EQ(EnterLobby(again, winner.token).error, eMaintenance);
    EXPECT_FALSE(opens) << "nor do the servers start there";
}

/// As ./play starts it, several times on the same accounts, each time ended in the middle of a round.
TEST_F(StandInTest, EachStartDealsAnewAndEachEndGivesTheEntryBack) {
    const int gold = GetPlayer("guest").gold();
    std::string seed;
    // Starts the program, plays until cards are dealt, ends it and returns the guest's cards. A
    // signal of 0 stands for ending the program that the servers run, and not the servers.
    auto play = [&](int signal, const std::string& options) {
        SCOPED_TRACE(signal);
        // The fixture's servers must let go of players.db before the program opens it.
        all.reset();
        // The shell prints its parent, which is the servers, then itself and the address. Each
        // exec keeps the process number, so the numbers printed stay those to kill, and pclose
        // gives the servers' own status. A started program inherits ignored signals, hence
        // --default-signal.
        FILE* out = popen(fmt::format("exec env --default-signal {} --players {} {} -- sh -c "
                                      "'echo $PPID $$ $1; exec sleep 1000' 2>&1",
                                      STANDIN, folder / "players.db", options)
                              .c_str(),
                          "r");
        char line[200] = "";
        int servers = 0, program = 0;
        // Log lines may come before the wanted one, and the seed is taken from them: its prefix is
        // 14 characters long. The scan also sets the fixture's port, so Post and Guest now speak
        // with the started program.
        while (fgets(line, sizeof line, out) &&
               std::sscanf(line, "%d %d 127.0.0.1:%hu", &servers, &program, &port) != 3)
            if (std::string_view(line).starts_with("standin: seed ")) seed = std::to_string(std::atoll(line + 14));
        std::string deal;
        if (program) {
            // The test cannot turn the clock of another process, so the tables are made quicker
            // instead.
            Post("/control", "pace 20");
            Guest guest(*this, "guest", 3);
            guest.Match(), guest.Sit();
            EXPECT_LT(guest.Gold(), gold);
            deal = nlohmann::json::parse(Post("/control", "tables").body)[0]["cards"][guest.role].dump();
            signal ? kill(servers, signal) : kill(program, SIGTERM);
        }
        // SIGKILL cannot be caught. After the other signals the servers must end by a normal exit.
        EXPECT_EQ(WIFEXITED(pclose(out)), signal != SIGKILL);
        Start();
        EXPECT_EQ(GetPlayer("guest").gold(), gold);
        return deal;
    };
    std::set<std::string> deals;
    // Five ends and no seed given, so five different deals are expected. The run after them takes
    // the last seed logged and must deal one of these again.
    for (int signal : {0, SIGHUP, SIGINT, SIGTERM, SIGKILL}) deals.insert(play(signal, ""));
    EXPECT_EQ(deals.size(), 5u);
    EXPECT_TRUE(deals.contains(play(0, "--seed " + seed))) << "the seed that was logged";
}

/// Whichever is killed, nothing is left. A program's end closes its side of the pipe.
TEST(Program, EndsWithTheServersAndTheyWithIt) {
    // The script stands between single quotes and so must not contain one.
    auto run = [](const std::string& script) {
        return popen((std::string("exec " STANDIN " -- sh -c '") + script + "'").c_str(), "r");
    };
    FILE* out = run("echo $*; kill -9 $$");
    char line[100] = "";
    EXPECT_TRUE(fgets(line, sizeof line, out));
    EXPECT_TRUE(std::string_view(line).starts_with("127.0.0.1:")) << line;
    // A program that died by a signal is reported as shells do it: 128 + 9 = 137.
    EXPECT_EQ(WEXITSTATUS(pclose(out)), 128 + SIGKILL);

    out = run("echo $PPID; exec sleep 1000");
    ASSERT_TRUE(fgets(line, sizeof line, out));
    kill(std::atoi(line), SIGKILL);
    // Reading ends only when nobody holds the pipe's other side, so the sleep must be gone too.
    EXPECT_FALSE(fgets(line, sizeof line, out));
    pclose(out);
}

}  // namespace
}  // namespace cr::standin
