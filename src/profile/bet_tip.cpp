#include "profile/bet_tip.h"

#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "engine/template.h"
#include "lobby/view_parts.h"
#include "profile/match_rules.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/winningBetTip_view",
                       {"bgmask_tr", "ViewNode_tr/btnClose_tr", "ViewNode_tr/btnSure_tr/goldText",
                        "ViewNode_tr/btnSure_tr/icon_coin", "ViewNode_tr/btnSure_tr/icon_gem",
                        "ViewNode_tr/title_tr/title_txt", "ViewNode_tr/contentNode/content_txt",
                        "ViewNode_tr/toggle_img", "ViewNode_tr/toggleicon_img"});
constexpr const char* kSilenced = "winningBetTip";

/// When the chosen side has won.
std::string GetCondition(const BetOffer& o) {
    const bool isFirst = o.side == 1;
    if (!isFirst && o.handicap < 15)
        return Localization::Format("WG_CONTENT_25", OneLine(o.team, 40), MatchRules::Tenths(o.handicap));
    const int goals = isFirst ? o.handicap / 10 + 1 : (o.handicap - 5) / 10;
    return Localization::Format(isFirst ? "WG_CONTENT_21" : "WG_CONTENT_24", OneLine(o.team, 40),
                                MatchRules::Tenths(o.handicap), goals);
}

}  // namespace

bool winningBetTip_view::IsSilenced() {
    return Engine::Get().GetStore().Has(kSilenced);
}

void winningBetTip_view::OnCreate() {
    PageView::OnCreate();
    Node* n = GetNode();
    CloseBy({"bgmask_tr", "ViewNode_tr/btnClose_tr"});
    ButtonWarp::Get(n->Find("ViewNode_tr/btnSure_tr"), kClick)->SetClickFunc({this, &winningBetTip_view::Confirm});
    ButtonWarp::Get(n->Find("ViewNode_tr/toggle_img"), kClick)->SetClickFunc([this] {
        isSaveOpen = !isSaveOpen;
        ShowPart(GetNode(), "ViewNode_tr/toggleicon_img", isSaveOpen);
    });
}

void winningBetTip_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    if (const auto* offer = args.As<BetOffer>(0)) mOffer = *offer;
    Node* n = GetNode();
    ShowText(n, "ViewNode_tr/btnSure_tr/goldText", NumberShow::GetShowNumber(mOffer.stake, true, true));
    ShowPart(n, "ViewNode_tr/btnSure_tr/icon_coin", !mOffer.isForGems);
    ShowPart(n, "ViewNode_tr/btnSure_tr/icon_gem", mOffer.isForGems);
    std::string words =
        Localization::Format(mOffer.isForGems ? "WG_CONTENT_23" : "WG_CONTENT_16", Amount(mOffer.payout));
    if (mOffer.handicap) words = GetCondition(mOffer) + "\n" + words;
    SetFitting(n->Find<Text>("ViewNode_tr/contentNode/content_txt"), words, 27);
    ShowText(n, "ViewNode_tr/title_tr/title_txt", Localization::GetStr("WG_BET") + ": " + OneLine(mOffer.team, 40));
}

void winningBetTip_view::Confirm() {
    if (isSaveOpen) Engine::Get().GetStore().SetText(kSilenced, "true");
    const Action place = std::exchange(mOffer.place, {});
    Dismiss();
    place();
}

}  // namespace cr
