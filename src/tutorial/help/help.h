#pragma once

namespace cr {

/// Makes the help centre and the rating known. Once, at the start.
void RegistHelp();

}  // namespace cr
