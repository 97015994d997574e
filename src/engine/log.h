#pragma once
#include <fmt/core.h>

#include <string_view>

namespace cr {

enum class eLogLevel { eLog, eWarning, eError, eException };

/// One line to every sink. Callable from any thread.
void WriteLog(eLogLevel level, std::string_view text);

/// The sink that keeps the lines (files, a test's list); LogToStandardError when none is set. Returns the former one.
using LogSink = void (*)(eLogLevel level, std::string_view text);
LogSink SetLogSink(LogSink sink);
void LogToStandardError(eLogLevel level, std::string_view text);

template <class... A>
void LogInfo(fmt::format_string<A...> f, A&&... a) {
    WriteLog(eLogLevel::eLog, fmt::format(f, std::forward<A>(a)...));
}
template <class... A>
void LogWarning(fmt::format_string<A...> f, A&&... a) {
    WriteLog(eLogLevel::eWarning, fmt::format(f, std::forward<A>(a)...));
}
template <class... A>
void LogError(fmt::format_string<A...> f, A&&... a) {
    WriteLog(eLogLevel::eError, fmt::format(f, std::forward<A>(a)...));
}

}  // namespace cr
