#pragma once
#include "contracts/game_betting.pb.h"
#include "lobby/game_lobby.h"

namespace cr {

/// Matches for tests.
inline gin::game::WinningGoalsItem MakeGame(int64_t race, int beginsIn, const char* sport = "SOCCER") {
    gin::game::WinningGoalsItem m;
    m.set_raceid(race);
    m.set_label(sport);
    m.set_matchsystemdate(std::to_string(GameLobby::Instance()->ServerTime() + beginsIn));
    m.set_matchlocaldate("26/12 20:15");
    m.set_racecategory("Harbour Cup");
    m.set_teama("Green Valley");
    m.set_teamb("Old Town Rangers");
    m.set_ateamemblemurl("");
    m.set_bteamemblemurl("");
    m.set_atoconcede(0);
    m.set_btoconcede(0);
    m.set_abettotal(9);
    m.set_abetamount(9000);
    m.set_bbettotal(3);
    m.set_bbetamount(3000);
    m.set_currencycategory(0);
    m.set_singlebetgold(1000);
    m.set_singlebetgem(10);
    m.set_isfeature(1);
    m.set_datastate(1);
    return m;
}

}  // namespace cr
