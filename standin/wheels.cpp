/*
 * Two daily wheels that keep each result on the server until it is collected. Fortune lets a
 * player spin once the day's tasks are done, stores the rows and tracks in the player's annexs
 * whether the spin is open, used or collected. LuckySpin draws its result when the day begins,
 * shows it on a later visit to the lobby and pays on request. In both, a command can set the next
 * result, which goes to the next player who gets one and is then used up.
 */
#include <algorithm>
#include <array>
#include <random>
#include <tuple>

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "standin/daily_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

// --- The wheel of fortune, as clients know it

constexpr int kOuter[] = {500, 1000, 2000, 800, 3000, 600, 5000, 1200, 10000, 700, 1500, 20000};
// eTimes multiplies the gold of the outer field, eTable adds hours of table time, and eAgain
// brings a second pair of rows.
enum eKind { eTimes = 1, eTable, eAgain };
constexpr struct {
    eKind kind;
    int number;
} kInner[] = {{eTimes, 2}, {eAgain, 1}, {eTimes, 3}, {eTable, 1}, {eTimes, 2}, {eAgain, 1}, {eTimes, 5}, {eTable, 1}};
// Rows are numbered through both rings: 1 to 12 lie outside and 13 to 20 inside, so their indexes
// are row - 1 and row - 13.
constexpr int kFirstInner = 13, kLevel = 3;
// Both halves are measured by the same three counters, so a spin takes the larger of each pair: 8
// rounds, 3 wins and 5000 gold.
constexpr int kTargets[] = {3, 2, 1000, 8, 3, 5000};  // rounds, wins, gold won: of the outer ring, then of the inner
// Two bits of the player's annexs. With neither set, the wheel has been spun and its result waits
// to be collected.
constexpr int kCanSpin = 4, kCollected = 8;

struct Wheel {
    std::vector<int> result;  ///< outer and inner row, once more after an extra spin
    std::array<int, 3> done{};
    bool isOld = false;  ///< the result is of an earlier day: today's spin comes when it is collected
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Wheel, result, done, isOld)

/// Open all day, for who has done its tasks.
class Fortune : public DailyService {
public:
    explicit Fortune(LobbyServer& lobby) : DailyService(lobby, "wheel") {
        On<gin::role::QueryRouletteInfo>(CMD_C2S_ROLE_QUERY_ROULETTE_INFO, [this](auto& role, auto&) { Tell(role); });
        On<gin::role::QueryRoulettelNum, gin::role::ReturnRoulettelNum>(
            CMD_C2S_ROLE_QUERY_ROULETTE_NUM, CMD_S2C_ROLE_RETURN_ROULETTE_NUM, [this](auto& role, auto&, auto& answer) {
                for (int row : Spin(role)) answer.add_roulette(row);
            });
        On<gin::role::QueryRewardRoulette, gin::role::ReturnRewardRoulette>(
            CMD_C2S_ROLE_QUERY_REWARD_ROULETTE, CMD_S2C_ROLE_RETURN_REWARD_ROULETTE,
            [this](auto& role, auto&, auto& answer) { answer.set_success(Collect(role)); });
        constexpr const char* kNextResult =
            "rows of the next result on the wheel of fortune, 1 to 12 and 13 to 20; two more after an extra spin";
        mLobby.GetCommands().Add("wheel OUTER INNER [OUTER INNER]", kNextResult, [this](auto& words) {
            // Whatever was set before is dropped, even if the new rows turn out to be no valid
            // result.
            mNext.clear();
            for (int row; words >> row;) mNext.push_back(row);
            if (IsResult(mNext)) return Commands::kDone;
            mNext.clear();
            return Commands::kNotUnderstood;
        });
    }
    void Welcome(const std::string& role) override {
        DailyService::Welcome(role);
        Open(role);
    }
    void OnPlayed(const std::string& role, const LobbyServer::Played& game) override {
        Wheel wheel = mWheel.Get(role);
        ++wheel.done[0];
        wheel.done[1] += game.hasWon;
        // Each game adds between 0 and 1,000,000, so that the 64-bit amount fits the counter. Lost
        // games add nothing.
        if (game.hasWon) wheel.done[2] += static_cast<int>(std::clamp<int64_t>(game.money, 0, 1'000'000));
        mWheel.Set(role, wheel);
    }

private:
    void BeginDay(const std::string& role) override {
        // An uncollected result is carried over with the counters at 0. kCanSpin isn't set until
        // Collect has paid it, so one day's spin can't replace another's unpaid result.
        if (IsOwed(role)) return mWheel.Set(role, {.result = mWheel.Get(role).result, .isOld = true});
        mWheel.Set(role, {});
        Mark(role, kCanSpin);
    }
    void TellDay(const std::string& role) override {
        mLobby.TellPlayer(role);
        Tell(role);
        Open(role);
    }
    void Tell(const std::string& role) {
        const Wheel wheel = mWheel.Get(role);
        gin::role::ReturnRouletteInfo news;
        for (int row : wheel.result) news.add_roulette(row);
        // Clients expect a value for each of the six targets, so the three counters are sent
        // twice.
        for (int i = 0; i < 6; ++i) news.add_task(wheel.done[i % 3]);
        news.set_success(true);
        mLobby.Send(role, CMD_S2C_ROLE_RETURN_ROULETTE_INFO, news);
    }
    bool IsOwed(const std::string& role) {
        const auto player = mLobby.GetPlayers().Find(role);
        // A result collected on its own day stays stored, so the kCollected bit has to tell it
        // from one still to be paid.
        return player && !mWheel.Get(role).result.empty() && !(player->annexs().reward() & kCollected);
    }
    void Open(const std::string& role) {
        gin::role::ActiveIsOpen news;
        auto& wheel = *news.add_activeinfo();
        wheel.set_type(1);
        wheel.set_time(GetSecondsLeft());
        mLobby.Send(role, CMD_S2C_ROLE_ACTIVE_IS_OPEN, news);
    }
    void Mark(const std::string& role, int state) {
        auto player = mLobby.GetPlayers().Find(role);
        if (!player) return;
        auto& annex = *player->mutable_annexs();
        // Replaces just these two bits: 13 marked with kCollected becomes 9, and the lowest bit
        // stays.
        annex.set_reward((annex.reward() & ~(kCanSpin | kCollected)) | state);
        mLobby.GetPlayers().Save(*player);
    }
    static bool IsResult(const std::vector<int>& rows) {
        auto isPair = [&](size_t i) {
            return rows[i] >= 1 && rows[i] < kFirstInner && rows[i + 1] >= kFirstInner && rows[i + 1] <= 20;
        };
        if (rows.size() < 2 || !isPair(0)) return false;
        // One pair is complete unless its inner row is eAgain; then exactly one more pair must
        // follow, and that one may not be eAgain. So {3, 14} is unfinished and {3, 14, 5, 15} is
        // valid.
        if (kInner[rows[1] - kFirstInner].kind != eAgain) return rows.size() == 2;
        return rows.size() == 4 && isPair(2) && kInner[rows[3] - kFirstInner].kind != eAgain;
    }
    /// The same one, however often they ask.
    std::vector<int> Spin(const std::string& role) {
        Wheel wheel = mWheel.Get(role);
        const auto player = mLobby.GetPlayers().Find(role);
        // A stored result comes back unchanged, also after it was collected, which keeps it to one
        // spin a day. Without a known player or the level, the rows returned are empty.
        if (!wheel.result.empty() || !player || GetLevel(player->exp()) < kLevel) return wheel.result;
        for (int i = 0; i < 6; ++i)
            if (wheel.done[i % 3] < kTargets[i]) return {};
        // Takes the rows set by command and empties them for the next player. If there are none,
        // the loop draws.
        wheel.result = std::exchange(mNext, {});
        while (!IsResult(wheel.result)) {
            // The larger, the rarer.
            static std::discrete_distribution<int> outer{9, 8, 6, 9, 4, 9, 2, 8, 1, 9, 7, .4};
            std::uniform_int_distribution<int> inner(kFirstInner, 20);
            // Four rows that are still no result end in a second eAgain, so the drawing starts
            // over.
            if (wheel.result.size() >= 4) wheel.result.clear();
            wheel.result.push_back(outer(mRandom) + 1);
            wheel.result.push_back(inner(mRandom));
        }
        // Stored before it is returned, so that a repeated request or a new log-in finds the same
        // rows.
        mWheel.Set(role, wheel);
        Mark(role, 0);
        mLobby.TellPlayer(role);
        return wheel.result;
    }
    bool Collect(const std::string& role) {
        if (!IsOwed(role)) return false;
        const Wheel wheel = mWheel.Get(role);
        int64_t gold = 0;
        int hours = 0;
        for (size_t i = 0; i + 1 < wheel.result.size(); i += 2) {
            const auto& inner = kInner[wheel.result[i + 1] - kFirstInner];
            // For {3, 14, 5, 15} this is 2000 once and 3000 three times, 11,000 in all. The
            // indexes hold because Spin stores nothing that IsResult refuses.
            gold += int64_t{kOuter[wheel.result[i] - 1]} * (inner.kind == eTimes ? inner.number : 1);
            if (inner.kind == eTable) hours += inner.number;
        }
        if (hours) mLobby.AddTableTime(role, hours * 60 * 60);
        // Drops the old rows but keeps what was played today, so that today's spin may be open at
        // once.
        if (wheel.isOld) mWheel.Set(role, {.done = wheel.done});
        // Marked before the payment: a second request then fails in IsOwed.
        Mark(role, wheel.isOld ? kCanSpin : kCollected);
        std::ignore = mLobby.GetPlayers().Pay(role, gold);
        mLobby.TellPlayer(role);
        return true;
    }

    Kept<Wheel> mWheel{mLobby, "wheel result"};
    std::vector<int> mNext;  ///< of whoever spins next
    std::mt19937 mRandom{std::random_device{}()};
};

// --- The lucky spin

constexpr int kGoldDisk = 31, kGemDisk = 51, kInnerDisk = 45;
// Positions sent to clients start at 1, so each table is read at position - 1.
constexpr int kGoldPrizes[] = {200, 500, 300, 1000, 400, 800, 250, 2000, 350, 600, 450, 5000};
constexpr int kGemPrizes[] = {1, 2, 1, 3, 1, 5, 1, 2, 1, 4, 1, 10};
constexpr int kTimes[] = {1, 2, 1, 3, 1, 2, 1, 5};

/// Once a day, for who has played before. What it brings is known before it turns.
class LuckySpin : public DailyService {
public:
    explicit LuckySpin(LobbyServer& lobby) : DailyService(lobby, "lucky spin day") {
        On<gin::common::EmptyMessage>(CMD_C2S_ROLE_LUCKY_SPIN_DATA, [this](auto& role, auto&) { Offer(role); });
        On<gin::common::EmptyMessage, gin::role::S2CRewardLuckySpin>(
            CMD_C2S_ROLE_REWARD_LUCKY_SPIN, CMD_S2C_ROLE_REWARD_LUCKT_SPIN, [this](auto& role, auto&, auto& answer) {
                const auto spin = mSpin.Get(role);
                // Position 0 means that there is nothing to collect, either because it was paid or
                // because none was drawn.
                answer.set_ret(spin.outerdiskhitpos() ? 0 : 1);
                if (answer.ret()) return;
                // Emptied before the payment, so the same spin can't be paid twice. Gold position
                // 4 with inner position 4 pays 1000 three times, 3000.
                mSpin.Set(role, {});
                const bool isGems = spin.outerdiskid() == kGemDisk;
                const int won = (isGems ? kGemPrizes : kGoldPrizes)[spin.outerdiskhitpos() - 1] *
                                kTimes[spin.innerdiskhitpos() - 1];
                answer.set_rewardnum(won);
                answer.set_rewardtype(isGems);
                std::ignore = mLobby.GetPlayers().Pay(role, isGems ? 0 : won, isGems ? won : 0);
            });
        constexpr const char* kNextSpin = "places of the next lucky spin, 1 to 12 and 1 to 8";
        mLobby.GetCommands().Add("spin OUTER INNER", kNextSpin, [this](auto& words) {
            int outer = 0, inner = 0;
            words >> outer >> inner;
            if (outer < 1 || outer > 12 || inner < 1 || inner > 8) return Commands::kNotUnderstood;
            mNext = {outer, inner};
            return Commands::kDone;
        });
    }
    void Welcome(const std::string& role) override {
        DailyService::Welcome(role);
        // Comes after the base class's call, so that a count set by TellDay during it would not
        // survive the log-in.
        mLobbies.erase(role);
    }

private:
    void BeginDay(const std::string& role) override {
        if (mSpin.Get(role).outerdiskhitpos()) return;  // its page may stand open: it pays what it shows
        gin::common::LuckySpinData spin;
        // One spin in four is for gems. The weights below make large prizes rare, and the drawn
        // index becomes a position by adding 1.
        spin.set_outerdiskid(std::uniform_int_distribution(1, 4)(mRandom) == 1 ? kGemDisk : kGoldDisk);
        spin.set_innerdiskid(kInnerDisk);
        static std::discrete_distribution<int> outer{9, 7, 9, 4, 8, 5, 9, 2, 9, 6, 8, .5},
            inner{9, 4, 9, 2, 9, 4, 9, 1};
        spin.set_outerdiskhitpos(outer(mRandom) + 1);
        spin.set_innerdiskhitpos(inner(mRandom) + 1);
        mSpin.Set(role, spin);
    }
    // Counts as a first visit, so a player who is online when the day changes gets the offer at
    // the next one.
    void TellDay(const std::string& role) override { mLobbies[role] = 1; }

    /// Once a log-in, and not over the first lobby.
    void Offer(const std::string& role) {
        // Just the second request since the log-in goes on, and it is used up even if one of the
        // checks below then stops the offer.
        if (++mLobbies[role] != 2) return;
        auto spin = mSpin.Get(role);
        const auto player = mLobby.GetPlayers().Find(role);
        if (IsQuiet() || !spin.outerdiskhitpos() || !player || player->win() + player->lost() < 1) return;
        if (mNext.first) {
            spin.set_outerdiskid(kGoldDisk);
            spin.set_outerdiskhitpos(mNext.first);
            spin.set_innerdiskhitpos(mNext.second);
            mNext = {};
            // Stored before it is sent, since the payment goes by the stored spin and must match
            // what the client shows. Positions set by command are for the gold disk.
            mSpin.Set(role, spin);
        }
        gin::role::S2CLuckySpinData news;
        *news.mutable_spindata() = spin;
        mLobby.Send(role, CMD_S2C_ROLE_LUCKY_SPIN_DATA, news);
    }

    Kept<gin::common::LuckySpinData> mSpin{mLobby, "lucky spin"};
    std::map<std::string, int> mLobbies;  ///< since the log-in
    // A first value of 0 means that no command is waiting, as places start at 1.
    std::pair<int, int> mNext;
    std::mt19937 mRandom{std::random_device{}()};
};

const AddLobbyService<Fortune> kFortune;
const AddLobbyService<LuckySpin> kLuckySpin;

}  // namespace
}  // namespace cr::standin
