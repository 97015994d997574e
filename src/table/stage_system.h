#pragma once
#include "core/system_base.h"
#include "table/own_tween.h"
#include "table/stage.h"

namespace cr {

/// The stages of a game that is built from systems: the bus plays them. Made by MakeStageSystem or MakeStages.
class StageSystem : public SystemBase, public StageMgrBase {
public:
    void InitStage() override {}
    void Add(std::unique_ptr<IGameStage> stage) { mStages.push_back(std::move(stage)); }
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;
    void EndGame() override;
};

/// One of them, with a show that stops when the stage ends.
template <auto Name, class Table>
class TableStage : public IGameStage {
public:
    explicit TableStage(Table& table) : mTable(table) {}
    int stageName() const override { return static_cast<int>(Name); }
    void end() override { mTween.Kill(); }

protected:
    Table& mTable;
    OwnTween mTween;
};

template <class T, class... A>
std::shared_ptr<T> MakeStageSystem(A&&... a) {
    auto stages = MakeSystem<T>(std::forward<A>(a)...);
    stages->InitStage();
    return stages;
}

/// In the order of their names.
template <class... Stages, class Table>
std::shared_ptr<StageSystem> MakeStages(Table& table) {
    auto stages = MakeSystem<StageSystem>();
    (stages->Add(std::make_unique<Stages>(table)), ...);
    return stages;
}

}  // namespace cr
