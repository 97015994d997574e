#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/msg_mgr.h"
#include "lobby/lobby_types.h"
#include "net/web_function.h"
#include "rummy/cards/hand_state.h"
#include "rummy/table/game_data.h"
#include "table/stage.h"
#include "table/table_messages.h"

namespace gin::common {
class PlayerHeadInfo;
}
namespace gin::game {
class Begin;
class ForceUpdateCard;
class NotifyBegin;
class RivalDeclareShowTime;
}  // namespace gin::game

namespace cr {

/// What the flows of the 13- and the 10-card game share: the connection, the players, the own hand, and the messages
/// that mean the same to both. Leaving the table ends a flow, also from inside its own calls.
class RummyGame : public IGameData, public ICardOperator, public ITable {
public:
    template <class T>
    using Record = std::shared_ptr<T>;  ///< a message of the server; none until it comes

    static bool IsSeat(int pos) { return pos >= 0 && pos < 6; }
    static RummyGame* Get();  ///< the running table's, or none

    // --- The table, from entering to leaving

    virtual void QuitGame() = 0;  ///< to the lobby
    void LeaveTable() override { QuitGame(); }
    void AsynCloseWeb();           ///< the table is over, but its result is still being looked at
    void EnterNewGame();           ///< clears the last round, once, and stands at the table again
    virtual void ClearGameData();  ///< of the round
    IGameStageMgr* mStage() const { return mStage_.get(); }
    bool mShowWaitRival() const { return mShowWaitRival_; }  ///< not once the link was lost

    // --- The players

    WarpPlayerPtr GetPlayerById(std::string_view roleId) const override;
    WarpPlayerPtr mSelfPlayer() const;  ///< none for who has no seat
    const WarpPlayers& mWarpPlayers() const override { return mWarpPlayers_; }
    int GetPlayerCount() const override;
    static int CountSeats();  ///< of the chosen game
    bool isWatcher() const override;
    bool IsFull() const override { return GetPlayerCount() >= CountSeats(); }
    std::string GetPlayerName(std::string_view roleId) const override;

    // --- The round

    Record<const gin::game::NotifyBegin> mNotifyBeginData() const { return mNotifyBeginData_; }
    Record<const gin::game::Begin> mBeginInfo() const { return mBeginInfo_; }  ///< also of the last round
    Record<const gin::game::RivalDeclareShowTime> mDeclareShowData() const { return mDeclareShowData_; }
    const std::string& mWiner() const { return mWiner_; }  ///< empty: nobody yet
    int GetWildRank() const override { return 0; }         ///< none
    int GetTurnTime() const override;
    int GetBankerPosId() const;
    int GetPoint2Gold() const;
    const gin::game::Turn* GetTurnData() const override { return mTurn_.get(); }
    const gin::game::RivalDiscard* GetRivalDiscardCard() const override { return mRivalDiscard_.get(); }
    const gin::game::RivalPick* GetRivalPickCard() const override { return mRivalPickCard_.get(); }
    const std::vector<std::shared_ptr<gin::game::RoomChat>>& GetChatData() const override { return mChats_; }
    bool isRebuild() const override;

    // --- The own hand, and what the player does with it

    const CardList& mCards() const override { return mHand.GetCards(); }
    const std::vector<CardValue>& OriCards() override { return mHand.OriCards(); }
    std::vector<CardGroup> mServerGroups() const { return mHand.GetServerGroups(); }
    virtual void CalcStrategy() = 0;  ///< finds the groups of the hand anew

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
    void UploadCard();                 ///< how the hand lies now, unless the server knows
    CardValue GetDiscardCard() const override { return mHand.GetDiscardCard(); }
    void ChangeCard(int from, int to) override;
    void SetCards(const CardList& cards) override;
    bool mIsNeedGroup() const override { return false; }
    bool IsLocked() const override { return mIsDeclared; }

protected:
    RummyGame(std::string name, int handSize, size_t chatLines);
    ~RummyGame() override;

    virtual bool HasEnded() const = 0;
    virtual void End() = 0;              ///< releases the flow, which then calls EndTable
    virtual void RegistMsgEvents() = 0;  ///< the game's own messages, after the shared ones
    virtual std::string GetWebUniqueName() = 0;
    virtual PlayMethodType GetLobbyPage() const = 0;

    void ConnectTable();
    void EndTable();
    virtual void EnterGameAction();

    virtual void OnPicked() {}  ///< the server gave the own player a card
    void ShowPick(const HandState::PickResult& pick);
    void SetWinner(const std::string& role);
    void TakeOtherTable(const gin::game::SwitchTableRsp& table) override;
    /// A new round's cards. Its end is prepared with them.
    void TakeDeal(const Record<gin::game::Begin>& begin);
    void AddOrFreshPlayer(const gin::game::GamePlayer& player);
    template <class Players>
    void RebuildWarpPlayer(const Players& players) {
        mWarpPlayers_.Clear();
        for (auto& player : players) AddOrFreshPlayer(player);
        LogInfo("拥有玩家………………{}", mWarpPlayers_.Count());
        Tell(eMsg::eFreshPlayer);
    }
    /// Every call to stages and bus may end this table. What was still to come is then left out.
    void PlayStage(int stage);
    void Tell(MsgWith<void> id) const {
        if (!HasEnded()) cr::Tell(id);
    }
    template <class T>
    void Tell(std::type_identity_t<MsgWith<T>> id, const T& value) const {
        if (!HasEnded()) cr::Tell(id, value);
    }

    static bool IsSelf(std::string_view role);
    /// The own head as the lobby knows it: it may have changed since the table's server heard of it.
    static void TakeOwnHead(gin::common::PlayerHeadInfo* head);

    template <class Game, class M>
    void On(eMsgId id, void (*handle)(Game&, M)) {
        mMessages.On(static_cast<Game&>(*this), id, handle);
    }

    bool mInGame_ = false;  ///< this flow is a table's
    bool mEnterNewGameAction = false;
    WarpPlayers mWarpPlayers_;
    HandState mHand;
    bool mIsDeclared = false;  ///< or on its way to be
    Record<gin::game::NotifyBegin> mNotifyBeginData_;
    Record<gin::game::Begin> mBeginInfo_;
    Record<gin::game::RivalDeclareShowTime> mDeclareShowData_;

private:
    struct SharedMessages;  ///< the handlers: rummy_messages.cpp
    void RegistSharedMessages();
    void KeepChat(const std::shared_ptr<gin::game::RoomChat>& chat) override;

    const std::string mName;  ///< also of the script that plays the server in the tutorial
    const size_t mChatLines;
    class Web;  ///< the way through the table
    std::shared_ptr<Web> mWeb;
    TableMessages mMessages;
    std::shared_ptr<IGameStageMgr> mStage_;  ///< the game's entry brings them
    std::vector<CardGroup> mToldGroups;      ///< of the own hand, as the server counts it
    bool mShowWaitRival_ = true;
    bool mIsRestoring = false;  ///< the order of the hand, which comes right after a replay
    double mGreeted = -10;      ///< when somebody was last heard to
    Record<gin::game::Turn> mTurn_;
    Record<gin::game::RivalPick> mRivalPickCard_;
    Record<gin::game::RivalDiscard> mRivalDiscard_;
    std::vector<std::shared_ptr<gin::game::RoomChat>> mChats_;
    std::string mWiner_;
};

}  // namespace cr
