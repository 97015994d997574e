/*
 * Puts a game's parts into the shared entry record and then enters it. The order counts: the
 * connection first where there is one, then stages, creator and Enter, and only then the
 * connecting.
 */
#include "lobby/entry_base.h"

#include "engine/engine.h"

namespace cr {
namespace {

/// What goes may be what asks for the new one.
template <class T>
void Replace(std::shared_ptr<T>& old, std::shared_ptr<T> by) {
    if (old) Engine::Get().KeepUntilFrameEnd(old);
    old = std::move(by);
}

}  // namespace

std::shared_ptr<EnterGameConfigData> EnterGameConfigData::Get() {
    return GlobalData::Instance()->GetSingleData<EnterGameConfigData>(eEnterGameConfig);
}

std::shared_ptr<EnterGameInfo> EnterGameInfo::Get() {
    return GlobalData::Instance()->GetSingleData<EnterGameInfo>(eEnterGameInfo);
}

int GameEntryBase::EnterGame() {
    ConfigEntry();
    return Enter();
}

void GameEntryBase::ConfigEntry() {
    auto config = EnterGameConfigData::Get();
    Replace(config->mGameStage, GetState());
    Replace(config->mGameCreator, GetCreator());
}

void WarpEntry::EnterGame(GameEntryBase& entry, std::shared_ptr<IWebEntryConnect> connection) {
    Replace(EnterGameConfigData::Get()->mConnection, connection);
    entry.EnterGame();
    // The argument keeps the connection alive even if entering the game has replaced the one in
    // the record.
    connection->EntryConnect();
}

}  // namespace cr
