/*
 * Shows the verdict of Gin10Rummy on the own hand: colours of the groups, gin or knock, and
 * points. It judges nothing itself, so CalcStrategy must have run before.
 */
#include "rummy/gin10/hand_model10.h"

#include "core/localization.h"
#include "rummy/cards/hand_groups.h"
#include "rummy/gin10/gin10_rummy.h"
#include "table/card_widget.h"

namespace cr {

void Gin10ViewHandleModel::OnMsg(eMsg id, const Extra& extra) {
    if (id != eMsg::eGameDeclarCallBack) return HandLook::OnMsg(id, extra);
    mView->DisableTopUIs();
    if (auto* gold = mView->mCoinTxt()) gold->ShowAni();
}

void Gin10ViewHandleModel::FreshGroupCol() {
    for (auto& card : Gin10Rummy::Instance()->mCalResult()) {
        auto* widget = GinVodiMono::GetSingleCard(card.mGinVodiData);
        if (!widget) continue;
        // More groups than colours start over: with n colours, tag n takes colour 0 again. Tag 0
        // marks a loose card and gets mTranseColor instead. mCircleColors shares the index, so it
        // needs at least as many entries as mGroupColors.
        const size_t color = static_cast<size_t>(card.mTag) % GinVodiGroups::mGroupColors.size();
        widget->SetGroupColor(card.mTag ? GinVodiGroups::mGroupColors[color] : GinVodiGroups::mTranseColor);
        widget->SetCircleColor(card.mTag ? GinVodiGroups::mCircleColors[color] : GinVodiGroups::mTranseColor);
    }
}

void Gin10ViewHandleModel::ShowGin() {
    auto* game = Gin10Rummy::Instance();
    mView->EnableGinKikeInfo(game->mIsGen() || game->mIsKike(), game->mKikeNum(), Localization::GetStr("GV_13"));
}

int Gin10ViewHandleModel::GetPoints() const {
    return Gin10Rummy::Instance()->mKikeNum();
}

}  // namespace cr
