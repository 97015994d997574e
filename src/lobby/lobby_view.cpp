/*
 * Builds the lobby screen, fills it from shared state and takes it down again. Creation finds the
 * nodes, lays out the game tiles, binds the buttons and subscribes to the message bus. Each
 * showing then redraws the player, the counters and the red points and asks the server for fresh
 * data. From then on HandleMsg turns a bus message into the refresh for that part, while OnUpdate
 * drives what runs down with time. Player data comes from GameLobby, and mail, friends and unread
 * counts from People. Subscriptions last from creation to release, so messages can arrive while
 * the screen is hidden.
 */
#include "lobby/lobby_view.h"

#include "boot/avator.h"
#include "contracts/game_betting.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/renderer.h"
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

// Each path starts below the view's own node and is tied to the member that receives what is found
// there. Renaming or moving a node in the layout means changing its path here too. The member's
// type matters as well: a Ref<Text> needs a text at that path, a Ref<Node> just the node.
const ViewNodes<lobby_view_v2::Nodes> lobby_view_v2::kNodes(
    "lobby_view_v2",
    {{"AlphaEvent_tr", &Nodes::all},
     {"AlphaEvent_tr/HeadInfo/name_txt", &Nodes::name},
     {"AlphaEvent_tr/HeadInfo/headMask/headImage_img", &Nodes::head},
     {"AlphaEvent_tr/HeadInfo/head_image_frame_lobby/roleInfoRedPoint_tr", &Nodes::headPoint},
     {"AlphaEvent_tr/HeadInfo/headLv/headLv_txt", &Nodes::level},
     {"AlphaEvent_tr/HeadInfo/headCoin", &Nodes::goldPlace},
     {"AlphaEvent_tr/HeadInfo/headCoin/headCoinLabel_txt", &Nodes::gold},
     {"AlphaEvent_tr/HeadInfo/headGem", &Nodes::gemPlace},
     {"AlphaEvent_tr/HeadInfo/headGem/headGemLabel_txt", &Nodes::gems},
     {"AlphaEvent_tr/buychip_tr", &Nodes::store},
     {"AlphaEvent_tr/winning_tr", &Nodes::matches},
     {"AlphaEvent_tr/rewardFromAds_tr", &Nodes::videos},
     {"AlphaEvent_tr/rewardFromAds_tr/readyNode", &Nodes::videoReady},
     {"AlphaEvent_tr/rewardFromAds_tr/notReadyNode", &Nodes::videoWaits},
     {"AlphaEvent_tr/rewardFromAds_tr/notReadyNode/timeLabel", &Nodes::videoTime},
     {"AlphaEvent_tr/menuNode/btnFriends_tr", &Nodes::friends},
     {"AlphaEvent_tr/menuNode/btnFriends_tr/friendRedPoint_tr", &Nodes::friendsPoint},
     {"AlphaEvent_tr/menuNode/btnMail_tr", &Nodes::mail},
     {"AlphaEvent_tr/menuNode/btnMail_tr/mailRedPoint_tr", &Nodes::mailPoint},
     {"AlphaEvent_tr/menuNode/btnHelp_tr", &Nodes::help},
     {"AlphaEvent_tr/menuNode/btnSetting_tr", &Nodes::settings},
     {"AlphaEvent_tr/lobbyChat_tr", &Nodes::chat},
     {"AlphaEvent_tr/lobbyChat_tr/unread_img", &Nodes::unreadBadge},
     {"AlphaEvent_tr/lobbyChat_tr/unread_txt", &Nodes::unread},
     {"AlphaEvent_tr/ItemsContainer_tr", &Nodes::games},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItem_tr", &Nodes::tile},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/Viewport/Content_tr", &Nodes::tiles},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnFreeGold_tr", &Nodes::rewards},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnPrivateTable_tr", &Nodes::gemsForGold},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnPrivateTable_tr/surTime",
      &Nodes::gemsForGoldTime},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnTournament_tr", &Nodes::tournament},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnTournament_tr/name_txt",
      &Nodes::tournamentName},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnTournament_tr/signUpGame_txt",
      &Nodes::tournamentTime},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnTournament_tr/prize_tr",
      &Nodes::tournamentPrize},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnFootball_tr", &Nodes::football},
     {"AlphaEvent_tr/ItemsContainer_tr/lobbyItemScrollRect_tr/billboard/btnFootball_tr/Football_tr",
      &Nodes::footballPoint}});

using enum PlayMethodType;

// The order here is the order of the tiles. Games missing from this list can still appear, but
// behind these; see GetShownGames.
static constexpr PlayMethodType mShowItems_[] = {
    Play_13, Play_RedBlackFight, Play_MalayRy_4, Play_TeenPatti, Play_Gin, WinningGoalTournament, Play_Texas,
};
// OnCreate and OnRelease both walk this list, which keeps subscribing and unsubscribing in step. A
// new message needs an entry here and a case in HandleMsg; with the entry alone it falls through
// to the default and refreshes nothing.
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

// Shared by the whole screen and the chat button, so that both fades begun in OnShow take equally
// long.
static constexpr float kFade = .5f;

// --- Its life

/// It moves with the window and with the language.
void lobby_view_v2::FindInbox() {
    // The layout is settled first, because a position read before that could still be the one from
    // the old window size or text.
    Engine::Get().GetLayout().Settle(GetNode());
    inboxPosition = mNodes.mail->GetPosition();
}

// The order matters: mNodes must be filled before the steps that use it, and GoalTournamentMethod
// runs before InitLobbyItems, which looks up mItemInit_ and mItemClick_ once per tile. An entry
// put into those maps later does not reach tiles already made.
void lobby_view_v2::OnCreate() {
    UIBase::OnCreate();
    mNodes = kNodes.Find(GetNode());
    GetNode()->Add<WhenResized>([this] { FindInbox(); });
    GoalTournamentMethod();
    InitLobbyItems();
    BindButtons();
    for (eMsg id : _locaMsg) MsgMgr::Instance()->Regist(id, this);

    auto* lobby = GameLobby::Instance();
    // The exchange stands first in the condition, so the flag is cleared even when sendtype() says
    // no. The flag is static, so a lobby created again in the same run does not ask again.
    if (std::exchange(mFirstOpen, false) && lobby->GetPlayer().annexs().sendtype())
        StackUIManager::Instance()->AddUi("sevenDayDaily_view");
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_LUCKY_SPIN_DATA, gin::common::EmptyMessage());
    InitDailyPrix();
    // The list is emptied before its actions run. An action that queues another one therefore does
    // not disturb this loop; the new one waits until the lobby is next created.
    for (const Action& action : std::exchange(lobby->onOpenAction, {})) action();
    Tell(eMsg::eLobbyCreate);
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
    FindInbox();

    // The handler is in place before the request below goes out, so the answer finds it.
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL,
                                     {this, &lobby_view_v2::WinningGoalsPoint});
    gin::game::WinningGoalsLabel goals;
    goals.set_label("");
    goals.set_roleid(RoleInfo::Instance()->mSelfId());
    lobby->SendNetMsg(eMsgId::CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL, goals);
    gin::role::RoomChipControlReq stakes;
    // The game travels as its enum number, here 100, so the values in PlayMethodType must not be
    // renumbered.
    stakes.set_gametype(static_cast<int>(Play_13PRIX));
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROOM_CHIPS_CONTROL, stakes);
    Tell(eMsg::eLobbyViewShow);
}

void lobby_view_v2::OnHide() {
    UIBase::OnHide();
    // The screen may be hidden while the program is closing and GameLobby is already gone, hence
    // the question before Instance().
    if (GameLobby::Exists()) GameLobby::Instance()->mIsInLobby = false;
    // The fade is stopped before the alpha is set to 0; a fade still running would raise it again.
    _uiShowAni.Kill();
    mNodes.all->GetOrAdd<OpacityGroup>()->SetAlpha(0);
    ShowTableScene(true);
}

void lobby_view_v2::OnRelease() {
    UIBase::OnRelease();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL,
                                       {this, &lobby_view_v2::WinningGoalsPoint});
    // Message handling needs this object alive, so it leaves the bus here with the same list it
    // joined with.
    for (eMsg id : _locaMsg) MsgMgr::Instance()->UnRegist(id, this);
    RewardsFromAdsDispear();
    if (PrivateInvites::Exists()) PrivateInvites::Instance()->PrivateRoomClear();  // their tables will be gone
    // The actions run in ascending order of their keys. The try sits inside the loop, so one that
    // throws a std::exception is logged and the others still get their turn.
    for (auto& [key, action] : mUiClose) try {
            action();
        } catch (const std::exception& e) {
            WriteLog(eLogLevel::eException, fmt::format("{}", e.what()));
        }
}

// The cooldown is refreshed each frame, the tournament's time about once a second. With frames of
// 0.4 the sum goes 0.4, 0.8, 1.2; at 1.2 the text is redrawn and the sum returns to 0. The extra
// 0.2 is dropped, so mulOneTime paces the redraw and is no clock.
void lobby_view_v2::OnUpdate() {
    FreshCoolTime();
    mulOneTime += Engine::Get().GetDeltaTime();
    if (mulOneTime < 1) return;
    mulOneTime = 0;
    ShowDailyPrixTime();
}

// Each case runs its refresh and then returns the value after the comma. That value differs
// between cases, so keep it when changing what a case calls.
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
            // The new state comes inside the message here, whereas RefreshRedPoints asks People
            // for it.
            return UpdateBlessRedPoint(Read<eMsg::eUpdateFriendRedPoint>(extra)), false;
        case eMsg::eUpdateLobbyRewardsFromAds:
            return RefreshRewardFromAdState(), true;
        case eMsg::eLobbyChatIconShow:
            // Brings the chat button back after OnClickGlobalChat has faded it out.
            return FadeChat(1), true;
        case eMsg::eLobbyFreshGoldToGemCool:
            return RefreshGoldToGemDoor(), true;
        default:
            return true;
    }
}

/// The lobby stands in front of it.
void lobby_view_v2::ShowTableScene(bool on) {
    // The parts are looked up by name on each call, and one that is not in the scene is skipped.
    for (const char* part : {"sceen", "Table_Proxy"})
        if (Node* n = Node::FindInScene(part)) n->SetActive(on);
}

// Starting from 0 after killing the old fade makes this repeatable: a call in the middle of a fade
// begins it afresh.
void lobby_view_v2::DisplayAni() {
    auto* all = mNodes.all->GetOrAdd<OpacityGroup>();
    _uiShowAni.Kill();
    all->SetAlpha(0);
    _uiShowAni = FadeTo(all, 1, kFade);
}

void lobby_view_v2::RenderLobbyBackgound() {
    // The picture shows the screen at the moment of this call and is static, so it outlives the
    // view and stays until the next call replaces it.
    lobbyBackground = Engine::Get().GetRenderer().CaptureBlurred();
}

void lobby_view_v2::FadeChat(float alpha) {
    // Without this, a fade out and a fade in could run together and pull the alpha both ways.
    _gobalChatIconAni.Kill();
    _gobalChatIconAni = FadeTo(mNodes.chat->GetOrAdd<OpacityGroup>(), alpha, kFade);
}

// --- The games, and the ways to everything else

/// The usual ones in their order, then whatever else is here.
static std::vector<PlayMethodType> GetShownGames() {
    std::vector<PlayMethodType> games;
    // The goal tournament is not asked for through IsHere, so it has its place whatever games are
    // present.
    for (PlayMethodType type : mShowItems_)
        if (type == WinningGoalTournament || GinEntryUtil::IsHere(type)) games.push_back(type);
    // Adds games that have a tile of their own and are not in the list above. Play_Rummy500, if
    // present with a tile, lands behind the listed ones; Play_Gin is counted once in mShowItems_
    // and so is not added twice.
    for (PlayMethodType type : GinEntryUtil::GetGames())
        if (!GinEntryUtil::GetSign(type)->tile.empty() && std::ranges::count(mShowItems_, type) == 0)
            games.push_back(type);
    return games;
}

// Tiles are numbered from 0 without gaps, because games that are not shown never reach this loop.
// A game without an entry in mItemClick_ passes an empty Action. The extra step from mItemInit_
// runs after InitData, so it can change what that has set up.
void lobby_view_v2::InitLobbyItems() {
    Node* row = mNodes.tiles.Get();
    row->Add<LobbyRow>();
    int order = 0;
    for (PlayMethodType type : GetShownGames()) {
        Node* tile = mNodes.tile->Clone(mNodes.games.Get());
        const auto click = mItemClick_.find(type);
        lobbyItem_1::Get(tile)->InitData(order++, type, row, click == mItemClick_.end() ? Action() : click->second);
        if (auto init = mItemInit_.find(type); init != mItemInit_.end()) init->second(tile);
    }
}

void lobby_view_v2::BindButtons() {
    auto bind = [](const Ref<Node>& button, Action click) {
        return ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
    };
    auto open = [&](const Ref<Node>& button, const char* view) {
        // Just the pointer is kept for later clicks, so view must be a string literal or something
        // else that lives as long.
        bind(button, [view] { UIManager::Instance()->OpenView(view); });
    };
    open(mNodes.store, "store_view");
    bind(mNodes.goldPlace, [] { UIManager::Instance()->OpenView("store_view", {0}); });  // at its gold
    bind(mNodes.gemPlace, [] { UIManager::Instance()->OpenView("store_view", {1}); });
    open(mNodes.matches, "winning_goals_view");
    open(mNodes.videos, "rewardsFromAds_view");
    open(mNodes.friends, "friends_view");
    open(mNodes.mail, "mail_view");
    open(mNodes.help, "help_view");
    open(mNodes.settings, "setting_view");
    open(mNodes.rewards, "allActive_view");
    open(mNodes.football, "winning_goals_view");
    bind(mNodes.head->GetNode(), {this, &lobby_view_v2::OnClickHeadInfo});
    bind(mNodes.chat, {this, &lobby_view_v2::OnClickGlobalChat});
    bind(mNodes.gemsForGold, {this, &lobby_view_v2::OnClickPlayPrivateGame});
    // This wrapper is kept in a member, so that the button can still be reached after binding.
    tournament = bind(mNodes.tournament, {this, &lobby_view_v2::OnClickSignUpGame});
}

void lobby_view_v2::OnClickHeadInfo() {
    if (Node::FindInScene("UGUI/Root/roleinfo_view_v2")) return;  // a second tap
    // The choice is made before the view opens, so the view finds the player's own data already
    // selected.
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

void lobby_view_v2::OnClickGlobalChat() {
    // The callback may run later, when this view could be gone, so self is tested before use. The
    // button fades out only if the chat view really opened; otherwise it stays visible for another
    // try.
    RoomHooks::Get().people.OpenChat([self = Ref(this)] {
        if (UIManager::Instance()->OpenView("globalChat_view", {true}) && self) self->FadeChat(0);
    });
}

// --- The player, and what is new

void lobby_view_v2::UpdateHeadInfo() {
    const auto& player = GameLobby::Instance()->GetPlayer();
    // Until the player's data has an id, the head keeps what it showed before.
    if (player.roleid().empty()) return;
    const auto& head = player.headinfo();
    ShowAside(mNodes.name, GameLobby::ShowpPlayerName(head.name(), false));
    ShowText(mNodes.gold, Amount(player.gold()));
    ShowText(mNodes.gems, Amount(player.gem()));
    // The level is worked out from the experience each time, so no separate level has to be kept
    // in step.
    ShowText(mNodes.level, std::to_string(LevelFormula::TranslateExp2Lv(player.exp())));
    AvatorSetUtil::Instance()->SetImage(mNodes.head.Get(), head.icon(), head.avator(), true);
}

void lobby_view_v2::RefreshMailRedPoint() {
    // One collectable mail is enough to show the point; an empty list hides it.
    ShowNode(mNodes.mailPoint, std::ranges::any_of(People::Get().collectCoinsList,
                                                   [&](auto& m) { return People::Get().CanBeCollected(*m); }));
}

void lobby_view_v2::RefreshRedPoints() {
    ShowNode(mNodes.headPoint, Rewards::Get().GetRedPointShow(eRedPointEnum::eSeasonRewards));
    UpdateBlessRedPoint(People::Get().blessRedPoint());
}

void lobby_view_v2::UpdateBlessRedPoint(bool on) {
    ShowNode(mNodes.friendsPoint, on);
}

// With 3 unread, the badge and the text appear and LOBBY_14 is filled with 3. With 0 both are
// hidden and the old text is left as it was, unseen.
void lobby_view_v2::RefUnread() {
    const int unread = People::Get().unread;
    ShowNode(mNodes.unreadBadge, unread != 0);
    mNodes.unread->GetNode()->SetActive(unread != 0);
    if (unread) ShowText(mNodes.unread, Localization::Format("LOBBY_14", unread));
}

}  // namespace cr
