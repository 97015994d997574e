/*
 * Answers account requests over HTTP: a ping gets just a status, a login gets either the state of
 * the doors or a role, a token and the lobby's address. The outcome travels in the AppCode header,
 * and a body is sent only with eDone. SetLobbyPort has to be called before the first login, or
 * clients are told port 0.
 */
#include "standin/login_server.h"

#include "contracts/account.pb.h"

namespace cr::standin {
namespace {

constexpr size_t kLongestAccount = 200;
constexpr int kFacebook = 2, kFacebookGold = 10'000;  // the button promises it

}  // namespace

LoginServer::LoginServer(Server& server, Players& players, const Doors& doors) : mPlayers(players), mDoors(doors) {
    server.OnHttp(kPath, [this](const HttpAsk& ask) { return Answer(ask); });
}

HttpReply LoginServer::Answer(const HttpAsk& ask) {
    HttpReply reply{200, "ok", {{"session", ask.Header("sessionID")}}};  // never empty: that would be no answer
    // Returns a copy of the reply as it stands, so the body has to be filled in first.
    auto end = [&](eServerError error) {
        reply.headers.emplace_back("AppCode", std::to_string(error));
        return reply;
    };
    if (ask.Header("cmd") == std::to_string(static_cast<int>(eMsgId::CMD_C2S_ACCOUNT_PING))) return end(eDone);
    gin::account::Login login;
    if (ask.Header("cmd") != std::to_string(static_cast<int>(eMsgId::CMD_C2S_ACCOUNT_LOGIN)) ||
        !Decode(ask.body, login) || login.account().empty() || login.account().size() > kLongestAccount)
        return end(eNotUnderstood);

    gin::account::LoginRsp answer;
    // Closed doors are no error: AppCode still says eDone, and the refusal is in the answer's
    // states.
    if (mDoors.state != Doors::eOpen) {
        answer.set_states(mDoors.state == Doors::eInMaintenance ? 4 : 1);
        answer.set_messages(mDoors.textKey);
        answer.set_retrytime(mDoors.wait);
    } else {
        const std::string role = mPlayers.GetRole(login.logintype(), login.account(), login.deviceid());
        if (role.empty()) return end(eInternal);
        // The note is written only after Pay has succeeded, so a failed payment is tried again at
        // the next login.
        if (login.logintype() == kFacebook && mPlayers.GetNote(role, "facebook").empty() &&
            mPlayers.Pay(role, kFacebookGold))
            mPlayers.SetNote(role, "facebook", "paid");
        answer.set_id(role);
        answer.set_account(login.account());
        answer.set_token(mPlayers.MakeToken(role));
        auto& lobby = *answer.mutable_area();
        lobby.set_id(1);
        lobby.set_ip("127.0.0.1");
        lobby.set_port(mLobbyPort);
    }
    reply.body = *Encode(answer);
    return end(eDone);
}

}  // namespace cr::standin
