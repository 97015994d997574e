#pragma once
#include "table/stage_system.h"

namespace cr {

class Rummy500Data;

enum eRY500Stage { eEnterGame, eDealingCard, ePlay, eSettlement, eNextRoundReady };

class Rummy500Stages : public StageSystem {
public:
    explicit Rummy500Stages(Rummy500Data& data) : mData(data) {}
    void InitStage() override;

private:
    Rummy500Data& mData;
};

}  // namespace cr
