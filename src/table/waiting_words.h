#pragma once
#include <functional>
#include <string>

#include "engine/node.h"

namespace cr {

class Text;

/// What a table says until the first card: how many have come, then that the round begins.
class WaitingWords : public Component {
public:
    /// here: asked each frame while the text is shown.
    static void Count(Text* text, std::function<int()> here, int seats);
    static void BeginSoon(Text* text);
    static std::string Of(int here, int seats);

    void OnUpdate() override;

private:
    std::function<int()> mHere;
    int mSeats = 0, mShown = -1;
};

}  // namespace cr
