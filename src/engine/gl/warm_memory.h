#pragma once
#include <array>
#include <atomic>
#include <cstddef>
#include <thread>

namespace cr::gl {

/// Where the processor draws, pictures lie in common memory. The first touch of it costs more than filling it, in a
/// virtual machine ten times as much: a thread of its own does that before it is needed.
class WarmMemory {
public:
    WarmMemory();
    ~WarmMemory();
    void Use(size_t bytes) { mUsed += bytes; }
    /// Once some of it is used. Taken here and given back there, the parts belong to the one heap.
    void Fill();
    /// What was given back goes to the system, too.
    void Trim();

private:
    void Run();

    enum eWork { eNone, eFill, eTrim, eEnd };
    size_t mUsed = 0;  ///< since the last time
    std::array<void*, 2> mParts{};
    std::atomic<int> mWork = eNone;
    std::jthread mThread;
};

}  // namespace cr::gl
