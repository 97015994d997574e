#include "engine/input.h"
namespace cr {
struct Input::State {};
Input::Input() : mState(std::make_unique<State>()) {}
Input::~Input() = default;
void Input::Frame() {}
}  // namespace cr
