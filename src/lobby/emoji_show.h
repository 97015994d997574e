#pragma once
#include <array>
#include <deque>

#include "lobby/pop_show.h"

namespace gin::game {
class DynamicChat;
}

namespace cr {

/// The faces that players make at a table, over their heads. Each seat shows one at a time; the next ones wait.
class EmojiShowModelSeq : public Tracked {
public:
    EmojiShowModelSeq(PopShowModel::Place place, Node* parent) : mPlace(std::move(place)), mParent(parent) {}
    void ShowEmoji(const gin::game::DynamicChat& emoji, int seat, float seconds);

private:
    struct Face {
        std::string role;
        int item;
        bool isAnimated;
        float seconds;
    };
    void ShowNext(size_t seat);

    PopShowModel::Place mPlace;
    Ref<Node> mParent;
    std::array<std::deque<Face>, 8> mWaiting;  ///< the first is being shown
};

}  // namespace cr
