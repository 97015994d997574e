/*
 * Sends a star to an area once the best winner has gold on it. Each eRBEachBet makes HandleMsgSub
 * look at that seat's bets again, and FlyStar moves a copy of the view's star, while the original
 * stays where it is.
 */
#include "games/redblack/effects.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "games/redblack/red_black_view.h"

namespace cr {

std::span<const eMsg> RBMostWinBetEffectSystem::Hears() const {
    static constexpr eMsg kHeard[] = {eMsg::eRBEachBet};
    return kHeard;
}

bool RBMostWinBetEffectSystem::HandleMsgSub(int, eMsg, const Extra&) {
    if (!mData.mView) return false;
    const auto& bets = mData.GetBets(RedBlackFightData::kBestWinner);
    for (size_t area = 0; area < kRBAreas; ++area) {
        // Red and blue share the first flag and luck has the second: after a star to red, none
        // flies to blue. The flags are not reset here, so a new round needs a new system.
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
    const Vec2 from = original->GetAnchoredPosition(), to = mData.mView->mStarPoses[area]->GetAnchoredPosition();
    PlaySound(eSound::eRewardFlies);
    // A straight line plus a lift of 30 times the curve; without a curve it stays straight.
    auto move = [n = Ref<Node>(star), from, to, curve = mData.mView->GetCurve(2)](float v) {
        if (n) n->SetAnchoredPosition(from + (to - from) * v + Vec2(0, curve ? kRise * curve->At(v) : 0));
    };
    Sequence s;
    s.Append(ScaleTo(star, Vec3(1), .3f).SetEase(eEase::eOutBack));
    s.Append(ValueTo(0, 1, 1, move)).Join(SizeTo(star, kLanded, 1));
    SingleAnimation::Get(star)->ShowAni(s);
}

}  // namespace cr
