#pragma once
#include "table/stage_system.h"

namespace cr {

class MalayRyData;

enum eMalayRyStage { eEnterGame, eGameBegin, eGamePlay, eSettlement, eGameReBegin };

class MalayRyStages : public StageSystem {
public:
    explicit MalayRyStages(MalayRyData& data) : mData(data) {}
    void InitStage() override;

private:
    MalayRyData& mData;
};

}  // namespace cr
