#pragma once
#include "lobby/entry_base.h"
#include "table/table_web.h"

namespace cr {

/// The way into a red versus black table, and from each of its rounds into the next.
class RedBlackEntry : public GameEntryBase {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;  ///< builds the round's systems
    std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
    int Enter() override;
};

/// The table's connection, for as many rounds as the player stays.
class rbWeb : public TableWeb {
public:
    rbWeb();
    ~rbWeb() override;

private:
    PlayMethodType GetGame() const override { return PlayMethodType::Play_RedBlackFight; }
    void EndGame() override;
};

/// Makes the game known to the lobby. Once, at the start.
void RegistRedBlack();

}  // namespace cr
