/*
 * Puts together the systems that make up the visible table and registers its four views. The
 * systems get the shared Rummy500Data or small functions that look it up, so they can be made
 * before a view exists and find it later through mView.
 */
#include "games/rummy500/parts.h"

#include "core/ui_manager.h"
#include "games/rummy500/controls.h"
#include "games/rummy500/desk.h"
#include "games/rummy500/heads.h"
#include "games/rummy500/results.h"
#include "games/rummy500/rummy500_view.h"
#include "net/net_state.h"
#include "table/talk_system.h"
#include "table/turn_warning.h"
#include "table/watcher_tip.h"

namespace cr {

// Asked for anew at every call, and null while there is no record or no view.
static Node* GetWifiPlace() {
    const auto data = Rummy500Data::Get();
    return data && data->mView ? data->mView->mNodes.wifi.Get() : nullptr;
}

static constexpr float kHand = 112;  // who watches has none; the pile stays in sight

/// At a match nobody watches.
static Node* GetTipLayer() {
    const auto data = Rummy500Data::Get();
    return data && data->mView && !data->mIsMatch ? data->mView->mNodes.topCanvas_tr.Get() : nullptr;
}

// The functions keep a reference to data, so the record must outlive the system that holds them.
// An unknown role gives an empty Speaker, and without a view there is neither a head nor a layer
// to draw on. The offsets in beside follow the seat number, as mHeads does.
static TalkPlaces GetTalkPlaces(Rummy500Data& data) {
    return {
        .beside = {{90, 88, 0}, {-90, -4, 0}, {90, -46, 0}, {90, -4, 0}},  // above the hand; below the score at the top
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
        MakeSystem<WatcherSystem>(GetTipLayer, kHand),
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
