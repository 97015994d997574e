#include "lobby/visit.h"

#include <iterator>

#include "engine/log.h"

namespace cr {
namespace {

constexpr const char* kNames[] = {"free", "asked", "offered", "entering", "in", "link lost", "leaving"};

template <class... States>
constexpr unsigned Any(States... states) {
    return ((1u << states) | ...);
}

/// By where he is: what may follow.
constexpr unsigned kNext[] = {
    Any(Visit::eAsked, Visit::eOffered),
    Any(Visit::eOffered, Visit::eFree, Visit::eIn, Visit::eLeaving),
    Any(Visit::eEntering, Visit::eFree, Visit::eIn),
    Any(Visit::eIn, Visit::eOffered, Visit::eLeaving),
    Any(Visit::eLinkLost, Visit::eAsked, Visit::eOffered, Visit::eLeaving),
    Any(Visit::eAsked, Visit::eIn, Visit::eOffered, Visit::eLeaving),
    Any(Visit::eFree, Visit::eOffered),
};
static_assert(std::size(kNext) == std::size(kNames));

}  // namespace

Visit& Visit::Get() {
    static Visit visit;
    return visit;
}

bool Visit::Go(eState next) {
    if (next == mState) return true;
    if (!(kNext[mState] & Any(next))) {
        LogWarning("visit: {}, and {} cannot follow", kNames[mState], kNames[next]);
        return false;
    }
    LogInfo("visit: {}", kNames[next]);
    mState = next;
    return true;
}

bool Visit::Ask(uint32_t request) {
    if (IsAsking() || !Go(eAsked)) return false;
    mRequest = request;
    mUnwanted = 0;  // he may be given the very seat that is on its way back
    return true;
}

void Visit::StopAsking() {
    if (IsAsking()) Go(mTable ? eIn : eFree);
}

void Visit::Offer(PlayMethodType game) {
    mGame = game;
    Go(eOffered);
}

void Visit::Decline() {
    if (mState == eOffered) Go(mTable ? eIn : eFree);
}

void Visit::Sit(const void* table) {
    mTable = table;
    mGoodbye = eNone;
    Go(eOffered);
    Go(eEntering);
}

void Visit::Rise(const void* table, const Action& end) {
    if (!SitsAt(table)) return end();
    mTable = nullptr;
    if (mState != eOffered) Go(eLeaving);  // else the next table is there
    end();
    if (mState == eLeaving) Go(eFree);
}

void Visit::LogOut() {
    StopAsking();
    mNoSeat = {};
    mUnwanted = 0;
}

}  // namespace cr
