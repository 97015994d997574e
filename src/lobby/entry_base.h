#pragma once
#include <cstdint>
#include <memory>

#include "core/global_data.h"

namespace cr {

struct IGameStageMgr;     // the stages of a table
struct IGameViewCreator;  // what its view is put together from

/// The way into a game. One is made for each entry and dropped after it, so it holds no state.
class GameEntryBase {
public:
    virtual ~GameEntryBase() = default;
    /// Games built from systems build them here, and give none.
    virtual std::shared_ptr<IGameViewCreator> GetCreator() = 0;
    virtual std::shared_ptr<IGameStageMgr> GetState() = 0;  ///< called first; none for the same games
    virtual int Enter() = 0;

    int EnterGame();
    void ConfigEntry();
};

/// The game that is being entered, for its controller and its view.
struct EnterGameConfigData : IGlobalData {
    std::shared_ptr<IGameViewCreator> mGameCreator;
    std::shared_ptr<IGameStageMgr> mGameStage;
    std::shared_ptr<struct IWebEntryConnect> mConnection;  ///< of the last game that came with one
    int getGlobalDataKey() const override { return eEnterGameConfig; }
    static std::shared_ptr<EnterGameConfigData> Get();
};

/// Whether an invitation led here, and to which private table.
struct EnterGameInfo : IGlobalData {
    bool isNoPrivateRoomInvite = false;
    int64_t roomID = 0;
    int getGlobalDataKey() const override { return eEnterGameInfo; }
    static std::shared_ptr<EnterGameInfo> Get();
};

/// The connection to a table, where it belongs to the game itself.
struct IWebEntryConnect {
    virtual ~IWebEntryConnect() = default;
    virtual void EntryConnect() = 0;
};

struct WarpEntry {
    /// Connects when the game is there to listen; the game finds its connection in the record from the start. It is
    /// kept until another takes its place.
    static void EnterGame(GameEntryBase& entry, std::shared_ptr<IWebEntryConnect> connection);
};

}  // namespace cr
