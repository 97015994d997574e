#pragma once
#include "standin/tables.h"

namespace cr::standin {

/// 10-card gin for two: rounds until somebody has the points that the match asked for.
Game MakeGin10();

}  // namespace cr::standin
