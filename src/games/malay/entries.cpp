/*
 * Connects the game with the lobby and builds a table when one is entered. RegistMalay ties each
 * of the two modes to an entry and to the shared connection class. GetCreator then makes the
 * round's data, publishes it and fills it with the systems that work on it, while the connection
 * reads the mode back from that data.
 */
#include "games/malay/entries.h"

#include "core/audio_mgr.h"
#include "games/malay/desk.h"
#include "games/malay/malay_data.h"
#include "games/malay/net_system.h"
#include "games/malay/parts.h"
#include "games/malay/stages.h"
#include "lobby/entry_util.h"
#include "lobby/try_out.h"
#include "table/tutorial.h"

namespace cr {

std::shared_ptr<IGameViewCreator> MalayRyEntry::GetCreator() {
    if (auto old = MalayRyData::Get()) Engine::Get().KeepUntilFrameEnd(old);  // its handlers may be running
    const auto data = std::make_shared<MalayRyData>(mIsFourTable);
    // Published before the systems are made, so MalayRyData::Get() already finds the new table
    // while they are being built. The systems refer to the data that holds them.
    GlobalData::Instance()->SetData(data);
    data->mSystems = MakeMalayParts(*data);
    data->mSystems.push_back(MakeSystem<MalayRyNetSystem>(*data));
    data->mSystems.push_back(MakeMalayRyStages(*data));
    return nullptr;
}

int MalayRyEntry::Enter() {
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eTableMusic);
    return 0;
}

// --- The connection

MalayRyWeb::MalayRyWeb() : TableWeb("malayRyWeb", "malay_ry", TryOut::MakeServer(PlayMethodType::Play_MalayRy_4)) {}

PlayMethodType MalayRyWeb::GetGame() const {
    // The mode is read from the current table at each call; with no table it is the one for three.
    const auto data = MalayRyData::Get();
    return data && data->mIsFourTable ? PlayMethodType::Play_MalayRy_4 : PlayMethodType::Play_MalayRy_3;
}

void RegistMalay() {
    RegistMalayViews();
    const std::vector<std::string> assets{"ui_atlas/malay/", "prefab/ui/malayRy_view"};
    GinEntryUtil::Regist<MalayRyEntry_3, MalayRyWeb>(
        PlayMethodType::Play_MalayRy_3,
        {.name = "Malay3", .title = "MES_GAME_26", .tile = "malay3", .usualLoss = 200, .assets = assets});
    GinEntryUtil::Regist<MalayRyEntry_4, MalayRyWeb>(
        PlayMethodType::Play_MalayRy_4,
        {.name = "Malay4", .title = "MES_GAME_27", .tile = "malay4", .usualLoss = 200, .assets = assets});
    // The lesson runs on the same desk and data classes as a real table, and is set up for four
    // players only.
    auto lesson = MakeLessonTable<MalayRyDeskSystem, MalayRyData>([] { TableWeb::Leave(false); });
    for (const char* part :
         {"contentNode/tips_tr", "contentNode/tableNode_tr/fingerLayer_tr", "willBegin_tr", "contentNode/gold"})
        lesson.distracting.push_back(part);
    Tutorial::sTables[PlayMethodType::Play_MalayRy_4] = lesson;
}

}  // namespace cr
