#pragma once
#include <functional>
#include <string>

#include "engine/image.h"
#include "engine/routine.h"
#include "engine/text.h"

namespace gin::common {
class PlayerInfo;
}

namespace cr {

/// One player at a table: picture, name, the ring of the turn's time. A game's own head finds what its template adds:
///     const ViewNodes<PokerHead> kHeadNodes("poker_head", {{"plate", &PokerHead::mPlate}});
///     PokerHead::PokerHead(Node* root) : SeatHead(root) { kHeadNodes.Find(root, *this); }
class SeatHead {
public:
    explicit SeatHead(Node* root);
    virtual ~SeatHead() = default;

    void SetPlayer(const gin::common::PlayerInfo* player);  ///< none: an empty seat
    /// The ring of the turn that runs empties, from where it is by now. In the last fifth it reddens, and the bus tells
    /// once when it is the own turn.
    void ShowTurn(float seconds);
    /// The own player is awaited: a toast tells him, if a page hides the table. words: their key.
    void Call(const char* words);
    void DisableTime();
    void SetRobotState(bool on);  ///< the server plays for this player

    Ref<Node> mRoot;
    Ref<Image> mHead, mTime;
    Ref<Text> name;
    Ref<Node> mBar;  ///< the dealer's badge
    Ref<Node> mDec;  ///< the host's button that removes the player
    Ref<Node> mEmojiPos, mPopPos, mRobot;
    std::string mPlayerId;
    std::function<bool()> mIsMyTurn;
    bool mWarnsBySeconds = false;  ///< whole ones: up to one earlier

private:
    void StopTime();
    RoutineRef mTimeCor;
    const char* mCall = "YOUR_TURN";
};

}  // namespace cr
