/*
 * Shows and ends the notice that the table waits for rivals, and hands stage changes to the
 * running game's stage object.
 */
#include "rummy/table/shared_stages.h"

#include "engine/log.h"
#include "lobby/game_choice.h"
#include "rummy/table/game_view.h"
#include "rummy/table/rummy_game.h"
#include "table/tutorial.h"

namespace cr {

bool GameStageUtil::CheckGameView() {
    if (game_view::mIns) return true;
    LogError("game_view = null,可能没有执行前面的stage");
    return false;
}

// Does nothing when no game runs or the game has no stage object.
void GameStageUtil::Play(int stage) {
    auto* game = RummyGame::Get();
    if (game && game->mStage()) game->mStage()->PlayStage(stage);
}

void GinWaitRivalStage::begin() {
    auto* game = RummyGame::Get();
    if (!GameStageUtil::CheckGameView() || Tutorial::IsInTutorial() || !game) return;
    // Friends have time to look what they will play for.
    if (GameChoice::Get().ePrivateGameState != ePrivateGameState::NoPrivate) game_view::mIns->ShowGameCenter(true);
    if (game->mShowWaitRival()) game_view::mIns->ShowWaitRivalText();
}

// Unlike begin, it logs nothing when the view is gone, since then there is no text left to end.
void GinWaitRivalStage::end() {
    if (game_view::mIns) game_view::mIns->EndShowWaitRivalText();
}

}  // namespace cr
