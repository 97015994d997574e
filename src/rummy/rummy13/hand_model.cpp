#include "rummy/rummy13/hand_model.h"

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "lobby/role_info.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/card_widget.h"
#include "rummy/table/hand.h"

namespace cr {

Gin13ViewHandleModel::Gin13ViewHandleModel()
    : BusModel(
          {eMsg::eThrowCardEffect, eMsg::eFreshCards, eMsg::ePickCardClick, eMsg::eDeclaringTime, eMsg::eFreshTurn}) {}

void Gin13ViewHandleModel::OnMsg(eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eFreshTurn:
            return ShowGin();
        case eMsg::eFreshCards:
            return FreshGroupRes(true);
        case eMsg::ePickCardClick:
            return SelfPickCardClick(extra.Int());
        case eMsg::eDeclaringTime:
            return ShowFailDeclaring();
        case eMsg::eThrowCardEffect:
            return PrepareThrowCardEffect();
        default:
            return;
    }
}

/// A new order, or the first hand, is worth telling the server; a card more or less it knows.
bool Gin13ViewHandleModel::IsSameHand(bool& upload) {
    const CardList& hand = Gin13Rummy::Instance()->mCards();
    upload = mPreCard_.empty() || hand.size() == mPreCard_.size();
    if (hand == mPreCard_) return true;
    mPreCard_ = hand;
    return false;
}

void Gin13ViewHandleModel::FreshGroupRes(bool showGinLock) {
    bool upload = false;
    if (IsSameHand(upload)) return;
    auto* game = Gin13Rummy::Instance();
    if (!showGinLock) return mView->EnableGinKikeInfo(false, game->mGroups().InvalidNum(), "");
    game->CalcStrategy();
    FreshGroupCol();
    MsgMgr::Instance()->SendMsg(0, eMsg::eCalcedGin13Groups);
    if (!mView) return;  // whoever heard of it ended the table
    ShowGin();
    if (upload) game->UploadCard();
}

void Gin13ViewHandleModel::FreshGroupCol() {
    size_t melds = 0;
    for (auto& group : Gin13Rummy::Instance()->mGroups().GetGroups()) {
        const bool isMeld = group.isValid();
        const GroupColor& face = isMeld ? GinVodiGroups::mGroupColors[melds++ % GinVodiGroups::mGroupColors.size()]
                                        : GinVodiGroups::mTranseColor;
        for (auto& card : group.mPokes)
            if (auto* widget = GinVodiMono::GetSingleCard(card)) {
                widget->SetGroupColor(face);
                widget->SetCircleColor(isMeld ? group.GetCircleColor() : GinVodiGroups::mTranseColor);
            }
    }
}

/// Only with the picked card: before, there is none to show with.
void Gin13ViewHandleModel::ShowGin() {
    auto* game = Gin13Rummy::Instance();
    const GinVodiGroups& groups = game->mGroups();
    const bool show = game->isCanDiscardCard(-1) && std::ssize(game->mCards()) == game->mCanDiscardCardsNums() &&
                      (groups.CanGin() || groups.CanKike());
    mView->EnableGinKikeInfo(show, groups.InvalidNum(), Localization::GetStr(groups.IsNormalGen() ? "GV_8" : "GV_13"));
}

void Gin13ViewHandleModel::SelfPickCardClick(int pile) {
    auto* game = Gin13Rummy::Instance();
    const bool isStock = pile == pickCardType::mPile;
    auto tip = [](const char* key) { TipsMessage::Open(Localization::GetStr(key)); };
    if (game->isDroped()) return tip("TIPS_PJ_005");
    if (game->isCanGetCard()) {
        if (isStock) AudioMgr::Instance()->PlayOneShot(12);
        return;
    }
    if (!game->mIsMyTurn()) return tip("TIPS_PJ_001");
    if (std::ssize(game->mCards()) != game->mCanDiscardCardsNums()) return;
    if (isStock) return tip("TIPS_PJ_003");
    if (CardOperatorManager::Instance()->GetSelectedCardsCount() != 1) return tip("TIPS_PJ_018");
    MsgMgr::Instance()->SendMsg(0, eMsg::eThrowCardClick);
}

/// The card of the own show leaves the hand for its flight.
void Gin13ViewHandleModel::PrepareThrowCardEffect() {
    mView->DisableTopUIs();
    auto show = Gin13Rummy::Instance()->mDeclareShowData();
    if (!show || !RoleInfo::Instance()->isSelfId(show->id())) return;
    mView->FreshPokes(-1);
    FreshGroupRes(false);
}

void Gin13ViewHandleModel::ShowFailDeclaring() {
    auto* game = Gin13Rummy::Instance();
    auto self = game->mSelfPlayer();
    if (!self || self->mActionState() != ePlayerActionState::eDeclaring) return;
    auto& nodes = mView->mNodes;
    if (nodes.MaskImge_tr) nodes.MaskImge_tr->SetActive(true);
    if (nodes.selfDeclare_tr) nodes.selfDeclare_tr->SetActive(!game->isWatcher());
    if (nodes.Declare2_txt) nodes.Declare2_txt->SetText(Localization::GetStr("GV_8"));
}

void Gin13CardGroupFunctionModel::PickCard(const GinVodiData&) {
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshCards, Gin13Rummy::Instance()->GetPickCard());
}

void Gin13CardGroupFunctionModel::DiscardCard(const GinVodiData&) {
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshCards);
    MsgMgr::Instance()->SendMsg(0, eMsg::eDiscardCardFreshEnd);
}

}  // namespace cr
