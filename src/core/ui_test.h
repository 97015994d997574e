#pragma once
#include <gtest/gtest.h>

#include "core/main_scene.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/testing.h"

namespace cr {

/// An engine with the main scene, whose clock a test turns by hand.
class UiTest : public testing::Test {
protected:
    double now = 0;
    std::unique_ptr<Engine> engine;

    explicit UiTest(EngineConfig c = {}) {
        c.clocks.real = [this] { return now; };
        c.clocks.seed = 7;
        engine = std::make_unique<Engine>(c);
        MakeMainScene();
    }
    ~UiTest() override {
        UIManager::Instance()->CloseAll(true);
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
    }
    void Frame(double seconds = 1 / 30.0) {
        now += seconds;
        engine->Frame(seconds);
    }
    /// Frame by frame.
    void Wait(double seconds) {
        for (int n = static_cast<int>(seconds * 30 + 0.5); n > 0; --n) Frame();
    }
};

}  // namespace cr
