#pragma once
#include <memory>

#include "core/msg_mgr.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "net/answers.h"

namespace gin::role {
class RewardAdsType;
class RewardItem;
}  // namespace gin::role

namespace cr {

/// Five rewards for five videos, one after the other. The lobby keeps the ladder and counts its seconds down.
class rewardsFromAds_view : public PopPage, public IMsg {
public:
    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Normal; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void UpdateDisplayState();
    void ShowSlot(Node* slot, int index, const gin::role::RewardItem& reward);
    void ShowCurrent(const gin::role::RewardItem& reward);
    void ShowReady(const gin::role::RewardItem& reward);
    void CountItDown(Node* text, int seconds);
    void OnClickWatch();
    void ReceiveReward(const gin::role::RewardAdsType& answer);

    struct Nodes {
        Ref<Node> mask, close, slots, timeLeft;
        Ref<Text> words;
        Ref<Node> buttons, ready, watch;
        std::array<Ref<Node>, 2> faces;  ///< of the button: what there is, how to get it
        Ref<Text> amount, collect;
        Ref<Node> gold, gems, notYet, later, nextTime;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    static constexpr int kSlots = 5;
    int mCurItemIndex = -1;  ///< -1: all are claimed
    Tween canGainRewardBtnTransTween;
    std::unique_ptr<Answers> mAnswers;
};

}  // namespace cr
