#pragma once
#include <memory>

#include "engine/math.h"

namespace cr {

struct EngineConfig;

/// The system's window with its OpenGL ES 3 context, or the same without a screen. What the player does there goes
/// to the engine's Input.
class Window {
public:
    /// For EngineConfig::eWindow and eOffscreen. None when there is no display or no OpenGL ES 3: one log line says so.
    static std::unique_ptr<Window> Open(const EngineConfig& config);
    ~Window();

    /// Hands over all that happened since the last call.
    void Poll();
    /// Shows what was drawn.
    void Present();
    void MakeCurrent();  ///< its context, for this thread
    /// Pixels to draw; on a dense screen more than the window's own units.
    Vec2 GetSize() const;
    /// Those of the screen, to which the drawn ones are stretched.
    Vec2 GetShownSize() const;
    void SetMostRows(int rows);

    /// The same shape with no more rows than this.
    static Vec2 Reduce(Vec2 size, int rows);

private:
    Window();
    struct State;
    std::unique_ptr<State> mState;
};

}  // namespace cr
