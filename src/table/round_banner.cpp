/*
 * Opens a dark band from its two halves and then shows words on it, either fixed ones or a running
 * count. Show does the opening for both, and Hide stops it midway if need be.
 */
#include "table/round_banner.h"

#include "core/animation_holder.h"
#include "core/localization.h"
#include "engine/tween.h"
#include "table/waiting_words.h"

namespace cr {

const ViewNodes<RoundBanner::Nodes> RoundBanner::kNodes("teenPatti_view", "constNode/willBegin_tr",
                                                        {{"", &Nodes::band},
                                                         {"willBeginTop_img", &Nodes::upper},
                                                         {"willBeginDown_img", &Nodes::lower},
                                                         {"willBeginLabel_txt", &Nodes::words}});

void RoundBanner::Show(std::string_view key) {
    constexpr float kWait = .5f, kOpens = .3f;
    auto& [band, upper, lower, text] = mNodes;
    if (!band || !upper || !lower || !text) return;
    Node* words = text->GetNode();
    // A count left running would write over the new words.
    if (auto* count = words->Get<WaitingWords>()) count->Destroy();
    text->SetText(Localization::GetStr(key));
    // The opening isn't started again. Words changed during it stay hidden until it is through, .8
    // seconds after it began.
    if (band->IsSelfActive()) return;
    band->SetActive(true);
    words->SetActive(false);
    upper->SetFill(0);
    lower->SetFill(0);
    Sequence s;
    s.Interval(kWait).Append(FillTo(upper.Get(), 1, kOpens)).Join(FillTo(lower.Get(), 1, kOpens));
    s.Call([words] {
        words->SetActive(true);
        if (auto* count = words->Get<WaitingWords>()) count->OnUpdate();  // some may have come meanwhile
    });
    SingleAnimation::Get(band.Get())->ShowAni(s);
}

void RoundBanner::ShowCount(std::function<int()> here, int seats) {
    Show("TIPS_PJ_006");
    // Must follow Show, which destroys the count it finds.
    WaitingWords::Count(GetWords(), std::move(here), seats);
}

void RoundBanner::Hide() {
    if (!mNodes.band) return;
    // Otherwise the opening could go on behind a hidden band.
    SingleAnimation::Get(mNodes.band.Get())->ClearAni();
    mNodes.band->SetActive(false);
}

}  // namespace cr
