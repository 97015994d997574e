/*
 * Two pages that pop up over the lobby. The notice keeps a copy of the announcement it is opened
 * with, shows its text and, if the player ticks the box and confirms, stores its version, which
 * GameLobby::GetIsShowNotice later compares with new ones. The tips page notes that it was shown,
 * greets the player by name and can send a message that leads to Rummy 500.
 */
#include "lobby/lobby_notice.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/button_warp.h"
#include "core/hyper_text.h"
#include "core/localization.h"
#include "core/msg_mgr.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/routine.h"
#include "engine/store.h"
#include "lobby/lobby_types.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {

namespace {

struct NoticeNodes {
    Node *close, *confirm;
    Text* title;
    // silence takes the tap; silenceMark is the tick, shown while isNoShow is set.
    Node *words, *silence, *silenceMark;
};
const ViewNodes<NoticeNodes> kNotice("lobby_notice_view",
                                     {{"ViewNode_tr/bar_common_bg1/icon_close_tr", &NoticeNodes::close},
                                      {"ViewNode_tr/bar_common_bg1/content/btnGuide_Ry500_tr", &NoticeNodes::confirm},
                                      {"ViewNode_tr/bar_common_bg1/title_txt", &NoticeNodes::title},
                                      {"ViewNode_tr/bar_common_bg1/content/sv_tr/Viewport/text_txt",
                                       &NoticeNodes::words},
                                      {"ViewNode_tr/toggle_img", &NoticeNodes::silence},
                                      {"ViewNode_tr/toggleicon_img", &NoticeNodes::silenceMark}});
struct TipsNodes {
    Node *mask, *close;
    Text* name;
    Node* play;
};
const ViewNodes<TipsNodes> kTips("newGameTips_view", {{"mask_tr", &TipsNodes::mask},
                                                      {"ViewNode_tr/grop/act1_close_tr", &TipsNodes::close},
                                                      {"ViewNode_tr/grop/down/username_txt", &TipsNodes::name},
                                                      {"ViewNode_tr/grop/btn_policy_tr", &TipsNodes::play}});

}  // namespace

// --- The notice

static Routine ShowWhenLaidOut(HyperText* label, std::string body) {
    // The text waits two frames for the label to be laid out. It was taken by value, since a
    // reference might not last that long.
    co_await NextFrame();
    co_await NextFrame();
    label->SetText(body);
}

void lobby_notice_view::OnShow(const Args& args) {
    PopPage::OnShow({});
    // The copy lets the view use the item after the arguments are gone. Without an item,
    // announcement stays null: no body is shown and no version stored.
    if (auto* item = args.As<gin::role::AnnouncementItem>(0))
        announcement = std::make_shared<gin::role::AnnouncementItem>(*item);
    const NoticeNodes n = kNotice.Find(GetNode());
    // This way out stores nothing, even with the box ticked; the version is saved in OnConfirm
    // alone.
    CloseBy({n.close});
    EventListener::get(n.confirm)->onClick = {this, &lobby_notice_view::OnConfirm};
    EventListener::get(n.silence)->onClick = {this, &lobby_notice_view::OnSetToggle};

    constexpr Color kCyan{0, .47f, .56f}, kGreen{.12f, .5f, .2f};  // as they can be read on cream
    auto* body = n.words->GetOrAdd<HyperText>();
    // The patterns are in place before ShowWhenLaidOut sets the text. A tapped address opens on
    // the device, while a hashtag is just logged.
    body->AddPattern(HyperText::FindAddress, kCyan,
                     [](const std::string& address) { Platform::Get().device->OpenAddress(address); });
    body->AddPattern(HyperText::FindHashtag, kGreen, [](const std::string& tag) { LogInfo("{}", tag); });
    ShowText(n.title, Localization::GetStr("LOBBY_17"));
    if (announcement) StartRoutine(ShowWhenLaidOut(body, announcement->body()));
}

void lobby_notice_view::OnSetToggle() {
    isNoShow = !isNoShow;
    ShowNode(kNotice.Find(GetNode()).silenceMark, isNoShow);
}

void lobby_notice_view::UpdateSaveTag() const {
    // Kept as decimal text under the key that GetIsShowNotice reads, so the two must agree. After
    // version 7 is stored, 7 stays away and 8 is shown.
    if (announcement) Engine::Get().GetStore().SetText("locbby_notice_list", std::to_string(announcement->version()));
}

void lobby_notice_view::OnConfirm() {
    if (isNoShow) UpdateSaveTag();
    Close();
}

// --- The tips

void newGameTips_view::OnShow(const Args& args) {
    PopPage::OnShow({});
    // Noted on opening, whichever way the player leaves the page.
    Engine::Get().GetStore().SetText("newGameTips_view", "1");
    // There may be no login yet, as in the gallery; the name is then empty, and MakeLobbyPage
    // supplies one through Greet.
    const auto* login = RoleInfo::Instance()->mLoginRsp();
    Greet(login ? login->playeinfo().headinfo().name() : "");
    const TipsNodes n = kTips.Find(GetNode());
    CloseBy({n.mask, n.close});
    ButtonWarp::Get(n.play, kClick)->SetClickFunc({this, &newGameTips_view::GotoRummy500});
}

void newGameTips_view::Greet(const std::string& name) {
    ShowAside(kTips.Find(GetNode()).name, name + ":");
}

void newGameTips_view::GotoRummy500() {
    Tell(eMsg::eGoToLobbyItem, PlayMethodType::Play_Rummy500);
    Dismiss();
}

}  // namespace cr
