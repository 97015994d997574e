/*
 * Chooses the line of words shown above the player's hand. The bus messages named in the
 * constructor lead to OnMsg, which works the whole line out again from the current game data.
 * Between messages it remembers only whether the round can be ended with a show. The line itself
 * gets a component that makes it transparent while a card is held.
 */
#include "rummy/table/turn_advice.h"

#include <algorithm>

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/localization.h"
#include "lobby/role_info.h"
#include "rummy/table/hand.h"
#include "table/turn_line.h"

namespace cr {

void YieldsToHeldCard::OnUpdate() {
    // The manager is asked for first, so Hand() is not reached when there is none.
    const bool isHeld = CardOperatorManager::Exists() && Hand().GetChooseCard();
    if (mGroup) mGroup->SetAlpha(isHeld ? 0 : 1);
}

TurnAdvice::TurnAdvice()
    : BusModel({eMsg::eFreshTurn, eMsg::ePickCard, eMsg::eDiscardCard, eMsg::eForceDiscard, eMsg::eShowGinKnock,
                eMsg::eRefTrusteeshipState, eMsg::eFreshPlayer, eMsg::eThrowCardEffect, eMsg::eDeclaringTime,
                eMsg::eGameDeclarCallBack, eMsg::eGameOverCallback}) {}

void TurnAdvice::OnInit(game_view& view) {
    if (Node* line = view.mNodes.turn_tr.Get()) line->GetOrAdd<YieldsToHeldCard>();
}

void TurnAdvice::OnMsg(eMsg id, const Extra& extra) {
    auto* line = TurnLine::Get(mView->mNodes.turn_tr.Get());
    const auto* game = IGameData::Get();
    if (!line || !game) return;
    // Stored before the words are chosen, because GetWords reads it; the extra is read as this
    // type only under its own id.
    if (id == eMsg::eShowGinKnock) mCanShow = Read<eMsg::eShowGinKnock>(extra);
    line->Say(GetWords());
}

// The order of the checks is their rank: declaring comes before a finished round, that before
// automatic play, and only then does the turn count. An empty result clears the line.
std::string TurnAdvice::GetWords() const {
    const auto* game = IGameData::Get();
    const auto self = game->GetPlayerById(RoleInfo::Instance()->mSelfId());
    const auto* turn = game->GetTurnData();
    if (!turn || !self) return "";
    if (self->mActionState() == ePlayerActionState::eDeclaring)
        return game->isWatcher() ? "" : Localization::GetStr("TURN_ARRANGE");
    // Somebody has ended the round.
    if (std::ranges::any_of(game->mWarpPlayers(), [](auto& p) { return p->mWinState == ePlayerWinState::eWin; }))
        return "";
    if (self->mGamePlayer->info().trusteeship()) return Localization::GetStr("TURN_AUTO");
    const auto withHand = [game](const std::string& words) {
        const std::string hand = game->GetHandWords();
        return hand.empty() ? words : words + " " + hand;
    };
    if (!game->mIsMyTurn()) {
        const auto other = game->GetPlayerById(turn->id());
        return other ? withHand(Localization::Format("TURN_OTHER", other->mGamePlayer->info().headinfo().name())) : "";
    }
    // On the own turn the steps are take, then show or discard; once the discard is made the line
    // is empty.
    if (!game->isTurnPickCard()) return withHand(Localization::GetStr("TURN_TAKE"));
    if (RoundInfo::Get()->isDiscard) return "";
    return mCanShow ? Localization::GetStr("TURN_SHOW") : withHand(Localization::GetStr("TURN_DISCARD"));
}

}  // namespace cr
