#pragma once
#include "contracts/game_rummy.pb.h"
#include "rummy/cards/meld_rules.h"
#include "standin/tables.h"

namespace cr::standin {

/// What the 13- and the 10-card game share: hands, the stock, the pile, and turns in which one card comes and one goes.
class RummyTable : public Table {
protected:
    RummyTable(int cards, int turnSeconds) : mCards(cards), mTurnSeconds(turnSeconds) {}

    // As clients count them.
    enum eState { eNormal = 0, eDropped = 1, eWillDrop = 2, eLeft = 3, eDeclaring = 4, eDeclared = 5 };
    struct Player {
        int seat = 0;
        std::string role;
        gin::common::PlayerHeadInfo head;
        std::vector<CardValue> cards;
        std::vector<CardGroup> groups;  // as the client laid them last
        eState state = eNormal;
        bool hasPicked = false;  // ever in this round
        int turns = 0;           // played to their end
        int points = 0;
        int64_t paid = 0, money = 0;
        bool IsIn() const { return state == eNormal || state == eWillDrop; }
    };

    // What the game adds.

    virtual void NextTurn() = 0;
    virtual bool MayTakeTop() const { return true; }
    virtual std::vector<CardGroup> Arrange(const std::vector<CardValue>& cards) const = 0;
    /// What a hand costs that lies so.
    virtual int GetPoints(const std::vector<CardGroup>& groups) const = 0;
    /// Any other request. No player: of one who only watches.
    virtual void OnAsk(int seat, Player* p, const Frame& frame) = 0;

    // What it can use.

    /// New hands for all who play. The lucky one begins with this hand, as far as the pack has it.
    void Deal(std::vector<CardValue> pack, std::span<const CardValue> lucky);
    void SendBegin(gin::game::Begin begin);
    void BeginTurn();
    void Pick(Player& p, bool fromPile, const Frame* ask = nullptr);
    void Discard(Player& p, CardValue card, const Frame* ask = nullptr);

    Player* FindPlayer(int seat);
    bool IsTurn(const Player& p) const { return IsAsked(p.seat) && &mPlayers[mTurn] == &p; }
    /// Simple players end no round before: nobody likes to lose without having played.
    bool HaveAllPlayed() const {
        return std::ranges::all_of(mPlayers, [](auto& p) { return !p.IsIn() || p.turns >= 2; });
    }
    bool HasPicked(const Player& p) const { return std::ssize(p.cards) > mCards; }
    static bool AreCards(const std::vector<CardGroup>& groups, std::vector<CardValue> cards);
    /// The client's groups with what has gone taken out, and what has come at the end.
    std::vector<CardGroup> GetGroups(const Player& p) const;
    /// To one who asked, or whom the table played for.
    void Reply(const Player& p, const Frame* ask, eMsgId id, const google::protobuf::Message& message) {
        ask ? Answer(p.seat, *ask, id, message) : Send(p.seat, id, message);
    }

    void OnFrame(int seat, const Frame& frame) final;
    void OnArrive(int seat) override;
    void Tell(Truth& truth) const override;
    void OnMoney(int) override {}  // clients reckon it from the result

    const int mCards, mTurnSeconds;
    std::vector<Player> mPlayers;  // of this round, by seats
    std::vector<CardValue> mStock, mPile, mDropped;
    int mTurn = 0;            // whose it is; first the dealer's
    bool mIsDealing = false;  // until the first turn
    std::string mDealer;      // who won the round before
};

}  // namespace cr::standin
