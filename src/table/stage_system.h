#pragma once
#include "core/system_base.h"
#include "table/stage.h"

namespace cr {

/// The stages of a game that is built from systems: the bus plays them. Made by MakeStageSystem.
class StageSystem : public SystemBase, public StageMgrBase {
public:
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;
    void EndGame() override;
};

template <class T, class... A>
std::shared_ptr<T> MakeStageSystem(A&&... a) {
    auto stages = MakeSystem<T>(std::forward<A>(a)...);
    stages->InitStage();
    return stages;
}

}  // namespace cr
