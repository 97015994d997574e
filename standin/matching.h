#pragma once
#include <optional>
#include <string>

#include "contracts/common.pb.h"
#include "standin/doors.h"
#include "standin/game.h"
#include "standin/kit.h"

namespace cr::standin {

class Table;
class Tables;

/// Who sits with whom. People come to a table of their game and stake that has a seat, or to a new one; they don't come
/// in the middle of a round if they would have to wait. Whoever plays somewhere already goes back there. A private
/// table is open to all who know its number, and to nobody else. Simple players, whom the table itself plays, fill it
/// up (Table::Gather) or are invited.
class Matching {
public:
    struct Wish {
        gin::common::GameDetail detail;  ///< the type, and more rules where a game has a choice
        int stake = 0;                   ///< which of the game's
        bool isPrivate = false;
        int64_t privateId = 0;  ///< 1: a new table
    };
    struct Place {
        int64_t id = 0;
        gin::common::GameDetail detail;
    };

    Matching(Tables& tables, Players& players, uint64_t seed) : mTables(tables), mPlayers(players), mSeed(seed) {}

    eServerError Match(const std::string& role, const Wish& wish, Place& found);
    /// The seat to which this player has never come is free again.
    void Cancel(const std::string& role);
    std::optional<Place> FindPlace(const std::string& role) const;
    /// The player asks for another table like this one.
    void Switch(Table& from, int seat, const Frame& ask);
    /// A simple player is invited and comes after a moment, while there is a seat.
    void Invite(int64_t table, const Players::Info& guest);

private:
    struct Choice {
        Table* table = nullptr;
        int seat = -1;  // none: it is full
    };
    /// Not the table that the player comes from.
    eServerError Choose(const Players::Info& player, const Wish& wish, const Table* from, Choice& choice);
    Choice FindPublic(const Game& game, const Game::Stake& stake, const Wish& wish, const Table* from) const;
    Table& Open(const Game& game, const Game::Stake& stake, const Wish& wish, const std::string& host);

    Tables& mTables;
    Players& mPlayers;
    const uint64_t mSeed;
    int64_t mOpened = 1;
    int64_t mLastNumber = 1;  // which stands for a new table
};

}  // namespace cr::standin
