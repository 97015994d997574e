#include "lobby/private_room.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/image.h"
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

const ViewNodes<PlayerParts> kGuest("private_room",
                                    {{"ViewNode_tr/left_tr/friendItem/infoNode/nameL_txt", &PlayerParts::name},
                                     {"ViewNode_tr/left_tr/friendItem/infoNode/coinL_txt", &PlayerParts::gold},
                                     {"ViewNode_tr/left_tr/friendItem/headNode/headMask/headL_img", &PlayerParts::head},
                                     {"ViewNode_tr/left_tr/friendItem/headNode/icon_star/lvL_txt",
                                      &PlayerParts::level}}),
    kHost("private_room", {{"ViewNode_tr/right_tr/friendItem/infoNode/nameR_txt", &PlayerParts::name},
                           {"ViewNode_tr/right_tr/friendItem/infoNode/coinR_txt", &PlayerParts::gold},
                           {"ViewNode_tr/right_tr/friendItem/headNode/headMask/headR_img", &PlayerParts::head},
                           {"ViewNode_tr/right_tr/friendItem/headNode/icon_star/lvR_txt", &PlayerParts::level}});

/// Where each moving part comes in from and leaves to.
struct Way {
    Vec2 away;
    float beyond;  ///< it swings in over its place
    float seconds;
};
constexpr Way kWays[] = {{{-400, 0}, 15, .5f}, {{400, 0}, -15, .5f}, {{0, -450}, 0, .5f}, {{0, 450}, 0, .3f}};

}  // namespace

const ViewNodes<private_room::Nodes> private_room::kNodes(
    "private_room", {{"ViewNode_tr/{}", &Nodes::moving, {"left_tr", "right_tr", "btngroup_tr", "middle_tr"}},
                     {"ViewNode_tr/btngroup_tr/levelupClose_tr", &Nodes::close},
                     {"ViewNode_tr/btngroup_tr/levelupClose_tr/countDown_txt", &Nodes::seconds},
                     {"ViewNode_tr/btngroup_tr/btnPolicy_tr", &Nodes::accept},
                     {"ViewNode_tr/right_tr/btnBlock_tr", &Nodes::block},
                     {"ViewNode_tr/middle_tr/title_tr", &Nodes::title},
                     {"ViewNode_tr/middle_tr/title1_txt/bg/value1_txt", &Nodes::game},
                     {"ViewNode_tr/middle_tr/title{}_txt", &Nodes::labels, 2},
                     {"ViewNode_tr/middle_tr/title{0}_txt/bg/value{0}_txt", &Nodes::values, 2}});

void private_room::OnCreate() {
    UIManager::Instance()->HideAll();
    UIBase::OnCreate();
    mNodes = kNodes.Find(GetNode());
    for (auto& part : mNodes.moving)
        mRest.push_back(part ? Mirrored::Place(part.Get(), part->GetAnchoredPosition()) : Vec2(0));
    BackKey::Set(GetNode(), {this, &private_room::OnClickClose}, {mNodes.close});
    ButtonWarp::Get(mNodes.block.Get(), kClick)->SetClickFunc([this] {
        if (!mIsDecided && PrivateGameInfo) People::Get().Block(PrivateGameInfo->host_info().roleid());
        OnClickClose();
    });
}

void private_room::OnShow(const Args& args) {
    UIBase::OnShow({});
    if (auto* invitation = args.As<decltype(PrivateGameInfo)>(0)) PrivateGameInfo = *invitation;
    ShowText(mNodes.seconds, std::to_string(countDownTime));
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
    kHost.Find(GetNode()).Show(host);
    kGuest.Find(GetNode()).Show(GameLobby::Instance()->GetPlayer());
    const auto& detail = PrivateGameInfo->game_detail();
    ShowNode(mNodes.title, !detail.host().empty());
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
        ButtonWarp::Get(mNodes.accept.Get(), kClick)->SetClickFunc({this, &private_room::OnClickAccept});
    }
    const GameRules rules = GameRules::Of(game, mStake ? mStake->roombet() : 0, detail);
    ShowText(mNodes.game, rules.game);
    for (size_t i = 0; i < rules.rows.size(); ++i) {
        ShowText(mNodes.labels[i], rules.rows[i].label);
        ShowText(mNodes.values[i], mStake ? rules.rows[i].value : "");
    }
}

void private_room::OnUpdate() {
    if (mIsDecided) return;
    _timeBuffer += Engine::Get().GetDeltaTime();
    if (_timeBuffer <= 1) return;
    _timeBuffer = 0;
    ShowText(mNodes.seconds, std::to_string(--countDownTime));
    if (!countDownTime) Dismiss();
}

void private_room::OnClickAccept() {
    if (mIsDecided || !mStake) return;
    const auto invitation = PrivateGameInfo;
    const auto game = static_cast<PlayMethodType>(invitation->game_detail().game_type());
    const auto money = game == PlayMethodType::Play_TeenPattiGem ? eMoneyEnum::eDiamond : eMoneyEnum::eGold;
    if (IsMoneyLess(money, mStake->roomminlimit(), mStake->roommaxlimit())) return Dismiss();

    mIsDecided = true;
    GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateGuest;
    GameChoice::Get().mCurChooseGameType = game;
    GameChoice::Get().mCurPointIndex = invitation->game_detail().point2glod();
    PrivateInvites::Instance()->PrivateRoomClear();
    UIManager::Instance()->CloseView("private_room", this);
    UIManager::Instance()->RecoverAllWhenEnterGame();
    UIManager::Instance()->OpenView("lobby_view_v2");  // until there is an answer
    auto info = EnterGameInfo::Get();
    info->roomID = invitation->game_id();
    info->isNoPrivateRoomInvite = true;
    GinEntryUtil::EnterGame(invitation->game_id(), false);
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
    for (size_t i = 0; i < std::size(kWays); ++i) {
        const Way& way = kWays[i];
        Node* n = mNodes.moving[i].Get();
        if (!n) continue;
        const Vec2 rest = Mirrored::Place(n, mRest[i]), away = Mirrored::Place(n, mRest[i] + way.away),
                   beyond = Mirrored::Place(n, mRest[i] + Vec2(way.beyond, 0));
        if (!in) {
            Tween out = MoveAnchoredTo(n, away, way.seconds).SetEase(eEase::eOutQuart);
            if (i + 1 == std::size(kWays)) out.OnComplete(then);
            SingleAnimation::Get(n)->ShowAni(out);
            continue;
        }
        n->SetAnchoredPosition(away);
        Sequence come;
        come.Append(MoveAnchoredTo(n, beyond, .6f).SetEase(eEase::eOutQuart));
        if (way.beyond) come.Append(MoveAnchoredTo(n, rest, .2f));
        SingleAnimation::Get(n)->ShowAni(come);
    }
}

}  // namespace cr
