/*
 * Chooses a sound when the hand is grouped anew or a card has left it. Each message goes through
 * the parts in order until one takes it; after a discard the parts are then asked for a key, and
 * the first that isn't 0 is played.
 */
#include "rummy/table/sounds.h"

namespace cr {

HandleCardSound::HandleCardSound(Parts parts)
    : BusModel({eMsg::eCalcedGin10Groups, eMsg::eCalcedGin13Groups, eMsg::eDiscardCardFreshEnd}),
      mCamp_(std::move(parts)) {}

void HandleCardSound::OnInit(game_view&) {
    mAudio_ = AudioMgr::Instance()->CreateAudioSource("GinGamePlayingAudio", true);
}

void HandleCardSound::OnClose() {
    if (mAudio_) AudioMgr::Instance()->ReleaseAudioSource(mAudio_.Get());
}

void HandleCardSound::Play(int sound) const {
    if (mAudio_ && !mAudio_->IsPlaying()) AudioMgr::Instance()->PlayOneShot(mAudio_.Get(), sound);
}

void HandleCardSound::OnMsg(eMsg id, const Extra&) {
    for (auto& part : mCamp_)
        if (part->HandleMsg(id, *this)) break;
    if (id != eMsg::eDiscardCardFreshEnd) return;
    for (auto& part : mCamp_)
        if (const int sound = part->GetSoundsKey()) return Play(sound);
}

bool GinGenSounds::HandleMsg(eMsg, const HandleCardSound& sound) {
    if (!mGetIsGen()) return false;
    sound.Play(eSound::eCanDeclare);
    return true;
}

bool GinPointSounds::HandleMsg(eMsg id, const HandleCardSound&) {
    if (id != eMsg::eDiscardCardFreshEnd) {
        // Grouping sets only the first base. From 65 points, regrouped to 47 and then discarded
        // down to 40, the saving is 25, not 7.
        if (point < 0) point = mGetInvalideNumber();
        return false;
    }
    const int before = std::exchange(point, mGetInvalideNumber());
    sub = before - point;
    return false;
}

}  // namespace cr
