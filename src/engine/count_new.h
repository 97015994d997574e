#pragma once
#include <cstdlib>
#include <new>

// Counts a program's heap allocations. For one source file of a test or benchmark: it replaces the global operators.

namespace cr {
inline bool gCountNew = false;
inline int gNewCount = 0;

template <class F>
int CountNew(F f) {
    gNewCount = 0;
    gCountNew = true;
    f();
    gCountNew = false;
    return gNewCount;
}
}  // namespace cr

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    if (cr::gCountNew) ++cr::gNewCount;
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
