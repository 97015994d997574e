/*
 * Keeps what the lobby knows of friends, blocked players, chat, mail and invitations. The handlers
 * bound in AddPeopleHandlers change the lists in People first and then Tell the views, so a
 * listener finds the new state. The blacklist holds back lobby chat and friend requests as they
 * arrive, and blocking somebody also removes the lines of his that are already kept. Some
 * GameLobby methods that use the same data are defined here too.
 */
#include "lobby/people.h"

#include <unordered_set>

#include "boot/platform_bridges.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/system_setting.h"
#include "core/tips_message.h"
#include "core/top_view.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/rich_text.h"
#include "engine/text.h"
#include "lobby/chat_red_point.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/offers.h"
#include "lobby/role_info.h"
#include "lobby/view_inputs.h"

namespace cr {
namespace {

// Limits for text that other players have written; OneLine and PlayerName receive them before it
// is shown.
constexpr size_t kLongestLine = 240, kLongestName = 60;

void Toast(std::string_view key) {
    TipsMessage::Open(Localization::GetStr(key));
}

// --- Friends

/// In place of what was known of the same friend: the server may say it twice.
void PutFriend(const gin::role::FriendList& info) {
    // A known friend's entry is replaced by a new object, not altered. Whoever still holds the old
    // pointer keeps the old data, which matters to UpdateFriendsSendGoldState.
    auto item = std::make_shared<gin::role::FriendList>(info);
    auto& list = People::Get().friendsList;
    auto old = std::find_if(list.begin(), list.end(), [&](auto& f) { return f->role() == info.role(); });
    if (old == list.end())
        list.push_back(item);
    else
        *old = item;
    Tell(eMsg::eRefreshLobbyFriendFunctionRedPoint);
    Tell(eMsg::eRefreshFriendListWhenAdd, *item);
}

void FriendsListRequest(GameLobby&, gin::role::RetFriendList& push) {
    // This push is the complete list, so whoever is not in it is a friend no more.
    People::Get().friendsList.clear();
    for (auto& f : *push.mutable_data())
        People::Get().friendsList.push_back(std::make_shared<gin::role::FriendList>(std::move(f)));
    Tell(eMsg::eRefreshLobbyFriendFunctionRedPoint);
    // Mail is told as well, because CanBeCollected looks into the list of friends.
    Tell(eMsg::eRefreshLobbyMailFunctionRedPoint);
}

void AddFriendPopPanel(GameLobby&, gin::role::PushAddFriendQuery& ask) {
    auto& show = RoomHooks::Get().people.askFriend;
    // A request is dropped without a word if the player has switched requests off, no room has
    // supplied the dialog, or MayAsk says no.
    if (!SystemSetting::Instance()->FriendsRequest() || !show || !People::Get().MayAsk(ask.role())) return;
    top_view* top = UIManager::Instance()->GetTopView();
    if (!top) return;
    Node* place = top->GetNode()->Find("friendAddTips");
    if (!place) place = top->GetNewChildRoot("friendAddTips");
    // While that node exists, further requests are dropped, not queued.
    if (!place->Find("addFriendPopNode")) show(place, ask);  // one at a time
}

void AddFriendAgreeResponse(GameLobby&, gin::role::RetAgreAddFriend& answer) {
    // An answer without head information names nobody who could be listed.
    if (answer.info().has_headinfo()) PutFriend(answer.info());
}

void AddFriendSuccessResponse(GameLobby&, gin::role::RetFriendForAmInfo& answer) {
    PutFriend(answer.info());
    TipsMessage::Open(Localization::Format("FRIEND_tips_3", PlayerName(answer.info().headinfo().name(), kLongestName)));
}

void AddFriendRefuseResponse(GameLobby&, gin::role::RetDelQueryFriend& answer) {
    if (!answer.success()) return LogError("dispear error by system");
    TipsMessage::Open(Localization::Format("FRIEND_tips_2", PlayerName(answer.name().headinfo().name(), kLongestName)));
}

void UpdateStateOnlineAndOutline(GameLobby&, gin::role::RetFriendOnLine& push) {
    if (auto item = People::Get().GetFriendItemData(push.role())) {
        // The flag is reversed: 0 stands for online and 1 for offline.
        item->set_isonline(push.success() ? 0 : 1);
        item->set_roomnum(0);  // whoever has just come or gone sits nowhere
    }
    // Told even when the role is not in the list, with the push itself as the news.
    Tell(eMsg::eRefreshOnlineAndOutLine, push);
    Tell(eMsg::eRefreshLobbyFriendFunctionRedPoint);
}

void RemoveFriendShipMsg(GameLobby&, gin::role::RetDelFriend& push) {
    std::erase_if(People::Get().friendsList, [&](auto& f) { return f->role() == push.info().role(); });
    Tell(eMsg::eRefreshLobbyFriendFunctionRedPoint);
    Tell(eMsg::eRefreshFriendListWhenDelete, push.info().role());
}

void UpdateBlessRedPoint(GameLobby&, gin::role::BlessGiftNotify& push) {
    People::Get().SetBlessRedPoint(push.hasblessgift());
}

/// Heard here, since the page that asked may be closed by now.
void BlackListResult(GameLobby&, gin::role::ResultBlackList& answer) {
    // The server did not carry out the change, so the local list stays as it is.
    if (answer.result() == -1) return;
    // Removal goes on without an event; only an addition is told to the page.
    if (answer.type() == gin::role::ResultBlackList::OptDel) People::Get().RemoveBlackList(answer.targetrole());
    if (answer.type() != gin::role::ResultBlackList::OptAdd) return;
    People::Get().AddBlackList(answer.targetrole());
    Tell(eMsg::eRefreshBlackListWhenAdd, answer);
}

void ResponseUserInfo(GameLobby&, gin::role::RetRoleInfo& answer) {
    const auto& info = answer.baseinfo();
    const auto& head = info.headinfo();
    // The shared record is emptied before it is filled, so nothing of the player who was looked at
    // before can remain in it.
    RoleDisplayInfo& shown = RoleDisplayInfo::GetSelected() = {};
    shown.roleId = info.role();
    shown.name = head.name();
    shown.icon = head.icon();
    shown.avator = head.avator();
    shown.exp = info.exp();
    shown.gold = info.gold();
    shown.gem = info.gems();
    shown.winMax = info.hig_win();
    shown.win = info.win();
    shown.lost = info.lost();
    shown.chat = info.chat();
    shown.root_time = info.room_time();
    // Two values share one number: the low six bits are the area and the next two the gender. 133
    // is 10000101 in binary, which gives area 5 and gender 2.
    shown.area = info.area() & 0x3f;
    shown.gender = info.area() >> 6 & 3;
    UIManager::Instance()->OpenView("roleinfo_view_v2");
}

// --- Chat

void Append(People::ChatLines& lines, const globalChatDataItem& line) {
    // Testing for equality is enough because ChatHostory also keeps to the limit. A full list
    // loses its oldest line for the new one.
    if (lines.size() == People::kMostChatLines) lines.pop_front();
    lines.push_back(line);
}

/// The player's own line is back: it need not be kept any more.
void Heard(const globalChatDataItem& line) {
    // Any line of his own clears it, whatever the line says.
    if (RoleInfo::Instance()->isSelfId(line.id)) People::Get().unheard = {};
}

globalChatDataItem MakeLine(const gin::role::S2CChat& chat) {
    static constexpr const char* kMasks[] = {"{0}", "<color=#44a5ff>{0}</color>", "<color=#42e14a>{0}</color>",
                                             "<color=#ff34f8>{0}</color>"};
    const int type = chat.messagetype();
    // The type comes from the server, so a number outside the table falls back to the first, plain
    // mask.
    const char* mask = kMasks[type >= 0 && type < static_cast<int>(std::size(kMasks)) ? type : 0];
    // The message is quoted before it goes into the mask. Tags that a player types thus appear as
    // text, and only the mask's colour takes effect.
    return {chat.role_id(), PlayerName(chat.name(), kLongestName),
            Localization::FormatText(mask, {RichText::Quote(OneLine(chat.messagecontext(), kLongestLine))}),
            chat.seasonsmalllev()};
}

void LobbyChatInfo(GameLobby&, gin::role::S2CChat& chat) {
    // Comes first, so that a blocked player neither adds a line nor raises the unread count.
    if (People::Get().IsContainInBlackList(chat.role_id())) return;
    const globalChatDataItem line = MakeLine(chat);
    Heard(line);
    // The backup list is the one that ChatHostory compares and extends; the other one gets live
    // lines only.
    Append(People::Get().lobbyChatBackupsDatas, line);
    Append(People::Get().lobbyChatDatas, line);
    ++People::Get().unread;
    ChatRedPoint::Instance()->AddWordChat();
    Tell(eMsg::eRefreshLobbyChat);
    Tell(eMsg::eRefreshLobbyChatTips, line);
}

bool IsSame(const globalChatDataItem& a, const globalChatDataItem& b) {
    // The season level is left out of the comparison, so a line is recognised even if only that
    // differs.
    return a.id == b.id && a.content == b.content && a.name == b.name;
}

/// The newest lines fill what room is left. After a reconnect, most are known: each line that is here stands for one
/// of them, so that what was said twice stays twice.
void ChatHostory(GameLobby&, gin::role::S2CChatList& history) {
    if (history.chats().empty()) return;
    auto& lines = People::Get().lobbyChatBackupsDatas;
    // A copy from which lines are crossed off, while the real list stays whole. With A, B, B known
    // and A, B, B, B in the history, three are crossed off and one B is new.
    People::ChatLines known = lines;
    std::vector<globalChatDataItem> news;
    for (auto& chat : history.chats()) {
        if (People::Get().IsContainInBlackList(chat.role_id())) continue;
        globalChatDataItem line = MakeLine(chat);
        const auto old = std::find_if(known.begin(), known.end(), [&](auto& k) { return IsSame(k, line); });
        if (old == known.end())
            news.push_back(std::move(line));
        else
            known.erase(old);
    }
    // Every new line counts as heard, even one that finds no room below.
    for (auto& line : news) Heard(line);
    // The subtraction cannot wrap, since the list never holds more than the limit. With room for 2
    // and 5 new lines, the last 2 are added.
    const size_t fitting = std::min(news.size(), People::kMostChatLines - lines.size());
    lines.insert(lines.end(), news.end() - static_cast<ptrdiff_t>(fitting), news.end());
    // A copy is sent, so the listener's line does not depend on what happens to the list
    // meanwhile.
    if (!lines.empty()) Tell(eMsg::eRefreshLobbyChatTips, globalChatDataItem(lines.back()));
}

void ResponseNoTalkInfo(GameLobby&, gin::role::S2CForbiddenChat& push) {
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("LOBBY_TIPS_5"),
                                          Localization::Format("LOBBY_TIPS_6", push.fobiddenhours()), {},
                                          Localization::GetStr("TUT_MSG_BUTTON_6"));
}

void GetEmojiInfos(GameLobby&, gin::role::RetRoleEmojiInfo& push) {
    // The push holds all bought emojis and replaces what was known.
    People::Get().mBuyedEmojis.assign(push.data().begin(), push.data().end());
    Tell(eMsg::eGetBuyedEmojiInfo);
}

void BuyEmojiRes(GameLobby&, gin::common::RetBoolMsg& answer) {
    if (!answer.success()) return LogError("购买表情失败！");
    Toast("EMOJI_tips_2");
}

// --- Mail and invitations

void ReceiveMailCollectCoinsData(GameLobby&, gin::role::SetCollectMail& push) {
    auto& list = People::Get().collectCoinsList;
    for (auto& mail : *push.mutable_data()) {
        // Unlike the friends' list, this push only adds. Mail with a known id is skipped, and the
        // entry that is here stays untouched.
        const bool known = std::any_of(list.begin(), list.end(), [&](auto& m) { return m->id() == mail.id(); });
        if (!known) list.push_back(std::make_shared<gin::role::CollcetMsg>(std::move(mail)));
    }
    Tell(eMsg::eRefreshMailCollectCoins);
    Tell(eMsg::eRefreshLobbyMailFunctionRedPoint);
}

/// "<CARDROOM:role,code:anything"
struct Invitation {
    std::string role, code;
};
std::optional<Invitation> ReadInvitation(const std::string& text) {
    const auto first = text.find(':'), last = text.rfind(':');
    // Equal positions mean one colon or none at all. In "<CARDROOM:77,ab:x" the colons enclose
    // "77,ab", which gives role 77 and code ab.
    if (first == last || text.substr(0, first) != People::sInvitationMark) return {};
    const std::string middle = text.substr(first + 1, last - first - 1);
    const auto comma = middle.find(',');
    // A third colon makes the text invalid. The first comma divides it, so any later one belongs
    // to the code.
    if (comma == middle.npos || middle.find(':') != middle.npos) return {};
    return Invitation{middle.substr(0, comma), middle.substr(comma + 1)};
}

void GetCodeAward(GameLobby&, gin::role::InvitationCodeRewardRet& answer) {
    static constexpr const char* kWords[] = {"SHARED_48", "SETTINGS_INVITE_CODE_4", "SETTINGS_INVITE_CODE_8"};
    // Answers 1 to 3 select words 0 to 2; any other number shows nothing.
    if (answer.success() >= 1 && answer.success() <= 3) Toast(kWords[answer.success() - 1]);
    // Once is enough; but what the player has copied since stays.
    if (ReadInvitation(SDKUtil::GetTextFromClipboard())) SDKUtil::CopyStrShearPlate("");
}

}  // namespace

void AddPeopleHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROLE_RET_FRIEND_LIST, FriendsListRequest);
    h.On(eMsgId::CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, AddFriendPopPanel);
    h.On(eMsgId::CMD_S2C_ROLE_RET_AGREE_ADD_FRIEND, AddFriendAgreeResponse);
    h.On(eMsgId::CMD_S2C_ROLE_RET_FRIEND_FOR_AM_INFO, AddFriendSuccessResponse);
    h.On(eMsgId::CMD_S2C_ROLE_RET_DEL_QUERY_FRIEND, AddFriendRefuseResponse);
    h.On(eMsgId::CMD_S2C_ROLE_RET_FRIEND_ONLINE, UpdateStateOnlineAndOutline);
    h.On(eMsgId::CMD_S2C_ROLE_DEL_FRIEND, RemoveFriendShipMsg);
    h.On(eMsgId::CMD_S2C_ROLE_BLESS_GIFT_NOTIFY, UpdateBlessRedPoint);
    h.On(eMsgId::CMD_S2C_ROLE_BLACKLIST_RESULT, BlackListResult);
    h.On(eMsgId::CMD_S2C_ROLE_RET_ROLE_INFO, ResponseUserInfo);
    h.On(eMsgId::CMD_S2C_ROLE_CHAT, LobbyChatInfo);
    h.On(eMsgId::CMD_S2C_ROLE_CHAT_LIST, ChatHostory);
    h.On(eMsgId::CMD_S2C_FORBIDDEN_CHAT_INFO, ResponseNoTalkInfo);
    h.On(eMsgId::CMD_S2C_ROLE_RET_ROLE_EMOJI_INFO, GetEmojiInfos);
    h.On(eMsgId::CMD_S2C_ROLE_RET_SHOPING_EMOJI_TYPE, BuyEmojiRes);
    h.On(eMsgId::CMD_C2S_ROLE_SET_COLLECT_MAIL, ReceiveMailCollectCoinsData);  // the server does send it
    h.On(eMsgId::CMD_S2C_ROLE_INVITATION_CODE_RETURN, GetCodeAward);
}

// --- Friends

std::shared_ptr<gin::role::FriendList> People::GetFriendItemData(std::string_view id) const {
    auto f = std::find_if(friendsList.begin(), friendsList.end(), [&](auto& item) { return item->role() == id; });
    return f == friendsList.end() ? nullptr : *f;
}

void People::UpdateFriendsSendGoldState(const List<gin::role::FriendList>& friends, bool isSend) {
    // Entries are matched by object, not by role. One that PutFriend has replaced since the caller
    // took its list is not marked.
    const std::unordered_set<std::shared_ptr<gin::role::FriendList>> meant(friends.begin(), friends.end());
    for (auto& f : friendsList)
        if (meant.count(f)) f->set_issend(isSend);
}

void People::UpdateFriendsSendGoldState(std::string_view id, bool isSend) {
    if (auto f = GetFriendItemData(id)) f->set_issend(isSend);
}

void GameLobby::GetFaceBookFriendsData(const std::vector<std::string>& ids) {
    LogError("receive facebook friends :{}", ids.size());
    // An empty answer leaves the earlier list in place and asks the server nothing.
    if (ids.empty()) return;
    People::Get().facebookFriendsList = ids;
    gin::role::GetFaceBookFriendList list;
    list.mutable_frole()->Assign(ids.begin(), ids.end());
    SendNetMsg(eMsgId::CMD_C2S_ROLE_FACEBOOK_FRIEND_LIST, list);
}

void People::SetBlessRedPoint(bool on) {
    _blessRedPoint = on;
    Tell(eMsg::eUpdateFriendRedPoint, on);
}

// --- Who is not heard

void People::AnalysisBlackList(std::string_view text) {
    mBlackList.clear();
    // Entries are separated by semicolons and empty ones are skipped: "12;;34" gives 12 and 34.
    while (!text.empty()) {
        const size_t end = std::min(text.find(';'), text.size());
        if (end) mBlackList.emplace_back(text.substr(0, end));
        // The last entry may have no semicolon after it, and removing more than the text holds
        // would be undefined.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
}

bool People::IsContainInBlackList(std::string_view role) const {
    return std::find(mBlackList.begin(), mBlackList.end(), role) != mBlackList.end();
}

void People::AddBlackList(const std::string& role) {
    if (!IsContainInBlackList(role)) mBlackList.push_back(role);
    // The lines go from all three lists even if the role was blocked already, so calling this
    // again does no harm.
    for (ChatLines* lines : {&lobbyChatBackupsDatas, &lobbyChatDatas, &tableChatDatas})
        std::erase_if(*lines, [&](auto& line) { return line.id == role; });
    Tell(eMsg::eRefreshLobbyChat);
}

void People::Block(const std::string& role) {
    // Takes effect at once, without waiting for the server. Its later answer adds the same role
    // again, which AddBlackList tolerates.
    AddBlackList(role);
    gin::role::AddBlackList ask;
    ask.set_role(role);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_BLACKLIST_ADD, ask);
    Toast("PROFILE_BLOCKED");
}

void People::Refuse(const std::string& role) {
    constexpr double kSilence = 5 * 60;
    // Refusing the same player again starts the five minutes anew.
    mSilentUntil[role] = Engine::Get().GetRealTime() + kSilence;
}

bool People::MayAsk(const std::string& role) const {
    const auto silent = mSilentUntil.find(role);
    // Blocking outweighs everything, and friendship outweighs an earlier refusal. A stranger
    // refused at second 100 may ask again after second 400.
    return !IsContainInBlackList(role) &&
           (IsContainFriend(role) || silent == mSilentUntil.end() || Engine::Get().GetRealTime() > silent->second);
}

void People::RemoveBlackList(std::string_view role) {
    // Chat lines that were dropped when he was blocked do not come back.
    std::erase(mBlackList, role);
}

// --- Chat, names, invitations

void GameLobby::TableChatInfo(const globalChatDataItem& line) {
    Heard(line);
    Append(People::Get().tableChatDatas, line);
    Tell(eMsg::eRefreshTableChat);
}

std::string GameLobby::ShowpPlayerName(std::string_view orgName, bool single) {
    constexpr size_t kMost = 11, kKept = 10;
    std::string name(orgName);
    std::erase(name, '\n');
    name = PlayerName(name, kLongestName);
    // The size is in bytes, so a name of at most 11 bytes cannot have more than 11 characters and
    // needs no cuts.
    if (!single || name.size() <= kMost) return name;
    const std::vector<int> cuts = Text::GetCuts(name);
    // There is one cut more than there are pieces. A name of 12 letters keeps 10 and gets dots,
    // while one of 11 stays whole. Cutting at these positions does not split a character of
    // several bytes.
    return cuts.size() - 1 > kMost ? name.substr(0, static_cast<size_t>(cuts[kKept])) + "..." : name;
}

/// A gift from somebody who is no friend any more cannot be collected.
bool People::CanBeCollected(const gin::role::CollcetMsg& mail) const {
    // The pieces are views into the mail's own text and last only as long as it does.
    std::vector<std::string_view> parts;
    std::string_view rest = mail.annexs().fomattext();
    for (size_t at; (at = rest.find("#*")) != rest.npos; rest.remove_prefix(at + 2))
        parts.push_back(rest.substr(0, at));
    parts.push_back(rest);
    // There is at least one part, even for an empty text. "1#*5#*77" can be collected only while
    // 77 is a friend, "1#*5" names nobody and cannot be, and a text that begins with another kind
    // always can.
    return parts[0] != "1" || (parts.size() > 2 && IsContainFriend(parts[2]));
}

void People::InvitationCode() {
    const std::string text = SDKUtil::GetTextFromClipboard();
    // Other text on the clipboard is the normal case and ends here silently.
    if (!text.starts_with(sInvitationMark)) return;
    const auto invitation = ReadInvitation(text);
    if (!invitation) return LogWarning("邀请码不合法");  // and no word of what else the player copies
    // The player's own invitation, which he may have copied to send on, is not redeemed.
    if (invitation->role == RoleInfo::Instance()->mSelfId()) return;
    gin::role::InvitationCodeReward redeem;
    redeem.set_code(invitation->code);
    // The clipboard keeps the invitation for now; GetCodeAward empties it once the server has
    // answered.
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_INVITATION_CODE_REWARD, redeem);
}

}  // namespace cr
