/*
 * Joins all servers behind one port and lets lines of text change how they behave. Frames go to
 * the lobby, the lessons or the tables by the path of their link, and a few HTTP paths are
 * answered right here. The parts share one Doors value, which says whether clients are let in, so
 * closing means setting it and then telling lobby and tables. Commands run on the host's thread,
 * where the parts are also built and destroyed.
 */
#include "standin/stand_in.h"

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>

#include "contracts/game_table.pb.h"

namespace cr::standin {

namespace {

std::string ToJson(const std::vector<Table::Truth>& tables) {
    // Made an array at once, so that no tables give [] and not null.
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
                       {"melds", t.melds},
                       {"more", t.more},
                       {"pot", t.pot},
                       {"kept", t.kept},
                       {"moved", t.moved}});
    return all.dump();
}

}  // namespace

// Members are built in the order of their declaration in the class, so doors and commands exist
// before content, login and lobby take them. Billing keeps its file beside that of the players:
// players.db leads to players.db.billing, and without a players' file billing gets no name either.
StandIn::All::All(Host& host, const Settings& settings)
    : players(host, settings.players),
      server(host),
      billing(server, settings.players.empty() ? "" : settings.players + ".billing"),
      content(server, settings.content, doors),
      login(server, players, doors),
      tables(host, players, settings.seed),
      lessons(host, players),
      lobby(host, players, tables, billing, content, doors, commands) {
    // The path says who is meant.
    server.OnOther([this](const LinkPtr& link, const Frame& frame) {
        if (link->GetPath() == LobbyServer::kPath) lobby.Handle(link, frame);
        // Lessons share the path of the tables and look at a frame first. The tables get it only
        // when Handle returned false.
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
        AddCommands();
    });
    // The status is 200 even for a line that was not understood, so a caller has to read the body.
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
        // Cleared first, so that a write that fails while the parts end cannot call CloseUnsaved,
        // which needs mAll.
        mAll->players.mOnCannotWrite = nullptr;
        mAll.reset();
        mHost.CancelAll();  // what fell due meanwhile would call who is gone
    });
}

/// Nobody may hear of a win that is not written down: the links end now, the tables when the running call has returned.
void StandIn::CloseUnsaved() {
    // Set before anything closes, so that a client that comes back at once already finds the doors
    // shut.
    mAll->doors = {.state = Doors::eCannotSave, .textKey = "TIPS_NO_ROOM"};
    gin::game::MaintenanceInfo info;
    info.set_maintenancemsg(mAll->doors.textKey);
    for (auto& link : mAll->server.GetLinks()) {
        if (link->GetPath() != Tables::kPath) continue;
        // The reason has to go out before the link is closed. Links to the lobby are skipped here,
        // as the lobby is closed by its own call below.
        link->Send(eMsgId::CMD_S2C_GAME_MAINTENANCE, info, 0, eMaintenance);
        link->Close();
    }
    mAll->lobby.CloseForMaintenance();
    mHost.Post([this] {
        // The destructor may have emptied mAll by the time this runs.
        if (mAll) mAll->tables.CloseForMaintenance(mAll->doors.textKey);
    });
}

uint16_t StandIn::Listen(uint16_t port) {
    port = mAll->server.Listen(port);
    // Log-in and lobby must know the real port, which for Listen(0) is known only now.
    mHost.Do([&] {
        mAll->login.SetLobbyPort(port);
        mAll->lobby.SetPort(port);
    });
    return port;
}

std::string StandIn::Control(std::string_view line) {
    std::string answer;
    // The lambda writes to a local variable, so this relies on Do returning only after it has run.
    mHost.Do([&] { answer = mAll->commands.Run(line); });
    return answer;
}

void StandIn::AddCommands() {
    using Words = std::istringstream;
    Commands& c = mAll->commands;
    // The commands below capture this by reference. That means the object within mAll, not the
    // local name, so they may outlive this method.
    Tables& tables = mAll->tables;

    // Whether anybody is let in.

    c.Add("open", "all is well again", [this](Words&) {
        // Ends the server's faults and the closing only. What was set in the tables, such as pace
        // and crowd, is not touched here.
        mAll->server.Mend();
        mAll->doors = {};
        return Commands::kDone;
    });
    c.Add("refuse [SECONDS [KEY]]", "log-ins: come back later, and the text to show. Lasts until open",
          [this](Words& words) { return Close(words, Doors::eRefusing); });
    c.Add("maintenance [SECONDS [TEXT]]", "as refuse, and lobby and tables close", [this](Words& words) {
        // A line that Close does not understand leaves everything open.
        const std::string answer = Close(words, Doors::eInMaintenance);
        if (answer != Commands::kDone) return answer;
        mAll->lobby.CloseForMaintenance();
        mAll->tables.CloseForMaintenance(mAll->doors.textKey);
        return answer;
    });

    // What goes wrong.

    c.Add(
        "spoil WHAT HOW [TIMES [NUMBER]]",
        "answers: WHAT is link, the number of a message, or a path of HTTP. HOW is silent, delay (by NUMBER seconds), "
        "refuse (with error NUMBER), drop, cut, split, join or nonsense. TIMES -1: for ever",
        [this](Words& words) { return Spoil(words); });
    c.Add("drop", "cuts every link", [this](Words&) {
        for (auto& link : mAll->server.GetLinks()) link->Drop();
        return Commands::kDone;
    });
    c.Add("deny MESSAGE [TIMES]", "tables refuse these requests: unlike a spoilt answer, nothing was done",
          [&tables](Words& words) {
              int id = 0, times = 1;
              if (!(words >> id)) return Commands::kNotUnderstood;
              // Without a second number the reading fails at the end of the line and times keeps
              // its 1.
              words >> times;
              tables.Deny(static_cast<eMsgId>(id), times);
              return Commands::kDone;
          });

    // How tables are.

    c.Add("pace NUMBER", "tables pause, and simple players think, so many times as quickly", [&tables](Words& words) {
        double pace = 0;
        if (!(words >> pace) || pace <= 0) return Commands::kNotUnderstood;
        tables.mPace = pace;
        return Commands::kDone;
    });
    c.Add("crowd NUMBER", "simple players that may come to a table", [&tables](Words& words) {
        int crowd = 0;
        if (!(words >> crowd)) return Commands::kNotUnderstood;
        tables.mCrowd = crowd;
        return Commands::kDone;
    });
    // This helper is used only while AddCommands runs and may hold c by reference. The inner
    // lambda is kept, so it takes isToKnock by value.
    auto addLuck = [&](const char* usage, const char* does, bool isToKnock) {
        c.Add(usage, does, [&tables, isToKnock](Words& words) {
            int rounds = 1;
            std::string role;
            // Tells a missing number from a wrong one: "luck" fails at the end of the line and
            // means 1 round, "luck phone" fails before it and is refused. With "luck 2" the role
            // stays empty.
            if (!(words >> rounds) && !words.eof()) return Commands::kNotUnderstood;
            words >> role;
            tables.SetLuck(role, rounds, isToKnock);
            return Commands::kDone;
        });
    };
    addLuck("luck [ROUNDS [ROLE]]",
            "deals the player, or the first one, the winning hand. ROUNDS below 0: the losing one, where it is for all "
            "(red versus black)",
            false);
    addLuck("knock [ROUNDS [ROLE]]", "as luck, but in 10-card gin the hand can only knock", true);
    c.Add("tables", "answers with all tables, their cards and money, as JSON",
          [&tables](Words&) { return ToJson(tables.GetTruth()); });
}

std::string StandIn::Close(std::istringstream& words, Doors::eState state) {
    // Filled aside and assigned at the end, so that a line that is refused changes nothing.
    Doors doors{.state = state};
    if (!(words >> doors.wait) && !words.eof()) return Commands::kNotUnderstood;
    std::string text;
    // The text is the whole rest of the line: "maintenance 5 Back at noon." gives a wait of 5 and
    // the text "Back at noon." Without one the default textKey stays.
    std::getline(words >> std::ws, text);
    if (!text.empty()) doors.textKey = text;
    if (state == Doors::eInMaintenance) doors.notice = text;
    mAll->doors = doors;
    return Commands::kDone;
}

std::string StandIn::Spoil(std::istringstream& words) {
    // The order must be that of Fault::eKind, because the index found here is cast to it: "refuse"
    // is 2.
    static constexpr std::string_view kHow[] = {"silent", "delay", "refuse", "drop",
                                                "cut",    "split", "join",   "nonsense"};
    std::string what, how;
    int times = 1, id = 0;
    double number = 0;
    // Words left out at the end keep their defaults, so "spoil link drop" works once, with number
    // 0.
    words >> what >> how >> times >> number;
    const auto* kind = std::ranges::find(kHow, how);
    if (kind == std::end(kHow)) return Commands::kNotUnderstood;
    Fault fault{.kind = static_cast<Fault::eKind>(kind - kHow), .times = times, .seconds = number};
    // The one number serves both as seconds and as error. At 0 the fault keeps its own default
    // error.
    if (number) fault.error = static_cast<uint16_t>(number);
    // Tried in this order: the word link, a path, a number. "none" is none of these and spoils
    // nothing.
    if (what == "link")
        mAll->server.SpoilOpening(fault);
    else if (what.starts_with('/'))
        mAll->server.SpoilHttp(what, fault);
    else if (std::from_chars(what.data(), what.data() + what.size(), id).ec == std::errc())
        mAll->server.Spoil(static_cast<eMsgId>(id), fault);
    else
        return Commands::kNotUnderstood;
    return Commands::kDone;
}

}  // namespace cr::standin
