#pragma once
#include <string>

namespace cr::standin {

class LobbyServer;

/// The row of the season's ladder that so many points reach.
int GetSeasonRow(int points);
/// Moves the player on the season's ladder, and says so. Negative points take away.
void AddSeasonPoints(LobbyServer& lobby, const std::string& role, int points);

}  // namespace cr::standin
