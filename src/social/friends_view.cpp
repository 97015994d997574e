/*
 * Shows four tabs of people: two rankings, the friends and the ignored. While shown, it asks the
 * server for the lists; each answer replaces a vector and then calls ShowRows, whose callbacks
 * from OnCreate read that vector by index. Smaller changes, such as a friend added or a gift
 * given, come as bus messages or other answers and edit the vectors in place. Friend entries are
 * shared with People, so a change of state made here is seen there too. Handlers and bus messages
 * are registered in OnShow and taken back in OnHide.
 */
#include "social/friends_view.h"

#include <algorithm>

#include "boot/platform_bridges.h"
#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/room_hooks.h"
#include "core/tabs.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/people.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

// The panel enters from 760 below its resting place at {0, 0}, and Fold returns it there.
constexpr Vec2 kFriendsAway{0, -760};

struct RankedNodes {
    Text* place;
};
const ViewNodes<RankedNodes> kRanked("friends_view", "ViewNode_tr/top25Node_tr/row_tr",
                                     {{"rank_txt", &RankedNodes::place}});
struct IgnoredNodes {
    Node* remove;
};
const ViewNodes<IgnoredNodes> kIgnored("friends_view", "ViewNode_tr/blackListNode_tr/row_tr",
                                       {{"btnRemove", &IgnoredNodes::remove}});

// OnShow registers these and OnHide unregisters them. HandleMsg treats the last one as its final
// else, so an id added here needs a branch of its own there.
constexpr eMsg kFriendsBus[] = {eMsg::eRefreshFriendListWhenDelete, eMsg::eRefreshFriendListWhenAdd,
                                eMsg::eRefreshBlackListWhenAdd, eMsg::eRefreshOnlineAndOutLine,
                                eMsg::eUpdateFriendRedPoint};

bool IsSelf(const std::string& role) {
    return RoleInfo::Instance()->isSelfId(role);
}

// Moves the entries out instead of copying them. The message keeps its other fields, but its list
// must not be read afterwards.
template <class M>
std::vector<M> ToVector(google::protobuf::RepeatedPtrField<M>& list) {
    return {std::make_move_iterator(list.begin()), std::make_move_iterator(list.end())};
}

}  // namespace

// The names in each group follow the order of eTab, because the arrays are indexed with its
// values.
const ViewNodes<friends_view::Nodes> friends_view::kNodes(
    "friends_view",
    {{"mask_tr", &Nodes::mask},
     {"ViewNode_tr", &Nodes::panel},
     {"ViewNode_tr/btnClose_tr", &Nodes::close},
     {"ViewNode_tr/time_txt", &Nodes::time},
     {"ViewNode_tr/addMoreFriends_tr", &Nodes::more},
     {"ViewNode_tr/addMoreFriends_tr/btnAddFriend_tr", &Nodes::invite},
     {"ViewNode_tr/normalTab/{}",
      &Nodes::tabs,
      {"btnTop25Nor_tr", "btnFriendsNor_tr", "btnBestofDayNor_tr", "btnBlackListNor_tr"}},
     {"ViewNode_tr/normalTab/{}/on_img",
      &Nodes::tabMarks,
      {"btnTop25Nor_tr", "btnFriendsNor_tr", "btnBestofDayNor_tr", "btnBlackListNor_tr"}},
     {"ViewNode_tr/{}", &Nodes::pages, {"top25Node_tr", "friendsNode_tr", "bestOfFriNode_tr", "blackListNode_tr"}},
     {"ViewNode_tr/{}/empty_tr",
      &Nodes::noRows,
      {"top25Node_tr", "friendsNode_tr", "bestOfFriNode_tr", "blackListNode_tr"}},
     {"ViewNode_tr/normalTab/btnFriendsNor_tr/friendRedPoint_tr", &Nodes::giftPoint}});

// --- Its life

void friends_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
    Tabs::Set(GetNode(), Tabs::Join(mNodes.tabs, mNodes.tabMarks, mNodes.pages), {this, &friends_view::OnTab});
    // Both rankings hold the same type and share one row callback. It keeps a pointer to the
    // member vector, not a copy, so later answers show up without setting up the rows again.
    for (auto [tab, list] : {std::pair(eTop25, &mTop), {eBestOfDay, &mToday}})
        SetupRows(mNodes.pages[tab].Get(), [list = list](Node* row, int i) {
            const auto& player = (*list)[static_cast<size_t>(i)];
            // Ranking entries carry experience, from which the level is derived here; ignored
            // players further down come with a ready level in headinfo.
            const int level = LevelFormula::TranslateExp2Lv(player.exp());
            PersonRow{player.role(), player.headinfo(), player.gold(), level, true}.Show(row, i);
            // Rows count from 0 and places from 1, so row 0 shows 1. The order is the one the
            // server sent.
            ShowText(kRanked.Find(row).place, std::to_string(i + 1));
        });
    // The last callback gives the role behind a row, as it does for the ignored list. The rankings
    // have none.
    SetupRows(
        mNodes.pages[eMyFriends].Get(),
        [this](Node* row, int i) { FriendRow::Show(row, i, mFriends[static_cast<size_t>(i)]); },
        [this](int i) { return mFriends[static_cast<size_t>(i)]->role(); });
    const auto showIgnored = [this](Node* row, int i) {
        const auto& player = mIgnored[static_cast<size_t>(i)];
        PersonRow{player.role(), player.headinfo(), player.headinfo().gold(), player.headinfo().level()}.Show(row, i);
        // Sends just the request. The row stays until ResponseBlackListResult confirms the
        // removal. The role is copied into the callback, so it does not depend on the row's index,
        // which shifts when others are removed.
        ButtonWarp::Get(kIgnored.Find(row).remove, kClick)->SetClickFunc([role = player.role()] {
            gin::role::RemoveBlackList remove;
            remove.set_role(role);
            GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_BLACKLIST_REMOVE, remove);
        });
    };
    SetupRows(mNodes.pages[eBlackList].Get(), showIgnored,
              [this](int i) { return mIgnored[static_cast<size_t>(i)].role(); });
    ButtonWarp::Get(mNodes.invite.Get(), kClick)->SetClickFunc([] {
        UIManager::Instance()->OpenView("share_view");
        FirebaseAnalytics::LogEvent("click_invite");
    });
}

void friends_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    // Kept in a member so that OnHide can unregister exactly these handlers and leave those of
    // other views under the same ids.
    mHandlers = {{CMD_S2C_ROLE_RET_TOP_TWENTY_FIVE, {this, &friends_view::GetTop25List}},
                 {CMD_S2C_ROLE_RET_TOP_TODAY, {this, &friends_view::GetDailyList}},
                 {CMD_S2C_ROLE_RET_FRIEND_RANKING, {this, &friends_view::GetFriendsList}},
                 {CMD_S2C_ROLE_BLACKDETAIL_INFO, {this, &friends_view::ResponseBlackListInfo}},
                 {CMD_S2C_ROLE_SEND_FRIEND_GIFT, {this, &friends_view::GiveGiftState}},
                 {CMD_S2C_ROLE_COLLECT_BLESS_GIFT, {this, &friends_view::CollectBless}},
                 {CMD_S2C_ROLE_BLACKLIST_RESULT, {this, &friends_view::ResponseBlackListResult}}};
    // Not alone: a profile that opens over this listens for some of them too.
    for (auto& [id, handler] : mHandlers) NetMgr::Instance()->RegistHandle(id, handler, false);
    for (eMsg id : kFriendsBus) MsgMgr::Instance()->Regist(id, this);

    auto* lobby = GameLobby::Instance();
    auto* tabs = GetNode()->Get<Tabs>();
    // The view opens on the tab that was chosen last.
    tabs->Choose(tabs->GetChosen());
    for (auto& none : mNodes.noRows) ShowNode(none, false);  // nobody knows yet
    // With nobody ignored the answer is known already, so the list is emptied here and no request
    // is sent.
    if (People::Get().IsEmptyBlackList()) {
        mIgnored.clear();
        ShowRows(mNodes.pages[eBlackList].Get(), 0);
    } else {
        gin::role::GetBlackList ask;
        ask.set_role(RoleInfo::Instance()->mSelfId());
        lobby->SendNetMsg(CMD_C2S_ROLE_BLACKDETAIL_INFO, ask);
    }
    lobby->SendNetMsg(CMD_C2S_ROLE_GET_TOP_TWENTY_FIVE, gin::role::TopTwentyFive());
    lobby->SendNetMsg(CMD_C2S_ROLE_GET_TOP_TODAY, gin::role::GetTopToday());
    lobby->SendNetMsg(CMD_C2S_ROLE_GET_FRIEND_RANKING, gin::role::GetFriendRanking());
    // Set from People at opening; while the view is shown, eUpdateFriendRedPoint keeps the point
    // current.
    ShowNode(mNodes.giftPoint, People::Get().blessRedPoint());

    Node* view = mNodes.panel.Get();
    view->SetAnchoredPosition(kFriendsAway);
    SingleAnimation::Get(view)->ShowAni(MoveAnchoredTo(view, {0, 0}, .5f));
}

void friends_view::OnHide() {
    UIBase::OnHide();
    // The exchange empties mHandlers while the old list is walked, so hiding twice unregisters
    // nothing a second time.
    for (auto& [id, handler] : std::exchange(mHandlers, {})) NetMgr::Instance()->UnRegistHandle(id, handler);
    for (eMsg id : kFriendsBus) MsgMgr::Instance()->UnRegist(id, this);
}

void friends_view::Fold(Action gone) {
    Node* view = mNodes.panel.Get();
    // The slide comes first and gone runs at its end, so the view is still there to be seen
    // moving.
    SingleAnimation::Get(view)->ShowAni(MoveAnchoredTo(view, kFriendsAway, .5f).OnComplete(gone));
}

void friends_view::OnTab(int tab) {
    // The countdown belongs to the daily ranking alone, and the invitation makes no sense beside
    // ignored players.
    mNodes.time->GetNode()->SetActive(tab == eBestOfDay);
    ShowNode(mNodes.more, tab != eBlackList);
}

void friends_view::OnUpdate() {
    // Derives the seconds left from a fixed end, so slow frames add no drift. With an end at 190
    // and the clock at 130.4, 59.6 rounds to 60. Past the end it stays at 0.
    const auto left = std::max<int64_t>(0, std::llround(mTodayEnds - Engine::Get().GetRealTime()));
    // The text is written when the whole second changes, not on each frame. mShownLeft starts at
    // -1, a value left can never have, so the first update writes even a 0.
    if (std::exchange(mShownLeft, left) != left) ShowText(mNodes.time, TranslateTimeStr(left));
}

// --- Rankings

void friends_view::GetTop25List(const S2CMsgData& data) {
    gin::role::TopTwentyFiveRsp answer;
    if (!data.Read(answer)) return;
    mTop = ToVector(*answer.mutable_data());
    ShowRows(mNodes.pages[eTop25].Get(), mTop.size());
}

void friends_view::GetDailyList(const S2CMsgData& data) {
    gin::role::RetTopToday answer;
    if (!data.Read(answer)) return;
    mToday = ToVector(*answer.mutable_data());
    // The server sends a duration, stored as a moment on the local clock: 3600 received at 1000
    // gives an end at 4600. OnUpdate counts down to it.
    mTodayEnds = Engine::Get().GetRealTime() + answer.times();
    ShowRows(mNodes.pages[eBestOfDay].Get(), mToday.size());
}

// --- Friends

FriendPtr friends_view::Find(std::string_view role) const {
    // Gives null for an unknown role. The result shares the entry, so callers change the listed
    // friend itself, but the rows show it only after ShowFriends.
    const auto f = std::ranges::find_if(mFriends, [&](auto& info) { return info->role() == role; });
    return f == mFriends.end() ? nullptr : *f;
}

void friends_view::ShowFriends(bool keepPlace) {
    ShowRows(mNodes.pages[eMyFriends].Get(), mFriends.size(), keepPlace);
}

/// The lobby keeps the same entries, but the player is nobody's friend there.
void friends_view::GetFriendsList(const S2CMsgData& data) {
    gin::role::RetFriendRanking answer;
    if (!data.Read(answer)) return;
    mFriends.clear();
    auto& known = People::Get().friendsList;
    known.clear();
    for (auto& info : *answer.mutable_data()) {
        // From here on the entry is read through mFriends, since info has been moved from.
        mFriends.push_back(std::make_shared<gin::role::FriendList>(std::move(info)));
        if (!IsSelf(mFriends.back()->role())) known.push_back(mFriends.back());
    }
    ShowFriends();
}

// Takes a friend into the list without asking for the whole ranking, replacing an entry of the
// same role so that nobody appears twice.
void friends_view::AddFriend(const gin::role::FriendList& info) {
    // Prefers the entry People holds, so that later changes to it reach both lists. A copy serves
    // when People has none.
    const auto shared = People::Get().GetFriendItemData(info.role());
    const FriendPtr added = shared ? shared : std::make_shared<gin::role::FriendList>(info);
    // For an unknown role Find gives null, and since mFriends holds no null entries the search
    // ends at end(), which leads to the append.
    if (auto old = std::ranges::find(mFriends, Find(info.role())); old != mFriends.end())
        *old = added;
    else
        mFriends.push_back(added);
    // A single entry means the friend stands alone, so the player's own row is built from the
    // lobby's data to have someone to be ranked against.
    if (mFriends.size() == 1) {
        const auto& self = GameLobby::Instance()->GetPlayer();
        auto own = std::make_shared<gin::role::FriendList>();
        own->set_role(self.roleid());
        *own->mutable_headinfo() = self.headinfo();
        own->set_gold(self.gold());
        own->set_exp(static_cast<int32_t>(self.exp()));
        // The player goes first if isonline of the friend is not 0 or the friend has less gold. A
        // friend with isonline 0 and 500 gold against the player's 300 stays on top; with 200 gold
        // the friend goes below.
        const bool isFirst = added->isonline() != 0 || added->gold() < own->gold();
        mFriends.insert(isFirst ? mFriends.begin() : mFriends.end(), own);
    }
    ShowFriends();
}

void friends_view::RemoveFriend(std::string_view role) {
    std::erase_if(mFriends, [&](auto& info) { return info->role() == role; });
    // The player's own row has no place without friends. Clearing it keeps the rule that the list
    // is either empty or has the player and someone else.
    if (mFriends.size() == 1 && IsSelf(mFriends[0]->role())) mFriends.clear();
    ShowFriends();
}

void friends_view::GiveGiftState(const S2CMsgData& data) {
    gin::role::SendFriendGiftRes answer;
    if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
    if (!data.Read(answer)) return;
    // In this answer any success() other than 0 counts as failure and is logged as an error code.
    if (answer.success()) return LogError("CMD_S2C_ROLE_SEND_FRIEND_GIFT errorcode:{0}", answer.success());
    const auto info = Find(answer.frole());
    if (!info || info->blessstate() == answer.blessstate()) return;  // gems, from the profile above: it says so itself
    TipsMessage::Open(Localization::GetStr("FRIEND_LIST_FEEDBACK_1"));
    info->set_issend(true);
    // The entry is the one People shares, so the new gift state is known there without another
    // message.
    info->set_blessstate(answer.blessstate());
    ShowFriends();
}

void friends_view::CollectBless(const S2CMsgData& data) {
    gin::role::CollectBlessGiftRes answer;
    if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
    // An unreadable answer and a success() other than 0 end in the same tip.
    if (!data.Read(answer) || answer.success()) return TipsMessage::Open(Localization::GetStr("TIPS_LOADING_2"));
    constexpr size_t kLongestName = 60;
    TipsMessage::Open(
        Localization::Format("FRIEND_LIST_FEEDBACK_2", PlayerName(answer.name(), kLongestName), answer.seasonscore()));
    if (RoomHooks::Get().profile.isRankUpdateDue()) UIManager::Instance()->OpenView("rankUpdate_view");
    // The red point stays on while any friend in the list is in one of these two states, and goes
    // out when none is left.
    const bool isMore = std::ranges::any_of(mFriends, [](auto& info) {
        return info->blessstate() == gin::role::ReceiveBless || info->blessstate() == gin::role::EachBless;
    });
    if (!isMore) People::Get().SetBlessRedPoint(false);
}

// --- Who is ignored

void friends_view::ResponseBlackListInfo(const S2CMsgData& data) {
    gin::role::BlackLists answer;
    if (!data.Read(answer)) return;
    mIgnored = ToVector(*answer.mutable_players());
    ShowRows(mNodes.pages[eBlackList].Get(), mIgnored.size());
}

void friends_view::ResponseBlackListResult(const S2CMsgData& data) {
    gin::role::ResultBlackList answer;
    // A result of -1 means refusal, and the rows are left alone.
    if (!data.Read(answer) || answer.result() == -1) return LogError("the blacklist stays as it was");
    if (answer.type() != gin::role::ResultBlackList::OptDel) return;  // who is added comes by the bus
    TipsMessage::Open(Localization::GetStr("LOBBY_8"));
    // The vector shrinks before ShowRows is called, because the row callbacks index into it.
    std::erase_if(mIgnored, [&](auto& player) { return player.role() == answer.targetrole(); });
    ShowRows(mNodes.pages[eBlackList].Get(), mIgnored.size());
    ComeUp(mNodes.pages[eBlackList].Get());  // another name lies there
}

/// Whose head is known from one of the lists.
void friends_view::AddToBlackList(const std::string& role) {
    gin::role::BlackListItemInfo added;
    added.set_role(role);
    // Works for friends and ranking entries alike, as both have headinfo, gold and exp. Gold and
    // level are written into headinfo because the ignored rows read them there.
    auto take = [&](const auto& info) {
        *added.mutable_headinfo() = info.headinfo();
        added.mutable_headinfo()->set_gold(info.gold());
        added.mutable_headinfo()->set_level(LevelFormula::TranslateExp2Lv(info.exp()));
    };
    // The friend entry wins, then the top list, then the daily one: once headinfo is set, later
    // matches are passed over.
    if (const auto info = People::Get().GetFriendItemData(role)) take(*info);
    for (auto* list : {&mTop, &mToday})
        for (auto& info : *list)
            if (info.role() == role && !added.has_headinfo()) take(info);
    // A role that is there already is not added again, so a repeated message leaves one row.
    const bool isThere = std::ranges::any_of(mIgnored, [&](auto& player) { return player.role() == role; });
    if (added.has_headinfo() && !isThere) mIgnored.push_back(std::move(added));
    ShowRows(mNodes.pages[eBlackList].Get(), mIgnored.size());
}

// --- The bus

bool friends_view::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eRefreshFriendListWhenDelete) {
        RemoveFriend(Read<eMsg::eRefreshFriendListWhenDelete>(extra));
    } else if (id == eMsg::eRefreshFriendListWhenAdd) {
        if (const auto* info = Read<eMsg::eRefreshFriendListWhenAdd>(extra)) AddFriend(*info);
    } else if (id == eMsg::eRefreshBlackListWhenAdd) {
        const auto* result = Read<eMsg::eRefreshBlackListWhenAdd>(extra);
        if (result && result->result() != -1 && result->type() == gin::role::ResultBlackList::OptAdd)
            AddToBlackList(result->targetrole());
    } else if (id == eMsg::eRefreshOnlineAndOutLine) {
        const auto* news = Read<eMsg::eRefreshOnlineAndOutLine>(extra);
        const auto info = news ? Find(news->role()) : nullptr;
        if (!info) return false;
        // A success() that is true is stored as 0 and false as 1. AddFriend compares with 0 in the
        // same sense.
        info->set_isonline(news->success() ? 0 : 1);
        ShowFriends();
    } else {
        const bool isGift = Read<eMsg::eUpdateFriendRedPoint>(extra);
        ShowNode(mNodes.giftPoint, isGift);
        // A new gift changes states in the friends list, so it is asked for again, but just while
        // that page is in view. The answer goes through GetFriendsList.
        if (isGift && mNodes.pages[eMyFriends] && mNodes.pages[eMyFriends]->IsActive())
            GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_GET_FRIEND_RANKING, gin::role::GetFriendRanking());
    }
    return false;
}

}  // namespace cr
