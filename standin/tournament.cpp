#include <ctime>

#include "contracts/role_compete.pb.h"
#include "standin/kept.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// Begins anew every day, with as many chips for everybody.
class Tournament : public LobbyService {
public:
    using LobbyService::LobbyService;

    void Prepare(const std::string& role) override {
        constexpr int kChips = 10'000;
        const std::string today = std::to_string(std::time(nullptr) / kDay);
        const auto player = mLobby.GetPlayers().Find(role);
        if (player && mDay.Get(role) != today && mLobby.GetPlayers().Pay(role, 0, 0, kChips - player->prixscore()))
            mDay.Set(role, today);
    }
    void Welcome(const std::string& role) override {
        constexpr int kTournament = 100, kPlaying = 2;
        gin::role::PrixState state;
        state.set_gametype(kTournament);
        state.set_state(kPlaying);
        state.set_endsec((std::time(nullptr) / kDay + 1) * kDay);
        state.set_issigned(true);
        mLobby.Send(role, CMD_S2C_ROLE_PRIX_STATE, state);
    }

private:
    static constexpr int kDay = 24 * 60 * 60;
    Kept<std::string> mDay{mLobby, "tournament"};
};

const AddLobbyService<Tournament> kTournament;

}  // namespace
}  // namespace cr::standin
