/*
 * Shows chat and emoji beside the heads of a table. Create() builds both displays when
 * eHeadCreateDown comes; until then, or without a layer, what is said is dropped. Speakers and
 * heads are looked up through TalkPlaces at each use, so they may change in between.
 */
#include "table/talk_system.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"

namespace cr {

static constexpr eMsg kTalk[] = {eMsg::eHeadCreateDown, eMsg::eShowGameChatPop, eMsg::eGameEmoji};

std::span<const eMsg> TalkSystem::Hears() const {
    return kTalk;
}

bool TalkSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    constexpr float kSeconds = 5;
    if (!mPlaces.layer()) return false;
    if (id == eMsg::eHeadCreateDown) {
        Create();
    } else if (const auto* chat = Read<eMsg::eShowGameChatPop>(extra); chat && mPop) {
        int seat = mPlaces.find(chat->id()).seat;
        // A speaker without a seat uses the place in others; where that is below 0 too, no bubble
        // comes.
        if (seat < 0) seat = mPlaces.others;
        if (seat >= 0) mPop->ShowPop(*chat, seat);
    } else if (const auto* emoji = Read<eMsg::eGameEmoji>(extra); emoji && mEmoji) {
        mEmoji->ShowEmoji(*emoji, mPlaces.find(emoji->id()).seat, kSeconds);
    }
    return false;
}

/// What is being said may outlast this system: it then stays where it is.
void TalkSystem::Create() {
    // The function may be called after the system is gone: self is then empty, and no new place is
    // given.
    auto at = [self = Ref(this)](int seat, bool isBeside) -> std::optional<Vec3> {
        if (!self || seat < 0 || seat >= std::ssize(self->mPlaces.beside)) return {};
        const Node* head = self->mPlaces.head(seat);
        if (!head) return {};
        return head->ToWorld(isBeside ? self->mPlaces.beside[static_cast<size_t>(seat)] : Vec3(0));
    };
    auto getGender = [this](int, const std::string& role) {
        const auto* info = mPlaces.find(role).info;
        // Bits 6 and 7 of area(), as the shift goes before the mask: 200 >> 6 & 3 is 3.
        return info ? info->area() >> 6 & 3 : 0;
    };
    std::vector<PopShowModel::eDir> sides;
    for (const Vec3& beside : mPlaces.beside)
        sides.push_back(beside.x > 0 ? PopShowModel::eLeft : PopShowModel::eRight);
    mPop = std::make_unique<PopShowModel>([at](int seat, const std::string&) { return at(seat, true); }, sides,
                                          mPlaces.layer(), getGender);
    mEmoji = std::make_unique<EmojiShowModelSeq>([at](int seat, const std::string&) { return at(seat, false); },
                                                 mPlaces.faceLayer ? mPlaces.faceLayer() : mPlaces.layer());
}

}  // namespace cr
