/*
 * Holds the login answers and what is derived from them: the player's own id, the settings last
 * chosen for each game, and defaults for games without any. Before the login answer is set, the id
 * is empty and the gold counts as 0.
 */
#include "lobby/role_info.h"

#include <algorithm>

#include "contracts/account.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/custom_debug_writer.h"
#include "core/room_hooks.h"
#include "core/xlua_mgr.h"

namespace cr {

void RoleInfo::SetLoginAccount(const gin::account::LoginRsp& answer) {
    mAccountRsp_ = std::make_shared<gin::account::LoginRsp>(answer);
}

void RoleInfo::SetLoginRsp(std::shared_ptr<gin::role::LoginRsp> answer) {
    mLoginRsp_ = std::move(answer);
    // Reads the member at each call, so a later login answer is seen without setting the hook
    // again.
    RoomHooks::Get().lobby.getPlayer = [this] { return &mLoginRsp_->playeinfo(); };
    CustomDebugWriter::Instance()->SetRoleId(mSelfId());
}

std::string RoleInfo::mSelfId() const {
    return mLoginRsp_ ? mLoginRsp_->playeinfo().roleid() : "";
}

bool RoleInfo::isSelfId(std::string_view id) const {
    // The check for empty matters before login, when the own id is empty too and would match.
    return id == "guid" || (!id.empty() && id == mSelfId());
}

void RoleInfo::SetSetInfoItem(const SetInfo& wish) {
    // Keeps one entry for each game: a new wish overwrites the old one.
    const auto old = std::ranges::find(setInfoList, wish.gameType, &SetInfo::gameType);
    old == setInfoList.end() ? setInfoList.push_back(wish) : static_cast<void>(*old = wish);
}

std::optional<SetInfo> RoleInfo::GetSetInfo(PlayMethodType game) const {
    const int type = static_cast<int>(game);
    const auto known = std::ranges::find(setInfoList, type, &SetInfo::gameType);
    if (known != setInfoList.end()) return *known;
    if (game != PlayMethodType::Play_Pool && game != PlayMethodType::Play_Gin) return {};
    return SetInfo{.gameType = type,
                   .point = GetPlayMehodPointIndex(game),
                   .settleCondition = XLuaMgr::Instance()->detail.GetInt(type, "default_condition")};
}

// Tries level 3 first and goes down to the first one the gold can pay. With minimums of 0, 100,
// 1,000 and 5,000, a player with 500 gets level 1; -1 means that even level 0 asks for more.
int RoleInfo::GetPlayMehodPointIndex(PlayMethodType game) const {
    const int gold = mLoginRsp_ ? mLoginRsp_->playeinfo().gold() : 0;
    int level = 3;
    while (level >= 0 &&
           XLuaMgr::Instance()->detail.GetInt(static_cast<int>(game), fmt::format("min_choose_value_{}", level)) > gold)
        --level;
    return level;
}

}  // namespace cr
