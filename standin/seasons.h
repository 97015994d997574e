#pragma once
#include <string>

namespace cr::standin {

class LobbyServer;

/// Moves the player on the season's ladder, and says so. Negative points take away.
void AddSeasonPoints(LobbyServer& lobby, const std::string& role, int points);

}  // namespace cr::standin
