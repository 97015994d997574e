#pragma once
#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <utility>

#include "engine/delegate.h"
#include "lobby/lobby_types.h"

namespace gin::role {
class MatchRsp;
}

namespace cr {

/// Where the player is. The road from a touched stake to a seat, and back to the lobby:
///     free        he is in the lobby, and touches a stake
///     asked       the lobby's server looks for a table, until it names one or refuses, however late
///     offered     the game's room is built around the seat that was named: by that answer, by a log-in, by a lesson
///     entering    the table's server is asked to let him in. What he does counts as done at the table
///     in          he plays
///     link lost   his seat is kept, and the same link tries again: he is in once more, or leaves
///     leaving     he has said goodbye, and his seat counts as kept until the table's server has answered. He sees the
///                 lobby meanwhile, or waits at the table where the game says so. Refused, he is in; else he is free
/// Who looks at the result of his last table is still in, and may ask for the next from there.
/// One function changes it, and refuses what cannot follow. Everybody else asks here, and remembers nothing.
class Visit {
public:
    static Visit& Get();  ///< of the one player; it outlives a log-out, as the last table's rules do

    enum eState { eFree, eAsked, eOffered, eEntering, eIn, eLinkLost, eLeaving };
    eState Where() const { return mState; }
    /// False, and told in the log: this cannot follow.
    bool Go(eState next);

    // --- Asking for a table

    bool IsAsking() const { return mState == eAsked; }
    bool IsWaiting() const;  ///< he is asking, and may not ask anew yet: a few seconds
    /// request: its number; an answer to an earlier one counts no more. False: he waits for that.
    bool Ask(uint32_t request);
    void StopAsking();  ///< he is where he was
    uint32_t GetRequest() const { return mRequest; }

    // --- The seat: its table's address, number and rules, as they were named last. None before

    using Seat = std::shared_ptr<gin::role::MatchRsp>;
    const Seat& GetSeat() const { return mSeat; }
    bool IsForGin() const { return mIsForGin; }  ///< whose server names seats in messages of its own
    void SetSeat(Seat seat, bool isForGin) { mSeat = std::move(seat), mIsForGin = isForGin; }
    void Offer(PlayMethodType game);  ///< this game's room is about to be built
    void Decline();                   ///< nobody has sat down there
    PlayMethodType GetGame() const { return mGame; }

    // --- The table, which is known by its connection

    void Sit(const void* table);
    bool SitsAt(const void* table) const { return table && mTable == table; }
    /// end: what belongs to the table goes, while he is leaving.
    void Rise(const void* table, const Action& end);
    bool IsAtTable() const { return mTable || (mState >= eOffered && mState != eLeaving); }

    bool mHasHeard = false;  ///< how the round stands, or that the next one begins. Else he sits without his cards

    // --- Seats that he does not want, until their servers know (lost_seat.h)

    /// False: it was on its way back before. It stays his when he sits down there again.
    bool GiveBack(int64_t seat);
    void EndGivingBack(int64_t seat);
    bool IsGivenBack(int64_t seat) const { return mLeft.contains(seat); }  ///< a log-in that names it leads nowhere
    bool IsLeaving() const { return !mLeft.empty(); }                      ///< a new request waits for that

    Action mNoSeat;  ///< until the next log-in, which somebody waits for: it names no seat

    void LogOut();

private:
    void Rest();

    eState mState = eFree;
    uint32_t mRequest = 0;
    double mAsked = 0;  ///< when
    Seat mSeat;
    bool mIsForGin = false;
    PlayMethodType mGame = PlayMethodType::Null;
    const void* mTable = nullptr;
    std::set<int64_t> mLeft;
};

}  // namespace cr
