/*
 * Plays the opening of a round as stages: the camera comes to the table, the cards are dealt, the
 * hand is sorted for play, and a shown card flies to the table. The camera stage leads to the wait
 * for a rival and the dealing leads to play, while the thrown card hands over to a hook of the
 * subclass. A stage can be ended halfway, so each end that has a tween or an animation to stop
 * also copes with one that is unfinished or was never made.
 */
#include "rummy/table/round_stages.h"

#include <algorithm>

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/ui_manager.h"
#include "lobby/role_info.h"
#include "rummy/table/game_view.h"
#include "rummy/table/pop_ups.h"
#include "rummy/table/rummy_game.h"
#include "table/scene.h"
#include "table/tutorial.h"

namespace cr {
void EnterGameStage::begin() {
    UIManager::Instance()->OpenView("game_view");
    if (!RummyGame::Get()) return UIManager::Instance()->CloseView("game_view");  // left while it opened
    if (!GameStageUtil::CheckGameView()) return;
    if (Tutorial::IsInTutorial()) Tell<UIBase*>(eMsg::eGetGameViewIns, game_view::mIns.Get());
    auto* scene = SceneUIInfoMgr::Instance();
    scene->EnableChair(mChairs);
    Node* rig = scene->mRoot();
    // The turn runs beside the move: t goes from 0 to 1, and slerp gives the direction in between,
    // so t = 0.5 is half the turn.
    const Quat from = rig->GetRotation(), to = SceneUIInfoMgr::LookAlong(scene->mSceneInfo().mCamGameForward);
    mTween_ = Sequence()
                  .Append(MoveTo(rig, scene->mCameraPos(), 1))
                  .Join(ValueTo(0, 1, 1, [=, node = Ref(rig)](float t) { node->SetRotation(glm::slerp(from, to, t)); })
                            .SetOwner(rig))
                  .Call([] { GameStageUtil::Play(RoundStages::eWaitRival); });
}

void EnterGameStage::end() {
    // The stage may end before the camera has arrived. The tween is killed first, so that it can't
    // move the rig again or start the wait for a rival, and then the rig is put where it was
    // heading.
    mTween_.Kill();
    if (SceneUIInfoMgr::Exists() && game_view::mIns) {
        auto* scene = SceneUIInfoMgr::Instance();
        scene->SetRig(scene->mCameraPos(), scene->mSceneInfo().mCamGameForward);
    }
    Tell(eMsg::eEnterGameStageEnd);
    Tell(eMsg::eFreshPlayer);
}

void DealingCardStage::begin() {
    if (!GameStageUtil::CheckGameView()) return;
    OnBegin(*game_view::mIns);
    // A turn that comes while cards are still flying cuts the dealing short: OnMsg calls Down,
    // just as the finished animation does.
    Listen({eMsg::eFreshTurn});
    auto* rummy = RummyGame::Get();
    const auto round = rummy->mBeginInfo();
    // Without cards, as for a watcher, this is over at once.
    mAni_.Make(stageName())
        ->Play({rummy->GetBankerPosId(), round->firstcardid(), round->joker(), rummy->mCards()}, Down);
}

void DealingCardStage::end() {
    // Comes first, so that a turn can't start the play stage from a dealing that is already over.
    StopListening();
    if (mAni_.Get()) mAni_.Get()->DownDealingAni();
    mAni_.Destroy();
}

void DealingCardStage::Down() {
    GameStageUtil::Play(RoundStages::ePlayCard);
    if (Tutorial::IsInTutorial()) Tell(eMsg::eRefreshTutorial);
}

void PlayCardStage::begin() {
    if (!GameStageUtil::CheckGameView()) return;
    auto* rummy = RummyGame::Get();
    game_view& view = *game_view::mIns;
    view.InitCardOperatorAndGroupOperator(rummy);
    CardList cards = rummy->mCards();
    // Sorts a copy, since the game hands out its cards read-only. Cards of equal value keep the
    // order they had.
    std::ranges::stable_sort(cards, {}, &GinVodiData::mValueNoStack);
    if (!cards.empty()) rummy->SetCards(cards);
    if (!game_view::mIns) return;  // whoever heard of it ended the table
    OnBegin(view);
    view.ShowGameCenter(true);
    Tell(eMsg::ePlayCardStage);
}

void ThrowCardStage::begin() {
    if (!GameStageUtil::CheckGameView()) return;
    game_view& view = *game_view::mIns;
    if (auto* heads = view.mGameHead()) heads->DisableAllHeadTimerAndOverTimeAudio();
    GinThrowCardBlink::DisableBlinkCard();
    view.EnableGinKikeInfo(false, std::numeric_limits<int>::max(), "");
    mAni_.Make(stageName())->DoAni(GetShow(), [this] { OnEnd(); });
}

void ThrowCardStage::end() {
    // There is no animation if begin returned early for want of a game view.
    if (mAni_.Get()) mAni_.Get()->DownAni();
    mAni_.Destroy();
}

ThrowCardAni::Show ThrowCardStage::GetShow() const {
    auto* rummy = RummyGame::Get();
    // Read without a check, so this stage may only be played once the server's show has been
    // stored, and before ClearGameData drops it.
    const auto show = rummy->mDeclareShowData();
    return {.mThrowRoleId = show->id(),
            .mThrowCard = show->declarecard(),
            .mIsWiner = RoleInfo::Instance()->isSelfId(rummy->mWiner())};
}

}  // namespace cr
