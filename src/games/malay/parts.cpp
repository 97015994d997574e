/*
 * Puts the table together: it makes the systems that share one MalayRyData and registers the views
 * that can be opened by name. Systems from the common table code know nothing of this game, so
 * they get small functions that look up turns, places and nodes when needed.
 */
#include "games/malay/parts.h"

#include "core/ui_manager.h"
#include "games/malay/controls.h"
#include "games/malay/desk.h"
#include "games/malay/heads.h"
#include "games/malay/malay_view.h"
#include "games/malay/results.h"
#include "net/net_state.h"
#include "table/talk_system.h"
#include "table/turn_warning.h"

namespace cr {

// A function and not a node, as the view may not exist yet or no longer.
static Node* GetWifiPlace() {
    const auto data = MalayRyData::Get();
    return data && data->mView ? data->mView->mNodes.wifi.Get() : nullptr;
}

static TalkPlaces GetTalkPlaces(MalayRyData& data) {
    return {
        .beside = {{90, 88, 0}, {-90, -4, 0}, {-90, -56, 0}, {90, -4, 0}},  // above the hand; below the name at the top
        .find = [&data](const std::string& role) -> TalkPlaces::Speaker {
            // An unknown role gives an empty speaker. The place comes from GetPlace, as for the
            // heads, so the third of three players speaks at place 3.
            const auto* player = data.Find(role);
            if (!player) return {};
            return {malayRy_view::GetPlace(player->mPos, data.mIsFourTable), &player->Info()};
        },
        .head =
            [&data](int place) { return data.mView ? data.mView->mHeads[static_cast<size_t>(place)].Get() : nullptr; },
        .layer = [&data] { return data.mView ? data.mView->mNodes.PopEmojiShow_tr.Get() : nullptr; },
        .faceLayer = [&data] { return data.mView->mNodes.popShow_tr.Get(); },
    };
}

// The order counts, since systems hear the bus in it. They keep a reference to data, which must
// outlive them.
std::vector<std::shared_ptr<SystemBase>> MakeMalayParts(MalayRyData& data) {
    return {
        MakeSystem<TurnWarningSystem>([&data] { return data.IsMyTurn(); }),
        MakeSystem<MalayRyPlayerSystem>(data),
        MakeSystem<MalayRyDeskSystem>(data),
        MakeSystem<MalayRyBtnListenerSystem>(data),
        MakeSystem<TalkSystem>(GetTalkPlaces(data)),
        MakeSystem<WifiSystem>(GetWifiPlace, 0.f, 0.f),
    };
}

void RegistMalayViews() {
    UIManager::RegistView<malayRy_view>();
    UIManager::RegistView<malayRyJiesuan_view>();
    UIManager::RegistView<malayRyJiesuanResult_view>();
}

}  // namespace cr
