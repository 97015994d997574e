/*
 * Gives the table's own buttons their clicks: leaving, switching the table, the heads and the
 * automatic buy-in. The view and the heads are announced by separate messages, and each binds its
 * part. Ways out pass through AskFirst, which hands GetPrice to WayOut for the question. The
 * buy-in state comes from the server: a click only asks for the opposite, and FreshBuyIn draws
 * what the table has been told.
 */
#include "games/texas/buttons.h"

#include "contracts/common.pb.h"
#include "contracts/game_texas.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "games/texas/poker_view.h"
#include "games/texas/table_data.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"
#include "table/presence.h"
#include "table/table_web.h"
#include "table/way_out.h"

namespace cr {
namespace {

void Bind(const Ref<Node>& button, Action click) {
    if (button) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
}

/// Bets that others may win now. Even before the first, nobody gives up good cards by one touch.
LeavingPrice GetPrice() {
    // Handed over as a function, not a sum: a fold while the question is open changes the answer.
    // The table is looked up anew and may be gone by then.
    const auto table = TexasData::Get();
    const auto* self = table ? table->GetSelf() : nullptr;
    // Between hands, without a dealer or with the result known, leaving costs nothing.
    const bool isIn = self && self->IsIn() && !table->mDealerId.empty() && !table->mServerOverData;
    return {.sum = isIn ? self->mPaid : 0, .hasCards = isIn};
}

void AskFirst(WayOut::eWay way, Action go) {
    if (const auto view = HoldemTable().mView; view && view->GetPanels()) view->GetPanels()->HideAll();
    WayOut::Ask(way, GetPrice, std::move(go));
}

void ShowPlayer(int seat) {
    const auto* player = HoldemTable().FindAt(seat);
    if (!player) return GameCommonBtn::InviteFriends();
    // Fills the shared selection in place; that has to happen before the view is opened.
    auto& shown = RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(player->Info());
    shown.gold = player->Info().headinfo().gold();  // not only what lies on the table
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

}  // namespace

TexasBtnListenerSystem::TexasBtnListenerSystem() {
    HoldemTable().On(eAutoBuyIn, {this, &TexasBtnListenerSystem::FreshBuyIn});
}

std::span<const eMsg> TexasBtnListenerSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eHeadCreateDown};
    return kBus;
}

bool TexasBtnListenerSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (!HoldemTable().mView) return false;
    if (id == eMsg::eHeadCreateDown) {
        BindHeads();
    } else {
        BindTable();
        BindBuyIn();
    }
    return false;
}

void TexasBtnListenerSystem::BindTable() {
    const auto& n = HoldemTable().mView->mNodes;
    Bind(n.BtnClose_tr, [] { AskFirst(WayOut::eLeave, [] { TableWeb::Leave(true); }); });
    Bind(n.robotBtn_tr, &Presence::Tell);
    auto* label = n.BtnSwitchTable_tr ? n.BtnSwitchTable_tr->GetInChildren<Text>(true) : nullptr;
    // The label goes to SwitchBtnClick; a button without one stays unbound.
    if (!label) return;
    // The time of the last click is static, so it outlasts this table, which a new one may
    // replace.
    const Action ask = GameCommonBtn::SwitchBtnClick(
        label, [] { TableWeb::Send(eMsgId::CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage()); },
        [] { return TexasData::mSwitchTableClickTime; }, [](double now) { TexasData::mSwitchTableClickTime = now; });
    Bind(n.BtnSwitchTable_tr, [ask] { AskFirst(WayOut::eSwitch, ask); });
}

void TexasBtnListenerSystem::BindHeads() {
    // Only the seat is kept; who sits there is looked up at the click.
    for (int seat = 0; seat < TexasData::kSeats; ++seat)
        Bind(HoldemTable().mView->GetHeadUi(seat).root, [seat] { ShowPlayer(seat); });
}

// --- Chips for the table

void TexasBtnListenerSystem::BindBuyIn() {
    const auto& n = HoldemTable().mView->mNodes;
    auto* panels = HoldemTable().mView->GetPanels();
    if (!panels || !n.selfcoin) return;
    panels->RegistHideShow(n.selfcoin.Get(), [panel = n.AutoBuy_tr](bool show) { ShowNode(panel, show); });
    Bind(n.selfcoin, [panels = Ref(panels), button = n.selfcoin] {
        if (panels && HoldemTable().mAutoBuyIn) panels->Toggle(button.Get());
    });
    Bind(n.AutoBuy_tr, [this] {
        constexpr double kBetween = .8;
        const double now = Engine::Get().GetRealTime();
        // mAutoBuyIn isn't changed here, so a quick second click would ask for the same state once
        // more.
        if (!HoldemTable().mAutoBuyIn || now - mBuyInTime <= kBetween) return;
        mBuyInTime = now;
        gin::game::C2STexasAutoBuyGold change;
        change.set_changedstate(!HoldemTable().mAutoBuyIn->changedstate());
        TableWeb::Send(eMsgId::CMD_C2S_GAME_TEXAS_AUTO_BUY_GOLD, change);
    });
}

// A big blind of 100 gives blinds of 50 and 100 and a buy-in of 10,000.
void TexasBtnListenerSystem::FreshBuyIn() {
    constexpr int64_t kBuyIn = 100;  // big blinds
    const auto& state = HoldemTable().mAutoBuyIn;
    if (!HoldemTable().mView || !state) return;
    const auto& n = HoldemTable().mView->mNodes;
    const int64_t blind = state->minbetchip();
    if (n.halfOneBetNum_txt)
        n.halfOneBetNum_txt->SetText(Localization::Format("TEXAS_SHOW_9", Amount(blind / 2), Amount(blind)));
    if (n.buyInNum_txt) n.buyInNum_txt->SetText(Localization::Format("TEXAS_SHOW_10", Amount(kBuyIn * blind)));
    ShowNode(n.tick, state->changedstate());
}

}  // namespace cr
