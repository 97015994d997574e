#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math.h"

namespace cr {

struct EngineConfig;
class Store;

/// The system's window with its OpenGL ES 3 context, or the same without a screen. What the player does there goes
/// to the engine's Input.
class Window {
public:
    /// For EngineConfig::eWindow and eOffscreen. None when there is no display or no OpenGL ES 3: one log line says so.
    /// Without a size it fills the screen, unless the player has last changed to a smaller window: F11 and Alt+Enter do
    /// that and change back, and the store keeps the choice.
    static std::unique_ptr<Window> Open(const EngineConfig& config, Store& store);
    ~Window();
    /// A box of the system, for the last words of a program that cannot start. Returns when it is closed.
    static void Alert(const char* title, const char* text);

    /// Hands over all that happened since the last call.
    void Poll();
    /// Whether it has lost its picture since this was last asked: it was covered, or minimised.
    bool TakeExposed();
    bool IsMinimised() const;
    /// Shows what was drawn.
    void Present();

    /// The window's own pixels, rows from the top, 0x00RRGGBB. Where the processor draws they take only what changed,
    /// while Present waits for the frame and copies all of it. None where the system has no such thing.
    struct Pixels {
        uint32_t* first = nullptr;
        int width = 0, height = 0, row = 0;  ///< row: from one to the next
    };
    Pixels GetPixels();
    struct Part {
        int x, y, width, height;
    };
    void Show(const std::vector<Part>& parts);  ///< of those pixels

    void MakeCurrent();  ///< its context, for this thread
    /// Pixels to draw; on a dense screen more than the window's own units.
    Vec2 GetSize() const;
    /// Those of the screen, to which the drawn ones are stretched. A window that is too narrow or too wide for a table
    /// has bars around them.
    Part GetShownPart() const;
    void SetMostRows(int rows);

    /// As by a drag at the corner of the window whose context this thread has. False when there is none.
    static bool Resize(int width, int height);
    /// The same shape with no more rows than this.
    static Vec2 Reduce(Vec2 size, int rows);

private:
    Window();
    struct State;
    std::unique_ptr<State> mState;
};

}  // namespace cr
