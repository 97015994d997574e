#pragma once
#include <chrono>
#include <string>

#include "engine/math.h"
#include "engine/ref.h"

namespace cr {

class Engine;
class Node;

/// Plays the client through lines of text, as a player would: a press lands on whatever is in front. One command, one
/// answer, whose last line is "ok" or "no: " and why.
///     tree [PATH]               what is shown below a node: names, texts, states, places
///     click PATH                press PATH, drag PATH [SECONDS], release: a PATH may also be a point "X Y"
///     type TEXT                 into the field that has the keyboard
///     key NAME                  back, enter, tab, backspace, delete, left, right, home, end
///     wait PATH [SECONDS]       until it is shown and no other view lies over it; wait text "…" [SECONDS] for a text
///                               anywhere, wait gone PATH
///     advance SECONDS           frames by hand
///     resize WIDTH HEIGHT       the window, in pixels
///     shot FILE.png             the last frame
///     film FILE.png SECONDS     one sheet of small pictures of what moves from now on, 0.15 s apart
///     hold                      from now on, time passes through commands alone
///     frame                     what frames took since the last time this was asked
///     quit
/// A path is any end of a node's path, "gifts_tr/take_btn"; with "#2", the second such node. Quotes hold spaces
/// together. Points are pixels from the lower left corner. What has a path is clicked as soon as a press there counts.
class Robot {
public:
    /// In real time (a client with servers), waiting takes as long as it says, and time passes between commands, too;
    /// else frames follow at once.
    explicit Robot(Engine& engine, bool realTime = false) : mEngine(engine), mRealTime(realTime) {}

    std::string Do(const std::string& line);
    /// Commands from standard input between the frames of a running client, until quit or the end of input.
    void Run();

private:
    struct Words;
    std::string Answer(Words& words);
    std::string Press(Words& words, bool releases);
    std::string Wait(Words& words);
    std::string Film(Words& words);
    /// Where a press reaches a node, or why none would.
    std::string Aim(Words& words, bool toPress, Vec2& point) const;
    double Frame();  ///< returns the seconds that it gave to the client
    void Step(double seconds);

    Engine& mEngine;
    bool mRealTime;
    Vec2 mPoint{0};
    using Clock = std::chrono::steady_clock;
    Clock::time_point mLast = Clock::now();  ///< until then, time has been given to the client
};

}  // namespace cr
