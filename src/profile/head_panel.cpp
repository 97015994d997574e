/*
 * Lets the player pick a head and a gender and sends both to the server. The first Open builds one
 * row for each entry of mHeads, in the same order, so that an index means the same head in Fill,
 * Choose and Confirm. The player's own data changes when the answers arrive: OnArea stores the
 * area, Wear the head. The area's answer also closes the panel, which is why the head's answer is
 * heard by a handler that does not depend on it.
 */
#include "profile/head_panel.h"

#include "boot/avator.h"
#include "boot/login_mgr.h"
#include "contracts/codec.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/store.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "profile/role_view.h"

namespace cr {
namespace {

struct HeadRow {
    Image* picture;
    Node* mark;
};
const ViewNodes<HeadRow> kHeadRow("roleinfo_view_v2", "chooseHeadIcon_tr/panel_tr/headIcon_tr",
                                  {{"areaImg", &HeadRow::picture}, {"chooseBg", &HeadRow::mark}});

constexpr int kGuestHead = 101, kAppleHead = 100;
// The gender sits in bits 6 and 7 of the player's area, so the mask is 192. The other bits have to
// survive a change.
constexpr int kGenderShift = 6, kGenderMask = 3 << kGenderShift;

auto& Own() {
    return GameLobby::Instance()->GetPlayer();
}

}  // namespace

const ViewNodes<HeadPanel::Nodes> HeadPanel::kNodes(
    "roleinfo_view_v2", "chooseHeadIcon_tr",
    {{"chooseHeadIconMask_tr", &Nodes::mask},
     {"panel_tr/btnCloseHeadIcon_tr", &Nodes::close},
     {"panel_tr/btnChooseGender_tr", &Nodes::confirm},
     {"panel_tr/headIcon_tr", &Nodes::row},
     {"panel_tr/list_tr/Viewport/HeadIconContent_tr", &Nodes::rows},
     {"panel_tr/{}", &Nodes::genders, {"btnGenderBoy_tr", "btnGenderGirl_tr"}},
     {"panel_tr/{}/choose", &Nodes::genderMarks, {"btnGenderBoy_tr", "btnGenderGirl_tr"}}});

void HeadPanel::OnCreate() {
    mNodes = kNodes.Find(GetNode());
    const Action close = [this] {
        PlaySound(kCloseSound);
        Close();
    };
    BackKey::Set(GetNode(), close, {mNodes.mask, mNodes.close});
    ButtonWarp::Get(mNodes.confirm.Get(), kClick)->SetClickFunc({this, &HeadPanel::Confirm});
    for (int i = 0; i < std::ssize(mNodes.genders); ++i)
        ButtonWarp::Get(mNodes.genders[i].Get(), kClick)->SetClickFunc([this, i] { ShowGender(i); });
    mAnswers.On(eMsgId::CMD_S2C_ROLE_COMFIRM_AREA_CHANGE, this, &HeadPanel::OnArea);
}

void HeadPanel::Open() {
    GetNode()->SetActive(true);
    // Fill puts in at least the account's head, so an empty list means that no rows exist yet.
    // Later openings keep the last choice.
    if (mHeads.empty()) Fill();
}

void HeadPanel::Close() {
    GetNode()->SetActive(false);
    if (auto* view = GetNode()->GetParent()->Get<roleinfo_view_v2>()) view->ShowCard(true);
}

void HeadPanel::Fill() {
    const auto* login = LoginMgr::Instance()->mCurrentLogin;
    // Without a login the player counts as a guest. Google and Facebook accounts offer their
    // stored picture, the others a fixed icon.
    const eLoginType type = login ? login->LoginType() : eGuist;
    Head account{type == eApple ? kAppleHead : kGuestHead, ""};
    if (type == eGoogle || type == eFaceBook) account = {0, Engine::Get().GetStore().GetText("AVATAURL"), true};
    mHeads.push_back(account);
    const int built = singleValue::GetInt("NUM_HEAD_IMG");
    for (int i = 0; i < built; ++i) mHeads.push_back({i, ""});

    const auto& own = Own().headinfo();
    int worn = -1;
    for (int i = 0; i < std::ssize(mHeads); ++i) {
        Node* head = mNodes.row->Clone(mNodes.rows.Get());
        head->SetName(fmt::format("head_{}", i));
        head->SetActive(true);
        AvatorSetUtil::Instance()->SetImage(kHeadRow.Find(head).picture, mHeads[i].icon, mHeads[i].url, false);
        ButtonWarp::Get(head, kClick)->SetClickFunc([this, i] { Choose(i); });
        // The url has to match and, unless it is the account's own picture, the icon too. If
        // several rows match, the last is marked; if none does, worn stays -1 and no mark shows.
        const bool isWorn = mHeads[i].url == own.avator() && (mHeads[i].isOwnPicture || mHeads[i].icon == own.icon());
        if (isWorn) worn = i;
    }
    Choose(worn);
    ShowGender(Own().area() >> kGenderShift & 3);
}

void HeadPanel::Choose(int index) {
    mChosen = index;
    for (int i = 0; i < mNodes.rows->GetChildCount(); ++i)
        ShowNode(kHeadRow.Find(mNodes.rows->GetChild(i)).mark, i == index);
}

void HeadPanel::ShowGender(int gender) {
    mGender = gender;
    ShowNode(mNodes.genderMarks[0], gender == 0);
    // Values 2 and 3 mark the second button as well, and mGender keeps them unchanged for Confirm.
    ShowNode(mNodes.genderMarks[1], gender != 0);
}

void HeadPanel::Confirm() {
    // An area of 69 holds gender 69 >> 6 = 1. Choosing gender 0 sends 69 & ~192 = 5.
    const int area = (Own().area() & ~kGenderMask) | mGender << kGenderShift;
    GameLobby::Instance()->SendNetMsg(static_cast<int>(eMsgId::CMD_C2S_ROLE_COMFIRM_AREA_CHANGE), EncodeValue(area));
    if (mChosen < 0) return;
    // Copied, because the handler can run when mHeads is gone.
    const Head chosen = mHeads[mChosen];
    // The answer counts whether or not this panel is still open.
    static NetMgr::Handler sHear;
    auto* net = NetMgr::Instance();
    // All calls share sHear, so an earlier handler has to be taken out before it is overwritten.
    // The newest choice is then the one that counts.
    net->UnRegistHandle(eMsgId::CMD_S2C_ROLE_SET_PLAYER_INFO, sHear);
    sHear = [chosen, role = Own().roleid()](const S2CMsgData& data) {
        // Another player may have logged in before the answer came.
        if (!data.errorCode && GameLobby::Exists() && Own().roleid() == role) Wear(chosen);
        NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_SET_PLAYER_INFO, sHear);
    };
    net->RegistHandle(eMsgId::CMD_S2C_ROLE_SET_PLAYER_INFO, sHear);
    gin::role::SetPlayerInfo head;
    head.set_avator(chosen.GetId());
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_SET_PLAYER_INFO, head);
}

void HeadPanel::OnArea(const gin::role::AreaChangeS2C& answer) {
    constexpr int kRefused = -1;
    // A refusal keeps the old area, but the panel closes all the same.
    if (answer.area() != kRefused) Own().set_area(answer.area());
    Close();
}

void HeadPanel::Wear(const Head& head) {
    auto& own = *Own().mutable_headinfo();
    own.set_avator(head.url);
    // With the account's own picture the icon keeps its former value.
    if (!head.isOwnPicture) own.set_icon(head.icon);
    Tell(eMsg::eRefreshHeadInfo);
}

}  // namespace cr
