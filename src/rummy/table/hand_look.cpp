/*
 * Bus messages drive the look of the own hand: each change recomputes the groups, tints them,
 * announces a new hand, shows it and uploads it, in that order. A click on a pile is checked step
 * by step and ends in a sound, a tip, a request to discard or nothing. CardGroupFunctionModel
 * feeds the same bus, so what the view reports comes back here as eFreshCards.
 */
#include "rummy/table/hand_look.h"

#include "contracts/game_rummy.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "lobby/role_info.h"
#include "rummy/table/group_bars.h"
#include "rummy/table/hand.h"

namespace cr {

HandLook::HandLook(MsgWith<void> calced, const std::vector<eMsg>& more)
    : BusModel({eMsg::eThrowCardEffect, eMsg::eFreshCards, eMsg::ePickCardClick, eMsg::eFreshTurn}, more),
      mCalced(calced) {}

void HandLook::Tip(const char* key) {
    TipsMessage::Open(Localization::GetStr(key));
}

void HandLook::OnMsg(eMsg id, const Extra& extra) {
    if (!RummyGame::Get()) return;
    switch (id) {
        case eMsg::eFreshTurn:
            RummyGame::Get()->UploadCard();  // nothing was while the round was told again
            return ShowGin();
        case eMsg::eFreshCards:
            return FreshGroupRes();
        case eMsg::ePickCardClick:
            return SelfPickCardClick(Read<eMsg::ePickCardClick>(extra));
        case eMsg::eThrowCardEffect:
            return PrepareThrowCardEffect();
        default:
            return;
    }
}

/// The tints also of the same hand: a card that was refused comes back without.
void HandLook::FreshGroupRes() {
    auto* game = RummyGame::Get();
    game->CalcStrategy();
    FreshGroupCol();
    // The new hand is stored before it is announced, so a refresh that a listener sets off in turn
    // finds it equal and does not announce it again.
    if (mPreCard_ != game->mCards()) {
        mPreCard_ = game->mCards();
        Tell(mCalced);
        if (!mView) return;  // whoever heard of it ended the table
    }
    ShowGin();
    game->UploadCard();
}

// The first check that fails decides. A pile that may be drawn from gives at most a sound; a hand
// that is not at discarding size is passed over without a tip. Only a click on the other pile with
// exactly one card selected asks for the discard.
void HandLook::SelfPickCardClick(int pile) {
    auto* game = RummyGame::Get();
    const bool isStock = pile == pickCardType::mPile;
    if (!MayClickPile()) return;
    if (game->isCanGetCard()) {
        if (isStock) PlaySound(eSound::eCardTaken);
        return;
    }
    if (!game->mIsMyTurn()) return Tip("TIPS_PJ_001");
    if (std::ssize(game->mCards()) != game->mCanDiscardCardsNums()) return;
    if (isStock) return Tip("TIPS_PJ_003");
    if (CardOperatorManager::Instance()->GetSelectedCardsCount() != 1) return Tip("TIPS_PJ_018");
    Tell(eMsg::eThrowCardClick);
}

/// The card of the own show leaves the hand for its flight.
void HandLook::PrepareThrowCardEffect() {
    const auto show = RummyGame::Get()->mDeclareShowData();
    mView->DisableTopUIs();
    if (!show || !RoleInfo::Instance()->isSelfId(show->id())) return;
    if (CardGroupManager::Exists()) CardGroupManager::Instance()->RemoveCard(GinVodiData(show->declarecard()));
    mView->FreshPokes(-1);
    mView->EnableGinKikeInfo(false, GetPoints(), "");
}

void CardGroupFunctionModel::PickCard(const GinVodiData&) {
    if (auto* game = IGameData::Get()) Tell(eMsg::eFreshCards, game->GetPickCard());
}

// Cards first, end second: listeners of the second message find the groups already refreshed.
void CardGroupFunctionModel::DiscardCard(const GinVodiData&) {
    Tell(eMsg::eFreshCards);
    Tell(eMsg::eDiscardCardFreshEnd);
}

}  // namespace cr
