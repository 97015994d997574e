#include <algorithm>
#include <ctime>
#include <tuple>

#include "standin/kept.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

/// Each new level brings gold, and every tenth an hour of private tables: as clients announce it, once the player has
/// left the table.
class Levels : public LobbyService {
public:
    using LobbyService::LobbyService;
    ~Levels() override {
        for (auto& [role, timer] : mWaiting) mLobby.GetHost().Cancel(timer);
    }

    void Prepare(const std::string& role) override {
        const auto player = mLobby.GetPlayers().Find(role);
        if (player && !mLast.Get(role)) mLast.Set(role, GetLevel(player->exp()));
    }
    void Welcome(const std::string& role) override { Reward(role); }  // who was gone by then
    void OnPlayed(const std::string& role, const LobbyServer::Played&) override { Wait(role); }

private:
    void Wait(const std::string& role) {
        auto& timer = mWaiting[role];
        mLobby.GetHost().Cancel(timer);
        timer = mLobby.GetHost().After(1, [this, role] { Reward(role); });
    }
    void Reward(const std::string& role) {
        constexpr int kGold = 500, kHour = 60 * 60;
        Players& players = mLobby.GetPlayers();
        auto player = players.Find(role);
        const int last = mLast.Get(role), level = player ? GetLevel(player->exp()) : 0;
        if (level <= last) return;
        if (mLobby.GetTables().FindPlace(role)) return Wait(role);
        int64_t gold = 0;
        for (int next = last + 1; next <= level; ++next) {
            gold += kGold * next;
            if (next % 10 == 0)
                player->set_room_time(std::max<int>(player->room_time(), static_cast<int>(std::time(nullptr))) + kHour);
        }
        mLast.Set(role, level);
        players.Save(*player);
        std::ignore = players.Pay(role, gold);  // what comes in always fits
    }
    Kept<int> mLast{mLobby, "level"};
    std::map<std::string, uint64_t> mWaiting;  ///< timers, by role
};

const AddLobbyService<Levels> kLevels;

}  // namespace
}  // namespace cr::standin
