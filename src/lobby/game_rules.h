#pragma once
#include <array>
#include <string>

#include "lobby/lobby_types.h"

namespace gin::common {
class GameDetail;
}

namespace cr {
class Text;

/// A game and what matters about one of its tables, as players read it before they sit down.
struct GameRules {
    std::string game;
    struct Row {
        std::string label, value;
    };
    std::array<Row, 3> rows{};  ///< the stake first

    /// detail: of the 10-card game, which has a choice of rules.
    static GameRules Of(PlayMethodType game, int64_t stake, const gin::common::GameDetail& detail);
};

/// At gin, everybody pays this beside the stake. Who loses with any points gets it back.
constexpr int64_t GinJackpot(int64_t stake) {
    return stake / 5;
}

/// On a round's result: what a point costs, so that the sums can be followed. Off in a match, which has an entry.
void ShowStake(Text* words, bool isPerPoint);

}  // namespace cr
