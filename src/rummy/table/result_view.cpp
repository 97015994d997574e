#include "rummy/table/result_view.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/number_show_ani.h"
#include "core/pop_ui_animation.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/template.h"
#include "lobby/game_lobby.h"
#include "lobby/horse_lamp.h"
#include "lobby/view_parts.h"
#include "rummy/table/game_view.h"
#include "table/tutorial.h"

namespace cr {

#define WON "ViewNode_tr/normalWinNode_tr"
#define REST "ViewNode_tr/normalLostAndSpWinNode_tr"
static constexpr const char *kWonLeave = WON "/btnLeaveNormalWin_tr", *kWonAgain = WON "/btnBackNormalWin_tr",
                            *kLeave = REST "/btnLeave_tr", *kAgain = REST "/btnNewGame_tr",
                            *kStars = WON "/headNode/stars_tr", *kLight = WON "/headNode/light_tr",
                            *kHead = WON "/headNode/mask/headImage_img", *kCoins = WON "/valuePoint/normalWinCoins_txt",
                            *kSeconds[] = {WON "/btnLeaveNormalWin_tr/surplusLabel", REST "/btnLeave_tr/surplusLabel"};
#define PATHS \
    { kWonAgain, kAgain, kStars, kLight, kHead, kCoins, kSeconds[0], kSeconds[1] }
static const ViewPaths kPool("prefab/ui/poolJiesuanResult_view", PATHS), kGin("prefab/ui/GinJiesuanResult_view", PATHS);

void GameResultView::OnCreate() {
    UIBase::OnCreate();
    HorseLampTips::WaitWhileShown(GetNode());
    GetNode()->Get<Canvas>()->SetPlaneDistance(1);
    auto click = [this](const char* path, void (GameResultView::*then)()) {
        if (Node* button = GetNode()->Find(path)) ButtonWarp::Get(button, kClick)->SetClickFunc({this, then});
    };
    for (const char* leave : {kWonLeave, kLeave}) click(leave, &GameResultView::Leave);
    for (const char* again : {kWonAgain, kAgain}) click(again, &GameResultView::NewGame);
    BackKey::Set(GetNode(), {this, &GameResultView::Leave});
}

void GameResultView::Fill(bool hasWonPage, int64_t coins) {
    Node* view = GetNode();
    ShowPart(view, WON, hasWonPage);
    ShowPart(view, REST, !hasWonPage);
    if (!hasWonPage) return;
    const auto& head = GameLobby::Instance()->GetPlayer().headinfo();
    AvatorSetUtil::Instance()->SetImage(view->Find<Image>(kHead), head.icon(), head.avator(), false);
    if (Node* stars = view->Find(kStars)) {
        auto* group = stars->GetOrAdd<OpacityGroup>();
        group->SetAlpha(0);
        SingleAnimation::Get(stars)->ShowAni(FadeTo(group, 1, 1).SetLoops(-1));
    }
    if (Node* light = view->Find(kLight))
        SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, 360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
    if (auto* number = NumberShowAni::Get(view->Find(kCoins))) {
        GameViewUtil::SetMoneyLook(*number, 76);
        number->InitFromNum(0);
        number->SetToNum(coins);
    }
}

void GameResultView::ShowView() {
    GetNode()->SetActive(true);
    if (auto* number = GetNode()->Find<NumberShowAni>(kCoins))
        After(.5f, {number, &NumberShowAni::ShowAniOnlyNumber}).SetOwner(number->GetNode());
    mSeconds = singleValue::GetInt(mSettleTime);
    surplusTween.Kill();
    surplusTween = Sequence().Call({this, &GameResultView::CountDown}).Interval(1).SetLoops(-1).SetOwner(GetNode());
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

void GameResultView::CountDown() {
    mSeconds = std::max(0, mSeconds - 1);
    for (const char* label : kSeconds) ShowText(GetNode(), label, std::to_string(mSeconds));
    if (mSeconds > 0) return;
    surplusTween.Kill();
    if (!Tutorial::IsInTutorial()) Leave();
}

void GameResultView::ClosePage() {
    surplusTween.Kill();
    PopUIAnimation::Instance()->CloseAnimation(
        GetNode(), [name = GetNode()->GetName()] { UIManager::Instance()->CloseView(name); });
}

}  // namespace cr
