/*
 * Turns a row of the season table into what players see: a tier's name and emblem, its stars, and
 * the scores where the row starts and ends. Scores are read from the table, the player's own
 * standing from the lobby's player on each call.
 */
#include "profile/season.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

struct HeadNodes {
    Image* tier;
    std::array<Node*, SeasonManager::kStars> stars;
};
const ViewNodes<HeadNodes> kHead("rankUpdate_view", "ViewNode_tr/seasonRankHead",
                                 {{"", &HeadNodes::tier}, {"starsListNode/star_{}/show", &HeadNodes::stars}});
const ViewPaths kSeasonHead("prefab/ui/roleinfo_view_v2",
                            kHead.GetPaths("ViewNode_tr/seasonNode_tr/seasonRankHead_tr"));

}  // namespace

int SeasonManager::Clamp(int row) {
    // Rows run from 0 to 19: row 25 becomes 19, the fifth star of tier 3, and row -3 becomes 0.
    return std::clamp(row, 0, kTiers * kStars - 1);
}

int SeasonManager::GetNextRankIntegral(int row) const {
    // At least 1, because SeasonPage divides by it.
    return std::max(1, XLuaMgr::Instance()->season.GetInt(Clamp(row), "score"));
}

int SeasonManager::GetFloor(int row) const {
    // A row begins where the one before it ends: row 7 at the score of row 6, row 0 at 0.
    return Clamp(row) ? GetNextRankIntegral(Clamp(row) - 1) : 0;
}

const gin::common::SeasonInfo& SeasonManager::GetMySeasonInfo() const {
    return GameLobby::Instance()->GetPlayer().annexs().seanson();
}

std::string SeasonManager::GetName(int tier) {
    return Localization::GetStr(fmt::format("SEASON_LEVEL_{}", tier + 1));
}

std::string SeasonManager::GetSprite(int tier) {
    return fmt::format("ui_atlas/common/icon_level{}", tier + 1);
}

std::string SeasonManager::GetStars(int stars) {
    return Localization::GetStr(fmt::format("GV_{}", stars + 41));
}

void SeasonManager::ShowHead(Node* head, int tier, int stars) {
    const HeadNodes n = kHead.Find(head);
    n.tier->SetSprite(GetSprite(tier));
    for (int i = 0; i < kStars; ++i) ShowNode(n.stars[i], i < stars);
}

}  // namespace cr
