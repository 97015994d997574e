/*
 * Answers three requests for rankings: by win rate in one game, by gold and by winmax. The players
 * are taken from the company afresh with each request. Win rates of regulars follow from a
 * formula, those of others from the rounds that OnPlayed adds to a stored record.
 */
#include <map>

#include "contracts/role_compete.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// Rounds of each game, by its number.
struct Record {
    // Keyed by the game number as text, so that each map becomes a plain JSON object; a field
    // absent from stored JSON is read as empty.
    std::map<std::string, int> won, lost;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Record, won, lost)
};

/// The regulars are at home in some games only, and not equally good at them.
int GetRegularRate(int regular, int game) {
    // Taste runs from 0 to 7, and below 3 the regular has no rate in this game. Regular 1 in game
    // 7 has (3 + 35 + 0) % 8 = 6, so 470 + 204 = 674, or 67.4 percent; regular 2 has 1 and gets 0.
    const int taste = (3 * regular + 5 * game + game / 8) % 8;
    return taste < 3 ? 0 : 470 + 34 * taste;
}

class Rankings : public LobbyService {
public:
    explicit Rankings(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::QueryRankData, gin::role::WinRateRankItem>(
            CMD_C2S_ROLE_QUERY_RANK_INFO, CMD_S2C_ROLE_QUERY_RANK_INFO, [this](auto&, auto& request, auto& answer) {
                std::vector<std::pair<int, Players::Info>> all;
                for (auto& player : mLobby.GetCompany().GetOthers(""))
                    if (const int rate = GetWinRate(player.roleid(), request.qureygametype()))
                        all.emplace_back(rate, player);
                // Only the rates are compared; equal ones keep the company's order.
                std::ranges::stable_sort(all, std::greater(), &std::pair<int, Players::Info>::first);
                answer.set_respgametype(request.qureygametype());
                for (auto& [rate, player] : all) {
                    if (answer.winranklist_size() == kShown) break;
                    auto& row = *answer.add_winranklist();
                    // The row is already added, so ranks count from 1.
                    row.set_rank(answer.winranklist_size());
                    row.set_headicon(player.headinfo().icon());
                    row.set_headavator(player.headinfo().avator());
                    row.set_playername(player.headinfo().name());
                    row.set_winrate(rate);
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
                // Seconds to the next full day: a date of 90,000 gives 86,400 - 3,600 = 82,800,
                // and the very start of a day gives 86,400.
                answer.set_times(kDay - static_cast<int>(mLobby.GetHost().GetDate() % kDay));
            });
    }

private:
    void OnPlayed(const std::string& role, const LobbyServer::Played& game) override {
        Record record = mRecords.Get(role);
        ++(game.hasWon ? record.won : record.lost)[std::to_string(game.gameType)];
        mRecords.Set(role, record);
    }

    /// In tenths of a percent.
    int GetWinRate(const std::string& role, int game) const {
        const auto& regulars = mLobby.GetCompany().GetRegulars();
        const auto regular = std::ranges::find(regulars, role, &Players::Info::roleid);
        if (regular != regulars.end()) return GetRegularRate(static_cast<int>(regular - regulars.begin()), game);
        Record record = mRecords.Get(role);
        const int won = record.won[std::to_string(game)], lost = record.lost[std::to_string(game)];
        // Without a win the rate is 0, which also avoids dividing by zero and keeps the player off
        // the list; 3 won and 1 lost give 750.
        return won ? 1000 * won / (won + lost) : 0;
    }

    // The figure that orders the list is also the one sent as gold, so the list of the day carries
    // winmax in that field.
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
    Kept<Record> mRecords{mLobby, "rounds"};
};

const AddLobbyService<Rankings> kRankings;

}  // namespace
}  // namespace cr::standin
