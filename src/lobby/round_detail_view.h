#pragma once
#include <functional>
#include <vector>

#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "lobby/lobby_types.h"

namespace google::protobuf {
class Message;
}
namespace gin::common {
class PlayerInfo;
}

namespace cr {

enum class eMsgId;

/// The table where the players of the 10-card game wait for each other. The game sets it; without it nobody is there.
struct WaitingTable {
    std::function<std::vector<gin::common::PlayerInfo>()> GetRivals;  ///< seated, and not gone again
    std::function<void(eMsgId, const google::protobuf::Message&)> SendNetMsg;
    std::function<void()> Quit;  ///< back to the lobby
    static WaitingTable& Get();
};

/// The last look at a table: its rules, and whether to play there. At a table of the 10-card game, where the player
/// sits already, it waits for the other one.
class roundDetail_view : public UIBase, public IMsg {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnUpdate() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void InitData();
    void InitGinRummy();
    void FollowRivals();
    void RivalEnterCallBack(const gin::common::PlayerInfo& rival);
    void PlayerLeave();
    void MarryGin10Confirm();
    void OnClickReady();
    void OnClickLeave();
    void SetTime(int seconds);
    void SetReady(const char* labelKey, bool on);
    void SetAmin(const std::string& text, const Ref<Node>& label);
    void HideSelf();

    struct Nodes {
        Ref<Node> mask, leave, ready;
        Ref<Text> readyWord, seconds, game;
        std::array<Ref<Node>, 3> rules;
        std::array<Ref<Text>, 3> labels, values;
        Ref<Node> others, nobody, rival;  ///< who sits across: people of other games, nobody yet, or the rival
        Ref<Node> waiting, hostWaiting;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    int _targetTime = 5;
    float mul_time = 0;
    bool time_over = false;    ///< it is leaving
    bool isGin10Type = false;  ///< waits at a table
    bool isMatc = false;       ///< the other one is there
    bool isAffirm = false;     ///< and the player is ready
};

}  // namespace cr
