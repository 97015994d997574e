#pragma once
#include <bitset>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "contracts/common.pb.h"
#include "standin/doors.h"
#include "standin/kit.h"
#include "standin/manners.h"
#include "standin/players.h"

namespace gin::game {
class LeaveTable;
}

namespace cr::standin {

class Table;
class Tables;

/// What a game registers with.
struct Game {
    struct Stake {
        int least, most;  ///< money that a player may bring
        int bet;
    };
    int seats = 2;
    std::vector<Stake> stakes;
    std::function<std::unique_ptr<Table>()> make;
    eMoney money = eGold;
    int least = 2;    ///< players for a round
    int seatGap = 1;  ///< how far apart clients show the seats
    int crowd = 1;    ///< as many times the usual number of simple players come

    /// Bets that players bring to the table, of their gold. They play with these alone, and their accounts stay as they
    /// are until they leave. 0: they play with all they have.
    int buyIn = 0;

    /// Who comes while a round runs.
    enum eNewcomers {
        eWaits,    ///< is sent to another table if possible
        eWatches,  ///< until the next round
        ePlays,    ///< at once: bets are open to all. Rounds do not wait for players either
    } newcomers = eWaits;
};

/// Makes a game known. One line in its file, outside of all functions:
///     const AddGame kMalay(8, MakeMalay());
/// The type is what clients ask for.
struct AddGame {
    AddGame(int gameType, Game game);
};

/// The usual stakes; a player brings at least so many bets. The rich leave the small tables to others.
std::vector<Game::Stake> MakeStakes(int leastBets);

/// One table of a game, from its first player until Close. What all games share happens here: players and simple
/// players come and go, rounds are announced, clocks run, the absent are played for, who comes back is told the running
/// round, money moves. A game derives from it and adds its rules: what a round begins with, what players may do, when
/// it ends. Everything runs one at a time, so nothing needs a lock. Seats count from 0.
class Table {
public:
    virtual ~Table() = default;

    struct Seat {
        gin::common::PlayerInfo player;  ///< no role id: free. Its gold is the money that this table plays for
        LinkPtr link;                    ///< none: a simple player, or one whose link is gone
        bool isSimple = false;           ///< played by the table itself
        bool hasEntered = false;         ///< a simple player, or the client has been here
        bool isDone = false;             ///< through with this game, and free to play elsewhere
        int missed = 0;                  ///< turns in a row
        uint64_t reserved = 0;           ///< until then the player may come
        uint64_t clock = 0;              ///< runs while the player is asked
        double time = 0;                 ///< what the clock was set to
        double lost = 0;                 ///< when the link broke
        Patience patience;               ///< with what they say
        const std::string& Role() const { return player.roleid(); }
        bool IsFree() const { return Role().empty(); }
    };

    /// What only the server knows, for tests to compare with.
    struct Truth {
        int64_t table = 0;
        int game = 0, round = 0;
        bool isPlaying = false;
        std::map<std::string, int64_t> money;           ///< by role, of all who sit here
        std::map<std::string, std::string> names;       ///< likewise
        std::map<std::string, std::vector<int>> cards;  ///< by role, of the round's players, also those who left
        std::vector<int> stock, pile;
        std::vector<std::vector<int>> melds;  ///< that lie on the table for all
        std::map<std::string, int64_t> more;  ///< what else a game's clients must know as the table does
        int64_t pot = 0;                      ///< paid in and not paid out
        int64_t kept = 0;                     ///< the house's share so far
        int64_t moved = 0;                    ///< what players won here, less what they paid: nothing but -(pot + kept)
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
    /// Who leaves a running round, or a game of several rounds, gives up: pays what that costs, and returns the points
    /// lost.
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
    int GetRound() const { return mRound; }
    /// The next one follows after as many seconds, time enough to look at the result.
    void EndRound(double seconds);
    /// There is no next round: everybody is free to go elsewhere.
    void Finish();
    /// This player's game is over, though others go on. The seat is free when the next round comes.
    void SetDone(int seat);

    /// It is this player's turn, or one of several: OnThought or OnTimeUp follows unless Stop comes first.
    void Ask(int seat, double seconds);
    bool IsAsked(int seat) const { return mSeats[seat].clock; }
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
    /// Also to one who has left.
    void PayOut(const std::string& role, int64_t money);
    /// The house's share of what lies in the pot.
    int64_t KeepShare(int percent);
    /// Into the pot, where players win against the house.
    void PayFromHouse(int64_t money);
    /// Brings more from the account, until there is so much at the table, or nothing left.
    void BuyIn(int seat, int64_t upTo);
    void TellMoney(int seat);  ///< to everybody
    int64_t GetPot() const { return mPot; }
    /// So much of the account is staked, and cannot be spent elsewhere before it is paid in.
    void Hold(int seat, int64_t money);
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
    enum ePhase { eOpen, eAnnounced, ePlaying, eResting, eOver };
    static constexpr size_t kMostSeats = 255, kLater = kMostSeats;  // kLater: who comes while the round runs
    using SeatSet = std::bitset<kMostSeats + 1>;
    struct Packet {
        eMsgId id;
        std::string body;
        SeatSet seats;
    };
    static SeatSet All() { return SeatSet().set(); }
    static SeatSet Only(int seat) { return SeatSet().set(seat); }

    bool IsPrivate() const { return !mDetail.host().empty(); }
    int Count(bool onlySimple = false) const;
    bool HasPeople() const;
    bool IsOpenToBets() const { return mGame->newcomers == Game::ePlays; }
    bool HasOwnPurse(const Seat& seat) const { return seat.isSimple || (mGame->buyIn && !seat.isDone); }

    void Sit(int seat, const gin::common::PlayerInfo& player);
    void AddSimplePlayer(gin::common::PlayerInfo player = {});
    void EndWithHost();  ///< of a private table, who has left
    bool Welcome(int seat, const LinkPtr& link);
    void Arrive(int seat, bool isBack);
    void TellRound(int seat);
    void Free(int seat);
    void Handle(int seat, const Frame& frame);
    void Kick(const std::string& role);
    void SetAbsent(int seat, bool isAbsent);
    bool MaySpeak(int seat);
    void Reply();  ///< from a simple player

    void ChooseWanted();
    void Gather();
    void BeginSoon();
    void NextRound();
    void TimeUp(int seat);
    void Post(const SeatSet& seats, eMsgId id, const google::protobuf::Message& message, bool isKept = true);
    bool Pay(const std::string& role, int64_t money);
    int64_t Take(int seat, int64_t money);
    void SetMoney(Seat& seat, int64_t money);
    bool PayAccount(const std::string& role, int64_t money);
    void LookAtAccount(Seat& seat);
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
    int mWanted = 0;            // players, before a round begins
    int mWords = 0;             // that players said
    bool mIsStarted = false;    // a private table, by its host
    bool mIsHostGone = false;   // the table ends with the round
    bool mIsGathering = false;  // somebody is on the way
    bool mIsPaying = false;     // an account changes by this table's doing: the game tells of it in its own way
    int64_t mPot = 0, mKept = 0, mMoved = 0;
    std::map<std::string, int64_t> mPaidIn;  // what lies in the pot, by role
    std::vector<Packet> mPackets;            // of the running round
    bool mIsClosed = false;
    std::shared_ptr<Table*> mSelf = std::make_shared<Table*>(this);  ///< what timers look at
};

/// Finds players a seat, and carries their clients' frames to the table.
class Tables {
public:
    static constexpr const char* kPath = "/game";

    /// With all games that were made known.
    Tables(Host& host, Players& players, uint64_t seed);
    ~Tables();  ///< all get their money back

    /// Before the first match; tests bring their own.
    void Add(int gameType, Game game) { mGames[gameType] = std::move(game); }
    const Game* Find(int gameType) const;

    struct Wish {
        gin::common::GameDetail detail;  ///< the type, and more rules where a game has a choice
        int stake = 0;                   ///< which of the game's
        bool isPrivate = false;
        int64_t privateId = 0;  ///< 1: a new table
    };
    struct Place {
        int64_t id = 0;
        gin::common::GameDetail detail;
    };
    /// Who plays somewhere already comes back there.
    eServerError Match(const std::string& role, const Wish& wish, Place& found);
    /// The seat to which this player has never come is free again.
    void CancelMatch(const std::string& role);
    std::optional<Place> FindPlace(const std::string& role) const;
    /// A simple player is invited and comes after a moment, while there is a seat.
    void Invite(int64_t table, const Players::Info& guest);
    struct Played {
        int gameType = 0;
        bool hasWon = false;
        int64_t money = 0;
    };
    /// A game has counted for this player, who has an account.
    std::function<void(const std::string& role, const Played&)> mOnPlayed;
    /// Who joins this player at a table; nobody in particular: no role id.
    std::function<Players::Info(const std::string& role, int gameType)> mChooseRival;
    int64_t GetTime() const;  ///< milliseconds since 1970, by the host's clock
    /// This player's money has changed, perhaps in the shop: the table knows and shows it at once.
    void LookAtAccount(const std::string& role);
    /// Tells everyone, and ends the games.
    void CloseForMaintenance(const std::string& text);

    void Handle(const LinkPtr& link, const Frame& frame);
    void LinkClosed(const LinkPtr& link);

    // For tests, and to show things.
    double mPace = 1;  ///< how many times as quickly pauses pass and simple players think
    int mCrowd = 9;    ///< simple players that may come to a table
    /// Deals the player the winning hand in as many rounds. No role: the first who is no simple player. From now on,
    /// that hand is one to knock with, where the game knows it.
    void SetLuck(const std::string& role, int rounds, bool isToKnock = false) {
        rounds ? void(mLuck[role] = rounds) : void(mLuck.erase(role));
        mIsLuckToKnock = isToKnock;
    }
    /// The table refuses as many requests of this kind, and does nothing.
    void Deny(eMsgId id, int times) { mDenied[id] = times; }
    std::vector<Table::Truth> GetTruth() const;

private:
    friend class Table;
    struct Chair {
        int64_t table;
        int seat;
    };
    struct Choice {
        Table* table = nullptr;
        int seat = 0;
    };
    eServerError FindSeat(const Players::Info& player, const Wish& wish, const Table* except, Choice& choice);
    void Enter(const LinkPtr& link, const Frame& ask);
    void Switch(Table& from, int seat, const Frame& ask);
    Table* FindTable(int64_t id) const;
    Table* FindTable(const LinkPtr& link, int& seat) const;

    Host& mHost;
    Players& mPlayers;
    uint64_t mSeed;
    const double mStart;  ///< of the host's clock, in seconds since 1970
    int64_t mLastId = 1;  // which stands for a new one
    int64_t mLastNumber = 1;
    std::map<int, Game> mGames;
    std::map<int64_t, std::unique_ptr<Table>> mTables;
    std::map<std::string, int> mLuck;
    bool mIsLuckToKnock = false;
    std::map<eMsgId, int> mDenied;
};

}  // namespace cr::standin
