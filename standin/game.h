#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "standin/players.h"

namespace cr::standin {

class Table;

constexpr int kHouseShare = 5;  ///< of what winners get, per cent

/// What a game registers with.
struct Game {
    struct Stake {
        int least, most;  ///< money that a player may bring
        int bet;
    };
    int seats = 2;
    std::vector<Stake> stakes;
    std::function<std::unique_ptr<Table>()> make;
    eMoney money = eGold;
    int least = 2;    ///< players for a round
    int seatGap = 1;  ///< how far apart clients show the seats
    int crowd = 1;    ///< as many times the usual number of simple players come

    /// Bets that players bring to the table, of their gold. They play with these alone, and their accounts stay as they
    /// are until they leave. 0: they play with all they have.
    int buyIn = 0;

    /// Who comes while a round runs.
    enum eNewcomers {
        eWaits,    ///< is sent to another table if possible
        eWatches,  ///< until the next round
        ePlays,    ///< at once: bets are open to all. Rounds do not wait for players either
    } newcomers = eWaits;

    static std::map<int, Game>& Known();  ///< by type
};

/// Makes a game known. One line in its file, outside of all functions:
///     const AddGame kMalay(8, MakeMalay());
/// The type is what clients ask for.
struct AddGame {
    AddGame(int gameType, Game game);
};

/// The usual stakes; a player brings at least so many bets. The rich leave the small tables to others.
std::vector<Game::Stake> MakeStakes(int leastBets);

}  // namespace cr::standin
