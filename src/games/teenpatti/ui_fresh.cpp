/*
 * Hands the table's messages on to the three parts that draw: mCards for the hands, mChips for the
 * money and mShow for the comparison. A fresh message starts one part's showing, and a forced one
 * ends what may still be running. The data itself isn't in the message, apart from the number of
 * the part; it waits in the table's record.
 */
#include "games/teenpatti/ui_fresh.h"

namespace cr {
namespace {

constexpr eMsg kFresh[] = {eMsg::eFreshUI, eMsg::eForceFreshUI, eMsg::eFreshTurn, eMsg::eTPSingleGameEnd};

}  // namespace

std::span<const eMsg> TeenPattiUIFreshSystem::Hears() const {
    return kFresh;
}

void TeenPattiUIFreshSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    mCards.Clear();
}

bool TeenPattiUIFreshSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    // Without a view there is nothing to draw on, and the message is passed over.
    if (!PattiTable().mView) return false;
    // A message without a number counts as 0, which is eDeskBets.
    if (id == eMsg::eFreshUI) Fresh(Read<eMsg::eFreshUI>(extra).value_or(0));
    if (id == eMsg::eForceFreshUI) ForceFresh(Read<eMsg::eForceFreshUI>(extra));
    if (id == eMsg::eFreshTurn || id == eMsg::eTPSingleGameEnd) {
        // The list is emptied first, since FreshSpotlight reads it and an empty one means light
        // for everybody.
        PattiTable().mUiData.mInLight.clear();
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
            // The light is set before the cards turn, so the hands in question are already raised
            // above the dark.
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
        default:
            return;
    }
}

void TeenPattiUIFreshSystem::ForceFresh(int part) {
    // Only dealing, turning and betting can be cut short; other numbers do nothing here.
    if (part == eDealingCards) mCards.EndDeal();
    if (part == eHandCardsAni) mCards.EndTurn();
    if (part == eAddBets) mChips.EndBets();
}

}  // namespace cr
