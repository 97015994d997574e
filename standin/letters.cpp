/*
 * Takes ratings and bug reports from players, keeps their texts, and decides when a client should
 * ask for a rating. The question is a flag in the player's data, reckoned anew at log-in, after
 * each game and after a rating. Who has rated is not asked again.
 */
#include "contracts/role_lobby.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// What players write to the house. A rating is worth gold, once.
class Letters : public LobbyService {
public:
    explicit Letters(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::C2SStar, gin::common::EmptyMessage>(
            CMD_C2S_ROLE_STAR, CMD_S2C_ROLE_STAR, [this](auto& role, auto& rating, auto&) {
                constexpr int kReward = 5000;  // as clients announce it
                Players& players = mLobby.GetPlayers();
                auto player = players.Find(role);
                if (rating.star() < 1 || rating.star() > 5 || !player || mHasRated.Get(role)) return eNotAllowed;
                // Stored before AskForRating runs, because that reads it: in the other order the
                // player could still be asked.
                mHasRated.Set(role, true);
                AskForRating(role);
                Keep(role, fmt::format("{} stars. {}", rating.star(), rating.msg()));
                return players.Pay(role, kReward) ? eDone : eNotAllowed;
            });
        On<gin::role::ReportBug, gin::common::EmptyMessage>(
            CMD_C2S_ROLE_REPORT_BUG, CMD_S2C_ROLE_REPORT_BUG,
            [this](auto& role, auto& report, auto&) { Keep(role, report.text()); });
    }

    void Prepare(const std::string& role) override { AskForRating(role); }
    void OnPlayed(const std::string& role, const LobbyServer::Played&) override {
        if (AskForRating(role)) mLobby.TellPlayer(role);
    }

private:
    /// After every tenth round. False: as before.
    bool AskForRating(const std::string& role) {
        auto player = mLobby.GetPlayers().Find(role);
        if (!player) return false;
        const int rounds = player->win() + player->lost();
        const bool isDue = rounds && rounds % 10 == 0 && !mHasRated.Get(role) && !IsQuiet();
        // The flag is inverted: comment is true when there is nothing to ask. After round 10 isDue
        // is true, so a flag that is still true turns false and is saved; after round 11 it turns
        // back. A flag that is right already is not saved again.
        if (player->annexs().comment() == !isDue) return false;
        player->mutable_annexs()->set_comment(!isDue);
        mLobby.GetPlayers().Save(*player);
        return true;
    }
    void Keep(const std::string& role, const std::string& text) {
        constexpr size_t kMost = 20, kLongest = 4096;
        if (text.size() > kLongest) return;  // no client sends that
        auto letters = mLetters.Get(role);
        letters.push_back(text);
        // The 21st letter pushes out the oldest.
        if (letters.size() > kMost) letters.erase(letters.begin());
        mLetters.Set(role, letters);
    }
    Kept<std::vector<std::string>> mLetters{mLobby, "letters"};
    Kept<bool> mHasRated{mLobby, "has rated"};
};

const AddLobbyService<Letters> kLetters;

}  // namespace
}  // namespace cr::standin
