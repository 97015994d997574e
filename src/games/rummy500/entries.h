#pragma once
#include <functional>

#include "lobby/entry_base.h"
#include "table/table_web.h"

namespace cr {

struct ILocalServer;

/// The way to a Rummy 500 table: for four, round by round.
class Rummy500Entry : public GameEntryBase {
public:
    std::shared_ptr<IGameViewCreator> GetCreator() override;  ///< builds the table's systems
    std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
    int Enter() override;

protected:
    virtual bool IsMatch() const { return false; }
};

/// For two, who play a match.
class Rummy500TowEntry : public Rummy500Entry {
protected:
    bool IsMatch() const override { return true; }
};

class Rummy500Web : public TableWeb {
public:
    Rummy500Web();

    /// A server inside the client, for developers. None: the network's.
    static inline std::function<std::shared_ptr<ILocalServer>()> sServer;

private:
    PlayMethodType GetGame() const override;
};

/// Makes the game known to the lobby. Once, at the start.
void RegistRummy500();

}  // namespace cr
