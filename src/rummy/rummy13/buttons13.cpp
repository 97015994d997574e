/*
 * Wires the table's buttons to requests the server gets or to a new order of the hand. A click on
 * sort, group or declare first asks the tutorial whether it may act, and reports back to it
 * afterwards, so that a lesson moves on. Leaving and switching go through WayOut, which is given
 * the price as a function. The pool and tournament listeners run the base's button states first
 * and then take away or move what their tables do differently.
 */
#include "rummy/rummy13/buttons13.h"

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/ui_render_util.h"
#include "lobby/game_lobby.h"
#include "lobby/help_pages.h"
#include "lobby/view_parts.h"
#include "rummy/cards/sort_hand.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/hand.h"
#include "table/tutorial.h"
#include "table/way_out.h"

namespace cr {
namespace {

void Leave() {
    gin::game::Quit quit;
    quit.set_quit(false);
    Gin13Rummy::Instance()->SendNetMsg(eMsgId::CMD_C2S_GAME_QUIT, quit);
    Gin13Rummy::Instance()->QuitGame();
}

/// The button that groups what is chosen rests as long as that is nothing.
struct GroupButtonLight : Component {
    // The last state is kept in mRests, so GrayAll runs on a change and not in each frame that
    // OnUpdate asks for the same.
    void Rest(bool on) {
        if (std::exchange(mRests, on) != on) UIRenderUtil::GrayAll(GetNode(), on);
    }
    // Whether a hand exists is asked first; without one the button rests and no count is read.
    void OnUpdate() override { Rest(!CardOperatorManager::Exists() || !Hand().GetSelectedCardsCount()); }

private:
    bool mRests = false;
};

// Outside a game there is nothing to pay, and the empty price also keeps Instance() from being
// asked for it.
LeavingPrice GetPrice() {
    return Gin13Rummy::mIsInGame() ? Gin13Rummy::Instance()->GetLeavingPrice() : LeavingPrice();
}

}  // namespace

void Gin13BtnsListener::SetBtnText() {
    auto& n = mView->mNodes;
    auto set = [](Text* text, const char* key) {
        if (text) text->SetText(Localization::GetStr(key));
    };
    set(n.declareTime_txt.Get(), "GV_8");
    if (n.Start_tr) set(n.Start_tr->GetInChildren<Text>(true), "SHARED_26");
    if (n.Group_tr) set(n.Group_tr->GetInChildren<Text>(true), "GV_7");
}

void Gin13BtnsListener::RegistBtnEvent() {
    RummyBtnsListener::RegistBtnEvent();
    auto& n = mView->mNodes;
    if (n.Group_tr) n.Group_tr->Add<GroupButtonLight>();
    // The button in the declaring phase passes -1, no card to discard, where GinLockClick names
    // one.
    BindDeclare(n.selfDeclare_tr, [] { Gin13Rummy::Instance()->DeclareCard(-1); });
    Bind(n.helpBtn_tr, [] { OpenRules(eRulesPage::eRummy13); });
    Bind(n.RecordBtn_tr, [] { Ask(eMsgId::CMD_C2S_GAME_PRE_ROUND_HISTORY, gin::game::PreRoundHistory()); });
}

void Gin13BtnsListener::EnableOnlyRunningBtns(bool enable) {
    auto* light = mView->mNodes.Group_tr->Get<GroupButtonLight>();
    // The grey has to come off before the base changes the button, and OnUpdate puts it back at
    // once if nothing is chosen, without waiting for the next frame.
    if (light) light->Rest(false);  // it gets another picture
    RummyBtnsListener::EnableOnlyRunningBtns(enable);
    if (light) light->OnUpdate();
    // From round 2 on: in round 1 there is no earlier round to ask for.
    ShowNode(mView->mNodes.RecordBtn_tr, Gin13Rummy::Instance()->GetRound() > 1);
}

void Gin13BtnsListener::OnTableInfoOpens() {
    Ask(eMsgId::CMD_C2S_GAME_GET_ALL_DROP_CARD, gin::game::GetAllDropCard());
}

// --- Leaving

void Gin13BtnsListener::ExitGame() {
    // View and cost are taken at the click, since after Leave() GetPrice() may have no game to
    // ask. The answer can come when the game is already over, hence the check inside.
    WayOut::Ask(WayOut::eLeave, GetPrice, [then = GetViewAfterExit(), costs = GetPrice().sum > 0] {
        if (!Gin13Rummy::mIsInGame()) return;
        Leave();
        if (costs && !then.empty() && GameLobby::IsLoggedIn()) UIManager::Instance()->OpenView(then);
    });
}

void Gin13BtnsListener::SwitchTableBtnClick() {
    WayOut::Ask(WayOut::eSwitch, GetPrice, SwitchTable);
}

// --- The hand

void Gin13BtnsListener::GinLockClick() {
    if (!Tutorial::MayClick()) return;
    Gin13Rummy::Instance()->DeclareCard(Gin13Rummy::Instance()->mGroups().DeclareDiscardCard());
    Tutorial::TriggerTutorial();
}

void Gin13BtnsListener::SortBtnClick() {
    auto* game = Gin13Rummy::Instance();
    if (!Tutorial::MayClick() || game->mCards().empty() || game->IsLocked()) return;
    game->SetCards(SortHand(game->mGroups()));
    Tutorial::TriggerTutorial();
}

void Gin13BtnsListener::GroupBtnClick() {
    auto* hand = CardOperatorManager::Instance();
    // A copy, because ClearSelectedList() below empties the selection itself.
    const CardList selected = hand->GetSelectedCardDataList();
    if (!Tutorial::MayClick() || selected.empty() || Gin13Rummy::Instance()->IsLocked()) return;
    auto* game = Gin13Rummy::Instance();
    bool isInvalid = false;
    CardList cards = game->mRules().GroupCalc(selected, isInvalid);
    if (isInvalid) {
        hand->ClearSelectedList();
        Tip("TIPS_PJ_010");
    } else {
        // The grouped cards come first and the rest follow in their old order: with B and D chosen
        // from A B C D E, and grouped as B D, the hand becomes B D A C E.
        for (auto& card : game->mCards())
            if (std::ranges::find(selected, card) == selected.end()) cards.push_back(card);
        game->SetCards(cards);
    }
    Tutorial::TriggerTutorial();
}

// --- Pool and tournament

void ginPoolBtnListner::EnableOnlyRunningBtns(bool enable) {
    Gin13BtnsListener::EnableOnlyRunningBtns(enable);
    // After the base, which sets the button by its own rules; a pool player cannot change tables,
    // whatever enable says.
    if (auto* change = mView->getButton(mView->mNodes.BtnSwitchTable_tr.Get()))
        change->SetBtnState(ButtonWarp::eDisable);
}

void ginPoolBtnListner::ClickEmptySeat() {
    Tip("TIPS_PJ_012");
}

/// Two players, and the drop beside the other buttons.
void ginPRIXBtnListner::EnableOnlyRunningBtns(bool enable) {
    ginPoolBtnListner::EnableOnlyRunningBtns(enable);
    auto& n = mView->mNodes;
    mView->HideSideSeats();
    ShowNode(n.BtnSwitchTable_tr, false);
    if (n.Drop_tr && n.RecordBtn_tr) {
        n.Drop_tr->SetParent(n.RecordBtn_tr->GetParent(), false);
        n.Drop_tr->SetAsFirst();
    }
}

void ginPRIXBtnListner::RefOlRewardsState() {
    ShowNode(mNodes.Ol_rewards_tr, false);
}

}  // namespace cr
