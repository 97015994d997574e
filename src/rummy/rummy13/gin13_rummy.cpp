#include "rummy/rummy13/gin13_rummy.h"

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"

namespace cr {

void PoolPointData::SetPoint(const gin::game::Over& over) {
    for (auto& settle : over.settles()) mCurrentPoint_[settle.id()] = settle.poolpoint();
}

void PoolPointData::SetPoint(const gin::game::AllPoolPoint& points) {
    for (auto& item : points.list()) mCurrentPoint_[item.role_id()] = item.pool_point();
}

int PoolPointData::GetPoint(const std::string& roleId) const {
    const auto i = mCurrentPoint_.find(roleId);
    return i == mCurrentPoint_.end() ? 0 : i->second;
}

}  // namespace cr
