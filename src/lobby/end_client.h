#pragma once
#include "boot/i_lobby.h"
#include "boot/login_mgr.h"
#include "core/msg_mgr.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "lobby/role_info.h"
#include "lobby/visit.h"

namespace cr {

/// A test's player goes, and leaves nothing to the next test.
inline void EndClient() {
    UIManager::Instance()->CloseAll(true);
    SingleBase::ReleaseAll();
    LoginMgr::StaticRelease();
    RoleInfo::StaticRelease();
    MsgMgr::StaticRelease();
    RoomHooks::Get().lobby.find = nullptr;
    Visit::Get() = {};
}

}  // namespace cr
