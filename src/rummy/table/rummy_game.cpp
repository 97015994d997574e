/*
 * Keeps one player's stay at the tables: the link to the server, the players, the records of the
 * round and the own hand. ConnectTable starts it and is used again for another table, EnterNewGame
 * clears a finished round and returns to the first stage, and EndTable lets go of the stages, the
 * messages and the link. Picks and discards go to the hand first, which may refuse them, and only
 * then to the views and the server. PlayStage and Tell do nothing once the flow has ended.
 */
#include "rummy/table/rummy_game.h"

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/audio_mgr.h"
#include "core/ui_manager.h"
#include "lobby/entry_base.h"
#include "lobby/game_choice.h"
#include "lobby/game_invoke.h"
#include "lobby/role_info.h"
#include "rummy/table/no_cards.h"
#include "table/card_widget.h"
#include "table/scene.h"
#include "table/table_view.h"
#include "table/table_web.h"
#include "table/tutorial.h"

namespace cr {
namespace {

constexpr int kEnterGame = 0;  // of all games' stages

void RotateToLobby() {
    // Checked before Instance is asked, as the scene may be gone when a table ends.
    if (!SceneUIInfoMgr::Exists()) return;
    auto* scene = SceneUIInfoMgr::Instance();
    scene->SetRig(scene->mSceneInfo().mCamLobbyPos, scene->mSceneInfo().mCamLobbyForward);
}

}  // namespace

/// The flow lasts as long as the player stays: who comes back finds it as it was.
class RummyGame::Web : public TableWeb {
public:
    Web(RummyGame& game, std::string name) : TableWeb(std::move(name), game.mName), mGame(game) {}

private:
    bool OnReConnect() override {
        // Cleared before the base goes on, so whatever the reconnect sets off already finds it
        // false.
        mGame.mShowWaitRival_ = false;
        return TableWeb::OnReConnect();
    }
    PlayMethodType GetGame() const override { return mGame.GetLobbyPage(); }
    bool IsBuiltAnew() const override { return false; }
    void EndGame() override {
        // Messages stop first, so that no handler runs while the views close. Closing them may
        // already end the flow, hence the question before End.
        mGame.mMessages.End();
        UIManager::Instance()->CloseAll(false);  // the views give the cards back
        NoCardsMessageBox::Drop();
        if (!mGame.HasEnded()) mGame.End();
    }
    RummyGame& mGame;
};

RummyGame::RummyGame(std::string name, int handSize, size_t chatLines)
    : mWarpPlayers_(handSize), mHand(handSize), mName(std::move(name)), mChatLines(chatLines) {}
RummyGame::~RummyGame() = default;

RummyGame* RummyGame::Get() {
    auto* game = dynamic_cast<RummyGame*>(IGameData::Get());
    // A flow counts only between ConnectTable and EndTable. A current game of another kind gives
    // none as well.
    return game && game->mInGame_ ? game : nullptr;
}

// --- The table, from entering to leaving

void RummyGame::ConnectTable() {
    // Ends the stage of the last table while its manager is still at hand; the next line replaces
    // it.
    if (mStage_) mStage_->EndStage();
    mStage_ = EnterGameConfigData::Get()->mGameStage;
    mInGame_ = true;
    auto record = std::make_shared<GameDataRecord>();
    record->mGame = this;
    GlobalData::Instance()->SetData(record);
    LogInfo("enter {} game call...........", mName);

    if (mWeb) {  // this flow goes on at another table
        mWeb->LetGo();
        // Keeps the old link alive for the rest of the frame in case this call comes from inside
        // it. The assignment below could otherwise destroy it while it is still running.
        Engine::Get().KeepUntilFrameEnd(mWeb);
    }
    mWeb = std::make_shared<Web>(*this, GetWebUniqueName());
    // Drops the handlers of the last table before they are registered anew, and all of them stand
    // before EntryConnect can bring the first message.
    mMessages.End();
    RegistSharedMessages();
    RegistMsgEvents();
    // A reference of its own keeps the link alive through EntryConnect, even if that call replaces
    // mWeb.
    const auto web = mWeb;
    web->EntryConnect();
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eTableMusic);
}

void RummyGame::EnterGameAction() {
    CloseAllOverTable(nullptr);  // the views first: they give the cards back to the cache
    GinVodiMonoUtil::StaticRelease();
    // The entry stage moves the camera from wherever it stands, so it is put back to the lobby's
    // position first.
    RotateToLobby();
    if (mStage_) mStage_->EndStage();
    PlayStage(kEnterGame);
}

void RummyGame::EnterNewGame() {
    // The flag is lowered as it is read, so of two calls in a row only the first clears the round.
    if (!std::exchange(mEnterNewGameAction, false)) return;
    ClearGameData();
    EnterGameAction();
}

void RummyGame::ClearGameData() {
    // Leavers have to go before the loop, which sets everybody's state to normal: one who stayed
    // in the list would count as present again.
    mWarpPlayers_.RemoveAll([](auto& p) { return p->mActionState() == ePlayerActionState::eLeaveTable; });
    for (auto& player : mWarpPlayers_) {
        player->mActionState(ePlayerActionState::eNormal);
        player->mWinState = ePlayerWinState::eNone;
    }
    mHand.Clear();
    // Forgotten along with the hand. Otherwise a new hand that falls into the same groups as the
    // last one told would not be uploaded.
    mToldGroups.clear();
    mIsDeclared = false;
    mTurn_ = nullptr;
    mRivalPickCard_ = nullptr;
    mRivalDiscard_ = nullptr;
    mDeclareShowData_ = nullptr;
    mWiner_.clear();
}

/// Also the way out at a log-out, when nobody calls QuitGame.
void RummyGame::EndTable() {
    // From here on Get returns none, so whatever the calls below set off finds no running table.
    mInGame_ = false;
    mMessages.End();
    if (mStage_) mStage_->EndStage();
    RotateToLobby();
    if (mWeb) mWeb->LetGo();
    auto record = GlobalData::Instance()->GetData<GameDataRecord>(eGameData);
    // The record may belong to another flow by now, and then it isn't touched.
    if (record && record->mGame == this) record->mGame = nullptr;
    GameShareFunction::DoReleaseAction();
}

void RummyGame::PlayStage(int stage) {
    if (!HasEnded() && mStage_) mStage_->PlayStage(stage);
}

void RummyGame::AsynCloseWeb() {
    if (mWeb) mWeb->GetTransport()->AsyClose();
}

bool RummyGame::isRebuild() const {
    return mIsRestoring || TableWeb::IsRebuild();
}

// --- The players

WarpPlayerPtr RummyGame::GetPlayerById(std::string_view roleId) const {
    // Also finds players who have left, until ClearGameData removes them. A caller who wants only
    // those present has to look at the action state too.
    const int i = mWarpPlayers_.Find([&](auto& p) { return p->GetRoleId() == roleId; });
    return i < 0 ? nullptr : mWarpPlayers_[i];
}

std::string RummyGame::GetPlayerName(std::string_view roleId) const {
    const auto player = GetPlayerById(roleId);  // who has left is kept for the round's result
    const bool isHere = player && player->mActionState() != ePlayerActionState::eLeaveTable;
    return isHere ? player->mGamePlayer->info().headinfo().name() : "";
}

WarpPlayerPtr RummyGame::mSelfPlayer() const {
    return GetPlayerById(RoleInfo::Instance()->mSelfId());
}

// Someone who has left frees the seat although the record remains: six records with one leaver
// give 5, so a table for six isn't full.
int RummyGame::GetPlayerCount() const {
    return static_cast<int>(std::ranges::count_if(
        mWarpPlayers_, [](auto& p) { return p->mActionState() != ePlayerActionState::eLeaveTable; }));
}

int RummyGame::CountSeats() {
    const PlayMethodType game = GameChoice::Get().GetGame();
    return game == PlayMethodType::Play_Gin || game == PlayMethodType::Play_13PRIX ? 2 : 6;
}

bool RummyGame::isWatcher() const {
    const auto self = mSelfPlayer();
    // Who has no record at the table is not taken for a watcher.
    return self && self->mGamePlayer->info().iswatcher();
}

// --- The round

int RummyGame::GetTurnTime() const {
    if (mBeginInfo_) return mBeginInfo_->turn();
    LogError("没有收到mBegininfo的消息，但是已经发了turn的消息");
    return 18;
}

int RummyGame::GetBankerPosId() const {
    if (!mBeginInfo_) {
        LogError("game is not begin,cann't get banker pos!");
        return 0;
    }
    // Position 0 is a real seat but also the answer when the round or the banker is unknown; only
    // the log tells them apart.
    if (const auto banker = GetPlayerById(mBeginInfo_->bankerid())) return banker->GetPos();
    LogError("游戏中没有对应的角色:{}", mBeginInfo_->bankerid());
    return 0;
}

int RummyGame::GetPoint2Gold() const {
    // A negative value counts as 0 and a missing message as 50, so -5 gives 0.
    return mNotifyBeginData_ ? std::max(0, mNotifyBeginData_->point2gold()) : 50;
}

void RummyGame::SetWinner(const std::string& role) {
    mWiner_ = role;
    // Everyone but the winner is marked as having lost, so an id that fits nobody leaves no winner
    // at all.
    for (auto& player : mWarpPlayers_)
        player->mWinState = player->GetRoleId() == role ? ePlayerWinState::eWin : ePlayerWinState::eFail;
}

// --- What the player does with the hand: shown at once, then asked of the server

bool RummyGame::SetCachePickCard(int pickType, CardValue card) {
    // A pick that the hand refuses is neither sent nor shown.
    if (!mHand.SetCachePickCard(pickType, card)) return false;
    gin::game::PickCard pick;
    pick.set_picktype(pickType);
    SendNetMsg(eMsgId::CMD_C2S_GAME_PICK, pick);
    ShowPick({.isShown = true});
    return true;
}

void RummyGame::ShowPick(const HandState::PickResult& pick) {
    // A card that was shown too early is undone before the right one appears. From the discard
    // pile, the pile is told to refresh; otherwise the card's widget goes back to the cache, if
    // there is one. A negative number means no card.
    if (pick.takenBackTo == pickCardType::mDiscardPile) {
        Tell(eMsg::eDiscardAni);
    } else if (const GinVodiData card(pick.takenBack); pick.takenBack >= 0 && GinVodiMono::IsContainCard(card)) {
        GinVodiCache::Instance()->Add2Cache(GinVodiMono::GetSingleCard(card));
    }
    if (!pick.isShown) return;
    Tell(eMsg::ePickCard);
    Tutorial::TriggerTutorial();
}

void RummyGame::DiscardCard(CardValue card) {
    if (mIsDeclared || !mHand.DiscardCard(card)) return;
    CalcStrategy();  // the server counts by the groups that will be shown
    // Remembered as told, so an UploadCard that follows with the same groups sends nothing.
    mToldGroups = mHand.GetServerGroups();
    gin::game::DiscardCard discard;
    discard.set_discard(card);
    WriteGroups(mToldGroups, discard.mutable_groups());
    Tell(eMsg::eDiscardAni);
    SendNetMsg(eMsgId::CMD_C2S_GAME_DISCARD, discard);
}

void RummyGame::DeclareCard(CardValue card) {
    if (mIsDeclared) return;
    gin::game::Declare declare;
    declare.set_declare(card);
    WriteGroups(mHand.GetServerGroups(card), declare.mutable_groups());
    // Locks the hand before the message goes out: a second declare, a discard or an upload now
    // returns at once.
    mIsDeclared = true;
    SendNetMsg(eMsgId::CMD_C2S_GAME_DECLARE, declare);
}

void RummyGame::UploadCard() {
    // Asks TableWeb and not isRebuild, which is also true while the order of the hand is restored.
    // That alone doesn't hold back an upload.
    if (TableWeb::IsRebuild() || mIsDeclared) return;
    auto groups = mHand.GetServerGroups();
    if (groups == mToldGroups) return;
    mToldGroups = std::move(groups);
    gin::game::UploadCard upload;
    WriteGroups(mToldGroups, upload.mutable_groups());
    if (mBeginInfo_) upload.set_round(mBeginInfo_->round());
    SendNetMsg(eMsgId::CMD_C2S_GAME_UPLOAD_CARD, upload);
}

void RummyGame::ChangeCard(int from, int to) {
    // After a declare the hand isn't touched, since the left side already decides, but the views
    // are still told and can draw the unchanged order again.
    if (mIsDeclared || mHand.ChangeCard(from, to)) Tell(eMsg::eFreshCards);
}

void RummyGame::SetCards(const CardList& cards) {
    if (mHand.SetCards(cards)) Tell(eMsg::eFreshCards);
}

}  // namespace cr
