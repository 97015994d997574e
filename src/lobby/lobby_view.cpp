#include "lobby/lobby_view.h"

#include "boot/avator.h"
#include "contracts/game_betting.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/renderer.h"
#include "engine/template.h"
#include "engine/when_resized.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/lobby_item.h"
#include "lobby/lobby_row.h"
#include "lobby/people.h"
#include "lobby/private_invites.h"
#include "lobby/rewards.h"
#include "lobby/role_info.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"

namespace cr {

using enum PlayMethodType;

static const ViewPaths kPaths(
    "prefab/ui/lobby_view_v2",
    {"AlphaEvent_tr/buychip_tr",
     "AlphaEvent_tr/winning_tr",
     "AlphaEvent_tr/HeadInfo/name_txt",
     "AlphaEvent_tr/HeadInfo/net_img",
     "AlphaEvent_tr/HeadInfo/headCoin/headCoinLabel_txt",
     "AlphaEvent_tr/HeadInfo/headGem/headGemLabel_txt",
     "AlphaEvent_tr/HeadInfo/headMask/headImage_img",
     "AlphaEvent_tr/HeadInfo/head_image_frame_lobby/roleInfoRedPoint_tr",
     "AlphaEvent_tr/HeadInfo/headLv/headLv_txt",
     "AlphaEvent_tr/ItemsContainer_tr/lobbyItem_tr/icon",
     "AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/Viewport/Content_tr",
     "AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnPrivateTable_tr/surTime",
     "AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnFreeGold_tr",
     "AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnTournament_tr/signUpGame_txt",
     "AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnFootball_tr/Football_tr",
     "AlphaEvent_tr/menuNode/btnFriends_tr/friendRedPoint_tr",
     "AlphaEvent_tr/menuNode/btnMail_tr/mailRedPoint_tr",
     "AlphaEvent_tr/menuNode/btnHelp_tr",
     "AlphaEvent_tr/menuNode/btnSetting_tr",
     "AlphaEvent_tr/lobbyChat_tr/unread_txt",
     "AlphaEvent_tr/rewardFromAds_tr/readyNode",
     "AlphaEvent_tr/rewardFromAds_tr/notReadyNode/timeLabel"});

static constexpr PlayMethodType mShowItems_[] = {
    Play_13, Play_RedBlackFight, Play_MalayRy_4, Play_TeenPatti, Play_Gin, WinningGoalTournament, Play_Texas,
};
static constexpr eMsg _locaMsg[] = {
    eMsg::eRefreshLobbyChat,
    eMsg::eLobbyChatIconShow,
    eMsg::eRefreshHeadInfo,
    eMsg::eRefDailyPrixInfo,
    eMsg::eUpdateLobbyRewardsFromAds,
    eMsg::eAdLoadDown,
    eMsg::eFreshRedPoint,
    eMsg::eRefreshLobbyMailFunctionRedPoint,
    eMsg::eLobbyFreshGoldToGemCool,
    eMsg::eUpdateFriendRedPoint,
};

static constexpr float kFade = .5f;

// --- Its life

/// It moves with the window and with the language.
static void FindInbox(Node* lobby) {
    Engine::Get().GetLayout().Settle(lobby);
    lobby_view_v2::inboxPosition = lobby->Find("AlphaEvent_tr/menuNode/btnMail_tr")->GetPosition();
}

void lobby_view_v2::OnCreate() {
    UIBase::OnCreate();
    Node* n = GetNode();
    n->Add<WhenResized>([n] { FindInbox(n); });
    GoalTournamentMethod();
    InitLobbyItems();
    BindButtons();
    for (eMsg id : _locaMsg) MsgMgr::Instance()->Regist(id, this);

    auto* lobby = GameLobby::Instance();
    if (std::exchange(mFirstOpen, false) && lobby->GetPlayer().annexs().sendtype())
        lobby->OnceHasPlayed("sevenDays", [] {
            // It may have been taken meanwhile, and the answer lost.
            if (GameLobby::Instance()->GetPlayer().annexs().sendtype())
                StackUIManager::Instance()->AddUi("sevenDayDaily_view");
        });
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_LUCKY_SPIN_DATA, gin::common::EmptyMessage());
    InitDailyPrix();
    for (const Action& action : std::exchange(lobby->onOpenAction, {})) action();
    MsgMgr::Instance()->SendMsg(0, eMsg::eLobbyCreate);
}

void lobby_view_v2::OnShow(const Args& args) {
    UIBase::OnShow(args);
    auto* lobby = GameLobby::Instance();
    lobby->mIsInLobby = true;
    ShowTableScene(false);
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eLobbyMusic);
    UpdateHeadInfo();
    RefreshRewardFromAdState();
    RefUnread();
    RefreshGoldToGemDoor();
    DisplayAni();
    RefreshMailRedPoint();
    FadeChat(1);
    RefreshRedPoints();
    InitStr();
    FindInbox(GetNode());

    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL,
                                     {this, &lobby_view_v2::WinningGoalsPoint});
    gin::game::WinningGoalsLabel goals;
    goals.set_label("");
    goals.set_roleid(RoleInfo::Instance()->mSelfId());
    lobby->SendNetMsg(eMsgId::CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL, goals);
    gin::role::RoomChipControlReq stakes;
    stakes.set_gametype(static_cast<int>(Play_13PRIX));
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROOM_CHIPS_CONTROL, stakes);
    MsgMgr::Instance()->SendMsg(0, eMsg::eLobbyViewShow);
}

void lobby_view_v2::OnHide() {
    UIBase::OnHide();
    if (GameLobby::Exists()) GameLobby::Instance()->mIsInLobby = false;
    _uiShowAni.Kill();
    GetNode()->Find("AlphaEvent_tr")->GetOrAdd<OpacityGroup>()->SetAlpha(0);
    ShowTableScene(true);
}

void lobby_view_v2::OnRelease() {
    UIBase::OnRelease();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL,
                                       {this, &lobby_view_v2::WinningGoalsPoint});
    for (eMsg id : _locaMsg) MsgMgr::Instance()->UnRegist(id, this);
    RewardsFromAdsDispear();
    if (PrivateInvites::Exists()) PrivateInvites::Instance()->PrivateRoomClear();  // their tables will be gone
    for (auto& [key, action] : mUiClose) try {
            action();
        } catch (const std::exception& e) {
            WriteLog(eLogLevel::eException, fmt::format("{}", e.what()));
        }
}

void lobby_view_v2::OnUpdate() {
    ShowQuality();
    FreshCoolTime();
    mulOneTime += Engine::Get().GetDeltaTime();
    if (mulOneTime < 1) return;
    mulOneTime = 0;
    ShowDailyPrixTime();
}

bool lobby_view_v2::HandleMsg(int, eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eRefreshHeadInfo:
            return UpdateHeadInfo(), false;
        case eMsg::eRefDailyPrixInfo:
            return InitDailyPrix(), false;
        case eMsg::eRefreshLobbyChat:
            return RefUnread(), false;
        case eMsg::eAdLoadDown:
            return RefreshRewardFromAdState(), false;
        case eMsg::eFreshRedPoint:
            return RefreshRedPoints(), false;
        case eMsg::eRefreshLobbyMailFunctionRedPoint:
            return RefreshMailRedPoint(), true;
        case eMsg::eUpdateFriendRedPoint:
            return UpdateBlessRedPoint(extra.Flag()), false;
        case eMsg::eUpdateLobbyRewardsFromAds:
            return RefreshRewardFromAdState(), true;
        case eMsg::eLobbyChatIconShow:
            return FadeChat(1), true;
        case eMsg::eLobbyFreshGoldToGemCool:
            return RefreshGoldToGemDoor(), true;
        default:
            return true;
    }
}

/// The lobby stands in front of it.
void lobby_view_v2::ShowTableScene(bool on) {
    for (const char* part : {"sceen", "Table_Proxy"})
        if (Node* n = Node::FindInScene(part)) n->SetActive(on);
}

void lobby_view_v2::DisplayAni() {
    auto* all = GetNode()->Find("AlphaEvent_tr")->GetOrAdd<OpacityGroup>();
    _uiShowAni.Kill();
    all->SetAlpha(0);
    _uiShowAni = FadeTo(all, 1, kFade);
}

void lobby_view_v2::RenderLobbyBackgound() {
    lobbyBackground = Engine::Get().GetRenderer().CaptureBlurred();
}

void lobby_view_v2::FadeChat(float alpha) {
    _gobalChatIconAni.Kill();
    _gobalChatIconAni = FadeTo(GetNode()->Find("AlphaEvent_tr/lobbyChat_tr")->GetOrAdd<OpacityGroup>(), alpha, kFade);
}

void lobby_view_v2::ShowQuality() {
    const auto now = GameLobby::Instance()->GetQuality();
    if (std::exchange(mQuality, static_cast<int>(now)) == static_cast<int>(now)) return;
    auto* net = GetNode()->Find<Image>("AlphaEvent_tr/HeadInfo/net_img");
    net->GetNode()->SetActive(now > eNetQuality::eNormal);
    net->SetSprite(fmt::format("ui_atlas/cards/copy00_wifi{}", static_cast<int>(now) + 1));
}

// --- The games, and the ways to everything else

/// The usual ones in their order, then whatever else is here.
static std::vector<PlayMethodType> GetShownGames() {
    std::vector<PlayMethodType> games;
    for (PlayMethodType type : mShowItems_)
        if (type == WinningGoalTournament || GinEntryUtil::IsHere(type)) games.push_back(type);
    for (PlayMethodType type : GinEntryUtil::GetGames())
        if (!GinEntryUtil::GetSign(type)->tile.empty() && std::ranges::count(mShowItems_, type) == 0)
            games.push_back(type);
    return games;
}

void lobby_view_v2::InitLobbyItems() {
    Node* items = GetNode()->Find("AlphaEvent_tr/ItemsContainer_tr");
    Node* row = items->Find("lobbyItemScrollRect_tr/Viewport/Content_tr");
    row->Add<LobbyRow>();
    int order = 0;
    for (PlayMethodType type : GetShownGames()) {
        Node* tile = items->Find("lobbyItem_tr")->Clone(items);
        const auto click = mItemClick_.find(type);
        lobbyItem_1::Get(tile)->InitData(order++, type, row, click == mItemClick_.end() ? Action() : click->second);
        if (auto init = mItemInit_.find(type); init != mItemInit_.end()) init->second(tile);
    }
}

void lobby_view_v2::BindButtons() {
    Node* all = GetNode()->Find("AlphaEvent_tr");
    auto bind = [all](const std::string& path, Action click) {
        return ButtonWarp::Get(all->Find(path), 2)->SetClickFunc([click = std::move(click)] { click(); });
    };
    auto open = [&](const std::string& path, const char* view) {
        bind(path, [view] { UIManager::Instance()->OpenView(view); });
    };
    const std::string board = "ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/";
    open("buychip_tr", "store_view");
    bind("HeadInfo/headCoin", [] { UIManager::Instance()->OpenView("store_view", {0}); });  // at its gold
    bind("HeadInfo/headGem", [] { UIManager::Instance()->OpenView("store_view", {1}); });
    open("winning_tr", "winning_goals_view");
    open("rewardFromAds_tr", "rewardsFromAds_view");
    open("menuNode/btnFriends_tr", "friends_view");
    open("menuNode/btnMail_tr", "mail_view");
    open("menuNode/btnHelp_tr", "help_view");
    open("menuNode/btnSetting_tr", "setting_view");
    open(board + "btnFreeGold_tr", "allActive_view");
    open(board + "btnFootball_tr", "winning_goals_view");
    bind("HeadInfo/headMask/headImage_img", {this, &lobby_view_v2::OnClickHeadInfo});
    bind("lobbyChat_tr", {this, &lobby_view_v2::OnClickGlobalChat});
    bind(board + "btnPrivateTable_tr", {this, &lobby_view_v2::OnClickPlayPrivateGame});
    tournament = bind(board + "btnTournament_tr", {this, &lobby_view_v2::OnClickSignUpGame});
}

void lobby_view_v2::OnClickHeadInfo() {
    if (Node::FindInScene("UGUI/Root/roleinfo_view_v2")) return;  // a second tap
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

void lobby_view_v2::OnClickGlobalChat() {
    RoomHooks::Get().people.OpenChat([self = Ref(this)] {
        if (UIManager::Instance()->OpenView("globalChat_view", {true}) && self) self->FadeChat(0);
    });
}

// --- The player, and what is new

void lobby_view_v2::UpdateHeadInfo() {
    const auto& player = GameLobby::Instance()->GetPlayer();
    if (player.roleid().empty()) return;
    const auto& head = player.headinfo();
    Node* at = GetNode()->Find("AlphaEvent_tr/HeadInfo");
    ShowAside(at, "name_txt", GameLobby::ShowpPlayerName(head.name(), false));
    ShowText(at, "headCoin/headCoinLabel_txt", Amount(player.gold()));
    ShowText(at, "headGem/headGemLabel_txt", Amount(player.gem()));
    ShowText(at, "headLv/headLv_txt", std::to_string(LevelFormula::TranslateExp2Lv(player.exp())));
    AvatorSetUtil::Instance()->SetImage(at->Find<Image>("headMask/headImage_img"), head.icon(), head.avator(), true);
}

void lobby_view_v2::RefreshMailRedPoint() {
    ShowPart(
        GetNode(), "AlphaEvent_tr/menuNode/btnMail_tr/mailRedPoint_tr",
        std::ranges::any_of(People::Get().collectCoinsList, [&](auto& m) { return People::Get().CanBeCollected(*m); }));
}

void lobby_view_v2::RefreshRedPoints() {
    ShowPart(GetNode(), "AlphaEvent_tr/HeadInfo/head_image_frame_lobby/roleInfoRedPoint_tr",
             Rewards::Get().GetRedPointShow(eRedPointEnum::eSeasonRewards));
    UpdateBlessRedPoint(People::Get().blessRedPoint());
}

void lobby_view_v2::UpdateBlessRedPoint(bool on) {
    ShowPart(GetNode(), "AlphaEvent_tr/menuNode/btnFriends_tr/friendRedPoint_tr", on);
}

void lobby_view_v2::RefUnread() {
    const int unread = People::Get().unread;
    ShowPart(GetNode(), "AlphaEvent_tr/lobbyChat_tr/unread_txt", unread != 0);
    if (unread) ShowText(GetNode(), "AlphaEvent_tr/lobbyChat_tr/unread_txt", Localization::Format("LOBBY_14", unread));
}

}  // namespace cr
