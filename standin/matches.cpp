/*
 * Runs betting on invented matches and a monthly club ranking of the winners. Make works out a
 * whole match, result included, from the second at which it begins, so just the bets, the number
 * of players on each side and the club records are stored. Bet takes the stake and sets a timer
 * through Wait; Settle pays by mail once the match is over, updates the club and sets the timer
 * for the next result. Whatever is shown before the end has to pass through Offer, which removes
 * the scores.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <ctime>
#include <random>

#include "contracts/game_betting.pb.h"
#include "contracts/role_compete.pb.h"
#include "standin/lobby_service.h"
#include "standin/mailbox.h"

namespace cr::standin {

/// One on a match. What others staked is kept once the match is over, so that the log never changes.
struct MatchBet {
    // The second at which the match begins, which also serves as its id.
    int64_t race = 0;
    int target = 0;  ///< 1 or 2, as clients count sides
    // Set by Settle, which skips such bets from then on, so that none is paid twice.
    bool isOver = false;
    std::array<int, 2> others{};  ///< how many players bet on each side, this one among them
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(MatchBet, race, target, isOver, others)
};

/// A player's place in the club.
struct ClubRecord {
    // The season is a number of months from GetSeason; a record from another season counts as
    // empty.
    int season = 0, gold = 0, won = 0, lost = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(ClubRecord, season, gold, won, lost)
};

namespace {

using enum eMsgId;
using Match = gin::game::WinningGoalsItem;

// A match begins every 80 seconds and lasts 180, so two or three run at once, and about 30 are
// open to bets.
constexpr int kEvery = 80, kLength = 180, kAhead = 2400;  // seconds
constexpr const char* kSports[] = {"SOCCER", "BASKETBALL", "E-SPORTS"};
constexpr const char* kCups[] = {"Harbour Cup", "Valley League", "Night Masters"};
// Rows go by sport, in the order of kSports and kCups; Make uses one index for the three.
constexpr const char* kTeams[][8] = {
    {"Harbour City", "Green Valley", "Old Town", "River Gate", "Red Hills", "North Fort", "Lake Side", "Palm Beach"},
    {"Tigers", "Falcons", "Comets", "Rhinos", "Monsoon", "Giants", "Cobras", "Skyline"},
    {"Team Ember", "Pixel Owls", "Zero Lag", "Night Shift", "Blue Lotus", "Iron Yak", "Quiet Storm", "Last Boss"}};
constexpr int kGoldStakes[] = {500, 1000, 5000}, kGems = 10;

/// As clients tell the player before: who wins shares nine tenths of what lies on the other side.
int GetPayout(const Match& m, int target, int stake) {
    // With 10 players on side 1, 20 on side 2 and a stake of 1000, 20000 lies on side 2. A winner
    // on side 1 gets 0.9 * 20000 / 10 + 1000 = 2800, own stake included. An empty other side
    // counts as one stake, and max avoids a division by zero.
    const bool isA = target == 1;
    const int lies = isA ? m.bbetamount() : m.abetamount(), winners = isA ? m.abettotal() : m.bbettotal();
    constexpr float kShare = 9.f / 10.f;
    // Other arithmetic than float could move the floor by one coin away from what clients show.
    return static_cast<int>(
        std::floor(kShare * static_cast<float>(lies ? lies : stake) / static_cast<float>(std::max(winners, 1)) +
                   static_cast<float>(stake)));
}

/// 0: a draw
int GetWinner(const Match& m) {
    // Scores and handicap are in tenths, and the handicap goes to side B. At 20 to 10 with 5
    // conceded, B has 15 and A wins; with 10 conceded it is a draw.
    const int b = m.bscore() + m.atoconcede();
    return m.ascore() == b ? 0 : m.ascore() > b ? 1 : 2;
}

int GetStake(const Match& m) {
    return m.currencycategory() ? m.singlebetgem() : m.singlebetgold();
}

/// Matches that begin every few minutes and are over soon. What they are and how they end follows from the time at
/// which they begin, so nothing but bets is kept.
class Matches : public LobbyService {
public:
    explicit Matches(LobbyServer& lobby) : LobbyService(lobby) {
        using namespace gin::game;
        On<WinningGoalsLabel, WinningGoalsData>(
            CMD_C2S_GET_WINNINGGOALS_DATA_BY_LABEL, CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL,
            [this](auto&, auto& ask, auto& answer) {
                const int64_t now = Now();
                // Starts with the next multiple of kEvery after now: at 1000 that is (12 + 1) * 80
                // = 1040. A match that has begun is no longer offered.
                for (int64_t race = (now / kEvery + 1) * kEvery; race < now + kAhead; race += kEvery) {
                    const Match m = Offer(race);
                    if (ask.label().empty() || ask.label() == m.label() || (ask.label() == "FEATURE" && m.isfeature()))
                        *answer.add_data() = m;
                }
            });
        On<WinningGoalsBetItem, WinningGoalsItem>(CMD_C2S_BET_WINNINGGOALS_BY_RACE_ID,
                                                  CMD_S2C_RET_BET_WINNINGGOALS_RESULT,
                                                  [this](auto& role, auto& ask, auto& answer) {
                                                      // The bet comes first, so that the match in the
                                                      // answer already counts this player. A refusal sends
                                                      // the match back as well.
                                                      const bool isDone = Bet(role, ask.raceid(), ask.bettarget());
                                                      answer = Offer(ask.raceid());
                                                      return isDone ? eDone : eBetsClosed;
                                                  });
        On<WinningGoalsBetRole, WinningGoalsBetData>(CMD_C2S_GET_BET_WINNINGGOALS_DATA_BY_ROLE,
                                                     CMD_S2C_RET_BET_WINNINGGOALS_DATA_BY_ROLE,
                                                     [this](auto& role, auto&, auto& answer) {
                                                         for (const MatchBet& bet : mBets.Get(role)) {
                                                             if (bet.isOver) continue;
                                                             auto& item = *answer.add_data();
                                                             item.set_roleid(role);
                                                             item.set_raceid(bet.race);
                                                             item.set_label(Make(bet.race).label());
                                                             item.set_bettarget(bet.target);
                                                         }
                                                         answer.set_unpublishedresultsnum(answer.data_size());
                                                     });
        On<WinningGoalsBetLogReq, WinningGoalsBetLogData>(
            CMD_C2S_GET_BET_LOG_WINNINGGOALS, CMD_S2C_RET_BET_LOG_WINNINGGOALS,
            [this](auto& role, auto& ask, auto& answer) { Tell(mBets.Get(role), ask, answer); });
        On<gin::common::EmptyMessage, gin::role::QuizRankS2C>(
            CMD_C2S_GET_QUIZ_RANK, CMD_S2C_RET_QUIZ_RANK,
            [this](auto& role, auto&, auto& answer) { Rank(role, answer); });
        mLobby.GetCommands().Add("matches", "all matches with bets of players end now", [this](auto&) {
            // Passing true skips the check of the time; the results are the ones the matches would
            // have had anyway.
            for (auto& player : mLobby.GetCompany().GetOthers("")) Settle(player.roleid(), true);
            return Commands::kDone;
        });
    }
    ~Matches() override {
        // The timers call back into this object, so none may outlive it.
        for (auto& [role, timer] : mWaiting) mLobby.GetHost().Cancel(timer);
    }

    // Bets are stored but timers are not. This pays what has ended meanwhile, and Settle sets the
    // timer again through Wait.
    void Prepare(const std::string& role) override { Settle(role, false); }
    void Welcome(const std::string& role) override {
        std::time_t now = Now();
        std::tm month = *std::gmtime(&now);
        month.tm_mday = 1;
        month.tm_hour = month.tm_min = month.tm_sec = 0;
        gin::role::QuizSeasonState season;
        season.set_state(1);
        season.set_starttime(timegm(&month));
        // In December this gives month 12, which timegm turns into January of the next year. One
        // second less is the end of the season, in UTC as in GetSeason.
        ++month.tm_mon;
        season.set_endtime(timegm(&month) - 1);
        mLobby.Send(role, CMD_S2C_QUIZ_RANK_STATE, season);
    }

private:
    using Bets = std::vector<MatchBet>;

    int64_t Now() const { return mLobby.GetHost().GetDate(); }

    Match Make(int64_t race) const {
        // The same seed gives the same draws, so a match can be built again at any time. The order
        // of the draws is part of the result: one added, removed or moved changes the matches on
        // which people have already bet.
        std::mt19937_64 random(static_cast<uint64_t>(race));
        auto below = [&](unsigned n) { return static_cast<int>(random() % n); };
        // Sports take turns: race 1040 is number 13, and 13 % 3 = 1 is basketball. abs keeps the
        // index in range for a negative race, which a client may ask for.
        const int sport = static_cast<int>(std::abs(race / kEvery) % 3), first = below(8);
        Match m;
        m.set_raceid(race);
        m.set_label(kSports[sport]);
        m.set_matchsystemdate(std::to_string(race));
        const std::time_t begins = race;
        char text[40] = "";
        if (const std::tm* t = std::localtime(&begins)) std::strftime(text, sizeof text, "%d/%m %H:%M", t);
        m.set_matchlocaldate(text);
        m.set_racecategory(kCups[sport]);
        m.set_teama(kTeams[sport][first]);
        // The step is 1 to 7 among 8 teams, so a team never meets itself: from 6 with a draw of 3
        // it goes to 10 % 8 = 2.
        m.set_teamb(kTeams[sport][(first + 1 + below(7)) % 8]);
        m.set_ateamemblemurl("");
        m.set_bteamemblemurl("");
        // In tenths and steps of a half: up to 9.5 points in basketball and 1.5 elsewhere. A half
        // rules out a draw.
        m.set_atoconcede(below(2) ? 5 * below(sport == 1 ? 20 : 4) : 0);
        m.set_btoconcede(0);
        const bool isForGems = below(4) == 0;
        m.set_currencycategory(isForGems);
        m.set_singlebetgold(kGoldStakes[below(3)]);
        m.set_singlebetgem(kGems);
        m.set_isfeature(below(3) == 0);
        m.set_datastate(1);
        m.set_aforbidbet(below(12) == 0);
        // At most one side is closed to bets.
        m.set_bforbidbet(!m.aforbidbet() && below(12) == 0);
        m.set_updated(std::to_string(race - kAhead));
        // Tenfold, to fit the handicap: 70 to 114 points in basketball, 0 to 4 elsewhere.
        auto score = [&] { return 10 * (sport == 1 ? 70 + below(45) : below(5)); };
        m.set_ascore(score());
        m.set_bscore(score());
        // Real players are looked up without a draw, so bets change the payout but never the
        // score.
        const auto found = mCounts.find(std::to_string(race));
        const auto players = found == mCounts.end() ? std::array{0, 0} : found->second;
        // Each side has 3 to 42 invented players, so neither is ever empty.
        const int a = 3 + below(40), b = 3 + below(40);
        // Has to follow the currency and the stakes, from which SetCounts works out the amounts.
        SetCounts(m, {a + players[0], b + players[1]});
        return m;
    }
    /// As players may see it before its end.
    Match Offer(int64_t race) const {
        // Make already knows the result, so a match that isn't over must reach clients through
        // here.
        Match m = Make(race);
        m.clear_ascore();
        m.clear_bscore();
        return m;
    }
    static void SetCounts(Match& m, std::array<int, 2> counts) {
        m.set_abettotal(counts[0]);
        m.set_bbettotal(counts[1]);
        // Everyone on a match stakes the same, so the amount is simply the number of players times
        // the stake.
        m.set_abetamount(counts[0] * GetStake(m));
        m.set_bbetamount(counts[1] * GetStake(m));
    }

    // --- Bets

    bool Bet(const std::string& role, int64_t race, int target) {
        constexpr size_t kMost = 500;
        const int64_t now = Now();
        // The race comes from the client: it must be a real start, still ahead and no further than
        // kAhead. The target is checked here because target - 1 is an index below.
        if (race % kEvery || race <= now || race > now + kAhead || (target != 1 && target != 2)) return false;
        const Match m = Make(race);
        Bets bets = mBets.Get(role);
        // One bet for each player and match, whichever side it is on.
        if ((target == 1 ? m.aforbidbet() : m.bforbidbet()) || std::ranges::count(bets, race, &MatchBet::race))
            return false;
        const int stake = GetStake(m);
        // Payment is the last thing that can refuse, so no stake is taken for a bet that is then
        // turned down.
        if (!mLobby.GetPlayers().Pay(role, m.currencycategory() ? 0 : -stake, m.currencycategory() ? -stake : 0))
            return false;
        // Newest first, the order in which Tell pages through them. Beyond 500 the oldest goes; no
        // more than about 33 can be on unfinished matches.
        bets.insert(bets.begin(), {.race = race, .target = target});
        if (bets.size() > kMost) bets.pop_back();
        mBets.Set(role, bets);
        // After a week a match falls back to its invented players alone. Settled bets don't mind,
        // as they carry their own counts in others.
        std::erase_if(mCounts, [&](auto& c) { return std::stoll(c.first) < now - 7 * 86'400; });
        ++mCounts[std::to_string(race)][target - 1];
        mKeptCounts.Set(kNobody, mCounts);
        Wait(role);
        return true;
    }

    /// For the next result.
    void Wait(const std::string& role) {
        // 0 stands for no open bet.
        int64_t next = 0;
        for (const MatchBet& bet : mBets.Get(role))
            if (!bet.isOver && (!next || bet.race < next)) next = bet.race;
        auto& timer = mWaiting[role];
        // One timer for each player: the old one goes before a new one is set, or both would fire.
        mLobby.GetHost().Cancel(timer);
        timer = 0;
        // For race 1040 at 1000 this waits 1040 + 180 - 1000 + 1 = 221 seconds. The extra second
        // makes sure that Settle finds the match over; one that is long over is settled after a
        // second.
        if (next)
            timer = mLobby.GetHost().After(static_cast<double>(std::max<int64_t>(next + kLength - Now(), 0)) + 1,
                                           [this, role] { Settle(role, false); });
    }

    /// What a bet brings comes by mail: most end when nobody looks at them.
    void Settle(const std::string& role, bool isAll) {
        // Works on a copy, which is stored further down together with the letters.
        Bets bets = mBets.Get(role);
        std::vector<Letter> letters;
        bool isNews = false;
        for (MatchBet& bet : bets) {
            if (bet.isOver || (!isAll && bet.race + kLength > Now())) continue;
            const Match m = Make(bet.race);
            const int winner = GetWinner(m), stake = GetStake(m);
            // A draw returns the stake, a win brings the payout, a loss nothing and no letter.
            const int paid = !winner ? stake : winner == bet.target ? GetPayout(m, bet.target, stake) : 0;
            if (paid) letters.push_back(Write(m, paid));
            bet.isOver = isNews = true;
            // Kept now, because the counts of the match are dropped after a week.
            bet.others = {m.abettotal(), m.bbettotal()};
            // The club counts matches for gold only, and no draws.
            if (winner && !m.currencycategory()) Count(role, winner == bet.target, paid);
        }
        // Bets marked as over and their letters belong in one step: apart, a stop between them
        // could pay twice or not at all. With no news nothing is written.
        const bool isKept = isNews && mLobby.GetPlayers().Together([&] {
            mBets.Set(role, bets);
            for (const Letter& letter : letters) mMail.Reward(role, letter);
            return true;
        });
        if (isKept) mLobby.Send(role, CMD_S2C_WINNINGGOALS_ENTER_RESULT, gin::common::EmptyMessage());
        // Needed even if nothing was settled, as this is how Prepare gets its timer.
        Wait(role);
    }
    static Letter Write(const Match& m, int paid) {
        const bool isForGems = m.currencycategory();
        // The text has teams, score and a flag parted by #*, such as "Tigers - Comets#*98 :
        // 101#*1"; the flag is 0 for a draw. Scores are divided by ten again, and the handicap
        // isn't mentioned.
        return {.kind = Letter::eMatch,
                .gold = isForGems ? 0 : paid,
                .gems = isForGems ? paid : 0,
                .more = fmt::format("{} - {}#*{} : {}#*{}", m.teama(), m.teamb(), m.ascore() / 10, m.bscore() / 10,
                                    GetWinner(m) ? 1 : 0)};
    }

    void Tell(const Bets& bets, const gin::game::WinningGoalsBetLogReq& ask,
              gin::game::WinningGoalsBetLogData& answer) const {
        constexpr int kPage = 20;
        // Page 2 begins at 20 and shows the matching bets 20 to 39. Pages below 1 count as the
        // first.
        const int first = (std::clamp(ask.pagenum(), 1, 1000) - 1) * kPage;
        int found = 0;
        for (const MatchBet& bet : bets) {
            // A bet that is still open shows no score.
            Match m = bet.isOver ? Make(bet.race) : Offer(bet.race);
            // The label asked for may name several sports in one string, so the match's label is
            // searched for within it.
            if (!ask.label().empty() && ask.label().find(m.label()) == std::string::npos) continue;
            if (found >= first && found < first + kPage) {
                if (bet.isOver) {
                    m.set_datastate(3);
                    SetCounts(m, bet.others);
                }
                auto& row = *answer.add_data();
                *row.mutable_race() = m;
                row.set_bettarget(bet.target);
                row.set_created("");
            }
            // Goes on counting past the page, since the answer also tells the total.
            ++found;
        }
        answer.set_pagenum(ask.pagenum());
        answer.set_perpagenum(kPage);
        answer.set_totalnum(found);
    }

    // --- The club: who wins most in a month

    int GetSeason() const {
        const std::time_t now = Now();
        const std::tm month = *std::gmtime(&now);
        // Months since 1900, so seasons follow each other across the new year: March 2025 is 125 *
        // 12 + 2 = 1502.
        return month.tm_year * 12 + month.tm_mon;
    }

    void Count(const std::string& role, bool hasWon, int gold) {
        ClubRecord r = mClub.Get(role);
        // The first result of a new month starts from zero; there is no separate reset.
        if (r.season != GetSeason()) r = {.season = GetSeason()};
        ++(hasWon ? r.won : r.lost);
        // What was paid, stake included, and 0 for a loss, so the sum never falls within a season.
        r.gold += gold;
        mClub.Set(role, r);
    }

    void Rank(const std::string& role, gin::role::QuizRankS2C& answer) const {
        constexpr int kShown = 50;
        std::vector<gin::role::QuizRecord> all;
        int i = 0;
        for (auto& player : mLobby.GetCompany().GetOthers("")) {
            ClubRecord r = mClub.Get(player.roleid());
            // Regulars get invented records by their order in the company: the first 61000 gold
            // with 24 won and 9 lost, the second 54700 with 22 and 10.
            if (Company::IsRegular(player.roleid())) r = {GetSeason(), 61'000 - 6'300 * i, 24 - 2 * i, 9 + i}, ++i;
            if (r.season != GetSeason()) continue;
            auto& row = all.emplace_back();
            row.set_role(player.roleid());
            row.set_name(player.headinfo().name());
            row.set_icon(player.headinfo().icon());
            row.set_avator(player.headinfo().avator());
            row.set_winmoney(r.gold);
            row.set_wintimes(r.won);
            row.set_losetimes(r.lost);
        }
        // Stable, so players with equal gold stay in the order of the company.
        std::ranges::stable_sort(all, std::greater(), &gin::role::QuizRecord::winmoney);
        for (size_t place = 0; place < all.size(); ++place) {
            all[place].set_rankno(static_cast<int>(place) + 1);
            if (answer.toprank_size() < kShown) *answer.add_toprank() = all[place];
            // The loop goes on past the 50 shown, so that a player further down still learns their
            // own rank. Without a result this season there is none.
            if (all[place].role() == role) *answer.mutable_myrank() = all[place];
        }
    }

    Kept<Bets> mBets{mLobby, "bets on matches"};
    using Counts = std::map<std::string, std::array<int, 2>>;  ///< of players on each side, by match
    Kept<Counts> mKeptCounts{mLobby, "bets of all"};
    // Read from mKeptCounts, which therefore has to be declared before it.
    Counts mCounts = mKeptCounts.Get(kNobody);
    Kept<ClubRecord> mClub{mLobby, "club"};
    Mailbox mMail{mLobby};
    std::map<std::string, uint64_t> mWaiting;  ///< timers, by role
};

const AddLobbyService<Matches> kMatches;

}  // namespace
}  // namespace cr::standin
