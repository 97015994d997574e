/*
 * Gives the 13-card table its tip for watchers, its sequence sounds and the rules for blinking
 * cards, pick warnings and chat bubbles. The Make functions fill the shared table classes with
 * small callables that ask Gin13Rummy::Instance() when they run, so they judge the hand of that
 * moment and not the one at creation.
 */
#include "rummy/rummy13/notices13.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace cr {

// An old tip is destroyed before a new one is made, so a repeated eObserver leaves one on the
// table. If the prefab can't be made, mUIs_ is null and later messages do nothing. Of the other
// two messages subscribed to, eDeclaringTime changes the tip to waiting and the end of the game
// hides it.
void Gin13ObserverModel::OnMsg(eMsg id, const Extra&) {
    if (id == eMsg::eObserver) {
        if (mUIs_) mUIs_->Destroy();
        Node* tips = Engine::Get().GetAssets().Make("prefab/ui/observer_tip", mView->mNodes.firstView_tr.Get());
        mUIs_ = tips ? std::make_unique<ObserverTips>(tips) : nullptr;
        if (!mUIs_) return;
        // Where a player's cards would be.
        tips->SetAnchors({.5f, 0}, {.5f, 0});
        tips->SetAnchoredPosition({0, 103});
        mUIs_->AskToSwitch(
            [] { Gin13Rummy::Instance()->SendNetMsg(eMsgId::CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage()); });
    } else if (mUIs_) {
        id == eMsg::eDeclaringTime ? mUIs_->ShowWaiting(30) : mUIs_->Hide();
    }
}

// The flags are only ever set, so a sequence that is broken up and laid again stays silent. Pure
// and second reached together play eTwoSequences once; pure first and the second later play
// eSequence twice. It returns false on each path.
bool Gin13PureSequenceSounds::HandleMsg(eMsg id, const HandleCardSound& sound) {
    if (id != eMsg::eCalcedGin13Groups) return false;
    const GinVodiGroups& groups = Gin13Rummy::Instance()->mGroups();
    const bool isNewPure = groups.HasPure() && !mPlayedPureSound, isNewSecond = groups.Has2Runs() && !mPlayedHas2Seq;
    if (isNewPure || isNewSecond)
        sound.Play(isNewPure && groups.Has2Runs() ? eSound::eTwoSequences : eSound::eSequence);
    mPlayedPureSound |= isNewPure;
    mPlayedHas2Seq |= isNewSecond;
    return false;
}

std::shared_ptr<HandleCardSound> MakeCardSounds13() {
    HandleCardSound::Parts parts;
    parts.push_back(std::make_unique<GinGenSounds>([] { return Gin13Rummy::Instance()->mGroups().CanGin(); }));
    parts.push_back(std::make_unique<Gin13PureSequenceSounds>());
    parts.push_back(std::make_unique<GinPointSounds>([] { return Gin13Rummy::Instance()->mGroups().InvalidNum(); }));
    return std::make_shared<HandleCardSound>(std::move(parts));
}

std::shared_ptr<GinThrowCardBlink> MakeCardBlink13() {
    // The first callable says whether the hand has the size at which a card may go, the second
    // which card that is.
    return std::make_shared<GinThrowCardBlink>(
        [] {
            auto* game = Gin13Rummy::Instance();
            return std::ssize(game->mCards()) == game->mCanDiscardCardsNums();
        },
        [] {
            auto* game = Gin13Rummy::Instance();
            return GetCardToThrow(game->mGroups().GetWillThrowCard(), game->mCards());
        });
}

std::shared_ptr<GinShowPickWarn> MakePickWarn13() {
    // Without turn data there is no warning, and neither is there one while the open card is a
    // joker.
    return std::make_shared<GinShowPickWarn>([] {
        const auto* turn = Gin13Rummy::Instance()->GetTurnData();
        return turn && !IGameData::MakeCard(turn->upcard()).IsJoker();
    });
}

/// Bubbles open towards the middle of the table, and leave the own cards in sight.
std::shared_ptr<GameViewShowPopModel> MakeShowPop13() {
    using Seat = GameViewShowPopModel::Seat;
    // The list is in seat order: the own seat, three that open one way, two that open the other.
    // The own bubble sits 114 up instead of 4 down.
    const Seat own{PopShowModel::eLeft, {60, 114, 0}}, left{PopShowModel::eLeft, {60, -4, 0}},
        right{PopShowModel::eRight, {-60, -4, 0}};
    return std::make_shared<GameViewShowPopModel>(std::vector<Seat>{own, left, left, left, right, right});
}

}  // namespace cr
