#pragma once
#include "lobby/entry_base.h"

namespace cr {

// The ways into the 13-card tables.

class Gin13Entry : public GameEntryBase {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;
    std::shared_ptr<IGameStageMgr> GetState() override;
    int Enter() override;
};

class Gin13PoolEntry : public Gin13Entry {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;
    std::shared_ptr<IGameStageMgr> GetState() override;
};

class Gin13PRIXEntry : public Gin13Entry {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;
    std::shared_ptr<IGameStageMgr> GetState() override;
};

/// Makes the 13-card games known to the lobby. Once, at the start.
void RegistRummy13();

}  // namespace cr
