/*
 * Builds the Teen Patti table and makes its gold and gem variants known to the lobby.
 * RegistTeenPatti ties each play method to an entry, and the entry's GetCreator makes the table
 * data, publishes it, fills its list of systems and then tells them to play the first stage. The
 * systems reach the table by a reference or through TeenPattiData::Get(), so the data has to exist
 * before them.
 */
#include "games/teenpatti/entries.h"

#include "core/audio_mgr.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "games/teenpatti/buttons.h"
#include "games/teenpatti/heads.h"
#include "games/teenpatti/net_system.h"
#include "games/teenpatti/panel.h"
#include "games/teenpatti/stages.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/teenpatti_view.h"
#include "games/teenpatti/ui_fresh.h"
#include "lobby/entry_util.h"
#include "net/net_state.h"
#include "table/talk_system.h"
#include "table/turn_warning.h"
#include "table/watcher_tip.h"

namespace cr {

// Handed over as a function and asked anew at each call, because the view may not be there yet
// when the systems are made.
static Node* GetWifiPlace() {
    const auto table = TeenPattiData::Get();
    return table && table->mView ? table->mView->mNodes.wifi.Get() : nullptr;
}

// The lambdas keep a reference to the table. They go into a system of that same table's list, so
// do not hand them to anything that lives longer.
static TalkPlaces GetTalkPlaces(TeenPattiData& table) {
    // One offset for each seat, counted from the own one: seats 1 and 2 have theirs to the left, 3
    // and 4 to the right.
    return {
        .beside = {{90, 130, 0}, {-90, -4, 0}, {-90, -4, 0}, {90, -4, 0}, {90, -4, 0}},  // the own one above the cards
        .find = [&table](const std::string& role) -> TalkPlaces::Speaker {
            const auto* player = table.Find(role);
            if (!player) return {};
            return {player->mPos, &player->Info()};
        },
        .head = [&table](int seat) { return table.mView ? table.mView->GetHeadPlace(seat) : nullptr; },
        .layer = [&table] { return table.mView ? table.mView->mNodes.popShow_tr.Get() : nullptr; },
    };
}

/// Handlers of one message run in the order in which the systems are made.
std::shared_ptr<IGameViewCreator> TeenPattiEntry::GetCreator() {
    if (auto last = TeenPattiData::Get()) Engine::Get().KeepUntilFrameEnd(last);  // its handlers may be running
    const auto table = std::make_shared<TeenPattiData>(mIsGemTable);
    // Published before the systems are made, since the lambdas for the turn warning and the wifi
    // sign look the table up, the former without asking whether there is one.
    GlobalData::Instance()->SetData(table);
    table->mSystemList = {
        MakeSystem<TeenPattiPlayerSystem>(),
        MakeSystem<TeenPattiBtnListenerSystem>(),
        MakeStages(*table),
        MakeSystem<TalkSystem>(GetTalkPlaces(*table)),
        MakeSystem<TeenPattiNetSystem>(*table),
        MakeSystem<TeenPattiPanelSystem>(),
        MakeSystem<TeenPattiUIFreshSystem>(),
        MakeSystem<TurnWarningSystem>([] { return TeenPattiData::Get()->IsMyTurn(); }),
        MakeSystem<WatcherSystem>(
            [&table = *table] { return table.mView ? table.mView->mNodes.firstView_tr.Get() : nullptr; }),
        MakeSystem<WifiSystem>(GetWifiPlace, 0.f, 0.f),
    };
    // Comes after the list is filled, so that the stages are there to hear it.
    Tell(eMsg::ePlayStage, eTeenPattiStage::eEnterGame);
    return nullptr;
}

int TeenPattiEntry::Enter() {
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eTableMusic);
    return 0;
}

// Without a table the answer is the gold game.
PlayMethodType TeenpattiWeb::GetGame() const {
    const auto table = TeenPattiData::Get();
    return table && table->mIsGemTable ? PlayMethodType::Play_TeenPattiGem : PlayMethodType::Play_TeenPatti;
}

void RegistTeenPatti() {
    UIManager::RegistView<teenPatti_view>();
    const std::vector<std::string> assets{"ui_atlas/teenpatti/", "prefab/ui/teenPatti_view",
                                          "prefab/ui/teenpatti_head"};
    GinEntryUtil::Regist<TeenPattiGoldEntry, TeenpattiWeb>(PlayMethodType::Play_TeenPatti, {.name = "teenpatti",
                                                                                            .title = "MES_GAME_19",
                                                                                            .tile = "patti3",
                                                                                            .usualLoss = 20,
                                                                                            .canBePrivate = true,
                                                                                            .assets = assets});
    // Differs from the gold game in its entry, its name and the missing tile; title, usual loss
    // and assets are the same.
    GinEntryUtil::Regist<TeenPattiGemEntry, TeenpattiWeb>(
        PlayMethodType::Play_TeenPattiGem,
        {.name = "teenpatti_gem", .title = "MES_GAME_19", .usualLoss = 20, .canBePrivate = true, .assets = assets});
}

}  // namespace cr
