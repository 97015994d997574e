#pragma once
#include <map>
#include <memory>
#include <vector>

#include "engine/tween.h"
#include "lobby/lobby_types.h"

namespace gin::role {
class ActiveType;
class RewardItem;
class S2CLuckySpinData;
}  // namespace gin::role

namespace cr {

/// What the server gives: help for the bankrupt, activities, rewarded videos, the lucky spin.
struct Rewards {
    static Rewards& Get();

    int brokenValue() const;               ///< who has less gold is bankrupt
    bool BrokeHelp() const;                ///< help is due
    void OpenBroke(bool isAsked = false);  ///< offers it when its turn comes; who wants to play sees it at once
    void AddBrokeHelp();                   ///< after the table
    void ForgetBroke();                    ///< gold came in before it was offered

    std::map<ActivityType, std::shared_ptr<gin::role::ActiveType>> openActivityItemDic;
    std::vector<Tween> activityTweens;  ///< they count the seconds down
    bool IsOpenSpinActivity() const { return openActivityItemDic.count(ActivityType::LuckSpin) > 0; }

    std::vector<std::shared_ptr<gin::role::RewardItem>> mCurRewardFromAdsItemList;
    bool mCurRewardFromAdsGainedFinish = false;
    int mRewardFromAdsTotalSurplusTime = 0;  ///< seconds until they start anew
    Tween totalSurplusTime_RewardFromAds, mCurItemSurplusTime_RewardFromAds;
    void UpdateCurrentTween_RewardFromAds(Tween countdown);
    void ReleaseDataWhenRewardsFromAdsFinsihed();

    std::shared_ptr<gin::role::S2CLuckySpinData> _curLuckSpinData;  ///< none until the server speaks
    std::vector<int> spinTaskStateList, lastRewardIndexList;
    bool spinFinish = false;

    static std::string UnpaidLesson();  ///< where the store keeps the last finished one, until its reward comes

    std::map<eRedPointEnum, bool> mRedPointFreshs;
    bool GetRedPointShow(eRedPointEnum point) const;
};

}  // namespace cr
