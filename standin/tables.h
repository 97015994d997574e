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
#include "standin/kit.h"
#include "standin/players.h"

namespace cr::standin {

class Tables;

/// One table of a game, from its first player until Close. A game derives from it and holds all that is decided there:
/// cards, turns, legal plays, money. Its functions run one at a time, so nothing needs a lock.
class Table {
public:
    virtual ~Table() = default;

    struct Seat {
        gin::common::PlayerInfo player;  ///< no role id: free
        LinkPtr link;                    ///< none: a simple player, or one whose link is gone
        bool isSimple = false;           ///< played by the table itself
        bool hasEntered = false;         ///< its client has been here
        bool IsFree() const { return player.roleid().empty(); }
    };

protected:
    // What a game does.

    /// A player's client has arrived, or is back after its link was lost. Tells it who sits here, and others of a
    /// newcomer; a game that is under way adds what its clients need to go on.
    virtual void OnEnter(int seat, const Frame& ask, bool isBack);
    virtual void OnFrame(int seat, const Frame& frame) = 0;
    virtual void OnLinkLost(int seat) {}
    /// Whether newcomers may take free seats.
    virtual bool IsJoinable() const { return true; }

    // What it can use. Seats count from 0.

    const std::vector<Seat>& GetSeats() const { return mSeats; }
    const gin::common::GameDetail& GetDetail() const { return mDetail; }
    int64_t GetId() const { return mId; }
    std::mt19937_64& GetRandom() { return mRandom; }  ///< the same in every run of a seed
    /// A player without a client. -1: no free seat.
    int AddSimplePlayer(const std::string& name, int gold);
    void Leave(int seat);  ///< frees it; the player can be matched elsewhere
    void Close();          ///< the game is over: all leave. The table ends when the running call has returned

    void Send(int seat, eMsgId id, const google::protobuf::Message& message);
    void SendAll(eMsgId id, const google::protobuf::Message& message, int except = -1);
    void Answer(int seat, const Frame& ask, eMsgId id, const google::protobuf::Message& message,
                eServerError error = eDone);
    /// Timers end with the table.
    uint64_t After(double seconds, std::function<void()> f);
    void Cancel(uint64_t timer);
    /// False, and nothing is paid, when the player has not that much.
    [[nodiscard]] bool Pay(int seat, int64_t gold, int64_t gem = 0);

private:
    friend class Tables;
    Tables* mTables = nullptr;
    int64_t mId = 0;
    gin::common::GameDetail mDetail;
    std::vector<Seat> mSeats;
    std::mt19937_64 mRandom;
    bool mIsClosed = false;
    std::shared_ptr<Table*> mSelf = std::make_shared<Table*>(this);  ///< what timers look at
};

/// What a game registers with.
struct Game {
    struct Stake {
        int least, most;  ///< money that a player may bring
        int bet;
    };
    int seats = 2;
    std::vector<Stake> stakes;
    std::function<std::unique_ptr<Table>()> make;
    bool isForGems = false;
};

/// Finds players a seat, and carries their clients' frames to the table.
class Tables {
public:
    static constexpr const char* kPath = "/game";

    Tables(Host& host, Players& players, uint64_t seed) : mHost(host), mPlayers(players), mSeed(seed) {}

    /// The type is what clients ask for: 2 is 13-card rummy, 4 Rummy 500, …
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
    /// Who sits somewhere already comes back there.
    eServerError Match(const std::string& role, const Wish& wish, Place& found);
    std::optional<Place> FindPlace(const std::string& role) const;

    void Handle(const LinkPtr& link, const Frame& frame);
    void LinkClosed(const LinkPtr& link);

private:
    friend class Table;
    struct Chair {
        int64_t table;
        int seat;
    };
    void Enter(const LinkPtr& link, const Frame& ask);
    Table* FindTable(int64_t id) const;
    Table* FindTable(const LinkPtr& link, int& seat) const;

    Host& mHost;
    Players& mPlayers;
    uint64_t mSeed;
    int64_t mLastId = 1;  // which stands for a new one
    std::map<int, Game> mGames;
    std::map<int64_t, std::unique_ptr<Table>> mTables;
};

}  // namespace cr::standin
