#include "engine/assets.h"
namespace cr {
struct Assets::State {};
Assets::Assets(std::string) : mState(std::make_unique<State>()) {}
Assets::~Assets() = default;
SpritePtr Assets::GetSprite(std::string_view) {
    return nullptr;
}
}  // namespace cr
