#pragma once
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "core/view_nodes.h"
#include "engine/text.h"

namespace gin::role {
class PrivateGameInviteNotify;
class RoomChipInfo;
}  // namespace gin::role

namespace cr {

/// An invitation to a friend's table, alone on the screen. It goes by itself.
class private_room : public UIBase, public IMsg {
public:
    static constexpr int kSeconds = 10;  ///< that it stays
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnUpdate() override;
    ViewType GetViewType() const override { return ViewType::Pop; }
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void InitData();
    void ChipsDataInit();
    void OnClickAccept();
    void OnClickClose();
    void Dismiss();  ///< without a no: this friend may ask again
    void Slide(bool in, Action then = {});

    struct Nodes {
        std::array<Ref<Node>, 4> moving;  ///< the parts that slide in
        Ref<Node> close, accept, block, title;
        Ref<Text> seconds, game;
        std::array<Ref<Text>, 3> labels, values;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::shared_ptr<const gin::role::PrivateGameInviteNotify> PrivateGameInfo;
    std::shared_ptr<const gin::role::RoomChipInfo> mStake;  ///< none until the stakes are there
    int countDownTime = kSeconds;
    float _timeBuffer = 0;
    bool mIsDecided = false;  ///< the first of accepting, closing and the time's end counts
    std::vector<Vec2> mRest;  ///< where its moving parts belong, as the template writes it
};

}  // namespace cr
