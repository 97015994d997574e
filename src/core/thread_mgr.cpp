/*
 * Runs worker threads that stop on request, passes actions to the game thread and fires timers
 * from a frame update. A worker polls IsNeedBreak with its own record; AbortThread raises its
 * flag, while StopAll removes all flags and waits. Ended threads are joined when the next one is
 * created. TimerNew keeps its list sorted and takes due timers off the end.
 */
#include "core/thread_mgr.h"

#include "engine/platform.h"

namespace cr {

ThreadDataPtr ThreadMgr::CreateThread(std::function<void(const ThreadData&)> routine) {
    auto data = std::make_shared<ThreadData>();
    std::lock_guard hold(mLock);
    std::erase_if(mThreadData, [this](auto& old) {
        if (!old.second->mEnded) return false;
        old.second->mThread.join();
        mDic.erase(old.first);
        return true;
    });
    data->mThreadID = ++mThreadId;
    mDic[data->mThreadID] = false;
    mThreadData[data->mThreadID] = data;
    // The worker holds a bare pointer to its record; the map keeps the record alive until the
    // thread is joined.
    data->mThread = std::thread([data = data.get(), routine = std::move(routine)] {
        routine(*data);
        data->mEnded = true;
    });
    return data;
}

bool ThreadMgr::IsNeedBreak(const ThreadData& th) const {
    std::lock_guard hold(mLock);
    auto i = mDic.find(th.mThreadID);
    // A missing flag counts as a stop, which is how StopAll reaches all workers at once.
    return i == mDic.end() || i->second;
}

void ThreadMgr::AbortThread(const ThreadDataPtr& th) {
    if (!th) return;
    std::lock_guard hold(mLock);
    if (auto i = mDic.find(th->mThreadID); i != mDic.end()) i->second = true;
}

void ThreadMgr::StopAll() {
    std::map<uint64_t, ThreadDataPtr> old;
    {
        std::lock_guard hold(mLock);
        mDic.clear();
        old.swap(mThreadData);
    }
    // Joined after the lock is released: a worker needs that lock in IsNeedBreak to get to its
    // end.
    for (auto& [id, data] : old)
        if (data->mThread.joinable()) data->mThread.join();
}

void MainThreadActionHandle::AddAction(Action ac) {
    if (ac) RunOnGameThread(std::move(ac));
}

TimerNew* TimerNew::GetTimer() {
    if (!sInstance) {
        Node* n = Node::Create("TimerNew______");
        n->KeepAcrossScenes();
        sInstance = n->Add<TimerNew>();
    }
    return sInstance.Get();
}

uint64_t TimerNew::AddTimer(float delay, Action ac, int repeat) {
    GetTimer()->mDatas.Add({sId, repeat, Engine::Get().GetRealTime() + delay, std::move(ac)});
    return sId++;
}

void TimerNew::RemoveTimer(uint64_t& id) {
    if (id == kNone) return;
    GetTimer()->mDatas.Remove([&](const TimerData& d) { return d.mId == id; });
    id = kNone;
}

void TimerNew::ClearAll() {
    if (sInstance) sInstance->mDatas.Clear();
}

void TimerNew::OnUpdate() {
    // The time is read once: a callback that starts a timer of no delay must not keep the frame.
    const double now = Engine::Get().GetRealTime();
    while (mDatas.Count() > 0 && mDatas[mDatas.Count() - 1].mTimeStamp < now) {
        // Copied and removed before the call, since the callback may add or remove timers itself.
        Action ac = mDatas[mDatas.Count() - 1].mCallBack;
        mDatas.RemoveAt(mDatas.Count() - 1);
        ac();
    }
}

}  // namespace cr
