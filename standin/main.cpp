/*
 * Starts the servers as the command line asks, then either waits for a signal or runs a program
 * beside them and ends with its status. Signals are blocked before StandIn is made, so that its
 * threads inherit the mask and sigwait in the main thread receives them. Bad options end with 2, a
 * failed start with 1.
 */
#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <charconv>
#include <cstdio>
#include <optional>
#include <random>
#include <string_view>

#include "standin/stand_in.h"

using namespace cr::standin;

namespace {

constexpr const char* kUsage =
    "usage: standin [--port N] [--players FILE] [--content FOLDER] [--seed N] [-- PROGRAM [WORD…]]\n"
    "  --port     18090, or any free one when that is taken\n"
    "  --players  where accounts and money are kept; else they are forgotten at the end\n"
    "  --content  a published release\n"
    "  --seed     of the cards and the rivals; else one is drawn, and logged\n"
    "  PROGRAM    is started with --server HOST:PORT behind its words. The servers end with it, and it with them\n";

constexpr uint16_t kPort = 18090;

struct Options {
    StandIn::Settings settings;
    std::optional<uint64_t> seed;
    // 0 means that no port was asked for; only then may main fall back on a free one.
    uint16_t port = 0;
    char** program = nullptr;
};

template <class T>
bool ReadNumber(std::string_view text, T& number) {
    // The whole text must be a number that T can hold: "80x", an empty text and, for a port, 70000
    // all fail.
    auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    return fault == std::errc() && end == text.data() + text.size();
}

bool ReadOptions(int count, char** words, Options& o) {
    for (int i = 1; i < count; i += 2) {
        const std::string_view word = words[i];
        if (i + 1 == count) return false;
        const char* value = words[i + 1];
        if (word == "--") {
            o.program = words + i + 1;
            return true;
        }
        // The last condition is true for what is refused: a --port or --seed without a proper
        // number, or an unknown word.
        if (word == "--players")
            o.settings.players = value;
        else if (word == "--content")
            o.settings.content = value;
        else if (word == "--port" ? !ReadNumber(value, o.port)
                                  : word != "--seed" || !ReadNumber(value, o.seed.emplace()))
            return false;
    }
    return true;
}

/// However the servers are asked to end, they close their tables first: these signals wait until they are asked for.
/// Before there are threads.
sigset_t HoldSignals() {
    sigset_t held;
    sigemptyset(&held);
    // If SIGCHLD were still ignored, as a parent can leave it, the kernel would discard the
    // child's exit status, and the loop below would leave the signal out of the set.
    signal(SIGCHLD, SIG_DFL);
    for (int number : {SIGHUP, SIGINT, SIGTERM, SIGCHLD}) {
        struct sigaction now {};
        if (!sigaction(number, nullptr, &now) && now.sa_handler != SIG_IGN) sigaddset(&held, number);  // as by nohup
    }
    pthread_sigmask(SIG_BLOCK, &held, nullptr);
    return held;
}

int WaitForSignal(const sigset_t& held) {
    int number = 0;
    sigwait(&held, &number);
    return number;
}

/// The program's exit status, as a shell tells it.
int RunBeside(char** words, uint16_t port, const sigset_t& held) {
    std::vector<char*> all;
    for (; *words; ++words) all.push_back(*words);
    std::string option = "--server", address = fmt::format("127.0.0.1:{}", port);
    all.insert(all.end(), {option.data(), address.data(), nullptr});

    const pid_t parent = getpid(), child = fork();
    if (child < 0) {
        std::perror("standin");
        return 1;
    }
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        // If the parent died before prctl took effect, its death signal would never come.
        if (getppid() != parent) _exit(1);
        // The mask survives exec: without this the program would start with SIGTERM and SIGINT
        // blocked.
        sigprocmask(SIG_UNBLOCK, &held, nullptr);
        close_range(3, ~0u, 0);  // the servers' sockets
        execvp(all[0], all.data());
        std::perror(all[0]);
        _exit(127);
    }
    // The servers stay until the program has ended.
    int status = 0;
    // A blocked SIGCHLD stays pending, so a child that ends between waitpid and sigwait still
    // wakes the loop. Other held signals reach the child as SIGTERM.
    while (waitpid(child, &status, WNOHANG) == 0)
        if (WaitForSignal(held) != SIGCHLD) kill(child, SIGTERM);
    // A program killed by SIGTERM, number 15, gives 143.
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
}

}  // namespace

int main(int count, char** words) {
    Options options;
    if (!ReadOptions(count, words, options)) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    options.settings.seed = options.seed ? *options.seed : std::random_device()();
    const sigset_t held = HoldSignals();
    StandIn all(options.settings);
    if (!all.IsOk()) return 1;  // said why
    uint16_t port = all.Listen(options.port ? options.port : kPort);
    if (!port && !options.port) port = all.Listen();
    if (!port) {
        std::fprintf(stderr, "standin: port %d is taken\n", options.port);
        return 1;
    }
    if (!options.seed) std::fputs(fmt::format("standin: seed {}\n", options.settings.seed).c_str(), stderr);
    if (options.program) return RunBeside(options.program, port, held);
    std::printf("127.0.0.1:%d\n", port);
    std::fflush(stdout);
    WaitForSignal(held);
}
