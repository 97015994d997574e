#include "rummy/rummy13/gin13_rummy.h"

#include "boot/avator.h"
#include "contracts/account.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "net/local_server_web.h"
#include "net/net_settings.h"
#include "net/web_socket_connect.h"
#include "rummy/rummy13/stages.h"
#include "rummy/table/card_widget.h"
#include "rummy/table/scene.h"
#include "rummy/table/tutorial.h"

namespace cr {
namespace {

constexpr int kLobbyMusic = 1, kTableMusic = 62;

void RotateToLobby() {
    if (!SceneUIInfoMgr::Exists()) return;
    auto* scene = SceneUIInfoMgr::Instance();
    scene->SetRig(scene->mSceneInfo().mCamLobbyPos, scene->mSceneInfo().mCamLobbyForward);
}

}  // namespace

// --- The table, from entering to leaving

Gin13Rummy::Gin13Rummy() = default;

bool Gin13Rummy::mIsInGame() {
    return Exists() && Instance()->mInGame_;
}

void Gin13Rummy::EnterGame() {
    if (mStage_) mStage_->EndStage();
    mStage_ = EnterGameConfigData::Get()->mGameStage;
    mInGame_ = true;
    auto record = std::make_shared<GameDataRecord>();
    record->mGame = this;
    GlobalData::Instance()->SetData(record);
    LogInfo("enter gin13 game call...........");

    if (mWeb) {
        mWeb->AsyClose();
        Engine::Get().KeepUntilFrameEnd(mWeb);
    }
    if (Tutorial::IsInTutorial()) {
        auto server = std::make_shared<LuaLocalServer>(this);
        server->Init("gin13");
        mWeb = server;
    } else {
        mWeb = std::make_shared<WebSocketConnect>(this);
    }
    RegistMsgEvents();
    const auto web = mWeb;
    web->Connect();
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, kTableMusic);
}

void Gin13Rummy::EnterGameAction() {
    // The views first: they give the cards back to the cache.
    if (!Tutorial::IsInTutorial()) UIManager::Instance()->CloseAll(false);
    GinVodiMonoUtil::StaticRelease();
    RotateToLobby();
    if (mStage_) mStage_->EndStage();
    PlayStage(Gin13GameStageMgr::eEnterGame);
}

void Gin13Rummy::EnterNewGame() {
    if (!std::exchange(mEnterNewGameAction, false)) return;
    ClearGameData();
    EnterGameAction();
}

void Gin13Rummy::ClearGameData() {
    mWarpPlayers_.RemoveAll([](auto& p) { return p->mActionState() == ePlayerActionState::eLeaveTable; });
    for (auto& player : mWarpPlayers_) {
        player->mActionState(ePlayerActionState::eNormal);
        player->mWinState = ePlayerWinState::eNone;
    }
    mHand.Clear();
    mNotifyBeginData_ = nullptr;
    mTurn_ = nullptr;
    mRivalPickCard_ = nullptr;
    mRivalDiscard_ = nullptr;
    mDropData_ = nullptr;
    mAllDropCard_ = nullptr;
    mDeclareShowData_ = nullptr;
    mGameOverData_ = nullptr;
    mWiner_.clear();
}

void Gin13Rummy::Recovery() {
    mEnterNewGameAction = false;
    ClearGameData();
    EnterGameAction();
}

void Gin13Rummy::QuitGame() {
    if (IsRelease()) return;
    AsynCloseWeb();
    UnregistMsgEvents();
    auto* lobby = GameLobby::Instance();
    lobby->tableChatDatas.clear();
    UIManager::Instance()->CloseAll(false);
    if (IsRelease()) return;
    const bool isPool = lobby->mCurChooseGameType == PlayMethodType::Play_Pool;
    UIManager::Instance()->OpenView("lobby_view_v2", {isPool ? PlayMethodType::Play_Pool : PlayMethodType::Play_13});
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, kLobbyMusic);
    PoolPointData::Get()->ResetData();
    TextureGC::GC(100);
    StaticRelease();
    MsgMgr::Instance()->SendMsg(0, eMsg::eEnterLobby);
}

/// Also the way out at a log-out, when nobody calls QuitGame.
void Gin13Rummy::ReleaseIns() {
    mInGame_ = false;
    mIsRebuild_ = false;  // ends a replay that this table is left from
    GinVodiData::mDefalutJokerV = -1;
    UnregistMsgEvents();
    if (mStage_) mStage_->EndStage();  // which still asks for this instance
    Singleton::ReleaseIns();
    RotateToLobby();
    if (mWeb) mWeb->Close();
    auto record = GlobalData::Instance()->GetData<GameDataRecord>(eGameData);
    if (record && record->mGame == this) record->mGame = nullptr;
}

void Gin13Rummy::OpenBox(std::string_view titleKey, std::string_view contentKey, std::string_view buttonKey,
                         Action sure) {
    UIManager::Instance()->OpenMessageBox(Localization::GetStr(titleKey), Localization::GetStr(contentKey),
                                          std::move(sure), Localization::GetStr(buttonKey));
}

void Gin13Rummy::PlayStage(int stage) {
    if (!IsRelease() && mStage_) mStage_->PlayStage(stage);
}

void Gin13Rummy::Tell(eMsg id, const Extra& extra) const {
    if (!IsRelease()) MsgMgr::Instance()->SendMsg(0, id, extra);
}

// --- The connection

void Gin13Rummy::AsynCloseWeb() {
    if (mWeb) mWeb->AsyClose();
}

void Gin13Rummy::SendNetMsg(eMsgId id, const google::protobuf::Message& contract) {
    if (mWeb && !mStopSendMsg) mWeb->SendMsg(id, contract);
}

std::string Gin13Rummy::GetHost() {
    const auto& match = GinEntryUtil::mMatchInfo;
    return match ? WebUrl(match->ip(), match->port(), "/game") : std::string();
}

void Gin13Rummy::OnConnectSuc() {
    const auto& player = GameLobby::Instance()->GetPlayer();
    gin::game::EnterGame enter;
    if (const auto& match = GinEntryUtil::mMatchInfo) {
        enter.set_gameid(match->gameid());
        enter.set_gameinfo(match->gameinfo());
    }
    const auto* account = RoleInfo::Instance()->mAccountRsp();
    enter.set_token(account ? account->token() : "");
    enter.set_name(player.headinfo().name());
    enter.set_avator(player.headinfo().avator());
    enter.set_icon(player.headinfo().icon());
    enter.set_gold(player.gold());
    SendNetMsg(eMsgId::CMD_C2S_GAME_ENTER, enter);
}

bool Gin13Rummy::OnReConnect() {
    if (!Tutorial::IsInTutorial()) {
        mShowWaitRival_ = false;
        if (mWeb) mWeb->ReConnect();
        return true;
    }
    Tutorial::ReleaseInsData();
    OpenBox("NET_6", "TUT_TIT_07", "SHARED_1");
    mInGame_ = false;
    return false;
}

void Gin13Rummy::TryTimeOutCallBack() {
    if (Tutorial::IsInTutorial())
        Tutorial::ReleaseInsData();
    else
        QuitGame();
    OpenBox("NET_6", "NET_8", "TUT_MSG_BUTTON_2");
    mInGame_ = false;
}

// --- The players

WarpPlayerPtr Gin13Rummy::GetPlayerById(std::string_view roleId) const {
    const int i = mWarpPlayers_.Find([&](auto& p) { return p->GetRoleId() == roleId; });
    return i < 0 ? nullptr : mWarpPlayers_[i];
}

WarpPlayerPtr Gin13Rummy::mSelfPlayer() const {
    return GetPlayerById(RoleInfo::Instance()->mSelfId());
}

int Gin13Rummy::GetPlayerCount() const {
    return static_cast<int>(std::ranges::count_if(
        mWarpPlayers_, [](auto& p) { return p->mActionState() != ePlayerActionState::eLeaveTable; }));
}

bool Gin13Rummy::isWatcher() const {
    const auto self = mSelfPlayer();
    return self && self->mGamePlayer->info().iswatcher();
}

bool Gin13Rummy::GetPlayerIsTrusteeship(std::string_view roleId) const {
    const auto player = GetPlayerById(roleId);
    return player && player->mGamePlayer->info().trusteeship();
}

// --- What follows from the round's messages

int Gin13Rummy::GetRound() const {
    return mBeginInfo_ ? mBeginInfo_->round() : 0;
}

int Gin13Rummy::GetTurnTime() const {
    if (mBeginInfo_) return mBeginInfo_->turn();
    LogError("没有收到mBegininfo的消息，但是已经发了turn的消息");
    return 18;
}

int Gin13Rummy::GetBankerPosId() const {
    if (!mBeginInfo_) {
        LogError("game is not begin,cann't get banker pos!");
        return 0;
    }
    if (const auto banker = GetPlayerById(mBeginInfo_->bankerid())) return banker->GetPos();
    LogError("游戏中没有对应的角色:{}", mBeginInfo_->bankerid());
    return 0;
}

int Gin13Rummy::GetPoint2Gold() const {
    return mNotifyBeginData_ ? mNotifyBeginData_->point2gold() : 50;
}

// --- Pool points

void PoolPointData::SetPoint(const gin::game::Over& over) {
    for (auto& settle : over.settles()) mCurrentPoint_[settle.id()] = settle.poolpoint();
}

void PoolPointData::SetPoint(const gin::game::AllPoolPoint& points) {
    for (auto& item : points.list()) mCurrentPoint_[item.role_id()] = item.pool_point();
}

int PoolPointData::GetPoint(const std::string& roleId) const {
    const auto i = mCurrentPoint_.find(roleId);
    return i == mCurrentPoint_.end() ? 0 : i->second;
}

}  // namespace cr
