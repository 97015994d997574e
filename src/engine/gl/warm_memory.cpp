#include "engine/gl/warm_memory.h"

#include <malloc.h>
#include <sys/mman.h>

#include <cstdint>
#include <cstdlib>

namespace cr::gl {
namespace {

constexpr size_t kMegabyte = 1 << 20, kPart = 5 * kMegabyte, kMost = 4 * kMegabyte;

}  // namespace

WarmMemory::WarmMemory() {
#if defined(__GLIBC__) && !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
    // The driver takes and returns some megabytes each frame. When the C library hands them back to the system every
    // time, a frame takes three times as long.
    mallopt(M_TRIM_THRESHOLD, 128 * kMegabyte);
    mallopt(M_MMAP_THRESHOLD, 32 * kMegabyte);
    mallopt(M_TOP_PAD, 4 * kMegabyte);
    mThread = std::jthread([this] { Run(); });
    mUsed = kMost;
    Fill();
#endif
}

WarmMemory::~WarmMemory() {
    mWork = eEnd;
    mWork.notify_one();
}

void WarmMemory::Trim() {
    if (!mThread.joinable() || mWork != eNone) return;
    mUsed = kMost;  // the next screen needs some at once
    mWork = eTrim;
    mWork.notify_one();
}

void WarmMemory::Fill() {
    if (mUsed < kMost || !mThread.joinable() || mWork != eNone) return;
    mUsed = 0;
    for (void*& p : mParts) p = std::malloc(kPart);
    mWork = eFill;
    mWork.notify_one();
}

void WarmMemory::Run() {
    for (;;) {
        mWork.wait(eNone);
        if (mWork == eEnd) return;
        if (mWork == eTrim) malloc_trim(0);
        for (void*& p : mParts) {
            if (!p) continue;
            const auto from = (reinterpret_cast<uintptr_t>(p) + 4095) & ~uintptr_t{4095};
            madvise(reinterpret_cast<void*>(from), kPart - 4096, MADV_HUGEPAGE);
            for (size_t i = 0; i < kPart - 4096; i += 4096) reinterpret_cast<volatile char*>(from)[i] = 0;
            std::free(std::exchange(p, nullptr));
        }
        for (int done : {eFill, eTrim}) mWork.compare_exchange_strong(done, eNone);
    }
}

}  // namespace cr::gl
