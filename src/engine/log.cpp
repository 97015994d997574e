/*
 * Hands each line to the sink that is set, or to standard error without one; the atomic pointer
 * lets threads log while it is exchanged.
 */
#include "engine/log.h"

#include <atomic>
#include <cstdio>

namespace cr {

static std::atomic<LogSink> gSink{nullptr};

void LogToStandardError(eLogLevel level, std::string_view text) {
    static constexpr const char* kNames[] = {"log", "warning", "error", "exception"};
    // A string_view need not end in a zero, so the length is passed along.
    std::fprintf(stderr, "%s: %.*s\n", kNames[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
}

void WriteLog(eLogLevel level, std::string_view text) {
    LogSink sink = gSink.load();
    (sink ? sink : LogToStandardError)(level, text);
}

LogSink SetLogSink(LogSink sink) {
    return gSink.exchange(sink);
}

}  // namespace cr
