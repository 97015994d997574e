/*
 * Runs the stages of a table one at a time, and replays them from the first when the table is
 * recovered.
 */
#include "table/stage.h"

#include "engine/log.h"

namespace cr {

IGameStage* StageMgrBase::GetStage(int stage) {
    for (auto& s : mStages)
        if (s->stageName() == stage) return s.get();
    const char* name = StageName(stage);
    LogError("没有对应的stage:{}", name ? name : std::to_string(stage));
    return nullptr;
}

void StageMgrBase::PlayStage(int stagePro) {
    IGameStage* stage = GetStage(stagePro);
    if (!stage) {
        LogError("stage is null:{}", stagePro);
        return;
    }
    // Refused before anything has ended, so the running stage goes on untouched.
    if (mCurrentStage == stage && !stage->CanRepeat()) {
        LogError("stage:{}已经运行起来了!", stagePro);
        return;
    }
    EndStage();
    LogWarning("gameStage is begin:{}", stage->stageName());
    // Set before begin, which may itself ask for the next stage: this one is then ended inside its
    // own begin, and the newer one stays current.
    mCurrentStage = stage;
    stage->begin();
}

void StageMgrBase::EndStage() {
    // Cleared first: an end that ends the stage once more finds nothing to do.
    if (IGameStage* stage = std::exchange(mCurrentStage, nullptr)) stage->end();
}

void StageMgrBase::Recovery() {
    EndStage();
    const int last = GetRecoverStage();
    // The index is played as a stage's number, so mStages must be in the order of their numbers,
    // from 0. With 2 as the last, 0, 1 and 2 begin in turn, each ending the one before, and 2
    // stays running.
    for (size_t i = 0; i < mStages.size(); ++i) {
        PlayStage(static_cast<int>(i));
        if (mStages[i]->stageName() == last) return;
    }
}

}  // namespace cr
