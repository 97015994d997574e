#include "contracts/role_compete.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// In tenths of a percent.
int WinRate(const Players::Info& p) {
    return p.win() + p.lost() ? static_cast<int>(int64_t{1000} * p.win() / (p.win() + p.lost())) : 0;
}

class Rankings : public LobbyService {
public:
    explicit Rankings(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::QueryRankData, gin::role::WinRateRankItem>(
            CMD_C2S_ROLE_QUERY_RANK_INFO, CMD_S2C_ROLE_QUERY_RANK_INFO, [this](auto&, auto& request, auto& answer) {
                auto all = mLobby.GetCompany().GetOthers("");
                std::erase_if(all, [](auto& p) { return !p.win(); });
                std::ranges::stable_sort(all, std::greater(), WinRate);
                answer.set_respgametype(request.qureygametype());
                for (auto& player : all) {
                    if (answer.winranklist_size() == kShown) break;
                    auto& row = *answer.add_winranklist();
                    row.set_rank(answer.winranklist_size());
                    row.set_headicon(player.headinfo().icon());
                    row.set_headavator(player.headinfo().avator());
                    row.set_playername(player.headinfo().name());
                    row.set_winrate(WinRate(player));
                    row.set_area(player.area());
                }
            });
        On<gin::role::PrixRankC2S, gin::role::PrixRankS2C>(
            CMD_C2S_ROLE_PRIX_RANK, CMD_S2C_ROLE_PRIX_RANK, [this](auto& role, auto& request, auto& answer) {
                auto all = mLobby.GetCompany().GetOthers("");
                std::erase_if(all, [](auto& p) { return !p.prixscore(); });
                std::ranges::stable_sort(all, std::greater(), &Players::Info::prixscore);
                answer.set_gametype(request.gametype());
                for (int i = 0; i < std::ssize(all); ++i) {
                    gin::role::PrixRankRecord row;
                    row.set_role(all[i].roleid());
                    row.set_name(all[i].headinfo().name());
                    row.set_icon(all[i].headinfo().icon());
                    row.set_avator(all[i].headinfo().avator());
                    row.set_rankno(i + 1);
                    row.set_scores(all[i].prixscore());
                    row.set_wintimes(all[i].win());
                    row.set_totaltimes(all[i].win() + all[i].lost());
                    if (i < kShown) *answer.add_toprank() = row;
                    if (row.role() == role) *answer.mutable_myrank() = row;
                }
            });
    }

private:
    static constexpr int kShown = 20;
};

const AddLobbyService<Rankings> kRankings;

}  // namespace
}  // namespace cr::standin
