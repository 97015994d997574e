#include <ctime>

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
        On<gin::role::TopTwentyFive, gin::role::TopTwentyFiveRsp>(
            CMD_C2S_ROLE_GET_TOP_TWENTY_FIVE, CMD_S2C_ROLE_RET_TOP_TWENTY_FIVE,
            [this](auto&, auto&, auto& answer) { Fill(answer, [](auto& p) { return p.gold(); }); });
        On<gin::role::GetTopToday, gin::role::RetTopToday>(
            CMD_C2S_ROLE_GET_TOP_TODAY, CMD_S2C_ROLE_RET_TOP_TODAY, [this](auto&, auto&, auto& answer) {
                constexpr int kDay = 86'400;
                Fill(answer, [](auto& p) { return p.winmax(); });
                answer.set_times(kDay - static_cast<int>(std::time(nullptr) % kDay));
            });
    }

private:
    template <class Answer, class F>
    void Fill(Answer& answer, F by) {
        constexpr int kTop = 25;
        auto all = mLobby.GetCompany().GetOthers("");
        std::ranges::stable_sort(all, std::greater(), by);
        for (auto& player : all) {
            if (answer.data_size() == kTop) break;
            auto& row = *answer.add_data();
            row.set_role(player.roleid());
            *row.mutable_headinfo() = player.headinfo();
            row.set_exp(static_cast<int32_t>(player.exp()));
            row.set_gold(by(player));
        }
    }
    static constexpr int kShown = 20;
};

const AddLobbyService<Rankings> kRankings;

}  // namespace
}  // namespace cr::standin
