#pragma once
#include <memory>
#include <string>

#include "core/singleton.h"

namespace gin::common {
class SeasonInfo;
}
namespace gin::game {
class SeasonInfoUpdateData;
}

namespace cr {

class Node;

enum class eSeasonRewardState { eNoReach, eGained, eNoGain };

/// The ladder that players climb anew each season: four tiers of five stars, a row of the table each.
class SeasonManager : public Singleton<SeasonManager> {
public:
    static constexpr int kTiers = 4, kStars = 5;

    // Rows come from servers: beyond the ladder stand its ends.
    int GetRank(int row) const { return Clamp(row) / kStars; }
    int GetStarsNum(int row) const { return Clamp(row) % kStars + 1; }
    int GetNextRankIntegral(int row) const;  ///< where it ends; never 0
    int GetFloor(int row) const;             ///< where it begins
    const gin::common::SeasonInfo& GetMySeasonInfo() const;

    /// The last change, until the player has seen it.
    std::shared_ptr<const gin::game::SeasonInfoUpdateData> mRankUpdateInfo;

    static std::string GetName(int tier);
    static std::string GetSprite(int tier);
    static std::string GetStars(int stars);  ///< in words
    /// The emblem of a tier and its stars, on "seasonRankHead".
    static void ShowHead(Node* head, int tier, int stars);

private:
    friend Singleton;
    SeasonManager() = default;
    static int Clamp(int row);
};

}  // namespace cr
