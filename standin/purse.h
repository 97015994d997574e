#pragma once
#include <map>
#include <string>
#include <vector>

#include "standin/game.h"
#include "standin/seat.h"

namespace cr::standin {

using Shares = std::map<std::string, int64_t>;  ///< of a pot, by role

/// The money of one table: who pays what into the pot, and who gets what out of it, each sum once. It moves only
/// between players and the pot. What a player pays or wins is written into the account in the same moment, and what
/// lies in the pot beside it, so a table may end at any time: until PayWinners, everybody gets back what they have paid
/// in.
///
/// Most games play with all that the account has. Some seats have money of their own: simple players, who have no
/// account, and those who buy in (Game::buyIn). What they brought stays part of the account, but can't be spent
/// elsewhere. Clients are told by the table.
class Purse {
public:
    /// Of these seats, which stay where they are.
    Purse(Players& accounts, const Game& game, int64_t table, std::vector<Seat>& seats)
        : mAccounts(accounts), mGame(game), mTable(table), mSeats(seats) {}

    // --- What a seat has

    void Bring(Seat& seat, int64_t buyIn);  ///< the player has just sat down
    /// More from the account, until there is so much at the table, or nothing left. Whether any came.
    bool BuyIn(Seat& seat, int64_t upTo);
    void Hold(const Seat& seat, int64_t money);  ///< of the account: not to be spent elsewhere
    void LookAtAccount(Seat& seat);              ///< it may have changed beside the game
    /// The same, as soon as it has changed. Whether clients must hear of it: what the table itself pays, the game tells
    /// in its own way.
    bool FollowAccount(Seat& seat);

    // --- The pot

    int64_t Take(Seat& seat, int64_t money);              ///< a player who has less pays all. Returns what was paid
    bool PayOut(const std::string& role, int64_t money);  ///< of what they have paid in; also to one who has left
    int64_t KeepShare(int percent);                       ///< for the house
    void AddFromHouse(int64_t money);                     ///< where players win against it
    void PayWinners(const Shares& shares);                ///< it is decided who gets what; the house keeps the rest
    void Leave(const Seat& seat);                         ///< what this player has paid in belongs to the others
    void GiveBack();                                      ///< to each who has paid in

    int64_t GetPot() const { return mPot; }      ///< paid in and not paid out
    int64_t GetKept() const { return mKept; }    ///< the house's share so far
    int64_t GetMoved() const { return mMoved; }  ///< what players won here, less what they paid

private:
    bool HasOwnMoney(const Seat& seat) const { return seat.isSimple || (mGame.buyIn && !seat.isDone); }
    int64_t GetAll(const Seat& seat) const;
    void Set(Seat& seat, int64_t money);
    bool Pay(const std::string& role, int64_t money);
    bool PayAccount(const std::string& role, int64_t money);

    Players& mAccounts;
    const Game& mGame;
    const int64_t mTable;
    std::vector<Seat>& mSeats;
    int64_t mPot = 0, mKept = 0, mMoved = 0;
    bool mIsPaying = false;  // an account changes by this table's doing
};

}  // namespace cr::standin
