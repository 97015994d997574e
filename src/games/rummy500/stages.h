#pragma once
#include "table/stage_system.h"

namespace cr {

class Rummy500Data;

enum eRY500Stage { eEnterGame, eDealingCard, ePlay, eSettlement, eNextRoundReady, eBack2Lobby };

class Rummy500Stages : public StageSystem {
public:
    explicit Rummy500Stages(Rummy500Data& data) : StageSystem(eBack2Lobby), mData(data) {}
    void InitStage() override;
    void EndGame() override;

    /// The table that ends now is entered again at once: no way leads through the lobby.
    static inline bool sGoesOn = false;

private:
    Rummy500Data& mData;
};

}  // namespace cr
