#pragma once
#include <map>
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "core/thread_mgr.h"
#include "rummy/cards/gin_strategy.h"
#include "rummy/gin10/offline_view.h"
#include "rummy/table/game_data.h"

namespace cr {

/// The offline table: 10-card gin against a simulated player, without any server. Its entities talk only through
/// messages to each other's ids, at once and nested.
class GameEntity : public Tracked, public IMsg {
public:
    static constexpr int UI = 0, SERVER = 1, SELFPLAYER = 3, OTHERPLAYER = 4, TABLE = 5, CENTER = 6;

    explicit GameEntity(int id);
    const int mId;
    bool HandleMsg(int, eMsg, const Extra&) override { return false; }
    virtual void Dispose() {}

protected:
    void Send(int receiver, MsgWith<void> id) const { PassOn(receiver, id, {}); }
    template <class T>
    void Send(int receiver, std::type_identity_t<MsgWith<T>> id, const T& value) const {
        PassOn(receiver, id, value);
    }
    void PassOn(int receiver, eMsg id, const Extra& extra) const;  ///< what was heard
};

/// Who is at the table. Log-out or the end of the view releases it.
class GameCenter : public Singleton<GameCenter> {
public:
    void RegistEntity(GameEntity* entity);
    void UnregistEntity(int id) { mEntity_.erase(id); }
    GameEntity* GetEntity(int id) const;
    template <class T>
    T* GetEntity(int id) const {
        return dynamic_cast<T*>(GetEntity(id));
    }
    void Begin(Node* root);  ///< the tree that the view's template made
    static void Release() { StaticRelease(); }

    void Init() override;
    void ReleaseIns() override;

private:
    friend Singleton;
    GameCenter() = default;
    std::map<int, GameEntity*> mEntity_;
    std::vector<std::unique_ptr<GameEntity>> mOwned;  ///< until the frame ends: a message may still be under way
};

/// Deals, keeps the deck and the time.
class ServerSimu final : public GameEntity {
public:
    ServerSimu();
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void Dispose() override;

    VodiList mPokes;  ///< drawn from the end
    int mTurn = 0;    ///< whose turn it is; 0 before and after the round

private:
    VodiData getVodi();
    void GiveCard();
    void FirstCardShow();
    void PlayerTurn() { BeginTurn(SELFPLAYER); }
    void OtherTurn() { BeginTurn(OTHERPLAYER); }
    void BeginTurn(int side);
    void ForceDiscard();
    void EndRound();

    uint64_t turnTimer_ = TimerNew::kNone;
    bool mIsPlay_ = true;          ///< the side in turn has discarded
    bool mUsePre = false;          ///< it took the pile's top
    CardValue mCurrentVodi_ = -1;  ///< it drew this from the deck
    CardValue mLastPlay_ = -1;     ///< the pile's top
};

/// The discard pile.
class Table final : public GameEntity {
public:
    explicit Table(Node* root);
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

    int mTurn = 0;
    std::vector<CardValue> mCards;  ///< the top is the last

private:
    void PlayCard(CardValue value, Node* from);
    void StackVodiClick();
    const OfflineNodes mNodes;
};

/// A move within the hand.
struct ChangeCard {
    int ori, to;
};

/// The own hand: as it was received, and as it is shown.
class Player final : public GameEntity, public ICardOperator {
public:
    explicit Player(Node* root);
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void Dispose() override;

    VodiList mPlayerNoSortVodi, mPlayerHandSortVodi;

    bool isCanGetCard() const { return IsMyTurn() && mPlayerNoSortVodi.size() == 10; }
    bool isCanPlayCard() const { return IsMyTurn() && mPlayerNoSortVodi.size() != 10; }
    PosWarp& Row() { return mRow; }
    void Draw(bool fromPile);
    void Declare(const OfflineResult& result);

    bool isCanDiscardCard(CardValue) const override { return isCanPlayCard(); }
    void DiscardCard(CardValue card) override;
    void ChangeCard(int from, int to) override;
    void SetCards(const CardList&) override {}
    const std::vector<CardValue>& OriCards() override { return mOri; }
    const CardList& mCards() const override { return mShown; }
    bool mIsNeedGroup() const override { return false; }
    int mCanDiscardCardsNums() const override { return 11; }

private:
    static bool IsMyTurn();
    bool Remove(CardValue value);
    void PlayCalc(bool moveToLeft);
    void Offer(const VodiStrategy& strategy) const;  ///< gin, a knock, or neither
    void Fresh();

    PosWarp mRow;
    std::vector<CardValue> mOri;  ///< both as the hand on the screen asks for them
    CardList mShown;
};

/// Draws from the deck and throws its dearest deadwood.
class OtherPlayerL final : public GameEntity {
public:
    OtherPlayerL() : GameEntity(OTHERPLAYER) {}
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void Dispose() override { TimerNew::RemoveTimer(mThinking); }

    VodiList mHandCard;

private:
    void Calc();
    void Throw();
    CardValue mDearest = 0;
    uint64_t mThinking = TimerNew::kNone;
};

}  // namespace cr
