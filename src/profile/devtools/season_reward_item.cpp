/*
 * Fills one row of the season's ladder from its row number and reward state, and sends the claim
 * when the row's button is clicked. InitData stores the number that OnClickGetReward later puts
 * into the message, so it has to run before a click can name the right row. A click alone does not
 * change what the row shows; that takes another InitData with the new state.
 */
#include "profile/devtools/season_reward_item.h"

#include "contracts/common.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

struct RowNodes {
    Node *head, *take;
    Text *name, *gold, *state;
};
const ViewNodes<RowNodes> kRow("seasonRewardItem", {{"seasonRankHead", &RowNodes::head},
                                                    {"seasonRankHead/rankDesLabel", &RowNodes::name},
                                                    {"coins/value", &RowNodes::gold},
                                                    {"btnReward", &RowNodes::take},
                                                    {"stateDesLabel", &RowNodes::state}});

}  // namespace

int GetRankRewards(int row) {
    // Rows count from 0 through the stars of all tiers. With 4 tiers of 5 stars, say, the last is
    // 19, and row 25 would read the reward of row 19.
    const int last = SeasonManager::kTiers * SeasonManager::kStars - 1;
    return XLuaMgr::Instance()->season.GetInt(std::clamp(row, 0, last), "reward");
}

void seasonRewardItem::InitData(int rowId, eSeasonRewardState state) {
    using enum eSeasonRewardState;
    mRankId = rowId;
    const RowNodes n = kRow.Find(GetNode());
    const auto* season = SeasonManager::Instance();
    SeasonManager::ShowHead(n.head, season->GetRank(rowId), season->GetStarsNum(rowId));
    ShowText(n.name, SeasonManager::GetName(season->GetRank(rowId)));
    ShowText(n.gold, std::to_string(GetRankRewards(rowId)));
    ButtonWarp::Get(n.take, kClick)->SetClickFunc({this, &seasonRewardItem::OnClickGetReward});
    // Any other state leaves the button and the state text as they were.
    if (state != eNoReach && state != eGained && state != eNoGain) return;
    ShowNode(n.take, state == eNoGain);
    n.state->GetNode()->SetActive(state != eNoGain);
    ShowText(n.state, Localization::GetStr(state == eGained ? "ROLE_16" : "ROLE_17"));
}

void seasonRewardItem::OnClickGetReward() {
    gin::common::SeasonNeedIndex claim;
    claim.set_rewardindex(mRankId);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_SEASON_BOX_REWARD, claim);
}

}  // namespace cr
