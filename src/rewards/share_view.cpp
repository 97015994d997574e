#include "rewards/share_view.h"

#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

const ViewPaths kPaths("prefab/ui/share_view", {"mask_tr", "ViewNode_tr/constNode/bar_blue1/nameLabel_txt",
                                                "ViewNode_tr/shareFbBtn_tr", "ViewNode_tr/shareWhatsAppBtn_tr",
                                                "ViewNode_tr/shareLocalBtn_tr", "ViewNode_tr/shareResuleDes_txt",
                                                "ViewNode_tr/friendResultDes_txt", "ViewNode_tr/BtnClose_tr"});

std::string Value(const char* key) {
    return Amount(singleValue::GetInt(key));
}

}  // namespace

void share_view::OnCreate() {
    PopPage::OnCreate();
    CloseBy({"mask_tr", "ViewNode_tr/BtnClose_tr"});
    auto bind = [this](const char* path, Action click) {
        ButtonWarp::Get(GetNode()->Find(path), kClick)->SetClickFunc([click] { click(); });
    };
    bind("ViewNode_tr/shareFbBtn_tr", {this, &share_view::OnClickFacebookInvite});
    bind("ViewNode_tr/shareWhatsAppBtn_tr", [this] { Offer("FRIEND_TITAL_2", "FRIEND_18", AppFlag::whatsapp); });
    bind("ViewNode_tr/shareLocalBtn_tr", [this] { Offer("FRIEND_TITAL_3", "FRIEND_19", {}); });
}

void share_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_RET_INVATATION_CODE, this, &share_view::ReceiveInviteCode);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_GET_INVITATION_CODE, gin::common::EmptyMessage());
    ShowText(GetNode(), "ViewNode_tr/shareResuleDes_txt",
             Localization::Format("FRIEND_13", Value("GOLDS_INVITE_GET"), Value("SCORE_INVITE_GET")));
    ShowText(GetNode(), "ViewNode_tr/friendResultDes_txt",
             Localization::Format("FRIEND_14", Value("GOLDS_INVITED_FRIEND"), Value("MAX_INVITE_FRIEND")));
}

void share_view::OnHide() {
    PopPage::OnHide();
    mAnswers.reset();
}

void share_view::ReceiveInviteCode(const gin::role::InvitationCodeReward& answer) {
    People::Get().mInviteCode = answer.code();
    LogWarning("邀请码={}", answer.code());
    ShowText(GetNode(), "ViewNode_tr/constNode/bar_blue1/nameLabel_txt", answer.code());
}

std::string share_view::GetShareUrl() {
    return Localization::Format("FRIEND_SHARE_LINK_1", RoleInfo::Instance()->mSelfId(), People::Get().mInviteCode);
}

void share_view::Offer(const char* title, const char* words, std::optional<AppFlag> app) {
    if (IsClosing()) return;
    const std::string text = Localization::Format(words, RoleInfo::Instance()->mSelfId());
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr(title), text,
        [app] {
            SDKUtil::CopyStrShearPlate(GetShareUrl());
            if (app) SDKUtil::OpenApp(*app);
        },
        Localization::GetStr("SHARED_18"));
    Close();
}

/// Who plays with another account is first asked to log in with this one.
void share_view::OnClickFacebookInvite() {
    auto* logins = LoginMgr::Instance();
    if (logins->mCurrentLogin && logins->mCurrentLogin->LoginType() == eFaceBook)
        return Offer("FRIEND_TITAL_1", "FRIEND_17", AppFlag::facebook);
    if (IsClosing()) return;
    Close();
    ChangeAccount(eFaceBook);
}

}  // namespace cr
