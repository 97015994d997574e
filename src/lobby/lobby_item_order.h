#pragma once
#include <string>
#include <vector>

#include "core/singleton.h"
#include "lobby/lobby_types.h"

namespace cr {

/// The order of games that the player prefers, kept in a file.
class lobbyItemOrderIns : public Singleton<lobbyItemOrderIns> {
public:
    std::vector<PlayMethodType> mRealOrderSorts;

    int GetOrder(PlayMethodType type) const;  ///< -1: not in it
    void Sort(PlayMethodType type);           ///< makes it the third
    void LobbyItemSort(PlayMethodType type);  ///< the same, and keeps it

    void Init() override;

private:
    friend Singleton;
    lobbyItemOrderIns() = default;
    std::string _filePath;
};

}  // namespace cr
