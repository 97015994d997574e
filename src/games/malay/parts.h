#pragma once
#include <memory>
#include <vector>

#include "core/system_base.h"

namespace cr {

class MalayRyData;

/// What the player sees and touches, as systems of the table.
std::vector<std::shared_ptr<SystemBase>> MakeMalayParts(MalayRyData& data);
void RegistMalayViews();

}  // namespace cr
