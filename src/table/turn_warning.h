#pragma once
#include <functional>

#include "core/audio_mgr.h"
#include "core/system_base.h"

namespace cr {

/// Reminds the player that the own turn's time runs out, in games that are built from systems.
class TurnWarningSystem : public SystemBase {
public:
    explicit TurnWarningSystem(std::function<bool()> isMyTurn);
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    const std::function<bool()> mIsMyTurn;
    Ref<AudioSource> mTurnOverTimeAudio;
};

}  // namespace cr
