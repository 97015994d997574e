#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "engine/robot_client.h"
#include "engine/testing.h"

namespace fs = std::filesystem;

static std::string Built(const char* file) {
    return fs::read_symlink("/proc/self/exe").parent_path().parent_path() / file;
}

/// From starting a program to the last command's answer. Giving that one again tells what only the answering took.
static void Measure(benchmark::State& state, const std::vector<std::string>& words, std::vector<const char*> commands) {
    using Clock = std::chrono::steady_clock;
    commands.push_back(commands.back());
    for (auto _ : state) {
        const auto start = Clock::now();
        cr::RobotClient client(words);
        Clock::time_point last;
        for (auto* c : commands) {
            last = Clock::now();
            if (auto fault = client.Do(c); !fault.empty()) return state.SkipWithError(fault.c_str());
        }
        state.SetIterationTime(std::chrono::duration<double>(last - start - (Clock::now() - last)).count());
    }
}

/// To the gallery's first picture. The yardstick is one second.
static void BM_Gallery(benchmark::State& state) {
    // A picture that can be saved was drawn to its end.
    Measure(state, {Built("src/app/cardroom"), "--gallery", "--robot"},
            {"advance 0.03", "wait deal_btn", "shot /dev/null"});
}
BENCHMARK(BM_Gallery)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);

/// To a player in the lobby, with servers, update check and log-in: once with an empty data folder, then as every day.
/// The yardstick is two seconds.
static void BM_Lobby(benchmark::State& state) {
    static cr::TemporaryFolder folder;
    Measure(state,
            {"XDG_DATA_HOME=" + folder.GetPath(), Built("standin/standin"), "--players", folder / "players.db",
             "--content", Built("content/release"), "--", Built("src/app/cardroom"), "--robot", "--guest", "--packs",
             Built("content/packaged")},
            {"wait lobby_view_v2"});
}
BENCHMARK(BM_Lobby)->Name("BM_FirstLobby")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
BENCHMARK(BM_Lobby)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);
