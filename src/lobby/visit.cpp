/*
 * Moves the one player between lobby and table as a small state machine. Go checks a wanted state
 * against kNext before it changes mState. The other methods note the request, seat or table first
 * and then ask Go for the step. When something ends, Rest picks the state from what is left:
 * mTable, then mLeft.
 */
#include "lobby/visit.h"

#include <iterator>

#include "contracts/role_lobby.pb.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace cr {
namespace {

// Indexed by eState, as kNext is, so both must follow the order of that enumeration.
constexpr const char* kNames[] = {"free", "asked", "offered", "entering", "in", "link lost", "leaving"};

template <class... States>
constexpr unsigned Any(States... states) {
    // One bit a state: asked, offered and leaving are 1, 2 and 6, which gives 2 + 4 + 64 = 70.
    return ((1u << states) | ...);
}

/// By where he is: what may follow.
constexpr unsigned kNext[] = {
    Any(Visit::eAsked, Visit::eOffered, Visit::eLeaving),
    Any(Visit::eOffered, Visit::eFree, Visit::eIn, Visit::eLeaving),
    Any(Visit::eEntering, Visit::eFree, Visit::eIn, Visit::eLeaving),
    Any(Visit::eIn, Visit::eOffered, Visit::eLeaving),
    Any(Visit::eLinkLost, Visit::eAsked, Visit::eOffered, Visit::eLeaving),
    Any(Visit::eAsked, Visit::eIn, Visit::eOffered, Visit::eLeaving),
    Any(Visit::eFree, Visit::eAsked, Visit::eOffered, Visit::eIn),
};
static_assert(std::size(kNext) == std::size(kNames));

}  // namespace

Visit& Visit::Get() {
    static Visit visit;
    return visit;
}

bool Visit::Go(eState next) {
    // Staying put counts as success, so Ask can replace a request once the patience is over.
    if (next == mState) return true;
    if (!(kNext[mState] & Any(next))) {
        LogWarning("visit: {}, and {} cannot follow", kNames[mState], kNames[next]);
        return false;
    }
    LogInfo("visit: {}", kNames[next]);
    mState = next;
    return true;
}

bool Visit::IsWaiting() const {
    constexpr double kPatience = 5;  // as long as the waiting picture stands
    return IsAsking() && Engine::Get().GetRealTime() - mAsked < kPatience;
}

bool Visit::Ask(uint32_t request) {
    if (IsWaiting() || !Go(eAsked)) return false;
    mRequest = request;
    mAsked = Engine::Get().GetRealTime();
    return true;
}

void Visit::StopAsking() {
    if (IsAsking()) Rest();
}

void Visit::Offer(PlayMethodType game) {
    mGame = game;
    Go(eOffered);
}

void Visit::Decline() {
    if (mState == eOffered) Rest();
}

/// Nothing is on its way.
void Visit::Rest() {
    Go(mTable ? eIn : mLeft.empty() ? eFree : eLeaving);
}

void Visit::Sit(const void* table) {
    mTable = table;
    if (mSeat) mLeft.erase(mSeat->gameid());
    // Entering follows only from offered, so a player who is still free has to pass through it.
    Go(eOffered);
    Go(eEntering);
}

void Visit::Rise(const void* table, const Action& end) {
    if (!SitsAt(table)) return end();
    mTable = nullptr;
    if (mState != eOffered) Go(eLeaving);  // else the next table is there
    end();
    // The end action may have moved him on already; only one who is still leaving is settled here.
    if (mState == eLeaving) Rest();
}

bool Visit::GiveBack(int64_t seat) {
    const bool isNew = mLeft.insert(seat).second;
    if (mState == eFree) Rest();
    return isNew;
}

void Visit::EndGivingBack(int64_t seat) {
    mLeft.erase(seat);
    if (mState == eLeaving && !mTable) Rest();
}

void Visit::LogOut() {
    mLeft.clear();
    mNoSeat = {};
    if (IsAsking() || (mState == eLeaving && !mTable)) Rest();
}

}  // namespace cr
