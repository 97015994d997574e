#pragma once

namespace cr {

/// Makes this room's views known, and what it does at every table. Once, at the start.
void RegistRewards();

}  // namespace cr
