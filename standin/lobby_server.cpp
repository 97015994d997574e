#include "standin/lobby_server.h"

#include <ctime>

#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"

namespace cr::standin {
namespace {

constexpr int kTenCards = 3;  // the one game with contracts of its own for matching

/// The way to a table. Until one was found, the members are there but say nothing.
template <class M>
M MakeMatch(const Tables::Place& place, uint16_t port) {
    M match;
    match.set_ip("127.0.0.1");
    match.set_port(port);
    match.set_gameid(place.id);
    match.set_gameinfo("");
    *match.mutable_game_detail() = place.detail;
    return match;
}

}  // namespace

LobbyServer::LobbyServer(Players& players, Tables& tables, const ContentServer& content, const Doors& doors)
    : mPlayers(players), mTables(tables), mContent(content), mDoors(doors) {
    players.mOnPaid = [this](const Players::Info& player) {
        gin::role::UpdatePlayerMoney money;
        money.set_gold(player.gold());
        money.set_gem(player.gem());
        Send(player.roleid(), eMsgId::CMD_S2C_ROLE_UPDATE_MONEY, money);
    };
    On(eMsgId::CMD_C2S_ROLE_KEEPALIVE, [](auto&, auto& link, auto& ask) {
        gin::common::KeepAlive beat;
        gin::common::KeepAliveRsp answer;
        if (ask.Read(beat)) answer.set_client_utc_time(beat.client_utc_time());
        link->Answer(ask, eMsgId::CMD_S2C_ROLE_KEEPALIVE, answer);
    });
    On(eMsgId::CMD_C2S_GAME_ENV, [](auto&, auto& link, auto& ask) {
        gin::common::GameEnv answer;
        answer.set_servetime(std::time(nullptr));
        link->Answer(ask, eMsgId::CMD_S2C_GAME_ENV, answer);
    });
    On(eMsgId::CMD_C2S_ROLE_SET_SETTING, [this](auto& role, auto& link, auto& ask) {
        gin::role::SetRoleSetting change;
        if (ask.Read(change)) mPlayers.SetNote(role, "setting" + std::to_string(change.gametype()), change.setting());
        link->Answer(ask, eMsgId::CMD_S2C_ROLE_RET_SETTING, gin::role::ResultRoleSetting());
    });
    On(eMsgId::CMD_C2S_ROLE_UPDATE_LANGUAGE, [this](auto& role, auto&, auto& ask) {
        gin::role::UpdateLanguage change;
        if (ask.Read(change)) mPlayers.SetNote(role, "language", change.languageid());
    });
    AddMatching();
}

void LobbyServer::Send(const std::string& role, eMsgId id, const google::protobuf::Message& message) {
    if (auto i = mHere.find(role); i != mHere.end()) i->second->Send(id, message);
}

void LobbyServer::Handle(const LinkPtr& link, const Frame& frame) {
    if (frame.id == eMsgId::CMD_C2S_ROLE_LOGIN) return LogIn(link, frame);
    auto* role = static_cast<const std::string*>(link->mUser.get());
    auto handler = mHandlers.find(frame.id);
    if (role && handler != mHandlers.end()) handler->second(std::string(*role), link, frame);
}

void LobbyServer::LinkClosed(const LinkPtr& link) {
    std::erase_if(mHere, [&](auto& here) { return here.second == link; });
}

void LobbyServer::LogIn(const LinkPtr& link, const Frame& ask) {
    gin::role::Login login;
    gin::role::LoginRsp answer;
    auto refuse = [&](eServerError error) { link->Answer(ask, eMsgId::CMD_S2C_ROLE_LOGIN, answer, error); };
    if (!ask.Read(login)) return refuse(eNotUnderstood);
    if (mDoors.state == Doors::eInMaintenance) {
        answer.set_errmsg(mDoors.textKey);
        return refuse(eMaintenance);
    }
    const std::string role = mPlayers.FindToken(login.token(), std::time(nullptr));
    auto player = mPlayers.Find(role);
    if (!player) return refuse(eNotAllowed);

    LinkPtr& here = mHere[role];
    if (here && here != link) {
        here->Send(eMsgId::CMD_S2C_ROLE_LOGIN, answer, 0, eLoggedInElsewhere);
        here->mUser.reset();
        here->Close();
    }
    here = link;
    link->mUser = std::make_shared<std::string>(role);

    if (!login.name().empty()) player->mutable_headinfo()->set_name(login.name());
    if (!login.avator().empty()) player->mutable_headinfo()->set_avator(login.avator());
    player->set_lastlogintime(static_cast<uint32_t>(std::time(nullptr)));
    mPlayers.Save(*player);

    *answer.mutable_playeinfo() = *player;
    if (auto place = mTables.FindPlace(role)) {
        if (place->detail.game_type() == kTenCards)
            *answer.mutable_gin_match() = MakeMatch<gin::role::GinMatchRsp>(*place, mPort);
        else
            *answer.mutable_match() = MakeMatch<gin::role::MatchRsp>(*place, mPort);
    }
    link->Answer(ask, eMsgId::CMD_S2C_ROLE_LOGIN, answer);

    const auto versions = mContent.GetVersions();
    if (versions.empty()) return;
    gin::role::ResUpdate update;
    for (int v : versions) update.add_verlist(v);
    link->Send(eMsgId::CMD_S2C_ROLE_RES_UPDATE, update);
}

void LobbyServer::AddMatching() {
    auto match = [this](auto& role, auto& link, auto& ask) {
        gin::role::Match request;
        Tables::Wish wish;
        Tables::Place place;
        eServerError error = eNotUnderstood;
        if (ask.Read(request)) {
            wish.detail.set_game_type(request.gametype());
            wish.stake = request.point2glod();
            wish.isPrivate = request.is_private();
            wish.privateId = request.private_game_id();
            error = mTables.Match(role, wish, place);
        }
        link->Answer(ask, eMsgId::CMD_S2C_ROLE_MATCH, MakeMatch<gin::role::MatchRsp>(place, mPort), error);
    };
    On(eMsgId::CMD_C2S_ROLE_MATCH, match);
    On(eMsgId::CMD_C2S_ROLE_PRIX_MATCH, match);
    On(eMsgId::CMD_C2S_ROLE_GIN_MATCH, [this](auto& role, auto& link, auto& ask) {
        gin::role::GinMatch request;
        Tables::Wish wish;
        Tables::Place place;
        eServerError error = eNotUnderstood;
        if (ask.Read(request)) {
            wish.detail.set_game_type(kTenCards);
            wish.detail.set_knock_gin(request.knock_gin());
            wish.detail.set_score(request.score());
            wish.detail.set_beginner(request.beginner());
            wish.stake = request.game_bet();
            wish.isPrivate = request.private_game_id() != 0;
            wish.privateId = request.private_game_id();
            error = mTables.Match(role, wish, place);
        }
        link->Answer(ask, eMsgId::CMD_S2C_ROLE_GIN_MATCH_RET, MakeMatch<gin::role::GinMatchRsp>(place, mPort), error);
    });
    On(eMsgId::CMD_C2S_ROOM_CHIPS_CONTROL, [this](auto&, auto& link, auto& ask) {
        gin::role::RoomChipControlReq request;
        const Game* game = ask.Read(request) ? mTables.Find(request.gametype()) : nullptr;
        if (!game) return;  // clients go by their own table then
        gin::role::RoomChipControlRes stakes;
        stakes.set_gametype(request.gametype());
        for (auto& stake : game->stakes) {
            auto& row = *stakes.add_chipinfo();
            row.set_roomminlimit(stake.least);
            row.set_roommaxlimit(stake.most);
            row.set_roombet(stake.bet);
        }
        link->Answer(ask, eMsgId::CMD_S2C_ROOM_CHIPS_CONTROL, stakes);
    });
}

void LobbyServer::CloseForMaintenance() {
    gin::game::MaintenanceInfo info;
    info.set_maintenancemsg(mDoors.textKey);
    for (auto& [role, link] : mHere) link->Send(eMsgId::CMD_S2C_LOBBY_MAINTENANCE, info, 0, eMaintenance);
}

}  // namespace cr::standin
