/*
 * Plays how the player's standing went from lastitem to nowitem of mRankUpdateInfo, then dismisses
 * itself. OnShow draws the old standing through ShowStart, then queues one kind of change: another
 * tier, other stars within the tier, or points alone. ChangeTier, ChangeStars and CountPoints only
 * add steps to the Sequence and return at once; the steps run later. OnHide clears the shared
 * mRankUpdateInfo, so that each update is shown once.
 */
#include "profile/rank_update.h"

#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/sounds.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/graphic.h"
#include "engine/log.h"
#include "engine/tween.h"
#include "engine/widgets.h"
#include "lobby/view_parts.h"
#include "profile/season.h"

namespace cr {
namespace {

constexpr float kBefore = .5f, kAfter = 1;  // time to look

}  // namespace

const ViewNodes<rankUpdate_view::Nodes> rankUpdate_view::kNodes(
    "rankUpdate_view", {{"maskUI_tr", &Nodes::shade},
                        {"ViewNode_tr/seasonRankHead", &Nodes::head},
                        {"ViewNode_tr/seasonRankHead/starsListNode/star_{}/show", &Nodes::stars},
                        {"ViewNode_tr/rankDesLabel_txt", &Nodes::name},
                        {"ViewNode_tr/updateLabel_txt", &Nodes::change},
                        {"ViewNode_tr/rewardsTips_txt", &Nodes::gold},
                        {"ViewNode_tr/integralSlider_tr", &Nodes::bar},
                        {"ViewNode_tr/integralDetailDes_txt", &Nodes::points}});

// False when no update is waiting, and also when only the points have changed, since the index is
// then the same.
bool rankUpdate_view::IsOpenRankUpdateView() {
    const auto& change = SeasonManager::Instance()->mRankUpdateInfo;
    return change && change->lastitem().index() != change->nowitem().index();
}

void rankUpdate_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    // The fades fetch these groups with Get later on, so they have to be there beforehand.
    for (Node* n : {mNodes.head.Get(), mNodes.name->GetNode(), mNodes.change->GetNode(), mNodes.gold->GetNode()})
        n->GetOrAdd<OpacityGroup>();
}

void rankUpdate_view::OnShow(const Args&) {
    PopPage::OnShow({});
    // It comes and goes by itself, often over a result: the press on "Leave" beside its panel isn't for it.
    mNodes.shade->GetOrAdd<OpacityGroup>()->SetTakesTouches(false);
    const auto change = SeasonManager::Instance()->mRankUpdateInfo;
    if (!change) {  // seen already: nothing would ever close it
        LogError("the rankUpdateInfo is not set");
        After(0, [this] { UIManager::Instance()->CloseView("rankUpdate_view", this); }).SetOwner(GetNode());
        return;
    }
    const auto* season = SeasonManager::Instance();
    const int last = change->lastitem().index(), now = change->nowitem().index();
    const int tiers = season->GetRank(now) - season->GetRank(last);
    const int from = season->GetStarsNum(last), to = season->GetStarsNum(now);
    // Widened before the subtraction, so that the difference can't overflow an int.
    const int64_t points = int64_t{change->nowitem().inttergralscore()} - change->lastitem().inttergralscore();
    // The tier decides first, then the stars, then the points. From tier 2 with 3 stars to tier 3
    // with none is a rise, although there are fewer stars. Equal points give false.
    const bool isUp = tiers ? tiers > 0 : to != from ? to > from : points > 0;
    ShowStart(*change, isUp);

    Sequence s;
    // With stars and gold the whole takes .5 to look, .2 for the stars, .5 for the gold and 1 to
    // look again: 2.2 seconds.
    s.Interval(kBefore);
    if (tiers || to != from) {
        // The stars move in animations of their own, which this sequence doesn't wait for. The
        // returned time holds back the gold while they are under way.
        const float wait = tiers ? ChangeTier(s, now, isUp) : ChangeStars(s, from, to);
        if (isUp && change->totalrewardsgold() > 0)
            s.Interval(wait).Append(FadeTo(mNodes.gold->Get<OpacityGroup>(), 1, .5f));
    } else {
        CountPoints(s, *change);
    }
    s.Interval(kAfter).Call({this, &rankUpdate_view::Dismiss});
    SingleAnimation::Get(GetNode())->ShowAni(s);
}

void rankUpdate_view::OnHide() {
    UIBase::OnHide();
    // The queued steps capture this view and its nodes, so they must not go on once it is hidden.
    SingleAnimation::Get(GetNode())->ClearAni();
    if (SeasonManager::Exists()) SeasonManager::Instance()->mRankUpdateInfo = nullptr;
}

// Head, name, bar and points show the old standing, from which the animation sets out. Only the
// difference and the gold come from the new one.
void rankUpdate_view::ShowStart(const gin::game::SeasonInfoUpdateData& change, bool isUp) {
    constexpr Color kUp = Color::Hex(0x2f8f57), kDown = Color::Hex(0xc4202e);
    const auto* season = SeasonManager::Instance();
    const int row = change.lastitem().index(), before = change.lastitem().inttergralscore();
    const int64_t points = int64_t{change.nowitem().inttergralscore()} - before;
    SeasonManager::ShowHead(mNodes.head.Get(), season->GetRank(row), season->GetStarsNum(row));
    ShowText(mNodes.name, SeasonManager::GetName(season->GetRank(row)));
    // A loss brings its own minus from to_string: 25 gained reads "+25", 25 lost "-25".
    ShowText(mNodes.change, (isUp ? "+" : "") + std::to_string(points));
    mNodes.change->SetColor(isUp ? kUp : kDown);
    ShowPoints(before, season->GetNextRankIntegral(row));
    ShowText(mNodes.gold, Localization::Format("LOBBY_REWARD_4", Amount(change.totalrewardsgold())));
    // Unseen until OnShow fades it in, which it does only after a rise that brought gold.
    mNodes.gold->Get<OpacityGroup>()->SetAlpha(0);
}

void rankUpdate_view::ShowPoints(int64_t points, int target) {
    // The bar takes a fraction: 30 of 120 fills a quarter. Without the casts the integer division
    // would give 0 until the target is reached.
    mNodes.bar->SetValue(static_cast<float>(points) / static_cast<float>(target));
    ShowText(mNodes.points, fmt::format("{}/{}", Amount(points), Amount(target)));
}

/// Those gained fall into place from above, all at once; those lost shrink away.
void rankUpdate_view::MoveStars(int first, int end, bool isUp) {
    constexpr float kFall = 6, kSeconds = .3f;
    for (int i = first; i < end; ++i) {
        Node* star = mNodes.stars[i].Get();
        star->SetActive(true);
        star->SetLocalScale(Vec3(isUp ? kFall : 1));
        SingleAnimation::Get(star)->ShowAni(ScaleTo(star, Vec3(isUp ? 1 : 0), kSeconds));
        PlaySound(isUp ? eSound::eRankUp : eSound::eRankDown);
    }
}

// The head is exchanged while it is faded out. After a rise the new one starts without stars and
// its own fall in; after a drop it starts with all of them and those beyond its number shrink
// away. Tier and stars are captured by value, as the steps run after this function has returned.
float rankUpdate_view::ChangeTier(Sequence& s, int row, bool isUp) {
    auto* head = mNodes.head->Get<OpacityGroup>();
    auto* name = mNodes.name->Get<OpacityGroup>();
    const int tier = SeasonManager::Instance()->GetRank(row), stars = SeasonManager::Instance()->GetStarsNum(row);
    s.Append(FadeTo(head, 0, .2f));
    s.Call([this, tier, isUp] { SeasonManager::ShowHead(mNodes.head.Get(), tier, isUp ? 0 : SeasonManager::kStars); });
    s.Append(FadeTo(head, 1, .2f));
    s.Call([this, stars, isUp] { isUp ? MoveStars(0, stars, true) : MoveStars(stars, SeasonManager::kStars, false); });
    s.Append(FadeTo(name, 0, .2f));
    s.Call([this, tier] { ShowText(mNodes.name, SeasonManager::GetName(tier)); });
    s.Interval(.5f).Append(FadeTo(name, 1, .5f));
    return .2f;
}

float rankUpdate_view::ChangeStars(Sequence& s, int from, int to) {
    // MoveStars needs the smaller number first: from 3 to 1 becomes the range 1 to 3, with isUp
    // false.
    s.Call([this, from, to] { MoveStars(std::min(from, to), std::max(from, to), to > from); });
    return .2f;
}

void rankUpdate_view::CountPoints(Sequence& s, const gin::game::SeasonInfoUpdateData& change) {
    // One target serves the whole count, since neither tier nor stars change here. It is captured
    // by value, as the count runs later.
    const int target = SeasonManager::Instance()->GetNextRankIntegral(change.lastitem().index());
    s.Append(FadeTo(mNodes.change->Get<OpacityGroup>(), 0, .5f));
    s.Append(NumberTo(change.lastitem().inttergralscore(), change.nowitem().inttergralscore(), .5f,
                      [this, target](int64_t points) { ShowPoints(points, target); }));
}

}  // namespace cr
