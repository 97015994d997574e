#include "rewards/share_view.h"

#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "contracts/role_social.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/template.h"
#include "lobby/award.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

const ViewPaths kShare("prefab/ui/share_view", {"mask_tr", "ViewNode_tr/constNode/bar_blue1/nameLabel_txt",
                                                "ViewNode_tr/shareFbBtn_tr", "ViewNode_tr/shareWhatsAppBtn_tr",
                                                "ViewNode_tr/shareLocalBtn_tr", "ViewNode_tr/shareResuleDes_txt",
                                                "ViewNode_tr/friendResultDes_txt", "ViewNode_tr/BtnClose_tr"});
const ViewPaths kGroup("prefab/ui/fbreward_view", {"mask_tr", "ViewNode_tr/yellowlight_tr", "ViewNode_tr/content_txt",
                                                   "ViewNode_tr/btn_send_tr/btn_send_txt"});

std::string Value(const char* key) {
    return Amount(singleValue::GetInt(key));
}

}  // namespace

// --- The invitation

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

// --- The group

void fbreward_view::OnCreate() {
    PopPage::OnCreate();
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_ADD_GROUP_REWARD, this, &fbreward_view::RewardsResponse);
    CloseBy({"mask_tr", "ViewNode_tr/btnClose_tr"});
    ButtonWarp::Get(GetNode()->Find("ViewNode_tr/btn_send_tr"), kClick)
        ->SetClickFunc({this, &fbreward_view::OnClickSend});
}

void fbreward_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    ShowText(GetNode(), "ViewNode_tr/content_txt",
             Localization::Format("LINK_FACEBOOK_REWARD", Value("LINK_FACEBOOK_REWARD")));
    Node* light = GetNode()->Find("ViewNode_tr/yellowlight_tr");
    SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, 360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
}

void fbreward_view::OnRelease() {
    PopPage::OnRelease();
    mAnswers.reset();
}

void fbreward_view::OnClickSend() {
    const std::string address = Localization::GetStr("LINK_FACEBOOK_GROUP");
    if (!address.starts_with("https://") && !address.starts_with("http://"))
        return LogError("the group's address is none: {}", address);
    Platform::Get().device->OpenAddress(address);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_ADD_GROUP_REWARD, gin::common::EmptyMessage());
}

void fbreward_view::RewardsResponse(const gin::role::AddGroupReward& answer) {
    constexpr int kTaken = 16;
    const bool isGiven = answer.rewardnum() != -1;
    if (isGiven) ShowAward(false, answer.rewardnum());
    if (isGiven || GameLobby::Instance()->GetPlayer().annexs().reward() & kTaken) Close();
}

}  // namespace cr
