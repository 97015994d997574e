#include "standin/stand_in.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <sstream>

#include "contracts/game_table.pb.h"

namespace cr::standin {

namespace {

std::string ToJson(const std::vector<Table::Truth>& tables) {
    auto all = nlohmann::json::array();
    for (const Table::Truth& t : tables)
        all.push_back({{"table", t.table},
                       {"game", t.game},
                       {"round", t.round},
                       {"isPlaying", t.isPlaying},
                       {"money", t.money},
                       {"names", t.names},
                       {"cards", t.cards},
                       {"stock", t.stock},
                       {"pile", t.pile},
                       {"pot", t.pot},
                       {"kept", t.kept},
                       {"moved", t.moved}});
    return all.dump();
}

}  // namespace

StandIn::All::All(Host& host, const Settings& settings)
    : players(host, settings.players),
      server(host),
      billing(server, settings.players.empty() ? "" : settings.players + ".billing"),
      content(server, settings.content, doors),
      login(host, server, players, doors),
      tables(host, players, settings.seed),
      lessons(host, players),
      lobby(host, players, tables, billing, content, doors) {
    // The path says who is meant.
    server.OnOther([this](const LinkPtr& link, const Frame& frame) {
        if (link->GetPath() == LobbyServer::kPath) lobby.Handle(link, frame);
        if (link->GetPath() == Tables::kPath && !lessons.Handle(link, frame)) tables.Handle(link, frame);
    });
    server.OnClose([this](const LinkPtr& link) {
        if (link->GetPath() == LobbyServer::kPath) lobby.LinkClosed(link);
        if (link->GetPath() == Tables::kPath) tables.LinkClosed(link);
        lessons.LinkClosed(link);
    });
}

StandIn::StandIn(const Settings& settings) : mHost(settings.clock) {
    // On their own thread: a timer that falls due at once must find them whole.
    mHost.Do([&] {
        mAll = std::make_unique<All>(mHost, settings);
        mAll->players.mOnCannotWrite = [this] { CloseUnsaved(); };
    });
    mAll->server.OnHttp("/control", [this](const HttpAsk& ask) {
        return ask.method == "POST" ? HttpReply{200, Control(ask.body) + "\n", {}} : HttpReply{405, "", {}};
    });
    // There is always one to watch, unless it is spoilt.
    mAll->server.OnHttp("/video", [](const HttpAsk&) { return HttpReply{200, "", {}}; });
    // Logs are taken and not kept: their files lie on this machine anyway.
    mAll->server.OnHttp("/api/upload", [](const HttpAsk&) { return HttpReply{200, "", {}}; });
}

StandIn::~StandIn() {
    mHost.Do([&] {
        mAll->players.mOnCannotWrite = nullptr;
        mAll.reset();
    });
}

/// Nobody may hear of a win that is not written down: the links end now, the tables when the running call has returned.
void StandIn::CloseUnsaved() {
    mAll->doors = {.state = Doors::eCannotSave, .textKey = "TIPS_NO_ROOM"};
    gin::game::MaintenanceInfo info;
    info.set_maintenancemsg(mAll->doors.textKey);
    for (auto& link : mAll->server.GetLinks()) {
        if (link->GetPath() != Tables::kPath) continue;
        link->Send(eMsgId::CMD_S2C_GAME_MAINTENANCE, info, 0, eMaintenance);
        link->Close();
    }
    mAll->lobby.CloseForMaintenance();
    mHost.Post([this] {
        if (mAll) mAll->tables.CloseForMaintenance(mAll->doors.textKey);
    });
}

uint16_t StandIn::Listen(uint16_t port) {
    port = mAll->server.Listen(port);
    mHost.Do([&] {
        mAll->login.SetLobbyPort(port);
        mAll->lobby.SetPort(port);
    });
    return port;
}

std::string StandIn::Control(std::string_view line) {
    std::istringstream words{std::string(line)};
    std::string verb, what, how, text;
    words >> verb;
    if (verb == "spoil") {
        int times = 1;
        double number = 0;
        words >> what >> how >> times >> number;
        return Spoil(what, how, times, number);
    }
    if (verb == "drop") {
        for (auto& link : mAll->server.GetLinks()) mHost.Do([&] { link->Drop(); });
        return "ok";
    }
    if (verb == "notice" || verb == "marquee") {
        std::getline(words >> std::ws, text);
        const size_t middle = text.find('|');
        mHost.Do([&] {
            if (verb == "marquee")
                mAll->lobby.Broadcast(text, 1);
            else
                mAll->lobby.Announce(text.substr(0, middle), middle == text.npos ? "" : text.substr(middle + 1));
        });
        return "ok";
    }
    if (verb == "pace" || verb == "crowd" || verb == "luck" || verb == "knock" || verb == "deny" || verb == "tables") {
        double number = 1;
        if (!(words >> number) && (verb == "pace" || verb == "crowd" || verb == "deny" || !words.eof()))
            return "no: it takes a number";
        if (number <= 0 && verb == "pace") return "no: time goes on";
        int times = 1;
        verb == "deny" ? words >> times : words >> text;
        std::string answer = "ok";
        mHost.Do([&] {
            Tables& tables = mAll->tables;
            if (verb == "pace") tables.mPace = number;
            if (verb == "crowd") tables.mCrowd = static_cast<int>(number);
            if (verb == "luck" || verb == "knock") tables.SetLuck(text, static_cast<int>(number), verb == "knock");
            if (verb == "deny") tables.Deny(static_cast<eMsgId>(static_cast<int>(number)), times);
            if (verb == "tables") answer = ToJson(tables.GetTruth());
        });
        return answer;
    }
    std::optional<std::string> told;
    mHost.Do([&] {
        const auto* command = mAll->lobby.FindCommand(verb);
        if (!command) return;
        std::getline(words >> std::ws, text);
        told = (*command)(text);
    });
    if (told) return *told;
    const bool isMaintenance = verb == "maintenance";
    if (verb != "open" && verb != "refuse" && !isMaintenance)
        return "no: it takes open, refuse, maintenance, spoil, drop, notice, marquee, pace, crowd, luck, knock, "
               "deny, tables, billing, offer, tournament, matches, wheel, spin, clock or quiet";
    Doors doors;
    doors.state = isMaintenance ? Doors::eInMaintenance : verb == "refuse" ? Doors::eRefusing : Doors::eOpen;
    if (!(words >> doors.wait) && !words.eof()) return "no: the seconds come first";
    std::getline(words >> std::ws, text);
    if (!text.empty()) doors.textKey = text;
    if (isMaintenance) doors.notice = text;
    if (verb == "open") mAll->server.Mend();
    mHost.Do([&] {
        mAll->doors = doors;
        if (!isMaintenance) return;
        mAll->lobby.CloseForMaintenance();
        mAll->tables.CloseForMaintenance(doors.textKey);
    });
    return "ok";
}

std::string StandIn::Spoil(std::string_view what, std::string_view how, int times, double number) {
    static constexpr std::string_view kHow[] = {"silent", "delay", "refuse", "drop",
                                                "cut",    "split", "join",   "nonsense"};
    const auto* kind = std::find(std::begin(kHow), std::end(kHow), how);
    if (kind == std::end(kHow)) return "no: HOW is silent, delay, refuse, drop, cut, split, join or nonsense";
    Fault fault{.kind = static_cast<Fault::eKind>(kind - kHow), .times = times, .seconds = number};
    if (number) fault.error = static_cast<uint16_t>(number);
    int id = 0;
    if (what == "link")
        mAll->server.SpoilOpening(fault);
    else if (what.starts_with('/'))
        mAll->server.SpoilHttp(std::string(what), fault);
    else if (std::from_chars(what.data(), what.data() + what.size(), id).ec == std::errc())
        mAll->server.Spoil(static_cast<eMsgId>(id), fault);
    else
        return "no: WHAT is link, the number of a message or a path";
    return "ok";
}

}  // namespace cr::standin
