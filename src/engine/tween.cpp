/*
 * Moves values along time, alone or nested in sequences, with delays, loops and callbacks.
 * Tweens::Frame hands the time to Drive and Move, which splits it into loops; Pose turns the place
 * in a loop into a value, or into a place for Walk, which moves the items of a sequence through
 * their own Move. A callback may kill or move the very animation that called it, so Move takes a
 * new turn number and the steps below it stop once that number is stale. Handles do nothing when
 * their animation is over.
 */
#include "engine/tween.h"

#include "engine/log.h"
#include "engine/tween_running.h"

namespace cr {
namespace {

/// Frame times are sums of rounded numbers: what is this close counts as reached.
constexpr double kSlack = 1e-5;

}  // namespace

using Running = Tween::Running;

void Running::Die(bool loud) {
    if (!IsAlive()) return;
    // The new number stops a Move that is still under way further up the stack. Life ends before
    // the parts and onKill are reached, so a second Die from there returns at once.
    ++turn;
    EndLife();
    home->dead.push_back(this);
    for (size_t i = 0; i < items.size(); ++i)
        if (Running* r = items[i].tween.Get()) r->Die(loud);
    if (loud) onKill();
}

/// From here on the time line is fixed.
void Running::Prepare() {
    // Runs once only, since the delays are added to the starts here: a part of 2 seconds put at 1
    // with a delay of 0.5 then lies from 1.5 to 3.5. Nested sequences come first because their
    // totals depend on their own parts.
    if (!isSequence || prepared) return;
    prepared = true;
    for (Item& i : items) {
        if (Running* r = i.tween.Get()) {
            r->relative |= relative;
            r->Prepare();
            i.at += r->delay;
            i.end = i.at + r->GetTotal();
        }
        length = std::max(length, i.end);
    }
    std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.at < b.at; });
}

// A relative end is a distance at first: from 3 with to 5 gives change 5 and to 8. When set out
// again, the change is kept and the start read anew, so the next round goes from 8 to 13.
void Running::ReadStart() {
    if (again) {
        from = get ? get(*this) : to;
    } else {
        if (get) from = get(*this);
        change = relative ? to : to - from;
        if (!relative) return;
    }
    to = from + change;
}

/// Goes to a place on the line of all loops, by way of everything that lies between. False when a callback took over.
bool Running::Move(double target, bool loud, bool back) {
    const uint32_t mine = ++turn;
    auto call = [&](const Action& a) {
        if (loud) a();
        return Goes(mine);
    };
    if (!Goes(mine)) return false;
    if (!begun) {
        if (back) return true;
        // Even a silent move uses up onStart; it is not made up for later.
        if (!std::exchange(told, true) && !call(onStart)) return false;
    }
    if (!begun || again) {
        Prepare();
        ReadStart();
        begun = true;
        again = false;
    }

    if (back) {
        ended = false;
        // After a finished loop, pass already names the next one while the values still rest at
        // the end of the last, so going back must undo that step first.
        if (std::exchange(between, false)) --pass;
        if (!length) pass = 0;
        // Goes back through the start of each loop in between. With a length of 2, going from 5 to
        // 1 poses 4, then 2, then the middle of the first loop. A restarting sequence is silently
        // put at its end before the loop before is entered.
        while (pass > 0 && target < pass * length - kSlack) {
            time = pass * length;
            if (!Pose(0, loud, true)) return false;
            --pass;
            if (isSequence && loop == eLoop::eRestart && !Walk(length, true, false)) return false;
        }
        time = std::max(target, pass * length);
        return Pose(length ? (time - pass * length) / length : 0, loud, true) && call(onUpdate);
    }

    if (target > GetTotal() - kSlack) target = GetTotal();
    if (ended) return true;
    for (;;) {
        // The next loop is entered only when time moves on, so a target right at the end of a loop
        // shows that end and not the next start.
        if (std::exchange(between, false) && !NextPass()) return false;
        const double start = pass * length, end = start + length;
        const bool done = target > end - kSlack;
        time = done ? end : target;
        // Each loop that ends on the way is posed at exactly 1 and gets its own onUpdate and
        // onStep. With a length of 1 and 3 loops, going from 0.5 to 2.25 poses two ends and then a
        // quarter of the third loop. Without a length the end is reached at once, so nothing is
        // divided by zero.
        if (!Pose(done ? 1 : (target - start) / length, loud, false) || !call(onUpdate)) return false;
        if (!done) return true;
        ended = loops >= 0 && pass + 1 >= loops;
        if (!ended) {
            ++pass;
            between = true;
        }
        if (!call(onStep)) return false;
        if (ended) return call(onComplete);
        if (loops < 0 && IsDeserted()) {
            Die(false);
            return false;
        }
        // Without a length, what loops for ever does so once a frame.
        if (length ? target < end + kSlack : loops < 0) return true;
    }
}

/// x: 0 to 1 within the loop.
bool Running::Pose(double x, bool loud, bool back) {
    // Turns x round in every second yoyo loop, so 0.25 becomes 0.75 before the ease applies. The
    // walking direction flips with it: forward in such a loop, or back in an ordinary one, goes
    // down the sequence.
    const uint32_t mine = turn;
    if (!Goes(mine)) return false;
    const bool odd = loop == eLoop::eYoyo && pass % 2;
    const double t = odd ? 1 - x : x, f = ownEase ? t : Eased(t);
    if (isSequence) {
        const bool goesUp = back == odd;
        if (!Walk(f * length, goesUp, loud)) return false;
        if (x < 1 || back) return true;
        // A curve need not reach the end, but no callback is lost.
        for (size_t i = 0; i < items.size(); ++i) {
            Item& item = items[goesUp ? i : items.size() - 1 - i];
            if (!item.isCall || item.passed == goesUp) continue;
            item.passed = goesUp;
            if (loud) item.call();
            if (!Goes(mine)) return false;
        }
        return true;
    }
    if (!set) return true;
    // Incremental loops stack whole changes: from 10 by 5, halfway through the third loop, all is
    // 2.5 and the value 22.5. At exactly 1 the end value itself is used, free of rounding errors.
    round = loop == eLoop::eIncremental ? pass : 0;
    const double all = f + round;
    Vec4 v = all == 1 ? to : from + change * static_cast<float>(all);
    if (snapping) v = {std::round(v.x), std::round(v.y), std::round(v.z), v.w};
    set(*this, v);
    return Goes(mine);
}

/// Brings a sequence's items to its place w, from event to event, so that a long frame does all in order.
bool Running::Walk(double w, bool goesUp, bool loud) {
    const uint32_t mine = turn;
    w = std::clamp(w, 0., length);
    for (const Item& i : items)
        for (double t : {i.at, i.end})
            if (std::abs(t - w) < kSlack) w = t;
    // The new place lies outside the line, at -1 or length + 1, so that events at 0 or at the very
    // end still count as ahead.
    if (up != goesUp) {
        up = goesUp;
        place = mark = up ? -1 : length + 1;
    }
    // An ease may swing back and forth: values follow, callbacks wait for new ground.
    if (up ? w <= mark : w >= mark) return w == place || Adjust(w);
    // mark is the farthest place reached in this direction, place is where the values stand. If an
    // ease goes to 0.8, back to 0.6 and on to 0.9, the values first return silently to 0.8, and a
    // callback at 0.7 has run only once.
    if (place != mark && !Adjust(mark)) return false;
    while (place != w) {
        // Finds the nearest start or end strictly between here and w. From 0 to 2 with events at
        // 0.5 and 1.2, the stops are 0.5, 1.2 and 2.
        double next = w;
        for (const Item& i : items)
            for (double t : {i.at, i.end})
                if (up ? t > place && t < next : t < place && t > next) next = t;
        place = mark = next;
        for (size_t k = 0; k < items.size(); ++k) {
            Item& i = items[up ? k : items.size() - 1 - k];
            if (i.isCall) {
                if (i.passed == up || (up ? i.at > next : i.at < next)) continue;
                i.passed = up;
                if (loud) i.call();
            } else if (Running* r = i.tween.Get()) {
                // Upwards this takes parts that have started and not ended, downwards those that
                // have moved and reach this place. Items are visited in reverse on the way down,
                // so the undoing mirrors the doing.
                if (up ? i.at <= next && !r->ended : i.end >= next && (r->time > 0 || r->ended))
                    r->Move(std::max(0., next - i.at), loud, !up);
            }
            if (!Goes(mine)) return false;
        }
    }
    return true;
}

/// The same without any callback. Later items go back first: they may move the same thing as earlier ones.
bool Running::Adjust(double w) {
    // Leaves the passed marks and mark alone, so Walk still knows which callbacks have run.
    const uint32_t mine = turn;
    for (size_t k = items.size(); k-- > 0;) {
        Running* r = items[k].tween.Get();
        if (r && items[k].at >= w && (r->time > 0 || r->ended)) r->Rewind();
        if (!Goes(mine)) return false;
    }
    for (size_t k = 0; k < items.size(); ++k) {
        Running* r = items[k].tween.Get();
        if (!r || items[k].at >= w) continue;
        const double t = std::min(w - items[k].at, r->GetTotal());
        if (t != r->time) r->Move(t, false, t < r->time);
        if (!Goes(mine)) return false;
    }
    place = w;
    return true;
}

// Yoyo just turns round where it is. Otherwise the parts are taken back to the start or, when
// incremental, go on from where they are; the callbacks are then armed again, including one at 0.
bool Running::NextPass() {
    if (!isSequence || loop == eLoop::eYoyo) return true;
    if (loop == eLoop::eIncremental)
        Continue();
    else if (!Adjust(0))
        return false;
    for (Item& i : items) i.passed = false;
    place = mark = -1;
    up = true;
    return true;
}

/// Each part sets out again from wherever things then are.
void Running::Continue() {
    for (Item& i : items) {
        i.passed = false;
        Running* r = i.tween.Get();
        if (!r) continue;
        r->time = r->pass = 0;
        r->ended = r->between = false;
        // A part that has run keeps its change and only reads a new start; one that never ran
        // still needs its first reading.
        r->again = r->begun;
        r->place = r->mark = -1;
        r->up = true;
        r->Continue();
    }
}

/// Nobody could end a sequence that blinks for ever after its picture is gone.
bool Running::IsDeserted() const {
    // A sequence of callbacks alone is never deserted, as it has no target to lose.
    bool had = false;
    for (const Item& i : items) {
        if (i.isCall) continue;
        had = true;
        if (Running* r = i.tween.Get(); r && !r->IsOrphan() && !r->IsDeserted()) return false;
    }
    return had;
}

// --- Handles

namespace {

/// The moving call for outsiders: also ends what is over.
void Drive(Running& r, double target, bool loud) {
    // A part of a sequence stays after its end, since its sequence may still take it back or loop.
    if (r.Move(target, loud) && r.ended && r.autoKill && !r.parent) r.Die(loud);
}

void Complete(Running& r, bool loud) {
    if (r.IsOrphan()) return r.Die(false);
    // An endless animation has no end to jump to, so completing leaves it as it is, and Kill then
    // ends it where it stands.
    if (r.loops < 0 || r.ended) return;
    r.Prepare();
    r.waited = r.delay;
    // Pools complete what still moves on the way out of a dying table.
    bool& timeMoves = r.home->timeMoves;
    // This may run inside a callback during Frame, where the flag is set, so the old value is put
    // back afterwards.
    const bool before = std::exchange(timeMoves, false);
    Drive(r, r.GetTotal(), loud);
    timeMoves = before;
}

void Kill(Running& r, bool complete, bool loud) {
    const Ref<Running> alive(&r);
    if (complete) Complete(r, loud);
    // Completing can already have ended it, by autoKill or from a callback.
    if (alive) r.Die(loud);
}

}  // namespace

Tween::Tween(Running* r) : mRunning(r) {}

Running* Tween::Get() const {
    Running* r = mRunning.Get();
    // An animation whose target is gone counts as over at once, before the next Frame gets to end
    // it.
    return r && !r->IsOrphan() ? r : nullptr;
}

template <class F>
static Tween With(const Tween& t, F change) {
    if (Running* r = t.Get()) change(*r);
    return t;
}

Tween Tween::SetEase(eEase e) const {
    return With(*this, [&](Running& r) {
        r.ease = e;
        r.curve = nullptr;
    });
}
Tween Tween::SetEase(std::shared_ptr<const Curve> c) const {
    return With(*this, [&](Running& r) { r.curve = std::move(c); });
}
Tween Tween::SetLoops(int count, eLoop kind) const {
    return With(*this, [&](Running& r) {
        // Loops are at least 1, so 0 becomes 1. Inside a sequence -1 becomes 1 too, or the length
        // of the whole could not be fixed.
        r.loops = count < 0 && !r.parent ? -1 : std::max(count, 1);
        r.loop = kind;
    });
}
Tween Tween::SetDelay(float seconds) const {
    return With(*this, [&](Running& r) { r.delay = std::max(seconds, 0.f); });
}
Tween Tween::SetRelative(bool on) const {
    return With(*this, [&](Running& r) { r.relative = on; });
}
Tween Tween::SetUnscaled(bool on) const {
    return With(*this, [&](Running& r) { r.unscaled = on; });
}
Tween Tween::SetAutoKill(bool on) const {
    return With(*this, [&](Running& r) { r.autoKill = on; });
}
Tween Tween::SetSnapping(bool on) const {
    return With(*this, [&](Running& r) { r.snapping = on; });
}
Tween Tween::SetOwner(Node* owner) const {
    return With(*this, [&](Running& r) { r.owner = owner; });
}
Tween Tween::OnStart(Action a) const {
    return With(*this, [&](Running& r) { r.onStart = std::move(a); });
}
Tween Tween::OnUpdate(Action a) const {
    return With(*this, [&](Running& r) { r.onUpdate = std::move(a); });
}
Tween Tween::OnStep(Action a) const {
    return With(*this, [&](Running& r) { r.onStep = std::move(a); });
}
Tween Tween::OnComplete(Action a) const {
    return With(*this, [&](Running& r) { r.onComplete = std::move(a); });
}
Tween Tween::OnKill(Action a) const {
    return With(*this, [&](Running& r) { r.onKill = std::move(a); });
}

bool Tween::IsAlive() const {
    return Get();
}
bool Tween::IsPlaying() const {
    Running* r = Get();
    return r && r->playing && !r->ended;
}
float Tween::GetDuration() const {
    Running* r = Get();
    return r ? static_cast<float>(r->length) : 0;
}
void Tween::Kill(bool complete) const {
    if (Running* r = Get()) cr::Kill(*r, complete, true);
}
void Tween::Complete(bool withCallbacks) const {
    Running* r = Get();
    if (!r) return;
    if (r->parent)
        cr::Kill(*r, true, withCallbacks);  // its sequence would take it back
    else
        cr::Complete(*r, withCallbacks);
}
void Tween::Pause() const {
    // A part keeps playing whatever is asked, since only its sequence moves it.
    With(*this, [](Running& r) { r.playing = r.parent; });
}
void Tween::Play() const {
    With(*this, [](Running& r) { r.playing = true; });
}
void Tween::Restart() const {
    With(*this, [](Running& r) {
        if (r.parent) return;
        r.playing = true;
        r.waited = 0;
        r.Rewind();
    });
}

// --- Sequences

Sequence::Sequence() : Tween(NewTween(0)) {
    Running* r = Get();
    r->isSequence = true;
    // The usual ease would warp the times of all parts.
    r->ease = eEase::eLinear;
}

static void AddItem(Running* s, double at, Running* child, Action call) {
    if (!s) return;
    if (s->prepared) return LogWarning("An animation was added to a sequence that runs already");
    at = std::max(at, 0.);
    if (child) {
        // A sequence put into itself, directly or through its parents, would recurse without end;
        // such a child is ignored, as is one that already has a parent.
        for (Running* r = s; r; r = r->parent)
            if (r == child) return;
        if (child->parent) return;
        child->parent = s;
        child->loops = std::max(child->loops, 1);
    }
    // The item keeps its start without the delay, which Prepare adds later. The end counts it now,
    // so that Append knows where to go on.
    const double end = at + (child ? child->delay + child->GetTotal() : 0);
    s->items.push_back({at, end, std::move(call), child, !child});
    s->lastAt = at;
    s->length = std::max(s->length, end);
}

Sequence& Sequence::Append(Tween t) {
    return Insert(GetDuration(), t);
}
Sequence& Sequence::Join(Tween t) {
    if (Running* r = Get()) Insert(static_cast<float>(r->lastAt), t);
    return *this;
}
Sequence& Sequence::Insert(float at, Tween t) {
    if (Running* child = t.Get()) AddItem(Get(), at, child, {});
    return *this;
}
Sequence& Sequence::Interval(float seconds) {
    if (Running* r = Get()) {
        // After a length of 2, an interval of 1 lets Join start at 2 and Append at 3.
        r->lastAt = r->length;
        r->length += std::max(seconds, 0.f);
    }
    return *this;
}
Sequence& Sequence::Call(Action a) {
    return CallAt(GetDuration(), std::move(a));
}
Sequence& Sequence::CallAt(float at, Action a) {
    AddItem(Get(), at, nullptr, std::move(a));
    return *this;
}

static void KillOf(Running& r, Node* n, bool complete, bool loud) {
    // A match takes its parts along through Die; only without one are the parts searched singly.
    if (r.node.Get() == n || r.owner.Get() == n) return Kill(r, complete, loud);
    for (size_t i = 0; i < r.items.size(); ++i)
        if (Running* child = r.items[i].tween.Get()) KillOf(*child, n, complete, loud);
}

void KillTweens(Node* n, bool complete, bool withCallbacks) {
    // A null node would match whatever has no target or no owner.
    if (!n || !Engine::Exists()) return;
    auto& running = Engine::Get().GetTweens().GetState().running;
    for (size_t i = 0, count = running.size(); i < count; ++i)  // callbacks may start new ones
        if (running[i]->IsAlive() && !running[i]->parent) KillOf(*running[i], n, complete, withCallbacks);
}

// --- The engine's part

Tweens::Tweens() : mState(std::make_unique<State>()) {}

Tweens::~Tweens() {
    // No callbacks run here, as the list is being taken down.
    for (size_t i = 0; i < mState->running.size(); ++i) mState->running[i]->Die(false);
    mState->Sweep();
}

void Tweens::Frame(float scaled, float unscaled) {
    auto& running = mState->running;
    for (size_t i = 0, count = running.size(); i < count; ++i) {  // what starts meanwhile waits for the next frame
        Running& r = *running[i];
        if (!r.IsAlive() || r.parent) continue;
        if (r.IsOrphan()) {
            r.Die(false);
            continue;
        }
        if (!r.playing || r.ended || r.IsAdrift()) continue;
        double step = r.unscaled ? unscaled : scaled;
        // What overshoots the delay is not lost: with a delay of 1, 0.9 waited and a step of 0.25,
        // the animation starts at 0.15. Falling short by less than the slack counts as arrived,
        // with a step of 0.
        if (r.waited < r.delay) {
            r.waited += step;
            step = r.waited - r.delay;
            if (step < -kSlack) continue;
            step = std::max(step, 0.);
        }
        mState->timeMoves = true;
        Drive(r, r.time + step, true);
        mState->timeMoves = false;
    }
    mState->Sweep();
}

int Tweens::GetRunningCount() const {
    // Parts are counted through their sequence; paused animations count too.
    return static_cast<int>(std::count_if(mState->running.begin(), mState->running.end(),
                                          [](Running* r) { return r->IsAlive() && !r->parent; }));
}

}  // namespace cr
