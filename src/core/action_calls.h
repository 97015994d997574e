#pragma once
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/delegate.h"
#include "engine/log.h"

namespace cr {

/// Callbacks kept by slot and run later. One of them may end the table, and with it this.
class ActionCalls : public Tracked {
public:
    explicit ActionCalls(int count) : mAcs(static_cast<size_t>(count)) {}
    void AddAc(Action ac, int pos) {
        if (ac) mAcs.at(static_cast<size_t>(pos)).push_back(std::move(ac));
    }
    /// Those added meanwhile run too.
    void DoAc(int pos) {
        auto& acs = mAcs.at(static_cast<size_t>(pos));
        const Ref<ActionCalls> self(this);
        for (size_t i = 0; self && i < acs.size(); ++i) {
            const Action ac = acs[i];  // the list may grow
            ac();
        }
    }
    void ClearAc(int pos) { mAcs.at(static_cast<size_t>(pos)).clear(); }
    void DoAcClear(int pos) {
        const Ref<ActionCalls> self(this);
        DoAc(pos);
        if (self) ClearAc(pos);
    }

private:
    std::vector<std::vector<Action>> mAcs;
};

/// Callbacks by event name, at most one for each position within a name. One of them may end the table, and with it
/// this: the others are then not called.
template <class Pos>
class BasicActionCalls : public Tracked {
public:
    void AddAction(int name, Pos pos, Action ac) {
        if (!ac) {
            LogError("Add action is null");
            return;
        }
        auto& list = mActions[name];
        for (auto& e : list)
            if (e.pos == pos) {
                e = {std::move(pos), std::move(ac), ++mLast};
                return;
            }
        list.push_back({std::move(pos), std::move(ac), ++mLast});
    }
    /// The last one takes the free place.
    void ClearAction(int name, const Pos& pos) {
        auto i = mActions.find(name);
        if (i == mActions.end()) return;
        for (auto& e : i->second)
            if (e.pos == pos) {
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
                if (e.pos == pos) return e.ac;
        return {};
    }
    /// Each position once, also those added meanwhile.
    void DoAllAction(int name) { Run(name); }
    /// What comes anew to a position that has run waits for the next time.
    void DoAllActionWithClear(int name) {
        const Ref<BasicActionCalls> self(this);
        const auto ran = Run(name);
        if (!self) return;
        auto& list = mActions[name];
        std::erase_if(list, [&](auto& e) {
            return std::any_of(ran.begin(), ran.end(), [&](auto& r) { return r.added == e.added; });
        });
    }

private:
    struct Entry {
        Pos pos;
        Action ac;
        int added;
    };

    std::vector<Entry> Run(int name) {
        std::vector<Entry> ran;
        for (const Ref<BasicActionCalls> self(this); self;) {
            auto& list = mActions[name];
            auto next = std::find_if(list.begin(), list.end(), [&](auto& e) {
                return std::none_of(ran.begin(), ran.end(), [&](auto& r) { return r.pos == e.pos; });
            });
            if (next == list.end()) break;
            ran.push_back(*next);
            ran.back().ac();
        }
        return ran;
    }

    std::map<int, std::vector<Entry>> mActions;
    int mLast = 0;
};
using SingleActionCalls = BasicActionCalls<int>;
using SingleActionCallsKeyStr = BasicActionCalls<std::string>;

namespace SingleActionCallUtil {

/// Set once the guarded action has run; its owner may set it back.
struct TranseData {
    bool isDown = false;
};

template <class Pos>
void DoAction(const BasicActionCalls<Pos>& calls, int name, const std::type_identity_t<Pos>& pos) {
    calls.GetAction(name, pos)();
}

/// One action under several names: whichever comes first runs it, the others do nothing.
template <class Pos>
void AddSingleDownAction(BasicActionCalls<Pos>& calls, const std::vector<int>& names,
                         const std::type_identity_t<Pos>& pos, std::shared_ptr<TranseData> d, Action action) {
    for (int name : names)
        calls.AddAction(name, pos, [d, action] {
            if (d->isDown) return;
            d->isDown = true;  // first: the action may bring about another of the names
            action();
        });
}
template <class Pos>
void AddSingleDownAction(BasicActionCalls<Pos>& calls, int name, const std::type_identity_t<Pos>& pos,
                         std::shared_ptr<TranseData> d, Action action) {
    AddSingleDownAction(calls, std::vector{name}, pos, std::move(d), std::move(action));
}

}  // namespace SingleActionCallUtil
namespace SingleActionCallsKeyStrUtil = SingleActionCallUtil;

}  // namespace cr
