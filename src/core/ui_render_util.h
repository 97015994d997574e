#pragma once
#include "core/msg_mgr.h"
#include "engine/graphic.h"
#include "engine/tween.h"

namespace cr {

/// How whole groups of images and texts are drawn: grey, darker, or bright while the rest is darkened behind a step
/// of the tutorial. Each mode is undone without touching the others.
class UIRenderUtil : public Singleton<UIRenderUtil>, public IMsg {
public:
    enum eMatType { eGray = 1, eNoControl = 2, eMulColor = 4 };

    /// On every image and text there and below, inactive ones too. t: any of eMatType together. What else is grey
    /// there, as a disabled button, stays so when the whole is no longer.
    static void ChangeAll(Node* tr, int t, bool changeTo);
    /// For several reasons, it is grey until the last of them ends. The grounds of buttons turn into a resting one.
    enum eWhy { eGiven = 1, eDisabled = 2, eCountsDown = 4 };
    static void GrayAll(Node* tr, bool gray, eWhy why = eGiven);
    static void HighLightAll(Node* tr, bool hilight) { ChangeAll(tr, eNoControl, hilight); }
    static void ChangeAllColor(Node* ob, Color color);
    static int GetCurrentInfo(const Graphic* element);  ///< its modes

    void ShowBlaking() { Shade(true); }
    void HideBlaking() { Shade(false); }

    bool HandleMsg(int sender, eMsg ms, const Extra& extra) override;
    void Init() override;
    void ReleaseIns() override;

private:
    friend Singleton;
    UIRenderUtil() = default;
    void Shade(bool on);
    Tween mShading;
};

/// Moves its object to and fro: a shine that sweeps over a button.
class UIFlash : public Component {
public:
    Vec3 posBegin{0}, posEnd{0};
    float mTime = .8f, beginWaitTime = 0, endWaitTime = 2;
    eEase mEasy = eEase::eLinear;
    int loopTime = -1;
    eLoop mLoopType = eLoop::eRestart;

    void CreateTween();
    void RemoveTween();
    void ReBegin() { CreateTween(); }

    void OnEnable() override { CreateTween(); }
    void OnDisable() override { RemoveTween(); }
    void OnCloned(const CloneMap&) override { mTween_ = {}; }

private:
    Tween mTween_;
};

}  // namespace cr
