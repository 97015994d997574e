#include "lobby/lobby_notice.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/button_warp.h"
#include "core/hyper_text.h"
#include "core/localization.h"
#include "core/msg_mgr.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/routine.h"
#include "engine/store.h"
#include "engine/template.h"
#include "lobby/lobby_types.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {

static const ViewPaths kNoticePaths("prefab/ui/lobby_notice_view",
                                    {"bgmask_tr", "ViewNode_tr/bar_common_bg1/title_txt",
                                     "ViewNode_tr/bar_common_bg1/icon_close_tr",
                                     "ViewNode_tr/bar_common_bg1/content/sv_tr/Viewport/text_txt",
                                     "ViewNode_tr/bar_common_bg1/content/btnGuide_Ry500_tr", "ViewNode_tr/toggle_img",
                                     "ViewNode_tr/toggleicon_img"});
static const ViewPaths kTipsPaths("prefab/ui/newGameTips_view",
                                  {"mask_tr", "ViewNode_tr/grop/down/username_txt", "ViewNode_tr/grop/btn_policy_tr",
                                   "ViewNode_tr/grop/act1_close_tr"});

// --- The notice

static Routine ShowWhenLaidOut(HyperText* label, std::string body) {
    co_await NextFrame();
    co_await NextFrame();
    label->SetText(body);
}

void lobby_notice_view::OnShow(const Args& args) {
    PopPage::OnShow({});
    if (auto* item = args.As<gin::role::AnnouncementItem>(0))
        announcement = std::make_shared<gin::role::AnnouncementItem>(*item);
    Node* n = GetNode();
    auto bind = [&](const char* path, void (lobby_notice_view::*click)()) {
        EventListener::get(n->Find(path))->onClick = {this, click};
    };
    CloseBy({"ViewNode_tr/bar_common_bg1/icon_close_tr"});
    bind("ViewNode_tr/bar_common_bg1/content/btnGuide_Ry500_tr", &lobby_notice_view::OnConfirm);
    bind("ViewNode_tr/toggle_img", &lobby_notice_view::OnSetToggle);

    constexpr Color kCyan{0, .47f, .56f}, kGreen{.12f, .5f, .2f};  // as they can be read on cream
    auto* body = n->Find("ViewNode_tr/bar_common_bg1/content/sv_tr/Viewport/text_txt")->GetOrAdd<HyperText>();
    body->AddPattern(HyperText::FindAddress, kCyan,
                     [](const std::string& address) { Platform::Get().device->OpenAddress(address); });
    body->AddPattern(HyperText::FindHashtag, kGreen, [](const std::string& tag) { LogInfo("{}", tag); });
    ShowText(n, "ViewNode_tr/bar_common_bg1/title_txt", Localization::GetStr("LOBBY_17"));
    if (announcement) StartRoutine(ShowWhenLaidOut(body, announcement->body()));
}

void lobby_notice_view::OnSetToggle() {
    isNoShow = !isNoShow;
    ShowPart(GetNode(), "ViewNode_tr/toggleicon_img", isNoShow);
}

void lobby_notice_view::UpdateSaveTag() const {
    if (announcement) Engine::Get().GetStore().SetText("locbby_notice_list", std::to_string(announcement->version()));
}

void lobby_notice_view::OnConfirm() {
    if (isNoShow) UpdateSaveTag();
    Close();
}

// --- The tips

void newGameTips_view::OnShow(const Args& args) {
    PopPage::OnShow({});
    Node* n = GetNode();
    Engine::Get().GetStore().SetText("newGameTips_view", "1");
    const auto* login = RoleInfo::Instance()->mLoginRsp();
    ShowAside(n, "ViewNode_tr/grop/down/username_txt", (login ? login->playeinfo().headinfo().name() : "") + ":");
    CloseBy({"mask_tr", "ViewNode_tr/grop/act1_close_tr"});
    ButtonWarp::Get(n->Find("ViewNode_tr/grop/btn_policy_tr"), kClick)
        ->SetClickFunc({this, &newGameTips_view::GotoRummy500});
}

void newGameTips_view::GotoRummy500() {
    MsgMgr::Instance()->SendMsg(0, eMsg::eGoToLobbyItem, PlayMethodType::Play_Rummy500);
    Dismiss();
}

}  // namespace cr
