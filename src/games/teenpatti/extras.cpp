/*
 * Turns table messages into calls on the parts that draw them, and shows a tip to those who only
 * watch. An eFreshUI message names a part, and Fresh passes it on to the chips, the cards or the
 * show; eForceFreshUI brings a running animation of the same part to its end. Both systems list
 * their messages once and use that list for signing on and off.
 */
#include "games/teenpatti/extras.h"

#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "games/teenpatti/view.h"
#include "lobby/game_lobby.h"

namespace cr {
namespace {

// Needs a table that has been published; there is no check here.
TeenPattiData& Data() {
    return *TeenPattiData::Get();
}

// Takes the array by reference, so N comes from the list itself and a new message needs just one
// more entry there.
template <size_t N>
void Regist(const eMsg (&ids)[N], SystemBase* system) {
    for (eMsg id : ids) MsgMgr::Instance()->Regist(id, system);
}
template <size_t N>
void UnRegist(const eMsg (&ids)[N], SystemBase* system) {
    for (eMsg id : ids) MsgMgr::Instance()->UnRegist(id, system);
}

constexpr eMsg kFresh[] = {eMsg::eFreshUI, eMsg::eForceFreshUI, eMsg::eFreshTurn, eMsg::eTPSingleGameEnd};
constexpr eMsg kWatcher[] = {eMsg::eObserver, eMsg::eFreshPlayer};

}  // namespace

// --- The parts of the table

void TeenPattiUIFreshSystem::RegistMsg() {
    SystemBase::RegistMsg();
    Regist(kFresh, this);
}

void TeenPattiUIFreshSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    UnRegist(kFresh, this);
    // The timer of the rank view would otherwise fire after the table has stopped listening.
    mRankUpdate.Kill();
    mCards.Clear();
}

bool TeenPattiUIFreshSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    // The parts below read the view without asking, so messages that come before it are dropped.
    if (!Data().mView) return false;
    if (id == eMsg::eFreshUI) Fresh(extra.Int());
    if (id == eMsg::eForceFreshUI) ForceFresh(extra.Int());
    if (id == eMsg::eFreshTurn || id == eMsg::eTPSingleGameEnd) {
        // Emptied first, because FreshSpotlight is to start from nobody in the light.
        Data().mUiData.mInLight.clear();
        mShow.FreshSpotlight();
    }
    if (id == eMsg::eTPSingleGameEnd) mCards.HideSeeButtons();
    return false;
}

void TeenPattiUIFreshSystem::Fresh(int part) {
    switch (part) {
        case eDeskBets:
            return mChips.FreshPot();
        case eHandCards:
            return mCards.FreshStates();
        case eHandCardsAni:
            mShow.FreshSpotlight();
            return mCards.Turn();
        case eAddBets:
            return mChips.FlyBets();
        case ThanCardFollow:
            return mShow.ShowCompared();
        case eDealingCards:
            return mCards.Deal();
        case eCardsType:
            return mCards.ShowType();
        case eForceResult:
            return mChips.ShowForced();
        case eSettlementFre:
            return mChips.PayWinner();
        case eFreshSingleCardsGrp:
            return mCards.RemoveLeft();
        case eThanCardBrand:
            return mShow.ShowRequest();
        case eRankInfoUpdate:
            // A newer update restarts the 3 seconds, so several in a row open the view once.
            // Whether an update is due is asked at the end of the wait, not now. A rebuild stops
            // the old timer and starts none.
            mRankUpdate.Kill();
            if (Data().IsRebuild()) return;
            mRankUpdate = After(3, [] {
                if (RoomHooks::Get().profile.isRankUpdateDue()) UIManager::Instance()->OpenView("rankUpdate_view");
            });
            return;
        default:
            return;
    }
}

// Dealing, turning and betting can be cut short; a call for another part does nothing.
void TeenPattiUIFreshSystem::ForceFresh(int part) {
    if (part == eDealingCards) mCards.EndDeal();
    if (part == eHandCardsAni) mCards.EndTurn();
    if (part == eAddBets) mChips.EndBets();
}

// --- Who only watches

void TeenPattiObserverSystem::RegistMsg() {
    SystemBase::RegistMsg();
    Regist(kWatcher, this);
}

void TeenPattiObserverSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    UnRegist(kWatcher, this);
}

// eFreshPlayer hides the tip once the player takes part, and eObserver makes it. Nothing here
// resets mUIs, so one system makes one tip at most.
bool TeenPattiObserverSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (id == eMsg::eFreshPlayer) {
        if (mUIs && !Data().mPlayers.GetIsWatcher()) mUIs->Hide();
        return false;
    }
    const auto view = Data().mView;
    if (mUIs || !view) return false;
    Node* tip = Engine::Get().GetAssets().Make("prefab/ui/observer_tip", view->mNodes.firstView_tr.Get());
    if (!tip) return false;
    mUIs = std::make_unique<ObserverTips>(tip);
    mUIs->AskToSwitch([] { MsgMgr::Instance()->SendMsg(0, eMsg::eSwitchTable); });
    return false;
}

}  // namespace cr
