#include "rummy/rummy13/results/pool_result.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/msg_id.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/number_show_ani.h"
#include "core/pop_ui_animation.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/template.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "net/net_mgr.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/tutorial.h"

namespace cr {

static constexpr const char* kName = "poolJiesuanResult_view";

#define WON "ViewNode_tr/normalWinNode_tr"
#define LOST "ViewNode_tr/normalLostAndSpWinNode_tr"
static constexpr const char *kWonLeave = WON "/btnLeaveNormalWin_tr", *kWonAgain = WON "/btnBackNormalWin_tr",
                            *kLostLeave = LOST "/btnLeave_tr", *kLostAgain = LOST "/btnNewGame_tr",
                            *kStars = WON "/headNode/stars_tr", *kLight = WON "/headNode/light_tr",
                            *kHead = WON "/headNode/mask/headImage_img", *kCoins = WON "/valuePoint/normalWinCoins_txt",
                            *kNote = LOST "/contentNode/roundInfoNode/bar_darkbrown2/lose_tip_txt",
                            *kSeconds[] = {WON "/btnLeaveNormalWin_tr/surplusLabel", LOST "/btnLeave_tr/surplusLabel"};
static const ViewPaths kPaths("prefab/ui/poolJiesuanResult_view",
                              {kWonAgain, kLostAgain, kStars, kLight, kHead, kCoins, kNote, kSeconds[0], kSeconds[1]});

static std::shared_ptr<const gin::game::PoolUpdate> GetResult() {
    return Gin13Rummy::mIsInGame() ? Gin13Rummy::Instance()->mCurPoolCoreResultData : nullptr;
}

void poolJiesuanResult_view::OpenView() {
    if (!IsOpen()) UIManager::Instance()->OpenView(kName);
}

void poolJiesuanResult_view::OnCreate() {
    UIBase::OnCreate();
    mIns = this;
    GetNode()->Get<Canvas>()->SetPlaneDistance(1);
    auto click = [this](const char* path, void (poolJiesuanResult_view::*then)()) {
        if (Node* button = GetNode()->Find(path)) ButtonWarp::Get(button, 2)->SetClickFunc({this, then});
    };
    click(kWonLeave, &poolJiesuanResult_view::Leave);
    click(kLostLeave, &poolJiesuanResult_view::Leave);
    click(kWonAgain, &poolJiesuanResult_view::NewPool);
    click(kLostAgain, &poolJiesuanResult_view::NewPool);
}

void poolJiesuanResult_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_GAME_POOL_NEW_TABLE, {this, &poolJiesuanResult_view::NewTable});
    MsgMgr::Instance()->Regist(eMsg::eShowGinJiesuanResultView, this);
    ShowView();
    Fill();
    PoolPointData::Get()->ResetData();
}

void poolJiesuanResult_view::OnHide() {
    UIBase::OnHide();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_GAME_POOL_NEW_TABLE, {this, &poolJiesuanResult_view::NewTable});
    MsgMgr::Instance()->UnRegist(eMsg::eShowGinJiesuanResultView, this);
}

void poolJiesuanResult_view::OnRelease() {
    UIBase::OnRelease();
    surplusTween.Kill();
    if (Gin13Rummy::mIsInGame()) Gin13Rummy::Instance()->mCurPoolCoreResultData = nullptr;
}

bool poolJiesuanResult_view::HandleMsg(int, eMsg, const Extra&) {
    ShowView();
    return false;
}

void poolJiesuanResult_view::ShowView() {
    GetNode()->SetActive(true);
    mSeconds = singleValue::GetInt("PoolRummy_Settle_Time");
    surplusTween.Kill();
    surplusTween =
        Sequence().Call({this, &poolJiesuanResult_view::CountDown}).Interval(1).SetLoops(-1).SetOwner(GetNode());
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

void poolJiesuanResult_view::CountDown() {
    mSeconds = std::max(0, mSeconds - 1);
    for (const char* label : kSeconds) ShowText(GetNode(), label, std::to_string(mSeconds));
    if (mSeconds > 0) return;
    surplusTween.Kill();
    if (!Tutorial::IsInTutorial()) Leave();
}

void poolJiesuanResult_view::Fill() {
    Node* view = GetNode();
    const auto& self = GameLobby::Instance()->GetPlayer();
    const auto result = GetResult();
    const bool isWon = result && result->winer_id() == self.roleid();
    ShowPart(view, WON, isWon);
    ShowPart(view, LOST, !isWon);
    ShowText(view, kNote, Localization::Format("TIPS_POOL_LOST", result ? result->point() : 0));

    const auto& head = self.headinfo();
    AvatorSetUtil::Instance()->SetImage(view->Find<Image>(kHead), head.icon(), head.avator(), false);
    if (Node* stars = view->Find(kStars)) {
        auto* group = stars->GetOrAdd<OpacityGroup>();
        group->SetAlpha(0);
        SingleAnimation::Get(stars)->ShowAni(FadeTo(group, 1, 1).SetLoops(-1));
    }
    if (Node* light = view->Find(kLight))
        SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, 360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
    if (auto* coins = NumberShowAni::Get(view->Find(kCoins))) {
        coins->InitFromNum(0);
        coins->SetToNum(result ? result->winmoney() : 0);
        coins->ShowAni(.5f);
    }
}

// --- What comes next

void poolJiesuanResult_view::ClosePage() {
    surplusTween.Kill();
    PopUIAnimation::Instance()->CloseAnimation(GetNode(), [] { UIManager::Instance()->CloseView(kName); });
}

void poolJiesuanResult_view::Leave() {
    ClosePage();
    if (Gin13Rummy::mIsInGame()) Gin13Rummy::Instance()->QuitGame();
}

void poolJiesuanResult_view::NewPool() {
    Leave();
    GinEntryUtil::enterPool101();
}

void poolJiesuanResult_view::NewTable(const S2CMsgData&) {
    ClosePage();
    if (Gin13Rummy::mIsInGame()) Gin13Rummy::Instance()->EnterNewGame();
}

}  // namespace cr
