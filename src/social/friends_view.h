/*
 * Declares the page for friends, rankings and ignored players. Its vectors are the data behind the
 * rows, its node arrays are indexed by tab, and its handlers live from OnShow to OnHide.
 */
#pragma once
#include <array>

#include "contracts/role_compete.pb.h"
#include "contracts/role_social.pb.h"
#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "net/net_mgr.h"
#include "social/people_rows.h"

namespace cr {

/// Friends and rankings, who is ignored, and gifts between friends.
class friends_view : public PageView, public IMsg {
public:
    // The values index tabs, tabMarks, pages and noRows, so their order must match the names in
    // kNodes. eTabs is the size of those arrays.
    enum eTab { eTop25, eMyFriends, eBestOfDay, eBlackList, eTabs };

    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnUpdate() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void OnTab(int tab);
    void Fold(Action gone) override;
    // keepPlace is handed on to ShowRows.
    void ShowFriends(bool keepPlace = true);

    void GetTop25List(const S2CMsgData& data);
    void GetDailyList(const S2CMsgData& data);
    void GetFriendsList(const S2CMsgData& data);
    void ResponseBlackListInfo(const S2CMsgData& data);
    void GiveGiftState(const S2CMsgData& data);
    void CollectBless(const S2CMsgData& data);
    void ResponseBlackListResult(const S2CMsgData& data);

    void AddFriend(const gin::role::FriendList& info);
    void RemoveFriend(std::string_view role);
    void AddToBlackList(const std::string& role);
    // Null when the role is not in mFriends.
    FriendPtr Find(std::string_view role) const;

    struct Nodes {
        Ref<Node> mask, panel, close;
        Ref<Text> time;
        Ref<Node> more, invite;
        std::array<Ref<Node>, eTabs> tabs, tabMarks, pages, noRows;
        Ref<Node> giftPoint;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    // Row callbacks hold pointers to these two, so they are refilled in place.
    std::vector<gin::role::TopList> mTop, mToday;
    std::vector<FriendPtr> mFriends;  ///< with the player among them, if there are any
    std::vector<gin::role::BlackListItemInfo> mIgnored;
    double mTodayEnds = 0;  ///< in real time
    // The seconds last written to the text; -1 before the first time.
    int64_t mShownLeft = -1;
    // What OnShow registered, for OnHide to take back.
    std::vector<std::pair<eMsgId, NetMgr::Handler>> mHandlers;
};

}  // namespace cr
