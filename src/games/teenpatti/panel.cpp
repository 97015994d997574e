/*
 * Each heard message takes the same path here: HandleMsgSub first lets the money warning start or
 * stop the blinking, then redraws the panel, then the line telling who is being waited for. The
 * redraw shows one of three things: the question to a player asked for a side show, the betting
 * buttons in the own turn, or the table's limits. Everything shown is read anew from
 * TeenPattiData, so no message content is used. The tween and mIsFinally tie the parts together:
 * while the tween lives, Paint alone colours the stake.
 */
#include "games/teenpatti/panel.h"

#include "contracts/common.pb.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/teenpatti_view.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

constexpr Color kLack{1, .42f, .36f}, kLackOnGold{.75f, .08f, .04f}, kMoney{1, .894f, .604f};

void SetUsable(const Ref<Node>& button, bool on) {
    if (button) ButtonWarp::Get(button.Get(), kClick)->SetBtnState(on ? ButtonWarp::eNormal : ButtonWarp::eDisable);
}

// Null while the table has no view, so callers test the result before they colour it.
Text* GetOwnMoney(const TeenPattiData& table) {
    return table.mView ? table.mView->mOwnMoney.Get() : nullptr;
}

}  // namespace

std::span<const eMsg> TeenPattiPanelSystem::Hears() const {
    // Static, because the returned span only points at the array and must outlive the call.
    static constexpr eMsg kBus[] = {
        eMsg::eFreshPlayer,     eMsg::eFreshTurn,        eMsg::eTP2DiscardPack,   eMsg::eTP2SeeCard,
        eMsg::eTP2MakeBet,      eMsg::eTPSetYouThanCard, eMsg::eTPAffirmThanCard, eMsg::eTPClickThanCardAffirm,
        eMsg::eTPRefOpBtnState, eMsg::eFreshUI,          eMsg::eTPOpBet,          eMsg::eFreshHeadResult,
        eMsg::eGameBegin,       eMsg::eGameEnter,        eMsg::eTPSingleGameEnd,  eMsg::eFreshHeadThanDecisions};
    return kBus;
}

void TeenPattiPanelSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    // The tween's callback holds this system and would go on painting. It is killed directly, not
    // through EndTwinkle, so no view is needed here.
    mTwinkle.Kill();
}

bool TeenPattiPanelSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    const auto table = TeenPattiData::Get();
    // Everything below reaches into the view without asking again.
    if (!table->mView) return false;
    switch (id) {
        case eMsg::eTPSetYouThanCard:
            // The text is written only on this message; Fresh merely shows or hides the node
            // around it.
            ShowQuestion(*table);
            break;
        case eMsg::eFreshPlayer:  // the own money
        case eMsg::eFreshUI:
        case eMsg::eFreshTurn:
        case eMsg::eTP2DiscardPack:
        case eMsg::eTP2SeeCard:
        case eMsg::eTP2MakeBet:
        case eMsg::eFreshHeadResult:
        case eMsg::eGameBegin:
            FreshMoneyWarning(*table);
            break;
        default:
            break;
    }
    if (id == eMsg::eTP2SeeCard) ComeUp(table->mView->mNodes.operatorNode_tr.Get());  // a bet costs twice as much now
    Fresh(*table);  // last: a stake that blinks no more may be too dear
    FreshAwaited(*table);
    return false;
}

void TeenPattiPanelSystem::Fresh(TeenPattiData& table) {
    auto& n = table.mView->mNodes;
    // The question wins over the buttons, and the limits fill in when neither applies, so exactly
    // one of the three nodes is on.
    const bool isAsked = table.mIsSelThanCard,
               isOpen = !isAsked && table.IsMyTurn() && table.mIsMarchGame && !table.IsPack() && !table.mIsGameEnd;
    ShowUp(n.affirmThanCard_tr, isAsked);
    ShowUp(n.operatorNode_tr, isOpen);
    ShowNode(n.infoShowAreaNode_tr, !isAsked && !isOpen);
    if (!isOpen) return FreshLimits(table);

    if (n.chipContent_txt) {
        n.chipContent_txt->SetText(Amount(table.GetStake()));
        // During the blinking this would overwrite the red phase; afterwards it restores the red
        // of a stake that can't be paid.
        if (!mTwinkle.IsAlive()) n.chipContent_txt->SetColor(table.IsGoldLack() ? kLack : kMoney);
    }
    ShowNode(n.chip_coin_tr, !table.mIsGemTable);
    ShowNode(n.chip_gem_tr, table.mIsGemTable);
    if (n.BtnBlind_label_txt) n.BtnBlind_label_txt->SetText(Localization::GetStr(table.IsSee() ? "GV_32" : "GV_31"));
    // Three players left make it a side show, two a plain show, and the label follows.
    const bool isSideShow = table.GetSurvivePlayers().size() > 2;
    if (n.btnShow_txt) n.btnShow_txt->SetText(Localization::GetStr(isSideShow ? "GV_37" : "GV_33"));
    // The buttons can be visible while CanBet is still false; then they all rest disabled.
    const bool canBet = table.CanBet(), canChange = canBet && !table.IsMaxChaal();
    ShowNode(n.turn_tr, table.CanBet());
    SetUsable(n.BtnPack_tr, canBet);
    SetUsable(n.BtnBlind_tr, canBet);
    SetUsable(n.btnShow_tr, canBet && table.CanShow());
    // The rate stays between 1 and kMaxRate: at 1 only raising it is offered, at kMaxRate only
    // lowering. IsMaxChaal turns both off.
    SetUsable(n.btnAdd_tr, canChange && table.mBetRate < TeenPattiData::kMaxRate);
    SetUsable(n.btnReduce_tr, canChange && table.mBetRate > 1);
}

void TeenPattiPanelSystem::FreshLimits(TeenPattiData& table) {
    auto& n = table.mView->mNodes;
    // Before a round has begun there is no begin data, so the table's basic bet stands in for the
    // boot. The two limits below are multiples of it: a boot of 50 and a factor of 100 would show
    // 5000.
    const int64_t boot = table.mGameBeginData ? table.GetBoot() : table.mBasicBets;
    auto show = [](const Ref<Text>& text, const char* key, const std::string& value) {
        if (!text) return;
        // Without markup the color tag would be read as plain text.
        text->SetMarkup(true);
        text->SetText(Localization::GetStr(key) + ": <color=#ffe49a>" + value + "</color>");
    };
    show(n.blinds_txt, "SHOW_TEEN_PATTI_2", std::to_string(singleValue::GetInt("BLINDS")));
    show(n.bootValue_txt, "SHOW_TEEN_PATTI_3", Amount(boot));
    show(n.maxChaal_txt, "SHOW_TEEN_PATTI_4", Amount(boot * singleValue::GetInt("MAX_CHAAL")));
    show(n.maxPot_txt, "SHOW_TEEN_PATTI_1", Amount(boot * singleValue::GetInt("MAX_POT")));
}

/// Who is asked has the question itself.
void TeenPattiPanelSystem::FreshAwaited(TeenPattiData& table) {
    auto& n = table.mView->mNodes;
    const auto* asked = table.Find(table.ThinkFreshId);
    // An id that finds nobody hides the line, and so does a table with two players left. As
    // isShown includes the null test, the name below can be read.
    const bool isShown = asked && asked != table.GetSelf() && !table.mIsGameEnd && table.GetSurvivePlayers().size() > 2;
    ShowNode(n.awaited_tr, isShown);
    if (isShown && n.awaited_txt)
        n.awaited_txt->SetText(Localization::Format("PATTI_AWAITED", PlayerName(asked->Info().headinfo().name(), 30)));
}

void TeenPattiPanelSystem::ShowQuestion(TeenPattiData& table) {
    // If the asker can't be found, the question appears without a name above it.
    const auto* asker = table.Find(table.mAskerId);
    const std::string question = Localization::GetStr("PATTI_ASKED");
    ShowText(table.mView->mNodes.ask_txt,
             asker ? PlayerName(asker->Info().headinfo().name(), 30) + "\n" + question : question);
}

// --- When few stakes are left, the money blinks

void TeenPattiPanelSystem::FreshMoneyWarning(TeenPattiData& table) {
    // With 6 stakes left nothing blinks, from 5 down to 2 the money does, at 1 the price and the
    // bet button join in, and at 0 it all stops.
    constexpr int64_t kFew = 5;
    const int64_t left = table.GetResidualPourNum();
    // A negative count changes nothing: blinking and warning stay as they were.
    if (left < 0) return;
    const bool isPlaying = !table.IsPack() && !table.mIsGameEnd && table.mIsMarchGame;
    // Set before any painting, since Paint reads it. A running tween picks up the change at its
    // next flip and needs no restart.
    mIsFinally = isPlaying && left == 1;
    const std::string warning = Localization::GetStr("TIPS_3_PATTI_1");
    if (!mIsFinally) TipsMessage::Withdraw(warning);
    if (left > kFew || !left || !isPlaying) return EndTwinkle();
    if (mIsFinally && !table.IsRebuild() && !TipsMessage::IsHas(warning)) {  // else it is being said
        TipsMessage::Open(warning, 5);
        PlaySound(eSound::eLastStake);
    }
    // Starting again in a red phase would store the red as the button's normal colour.
    if (!mTwinkle.IsAlive()) StartTwinkle();
}

void TeenPattiPanelSystem::StartTwinkle() {
    const auto& n = TeenPattiData::Get()->mView->mNodes;
    Text* money = GetOwnMoney(*TeenPattiData::Get());
    if (!money || !n.BtnBlind_label_txt) return;
    // Taken while nothing blinks; Paint needs it to put the label back.
    mBetColor = n.BtnBlind_label_txt->GetColor();
    mTwinkle = Sequence()
                   .Call([this, isRed = true]() mutable { Paint(isRed = !isRed); })
                   .Interval(.5f)
                   .SetLoops(-1)
                   .SetOwner(money->GetNode());
}

void TeenPattiPanelSystem::EndTwinkle() {
    // Without a running tween the colours are left alone, so a stake already marked as too dear is
    // not reset.
    if (!mTwinkle.IsAlive()) return;
    mTwinkle.Kill();
    // The kill may fall into a red phase, so the normal colours are put back by hand.
    Paint(false);
}

/// With the last stake, its price and the button that bets it blink, too.
void TeenPattiPanelSystem::Paint(bool isRed) {
    const auto table = TeenPattiData::Get();
    const auto& n = table->mView->mNodes;
    // False in both the normal phase and with more than one stake left, so each call also undoes
    // an earlier red on price and button.
    const bool isBetRed = isRed && mIsFinally;
    if (Text* money = GetOwnMoney(*table)) money->SetColor(isRed ? kLack : kMoney);
    if (n.chipContent_txt) n.chipContent_txt->SetColor(isBetRed ? kLack : kMoney);
    if (n.BtnBlind_label_txt) n.BtnBlind_label_txt->SetColor(isBetRed ? kLackOnGold : mBetColor);
}

}  // namespace cr
