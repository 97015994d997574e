#include "rummy/table/shared_stages.h"

#include <algorithm>

#include "engine/log.h"
#include "rummy/table/game_view.h"
#include "rummy/table/rummy_game.h"
#include "rummy/table/tutorial.h"

namespace cr {

bool GameStageUtil::CheckGameView() {
    if (game_view::mIns) return true;
    LogError("game_view = null,可能没有执行前面的stage");
    return false;
}

void GameStageUtil::Play(int stage) {
    auto* game = RummyGame::Get();
    if (game && game->mStage()) game->mStage()->PlayStage(stage);
}

void ListeningStage::Listen(std::vector<eMsg> ids) {
    StopListening();
    mMs = std::move(ids);
    for (eMsg id : mMs) MsgMgr::Instance()->Regist(id, this);
}

void ListeningStage::StopListening() {
    for (eMsg id : std::exchange(mMs, {})) MsgMgr::Instance()->UnRegist(id, this);
}

bool ListeningStage::HandleMsg(int, eMsg id, const Extra& extra) {
    if (std::ranges::count(mMs, id)) OnMsg(id, extra);  // else it ended while this message was on its way
    return false;
}

void GinWaitRivalStage::begin() {
    auto* game = RummyGame::Get();
    if (GameStageUtil::CheckGameView() && !Tutorial::IsInTutorial() && game && game->mShowWaitRival())
        game_view::mIns->ShowWaitRivalText();
}

void GinWaitRivalStage::end() {
    if (game_view::mIns) game_view::mIns->EndShowWaitRivalText();
}

}  // namespace cr
