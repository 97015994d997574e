/*
 * Lets the player invite others to a private table, and shows the prompt for a stranger's friend
 * request. The page has two tabs over mPeople: friends are copied from the lobby's list at once,
 * other players come with the server's answer. ShowRow decides for both who can be invited, from
 * presence, seats and mInvited, so a change in one of these has to be followed by a refresh. The
 * prompt is independent of the page. It holds the stranger's role until the first answer and then
 * slides away.
 */
#include "social/privat_friends_view.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "lobby/private_room.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

constexpr Vec2 kGuestsAway{0, -760};
// HandleMsg names the first two and takes whatever else arrives as a change of friends, so a
// message added here needs its own branch there.
constexpr eMsg kGuestsBus[] = {eMsg::ePlayerInto, eMsg::eFreshPlayer, eMsg::eRefreshLobbyFriendFunctionRedPoint};

struct PromptNodes {
    Node *moving, *banner;
    Image* head;
    Text* words;
    Node *accept, *refuse, *block;
};
const ViewNodes<PromptNodes> kPrompt("friendAddTips", {{"transNode", &PromptNodes::moving},
                                                       {"transNode/bg_img", &PromptNodes::banner},
                                                       {"transNode/bg_img/headImage", &PromptNodes::head},
                                                       {"transNode/bg_img/content_txt", &PromptNodes::words},
                                                       {"transNode/bg_img/btnYes", &PromptNodes::accept},
                                                       {"transNode/bg_img/btnNo", &PromptNodes::refuse},
                                                       {"transNode/bg_img/btnBlock", &PromptNodes::block}});

}  // namespace

// The arrays are indexed by ePage, so the three lists of names must all have the players first and
// the friends second, as ePage has them.
const ViewNodes<privat_friends_view::Nodes> privat_friends_view::kNodes(
    "privat_friends_view", {{"mask_tr", &Nodes::mask},
                            {"ViewNode_tr", &Nodes::panel},
                            {"ViewNode_tr/btnClose_tr", &Nodes::close},
                            {"ViewNode_tr/btnAddAllFriend_tr", &Nodes::inviteAll},
                            {"ViewNode_tr/tabs_tr/{}", &Nodes::tabs, {"btnPlayer_tr", "btnFriends_tr"}},
                            {"ViewNode_tr/tabs_tr/{}/on_img", &Nodes::tabMarks, {"btnPlayer_tr", "btnFriends_tr"}},
                            {"ViewNode_tr/{}", &Nodes::lists, {"PlayerNode_tr", "MyFriendsNode_tr"}},
                            {"ViewNode_tr/PlayerNode_tr/empty_tr", &Nodes::noPlayers}});

// --- Who can come

void privat_friends_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
    for (int i = 0; i < ePages; ++i) {
        const auto page = static_cast<ePage>(i);
        SetupRows(
            mNodes.lists[i].Get(), [this, page](Node* row, int index) { ShowRow(page, row, index); },
            [this, page](int index) { return mPeople[page][static_cast<size_t>(index)]->role(); });
        ButtonWarp::Get(mNodes.tabs[i].Get(), kClick)->SetClickFunc([this, page] { ShowPage(page); });
    }
    ButtonWarp::Get(mNodes.inviteAll.Get(), kClick)->SetClickFunc({this, &privat_friends_view::InviteAll});
}

void privat_friends_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    // Registered before the request goes out. The handler is bound to this object, so OnHide must
    // take it off with the same pair.
    NetMgr::Instance()->RegistHandle(CMD_S2C_ROLE_PRIVATE_GAME_PLAYER, {this, &privat_friends_view::GetPlayers});
    for (eMsg id : kGuestsBus) MsgMgr::Instance()->Regist(id, this);
    mInvited.clear();
    mPeople = {};
    TakeFriends();
    ShowPage(mPage);
    ShowNode(mNodes.noPlayers, false);  // nobody knows yet

    auto* lobby = GameLobby::Instance();
    gin::role::PrivateGamePlayerReq ask;
    ask.set_role_id(lobby->GetPlayer().roleid());
    ask.set_game_id(GinEntryUtil::GetNowGameId());
    if (const auto* table = GinEntryUtil::GetNowGameDetail()) *ask.mutable_game_detail() = *table;
    lobby->SendNetMsg(CMD_C2S_ROLE_PRIVATE_GAME_PLAYER, ask);

    Node* view = mNodes.panel.Get();
    view->SetAnchoredPosition(kGuestsAway);
    SingleAnimation::Get(view)->ShowAni(MoveAnchoredTo(view, {0, 0}, .5f));
    // The table may have filled up before the page opened; then it is dismissed right away.
    FollowSeats();
}

void privat_friends_view::OnHide() {
    UIBase::OnHide();
    NetMgr::Instance()->UnRegistHandle(CMD_S2C_ROLE_PRIVATE_GAME_PLAYER, {this, &privat_friends_view::GetPlayers});
    for (eMsg id : kGuestsBus) MsgMgr::Instance()->UnRegist(id, this);
}

void privat_friends_view::Fold(Action gone) {
    Node* view = mNodes.panel.Get();
    SingleAnimation::Get(view)->ShowAni(MoveAnchoredTo(view, kGuestsAway, .5f).OnComplete(gone));
}

void privat_friends_view::ShowPage(ePage page) {
    mPage = page;
    for (int i = 0; i < ePages; ++i) {
        ShowNode(mNodes.lists[i], i == page);
        ShowNode(mNodes.tabMarks[i], i == page);
    }
}

void privat_friends_view::TakeFriends() {
    mPeople[eFriends].clear();
    for (auto& info : People::Get().friendsList)
        if (!RoleInfo::Instance()->isSelfId(info->role())) mPeople[eFriends].push_back(info);
    Refresh(eFriends);
}

// Also run when the number of people is the same, to have ShowRow judge again who can be invited.
void privat_friends_view::Refresh(ePage page) {
    ShowRows(mNodes.lists[page].Get(), mPeople[page].size());
}

void privat_friends_view::ShowRow(ePage page, Node* row, int index) {
    const FriendPtr info = mPeople[page][static_cast<size_t>(index)];
    // Free means online, in no room and not seated at this table. Both zeros are the good case: an
    // isonline of 0 is online, a roomnum of 0 is no room.
    const bool isFree = info->isonline() == 0 && info->roomnum() == 0 && !TableMessages::SitsHere(info->role());
    FriendRow::Show(row, index, info);
    FriendRow::ShowInvite(row, isFree && !mInvited.contains(info->role())
                                   ? Action([this, role = info->role()] { InviteOne(role); })
                                   : Action());
}

void privat_friends_view::GetPlayers(const S2CMsgData& data) {
    gin::role::PrivateGamePlayerResp answer;
    if (!data.Read(answer)) return;
    mPeople[ePlayers].clear();
    for (auto& player : answer.list()) {
        const auto& base = player.baseinfo();
        // Friends have their own tab, so they are left out here and nobody is listed twice.
        if (People::Get().IsContainFriend(base.role()) || RoleInfo::Instance()->isSelfId(base.role())) continue;
        // isonline and roomnum are not set and read as 0, the usual protobuf default. ShowRow
        // therefore takes these players as online and in no room, and only a seat at this table or
        // a recent invitation hides their button.
        auto info = std::make_shared<gin::role::FriendList>();
        info->set_role(base.role());
        *info->mutable_headinfo() = base.headinfo();
        info->set_exp(base.exp());
        info->set_gold(base.gold());
        mPeople[ePlayers].push_back(info);
    }
    Refresh(ePlayers);
}

void privat_friends_view::FollowSeats() {
    // Messages and the timers of InviteOne can still arrive while the page is folding away;
    // without this a full table would give its tip again.
    if (IsClosing()) return;
    if (TableMessages::IsFull()) {
        TipsMessage::Open(Localization::GetStr("SERVER_ERROR_171"));
        return Dismiss();
    }
    // An empty list is passed over, because refreshing it would show the players' "empty_tr"
    // before the server has answered.
    for (ePage page : {ePlayers, eFriends})
        if (!mPeople[page].empty()) Refresh(page);
}

// --- Invitations

void privat_friends_view::Invite(const std::vector<std::string>& roles, const char* words) const {
    // Without a table there is nothing to invite to, and neither a request nor a tip goes out.
    const auto* table = GinEntryUtil::GetNowGameDetail();
    if (roles.empty() || !table) return;
    gin::role::PrivateGameInvite invite;
    invite.set_role_id(RoleInfo::Instance()->mSelfId());
    invite.set_game_id(GinEntryUtil::GetNowGameId());
    *invite.mutable_game_detail() = *table;
    invite.mutable_friend_role_id()->Assign(roles.begin(), roles.end());
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_PRIVATE_GAME_INVTIE, invite);
    TipsMessage::Open(Localization::GetStr(words), 5);
}

// The role enters mInvited before the refresh, which is what takes the button away. After kSeconds
// it is removed and FollowSeats offers the button again. If OnShow has emptied mInvited meanwhile,
// erase returns 0 and the timer does nothing. The callback holds a bare this, so the timer is tied
// to the node.
void privat_friends_view::InviteOne(const std::string& role) {
    Invite({role}, "FRIEND_6");
    mInvited.insert(role);
    Refresh(mPage);
    After(private_room::kSeconds, [this, role] {
        if (mInvited.erase(role)) FollowSeats();
    }).SetOwner(GetNode());
}

void privat_friends_view::InviteAll() {
    std::vector<std::string> roles;
    // Counts only the tab in view, so friends are not invited from the players' tab.
    for (auto& info : mPeople[mPage])
        if (info->isonline() == 0) roles.push_back(info->role());
    Invite(roles, "FRIEND_16");
    Close();
}

bool privat_friends_view::HandleMsg(int, eMsg id, const Extra&) {
    if (id == eMsg::ePlayerInto)
        Close();
    else if (id == eMsg::eFreshPlayer)
        FollowSeats();
    else
        TakeFriends();  // somebody has come or gone, or the server has told who sits where
    return false;
}

// --- The request of a stranger

void friendAddTips::Open(Node* place, const gin::role::PushAddFriendQuery& ask) {
    Node* prompt = Engine::Get().GetAssets().Make("prefab/ui/friendAddTips", place);
    if (!prompt) return;
    prompt->SetName("addFriendPopNode");
    prompt->Add<friendAddTips>()->Show(ask);
}

void friendAddTips::Show(const gin::role::PushAddFriendQuery& ask) {
    constexpr size_t kLongestName = 24;
    const PromptNodes n = kPrompt.Find(GetNode());
    const auto& head = ask.headinfo();
    const std::string name = PlayerName(head.name(), kLongestName);
    // Doubles as the sign that the question is still open: Answer empties it, and later taps find
    // nothing to do.
    mRole = ask.role();
    mHeight = n.banner->GetSize().y;
    AvatorSetUtil::Instance()->SetImage(n.head, head.icon(), head.avator(), false);
    SetFitting(n.words, Localization::Format("FRIEND_tips_1", name), 23);
    ButtonWarp::Get(n.accept, kClick)->SetClickFunc([this] { Answer(CMD_C2S_ROLE_GET_AGREE_ADD_FRIEND); });
    const Action refuse = [this] {
        // Checked here as well as in Answer, because Refuse comes first and would otherwise be
        // called with an empty role on a second tap during the slide.
        if (mRole.empty() || !GameLobby::Exists()) return;
        People::Get().Refuse(mRole);
        Answer(CMD_C2S_ROLE_GET_DEL_QUERY_FRIEND);
    };
    ButtonWarp::Get(n.refuse, kClick)->SetClickFunc(refuse);
    BackKey::Set(GetNode(), refuse);
    // The server gets the same message as for a refusal; the difference lies in People::Block.
    ButtonWarp::Get(n.block, kClick)->SetClickFunc([this] {
        if (mRole.empty() || !GameLobby::Exists()) return;
        People::Get().Block(mRole);
        Answer(CMD_C2S_ROLE_GET_DEL_QUERY_FRIEND);
    });
    // The prompt starts one banner height above its place. With a height of 120 it slides from y
    // 120 to 0, and Answer sends it back to 120.
    n.moving->SetLocalPosition({0, mHeight, 0});
    SingleAnimation::Get(n.moving)->ShowAni(MoveLocalTo(n.moving, Vec3(0), .4f));
}

/// What it lies in outlives log-out, and the next player must not answer for this one.
void friendAddTips::OnUpdate() {
    if (!GameLobby::Exists()) GetNode()->Destroy();
}

// The role is moved out into the message, which leaves mRole empty. That matters because the
// prompt stays tappable for the .2 seconds of sliding out and is destroyed only after them. It
// slides away even if the lobby is gone and nothing could be sent.
void friendAddTips::Answer(eMsgId id) {
    if (mRole.empty()) return;  // the first tap counts
    gin::common::FriendRequest answer;
    answer.set_fid(std::exchange(mRole, {}));
    if (GameLobby::Exists()) GameLobby::Instance()->SendNetMsg(id, answer);
    Node* moving = kPrompt.Find(GetNode()).moving;
    SingleAnimation::Get(moving)->ShowAni(
        MoveLocalTo(moving, {0, mHeight, 0}, .2f).OnComplete([prompt = Ref(GetNode())] { prompt->Destroy(); }));
}

}  // namespace cr
