#include "games/rummy500/parts.h"

#include "core/ui_manager.h"
#include "games/rummy500/controls.h"
#include "games/rummy500/desk.h"
#include "games/rummy500/extras.h"
#include "games/rummy500/heads.h"
#include "games/rummy500/results.h"
#include "games/rummy500/rummy500_view.h"
#include "net/net_state.h"
#include "table/talk_system.h"
#include "table/turn_warning.h"

namespace cr {

static Node* GetWifiPlace() {
    const auto data = Rummy500Data::Get();
    return data && data->mView ? data->mView->mNodes.wifi.Get() : nullptr;
}

static TalkPlaces GetTalkPlaces(Rummy500Data& data) {
    return {
        .beside = {{90, 25, 0}, {-90, 25, 0}, {90, 25, 0}, {90, 25, 0}},
        .find = [&data](const std::string& role) -> TalkPlaces::Speaker {
            const auto* player = data.Find(role);
            if (!player) return {};
            return {player->mPos, &player->Info()};
        },
        .head =
            [&data](int seat) { return data.mView ? data.mView->mHeads[static_cast<size_t>(seat)].Get() : nullptr; },
        .layer = [&data] { return data.mView ? data.mView->mNodes.showPop_tr.Get() : nullptr; },
    };
}

std::vector<std::shared_ptr<SystemBase>> MakeRummy500Parts(Rummy500Data& data) {
    return {
        MakeSystem<TurnWarningSystem>([&data] { return data.IsMyTurn(); }),
        MakeSystem<Rummy500PlayerSystem>(data),
        MakeSystem<Rummy500DeskSystem>(data),
        MakeSystem<Rummy500BtnListenerSystem>(data),
        MakeSystem<TalkSystem>(GetTalkPlaces(data)),
        MakeSystem<Rummy500ObserverSystem>(data),
        MakeSystem<WifiSystem>(GetWifiPlace, 0.f, 0.f),
    };
}

void RegistRummy500Views() {
    UIManager::RegistView<rummy500_view>();
    UIManager::RegistView<ry500jiesuan_view>();
    UIManager::RegistView<rummy500Detail_view>();
    UIManager::RegistView<RummyTowJiesuanResult_view>();
}

}  // namespace cr
