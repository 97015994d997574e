#pragma once
#include <array>
#include <memory>
#include <string>

#include "core/msg_mgr.h"
#include "core/view_nodes.h"
#include "engine/node.h"
#include "engine/tween.h"
#include "net/answers.h"

namespace gin::role {
class ReOnlineReward;
}

namespace cr {

/// Five steps of a day's play, each collected once, in a panel of every table. The button above it jumps while there
/// is something to collect.
class OnlineReward : public Component, public IMsg {
public:
    static int GetRewardsNum();               ///< how many the player has
    static bool GetIsRewardsCanGet();         ///< one waits
    static std::string GetRewardsSchedule();  ///< "2/5" are reached; green while one waits
    static int GetRewardsScheduleByInt();     ///< how many were reached
    static bool GetAwardIsGet(int step);

    OnlineReward() = default;
    OnlineReward(const OnlineReward&) = delete;
    void Init();
    void Show();
    void Hide();
    void OnDestroy() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void RefOlRewards();
    void SetRewardsState(int step);
    void RefGiftBagAmin();
    void ClosePanel();
    void Collect(int step);
    void ResponseGetRewards(const gin::role::ReOnlineReward& answer);

    struct StepNodes {
        Ref<Node> collect, collected;
        Ref<Text> sum, rounds;
    };
    static const ViewNodes<StepNodes> kStep;

    std::array<StepNodes, 5> mSteps;
    Ref<Node> mGift;
    Ref<Text> mReached;  ///< in the panel, the same as below the button
    Tween mBounce;
    std::unique_ptr<Answers> mAnswers;  ///< while it is shown
};

/// Adds it to every table.
void WatchOnlineRewards();

}  // namespace cr
