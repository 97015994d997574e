/*
 * Puts a round together and ties the game to the lobby. RegistRedBlack makes the views, the entry
 * and the connection known; GetCreator builds new data and new systems for a round and starts its
 * first stage. The connection outlives the rounds, so what is kept for it in the static members of
 * RedBlackFightData has to be cleared when it ends.
 */
#include "games/redblack/entries.h"

#include "core/audio_mgr.h"
#include "core/ui_manager.h"
#include "games/redblack/chips.h"
#include "games/redblack/controls.h"
#include "games/redblack/effects.h"
#include "games/redblack/red_black_net.h"
#include "games/redblack/red_black_view.h"
#include "games/redblack/seats.h"
#include "games/redblack/side_views.h"
#include "games/redblack/stages.h"
#include "lobby/entry_util.h"
#include "lobby/try_out.h"
#include "table/talk_system.h"

namespace cr {
namespace {

/// Who has no seat speaks from among the others, where no face would be theirs.
TalkPlaces GetTalkPlaces(RedBlackFightData& data) {
    // Offsets go by seat index: 0 to 2 speak to the right, 3 to 5 to the left, then 6 over the own
    // gold and 7 over the chips.
    constexpr Vec3 kRight{58, 0, 0}, kLeft{-58, 0, 0}, kOverOwnGold{72, 44, 0}, kOverChips{-66, 76, 0};
    return {
        .beside = {kRight, kRight, kRight, kLeft, kLeft, kLeft, kOverOwnGold, kOverChips},
        .find = [&data](const std::string& role) -> TalkPlaces::Speaker { return {data.FindSeat(role)}; },
        .head =
            [&data](int seat) { return data.mView ? data.mView->mHeades[static_cast<size_t>(seat)].Get() : nullptr; },
        .layer = [&data] { return data.mView ? data.mView->mNodes.emojiChat_tr.Get() : nullptr; },
        .others = RedBlackFightData::kOthers,
    };
}

}  // namespace

// --- The entry

std::shared_ptr<IGameViewCreator> RedBlackEntry::GetCreator() {
    // A round often ends inside its own handlers.
    if (auto old = RedBlackFightData::Get()) Engine::Get().KeepUntilFrameEnd(old);
    const auto data = std::make_shared<RedBlackFightData>();
    // The systems, all but the net one, are given *data by reference, and data holds them in
    // mSystems, so they must not outlive it.
    GlobalData::Instance()->SetData(data);
    // They hear the bus in this order.
    data->mSystems = {
        MakeSystem<RedBlackFightNetSystem>(),         MakeSystem<RedBlackFightBtnListenerSystem>(*data),
        MakeSystem<RedBlackFightPlayerSystem>(*data), MakeStageSystem<RedBlackFightStages>(*data),
        MakeSystem<RedBlackFightChipSystem>(*data),   MakeSystem<TalkSystem>(GetTalkPlaces(*data)),
        MakeSystem<RBMostWinBetEffectSystem>(*data),
    };
    // Last, since the stages can hear it only once they are in place.
    Tell(eMsg::ePlayStage, RedBlackFightStages::eEnterGame);
    return nullptr;
}

int RedBlackEntry::Enter() {
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eTableMusic);
    return 0;
}

// --- The connection

rbWeb::rbWeb() : TableWeb("redBlackFightConnect", {}, TryOut::MakeServer(PlayMethodType::Play_RedBlackFight)) {}

rbWeb::~rbWeb() {
    // When another connection has taken its place, the static data is that one's and must stay.
    if (Now() != this) return;
    RedBlackFightData::mShowData = nullptr;
    RedBlackFightData::mSeenRound = 0;
}

void rbWeb::EndGame() {
    TableWeb::EndGame();
    // Otherwise the next visit would begin with what this table showed.
    RedBlackFightData::mShowData = nullptr;
    RedBlackFightData::mSeenRound = 0;
}

void RegistRedBlack() {
    UIManager::RegistView<red_black_view>();
    UIManager::RegistView<rb_list_view>();
    UIManager::RegistView<trend_view>();
    GinEntryUtil::Regist<RedBlackEntry, rbWeb>(PlayMethodType::Play_RedBlackFight,
                                               {.name = "redBlack",
                                                .title = "TUT_RUL_UI_07",
                                                .tile = "redblue",
                                                .assets = {"ui_atlas/redblack/", "prefab/ui/red_black_view"}});
}

}  // namespace cr
