/*
 * Offers three ways to pass on the player's invitation: Facebook, WhatsApp or just a copied link.
 * On showing, the page asks the server for the invitation code and stores it in People, from where
 * the link is built. Each way leads to a message box whose confirmation copies the link and, if an
 * app was named, opens it. The page closes as soon as the box is up, so the box's action must not
 * depend on it.
 */
#include "rewards/share_view.h"

#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

std::string Value(const char* key) {
    return Amount(singleValue::GetInt(key));
}

}  // namespace

const ViewNodes<share_view::Nodes> share_view::kNodes("share_view",
                                                      {{"mask_tr", &Nodes::mask},
                                                       {"ViewNode_tr/BtnClose_tr", &Nodes::close},
                                                       {"ViewNode_tr/shareFbBtn_tr", &Nodes::facebook},
                                                       {"ViewNode_tr/shareWhatsAppBtn_tr", &Nodes::whatsapp},
                                                       {"ViewNode_tr/shareLocalBtn_tr", &Nodes::copy},
                                                       {"ViewNode_tr/constNode/bar_blue1/nameLabel_txt", &Nodes::code},
                                                       {"ViewNode_tr/shareResuleDes_txt", &Nodes::ownReward},
                                                       {"ViewNode_tr/friendResultDes_txt", &Nodes::friendsReward}});

void share_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
    auto bind = [](const Ref<Node>& button, Action click) {
        ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
    };
    bind(mNodes.facebook, {this, &share_view::OnClickFacebookInvite});
    bind(mNodes.whatsapp, [this] { Offer("FRIEND_TITAL_2", "FRIEND_18", AppFlag::whatsapp); });
    // No app is named, so confirming only copies the link.
    bind(mNodes.copy, [this] { Offer("FRIEND_TITAL_3", "FRIEND_19", {}); });
}

void share_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    // The listener has to stand before the request goes out, or the reply could find nobody.
    // OnHide drops it again.
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_RET_INVATATION_CODE, this, &share_view::ReceiveInviteCode);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_GET_INVITATION_CODE, gin::common::EmptyMessage());
    ShowText(mNodes.ownReward, Localization::Format("FRIEND_13", Value("GOLDS_INVITE_GET"), Value("SCORE_INVITE_GET")));
    ShowText(mNodes.friendsReward,
             Localization::Format("FRIEND_14", Value("GOLDS_INVITED_FRIEND"), Value("MAX_INVITE_FRIEND")));
}

void share_view::OnHide() {
    PopPage::OnHide();
    mAnswers.reset();
}

void share_view::ReceiveInviteCode(const gin::role::InvitationCodeReward& answer) {
    // Kept outside the page because the link is built after the page has closed.
    People::Get().mInviteCode = answer.code();
    LogWarning("邀请码={}", answer.code());
    ShowText(mNodes.code, answer.code());
}

std::string share_view::GetShareUrl() {
    // Takes the code as People holds it at this moment, so the link is only as fresh as the last
    // answer received.
    return Localization::Format("FRIEND_SHARE_LINK_1", RoleInfo::Instance()->mSelfId(), People::Get().mInviteCode);
}

void share_view::Offer(const char* title, const char* words, std::optional<AppFlag> app) {
    // A second tap while the page is closing must not put up a second box.
    if (IsClosing()) return;
    const std::string text = Localization::Format(words, RoleInfo::Instance()->mSelfId());
    // The action captures only the app and not the page, which is closed right below. The link is
    // made on confirmation and not when the box opens.
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr(title), text,
        [app] {
            // The link is copied before the app comes to the front, ready to be pasted there.
            SDKUtil::CopyStrShearPlate(GetShareUrl());
            if (app) SDKUtil::OpenApp(*app);
        },
        Localization::GetStr("SHARED_18"));
    Close();
}

/// Who plays with another account is first asked to log in with this one.
void share_view::OnClickFacebookInvite() {
    auto* logins = LoginMgr::Instance();
    // There may be no current login at all, so the pointer is tested first; that case is treated
    // like another kind of account.
    if (logins->mCurrentLogin && logins->mCurrentLogin->LoginType() == eFaceBook)
        return Offer("FRIEND_TITAL_1", "FRIEND_17", AppFlag::facebook);
    // This branch doesn't pass through Offer, so it needs the same guard itself.
    if (IsClosing()) return;
    Close();
    // If the phone services are missing, nothing more happens; the page is already closed by then.
    if (!PhoneServices::Need()) return;
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("ACTIVE_TITLE_8"), Localization::GetStr("ACTIVE_CONTENT_8"),
        [] { ChangeAccount(eFaceBook); }, Localization::GetStr("SHARED_18"));
}

}  // namespace cr
