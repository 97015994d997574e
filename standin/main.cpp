#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <charconv>
#include <cstdio>
#include <string_view>

#include "standin/stand_in.h"

using namespace cr::standin;

namespace {

constexpr const char* kUsage =
    "usage: standin [--port N] [--players FILE] [--content FOLDER] [--seed N] [-- PROGRAM [WORD…]]\n"
    "  --port     18090, or any free one when that is taken\n"
    "  --players  where accounts and money are kept; else they are forgotten at the end\n"
    "  --content  a published release\n"
    "  --seed     of cards and other chances\n"
    "  PROGRAM    is started with --server HOST:PORT behind its words. The servers end with it, and it with them\n";

constexpr uint16_t kPort = 18090;

struct Options {
    StandIn::Settings settings;
    uint16_t port = 0;
    char** program = nullptr;
};

template <class T>
bool ReadNumber(std::string_view text, T& number) {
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
        if (word == "--players")
            o.settings.players = value;
        else if (word == "--content")
            o.settings.content = value;
        else if (word == "--port" ? !ReadNumber(value, o.port)
                                  : word != "--seed" || !ReadNumber(value, o.settings.seed))
            return false;
    }
    return true;
}

/// The program's exit status, as a shell tells it.
int RunBeside(char** words, uint16_t port) {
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
        if (getppid() != parent) _exit(1);
        close_range(3, ~0u, 0);  // the servers' sockets
        execvp(all[0], all.data());
        std::perror(all[0]);
        _exit(127);
    }
    // The keyboard's signals reach the program too: it decides, and the servers stay until it has ended.
    signal(SIGINT, SIG_IGN);
    static pid_t program;
    program = child;
    signal(SIGTERM, [](int) { kill(program, SIGTERM); });
    int status = 0;
    while (waitpid(child, &status, 0) < 0 && errno == EINTR) {
    }
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
}

}  // namespace

int main(int count, char** words) {
    Options options;
    if (!ReadOptions(count, words, options)) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    StandIn all(options.settings);
    if (!all.IsOk()) return 1;  // said why
    uint16_t port = all.Listen(options.port ? options.port : kPort);
    if (!port && !options.port) port = all.Listen();
    if (!port) {
        std::fprintf(stderr, "standin: port %d is taken\n", options.port);
        return 1;
    }
    if (options.program) return RunBeside(options.program, port);
    std::printf("127.0.0.1:%d\n", port);
    std::fflush(stdout);
    for (;;) pause();
}
