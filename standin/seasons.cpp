/*
 * Runs monthly seasons: a ladder of points, a box of gold for each tier, and prizes for the best
 * when the month is over. OnPlayed turns a finished round into points through AddSeasonPoints,
 * which moves the player on the ladder and marks boxes as ready; OpenBox pays them out. The first
 * BeginDay in a new month fixes the prizes of the old ranking for everyone. Each player's own
 * BeginDay then mails what is left and resets the season, so the ranking must be closed before any
 * score is cleared.
 */
#include "standin/seasons.h"

#include <algorithm>
#include <ctime>

#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "standin/daily_service.h"
#include "standin/mailbox.h"

namespace cr::standin {
namespace {

using enum eMsgId;

constexpr int kTiers = 4, kStars = 5, kRows = kTiers * kStars;
constexpr int kBoxGold = 5000;

/// The points at which a row of the ladder ends, as clients know them.
int GetEnd(int row) {
    // Each row of tier 0 is 100 points long, of tier 1 200, and so on. Row 4 ends at 500, row 5 at
    // 700, row 9 at 1500.
    int points = 0;
    for (int i = 0; i <= row; ++i) points += 100 * (i / kStars + 1);
    return points;
}

// Zero means that the tier was not reached yet. A value of 10, binary 001 010, says that box 0 is
// opened and box 1 is ready.
enum { kReady = 1, kOpened = 2 };  // three bits a box

/// What a place in the ranking is worth when the season ends, as clients show it beside each.
struct Prize {
    int gold = 0, gems = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Prize, gold, gems)
};
// Places count from 1: the first gets 3,000,000 gold and 300 gems, the third 1,000,000 and 100.
// Below place 100 there is nothing.
Prize GetPrize(int place) {
    if (place <= 3) return {(4 - place) * 1'000'000, (4 - place) * 100};
    if (place <= 10) return {500'000, 50};
    if (place <= 50) return {200'000, 0};
    return {place <= 100 ? 100'000 : 0, 0};
}

// Sends a single flag for all boxes, true if at least one is ready. An unknown player gets false.
void TellBoxes(LobbyServer& lobby, const std::string& role) {
    const auto player = lobby.GetPlayers().Find(role);
    gin::role::BigRewardStatus news;
    bool isReady = false;
    for (int i = 0; player && i < kTiers; ++i)
        isReady |= (player->annexs().seasonreward().boxreward() >> 3 * i & 7) == kReady;
    news.set_updatestatus(isReady);
    lobby.Send(role, CMD_S2C_ROLE_NOTIFY_SEASON_BOX_REWARD, news);
}

/// A month each. Rounds move players on the ladder, and each tier that they reach fills a box, once. What a season
/// leaves to its players comes by mail.
class Seasons : public DailyService {
public:
    explicit Seasons(LobbyServer& lobby) : DailyService(lobby, "season day") {
        On<gin::role::CommonRole, gin::role::GetSeasonData>(
            CMD_C2S_ROLE_GET_SEASON_DATA, CMD_S2C_ROLE_GET_SEASON_DATA, [this](auto& role, auto& ask, auto& answer) {
                answer.set_role(ask.role());
                const auto player = mLobby.GetCompany().Find(ask.role());
                if (!player) return eDone;  // the simple players of a table have no season
                *answer.mutable_seanson() = player->annexs().seanson();
                // Boxes are shown to their owner alone; whoever asks about another player gets
                // just the place on the ladder.
                if (ask.role() == role) *answer.mutable_seasonreward() = player->annexs().seasonreward();
                return eDone;
            });
        On<gin::role::SeasonRankDataC2S, gin::role::SeasonRankDataS2C>(
            CMD_C2S_ROLE_PULL_SEASON_TOP_RANK, CMD_S2C_ROLE_PULL_SEASON_TOP_RANK,
            [this](auto& role, auto&, auto& answer) { Rank(role, answer); });
        On<gin::common::SeasonNeedIndex, gin::common::SeasonGotStatus>(
            CMD_C2S_ROLE_GET_SEASON_BOX_REWARD, CMD_S2C_ROLE_GET_SEASON_BOX_REWARD,
            [this](auto& role, auto& ask, auto& answer) { OpenBox(role, ask.rewardindex(), answer); });
    }

    void Welcome(const std::string& role) override {
        // The base goes first, so that the notice tells the boxes as the base leaves them.
        DailyService::Welcome(role);
        TellBoxes(mLobby, role);
    }
    void OnPlayed(const std::string& role, const LobbyServer::Played& game) override {
        Prepare(role);  // a round may end in another month, while the link is gone
        // A loss takes a third of what a win brings, and the score stops at zero: 10 points and a
        // loss give 0, not -10.
        AddSeasonPoints(mLobby, role, game.hasWon ? 60 : -20);
    }

private:
    std::tm GetToday() const {
        const std::time_t now = GetSeconds();
        // Copies the result, because gmtime reuses one buffer and GetLastDay calls it again.
        return *std::gmtime(&now);
    }
    int GetNumber() const {
        const std::tm today = GetToday();
        // tm_year counts from 1900 and tm_mon from 0, so March 2027 gives (127 - 126) * 12 + 2 + 1
        // = 15. The lower limit of 1 keeps 0 free to mean that a player has had no season.
        return std::max(1, (today.tm_year - 126) * 12 + today.tm_mon + 1);  // the first was January 2026
    }
    static int GetLastDay(std::tm day) {
        day.tm_mon += 1;
        // Day 0 of the next month is the last day of this one once timegm has normalized it. This
        // works for December too, where month 12 becomes January of the next year.
        day.tm_mday = 0;
        const std::time_t last = timegm(&day);
        return std::gmtime(&last)->tm_mday;
    }

    void BeginDay(const std::string& role) override {
        const int number = GetNumber();
        // Must come before the reset below, which sets the score to 0 and would drop this player
        // from the old ranking.
        CloseRanking(number);
        auto player = mLobby.GetPlayers().Find(role);
        if (!player || player->annexs().seanson().seasonid() == number) return;
        mLobby.GetPlayers().Together([&] {
            // Reads the old season's number, dates and boxes, all of which are overwritten next.
            if (player->annexs().seanson().seasonid()) SendRest(*player);
            const std::tm today = GetToday();
            auto& season = *player->mutable_annexs()->mutable_seanson();
            season.set_seasonid(number);
            season.set_seasonlev(0);
            season.set_score(0);
            // Day before month: March 2026 gives "01/03 - 31/03/2026".
            season.set_timedescript(
                fmt::format("01/{0:02} - {1}/{0:02}/{2}", today.tm_mon + 1, GetLastDay(today), today.tm_year + 1900));
            // Replaces the bits of all boxes: the first is ready from the start, as everyone
            // begins in tier 0, and the others are empty again.
            player->mutable_annexs()->mutable_seasonreward()->set_boxreward(kReady);
            mLobby.GetPlayers().Save(*player);
            return true;
        });
    }
    void TellDay(const std::string& role) override {
        mLobby.TellPlayer(role);
        TellBoxes(mLobby, role);
    }

    /// Whoever comes first in a new month ends the last season for all. Each finds the prize on the next visit.
    void CloseRanking(int number) {
        const int last = mNumber.Get(kNobody);
        if (last == number) return;
        mLobby.GetPlayers().Together([&] {
            mNumber.Set(kNobody, number);
            // The stored number counts, not the month before: if nobody came in season 6, a first
            // visit in season 7 still closes season 5. Only when nothing is stored is the previous
            // month taken.
            const auto ranking = GetRanking(last ? last : number - 1);
            // Regulars keep their places but get no prize. With one of them in first place, the
            // player behind gets the prize for second.
            for (int i = 0; i < std::ssize(ranking); ++i)
                if (!Company::IsRegular(ranking[i].roleid())) mPrizes.Set(ranking[i].roleid(), GetPrize(i + 1));
            return true;
        });
    }
    /// The prize, and the boxes that were never opened.
    void SendRest(const Players::Info& player) {
        const auto& annex = player.annexs();
        const Prize prize = mPrizes.Get(player.roleid());
        // Cleared as soon as it is read, so that a prize goes into one letter only.
        mPrizes.Set(player.roleid(), {});
        // The text joins number and dates, as in "3#*01/03 - 31/03/2026".
        Letter letter{.kind = Letter::eSeason,
                      .gold = prize.gold,
                      .gems = prize.gems,
                      .more = fmt::format("{}#*{}", annex.seanson().seasonid(), annex.seanson().timedescript())};
        // Boxes that are ready but unopened are paid as gold: the second and third together add
        // 10,000 + 15,000. Opened or unreached ones add nothing.
        for (int i = 0; i < kTiers; ++i)
            if ((annex.seasonreward().boxreward() >> 3 * i & 7) == kReady) letter.gold += kBoxGold * (i + 1);
        // Testing the gold is enough, since GetPrize gives no gems without gold.
        if (letter.gold) mMail.Reward(player.roleid(), letter);
    }
    void OpenBox(const std::string& role, int index, gin::common::SeasonGotStatus& answer) {
        // Stands as the refusal for each early return below.
        answer.set_getstatus(false);
        answer.set_rewardindex(index);
        auto player = mLobby.GetPlayers().Find(role);
        if (!player || index < 0 || index >= kTiers) return;
        auto& boxes = *player->mutable_annexs()->mutable_seasonreward();
        if ((boxes.boxreward() >> 3 * index & 7) != kReady) return;
        // Clears the box's three bits before it writes the new state. With 9, boxes 0 and 1 ready,
        // opening box 1 gives (9 & ~56) | 16 = 17.
        boxes.set_boxreward((boxes.boxreward() & ~(7 << 3 * index)) | kOpened << 3 * index);
        // Saved as opened before the gold is paid, so that a repeated request finds nothing to
        // open.
        mLobby.GetPlayers().Save(*player);
        const int gold = kBoxGold * (index + 1);
        answer.set_getstatus(mLobby.GetPlayers().Pay(role, gold));
        answer.set_goldnum(gold);
        answer.set_rewardtype(0);
    }
    /// The best of a season first.
    std::vector<Players::Info> GetRanking(int number) const {
        auto all = mLobby.GetCompany().GetOthers("");
        auto score = [](const Players::Info& p) { return p.annexs().seanson().score(); };
        // A score of 0 is no place in the ranking. Players must belong to the season asked for,
        // while regulars count whatever season they carry.
        std::erase_if(all, [&](auto& p) {
            return !score(p) || (p.annexs().seanson().seasonid() != number && !Company::IsRegular(p.roleid()));
        });
        // Stable, so equal scores keep the order in which the company lists them.
        std::ranges::stable_sort(all, std::greater(), score);
        return all;
    }
    void Rank(const std::string& role, gin::role::SeasonRankDataS2C& answer) const {
        constexpr int kShown = 50;
        const auto all = GetRanking(GetNumber());
        // Zero stays for those who are not in the ranking.
        answer.set_myrank(0);
        for (int i = 0; i < std::ssize(all); ++i) {
            if (all[i].roleid() == role) answer.set_myrank(i + 1);
            // Goes on instead of stopping, since the asking player may stand further down: someone
            // in place 73 gets 73 as the rank, but only 50 rows.
            if (i >= kShown) continue;
            auto& row = *answer.add_allranklist();
            row.set_rankindex(i + 1);
            *row.mutable_headinfo() = all[i].headinfo();
            row.set_seasonlev(all[i].annexs().seanson().seasonlev());
            row.set_seasonscore(all[i].annexs().seanson().score());
        }
    }

    Kept<int> mNumber{mLobby, "season"};  ///< the running one, of the house
    // Waits here until the winner's next season begins, even if that is months later.
    Kept<Prize> mPrizes{mLobby, "season prize"};
    Mailbox mMail{mLobby};
};

const AddLobbyService<Seasons> kSeasons;

}  // namespace

int GetSeasonRow(int points) {
    // A row's end already belongs to the next row: 699 points are row 5, 700 are row 6. The last
    // row, 19, starts at 4600 and has no upper end.
    int row = 0;
    while (row < kRows - 1 && points >= GetEnd(row)) ++row;
    return row;
}

void AddSeasonPoints(LobbyServer& lobby, const std::string& role, int points) {
    auto player = lobby.GetPlayers().Find(role);
    if (!player) return;
    auto& season = *player->mutable_annexs()->mutable_seanson();
    gin::game::SeasonInfoUpdateData news;
    // The old place must be noted first, because season refers to the record that is changed
    // below.
    news.mutable_lastitem()->set_index(season.seasonlev());
    news.mutable_lastitem()->set_inttergralscore(season.score());
    season.set_score(std::max(0, season.score() + points));
    const int row = GetSeasonRow(season.score());
    season.set_seasonlev(row);
    news.mutable_nowitem()->set_index(row);
    news.mutable_nowitem()->set_inttergralscore(season.score());
    news.set_totalrewardsgold(0);
    auto& boxes = *player->mutable_annexs()->mutable_seasonreward();
    // Fills the boxes of all tiers up to the present one, but only where the bits are still 0, so
    // falling back and climbing again earns nothing twice. With box 0 opened (2), going from 480
    // to 540 points reaches row 5, tier 1, and gives 2 | 8 = 10.
    for (int i = 0; i <= row / kStars; ++i)
        if (!(boxes.boxreward() >> 3 * i & 7)) boxes.set_boxreward(boxes.boxreward() | kReady << 3 * i);
    // Saved before anything is told, as TellBoxes looks the player up again.
    lobby.GetPlayers().Save(*player);
    lobby.TellPlayer(role);
    lobby.Send(role, CMD_S2C_GAME_SEASON_INFO, news);
    TellBoxes(lobby, role);
}

}  // namespace cr::standin
