/*
 * Pays out in a simpler way: BeginAni shares the coins among the seats, and Fly gives each a
 * random delay and hop, then the flight and the fade. EndAni removes the coins and chip areas that
 * are left. UIHeadGoldOnlyAdd stands apart and just writes the gold.
 */
#include "games/redblack/devtools/plain_parts.h"

#include "engine/engine.h"
#include "games/redblack/red_black_data.h"
#include "lobby/view_parts.h"

namespace cr {

/// Each seat gets as many; the last one also what is left over.
void RBWinGolds::BeginAni() {
    const auto& [coins, seats] = mData;
    if (!mView || seats.empty()) return;
    // Seven coins for three seats make 2 each: coins 0 and 1, 2 and 3, then 4 to 6 for the last.
    // With fewer coins than seats this is 0, and all fly to the last seat.
    const size_t each = coins.size() / seats.size(), last = seats.size() - 1;
    for (size_t i = 0; i < coins.size(); ++i)
        if (coins[i]) Fly(coins[i], seats[each ? std::min(i / each, last) : last]);
}

void RBWinGolds::Fly(const Ref<Node>& coin, Vec3 to) const {
    auto& random = Engine::Get().GetRandom();
    const Vec3 hop(std::uniform_int_distribution(-30, 29)(random), std::uniform_int_distribution(10, 29)(random), 0);
    auto fade = [image = Ref(coin->Get<Image>()), alpha = mView->GetCurve(1)](float v) {
        if (image && alpha) image->SetAlpha(alpha->At(v));
    };
    KillTweens(coin.Get());
    Sequence s;
    s.Interval(std::uniform_real_distribution(0.f, .4f)(random));
    s.Append(MoveLocalTo(coin.Get(), coin->GetLocalPosition() + hop, .5f));
    s.Append(MoveTo(coin.Get(), to, std::abs(to.x - coin->GetPosition().x) * .5f).SetEase(eEase::eOutCubic));
    s.Insert(.2f, ValueTo(0, 1, 1, fade).SetEase(eEase::eLinear));
    s.CallAt(1.2f, [coin] { coin->Destroy(); });
    s.SetOwner(coin.Get());
}

void RBWinGolds::EndAni() {
    for (auto& coin : mData.mCoins)
        if (coin) coin->Destroy();
    if (!mView) return;
    for (auto& area : mView->mAreaRects)
        if (area) area->Destroy();
}

void UIHeadGoldOnlyAdd::Fresh(const RBHeadData& head) const {
    if (mGoldText) mGoldText->SetText(Amount(head.mGold()));
}

}  // namespace cr
