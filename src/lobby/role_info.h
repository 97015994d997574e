#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "core/singleton.h"

namespace gin::account {
class LoginRsp;
}
namespace gin::role {
class LoginRsp;
}

namespace cr {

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

    void ReleaseIns() override {}

private:
    friend Singleton;
    RoleInfo() = default;
    std::shared_ptr<gin::account::LoginRsp> mAccountRsp_;
    std::shared_ptr<gin::role::LoginRsp> mLoginRsp_;
};

}  // namespace cr
