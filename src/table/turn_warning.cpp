/*
 * Vibrates and plays a sound when the time warning arrives during the own turn, and stops that
 * sound once a fresh turn begins. The audio source is made with the system and handed back in
 * UnRegistMsg.
 */
#include "table/turn_warning.h"

#include "core/system_setting.h"
#include "engine/platform.h"

namespace cr {

static constexpr eMsg kWarning[] = {eMsg::eTurnTimeWarn, eMsg::eFreshTurn};

TurnWarningSystem::TurnWarningSystem(std::function<bool()> isMyTurn)
    : mIsMyTurn(std::move(isMyTurn)),
      mTurnOverTimeAudio(AudioMgr::Instance()->CreateAudioSource("turnover_timeaudio", true)) {}

std::span<const eMsg> TurnWarningSystem::Hears() const {
    return kWarning;
}

void TurnWarningSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    if (mTurnOverTimeAudio) AudioMgr::Instance()->ReleaseAudioSource(mTurnOverTimeAudio.Get());
}

bool TurnWarningSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    // Without an audio source the warning is left out altogether, the vibration too.
    if (!mTurnOverTimeAudio) return false;
    if (id == eMsg::eFreshTurn) {
        mTurnOverTimeAudio->Stop();
    } else if (mIsMyTurn()) {
        if (SystemSetting::Instance()->Vibration()) Platform::Get().device->Vibrate(500);
        AudioMgr::Instance()->PlayOneShot(mTurnOverTimeAudio.Get(), eSound::eTimeRunsOut);
    }
    return false;
}

}  // namespace cr
