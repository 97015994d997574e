/*
 * Numbers the three stages of a red-black round and declares the system that builds them and turns
 * a result message into the settlement stage.
 */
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
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    RedBlackFightData& mData;
};

}  // namespace cr
