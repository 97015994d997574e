/*
 * Builds a Rummy 500 table and tells the lobby how to reach it. RegistRummy500 registers the
 * views, both kinds of table and the lesson; later GetCreator makes the data that the systems of
 * one table share, and hangs the systems on it. Both kinds use the same connection class, which
 * learns from that data which of the two is being played.
 */
#include "games/rummy500/entries.h"

#include "core/audio_mgr.h"
#include "core/ui_manager.h"
#include "games/rummy500/controls.h"
#include "games/rummy500/desk.h"
#include "games/rummy500/net_system.h"
#include "games/rummy500/parts.h"
#include "games/rummy500/rummy500_data.h"
#include "games/rummy500/stages.h"
#include "lobby/entry_util.h"
#include "net/heart.h"
#include "net/local_server_web.h"

namespace cr {

// Gives back no creator, as the systems already belong to the data. If a table's data exists, it
// is replaced whole; mPlaysOn is carried over only if the connection is still at a table.
std::shared_ptr<IGameViewCreator> Rummy500Entry::GetCreator() {
    const auto data = std::make_shared<Rummy500Data>(IsMatch());
    if (const auto old = Rummy500Data::Get()) {
        data->mPlaysOn = TableWeb::IsIn() && old->mPlaysOn;  // built anew after a lost link
        Engine::Get().KeepUntilFrameEnd(old);                // its handlers may be running
    }
    GlobalData::Instance()->SetData(data);
    data->mSystems = MakeRummy500Parts(*data);
    data->mSystems.push_back(MakeSystem<Rummy500NetSystem>(*data));
    data->mSystems.push_back(MakeRummy500Stages(*data));
    return nullptr;
}

int Rummy500Entry::Enter() {
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eTableMusic);
    return 0;
}

// --- The connection

Rummy500Web::Rummy500Web() : TableWeb("rummy500Connect", "rummy500", sServer ? sServer() : nullptr) {}

// As long as there is no data, the answer is the table for four.
PlayMethodType Rummy500Web::GetGame() const {
    const auto data = Rummy500Data::Get();
    return data && data->mIsMatch ? PlayMethodType::Play_Rummy500Tow : PlayMethodType::Play_Rummy500;
}

void RegistRummy500() {
    RegistRummy500Views();
    const std::vector<std::string> assets{"ui_atlas/rummy500/", "prefab/ui/rummy500_view"};
    GinEntryUtil::Regist<Rummy500Entry, Rummy500Web>(PlayMethodType::Play_Rummy500, {.name = "rummy500",
                                                                                     .title = "TUT_RUL_UI_10",
                                                                                     .tile = "persian",
                                                                                     .usualLoss = 150,
                                                                                     .canBePrivate = true,
                                                                                     .assets = assets});
    GinEntryUtil::Regist<Rummy500TowEntry, Rummy500Web>(
        PlayMethodType::Play_Rummy500Tow,
        {.name = "rummy500Tow", .title = "MES_GAME_11", .tile = "rummy500", .canBePrivate = true, .assets = assets});
    auto lesson = MakeLessonTable<Rummy500DeskSystem, Rummy500Data>([] { TableWeb::Leave(false); });
    // Copies the usual search before replacing it: cards in the hand still go through the copy,
    // those on the pile are looked up among the open ones.
    lesson.findCard = [inHand = lesson.findCard](int card, bool onPile) -> Node* {
        return onPile ? Rummy500BtnListenerSystem::FindOpenCard(card) : inHand(card, false);
    };
    for (const char* part : {"strip/card_tips_tr", "willBegin_tr", "selfInfo/gold"}) lesson.distracting.push_back(part);
    Tutorial::sTables[PlayMethodType::Play_Rummy500] = lesson;
}

}  // namespace cr
