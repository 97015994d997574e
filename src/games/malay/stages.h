#pragma once
#include "table/stage_system.h"

namespace cr {

class MalayRyData;

enum eMalayRyStage { eEnterGame, eGameBegin, eGamePlay, eSettlement, eGameReBegin, eBack2Lobby };

class MalayRyStages : public StageSystem {
public:
    explicit MalayRyStages(MalayRyData& data) : StageSystem(eBack2Lobby), mData(data) {}
    void InitStage() override;
    void EndGame() override;

    /// The table that ends now is entered again at once: no way leads through the lobby.
    static inline bool sGoesOn = false;

private:
    MalayRyData& mData;
};

}  // namespace cr
