#include "engine/sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <future>

#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/node.h"

namespace cr {
namespace {

constexpr int kChannels = 32, kStream = kChannels;
constexpr int kRate = 44100;
/// So much quieter is mixed than heard: many sounds at once have room.
constexpr int kHeadroom = 2;

using Chunk = std::shared_ptr<Mix_Chunk>;

struct Voice {
    std::string name, path;  ///< without a name: a one-shot
    std::shared_future<Chunk> chunk;
    std::shared_ptr<Mix_Music> stream;  ///< in place of a chunk
    int channel = -1;                   ///< none until it has been decoded; a stream's is kStream
    bool loop = false, paused = false, owned = false;
    bool isNew = true;  ///< until the end of the frame in which it begins to sound
    float volume = 1;
    Ref<Node> owner;
};

/// Gives the room back. What would be too loud together is turned down for a moment; cut off, it would crackle.
void Level(int, void* bytes, int size, void* user) {
    constexpr float kMost = 32000, kRecovery = 1 / (.2f * kRate);
    float& gain = *static_cast<float*>(user);
    auto* samples = static_cast<Sint16*>(bytes);
    for (int i = 0; i + 1 < size / 2; i += 2) {
        const float left = static_cast<float>(samples[i]) * kHeadroom,
                    right = static_cast<float>(samples[i + 1]) * kHeadroom;
        const float loudest = std::max(std::abs(left), std::abs(right));
        gain += (1 - gain) * kRecovery;
        if (loudest * gain > kMost) gain = kMost / loudest;
        samples[i] = static_cast<Sint16>(left * gain);
        samples[i + 1] = static_cast<Sint16>(right * gain);
    }
}

}  // namespace

struct Sound::State {
    bool on = false;
    std::map<std::string, std::shared_future<Chunk>, std::less<>> chunks;
    std::vector<Voice> voices;
    float gain = 1;  ///< the device's thread turns it

    static std::string FindFile(std::string_view path) {
        std::string file(path);
        for (const char* ending : {".ogg", ".wav"})
            if (Engine::Get().GetAssets().Has(file + ending)) return file + ending;
        return file;
    }

    /// Decoded while it plays: as a whole, a piece of music takes as much memory as a table's pictures.
    static std::shared_ptr<Mix_Music> Open(std::string_view path) {
        const std::string file = FindFile(path);
        auto found = Engine::Get().GetAssets().GetBytes(file);
        if (!found) return nullptr;
        auto bytes = std::make_shared<const std::string>(std::move(*found));  // read until it ends
        Mix_Music* m = Mix_LoadMUS_RW(SDL_RWFromConstMem(bytes->data(), static_cast<int>(bytes->size())), 1);
        if (!m) LogWarning("{} cannot be played: {}", file, Mix_GetError());
        return {m, [bytes](Mix_Music* p) {
                    if (p) Mix_FreeMusic(p);
                }};
    }

    /// Decoded beside the game: it may take longer than a frame.
    std::shared_future<Chunk> Get(std::string_view path) {
        auto i = chunks.find(path);
        if (i != chunks.end()) return i->second;
        const std::string file = FindFile(path);
        Assets& assets = Engine::Get().GetAssets();
        auto decode = [file, bytes = assets.GetBytes(file)]() -> Chunk {
            if (!bytes) return nullptr;
            Mix_Chunk* c = Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes->data(), static_cast<int>(bytes->size())), 1);
            if (!c) LogWarning("{} cannot be played: {}", file, Mix_GetError());
            SDL_TLSCleanup();  // this thread is not one of SDL's
            return {c, [](Mix_Chunk* p) {
                        if (p) Mix_FreeChunk(p);
                    }};
        };
        return chunks.emplace(path, std::async(std::launch::async, decode).share()).first->second;
    }

    void Start(Voice v) {
        // The same clip twice at once is only louder, until it distorts.
        auto isSame = [&](const Voice& o) { return o.isNew && !o.loop && o.path == v.path && o.owner == v.owner; };
        if (!v.loop && std::ranges::any_of(voices, isSame)) return;
        if (on) {
            // There is one stream; whatever else goes round meanwhile is decoded.
            if (v.loop && std::ranges::none_of(voices, [](const Voice& o) { return o.stream != nullptr; })) {
                if (!(v.stream = Open(v.path))) return;
            } else {
                v.chunk = Get(v.path);
            }
            if (!Go(v)) return;
        } else if (!v.loop) {
            return;  // over at once
        }
        voices.push_back(std::move(v));
    }

    /// Starts it when its sound is there. False when it will never play.
    bool Go(Voice& v) {
        if (v.channel >= 0) return true;
        if (v.stream) {
            v.channel = kStream;
            SetVolume(v);
            if (Mix_PlayMusic(v.stream.get(), -1) < 0) return false;
            if (v.paused) Mix_PauseMusic();
            return true;
        }
        if (v.chunk.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return true;
        if (!v.chunk.get()) return false;
        v.channel = Mix_GroupAvailable(-1);
        if (v.channel < 0) return false;  // all busy: nobody would hear it
        SetVolume(v);                     // before it plays: the device waits for nobody
        if (Mix_PlayChannel(v.channel, v.chunk.get().get(), v.loop ? -1 : 0) < 0) return false;
        if (v.paused) Mix_Pause(v.channel);
        return true;
    }

    void SetVolume(const Voice& v) {
        if (v.channel < 0) return;
        const int steps = static_cast<int>(std::clamp(v.volume, 0.f, 1.f) * MIX_MAX_VOLUME / kHeadroom);
        v.stream ? Mix_VolumeMusic(steps) : Mix_Volume(v.channel, steps);
    }

    static void End(Voice& v) {
        if (v.channel >= 0) v.stream ? Mix_HaltMusic() : Mix_HaltChannel(v.channel);
    }

    static bool IsOver(const Voice& v) {
        return v.channel >= 0 && !(v.stream ? Mix_PlayingMusic() : Mix_Playing(v.channel));
    }

    Voice* Find(std::string_view name) {
        for (auto& v : voices)
            if (!v.name.empty() && v.name == name) return &v;
        return nullptr;
    }
};

Sound::Sound(bool on) : mState(std::make_unique<State>()) {
    if (!on) return;
    // Never at the device's own rate: music made to fit that loses its end, and no longer loops cleanly.
    mState->on =
        SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
    if (!mState->on) {
        LogWarning("no sound: {}", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return;
    }
    // What the libraries choose once, a decoder and converters, they don't guard: else the first sounds do it, on
    // several threads at a time.
    Mix_Init(MIX_INIT_OGG);
    SDL_AudioCVT unused;
    SDL_BuildAudioCVT(&unused, AUDIO_S16SYS, 1, kRate, AUDIO_S16SYS, 2, kRate);
    Mix_AllocateChannels(kChannels);
    Mix_RegisterEffect(MIX_CHANNEL_POST, Level, nullptr, &mState->gain);
}

Sound::~Sound() {
    if (!mState->on) return;
    Mix_HaltChannel(-1);
    mState->voices.clear();
    mState->chunks.clear();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Sound::PlayOnce(std::string_view path, float volume) {
    Voice v;
    v.path = path;
    v.volume = volume;
    mState->Start(std::move(v));
}

void Sound::Play(std::string_view name, std::string_view path, bool loop, float volume, Node* owner) {
    Stop(name);
    Voice v;
    v.name = name;
    v.path = path;
    v.loop = loop;
    v.volume = volume;
    v.owner = owner;
    v.owned = owner;
    mState->Start(std::move(v));
}

void Sound::Pause(std::string_view name, bool paused) {
    Voice* v = mState->Find(name);
    if (!v) return;
    v->paused = paused;
    if (v->channel < 0) return;
    if (v->stream)
        paused ? Mix_PauseMusic() : Mix_ResumeMusic();
    else
        paused ? Mix_Pause(v->channel) : Mix_Resume(v->channel);
}

void Sound::Stop(std::string_view name) {
    if (Voice* v = mState->Find(name)) {
        State::End(*v);
        mState->voices.erase(mState->voices.begin() + (v - mState->voices.data()));
    }
}

void Sound::SetVolume(std::string_view name, float volume) {
    if (Voice* v = mState->Find(name)) {
        v->volume = volume;
        mState->SetVolume(*v);
    }
}

bool Sound::IsPlaying(std::string_view name) const {
    Voice* v = mState->Find(name);
    return v && !v->paused && !State::IsOver(*v);
}

void Sound::Frame() {
    State& s = *mState;
    std::erase_if(s.voices, [&](Voice& v) {
        if (s.on && !s.Go(v)) return true;
        v.isNew = v.channel < 0;
        const bool ended = v.owned && !v.owner;
        if (ended) State::End(v);
        return ended || State::IsOver(v);
    });
}

}  // namespace cr
