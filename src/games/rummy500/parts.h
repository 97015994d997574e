#pragma once
#include <memory>
#include <vector>

#include "core/system_base.h"

namespace cr {

class Rummy500Data;

/// What the player sees and touches, as systems of the table.
std::vector<std::shared_ptr<SystemBase>> MakeRummy500Parts(Rummy500Data& data);
void RegistRummy500Views();

}  // namespace cr
