#pragma once
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <string>
#include <vector>

namespace cr {

/// A program in a process of its own that takes the robot's commands: for tests and benchmarks of the whole client.
class RobotClient {
public:
    /// The program and its words; "NAME=value" in front sets the environment.
    explicit RobotClient(std::vector<std::string> words) {
        int in[2], out[2];
        if (pipe(in)) return;
        if (pipe(out)) {
            close(in[0]);
            close(in[1]);
            return;
        }
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, in[0], 0);
        posix_spawn_file_actions_adddup2(&files, out[1], 1);
        posix_spawn_file_actions_addclosefrom_np(&files, 3);
        words.insert(words.begin(), "env");
        std::vector<char*> all;
        for (auto& w : words) all.push_back(w.data());
        all.push_back(nullptr);
        if (posix_spawnp(&mChild, "env", &files, nullptr, all.data(), environ)) mChild = 0;
        posix_spawn_file_actions_destroy(&files);
        close(in[0]);
        close(out[1]);
        mIn = in[1];
        mOut = out[0];
    }
    ~RobotClient() { End(); }
    RobotClient(const RobotClient&) = delete;

    /// The answer without its last line, when that is "ok". Otherwise that line; "gone" when the program has ended.
    std::string Do(const std::string& command, int mostSeconds = 120) {
        const std::string line = command + "\n";
        if (!mChild || write(mIn, line.data(), line.size()) < 0) return "gone";
        std::string all;
        for (size_t start = 0;;) {
            pollfd answer{mOut, POLLIN, 0};
            if (poll(&answer, 1, mostSeconds * 1000) <= 0) return "no answer";
            char c;
            if (read(mOut, &c, 1) != 1) return "gone";
            if (c != '\n') {
                all += c;
                continue;
            }
            const std::string last = all.substr(start);
            if (last == "ok") return all.substr(0, start);
            if (last.starts_with("no: ")) return last;
            start = (all += c).size();
        }
    }
    /// As when a phone's battery is taken out.
    void Kill() {
        if (mChild) kill(mChild, SIGKILL);
        End();
    }
    /// Without further commands it ends by itself. Its exit status.
    int End() {
        if (!mChild) return -1;
        close(mIn);
        close(mOut);
        int status = 0;
        waitpid(std::exchange(mChild, 0), &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
    }

private:
    pid_t mChild = 0;
    int mIn = -1, mOut = -1;
};

}  // namespace cr
