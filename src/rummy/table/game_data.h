#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections.h"
#include "core/global_data.h"
#include "rummy/cards/hand_state.h"

namespace gin::game {
class GamePlayer;
class RivalDiscard;
class RivalPick;
class RoomChat;
class Turn;
}  // namespace gin::game

namespace cr {

enum class ePlayerActionState { eNormal, eDroped, eWillDrop, eLeaveTable, eDeclaring, eDeclared };
enum class ePlayerWinState { eWin, eFail, eNone };

/// A seat at the table, as the server tells it and the round changes it.
class WarpPlayer {
public:
    WarpPlayer();
    explicit WarpPlayer(const gin::game::GamePlayer& player);
    ~WarpPlayer();

    ePlayerActionState mActionState() const { return mstate_; }
    void mActionState(ePlayerActionState state);  ///< logs it
    std::string GetRoleId() const;                ///< empty without a player
    int GetPos() const;

    std::unique_ptr<gin::game::GamePlayer> mGamePlayer;  ///< none: no player yet
    int mMisc = 0;          ///< what the server reported with the last drop, leave or declare
    bool mInitGold = true;  ///< the heads have not shown this player's gold yet
    int mLostPoint = 0;
    ePlayerWinState mWinState = ePlayerWinState::eNone;

private:
    ePlayerActionState mstate_ = ePlayerActionState::eNormal;
};

using WarpPlayerPtr = std::shared_ptr<WarpPlayer>;
using WarpPlayers = IndexedSet<WarpPlayerPtr>;

/// What a rummy table shows, read from the game's flow. What points to a message is none until one has come.
struct IGameData {
    virtual ~IGameData() = default;
    virtual WarpPlayerPtr GetPlayerById(std::string_view roleId) const = 0;
    virtual bool mIsMyTurn() const = 0;
    /// Asks for a card of the stock or the pile; true: it is shown at once, and the server asked.
    virtual bool SetCachePickCard(int pickType, CardValue card) = 0;
    virtual CardValue GetPickCard() const = 0;
    virtual CardValue GetDiscardCard() const = 0;  ///< the player's last, or what the server discarded for him
    virtual const gin::game::RivalDiscard* GetRivalDiscardCard() const = 0;
    virtual const gin::game::RivalPick* GetRivalPickCard() const = 0;
    virtual int GetRemainCardNum() const = 0;
    virtual const gin::game::Turn* GetTurnData() const = 0;
    virtual int GetWildRank() const { return -1; }  ///< of the running round; -1: it doesn't say
    virtual int GetTurnTime() const = 0;            ///< seconds
    virtual int GetPlayerCount() const = 0;
    virtual const std::vector<std::shared_ptr<gin::game::RoomChat>>& GetChatData() const = 0;
    virtual const WarpPlayers& mWarpPlayers() const = 0;
    virtual bool isRebuild() const = 0;  ///< a round is being replayed: everything takes its last place at once
    virtual bool isWatcher() const = 0;
    virtual bool isTurnPickCard() const = 0;
    /// How far the own hand is from ending the round, where the cards alone don't say it.
    virtual std::string GetHandWords() const { return ""; }

    /// The running table's, or none. Asked for anew at each use: a table can end between two messages.
    static IGameData* Get();
    /// A card as the running round judges it, which knows what is wild. Whoever has a value from a message, and asks
    /// more than whether two cards are the same, makes the card here.
    static GinVodiData MakeCard(CardValue value);
};

/// Where it is found. The game's flow puts itself in when a table is entered, and out when it is left.
struct GameDataRecord : IGlobalData {
    IGameData* mGame = nullptr;
    int getGlobalDataKey() const override { return eGameData; }
};

/// What the hand of cards may do; the game's flow decides and tells the server.
struct ICardOperator {
    virtual ~ICardOperator() = default;
    virtual bool isCanDiscardCard(CardValue card) const = 0;
    virtual void DiscardCard(CardValue card) = 0;
    virtual void ChangeCard(int from, int to) = 0;  ///< moves the card at one place of the hand to another
    virtual void SetCards(const CardList& cards) = 0;
    virtual const std::vector<CardValue>& OriCards() = 0;  ///< as the server knows them
    virtual const CardList& mCards() const = 0;            ///< in the order in which they lie
    virtual bool IsLocked() const { return false; }        ///< it was declared: only to be looked at
    virtual bool mIsNeedGroup() const = 0;                 ///< bars under the groups
    virtual bool HasWildCards() const { return true; }     ///< to be marked
    virtual int mCanDiscardCardsNums() const = 0;
};

/// How far the running turn is.
struct RoundInfo : IGlobalData {
    bool isMyTurn = false;
    bool isDiscard = false;  ///< the own card of this turn is gone
    int getGlobalDataKey() const override { return eRoundInfo; }
    static RoundInfo* Get();  ///< GlobalDataUtil's
};

/// Keeps the record that table and views read often, also beyond a log-out.
class GlobalDataUtil : public Singleton<GlobalDataUtil> {
public:
    RoundInfo& mRoundInfo() {
        if (!mRoundInfo_) mRoundInfo_ = GlobalData::Instance()->GetSingleData<RoundInfo>(eRoundInfo);
        return *mRoundInfo_;
    }
    void ReleaseIns() override {}

private:
    friend Singleton;
    GlobalDataUtil() = default;
    std::shared_ptr<RoundInfo> mRoundInfo_;
};
inline RoundInfo* RoundInfo::Get() {
    return &GlobalDataUtil::Instance()->mRoundInfo();
}

/// Whether the own show took its card out of the hand.
struct DeclareInfo : IGlobalData {
    bool mThrowCardInHand = false;
    int getGlobalDataKey() const override { return eDeclareInfo; }
};

}  // namespace cr
