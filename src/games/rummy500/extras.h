#pragma once
#include <memory>

#include "core/audio_mgr.h"
#include "games/rummy500/rummy500_data.h"
#include "lobby/emoji_show.h"
#include "table/watcher_tip.h"

namespace cr {

/// What players say, in bubbles and faces beside their heads.
class Rummy500TalkSystem : public SystemBase {
public:
    explicit Rummy500TalkSystem(Rummy500Data& data) : mData(data) {}
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    Rummy500Data& mData;
    std::unique_ptr<PopShowModel> mPop;
    std::unique_ptr<EmojiShowModelSeq> mEmoji;
};

/// Tells who only watches that they can wait, or go to another table.
class Rummy500ObserverSystem : public SystemBase {
public:
    explicit Rummy500ObserverSystem(Rummy500Data& data) : mData(data) {}
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    Rummy500Data& mData;
    std::unique_ptr<ObserverTips> mUIs;
};

}  // namespace cr
