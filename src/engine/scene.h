#pragma once
#include <memory>
#include <vector>

#include "engine/engine.h"

namespace cr {

/// A started routine: the coroutine, and above it those it waits for.
struct RoutineRef::Running : Tracked {
    Component* owner = nullptr;
    std::vector<Routine::Handle> stack;
    int64_t since = 0;  ///< the frame in which the wait began
    double due = 0;
    bool stepping = false;

    ~Running() override { Drop(); }
    void Step();
    void Stop();

private:
    void Drop();
};

/// The engine's private half: who is called each frame, and what waits to be freed.
struct Engine::Scene {
    std::vector<Node*> roots;
    Node* prototypes = nullptr;

    /// Running components that have the hook. One that stops leaves a gap, so that a walk in progress stays right.
    std::vector<Component*> updates, lateUpdates, starts;
    bool hasGaps = false;
    std::vector<std::unique_ptr<RoutineRef::Running>> routines;

    std::vector<Node*> deadNodes, freedNodes;
    std::vector<std::unique_ptr<Component>> deadComponents, freedComponents;
    std::vector<std::shared_ptr<const void>> kept;

    /// Components about to be called. Hooks may change every list, so they are gathered first; nested calls stack up.
    std::vector<Component*> calls;
    bool inFrame = false;
    bool ending = false;  ///< what is still made gets no life: it could make the next one for ever

    template <class F>
    void Call(size_t from, F f) {
        for (size_t i = from, end = calls.size(); i < end; ++i) f(calls[i]);
        calls.resize(from);
    }

    void Start();
    void Walk(std::vector<Component*>& list, void (Component::*hook)());
    void RunRoutines(bool endOfFrame);
    /// Ends what was left below destroyed nodes, then frees.
    void Free();
    /// To every component that is enabled and active.
    template <class F>
    void Tell(F f);
};

}  // namespace cr
