/*
 * Builds a scene with a camera and a canvas and turns points counted from the middle of the screen
 * into pointer input, with one frame run after each event, so a test can look at the outcome as
 * soon as a gesture returns.
 */
#pragma once
#include "core/core_test.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/input.h"

namespace cr {

/// A canvas with a finger.
class WidgetTest : public CoreTest {
protected:
    Node* canvas;

    explicit WidgetTest(EngineConfig c = {}) : CoreTest(std::move(c)) {
        Node::Create("camera")->Add<Camera>();
        canvas = Node::CreateRect("canvas", nullptr);
        canvas->Add<Canvas>();
    }

    /// Something to touch; its place counts from the middle of the screen.
    Node* Place(std::string_view name, Vec2 at, Vec2 size = {100, 100}, Node* parent = nullptr) {
        Node* n = Node::CreateRect(name, parent ? parent : canvas, size);
        n->SetAnchoredPosition(at);
        n->Add<Image>();
        return n;
    }
    void Press(Vec2 at) {
        // Input counts from a corner: {0, 0} here becomes half the design size both ways.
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
    // The whole way is covered in a single move, so nothing between the two points is touched.
    void Drag(Vec2 from, Vec2 to) {
        Press(from);
        Move(to);
        Release(to);
    }
};

}  // namespace cr
