/*
 * Answers whether a game is running by looking for a count above zero in the array that all InGame
 * objects add to and subtract from.
 */
#include "core/in_game.h"

#include <algorithm>

#include "engine/log.h"

namespace cr {

bool InGame::Any(bool showLog) {
    if (showLog) {
        auto is = [](eTable t) { return sRunning[t] ? "True" : "False"; };
        LogWarning("isInGame: gin13:{},gin10:{},teenpatti:{},rummy500:{},redblack:{},malayRy:{}", is(eGin13),
                   is(eGin10), is(eTeenPatti), is(eRummy500), is(eConnection), is(eMalayRy));
    }
    return std::any_of(sRunning.begin(), sRunning.end(), [](int n) { return n > 0; });
}

}  // namespace cr
