#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/singleton.h"
#include "lobby/lobby_types.h"

namespace gin::account {
class LoginRsp;
}
namespace gin::role {
class LoginRsp;
}

namespace cr {

/// How the player last wanted a game's table.
struct SetInfo {
    int gameType = 0;
    int point = -1;  ///< level of the stake
    int allowJoker = 0, knockAndGin = 0, settleCondition = 0;
};

/// Who the player is, as the servers said last. It outlives log-out.
class RoleInfo : public Singleton<RoleInfo> {
public:
    const gin::account::LoginRsp* mAccountRsp() const { return mAccountRsp_.get(); }  ///< none before a log-in
    void SetLoginAccount(const gin::account::LoginRsp& answer);

    gin::role::LoginRsp* mLoginRsp() const { return mLoginRsp_.get(); }  ///< the same
    void SetLoginRsp(
        std::shared_ptr<gin::role::LoginRsp> answer);  ///< shared with the lobby, which keeps it up to date

    std::string mSelfId() const;
    bool isSelfId(std::string_view id) const;

    std::vector<SetInfo> setInfoList;  ///< one a game
    void SetSetInfoItem(const SetInfo& wish);
    /// Pool and gin have one to begin with; else none before it was set.
    std::optional<SetInfo> GetSetInfo(PlayMethodType game) const;
    int GetPlayMehodPointIndex(PlayMethodType game) const;  ///< the highest stake to offer first; -1: none

    void ReleaseIns() override {}

private:
    friend Singleton;
    RoleInfo() = default;
    std::shared_ptr<gin::account::LoginRsp> mAccountRsp_;
    std::shared_ptr<gin::role::LoginRsp> mLoginRsp_;
};

}  // namespace cr
