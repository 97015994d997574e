#include "games/rummy500/entries.h"

#include "core/audio_mgr.h"
#include "core/ui_manager.h"
#include "games/rummy500/net_system.h"
#include "games/rummy500/parts.h"
#include "games/rummy500/rummy500_data.h"
#include "games/rummy500/stages.h"
#include "lobby/entry_util.h"
#include "net/heart.h"
#include "net/local_server_web.h"
#include "net/net_mgr.h"
#include "table/tutorial.h"

namespace cr {

static constexpr int kMusic = 62;

std::shared_ptr<IGameViewCreator> Rummy500Entry::GetCreator() {
    if (auto old = Rummy500Data::Get()) Engine::Get().KeepUntilFrameEnd(old);  // its handlers may be running
    const auto data = std::make_shared<Rummy500Data>(IsMatch());
    GlobalData::Instance()->SetData(data);
    data->mSystems = MakeRummy500Parts(*data);
    data->mSystems.push_back(MakeSystem<Rummy500NetSystem>(*data));
    data->mSystems.push_back(MakeStageSystem<Rummy500Stages>(*data));
    return nullptr;
}

int Rummy500Entry::Enter() {
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, kMusic);
    return 0;
}

// --- The connection

Rummy500Web::Rummy500Web() : TableWeb("rummy500Connect") {
    if (Tutorial::IsInTutorial()) {
        auto server = std::make_shared<LuaLocalServer>(this);
        server->Init("rummy500");
        NetMgr::Instance()->SetGameWeb(mWeb = server);
    }
    if (sServer) NetMgr::Instance()->SetGameWeb(mWeb = std::make_shared<WarpLocalServerWeb>(this, sServer()));
}

void Rummy500Web::OnConnectSuc() {
    mWeb->AddHeart<GameHeart>();
    TableWeb::OnConnectSuc();
}

bool Rummy500Web::OnReConnect() {
    const auto data = Rummy500Data::Get();
    if (!data || !data->mIsInGame) return false;
    data->mIsInGame = false;
    return ComeBack(data->mIsMatch ? PlayMethodType::Play_Rummy500Tow : PlayMethodType::Play_Rummy500);
}

void Rummy500Web::TryTimeOutCallBack() {
    Close();
}

void LeaveRummy500(bool tells) {
    const auto data = Rummy500Data::Get();
    if (!data || !data->mIsInGame) return;  // the way out has been taken
    TableWeb::Leave(tells);
}

void RegistRummy500() {
    RegistRummy500Views();
    GinEntryUtil::Regist<Rummy500Entry, Rummy500Web>(
        PlayMethodType::Play_Rummy500,
        {.name = "rummy500", .title = "TUT_RUL_UI_10", .tile = "persian", .usualLoss = 150, .canBePrivate = true});
    GinEntryUtil::Regist<Rummy500TowEntry, Rummy500Web>(
        PlayMethodType::Play_Rummy500Tow,
        {.name = "rummy500Tow", .title = "MES_GAME_07", .tile = "rummy500", .canBePrivate = true});
}

}  // namespace cr
