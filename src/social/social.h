#pragma once

namespace cr {

/// Makes the views of people known, and does for the other rooms what they leave to this one. Once, at the start.
void RegistSocial();

}  // namespace cr
