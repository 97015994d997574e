#pragma once
#include <memory>

#include "core/system_base.h"
#include "lobby/emoji_show.h"

namespace cr {

/// What players say, beside their heads, and the faces that they make.
class TexasTalkSystem : public SystemBase {
public:
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void Create();
    std::unique_ptr<PopShowModel> mPopShow;
    std::unique_ptr<EmojiShowModelSeq> mEmoji;
};

}  // namespace cr
