#include "engine/window.h"
namespace cr {
struct Window::State {};
Window::Window() = default;
Window::~Window() = default;
std::unique_ptr<Window> Window::Open(const EngineConfig&) {
    return nullptr;
}
void Window::Poll() {}
void Window::Present() {}
void Window::MakeCurrent() {}
Vec2 Window::GetSize() const {
    return Vec2(0);
}
}  // namespace cr
