/*
 * Gives tests their servers, clients and players. StandInTest starts everything on a free port
 * with files in a folder of its own. LogIn gets a token over HTTP, EnterLobby uses it on a link,
 * and Guest does both and then goes on with Match and Sit. Frames are read in order and the
 * skipped ones are lost, so a test has to wait for them in the order in which they are sent.
 */
#pragma once
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "contracts/account.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "standin/stand_in.h"

/// All servers with their clock by hand, and clients that speak with them.
namespace cr::standin {

// A temporary folder that is removed with all its content when the object ends.
class Folder {
public:
    Folder() {
        std::string name = (std::filesystem::temp_directory_path() / "standin.XXXXXX").string();
        // mkdtemp writes the real name over the six X, so it needs a string that it may change.
        mPath = mkdtemp(name.data());
    }
    ~Folder() { std::filesystem::remove_all(mPath); }
    std::string operator/(const char* name) const { return mPath + "/" + name; }

private:
    std::string mPath;
};

/// What the servers answer over HTTP.
HttpReply AskHttp(uint16_t port, bool isPost, const std::string& target, const std::string& body, const char* cmd);

/// A client's link. It reads in order and skips what it does not wait for.
struct Client {
    Client(uint16_t port, const char* path);
    ~Client();
    void Send(eMsgId id, const google::protobuf::Message& message, uint32_t session = 1);
    Frame Next();  ///< none when the link has ended
    /// The next frame of that id; none when the link ends first.
    Frame Wait(eMsgId id) {
        // Waiting for None therefore reads until the link ends.
        for (;;)
            if (Frame frame = Next(); frame.id == id || error) return frame;
    }
    // The answer is known by its id alone. A test that cares for the session must compare it
    // itself.
    Frame Ask(eMsgId id, const google::protobuf::Message& message, eMsgId answer, uint32_t session = 1) {
        Send(id, message, session);
        return Wait(answer);
    }
    // Incomplete here, so the destructor has to be defined where Link is known.
    struct Link;
    std::unique_ptr<Link> link;
    bool error = false;
};

class StandInTest : public testing::Test {
public:
    StandInTest() { Start(); }
    void Start(uint64_t seed = 1) {
        // The old servers must have closed the players' file before new ones open it. A second
        // call within a test is a restart on the same accounts.
        all.reset();
        all = std::make_unique<StandIn>(
            StandIn::Settings{folder / "players.db", folder / "release", seed, Host::eByHand});
        port = all->Listen();
        ASSERT_TRUE(all->IsOk() && port);
    }

    HttpReply Get(const std::string& target, const char* cmd = "1") { return AskHttp(port, false, target, "", cmd); }
    HttpReply Post(const std::string& target, const std::string& body) {
        return AskHttp(port, true, target, body, "1");
    }
    gin::account::LoginRsp LogIn(const std::string& account, int type = 0) {
        gin::account::Login login;
        login.set_account(account);
        login.set_logintype(type);
        const HttpReply answer = Post(LoginServer::kPath, *Encode(login));
        // Checked at each log-in, also when the servers refuse it.
        EXPECT_THAT(answer.headers, testing::IsSupersetOf({std::pair<std::string, std::string>("AppCode", "0"),
                                                           std::pair<std::string, std::string>("session", "7")}));
        gin::account::LoginRsp rsp;
        EXPECT_TRUE(!answer.body.empty() && Decode(answer.body, rsp));
        return rsp;
    }
    Frame EnterLobby(Client& client, const std::string& token) {
        gin::role::Login login;
        login.set_token(token);
        login.set_logintype(0);
        // The session 9 is there to be found again in the answer, as GetPlayer checks.
        return client.Ask(eMsgId::CMD_C2S_ROLE_LOGIN, login, eMsgId::CMD_S2C_ROLE_LOGIN, 9);
    }
    gin::common::PlayerInfo GetPlayer(const std::string& account) {
        // Enters the lobby on a link of its own, which puts out a client of the same player that
        // is there already.
        Client client(port, "/logic");
        gin::role::LoginRsp rsp;
        const Frame answer = EnterLobby(client, LogIn(account).token());
        EXPECT_TRUE(answer.error == 0 && answer.session == 9 && answer.Read(rsp));
        return rsp.playeinfo();
    }

    // Declared before the servers, so it is destroyed after them and their files are not removed
    // under them.
    Folder folder;
    std::unique_ptr<StandIn> all;
    uint16_t port = 0;
};

/// A player with a link to the lobby, and one to a table after Sit.
struct Guest {
    // Members are set in the order of their declaration: port and token come first, and then the
    // link to the lobby, which needs the port.
    Guest(StandInTest& t, const char* account, int gameType = 2)
        : type(gameType), port(t.port), token(t.LogIn(account).token()), lobby(port, "/logic") {
        gin::role::LoginRsp rsp;
        EXPECT_TRUE(t.EnterLobby(lobby, token).Read(rsp));
        role = rsp.playeinfo().roleid();
        chips = rsp.playeinfo().prixscore();
    }
    eServerError Match(int stake = 0, int64_t table = 0) {
        // Type 3 is asked for by another message. Either way the result ends up in match, where
        // Sit looks for it.
        if (type == 3) return MatchGin(stake);
        gin::role::Match ask;
        ask.set_gametype(type);
        ask.set_point2glod(stake);
        // A table number other than 0 asks for that private table.
        ask.set_is_private(table != 0);
        ask.set_private_game_id(table);
        const Frame f = lobby.Ask(eMsgId::CMD_C2S_ROLE_MATCH, ask, eMsgId::CMD_S2C_ROLE_MATCH);
        EXPECT_TRUE(f.Read(match));
        return static_cast<eServerError>(f.error);
    }
    eServerError MatchGin(int stake) {
        gin::role::GinMatch ask;
        ask.set_game_type(type);
        ask.set_game_bet(stake);
        ask.set_score(60);
        const Frame f = lobby.Ask(eMsgId::CMD_C2S_ROLE_GIN_MATCH, ask, eMsgId::CMD_S2C_ROLE_GIN_MATCH_RET);
        gin::role::GinMatchRsp rsp;
        EXPECT_TRUE(f.Read(rsp));
        // Copied over, so that Sit need not know which request was made.
        match.set_gameid(rsp.gameid());
        match.set_gameinfo(rsp.gameinfo());
        return static_cast<eServerError>(f.error);
    }
    Frame Sit() {
        // Needs a Match before it, for the id and info of the game. A second call replaces the
        // earlier link.
        game = std::make_unique<Client>(port, "/game");
        gin::game::EnterGame enter;
        enter.set_token(token);
        enter.set_gameid(match.gameid());
        enter.set_gameinfo(match.gameinfo());
        return game->Ask(eMsgId::CMD_C2S_GAME_ENTER, enter, eMsgId::CMD_S2C_GAME_ENTER);
    }
    int Gold() {
        gin::role::UpdatePlayerMoney money;
        // Uses up one message per call. If no money moves, it waits until the link ends, and then
        // the check fails.
        EXPECT_TRUE(lobby.Wait(eMsgId::CMD_S2C_ROLE_UPDATE_MONEY).Read(money));
        return money.gold();
    }
    int type;
    uint16_t port;
    std::string token, role;
    int chips = 0;
    Client lobby;
    gin::role::MatchRsp match;
    std::unique_ptr<Client> game;
};

}  // namespace cr::standin
