/*
 * Shows a button that names the gold missing for the next round, or the node it replaces when
 * nothing is missing. Show sets the component up and registers it for two messages; both lead back
 * to Refresh, which works the amount out anew, until OnDestroy takes the registration back.
 */
#include "table/gold_offer.h"

#include "core/button_warp.h"
#include "core/localization.h"
#include "engine/text.h"
#include "lobby/money_check.h"
#include "lobby/view_parts.h"
#include "table/tutorial.h"

namespace cr {

static constexpr eMsg kNews[] = {eMsg::eRefreshHeadInfo, eMsg::eRefGameChipsData};

void GoldOffer::Show(Node* button, Node* instead) {
    if (!button || Tutorial::IsInTutorial()) return;
    auto* offer = button->GetOrAdd<GoldOffer>();
    offer->mInstead = instead;
    ButtonWarp::Get(button, kClick)->SetClickFunc(&GetGold);
    for (eMsg id : kNews) MsgMgr::Instance()->Regist(id, offer);
    offer->Refresh();
}

void GoldOffer::OnDestroy() {
    for (eMsg id : kNews) MsgMgr::Instance()->UnRegist(id, this);
}

bool GoldOffer::HandleMsg(int, eMsg, const Extra&) {
    Refresh();
    return false;
}

void GoldOffer::Refresh() {
    const int64_t missing = GetMissingGold();
    // With 500 missing the button shows and mInstead hides; at 0 or below it is the other way
    // round.
    GetNode()->SetActive(missing > 0);
    ShowNode(mInstead, missing <= 0);
    auto* label = GetNode()->GetInChildren<Text>(true);
    if (!label) return;
    label->SetMarkup(true);
    label->SetText(fmt::format("{}\n<size=17>{}</size>", Localization::GetStr("GV_BUTTON_1"),
                               Localization::Format("PLAY_MISSING", Amount(missing))));
}

}  // namespace cr
