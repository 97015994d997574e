#pragma once
#include <string>
#include <vector>

#include "core/msg_mgr.h"
#include "engine/node.h"
#include "table/stage.h"

namespace cr {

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

}  // namespace cr
