/*
 * Shows the page at the end of a whole game and leaves the table once its countdown has run out.
 * OnCreate finds the nodes and binds the buttons, so it has to come before the rest; a subclass
 * then fills the page, may take away the offer of another game, and calls ShowView. That starts
 * the coin number, the clock and the opening animation. The clock goes straight to the subclass's
 * Leave, while the leave button and the back key ask first.
 */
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
#include "lobby/game_lobby.h"
#include "lobby/horse_lamp.h"
#include "lobby/view_parts.h"
#include "rummy/table/game_view.h"
#include "table/tutorial.h"
#include "table/way_out.h"

namespace cr {

// Macros and not constants, because the paths below are built by joining adjacent string literals.
#define WON "ViewNode_tr/normalWinNode_tr"
#define REST "ViewNode_tr/normalLostAndSpWinNode_tr"
const ViewNodes<GameResultView::Nodes> GameResultView::kNodes(
    "poolJiesuanResult_view",
    {{WON, &Nodes::won},
     {REST, &Nodes::rest},
     {WON "/headNode/stars_tr", &Nodes::stars},
     {WON "/headNode/light_tr", &Nodes::light},
     {WON "/headNode/mask/headImage_img", &Nodes::head},
     {WON "/valuePoint/normalWinCoins_txt", &Nodes::coins},
     {"{}", &Nodes::leave, {WON "/btnLeaveNormalWin_tr", REST "/btnLeave_tr"}},
     {"{}", &Nodes::again, {WON "/btnBackNormalWin_tr", REST "/btnNewGame_tr"}},
     {"{}/surplusLabel", &Nodes::seconds, {WON "/btnLeaveNormalWin_tr", REST "/btnLeave_tr"}}});
const ViewPaths GameResultView::kInGin("prefab/ui/GinJiesuanResult_view", kNodes.GetPaths());

void GameResultView::OnCreate() {
    UIBase::OnCreate();
    mNodes = kNodes.Find(GetNode());
    HorseLampTips::WaitWhileShown(GetNode());
    GetNode()->Get<Canvas>()->SetPlaneDistance(1);
    // Takes the buttons of both pages at once. A template may lack one of them, and its empty
    // reference is passed over.
    auto click = [this](const auto& buttons, void (GameResultView::*then)()) {
        for (auto& button : buttons)
            if (button) ButtonWarp::Get(button.Get(), kClick)->SetClickFunc({this, then});
    };
    click(mNodes.leave, &GameResultView::AskToLeave);
    click(mNodes.again, &GameResultView::NewGame);
    BackKey::Set(GetNode(), {this, &GameResultView::AskToLeave});
}

// One of the two pages is visible afterwards. The coins matter only to the winner's page, as the
// other one returns early.
void GameResultView::Fill(bool hasWonPage, int64_t coins) {
    ShowNode(mNodes.won, hasWonPage);
    ShowNode(mNodes.rest, !hasWonPage);
    if (!hasWonPage) return;
    const auto& head = GameLobby::Instance()->GetPlayer().headinfo();
    AvatorSetUtil::Instance()->SetImage(mNodes.head.Get(), head.icon(), head.avator(), false);
    if (Node* stars = mNodes.stars.Get()) {
        auto* group = stars->GetOrAdd<OpacityGroup>();
        group->SetAlpha(0);
        SingleAnimation::Get(stars)->ShowAni(FadeTo(group, 1, 1).SetLoops(-1));
    }
    if (Node* light = mNodes.light.Get())
        SingleAnimation::Get(light)->ShowAni(RotateTo(light, {0, 0, 360}, 3).SetEase(eEase::eLinear).SetLoops(-1));
    if (auto* number = NumberShowAni::Get(mNodes.coins.Get())) {
        GameViewUtil::SetMoneyLook(*number, 76);
        number->mIsGain_ = true;
        // Sets just the start and the target. The number begins to run in ShowView, half a second
        // after the page comes up.
        number->InitFromNum(0);
        number->SetToNum(coins);
    }
}

void GameResultView::OfferOnlyToLeave() {
    for (auto& button : mNodes.again) ShowNode(button, false);
    for (auto& button : mNodes.leave)
        if (button) button->SetAnchoredPosition({0, button->GetAnchoredPosition().y});
}

void GameResultView::ShowView() {
    GetNode()->SetActive(true);
    if (auto* number = mNodes.coins ? mNodes.coins->Get<NumberShowAni>() : nullptr)
        After(.5f, {number, &NumberShowAni::ShowAniOnlyNumber}).SetOwner(number->GetNode());
    mSeconds = singleValue::GetInt(mSettleTime);
    // A second ShowView would otherwise leave two clocks counting down the same seconds.
    surplusTween.Kill();
    // The call stands before the interval, so the first second is taken off at once: a setting of
    // 10 shows 9 immediately and reaches 0 at the tenth call, about nine seconds later if no
    // window holds it up.
    surplusTween = Sequence().Call({this, &GameResultView::CountDown}).Interval(1).SetLoops(-1).SetOwner(GetNode());
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

/// The game is over, and costs nothing any more. Time that runs out asks nobody.
void GameResultView::AskToLeave() {
    WayOut::Ask(WayOut::eLeave, [] { return LeavingPrice(); }, {this, &GameResultView::Leave});
}

void GameResultView::CountDown() {
    if (!UIManager::Instance()->HasWindow()) mSeconds = std::max(0, mSeconds - 1);  // in the store he stays
    for (auto& seconds : mNodes.seconds) ShowText(seconds, std::to_string(mSeconds));
    if (mSeconds > 0) return;
    // Stopped before Leave, or the next tick would call it again. In the tutorial the page stays
    // open at 0.
    surplusTween.Kill();
    if (!Tutorial::IsInTutorial()) Leave();
}

void GameResultView::ClosePage() {
    surplusTween.Kill();
    WayOut::Close();
    // The callback captures the view's name and not this, so it doesn't depend on the page object
    // when it runs.
    PopUIAnimation::Instance()->CloseAnimation(
        GetNode(), [name = GetNode()->GetName()] { UIManager::Instance()->CloseView(name); });
}

}  // namespace cr
