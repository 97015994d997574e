/*
 * Lets the bus drive the stages: a play message starts the stage it names, and the game's end
 * stops the running one.
 */
#include "table/stage_system.h"

namespace cr {

std::span<const eMsg> StageSystem::Hears() const {
    static constexpr eMsg kHeard[] = {eMsg::ePlayStage};
    return kHeard;
}

bool StageSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    if (id == eMsg::ePlayStage) PlayStage(Read<eMsg::ePlayStage>(extra));
    return false;
}

void StageSystem::EndGame() {
    SystemBase::EndGame();
    EndStage();
}

}  // namespace cr
