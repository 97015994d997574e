#pragma once
#include "profile/season.h"

namespace cr {

/// The gold that a row of the season's ladder brings.
int GetRankRewards(int row);

/// One row of the ladder with its reward, on "prefab/ui/seasonRewardItem". The season's page shows boxes instead.
class seasonRewardItem : public Component {
public:
    static seasonRewardItem* Get(Node* node) { return node->GetOrAdd<seasonRewardItem>(); }
    void InitData(int rowId, eSeasonRewardState state);

private:
    void OnClickGetReward();  ///< the profile hears the answer
    int mRankId = -1;
};

}  // namespace cr
