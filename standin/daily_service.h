#pragma once
#include <set>

#include "standin/lobby_service.h"

namespace cr::standin {

/// A service that gives something each day. Days begin at midnight UTC by the host's clock, also for who is here then.
class DailyService : public LobbyService {
public:
    /// The name is unique: what was the player's last day is kept under it.
    DailyService(LobbyServer& lobby, const char* name) : LobbyService(lobby), mDay(lobby, name) { Wait(); }
    ~DailyService() override { mLobby.GetHost().Cancel(mMidnight); }

    void Prepare(const std::string& role) override { Turn(role); }
    void Welcome(const std::string& role) override { mHere.insert(role); }
    void Farewell(const std::string& role) override { mHere.erase(role); }

protected:
    virtual void BeginDay(const std::string& role) = 0;
    virtual void TellDay(const std::string& role) = 0;  ///< it has begun while they were here

    int64_t GetSeconds() const { return mLobby.GetHost().GetDate(); }  ///< since 1970
    int GetSecondsLeft() const { return static_cast<int>(kDay - GetSeconds() % kDay); }

private:
    static constexpr int64_t kDay = 24 * 60 * 60;
    void Turn(const std::string& role) {
        const int64_t today = GetSeconds() / kDay;
        if (mDay.Get(role) == today) return;
        mDay.Set(role, today);
        BeginDay(role);
    }
    void Wait() {
        mMidnight = mLobby.GetHost().After(GetSecondsLeft(), [this] {
            Wait();
            for (const std::string& role : std::set(mHere)) {
                Turn(role);
                TellDay(role);
            }
        });
    }

    Kept<int64_t> mDay;
    std::set<std::string> mHere;
    uint64_t mMidnight = 0;
};

}  // namespace cr::standin
