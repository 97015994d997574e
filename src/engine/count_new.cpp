#include "engine/count_new.h"

#include <cstdlib>
#include <new>

static thread_local long gNewCount = 0;

long cr::GetNewCount() {
    return gNewCount;
}

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)

// They check what new and delete do, so these stay theirs; here the C libraries count too.
extern "C" __attribute__((no_sanitize("address", "thread", "undefined"))) void __sanitizer_malloc_hook(
    const volatile void*, size_t) {
    ++gNewCount;
}

#else

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++gNewCount;
    return std::malloc(size ? size : 1);
}
void* operator new(size_t size) {
    if (void* p = operator new(size, std::nothrow)) return p;
    throw std::bad_alloc();
}
// Inlined, it looks like the wrong end for what operator new made.
[[gnu::noinline]] void operator delete(void* p) noexcept {
    std::free(p);
}
[[gnu::noinline]] void operator delete(void* p, size_t) noexcept {
    std::free(p);
}

#endif
