/*
 * Fills the rows about players that several views share, and runs the lists that hold them. A
 * friend's row is built in layers: PersonRow fills in the player, FriendRow adds presence and
 * gifts, and ShowInvite can then put an invitation in place of the gifts. Rows are used again for
 * other people, so each layer sets both what is shown and what a tap does. A view calls SetupRows
 * once and ShowRows whenever its data has changed.
 */
#include "social/people_rows.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/role_info.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

struct PersonNodes {
    Node* stripe;
    Image* head;
    Text *name, *gold, *level;
};
const ViewNodes<PersonNodes> kPerson("friends_view", "ViewNode_tr/friendsNode_tr/row_tr",
                                     {{"interval_img", &PersonNodes::stripe},
                                      {"head_img", &PersonNodes::head},
                                      {"name_txt", &PersonNodes::name},
                                      {"coin_txt", &PersonNodes::gold},
                                      {"lv_txt", &PersonNodes::level}});
// Rows of this prefab are also searched with kPerson, so its children must keep the same names
// below the row.
const ViewPaths kGuest("prefab/ui/privat_friends_view", kPerson.GetPaths("ViewNode_tr/MyFriendsNode_tr/row_tr"));

struct FriendNodes {
    Node *here, *away, *give, *take, *gift;
};
const ViewNodes<FriendNodes> kFriend("friends_view", "ViewNode_tr/friendsNode_tr/row_tr",
                                     {{"onlinePoint", &FriendNodes::here},
                                      {"outlinePoint", &FriendNodes::away},
                                      {"btnSendGold", &FriendNodes::give, kMayLack},
                                      {"btnSendedGold", &FriendNodes::take, kMayLack},
                                      {"gift", &FriendNodes::gift, kMayLack}});
const ViewPaths kFriendGuest("prefab/ui/privat_friends_view", kFriend.GetPaths("ViewNode_tr/MyFriendsNode_tr/row_tr"));

struct InviteNodes {
    Node* invite;
};
const ViewNodes<InviteNodes> kInvite("privat_friends_view", "ViewNode_tr/MyFriendsNode_tr/row_tr",
                                     {{"btnInvite", &InviteNodes::invite, kMayLack}});

struct ListNodes {
    RecyclingList* list;
    Node *row, *empty;
};
const ViewNodes<ListNodes> kList("friends_view", "ViewNode_tr/friendsNode_tr",
                                 {{"list_tr", &ListNodes::list},
                                  {"row_tr", &ListNodes::row},
                                  {"empty_tr", &ListNodes::empty}});
const ViewPaths kGuests("prefab/ui/privat_friends_view", kList.GetPaths("ViewNode_tr/MyFriendsNode_tr"));
const ViewPaths kMails("prefab/ui/mail_view", kList.GetPaths("contentBg"));

void Bind(Node* button, PointerCall click) {
    if (button) ButtonWarp::Get(button, kClick)->SetClickFunc(std::move(click));
}

}  // namespace

// A request is dropped only while another is open and less than 5 seconds old. With one sent at
// 20, a tap at 23 does nothing, and one at 25 is sent even if no answer came.
void AskProfile(const std::string& role) {
    constexpr double kPatience = 5;  // an answer that never came must not hold up the next one
    static double sAsked = 0;
    const double now = Engine::Get().GetRealTime();
    if (!RoleDisplayInfo::CanBeAsked() && std::abs(now - sAsked) < kPatience) return;
    RoleDisplayInfo::CanBeAsked() = false;
    sAsked = now;
    gin::role::GetRoleInfo ask;
    ask.set_role(role);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_GET_ROLE_INFO, ask);
}

void PersonRow::Show(Node* row, int index) const {
    const PersonNodes n = kPerson.Find(row);
    ShowNode(n.stripe, index % 2);
    AvatorSetUtil::Instance()->SetImage(n.head, head.icon(), head.avator(), true);
    // The role is copied, since this PersonRow may be a temporary, as it is in FriendRow::Show,
    // and is gone by the time of the tap.
    EventListener::get(n.head->GetNode())->onClick = [role = role] { AskProfile(role); };
    ShowAside(n.name, GameLobby::ShowpPlayerName(head.name(), !isWhole));
    ShowAside(n.gold, Amount(gold));
    ShowText(n.level, std::to_string(level));
}

void FriendRow::Show(Node* row, int index, const FriendPtr& info) {
    PersonRow{info->role(), info->headinfo(), info->gold(), LevelFormula::TranslateExp2Lv(info->exp())}.Show(row,
                                                                                                             index);
    // An isonline of 0 means that the friend is online. For the player's own row neither point is
    // shown, and ShowGifts hides the gifts as well.
    const bool isOther = !RoleInfo::Instance()->isSelfId(info->role()), isHere = info->isonline() == 0;
    const FriendNodes n = kFriend.Find(row);
    ShowNode(n.here, isOther && isHere);
    ShowNode(n.away, isOther && !isHere);
    // A reused row may still show an invitation. Since this hides it and ShowGifts brings the
    // gifts back, ShowInvite has to be called after Show.
    ShowNode(kInvite.Find(row).invite, false);
    ShowGifts(row, *info);
    Bind(n.give, [info] {
        gin::role::SendFriendGiftReq gift;
        constexpr int kBlessing = 7;
        gift.set_frole(info->role());
        gift.set_gifttype(kBlessing);
        GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift);
    });
    // The state is read at the tap, not when the row was filled. It is set to CollectBless without
    // waiting for the answer, so a second tap gets the tip instead of sending another request. The
    // row is held as a Ref because it may be gone by then.
    const PointerCall open = [info, row = Ref(row)] {
        if (info->blessstate() != gin::role::EachBless)
            return TipsMessage::Open(Localization::GetStr("FRIEND_GIVE_FIRST"));
        gin::role::CollectBlessGiftReq collect;
        collect.set_frole(info->role());
        GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_COLLECT_BLESS_GIFT, collect);
        info->set_blessstate(gin::role::CollectBless);
        if (row) ShowGifts(row.Get(), *info);
    };
    for (Node* gift : {n.take, n.gift}) Bind(gift, open);
}

/// Who has been given something gives back first.
void FriendRow::ShowGifts(Node* row, const gin::role::FriendList& info) {
    const auto state = info.blessstate();
    const bool isOther = !RoleInfo::Instance()->isSelfId(info.role());
    // DefaultBless shows only the give button, ReceiveBless the give button and the gift,
    // EachBless the take button and the gift. In other states, such as CollectBless, none of the
    // three is shown.
    const bool isGiven = state == gin::role::ReceiveBless || state == gin::role::EachBless;
    const FriendNodes n = kFriend.Find(row);
    ShowNode(n.give, isOther && (state == gin::role::DefaultBless || state == gin::role::ReceiveBless));
    ShowNode(n.take, isOther && state == gin::role::EachBless);
    ShowNode(n.gift, isOther && isGiven);
}

// The button is bound even when invite is empty, so that a reused row doesn't keep the invitation
// of the person it showed before.
void FriendRow::ShowInvite(Node* row, const Action& invite) {
    const FriendNodes n = kFriend.Find(row);
    for (Node* gift : {n.give, n.take, n.gift}) ShowNode(gift, false);
    Node* button = kInvite.Find(row).invite;
    ShowNode(button, static_cast<bool>(invite));
    Bind(button, invite);
}

void SetupRows(Node* page, RecyclingList::Fill fill, RecyclingList::Key key) {
    const ListNodes n = kList.Find(page);
    n.list->Setup(n.row, std::move(fill), std::move(key));
}

// Also called with an unchanged count when only the contents of rows have changed, as after an
// invitation; callers rely on the rows being filled again.
void ShowRows(Node* page, size_t count, bool keepPlace) {
    const ListNodes n = kList.Find(page);
    ShowNode(n.empty, count == 0);
    n.list->SetCount(static_cast<int>(count), keepPlace);
}

}  // namespace cr
