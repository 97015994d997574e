#pragma once
#include "rummy/table/round_stages.h"

namespace cr {

/// The stages of a round of points. The server's messages begin most of them; the rest follow from the one before.
class Gin13GameStageMgr : public StageMgrBase, public RoundStages {
public:
    enum eGameStage { eDeclare = eThrowCard + 1, eEndEffect, eJieSuan };
    void InitStage() override;

protected:
    const char* StageName(int stage) const override;
    /// How a round ends, and what shows its result.
    void InitStage(std::unique_ptr<IGameStage> endEffect, std::unique_ptr<IGameStage> result);
};

/// Counts down to the next round. For a game that announces it and shows nothing else meanwhile; none here does.
class Gin13CountDownStage : public IGameStage {
public:
    int stageName() const override { return RoundStages::eEnterGame; }
    void begin() override;
    void end() override;
};

class Gin13PoolGameStageMgr : public Gin13GameStageMgr {
public:
    void InitStage() override;
};

class Gin13PRIXGameStageMgr : public Gin13GameStageMgr {
public:
    void InitStage() override;
};

}  // namespace cr
