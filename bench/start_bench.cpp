#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <string>

/// From starting the program to the gallery's first picture. The yardstick is one second.
static void BM_Start(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../src/app/cardroom";
    for (auto _ : state) {
        int in[2], out[2];
        if (pipe(in) || pipe(out)) return state.SkipWithError("no pipe");
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, in[0], 0);
        posix_spawn_file_actions_adddup2(&files, out[1], 1);
        for (int f : {in[0], in[1], out[0], out[1]}) posix_spawn_file_actions_addclose(&files, f);
        const char* words[] = {program.c_str(), "--gallery", "--robot", nullptr};
        const auto start = Clock::now();
        pid_t child;
        const bool started = !posix_spawn(&child, program.c_str(), &files, nullptr, const_cast<char**>(words), environ);
        posix_spawn_file_actions_destroy(&files);
        close(in[0]);
        close(out[1]);
        // A picture that can be saved was drawn to its end. Saving it once more tells what only the saving took.
        constexpr std::string_view kCommands = "advance 0.03\nwait deal_btn\nshot /dev/null\nshot /dev/null\n";
        std::string answers;
        Clock::time_point done[4];
        if (started && write(in[1], kCommands.data(), kCommands.size()) > 0)
            for (auto& when : done) {
                char c = 0;
                while (c != '\n' && read(out[0], &c, 1) == 1) answers += c;
                when = Clock::now();
            }
        close(in[1]);
        close(out[0]);
        if (started) waitpid(child, nullptr, 0);
        if (answers != "ok\nok\nok\nok\n") return state.SkipWithError(("the client answered: " + answers).c_str());
        state.SetIterationTime(std::chrono::duration<double>(done[2] - start - (done[3] - done[2])).count());
    }
}
BENCHMARK(BM_Start)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);
