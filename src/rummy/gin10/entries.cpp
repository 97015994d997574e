/*
 * Ties 10-card gin to the lobby: it supplies the view creator, the stage manager and the way in,
 * and registers the views, the game entry, the waiting room's callbacks and the lesson. The
 * callbacks are stored once at registration but run much later, so each looks up the game at the
 * moment of the call.
 */
#include "rummy/gin10/entries.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/role_info.h"
#include "lobby/round_detail_view.h"
#include "rummy/gin10/creators.h"
#include "rummy/gin10/gin10_rummy.h"
#include "rummy/gin10/gin10_view.h"
#include "rummy/gin10/results/game_result.h"
#include "rummy/gin10/stages.h"
#include "rummy/table/lesson.h"

namespace cr {

std::shared_ptr<IGameViewCreator> Gin10Entry::GetCreator() {
    return std::make_shared<Gin10GameViewCreator>();
}

std::shared_ptr<IGameStageMgr> Gin10Entry::GetState() {
    return MakeStageMgr<Gin10GameStageMgr>();
}

int Gin10Entry::Enter() {
    Gin10Rummy::Instance()->EnterGame();
    return 0;
}

/// What the waiting room knows of the table that the player sits at.
static WaitingTable MakeWaitingTable() {
    // Outside a game the list is empty. Seats without player data, players who have left the table
    // and the player's own seat are passed over.
    auto getRivals = [] {
        std::vector<gin::common::PlayerInfo> rivals;
        if (!Gin10Rummy::mIsInGame()) return rivals;
        for (auto& player : Gin10Rummy::Instance()->mWarpPlayers())
            if (player->mGamePlayer && player->mActionState() != ePlayerActionState::eLeaveTable &&
                !RoleInfo::Instance()->isSelfId(player->GetRoleId()))
                rivals.push_back(player->mGamePlayer->info());
        return rivals;
    };
    // A message sent when no game is on is dropped silently, so callers needn't test for it.
    auto send = [](eMsgId id, const google::protobuf::Message& message) {
        if (Gin10Rummy::mIsInGame()) Gin10Rummy::Instance()->SendNetMsg(id, message);
    };
    auto quit = [] {
        if (Gin10Rummy::mIsInGame()) Gin10Rummy::Instance()->QuitGame(true);
    };
    return {getRivals, send, quit};
}

void RegistGin10() {
    // This replaces whatever callbacks were set before, so the waiting room serves the game that
    // registered last.
    WaitingTable::Get() = MakeWaitingTable();
    UIManager::RegistView<game_view>();
    UIManager::RegistView<gin10_view>();
    UIManager::RegistView<GinJiesuanResult_view>();
    GinEntryUtil::Regist<Gin10Entry>(PlayMethodType::Play_Gin, {.name = "gin10",
                                                                .title = "GAME_DET_TYPE_04",
                                                                .tile = "gin",
                                                                .canBePrivate = true,
                                                                .assets = {"prefab/ui/game_view"}});
    // The lesson's callback closes the result page before quitting the table, so that the page
    // doesn't stay open over what follows.
    Tutorial::sTables[PlayMethodType::Play_Gin] = MakeRummyLesson([] {
        UIManager::Instance()->CloseView("GinJiesuanResult_view");
        Gin10Rummy::Instance()->QuitGame(true);
    });
}

}  // namespace cr
