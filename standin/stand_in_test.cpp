#include "standin/stand_in.h"

#include <gmock/gmock.h>

#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <filesystem>
#include <fstream>

#include "contracts/account.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"

namespace cr::standin {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

class Folder {
public:
    Folder() {
        std::string name = (std::filesystem::temp_directory_path() / "standin.XXXXXX").string();
        mPath = mkdtemp(name.data());
    }
    ~Folder() { std::filesystem::remove_all(mPath); }
    std::string operator/(const char* name) const { return mPath + "/" + name; }

private:
    std::string mPath;
};

/// A client's link. It reads in order and skips what it does not wait for.
struct Client {
    Client(uint16_t port, const char* path) {
        beast::get_lowest_layer(web).connect({asio::ip::address_v4::loopback(), port});
        web.binary(true);
        web.handshake("localhost", path, error);
    }
    void Send(eMsgId id, const google::protobuf::Message& message, uint32_t session = 1) {
        web.write(asio::buffer(MakeFrame(id, *Encode(message), session)));
    }
    /// The next frame of that id; none when the link ends first.
    Frame Wait(eMsgId id) {
        for (;;) {
            beast::flat_buffer b;
            web.read(b, error);
            const std::string bytes = beast::buffers_to_string(b.data());
            if (error || bytes.size() < 12) return {};
            auto at = [&](int i) { return static_cast<uint32_t>(static_cast<uint8_t>(bytes[i])); };
            if ((at(0) << 8 | at(1)) != static_cast<uint32_t>(id)) continue;
            return {id, at(8) << 24 | at(9) << 16 | at(10) << 8 | at(11), static_cast<uint16_t>(at(6) << 8 | at(7)),
                    bytes.substr(12)};
        }
    }
    Frame Ask(eMsgId id, const google::protobuf::Message& message, eMsgId answer, uint32_t session = 1) {
        Send(id, message, session);
        return Wait(answer);
    }
    asio::io_context io;
    beast::websocket::stream<tcp::socket> web{io};
    boost::system::error_code error;
};

class StandInTest : public testing::Test {
protected:
    StandInTest() { Start(); }
    void Start(uint64_t seed = 1) {
        all.reset();
        all = std::make_unique<StandIn>(
            StandIn::Settings{folder / "players.db", folder / "release", seed, Host::eByHand});
        port = all->Listen();
        ASSERT_TRUE(all->IsOk() && port);
    }

    http::response<http::string_body> Http(http::verb verb, const std::string& target, const std::string& body = "",
                                           const char* cmd = "1") {
        asio::io_context io;
        tcp::socket socket(io);
        socket.connect({asio::ip::address_v4::loopback(), port});
        http::request<http::string_body> ask(verb, target, 11, body);
        ask.set("cmd", cmd);
        ask.set("sessionID", "7");
        ask.prepare_payload();
        http::write(socket, ask);
        beast::flat_buffer buffer;
        http::response<http::string_body> answer;
        http::read(socket, buffer, answer);
        return answer;
    }
    gin::account::LoginRsp LogIn(const std::string& account, int type = 0) {
        gin::account::Login login;
        login.set_account(account);
        login.set_logintype(type);
        const auto answer = Http(http::verb::post, LoginServer::kPath, *Encode(login));
        EXPECT_EQ(answer["AppCode"], "0");
        EXPECT_EQ(answer["session"], "7");
        gin::account::LoginRsp rsp;
        EXPECT_TRUE(!answer.body().empty() && Decode(answer.body(), rsp));
        return rsp;
    }
    Frame EnterLobby(Client& client, const std::string& token) {
        gin::role::Login login;
        login.set_token(token);
        login.set_logintype(0);
        return client.Ask(eMsgId::CMD_C2S_ROLE_LOGIN, login, eMsgId::CMD_S2C_ROLE_LOGIN, 9);
    }
    gin::common::PlayerInfo GetPlayer(const std::string& account) {
        Client client(port, "/logic");
        gin::role::LoginRsp rsp;
        const Frame answer = EnterLobby(client, LogIn(account).token());
        EXPECT_TRUE(answer.error == 0 && answer.session == 9 && answer.Read(rsp));
        return rsp.playeinfo();
    }

    Folder folder;
    std::unique_ptr<StandIn> all;
    uint16_t port = 0;
};

TEST_F(StandInTest, FromAccountToLobbyAndKeptBetweenRuns) {
    EXPECT_EQ(Http(http::verb::get, LoginServer::kPath, "", "2").body(), "ok");
    const auto login = LogIn("phone");
    EXPECT_EQ(login.area().ip(), "127.0.0.1");
    EXPECT_EQ(login.area().port(), port);
    EXPECT_EQ(LogIn("phone").id(), login.id());
    EXPECT_NE(LogIn("phone", 1).id(), login.id()) << "another kind of account";

    const auto player = GetPlayer("phone");
    EXPECT_EQ(player.roleid(), login.id());
    EXPECT_GT(player.gold(), 0);
    EXPECT_NEAR(player.lastlogintime(), std::time(nullptr), 5);
    all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(login.id(), -player.gold(), 5)); });
    Start();
    EXPECT_EQ(GetPlayer("phone").gold(), 0);
    EXPECT_EQ(GetPlayer("phone").gem(), player.gem() + 5);
    Client later(port, "/logic");
    EXPECT_EQ(EnterLobby(later, login.token()).error, eDone) << "clients keep their tokens";
}

TEST_F(StandInTest, LobbyAnswersOnlyWhoIsLoggedIn) {
    using enum eMsgId;
    const gin::common::EmptyMessage nothing;
    gin::common::KeepAlive beat;
    beat.set_client_utc_time(5);
    Client client(port, "/logic");
    client.Send(CMD_C2S_ROLE_KEEPALIVE, beat, 1);
    EXPECT_EQ(EnterLobby(client, "made up").error, eNotAllowed);
    client.Send(CMD_C2S_ROLE_KEEPALIVE, beat, 2);
    const auto token = LogIn("phone").token();
    EXPECT_EQ(EnterLobby(client, token).error, eDone);
    // The sessions from here on are those of a client that was in the background.
    Frame answer = client.Ask(CMD_C2S_ROLE_KEEPALIVE, beat, CMD_S2C_ROLE_KEEPALIVE, 4200000001);
    EXPECT_EQ(answer.session, 4200000001);
    gin::common::GameEnv clock;
    answer = client.Ask(CMD_C2S_GAME_ENV, nothing, CMD_S2C_GAME_ENV);
    ASSERT_TRUE(answer.Read(clock));
    EXPECT_NEAR(clock.servetime(), std::time(nullptr), 5);

    Client other(port, "/logic");
    EXPECT_EQ(EnterLobby(other, token).error, eDone);
    EXPECT_EQ(client.Wait(CMD_S2C_ROLE_LOGIN).error, eLoggedInElsewhere);
    client.Wait(None);
    EXPECT_TRUE(client.error) << "one link for each player";
}

TEST_F(StandInTest, ServesThePublishedRelease) {
    std::filesystem::create_directory(folder / "release");
    auto write = [&](const char* name, const char* text) { std::ofstream(folder / name) << text; };
    write("release/version_1.txt", R"({"mBigVerionNum": 3, "mVersionNum": "v.4.5.6"})");
    write("secret", "secret");
    const std::string path = ContentServer::kPath;
    EXPECT_THAT(Http(http::verb::get, path + "version_1.txt").body(), testing::HasSubstr("v.4.5.6"));
    for (const char* name : {"none", "", "..", "../secret", "%2e%2e/secret", "."})
        EXPECT_EQ(Http(http::verb::get, path + name).result_int(), 404u) << name;

    Client client(port, "/logic");
    EnterLobby(client, LogIn("phone").token());
    gin::role::ResUpdate update;
    ASSERT_TRUE(client.Wait(eMsgId::CMD_S2C_ROLE_RES_UPDATE).Read(update));
    EXPECT_THAT(update.verlist(), testing::ElementsAre(3, 5, 6, 0));
}

TEST_F(StandInTest, BehavesAsTold) {
    Client client(port, "/logic");
    const auto token = LogIn("phone").token();
    EnterLobby(client, token);
    auto tell = [&](const char* line) { return Http(http::verb::post, "/control", line).body(); };

    EXPECT_EQ(tell("refuse 60 SERVER_ERROR_162"), "ok\n");
    auto login = LogIn("phone");
    EXPECT_TRUE(login.states() == 1 && login.messages() == "SERVER_ERROR_162" && login.retrytime() == 60);
    EXPECT_EQ(login.token(), "");

    EXPECT_EQ(tell("maintenance 5 Back at noon."), "ok\n");
    EXPECT_EQ(LogIn("phone").states(), 4);
    EXPECT_EQ(client.Wait(eMsgId::CMD_S2C_LOBBY_MAINTENANCE).error, eMaintenance);
    EXPECT_EQ(EnterLobby(client, token).error, eMaintenance);
    EXPECT_THAT(Http(http::verb::get, std::string(ContentServer::kPath) + "servermaintain.txt").body(),
                testing::HasSubstr("Back at noon."));

    EXPECT_EQ(tell("open"), "ok\n");
    EXPECT_EQ(EnterLobby(client, token).error, eDone);
    EXPECT_EQ(tell("spoil 12290 refuse 1 29"), "ok\n");
    EXPECT_EQ(EnterLobby(client, token).error, 29);
    EXPECT_EQ(tell("spoil /loginsvr refuse -1"), "ok\n");
    EXPECT_EQ(Http(http::verb::get, LoginServer::kPath, "", "2").result_int(), 503u);
    EXPECT_EQ(tell("open"), "ok\n");
    EXPECT_EQ(Http(http::verb::get, LoginServer::kPath, "", "2").result_int(), 200u);
    for (const char* wrong : {"", "sleep", "spoil", "spoil link softly", "spoil none drop", "refuse soon"})
        EXPECT_TRUE(tell(wrong).starts_with("no: ")) << wrong;
    EXPECT_EQ(tell("drop"), "ok\n");
    client.Wait(eMsgId::None);
    EXPECT_TRUE(client.error);
}

/// Each player's frame is told to the other; after 10 seconds the first one has won the stake of the second.
class Echo : public Table {
protected:
    void OnEnter(int seat, const Frame& ask, bool isBack) override {
        Table::OnEnter(seat, ask, isBack);
        if (GetSeats()[1].IsFree() || isBack) return;
        After(10, [this] {
            const int bet = GetDetail().point2glod();
            if (Pay(1, -bet) && Pay(0, bet)) Close();
        });
    }
    void OnFrame(int seat, const Frame& frame) override {
        gin::game::DynamicChat chat;
        if (!frame.Read(chat)) return;
        chat.set_item(static_cast<int>(GetRandom()() % 1000));
        SendAll(eMsgId::CMD_S2C_GAME_DYNAMIC_CHAT, chat, seat);
    }
};

class TablesTest : public StandInTest {
protected:
    static constexpr int kType = 2;
    void Register() {
        all->GetHost().Do([&] {
            all->GetTables().Add(kType, {2, {{100, 1'000'000, 100}, {1'000'000, 2'000'000, 5000}}, [] {
                                             return std::make_unique<Echo>();
                                         }});
        });
    }
    struct Guest {
        Guest(TablesTest& t, const char* account) : token(t.LogIn(account).token()), lobby(t.port, "/logic") {
            t.EnterLobby(lobby, token);
        }
        eServerError Match(int stake = 0, int64_t table = 0) {
            gin::role::Match ask;
            ask.set_gametype(kType);
            ask.set_point2glod(stake);
            ask.set_is_private(table != 0);
            ask.set_private_game_id(table);
            const Frame f = lobby.Ask(eMsgId::CMD_C2S_ROLE_MATCH, ask, eMsgId::CMD_S2C_ROLE_MATCH);
            EXPECT_TRUE(f.Read(match));
            return static_cast<eServerError>(f.error);
        }
        Frame Sit(uint16_t port) {
            game = std::make_unique<Client>(port, "/game");
            gin::game::EnterGame enter;
            enter.set_token(token);
            enter.set_gameid(match.gameid());
            enter.set_gameinfo(match.gameinfo());
            return game->Ask(eMsgId::CMD_C2S_GAME_ENTER, enter, eMsgId::CMD_S2C_GAME_ENTER);
        }
        int Gold() {
            gin::role::UpdatePlayerMoney money;
            EXPECT_TRUE(lobby.Wait(eMsgId::CMD_S2C_ROLE_UPDATE_MONEY).Read(money));
            return money.gold();
        }
        std::string token;
        Client lobby;
        gin::role::MatchRsp match;
        std::unique_ptr<Client> game;
    };
};

TEST_F(TablesTest, PlayersMeetPlayAndPay) {
    EXPECT_EQ(Guest(*this, "a").Match(), eNoSuchGame);
    std::vector<int> chances;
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
        ASSERT_EQ(c.Match(), eDone);
        EXPECT_NE(c.match.gameid(), a.match.gameid()) << "a full table";

        gin::game::EnterGameRsp seats;
        ASSERT_TRUE(a.Sit(port).Read(seats) && b.Sit(port).Read(seats));
        EXPECT_EQ(seats.players_size(), 2);
        EXPECT_EQ(a.game->Wait(eMsgId::CMD_S2C_GAME_RIVAL_ENTER).error, eDone);
        c.match = a.match;
        EXPECT_EQ(c.Sit(port).error, eNotAllowed) << "no seat of theirs";

        // A lost link: back to the same seat, which the lobby names too.
        a.game.reset();
        gin::role::LoginRsp again;
        ASSERT_TRUE(EnterLobby(a.lobby, a.token).Read(again));
        EXPECT_EQ(again.match().gameid(), a.match.gameid());
        ASSERT_TRUE(a.Sit(port).Read(seats));
        EXPECT_TRUE(seats.reconnect());

        gin::game::DynamicChat chat;
        chat.set_id("b");
        chat.set_item(0);
        chat.set_isanimation(false);
        b.game->Send(eMsgId::CMD_C2S_GAME_DYNAMIC_CHAT, chat);
        ASSERT_TRUE(a.game->Wait(eMsgId::CMD_S2C_GAME_DYNAMIC_CHAT).Read(chat));
        chances.push_back(chat.item());

        all->GetHost().Advance(10);
        EXPECT_EQ(a.Gold() - b.Gold(), 200 * (run + 1));
        EXPECT_EQ(b.Match(), eDone);
        EXPECT_NE(b.match.gameid(), a.match.gameid()) << "that game is over";
    }
    EXPECT_EQ(chances[0], chances[1]);
    EXPECT_NE(chances[0], chances[2]);
}

TEST_F(TablesTest, PrivateTablesTakeWhoKnowsThem) {
    Register();
    Guest host(*this, "host"), friendly(*this, "friend"), third(*this, "third"), stranger(*this, "stranger");
    ASSERT_EQ(host.Match(0, 1), eDone);
    EXPECT_FALSE(host.match.game_detail().host().empty());
    ASSERT_EQ(stranger.Match(), eDone);
    EXPECT_NE(stranger.match.gameid(), host.match.gameid());
    EXPECT_EQ(friendly.Match(0, host.match.gameid()), eDone);
    EXPECT_EQ(friendly.match.gameid(), host.match.gameid());
    EXPECT_EQ(third.Match(0, host.match.gameid()), eTableFull);
    EXPECT_EQ(third.Match(0, 999), eTableClosed);
}

/// Whichever is killed, nothing is left. A program's end closes its side of the pipe.
TEST(Program, EndsWithTheServersAndTheyWithIt) {
    auto run = [](const std::string& script) {
        return popen((std::string("exec " STANDIN " -- sh -c '") + script + "'").c_str(), "r");
    };
    FILE* out = run("echo $*; kill -9 $$");
    char line[100] = "";
    EXPECT_TRUE(fgets(line, sizeof line, out));
    EXPECT_TRUE(std::string_view(line).starts_with("127.0.0.1:")) << line;
    EXPECT_EQ(WEXITSTATUS(pclose(out)), 128 + SIGKILL);

    out = run("echo $PPID; exec sleep 1000");
    ASSERT_TRUE(fgets(line, sizeof line, out));
    kill(std::atoi(line), SIGKILL);
    EXPECT_FALSE(fgets(line, sizeof line, out));
    pclose(out);
}

}  // namespace
}  // namespace cr::standin
