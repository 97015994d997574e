/*
 * Shows chat bubbles and faces beside the heads of a hold'em table. The system listens for three
 * messages; the one about the heads makes Create build both displays, and chat or faces that come
 * earlier are dropped. After that a line or a face is placed by its sender's seat, and one from
 * somebody without a seat is ignored.
 */
#include "games/texas/talk.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "games/texas/table_data.h"
#include "games/texas/view.h"
#include "lobby/view_inputs.h"

namespace cr {

static constexpr eMsg kMessages[] = {eMsg::eHeadCreateDown, eMsg::eShowGameChatPop, eMsg::eGameEmoji};

void TexasTalkSystem::RegistMsg() {
    SystemBase::RegistMsg();
    for (eMsg id : kMessages) MsgMgr::Instance()->Regist(id, this);
}

void TexasTalkSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    for (eMsg id : kMessages) MsgMgr::Instance()->UnRegist(id, this);
}

bool TexasTalkSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    const auto& players = TexasData::Get()->mPlayer;
    if (id == eMsg::eHeadCreateDown) Create();
    // Create makes both displays together, so this one test also guards mEmoji.
    if (!mPopShow) return false;
    if (const auto* chat = extra.As<gin::game::RoomChat>())
        if (const int seat = players.GetUiPosById(chat->id()); seat >= 0) mPopShow->ShowPop(*chat, seat);
    constexpr float kSeconds = 5;
    if (const auto* emoji = extra.As<gin::game::DynamicChat>())
        if (const int seat = players.GetUiPosById(emoji->id()); seat >= 0) mEmoji->ShowEmoji(*emoji, seat, kSeconds);
    return false;
}

void TexasTalkSystem::Create() {
    using enum PopShowModel::eDir;
    // One entry for each of the five seats, in the same order as the directions below: seat 0 has
    // 90 in x with eLeft, seat 1 has -90 with eRight.
    static constexpr Vec3 kOffsets[] = {{90, 45, 0}, {-90, 25, 0}, {-90, 25, 0}, {90, 25, 0}, {90, 25, 0}};
    auto beside = [](Vec3 offset, int seat) -> std::optional<Vec3> {
        const auto view = TexasData::Get()->mView;
        const Node* head = view ? view->GetHead(seat) : nullptr;
        return head ? std::optional(head->ToWorld(offset)) : std::nullopt;
    };
    auto getGender = [](int, const std::string& role) {
        const auto* player = TexasData::Get()->mPlayer.GetPlayerDataById(role);
        return player ? RoleDisplayInfo::Of(player->mServerData->info()).gender : 0;
    };
    Node* layer = TexasData::Get()->mView->mNodes.PopEmojiShow_tr.Get();
    mPopShow =
        std::make_unique<PopShowModel>([beside](int seat, const std::string&) { return beside(kOffsets[seat], seat); },
                                       std::vector{eLeft, eRight, eRight, eLeft, eLeft}, layer, getGender);
    // Without a Seat function the model does not register for faces itself, so a face that
    // HandleMsgSub passes on is not queued twice.
    mEmoji = std::make_unique<EmojiShowModelSeq>(
        [beside](int seat, const std::string&) { return beside(Vec3(0), seat); }, layer);
}

}  // namespace cr
