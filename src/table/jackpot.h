#pragma once
#include <cstdint>
#include <vector>

#include "engine/node.h"
#include "engine/routine.h"

namespace cr {

/// The panel of the template "shared/jackpot" comes, counts what was won up or what was lost down, and goes; its shade
/// stays. Lost coins fly to the winners: places as the panel's "goldParent" has them. Run by the view that it lies in.
Routine ShowJackpot(Ref<Node> panel, bool isWin, int64_t gold, std::vector<Vec2> winners);

}  // namespace cr
