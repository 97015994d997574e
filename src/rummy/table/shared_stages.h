#pragma once
#include "table/stage_parts.h"

namespace cr {

struct GameStageUtil {
    /// Whether the table's view stands. Without it a stage shows nothing, and the round goes on.
    static bool CheckGameView();
    /// From one stage to the next, while the table runs.
    static void Play(int stage);
};

/// Says that the table waits for more players.
class GinWaitRivalStage : public IGameStage {
public:
    int stageName() const override { return 1; }
    void begin() override;
    void end() override;
};

}  // namespace cr
