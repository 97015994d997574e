/*
 * Sends the template's coins one after another from one place to another: OpenGoldFlyEffect makes
 * the node, InitData gives each coin its own sequence, and the last landing runs the callback and
 * destroys the node.
 */
#include "core/gold_flight.h"

#include "core/animation_holder.h"
#include "core/small_widgets.h"
#include "engine/assets.h"
#include "engine/engine.h"

namespace cr {

goldFlyEffect* goldFlyEffect::OpenGoldFlyEffect() {
    Node* n = Engine::Get().GetAssets().Make("prefab/ui/goldFlyEffect", nullptr);
    return n ? n->Add<goldFlyEffect>() : nullptr;
}

void goldFlyEffect::InitData(Vec2 begin, Vec2 end, Node* parent, float seconds, Action then) {
    constexpr int kCoins = 5;
    constexpr float kGap = .5f;
    Node* n = GetNode();
    n->SetParent(parent, false);
    n->SetLocalScale(1);
    n->SetLocalRotation(Quat(1, 0, 0, 0));
    n->Stretch();
    const auto* curves = Get<AnimationCurveRepositor>();
    for (int i = 0; i < kCoins; ++i) {
        Node* coin = n->Find(fmt::format("item_{}", i));
        if (!coin) continue;
        coin->SetLocalPosition(Vec3(begin, 0));
        coin->SetActive(false);
        Tween growth = ScaleTo(coin, Vec3(2), seconds);
        if (curves && !curves->mCurves.empty()) growth.SetEase(curves->mCurves[0]);
        Sequence flight;
        // Coin i waits i * 0.5 s: with seconds = 1, the fifth (i = 4) sets off at 2 s and lands at
        // 3 s.
        flight.Interval(kGap * static_cast<float>(i)).Call([coin] { coin->SetActive(true); });
        flight.Append(MoveLocalTo(coin, Vec3(end, 0), seconds)).Join(growth).Call([coin, n, then, i] {
            coin->SetActive(false);
            // item_4 alone ends the effect, so the template needs it; the callback runs while the
            // node still exists.
            if (i + 1 < kCoins) return;
            then();
            n->Destroy();
        });
        SingleAnimation::Get(coin)->ShowAni(flight);
    }
}

}  // namespace cr
