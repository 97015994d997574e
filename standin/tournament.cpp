/*
 * Runs tournaments in a circle of three timed phases and ranks the players who paid together with
 * 20 simulated entrants. Run sets a phase and its timer, EndPhase moves on when the time is up,
 * Finish fixes places and awards, and the next sign-up mails what nobody collected. The scores of
 * simulated entrants are computed anew at each request from the tournament's id and the time, with
 * only their games against players stored. Keep writes the tournament with the seconds left, from
 * which the constructor takes it up again.
 */
#include <algorithm>
#include <ctime>
#include <random>

#include "contracts/role_compete.pb.h"
#include "standin/lobby_service.h"
#include "standin/mailbox.h"

namespace cr::standin {

/// A player's part in the last tournament that they signed up for.
struct Entrant {
    int64_t cup = 0;
    // For a player, chips is the score after the last game that counted. In Cup::met the same
    // field is a difference that starts at 0 and may be negative.
    int chips = 0, won = 0, played = 0;
    int place = 0;  ///< at its end
    int award = 0;  ///< gold that waits to be collected
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Entrant, cup, chips, won, played, place, award)
};

struct Cup {
    int64_t id = 0;  ///< when its sign-up began
    // True by default, so that a tournament which was not stored before counts as over and the
    // constructor begins a sign-up.
    bool isOver = true;
    std::vector<std::string> entrants;
    // The key is the index that PlayFor takes. The chips here are added to the computed score.
    std::map<int, Entrant> met;  ///< what those who are played for have won and lost against players
    bool hasBegun = false;       ///< its sign-up is over
    double left = 0;             ///< seconds of that phase, when this was written
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Cup, id, isOver, entrants, met, hasBegun, left)
};

namespace {

using enum eMsgId;

constexpr int kGameType = 100;
// Who has fewer chips than kLeast is out: not ranked, not chosen as a rival, and, if simulated,
// plays no more rounds.
constexpr int kFee = 10, kChips = 10'000, kLeast = 5'000;  // as clients know them
// A simulated entrant plays one round in each kRound of the game phase. In its last kLastRounds
// MayPlay refuses new games.
constexpr int kRound = 45, kLastRounds = 180;              // seconds
constexpr const char* kNames[] = {"Zoya", "Kabir", "Lakshmi", "Omar",   "Priya", "Rohan",
                                  "Sana", "Tariq", "Uma",     "Vikram", "Yusuf", "Anita"};

/// The last place of each band, and its share of the pool in ten-thousandths.
struct Band {
    int last, share;
};
// The share goes to each place of the band, not to the band as a whole: places 4 to 10 get 300
// each. All 60 places together take 9990 of the 10,000.
constexpr Band kBands[] = {{1, 2500}, {2, 1500}, {3, 1000}, {10, 300}, {30, 80}, {60, 43}};

/// One tournament after the other: sign-up, play, awards. The regulars and some others take part, and play on while
/// the player does. One that somebody has paid for stands still while the servers are off.
class Tournament : public LobbyService {
public:
    explicit Tournament(LobbyServer& lobby) : LobbyService(lobby) {
        using namespace gin::role;
        On<PrixSignUpInfoC2S, PrixSignUpInfoS2C>(CMD_C2S_ROLE_PRIX_SIGNUP_INFO, CMD_S2C_ROLE_PRIX_SIGNUP_INFO,
                                                 [this](auto& role, auto&, auto& answer) {
                                                     answer.set_gametype(kGameType);
                                                     answer.set_signupnum(CountEntrants());
                                                     answer.set_poolgold(GetPool());
                                                     answer.set_issigned(IsIn(role));
                                                 });
        On<PrixSignUpC2S, PrixSignUpS2C>(CMD_C2S_ROLE_PRIX_SIGNUP, CMD_S2C_ROLE_PRIX_SIGNUP,
                                         [this](auto& role, auto&, auto& answer) {
                                             answer.set_gametype(kGameType);
                                             answer.set_result(SignUp(role));
                                         });
        On<PrixRankC2S, PrixRankS2C>(CMD_C2S_ROLE_PRIX_RANK, CMD_S2C_ROLE_PRIX_RANK,
                                     [this](auto& role, auto&, auto& answer) { Rank(role, answer); });
        On<PrixGetRewardC2S, PrixGetRewardS2C>(CMD_C2S_ROLE_PRIX_GET_REWARD, CMD_S2C_ROLE_PRIX_RET_REWARD,
                                               [this](auto& role, auto&, auto& answer) {
                                                   answer.set_gametype(kGameType);
                                                   answer.set_gold(Collect(role));
                                                   answer.set_result(answer.gold() ? 0 : 1);
                                                   return answer.gold() ? eDone : eNotAllowed;
                                               });
        mLobby.GetCommands().Add("tournament PHASE", "goes on to sign-up, game or award", [this](auto& words) {
            std::string name;
            words >> name;
            // The position in kPhases is used as the ePhase value, so the two must keep the same
            // order.
            const auto phase = std::ranges::find(kPhases, name, &Phase::name);
            if (phase == std::end(kPhases)) return Commands::kNotUnderstood;
            Begin(static_cast<ePhase>(phase - kPhases));
            return Commands::kDone;
        });
        // An empty Info says that there is no rival from here, for other games as well as outside
        // the game phase.
        mLobby.GetTables().mChooseRival = [this](const std::string& role, int gameType) {
            return gameType == kGameType && mPhase == eGame ? ChooseRival(role) : Players::Info();
        };
        // A tournament that is over goes through Begin as well, which mails the awards still
        // waiting in it. One without entrants isn't resumed but replaced by a new sign-up.
        mCup = mKeptCup.Get(kNobody);
        if (mCup.isOver || mCup.entrants.empty())
            Begin(eSignUp);
        else
            Run(mCup.hasBegun ? eGame : eSignUp, mCup.left);
    }
    ~Tournament() override {
        // Writes the seconds left as of now; the stored value is otherwise as old as the last
        // change. The timer and the hook are undone below since both hold this object.
        if (!mCup.entrants.empty()) Keep();
        mLobby.GetHost().Cancel(mTimer);
        mLobby.GetTables().mChooseRival = nullptr;
    }

    void Welcome(const std::string& role) override { TellState(role); }
    bool MayPlay(const std::string& role, int gameType) const override {
        // Signed-up players can start a game as long as more than 180 seconds remain, so that few
        // tables run past the end of the phase.
        return gameType != kGameType || (mPhase == eGame && IsIn(role) && GetRemaining() > kLastRounds);
    }
    void OnPlayed(const std::string& role, const LobbyServer::Played& game) override {
        if (game.gameType != kGameType || mPhase != eGame || !IsIn(role)) return;
        Entrant e = mEntrants.Get(role);
        // The score already includes the game just played, so its difference to e.chips is what
        // this game brought. The player must exist here.
        const int chips = mLobby.GetPlayers().Find(role)->prixscore();
        if (const auto rival = mRivals.find(role); rival != mRivals.end()) {
            // The rival gets the opposite: if the player goes from 10,000 to 10,300, the rival's
            // chips fall by 300 and its wins stay as they are. Erasing the entry frees the rival
            // for other players.
            Entrant& r = mCup.met[rival->second];
            ++r.played;
            r.won += !game.hasWon;
            r.chips -= chips - e.chips;
            mRivals.erase(rival);
        }
        ++e.played;
        e.won += game.hasWon;
        e.chips = chips;
        mEntrants.Set(role, e);
        Keep();
    }

private:
    // The order matters: the values index kPhases, and EndPhase adds 1 to reach the next phase.
    enum ePhase { eSignUp, eGame, eAward };  // clients count from 1
    struct Phase {
        std::string_view name;
        int seconds;
    };
    static constexpr Phase kPhases[] = {{"sign-up", 240}, {"game", 1500}, {"award", 240}};

    // Stops at 0, since the game phase can outlast mEnd while tables are still played.
    double GetRemaining() const { return std::max(mEnd - mLobby.GetHost().Now(), 0.); }

    void Keep() {
        mCup.hasBegun = mPhase != eSignUp;
        mCup.left = GetRemaining();
        mKeptCup.Set(kNobody, mCup);
    }

    void Begin(ePhase phase) {
        // Places and awards must be settled before anything is replaced. After an award phase this
        // does nothing, as the tournament is over by then.
        if (phase != eGame) Finish();
        if (phase == eSignUp) {
            // Mailed before mCup is replaced, because the letters go to its entrants and state
            // their number.
            for (auto& role : mCup.entrants) SendAward(role);
            mRivals.clear();
            // The id grows even if two sign-ups begin within a second: after 1000 comes at least
            // 1001. PlayFor draws from it, so each tournament gets rounds of its own. The fresh
            // Cup also empties met.
            mCup = {.id = std::max(mLobby.GetHost().GetDate(), mCup.id + 1), .isOver = false, .entrants = {}};
        }
        Run(phase, kPhases[phase].seconds);
    }

    void Run(ePhase phase, double seconds) {
        mPhase = phase;
        mEnd = mLobby.GetHost().Now() + seconds;
        // Keep reads mPhase and mEnd, so both are set first. The old timer is cancelled because a
        // command can change the phase before it fires.
        Keep();
        mLobby.GetHost().Cancel(mTimer);
        mTimer = mLobby.GetHost().After(seconds, [this] { EndPhase(); });
        for (auto& player : mLobby.GetCompany().GetOthers("")) TellState(player.roleid());
    }

    /// Tables that began in time are played to their end, and count.
    void EndPhase() {
        // Looks again each second until no table of this game is being played. MayPlay lets nobody
        // start a new game meanwhile, as no time remains.
        const auto isPlayed = [](const Table::Truth& t) { return t.game == kGameType && t.isPlaying; };
        if (mPhase == eGame && std::ranges::any_of(mLobby.GetTables().GetTruth(), isPlayed))
            mTimer = mLobby.GetHost().After(1, [this] { EndPhase(); });
        else
            Begin(mPhase == eAward ? eSignUp : static_cast<ePhase>(mPhase + 1));
    }

    /// Nobody's place changes any more, and each is worth something.
    void Finish() {
        // Keeps awards from being given twice, since Begin calls this for the award phase and
        // again for the sign-up after it.
        if (mCup.isOver) return;
        // PlayFor goes by the phase: set to eAward, it counts the full 1500 seconds, up to 33
        // rounds, so this must come before GetRanking.
        mPhase = eAward;  // others have played to the end, also when its time was cut short
        const auto ranking = GetRanking();
        for (size_t i = 0; i < ranking.size(); ++i) {
            // The first band whose last place is beyond the index: index 3, place 4, falls into
            // the band up to 10. From place 61 on there is none. Simulated entrants keep their
            // places but get no award.
            const auto band = std::ranges::find_if(kBands, [&](auto& b) { return static_cast<int>(i) < b.last; });
            if (band == std::end(kBands) || !IsIn(ranking[i].role())) continue;
            Entrant e = mEntrants.Get(ranking[i].role());
            e.place = static_cast<int>(i) + 1;
            // With one player among 21 entrants the pool is 105,000, and first place gets 26,250.
            // The product needs 64 bits: for first place it exceeds an int from 172 entrants on.
            e.award = static_cast<int>(int64_t{GetPool()} * band->share / 10'000);
            mEntrants.Set(ranking[i].role(), e);
        }
        mCup.isOver = true;
        Keep();
    }

    int Collect(const std::string& role) {
        Entrant e = mEntrants.Get(role);
        // The award is set to 0 in the stored entry together with the payment, so a second request
        // finds nothing, and neither does SendAward later.
        const int gold = std::exchange(e.award, 0);
        const bool isPaid = gold && mLobby.GetPlayers().Together([&] {
            mEntrants.Set(role, e);
            return mLobby.GetPlayers().Pay(role, gold);
        });
        return isPaid ? gold : 0;
    }

    /// Who forgot it finds it in the mail.
    void SendAward(const std::string& role) {
        Entrant e = mEntrants.Get(role);
        const int gold = std::exchange(e.award, 0);
        if (!gold) return;
        char day[16] = "";
        // The id of the tournament is the time when its sign-up began, which gives the date in the
        // letter. If it can't be converted, the date stays empty.
        const std::time_t begun = e.cup;
        if (const std::tm* t = std::localtime(&begun)) std::strftime(day, sizeof day, "%d/%m/%Y", t);
        mLobby.GetPlayers().Together([&] {
            mEntrants.Set(role, e);
            mMail.Reward(role, {.kind = Letter::eTournament,
                                .gold = gold,
                                .more = fmt::format("{}##{}##{}##{}##{}##{}", e.place, CountEntrants(), day, gold,
                                                    e.played, e.won)});
            return true;
        });
    }

    void TellState(const std::string& role) {
        gin::role::PrixState state;
        state.set_gametype(kGameType);
        state.set_state(mPhase + 1);
        state.set_endsec(mLobby.GetHost().GetDate() + static_cast<int64_t>(GetRemaining()));
        state.set_issigned(IsIn(role));
        // Outside the award phase the reward is left unset, even if the entry still holds one.
        if (const int award = mPhase == eAward ? mEntrants.Get(role).award : 0) {
            state.mutable_reward()->set_rewardtype(0);
            state.mutable_reward()->set_rewardnum(award);
        }
        mLobby.Send(role, CMD_S2C_ROLE_PRIX_STATE, state);
    }

    // --- Who takes part

    bool IsIn(const std::string& role) const { return std::ranges::count(mCup.entrants, role) > 0; }

    int SignUp(const std::string& role) {
        // Asked before the phase, so that an entrant hears of being signed up at any time, not
        // that sign-up is closed.
        if (IsIn(role)) return eSignedUp;
        if (mPhase != eSignUp) return eSignUpClosed;
        const auto player = mLobby.GetPlayers().Find(role);
        // The fee is paid in gems, and the same call brings the score to 10,000, whatever was left
        // from before: a score of 7,500 gets 2,500 more.
        if (!player || !mLobby.GetPlayers().Pay(role, 0, -kFee, kChips - player->prixscore())) return eTooPoor;
        // Replaces the whole entry of an earlier tournament. Its award is already in the mail,
        // sent when this sign-up began.
        mEntrants.Set(role, {.cup = mCup.id, .chips = kChips});
        mCup.entrants.push_back(role);
        Keep();
        TellState(role);
        return 0;
    }

    /// One of the others who are still in it. What they win and lose against players is theirs.
    Players::Info ChooseRival(const std::string& role) {
        std::vector<int> all;
        for (int i = 0; i < CountSimple(); ++i) {
            // A simulated entrant sits with one player at a time. An entry in mRivals lasts until
            // that player's game is counted, another rival is chosen or a new sign-up begins.
            const bool isPlaying = std::ranges::any_of(mRivals, [i](auto& r) { return r.second == i; });
            if (!isPlaying && PlayFor(i).scores() >= kLeast) all.push_back(i);
        }
        Players::Info info;
        if (all.empty()) return info;
        // The clock's whole seconds choose among those who are free.
        const int i = all[static_cast<size_t>(mLobby.GetHost().Now()) % all.size()];
        const auto record = PlayFor(i);
        mRivals[role] = i;
        info.set_roleid(record.role());
        info.mutable_headinfo()->set_name(record.name());
        info.mutable_headinfo()->set_icon(record.icon());
        info.mutable_headinfo()->set_avator("");
        info.set_gold(record.scores());
        info.set_prixscore(record.scores());
        return info;
    }

    static int CountSimple() { return static_cast<int>(std::size(kNames)) + 8; }
    int CountEntrants() const { return CountSimple() + static_cast<int>(mCup.entrants.size()); }
    // Simulated entrants count too, so the pool is at least 100,000.
    int GetPool() const { return 5'000 * CountEntrants(); }

    /// Those who are played for: their rounds follow from the tournament and the time.
    gin::role::PrixRankRecord PlayFor(int i) const {
        const auto& regulars = mLobby.GetCompany().GetRegulars();
        gin::role::PrixRankRecord r;
        r.set_role(fmt::format("cup.{}", i));
        r.set_icon(i % Players::kHeads);
        r.set_avator("");
        if (i < std::ssize(regulars)) {
            r.set_role(regulars[i].roleid());
            r.set_name(regulars[i].headinfo().name());
            r.set_icon(regulars[i].headinfo().icon());
        } else {
            // Names follow after the regulars. With 20 simulated entrants this needs at least
            // eight regulars: index 19 then takes the last of the twelve names.
            r.set_name(kNames[i - std::ssize(regulars)]);
        }
        r.set_lv(3 + i * 7 % 23);
        // The same seed gives the same rounds at each call, also after a restart; as time passes,
        // rounds are only added at the end. Any change to the order or number of draws would alter
        // scores already shown. The factor 100 keeps the seeds of different tournaments apart, as
        // i stays below 20.
        std::mt19937_64 random(static_cast<uint64_t>(mCup.id * 100 + i));
        const double played = mPhase == eSignUp  ? 0
                              : mPhase == eAward ? kPhases[eGame].seconds
                                                 : kPhases[eGame].seconds - GetRemaining();
        int chips = kChips, won = 0, rounds = 0;
        // After 900 seconds of play this makes 20 rounds, or fewer if the chips fall below kLeast
        // first.
        for (; rounds < static_cast<int>(played) / kRound && chips >= kLeast; ++rounds) {
            // The chance to win is 42, 46, 50, 54 or 58 percent, depending on i. A round moves 100
            // to 690 chips, in steps of 10.
            const bool wins = random() % 100 < 42 + static_cast<unsigned>(i) % 5 * 4;
            const int points = 10 * (10 + static_cast<int>(random() % 60));
            chips += wins ? points : -points;
            won += wins;
        }
        const auto met = mCup.met.find(i);
        const Entrant more = met == mCup.met.end() ? Entrant() : met->second;
        // Games against players are added after the loop, so they don't change how many rounds are
        // simulated, but they can push the score below kLeast.
        r.set_scores(chips + more.chips);
        r.set_wintimes(won + more.won);
        r.set_totaltimes(rounds + more.played);
        return r;
    }

    /// The best first. Who has lost too much has no place.
    std::vector<gin::role::PrixRankRecord> GetRanking() const {
        std::vector<gin::role::PrixRankRecord> all;
        for (auto& role : mCup.entrants)
            if (auto record = GetRecord(role)) all.push_back(*record);
        for (int i = 0; i < CountSimple(); ++i) all.push_back(PlayFor(i));
        std::erase_if(all, [](auto& r) { return r.scores() < kLeast; });
        // Equal scores keep the order in which they were added: players before simulated entrants,
        // and earlier sign-ups first. Ranks are given last, without gaps for those removed.
        std::ranges::stable_sort(all, std::greater(), &gin::role::PrixRankRecord::scores);
        for (size_t i = 0; i < all.size(); ++i) all[i].set_rankno(static_cast<int>(i) + 1);
        return all;
    }

    std::optional<gin::role::PrixRankRecord> GetRecord(const std::string& role) const {
        const auto player = mLobby.GetPlayers().Find(role);
        if (!player) return {};
        const Entrant e = mEntrants.Get(role);
        gin::role::PrixRankRecord r;
        r.set_role(role);
        r.set_name(player->headinfo().name());
        r.set_icon(player->headinfo().icon());
        r.set_avator(player->headinfo().avator());
        // Stays -1 for entrants with too few chips, whom Rank still shows their own record;
        // GetRanking overwrites it for the others.
        r.set_rankno(-1);
        r.set_scores(e.chips);
        r.set_wintimes(e.won);
        r.set_totaltimes(e.played);
        r.set_lv(GetLevel(player->exp()));
        return r;
    }

    void Rank(const std::string& role, gin::role::PrixRankS2C& answer) const {
        constexpr size_t kShown = 20;
        answer.set_gametype(kGameType);
        const auto all = GetRanking();
        for (size_t i = 0; i < std::min(all.size(), kShown); ++i) *answer.add_toprank() = all[i];
        if (!IsIn(role)) return;
        const auto own = std::ranges::find(all, role, &gin::role::PrixRankRecord::role);
        if (own != all.end())
            *answer.mutable_myrank() = *own;
        else if (const auto record = GetRecord(role))
            *answer.mutable_myrank() = *record;
    }

    Kept<Entrant> mEntrants{mLobby, "tournament entry"};
    Kept<Cup> mKeptCup{mLobby, "tournaments"};
    Mailbox mMail{mLobby};
    Cup mCup;
    // Not stored: after a restart a game still counts for the player, but not for the rival.
    std::map<std::string, int> mRivals;  ///< who sits with a player now
    ePhase mPhase = eSignUp;
    double mEnd = 0;  ///< of the phase, by the host's clock
    uint64_t mTimer = 0;
};

const AddLobbyService<Tournament> kTournament;

}  // namespace
}  // namespace cr::standin
