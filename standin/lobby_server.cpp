/*
 * Logs players in, keeps one link for each role, and hands requests to handlers found by message
 * id. Log-in stores the role in the link's mUser, and a link without it gets no further than
 * log-in. The constructor hooks into Players and Tables, registers its own handlers and commands,
 * and then builds the services. These are told to Prepare before the player's data is read, to
 * Welcome after the answer has gone out, and to say Farewell when the link closes. Requests for a
 * table pass through Match, where services may object before Tables looks for a place.
 */
#include "standin/lobby_server.h"

#include <limits>

#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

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

gin::common::GameEnv MakeTime(const Host& host) {
    gin::common::GameEnv time;
    time.set_servetime(host.GetTime());
    return time;
}

}  // namespace

LobbyServer::~LobbyServer() {
    // Both hooks capture this, while Players and Tables are only referred to and live on, so they
    // must be cleared here. mOnPlayed has to stay until the tables are closed, or the services
    // would miss those last results.
    mPlayers.mOnPaid = nullptr;
    mTables.CloseAll();  // what is decided there counts for levels, seasons and the tournament
    mTables.mOnPlayed = nullptr;
}

std::vector<LobbyServer::MakeService>& LobbyServer::KnownServices() {
    // Built on the first call, so other files can add to it from their static initializers in
    // whatever order these run. A service added after a LobbyServer was constructed is not part of
    // that server.
    static std::vector<MakeService> services;
    return services;
}

LobbyServer::LobbyServer(Host& host, Players& players, Tables& tables, Billing& billing, const ContentServer& content,
                         const Doors& doors, Commands& commands)
    : mHost(host),
      mPlayers(players),
      mTables(tables),
      mBilling(billing),
      mContent(content),
      mDoors(doors),
      mCommands(commands),
      mCompany(*this) {
    tables.mOnPlayed = [this](const std::string& role, const Played& game) {
        for (auto& service : mServices) service->OnPlayed(role, game);
    };
    players.mOnPaid = [this](const Players::Info& player) {
        // The tables hear of the new balance whether or not the player is in the lobby; the
        // message below goes out only to who is here.
        mTables.LookAtAccount(player.roleid());
        gin::role::UpdatePlayerMoney money;
        money.set_gold(player.gold());
        money.set_gem(player.gem());
        Send(player.roleid(), eMsgId::CMD_S2C_ROLE_UPDATE_MONEY, money);
    };
    On(eMsgId::CMD_C2S_ROLE_KEEPALIVE, [this, last = mHost.GetDate()](auto&, auto& link, auto& ask) mutable {
        constexpr int kLongSilence = 60;  // seconds: the machine has slept, and with it the clients' clocks
        // last is shared by the beats of all players, so a single client that keeps beating
        // prevents the alarm. If the previous beat came at 1000 and the next at 1061, the gap of
        // 61 sends the time to everyone; at 1060 nothing happens.
        if (mHost.GetDate() - std::exchange(last, mHost.GetDate()) > kLongSilence)
            SendAll(eMsgId::CMD_S2C_GAME_ENV, MakeTime(mHost));
        gin::common::KeepAlive beat;
        gin::common::KeepAliveRsp answer;
        // A beat that can't be read is answered all the same, without the client's time.
        if (ask.Read(beat)) answer.set_client_utc_time(beat.client_utc_time());
        link->Answer(ask, eMsgId::CMD_S2C_ROLE_KEEPALIVE, answer);
    });
    On(eMsgId::CMD_C2S_GAME_ENV,
       [this](auto&, auto& link, auto& ask) { link->Answer(ask, eMsgId::CMD_S2C_GAME_ENV, MakeTime(mHost)); });
    On(eMsgId::CMD_C2S_ROLE_SET_SETTING, [this](auto& role, auto& link, auto& ask) {
        gin::role::SetRoleSetting change;
        // Each game has a note of its own: type 3 is kept under "setting3".
        if (ask.Read(change)) mPlayers.SetNote(role, "setting" + std::to_string(change.gametype()), change.setting());
        link->Answer(ask, eMsgId::CMD_S2C_ROLE_RET_SETTING, gin::role::ResultRoleSetting());
    });
    On(eMsgId::CMD_C2S_ROLE_UPDATE_LANGUAGE, [this](auto& role, auto&, auto& ask) {
        gin::role::UpdateLanguage change;
        if (ask.Read(change)) mPlayers.SetNote(role, "language", change.languageid());
    });
    constexpr const char* kTellsTime =
        "from now on, clients hear the time each second: they would count on while a test turns it by hand";
    commands.Add("clock", kTellsTime, [this](auto&) {
        TellTime();
        return Commands::kDone;
    });
    commands.Add("notice TITLE|TEXT", "a notice in the lobby, also for those who come later", [this](auto& words) {
        std::string title, text;
        // Without a '|' the whole line becomes the title, and the text stays empty.
        std::getline(words >> std::ws, title, '|');
        std::getline(words, text);
        Announce(title, text);
        return Commands::kDone;
    });
    commands.Add("marquee TEXT", "a line that runs through every lobby", [this](auto& words) {
        std::string text;
        std::getline(words >> std::ws, text);
        Broadcast(text, 1);
        return Commands::kDone;
    });
    AddMatching();
    // Last, because the services' constructors already use the company, the commands and the
    // handlers of this server. On replaces a handler with the same id, so here a service would win
    // over the server.
    for (auto& make : KnownServices()) mServices.push_back(make(*this));
}

void LobbyServer::Send(const std::string& role, eMsgId id, const google::protobuf::Message& message) {
    if (auto i = mHere.find(role); i != mHere.end()) i->second->Send(id, message);
}

void LobbyServer::TellPlayer(const std::string& role) {
    const auto player = mPlayers.Find(role);
    if (!player) return;
    gin::role::RefreshPlayerInfo news;
    news.set_exp(player->exp());
    news.set_gold(player->gold());
    news.set_gem(player->gem());
    news.set_winmax(player->winmax());
    news.set_win(player->win());
    news.set_lost(player->lost());
    news.set_chat(player->chat());
    news.set_roomtime(player->room_time());
    *news.mutable_annexs() = player->annexs();
    Send(role, eMsgId::CMD_S2C_ROLE_REFRESH_PLAYER_INFO, news);
}

int LobbyServer::AddTableTime(const std::string& role, int seconds) {
    auto player = mPlayers.Find(role);
    if (!player) return 0;
    constexpr int64_t kForEver = std::numeric_limits<int32_t>::max();
    // New time goes behind what is left: with 100 seconds to go, 3,600 more end 3,700 from now.
    // Time that has run out counts from now, not from its old end. The sum is made in 64 bits, so
    // it can be capped before it has to fit the 32 bits of the field.
    const int64_t end = std::max<int64_t>(player->room_time(), mHost.GetDate()) + seconds;
    player->set_room_time(static_cast<int32_t>(std::min(end, kForEver)));
    mPlayers.Save(*player);
    TellPlayer(role);
    return player->room_time();
}

void LobbyServer::TellTime() {
    SendAll(eMsgId::CMD_S2C_GAME_ENV, MakeTime(mHost));
    // Sets itself up again each time, so once begun it goes on as long as the host runs its
    // timers.
    mHost.After(1, [this] { TellTime(); });
}

void LobbyServer::SendAll(eMsgId id, const google::protobuf::Message& message, const std::string& except) {
    for (auto& [role, link] : mHere)
        if (role != except) link->Send(id, message);
}

void LobbyServer::Handle(const LinkPtr& link, const Frame& frame) {
    // Comes before the look at mUser, as a link has no role until this succeeds.
    if (frame.id == eMsgId::CMD_C2S_ROLE_LOGIN) return LogIn(link, frame);
    auto* role = static_cast<const std::string*>(link->mUser.get());
    auto handler = mHandlers.find(frame.id);
    // The handler gets a copy of the role, because mUser owns the original and may be reset while
    // the handler runs. Ids without a handler are dropped in silence.
    if (role && handler != mHandlers.end()) handler->second(std::string(*role), link, frame);
}

void LobbyServer::LinkClosed(const LinkPtr& link) {
    // Searched by link and not by role: a link that was replaced by a newer log-in is no longer in
    // the map, so its end brings no Farewell for a player who is still here.
    auto here = std::ranges::find(mHere, link, [](auto& h) { return h.second; });
    if (here == mHere.end()) return;
    // Copied first, since erase destroys the key. The services hear Farewell when IsHere is
    // already false.
    const std::string role = here->first;
    mHere.erase(here);
    for (auto& service : mServices) service->Farewell(role);
}

void LobbyServer::LogIn(const LinkPtr& link, const Frame& ask) {
    gin::role::Login login;
    gin::role::LoginRsp answer;
    auto refuse = [&](eServerError error) { link->Answer(ask, eMsgId::CMD_S2C_ROLE_LOGIN, answer, error); };
    if (!ask.Read(login)) return refuse(eNotUnderstood);
    // Checked before the token, so during maintenance everyone gets the same text, known or not.
    if (mDoors.state == Doors::eInMaintenance || mDoors.state == Doors::eCannotSave) {
        answer.set_errmsg(mDoors.textKey);
        return refuse(eMaintenance);
    }
    const std::string role = mPlayers.FindToken(login.token());
    if (!mPlayers.Find(role)) return refuse(eNotAllowed);
    // Must come before the player is read below: what services change here, such as the flag of
    // Letters, is then part of the answer and isn't overwritten by the Save.
    for (auto& service : mServices) service->Prepare(role);

    // A reference into the map; for a role that isn't here it makes an empty entry, which is
    // filled below.
    LinkPtr& here = mHere[role];
    if (here && here != link) {
        here->Send(eMsgId::CMD_S2C_ROLE_LOGIN, answer, 0, eLoggedInElsewhere);
        // Without its role the old link can't have requests handled any more, even if some still
        // arrive before it is closed.
        here->mUser.reset();
        here->Close();
    }
    here = link;
    link->mUser = std::make_shared<std::string>(role);

    auto player = mPlayers.Find(role);
    // An empty or unfit name leaves the old one as it is, and so does an address that is empty or
    // longer than 500 bytes. Neither stops the log-in.
    if (!login.name().empty() && IsFit(login.name(), kLongestName)) player->mutable_headinfo()->set_name(login.name());
    if (!login.avator().empty() && login.avator().size() <= kLongestAddress)
        player->mutable_headinfo()->set_avator(login.avator());
    // Clients reckon from it how long they may bet.
    player->set_lastlogintime(static_cast<uint32_t>(mHost.GetDate()));
    mPlayers.Save(*player);

    *answer.mutable_playeinfo() = *player;
    // Who still has a place, for instance after a lost link, is told the way back to it. The game
    // with contracts of its own wants the stake as an index, the others as the bet itself.
    if (auto place = mTables.FindPlace(role)) {
        if (place->detail.game_type() == kTenCards)
            *answer.mutable_gin_match() = MakeMatch<gin::role::GinMatchRsp>({place->id, GetIndexed(*place)}, mPort);
        else
            *answer.mutable_match() = MakeMatch<gin::role::MatchRsp>(*place, mPort);
    }
    link->Answer(ask, eMsgId::CMD_S2C_ROLE_LOGIN, answer);

    // Only after the answer, so that clients know they are logged in before lists and news arrive.
    Welcome(role);
}

/// What clients want to know from the start.
void LobbyServer::Welcome(const std::string& role) {
    const auto versions = mContent.GetVersions();
    if (!versions.empty()) {
        gin::role::ResUpdate update;
        for (int v : versions) update.add_verlist(v);
        Send(role, eMsgId::CMD_S2C_ROLE_RES_UPDATE, update);
    }
    for (auto& service : mServices) service->Welcome(role);
    // Version zero means that nothing was announced since the server began.
    if (mNotice.version()) Send(role, eMsgId::CMD_S2C_RET_ANNOUNCEMENT, mNotice);
}

gin::common::GameDetail LobbyServer::GetIndexed(const Tables::Place& place) const {
    gin::common::GameDetail detail = place.detail;
    const auto& stakes = mTables.Find(detail.game_type())->stakes;
    // With bets of 10 and 50, a table for 50 gets index 1. The game must be one that Tables knows,
    // as the result of Find is used unchecked.
    const auto stake = std::ranges::find(stakes, detail.point2glod(), &Game::Stake::bet);
    detail.set_point2glod(static_cast<int>(stake - stakes.begin()));
    return detail;
}

/// Who opens a private table must have time for it.
eServerError LobbyServer::Match(const std::string& role, const Tables::Wish& wish, Tables::Place& place) {
    mTables.CancelMatch(role);  // its answer may never have arrived, and this wish may be another
    const auto player = mPlayers.Find(role);
    // A private id of 0 or 1 asks for a new table, and a larger one names a table that exists.
    // Guests therefore need no time of their own.
    const bool isHost = wish.isPrivate && wish.privateId <= 1;
    if (isHost && player && player->room_time() <= mHost.GetDate()) return eNoPrivateTable;
    // Services aren't asked about a player who has a place even now, so nobody is kept from
    // returning to a game. Otherwise the first objection decides.
    const bool mayPlay = mTables.FindPlace(role) || std::ranges::all_of(mServices, [&](auto& service) {
                             return service->MayPlay(role, wish.detail.game_type());
                         });
    return mayPlay ? mTables.Match(role, wish, place) : eNotAllowed;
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
        // Sent on failure too: the place is then an empty one, and the error tells why.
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
            // This request has no flag of its own for private tables, so any id but zero stands
            // for one, and 1 opens a new one.
            wish.isPrivate = request.private_game_id() != 0;
            wish.privateId = request.private_game_id();
            error = Match(role, wish, place);
            // Only with a place found: an empty one names no game whose stakes could be searched.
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

void LobbyServer::Announce(const std::string& title, const std::string& body) {
    mNotice.set_type(gin::role::LobbyType);
    mNotice.set_title(title);
    mNotice.set_body(body);
    // Grows with each notice, even with two in one second: if the last version is 1000 and the
    // clock says 1000, the next is 1001. Starting from the clock also keeps it ahead of notices
    // from before a restart.
    mNotice.set_version(std::max(mNotice.version() + 1, mHost.GetDate()));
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
    for (auto& [role, link] : mHere) {
        link->Send(eMsgId::CMD_S2C_LOBBY_MAINTENANCE, info, 0, eMaintenance);
        // Taken away before the link closes, so that nothing the client still sends is handled.
        link->mUser.reset();
        link->Close();  // clients come again at once, and are turned away to their log-in
    }
}

}  // namespace cr::standin
