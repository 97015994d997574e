#include "engine/tween.h"
namespace cr {
struct Tweens::State {};
Tweens::Tweens() : mState(std::make_unique<State>()) {}
Tweens::~Tweens() = default;
void Tweens::Frame(float, float) {}
}  // namespace cr
