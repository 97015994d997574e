#pragma once
#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "social/people_rows.h"

namespace cr {

class TextField;

/// All that was said at the table, with a line to add and phrases beside it.
class gamechat_view : public PageView, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Refresh();
    void Send();
    void Fold(Action gone) override;
    bool IsKept() const override { return true; }

    struct Nodes {
        Ref<Node> panel, close, lines, line, phrases, phrase;
        Ref<TextField> field;
        Ref<Node> send;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
};

/// A card that sends gold by mail to one friend.
class sendGoldsItem : public Component {
public:
    static sendGoldsItem* Make(Node* parent, const FriendPtr& info);

private:
    void Send();
    FriendPtr mFriend;
};

/// For the gallery: what nothing in the game opens.
void MakePeoplePage(Node* page);

}  // namespace cr
