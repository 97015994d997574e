#include "engine/layout.h"
namespace cr {
struct Layout::State {};
Layout::Layout() : mState(std::make_unique<State>()) {}
Layout::~Layout() = default;
void Layout::Settle(Node*) {}
}  // namespace cr
