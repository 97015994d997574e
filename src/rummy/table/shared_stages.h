#pragma once
#include <functional>
#include <vector>

#include "core/msg_mgr.h"
#include "rummy/table/stage.h"

namespace cr {

struct GameStageUtil {
    /// Whether the table's view stands. Without it a stage shows nothing, and the round goes on.
    static bool CheckGameView();
};

/// A stage that hears the bus while it runs, and no longer.
class ListeningStage : public IGameStage, public IMsg {
public:
    bool HandleMsg(int sender, eMsg id, const Extra& extra) final;

protected:
    void Listen(std::vector<eMsg> ids);
    void StopListening();
    virtual void OnMsg(eMsg id, const Extra& extra) = 0;

private:
    std::vector<eMsg> mMs;
};

/// Says that the table waits for more players.
class GinWaitRivalStage : public IGameStage {
public:
    explicit GinWaitRivalStage(std::function<bool()> showWaitRival) : mShowWaitRival_(std::move(showWaitRival)) {}
    int stageName() const override { return 1; }
    void begin() override;
    void end() override;

private:
    const std::function<bool()> mShowWaitRival_;
};

}  // namespace cr
