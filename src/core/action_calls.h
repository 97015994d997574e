#pragma once
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/delegate.h"
#include "engine/log.h"

namespace cr {

/// Callbacks kept by slot and run later.
class ActionCalls {
public:
    explicit ActionCalls(int count) : mAcs(static_cast<size_t>(count)) {}
    void AddAc(Action ac, int pos) {
        if (ac) mAcs.at(static_cast<size_t>(pos)).push_back(std::move(ac));
    }
    void DoAc(int pos) {
        auto walk = mAcs.at(static_cast<size_t>(pos));
        for (auto& a : walk) a();
    }
    void ClearAc(int pos) { mAcs.at(static_cast<size_t>(pos)).clear(); }
    void DoAcClear(int pos) {
        DoAc(pos);
        ClearAc(pos);
    }

private:
    std::vector<std::vector<Action>> mAcs;
};

/// Callbacks by event name, at most one for each position within a name.
template <class Pos>
class BasicActionCalls {
public:
    void AddAction(int name, Pos pos, Action ac) {
        if (!ac) {
            LogError("Add action is null");
            return;
        }
        auto& list = mActions[name];
        for (auto& e : list)
            if (e.first == pos) {
                e.second = std::move(ac);
                return;
            }
        list.emplace_back(std::move(pos), std::move(ac));
    }
    /// The last one takes the free place.
    void ClearAction(int name, const Pos& pos) {
        auto i = mActions.find(name);
        if (i == mActions.end()) return;
        for (auto& e : i->second)
            if (e.first == pos) {
                e = i->second.back();
                i->second.pop_back();
                return;
            }
    }
    void ClearAction(int name) { mActions.erase(name); }
    Action GetAction(int name, const Pos& pos) const {
        auto i = mActions.find(name);
        if (i != mActions.end())
            for (auto& e : i->second)
                if (e.first == pos) return e.second;
        return {};
    }
    void DoAllAction(int name) {
        auto i = mActions.find(name);
        if (i == mActions.end()) return;
        auto walk = i->second;
        for (auto& e : walk) e.second();
    }
    void DoAllActionWithClear(int name) {
        DoAllAction(name);
        ClearAction(name);
    }

private:
    std::map<int, std::vector<std::pair<Pos, Action>>> mActions;
};
using SingleActionCalls = BasicActionCalls<int>;
using SingleActionCallsKeyStr = BasicActionCalls<std::string>;

/// Set once the guarded action has run; its owner may set it back.
struct TranseData {
    bool isDown = false;
};

/// One action under several names: whichever comes first runs it, the others do nothing.
template <class Pos>
void AddSingleDownAction(BasicActionCalls<Pos>& calls, const std::vector<int>& names,
                         const std::type_identity_t<Pos>& pos, std::shared_ptr<TranseData> d, Action action) {
    for (int name : names)
        calls.AddAction(name, pos, [d, action] {
            if (d->isDown) return;
            action();
            d->isDown = true;
        });
}

}  // namespace cr
