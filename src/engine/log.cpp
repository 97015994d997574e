#include "engine/log.h"

#include <atomic>
#include <cstdio>

namespace cr {
namespace {

void ToStandardError(eLogLevel level, std::string_view text) {
    static constexpr const char* kNames[] = {"log", "warning", "error", "exception"};
    std::fprintf(stderr, "%s: %.*s\n", kNames[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
}

std::atomic<LogSink> gSink{nullptr};

}  // namespace

void WriteLog(eLogLevel level, std::string_view text) {
    LogSink sink = gSink.load();
    (sink ? sink : ToStandardError)(level, text);
}

LogSink SetLogSink(LogSink sink) {
    return gSink.exchange(sink);
}

}  // namespace cr
