#include "profile/devtools/season_reward_item.h"

#include "contracts/common.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/xlua_mgr.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {

int GetRankRewards(int row) {
    const int last = SeasonManager::kTiers * SeasonManager::kStars - 1;
    return XLuaMgr::Instance()->season.GetInt(std::clamp(row, 0, last), "reward");
}

void seasonRewardItem::InitData(int rowId, eSeasonRewardState state) {
    using enum eSeasonRewardState;
    mRankId = rowId;
    Node* n = GetNode();
    const auto* season = SeasonManager::Instance();
    SeasonManager::ShowHead(n->Find("seasonRankHead"), season->GetRank(rowId), season->GetStarsNum(rowId));
    ShowText(n, "seasonRankHead/rankDesLabel", SeasonManager::GetName(season->GetRank(rowId)));
    ShowText(n, "coins/value", std::to_string(GetRankRewards(rowId)));
    ButtonWarp::Get(n->Find("btnReward"), kClick)->SetClickFunc({this, &seasonRewardItem::OnClickGetReward});
    if (state != eNoReach && state != eGained && state != eNoGain) return;
    ShowPart(n, "btnReward", state == eNoGain);
    ShowPart(n, "stateDesLabel", state != eNoGain);
    ShowText(n, "stateDesLabel", Localization::GetStr(state == eGained ? "ROLE_16" : "ROLE_17"));
}

void seasonRewardItem::OnClickGetReward() {
    gin::common::SeasonNeedIndex claim;
    claim.set_rewardindex(mRankId);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_SEASON_BOX_REWARD, claim);
}

}  // namespace cr
