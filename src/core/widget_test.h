#pragma once
#include <gtest/gtest.h>

#include "core/singleton.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/testing.h"

namespace cr {

/// A canvas with a finger, and a clock that a test turns by hand.
class WidgetTest : public testing::Test {
protected:
    double now = 0;
    std::unique_ptr<Engine> engine;
    Node* canvas;

    explicit WidgetTest(EngineConfig c = {}) {
        c.clocks.real = [this] { return now; };
        engine = std::make_unique<Engine>(c);
        Node::Create("camera")->Add<Camera>();
        canvas = Node::CreateRect("canvas", nullptr);
        canvas->Add<Canvas>();
    }
    ~WidgetTest() override {
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
    }
    void Frame(double seconds = 1 / 30.0) {
        now += seconds;
        engine->Frame(seconds);
    }
    void Wait(double seconds) {
        for (int n = static_cast<int>(seconds * 30 + 0.5); n > 0; --n) Frame();
    }

    /// Something to touch; its place counts from the middle of the screen.
    Node* Place(std::string_view name, Vec2 at, Vec2 size = {100, 100}, Node* parent = nullptr) {
        Node* n = Node::CreateRect(name, parent ? parent : canvas, size);
        n->SetAnchoredPosition(at);
        n->Add<Image>();
        return n;
    }
    void Press(Vec2 at) {
        engine->GetInput().PointerDown(at + kDesignSize / 2.f);
        Frame();
    }
    void Move(Vec2 at) {
        engine->GetInput().PointerMove(at + kDesignSize / 2.f);
        Frame();
    }
    void Release(Vec2 at) {
        engine->GetInput().PointerUp(at + kDesignSize / 2.f);
        Frame();
    }
    void Tap(Vec2 at) {
        Press(at);
        Release(at);
    }
    void Drag(Vec2 from, Vec2 to) {
        Press(from);
        Move(to);
        Release(to);
    }
};

}  // namespace cr
