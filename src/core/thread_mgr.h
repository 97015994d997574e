#pragma once
#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

#include "core/collections.h"
#include "core/singleton.h"
#include "engine/delegate.h"

namespace cr {

struct ThreadData {
    uint64_t mThreadID = 0;
    std::thread mThread;
    std::atomic<bool> mEnded = false;
};
using ThreadDataPtr = std::shared_ptr<ThreadData>;

/// Worker threads with a stop flag each. A worker asks IsNeedBreak on every pass.
class ThreadMgr : public Singleton<ThreadMgr> {
public:
    /// The thread starts at once; the routine gets its own record.
    ThreadDataPtr CreateThread(std::function<void(const ThreadData&)> routine);
    bool IsNeedBreak(const ThreadData& th) const;  ///< any thread
    void AbortThread(const ThreadDataPtr& th);     ///< sets the flag; the worker ends at its next look
    /// Stops every worker and waits for it. At the end of the program.
    void StopAll();

    bool IsRelease() const override { return false; }
    void ReleaseIns() override {}
    ~ThreadMgr() override { StopAll(); }

private:
    friend Singleton;
    ThreadMgr() = default;
    mutable std::mutex mLock;
    uint64_t mThreadId = 100;
    std::map<uint64_t, ThreadDataPtr> mThreadData;  ///< all not yet joined; the ended are when the next one starts
    std::map<uint64_t, bool> mDic;                  ///< stop flags of the running
};

/// The one way from a worker thread to the game thread.
class MainThreadActionHandle : public MonoSingleton<MainThreadActionHandle> {
public:
    /// Any thread. Runs in the order of arrival, at the start of the next frame.
    static void AddAction(Action ac);
    void ReleaseIns() override {}
};

/// Hosts the timed routines of plain objects. Log-out ends them.
class CoroutineUtil : public MonoSingleton<CoroutineUtil> {};

/// One-shot timers on real time.
class TimerNew : public Component {
public:
    static constexpr uint64_t kNone = ~0ull;

    static uint64_t AddTimer(float delay, Action ac, int repeat = 0);  ///< repeat is kept, every timer fires once
    static void RemoveTimer(uint64_t& id);                             ///< the caller's id becomes kNone
    static void ClearAll();

    void OnUpdate() override;

private:
    struct TimerData {
        uint64_t mId;
        int mRepeatTime;
        double mTimeStamp;
        Action mCallBack;
    };
    static TimerNew* GetTimer();
    // The soonest stands last, so firing takes from the end.
    BenarySearchList<TimerData> mDatas{200, [](const TimerData& a, const TimerData& b) {
                                           return a.mTimeStamp > b.mTimeStamp ? -1 : a.mTimeStamp < b.mTimeStamp;
                                       }};
    static inline uint64_t sId = 0;
    static inline Ref<TimerNew> sInstance;
};

}  // namespace cr
