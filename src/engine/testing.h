#pragma once
// Aids for the tests of every room.
#include <dirent.h>
#include <errno.h>
#include <fcntl.h>
#include <stdlib.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <sstream>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "engine/log.h"

namespace cr {

/// Where pictures of what a test sees are kept: for each test program a folder of its own in the one that SHOTS names.
/// Null: nobody wants any.
inline const char* GetShotsFolder() {
    static const std::string folder = [] {
        const char* all = std::getenv("SHOTS");
        if (!all) return std::string();
        const auto own = std::filesystem::path(all) / program_invocation_short_name;
        std::filesystem::create_directories(own);
        return own.string();
    }();
    return folder.empty() ? nullptr : folder.c_str();
}

/// Keeps the log lines of its scope instead of printing them.
class LogLines {
public:
    LogLines() : mBefore(SetLogSink(Keep)) { Clear(); }
    ~LogLines() { SetLogSink(mBefore); }
    LogLines(const LogLines&) = delete;

    std::string All() const {
        std::lock_guard lock(Lock());
        std::string all;
        for (auto& line : Lines()) all += line + "\n";
        return all;
    }
    size_t Count() const {
        std::lock_guard lock(Lock());
        return Lines().size();
    }
    /// Only what is logged as an error.
    std::string Errors() const {
        std::lock_guard lock(Lock());
        std::string all;
        for (auto& line : Bad()) all += line + "\n";
        return all;
    }
    void Clear() {
        std::lock_guard lock(Lock());
        Lines().clear();
        Bad().clear();
    }

private:
    static std::vector<std::string>& Lines() {
        static std::vector<std::string> lines;
        return lines;
    }
    static std::vector<std::string>& Bad() {
        static std::vector<std::string> lines;
        return lines;
    }
    static std::mutex& Lock() {
        static std::mutex lock;
        return lock;
    }
    static void Keep(eLogLevel level, std::string_view text) {
        std::lock_guard lock(Lock());
        Lines().emplace_back(text);
        if (level >= eLogLevel::eError) Bad().emplace_back(text);
    }
    LogSink mBefore;
};

/// A folder that goes with its scope.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "cardroom.XXXXXX").string();
        mPath = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(mPath); }
    TemporaryFolder(const TemporaryFolder&) = delete;

    std::string operator/(const std::string& name) const { return mPath + "/" + name; }
    const std::string& GetPath() const { return mPath; }
    void Write(const std::string& name, std::string_view text) const {
        std::filesystem::create_directories(std::filesystem::path(*this / name).parent_path());
        std::ofstream(*this / name, std::ios::binary) << text;
    }
    std::string Read(const std::string& name) const {
        std::ifstream in(*this / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(in), {}};
    }

private:
    std::string mPath;
};

/// Goes on in steps until this holds; false when it doesn't within a minute.
template <class Holds, class Step>
[[nodiscard]] bool GoOnUntil(Holds holds, Step step) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!holds()) {
        if (std::chrono::steady_clock::now() > end) return false;
        step();
        std::this_thread::yield();
    }
    return true;
}

/// Returns when every other thread of this program, and of those that it has started, waits for something: what they
/// had to do is done, and servers on this machine have answered, however busy it is. A thread that never rests ends
/// the test, which then says its name.
inline void LetOthersFinish() {
    struct Look {
        const std::string self = std::to_string(gettid());
        std::string all;       ///< how often each has gone to sleep
        std::string restless;  ///< the status of one that has not

        /// A few thousand bytes; empty when the thread has ended.
        static std::string Read(const std::string& name) {
            char text[4096];
            const int file = open(name.c_str(), O_RDONLY | O_CLOEXEC);
            const ssize_t size = file < 0 ? 0 : read(file, text, sizeof text);
            if (file >= 0) close(file);
            return {text, static_cast<size_t>(std::max<ssize_t>(size, 0))};
        }
        /// False: a thread runs, or would like to.
        bool Sleeps(const std::string& program) {
            const std::string folder = "/proc/" + program + "/task/";
            DIR* tasks = opendir(folder.c_str());
            bool isQuiet = true;
            for (const dirent* task; isQuiet && tasks && (task = readdir(tasks));) {
                const std::string name = task->d_name;
                if (name[0] == '.') continue;
                if (const std::string status = name == self ? "" : Read(folder + name + "/status"); !status.empty()) {
                    isQuiet = status.find("State:\tR") == status.npos && status.find("State:\tD") == status.npos;
                    if (!isQuiet) restless = status.substr(0, status.find("\nUmask"));
                    all += name + status.substr(std::min(status.find("voluntary_ctxt"), status.size()));
                }
                std::istringstream children(Read(folder + name + "/children"));
                for (std::string child; isQuiet && children >> child;) isQuiet = Sleeps(child);
            }
            if (tasks) closedir(tasks);
            return isQuiet;
        }
    };
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    // Twice the same: all slept at once, and none has woken another.
    for (std::string before;;) {
        Look now;
        const bool isQuiet = now.Sleeps("self");
        if (isQuiet && now.all == before) return;
        before = isQuiet ? now.all : "";
        if (std::chrono::steady_clock::now() > end) {
            std::fprintf(stderr, "for two minutes, other threads have not all rested; the last one seen at work:\n%s\n",
                         now.restless.empty() ? "none, but they wake each other" : now.restless.c_str());
            std::abort();
        }
        if (!isQuiet) std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
}

}  // namespace cr
