#include "lobby/private_room.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/game_rules.h"
#include "lobby/money_check.h"
#include "lobby/people.h"
#include "lobby/private_invites.h"
#include "lobby/view_parts.h"

namespace cr {

namespace {

constexpr PlayerParts kSelf{"ViewNode_tr/left_tr/friendItem/infoNode/nameL_txt",
                            "ViewNode_tr/left_tr/friendItem/infoNode/coinL_txt",
                            "ViewNode_tr/left_tr/friendItem/headNode/headMask/headL_img",
                            "ViewNode_tr/left_tr/friendItem/headNode/icon_star/lvL_txt"};
constexpr PlayerParts kHost{"ViewNode_tr/right_tr/friendItem/infoNode/nameR_txt",
                            "ViewNode_tr/right_tr/friendItem/infoNode/coinR_txt",
                            "ViewNode_tr/right_tr/friendItem/headNode/headMask/headR_img",
                            "ViewNode_tr/right_tr/friendItem/headNode/icon_star/lvR_txt"};
constexpr const char *kClose = "ViewNode_tr/btngroup_tr/levelupClose_tr",
                     *kAccept = "ViewNode_tr/btngroup_tr/btnPolicy_tr", *kBlock = "ViewNode_tr/right_tr/btnBlock_tr",
                     *kSeconds = "ViewNode_tr/btngroup_tr/levelupClose_tr/countDown_txt",
                     *kTitle = "ViewNode_tr/middle_tr/title_tr";

const ViewPaths kPaths("prefab/ui/private_room", {kSelf.name, kSelf.gold, kSelf.head, kSelf.level, kHost.name,
                                                  kHost.gold, kHost.head, kHost.level, kClose, kAccept, kBlock,
                                                  kSeconds, kTitle, "ViewNode_tr/middle_tr/title1_txt/bg/value1_txt",
                                                  "ViewNode_tr/middle_tr/title2_txt/bg/value2_txt",
                                                  "ViewNode_tr/middle_tr/title3_txt/bg/value3_txt",
                                                  "ViewNode_tr/middle_tr/title4_txt/bg/value4_txt"});

/// Where each part comes in from and leaves to.
struct Part {
    const char* path;
    Vec2 away;
    float beyond;  ///< it swings in over its place
    float seconds;
};
constexpr Part kParts[] = {{"ViewNode_tr/left_tr", {-400, 0}, 15, .5f},
                           {"ViewNode_tr/right_tr", {400, 0}, -15, .5f},
                           {"ViewNode_tr/btngroup_tr", {0, -450}, 0, .5f},
                           {"ViewNode_tr/middle_tr", {0, 450}, 0, .3f}};

}  // namespace

void private_room::OnCreate() {
    UIManager::Instance()->HideAll();
    UIBase::OnCreate();
    for (const Part& part : kParts) {
        Node* n = GetNode()->Find(part.path);
        mRest.push_back(n ? n->GetAnchoredPosition() : Vec2(0));
    }
    BackKey::Set(GetNode(), {this, &private_room::OnClickClose}, {kClose});
    if (Node* block = GetNode()->Find(kBlock))
        ButtonWarp::Get(block, 2)->SetClickFunc([this] {
            if (!mIsDecided && PrivateGameInfo) People::Get().Block(PrivateGameInfo->host_info().roleid());
            OnClickClose();
        });
}

void private_room::OnShow(const Args& args) {
    UIBase::OnShow({});
    if (auto* invitation = args.As<decltype(PrivateGameInfo)>(0)) PrivateGameInfo = *invitation;
    ShowText(GetNode(), kSeconds, std::to_string(countDownTime));
    Slide(true);
    if (PrivateGameInfo) InitData();
    MsgMgr::Instance()->Regist(eMsg::eRefGameChipsData, this);
}

void private_room::OnHide() {
    UIBase::OnHide();
    MsgMgr::Instance()->UnRegist(eMsg::eRefGameChipsData, this);
}

bool private_room::HandleMsg(int, eMsg id, const Extra&) {
    if (id == eMsg::eRefGameChipsData && PrivateGameInfo) ChipsDataInit();
    return false;
}

void private_room::InitData() {
    const auto& host = PrivateGameInfo->host_info();
    LogWarning("邀请信息:{} {}", PrivateGameInfo->game_id(), host.roleid());
    kHost.Show(GetNode(), host);
    kSelf.Show(GetNode(), GameLobby::Instance()->GetPlayer());
    const auto& detail = PrivateGameInfo->game_detail();
    ShowPart(GetNode(), kTitle, !detail.host().empty());
    if (!PrivateGameInfo->has_game_detail()) return;
    GameChoice::Get().mCurPointIndex = detail.point2glod();
    ChipsDataInit();
}

void private_room::ChipsDataInit() {
    if (!PrivateGameInfo->has_game_detail()) return;
    const auto& detail = PrivateGameInfo->game_detail();
    const auto game = static_cast<PlayMethodType>(detail.game_type());
    const int index = detail.point2glod();
    if (auto stakes = GameChoice::Get().GetGameChipsDataCarry(game)) {
        const bool isThere = index >= 0 && index < stakes->chipinfo_size();
        mStake =
            std::make_shared<gin::role::RoomChipInfo>(isThere ? stakes->chipinfo(index) : gin::role::RoomChipInfo());
        if (Node* accept = GetNode()->Find(kAccept))
            ButtonWarp::Get(accept, 2)->SetClickFunc({this, &private_room::OnClickAccept});
    }
    const GameRules rules = GameRules::Of(game, mStake ? mStake->roombet() : 0, detail);
    ShowText(GetNode(), "ViewNode_tr/middle_tr/title1_txt/bg/value1_txt", rules.game);
    for (size_t i = 0; i < rules.rows.size(); ++i) {
        const std::string title = fmt::format("ViewNode_tr/middle_tr/title{}_txt", i + 2);
        ShowText(GetNode(), title, rules.rows[i].label);
        ShowText(GetNode(), fmt::format("{}/bg/value{}_txt", title, i + 2), mStake ? rules.rows[i].value : "");
    }
}

void private_room::OnUpdate() {
    if (mIsDecided) return;
    _timeBuffer += Engine::Get().GetDeltaTime();
    if (_timeBuffer <= 1) return;
    _timeBuffer = 0;
    ShowText(GetNode(), kSeconds, std::to_string(--countDownTime));
    if (!countDownTime) Dismiss();
}

void private_room::OnClickAccept() {
    if (mIsDecided || !mStake) return;
    const auto invitation = PrivateGameInfo;
    const auto game = static_cast<PlayMethodType>(invitation->game_detail().game_type());
    const auto money = game == PlayMethodType::Play_TeenPattiGem ? eMoneyEnum::eDiamond : eMoneyEnum::eGold;
    if (IsMoneyLess(money, mStake->roomminlimit(), mStake->roommaxlimit())) return Dismiss();

    mIsDecided = true;
    People::Get().Accept(invitation->host_info().roleid());
    GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateGuest;
    GameChoice::Get().mCurChooseGameType = game;
    GameChoice::Get().mCurPointIndex = invitation->game_detail().point2glod();
    PrivateInvites::Instance()->PrivateRoomClear();
    UIManager::Instance()->CloseView("private_room", this);
    UIManager::Instance()->RecoverAllWhenEnterGame();
    auto info = EnterGameInfo::Get();
    info->roomID = invitation->game_id();
    info->isNoPrivateRoomInvite = true;
    if (!GinEntryUtil::EnterGame(invitation->game_id(), false)) UIManager::Instance()->OpenView("lobby_view_v2");
}

void private_room::OnClickClose() {
    if (!mIsDecided && PrivateGameInfo) People::Get().Refuse(PrivateGameInfo->host_info().roleid());
    Dismiss();
}

void private_room::Dismiss() {
    if (std::exchange(mIsDecided, true)) return;
    PlaySound(kCloseSound);
    Slide(false, [this] {
        UIManager::Instance()->CloseView("private_room", this);
        UIManager::Instance()->RecoverAllWhenCancelInvite();
        PrivateInvites::Instance()->PrivateRoomOpen();
    });
}

void private_room::Slide(bool in, Action then) {
    for (size_t i = 0; i < std::size(kParts); ++i) {
        const Part& part = kParts[i];
        Node* n = GetNode()->Find(part.path);
        if (!n) continue;
        const Vec2 rest = mRest[i];
        if (!in) {
            Tween out = MoveAnchoredTo(n, rest + part.away, part.seconds).SetEase(eEase::eOutQuart);
            if (i + 1 == std::size(kParts)) out.OnComplete(then);
            SingleAnimation::Get(n)->ShowAni(out);
            continue;
        }
        n->SetAnchoredPosition(rest + part.away);
        Sequence come;
        come.Append(MoveAnchoredTo(n, rest + Vec2(part.beyond, 0), .6f).SetEase(eEase::eOutQuart));
        if (part.beyond) come.Append(MoveAnchoredTo(n, rest, .2f));
        SingleAnimation::Get(n)->ShowAni(come);
    }
}

}  // namespace cr
