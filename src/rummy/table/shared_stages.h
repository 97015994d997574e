#pragma once
#include <string>
#include <vector>

#include "core/msg_mgr.h"
#include "engine/node.h"
#include "rummy/table/stage.h"

namespace cr {

struct GameStageUtil {
    /// Whether the table's view stands. Without it a stage shows nothing, and the round goes on.
    static bool CheckGameView();
    /// From one stage to the next, while the table runs.
    static void Play(int stage);
};

/// An animation on a thing of its own in the scene, which is there while the stage runs.
template <class Ani>
class StageAnimation {
public:
    Ani* Make(int stage) {
        mAni_ = Node::Create(std::to_string(stage))->template Add<Ani>();
        return mAni_.Get();
    }
    Ani* Get() const { return mAni_.Get(); }
    void Destroy() {
        if (mAni_) mAni_->GetNode()->Destroy();
    }

private:
    Ref<Ani> mAni_;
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
    int stageName() const override { return 1; }
    void begin() override;
    void end() override;
};

}  // namespace cr
