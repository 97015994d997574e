/*
 * Joins a table of 10-card gin, leaves it and judges the own hand there. Entering builds the
 * strategy with the table's knock limit, notes the gold and then connects. From then on
 * CalcStrategy turns the current cards into one stored verdict, from which the hand's words and
 * the card to throw are read, so these are as fresh as its last run.
 */
#include "rummy/gin10/gin10_rummy.h"

#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/xlua_mgr.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "table/table_web.h"

namespace cr {

static constexpr int kKnock = 10;  ///< points that the loose cards may count

// --- The table, from entering to leaving

Gin10Rummy::Gin10Rummy() : RummyGame("gin10", 10, 31) {}

bool Gin10Rummy::mIsInGame() {
    return Exists() && Instance()->mInGame_;
}

void Gin10Rummy::EnterGame() {
    CreateStrategy();
    SaveNowCoin();
    ConnectTable();
}

void Gin10Rummy::SaveNowCoin() {
    mEnterGameCoinNum_ = GameLobby::Instance()->GetPlayer().gold();
}

void Gin10Rummy::EnterGameAction() {
    SaveNowCoin();
    RummyGame::EnterGameAction();
}

void Gin10Rummy::OnPicked() {
    // -1 means that no sound is set for picking.
    if (const int sound = XLuaMgr::Instance()->mViewEffect.GetAudioInt("pick"); sound != -1) PlaySound(sound);
}

void Gin10Rummy::QuitGame(bool isQuit) {
    if (IsRelease()) return;
    gin::game::Quit quit;
    quit.set_quit(isQuit);
    SendNetMsg(eMsgId::CMD_C2S_GAME_QUIT, quit);
    TableWeb::Leave(false);
}

GinStakes Gin10Rummy::GetStakes() const {
    const auto match = GinEntryUtil::mGinMatchInfo();
    return {match ? match->game_detail().score() : 0, GetPoint2Gold()};
}

PlayMethodType Gin10Rummy::GetLobbyPage() const {
    return PlayMethodType::Play_Gin;
}

void Gin10Rummy::ReleaseIns() {
    EndTable();
    Singleton::ReleaseIns();
}

void Gin10Rummy::TakeOtherTable(const gin::game::SwitchTableRsp& table) {
    mIsGameIn = false;
    mCopyCurGinRoundJiesuanData = nullptr;  // the scores were the other table's
    RummyGame::TakeOtherTable(table);
}

// --- The own hand

bool Gin10Rummy::CanKnock() {
    const auto match = GinEntryUtil::mGinMatchInfo();
    // Without match info knocking counts as allowed, so CreateStrategy then logs the error and
    // still builds a strategy with the limit 10. A limit of 0 leaves gin only.
    return !match || !match->game_detail().knock_gin();
}

std::string Gin10Rummy::GetHandWords() const {
    if (mCalResult_.empty()) return "";
    return Localization::Format(CanKnock() ? "GIN_LOOSE" : "GIN_LOOSE_ONLY", mKikeNum_, kKnock);
}

void Gin10Rummy::CreateStrategy() {
    const auto match = GinEntryUtil::mGinMatchInfo();
    if (!match)
        LogError("matchinfo is null!!");
    else if (!match->has_game_detail())
        LogError("matchinfo.game_detail is null!!");
    mStrategy = std::make_unique<PosVodiStrategy>(CanKnock() ? kKnock : 0);
}

void Gin10Rummy::CalcStrategy() {
    // The old verdict goes first, so a call without a strategy leaves an empty result, for which
    // GetHandWords returns no text.
    mIsGen_ = mIsKike_ = false;
    mKikeNum_ = 0;
    mGinOrKikeDiscardCard_ = -1;
    mCalResult_.clear();
    if (!mStrategy) return;
    for (const GinVodiData& card : mCards()) mCalResult_.emplace_back(card);
    mStrategy->Begin(mCalResult_);
    mStrategy->Sort(false);
    mIsGen_ = mStrategy->isGen();
    int highest = 0;
    // Asked only without gin, which keeps mKikeNum_ at 0 when the hand is gin.
    if (!mIsGen_) mIsKike_ = mStrategy->isKike(mKikeNum_, highest);
    if (mIsGen_ || mIsKike_) mGinOrKikeDiscardCard_ = mStrategy->GetGinOrKikeDiscardCard().mValue;
    mStrategy->End();

    std::vector<CardGroup> groups;
    int tag = -1;
    for (const VodiData& card : mCalResult_) {
        // A group starts wherever the tag differs from that of the card before. Tags 1, 1, 1, 2,
        // 2, 0 give groups of three, two and one card; equal tags that are not neighbours would
        // give two groups.
        if (std::exchange(tag, card.mTag) != card.mTag) groups.emplace_back();
        groups.back().push_back(card.mGinVodiData.mValue);
    }
    mHand.SetServerGroups(groups);
}

CardValue Gin10Rummy::GetWillThrowCard() const {
    return GetLastLoose(mCalResult_);
}

}  // namespace cr
