/*
 * Asks the player to confirm a bet. OnShow copies the offer and builds the text from it, and
 * Confirm runs the action that the offer carries; the close buttons leave that action unused. The
 * wish not to be asked again goes to the engine's store, where IsSilenced finds it. The view does
 * not check it by itself, so callers ask first.
 */
#include "profile/bet_tip.h"

#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/view_parts.h"
#include "profile/match_rules.h"

namespace cr {
namespace {

// Only the presence of this key counts: IsSilenced asks Has and does not read the value.
constexpr const char* kSilenced = "winningBetTip";

/// When the chosen side has won.
std::string GetCondition(const BetOffer& o) {
    const bool isFirst = o.side == 1;
    // Below 1.5 the second side gets a text without a goal count, which would be 0: (5 - 5) / 10.
    if (!isFirst && o.handicap < 15)
        return Localization::Format("WG_CONTENT_25", OneLine(o.team, 40), MatchRules::Tenths(o.handicap));
    // The first side has to win by more than it gives: 15 tenths make 15 / 10 + 1 = 2 goals. The
    // second may lose by (15 - 5) / 10 = 1.
    const int goals = isFirst ? o.handicap / 10 + 1 : (o.handicap - 5) / 10;
    return Localization::Format(isFirst ? "WG_CONTENT_21" : "WG_CONTENT_24", OneLine(o.team, 40),
                                MatchRules::Tenths(o.handicap), goals);
}

}  // namespace

const ViewNodes<winningBetTip_view::Nodes> winningBetTip_view::kNodes(
    "winningBetTip_view", {{"bgmask_tr", &Nodes::mask},
                           {"ViewNode_tr/btnClose_tr", &Nodes::close},
                           {"ViewNode_tr/btnSure_tr", &Nodes::place},
                           {"ViewNode_tr/btnSure_tr/goldText", &Nodes::stake},
                           {"ViewNode_tr/btnSure_tr/icon_coin", &Nodes::gold},
                           {"ViewNode_tr/btnSure_tr/icon_gem", &Nodes::gems},
                           {"ViewNode_tr/title_tr/title_txt", &Nodes::title},
                           {"ViewNode_tr/contentNode/content_txt", &Nodes::words},
                           {"ViewNode_tr/toggle_img", &Nodes::silence},
                           {"ViewNode_tr/toggleicon_img", &Nodes::silenceMark}});

bool winningBetTip_view::IsSilenced() {
    return Engine::Get().GetStore().Has(kSilenced);
}

void winningBetTip_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
    ButtonWarp::Get(mNodes.place.Get(), kClick)->SetClickFunc({this, &winningBetTip_view::Confirm});
    // The toggle changes just the flag and its mark; nothing is stored before Confirm.
    ButtonWarp::Get(mNodes.silence.Get(), kClick)->SetClickFunc([this] {
        isSaveOpen = !isSaveOpen;
        ShowNode(mNodes.silenceMark, isSaveOpen);
    });
}

void winningBetTip_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    if (const auto* offer = args.As<BetOffer>(0)) mOffer = *offer;
    ShowText(mNodes.stake, NumberShow::GetShowNumber(mOffer.stake, true, true));
    ShowNode(mNodes.gold, !mOffer.isForGems);
    ShowNode(mNodes.gems, mOffer.isForGems);
    std::string words =
        Localization::Format(mOffer.isForGems ? "WG_CONTENT_23" : "WG_CONTENT_16", Amount(mOffer.payout));
    // A handicap of 0 sets no condition, so the payout line stands alone.
    if (mOffer.handicap) words = GetCondition(mOffer) + "\n" + words;
    SetFitting(mNodes.words.Get(), words, 27);
    ShowText(mNodes.title, Localization::GetStr("WG_BET") + ": " + OneLine(mOffer.team, 40));
}

void winningBetTip_view::Confirm() {
    if (isSaveOpen) Engine::Get().GetStore().SetText(kSilenced, "true");
    // Moved to a local before Dismiss, so that the call does not depend on the view's members.
    const Action place = std::exchange(mOffer.place, {});
    Dismiss();
    place();
}

}  // namespace cr
