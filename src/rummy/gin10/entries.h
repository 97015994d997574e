#pragma once
#include "lobby/entry_base.h"

namespace cr {

/// The way into a table of 10-card gin.
class Gin10Entry : public GameEntryBase {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;
    std::shared_ptr<IGameStageMgr> GetState() override;
    int Enter() override;
};

/// Makes the game known to the lobby. Once, at the start.
void RegistGin10();

}  // namespace cr
