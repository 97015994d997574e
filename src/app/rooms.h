#pragma once

namespace cr {

/// Makes the rooms known to each other: the ways into every game, the views that open by name.
void RegistRooms();

}  // namespace cr
