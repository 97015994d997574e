#include "profile/push_friends.h"

#include <algorithm>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "engine/image.h"
#include "engine/template.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/people.h"
#include "lobby/view_parts.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

const ViewPaths kPaths(
    "prefab/ui/setting_view",
    {"notificationNode_tr/searchNode/searchInput_tr", "notificationNode_tr/searchNode/btnSearch_tr",
     "notificationNode_tr/searchNode/chooseAll_tr/selectAll", "notificationNode_tr/searchNode/selectAllLabel_txt",
     "notificationNode_tr/bar_dark/noFriends_txt", "notificationNode_tr/bar_dark/list_tr/Viewport/searchContent_tr",
     "notificationNode_tr/bar_dark/onlineNotificationItem/mask_tr",
     "notificationNode_tr/bar_dark/onlineNotificationItem/headImage",
     "notificationNode_tr/bar_dark/onlineNotificationItem/lv_txt",
     "notificationNode_tr/bar_dark/onlineNotificationItem/coins_txt",
     "notificationNode_tr/bar_dark/onlineNotificationItem/nameLabel",
     "notificationNode_tr/bar_dark/onlineNotificationItem/btnadd/Checkmark", "notificationNode_tr/btnCreate_tr"});

constexpr float kPatience = 10;  // for the answer to a save

bool Contains(std::string_view name, std::string_view part) {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return part.empty() || !std::ranges::search(name, part, {}, lower, lower).empty();
}

const auto& Friends() {
    return People::Get().friendsList;
}

}  // namespace

void PushFriends::OnCreate() {
    Node* n = GetNode();
    n->Find<RecyclingList>("bar_dark/list_tr")
        ->Setup(n->Find("bar_dark/onlineNotificationItem"), [this](Node* row, int i) { FillRow(row, i); });
    auto* search = n->Find<TextField>("searchNode/searchInput_tr");
    search->onEnd.Add({this, &PushFriends::InputFinishSearchTargetItem});
    EventListener::get(n->Find("searchNode/chooseAll_tr"))->onClick = {this,
                                                                       &PushFriends::OnClickExchangeChooseAllState};
    ButtonWarp::Get(n->Find("btnCreate_tr"), kClick)->SetClickFunc({this, &PushFriends::OnClickCreate});
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST,
                                     {this, &PushFriends::RecieveNotificationList});
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_RET_NEED_FORWARD_NEWS,
                                     {this, &PushFriends::ResponseSendNotificationList});
    MsgMgr::Instance()->Regist(eMsg::eRefreshLobbyFriendFunctionRedPoint, this);
}

void PushFriends::OnDestroy() {
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST,
                                       {this, &PushFriends::RecieveNotificationList});
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_RET_NEED_FORWARD_NEWS,
                                       {this, &PushFriends::ResponseSendNotificationList});
    MsgMgr::Instance()->UnRegist(eMsg::eRefreshLobbyFriendFunctionRedPoint, this);
    mSaving.Kill();
}

void PushFriends::Ask() {
    auto* lobby = GameLobby::Instance();
    if (People::Get().friendsList.empty())
        lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_FRIEND_LIST, gin::common::EmptyMessage());
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_ONLINE_PUSH_FRIEND_LIST, gin::common::EmptyMessage());
    Show();
}

void PushFriends::RecieveNotificationList(const S2CMsgData& data) {
    gin::role::RetFirebaseFriend answer;
    if (!data.Read(answer)) return;
    mChosen = {answer.frole().begin(), answer.frole().end()};
    mIsKnown = true;
    Show();
}

/// Friends come, go and change at any time.
bool PushFriends::HandleMsg(int, eMsg, const Extra&) {
    Show();
    return false;
}

void PushFriends::Show() {
    mFound.clear();
    for (auto& f : Friends())
        if (Contains(f->headinfo().name(), mSearch)) mFound.push_back(f);
    auto* list = GetNode()->Find<RecyclingList>("bar_dark/list_tr");
    list->SetCount(static_cast<int>(mFound.size()));
    list->Refresh();
    const auto chosen = std::ranges::count_if(Friends(), [this](auto& f) { return mChosen.contains(f->role()); });
    ShowText(GetNode(), "searchNode/selectAllLabel_txt",
             Localization::Format("SETTINGS_friend_4", chosen, Friends().size()));
    ShowPart(GetNode(), "searchNode/chooseAll_tr/selectAll", AreAllChosen());
    ShowPart(GetNode(), "bar_dark/noFriends_txt", mFound.empty());
}

bool PushFriends::AreAllChosen() const {
    return std::ranges::all_of(Friends(), [this](auto& f) { return mChosen.contains(f->role()); });
}

void PushFriends::FillRow(Node* row, int index) {
    const auto& f = *mFound[index];
    ShowPart(row, "mask_tr", index % 2 == 0);
    AvatorSetUtil::Instance()->SetImage(row->Find<Image>("headImage"), f.headinfo().icon(), f.headinfo().avator(),
                                        false);
    ShowAside(row, "lv_txt", std::to_string(LevelFormula::TranslateExp2Lv(f.exp())));
    ShowAside(row, "coins_txt", Amount(f.gold()));
    ShowAside(row, "nameLabel", PlayerName(f.headinfo().name(), 40));
    ShowPart(row, "btnadd/Checkmark", mChosen.contains(f.role()));
    ButtonWarp::Get(row, kClick)->SetClickFunc([this, index] { OnClickBtnAdd(index); });
}

void PushFriends::OnClickBtnAdd(int index) {
    if (index >= std::ssize(mFound)) return;
    const std::string& role = mFound[index]->role();
    if (!mChosen.erase(role)) mChosen.insert(role);
    Show();
}

void PushFriends::OnClickExchangeChooseAllState() {
    const bool none = AreAllChosen();
    for (auto& f : Friends())
        none ? static_cast<void>(mChosen.erase(f->role())) : static_cast<void>(mChosen.insert(f->role()));
    Show();
}

void PushFriends::InputFinishSearchTargetItem(const std::string& text) {
    mSearch = text;
    Show();
}

void PushFriends::OnClickCreate() {
    if (mSaving.IsAlive()) return;
    if (!mIsKnown) {  // it would wipe the choice that is kept there
        Ask();
        return TipsMessage::Open(Localization::GetStr("SETTINGS_NOT_SAVED"), 5);
    }
    mSaving = After(kPatience, [] {});
    gin::role::GetNeedPushFriens wish;
    for (auto& role : mChosen) wish.add_frole(role);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS, wish);
}

void PushFriends::ResponseSendNotificationList(const S2CMsgData& data) {
    mSaving.Kill();
    gin::common::RetBoolMsg answer;
    if (data.Read(answer))
        TipsMessage::Open(Localization::GetStr(answer.success() ? "SETTINGS_SAVED" : "SETTINGS_NOT_SAVED"), 5);
}

}  // namespace cr
