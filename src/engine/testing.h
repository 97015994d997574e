#pragma once
// Aids for the tests of every room.
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <mutex>
#include <string>
#include <vector>

#include "engine/log.h"

namespace cr {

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

}  // namespace cr
