/*
 * Builds tweens for the object it sits on and strings them into numbered sequences that scripts
 * steer by chained calls. Play puts a sequence into listSeq and keeps a second handle to it in
 * temSeq; what goes through Add is appended there, and the setters work on the same handle. A jump
 * moves temSeq on to a nested sequence until Play sets it again. Without temSeq a tween runs by
 * itself and the setters do nothing, so Play has to come first, and a setting holds for the whole
 * line, not for its last part.
 */
#include "core/dotween_ex.h"

#include "core/lua_bind.h"
#include "engine/image.h"
#include "engine/widgets.h"

namespace cr {

using Self = DoTweenEx::Self;

// --- Time lines

Self DoTweenEx::Play(int index) {
    const int count = static_cast<int>(listSeq.size());
    // With two lines, 1 to 3 are accepted. 0 or 4 change nothing, not even temSeq, so the rest of
    // the chain still goes to the line played last.
    if (index < 1 || index > count + 1) return this;
    Sequence fresh;
    fresh.SetOwner(GetNode());
    if (index > count) {
        listSeq.push_back(fresh);
    } else {
        Sequence& old = listSeq[static_cast<size_t>(index) - 1];
        // Killed before its slot is taken over: afterwards the list would have no handle to it,
        // and it would run on beside the new line.
        old.Kill();
        old = fresh;
    }
    // A copy shares the sequence, so what is appended through temSeq can be stopped through the
    // list.
    temSeq = fresh;
    return this;
}

void DoTweenEx::Stop(int index) {
    // A stopped line keeps its slot, so the numbers after it stay as they are.
    if (index >= 1 && index <= static_cast<int>(listSeq.size())) listSeq[static_cast<size_t>(index) - 1].Kill();
}

void DoTweenEx::StopAll() {
    // The list is emptied before the first Kill: the loop has a vector of its own, which a Play in
    // between can't disturb.
    for (auto& s : std::exchange(listSeq, {})) s.Kill();
}

Self DoTweenEx::Add(const Tween& t) {
    if (temSeq) temSeq->Append(t);
    return this;
}

Self DoTweenEx::AddJump(const Tween& t) {
    if (!temSeq) return this;
    Sequence jump;
    jump.Append(t);
    // The outer line takes the jump as one part, then later parts and settings go into the jump.
    // The list still holds the outer line, so Stop goes on addressing the whole.
    temSeq->Append(jump);
    temSeq = jump;
    return this;
}

Self DoTweenEx::SetLoops(int count, int type) {
    // Scripts hand in bare numbers, so one out of range becomes the nearest valid type: 5 turns
    // into 2, -1 into 0.
    if (temSeq) temSeq->SetLoops(count, static_cast<eLoop>(std::clamp(type, 0, 2)));
    return this;
}
Self DoTweenEx::SetUpdate(bool unscaled) {
    if (temSeq) temSeq->SetUnscaled(unscaled);
    return this;
}
Self DoTweenEx::SetEase(int ease) {
    if (temSeq) temSeq->SetEase(static_cast<eEase>(std::clamp(ease, 0, static_cast<int>(eEase::eInOutBounce))));
    return this;
}
Self DoTweenEx::SetRelative() {
    if (temSeq) temSeq->SetRelative();
    return this;
}
Self DoTweenEx::SetAutoKill(bool on) {
    if (temSeq) temSeq->SetAutoKill(on);
    return this;
}
Self DoTweenEx::SetDelay(float seconds) {
    if (temSeq) temSeq->SetDelay(seconds);
    return this;
}
Self DoTweenEx::OnStepComplete(Action ac) {
    if (temSeq) temSeq->OnStep(std::move(ac));
    return this;
}
Self DoTweenEx::OnComplete(Action ac) {
    if (temSeq) temSeq->OnComplete(std::move(ac));
    return this;
}
Self DoTweenEx::OnUpdate(Action ac) {
    if (temSeq) temSeq->OnUpdate(std::move(ac));
    return this;
}
Self DoTweenEx::DOComplete() {
    KillTweens(GetNode(), true, false);
    return this;
}

// --- Place, size, turn

Self DoTweenEx::DOMoveX(float value, float time, bool snapping) {
    // Vec3(value) fills all three places, and the axis picks the one that counts. The other moves
    // and scales along one axis do the same.
    return Add(MoveTo(GetNode(), Vec3(value), time, eAxis::eX).SetSnapping(snapping));
}
Self DoTweenEx::DOMoveY(float value, float time, bool snapping) {
    return Add(MoveTo(GetNode(), Vec3(value), time, eAxis::eY).SetSnapping(snapping));
}
Self DoTweenEx::DOMoveZ(float value, float time, bool snapping) {
    return Add(MoveTo(GetNode(), Vec3(value), time, eAxis::eZ).SetSnapping(snapping));
}
Self DoTweenEx::DOLocalMoveX(float value, float time, bool snapping) {
    return Add(MoveLocalTo(GetNode(), Vec3(value), time, eAxis::eX).SetSnapping(snapping));
}
Self DoTweenEx::DOLocalMoveY(float value, float time, bool snapping) {
    return Add(MoveLocalTo(GetNode(), Vec3(value), time, eAxis::eY).SetSnapping(snapping));
}
Self DoTweenEx::DOLocalMoveZ(float value, float time, bool snapping) {
    return Add(MoveLocalTo(GetNode(), Vec3(value), time, eAxis::eZ).SetSnapping(snapping));
}
Self DoTweenEx::DOMove(Vec3 pos, float time, bool snapping) {
    return Add(MoveTo(GetNode(), pos, time).SetSnapping(snapping));
}
Self DoTweenEx::DOLocalMove(Vec3 pos, float time, bool snapping) {
    return Add(MoveLocalTo(GetNode(), pos, time).SetSnapping(snapping));
}
Self DoTweenEx::DOAnchorPos(Vec3 pos, float time, bool snapping) {
    // The z of pos is dropped. Without a rect an empty tween is added, so that the chain goes on.
    return Add(GetNode()->HasRect() ? MoveAnchoredTo(GetNode(), Vec2(pos), time).SetSnapping(snapping) : Tween());
}
Self DoTweenEx::DoJump(Vec3 pos, float time, bool snapping, float jumpPower, int jumps) {
    // Zero or fewer jumps count as one.
    return AddJump(JumpTo(GetNode(), pos, jumpPower, std::max(jumps, 1), time).SetSnapping(snapping));
}
Self DoTweenEx::DOLocalJump(Vec3 pos, float time, bool snapping, float jumpPower, int jumps) {
    return AddJump(JumpTo(GetNode(), pos, jumpPower, std::max(jumps, 1), time, true).SetSnapping(snapping));
}
Self DoTweenEx::DoPath(std::vector<Vec3> points, float time) {
    return Add(MoveAlong(GetNode(), std::move(points), time));
}
Self DoTweenEx::DoScale(Vec3 value, float time) {
    return Add(ScaleTo(GetNode(), value, time));
}
Self DoTweenEx::DOScaleX(float value, float time) {
    return Add(ScaleTo(GetNode(), Vec3(value), time, eAxis::eX));
}
Self DoTweenEx::DOScaleY(float value, float time) {
    return Add(ScaleTo(GetNode(), Vec3(value), time, eAxis::eY));
}
Self DoTweenEx::DOScaleZ(float value, float time) {
    return Add(ScaleTo(GetNode(), Vec3(value), time, eAxis::eZ));
}
Self DoTweenEx::DOSizeDelta(Vec2 value, float time) {
    return Add(SizeTo(GetNode(), value, time));
}
Self DoTweenEx::DoRotate(Vec3 angles, float time) {
    return Add(RotateShortTo(GetNode(), angles, time, false));
}
Self DoTweenEx::DoLocalRotate(Vec3 angles, float time) {
    return Add(RotateShortTo(GetNode(), angles, time, true));
}
Self DoTweenEx::DOLookAt(Vec3 pos, float time, int flags, Vec3 up) {
    // Measured at the call, not when the line gets there: a move earlier in the same line doesn't
    // change the direction.
    Vec3 way = pos - GetNode()->GetPosition();
    for (int axis = 0; axis < 3; ++axis)
        if (flags & (2 << axis)) way[axis] = 0;
    const Vec3 side = glm::cross(up, way);
    // No turn is added when nothing is left of the way or when it runs along up: a vector of no
    // length can't be normalized.
    if (glm::length(way) < 1e-5f || glm::length(side) < 1e-5f) return this;
    const Vec3 z = glm::normalize(way), x = glm::normalize(side);
    // The columns are the turned axes, with z pointing forward. From the origin to (5, 5, 0) with
    // flag 4 and up (0, 1, 0), way is (5, 0, 0) and side (0, 0, -5), so x is (0, 0, -1), y (0, 1,
    // 0) and z (1, 0, 0).
    return DoRotate(ToEuler(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z))), time);
}

// --- Looks

Self DoTweenEx::DoSprFade(float alpha, float time) {
    return DoImgFade(alpha, time);
}
Self DoTweenEx::DoImgFade(float alpha, float time) {
    return Add(FadeTo(Get<Image>(), alpha, time));
}
Self DoTweenEx::DoTextFade(float alpha, float time) {
    return Add(FadeTo(Get<Text>(), alpha, time));
}
Self DoTweenEx::DoParentFade(float alpha, float time) {
    return Add(FadeTo(Get<OpacityGroup>(), alpha, time));
}
Self DoTweenEx::DoMeshMaterialFade(Graphic* mesh, float alpha, float time, std::string) {
    return Add(FadeTo(mesh ? mesh : GetNode()->GetInChildren<Graphic>(), alpha, time));
}

Self DoTweenEx::DOToRiseNum(int from, int to, float time, Delegate<void(int)> callback) {
    // The first arrival at the end is reported twice, once as a step and once as the end. After
    // that over holds back every other number, and only the end is still reported.
    return Add(NumberTo(from, to, time, [to, callback, over = false](int64_t v) mutable {
                   const int number = static_cast<int>(v);
                   if (!over) callback(number);
                   if (number != to) return;
                   over = true;
                   callback(to);
               }).SetOwner(GetNode()));
}

/// The text up to a share of its characters, with all of its tags, so that none stays open.
static std::string Typed(const std::string& text, float share) {
    auto each = [&](auto character) {
        bool tag = false;
        for (size_t i = 0; i < text.size();) {
            size_t end = i + 1;
            while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
            // A '<' opens a tag only if some '>' follows; otherwise it is text and counts. The
            // closing '>' still belongs to the tag, which is why the flag falls after the call.
            tag |= text[i] == '<' && text.find('>', i) != std::string::npos;
            character(text.substr(i, end - i), tag);
            if (text[i] == '>') tag = false;
            i = end;
        }
    };
    int count = 0;
    each([&](const std::string&, bool tag) { count += !tag; });
    // For "<b>añb</b> < c" seven characters count, so a share of .3 gives 2.1, rounded to 2, and
    // the result is "<b>añ</b>".
    int left = static_cast<int>(std::lround(share * static_cast<float>(count)));
    std::string out;
    each([&](const std::string& c, bool tag) {
        // Tags pass without using up left, as the right side isn't evaluated for them.
        if (tag || left-- > 0) out += c;
    });
    return out;
}

Self DoTweenEx::DoText(std::string text, float duration) {
    Text* label = Get<Text>();
    if (!label) return this;
    label->SetMarkup(true);
    // Each step cuts the whole text anew, whatever the label shows. The Ref lets the tween outlive
    // the label.
    return Add(ValueTo(0, 1, duration, [label = Ref<Text>(label), text = std::move(text)](float share) {
                   if (label) label->SetText(Typed(text, share));
               }).SetOwner(GetNode()));
}

Self DoTweenEx::ShakePosition(float duration, float strength, int vibrato, float randomness, bool fadeOut) {
    if (!Get<Camera>()) return this;
    // The prefix is needed: the method hides the free function of the same name.
    return Add(cr::ShakePosition(GetNode(), duration, Vec3(strength), vibrato, randomness, fadeOut));
}
Self DoTweenEx::ShadeRotation(float duration, float strength, int vibrato, float randomness, bool fadeOut) {
    if (!Get<Camera>()) return this;
    return Add(ShakeRotation(GetNode(), duration, Vec3(strength), vibrato, randomness, fadeOut));
}
Self DoTweenEx::ShakeTrans(Node* target, float duration, Vec3 strength) {
    return Add(ShakeRotation(target, duration, strength));
}

// --- By themselves

Self DoTweenEx::DOSliderMove(float start, float over, float time, Delegate<void(float)> callback) {
    // Doesn't go through Add, so Stop and StopAll don't reach it. Without a slider the callback
    // still comes.
    ValueTo(start, over, time, [slider = Ref<Slider>(Get<Slider>()), start, over, callback](float v) {
        if (slider) slider->SetValue(v / 100);
        // The end lies above or below the start, so the comparison turns with it: from 50 to 0, 25
        // is still on the way and 0 calls back.
        if (over >= start ? v >= over : v <= over) callback(over);
    }).SetOwner(GetNode());
    return this;
}

Self DoTweenEx::DOScrollRectMove(ScrollView* view, Vec2 pos) {
    if (!view) return this;
    VectorTo([view = Ref<ScrollView>(view)] { return Vec3(view ? view->GetPlace() : Vec2(0), 0); },
             [view = Ref<ScrollView>(view)](Vec3 p) {
                 if (view) view->SetPlace(Vec2(p));
             },
             Vec3(pos, 0), .5f)
        .SetOwner(view->GetNode());
    return this;
}

void RegisterLuaTweens() {
    LuaClass::Of<DoTweenEx>("DoTweenEx")
#define ADD(name) .Add<&DoTweenEx::name>(#name)
        // clang-format off
        ADD(Play) ADD(Stop) ADD(StopAll) ADD(SetLoops) ADD(SetUpdate) ADD(SetEase) ADD(SetRelative) ADD(SetAutoKill)
        ADD(SetDelay) ADD(OnStepComplete) ADD(OnComplete) ADD(OnUpdate) ADD(DOComplete)
        ADD(DOMoveX) ADD(DOMoveY) ADD(DOMoveZ) ADD(DOLocalMoveX) ADD(DOLocalMoveY) ADD(DOLocalMoveZ)
        ADD(DOMove) ADD(DOLocalMove) ADD(DOAnchorPos) ADD(DoJump) ADD(DOLocalJump) ADD(DoPath)
        ADD(DoScale) ADD(DOScaleX) ADD(DOScaleY) ADD(DOScaleZ) ADD(DOSizeDelta) ADD(DoRotate) ADD(DoLocalRotate)
        ADD(DoSprFade) ADD(DoImgFade) ADD(DoTextFade) ADD(DoParentFade) ADD(DoMeshMaterialFade) ADD(DOLookAt)
        ADD(DOToRiseNum) ADD(DoText) ADD(ShakePosition) ADD(ShadeRotation) ADD(ShakeTrans)
        ADD(DOSliderMove) ADD(DOScrollRectMove);
    // clang-format on
#undef ADD
}

}  // namespace cr
