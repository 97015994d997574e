/*
 * Queues the faces of each seat and shows them one after another. ShowEmoji checks the face and
 * the seat and appends it; ShowNext draws the first in line, and its timer removes it and calls
 * ShowNext again until the queue is empty. Faces come from the bus when a Seat function was given,
 * or straight through ShowEmoji.
 */
#include "lobby/emoji_show.h"

#include "contracts/game_table.pb.h"
#include "core/picture_effects.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/tween.h"

namespace cr {

void PlayFace(FrameAnimation* frames, int item) {
    const auto& all = XLuaMgr::Instance()->animation_emoji;
    if (!frames || !all.ContainKey_int(item)) return;
    frames->mFormatStr = all.GetStr(item, "formation");
    frames->mClampIndex = {all.GetInt(item, "begin"), all.GetInt(item, "end")};
    frames->mTotalTime = all.GetFloat(item, "play_time");
    frames->Play();
}

EmojiShowModelSeq::EmojiShowModelSeq(PopShowModel::Place place, Node* parent, Seat seat)
    : mPlace(std::move(place)), mSeat(std::move(seat)), mParent(parent) {
    if (mSeat) MsgMgr::Instance()->Regist(eMsg::eGameEmoji, this);
}

bool EmojiShowModelSeq::HandleMsg(int, eMsg, const Extra& extra) {
    constexpr float kSeconds = 5;
    // mSeat can be called unchecked, since only a model that has one registers.
    if (const auto* emoji = Read<eMsg::eGameEmoji>(extra)) ShowEmoji(*emoji, mSeat(emoji->id()), kSeconds);
    return false;
}

void EmojiShowModelSeq::ShowEmoji(const gin::game::DynamicChat& emoji, int seat, float seconds) {
    constexpr size_t kMostWaiting = 5;
    const auto* lua = XLuaMgr::Instance();
    const auto& faces = emoji.isanimation() ? lua->animation_emoji : lua->emoji;
    if (seat < 0 || seat >= std::ssize(mWaiting) || !faces.ContainKey_int(emoji.item())) return;
    auto& waiting = mWaiting[static_cast<size_t>(seat)];
    // The face on show counts too, so at 5 seconds each the fifth waits up to 20 and a sixth is
    // dropped.
    if (waiting.size() >= kMostWaiting) return;
    waiting.push_back({emoji.id(), emoji.item(), emoji.isanimation(), seconds});
    // A shown face stays in the queue until its time is up, so a size of 1 means that the seat was
    // idle.
    if (waiting.size() == 1) ShowNext(static_cast<size_t>(seat));
}

void EmojiShowModelSeq::ShowNext(size_t seat) {
    auto& waiting = mWaiting[seat];
    if (waiting.empty() || !mParent) return;
    const Face& face = waiting.front();
    auto* lua = XLuaMgr::Instance();
    Node* n = Node::CreateRect("emoji", mParent.Get(), {110, 110});
    n->SetLayer(mParent->GetLayer());
    if (const auto at = mPlace(static_cast<int>(seat), face.role)) n->SetPosition(*at);
    auto* image = n->Add<Image>();
    image->SetTakesTouches(false);
    if (face.isAnimated) {
        PlayFace(n->Add<FrameAnimation>(), face.item);
    } else {
        image->SetSprite("ui_atlas/dynamic_face/" + lua->emoji.GetStr(face.item, "picture_id"));
    }
    n->SetLocalScale(0);
    ScaleTo(n, Vec3(1), .3f).SetEase(eEase::eOutBack);
    // The node goes even if the model is gone; the Ref tells whether the queue is still there.
    After(face.seconds, [self = Ref(this), seat, n] {
        n->Destroy();
        if (!self) return;
        self->mWaiting[seat].pop_front();
        self->ShowNext(seat);
    }).SetOwner(n);
}

}  // namespace cr
