#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/in_game.h"
#include "core/singleton.h"
#include "net/net_mgr.h"
#include "net/web_function.h"
#include "rummy/cards/hand_groups.h"
#include "rummy/cards/hand_state.h"
#include "rummy/table/game_data.h"
#include "rummy/table/stage.h"

namespace gin::game {
class AllDropCard;
class AllPoolPoint;
class Begin;
class DropCurRoundRsp;
class NotifyBegin;
class Over;
class PickCardRsp;
class PoolUpdate;
class RivalDeclareShowTime;
class S2CChangeTrusteeShip;
}  // namespace gin::game

namespace cr {

/// The points of each player over the rounds of a pool.
struct PoolPointData : IGlobalData {
    void SetPoint(const gin::game::Over& over);
    void SetPoint(const gin::game::AllPoolPoint& points);
    int GetPoint(const std::string& roleId) const;
    void ResetData() { mCurrentPoint_.clear(); }
    int getGlobalDataKey() const override { return ePoolPoint; }
    static std::shared_ptr<PoolPointData> Get() {
        return GlobalData::Instance()->GetSingleData<PoolPointData>(ePoolPoint);
    }

private:
    std::map<std::string, int> mCurrentPoint_;
};

/// What the views of a round's result are opened with.
struct JieSuanData {
    bool mShowTitle = false, mNeedAni = false;
    bool mCloseDestory = false;  ///< a look back: closing it leaves the table alone
    std::shared_ptr<const gin::game::Over> mOverData;
};

/// A 13-card table: points, pool, tournament and private ones. It follows the server, holds the round, carries out what
/// the player does, and tells the bus; the view reads it back. Leaving the table ends it, also from inside its own
/// calls, so keep no pointer to it: ask Instance() each time. One that is asked for without a table is empty and sends
/// nothing.
class Gin13Rummy : public Singleton<Gin13Rummy>,
                   public IGameData,
                   public ICardOperator,
                   public IGameRecovery,
                   public IWebConfig,
                   public IWebUserInterface {
public:
    template <class T>
    using Record = std::shared_ptr<T>;  ///< a message of the server; none until it comes

    // --- The table, from entering to leaving

    static bool mIsInGame();  ///< a 13-card table runs
    void EnterGame();
    void QuitGame();
    void AsynCloseWeb();   ///< the table is over, but its result is still being looked at
    void EnterNewGame();   ///< clears the last round, once, and stands at the table again
    void ClearGameData();  ///< of the round
    void Recovery() override;
    bool HasNewGame() const { return mEnterNewGameAction; }
    void DropNewGame() { mEnterNewGameAction = false; }
    IGameStageMgr* mStage() const { return mStage_.get(); }
    bool mShowWaitRival() const { return mShowWaitRival_; }  ///< not once the link was lost
    bool mRoomLive() const { return mRoomLive_; }            ///< another round can follow

    // --- The players

    WarpPlayerPtr GetPlayerById(std::string_view roleId) const override;
    WarpPlayerPtr mSelfPlayer() const;  ///< none for who has no seat
    const WarpPlayers& mWarpPlayers() const override { return mWarpPlayers_; }
    int GetPlayerCount() const override;
    bool isWatcher() const override;
    bool GetPlayerIsTrusteeship(std::string_view roleId) const;

    // --- The round

    Record<const gin::game::NotifyBegin> mNotifyBeginData() const { return mNotifyBeginData_; }
    Record<const gin::game::Begin> mBeginInfo() const { return mBeginInfo_; }          ///< also of the last round
    Record<const gin::game::DropCurRoundRsp> mDropData() const { return mDropData_; }  ///< the own drop
    Record<const gin::game::AllDropCard> mAllDropCard() const { return mAllDropCard_; }
    Record<const gin::game::RivalDeclareShowTime> mDeclareShowData() const { return mDeclareShowData_; }
    Record<const gin::game::Over> mGameOverData() const { return mGameOverData_; }
    Record<const gin::game::PoolUpdate> mCurPoolCoreResultData;  ///< until its view has shown it

    const std::string& mWiner() const { return mWiner_; }  ///< empty: nobody yet
    int mCurrentJoker() const { return mCurrentJoker_; }   ///< the wild rank
    int mDeclareTime() const { return mDeclareTime_; }
    int GetRound() const;  ///< of a pool; 0 before the first
    int GetTurnTime() const override;
    int GetBankerPosId() const;
    int GetPoint2Gold() const;
    int GetGoldFromPoint(int points) const { return points * GetPoint2Gold(); }
    int Get3TimesKickOut() const { return GetGoldFromPoint(40); }
    const gin::game::Turn* GetTurnData() const override { return mTurn_.get(); }
    const gin::game::RivalDiscard* GetRivalDiscardCard() const override { return mRivalDiscard_.get(); }
    const gin::game::RivalPick* GetRivalPickCard() const override { return mRivalPickCard_.get(); }
    const std::vector<std::shared_ptr<gin::game::RoomChat>>& GetChatData() const override { return mChats_; }
    bool isRebuild() const override { return mIsRebuild_; }

    // --- The own hand, and what the player does with it

    const CardList& GetCards() const override { return mHand.GetCards(); }
    const CardList& mCards() const override { return mHand.GetCards(); }
    const std::vector<CardValue>& OriCards() override { return mHand.OriCards(); }
    const GinVodiGroups& mGroups() const { return mGroups_; }  ///< as CalcStrategy found them
    std::vector<CardGroup> mServerGroups() const { return mHand.GetServerGroups(); }
    GinVodiRuleBase& mRules() { return mRules_; }
    void CalcStrategy();

    bool mIsMyTurn() const override { return mHand.IsMyTurn(); }
    bool isTurnPickCard() const override { return mHand.IsTurnPickCard(); }
    bool isCanGetCard() const { return mHand.isCanGetCard(); }
    bool SetCachePickCard(int pickType, CardValue card) override;
    CardValue GetPickCard() const override { return mHand.GetCachePickCard(); }
    int mPickCardCound() const { return mHand.GetPickCardCound(); }
    int GetRemainCardNum() const override { return mHand.mRemainCard; }

    bool isCanDiscardCard(CardValue) const override { return mHand.isCanDiscardCard(); }
    void DiscardCard(CardValue card) override;
    void DeclareCard(CardValue card);  ///< shows with this card; -1: declares after another's show
    CardValue GetForceDiscardCard() const override { return mHand.GetDiscardCard(); }
    CardValue GetDiscardCard() const override { return mHand.GetDiscardCard(); }
    void ChangeCard(int from, int to) override;
    void SetCards(const CardList& cards) override;
    bool mIsNeedGroup() const override { return false; }
    int mCanDiscardCardsNums() const override { return 14; }

    bool isDroped() const;
    int GetDropLostPoint() const;  ///< what dropping costs now
    int GetExitLostPoint() const;  ///< what leaving costs now

    // --- The connection

    /// The only way to the table's server. Dropped while there is no connection, and while a round is being replayed.
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) override;
    bool OnReConnect() override;
    eMsgId GetS2CHeart() override { return eMsgId::CMD_S2C_GAME_KEEPALIVE; }
    std::string GetHost() override;
    void OnConnectSuc() override;
    std::string GetWebUniqueName() override { return "GameWeb_____"; }
    void TryTimeOutCallBack() override;

    void ReleaseIns() override;

private:
    friend Singleton;
    Gin13Rummy();

    struct Messages;  ///< the handlers: gin13_messages.cpp
    void RegistMsgEvents();
    void UnregistMsgEvents();

    void EnterGameAction();
    static void OpenBox(std::string_view titleKey, std::string_view contentKey, std::string_view buttonKey,
                        Action sure = {});
    void ShowPick(const HandState::PickResult& pick);
    /// Every call to stages and bus may end this table. What was still to come is then left out.
    void PlayStage(int stage);
    void Tell(eMsg id, const Extra& extra = {}) const;

    InGame mInGame_{InGame::eGin13};
    std::shared_ptr<IWebFuction> mWeb;
    std::vector<std::pair<eMsgId, NetMgr::Handler>> mMsgCallBacks_;
    std::shared_ptr<IGameStageMgr> mStage_;  ///< the game's entry brings them
    bool mEnterNewGameAction = false;
    bool mStopSendMsg = false, mIsRebuild_ = false;
    bool mShowWaitRival_ = true, mRoomLive_ = true;

    WarpPlayers mWarpPlayers_{13};
    HandState mHand{13};
    GinVodiGroups mGroups_{true, 0};
    GinJokerInfinite mRules_;

    Record<gin::game::NotifyBegin> mNotifyBeginData_;
    Record<gin::game::Begin> mBeginInfo_;
    Record<gin::game::Turn> mTurn_;
    Record<gin::game::RivalPick> mRivalPickCard_;
    Record<gin::game::RivalDiscard> mRivalDiscard_;
    Record<gin::game::DropCurRoundRsp> mDropData_;
    Record<gin::game::AllDropCard> mAllDropCard_;
    Record<gin::game::RivalDeclareShowTime> mDeclareShowData_;
    Record<gin::game::Over> mGameOverData_;
    std::vector<std::shared_ptr<gin::game::RoomChat>> mChats_;
    std::string mWiner_;
    int mCurrentJoker_ = 0, mDeclareTime_ = 0;
};

}  // namespace cr
