#include "lobby/role_info.h"

#include "contracts/account.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/custom_debug_writer.h"
#include "net/local_server_web.h"

namespace cr {

void RoleInfo::SetLoginAccount(const gin::account::LoginRsp& answer) {
    mAccountRsp_ = std::make_shared<gin::account::LoginRsp>(answer);
}

void RoleInfo::SetLoginRsp(std::shared_ptr<gin::role::LoginRsp> answer) {
    mLoginRsp_ = std::move(answer);
    LocalPlayer::sInfo = [this] { return &mLoginRsp_->playeinfo(); };
    CustomDebugWriter::Instance()->SetRoleId(mSelfId());
}

std::string RoleInfo::mSelfId() const {
    return mLoginRsp_ ? mLoginRsp_->playeinfo().roleid() : "";
}

bool RoleInfo::isSelfId(std::string_view id) const {
    return id == "guid" || (!id.empty() && id == mSelfId());
}

}  // namespace cr
