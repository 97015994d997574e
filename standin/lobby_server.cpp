#include "standin/lobby_server.h"

#include <ctime>

#include "contracts/game_betting.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"

namespace cr::standin {
namespace {

constexpr int kDay = 24 * 60 * 60;
constexpr size_t kLongestAddress = 500;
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

int64_t Now() {
    return std::time(nullptr);
}

}  // namespace

LobbyServer::LobbyServer(Host& host, Players& players, Tables& tables, const ContentServer& content, const Doors& doors)
    : mPlayers(players), mTables(tables), mContent(content), mDoors(doors), mCompany(host, *this, players, tables) {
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
        answer.set_servetime(Now() * 1000);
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
    On(eMsgId::CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL, [](auto&, auto& link, auto& ask) {
        link->Answer(ask, eMsgId::CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL, gin::game::WinningGoalsData());
    });
    AddMatching();
    AddTableTime();
    AddInvitationCodes();
}

void LobbyServer::Send(const std::string& role, eMsgId id, const google::protobuf::Message& message) {
    if (auto i = mHere.find(role); i != mHere.end()) i->second->Send(id, message);
}

void LobbyServer::SendAll(eMsgId id, const google::protobuf::Message& message, const std::string& except) {
    for (auto& [role, link] : mHere)
        if (role != except) link->Send(id, message);
}

void LobbyServer::Handle(const LinkPtr& link, const Frame& frame) {
    if (frame.id == eMsgId::CMD_C2S_ROLE_LOGIN) return LogIn(link, frame);
    auto* role = static_cast<const std::string*>(link->mUser.get());
    auto handler = mHandlers.find(frame.id);
    if (role && handler != mHandlers.end()) handler->second(std::string(*role), link, frame);
}

void LobbyServer::LinkClosed(const LinkPtr& link) {
    auto here = std::ranges::find(mHere, link, [](auto& h) { return h.second; });
    if (here == mHere.end()) return;
    const std::string role = here->first;
    mHere.erase(here);
    mCompany.Farewell(role);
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
    const std::string role = mPlayers.FindToken(login.token(), Now());
    auto player = mPlayers.Find(role);
    if (!player) return refuse(eNotAllowed);

    GiveChips(*player);
    LinkPtr& here = mHere[role];
    if (here && here != link) {
        here->Send(eMsgId::CMD_S2C_ROLE_LOGIN, answer, 0, eLoggedInElsewhere);
        here->mUser.reset();
        here->Close();
    }
    here = link;
    link->mUser = std::make_shared<std::string>(role);

    if (!login.name().empty() && IsFit(login.name(), kLongestName)) player->mutable_headinfo()->set_name(login.name());
    if (!login.avator().empty() && login.avator().size() <= kLongestAddress)
        player->mutable_headinfo()->set_avator(login.avator());
    player->set_lastlogintime(static_cast<uint32_t>(Now()));
    mPlayers.Save(*player);

    *answer.mutable_playeinfo() = *player;
    if (auto place = mTables.FindPlace(role)) {
        if (place->detail.game_type() == kTenCards)
            *answer.mutable_gin_match() = MakeMatch<gin::role::GinMatchRsp>({place->id, GetIndexed(*place)}, mPort);
        else
            *answer.mutable_match() = MakeMatch<gin::role::MatchRsp>(*place, mPort);
    }
    link->Answer(ask, eMsgId::CMD_S2C_ROLE_LOGIN, answer);

    Welcome(role);
}

/// The tournament begins anew every day.
void LobbyServer::GiveChips(Players::Info& player) {
    constexpr int kChips = 10'000;
    const std::string today = std::to_string(Now() / kDay);
    if (mPlayers.GetNote(player.roleid(), "tournament") == today) return;
    if (!mPlayers.Pay(player.roleid(), 0, 0, kChips - player.prixscore())) return;
    mPlayers.SetNote(player.roleid(), "tournament", today);
    player.set_prixscore(kChips);
}

/// What clients want to know from the start.
void LobbyServer::Welcome(const std::string& role) {
    const auto versions = mContent.GetVersions();
    if (!versions.empty()) {
        gin::role::ResUpdate update;
        for (int v : versions) update.add_verlist(v);
        Send(role, eMsgId::CMD_S2C_ROLE_RES_UPDATE, update);
    }
    constexpr int kTournament = 100, kPlaying = 2;
    gin::role::PrixState tournament;
    tournament.set_gametype(kTournament);
    tournament.set_state(kPlaying);
    tournament.set_endsec((Now() / kDay + 1) * kDay);
    tournament.set_issigned(true);
    Send(role, eMsgId::CMD_S2C_ROLE_PRIX_STATE, tournament);
    Send(role, eMsgId::CMD_S2C_ROLE_RET_ROLE_EMOJI_INFO, gin::role::RetRoleEmojiInfo());
    mCompany.Welcome(role);
    if (mNotice.version()) Send(role, eMsgId::CMD_S2C_RET_ANNOUNCEMENT, mNotice);
}

gin::common::GameDetail LobbyServer::GetIndexed(const Tables::Place& place) const {
    gin::common::GameDetail detail = place.detail;
    const auto& stakes = mTables.Find(detail.game_type())->stakes;
    const auto stake = std::ranges::find(stakes, detail.point2glod(), &Game::Stake::bet);
    detail.set_point2glod(static_cast<int>(stake - stakes.begin()));
    return detail;
}

/// Who opens a private table must have time for it.
eServerError LobbyServer::Match(const std::string& role, const Tables::Wish& wish, Tables::Place& place) {
    const auto player = mPlayers.Find(role);
    const bool isHost = wish.isPrivate && wish.privateId <= 1;
    if (isHost && player && player->room_time() <= Now()) return eNotAllowed;
    return mTables.Match(role, wish, place);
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
            error = Match(role, wish, place);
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
            error = Match(role, wish, place);
            if (!error) place.detail = GetIndexed(place);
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

/// Time for private tables, by the packages of the clients' table: prices in gold.
void LobbyServer::AddTableTime() {
    struct Package {
        int price, seconds;
    };
    static constexpr Package kPackages[] = {
        {3'000, 259'200}, {6'000, 604'800}, {15'000, 2'592'000}, {25'000, 7'776'000}};
    On<gin::role::BuyPrivateRoomTime>(
        eMsgId::CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME, [this](auto& role, auto& link, auto& ask, auto& request) {
            gin::role::BuyPrivateRoomTimeRet answer;
            const int i = request.id() - 1;
            if (i < 0 || i >= static_cast<int>(std::size(kPackages)) || !mPlayers.Pay(role, -kPackages[i].price)) {
                answer.set_result(eTooPoor);
                answer.set_msg("Purchase failed");
            } else {
                auto player = *mPlayers.Find(role);
                const int64_t end = std::max<int64_t>(player.room_time(), Now()) + kPackages[i].seconds;
                player.set_room_time(static_cast<int32_t>(end));
                mPlayers.Save(player);
                answer.set_result(eDone);
                answer.set_endtime(end);
            }
            link->Answer(ask, eMsgId::CMD_S2C_ROLE_BUY_PRIVATE_ROOM_TIME, answer);
        });
}

/// A player's code is the role. Both sides get something, once for each newcomer.
void LobbyServer::AddInvitationCodes() {
    On(eMsgId::CMD_C2S_ROLE_GET_INVITATION_CODE, [](auto& role, auto& link, auto& ask) {
        gin::role::InvitationCodeReward own;
        own.set_code(role);
        link->Answer(ask, eMsgId::CMD_S2C_ROLE_RET_INVATATION_CODE, own);
    });
    On<gin::role::InvitationCodeReward>(
        eMsgId::CMD_C2S_ROLE_INVITATION_CODE_REWARD, [this](auto& role, auto& link, auto& ask, auto& request) {
            enum { eAccepted = 1, eNoSuchCode, eUsed };
            constexpr int kReward = 1000;
            gin::role::InvitationCodeRewardRet answer;
            if (request.code() == role || !mPlayers.Find(request.code())) {
                answer.set_success(eNoSuchCode);
            } else if (!mPlayers.GetNote(role, "invited by").empty()) {
                answer.set_success(eUsed);
            } else {
                mPlayers.SetNote(role, "invited by", request.code());
                if (mPlayers.Pay(role, kReward) && mPlayers.Pay(request.code(), kReward)) answer.set_success(eAccepted);
            }
            link->Answer(ask, eMsgId::CMD_S2C_ROLE_INVITATION_CODE_RETURN, answer);
        });
}

void LobbyServer::Announce(const std::string& title, const std::string& body) {
    mNotice.set_type(gin::role::LobbyType);
    mNotice.set_title(title);
    mNotice.set_body(body);
    mNotice.set_version(std::max(mNotice.version() + 1, Now()));
    mNotice.set_iseffective(1);
    SendAll(eMsgId::CMD_S2C_RET_ANNOUNCEMENT, mNotice);
}

void LobbyServer::Broadcast(const std::string& line, int times) {
    gin::role::BroadTopMessage news;
    news.set_message(line);
    news.set_times(times);
    SendAll(eMsgId::CMD_S2C_ROLE_BROAD_TOP_MESSAGE, news);
}

void LobbyServer::CloseForMaintenance() {
    gin::game::MaintenanceInfo info;
    info.set_maintenancemsg(mDoors.textKey);
    for (auto& [role, link] : mHere) link->Send(eMsgId::CMD_S2C_LOBBY_MAINTENANCE, info, 0, eMaintenance);
}

}  // namespace cr::standin
