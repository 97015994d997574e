#pragma once
#include <array>
#include <set>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "net/net_mgr.h"
#include "social/people_rows.h"

namespace gin::role {
class PushAddFriendQuery;
}

namespace cr {

/// Whom a player can invite to the table: those whom the server proposes, and friends.
class privat_friends_view : public PageView, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    enum ePage { ePlayers, eFriends, ePages };

    void ShowPage(ePage page);
    void TakeFriends();
    void FollowSeats();
    void Refresh(ePage page);
    void ShowRow(ePage page, Node* row, int index);
    void GetPlayers(const S2CMsgData& data);
    void Invite(const std::vector<std::string>& roles, const char* words) const;
    void InviteOne(const std::string& role);
    void InviteAll();
    void Fold(Action gone) override;

    struct Nodes {
        Ref<Node> mask, panel, close, inviteAll;
        std::array<Ref<Node>, ePages> tabs, tabMarks, lists;
        Ref<Node> noPlayers;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::array<std::vector<FriendPtr>, ePages> mPeople;
    std::set<std::string> mInvited;
    ePage mPage = ePlayers;
};

/// Somebody wants to be friends: slides down over everything, and stays until it is answered or the player logs out.
class friendAddTips : public Component {
public:
    static void Open(Node* place, const gin::role::PushAddFriendQuery& ask);
    void Show(const gin::role::PushAddFriendQuery& ask);
    void OnUpdate() override;

private:
    void Answer(eMsgId id);
    std::string mRole;
    float mHeight = 0;
};

}  // namespace cr
