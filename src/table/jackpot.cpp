/*
 * Plays the jackpot banner as one coroutine: it shrinks into place, counts the sum with sound and
 * effects, and fades out. The tweens run by themselves, so the waits between them set the pace and
 * must last at least as long as the tweens they cover.
 */
#include "table/jackpot.h"

#include "core/audio_mgr.h"
#include "core/gold_flight.h"
#include "core/view_nodes.h"
#include "engine/graphic.h"
#include "engine/tween.h"
#include "lobby/view_parts.h"

namespace cr {

namespace {

struct JackpotNodes {
    Ref<Node> rain, banner, won, lost, flights;
    Ref<Text> sum;
};
const ViewNodes<JackpotNodes> kJackpotNodes("ginJiesuanView", "JackpotNode",
                                            {{"effectEndNode/jackpotGoldsEffect", &JackpotNodes::rain},
                                             {"jackpot", &JackpotNodes::banner},
                                             {"jackpot/win", &JackpotNodes::won},
                                             {"jackpot/lost", &JackpotNodes::lost},
                                             {"jackpot/jackpotValue", &JackpotNodes::sum},
                                             {"goldParent", &JackpotNodes::flights}});

}  // namespace

Routine ShowJackpot(Ref<Node> panel, bool isWin, int64_t gold, std::vector<Vec2> winners) {
    // Without a panel the nodes stay empty, and the missing banner then ends the routine before
    // the panel is used.
    const JackpotNodes n = panel ? kJackpotNodes.Find(panel.Get()) : JackpotNodes();
    Node* banner = n.banner.Get();
    if (!banner) co_return;
    const auto show = [sum = n.sum](int64_t amount) { ShowText(sum, Amount(amount)); };
    auto* opacity = banner->GetOrAdd<OpacityGroup>();
    panel->SetActive(true);
    ShowNode(n.won, isWin);
    ShowNode(n.lost, !isWin);
    show(isWin ? 0 : gold);
    // A finished run leaves the banner at scale 0, so each run sets its own starting size and
    // opacity.
    banner->SetLocalScale(3);
    opacity->SetAlpha(0);
    FadeTo(opacity, 1, .3f);
    ScaleTo(banner, Vec3(1), .5f);
    co_await Seconds(.7f);

    PlaySound(isWin ? eSound::eJackpotWon : eSound::eJackpotLost);
    ShowNode(n.rain, isWin);
    if (!isWin)
        for (Vec2 winner : winners)
            if (auto* coins = goldFlyEffect::OpenGoldFlyEffect()) coins->InitData({0, 0}, winner, n.flights.Get(), .5f);
    // A win of 500 counts from 0 to 500, a loss from 500 to 0. The count takes 2 of the 2.5 s that
    // follow, so the final sum stands for half a second.
    NumberTo(isWin ? 0 : gold, isWin ? gold : 0, 2, show).SetOwner(banner);
    co_await Seconds(2.5f);

    ShowNode(n.rain, false);
    FadeTo(opacity, 0, .5f);
    ScaleTo(banner, Vec3(0), .5f);
    co_await Seconds(.5f);
}

}  // namespace cr
