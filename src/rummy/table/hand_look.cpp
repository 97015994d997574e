#include "rummy/table/hand_look.h"

#include "contracts/game_rummy.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "lobby/role_info.h"
#include "rummy/table/group_bars.h"
#include "rummy/table/hand.h"

namespace cr {

HandLook::HandLook(MsgWith<void> calced, bool uploadsPicks, const std::vector<eMsg>& more)
    : BusModel({eMsg::eThrowCardEffect, eMsg::eFreshCards, eMsg::ePickCardClick, eMsg::eFreshTurn}, more),
      mCalced(calced),
      mUploadsPicks(uploadsPicks) {}

void HandLook::Tip(const char* key) {
    TipsMessage::Open(Localization::GetStr(key));
}

void HandLook::OnMsg(eMsg id, const Extra& extra) {
    if (!RummyGame::Get()) return;
    switch (id) {
        case eMsg::eFreshTurn:
            return ShowGin();
        case eMsg::eFreshCards:
            return FreshGroupRes(true);
        case eMsg::ePickCardClick:
            return SelfPickCardClick(Read<eMsg::ePickCardClick>(extra));
        case eMsg::eThrowCardEffect:
            return PrepareThrowCardEffect();
        default:
            return;
    }
}

/// A new order, or the first hand, is worth telling the server; what it dealt or took it knows.
bool HandLook::IsSameHand(bool& upload) {
    const CardList& hand = RummyGame::Get()->mCards();
    upload = mPreCard_.empty() || hand.size() == mPreCard_.size() || (mUploadsPicks && hand.size() > mPreCard_.size());
    if (hand == mPreCard_) return true;
    mPreCard_ = hand;
    return false;
}

void HandLook::FreshGroupRes(bool showGinLock) {
    bool upload = false;
    if (IsSameHand(upload)) return;
    if (!showGinLock) return mView->EnableGinKikeInfo(false, GetPoints(), "");
    auto* game = RummyGame::Get();
    game->CalcStrategy();
    FreshGroupCol();
    Tell(mCalced);
    if (!mView) return;  // whoever heard of it ended the table
    ShowGin();
    if (upload) game->UploadCard();
}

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
    const auto* game = RummyGame::Get();
    const auto show = game->mDeclareShowData();
    const auto self = game->mSelfPlayer();
    // Who has dropped or watches goes on reading: a key meant for his page would give up the seat.
    const bool isPlaying = !game->isWatcher() && self && self->mActionState() == ePlayerActionState::eNormal;
    isPlaying ? mView->DisableTopUIs() : mView->ClosePanels();
    if (!show || !RoleInfo::Instance()->isSelfId(show->id())) return;
    if (CardGroupManager::Exists()) CardGroupManager::Instance()->RemoveCard(GinVodiData(show->declarecard()));
    mView->FreshPokes(-1);
    FreshGroupRes(false);
}

void CardGroupFunctionModel::PickCard(const GinVodiData&) {
    if (auto* game = IGameData::Get()) Tell(eMsg::eFreshCards, game->GetPickCard());
}

void CardGroupFunctionModel::DiscardCard(const GinVodiData&) {
    Tell(eMsg::eFreshCards);
    Tell(eMsg::eDiscardCardFreshEnd);
}

}  // namespace cr
