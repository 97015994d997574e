#pragma once
#include "core/msg_mgr.h"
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
class rbWeb : public TableWeb, public IMsg {
public:
    rbWeb();
    ~rbWeb() override;

    void EntryConnect() override;
    /// Twice in a row the player comes back to the table by itself.
    bool OnReConnect() override;
    void TryTimeOutCallBack() override;
    /// The first show means that the server has let the player in.
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
};

/// Makes the game known to the lobby. Once, at the start.
void RegistRedBlack();

}  // namespace cr
