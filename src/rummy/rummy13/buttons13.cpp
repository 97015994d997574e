#include "rummy/rummy13/buttons13.h"

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/message_box.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_outside.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/hand.h"
#include "rummy/table/head_control.h"
#include "rummy/table/tutorial.h"

namespace cr {
namespace {

constexpr double kHeadGap = .5;

void Tip(const char* key) {
    TipsMessage::Open(Localization::GetStr(key), 5);
}

template <class M>
void Ask(eMsgId id, const M& contract = {}) {
    Gin13Rummy::Instance()->SendNetMsg(id, contract);
}

void Leave() {
    gin::game::Quit quit;
    quit.set_quit(false);
    Ask(eMsgId::CMD_C2S_GAME_QUIT, quit);
    Gin13Rummy::Instance()->QuitGame();
}

/// Asked later, since a dialog can outlive its table.
void SwitchTable() {
    if (Gin13Rummy::mIsInGame()) Ask<gin::common::EmptyMessage>(eMsgId::CMD_C2S_GAME_SWITCH_TABLE);
}

RoleDisplayInfo Describe(const gin::common::PlayerInfo& player) {
    const bool isSelf = RoleInfo::Instance()->isSelfId(player.roleid());
    const auto& money = isSelf ? GameLobby::Instance()->GetPlayer() : player;
    RoleDisplayInfo shown;
    shown.roleId = player.roleid();
    shown.name = player.headinfo().name();
    shown.icon = player.headinfo().icon();
    shown.avator = player.headinfo().avator();
    shown.gold = money.gold();
    shown.gem = money.gem();
    shown.exp = player.exp();
    shown.winMax = player.winmax();
    shown.win = player.win();
    shown.lost = player.lost();
    shown.chat = player.chat();
    shown.root_time = player.room_time();
    shown.area = player.area() & 0x3f;
    shown.gender = player.area() >> 6 & 3;
    return shown;
}

}  // namespace

Gin13BtnsListener::Gin13BtnsListener()
    : GinBtnsListenerBase({eMsg::eGameViewCreate, eMsg::eGameDeclarCallBack, eMsg::eClickExitGame,
                           eMsg::eRefOlRewardBtnState, eMsg::eRefTrusteeshipState, eMsg::eNotifyGameBegin,
                           eMsg::ePlayCardStage}) {}

void Gin13BtnsListener::OnInit(game_view& view) {
    GinBtnsListenerBase::OnInit(view);
    if (view.mNodes.RecordBtn_tr) view.mNodes.RecordBtn_tr->SetActive(false);
    mHeadClick = Engine::Get().GetRealTime();
}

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
    GinBtnsListenerBase::RegistBtnEvent();
    auto& n = mView->mNodes;
    Bind(n.BtnSwitchTable_tr, {this, &Gin13BtnsListener::SwitchTableBtnClick});
    Bind(n.GinLock_tr, {this, &Gin13BtnsListener::GinLockClick});
    Bind(n.Sort_tr, {this, &Gin13BtnsListener::SortBtnClick});
    Bind(n.Group_tr, {this, &Gin13BtnsListener::GroupBtnClick});
    Bind(n.Start_tr, {this, &Gin13BtnsListener::StartBtnClick});
    Bind(n.selfDeclare_tr, [] { Gin13Rummy::Instance()->DeclareCard(-1); });
    Bind(n.helpBtn_tr, [] { UIManager::Instance()->OpenView("help_view", {0, 0}); });
    Bind(n.RecordBtn_tr, [] { Ask<gin::game::PreRoundHistory>(eMsgId::CMD_C2S_GAME_PRE_ROUND_HISTORY); });
    Bind(n.Invite_tr, [] {
        LogInfo("打开好友");
        UIManager::Instance()->OpenView("privat_friends_view");
    });
    Bind(n.trusteCancel_tr, [] {
        gin::game::C2SChangeTrusteeShip back;
        back.set_state(false);
        Ask(eMsgId::CMD_C2S_GAME_CHANGE_TRUSTEESHIP, back);
    });
    for (size_t place = 0; place < mView->mHeadInfo().size(); ++place) {
        auto& head = mView->mHeadInfo()[place];
        if (!head) continue;
        Bind(head->mRoot, [this, place] { HeadIconClick(place); });
        Bind(head->mDec, [this, place] { RemovePlayerClick(place); });
    }
}

void Gin13BtnsListener::OnMsg(eMsg id, const Extra& extra) {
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
            if (auto* change = extra.As<gin::game::S2CChangeTrusteeShip>())
                RefTrusteeshipState(change->roleid(), change->state());
            return;
        case eMsg::eNotifyGameBegin:
            return RefAllHeadTrusteeshipState();
        default:
            return;
    }
}

void Gin13BtnsListener::EnableOnlyRunningBtns(bool enable) {
    auto& n = mView->mNodes;
    auto set = [this](const Ref<Node>& button, bool on) {
        if (auto* b = mView->getButton(button.Get())) b->SetBtnState(on ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    };
    const bool canArrange = enable && !Gin13Rummy::Instance()->isWatcher();
    set(n.Sort_tr, canArrange);
    set(n.Group_tr, canArrange);
    set(n.RecordBtn_tr, enable);
    set(n.BtnSwitchTable_tr, enable);
    if (n.BtnSwitchTable_tr)
        n.BtnSwitchTable_tr->SetActive(GameLobby::Instance()->ePrivateGameState == ePrivateGameState::NoPrivate);
    auto show = [enable](const Ref<Node>& button, const char* picture) {
        if (auto* image = button ? button->Get<Image>() : nullptr)
            image->SetSprite(enable ? picture : "ui_atlas/lobby/btn_grey");
    };
    show(n.Sort_tr, "ui_atlas/cards/btn_sort");
    show(n.Group_tr, "ui_atlas/cards/btn_group");
}

void Gin13BtnsListener::OnTableInfoOpens() {
    Ask<gin::game::GetAllDropCard>(eMsgId::CMD_C2S_GAME_GET_ALL_DROP_CARD);
}

// --- Leaving

void Gin13BtnsListener::ExitGame() {
    auto* game = Gin13Rummy::Instance();
    const int points = game->GetExitLostPoint();
    if (!points) return Leave();
    auto* box = AndroidBackMessageBox::Instance();
    if (!box) return;
    box->SetData(Localization::GetStr("GV_11"),
                 Localization::Format(GetExitQuestion(), Amount(game->GetGoldFromPoint(points))),
                 Localization::GetStr("SHARED_18"), "",
                 [then = GetViewAfterExit()] {
                     if (!Gin13Rummy::mIsInGame()) return;
                     Leave();
                     if (!then.empty()) UIManager::Instance()->OpenView(then);
                 },
                 {});
}

void Gin13BtnsListener::SwitchTableBtnClick() {
    auto* game = Gin13Rummy::Instance();
    const int gold = game->GetGoldFromPoint(game->GetExitLostPoint());
    if (!gold) return SwitchTable();
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("GV_12"),
                                          Localization::Format("EXIT_tips_2", Amount(gold)), SwitchTable,
                                          Localization::GetStr("SHARED_9"));
}

// --- Players

void Gin13BtnsListener::HeadIconClick(size_t place) {
    const double now = Engine::Get().GetRealTime();
    if (now - mHeadClick <= kHeadGap) return;
    mHeadClick = now;
    const std::string& roleId = mView->mHeadInfo()[place]->mPlayerId;
    if (roleId.empty()) return ClickEmptySeat();
    const auto player = Gin13Rummy::Instance()->GetPlayerById(roleId);
    if (!player || !player->mGamePlayer) return;
    RoleDisplayInfo::GetSelected() = Describe(player->mGamePlayer->info());
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

void Gin13BtnsListener::ClickEmptySeat() {
    UIManager::Instance()->OpenView("privat_friends_view");
}

void Gin13BtnsListener::RemovePlayerClick(size_t place) {
    const std::string& roleId = mView->mHeadInfo()[place]->mPlayerId;
    if (roleId.empty()) return;
    gin::game::PrivateGameKick kick;
    kick.set_role_id(roleId);
    Ask(eMsgId::CMD_C2S_GAME_PRIVATE_GAME_KICK, kick);
    Tip("TIPS_PRIVATE_TABLE_7");
}

void Gin13BtnsListener::StartBtnClick() {
    int seated = 0;
    for (auto& player : Gin13Rummy::Instance()->mWarpPlayers())
        seated += player->mActionState() != ePlayerActionState::eLeaveTable;
    if (seated < 2 || !GinEntryUtil::mMatchInfo) return;
    LogInfo("开始游戏");
    gin::game::PrivateGameBegin begin;
    begin.set_game_id(GinEntryUtil::mMatchInfo->gameid());
    Ask(eMsgId::CMD_C2S_GAME_PRIVATE_GAME_BEGIN, begin);
}

/// The server plays for who is away. The own seat says so across the hand, the others wear a sign.
void Gin13BtnsListener::RefTrusteeshipState(std::string_view roleId, bool on) {
    if (RoleInfo::Instance()->isSelfId(roleId)) {
        if (mView->mNodes.trusteeship_tr) mView->mNodes.trusteeship_tr->SetActive(on);
    } else if (auto* heads = mView->GetFunctionModel<GinHeadBase>()) {
        heads->SetRobotState(roleId, on);
    }
}

void Gin13BtnsListener::RefAllHeadTrusteeshipState() {
    auto* game = Gin13Rummy::Instance();
    for (auto& player : game->mWarpPlayers())
        RefTrusteeshipState(player->GetRoleId(), game->GetPlayerIsTrusteeship(player->GetRoleId()));
}

// --- The hand

void Gin13BtnsListener::GinLockClick() {
    if (!Tutorial::MayClick()) return;
    Gin13Rummy::Instance()->DeclareCard(Gin13Rummy::Instance()->mGroups().DeclareDiscardCard());
    Tutorial::TriggerTutorial();
}

/// The melds first, as they lie; then what is left over, by value.
void Gin13BtnsListener::SortBtnClick() {
    auto* game = Gin13Rummy::Instance();
    if (!Tutorial::MayClick() || game->mCards().empty()) return;
    CardList cards, others;
    for (auto& group : game->mGroups().GetGroups()) {
        CardList& to = group.isValid() ? cards : others;
        to.insert(to.end(), group.mPokes.begin(), group.mPokes.end());
    }
    std::ranges::stable_sort(others, {}, &GinVodiData::mValueNoStack);
    cards.insert(cards.end(), others.begin(), others.end());
    game->SetCards(cards);
    Tutorial::TriggerTutorial();
}

void Gin13BtnsListener::GroupBtnClick() {
    auto* hand = CardOperatorManager::Instance();
    const CardList selected = hand->GetSelectedCardDataList();
    if (!Tutorial::MayClick() || selected.empty()) return;
    auto* game = Gin13Rummy::Instance();
    bool isInvalid = false;
    CardList cards = game->mRules().GroupCalc(selected, isInvalid);
    if (isInvalid) {
        hand->ClearSelectedList();
        Tip("TIPS_PJ_010");
    } else {
        for (auto& card : game->mCards())
            if (std::ranges::find(selected, card) == selected.end()) cards.push_back(card);
        game->SetCards(cards);
    }
    Tutorial::TriggerTutorial();
}

// --- Pool and tournament

void ginPoolBtnListner::EnableOnlyRunningBtns(bool enable) {
    Gin13BtnsListener::EnableOnlyRunningBtns(enable);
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
    for (auto* hidden : {&n.BtnSwitchTable_tr, &n.Head1_tr, &n.Head2_tr, &n.Head4_tr, &n.Head5_tr})
        if (*hidden) (*hidden)->SetActive(false);
    if (n.Drop_tr && n.rightTopBtn_tr) {
        n.Drop_tr->SetParent(n.rightTopBtn_tr.Get(), false);
        n.Drop_tr->SetAsFirst();
    }
}

void ginPRIXBtnListner::RefOlRewardsState() {
    if (mView->mNodes.Ol_rewards_tr) mView->mNodes.Ol_rewards_tr->SetActive(false);
}

}  // namespace cr
