#include "lobby/pop_show.h"

#include <algorithm>

#include "boot/pool_init.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/audio_mgr.h"
#include "core/filter_helper.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"

namespace cr {

/// As much of the bubble as the words need: what lies behind it is somebody's.
static void SayIn(Node* bubble, std::string_view words) {
    constexpr float kWordSize = 20;
    constexpr Vec2 kLargest{240, 74}, kSmallest{92, 50};
    auto* text = bubble->GetInChildren<Text>();
    if (!text) return;
    bubble->SetSize(kLargest);  // it has been used before
    SetFitting(text, words, kWordSize);
    const Vec2 box = text->GetNode()->GetSize(), around = kLargest - box;
    bubble->SetSize(glm::clamp(text->GetPreferred(box.x) + around + 2.f, kSmallest, kLargest));
}

void PopShowModel::ShowPop(const gin::game::RoomChat& chat, int seat) {
    if (!mIsOn || !mShowParent_) return;
    if (seat < 0 || seat >= std::ssize(mDirs)) return LogError("显示的pos超过{0}:{1}", mDirs.size(), seat);
    std::string words = FilterHelper::Instance()->Filter(chat.messagecontext());
    if (words.empty())
        words = Localization::GetStr(XLuaMgr::Instance()->phrase_chat.GetStr(chat.enummessage(), "value"));
    if (words.empty() || !MaySay(seat)) return;

    const bool isLeft = mDirs[static_cast<size_t>(seat)] == eLeft;
    Node* bubble = isLeft ? GameObjectPool<LeftCommPop>::Get() : GameObjectPool<RightCommPop>::Get();
    if (!bubble) return;
    bubble->SetParent(mShowParent_.Get(), false);
    bubble->SetLocalScale(0);
    bubble->SetLocalRotation(Quat(1, 0, 0, 0));
    bubble->SetActive(true);
    PlayAudio(chat, seat);
    SayIn(bubble, words);

    auto follow = [bubble, seat, place = mPopWorldPos_, id = chat.id()] {
        const auto at = place(seat, id);
        if (!at) return;
        bubble->SetPosition(*at);
        const Rect room = bubble->GetParent()->GetRect();  // whole, also at the screen's edge
        const float half = bubble->GetSize().y / 2 + 4;
        Vec3 p = bubble->GetLocalPosition();
        p.y = std::clamp(p.y, room.y + half, std::max(room.y + half, room.y + room.h - half));
        bubble->SetLocalPosition(p);
    };
    follow();
    Sequence().Call(follow).Interval(.1f).SetLoops(10).SetOwner(bubble);
    Sequence()
        .Append(ScaleTo(bubble, Vec3(1), .5f).SetEase(eEase::eOutBack))
        .Interval(2)
        .Append(ScaleTo(bubble, Vec3(0), .3f).SetEase(eEase::eInBack))
        .Call([bubble, isLeft] {
            isLeft ? GameObjectPool<LeftCommPop>::Release(bubble) : GameObjectPool<RightCommPop>::Release(bubble);
        })
        .SetOwner(bubble);
}

/// Who talks without end is not let to cover the table.
bool PopShowModel::MaySay(int seat) {
    constexpr double kShown = 2.8;
    constexpr int kMost = 3;
    const double now = Engine::Get().GetRealTime();
    std::erase_if(mSaid, [now](const Said& said) { return now - said.time >= kShown; });
    if (std::ranges::count(mSaid, seat, &Said::seat) >= kMost) return false;
    mSaid.push_back({seat, now});
    return true;
}

void PopShowModel::PlayAudio(const gin::game::RoomChat& chat, int seat) const {
    if (!mGender_) return;
    const int gender = RoleInfo::Instance()->isSelfId(chat.id()) ? GameLobby::Instance()->GetPlayer().area() >> 6 & 3
                                                                 : mGender_(seat, chat.id());
    PlaySound(XLuaMgr::Instance()->phrase_chat.GetInt(chat.enummessage(), gender ? "female" : "male"));
}

}  // namespace cr
