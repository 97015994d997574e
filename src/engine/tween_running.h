#pragma once
#include <limits>
#include <memory_resource>

#include "engine/engine.h"
#include "engine/tween.h"

// What an animation is made of: for tween.cpp, which runs them, and tween_to.cpp, which makes them.

namespace cr {

/// One animation. Its place is `time`, on a line of all its loops; Move brings it to another place, and everything
/// else (frames, jumps, parents) goes through that.
struct Tween::Running final : Tracked {
    struct Item {
        double at, end;
        Action call;
        Ref<Running> tween;
        bool isCall, passed = false;  ///< passed: a call that lies behind us
    };

    Tweens::State* home = nullptr;
    Running* parent = nullptr;
    Ref<Node> node, owner;
    Ref<Component> part;

    // A value goes from `from` by `change`. Without a getter, `from` is given.
    std::function<Vec4(Running&)> get;
    std::function<void(Running&, Vec4)> set;
    Vec4 from{0}, to{0}, change{0};
    int round = 0;  ///< finished loops, when they add up
    bool ownEase = false, relative = false, snapping = false, again = false;

    // Or a sequence has items.
    std::vector<Item> items;
    double lastAt = 0;
    double place = -1, mark = -1;  ///< where we are, and how far this pass has come
    bool isSequence = false, up = true, prepared = false;

    eEase ease = eEase::eOutQuad;
    std::shared_ptr<const Curve> curve;
    double length = 0, delay = 0, waited = 0, time = 0;
    int loops = 1, pass = 0;
    eLoop loop = eLoop::eRestart;
    bool unscaled = false, autoKill = true, playing = true, told = false, begun = false, ended = false;
    bool between = false;  ///< a loop is over and the next has not begun
    uint32_t turn = 0;     ///< changes whenever someone else moved or ended it: the code that is under way stops
    Action onStart, onUpdate, onStep, onComplete, onKill;

    double GetTotal() const { return loops < 0 ? std::numeric_limits<double>::infinity() : loops * length; }
    bool IsOrphan() const { return IsLost(node) || IsLost(owner) || IsLost(part); }
    template <class T>
    static bool IsLost(const Ref<T>& r) {
        return !r.Get() && !(r == Ref<T>());
    }
    double Eased(double t) const {
        if (curve) return curve->At(static_cast<float>(t));
        return ease == eEase::eLinear ? t : Ease(ease, static_cast<float>(t));
    }
    /// Below a destroyed node. It may still be moved elsewhere, and then goes on; until then time rests for it.
    bool IsAdrift() const {
        auto isLost = [](const Node* n) {
            while (n && n->IsAlive()) n = n->GetParent();
            return n != nullptr;
        };
        return isLost(node.Get()) || isLost(owner.Get());
    }
    /// After any code of others: may the movement under way go on?
    bool Goes(uint32_t mine);

    void Die(bool loud);
    void Prepare();
    void ReadStart();
    bool Move(double target, bool loud, bool back = false);
    void Rewind() { Move(0, false, true); }

private:
    bool Pose(double x, bool loud, bool back);
    bool Walk(double w, bool goesUp, bool loud);
    bool Adjust(double w);
    bool NextPass();
    void Continue();
    bool IsDeserted() const;
};

struct Tweens::State {
    using Running = Tween::Running;
    std::pmr::unsynchronized_pool_resource pool;
    std::vector<Running*> running, dead, freed;
    bool timeMoves = false;  ///< what moves now is moved by the frame, not by a call

    Running* Make(double seconds) {
        auto* r = std::pmr::polymorphic_allocator<>(&pool).new_object<Running>();
        r->home = this;
        r->length = seconds < 1e-4 ? 0 : seconds;
        running.push_back(r);
        return r;
    }
    /// Nothing ends while its own code may still be running, so only Frame calls this, last.
    void Sweep() {
        std::erase_if(running, [](Running* r) { return r->parent || !r->IsAlive(); });
        while (!dead.empty()) {  // what the callbacks held may end others
            freed.swap(dead);
            for (Running* r : freed) std::pmr::polymorphic_allocator<>(&pool).delete_object(r);
            freed.clear();
        }
    }
};

inline bool Tween::Running::Goes(uint32_t mine) {
    if (turn == mine && IsOrphan()) Die(false);
    return turn == mine && !(home->timeMoves && IsAdrift());
}

inline Tween::Running* NewTween(double seconds) {
    return Engine::Get().GetTweens().GetState().Make(seconds);
}

}  // namespace cr
