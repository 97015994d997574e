/*
 * Lets the player tick the friends he wants to hear of when they come online, and keeps the ticks
 * on the server. Ask requests the stored choice, RecieveNotificationList puts it into mChosen, and
 * taps then change mChosen while a finished search changes mSearch. Show rebuilds mFound and the
 * whole page from these, so it follows every such change. Ticks stay local until OnClickCreate
 * sends them, which it does only once the stored choice has arrived.
 */
#include "profile/push_friends.h"

#include <algorithm>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/people.h"
#include "lobby/view_parts.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

struct FriendRow {
    Node* stripe;
    Image* head;
    Text *level, *gold, *name;
    Node* mark;
};
const ViewNodes<FriendRow> kFriendRow("setting_view", "notificationNode_tr/bar_dark/onlineNotificationItem",
                                      {{"mask_tr", &FriendRow::stripe},
                                       {"headImage", &FriendRow::head},
                                       {"lv_txt", &FriendRow::level},
                                       {"coins_txt", &FriendRow::gold},
                                       {"nameLabel", &FriendRow::name},
                                       {"btnadd/Checkmark", &FriendRow::mark}});

constexpr float kSavePatience = 10;  // for the answer to a save

// Ignores case for A to Z only, so "ANN" is found in "Joanna", while other bytes, such as those of
// an accented letter, must match exactly. An empty part needs its own test: search answers it with
// an empty range, which would read as not found, and an empty search is meant to list everybody.
bool Contains(std::string_view name, std::string_view part) {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return part.empty() || !std::ranges::search(name, part, {}, lower, lower).empty();
}

const auto& Friends() {
    return People::Get().friendsList;
}

}  // namespace

const ViewNodes<PushFriends::Nodes> PushFriends::kNodes("setting_view", "notificationNode_tr",
                                                        {{"bar_dark/list_tr", &Nodes::list},
                                                         {"bar_dark/onlineNotificationItem", &Nodes::row},
                                                         {"bar_dark/noFriends_txt", &Nodes::nobody},
                                                         {"searchNode/searchInput_tr", &Nodes::search},
                                                         {"searchNode/chooseAll_tr", &Nodes::chooseAll},
                                                         {"searchNode/chooseAll_tr/selectAll", &Nodes::allMark},
                                                         {"searchNode/selectAllLabel_txt", &Nodes::count},
                                                         {"btnCreate_tr", &Nodes::save}});

void PushFriends::OnCreate() {
    mNodes = kNodes.Find(GetNode());
    mNodes.list->Setup(mNodes.row.Get(), [this](Node* row, int i) { FillRow(row, i); });
    mNodes.search->onEnd.Add({this, &PushFriends::InputFinishSearchTargetItem});
    EventListener::get(mNodes.chooseAll.Get())->onClick = {this, &PushFriends::OnClickExchangeChooseAllState};
    ButtonWarp::Get(mNodes.save.Get(), kClick)->SetClickFunc({this, &PushFriends::OnClickCreate});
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
    // The friends may be here already, but the choice is asked for each time. The page is drawn at
    // once with what is known and again when an answer comes.
    if (People::Get().friendsList.empty())
        lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_FRIEND_LIST, gin::common::EmptyMessage());
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_ONLINE_PUSH_FRIEND_LIST, gin::common::EmptyMessage());
    Show();
}

void PushFriends::RecieveNotificationList(const S2CMsgData& data) {
    gin::role::RetFirebaseFriend answer;
    if (!data.Read(answer)) return;
    // The answer replaces the ticks as a whole, including those set while it was on its way. A
    // message that can't be read changes nothing, so saving stays barred if no earlier one got
    // through.
    mChosen = {answer.frole().begin(), answer.frole().end()};
    mIsKnown = true;
    Show();
}

/// Friends come, go and change at any time.
bool PushFriends::HandleMsg(int, eMsg, const Extra&) {
    Show();
    return false;
}

// An index of a row means a place in mFound, so the list is refreshed whenever mFound is rebuilt.
// The label counts over all friends, not over the rows: with 5 friends, 2 of them ticked and a
// search that finds 1, there is one row and the label gets 2 and 5.
void PushFriends::Show() {
    mFound.clear();
    for (auto& f : Friends())
        if (Contains(f->headinfo().name(), mSearch)) mFound.push_back(f);
    mNodes.list->SetCount(static_cast<int>(mFound.size()));
    mNodes.list->Refresh();
    // mChosen.size() would not do, as the set can also hold ids that are not among the present
    // friends.
    const auto chosen = std::ranges::count_if(Friends(), [this](auto& f) { return mChosen.contains(f->role()); });
    ShowText(mNodes.count, Localization::Format("SETTINGS_friend_4", chosen, Friends().size()));
    ShowNode(mNodes.allMark, AreAllChosen());
    ShowNode(mNodes.nobody, mFound.empty());
}

// Also true without a single friend, as all_of is for an empty range.
bool PushFriends::AreAllChosen() const {
    return std::ranges::all_of(Friends(), [this](auto& f) { return mChosen.contains(f->role()); });
}

void PushFriends::FillRow(Node* node, int index) {
    const FriendRow row = kFriendRow.Find(node);
    const auto& f = *mFound[index];
    ShowNode(row.stripe, index % 2 == 0);
    AvatorSetUtil::Instance()->SetImage(row.head, f.headinfo().icon(), f.headinfo().avator(), false);
    ShowAside(row.level, std::to_string(LevelFormula::TranslateExp2Lv(f.exp())));
    ShowAside(row.gold, Amount(f.gold()));
    ShowAside(row.name, PlayerName(f.headinfo().name(), 40));
    ShowNode(row.mark, mChosen.contains(f.role()));
    // The tap carries the index, not the friend, and looks him up in mFound when it comes.
    ButtonWarp::Get(node, kClick)->SetClickFunc([this, index] { OnClickBtnAdd(index); });
}

void PushFriends::OnClickBtnAdd(int index) {
    // The list may have become shorter since the row was filled.
    if (index >= std::ssize(mFound)) return;
    // The reference points into an entry that mFound holds. Show clears mFound, so role must not
    // be used after it.
    const std::string& role = mFound[index]->role();
    // Erase returns 0 if the id was not there, and then it is added: one tap ticks, the next
    // unticks.
    if (!mChosen.erase(role)) mChosen.insert(role);
    Show();
}

void PushFriends::OnClickExchangeChooseAllState() {
    // Has to be read before the set is cleared. Friends hidden by the search count too: with 2 of
    // 3 ticked, a tap ticks all 3, and the next tap leaves none.
    const bool none = AreAllChosen();
    mChosen.clear();
    if (!none)
        for (auto& f : Friends()) mChosen.insert(f->role());
    Show();
}

void PushFriends::InputFinishSearchTargetItem(const std::string& text) {
    mSearch = text;
    Show();
}

void PushFriends::OnClickCreate() {
    // One save at a time. The answer ends the wait, and if none comes it runs out after
    // kSavePatience, so the button is not blocked for good.
    if (mSaving.IsAlive()) return;
    if (!mIsKnown) {  // it would wipe the choice that is kept there
        Ask();
        return TipsMessage::Open(Localization::GetStr("SETTINGS_NOT_SAVED"), 5);
    }
    mSaving = After(kSavePatience, [] {});
    // The whole choice is sent, not the changes. Going through the friends leaves out ids of
    // people who are no longer among them, and the search plays no part.
    gin::role::GetNeedPushFriens wish;
    for (auto& f : Friends())
        if (mChosen.contains(f->role())) wish.add_frole(f->role());
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS, wish);
}

void PushFriends::ResponseSendNotificationList(const S2CMsgData& data) {
    // Comes before the reading, so that even an unreadable answer frees the button.
    mSaving.Kill();
    gin::common::RetBoolMsg answer;
    if (data.Read(answer))
        TipsMessage::Open(Localization::GetStr(answer.success() ? "SETTINGS_SAVED" : "SETTINGS_NOT_SAVED"), 5);
}

}  // namespace cr
