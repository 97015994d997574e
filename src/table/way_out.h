#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/delegate.h"

namespace cr {

/// What leaving would cost at this moment.
struct LeavingPrice {
    enum eMoney { eGold, eGems, eChips };
    int64_t sum = 0;
    eMoney money = eGold;
    bool isPaid = false;     ///< before: it only doesn't come back
    bool hasCards = false;   ///< that could still win
    bool isUnknown = false;  ///< from a lost link on, until the player has been told how the round stands
    bool IsFree() const { return sum <= 0 && !hasCards && !isUnknown; }
    bool operator==(const LeavingPrice&) const = default;
};

/// The question before a player gives up a seat, the same at all tables. A game says what it costs, and how one goes.
class WayOut {
public:
    enum eWay { eLeave, eSwitch };
    /// Where nothing is lost, the player goes at once. While the question stands it names what would be taken now.
    static void Ask(eWay way, std::function<LeavingPrice()> price, Action go);
    /// About a seat that costs nothing, and yet is worth a question.
    static void AskFor(const std::string& words, Action go);
    static void Close();
};

}  // namespace cr
