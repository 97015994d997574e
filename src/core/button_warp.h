#pragma once
#include <functional>
#include <string>

#include "core/event_listener.h"
#include "core/sounds.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace cr {

constexpr int kClick = eSound::eClick;  ///< the usual sound

/// Makes any object a click button with its sound. While disabled it is grey, and a click shows why.
/// Derived buttons show their states in their own ways: node->Add<GroupBtn>().
class ButtonWarp : public Component, public IThumbTarget {
public:
    enum eBtnState { eNormal, eDisable };

    ButtonWarp() = default;
    /// The copy of an object is bound anew, but looks as its original did: it knows its state.
    ButtonWarp(const ButtonWarp& o) : Component(o), mState_(o.mState_) {}

    /// The object's wrapper, added if missing. It goes on in its state.
    static ButtonWarp* Get(Node* ob, int audio);

    virtual void SetBtnState(eBtnState state);
    virtual ButtonWarp* SetClickFunc(PointerCall click);  ///< replaces the old one
    void onClick(PointerCall click) { SetClickFunc(std::move(click)); }
    void Press();  ///< as a click does
    void SetStateEffect(std::function<void(eBtnState)> effect) { mBtnStateEffect_ = std::move(effect); }

    /// Key of the text that a click on the disabled button shows; empty: none.
    virtual const std::string& mDisableStr() const { return mDisableStr_; }
    virtual void mDisableStr(std::string key) { mDisableStr_ = std::move(key); }
    virtual int mAudioKey() const { return mAudioKey_; }  ///< below 0: silent
    virtual void mAudioKey(int key) { mAudioKey_ = key; }
    virtual eBtnState mState() const { return mState_; }
    Node* mOb() const { return GetNode(); }

protected:
    void OnClick(PointerEvent& e, Node* ob);

    eBtnState mState_ = eNormal;
    PointerCall mClickDel_;
    std::function<void(eBtnState)> mBtnStateEffect_;

private:
    std::string mDisableStr_;
    int mAudioKey_ = 0;
};

/// On or off: a knob "dropdown_purple" that slides to the other side.
class SwitchBtn : public Component {
public:
    SwitchBtn() = default;
    SwitchBtn(const SwitchBtn& o) : Component(o), mXLeft_(o.mXLeft_), mXRight_(o.mXRight_) {}

    float mXLeft_ = -25, mXRight_ = 24;

    void Init(std::function<bool()> get, std::function<void(bool)> set, int type, int touchSound);

private:
    void OnClick();
    void ShowOn(bool on, float seconds);
    Ref<Node> mTopImg, mOnImg;
    std::function<bool()> mGet;
    std::function<void(bool)> mSet;
    int mType = 0;
};

/// On a button's label: counts the seconds until it can be used again, and greys it that long.
class BtnShowCountDown : public Component {
public:
    BtnShowCountDown() = default;
    BtnShowCountDown(const BtnShowCountDown& o) : Component(o), mIsGray(o.mIsGray) {}

    /// getTime: when it was last used, in real time since the start. {0} in the text: the seconds left.
    void Init(std::function<double()> getTime, Node* grayTrans, float needTime, std::string countDownStr,
              std::string normalStr);

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override { mTween.Kill(); }

private:
    void Refresh();
    std::function<double()> mGetTime;
    float mNeedTime = 0;
    std::string mCountDownStr, mNormalStr;
    Ref<Node> mGrayTrans;
    bool isInit = false, mIsGray = false;
    Tween mTween;
};

}  // namespace cr
