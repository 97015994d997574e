#pragma once
#include <gtest/gtest.h>

#include "core/singleton.h"
#include "engine/engine.h"
#include "engine/renderer.h"
#include "engine/testing.h"

namespace cr {

/// An engine whose clock a test turns by hand. No service outlives it.
class CoreTest : public testing::Test {
protected:
    double now = 0;
    std::unique_ptr<Engine> engine;

    explicit CoreTest(EngineConfig c = {}) {
        c.clocks.real = [this] { return now; };
        c.clocks.seed = 7;
        engine = std::make_unique<Engine>(c);
        engine->GetRenderer().SetLazy(true);
    }
    ~CoreTest() override {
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
