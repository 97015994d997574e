#include "games/redblack/effects.h"

#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "games/redblack/red_black_view.h"

namespace cr {

// --- The star

void RBMostWinBetEffectSystem::RegistMsg() {
    SystemBase::RegistMsg();
    MsgMgr::Instance()->Regist(eMsg::eRBEachBet, this);
}

void RBMostWinBetEffectSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    MsgMgr::Instance()->UnRegist(eMsg::eRBEachBet, this);
}

bool RBMostWinBetEffectSystem::HandleMsgSub(int, eMsg, const Extra&) {
    if (!mData.mView) return false;
    const auto& bets = mData.GetBets(RedBlackFightData::kBestWinner);
    for (size_t area = 0; area < kRBAreas; ++area) {
        bool& hasFlown = mHasFlown[area == eRBLuck];
        if (!hasFlown && mData.GetGold(bets, area) > 0) {
            hasFlown = true;
            FlyStar(area);
        }
    }
    return false;
}

void RBMostWinBetEffectSystem::FlyStar(size_t area) {
    constexpr float kRise = 30;
    constexpr Vec2 kLanded{48, 40};
    Node* original = mData.mView->mNodes.star_img->GetNode();
    Node* star = original->Clone(original->GetParent());
    star->SetActive(true);
    star->SetSiblingIndex(original->GetSiblingIndex() + 1);
    const Vec3 from = original->GetLocalPosition(), to = mData.mView->mStarPoses[area]->GetLocalPosition();
    AudioMgr::Instance()->PlayOneShot(8);
    auto move = [n = Ref<Node>(star), from, to, curve = mData.mView->GetCurve(2)](float v) {
        if (n) n->SetLocalPosition(from + (to - from) * v + Vec3(0, curve ? kRise * curve->At(v) : 0, 0));
    };
    Sequence s;
    s.Append(ScaleTo(star, Vec3(1), .3f).SetEase(eEase::eOutBack));
    s.Append(ValueTo(0, 1, 1, move)).Join(SizeTo(star, kLanded, 1));
    SingleAnimation::Get(star)->ShowAni(s);
}

// --- Talk

static constexpr eMsg kTalk[] = {eMsg::eHeadCreateDown, eMsg::eShowGameChatPop, eMsg::eGameEmoji};

void RBTalkSystem::RegistMsg() {
    SystemBase::RegistMsg();
    for (eMsg id : kTalk) MsgMgr::Instance()->Regist(id, this);
}

void RBTalkSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    for (eMsg id : kTalk) MsgMgr::Instance()->UnRegist(id, this);
}

bool RBTalkSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    using Data = RedBlackFightData;
    if (!mData.mView) return false;
    if (id == eMsg::eHeadCreateDown) {
        std::vector<PopShowModel::eDir> sides(Data::kSeats, PopShowModel::eLeft);
        for (size_t seat : {3, 4, 5, 7}) sides[seat] = PopShowModel::eRight;
        auto place = [view = mData.mView, sides](int seat, const std::string&) -> std::optional<Vec3> {
            if (!view) return {};
            const auto i = static_cast<size_t>(seat);
            return view->mHeades[i]->ToWorld({sides[i] == PopShowModel::eLeft ? 90 : -90, 90, 0});
        };
        mPopShow = std::make_unique<PopShowModel>(place, sides, mData.mView->mNodes.emojiChat_tr.Get(),
                                                  [](int, const std::string&) { return 0; });
        auto head = [view = mData.mView](int seat, const std::string&) -> std::optional<Vec3> {
            if (!view) return {};
            return view->mHeades[static_cast<size_t>(seat)]->GetPosition();
        };
        mEmoji = std::make_unique<EmojiShowModelSeq>(head, mData.mView->mNodes.emojiChat_tr.Get());
    } else if (const auto* emoji = extra.As<gin::game::DynamicChat>(); emoji && mEmoji) {
        constexpr float kSeconds = 5;
        mEmoji->ShowEmoji(*emoji, mData.FindSeat(emoji->id()), kSeconds);
    } else if (const auto* chat = extra.As<gin::game::RoomChat>(); chat && mPopShow) {
        const int seat = mData.FindSeat(chat->id());
        mPopShow->ShowPop(*chat, seat < 0 ? static_cast<int>(Data::kOthers) : seat);
    }
    return false;
}

}  // namespace cr
