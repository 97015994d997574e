#include "driver.h"

#include <dlfcn.h>
#include <link.h>
#include <pthread.h>

#include <cerrno>
#include <cstring>
#include <ctime>

void cr::gl::KeepDriver() {
#ifdef __GLIBC__
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
            if (std::strstr(library->dlpi_name, "_dri.so"))
                dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
#endif
}

#if defined(__GLIBC__) && !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

/// Debian 12's software driver frees a fence while its drawing thread still holds the lock in it, and then writes into
/// memory that is another's by now. It finds this function before the C library's: whoever destroys a lock waits until
/// it is let go, but not for ever, as it may be his own.
extern "C" int pthread_mutex_destroy(pthread_mutex_t* lock) noexcept {
    static const auto next =
        reinterpret_cast<decltype(&pthread_mutex_destroy)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
    int error = pthread_mutex_trylock(lock);
    if (error == EBUSY) {
        timespec end;
        clock_gettime(CLOCK_MONOTONIC, &end);
        ++end.tv_sec;
        error = pthread_mutex_clocklock(lock, CLOCK_MONOTONIC, &end);
    }
    if (!error) pthread_mutex_unlock(lock);
    return next(lock);
}

#endif
