#pragma once
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/msg_mgr.h"
#include "core/view_nodes.h"
#include "engine/node.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace gin::role {
class FriendList;
}

namespace cr {

class RecyclingList;
class S2CMsgData;
class TextField;

/// A page of the settings: of which friends the player wants to hear when they come online.
class PushFriends : public Component, public IMsg {
public:
    void OnCreate() override;
    void OnDestroy() override;
    void Ask();   ///< the server keeps the choice
    void Show();  ///< in the language of the moment
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void FillRow(Node* row, int index);
    void OnClickBtnAdd(int index);
    void OnClickExchangeChooseAllState();
    void InputFinishSearchTargetItem(const std::string& text);
    void OnClickCreate();
    void RecieveNotificationList(const S2CMsgData& data);
    void ResponseSendNotificationList(const S2CMsgData& data);
    bool AreAllChosen() const;

    struct Nodes {
        Ref<RecyclingList> list;
        Ref<Node> row, nobody;
        Ref<TextField> search;
        Ref<Node> chooseAll, allMark;
        Ref<Text> count;
        Ref<Node> save;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::set<std::string> mChosen;
    bool mIsKnown = false;  ///< the server has told whom the player chose before
    std::string mSearch;
    std::vector<std::shared_ptr<gin::role::FriendList>> mFound;  ///< the rows
    Tween mSaving;
};

}  // namespace cr
