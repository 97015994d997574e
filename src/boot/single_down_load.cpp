/*
 * Keeps a state for each address and fetches in a routine that looks once a frame whether the
 * answer is there. A request starts a fetch when the address is new or has failed; while one is
 * running it only replaces the callback, and after a success it just runs the registered actions.
 */
#include "boot/single_down_load.h"

#include "engine/engine.h"
#include "engine/log.h"

namespace cr {

void SingleDownLoad::DownLoad(const std::string& address, CallBack callBack) {
    mDownAction_[address] = std::move(callBack);
    auto state = mDownState_.find(address);
    if (state == mDownState_.end() || state->second == eError)
        StartRoutine(Run(address));
    else if (state->second == eSuc)
        Tell(address);
}

// The address is taken by value because the routine lives on after the call that started it.
Routine SingleDownLoad::Run(std::string address) {
    mDownState_[address] = eDownloading;
    HttpCall call;
    call.url = address;
    auto www = Engine::Get().GetHttp().Send(std::move(call));
    LogWarning("...........download::{}", address);
    while (!www->IsDone()) co_await NextFrame();
    mDownState_[address] = www->IsOk() ? eSuc : eError;
    // After a failure neither the callback nor the actions run; eError lets the next DownLoad try
    // again.
    if (!www->IsOk()) co_return;
    mDownAction_[address](*www);
    Tell(address);
}

void SingleDownLoad::Tell(const std::string& address) {
    if (auto i = mDownCallBack_.find(address); i != mDownCallBack_.end()) i->second();
}

void SingleDownLoad::RegistDownCallBack(const std::string& address, const Action& action) {
    UnregistDownCallBack(address, action);
    mDownCallBack_[address].Add(action);
}

void SingleDownLoad::UnregistDownCallBack(const std::string& address, const Action& action) {
    if (auto i = mDownCallBack_.find(address); i != mDownCallBack_.end()) i->second.Remove(action);
}

}  // namespace cr
