/*
 * Compares the level that follows from a player's experience with the last level kept for them,
 * and mails a reward for each step between. Prepare runs before Welcome at log-in, so Reward finds
 * a level to compare with.
 */
#include "standin/lobby_service.h"
#include "standin/mailbox.h"

namespace cr::standin {
namespace {

/// Each new level brings a letter with gold, and every tenth an hour of private tables: as clients announce it.
class Levels : public LobbyService {
public:
    using LobbyService::LobbyService;

    void Prepare(const std::string& role) override {
        const auto player = mLobby.GetPlayers().Find(role);
        // Zero means that no level is kept yet. Who arrives at level 7 starts from 7, with no
        // letters for the levels before.
        if (player && !mLast.Get(role)) mLast.Set(role, GetLevel(player->exp()));
    }
    void Welcome(const std::string& role) override { Reward(role); }
    void OnPlayed(const std::string& role, const LobbyServer::Played&) override { Reward(role); }

private:
    void Reward(const std::string& role) {
        constexpr int kGold = 500;  // times the level
        const auto player = mLobby.GetPlayers().Find(role);
        const int last = mLast.Get(role), level = player ? GetLevel(player->exp()) : 0;
        if (!last || level <= last) return;
        mLobby.GetPlayers().Together([&] {
            mLast.Set(role, level);
            // From 8 to 11 go three letters, with 4,500, 5,000 and 5,500 gold; the one for 10
            // brings the hour.
            for (int next = last + 1; next <= level; ++next)
                mMail.Reward(role, {.kind = Letter::eLevel,
                                    .gold = kGold * next,
                                    .hours = next % 10 == 0,
                                    .more = std::to_string(next)});
            return true;
        });
    }
    Kept<int> mLast{mLobby, "level"};
    Mailbox mMail{mLobby};
};

const AddLobbyService<Levels> kLevels;

}  // namespace
}  // namespace cr::standin
