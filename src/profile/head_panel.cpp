#include "profile/head_panel.h"

#include "boot/avator.h"
#include "boot/login_mgr.h"
#include "contracts/codec.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/store.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "profile/role_view.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/roleinfo_view_v2",
                       {"chooseHeadIcon_tr/chooseHeadIconMask_tr", "chooseHeadIcon_tr/panel_tr/btnChooseGender_tr",
                        "chooseHeadIcon_tr/panel_tr/btnCloseHeadIcon_tr",
                        "chooseHeadIcon_tr/panel_tr/headIcon_tr/areaImg",
                        "chooseHeadIcon_tr/panel_tr/headIcon_tr/chooseBg",
                        "chooseHeadIcon_tr/panel_tr/list_tr/Viewport/HeadIconContent_tr",
                        "chooseHeadIcon_tr/panel_tr/btnGenderBoy_tr/choose",
                        "chooseHeadIcon_tr/panel_tr/btnGenderGirl_tr/choose"});

constexpr int kGuestHead = 101, kAppleHead = 100;
constexpr int kGenderShift = 6, kGenderMask = 3 << kGenderShift;

auto& Own() {
    return GameLobby::Instance()->GetPlayer();
}

}  // namespace

void HeadPanel::OnCreate() {
    auto bind = [this](const char* path, int sound, PointerCall click) {
        ButtonWarp::Get(GetNode()->Find(path), sound)->SetClickFunc(std::move(click));
    };
    const Action close = [this] {
        PlaySound(kCloseSound);
        Close();
    };
    BackKey::Set(GetNode(), close, {"chooseHeadIconMask_tr", "panel_tr/btnCloseHeadIcon_tr"});
    bind("panel_tr/btnChooseGender_tr", 2, {this, &HeadPanel::Confirm});
    bind("panel_tr/btnGenderBoy_tr", 2, [this] { ShowGender(0); });
    bind("panel_tr/btnGenderGirl_tr", 2, [this] { ShowGender(1); });
    mAnswers.On(eMsgId::CMD_S2C_ROLE_COMFIRM_AREA_CHANGE, this, &HeadPanel::OnArea);
}

void HeadPanel::Open() {
    GetNode()->SetActive(true);
    if (mHeads.empty()) Fill();
}

void HeadPanel::Close() {
    GetNode()->SetActive(false);
    if (auto* view = GetNode()->GetParent()->Get<roleinfo_view_v2>()) view->ShowCard(true);
}

void HeadPanel::Fill() {
    const auto* login = LoginMgr::Instance()->mCurrentLogin;
    const eLoginType type = login ? login->LoginType() : eGuist;
    Head account{type == eApple ? kAppleHead : kGuestHead, ""};
    if (type == eGoogle || type == eFaceBook) account = {0, Engine::Get().GetStore().GetText("AVATAURL")};
    mHeads.push_back(account);
    const int built = singleValue::GetInt("NUM_HEAD_IMG");
    for (int i = 0; i < built; ++i) mHeads.push_back({i, ""});

    Node* row = GetNode()->Find("panel_tr/headIcon_tr");
    Node* content = GetNode()->Find("panel_tr/list_tr/Viewport/HeadIconContent_tr");
    const auto& own = Own().headinfo();
    int worn = -1;
    for (int i = 0; i < std::ssize(mHeads); ++i) {
        Node* head = row->Clone(content);
        head->SetName(fmt::format("head_{}", i));
        head->SetActive(true);
        AvatorSetUtil::Instance()->SetImage(head->Find<Image>("areaImg"), mHeads[i].icon, mHeads[i].url, false);
        ButtonWarp::Get(head, kClick)->SetClickFunc([this, i] { Choose(i); });
        const bool isWorn = own.avator().empty() ? mHeads[i].url.empty() && mHeads[i].icon == own.icon()
                                                 : mHeads[i].url == own.avator();
        if (isWorn) worn = i;
    }
    Choose(worn);
    ShowGender(Own().area() >> kGenderShift & 3);
}

void HeadPanel::Choose(int index) {
    mChosen = index;
    Node* content = GetNode()->Find("panel_tr/list_tr/Viewport/HeadIconContent_tr");
    for (int i = 0; i < content->GetChildCount(); ++i) ShowPart(content->GetChild(i), "chooseBg", i == index);
}

void HeadPanel::ShowGender(int gender) {
    mGender = gender;
    ShowPart(GetNode(), "panel_tr/btnGenderBoy_tr/choose", gender == 0);
    ShowPart(GetNode(), "panel_tr/btnGenderGirl_tr/choose", gender != 0);
}

void HeadPanel::Confirm() {
    const int area = (Own().area() & ~kGenderMask) | mGender << kGenderShift;
    GameLobby::Instance()->SendNetMsg(static_cast<int>(eMsgId::CMD_C2S_ROLE_COMFIRM_AREA_CHANGE), EncodeValue(area));
    if (mChosen < 0) return;
    const Head chosen = mHeads[mChosen];
    // The answer counts whether or not this panel is still open.
    static NetMgr::Handler sHear;
    auto* net = NetMgr::Instance();
    net->UnRegistHandle(eMsgId::CMD_S2C_ROLE_SET_PLAYER_INFO, sHear);
    sHear = [chosen, role = Own().roleid()](const S2CMsgData& data) {
        if (!data.errorCode && GameLobby::Exists() && Own().roleid() == role) Wear(chosen);
        NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_SET_PLAYER_INFO, sHear);
    };
    net->RegistHandle(eMsgId::CMD_S2C_ROLE_SET_PLAYER_INFO, sHear);
    gin::role::SetPlayerInfo head;
    head.set_avator(chosen.GetId());
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_SET_PLAYER_INFO, head);
}

void HeadPanel::OnArea(const gin::role::AreaChangeS2C& answer) {
    Own().set_area(answer.area());
    Close();
}

void HeadPanel::Wear(const Head& head) {
    auto& own = *Own().mutable_headinfo();
    own.set_avator(head.url);
    if (head.url.empty()) own.set_icon(head.icon);
    MsgMgr::Instance()->SendMsg(0, eMsg::eRefreshHeadInfo);
}

}  // namespace cr
