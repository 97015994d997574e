#pragma once
#include <cstdint>
#include <string>

namespace gin::common {
class PlayerInfo;
}

namespace cr {

/// What "award_view" shows. Set it, then open the view.
enum class eRewardType { Gold, Gem };
struct AwardData {
    eRewardType mType = eRewardType::Gold;
    std::string mDescribe, mCoinTex;
    static AwardData& Get();
};

/// Whom "roleinfo_view_v2" shows.
struct RoleDisplayInfo {
    std::string roleId, name, avator;
    int64_t exp = 0, gold = 0;
    int winMax = 0, win = 0, lost = 0, gem = 0, chat = 0, root_time = 0, icon = 0, area = 0, gender = 0;

    static RoleDisplayInfo Of(const gin::common::PlayerInfo& player);
    static RoleDisplayInfo& GetSelected();
    static bool& CanBeAsked();  ///< no request for a profile is on its way
};

}  // namespace cr
