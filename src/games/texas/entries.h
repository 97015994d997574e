#pragma once
#include "table/table_web.h"

namespace cr {

/// The table in the shared room's way: built from systems, anew for each hand.
class TexasEntry : public GameEntryBase {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;
    std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
    int Enter() override;
};

class TexasWeb : public TableWeb {
public:
    TexasWeb();
    bool OnReConnect() override;
};

/// All systems and views of the hand end; the connection stays.
void EndTexasHand();
/// To the lobby; the server is told.
void LeaveTexas();

/// Makes the game and its view known.
void RegistTexas();

}  // namespace cr
