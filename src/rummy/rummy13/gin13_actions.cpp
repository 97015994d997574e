#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/card_widget.h"
#include "rummy/table/tutorial.h"

/// What the player does with the hand: shown at once, then asked of the server.
namespace cr {

bool Gin13Rummy::SetCachePickCard(int pickType, CardValue card) {
    if (!mHand.SetCachePickCard(pickType, card)) return false;
    gin::game::PickCard pick;
    pick.set_picktype(pickType);
    SendNetMsg(eMsgId::CMD_C2S_GAME_PICK, pick);
    ShowPick({.isShown = true});
    return true;
}

void Gin13Rummy::ShowPick(const HandState::PickResult& pick) {
    if (pick.takenBackTo == pickCardType::mDiscardPile) {
        Tell(eMsg::eDiscardAni);
    } else if (const GinVodiData card(pick.takenBack); pick.takenBack >= 0 && GinVodiMono::IsContainCard(card)) {
        GinVodiCache::Instance()->Add2Cache(GinVodiMono::GetSingleCard(card));
    }
    if (!pick.isShown) return;
    Tell(eMsg::ePickCard);
    Tutorial::TriggerTutorial();
}

void Gin13Rummy::DiscardCard(CardValue card) {
    if (!mHand.DiscardCard(card)) return;
    gin::game::DiscardCard discard;
    discard.set_discard(card);
    WriteGroups(mHand.GetServerGroups(), discard.mutable_groups());
    Tell(eMsg::eDiscardAni);
    SendNetMsg(eMsgId::CMD_C2S_GAME_DISCARD, discard);
}

void Gin13Rummy::DeclareCard(CardValue card) {
    gin::game::Declare declare;
    declare.set_declare(card);
    WriteGroups(mHand.GetServerGroups(card), declare.mutable_groups());
    SendNetMsg(eMsgId::CMD_C2S_GAME_DECLARE, declare);
}

void Gin13Rummy::ChangeCard(int from, int to) {
    if (mHand.ChangeCard(from, to)) Tell(eMsg::eFreshCards);
}

void Gin13Rummy::SetCards(const CardList& cards) {
    if (mHand.SetCards(cards)) Tell(eMsg::eFreshCards);
}

void Gin13Rummy::CalcStrategy() {
    mHand.SetServerGroups(mRules_.GetCardsGroups(mHand.GetCards()));
    mGroups_.SetGroupData(mHand.GetCards(), mRules_.GetGroupInfo(), false);
    mGroups_.CalcResult();
}

bool Gin13Rummy::isDroped() const {
    return mDropData_ && mDropData_->dropstate() == 1;
}

int Gin13Rummy::GetDropLostPoint() const {
    return mHand.GetPickCardCound() < 1 ? 20 : 40;
}

int Gin13Rummy::GetExitLostPoint() const {
    const auto self = mSelfPlayer();
    if (!mNotifyBeginData_ || !self || isWatcher()) return 0;
    if (self->mActionState() == ePlayerActionState::eDroped || self->mActionState() == ePlayerActionState::eDeclared)
        return 0;
    return mDeclareShowData_ ? mGroups_.InvalidNum() : GetDropLostPoint();
}

}  // namespace cr
