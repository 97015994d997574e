/*
 * Takes over the program's log output: each line is stamped, stripped of credentials, then put
 * both into a queue for the day's file and into a ring of the latest lines. Init installs the
 * crash handlers and the log sink, which find the writer through one atomic pointer; the
 * destructor undoes sink and pointer before it writes what is left. LogCallBack may come from
 * various threads, so queue and ring are changed under one lock. Uploads it sets off are handed to
 * the game thread, where a coroutine sends them.
 */
#include "core/custom_debug_writer.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <chrono>
#include <csignal>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "core/thread_mgr.h"
#include "engine/http.h"
#include "engine/platform.h"
#include "engine/store.h"

namespace cr {
namespace {

namespace fs = std::filesystem;

// So many waiting lines make LogCallBack write them out in one go.
constexpr size_t kBatch = 31;
constexpr size_t kMostWaiting = 2000;  // while the disk is full
// Counted from the last successful write and looked at when a line arrives, so a silent program
// writes nothing.
constexpr int64_t kMostMinutes = 10;
// A file exactly this old stays: on the 10th, that of the 5th is kept and that of the 4th goes.
constexpr int kDaysKept = 5;
// A line with the first is worth sending in; one with any of the others only tells of a bad connection.
constexpr const char* mExceptionString = "Exception";
constexpr const char* mNotContainString[] = {"FirebaseMessaging", "java.net.ConnectException"};

// The log sink and the signal handler are plain functions that carry no object, so they reach the
// writer through this. Null before Init and after the destructor has begun, when both do nothing.
std::atomic<CustomDebugWriter*> gWriter{nullptr};

/// Places in the program, for addr2line.
std::string GetStack() {
    void* at[24];
    std::string text;
    // Starts at 3, which leaves out the innermost frames, where the logging itself runs.
    for (int i = 3, n = backtrace(at, std::size(at)); i < n; ++i) {
        Dl_info info{};
        if (!dladdr(at[i], &info) || !info.dli_fname) continue;
        // The offset from where the library was loaded stays the same from run to run, unlike the
        // address: 0x7f0000001234 in a library loaded at 0x7f0000000000 gives +0x1234.
        text += fmt::format("  {}+{:#x}\n", fs::path(info.dli_fname).filename().string(),
                            static_cast<char*>(at[i]) - static_cast<char*>(info.dli_fbase));
    }
    return text;
}

// Plain lines are by far the cheapest this way: a stack is gathered just for warnings and worse.
void OnLog(eLogLevel level, std::string_view text) {
    if (auto* w = gWriter.load()) w->LogCallBack(text, level == eLogLevel::eLog ? "" : GetStack(), level);
}

// Nobody refers to it when a sanitizer is on, because WatchCrashes is then empty.
[[maybe_unused]] void OnCrash(int signal) {
    if (auto* w = gWriter.load()) w->WriteCrash(signal);
    raise(signal);  // the former handling is back in place
}

void WatchCrashes() {
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)  // they tell more
    // Room of its own: the usual stack may be what ran out.
    static char room[64 * 1024];
    stack_t stack{};
    stack.ss_sp = room;
    stack.ss_size = sizeof room;
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_handler = OnCrash;
    // SA_RESETHAND puts the default handling back before OnCrash runs, so its raise ends the
    // process instead of calling it again. SA_ONSTACK makes it run in the room above.
    action.sa_flags = static_cast<int>(SA_RESETHAND | SA_ONSTACK);
    for (int s : {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT}) sigaction(s, &action, nullptr);
    void* at[1];
    // The first backtrace may load a library and allocate, which a signal handler must not do.
    backtrace(at, 1);  // loads what it needs now
#endif
}

// Expects seconds already shifted to UTC+8, hence gmtime_r and no time zone. The result must fit
// into 32 bytes; a longer one comes out empty.
std::string TimeText(int64_t seconds, const char* format) {
    const std::time_t t = seconds;
    std::tm parts{};
    gmtime_r(&t, &parts);
    char text[32];
    return {text, std::strftime(text, sizeof text, format, &parts)};
}

// "a_b/1" becomes "ab1". Without underscores an id cannot upset the count of them by which
// DelatePreLogFile knows its files.
std::string Clean(std::string_view s) {
    std::string out;
    for (char c : s)
        if (std::isalnum(static_cast<unsigned char>(c)) || c == '-') out += c;
    return out;
}

/// Strikes out what follows such a name, as in "token=…", "password": "…" or "Bearer …".
void StrikeSecrets(std::string& line) {
    // strchr also finds the zero that ends the set, so a zero character is ruled out separately.
    auto is = [](const char* set, char c) { return std::strchr(set, c) && c; };
    // Lower case, since only the line's side is lowered in the comparison. "bearer" must come
    // before "authorization": from "Authorization: Bearer abc" it strikes abc first, then the
    // other strikes the word Bearer. The other way round abc would stay.
    for (const char* name : {"bearer", "token", "password", "passwd", "secret", "authorization", "session"}) {
        const size_t length = std::strlen(name);
        auto same = [](char a, char b) { return std::tolower(static_cast<unsigned char>(a)) == b; };
        for (auto at = line.begin();;) {
            at = std::search(at, line.end(), name, name + length, same);
            if (at == line.end()) break;
            at += static_cast<long>(length);
            auto value = at;
            // Steps over the rest of a longer name and its closing quote, as in "token_id": up to
            // the separator. For bearer the space is the separator, so it stops there.
            while (value != line.end() && (std::isalnum(static_cast<unsigned char>(*value)) || is("_\"' ", *value)) &&
                   !(*name == 'b' && *value == ' '))
                ++value;
            // The word stands in ordinary text with no value behind it; the search goes on after
            // it.
            if (value == line.end() || !is(*name == 'b' ? " " : ":=", *value)) continue;
            while (value != line.end() && is(":= ", *value)) ++value;
            const char quote = value != line.end() && is("\"'", *value) ? *value++ : 0;
            // A quoted value runs to the same quote or the end of the line, so it may hold spaces
            // and commas. A bare one ends at the first of the listed characters.
            auto end = std::find_if(value, line.end(), [&](char c) {
                return quote ? c == quote || c == '\n' : static_cast<bool>(is(" \t\n\"',;&)}]", c));
            });
            // replace invalidates the iterators, so the place is kept as a number. In
            // "token=abc&x=1" the value starts at 6, the line becomes "token=***&x=1" and the
            // search resumes at 9.
            const long from = value - line.begin();
            line.replace(value, end, "***");
            at = line.begin() + from + 3;
        }
    }
}

// Takes its arguments by value, because it outlives the call that starts it.
Routine SendIn(HttpCall call, std::string file) {
    auto request = Engine::Get().GetHttp().Send(std::move(call));
    const Delegate<bool()> done = [request] { return request->IsDone(); };
    co_await Until(done);
    std::error_code none;
    // A refusal counts as an answer too and removes the file. With status 0 it stays for a later
    // attempt.
    if (request->GetStatus() && !file.empty()) fs::remove(file, none);
    if (!request->IsOk()) LogError("log upload: {} {}", request->GetStatus(), request->GetError());
}

}  // namespace

// The clock, the folder and the crash file's name must be ready before gWriter is set, and the
// sink comes last, as lines may arrive from then on. An empty data folder leaves mSaveDir empty,
// which means no files everywhere below.
void CustomDebugWriter::Init() {
    auto& config = Engine::Get().GetConfig();
    mUtcMillis = config.clocks.utcMillis;
    if (!config.dataFolder.empty()) {
        mSaveDir = config.dataFolder + "/Log/";
        std::error_code none;
        fs::create_directories(mSaveDir, none);
    }
    mNowTime = GetBeiJingTime();
    // Put together now, since the signal handler must not allocate.
    mCrashFile = mSaveDir + "crash";
    gWriter = this;
    WatchCrashes();
    mBefore = SetLogSink(OnLog);
}

// The sink goes back first so that no new lines come in while the rest is written.
CustomDebugWriter::~CustomDebugWriter() {
    SetLogSink(mBefore);
    gWriter = nullptr;
    Flush();
}

int64_t CustomDebugWriter::GetBeiJingTime() const {
    // Eight hours are added to the count itself: 0 ms gives 28800, which reads as 08:00.
    return mUtcMillis() / 1000 + 8 * 3600;
}

std::string CustomDebugWriter::FileName(const std::string& roleId, std::string_view date) const {
    return "log_" + roleId + "_" + std::string(date) + ".txt";
}

void CustomDebugWriter::SetRoleId(std::string_view roleId) {
    const std::string clean = Clean(roleId);
    std::lock_guard hold(writeSynchro);
    // "000" is also the name under which UploadLogFile looks for lines written before a login.
    // Lines still waiting go to the file of the new id.
    mRoleId = clean.empty() ? "000" : clean;
}

void CustomDebugWriter::SetServer(std::string_view address) {
    {
        std::lock_guard hold(writeSynchro);
        mServer = address;
        const bool hasPort = address.find(':', address.find("//") + 1) != address.npos;
        if (!address.empty() && !hasPort) mServer += ":18091";
    }
    // A crash report from an earlier run waits for this moment, as there was nowhere to send it
    // before. The writer may be gone when the task runs, hence Exists.
    RunOnGameThread([] {
        if (Exists()) Instance()->UploadCrash();
    });
}

void CustomDebugWriter::LogCallBack(std::string_view condition, std::string_view stackTrace, eLogLevel type) {
    // In the order of eLogLevel, whose value is the index.
    static constexpr const char* kNames[] = {"Log", "Warning", "Error", "Exception"};
    (mBefore ? mBefore : LogToStandardError)(type, condition);
    const int64_t now = GetBeiJingTime();
    std::string line =
        fmt::format("[{}]\t{}:{}", TimeText(now, "%y/%m/%d  %H:%M:%S"), kNames[static_cast<int>(type)], condition);
    if (type != eLogLevel::eLog) line.append("\n").append(stackTrace);
    // Done before the line is stored, so file, ring and upload all get the struck text.
    StrikeSecrets(line);
    // Looks at the whole line with its stack and level name, so a line of the level printed as
    // "Exception" matches by that alone.
    const bool sendsIn = line.find(mExceptionString) != std::string::npos &&
                         std::none_of(std::begin(mNotContainString), std::end(mNotContainString),
                                      [&](const char* s) { return line.find(s) != std::string::npos; });
    bool failed = false;
    {
        std::lock_guard hold(writeSynchro);
        // Starts at -1, so the first line lands in slot 0; after 59 comes 0 again, over the
        // oldest.
        mErrorIdx = (mErrorIdx + 1) % static_cast<int>(mErrorUpdateLogs.size());
        mErrorUpdateLogs[static_cast<size_t>(mErrorIdx)] = line;
        if (mLogs.size() >= kMostWaiting) mLogs.pop_front();
        mLogs.push_back(std::move(line));
        // Comes after the line has entered the ring, so the upload contains it.
        if (sendsIn) UploadRing();
        if (type == eLogLevel::eError || mLogs.size() >= kBatch || now - mNowTime > kMostMinutes * 60)
            failed = !Write() && !std::exchange(mWarned, true);
    }
    // After the lock is released: the warning comes back into LogCallBack, and this mutex cannot
    // be taken twice by one thread. mWarned keeps it to one warning until a write succeeds.
    if (failed) LogWarning("the log file cannot be written");
}

void CustomDebugWriter::Flush() {
    std::lock_guard hold(writeSynchro);
    Write();
}

void CustomDebugWriter::WriteCrash(int signal) {
    const int file = mSaveDir.empty() ? STDERR_FILENO : open(mCrashFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0666);
    auto write = [file](std::string_view s) { return ::write(file, s.data(), s.size()) >= 0; };
    // Digits by hand, as formatting could allocate: signal 6 gives "06", 11 gives "11".
    const char number[] = {static_cast<char>('0' + signal / 10), static_cast<char>('0' + signal % 10)};
    write("Exception: the program died of signal ");
    write({number, 2});
    write(" with player ");
    write(mRoleId);
    write("\n");
    void* at[48];
    // Writes straight to the file, while backtrace_symbols would allocate its result.
    backtrace_symbols_fd(at, backtrace(at, std::size(at)), file);
    // Who died while writing holds the lines.
    if (!writeSynchro.try_lock()) return;
    // The lock is not given back, since the process ends after this.
    ForLatest([&](auto& line) {
        write("\n");
        write(line);
    });
}

// The caller holds writeSynchro. True also means there was nothing to write; after false the lines
// are still waiting.
bool CustomDebugWriter::Write() {
    if (mSaveDir.empty()) mLogs.clear();
    if (mLogs.empty()) return true;
    const int64_t now = GetBeiJingTime();
    // For a minute after a failure the disk is left alone, or every further line would try it
    // again.
    if (now < mRetryTime) return false;
    // The day is that of writing: a line logged at 23:59 and written at 00:01 stands in the new
    // day's file.
    std::ofstream file(mSaveDir + FileName(mRoleId, TimeText(now, "%Y%m%d")), std::ios::binary | std::ios::app);
    for (auto& line : mLogs) file << line << "\n\n";
    // Forces the bytes out, so that a full disk shows before the queue is cleared. A file that did
    // not open fails here as well.
    if (!file.flush()) {
        mRetryTime = now + 60;
        return false;
    }
    mNowTime = now;
    mLogs.clear();
    mWarned = false;
    return true;
}

void CustomDebugWriter::DelatePreLogFile() {
    using namespace std::chrono;
    const auto today = floor<days>(sys_seconds(seconds(GetBeiJingTime())));
    std::error_code none;
    for (auto& entry : fs::directory_iterator(mSaveDir, none)) {
        const std::string name = entry.path().stem().string();
        const size_t last = name.rfind('_');
        // Just names like log_000_20240105 have two, so "crash" and other files are left alone. It
        // also ensures that last was found.
        if (std::count(name.begin(), name.end(), '_') != 2) continue;
        int date = 0;
        const char* end = name.data() + name.size();
        auto read = std::from_chars(name.data() + last + 1, end, date);
        // 20240131 splits into 2024, 1 and 31. A date that does not exist, such as 20240230, fails
        // ok() below.
        const year_month_day day{year(date / 10000), month(static_cast<unsigned>(date / 100 % 100)),
                                 std::chrono::day(static_cast<unsigned>(date % 100))};
        if (read.ec != std::errc() || read.ptr != end || !day.ok()) continue;
        if ((today - sys_days(day)).count() > kDaysKept) fs::remove(entry.path(), none);
    }
}

/// The newest first.
void CustomDebugWriter::ForLatest(auto f) const {
    for (size_t i = 0, n = mErrorUpdateLogs.size(); i < n; ++i) {
        // n is added before i is taken off, so the unsigned sum stays in range: index 2 and i 3
        // give 59 of 60.
        auto& line = mErrorUpdateLogs[(static_cast<size_t>(mErrorIdx) + n - i) % n];
        if (!line.empty()) f(line);
    }
}

std::string CustomDebugWriter::RingName() const {
    return TimeText(GetBeiJingTime(), "%Y%m%d%H%M%S_") + "_" + mRoleId + ".txt";
}

void CustomDebugWriter::UploadRing() {
    // The caller holds writeSynchro. The server is checked first, so that without one the single
    // upload of this run is not used up.
    if (mServer.empty() || std::exchange(isWriteError, true)) return;
    std::string text;
    ForLatest([&](auto& line) { text += "\n" + line; });
    // Name and text are copied now, because the ring moves on before the task runs.
    RunOnGameThread([name = RingName(), text] {
        if (Exists()) Instance()->Upload(name, text);
    });
}

void CustomDebugWriter::UploadCrash() {
    if (mSaveDir.empty()) return;
    if (auto text = ReadFileWhole(mCrashFile)) Upload(RingName(), std::move(*text), mCrashFile);
}

void CustomDebugWriter::UploadLogFile(const std::string& roleId, const std::string& date) {
    SendFile(FileName(Clean(roleId), Clean(date)));
    // What the same day brought while nobody was logged in.
    SendFile(FileName("000", Clean(date)));
}

void CustomDebugWriter::SendFile(const std::string& fileName) {
    // Lines still waiting belong to the file as well.
    Flush();
    // Drops any folders in the name, so only files directly in the log folder are reached.
    const std::string path = mSaveDir + fs::path(fileName).filename().string();
    std::error_code none;
    if (mSaveDir.empty() || !fs::is_regular_file(path, none)) return LogInfo("没有log文件：{}", fileName);
    auto bytes = ReadFileWhole(path);
    if (!bytes) return LogError("read file failed:{}", fileName);
    Upload(fileName, std::move(*bytes));
}

void CustomDebugWriter::Upload(std::string name, std::string bytes, std::string file) {
    if (name.empty() || bytes.empty() || mServer.empty()) return;
    HttpCall call;
    call.url = mServer + "/api/upload";
    call.method = "POST";
    call.form = {{"file", "", "", "file"}, {"file", std::move(name), "application/octet-stream", std::move(bytes)}};
    CoroutineUtil::Instance()->StartRoutine(SendIn(std::move(call), std::move(file)));
}

}  // namespace cr
