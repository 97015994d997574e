#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/singleton.h"
#include "core/sounds.h"
#include "engine/tween.h"

namespace cr {

/// A clip is the asset path of a sound, without ending. Empty: none.
using AudioClip = std::string;

/// Plays one clip, and any number of single shots beside it. Falls silent with its object.
class AudioSource : public Component {
public:
    AudioClip clip;
    bool loop = false;

    void Play();  ///< the clip from its start, or on from a pause
    void PlayOneShot(const AudioClip& other);
    void Pause();
    void UnPause();
    void Stop();  ///< the shots too
    bool IsPlaying() const;
    float GetVolume() const { return mVolume; }
    void SetVolume(float v);
    void OnDestroy() override { Stop(); }

private:
    std::string Name() const;
    mutable int mId = 0;  ///< of its player in the engine
    float mVolume = 1;
    bool mPaused = false;
    std::vector<std::string> mShots;
};

/// Every sound, by its id in the sound table: effects while "sound" is on, music while "music" is on.
class AudioMgr : public MonoSingleton<AudioMgr> {
public:
    static AudioClip GetAudio(int key);

    void PlayOneShot(int key);
    void PlayOneShot(const AudioClip& clip);
    void PlayOneShot(AudioSource* source, int key);
    void PlayOneShot(AudioSource* source, const AudioClip& clip);
    /// On the background, or on a source of one's own.
    void Play(int key, bool loop);
    void Play(AudioSource* source, int key, bool loop);
    void Play(AudioSource* source, const AudioClip& clip, bool loop);

    void EnableEffectSound(bool enable);
    void EnableBackgroundSound(bool enable);
    void FadeHideBackGroundSound(float time);
    void FadeShowBackGroundSound(float time);
    /// Out, then in again with another sound; nothing when that is playing, or on its way.
    void FadeHideBackGroundSoundPlayOther(float time, int other);

    /// A source of a table or seat. One with autoManager falls silent when the effects are switched off.
    AudioSource* CreateAudioSource(std::string_view audioName, bool autoManager);
    void ReleaseAudioSource(AudioSource* source);

    void OnCreate() override;
    void ReleaseIns() override {}

private:
    Ref<AudioSource> mBackGroundSound, mEffectSound;
    int mMusic = 0;  ///< on the background, or on its way there
    Tween mChange;
    std::vector<Ref<AudioSource>> mAudios;
};

/// Brings clips with a scene; they are found by name before those of the packs.
class PreloadAudioClips : public Component {
public:
    explicit PreloadAudioClips(std::vector<AudioClip> clips = {}) : mClips(std::move(clips)) {}
    static AudioClip GetClip(std::string_view name);
    void OnCreate() override;
    void OnDestroy() override;

private:
    std::vector<AudioClip> mClips;
    static inline std::map<std::string, AudioClip, std::less<>> mClipDic;
};

constexpr int kCloseSound = eSound::eClose;
inline void PlaySound(int id) {
    AudioMgr::Instance()->PlayOneShot(id);
}

}  // namespace cr
