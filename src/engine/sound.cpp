#include "engine/sound.h"
namespace cr {
struct Sound::State {};
Sound::Sound(bool) : mState(std::make_unique<State>()) {}
Sound::~Sound() = default;
void Sound::Frame(float) {}
}  // namespace cr
