#pragma once
#include "engine/engine.h"

namespace cr {

/// For places that code computes from the screen: it computes them again, for as long as this node lives, shown or not.
/// Canvases and rows have their new size by then, and who asked first is called first.
class WhenResized : public Component {
public:
    explicit WhenResized(Action again) : mAgain(std::move(again)) {}
    WhenResized(const WhenResized&) = delete;

    void OnCreate() override { Engine::Get().OnScreenSize().Add(mAgain); }
    void OnDestroy() override { Engine::Get().OnScreenSize().Remove(mAgain); }

private:
    const Action mAgain;
};

}  // namespace cr
