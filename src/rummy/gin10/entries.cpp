#include "rummy/gin10/entries.h"

#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "rummy/gin10/creators.h"
#include "rummy/gin10/gin10_rummy.h"
#include "rummy/gin10/gin10_view.h"
#include "rummy/gin10/results/game_result.h"
#include "rummy/gin10/stages.h"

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

void RegistGin10() {
    UIManager::RegistView<game_view>();
    UIManager::RegistView<gin10_view>();
    UIManager::RegistView<GinJiesuanResult_view>();
    GinEntryUtil::Regist<Gin10Entry>(PlayMethodType::Play_Gin);
}

}  // namespace cr
