#include "table/jackpot.h"

#include "core/audio_mgr.h"
#include "core/gold_flight.h"
#include "engine/graphic.h"
#include "engine/tween.h"
#include "lobby/view_parts.h"

namespace cr {

Routine ShowJackpot(Ref<Node> panel, bool isWin, int64_t gold, std::vector<Vec2> winners) {
    constexpr const char* kRain = "effectEndNode/jackpotGoldsEffect";
    Node* banner = panel ? panel->Find("jackpot") : nullptr;
    if (!banner) co_return;
    const auto show = [banner](int64_t amount) { ShowText(banner, "jackpotValue", Amount(amount)); };
    auto* opacity = banner->GetOrAdd<OpacityGroup>();
    panel->SetActive(true);
    ShowPart(banner, "win", isWin);
    ShowPart(banner, "lost", !isWin);
    show(isWin ? 0 : gold);
    banner->SetLocalScale(3);
    opacity->SetAlpha(0);
    FadeTo(opacity, 1, .3f);
    ScaleTo(banner, Vec3(1), .5f);
    co_await Seconds(.7f);

    PlaySound(isWin ? eSound::eJackpotWon : eSound::eJackpotLost);
    ShowPart(panel.Get(), kRain, isWin);
    if (!isWin)
        for (Vec2 winner : winners)
            if (auto* coins = goldFlyEffect::OpenGoldFlyEffect())
                coins->InitData({0, 0}, winner, panel->Find("goldParent"), .5f);
    NumberTo(isWin ? 0 : gold, isWin ? gold : 0, 2, show).SetOwner(banner);
    co_await Seconds(2.5f);

    ShowPart(panel.Get(), kRain, false);
    FadeTo(opacity, 0, .5f);
    ScaleTo(banner, Vec3(0), .5f);
    co_await Seconds(.5f);
}

}  // namespace cr
