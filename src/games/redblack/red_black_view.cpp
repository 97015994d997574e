/*
 * Binds the widgets of the red versus black table to its prefab and runs the banner in its middle.
 * Creation looks up the parts through two tables of paths, builds the button bar and then hands
 * the view to the round's data and tells the other systems that it is there. For a new round the
 * same lookup and announcement run again over fresh children, while the bar lives on. The banner
 * hangs on two tweens, one for the sequence of bars and one for the words; ending it kills both
 * before anything is hidden.
 */
#include "games/redblack/red_black_view.h"

#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/small_widgets.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/effect.h"
#include "engine/engine.h"
#include "games/redblack/red_black_data.h"
#include "lobby/horse_lamp.h"
#include "lobby/view_parts.h"
#include "net/net_state.h"

namespace cr {
namespace {

constexpr const char* kView = "red_black_view";
// Both the path in the table below and the name by which Renew spares this child. That works
// because the bar is a direct child of the view.
constexpr const char* kBar = "commonBtn_tr";
constexpr const char* kPlay = "newanimation";
using N = red_black_view::Nodes;
const ViewNodes<N> kNodes(kView, {
                                     {"Top/bluePro_img", &N::bluePro_img},
                                     {"Top/redPro_img", &N::redPro_img},
                                     {"Top/bluePro_img/blueRate_txt", &N::blueRate_txt},
                                     {"Top/redPro_img/redRate_txt", &N::redRate_txt},
                                     {"Top/JokerBlue_img", &N::JokerBlue_img},
                                     {"Top/JokerRed_img", &N::JokerRed_img},
                                     {"Top/blueResult_tr", &N::blueResult_tr},
                                     {"Top/redResult_tr", &N::redResult_tr},
                                     {"Top/trend_tr", &N::trend_tr},
                                     {"Top/blueRays_tr", &N::blueRays_tr},
                                     {"Top/redRays_tr", &N::redRays_tr},
                                     {"desktop/blueArea_tr/blackHighTip_tr", &N::blackHighTip_tr},
                                     {"desktop/redArea_tr/redHighTip_tr", &N::redHighTip_tr},
                                     {"desktop/specalArea_tr/resultHighTip_tr", &N::resultHighTip_tr},
                                     {"desktop/nonRaycast_tr", &N::nonRaycast_tr},
                                     {"chips_tr", &N::chips_tr},
                                     {"chips_tr/choose_tr", &N::choose_tr},
                                     {"waitNextTip_tr", &N::waitNextTip_tr},
                                     {"waitNextTip_tr/words_txt", &N::waitNextTip_txt},
                                     {"Coins_tr", &N::Coins_tr},
                                     {"Number_tr", &N::Number_tr},
                                     {"Number_tr/Time_tr", &N::Time_tr},
                                     {"Number_tr/Time_tr/Time_img", &N::Time_img},
                                     {"Number_tr/Time_tr/Time_txt", &N::Time_txt},
                                     {"Number_tr/star_img", &N::star_img},
                                     {"Number_tr/emojiChat_tr", &N::emojiChat_tr},
                                     {"Number_tr/waitNextTipCenter_tr", &N::waitNextTipCenter_tr},
                                     {"gameBeginAniNode_tr", &N::gameBeginAniNode_tr},
                                     {"gameBeginAniNode_tr/redPart", &N::redPart},
                                     {"gameBeginAniNode_tr/blackPart", &N::blackPart},
                                     {"gameBeginAniNode_tr/vsPart", &N::vsPart},
                                     {"willBegin_tr", &N::willBegin_tr},
                                     {"willBegin_tr/willBeginTop_img", &N::willBeginTop_img},
                                     {"willBegin_tr/willBeginDown_img", &N::willBeginDown_img},
                                     {"willBegin_tr/willBeginBand_img", &N::willBeginBand_img},
                                     {"willBegin_tr/willBeginLabel_txt", &N::willBeginLabel_txt},
                                     {"willBegin_tr/BetStart_tr", &N::BetStart_tr},
                                     {"willBegin_tr/winner_tr", &N::winner_tr},
                                     {"willBegin_tr/winner_tr/words/words_txt", &N::winner_txt},
                                     {kBar, &N::commonBtn_tr},
                                     {"commonBtn_tr/btnsParent/wifi", &N::wifi},
                                     {"commonBtn_tr/Down_tr/BtnClose_tr", &N::BtnClose_tr},
                                 });

using View = red_black_view;
// The braces stand for a number or, where a list follows, for its names in turn, so the order of a
// list is the index in the array. For the seats, heads/head1_tr has index 0 and head0_tr has index
// 6. The lists of areas all keep the order blue, red, specal, because one area number is used for
// all of them.
const ViewNodes<View> kCounted(
    kView, {{"Top/cards/Card{}_tr", &View::mCards},
            {"Top/cards/CardPos{}_tr", &View::mCardPoses},
            {"{}",
             &View::mHeades,
             {"heads/head1_tr", "heads/head2_tr", "heads/head3_tr", "heads/head4_tr", "heads/head5_tr",
              "heads/head6_tr", "head0_tr", "head7_tr"}},
            {"chips_tr/goldLevel{}_tr", &View::mChips},
            {"chips_tr/goldLevelSel{}_tr", &View::mChipSels},
            {"chips_tr/chip{}_txt", &View::mChipText},
            {"desktop/{}", &View::mAreas, {"blueArea_tr", "redArea_tr", "specalArea_tr"}},
            {"Coins_tr/{}", &View::mAreaRects, {"Blue_tr", "Red_tr", "Specal_tr"}},
            {"Number_tr/starpos{}_tr", &View::mStarPoses},
            {"Number_tr/{}", &View::mLost, {"lostBlue_tr", "lostRed_tr", "lostSpecal_tr"}},
            {"Number_tr/{}", &View::mSelfMarks, {"SelfBlue_tr", "SelfRed_tr", "SelfSpecal_tr"}},
            {"Number_tr/{}",
             &View::mSelfCoins,
             {"SelfBlue_tr/selfBlueCoin_txt", "SelfRed_tr/selfRedCoin_txt", "SelfSpecal_tr/selfSpecalCoin_txt"}},
            {"Number_tr/{}",
             &View::mTotalCoins,
             {"totalBlue/totalBlueCoin_txt", "totalRed/totalRedCoin_txt", "totalSpecal/totalSpecalCoin_txt"}}});

// With play false this just resets the effect, which is how the banner's words are stopped. A null
// node or one without an effect is passed over.
void PlayOnce(const Ref<Node>& n, bool play) {
    auto* effect = n ? n->GetInChildren<Effect>(true) : nullptr;
    if (!effect) return;
    effect->Reset();
    if (play) effect->Play(kPlay);
}

}  // namespace

void red_black_view::OnCreate() {
    TableView::OnCreate();
    FindParts();
    if (Node* bar = mNodes.commonBtn_tr.Get()) {
        MakeBar(bar, eRulesPage::eRedBlack);
        wifiShowModel::Build(mNodes.wifi.Get(), {0, 0});
    }
    // Comes last, because whoever hears the message may use the parts and the bar at once.
    Announce();
}

// Overwrites each reference found through the two tables. It has to run again after Renew, since
// the former nodes are destroyed there.
void red_black_view::FindParts() {
    mNodes = kNodes.Find(GetNode());
    kCounted.Find(GetNode(), *this);
}

void red_black_view::Announce() {
    if (mNodes.blueResult_tr) HorseLampTips::WaitWhileShown(mNodes.blueResult_tr.Get());
    // The data gets its view before the message goes out, so that a listener can reach the view
    // through it. Without a round's data, the message is still sent.
    if (const auto data = RedBlackFightData::Get()) data->mView = this;
    Tell(eMsg::eGameViewCreate);
}

void red_black_view::Renew() {
    // The banner's tweens work on nodes that are about to be destroyed, so they must end first.
    TransitAniEnd();
    // A second copy of the whole prefab gives its children away and is then thrown away, together
    // with its own bar. If it can't be made, the old children stay.
    Node* fresh = Engine::Get().GetAssets().Make(std::string("prefab/ui/") + kView, GetNode()->GetParent());
    if (!fresh) return;
    // Both loops run over a copy of the list, because destroying or moving a child may change the
    // original.
    for (Node* old : std::vector(GetNode()->GetChildren()))
        if (old->GetName() != kBar) old->Destroy();
    for (Node* n : std::vector(fresh->GetChildren()))
        if (n->GetName() != kBar) n->SetParent(GetNode(), false);
    fresh->Destroy();
    FindParts();
    // The new children were added behind the old bar, so it has to become the last one again.
    if (mNodes.commonBtn_tr) mNodes.commonBtn_tr->SetAsLast();
    // The new layers don't have the canvas orders yet that the former ones were given.
    SetChildSortingOrder(GetSortingOrder());
    Announce();
}

/// Chips lie below the heads that throw them: what shakes must not draw them anew.
void red_black_view::SetChildSortingOrder(int rootOrder) {
    // The list is the order from back to front. With rootOrder 10 the four layers get 12, 13, 14
    // and 15; a missing layer takes no number, so those after it move down by one. Coins_tr is not
    // among them and gets no order here.
    const auto& n = mNodes;
    int above = 2;
    for (auto& layer : {n.Number_tr, n.gameBeginAniNode_tr, n.willBegin_tr, n.commonBtn_tr})
        if (layer) layer->GetOrAdd<Canvas>()->SetOrder(rootOrder + above++);
}

// Gives null if the view has no curves or the index is past their end, so a caller has to check.
std::shared_ptr<const Curve> red_black_view::GetCurve(size_t i) const {
    const auto* curves = GetNode()->Get<AnimationCurveRepositor>();
    return curves && i < curves->mCurves.size() ? curves->mCurves[i] : nullptr;
}

// --- The banner

float red_black_view::TransitAniBegin(bool isBetStart) {
    // The first is what the caller is told to wait in both cases. It is the length of the closing
    // sequence below: .5 + .3 + 1 = 1.8. The words that open the bets go .3 seconds earlier.
    constexpr float kSeconds = 1.8f, kBetStartSeconds = 1.5f;
    auto& n = mNodes;
    mBanner.Kill();
    PlaySound(isBetStart ? eSound::eBetsOpen : eSound::eBetsClosed);
    n.willBegin_tr->SetActive(true);
    if (isBetStart) {
        Call(n.BetStart_tr, kBetStartSeconds);
        return kSeconds;
    }
    // Captures the view and not the images, and so reads mNodes anew at each step.
    auto fill = [this](float part) {
        for (auto& bar : {mNodes.willBeginTop_img, mNodes.willBeginDown_img, mNodes.willBeginBand_img}) {
            bar->GetNode()->SetActive(true);
            bar->SetFill(part);
        }
    };
    // Sets the bars to empty at once, or they would show their last filling during the first half
    // second.
    fill(0);
    n.willBeginLabel_txt->GetNode()->SetActive(false);
    n.willBeginLabel_txt->SetText(Localization::GetStr("SHOW_BET_REDANDBLUE_6"));
    Sequence s;
    s.Interval(.5f).Append(ValueTo(0, 1, .3f, fill));
    // The label waits until the bars are full, at .8 seconds, and stands for one second before all
    // is hidden.
    s.Call([this] { mNodes.willBeginLabel_txt->GetNode()->SetActive(true); }).Interval(1);
    s.Call([this] { mNodes.willBegin_tr->SetActive(false); });
    s.SetOwner(n.willBegin_tr.Get());
    mBanner = s;
    return kSeconds;
}

void red_black_view::Call(const Ref<Node>& words, float seconds) {
    words->SetActive(true);
    PlayOnce(words, true);
    // There is one timer for all words. A new call drops the pending end of the former one, so
    // words still showing then stay until TransitAniEnd hides them.
    mCall.Kill();
    // Keeps its own reference to the words, so it hides the node it was started for, whatever
    // mNodes holds by then.
    mCall = After(seconds, [words] {
                PlayOnce(words, false);
                ShowNode(words, false);
            }).SetOwner(mNodes.willBegin_tr.Get());
}

/// On the banner; when that has gone, the words stay below the table.
void red_black_view::ShowWinner(const std::string& words) {
    constexpr float kSeconds = 3;
    TransitAniEnd();
    auto& n = mNodes;
    ShowText(n.winner_txt, words);
    ShowText(n.waitNextTip_txt, words);
    // The same words are already set in the lower tip, but at scale 0 nobody sees them. They grow
    // after three seconds, just when Call takes the banner's words away.
    n.waitNextTip_tr->SetLocalScale(0);
    ScaleTo(n.waitNextTip_tr.Get(), Vec3(1), .3f).SetDelay(kSeconds).SetEase(eEase::eOutBack);
    n.willBegin_tr->SetActive(true);
    Call(n.winner_tr, kSeconds);
}

// May be called at any moment, also with parts missing. The tweens die first, so that no later
// step shows or hides something again. waitNextTip_tr is left alone, which keeps the result
// readable below the table.
void red_black_view::TransitAniEnd() {
    mBanner.Kill();
    mCall.Kill();
    mBanner = mCall = {};
    for (auto& words : {mNodes.BetStart_tr, mNodes.winner_tr}) PlayOnce(words, false);
    for (auto& n : {mNodes.willBegin_tr, mNodes.BetStart_tr, mNodes.winner_tr})
        if (n) n->SetActive(false);
    for (auto& bar : {mNodes.willBeginTop_img, mNodes.willBeginDown_img, mNodes.willBeginBand_img})
        if (bar) bar->GetNode()->SetActive(false);
    if (mNodes.willBeginLabel_txt) mNodes.willBeginLabel_txt->GetNode()->SetActive(false);
}

}  // namespace cr
