#pragma once
#include <cstdint>
#include <map>
#include <memory>

#include "core/singleton.h"
#include "engine/ref.h"

namespace gin::role {
class PrivateGameInviteNotify;
}

namespace cr {

class UIBase;
struct LobbyHandlers;

/// Invitations to friends' private tables: one a table, shown one at a time. Who plays, is on the way to a table or
/// does not want any is left alone.
class PrivateInvites : public Singleton<PrivateInvites> {
public:
    static void AddHandlers(LobbyHandlers& h);
    void Add(gin::role::PrivateGameInviteNotify& invitation);
    void PrivateRoomOpen();  ///< the next one
    void PrivateRoomClear() { mWaiting.clear(); }

private:
    friend Singleton;
    PrivateInvites() = default;
    std::map<int64_t, std::shared_ptr<const gin::role::PrivateGameInviteNotify>> mWaiting;  ///< by table
    Ref<UIBase> mShown;
};

}  // namespace cr
