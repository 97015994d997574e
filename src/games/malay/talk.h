#pragma once
#include "games/malay/malay_data.h"
#include "lobby/emoji_show.h"

namespace cr {

/// What players say, in bubbles and faces beside their heads.
class MalayRyTalkSystem : public SystemBase {
public:
    explicit MalayRyTalkSystem(MalayRyData& data) : mData(data) {}
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    MalayRyData& mData;
    std::unique_ptr<PopShowModel> mPop;
    std::unique_ptr<EmojiShowModelSeq> mEmoji;
};

}  // namespace cr
