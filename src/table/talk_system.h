#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/system_base.h"
#include "lobby/emoji_show.h"

namespace gin::common {
class PlayerInfo;
}

namespace cr {

/// Who can speak at a table, and where. Asked anew each time.
struct TalkPlaces {
    struct Speaker {
        int seat = -1;  ///< as on the screen; below 0: none
        const gin::common::PlayerInfo* info = nullptr;
    };
    std::vector<Vec3> beside;  ///< each seat's head, on one side: the bubble
    std::function<Speaker(const std::string& role)> find;
    std::function<Node*(int seat)> head;
    std::function<Node*()> layer;      ///< none: the table is not shown
    std::function<Node*()> faceLayer;  ///< unset: the same
    int others = -1;                   ///< where those without a seat speak, though make no faces; below 0: nowhere
};

/// What players say, in bubbles and faces beside their heads. These are made anew with eHeadCreateDown.
class TalkSystem : public SystemBase {
public:
    explicit TalkSystem(TalkPlaces places) : mPlaces(std::move(places)) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void Create();
    const TalkPlaces mPlaces;
    std::unique_ptr<PopShowModel> mPop;
    std::unique_ptr<EmojiShowModelSeq> mEmoji;
};

}  // namespace cr
