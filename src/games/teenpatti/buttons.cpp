/*
 * Turns touches on the table into messages on the bus. Once the view exists, BindTable gives its
 * buttons their clicks, and BindHeads follows when the heads are made. The state is read when a
 * click happens, not when it was bound, so a touch that CanBet or IsMyTurn refuses sends nothing.
 * Leaving and switching first go through WayOut, with the price from GetPrice.
 */
#include "games/teenpatti/buttons.h"

#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/teenpatti_view.h"
#include "lobby/view_inputs.h"
#include "table/presence.h"
#include "table/table_web.h"
#include "table/way_out.h"

namespace cr {
namespace {

void Bind(const Ref<Node>& button, Action click) {
    if (button) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
}

// The rate is set before the message, so that who hears eTPOpBet finds the new one. op is -1 from
// the reduce button and 1 from the add button.
void ChangeRate(int op) {
    auto& table = PattiTable();
    if (!table.CanBet() || table.IsMaxChaal()) return;
    table.SetBetRate(op);
    Tell(eMsg::eTPOpBet);
}

/// What was bet, and others may win now.
LeavingPrice GetPrice() {
    const auto table = TeenPattiData::Get();
    const auto* self = table ? table->GetSelf() : nullptr;
    // Only a player in a running game who has not packed has something to lose; otherwise, and
    // without a table, the price is 0.
    const bool isIn = self && table->mIsMarchGame && !table->IsPack();
    return {isIn ? self->mPaid : 0, table && table->mIsGemTable ? LeavingPrice::eGems : LeavingPrice::eGold};
}

void ShowPlayer(int pos) {
    const auto* player = PattiTable().FindAt(pos);
    // An empty seat's head invites friends instead.
    if (!player) return GameCommonBtn::InviteFriends();
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(player->Info());
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

}  // namespace

std::span<const eMsg> TeenPattiBtnListenerSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eHeadCreateDown};
    return kBus;
}

bool TeenPattiBtnListenerSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (id == eMsg::eGameViewCreate) BindTable();
    if (id == eMsg::eHeadCreateDown) BindHeads();
    return false;
}

void TeenPattiBtnListenerSystem::BindTable() {
    auto& n = PattiTable().mView->mNodes;
    Bind(n.BtnPack_tr, [] {
        if (PattiTable().CanBet()) Tell(eMsg::eTP1DiscardPack);
    });
    Bind(n.BtnBlind_tr, [] {
        if (PattiTable().CanBet()) Tell(eMsg::eTP1MakeBet);
    });
    Bind(n.btnShow_tr, [] {
        if (PattiTable().IsMyTurn()) Tell(eMsg::eTPThanCardClick);
    });
    Bind(n.btnReduce_tr, [] { ChangeRate(-1); });
    Bind(n.btnAdd_tr, [] { ChangeRate(1); });
    Bind(n.btn_yes_tr, [] { Tell(eMsg::eTPAffirmThanCard, true); });
    Bind(n.btn_no_tr, [] { Tell(eMsg::eTPAffirmThanCard, false); });
    Bind(n.trusteCancel_tr, &Presence::Tell);

    Bind(n.btnBack_tr, [] { WayOut::Ask(WayOut::eLeave, GetPrice, [] { TableWeb::Leave(true); }); });
    auto* label = n.BtnSwitchTable_tr ? n.BtnSwitchTable_tr->GetInChildren<Text>(true) : nullptr;
    // Leaves only the switch button unbound, as it comes last; SwitchBtnClick needs the label.
    if (!label) return;
    // The stored time is static in TeenPattiData, so it carries over to the next table.
    const Action ask = GameCommonBtn::SwitchBtnClick(
        label, [] { Tell(eMsg::eSwitchTable); }, [] { return TeenPattiData::mSwitchBtnNowTime; },
        [](double now) { TeenPattiData::mSwitchBtnNowTime = now; });
    Bind(n.BtnSwitchTable_tr, [ask] {
        if (const auto view = PattiTable().mView) view->CloseMenu();
        WayOut::Ask(WayOut::eSwitch, GetPrice, ask);
    });
}

void TeenPattiBtnListenerSystem::BindHeads() {
    constexpr float kGap = .5f;
    // Shared by the clicks of all heads, which keep it alive: a touch on one starts the .5 s gap
    // for the others too.
    auto last = std::make_shared<double>(Engine::Get().GetRealTime());  // of all five
    for (int pos = 0; pos < TeenPattiData::kSeats; ++pos) {
        Node* head = PattiTable().mView->mHeads[static_cast<size_t>(pos)].Get();
        if (!head) continue;
        ButtonWarp::Get(head, kClick)
            ->SetClickFunc(GameCommonBtn::WarpClickFrequency([pos] { ShowPlayer(pos); }, [last] { return *last; },
                                                             [last](double now) { *last = now; }, kGap, ""));
    }
}

}  // namespace cr
