/*
 * Plays effects and background music through AudioSource components, each of which drives named
 * players in the engine. AudioMgr turns a sound id into a clip, checks the settings and hands the
 * clip to a source. PreloadAudioClips puts a scene's clips into a shared map, which GetAudio
 * searches before the assets. Background music has one source, whose volume the fades move, while
 * mMusic remembers the id last asked for.
 */
#include "core/audio_mgr.h"

#include "core/animation_holder.h"
#include "core/system_setting.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/sound.h"

namespace cr {
namespace {

Sound& Player() {
    return Engine::Get().GetSound();
}

// Only a dot after the last slash starts an ending: "ui/click.ogg" becomes "ui/click", but "a.b/c"
// stays whole.
std::string_view WithoutEnding(std::string_view name) {
    const size_t dot = name.rfind('.');
    return dot == std::string_view::npos || name.find('/', dot) != std::string_view::npos ? name : name.substr(0, dot);
}

// The source must be alive when this is called, for its node becomes the owner; later steps check
// it again.
Tween VolumeTo(const Ref<AudioSource>& source, float to, float time) {
    return ValueTo([source] { return source ? source->GetVolume() : 0; },
                   [source](float v) {
                       if (source) source->SetVolume(v);
                   },
                   to, time)
        .SetOwner(source->GetNode());
}

}  // namespace

// --- Sources

std::string AudioSource::Name() const {
    static int sLast = 0;
    // The number is given on first use and then kept, so all later calls reach the same player.
    if (!mId) mId = ++sLast;
    return fmt::format("source {}", mId);
}

void AudioSource::Play() {
    // A paused source goes on with what it was playing, even if clip was changed; call Stop first
    // to start another.
    if (mPaused) return UnPause();
    if (!clip.empty()) Player().Play(Name(), clip, loop, mVolume, GetNode());
}

void AudioSource::PlayOneShot(const AudioClip& other) {
    if (other.empty()) return;
    std::erase_if(mShots, [](auto& name) { return !Player().IsPlaying(name); });
    // Takes the lowest number not in use: with "source 3.2" still sounding and "source 3.1" over,
    // the next shot is "source 3.1" again.
    int free = 1;
    auto name = [&] { return fmt::format("{}.{}", Name(), free); };
    while (std::find(mShots.begin(), mShots.end(), name()) != mShots.end()) ++free;
    mShots.push_back(name());
    Player().Play(mShots.back(), other, false, mVolume, GetNode());
}

void AudioSource::Pause() {
    if (!IsPlaying()) return;
    mPaused = true;
    Player().Pause(Name(), true);
}

void AudioSource::UnPause() {
    if (!std::exchange(mPaused, false)) return;
    Player().Pause(Name(), false);
}

void AudioSource::Stop() {
    mPaused = false;
    Player().Stop(Name());
    for (auto& name : mShots) Player().Stop(name);
    mShots.clear();
}

bool AudioSource::IsPlaying() const {
    if (Player().IsPlaying(Name())) return true;
    return std::any_of(mShots.begin(), mShots.end(), [](auto& name) { return Player().IsPlaying(name); });
}

void AudioSource::SetVolume(float v) {
    // Kept as well as applied, since clips and shots started later take it from here.
    mVolume = v;
    Player().SetVolume(Name(), v);
    for (auto& name : mShots) Player().SetVolume(name, v);
}

// --- The manager

void AudioMgr::OnCreate() {
    mBackGroundSound = Node::Create("global_backgroundsound", GetNode())->Add<AudioSource>();
    mEffectSound = Node::Create("global_effectsound", GetNode())->Add<AudioSource>();
}

// An id ends up as a preloaded clip if there is one, else as a path under "audio/". For
// "click.wav" the file looked for is "audio/click.ogg", and the result is "audio/click". An id
// without a name or a file gives an empty clip, which is not played.
AudioClip AudioMgr::GetAudio(int key) {
    if (key <= 0) return {};
    const std::string name = XLuaMgr::Instance()->sound_effects.GetStr(key, "sound_name");
    if (name.empty()) return {};
    AudioClip clip = PreloadAudioClips::GetClip(name);
    if (!clip.empty()) return clip;
    clip = "audio/" + std::string(WithoutEnding(name));
    return Engine::Get().GetAssets().Has(clip + ".ogg") ? clip : AudioClip();
}

void AudioMgr::PlayOneShot(int key) {
    PlayOneShot(mEffectSound.Get(), key);
}
void AudioMgr::PlayOneShot(const AudioClip& clip) {
    PlayOneShot(mEffectSound.Get(), clip);
}
void AudioMgr::PlayOneShot(AudioSource* source, int key) {
    if (SystemSetting::Instance()->Sound()) PlayOneShot(source, GetAudio(key));
}
void AudioMgr::PlayOneShot(AudioSource* source, const AudioClip& clip) {
    if (source && SystemSetting::Instance()->Sound()) source->PlayOneShot(clip);
}

void AudioMgr::Play(int key, bool loop) {
    // Noted even when music is off, so that a later change can tell what was asked for last.
    mMusic = key;
    Play(mBackGroundSound.Get(), key, loop);
}
void AudioMgr::Play(AudioSource* source, int key, bool loop) {
    Play(source, GetAudio(key), loop);
}
void AudioMgr::Play(AudioSource* source, const AudioClip& clip, bool loop) {
    if (!source) return;
    if (source->clip != clip) source->Stop();
    // Stored before the setting is checked: with music off nothing sounds, but
    // EnableBackgroundSound can start this clip later.
    source->clip = clip;
    if (!SystemSetting::Instance()->Music()) return;
    source->loop = loop;
    source->Play();
}

void AudioMgr::EnableEffectSound(bool enable) {
    // Stopped shots are forgotten, so there is nothing to take up again.
    if (enable) return;
    if (mEffectSound) mEffectSound->Stop();
    for (auto& a : std::vector(mAudios))
        if (a) a->Stop();
}

void AudioMgr::EnableBackgroundSound(bool enable) {
    AudioSource* a = mBackGroundSound.Get();
    if (!a) return;
    if (!enable) return a->Pause();
    // A paused source resumes on either path: Play turns into UnPause, and the second UnPause then
    // does nothing.
    if (!a->IsPlaying()) {
        a->loop = true;
        a->Play();
    }
    a->UnPause();
}

// Only the volume changes; the music runs on unheard. The holder keeps one fade at a time, so a
// new one replaces the last.
void AudioMgr::FadeHideBackGroundSound(float time) {
    if (mBackGroundSound)
        SingleAnimation::Get(mBackGroundSound->GetNode())->ShowAni(VolumeTo(mBackGroundSound, 0, time));
}

void AudioMgr::FadeShowBackGroundSound(float time) {
    if (mBackGroundSound)
        SingleAnimation::Get(mBackGroundSound->GetNode())->ShowAni(VolumeTo(mBackGroundSound, 1, time));
}

void AudioMgr::FadeHideBackGroundSoundPlayOther(float time, int other) {
    // The new id is stored at once. With 3 playing, a call for 5 starts the change, and another
    // for 5 during the fade returns here.
    if (!mBackGroundSound || std::exchange(mMusic, other) == other) return;
    mChange.Kill();
    Sequence s;
    // Each fade takes the full time, so the change lasts twice that, with the new sound starting
    // in the middle.
    s.Append(VolumeTo(mBackGroundSound, 0, time));
    s.Call([this, other] { Play(other, true); });
    s.Append(VolumeTo(mBackGroundSound, 1, time));
    s.SetOwner(GetNode());
    mChange = s;
}

AudioSource* AudioMgr::CreateAudioSource(std::string_view audioName, bool autoManager) {
    auto* source = Node::Create(audioName, GetNode())->Add<AudioSource>();
    if (autoManager) mAudios.push_back(source);
    return source;
}

void AudioMgr::ReleaseAudioSource(AudioSource* source) {
    if (!source) return;
    std::erase_if(mAudios, [&](auto& a) { return !a || a.Get() == source; });
    // The whole node goes, and the source's OnDestroy stops its sound.
    source->GetNode()->Destroy();
}

// --- Clips of scenes

AudioClip PreloadAudioClips::GetClip(std::string_view name) {
    auto i = mClipDic.find(WithoutEnding(name));
    return i == mClipDic.end() ? AudioClip() : i->second;
}

static std::string ClipName(const AudioClip& clip) {
    // Gives "click" for "audio/ui/click.ogg". Without a slash, rfind gives npos, and adding 1
    // wraps to 0, which keeps the whole name.
    return std::string(WithoutEnding(std::string_view(clip).substr(clip.rfind('/') + 1)));
}

void PreloadAudioClips::OnCreate() {
    // Of two clips with the same name, the later one wins.
    for (auto& clip : mClips) mClipDic[ClipName(clip)] = clip;
}

void PreloadAudioClips::OnDestroy() {
    for (auto& clip : mClips) mClipDic.erase(ClipName(clip));
}

}  // namespace cr
