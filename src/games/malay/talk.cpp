/*
 * Shows what players say at the places of their heads. The models for bubbles and emojis are made
 * when the heads are created, and until then chat and emojis are dropped. After that the sender's
 * id leads to a player, whose mPos is the seat to show it at. Messages are passed on in every
 * case, as HandleMsgSub returns false.
 */
#include "games/malay/talk.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "games/malay/malay_view.h"

namespace cr {

static constexpr eMsg kTalk[] = {eMsg::eHeadCreateDown, eMsg::eShowGameChatPop, eMsg::eGameEmoji};

void MalayRyTalkSystem::RegistMsg() {
    SystemBase::RegistMsg();
    for (eMsg id : kTalk) MsgMgr::Instance()->Regist(id, this);
}

void MalayRyTalkSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    for (eMsg id : kTalk) MsgMgr::Instance()->UnRegist(id, this);
}

bool MalayRyTalkSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    using enum PopShowModel::eDir;
    if (!mData.mView) return false;
    if (id == eMsg::eHeadCreateDown) {
        // The models keep this function, so it holds its own handle of the view and tests it on
        // each call. Without a view or a head there is no place.
        const auto at = [view = mData.mView](int seat, Vec3 aside) -> std::optional<Vec3> {
            const Node* head = view ? view->GetHead(seat) : nullptr;
            if (!head) return {};
            return head->ToWorld(aside);
        };
        const auto beside = [at](int seat, const std::string&) { return at(seat, {seat == 1 ? -90 : 90, 25, 0}); };
        const auto over = [at](int seat, const std::string&) { return at(seat, Vec3(0)); };
        const auto getGender = [this](int, const std::string& role) {
            const auto* player = mData.Find(role);
            // The value lies in bits 6 and 7 of the area: 64 gives 1, and 128 gives 2. An unknown
            // player gives 0.
            return player ? player->Info().area() >> 6 & 3 : 0;
        };
        auto& n = mData.mView->mNodes;
        mPop = std::make_unique<PopShowModel>(beside, std::vector{eLeft, eRight, eLeft, eLeft}, n.PopEmojiShow_tr.Get(),
                                              getGender);
        mEmoji = std::make_unique<EmojiShowModelSeq>(over, n.popShow_tr.Get());
    } else if (const auto* chat = extra.As<gin::game::RoomChat>(); chat && mPop) {
        const auto* player = mData.Find(chat->id());
        if (player && player->mPos >= 0) mPop->ShowPop(*chat, player->mPos);
    } else if (const auto* emoji = extra.As<gin::game::DynamicChat>(); emoji && mEmoji) {
        constexpr float kSeconds = 5;
        const auto* player = mData.Find(emoji->id());
        if (player && player->mPos >= 0) mEmoji->ShowEmoji(*emoji, player->mPos, kSeconds);
    }
    return false;
}

}  // namespace cr
