#include "games/malay/parts.h"

#include "core/ui_manager.h"
#include "games/malay/controls.h"
#include "games/malay/desk.h"
#include "games/malay/heads.h"
#include "games/malay/malay_view.h"
#include "games/malay/results.h"
#include "games/malay/talk.h"
#include "net/net_state.h"
#include "table/turn_warning.h"

namespace cr {

static Node* GetWifiPlace() {
    const auto data = MalayRyData::Get();
    return data && data->mView ? data->mView->mNodes.wifiPage_tr.Get() : nullptr;
}

std::vector<std::shared_ptr<SystemBase>> MakeMalayParts(MalayRyData& data) {
    return {
        MakeSystem<TurnWarningSystem>([&data] { return data.IsMyTurn(); }),
        MakeSystem<MalayRyPlayerSystem>(data),
        MakeSystem<MalayRyDeskSystem>(data),
        MakeSystem<MalayRyBtnListenerSystem>(data),
        MakeSystem<MalayRyTalkSystem>(data),
        MakeSystem<WifiSystem>(GetWifiPlace, 0.f, 0.f),
    };
}

void RegistMalayViews() {
    UIManager::RegistView<malayRy_view>();
    UIManager::RegistView<malayRyJiesuan_view>();
    UIManager::RegistView<malayRyJiesuanResult_view>();
}

}  // namespace cr
