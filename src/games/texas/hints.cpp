/*
 * Names the hand that the own cards make, lights its cards and lists the chances of better ones.
 * The start of a hand and the end of a street schedule these steps with a delay, and each reads
 * the table when it runs, not when it was scheduled. Hide cancels both once the result is in or
 * the own player is out. The panel needs both mHasOdds and mIsOpen, which change independently and
 * meet in FreshOdds.
 */
#include "games/texas/hints.h"

#include "core/button_warp.h"
#include "core/localization.h"
#include "games/texas/hand_type.h"
#include "games/texas/poker_view.h"
#include "games/texas/stages.h"
#include "games/texas/table_data.h"
#include "lobby/view_parts.h"

namespace cr {

TexasHintSystem::TexasHintSystem() {
    auto& table = HoldemTable();
    table.On(eHandBegin, {this, &TexasHintSystem::HandBegin});
    table.On(eBigTurnEnd, {this, &TexasHintSystem::StreetEnd});
    table.On(eServerTurnBetDown, {this, &TexasHintSystem::BetDown});
}

std::span<const eMsg> TexasHintSystem::Hears() const {
    static constexpr eMsg kHeard[] = {eMsg::eGameViewCreate};
    return kHeard;
}

void TexasHintSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    mType.Kill();
    mOdds.Kill();
}

bool TexasHintSystem::HandleMsgSub(int, eMsg, const Extra&) {
    const auto view = HoldemTable().mView;
    auto* panels = view ? view->GetPanels() : nullptr;
    if (!panels || !view->mNodes.ratioBtn) return false;
    Node* button = view->mNodes.ratioBtn.Get();
    // mIsOpen follows what the panels report and not the click below, so it also stays right when
    // something else closes the panel.
    panels->RegistHideShow(button, [self = Ref(this)](bool show) {
        if (!self) return;
        self->mIsOpen = show;
        self->FreshOdds();
    });
    ButtonWarp::Get(button, kClick)->SetClickFunc([panels = Ref(panels), button = Ref(button)] {
        if (panels && button) panels->Toggle(button.Get());
    });
    return false;
}

std::vector<CardValue> TexasHintSystem::GetKnown() {
    const auto& table = HoldemTable();
    const auto* self = table.GetSelf();
    if (!self || !self->IsIn() || self->mTurnCards.empty()) return {};
    // Two cards at first, then five, six and seven with the board. Odds are computed for five and
    // six, so the panel has no rows before the flop or on the river.
    std::vector<CardValue> known = self->mTurnCards;
    known.insert(known.end(), table.mCards.begin(), table.mCards.end());
    return known;
}

void TexasHintSystem::HandBegin() {
    mType.Kill();
    mType =
        PlayTexas(After(GetTexasTime("texasBeginShowSelfCardTypeDelay") + 1, {this, &TexasHintSystem::ShowOwnType}));
}

void TexasHintSystem::StreetEnd() {
    // The result fires this event too, with mServerOverData already set.
    if (HoldemTable().mServerOverData) return Hide();  // before the result lights its own cards
    mType.Kill();
    mOdds.Kill();
    mType = PlayTexas(After(GetTexasTime("texasTurnShowSelfCardTypeDelay"), {this, &TexasHintSystem::ShowOwnType}));
    mOdds = PlayTexas(After(GetTexasTime("texasRatioDelayShowTime"), {this, &TexasHintSystem::ShowOdds}));
}

void TexasHintSystem::BetDown() {
    // Anybody's bet or fold lands here; the hints go only if the own player has no hand left.
    if (GetKnown().empty()) Hide();
}

void TexasHintSystem::Hide() {
    mType.Kill();
    mOdds.Kill();
    mHasOdds = false;
    FreshOdds();
    const auto view = HoldemTable().mView;
    if (!view) return;
    ShowNode(view->mNodes.RatioTexasTypeShow_tr, false);
    view->Light({});
}

void TexasHintSystem::ShowOwnType() {
    const auto view = HoldemTable().mView;
    const auto known = GetKnown();
    if (!view || known.empty()) return;
    const TexasHand hand = FindTexasHand(known);
    if (hand.type == HIGH_CARD || !view->mNodes.type_txt) return;
    // The kind's number is part of the key: a flush asks for TEXAS_CARD_TYPE_6.
    view->mNodes.type_txt->SetText(Localization::GetStr(fmt::format("TEXAS_CARD_TYPE_{}", +hand.type)));
    ShowNode(view->mNodes.RatioTexasTypeShow_tr, true);
    view->Light(hand.cards);
}

// --- The chances

void TexasHintSystem::ShowOdds() {
    const auto view = HoldemTable().mView;
    if (!view) return;
    const auto& n = view->mNodes;
    const auto known =
        HoldemTable().IsSelfPlaying() ? GetKnown() : std::vector<CardValue>();  // all-in: nothing to decide
    const auto odds = GetTexasOdds(known);
    size_t row = 0;
    // The best kind comes first. With a pair, 2, the loop ends at max(2 + 1, 4) = 4, three of a
    // kind; with a flush, 6, it ends at 7, the full house. Kinds without a chance take no row, and
    // those beyond the last row are left out.
    if (!known.empty())
        for (int type = STRAIGHT_FLUSH; type >= std::max<int>(FindTexasHand(known).type + 1, THREE_KIND); --type) {
            const float chance = odds[static_cast<size_t>(type)];
            if (chance <= 0 || row == n.oddsRows.size()) continue;
            ShowText(n.oddsNames[row], Localization::GetStr(fmt::format("TEXAS_CARD_TYPE_{}", type)));
            ShowText(n.oddsChances[row++], fmt::format("{:.2f}%", chance));
        }
    // Also hides rows that a longer list filled before.
    for (size_t i = 0; i < n.oddsRows.size(); ++i) ShowNode(n.oddsRows[i], i < row);
    mHasOdds = row > 0;
    FreshOdds();
}

void TexasHintSystem::FreshOdds() {
    const auto view = HoldemTable().mView;
    if (!view) return;
    ShowNode(view->mNodes.ratioShowBtn_tr, mHasOdds);
    ShowNode(view->mNodes.ratioResultShow_tr, mHasOdds && mIsOpen);
    ShowNode(view->mNodes.eyeShow_tr, mIsOpen);
}

}  // namespace cr
