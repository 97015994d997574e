#include "lobby/horse_lamp.h"

#include "lobby/game_lobby.h"

namespace cr {

void HorseLampTips::Open(std::string line) {
    constexpr size_t kMostLines = 1000;  // the server may ask for any number
    auto& lines = GameLobby::Instance()->mHorseLampCons;
    if (lines.size() < kMostLines) lines.push_back(std::move(line));
}

}  // namespace cr
