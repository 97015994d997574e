#pragma once
#include <string>
#include <string_view>

#include "standin/billing.h"
#include "standin/content_server.h"
#include "standin/doors.h"
#include "standin/kit.h"
#include "standin/lesson_tables.h"
#include "standin/lobby_server.h"
#include "standin/login_server.h"
#include "standin/players.h"
#include "standin/tables.h"

namespace cr::standin {

/// All servers that a client meets, on one port: content, log-in, lobby and tables.
class StandIn {
public:
    struct Settings {
        std::string players;  ///< the file that keeps them; none: forgotten at the end
        std::string content;  ///< folder of a published release
        uint64_t seed = 1;
        Host::eClock clock = Host::eReal;
    };
    explicit StandIn(const Settings& settings);
    ~StandIn();

    bool IsOk() const { return mAll->players.IsOpen(); }
    uint16_t Listen(uint16_t port = 0);  ///< 0: any free one. Returns it, 0 when it is taken

    // What tests and games use.
    Host& GetHost() { return mHost; }
    Server& GetServer() { return mAll->server; }  ///< to spoil answers, cut links
    // Host's thread:
    Players& GetPlayers() { return mAll->players; }
    Tables& GetTables() { return mAll->tables; }
    LobbyServer& GetLobby() { return mAll->lobby; }
    Billing& GetBilling() { return mAll->billing; }

    /// Tells the servers how to behave; any thread. Also by POST to /control. Answers "ok", or what it expects.
    ///     open                             all is well again
    ///     refuse [SECONDS [KEY]]           log-ins: come back later, and the text to show
    ///     maintenance [SECONDS [TEXT]]     the same, and lobby and tables close. Both last until open
    ///     spoil WHAT HOW [TIMES [NUMBER]]  answers: WHAT is "link", the number of a message, or a path of HTTP. HOW is
    ///                                      silent, delay (by NUMBER seconds), refuse (with error NUMBER), drop, cut,
    ///                                      split, join, nonsense. TIMES -1: for ever
    ///     drop                             cuts every link
    ///     notice TITLE|TEXT                a notice in the lobby, also for those who come later
    ///     marquee TEXT                     a line that runs through every lobby
    ///     pace NUMBER                      tables pause, and simple players think, so many times as quickly
    ///     crowd NUMBER                     simple players that may come to a table
    ///     luck [ROUNDS [ROLE]]             deals the player, or the first one, the winning hand. ROUNDS below 0: the
    ///                                      losing one, where it is for all (red versus black)
    ///     knock [ROUNDS [ROLE]]            the same, but in 10-card gin the hand can only knock
    ///     deny MESSAGE [TIMES]             tables refuse these requests: unlike a spoilt answer, nothing was done
    ///     billing CALL ANSWER [TIMES]      the phones' store fails: Connect, GetGoods, Buy, CheckConsume or Consume
    ///     offer INDEX [SECONDS]            a special offer for everyone who is here
    ///     tournament PHASE                 goes on to sign-up, game or award
    ///     wheel OUTER INNER [OUTER INNER]  rows of the next result on the wheel of fortune
    ///     spin OUTER INNER                 places of the next lucky spin
    ///     quiet                            no gift opens a page by itself from tomorrow on, nor for who is new
    ///     matches                          all matches with bets of players end now
    ///     clock                            from now on, clients hear the time each second: they would count on while a
    ///                                      test turns it by hand
    ///     tables                           answers with all tables, their cards and money, as JSON
    std::string Control(std::string_view line);

private:
    std::string Spoil(std::string_view what, std::string_view how, int times, double number);
    void CloseUnsaved();

    struct All {
        All(Host& host, const Settings& settings);
        Doors doors;
        Players players;
        Server server;
        Billing billing;
        ContentServer content;
        LoginServer login;
        Tables tables;
        LessonTables lessons;
        LobbyServer lobby;
    };
    Host mHost;
    std::unique_ptr<All> mAll;  ///< ends on the host's thread, between two calls
};

}  // namespace cr::standin
