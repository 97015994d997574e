/*
 * Connects the buttons of a rummy table with the server and with the handlers of the particular
 * game. RegistBtnEvent binds the taps, OnMsg turns messages of the bus into button states and
 * signs on the heads, and Ask carries requests to the server. Sorting, grouping, showing the hand
 * and changing the table are left to the subclass. Two time stamps, one for the heads and one for
 * the declare buttons, hold back taps that follow too quickly.
 */
#include "rummy/table/rummy_buttons.h"

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"
#include "rummy/table/head_control.h"
#include "rummy/table/rummy_game.h"
#include "table/way_out.h"

namespace cr {
namespace {

// Measured in real time. A head tap counts from the last accepted one, a declare tap from the last
// tap of any kind.
constexpr double kHeadGap = .5, kDeclareGap = 1;

}  // namespace

// This list and the cases in OnMsg belong together: each message named here has its case there, so
// a new one needs both.
RummyBtnsListener::RummyBtnsListener()
    : GinBtnsListenerBase({eMsg::eGameViewCreate, eMsg::eGameDeclarCallBack, eMsg::eClickExitGame,
                           eMsg::eRefOlRewardBtnState, eMsg::eRefTrusteeshipState, eMsg::eNotifyGameBegin,
                           eMsg::eFreshPlayer, eMsg::ePlayCardStage, eMsg::eFreshTurn}) {}

void RummyBtnsListener::Tip(const char* key) {
    TipsMessage::Open(Localization::GetStr(key), 5);
}

void RummyBtnsListener::Ask(eMsgId id, const google::protobuf::Message& contract) {
    // The game is looked up at the moment of sending. If none is running the request is dropped
    // silently, and callers needn't check.
    if (auto* game = RummyGame::Get()) game->SendNetMsg(id, contract);
}

void RummyBtnsListener::SwitchTable() {
    Ask(eMsgId::CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage());
}

void RummyBtnsListener::OnInit(game_view& view) {
    GinBtnsListenerBase::OnInit(view);
    if (view.mNodes.RecordBtn_tr) view.mNodes.RecordBtn_tr->SetActive(false);
    // Taps on heads in the first half second after the view opens are ignored. The declare stamp
    // starts at -1 instead, so a first declare at time 5 sees a gap of 6 and goes through.
    mHeadClick = Engine::Get().GetRealTime();
}

void RummyBtnsListener::OnClose() {
    // A question that is still open shouldn't outlast the table it was asked at.
    WayOut::Close();
}

void RummyBtnsListener::RegistBtnEvent() {
    GinBtnsListenerBase::RegistBtnEvent();
    auto& n = mView->mNodes;
    Bind(n.BtnSwitchTable_tr, [this] {
        ClosePanel();  // else it stands open at the next table
        SwitchTableBtnClick();
    });
    BindDeclare(n.GinLock_tr, [this] { GinLockClick(); });
    Bind(n.Sort_tr, [this] { SortBtnClick(); });
    Bind(n.Group_tr, [this] { GroupBtnClick(); });
    Bind(n.Start_tr, [this] { StartBtnClick(); });
    Bind(n.Invite_tr, [] {
        LogInfo("打开好友");
        UIManager::Instance()->OpenView("privat_friends_view");
    });
    // Only asks the server. The sign across the hand isn't hidden here but in RefTrusteeshipState,
    // when the own state is reported as off.
    Bind(mNodes.trusteCancel_tr, [] {
        gin::game::C2SChangeTrusteeShip back;
        back.set_state(false);
        Ask(eMsgId::CMD_C2S_GAME_CHANGE_TRUSTEESHIP, back);
    });
    for (auto& head : mView->mHeadInfo()) {
        // A seat may have no head in this view.
        if (!head) continue;
        Bind(head->mRoot, {this, &RummyBtnsListener::HeadIconClick});
        Bind(head->mDec, {this, &RummyBtnsListener::RemovePlayerClick});
    }
}

void RummyBtnsListener::BindDeclare(const Ref<Node>& button, Action declare) {
    Bind(button, [this, declare] {
        const double now = Engine::Get().GetRealTime();
        // The exchange stores the new time even if the tap is refused, so hurried tapping keeps
        // the button shut. After a long pause, taps at 10.0, 10.8 and 11.6 declare only once, at
        // 10.0.
        if (now - std::exchange(mDeclareClick, now) > kDeclareGap) declare();
    });
}

void RummyBtnsListener::OnMsg(eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eRefOlRewardBtnState:
            return RefOlRewardsState();
        case eMsg::eGameViewCreate:
        case eMsg::eGameDeclarCallBack:
            return EnableOnlyRunningBtns(false);
        case eMsg::ePlayCardStage:
            return EnableOnlyRunningBtns(true);
        case eMsg::eClickExitGame:
            return ExitGame();
        case eMsg::eRefTrusteeshipState:
            // A message that carries no change of state is ignored.
            if (auto* change = Read<eMsg::eRefTrusteeshipState>(extra))
                RefTrusteeshipState(change->roleid(), change->state());
            return;
        case eMsg::eNotifyGameBegin:
        case eMsg::eFreshPlayer:
            return RefAllHeadTrusteeshipState();
        case eMsg::eFreshTurn:  // there is one discard more
            if (IsTableInfoOpen()) OnTableInfoOpens();
            return;
        default:
            return;
    }
}

void RummyBtnsListener::EnableOnlyRunningBtns(bool enable) {
    auto& n = mView->mNodes;
    auto set = [this](const Ref<Node>& button, bool on) {
        // Nodes for which the view knows no button are left as they are.
        if (auto* b = mView->getButton(button.Get())) b->SetBtnState(on ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    };
    // A watcher has no hand to arrange, so sorting and grouping stay off for him even while a
    // round runs. Without a game nobody counts as a watcher.
    const bool canArrange = enable && !(IGameData::Get() && IGameData::Get()->isWatcher());
    set(n.Sort_tr, canArrange);
    set(n.Group_tr, canArrange);
    set(n.RecordBtn_tr, enable);
    set(n.BtnSwitchTable_tr, enable);
    // Changing the table is offered only outside private games, whether a round runs or not.
    if (n.BtnSwitchTable_tr)
        n.BtnSwitchTable_tr->SetActive(GameChoice::Get().ePrivateGameState == ePrivateGameState::NoPrivate);
    auto show = [enable](const Ref<Node>& button, const char* picture) {
        if (auto* image = button ? button->Get<Image>() : nullptr)
            image->SetSprite(enable ? picture : "ui_atlas/lobby/btn_grey");
    };
    show(n.Sort_tr, "ui_atlas/cards/btn_sort");
    show(n.Group_tr, "ui_atlas/cards/btn_group");
}

void RummyBtnsListener::HeadIconClick(PointerEvent&, Node* head) {
    const double now = Engine::Get().GetRealTime();
    // Refused taps don't move the stamp: of taps at 10.0, 10.3 and 10.6 the first and the third
    // count.
    if (now - mHeadClick <= kHeadGap) return;
    mHeadClick = now;
    const std::string roleId = mView->mGameHead()->GetRoleId(head);
    // A head without a role id is a free seat, and the subclass may decide what a tap on it does.
    if (roleId.empty()) return ClickEmptySeat();
    const auto* game = IGameData::Get();
    const auto player = game ? game->GetPlayerById(roleId) : nullptr;
    if (!player || !player->mGamePlayer) return;
    // Stored before the view opens, so the selection is already in place by then.
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(player->mGamePlayer->info());
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

void RummyBtnsListener::ClickEmptySeat() {
    UIManager::Instance()->OpenView("privat_friends_view");
}

void RummyBtnsListener::RemovePlayerClick(PointerEvent&, Node* button) {
    // The button sits directly under the head's root, and the root is what GetRoleId is asked
    // with, as in HeadIconClick. Moving the button deeper into the template would break this.
    const std::string roleId = mView->mGameHead()->GetRoleId(button->GetParent());
    if (roleId.empty()) return;
    gin::game::PrivateGameKick kick;
    kick.set_role_id(roleId);
    Ask(eMsgId::CMD_C2S_GAME_PRIVATE_GAME_KICK, kick);
    // Shown as soon as the request is made, without waiting for an answer.
    Tip("TIPS_PRIVATE_TABLE_7");
}

void RummyBtnsListener::StartBtnClick() {
    const int64_t table = GinEntryUtil::GetNowGameId();
    const auto* game = IGameData::Get();
    // Players who have left don't count: three records of which two have left make one player, and
    // nothing is sent. A table id of 0 stops it as well.
    if (!game || game->GetPlayerCount() < 2 || !table) return;
    LogInfo("开始游戏");
    gin::game::PrivateGameBegin begin;
    begin.set_game_id(table);
    Ask(eMsgId::CMD_C2S_GAME_PRIVATE_GAME_BEGIN, begin);
}

/// The server plays for who is away. The own seat says so across the hand, the others wear a sign.
void RummyBtnsListener::RefTrusteeshipState(std::string_view roleId, bool on) {
    if (RoleInfo::Instance()->isSelfId(roleId)) {
        ShowNode(mNodes.trusteeship_tr, on);
    } else if (auto* heads = mView->GetFunctionModel<GinHeadBase>()) {
        heads->SetRobotState(roleId, on);
    }
}

void RummyBtnsListener::RefAllHeadTrusteeshipState() {
    auto* game = IGameData::Get();
    if (!game) return;
    // Reads the states from the players' own records and not from a message, so the signs are
    // right again after players have come, gone or changed. Whoever has no record yet is skipped.
    for (auto& player : game->mWarpPlayers())
        if (player->mGamePlayer) RefTrusteeshipState(player->GetRoleId(), player->mGamePlayer->info().trusteeship());
}

}  // namespace cr
