#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/node.h"

namespace gin::game {
class RoomChat;
}

namespace cr {

/// What players say at a table, in bubbles beside their seats. Seats are counted as they stand on the screen, the own
/// one first.
class PopShowModel {
public:
    /// The side that a bubble points to.
    enum eDir { eRight, eLeft };
    /// None: nothing to point to. Asked again while the bubble opens, since heads move.
    using Place = std::function<std::optional<Vec3>(int seat, const std::string& roleId)>;
    using Gender = std::function<int(int seat, const std::string& roleId)>;

    PopShowModel(Place place, std::vector<eDir> sides, Node* parent, Gender gender)
        : mDirs(std::move(sides)), mShowParent_(parent), mPopWorldPos_(std::move(place)), mGender_(std::move(gender)) {}

    void ShowPop(const gin::game::RoomChat& chat, int seat);
    void DisableChatPop() { mIsOn = false; }  ///< for good

    static int LogicPos2UIPos(int self, int pos, int count) { return (pos + count - self) % count; }
    static int UIPos2LogicPos(int self, int seat, int count) { return (self + seat) % count; }

private:
    bool MaySay(int seat);
    void PlayAudio(const gin::game::RoomChat& chat, int seat) const;

    std::vector<eDir> mDirs;
    Ref<Node> mShowParent_;
    Place mPopWorldPos_;
    Gender mGender_;
    bool mIsOn = true;
    struct Said {
        int seat;
        double time;
    };
    std::vector<Said> mSaid;  ///< lately
};

}  // namespace cr
