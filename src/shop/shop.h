#pragma once

namespace cr {

/// Makes the store known: its views, and what the lobby and the tables ask of it. Once, at the start.
void RegistShop();

}  // namespace cr
