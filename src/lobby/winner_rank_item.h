#pragma once
#include "engine/node.h"
#include "lobby/stake_records.h"

namespace cr {

constexpr int kAreaBits = 63;  ///< of what players call their area; the rest is their gender

/// A row of the ranking by games won.
class winnerRankItem : public Component {
public:
    void InitData(int index, const WinRateRankPlayerData& player);
};

}  // namespace cr
