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

private:
    PlayMethodType GetGame() const override { return PlayMethodType::Play_Texas; }
};

/// Makes the game and its view known.
void RegistTexas();

}  // namespace cr
