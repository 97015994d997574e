#pragma once

namespace cr {

/// Makes the player's own screens known. Once, at the start.
void RegistProfile();

}  // namespace cr
