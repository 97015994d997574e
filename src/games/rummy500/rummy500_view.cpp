/*
 * Ties the table's node tree to C++ members and gives its systems a few ready motions. OnCreate
 * fills mNodes and mHeads, enters the view in the shared Rummy500Data and only then announces it,
 * so that a listener can reach the nodes. ShowWaiting picks what the banner says between rounds.
 * LendStock clears the table for a deal and returns the tween that restores it; RestStock restores
 * it at once.
 */
#include "games/rummy500/rummy500_view.h"

#include "core/animation_holder.h"
#include "core/view_nodes.h"
#include "games/rummy500/rummy500_data.h"
#include "lobby/game_choice.h"
#include "lobby/help_pages.h"
#include "table/tutorial.h"

namespace cr {
namespace {

using N = rummy500_view::Nodes;
// Each row ties a path below the view's root to a member of Nodes; one with {} fills an array, a
// node for each place. A node renamed in the layout needs its path changed here.
const ViewNodes<N> kNodes("rummy500_view", {
                                               {"area/melds_tr", &N::melds_tr},
                                               {"area/targets_tr/meld{}", &N::targets},
                                               {"area/empty_txt", &N::empty_txt},
                                               {"strip/pilecard_tr", &N::pilecard_tr},
                                               {"strip/pilecardPos_tr", &N::pilecardPos_tr},
                                               {"cards_tr/dealPos_tr", &N::dealPos_tr},
                                               {"cards_tr/dealingCardMiddle_tr", &N::dealingCardMiddle_tr},
                                               {"strip/pilecard_tr/cards/back4", &N::backTop},
                                               {"strip/pilecard_tr/pickCardAreaTip_img", &N::pickCardAreaTip_img},
                                               {"strip/pilecard_tr/count/remaincard_txt", &N::remaincard_txt},
                                               {"strip/disArea_img", &N::disArea_img},
                                               {"strip/disArea_img/discardarea_txt", &N::discardarea_txt},
                                               {"strip/discard_tr", &N::discard_tr},
                                               {"strip/discardHigh_img", &N::discardHigh_img},
                                               {"strip/card_tips_tr", &N::card_tips_tr},
                                               {"strip/card_tips_tr/card_tips_txt", &N::card_tips_txt},
                                               {"HandCards_tr", &N::HandCards_tr},
                                               {"selfInfo/hintBtn_tr", &N::hintBtn_tr},
                                               {"selfInfo/sortBtn_tr", &N::sortBtn_tr},
                                               {"selfInfo/sortBtn_tr/label_txt", &N::sortLabel},
                                               {"selfInfo/gold/gold_txt", &N::gold_txt},
                                               {"selfInfo/score/meldPoint_txt", &N::meldPoint_txt},
                                               {"host_tr", &N::host_tr},
                                               {"host_tr/start_tr", &N::start_tr},
                                               {"host_tr/invite_tr", &N::invite_tr},
                                               {"btnsParent/rightTopNode/btnPointDetail_tr", &N::btnPointDetail_tr},
                                               {"btnsParent/wifi", &N::wifi},
                                               {"Down_tr/btnBack_tr", &N::btnBack_tr},
                                               {"Down_tr/BtnSwitchTable_tr", &N::BtnSwitchTable_tr},
                                               {"jokerChose_tr", &N::jokerChose_tr},
                                               {"jokerChose_tr/jokerChooseBg_tr", &N::jokerShade},
                                               {"jokerChose_tr/jokerChoseBg/close_tr", &N::jokerClose},
                                               {"jokerChose_tr/jokerChoseBg/rows/chose_{}", &N::jokerRows},
                                               {"discardPile_tr", &N::discardPile_tr},
                                               {"discardPile_tr/discardPile_closeclick_tr", &N::pileShade},
                                               {"discardPile_tr/discardUp_tr", &N::pilePanel},
                                               {"discardPile_tr/discardUp_tr/discardbg_tr", &N::discardbg_tr},
                                               {"discardPile_tr/discardUp_tr/title_txt", &N::pileTitle},
                                               {"discardPile_tr/discardUp_tr/close_tr", &N::pileClose},
                                               {"groupAni_tr", &N::groupAni_tr},
                                               {"groupAni_tr/kind_txt", &N::kind_txt},
                                               {"finger_tr", &N::finger_tr},
                                               {"willBegin_tr", &N::banner},
                                               {"topCanvas_tr", &N::topCanvas_tr},
                                               {"showPop_tr", &N::showPop_tr},
                                               {"trusteeship_tr", &N::trusteeship_tr},
                                               {"trusteeship_tr/mask/trusteCancel_tr", &N::trusteCancel_tr},
                                           });
// The listed names stand in for {} in turn, as the heads lie under two parents. Their order is the
// index in mHeads: selfInfo/head0_tr is 0, headimg/head3_tr is 3.
const ViewNodes<rummy500_view> kHeads("rummy500_view", {{"{}",
                                                         &rummy500_view::mHeads,
                                                         {"selfInfo/head0_tr", "headimg/head1_tr", "headimg/head2_tr",
                                                          "headimg/head3_tr"}}});

const ViewNodes<R500CardParts> kCard("rummy500_card", {{"Card", &R500CardParts::face}, {"new", &R500CardParts::isNew}});

/// What makes room for a deal.
std::vector<OpacityGroup*> GetCleared(const N& n) {
    // Both parts or neither: with one missing the list is empty, and the loops in LendStock and
    // RestStock do nothing.
    if (!n.disArea_img || !n.empty_txt) return {};
    return {n.disArea_img->GetNode()->GetOrAdd<OpacityGroup>(), n.empty_txt->GetNode()->GetOrAdd<OpacityGroup>()};
}

}  // namespace

R500CardParts R500CardParts::Find(Node* card) {
    return kCard.Find(card);
}

void rummy500_view::OnCreate() {
    TableView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    kHeads.Find(GetNode(), *this);
    LeanOverTable();
    MakeBar(GetNode(), eRulesPage::eRummy500);
    // Must come before the message at the end, since a listener gets at this view through mView.
    if (const auto data = Rummy500Data::Get()) data->mView = this;
    mBanner = RoundBanner(mNodes.banner.Get());
    ShowWaiting();
    Tell(eMsg::eGameViewCreate);
}

// --- The banner

void rummy500_view::ShowWaiting() {
    const auto data = Rummy500Data::Get();
    const auto state = GameChoice::Get().ePrivateGameState;
    // The order decides: PrivateMaster and the tutorial show no banner even in a match, and
    // PrivateGuest's words come before the rival's.
    if (state == ePrivateGameState::PrivateMaster || Tutorial::IsInTutorial()) return mBanner.Hide();
    if (state == ePrivateGameState::PrivateGuest) return mBanner.Show("TIPS_PJ_013");
    if (data && data->mIsMatch) return mBanner.Show("R500_RIVAL");
    // Looks the table up on each call instead of holding data, so a banner that outlives the table
    // counts 0.
    auto here = [] {
        const auto table = Rummy500Data::Get();
        return table ? static_cast<int>(table->mPlayers.size()) : 0;
    };
    constexpr int kSeats = 4;
    mBanner.ShowCount(here, kSeats);
}

// --- The stock

Tween rummy500_view::LendStock() {
    constexpr float kSlide = .2f, kComes = .1f;
    // Checked before anything moves: an empty tween means that the stock still lies where it lay.
    if (!mNodes.pilecard_tr || !mNodes.pilecardPos_tr || !mNodes.dealPos_tr) return {};
    // A world position, because the middle lies under another parent. The way back is local, as
    // pilecardPos_tr and the stock share theirs.
    mNodes.pilecard_tr->SetPosition(mNodes.dealPos_tr->GetPosition());
    Sequence back;
    back.Append(MoveLocalTo(mNodes.pilecard_tr.Get(), mNodes.pilecardPos_tr->GetLocalPosition(), kSlide));
    for (auto* part : GetCleared(mNodes)) {
        // Hidden at once, not by the tween. The stock slides for .2 s, then both parts fade in
        // together for .1, so all is back after .3.
        part->SetAlpha(0);
        back.Insert(kSlide, FadeTo(part, 1, kComes));
    }
    return back;
}

// Ends where LendStock's tween ends. It stops no tween: one still running must be killed first, or
// it goes on moving the stock.
void rummy500_view::RestStock() {
    if (mNodes.pilecard_tr && mNodes.pilecardPos_tr)
        mNodes.pilecard_tr->SetLocalPosition(mNodes.pilecardPos_tr->GetLocalPosition());
    for (auto* part : GetCleared(mNodes)) part->SetAlpha(1);
}

void rummy500_view::Pulse(Node* light, bool on) {
    // Nothing to do when the light is already as asked, so repeated calls do not start the rhythm
    // anew.
    if (!light || light->IsSelfActive() == on) return;
    light->SetActive(on);
    auto* image = light->Get<Image>();
    if (!image) return;
    // Full strength both ways: the fade starts from 1, and a light put out halfway is not left
    // faint. It sinks to .35 and rises again, .7 s each way.
    image->SetAlpha(1);
    if (on)
        SingleAnimation::Get(light)->ShowAni(
            FadeTo(image, .35f, .7f).SetEase(eEase::eInOutSine).SetLoops(-1, eLoop::eYoyo));
    else
        SingleAnimation::Get(light)->ClearAni();
}

}  // namespace cr
