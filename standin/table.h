#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "contracts/common.pb.h"
#include "standin/doors.h"
#include "standin/game.h"
#include "standin/kit.h"
#include "standin/purse.h"
#include "standin/replay.h"
#include "standin/seat.h"

namespace gin::game {
class LeaveTable;
}

namespace cr::standin {

class Tables;

/// One table of a game, from its first player until Close. What all games share happens here: players and simple
/// players come and go, rounds are announced, clocks run, the absent are played for, who comes back is told the running
/// round, money moves. A game derives from it and adds its rules: what a round begins with, what players may do, when
/// it ends. Everything runs one at a time, so nothing needs a lock. Seats count from 0.
class Table {
public:
    virtual ~Table() = default;

    /// What only the server knows, for tests to compare with.
    struct Truth {
        int64_t table = 0;
        int game = 0, round = 0;
        bool isPlaying = false;
        std::map<std::string, int64_t> money;           ///< by role, of all who sit here
        std::map<std::string, std::string> names;       ///< likewise
        std::map<std::string, std::vector<int>> cards;  ///< by role, of the round's players, also those who left
        std::vector<int> stock, pile;
        std::vector<std::vector<int>> melds;  ///< on the table for all; those of a hand begin with its player's role
        std::map<std::string, int64_t> more;  ///< what else a game's clients must know as the table does
        int64_t pot = 0;                      ///< paid in and not paid out
        int64_t kept = 0;                     ///< the house's share so far
        int64_t moved = 0;                    ///< what players won here, less what they paid: nothing but -(pot + kept)

        /// More about a player: "points.100001".
        void Add(const std::string& role, std::initializer_list<std::pair<const char*, int64_t>> facts) {
            for (auto& [what, value] : facts) more[std::string(what) + '.' + role] = value;
        }
    };
    Truth GetTruth() const;

protected:
    // --- What a game does

    /// Deal. Everybody with IsPlaying takes part.
    virtual void BeginRound() = 0;
    /// A player's client says something that not all games understand.
    virtual void OnFrame(int seat, const Frame& frame) = 0;
    /// A simple player, who was asked, has thought.
    virtual void OnThought(int seat) = 0;
    /// Somebody who was asked has not answered, or is absent: the table does the usual for them.
    virtual void OnTimeUp(int seat) = 0;
    /// What it would cost this player to leave now.
    virtual int64_t GetLeavingPrice(int seat) { return 0; }
    /// Who leaves a running round, or a game of several rounds, gives up: pays what that costs, and returns the points
    /// lost. Also one who leaves after the announcement, if that has a price.
    virtual int OnLeave(int seat) { return 0; }
    /// The table ends before its round does: stakes of who has left are given back here, the others by the table.
    virtual void OnClose() {}
    /// The seat is free now, and everybody knows: the round goes on, or ends.
    virtual void OnLeft() {}
    /// A client is here, or back, and knows the seats and the running round: what else it needs.
    virtual void OnArrive(int seat) {}
    /// Whether players may come and go between the rounds. False while a game of several rounds goes on.
    virtual bool IsJoinable() const { return true; }
    virtual void Tell(Truth& truth) const {}
    /// The result has been seen, and who may not stay goes next: time to bring more money to the table.
    virtual void OnRest() {}
    virtual bool CanStay(int seat) const;

    // --- What clients are told outside of a round. As most games do it; override what yours does in its own way

    /// The answer to a client who comes, or comes back. The running round follows by itself.
    virtual void Greet(int seat, const Frame& ask, bool isBack);
    virtual void TellNewcomer(int seat);
    virtual void TellLeft(const gin::game::LeaveTable& left);
    /// A round is about to begin, in as many seconds.
    virtual double AnnounceRound();
    virtual void AnnounceNextRound();
    enum eReason { ePoor, eAbsent };
    virtual void SendHome(int seat, eReason reason);
    /// The player has paid or been paid. Nothing, where clients reckon it from other messages.
    virtual void OnMoney(int seat) { TellMoney(seat); }

    // --- Rounds

    /// Seats of the running round, those who only watch left out.
    bool IsPlaying(int seat) const;
    bool IsRunning() const { return mPhase == ePlaying; }
    bool IsResting() const { return mPhase == eResting; }
    /// The next one begins soon, and others wait for it.
    bool IsAnnounced() const { return mPhase == eAnnounced && Count() > 1; }
    int GetRound() const { return mRound; }
    /// The next one follows after as many seconds, time enough to look at the result.
    void EndRound(double seconds);
    /// The same between two rounds, when a game of several has come to its end there: its result is seen as long.
    void Rest(double seconds);
    /// There is no next round: everybody is free to go elsewhere.
    void Finish();
    /// This player's game is over, though others go on. The seat is free when the next round comes.
    void SetDone(int seat);

    /// It is this player's turn, or one of several: OnThought or OnTimeUp follows unless Stop comes first.
    /// isTurn: else it is a question in somebody's turn, and no answer misses none.
    void Ask(int seat, double seconds, bool isTurn = true);
    bool IsAsked(int seat) const { return mSeats[seat].clock; }
    /// The player is busy with something that nobody else is told: no turn is missed in a row.
    void SetBusy(int seat) { mSeats[seat].missed = 0; }
    void Stop(int seat);
    /// Timers end with the table. Pace is for what only takes time to look at.
    uint64_t After(double seconds, std::function<void()> f);
    void Cancel(uint64_t timer);
    double Pace(double seconds) const;
    int64_t GetTime() const;  ///< milliseconds since 1970, as clients reckon them

    // --- Money: it moves only between players and the pot. A table that ends too soon gives it back

    int64_t GetMoney(int seat) const { return mSeats[seat].player.gold(); }
    /// Everybody who plays pays to take part.
    void TakeEntries(int64_t money);
    /// Into the pot; a player who has less pays all. Returns what was paid.
    int64_t PayIn(int seat, int64_t money);
    /// Of what the player has paid in, before it is decided who wins the rest. Also to one who has left.
    void PayOut(const std::string& role, int64_t money);
    /// The house's share of what lies in the pot.
    int64_t KeepShare(int percent);
    /// It is decided who gets what of the pot, and the house keeps what is left: nobody gets anything back now.
    void PayWinners(const Shares& shares);
    /// Into the pot, where players win against the house.
    void PayFromHouse(int64_t money);
    /// Brings more from the account, until there is so much at the table, or nothing left.
    void BuyIn(int seat, int64_t upTo);
    void TellMoney(int seat);  ///< to everybody
    int64_t GetPot() const { return mPurse->GetPot(); }
    /// So much of the account is staked, and cannot be spent elsewhere before it is paid in.
    void Hold(int seat, int64_t money) { mPurse->Hold(mSeats[seat], money); }
    /// For the player's record.
    void CountGame(const std::string& role, bool hasWon, int64_t money);

    // --- Talk. Whatever is sent in a round is told again to who comes back

    void Send(int seat, eMsgId id, const google::protobuf::Message& message);
    void SendAll(eMsgId id, const google::protobuf::Message& message, int except = -1);
    /// To all who do not play in this round, and who come while it runs: without the players' secrets.
    void SendWatchers(eMsgId id, const google::protobuf::Message& message);
    /// What will not be true any more when the round is told again.
    void SendOnce(int seat, eMsgId id, const google::protobuf::Message& message);
    void SendAllOnce(eMsgId id, const google::protobuf::Message& message);
    /// What an earlier round has left: all know it but who comes back.
    void Remind(int seat, eMsgId id, const google::protobuf::Message& message);
    /// The round begins: everybody who plays is told their own cards, and who watches none.
    template <class Begin, class Players>
    void SendHands(Begin begin, const Players& players) {
        begin.set_gameid(GetId());
        begin.set_round(GetRound());
        SendWatchers(eMsgId::CMD_S2C_GAME_BEGIN, begin);
        for (const auto& p : players) {
            begin.mutable_cards()->Assign(p.cards.begin(), p.cards.end());
            Send(p.seat, eMsgId::CMD_S2C_GAME_BEGIN, begin);
        }
    }
    void TellLate(int seat);  ///< why the table has played for somebody
    void Answer(int seat, const Frame& ask, eMsgId id, const google::protobuf::Message& message,
                eServerError error = eDone);

    // --- The rest

    const std::vector<Seat>& GetSeats() const { return mSeats; }
    /// All who are here, into a message with a list of players.
    template <class M>
    void AddPlayers(M& message) const {
        for (int i = 0; i < static_cast<int>(mSeats.size()); ++i) {
            if (!mSeats[i].hasEntered) continue;
            auto& player = *message.add_players();
            *player.mutable_info() = mSeats[i].player;
            player.set_pos(GetPosition(i));
        }
    }
    int GetPosition(int seat) const { return seat * mGame->seatGap; }  ///< as clients count
    const gin::common::GameDetail& GetDetail() const { return mDetail; }
    gin::common::GameDetail& GetDetail() { return mDetail; }
    int64_t GetId() const { return mId; }
    std::mt19937_64& GetRandom() { return mRandom; }  ///< the same in every run of a seed
    int Below(int n) { return static_cast<int>(mRandom() % n); }
    /// Whether this player was promised the winning cards; each round uses a promise up.
    bool TakeLuck(int seat) { return TakePromise(seat) > 0; }
    int TakePromise(int seat);  ///< 1: the winning cards, -1: the losing ones, 0: neither
    bool IsLuckToKnock() const;
    void Leave(int seat);
    void Close();  ///< all leave. The table ends when the running call has returned

private:
    friend class Tables;
    friend class Matching;
    enum ePhase { eOpen, eAnnounced, ePlaying, eResting, eOver };

    bool IsPrivate() const { return !mDetail.host().empty(); }
    int Count(bool onlySimple = false) const;
    bool HasPeople() const;
    bool IsOpenToBets() const { return mGame->newcomers == Game::ePlays; }

    /// The first thing that happens to a table.
    void Open(Tables& tables, const Game& game, const Game::Stake& stake, int64_t id, gin::common::GameDetail detail,
              std::seed_seq& seed);
    int FindFreeSeat() const;                                       ///< -1: nobody may sit down here
    void Reserve(int seat, const gin::common::PlayerInfo& player);  ///< until the client comes, if it comes soon
    void Sit(int seat, const gin::common::PlayerInfo& player);
    void AddSimplePlayer(gin::common::PlayerInfo player = {});
    void EndWithHost();  ///< of a private table, who has left
    bool Welcome(int seat, const LinkPtr& link);
    void Arrive(int seat, bool isBack);
    void TellRound(int seat);
    void Free(int seat);
    void LoseLink(int seat);
    void Handle(int seat, const Frame& frame);
    void Kick(const std::string& role);
    void SetAbsent(int seat, bool isAbsent);
    bool MaySpeak(int seat);
    void Reply();  ///< from a simple player

    void ChooseWanted();
    void Gather();
    void BeginSoon();
    void NextRound();
    void TimeUp(int seat, bool isTurn);
    void Post(const Replay::Hearers& hearers, eMsgId id, const google::protobuf::Message& message, bool isKept = true);
    void FollowAccount(int seat);
    /// Chips are not for sale; where all bet at once, clients reckon with what the lobby tells them.
    bool TellsAccount() const { return mGame->money != eChips && !IsOpenToBets(); }

    Tables* mTables = nullptr;
    const Game* mGame = nullptr;
    const Game::Stake* mStake = nullptr;
    int64_t mId = 0;
    gin::common::GameDetail mDetail;
    std::vector<Seat> mSeats;
    std::mt19937_64 mRandom;
    ePhase mPhase = eOpen;
    int mRound = 0;
    int mWanted = 0;              // players, before a round begins
    int mWords = 0;               // that players said
    int mNews = 0;                // that all were told
    uint64_t mNext = 0;           // when the next round comes, or begins
    bool mIsStarted = false;      // a private table, by its host
    bool mIsHostGone = false;     // the table ends with the round
    bool mIsGathering = false;    // somebody is on the way
    std::optional<Purse> mPurse;  // from the start
    Replay mReplay;               // of the running round
    bool mIsClosed = false;
    std::shared_ptr<Table*> mSelf = std::make_shared<Table*>(this);  ///< what timers look at
};

}  // namespace cr::standin
