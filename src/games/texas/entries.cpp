/*
 * Puts the table together from its systems and makes the game known to the lobby. RegistTexas ties
 * the entry and its connection to the game type. GetCreator builds a new TexasData, publishes it
 * and fills it with systems, which find it through the global data or a captured reference.
 */
#include "games/texas/entries.h"

#include "contracts/game_table.pb.h"
#include "core/audio_mgr.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "games/texas/bet_controls.h"
#include "games/texas/buttons.h"
#include "games/texas/heads.h"
#include "games/texas/hints.h"
#include "games/texas/net_system.h"
#include "games/texas/poker_view.h"
#include "games/texas/stages.h"
#include "games/texas/table_data.h"
#include "lobby/entry_util.h"
#include "lobby/try_out.h"
#include "net/net_state.h"
#include "table/talk_system.h"
#include "table/turn_warning.h"
#include "table/watcher_tip.h"

namespace cr {

static Node* GetWifiPlace() {
    // Asked later by the wifi system, when table or view may be absent; null then means that there
    // is no place.
    const auto table = TexasData::Get();
    return table && table->mView ? table->mView->mNodes.wifi.Get() : nullptr;
}

// The functions hold the table by reference, which works because the table owns the system they
// are given to. The view is looked up at each call, as it may not exist yet.
static TalkPlaces GetTalkPlaces(TexasData& table) {
    return {
        .beside = {{44, 100, 0}, {-90, -4, 0}, {-90, -4, 0}, {90, -4, 0}, {90, -4, 0}},  // the own one above the cards
        .find = [&table](const std::string& role) -> TalkPlaces::Speaker {
            const auto* player = table.Find(role);
            if (!player) return {};
            return {table.GetSeat(role), &player->Info()};
        },
        .head = [&table](int seat) { return table.mView ? table.mView->GetHead(seat) : nullptr; },
        .layer = [&table] { return table.mView ? table.mView->mNodes.PopEmojiShow_tr.Get() : nullptr; },
    };
}

/// They hear of each moment in this order: the bets have reached the pot before the controls ask what a call costs.
std::shared_ptr<IGameViewCreator> TexasEntry::GetCreator() {
    if (auto last = TexasData::Get()) Engine::Get().KeepUntilFrameEnd(last);  // its handlers may be running
    const auto table = std::make_shared<TexasData>();
    // Has to precede the systems: constructors such as that of TexasBetBtnSystem subscribe through
    // HoldemTable() and would otherwise reach the old table or none.
    GlobalData::Instance()->SetData(table);
    table->mSystems = {
        MakeSystem<TexasNetSystem>(*table),
        MakeSystem<TexasBtnListenerSystem>(),
        MakeSystem<TexasPlayerSystem>(),
        MakeTexasStages(*table),
        MakeSystem<TexasBetBtnSystem>(),
        MakeSystem<TalkSystem>(GetTalkPlaces(*table)),
        MakeSystem<TurnWarningSystem>([&table = *table] { return table.IsMyTurn(); }),
        MakeSystem<TexasHintSystem>(),
        MakeSystem<WifiSystem>(GetWifiPlace, 0.f, 0.f),
        MakeSystem<WatcherSystem>(
            [&table = *table] { return table.mView ? table.mView->mNodes.tip_tr.Get() : nullptr; }),
    };
    // Comes last, so that the systems exist when the stage is announced.
    Tell(eMsg::ePlayStage, eTexasStage::eEnterGame);
    // Nothing is left for a creator to do: the systems in mSystems make up the table.
    return nullptr;
}

int TexasEntry::Enter() {
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eTableMusic);
    return 0;
}

TexasWeb::TexasWeb() : TableWeb("texasPokerWeb", {}, TryOut::MakeServer(PlayMethodType::Play_Texas)) {}

void RegistTexas() {
    UIManager::RegistView<poker_view>();
    GinEntryUtil::Regist<TexasEntry, TexasWeb>(PlayMethodType::Play_Texas,
                                               {.name = "Texas",
                                                .title = "TUT_RUL_UI_08",
                                                .tile = "texas",
                                                .usualLoss = 50,
                                                .canBePrivate = true,
                                                .assets = {"ui_atlas/texas/", "prefab/ui/poker_view"}});
}

}  // namespace cr
