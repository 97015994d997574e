#pragma once
#include "table/stage_system.h"

namespace cr {

class RedBlackFightData;

/// The stages of a round.
class RedBlackFightStages : public StageSystem {
public:
    enum { eEnterGame, eRoundBegin, eSettlement };

    explicit RedBlackFightStages(RedBlackFightData& data) : mData(data) {}
    void InitStage() override;
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    RedBlackFightData& mData;
};

}  // namespace cr
