#pragma once
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "lobby/lobby_types.h"

namespace gin::role {
class CollcetMsg;
class FriendList;
}  // namespace gin::role

namespace cr {

/// The others: friends, who is not heard, what was said, and the mail.
struct People {
    static People& Get();
    template <class T>
    using List = std::vector<std::shared_ptr<T>>;

    List<gin::role::FriendList> friendsList;
    std::vector<std::string> facebookFriendsList;
    std::shared_ptr<gin::role::FriendList> GetFriendItemData(std::string_view id) const;
    bool IsContainFriend(std::string_view id) const { return GetFriendItemData(id) != nullptr; }
    void UpdateFriendsSendGoldState(const List<gin::role::FriendList>& friends, bool isSend);
    void UpdateFriendsSendGoldState(std::string_view id, bool isSend);
    bool blessRedPoint() const { return _blessRedPoint; }
    void SetBlessRedPoint(bool on);

    std::vector<std::string> mBlackList;
    void AnalysisBlackList(std::string_view text);
    bool IsContainInBlackList(std::string_view role) const;
    bool IsEmptyBlackList() const { return mBlackList.empty(); }
    void AddBlackList(const std::string& role);
    void RemoveBlackList(std::string_view role);
    void Block(const std::string& role);  ///< for good, also at the server

    /// A stranger who was refused may not ask again for a while: their questions could cover one's screen for good.
    void Refuse(const std::string& role);
    bool MayAsk(const std::string& role) const;

    using ChatLines = std::deque<globalChatDataItem>;
    static constexpr size_t kMostChatLines = 50;
    ChatLines lobbyChatBackupsDatas, lobbyChatDatas, tableChatDatas;
    int unread = 0;     ///< lines of the lobby's chat
    std::string draft;  ///< what is being typed: a lost link closes the chat
    struct Unheard {
        std::string words;
        double since = 0;
        bool isReturned = false;  ///< to the player, who may say it again
    } unheard;                    ///< the last line, until the server sends it to all
    eChatColor mColorSetting = eChatColor::eWhite;
    std::vector<int> mBuyedEmojis;

    List<gin::role::CollcetMsg> collectCoinsList;  ///< mails with something in them
    bool CanBeCollected(const gin::role::CollcetMsg& mail) const;

    std::string mInviteCode;
    static inline std::string sInvitationMark = "<CARDROOM";  ///< how an invitation begins
    void InvitationCode();  ///< redeems the invitation on the clipboard, if there is one

private:
    bool _blessRedPoint = false;
    std::map<std::string, double> mSilentUntil;  ///< who was refused
};

}  // namespace cr
