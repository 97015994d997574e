#pragma once
#include "lobby/entry_base.h"
#include "table/table_web.h"

namespace cr {

/// The way to a Malay rummy table: for three or for four, round by round.
class MalayRyEntry : public GameEntryBase {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;  ///< builds the table's systems
    std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
    int Enter() override;

protected:
    explicit MalayRyEntry(bool isFourTable) : mIsFourTable(isFourTable) {}

private:
    const bool mIsFourTable;
};

struct MalayRyEntry_3 : MalayRyEntry {
    MalayRyEntry_3() : MalayRyEntry(false) {}
};
struct MalayRyEntry_4 : MalayRyEntry {
    MalayRyEntry_4() : MalayRyEntry(true) {}
};

class MalayRyWeb : public TableWeb {
public:
    MalayRyWeb();

private:
    PlayMethodType GetGame() const override;
};

/// Makes the game known to the lobby. Once, at the start.
void RegistMalay();

}  // namespace cr
