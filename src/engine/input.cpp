/*
 * Queues reports about pointer, wheel, keys and text, and handles them once a frame in the order
 * they came. For a pointer, Finder walks the node tree and lists what lies under it, front first;
 * Choose climbs from the front node to the nearest listener and asks the filter; Send calls the
 * listening components. A press lasts from Down to Up or Cancel and remembers which node is still
 * owed which event, and a handler may pass it on to another node meanwhile. Presses on something
 * that has just come up are dropped, as are quick second ones that would meet something new.
 */
#include "engine/input.h"

#include <algorithm>
#include <bitset>
#include <tuple>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/graphic.h"

namespace cr {
namespace {

constexpr float kDragDistance = 10;  ///< design pixels
// Targets smaller than kThumb are widened towards it, by at most kMostBeyond on each side. Both
// are design pixels.
constexpr float kThumb = 90, kMostBeyond = 24;

/// Design pixels on the screen; the smaller side counts where the screen has another shape.
float GetPixel() {
    // On a screen twice as wide and three times as high as the design, this gives 2.
    const Vec2 scale = Engine::Get().GetScreenSize() / kDesignSize;
    return std::min(scale.x, scale.y);
}

/// Whether a component listens to a kind of event; with an event, it also hears it.
bool Listen(Component* c, ePointer kind, PointerEvent* e) {
    // Without an event this is just a question, and a component that listens at times may say no.
    // With one, the handler is called without asking again, so callers have to ask first, as Send
    // does.
    auto call = [&]<class I>(void (I::*handler)(PointerEvent&)) {
        I* listener = dynamic_cast<I*>(c);
        if (!listener) return false;
        if (e)
            (listener->*handler)(*e);
        else if (auto* some = dynamic_cast<IListensAtTimes*>(c))
            return some->ListensTo(kind);
        return true;
    };
    switch (kind) {
        case ePointer::eClick:
            return call(&IPointerClick::OnPointerClick);
        case ePointer::eDown:
            return call(&IPointerDown::OnPointerDown);
        case ePointer::eUp:
            return call(&IPointerUp::OnPointerUp);
        case ePointer::eEnter:
            return call(&IPointerEnter::OnPointerEnter);
        case ePointer::eExit:
            return call(&IPointerExit::OnPointerExit);
        case ePointer::eDragBegin:
            return call(&IDragBegin::OnDragBegin);
        case ePointer::eDrag:
            return call(&IDrag::OnDrag);
        case ePointer::eDragEnd:
            return call(&IDragEnd::OnDragEnd);
        case ePointer::eScroll:
            return call(&IPointerScroll::OnPointerScroll);
    }
    return false;
}

/// The nearest node from here upwards that listens to one of these.
Node* FindListener(Node* from, std::initializer_list<ePointer> kinds) {
    // One active component that listens to one of the kinds is enough. Starting from null gives
    // null.
    for (Node* n = from; n; n = n->GetParent())
        for (auto& c : n->GetComponents())
            for (ePointer kind : kinds)
                if (c->IsActive() && Listen(c.get(), kind, nullptr)) return n;
    return nullptr;
}

/// Looks through the tree for what is under a point.
struct Finder {
    struct Hit {
        int depth, order, index;  ///< of the camera, of the canvas, in the tree
        Node* node;
        // Turned round on purpose, so that sorting puts the front first: the higher camera depth,
        // then the higher canvas order, then the later place in the tree. With the first two
        // equal, index 12 comes before 7.
        bool operator<(const Hit& o) const {
            return std::tie(o.depth, o.order, o.index) < std::tie(depth, order, index);
        }
    };
    struct Above {
        Camera* camera = nullptr;
        int order = 0;
        bool takesTouches = false;
        bool thumbTarget = false;  ///< whose picture has not come yet
    };
    /// A small target beside the point.
    struct Beside {
        Hit hit;
        float distance;
        Vec2 min, max;  ///< of it, on the screen
    };
    Vec2 screen;
    std::vector<Hit>& hits;
    std::vector<Beside>& beside;
    int index = 0;

    // Visits parents before children. What is known from above is passed by value, so a canvas or
    // thumb target found in one branch does not affect its siblings.
    void Look(Node* node, Above above) {
        if (!node->IsActive()) return;
        Graphic* graphic = nullptr;
        Mask* mask = nullptr;
        for (auto& c : node->GetComponents()) {
            if (!c->IsEnabled()) continue;
            if (auto* g = dynamic_cast<Graphic*>(c.get())) {
                if (g->TakesTouches() && !g->IsHidden()) graphic = g;
            } else if (auto* canvas = dynamic_cast<Canvas*>(c.get())) {
                // A nested canvas keeps the outer order unless it has its own. A missing camera
                // marks the outermost canvas, so this has to come before the camera is set.
                if (!above.camera || canvas->HasOwnOrder()) above.order = canvas->GetOrder();
                above.camera = canvas->GetCamera();
                above.takesTouches = canvas->TakesTouches();
            } else if (auto* group = dynamic_cast<OpacityGroup*>(c.get())) {
                if (!group->TakesTouches() || group->GetAlpha() <= 0) return;  // what shows nothing takes no touch
            } else if (auto* m = dynamic_cast<Mask*>(c.get())) {
                mask = m;
            } else if (dynamic_cast<IThumbTarget*>(c.get())) {
                above.thumbTarget = true;
            }
        }
        // Counted for nodes without a graphic too; children and later siblings get higher numbers
        // and so count as further in front.
        ++index;
        Vec2 p;
        if (graphic && above.camera && above.takesTouches && (above.camera->layers >> node->GetLayer() & 1) &&
            Meets(node, p)) {
            const Hit hit{above.camera->depth, above.order, index, node};
            if (graphic->Hits(p))
                hits.push_back(hit);
            else if (above.thumbTarget)
                LookBeside(*above.camera, hit);
            // The first graphic met on the way down stands for the thumb target. Without this, the
            // ones below it would be widened as well.
            above.thumbTarget = false;
        }
        // Meets is asked again because p is not filled when the test above stops early. The node's
        // own graphic has been dealt with by now, so the mask limits just the children.
        if (mask && !(Meets(node, p) && IsInside(*mask, p))) return;
        for (Node* child : node->GetChildren()) Look(child, above);
    }

    void LookBeside(const Camera& camera, const Hit& hit) {
        const Rect r = hit.node->GetRect();
        Vec2 min(1e9f), max(-1e9f);
        // The node may be turned or scaled, so all four corners are needed for its box on the
        // screen.
        for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 0), Vec2(1, 1)}) {
            const Vec2 at(camera.ToScreen(hit.node->ToWorld(Vec3(r.Min() + r.Size() * corner, 0))));
            min = glm::min(min, at);
            max = glm::max(max, at);
        }
        const float pixel = GetPixel();
        const Vec2 away = glm::max(glm::max(min - screen, screen - max), Vec2(0)) / pixel;
        // A target 60 wide reaches 15 further on each side, one 30 wide would get 30 but is held
        // at 24, and from 90 on there is nothing to add. Width and height are treated apart.
        const Vec2 room = glm::clamp((kThumb - (max - min) / pixel) / 2.f, Vec2(0), Vec2(kMostBeyond));
        if (away.x <= room.x && away.y <= room.y) beside.push_back({hit, glm::length(away), min, max});
    }

    bool Meets(Node* node, Vec2& local) const {
        // Hidden by a scale of 0, or seen edge on.
        const Mat4& m = node->GetMatrix();
        if (glm::cross(Vec3(m[0]), Vec3(m[1])) == Vec3(0)) return false;
        return ScreenToLocal(node, screen, local);
    }

    static bool IsInside(const Mask& mask, Vec2 p) {
        Rect r = mask.GetNode()->GetRect();
        // In an oblong rectangle the circle takes its radius from the shorter side.
        if (mask.GetShape() == Mask::eCircle) return glm::distance(p, r.Center()) <= std::min(r.w, r.h) / 2;
        return r.Contains(p);
    }
};

}  // namespace

constexpr double kDoubleClick = .4;  // seconds
constexpr float kSpot = 40;          // design pixels: a finger wobbles
constexpr int kMostUnheard = 2;      // whoever still taps on means what is there now

struct Input::State {
    struct Report {
        enum eKind { eDown, eMove, eUp, eWheel, eKeyDown, eKeyUp, eText, eComposition } kind;
        Vec2 position{0}, steps{0};
        int key = 0;
        bool shift = false, control = false;
        std::string text;
    };
    std::vector<Report> reports, handled;

    /// Who gets what of the running press. Each is taken out before it is called, so that it hears it once.
    struct Press {
        bool running = false, dragging = false, handed = false;
        Vec2 position{0};
        Ref<Node> pressed, up, click, drag;
    } press;

    /// The last press that did something, and how many have done nothing since.
    struct {
        Ref<Node> target;
        Vec2 at{0};
        int unheard = 0;
    } last;
    // Starts this far back so that a first press at time 0 does not pass for the second of a pair.
    double lastTap = -kDoubleClick;
    std::vector<std::pair<Ref<Node>, double>> arrivals;  ///< what has just come up, and since when

    PointerEvent event;
    Vec2 position{0};
    Ref<Node> hovered;
    Delegate<bool(Node*, ePointer)> filter;
    Ref<Component> focus;
    std::bitset<32> keysDown, keysReleased;
    bool hidesKeyboard = false;  ///< the back key's last press
    // Working space for Find, which const questions use as well. Each search overwrites both
    // lists, even one made by a handler, so At copies the nodes into the event.
    mutable std::vector<Finder::Hit> hits;
    mutable std::vector<Finder::Beside> beside;
    std::vector<Component*> calls;

    void Find(Vec2 screen) const {
        hits.clear();
        beside.clear();
        Finder finder{screen, hits, beside};
        for (Node* n : Engine::Get().GetRoots()) finder.Look(n, {});
        std::sort(hits.begin(), hits.end());

        Node* front = hits.empty() ? nullptr : hits.front().node;
        Node* ground = FindTarget(front);
        const Finder::Beside* nearest = nullptr;
        for (const auto& b : beside) {
            if (front && hits.front() < b.hit) continue;  // something lies over it
            // A small target wins over the listener that it lies on, such as a panel behind it,
            // but its whole box has to be over that one. Otherwise it would take presses meant for
            // a neighbour.
            if (ground && !(IsOver(ground, b.min) && IsOver(ground, b.max))) continue;
            if (!nearest || b.distance < nearest->distance) nearest = &b;
        }
        // In front of the rest, so that everything that starts from the first hit finds the
        // widened target.
        if (nearest) hits.insert(hits.begin(), nearest->hit);
    }

    bool Allows(Node* node, ePointer kind) const { return node && (!filter || filter(node, kind)); }

    /// The nearest listener, if the filter lets it respond.
    Ref<Node> Choose(Node* from, std::initializer_list<ePointer> kinds) const {
        // Just the nearest listener is put to the filter, and under the first kind of the list. A
        // refusal gives null; the search does not go on further up.
        Node* n = FindListener(from, kinds);
        return Allows(n, *kinds.begin()) ? n : nullptr;
    }

    PointerEvent& At(Vec2 screen) {
        Find(screen);
        // Taken before the position is replaced: from (10, 0) to (14, 3) the delta is (4, 3).
        event.delta = screen - position;
        event.position = position = screen;
        event.pressPosition = press.position;
        event.scroll = Vec2(0);
        event.time = Engine::Get().GetRealTime();
        event.dragging = press.dragging;
        event.pressed = press.pressed;
        event.hits.clear();
        for (auto& h : hits) event.hits.push_back(h.node);
        return event;
    }

    // Calls the listeners of one node, then carries out a hand-over that one of them asked for. A
    // node that is gone or inactive gets nothing.
    void Send(const Ref<Node>& to, ePointer kind, PointerEvent& e) {
        Node* node = to.Get();
        if (!node || !node->IsActive()) return;
        e.target = to;
        e.handedTo = nullptr;
        // Calls can nest, so the list is used as a stack: each Send works on its own end of it and
        // cuts it back afterwards. Indices are used because an inner call may make the vector move
        // its memory.
        size_t from = calls.size();
        for (auto& c : node->GetComponents())
            if (Listen(c.get(), kind, nullptr)) calls.push_back(c.get());
        // Listeners were gathered before the first call, so one that a handler adds does not hear
        // this event, and one that a handler has switched off is skipped.
        for (size_t i = from, end = calls.size(); i < end; ++i)
            if (calls[i]->IsActive()) Listen(calls[i], kind, &e);
        calls.resize(from);
        if (Node* other = e.handedTo.Get(); other && press.running) {
            e.handedTo = nullptr;
            press.handed = true;
            Aim(other);
            e.pressed = press.pressed;
            // This Down may pass the press on once more. The inner Send has then seen to the drag
            // for the new node, and the comparison below keeps this one from beginning another.
            if (e.handedResend) Send(Choose(other, {ePointer::eDown}), ePointer::eDown, e);
            // A drag that never began would take every listener by surprise.
            if (press.dragging && press.pressed == Ref<Node>(other)) {
                press.drag = ChooseDrag(other);
                Send(press.drag, ePointer::eDragBegin, e);
            }
        }
    }

    Ref<Node> ChooseDrag(Node* from) const {
        return Choose(from, {ePointer::eDragBegin, ePointer::eDrag, ePointer::eDragEnd});
    }

    static Node* FindTarget(Node* from) {
        return FindListener(from, {ePointer::eClick, ePointer::eDown, ePointer::eDragBegin});
    }
    Node* FindTarget(Vec2 screen) const {
        Find(screen);
        return FindTarget(hits.empty() ? nullptr : hits.front().node);
    }

    /// The frame may have been long, and the press has waited for its end.
    static double Now() { return Engine::Get().GetTime() - Engine::Get().GetDeltaTime(); }

    // True for a target inside a part that Arrives announced less than kReaction seconds before;
    // null gives false.
    bool HasJustCome(const Node* target) const {
        return target && std::ranges::any_of(arrivals, [&](auto& a) {
                   return a.first && Now() < a.second + kReaction && target->IsChildOf(a.first.Get());
               });
    }

    bool Hears(Vec2 screen) const {
        const Node* target = FindTarget(screen);
        if (HasJustCome(target)) return false;
        // Here press.position is still that of the previous press, heard or not, and lastTap is
        // its time.
        const bool isSecond =
            Now() < lastTap + kDoubleClick && glm::distance(screen, press.position) < kSpot * GetPixel();
        // After two unheard presses in a row, a third is heard even if it is quick, unless its
        // target has just come up.
        if (!isSecond || last.unheard >= kMostUnheard) return true;
        // A quick second press counts if it meets the same target as the last one, or if that
        // target is still found where it was pressed. In the latter case nothing has moved, and
        // the player means the new place.
        return target == last.target.Get() || FindTarget(last.at) == last.target.Get();
    }

    void Aim(Node* node) {
        // Leaving out the third value sets unheard back to 0.
        last = {FindTarget(node), press.position};
        press.pressed = node;
        press.up = Choose(node, {ePointer::eUp});
        press.click = press.dragging ? nullptr : Choose(node, {ePointer::eClick});
        press.drag = ChooseDrag(node);
    }

    void Hover(PointerEvent& e) {
        Node* front = e.hits.empty() ? nullptr : e.hits.front().Get();
        Ref<Node> now = Choose(front, {ePointer::eEnter, ePointer::eExit});
        if (now == hovered) return;
        // The new node is stored before the handler runs. Should the handler change what is
        // hovered, the next line leaves out an Enter that is out of date.
        Send(std::exchange(hovered, now), ePointer::eExit, e);
        if (hovered == now) Send(now, ePointer::eEnter, e);
    }

    void Down(Vec2 screen) {
        if (press.running) Cancel();  // its release was lost
        // Has to come before the press is cleared and lastTap is set, since it compares with the
        // previous press.
        const bool isHeard = Hears(screen);
        press = {};
        press.position = screen;
        lastTap = Engine::Get().GetTime();
        // With running still false, the moves that follow do no more than hover, and the release
        // sends neither Up nor a click.
        if (!isHeard) {
            ++last.unheard;
            return;
        }
        PointerEvent& e = At(screen);
        Hover(e);
        Node* front = e.hits.empty() ? nullptr : e.hits.front().Get();
        // A press outside the focused field ends its input before Down is sent; one on the field
        // or inside it keeps the focus.
        if (focus && !(front && front->IsChildOf(focus->GetNode()))) SetFocus(nullptr);
        // Set before Down is sent, because Send carries out a hand-over just while a press is
        // running.
        press.running = true;
        Aim(front);
        // At filled this in before Aim chose the node.
        e.pressed = press.pressed;
        Send(Choose(front, {ePointer::eDown}), ePointer::eDown, e);
    }

    void Move(Vec2 screen) {
        PointerEvent& e = At(screen);
        Hover(e);
        if (!press.running) return;
        if (!press.dragging) {
            // At two screen pixels to a design pixel, the pointer has to get 20 away from where it
            // went down.
            if (glm::distance(screen, press.position) < kDragDistance * GetPixel()) return;
            // Asked again, since a listener or the filter may have changed its mind after the
            // press began.
            if (!press.drag) press.drag = ChooseDrag(press.pressed.Get());
            if (!press.drag) return;
            press.dragging = e.dragging = true;
            lastTap = -kDoubleClick;  // it isn't one
            press.click = nullptr;
            // A button inside a scroll view is let go of when the view starts to move.
            if (press.up != press.drag) Send(std::exchange(press.up, nullptr), ePointer::eUp, e);
            // The Up above may have led a handler to cancel the press. The same goes for this
            // event and the Drag below, so each checks again.
            if (press.running) Send(press.drag, ePointer::eDragBegin, e);
        }
        if (press.running && Allows(press.drag.Get(), ePointer::eDrag)) Send(press.drag, ePointer::eDrag, e);
    }

    void Up(Vec2 screen) {
        PointerEvent& e = At(screen);
        Hover(e);
        // Ended before any of the events below are sent, so their handlers can neither cancel this
        // press nor hand it over.
        if (!std::exchange(press.running, false)) return;
        // Decided before anyone reacts: a release may move what was pressed.
        bool same = false;
        // The click counts if the nearest click listener under the release is the one that was
        // pressed. Normally the front hit alone decides; after a hand-over the hits behind it are
        // tried too.
        for (auto& h : e.hits) {
            same = press.click && Ref<Node>(FindListener(h.Get(), {ePointer::eClick})) == press.click;
            if (same || !press.handed) break;  // who handed it over may still stand in front
        }
        if (!same) press.click = nullptr;
        Send(std::exchange(press.up, nullptr), ePointer::eUp, e);
        Send(std::exchange(press.click, nullptr), ePointer::eClick, e);
        // Clamping leaves a point inside the window as it is, so a difference means outside.
        const bool isInWindow = screen == glm::clamp(screen, Vec2(0), Engine::Get().GetScreenSize());
        e.dragging = press.dragging && isInWindow;  // beyond it, nothing is put down
        if (std::exchange(press.dragging, false)) Send(std::exchange(press.drag, nullptr), ePointer::eDragEnd, e);
    }

    void Cancel() {
        PointerEvent e = event;  // the handler that asked for it may still be reading the other
        e.delta = Vec2(0);
        e.dragging = false;  // so a drag's end tells that nobody let go
        // Cleared first, so that a handler called below cannot cancel a second time. Up and
        // DragEnd are still sent, to let listeners finish what they began, but no click is.
        press.running = false;
        press.click = nullptr;
        Send(std::exchange(press.up, nullptr), ePointer::eUp, e);
        if (std::exchange(press.dragging, false)) Send(std::exchange(press.drag, nullptr), ePointer::eDragEnd, e);
    }

    void SetFocus(Component* c) {
        if (c && !dynamic_cast<ITextInput*>(c)) c = nullptr;
        if (focus.Get() == c) return;
        // The focus is replaced before the old field is told, so its handler already sees the new
        // state and may set the focus itself.
        Ref<Component> former = std::exchange(focus, c);
        if (former) dynamic_cast<ITextInput*>(former.Get())->OnFocusLost();
    }

    void Handle(const Report& r) {
        // Looked up for each report, since an earlier one in the same frame may have moved the
        // focus.
        auto* text = dynamic_cast<ITextInput*>(focus.Get());
        switch (r.kind) {
            case Report::eDown:
                return Down(r.position);
            case Report::eMove:
                return Move(r.position);
            case Report::eUp:
                return Up(r.position);
            case Report::eWheel: {
                PointerEvent& e = At(r.position);
                e.scroll = r.steps;
                return Send(Choose(e.hits.empty() ? nullptr : e.hits.front().Get(), {ePointer::eScroll}),
                            ePointer::eScroll, e);
            }
            case Report::eKeyDown:
                // Noted at every press of this key, before the return below. A later press without
                // a focused field thus lets its release through again.
                if (r.key == eKeyBack) hidesKeyboard = text;
                if (r.key == eKeyBack && text) return SetFocus(nullptr);  // that is all it does, its release included
                keysDown.set(r.key);
                if (text) text->OnTextKey(r.key, r.shift, r.control);
                return;
            case Report::eKeyUp:
                if (r.key != eKeyBack || !hidesKeyboard) keysReleased.set(r.key);
                return;
            case Report::eText:
                if (text) text->OnTextInput(r.text);
                return;
            case Report::eComposition:
                // For a composition, key carries the cursor.
                if (text) text->OnComposition(r.text, r.key);
                return;
        }
    }
};

// Just notes the wish. Send acts on it once all listeners of the node have been called, so the
// last one to ask wins.
void PointerEvent::HandOver(Node* other, bool resend) {
    handedTo = other;
    handedResend = resend;
}

Input::Input() : mState(std::make_unique<State>()) {}
Input::~Input() = default;

void Input::PointerDown(Vec2 screen) {
    mState->reports.push_back({State::Report::eDown, screen});
}

void Input::PointerMove(Vec2 screen) {
    auto& all = mState->reports;
    // Merges with the very last report alone: a move before a press and one after it stay apart,
    // and the order is kept.
    if (!all.empty() && all.back().kind == State::Report::eMove)
        all.back().position = screen;  // a mouse reports more often than frames come
    else
        all.push_back({State::Report::eMove, screen});
}

void Input::PointerUp(Vec2 screen) {
    mState->reports.push_back({State::Report::eUp, screen});
}

void Input::Wheel(Vec2 screen, Vec2 steps) {
    mState->reports.push_back({State::Report::eWheel, screen, steps});
}

void Input::KeyDown(int key, bool shift, bool control) {
    // The bitsets have 32 places and their set throws beyond that, so other keys are dropped here.
    if (key > 0 && key < 32) mState->reports.push_back({State::Report::eKeyDown, {}, {}, key, shift, control});
}

void Input::KeyUp(int key) {
    if (key > 0 && key < 32) mState->reports.push_back({State::Report::eKeyUp, {}, {}, key});
}

void Input::Text(const std::string& utf8) {
    mState->reports.push_back({State::Report::eText, {}, {}, 0, false, false, utf8});
}

void Input::Composition(const std::string& utf8, int cursor) {
    mState->reports.push_back({State::Report::eComposition, {}, {}, cursor, false, false, utf8});
}

void Input::Frame() {
    State& s = *mState;
    // Both sets last for one frame: they tell that a key went down or up in it, not that it is
    // held.
    s.keysDown.reset();
    s.keysReleased.reset();
    if (s.focus && !s.focus->IsActive()) s.SetFocus(nullptr);
    // Swapped out first, so that a report made by a handler waits for the next frame and does not
    // disturb the loop.
    s.handled.swap(s.reports);
    for (auto& r : s.handled) s.Handle(r);
    s.handled.clear();
}

bool Input::IsKeyDown(int key) const {
    return key > 0 && key < 32 && mState->keysDown[key];
}

bool Input::IsKeyReleased(int key) const {
    return key > 0 && key < 32 && mState->keysReleased[key];
}

bool Input::IsPressed() const {
    return mState->press.running;
}

Vec2 Input::GetPosition() const {
    return mState->position;
}

// Front first, with a widened thumb target ahead of the rest. The references are copies, so later
// searches leave them alone.
std::vector<Ref<Node>> Input::HitTest(Vec2 screen) const {
    mState->Find(screen);
    std::vector<Ref<Node>> nodes;
    for (auto& h : mState->hits) nodes.push_back(h.node);
    return nodes;
}

bool Input::HasJustCome(const Node* part) const {
    return mState->HasJustCome(part);
}

bool Input::Hears(Vec2 screen) const {
    return mState->Hears(screen);
}

void Input::Arrives(Node* part) {
    auto& all = mState->arrivals;
    const double now = Engine::Get().GetTime();
    // Removes what has run out and an older entry for the same part, so a part that comes up again
    // starts its time anew.
    std::erase_if(all, [&](auto& a) { return now > a.second + kReaction || a.first == part; });
    all.emplace_back(part, now);
    Ref<Node>& last = mState->last.target;
    if (last && last->IsChildOf(part)) last = nullptr;  // it means something else now
}

void Input::SetFilter(Delegate<bool(Node*, ePointer)> filter) {
    mState->filter = std::move(filter);
}

void Input::CancelPress() {
    if (mState->press.running) mState->Cancel();
}

// The press itself goes on: Up and drag events still reach their nodes.
void Input::DropClick(Node* inside) {
    Ref<Node>& click = mState->press.click;
    if (click && click->IsChildOf(inside)) click = nullptr;
}

void Input::SetFocus(Component* textInput) {
    mState->SetFocus(textInput);
}

Component* Input::GetFocus() const {
    return mState->focus.Get();
}

}  // namespace cr
