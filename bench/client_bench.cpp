// What the real client costs without a graphics card: at rest in the lobby, then in a round with its results, and in
// hands of hold'em. All threads count. A frame may take 10 ms of processor time at rest, 12 at the table (median of
// seconds) and 60 in the busiest second; no frame may hold up the game thread for more than 50 ms. Other programs
// disturb all of these, least the most work of the game thread in one frame: where only the longest frame is too long,
// the machine was busy.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/robot_client.h"
#include "engine/testing.h"
#include "standin/stand_in.h"

namespace cr {
namespace {

namespace fs = std::filesystem;

std::string Built(const char* file) {
    return fs::read_symlink("/proc/self/exe").parent_path().parent_path() / file;
}

/// A player with a device and servers of his own.
class Player {
public:
    Player(const char* threads, bool inWindow) {
        const uint16_t port = mServers.Listen();
        std::vector<std::string> words{"XDG_DATA_HOME=" + mFolder.GetPath()};
        if (*threads) words.push_back(std::string("LP_NUM_THREADS=") + threads);
        for (const std::string& w :
             {Built("src/app/cardroom"), std::string("--robot"), std::string("--guest"), std::string("--packs"),
              Built("content/packaged"), std::string("--server"), fmt::format("127.0.0.1:{}", port)})
            words.push_back(w);
        if (inWindow) {
            words.insert(words.begin(), "SDL_VIDEODRIVER=x11");
            words.push_back("--window");
        }
        mClient = std::make_unique<RobotClient>(words);
    }
    std::string Do(const std::string& command) { return mClient->Do(command); }
    bool Sees(const char* path) {
        const std::string node = Do(std::string("tree ") + path), line = node.substr(0, node.find('\n'));
        return !line.starts_with("no: ") && line != "gone" && !line.ends_with(" (hidden)");
    }
    /// Picks, discards or declares, when it is his turn.
    void Play() {
        if (Sees("GinLock_tr") && Do("click GinLock_tr").empty()) return;
        const std::string hand = Do("tree CardPos_tr");
        size_t cards = 0;
        for (size_t at = 0; (at = hand.find(" Card @", at)) != hand.npos; ++at) ++cards;
        if (cards == 13) Do("click pileCard_tr");
        if (cards != 14 || !Do("press CardPos_tr/card#14").empty()) return;
        Do("drag Table_tr");
        Do("release");
    }
    /// Puts all chips in, when it is his turn at the hold'em table: that brings flames, many cards and several pots.
    void Dare() {
        if (!Sees("actions_tr/fold_tr")) return;
        if (Do("click actions_tr/add_tr/btnroot").empty()) {
            Do("click addCoinRoot_tr/AllInBtn_tr");
            Do("click confire_tr");
            return;
        }
        if (!Do("click actions_tr/allIn_tr/btnroot").empty()) Do("click actions_tr/call_tr/btnroot");
    }
    /// Between commands the client runs as ever.
    void Pass(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }
    void Deal() { mServers.Control("luck"); }

    void Forget() { Do("frame"); }
    void Look() {
        const std::string costs = Do("frame");
        auto read = [&](std::string_view name) {
            const size_t at = costs.find(name);
            return at == costs.npos ? 0 : std::atof(costs.c_str() + at + name.size());
        };
        if (costs.find("processor ") == costs.npos) return;
        mLongest = std::max(mLongest, read("longest "));
        mMostWork = std::max(mMostWork, read("most work "));
        mSeconds.push_back(read("processor "));
    }
    void Tell(benchmark::State& state) {
        if (mSeconds.empty()) return state.SkipWithError("the client does not answer");
        std::ranges::sort(mSeconds);
        state.counters["median_ms"] = mSeconds[mSeconds.size() / 2];
        state.counters["busiest_ms"] = mSeconds.back();
        state.counters["longest_ms"] = mLongest;
        state.counters["most_work_ms"] = mMostWork;
    }

private:
    TemporaryFolder mFolder;
    standin::StandIn mServers{{.content = Built("content/release"), .seed = 3}};
    std::unique_ptr<RobotClient> mClient;
    std::vector<double> mSeconds;  ///< processor time of a frame, each a mean over one
    double mLongest = 0, mMostWork = 0;
};

void Lobby(benchmark::State& state, const char* threads, bool inWindow) {
    for (auto _ : state) {
        Player p(threads, inWindow);
        p.Do("wait lobby_view_v2 60");
        p.Pass(4);
        p.Forget();
        for (int i = 0; i < 10; ++i) {
            p.Pass(1);
            p.Look();
        }
        p.Tell(state);
    }
}

/// From the choice of a stake to the end of the results.
void Round(benchmark::State& state, const char* threads, bool inWindow) {
    for (auto _ : state) {
        Player p(threads, inWindow);
        p.Do("wait lobby_view_v2 60");
        p.Pass(4);
        p.Deal();
        p.Forget();
        p.Do("click item_0");
        p.Do("wait skip_tr");  // no lesson
        p.Pass(1);
        p.Do("click skip_tr");
        p.Do("wait stake_0");
        p.Pass(1);
        p.Do("click stake_0");
        p.Do("wait game_view");
        int results = 0;
        for (int i = 0; i < 120 && results < 5; ++i) {
            const auto next = std::chrono::steady_clock::now() + std::chrono::seconds(1);
            if (results || p.Sees("jiesuan_view"))
                ++results;
            else
                p.Play();
            std::this_thread::sleep_until(next);
            p.Look();
        }
        if (!results) return state.SkipWithError("the round did not end");
        p.Tell(state);
    }
}

/// Hold'em, up to a hand that is shown.
void Holdem(benchmark::State& state, const char* threads, bool inWindow) {
    for (auto _ : state) {
        Player p(threads, inWindow);
        p.Do("wait lobby_view_v2 60");
        p.Pass(4);
        for (auto* word : {"press 1000 380", "drag 200 380 0.4", "release", "advance 1"})
            p.Do(word);  // it stands there
        p.Do("click lobbyItem_texas(Clone)");
        p.Do("wait stake_0");
        p.Pass(1);
        p.Do("click stake_0");
        p.Do("wait poker_view");
        p.Forget();
        int results = 0;
        for (int i = 0; i < 240 && results < 4; ++i) {
            const auto next = std::chrono::steady_clock::now() + std::chrono::seconds(1);
            p.Dare();
            results += p.Sees("SettleResult/group/settleCard0_tr");
            std::this_thread::sleep_until(next);
            p.Look();
        }
        if (!results) return state.SkipWithError("no hand was shown");
        p.Tell(state);
    }
}

const bool kMeasured = [] {
    for (auto [name, what] : {std::pair("Lobby", &Lobby), {"Round", Round}, {"Holdem", Holdem}}) {
        auto add = [name = name, what = what](const char* how, const char* threads, bool inWindow) {
            benchmark::RegisterBenchmark(fmt::format("{}/{}", name, how).c_str(), what, threads, inWindow)
                ->Iterations(1)
                ->UseRealTime()
                ->Unit(benchmark::kSecond);
        };
        add("as_it_comes", "", false);
        add("one_drawing_thread", "1", false);
        if (std::getenv("DISPLAY")) add("in_a_window", "", true);
    }
    return true;
}();

}  // namespace
}  // namespace cr
