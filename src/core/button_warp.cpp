/*
 * Turns scene objects into buttons, switches and countdown labels. Clicks go through
 * ButtonWarp::OnClick first, which settles the disabled state and the sound and only then calls
 * the action that was set; SwitchBtn takes its clicks from there too. BtnShowCountDown takes none:
 * a tween calls its Refresh each second. Its Init has to come first, as OnEnable does nothing
 * until then.
 */
#include "core/button_warp.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_render_util.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace cr {

// --- ButtonWarp

ButtonWarp* ButtonWarp::Get(Node* ob, int audio) {
    if (!ob) {
        // The view goes on without this button.
        LogError("ButtonWarp: the object is missing");
        ob = Node::Create("missing button", Engine::Get().GetPrototypes());
    }
    auto* button = ob->GetOrAdd<ButtonWarp>();
    button->mAudioKey(audio);
    return button;
}

ButtonWarp* ButtonWarp::SetClickFunc(PointerCall click) {
    mClickDel_ = std::move(click);
    EventListener::get(GetNode())->onClick = PointerCall(this, &ButtonWarp::OnClick);
    return this;
}

void ButtonWarp::SetBtnState(eBtnState state) {
    // Without this return a repeated state would run the effect or the greying again.
    if (state == mState_) return;
    if (mBtnStateEffect_)
        mBtnStateEffect_(state);
    else
        UIRenderUtil::GrayAll(GetNode(), state == eDisable, UIRenderUtil::eDisabled);
    mState_ = state;
}

void ButtonWarp::Press() {
    // Goes through OnClick, so a disabled button refuses a press from code too.
    PointerEvent none;
    OnClick(none, GetNode());
}

void ButtonWarp::OnClick(PointerEvent& e, Node* ob) {
    if (mState() == eDisable) {
        if (!mDisableStr().empty()) TipsMessage::Open(Localization::GetStr(mDisableStr()), 5);
        return;
    }
    if (mAudioKey() >= 0) PlaySound(mAudioKey());
    mClickDel_(e, ob);
}

// --- SwitchBtn

void SwitchBtn::Init(std::function<bool()> get, std::function<void(bool)> set, int type, int touchSound) {
    mGet = std::move(get);
    mSet = std::move(set);
    mType = type;
    mTopImg = GetNode()->Find("dropdown_purple");
    mOnImg = GetNode()->Find("on_img");
    if (!mTopImg) LogError("SwitchBtn: \"{}\" has no knob", GetNode()->GetName());
    ShowOn(mGet(), 0);
    ButtonWarp::Get(GetNode(), touchSound)->SetClickFunc(PointerCall(this, &SwitchBtn::OnClick));
}

void SwitchBtn::OnClick() {
    RoomHooks::Get().lobby.countClick(mType);
    // Read before mSet, after which mGet may give the new value.
    const bool on = !mGet();
    mSet(on);
    ShowOn(on, .2f);
}

void SwitchBtn::ShowOn(bool on, float seconds) {
    const float x = on ? mXRight_ : mXLeft_;
    if (mTopImg && seconds > 0)
        SingleAnimation::Get(mTopImg.Get())
            ->ShowAni(MoveLocalTo(mTopImg.Get(), {x, 0, 0}, seconds, eAxis::eX).SetEase(eEase::eOutCubic));
    else if (mTopImg)
        mTopImg->SetLocalPosition({x, -.6f, 0});
    auto* image = mOnImg ? mOnImg->Get<Graphic>() : nullptr;
    if (image && seconds > 0)
        SingleAnimation::Get(mOnImg.Get())->ShowAni(FadeTo(image, on ? 1.f : 0.f, seconds));
    else if (image)
        image->SetAlpha(on ? 1.f : 0.f);
}

// --- BtnShowCountDown

void BtnShowCountDown::Init(std::function<double()> getTime, Node* grayTrans, float needTime, std::string countDownStr,
                            std::string normalStr) {
    mGetTime = std::move(getTime);
    mGrayTrans = grayTrans;
    mNeedTime = needTime;
    mCountDownStr = std::move(countDownStr);
    mNormalStr = std::move(normalStr);
    isInit = true;
    OnEnable();
}

void BtnShowCountDown::OnStart() {
    if (!isInit) LogError("BtnShowClock没有初始化");
}

void BtnShowCountDown::OnEnable() {
    if (!isInit || !IsActive()) return;
    // Init calls OnEnable on an object that may be ticking already; two tweens would refresh it
    // twice as often.
    mTween.Kill();
    mTween = After(1, {}).SetUnscaled().SetLoops(-1).OnStep({this, &BtnShowCountDown::Refresh}).SetOwner(GetNode());
    Refresh();
}

void BtnShowCountDown::Refresh() {
    // For mNeedTime 10, last use at 100 and the clock at 103.5, left is 6.5 and the text says 6.
    // In the last second it says 0 while the button still waits.
    const double left = mNeedTime - (Engine::Get().GetRealTime() - mGetTime());
    const bool waits = left > 0;
    if (auto* text = Get<Text>())
        text->SetText(waits ? Localization::FormatText(mCountDownStr, {std::to_string(static_cast<int>(left))})
                            : mNormalStr);
    // Greys or clears only on a change: the exchange stores the new value and the old one is
    // compared with it.
    if (std::exchange(mIsGray, waits) != waits)
        UIRenderUtil::GrayAll(mGrayTrans.Get(), waits, UIRenderUtil::eCountsDown);
}

}  // namespace cr
