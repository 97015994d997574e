#pragma once
#include "net/web_function.h"
#include "table/table_web.h"

namespace cr {

/// The table in the shared room's way: built from systems, anew for each round.
class TeenPattiEntry : public GameEntryBase {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;
    std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
    int Enter() override;

protected:
    explicit TeenPattiEntry(bool isGemTable) : mIsGemTable(isGemTable) {}

private:
    const bool mIsGemTable;
};

struct TeenPattiGoldEntry : TeenPattiEntry {
    TeenPattiGoldEntry() : TeenPattiEntry(false) {}
};
struct TeenPattiGemEntry : TeenPattiEntry {
    TeenPattiGemEntry() : TeenPattiEntry(true) {}
};

class TeenpattiWeb : public TableWeb {
public:
    TeenpattiWeb() : TableWeb("teenpattiWeb") {}

private:
    PlayMethodType GetGame() const override;
};

/// Makes the game and its view known.
void RegistTeenPatti();

}  // namespace cr
