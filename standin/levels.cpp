#include <algorithm>
#include <ctime>
#include <tuple>

#include "standin/kept.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

/// Each new level brings gold, and every tenth an hour of private tables: as clients announce it.
class Levels : public LobbyService {
public:
    using LobbyService::LobbyService;

    void Prepare(const std::string& role) override {
        const auto player = mLobby.GetPlayers().Find(role);
        if (player && !mLast.Get(role)) mLast.Set(role, GetLevel(player->exp()));
    }
    void OnPlayed(const std::string& role, const LobbyServer::Played&) override {
        constexpr int kGold = 500, kHour = 60 * 60;
        Players& players = mLobby.GetPlayers();
        auto player = players.Find(role);
        if (!player) return;
        const int level = GetLevel(player->exp());
        int64_t gold = 0;
        for (int next = mLast.Get(role) + 1; next <= level; ++next) {
            gold += kGold * next;
            if (next % 10 == 0)
                player->set_room_time(std::max<int>(player->room_time(), static_cast<int>(std::time(nullptr))) + kHour);
        }
        if (!gold) return;
        mLast.Set(role, level);
        players.Save(*player);
        std::ignore = players.Pay(role, gold);  // what comes in always fits
    }

private:
    static int GetLevel(int64_t exp) {
        int level = 1;
        while (level < 200 && exp >= 10LL * (level + 1) * (level + 2) - 20) ++level;
        return level;
    }
    Kept<int> mLast{mLobby, "level"};
};

const AddLobbyService<Levels> kLevels;

}  // namespace
}  // namespace cr::standin
