#pragma once
#include <array>
#include <deque>

#include "core/msg_mgr.h"
#include "lobby/pop_show.h"

namespace gin::game {
class DynamicChat;
}

namespace cr {

class FrameAnimation;

/// Shows this moving face; nothing for one that is not known.
void PlayFace(FrameAnimation* frames, int item);

/// The faces that players make at a table, over their heads. Each seat shows one at a time; the next ones wait.
/// A table keeps one of these as long as its view, and need do no more: it hears the faces on the bus.
class EmojiShowModelSeq : public Tracked, public IMsg {
public:
    /// Where on the screen somebody sits, below 0: nowhere.
    using Seat = std::function<int(const std::string& roleId)>;

    EmojiShowModelSeq(PopShowModel::Place place, Node* parent, Seat seat = {});  ///< without it: ShowEmoji only
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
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
    Seat mSeat;
    Ref<Node> mParent;
    std::array<std::deque<Face>, 8> mWaiting;  ///< the first is being shown
};

}  // namespace cr
