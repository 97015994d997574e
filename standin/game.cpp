/*
 * Keeps the games by type as AddGame objects enter them, and makes the usual stakes.
 */
#include "standin/game.h"

#include <limits>

#include "standin/tables.h"

namespace cr::standin {

std::map<int, Game>& Game::Known() {
    // Made at the first call, so AddGame objects in other files can register in any order before
    // main.
    static std::map<int, Game> games;
    return games;
}

AddGame::AddGame(int gameType, Game game) {
    Game::Known()[gameType] = std::move(game);
}

std::vector<Game::Stake> MakeStakes(int leastBets) {
    std::vector<Game::Stake> stakes;
    constexpr int kMostBets = 10'000;
    for (int bet : {10, 50, 200, 1000, 5000, 20000}) stakes.push_back({bet * leastBets, bet * kMostBets, bet});
    stakes.back().most = std::numeric_limits<int32_t>::max();
    return stakes;
}

}  // namespace cr::standin
