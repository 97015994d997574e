#pragma once
#include <bitset>
#include <string>
#include <vector>

#include "contracts/msg_id.h"

namespace gin::game {
class GamePlay;
}

namespace cr::standin {

/// What a table has said since its round was announced, and to whom. Who comes back, or comes to watch, is told the
/// same again, in one message and in the same order, and the client plays it back at once. The secrets of the others
/// are not in it.
class Replay {
public:
    static constexpr size_t kMostSeats = 255;
    /// Of what is said: seats, and behind them all who come while the round runs.
    using Hearers = std::bitset<kMostSeats + 1>;
    static Hearers All() { return Hearers().set(); }
    static Hearers Only(int seat) { return Hearers().set(seat); }

    void Clear() { mWords.clear(); }  ///< the round is over
    void Keep(eMsgId id, std::string body, const Hearers& hearers) { mWords.push_back({id, std::move(body), hearers}); }
    /// Somebody else sits here now: what the one before was told is no business of theirs.
    void Seat(int seat);
    gin::game::GamePlay Tell(int seat, const std::string& role, int64_t table) const;

private:
    static constexpr size_t kLater = kMostSeats;  // who comes while the round runs
    struct Word {
        eMsgId id;
        std::string body;
        Hearers hearers;
    };
    std::vector<Word> mWords;
};

}  // namespace cr::standin
