#pragma once
#include <memory>
#include <string>
#include <string_view>

namespace cr {

class Node;

/// Everything by asset path: "audio/click". A missing sound is one log line and silence.
class Sound {
public:
    explicit Sound(bool on);
    ~Sound();

    void PlayOnce(std::string_view path, float volume = 1);
    /// A player with a name: a new play of the same name replaces the old. It ends with its owner, if it has one.
    void Play(std::string_view name, std::string_view path, bool loop, float volume = 1, Node* owner = nullptr);
    void Pause(std::string_view name, bool paused);
    void Stop(std::string_view name);
    void SetVolume(std::string_view name, float volume);
    bool IsPlaying(std::string_view name) const;

    void Frame();

private:
    struct State;
    std::unique_ptr<State> mState;
};

}  // namespace cr
