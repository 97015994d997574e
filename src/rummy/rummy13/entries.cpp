/*
 * Gives the lobby a view creator, a stage manager and a way in for three kinds of 13-card table.
 * RegistRummy13 registers the views and then ties one entry class to each PlayMethodType. The pool
 * and PRIX entries replace the creator and the stage manager but keep the base class's Enter, so
 * all three start the same Gin13Rummy instance.
 */
#include "rummy/rummy13/entries.h"

#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "rummy/rummy13/creators.h"
#include "rummy/rummy13/drop.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/rummy13/results/jiesuan_view.h"
#include "rummy/rummy13/results/pool_result.h"
#include "rummy/rummy13/stages.h"
#include "rummy/table/lesson.h"

namespace cr {

std::shared_ptr<IGameViewCreator> Gin13Entry::GetCreator() {
    return std::make_shared<Gin13GameViewCreator>();
}
std::shared_ptr<IGameViewCreator> Gin13PoolEntry::GetCreator() {
    return std::make_shared<GinPool13GameViewCreator>();
}
std::shared_ptr<IGameViewCreator> Gin13PRIXEntry::GetCreator() {
    return std::make_shared<GinPRIX13GameViewCreator>();
}

std::shared_ptr<IGameStageMgr> Gin13Entry::GetState() {
    return MakeStageMgr<Gin13GameStageMgr>();
}
std::shared_ptr<IGameStageMgr> Gin13PoolEntry::GetState() {
    return MakeStageMgr<Gin13PoolGameStageMgr>();
}
std::shared_ptr<IGameStageMgr> Gin13PRIXEntry::GetState() {
    return MakeStageMgr<Gin13PRIXGameStageMgr>();
}

int Gin13Entry::Enter() {
    Gin13Rummy::Instance()->EnterGame();
    return 0;
}

void RegistRummy13() {
    UIManager::RegistView<game_view>();
    UIManager::RegistView<dropTipsWindow_view>();
    UIManager::RegistView<jiesuan_view>();
    UIManager::RegistView<jiesuan_prix_view>();
    UIManager::RegistView<poolJiesuanResult_view>();
    // The three tables open the same game view, so they share one asset list.
    const std::vector<std::string> assets{"prefab/ui/game_view"};
    GinEntryUtil::Regist<Gin13Entry>(PlayMethodType::Play_13, {.name = "gin13",
                                                               .title = "MES_GAME_06",
                                                               .tile = "13Card",
                                                               .usualLoss = 40,
                                                               .canBePrivate = true,
                                                               .assets = assets});
    // Fields left out here and in the PRIX entry, such as usualLoss and canBePrivate, take the
    // defaults of the options struct.
    GinEntryUtil::Regist<Gin13PoolEntry>(PlayMethodType::Play_Pool,
                                         {.name = "pool101", .title = "MES_GAME_10", .assets = assets});
    GinEntryUtil::Regist<Gin13PRIXEntry>(PlayMethodType::Play_13PRIX,
                                         {.name = "gin13PRIX", .title = "MES_GAME_06", .assets = assets});
    // The instance is looked up when the lesson calls the lambda, not while registering, so no
    // table has to exist yet.
    Tutorial::sTables[PlayMethodType::Play_13] = MakeRummyLesson([] { Gin13Rummy::Instance()->QuitGame(); });
}

}  // namespace cr
