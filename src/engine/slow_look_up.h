#pragma once
#include <dlfcn.h>
#include <netdb.h>

#include <chrono>
#include <future>
#include <string_view>

// For one file of a test program: the name "slow.test" is looked up until SlowLookUp::End, or for long.

namespace cr {

struct SlowLookUp {
    static inline std::promise<void> sBegins, sEnd, sIsOver;

    static void Run() {
        sBegins.set_value();
        sEnd.get_future().wait_for(std::chrono::seconds(60));
        sIsOver.set_value();
    }
    static void WaitForBegin() { sBegins.get_future().wait(); }
    /// False when it was over before, so that somebody must have waited for it.
    static bool End() {
        auto over = sIsOver.get_future();
        const bool inTime = over.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
        sEnd.set_value();
        over.wait();
        return inTime;
    }
};

}  // namespace cr

extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    if (name && std::string_view(name) == "slow.test") {
        cr::SlowLookUp::Run();
        return EAI_AGAIN;
    }
    static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return real(name, service, hints, found);
}
