#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas.h"
#include "engine/tween.h"

namespace cr {

class Slider;
class ScrollView;
class Text;

/// Animations for scripts: object:Play(1):DOMove(…):DoScale(…) runs one after the other. Each number has a time line of
/// its own; what is made before the first Play runs by itself.
class DoTweenEx : public Component {
public:
    DoTweenEx() = default;
    DoTweenEx(const DoTweenEx& o) : Component(o) {}

    using Self = DoTweenEx*;
    Self Play(int index);  ///< the next free number, or one to begin anew
    void Stop(int index);
    void StopAll();
    Self SetLoops(int count, int type);
    Self SetUpdate(bool unscaled);
    Self SetEase(int ease);
    Self SetRelative();
    Self SetAutoKill(bool on);
    Self SetDelay(float seconds);
    Self OnStepComplete(Action ac);
    Self OnComplete(Action ac);
    Self OnUpdate(Action ac);
    Self DOComplete();  ///< everything that moves this object jumps to its end, silently

    Self DOMoveX(float value, float time, bool snapping);
    Self DOMoveY(float value, float time, bool snapping);
    Self DOMoveZ(float value, float time, bool snapping);
    Self DOLocalMoveX(float value, float time, bool snapping);
    Self DOLocalMoveY(float value, float time, bool snapping);
    Self DOLocalMoveZ(float value, float time, bool snapping);
    Self DOMove(Vec3 pos, float time, bool snapping);
    Self DOLocalMove(Vec3 pos, float time, bool snapping);
    Self DOAnchorPos(Vec3 pos, float time, bool snapping);
    /// What follows a jump belongs to it.
    Self DoJump(Vec3 pos, float time, bool snapping, float jumpPower, int jumps);
    Self DOLocalJump(Vec3 pos, float time, bool snapping, float jumpPower, int jumps);
    Self DoPath(std::vector<Vec3> points, float time);
    Self DoScale(Vec3 value, float time);
    Self DOScaleX(float value, float time);
    Self DOScaleY(float value, float time);
    Self DOScaleZ(float value, float time);
    Self DOSizeDelta(Vec2 value, float time);
    Self DoRotate(Vec3 angles, float time);
    Self DoLocalRotate(Vec3 angles, float time);
    Self DoSprFade(float alpha, float time);
    Self DoImgFade(float alpha, float time);
    Self DoTextFade(float alpha, float time);
    Self DoParentFade(float alpha, float time);
    /// The first picture here or below when there is none. Pictures have one colour: the key is not needed.
    Self DoMeshMaterialFade(Graphic* mesh, float alpha, float time, std::string key);
    /// flags: 2, 4 and 8 keep x, y and z out of it.
    Self DOLookAt(Vec3 pos, float time, int flags, Vec3 up);
    Self DOToRiseNum(int from, int to, float time, Delegate<void(int)> callback);
    Self DoText(std::string text, float duration);  ///< typed out; tags count as nothing
    /// Of the camera on this object.
    Self ShakePosition(float duration, float strength, int vibrato, float randomness, bool fadeOut);
    Self ShadeRotation(float duration, float strength, int vibrato, float randomness, bool fadeOut);
    Self ShakeTrans(Node* target, float duration, Vec3 strength);

    // These run by themselves. The slider's values are percentages.
    Self DOSliderMove(float start, float over, float time, Delegate<void(float)> callback);
    Self DOScrollRectMove(ScrollView* view, Vec2 pos);

    void OnDestroy() override { StopAll(); }

private:
    Self Add(const Tween& t);
    Self AddJump(const Tween& t);

    std::vector<Sequence> listSeq;  ///< number n is element n - 1
    std::optional<Sequence> temSeq;
};

/// Lets scripts use it.
void RegisterLuaTweens();

}  // namespace cr
