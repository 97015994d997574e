/*
 * Builds ready-filled server messages for tests. Times are set from the server's clock, so
 * GameLobby has to exist, and a countdown starts at the same value whenever a test runs. Callers
 * change single fields afterwards.
 */
#pragma once
#include "contracts/game_betting.pb.h"
#include "contracts/role_compete.pb.h"
#include "lobby/game_lobby.h"

namespace cr {

/// Matches for tests.
inline gin::game::WinningGoalsItem MakeGame(int64_t race, int beginsIn, const char* sport = "SOCCER") {
    gin::game::WinningGoalsItem m;
    m.set_raceid(race);
    m.set_label(sport);
    m.set_matchsystemdate(std::to_string(GameLobby::Instance()->ServerTime() + beginsIn));
    // A fixed text that does not follow beginsIn.
    m.set_matchlocaldate("26/12 20:15");
    m.set_racecategory("Harbour Cup");
    m.set_teama("Green Valley");
    m.set_teamb("Old Town Rangers");
    m.set_ateamemblemurl("");
    m.set_bteamemblemurl("");
    m.set_atoconcede(0);
    m.set_btoconcede(0);
    // Nine bets make 9000 and three make 3000, which fits the single bet of 1000 below.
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

/// The tournament, for tests: 1 takes people in, 2 plays, 3 is over.
inline gin::role::PrixState MakeTournament(int state, int seconds, int award = 0) {
    gin::role::PrixState news;
    news.set_gametype(100);
    news.set_state(state);
    news.set_endsec(GameLobby::Instance()->ServerTime() + seconds);
    // An award of 0 leaves the reward unset, not set to zero.
    if (award) {
        news.mutable_reward()->set_rewardtype(0);
        news.mutable_reward()->set_rewardnum(award);
    }
    return news;
}
inline gin::role::PrixSignUpInfoS2C MakeSignUps(bool isSigned, int people, int gold) {
    gin::role::PrixSignUpInfoS2C info;
    // The same game type as in MakeTournament, so both messages speak of one tournament.
    info.set_gametype(100);
    info.set_signupnum(people);
    info.set_poolgold(gold);
    info.set_issigned(isSigned);
    return info;
}

}  // namespace cr
