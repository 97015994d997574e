#pragma once

namespace cr {

/// Heap allocations by C++ code on this thread, since its start.
long GetNewCount();

template <class F>
int CountNew(F f) {
    const long before = GetNewCount();
    f();
    return static_cast<int>(GetNewCount() - before);
}

}  // namespace cr
