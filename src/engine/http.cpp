#include "engine/http.h"
namespace cr {
struct Http::State {};
Http::Http() : mState(std::make_unique<State>()) {}
Http::~Http() = default;
void Http::Frame() {}
}  // namespace cr
