/*
 * Shows the betting buttons that fit the moment and turns clicks into messages for the server.
 * Table events lead to Fresh, which draws either the bar for an open own turn or the options for
 * choosing early; TurnBegin then plays a choice made beforehand. Prices are worked out anew by
 * Offer whenever they are needed. Bets and folds go out through Send, which takes the bar away and
 * waits; a refusal or a long silence leads back to Fresh.
 */
#include "games/texas/bet_controls.h"

#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "engine/engine.h"
#include "engine/widgets.h"
#include "games/texas/net_system.h"
#include "games/texas/poker_view.h"
#include "games/texas/table_data.h"
#include "lobby/view_parts.h"
#include "net/paid_requests.h"
#include "table/table_web.h"

namespace cr {
namespace {

const poker_view::Nodes& Nodes() {
    return HoldemTable().mView->mNodes;
}
void Enable(const Ref<Node>& button, bool on) {
    if (button) ButtonWarp::Get(button.Get(), kClick)->SetBtnState(on ? ButtonWarp::eNormal : ButtonWarp::eDisable);
}

/// What the turn costs, and what it allows.
struct Offer {
    // With a price of 300, an own bet of 100 and a least addition of 200, call is 200 and
    // leastRaise 400, both counted on top of the own bet. If there is no own player, the members
    // stay zero.
    Offer() {
        auto& table = HoldemTable();
        const auto* self = table.GetSelf();
        if (!self) return;
        coins = self->mCoins;
        call = std::max<int64_t>(0, table.mTurnMaxBet - self->mTurnBet);
        leastRaise = call + table.mTurnMinAddBet;
        hasRival = table.HasRival();
    }
    // A call that takes the last chip counts as all-in: with 300 coins against 300 this is false
    // and MustGoAllIn is true.
    bool CanCall() const { return call > 0 && call < coins; }
    bool CanRaise() const { return hasRival && leastRaise < coins; }  ///< else only with everything
    bool MustGoAllIn() const { return call >= coins; }
    int64_t coins = 0, call = 0, leastRaise = 0;
    bool hasRival = false;  ///< who could answer a raise
};

}  // namespace

TexasBetBtnSystem::TexasBetBtnSystem() {
    auto& table = HoldemTable();
    table.On(eTurnBegin, {this, &TexasBetBtnSystem::TurnBegin});
    table.On(eServerTurnBetDown, {this, &TexasBetBtnSystem::BetDown});
    table.On(eBigTurnEnd, {this, &TexasBetBtnSystem::BetDown});
    // Goes straight to Fresh, since BetDown does nothing while the own turn is still open.
    table.On(eChoiceRefused, {this, &TexasBetBtnSystem::Fresh});
}

std::span<const eMsg> TexasBetBtnSystem::Hears() const {
    static constexpr eMsg kHeard[] = {eMsg::eGameViewCreate};
    return kHeard;
}

void TexasBetBtnSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    mAnswer.Kill();
}

bool TexasBetBtnSystem::HandleMsgSub(int, eMsg, const Extra&) {
    if (!HoldemTable().mView) return false;
    Bind();
    BindRaise();
    return false;
}

// Clicks are matched to buttons by position, so both lists must keep the order of the view's
// arrays and be as long as they are. Offer() is built inside the lambdas: the price is the one at
// the click, not at binding.
void TexasBetBtnSystem::Bind() {
    const auto& n = Nodes();
    auto bind = [](auto& buttons, std::initializer_list<Action> clicks) {
        for (size_t i = 0; i < buttons.size(); ++i)
            ButtonWarp::Get(buttons[i].Get(), kClick)->SetClickFunc(clicks.begin()[i]);
    };
    bind(n.turnButtons, {[this] { SendFold(); }, [this] { SendBet(0); }, [this] { SendBet(Offer().call); },
                         [this] { OpenRaise(); }, [this] { SendBet(Offer().coins); }});
    bind(n.earlyButtons, {[this] { Choose(eFold); }, [this] { Choose(eCheck); }, [this] { Choose(eCall); },
                          [this] { Choose(eAnyCall); }});
}

// --- The turn

void TexasBetBtnSystem::TurnBegin() {
    // Taken before Fresh, which on the own turn hides the early options and sets mPredic to eNone.
    const ePredic chosen = mPredic;
    Fresh();
    // Comes after Fresh, which would otherwise stop the wait that Send starts and show the bar
    // again.
    if (HoldemTable().IsMyTurn()) DoPredic(chosen);
}

/// Somebody has acted: the own player, or another who may have changed the price.
void TexasBetBtnSystem::BetDown() {
    // A Fresh here would end the wait for an answer and bring back the bar after a bet was sent.
    if (HoldemTable().IsMyTurn() && HoldemTable().IsTurnOpen()) return;  // who leaves folds at any time
    Fresh();
}

/// What can be done now, or before the turn; nothing for who is out.
void TexasBetBtnSystem::Fresh() {
    mAnswer.Kill();
    auto& table = HoldemTable();
    if (!table.mView) return;
    const bool hasBegun = !table.mTurnId.empty() || !table.mCards.empty();
    const bool isIn = table.IsSelfPlaying() && hasBegun && !table.mServerOverData;
    ShowActions(isIn && table.IsMyTurn() && table.IsTurnOpen());
    isIn && !table.IsMyTurn() ? FreshPredic() : HidePredic();
}

// Check and call exclude each other, and all-in stands in where the chips don't reach beyond the
// least raise. With 450 coins, 300 to call and a least addition of 300, a raise needs 600, so
// fold, call and all-in show. With no rival left, all-in shows only if the call itself takes
// everything.
void TexasBetBtnSystem::ShowActions(bool isOpen) {
    const auto& n = Nodes();
    const Offer offer;
    ShowUp(n.fold_tr, isOpen);
    ShowUp(n.check_tr, isOpen && !offer.call);
    ShowUp(n.call_tr, isOpen && offer.CanCall());
    ShowUp(n.add_tr, isOpen && offer.CanRaise());
    ShowUp(n.allIn_tr, isOpen && !offer.CanRaise() && (offer.hasRival || offer.MustGoAllIn()));
    if (n.callNum_txt) n.callNum_txt->SetText(Amount(offer.call));
    if (n.allInNum_txt) n.allInNum_txt->SetText(Amount(offer.coins));
    if (!isOpen && n.addCoinRoot_tr && n.addCoinRoot_tr->IsSelfActive()) HoldemTable().mView->GetPanels()->HideAll();
}

// Chips are counted on top of the own bet of this street; zero is a check.
void TexasBetBtnSystem::SendBet(int64_t chips) {
    gin::game::Raise bet;
    bet.set_role(HoldemTable().mSelfId);
    bet.set_multiple(static_cast<int32_t>(chips));
    Send(eMsgId::CMD_C2S_GAME_RAISE, bet);
}

void TexasBetBtnSystem::SendFold() {
    gin::game::DropCurRound fold;
    fold.set_id(HoldemTable().mSelfId);
    Send(eMsgId::CMD_C2S_GAME_DROP_CUR_ROUND, fold);
}

/// Once a turn, however late the answer is. What the server refuses can be chosen again.
void TexasBetBtnSystem::Send(eMsgId id, const google::protobuf::Message& choice) {
    if (!HoldemTable().IsMyTurn() || !HoldemTable().IsSelfPlaying()) return;
    TableWeb::Send(id, choice);
    // The bar goes at once, so a second click can't bet again. If no answer comes in time, Fresh
    // offers whatever the table still allows.
    ShowActions(false);
    mAnswer.Kill();
    mAnswer = After(kRefusalPatience, {this, &TexasBetBtnSystem::Fresh});
}

// --- Chosen before the turn

void TexasBetBtnSystem::FreshPredic() {
    const auto& n = Nodes();
    const Offer offer;
    if (!offer.call && !offer.hasRival) return HidePredic();  // no turn comes any more
    // Unlike CanCall this includes a call for everything, as there is no early all-in button.
    const bool canCall = offer.call > 0 && offer.call <= offer.coins;
    if (offer.call && mPredic == eCheck) mPredic = eNone;
    // A call agreed to at 200 is dropped when the price becomes 600; fold and any call outlast
    // such a change.
    if (offer.call && mPredic == eCall && (!canCall || offer.call != mPredicCall)) mPredic = eNone;
    ShowUp(n.predicFold_tr, true);
    ShowUp(n.predicAnyCall_tr, true);
    ShowUp(n.predicCheck_tr, !offer.call);
    ShowUp(n.predicCall_tr, canCall);
    if (n.predicCallNum_txt && n.predicCallNum_txt->GetText() != Amount(offer.call)) {
        n.predicCallNum_txt->SetText(Amount(offer.call));
        ComeUp(n.predicCall_tr.Get());  // nobody has agreed to that price yet
    }
    ShowNode(n.predicFoldChoose_tr, mPredic == eFold);
    ShowNode(n.predicCheckChoose_tr, mPredic == eCheck);
    ShowNode(n.predicCallChoose_tr, mPredic == eCall);
    ShowNode(n.predicAnyCallChoose_tr, mPredic == eAnyCall);
}

void TexasBetBtnSystem::HidePredic() {
    mPredic = eNone;
    if (!HoldemTable().mView) return;
    const auto& n = Nodes();
    for (auto& option : {n.predicFold_tr, n.predicCheck_tr, n.predicCall_tr, n.predicAnyCall_tr})
        ShowNode(option, false);
}

void TexasBetBtnSystem::Choose(ePredic what) {
    if (!HoldemTable().IsSelfPlaying() || HoldemTable().IsMyTurn()) return;
    mPredic = mPredic == what ? eNone : what;
    // Needed before FreshPredic, which compares the price with it and would drop a call just
    // chosen.
    mPredicCall = Offer().call;
    FreshPredic();
}

// With 900 to call and 300 coins, any call sends 300. eNone sends nothing.
void TexasBetBtnSystem::DoPredic(ePredic what) {
    const Offer offer;
    if (what == eFold) SendFold();
    // The price has not risen, or any is right; what nobody has bet is a check.
    if (what == eCheck || what == eCall || what == eAnyCall) SendBet(std::min(offer.call, offer.coins));
}

// --- The panel for raises

void TexasBetBtnSystem::BindRaise() {
    const auto& n = Nodes();
    auto* panels = HoldemTable().mView->GetPanels();
    if (!panels || !n.addCoinRoot_tr) return;
    panels->RegistHideShow(n.addCoinRoot_tr.Get(), [panel = n.addCoinRoot_tr, bar = n.actions_tr](bool show) {
        ShowUp(panel, show);
        ShowUp(bar, !show);
    });
    auto bind = [](const Ref<Node>& button, Action click) {
        if (button) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
    };
    bind(n.addBtn_tr, [this] { SetRaise(mRaise + HoldemTable().mOneBet); });
    bind(n.subBtn_tr, [this] { SetRaise(mRaise - HoldemTable().mOneBet); });
    bind(n.halfPoolBtn_tr, [this] { SetRaise(HoldemTable().mTotalBet / 2); });
    bind(n.AllPoolBtn_tr, [this] { SetRaise(HoldemTable().mTotalBet); });
    bind(n.AllInBtn_tr, [this] { SetRaise(mMost); });
    bind(n.backBtn_tr, {panels, &WarpTransePress::HideAll});
    bind(n.confire_tr, [this] { SendBet(mRaise); });
    if (auto* slider = n.addPro_tr ? n.addPro_tr->Get<Slider>() : nullptr)
        slider->onChange.Add({this, &TexasBetBtnSystem::Slide});
}

void TexasBetBtnSystem::OpenRaise() {
    const Offer offer;
    if (!offer.CanRaise()) return LogError("最小下注为{0} >= {1} 自己拥有的金币", offer.leastRaise, offer.coins);
    // Both bounds stay as they are while the panel is open. CanRaise has made sure that mLeast is
    // below mMost.
    mLeast = offer.leastRaise;
    mMost = offer.coins;
    mTicked = mLeast;
    const auto& n = Nodes();
    HoldemTable().mView->GetPanels()->SetShow(n.addCoinRoot_tr.Get(), true);
    // A share of the pot outside the bounds is switched off, as SetRaise would clamp it to another
    // amount.
    auto isOffered = [&](int64_t chips) { return mLeast <= chips && chips <= mMost; };
    Enable(n.halfPoolBtn_tr, isOffered(HoldemTable().mTotalBet / 2));
    Enable(n.AllPoolBtn_tr, isOffered(HoldemTable().mTotalBet));
    int quarter = 1;
    for (auto& text : {n.slider0_txt, n.slider1_txt, n.slider2_txt})
        if (text) text->SetText(Amount(mLeast + (mMost - mLeast) * quarter++ / 4));
    SetRaise(mLeast);
}

// moveSlider is false when the slider itself asks; otherwise it would jump to the rounded amount
// under the finger.
void TexasBetBtnSystem::SetRaise(int64_t chips, bool moveSlider) {
    const auto& n = Nodes();
    mRaise = std::clamp(chips, mLeast, mMost);
    if (n.AddBetShow_txt) n.AddBetShow_txt->SetText(Amount(mRaise));
    // Shows the total: 400 on top of a bet of 100 reads as 500.
    if (const auto* self = HoldemTable().GetSelf(); self && n.confire_txt)
        n.confire_txt->SetText(Localization::Format("TEXAS_RAISE_TO", Amount(self->mTurnBet + mRaise)));
    auto* slider = n.addPro_tr ? n.addPro_tr->Get<Slider>() : nullptr;
    if (moveSlider && slider && mMost > mLeast)
        slider->SetValue(static_cast<float>(static_cast<double>(mRaise - mLeast) / static_cast<double>(mMost - mLeast)),
                         false);
    Enable(n.addBtn_tr, mRaise < mMost);
    Enable(n.subBtn_tr, mRaise > mLeast);
}

/// In whole blinds; the end stands for everything.
void TexasBetBtnSystem::Slide(float part) {
    // Cutting to whole blinds can miss an odd stack, so from .99 on the amount is mMost. A cut may
    // also fall below the least raise: 150 with a blind of 100 becomes 100, and SetRaise lifts it
    // to 150 again.
    constexpr float kEnd = .99f;
    constexpr double kBetweenTicks = .4;
    const int64_t unit = std::max<int64_t>(1, HoldemTable().mOneBet);
    const int64_t chips = mLeast + static_cast<int64_t>(static_cast<double>(mMost - mLeast) * part);
    SetRaise(part < kEnd ? chips - chips % unit : mMost, false);
    const double now = Engine::Get().GetRealTime();
    // A sound needs a new amount and more than .4 seconds since the last one, so a quick drag
    // doesn't rattle.
    if (mRaise == mTicked || now - mTickTime <= kBetweenTicks) return;
    mTicked = mRaise;
    mTickTime = now;
    PlaySound(eSound::eChip);
}

}  // namespace cr
